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

/**
 * A record with what somebody changed in some of its fields, from `before` to `after`. Whatever others have changed
 * in it meanwhile stays. Without a change it is that very record.
 */
export function withChanges<T extends object>(record: T, before: Partial<T>, after: Partial<T>): T {
  const changed = Object.entries(after).filter(([name, value]) => value !== before[name as keyof T]);
  return changed.length ? { ...record, ...Object.fromEntries(changed) } : record;
}
