import { withChanges } from '../../shared/records';
import { validSerial } from '../../shared/serial_text';
import { compactKey, textOf } from '../../shared/text';
import { FIRST_PC } from '../connection/known_pcs';
import type { SerialBookmark } from '../state';

/** A bookmark as it is stored. */
interface KeptBookmark extends SerialBookmark {
  /** Saved on this phone since it came from the PC, so that no newer copy takes its place. */
  saved_on_phone?: boolean;
  /** The id of a pairing with the PC that it came from. */
  pc?: string;
}

/** What the user gives a bookmark. */
type BookmarkText = Pick<SerialBookmark, 'name' | 'group' | 'serial'>;

/** What the form was filled with; its id is empty for a new bookmark. */
export type FilledForm = BookmarkText & Pick<SerialBookmark, 'id'>;

export const NEW_BOOKMARK: FilledForm = { id: '', name: '', group: '', serial: '' };

/** The bookmarks whose name, group or serial holds the search text. */
export function findBookmarks(list: readonly SerialBookmark[], search: string): SerialBookmark[] {
  const wanted = search.trim().toLowerCase();
  return list.filter(({ name, group, serial }) =>
    `${name} ${group} ${serial}`.toLowerCase().includes(wanted),
  );
}

const asSaved = ({ name, group, serial }: BookmarkText): BookmarkText => ({
  name: textOf(name) || 'Unnamed',
  group: textOf(group),
  serial: textOf(serial),
});

/**
 * Saves a form: over the bookmark that it was `filled` with, which moves to the end, or as a new one. Of an earlier
 * bookmark only that is changed in which the form differs from it: another tab may have changed the rest.
 */
export function saveBookmark(
  list: readonly SerialBookmark[],
  form: BookmarkText,
  now: Date,
  filled = NEW_BOOKMARK,
): SerialBookmark[] {
  const typed = asSaved(form);
  const earlier = list.find(({ id }) => id === filled.id);
  const time = now.toISOString();
  const saved: KeptBookmark = {
    ...(earlier ? withChanges<SerialBookmark>(earlier, filled, typed) : typed),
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

/** Puts an item of a player's inventory at the end. A bookmark of this very item keeps what the user has made of it. */
export function bookmarkInventoryItem(
  list: readonly SerialBookmark[],
  name: string,
  serial: string,
  now: Date,
): SerialBookmark[] {
  const key = `inv-${compactKey(serial)}`;
  const earlier = list.find((bookmark) => bookmark.id.startsWith(key) && bookmark.serial === serial);
  const others = list.filter((bookmark) => bookmark !== earlier);
  const id = freeId(key, new Set(others.map((bookmark) => bookmark.id)));
  const time = now.toISOString();
  const item = { id, name, group: 'Inventory', serial, metadata: {}, ...earlier };
  return [...others, { ...item, created_at: time, updated_at: time }];
}

/** Keys made of serials lose their letter case, so that two items can get the same one. */
function freeId(id: string, taken: ReadonlySet<string>): string {
  let free = id;
  for (let number = 2; taken.has(free); number++) free = `${id}-${number}`;
  return free;
}

/**
 * Puts a PC's present list in place of its earlier one, by whichever of its `pairings` that came. What was saved on the
 * phone, or came from another PC, stays as it is.
 */
export function mergeDesktopBookmarks(
  list: readonly KeptBookmark[],
  pulled: readonly SerialBookmark[],
  pairings: readonly string[],
): SerialBookmark[] {
  // Items out of an inventory, and bookmarks from before there was this mark, are known by their ids alone.
  const own = list.filter(({ id, saved_on_phone: saved }) => saved || /^(mobile|inv)-/.test(id));
  const ownIds = new Set(own.map(({ id }) => id));
  const [pc] = pairings;
  const present: KeptBookmark[] = pulled.filter(({ id }) => !ownIds.has(id)).map((item) => ({ ...item, pc }));
  // Both PCs may have an item from the same backup.
  const taken = new Set([...ownIds, ...present.map(({ id }) => id)]);
  const others = list.filter(({ id, pc: from = FIRST_PC }) => !pairings.includes(from) && !taken.has(id));
  return [...present, ...others, ...own];
}
