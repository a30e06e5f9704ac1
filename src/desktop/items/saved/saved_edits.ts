import { withChanges } from '../../../shared/records';
import {
  bookmarkInFolder,
  bookmarkNow,
  type Collection,
  normalizeBookmarkForRenderer,
  type SerialBookmark,
} from './saved_model';

// Changes of the collection. Each answers a new one, and leaves the one that it was given as it is.

/** With this folder, and the items of these ids moved into it. */
export function withFolder({ bookmarks, folders }: Collection, path: string, ids: Set<string>): Collection {
  const moved = { group: path, updated_at: bookmarkNow() };
  return {
    bookmarks: bookmarks.map((item) => (ids.has(item.id) ? { ...item, ...moved } : item)),
    folders: [...new Set([...folders, path])],
  };
}

/**
 * Without the items of these ids. With a folder only those that lie in it go, as others may have been moved out of
 * it meanwhile, and the folder goes with those below it.
 */
export function without({ bookmarks, folders }: Collection, ids: Set<string>, folder?: string): Collection {
  const goes = ({ id, group }: SerialBookmark) =>
    ids.has(id) && (folder === undefined || bookmarkInFolder(group, folder));
  return {
    bookmarks: bookmarks.filter((item) => !goes(item)),
    folders: folder ? folders.filter((path) => !bookmarkInFolder(path, folder)) : folders,
  };
}

type FormFields = Pick<SerialBookmark, 'name' | 'group' | 'serial'>;

/**
 * With the items that the form made, each in the place of the item with its id or else at the end. Of an item that
 * was `shown` in the form, only what the user changed there is written: others may have changed the rest.
 * Notes, tags, verdict and screenshot describe a serial: they stay for as long as it does.
 */
export function withFormItems(
  { bookmarks, folders }: Collection,
  items: SerialBookmark[],
  shown: Partial<FormFields> = {},
): Collection {
  const byId = new Map(items.map((item) => [item.id, item]));
  const changed = bookmarks.map((old) => {
    const item = byId.get(old.id);
    if (!item) return old;
    byId.delete(old.id);
    const typed: FormFields = { name: item.name, group: item.group, serial: item.serial };
    const { name, group, serial } = withChanges<FormFields>(old, shown, typed);
    const { created_at } = old;
    const rest = serial === old.serial ? old : item;
    return { ...rest, name, group, serial, created_at, updated_at: item.updated_at };
  });
  return { bookmarks: [...changed, ...byId.values()], folders };
}

const SCREENSHOT = ['image_url', 'image_source', 'image_serial_hash'] as const;

/**
 * With codes from the catalogue. A serial that is saved already, letter for letter, keeps its place, name and
 * folder, and its screenshot unless the catalogue has a picture.
 */
export function withCatalogueItems(
  { bookmarks, folders }: Collection,
  codes: readonly object[],
): Collection & { added: number } {
  const items = [...bookmarks];
  const places = new Map(items.map(({ serial }, at) => [serial, at]));
  for (const item of codes.map(normalizeBookmarkForRenderer)) {
    const at = places.get(item.serial) ?? items.length;
    const old = items[at];
    places.set(item.serial, at);
    if (old && !item.image_url) for (const field of SCREENSHOT) item[field] = old[field];
    items[at] = old
      ? { ...item, id: old.id, name: old.name, group: old.group, created_at: old.created_at }
      : item;
  }
  return { bookmarks: items, folders, added: items.length - bookmarks.length };
}

/** Titles that nobody has yet: a known name, numbered from its second use on, or "Saved item" and a number. */
export function freeTitles(
  names: readonly (string | undefined)[],
  others: readonly SerialBookmark[],
): string[] {
  const taken = new Set(others.map(({ name }) => name));
  const lastNumber = new Map<string | undefined, number>();
  return names.map((name) => {
    const titleOf = (number: number) => {
      if (!name) return `Saved item ${number}`;
      return number > 1 ? `${name} (${number})` : name;
    };
    let number = lastNumber.get(name) ?? 1;
    while (taken.has(titleOf(number))) number++;
    lastNumber.set(name, number);
    taken.add(titleOf(number));
    return titleOf(number);
  });
}

/** Whether an item is still called what it was when no name was known. */
export const lacksName = ({ name }: SerialBookmark) => /^(Saved item \d+|Untitled Serial( \d+)?)$/.test(name);

/** With names, given by serial, for the items that lack one. */
export function withNames({ bookmarks, folders }: Collection, names: Map<string, string>): Collection {
  const nameable = bookmarks.filter((item) => lacksName(item) && names.has(item.serial));
  const titles = freeTitles(
    nameable.map(({ serial }) => names.get(serial)),
    bookmarks,
  );
  const renamed = new Map(nameable.map((item, at) => [item, { ...item, name: titles[at]! }]));
  return { bookmarks: bookmarks.map((item) => renamed.get(item) ?? item), folders };
}
