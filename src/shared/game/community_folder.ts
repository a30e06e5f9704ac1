import { findSerials } from '../serial_text';

/** A folder of Saved Items as it is shared with other users: complete in itself, without anything about its owner. */
export interface CommunityFolder {
  version: 1;
  title: string;
  creator: string;
  description: string;
  /** Paths of the subfolders relative to the shared folder, which itself is the empty path. */
  folders: string[];
  items: { name: string; folder: string; serial: string }[];
}

interface SavedRow {
  name?: unknown;
  serial?: unknown;
  group?: unknown;
}

interface SavedFile<Row extends SavedRow> {
  bookmarks: readonly Row[];
  folders?: readonly string[];
}

interface ImportedItem {
  id: string;
  name: string;
  serial: string;
  group: string;
  created_at: string;
  updated_at: string;
  source: 'Community folder';
}

const MAX_BYTES = 16 * 1024 * 1024;
const LONGEST_PATH = 180;
const SEPARATOR = ' / ';

/** The id of a published folder. */
const ID = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what shared texts must not hold.
const CONTROL = /[\x00-\x08\x0b\x0c\x0e-\x1f]/;

/** The trimmed text of a field. Throws, with the field's name, when it breaks the rules of shared texts. */
function checkedText(value: unknown, label: string, limit: number, required = true): string {
  if (typeof value !== 'string') throw new Error(`${label} must be text.`);
  const text = value.trim();
  if ((required && !text) || text.length > limit || CONTROL.test(text))
    throw new Error(`${label} is empty, too long, or contains control characters.`);
  return text;
}

function subfolder(value: unknown): string {
  const path = checkedText(value || '', 'Subfolder', 160, false);
  if (!path) return '';
  const parts = path.split('/').map((part) => part.trim());
  if (parts.some((part) => !part || part === '.' || part === '..' || part.includes('\\')))
    throw new Error('Invalid subfolder path.');
  return parts.join(SEPARATOR);
}

/** A document checked and brought into its one form. Throws what the user reads when it breaks a rule. */
function normalize(input: unknown): CommunityFolder {
  const { version, title, creator, description, folders, items } = (input ?? {}) as Record<string, unknown>;
  if (version !== 1 || !Array.isArray(items) || !items.length)
    throw new Error('Choose a folder containing items.');
  const folder: CommunityFolder = {
    version,
    title: checkedText(title, 'Folder title', 80),
    creator: checkedText(creator, 'Display name', 80),
    description: checkedText(description || '', 'Description', 2000, false),
    folders: [...new Set(((folders ?? []) as unknown[]).map(subfolder))],
    items: items.map((item: (SavedRow & { folder?: unknown }) | null, at) => {
      const serial = item?.serial;
      if (typeof serial !== 'string' || findSerials(serial)[0] !== serial)
        throw new Error(`Item ${at + 1} is not one encoded @U code.`);
      const name = checkedText(item?.name || `Saved item ${at + 1}`, 'Item name', 180);
      return { name, folder: subfolder(item?.folder), serial };
    }),
  };
  if (new TextEncoder().encode(JSON.stringify(folder)).length > MAX_BYTES)
    throw new Error(
      'This folder exceeds the 16 MB sharing size. Split it into smaller folders; nothing was uploaded.',
    );
  return folder;
}

const canonical = (path: unknown) =>
  String(path || 'Default')
    .split('/')
    .map((part) => part.trim())
    .join(SEPARATOR);

/** The document of a Saved Items folder with everything below it. */
function exportFolder(
  bookmarks: readonly SavedRow[],
  folders: readonly string[],
  selected: string,
  details: { title: string; creator: string; description: string },
): CommunityFolder {
  if (!selected) throw new Error('Choose a bookmark folder to submit.');
  const root = canonical(selected);
  const inside = (path: string) => path === root || path.startsWith(root + SEPARATOR);
  const relative = (path: string) => path.slice(root.length + SEPARATOR.length);
  return normalize({
    ...details,
    version: 1,
    folders: folders.map(canonical).filter(inside).map(relative),
    items: bookmarks
      .map(({ name, serial, group }) => ({ name, serial, path: canonical(group) }))
      .filter(({ path }) => inside(path))
      .map(({ name, serial, path }) => ({ name, serial, folder: relative(path) })),
  });
}

/** The Saved Items with a shared folder added under a name that no folder has yet. */
function importFolder<Row extends SavedRow>(
  data: unknown,
  existing: SavedFile<Row>,
  idFactory: () => string,
  requestedName = '',
): { destination: string; version: 1; bookmarks: (Row | ImportedItem)[]; folders: string[] } {
  const { title, folders, items } = normalize(data);
  const taken = [
    ...(existing.folders ?? []),
    ...existing.bookmarks.map(({ group }) => String(group || 'Default')),
  ];
  const base = checkedText(requestedName || title, 'Destination folder', 80).replace(/[/\\]/g, '-');
  let destination = base;
  // "All" stands for every folder at once; a folder of that name could never be opened.
  const isTaken = (name: string) =>
    name === 'All' || taken.some((path) => path === name || path.startsWith(name + SEPARATOR));
  for (let number = 2; isTaken(destination); number++) destination = `${base} (${number})`;
  const place = (path: string) => {
    const full = path ? destination + SEPARATOR + path : destination;
    if (full.length > LONGEST_PATH)
      throw new Error('A subfolder path is too long to import. Choose a shorter destination name.');
    return full;
  };
  const now = new Date().toISOString();
  const added = items.map(
    ({ name, folder, serial }): ImportedItem => ({
      id: idFactory(),
      name,
      serial,
      group: place(folder),
      created_at: now,
      updated_at: now,
      source: 'Community folder',
    }),
  );
  return {
    destination,
    version: 1,
    bookmarks: [...existing.bookmarks, ...added],
    folders: [...new Set([...taken, destination, ...folders.map(place), ...added.map(({ group }) => group)])],
  };
}

/** The rules that the desktop tools, their host and the online library have in common. */
export const communityFolderContract = { MAX_BYTES, ID, normalize, exportFolder, importFolder };
