import { fieldsOf } from './loose_data';
import { sameData } from './records';

/**
 * A document in which the changes from one version to another are made again, wherever it still has what stood there
 * before them. What somebody else has changed in the same place stays. With nothing to do it is that very document.
 */
export function redone<T>(before: T, after: T, found: T): T {
  function redo(was: unknown, is: unknown, there: unknown, inList: boolean): unknown {
    if (sameData(was, is)) return there;
    const [old, next, parts] = [was, is, there].map((value) => partsOf(value, inList));
    if (!old || !next || !parts) return sameData(was, there) ? is : there;
    let changed = false;
    for (const key of new Set([...old.keys(), ...next.keys()])) {
      const part = parts.get(key);
      const made = redo(old.get(key), next.get(key), part, inList || Array.isArray(there));
      if (made === part) continue;
      changed = true;
      if (made === undefined) parts.delete(key);
      else parts.set(key, made);
    }
    if (!changed) return there;
    return Array.isArray(there) ? [...parts.values()] : Object.fromEntries(parts);
  }
  return redo(before, after, found, false) as T;
}

/** Whether two documents hold the same, in whatever order. */
export const holdsSame = <T>(one: T, other: T) => redone(one, other, one) === one;

/**
 * The fields of a record, or the entries of a list by what tells them apart, as others may have moved them. A list
 * inside such an entry is one value.
 */
function partsOf(value: unknown, inList: boolean): Map<string, unknown> | undefined {
  if (value === null || typeof value !== 'object') return undefined;
  if (!Array.isArray(value)) return new Map(Object.entries(value));
  if (inList) return undefined;
  const parts = new Map<string, unknown>();
  for (const entry of value) {
    const name = JSON.stringify(fieldsOf(entry).id ?? entry);
    let copy = 1;
    while (parts.has(`${name} ${copy}`)) copy++;
    parts.set(`${name} ${copy}`, entry);
  }
  return parts;
}
