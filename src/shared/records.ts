/** The one record that has the keys of all these. */
type Joined<T extends readonly object[]> = T extends readonly [infer First, ...infer Rest extends object[]]
  ? First & Joined<Rest>
  : unknown;

/** Adds the keys of several records to the first one. Throws for a key that stands twice, where one would be lost. */
export function joinRecords<First extends object, Rest extends object[]>(
  first: First,
  ...rest: Rest
): First & Joined<Rest> {
  for (const record of rest) {
    const twice = Object.keys(record).find((key) => Object.hasOwn(first, key));
    if (twice !== undefined) throw new Error(`"${twice}" is defined twice.`);
    Object.assign(first, record);
  }
  return first as First & Joined<Rest>;
}
