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
    // A value that is worked out from others stays so.
    Object.defineProperties(first, Object.getOwnPropertyDescriptors(record));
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

/**
 * Whether two pieces of parsed JSON are equal, whatever the order of keys. They can be megabytes long, and comparing
 * costs a fraction of writing fingerprints of them.
 */
export function sameData(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false;
  if (Array.isArray(a)) {
    if (!Array.isArray(b) || a.length !== b.length) return false;
    for (let index = 0; index < a.length; index++) if (!sameData(a[index], b[index])) return false;
    return true;
  }
  if (Array.isArray(b)) return false;
  const [left, right] = [a as Record<string, unknown>, b as Record<string, unknown>];
  for (const key in left) if (!sameData(left[key], right[key])) return false;
  for (const key in right) if (!Object.hasOwn(left, key) && right[key] !== undefined) return false;
  return true;
}
