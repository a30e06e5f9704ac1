import { fieldsOf } from './loose_data';
import { sameData } from './records';

/**
 * A document in which the changes from one version to another are made again, wherever it still has what stood there
 * before them. What somebody else has changed in the same place stays. With nothing to do it is that very document.
 * Only the changes that lead to a `wanted` value are made.
 */
export function redone<T>(
  before: T,
  after: T,
  found: T,
  wanted: (after: unknown) => boolean = () => true,
): T {
  function redo(was: unknown, is: unknown, there: unknown, inList: boolean): unknown {
    if (sameData(was, is)) return there;
    const [old, next, parts] = [was, is, there].map((value) => partsOf(value, inList));
    if (!old || !next || !parts) return sameData(was, there) && wanted(is) ? is : there;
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

/** In how many places two documents differ. */
function differences(one: unknown, other: unknown, inList = false): number {
  if (sameData(one, other)) return 0;
  const [parts, others] = [partsOf(one, inList), partsOf(other, inList)];
  if (!parts || !others) return 1;
  let count = 0;
  for (const key of new Set([...parts.keys(), ...others.keys()]))
    count += differences(parts.get(key), others.get(key), inList || Array.isArray(one));
  return count;
}

/** On a slow line, so many milliseconds can lie between somebody's reading and his writing. */
export const LONGEST_EDIT = 40_000;

/**
 * What this page has changed lately in a document that others write too. Whoever had read the document before, and
 * writes it whole afterwards, takes that away without knowing.
 */
export class RecentChanges<Document> {
  /** The document with the changes, as it was last seen. */
  private known: Document | undefined;
  /** What stood there before each of them, and until when somebody may still write what he makes of it. */
  private past: { version: Document; until: number }[] = [];

  add(before: Document, after: Document): void {
    const now = Date.now();
    const version = { version: before, until: now + LONGEST_EDIT };
    this.past = [version, ...this.past.filter(({ until }) => until > now)];
    this.known = after;
  }

  /** Takes over what others have made of the document. */
  follow(found: Document): void {
    if (this.known) this.known = found;
  }

  forget(): void {
    this.known = undefined;
    this.past = [];
  }

  /**
   * The document that was found, with what has been taken away by mistake. Its writer had read the version that is
   * nearest to it, but not the very same one, as he has changed something: what he deleted stays deleted. What this
   * page deleted comes back by mistake only, so it goes again.
   */
  restoredIn(found: Document): Document {
    const { known, past } = this;
    if (!known || sameData(found, known)) return found;
    let [read, fewest]: [Document, number] = [known, differences(known, found)];
    for (const { version } of past) {
      const count = differences(version, found);
      if (count > 0 && count < fewest) [read, fewest] = [version, count];
    }
    let restored = redone<Document>(read, known, found);
    for (const { version } of past)
      restored = redone<Document>(version, known, restored, (after) => after === undefined);
    return holdsSame(found, restored) ? found : restored;
  }
}
