import { withChanges } from '../../shared/records';
import { validSerial } from '../../shared/serial_text';
import { compactKey, textOf } from '../../shared/text';
import type { SerialBookmark } from '../state';

/** A bookmark as it is stored. */
interface KeptBookmark extends SerialBookmark {
  /** Saved on this phone since it came from the PC, so that no newer copy takes its place. */
  saved_on_phone?: boolean;
}

/** A bookmark in the form; its id is empty for a new one. */
export type BookmarkForm = Pick<SerialBookmark, 'id' | 'name' | 'group' | 'serial'>;

/** The bookmarks whose name, group or serial holds the search text. */
export function findBookmarks(list: readonly SerialBookmark[], search: string): SerialBookmark[] {
  const wanted = search.trim().toLowerCase();
  return list.filter(({ name, group, serial }) =>
    `${name} ${group} ${serial}`.toLowerCase().includes(wanted),
  );
}

/**
 * Saves a form: over the bookmark that it shows, which moves to the end, or as a new one. Unless the user
 * `picked` that bookmark in the list, another serial is another bookmark: who types in one item after the
 * other keeps them all. Of an earlier bookmark only that is changed in which the form differs from what it was
 * `filled` with: another tab may have changed the rest.
 */
export function saveBookmark(
  list: readonly SerialBookmark[],
  { picked, ...form }: BookmarkForm & { picked?: boolean },
  now: Date,
  filled: Partial<BookmarkForm> = {},
): SerialBookmark[] {
  const typed = {
    id: form.id,
    name: textOf(form.name) || 'Unnamed',
    group: textOf(form.group),
    serial: textOf(form.serial),
  };
  const earlier = list.find(
    ({ id, serial }) => id === form.id && (picked || typed.serial === (filled.serial ?? serial)),
  );
  const time = now.toISOString();
  const saved: KeptBookmark = {
    ...(earlier ? withChanges(earlier, filled, typed) : typed),
    id: earlier?.id ?? `mobile-${now.getTime()}`,
    created_at: earlier?.created_at ?? time,
    updated_at: time,
    metadata: earlier?.metadata ?? {},
    saved_on_phone: true,
  };
  return [...list.filter(({ id }) => id !== saved.id), saved];
}

/** The PC's Saved Items as bookmarks. What holds no single serial is left out. */
export function readDesktopBookmarks(received: unknown, now: Date): SerialBookmark[] {
  const time = now.toISOString();
  const taken = new Set<string>();
  return (Array.isArray(received) ? received : [])
    .filter((item) => validSerial(item?.serial))
    .map((item: Partial<SerialBookmark>) => {
      const serial = textOf(item.serial);
      const id = freeId(textOf(item.id) || `pc-${compactKey(serial)}`, taken);
      taken.add(id);
      return {
        id,
        name: textOf(item.name) || 'Unnamed',
        group: textOf(item.group) || 'Default',
        serial,
        created_at: item.created_at || time,
        updated_at: item.updated_at || time,
        metadata: item.metadata ?? {},
      };
    });
}

/** Adds an item of a player's inventory at the end, in place of an earlier bookmark of this very item. */
export function bookmarkInventoryItem(
  list: readonly SerialBookmark[],
  name: string,
  serial: string,
  now: Date,
): SerialBookmark[] {
  const key = `inv-${compactKey(serial)}`;
  const others = list.filter((bookmark) => !(bookmark.id.startsWith(key) && bookmark.serial === serial));
  const id = freeId(key, new Set(others.map((bookmark) => bookmark.id)));
  const time = now.toISOString();
  return [
    ...others,
    { id, name, group: 'Inventory', serial, created_at: time, updated_at: time, metadata: {} },
  ];
}

/** Keys made of serials lose their letter case, so that two items can get the same one. */
function freeId(id: string, taken: ReadonlySet<string>): string {
  let free = id;
  for (let number = 2; taken.has(free); number++) free = `${id}-${number}`;
  return free;
}

/** Puts the PC's present list in place of its earlier one. What was saved on the phone stays as it is. */
export function mergeDesktopBookmarks(
  list: readonly KeptBookmark[],
  pulled: readonly SerialBookmark[],
): SerialBookmark[] {
  const own = list.filter(({ id, saved_on_phone: saved }) => saved || /^(mobile|inv)-/.test(id));
  const ownIds = new Set(own.map(({ id }) => id));
  return [...pulled.filter(({ id }) => !ownIds.has(id)), ...own];
}
