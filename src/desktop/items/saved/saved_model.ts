import type { SavedItemsFile } from '../../../bridges/desktop_contract';
import { fieldsOf } from '../../../shared/loose_data';
import { byText, textOf } from '../../../shared/text';

/** One Saved Item. */
export type SerialBookmark = SavedItemsFile['bookmarks'][number];

/** All Saved Items, and the folders that were made for them. */
export interface Collection {
  bookmarks: SerialBookmark[];
  folders: string[];
}

/** Not a folder: the view of every item. */
export const ALL = 'All';
export const DEFAULT_FOLDER = 'Default';
const UNTITLED = 'Untitled Serial';
const LONGEST_PATH = 180;
const SEPARATOR = ' / ';

export const bookmarkNow = () => new Date().toISOString();
const bookmarkId = () => `bm_${Date.now().toString(36)}_${Math.random().toString(36).slice(2, 8)}`;

/** A complete Saved Item from whatever a file, a form or the catalogue has of one. */
export function normalizeBookmarkForRenderer(input: unknown): SerialBookmark {
  const row = fieldsOf(input);
  const raw = (field: string) => String(row[field] || '');
  const trimmed = (field: string) => raw(field).trim();
  const tags = Array.isArray(row.tags) ? row.tags : raw('tags').split(/[;,|]/);
  const now = row.created_at && row.updated_at ? '' : bookmarkNow();
  return {
    id: trimmed('id') || bookmarkId(),
    name: trimmed('name') || UNTITLED,
    group: trimmed('group') || DEFAULT_FOLDER,
    serial: trimmed('serial'),
    source: trimmed('source'),
    listing: trimmed('listing'),
    type: trimmed('type'),
    manufacturer: trimmed('manufacturer'),
    rarity: trimmed('rarity'),
    creator: trimmed('creator'),
    classification: trimmed('classification'),
    url: trimmed('url'),
    tags: tags.map(textOf).filter(Boolean),
    notes: trimmed('notes'),
    dorvane_validator: trimmed('dorvane_validator') || trimmed('dorvane_result'),
    dorvane_validator_detail: trimmed('dorvane_validator_detail'),
    image_url: raw('image_url'),
    image_source: raw('image_source'),
    image_serial_hash: raw('image_serial_hash'),
    source_name: raw('source_name'),
    name_source: raw('name_source'),
    decoded_identity: { ...fieldsOf(row.decoded_identity) },
    created_at: raw('created_at') || now,
    updated_at: raw('updated_at') || now,
  };
}

const segmentsOf = (path: string) => (path || DEFAULT_FOLDER).split('/').map(textOf);

/** Whether a path is this folder or lies below it, however either is spaced. */
export function bookmarkInFolder(group: string, folder: string): boolean {
  const segments = segmentsOf(group);
  return segmentsOf(folder).every((segment, at) => segment === segments[at]);
}

/** Every folder by name: those that were made, those that items name, and all above them. */
function bookmarkGroups({ bookmarks, folders }: Collection): string[] {
  const tree = new Set([...folders, ...bookmarks.map(({ group }) => group)]);
  // A set's loop also meets what is added meanwhile.
  for (const path of tree) {
    const parent = path.slice(0, Math.max(0, path.lastIndexOf('/'))).trim();
    if (parent) tree.add(parent);
  }
  return [...tree].sort(byText);
}

/** How many items lie in "All" and in each folder with those below it, in the order of the tree. */
export function bookmarkGroupCounts(collection: Collection): Map<string, number> {
  const counts = new Map<string, number>();
  for (const { group } of collection.bookmarks)
    for (const segments = segmentsOf(group); segments.length; segments.pop()) {
      const path = segments.join(SEPARATOR);
      counts.set(path, (counts.get(path) ?? 0) + 1);
    }
  const countOf = (path: string) => [path, counts.get(segmentsOf(path).join(SEPARATOR)) ?? 0] as const;
  const folders = bookmarkGroups(collection).filter((path) => path !== ALL);
  return new Map([[ALL, collection.bookmarks.length], ...folders.map(countOf)]);
}

/** A typed path in its one spelling; empty when no folder can be called so. */
export function canonicalFolderPath(typed: string): string {
  const segments = typed.split('/').map((segment) => segment.trim().replace(/\s+/g, ' '));
  const path = segments.join(SEPARATOR);
  return segments.includes('') || path === ALL || path.length > LONGEST_PATH ? '' : path;
}

/** The serials of some items, one for each line that they hold. */
export function bookmarkSerialLinesForEntries(entries: readonly { serial: string }[]): string[] {
  return entries.flatMap(({ serial }) => serial.split(/\r?\n/).map(textOf).filter(Boolean));
}

/** A serial short enough for one line. */
export function bookmarkSummarySerial(serial: string): string {
  return serial.length > 82 ? `${serial.slice(0, 42)}...${serial.slice(-24)}` : serial || 'No serial';
}
