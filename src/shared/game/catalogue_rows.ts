import { validSerial } from '../serial_text';
import { compactKey, textOf } from '../text';
import type { Steps } from '../turns';

/** The files of item codes that come with the app, in the order in which their rows are merged. */
export const CATALOGUE_FILES = [
  { file: 'Qeltmod_ryx_codes.json', source: 'RYX', label: 'RYX' },
  { file: 'Qeltmod_lootlemon_codes.json', source: 'Lootlemon', label: 'Lootlemon' },
  { file: 'custom_bl4_codes.json', source: 'QELT Custom', label: 'QELT' },
] as const;

/** One item code of the phone's catalogue. */
export interface CodeCatalogRow {
  /** The source and the serial, so that no two rows share one. */
  id: string;
  name: string;
  serial: string;
  source: string;
  type: string;
  category: string;
  manufacturer: string;
  rarity: string;
  creator: string;
  classification: string;
  listing: Listing;
  dlc: string | string[];
  deserialized: string;
  level: number | string | null;
  image: string;
  url: string;
  tags: string[];
}

type Listing = 'Modded' | 'Vuzed' | 'Lootlemon' | '';
type Entry = Record<string, unknown>;

/** The first value that says something, by the names that different catalogues use for it. */
function first(entry: Entry, ...names: string[]): unknown {
  for (const name of names) if (entry[name]) return entry[name];
  return undefined;
}
const firstText = (entry: Entry, ...names: string[]) => textOf(first(entry, ...names));

const LISTINGS = new Map<string, Listing>([
  ['modded', 'Modded'],
  ['vuzed', 'Vuzed'],
  ['lootlemon', 'Lootlemon'],
]);
const VERDICTS = ['modded', 'vuzed'];
/** Lists that codes are collected in, and that say nothing about the codes. */
const COLLECTIONS = new Set(['', 'custom_static', 'ryx', 'qelt_custom', 'custom']);

/** Under which heading the catalogue lists a code. */
function normalizeListingValue(
  entry: Entry,
  source: string,
  classification: string,
  tags: readonly string[],
): Listing {
  if (compactKey(source) === 'lootlemon') return 'Lootlemon';
  const key = compactKey(
    first(entry, 'listing', 'targetListing', 'destination', 'bucket', 'folder', 'vuzedOrModded', 'list'),
  );
  if (!COLLECTIONS.has(key)) return LISTINGS.get(key) ?? '';
  const verdict = compactKey(classification || first(entry, 'classification', 'vuzedOrModded'));
  if (VERDICTS.includes(verdict)) return LISTINGS.get(verdict) ?? '';
  const marks = new Set(tags.map(compactKey));
  return LISTINGS.get(VERDICTS.find((word) => marks.has(word)) ?? '') ?? '';
}

/** The row of a catalogue entry, or nothing when it holds no item code. */
export function normalizeCode(entry: Entry, source: string): CodeCatalogRow | null {
  const serial = firstText(entry, 'serial', 'code', 'base85', 'Base85', 'value');
  if (!validSerial(serial)) return null;
  const type = firstText(entry, 'type', 'itemType', 'category', 'item_category', 'gear_type');
  const classification = firstText(entry, 'classification', 'vuzedOrModded');
  const tags = readTags(entry.tags);
  const parameters = entry.catalog_parameters as Entry | null | undefined;
  return {
    id: `${compactKey(source)}:${serial}`,
    name: firstText(entry, 'name', 'title', 'label', 'displayName', 'itemName') || `${source} Serial`,
    serial,
    source,
    type,
    category: firstText(entry, 'category', 'group') || type,
    manufacturer: firstText(entry, 'manufacturer', 'maker', 'mfr'),
    rarity: firstText(entry, 'rarity', 'quality'),
    creator: firstText(entry, 'creator', 'author', 'creatorName'),
    classification,
    listing: normalizeListingValue(entry, source, classification, tags),
    dlc: (first(entry, 'dlc', 'dlc_pack', 'content') || parameters?.dlc || '') as string | string[],
    deserialized: (first(entry, 'deserialized', 'human') ?? '') as string,
    level: (entry.level ?? entry.item_level ?? entry.itemLevel ?? null) as number | string | null,
    image: firstText(entry, 'image_url', 'imageUrl', 'image', 'thumbnail', 'screenshot', 'picture'),
    url: firstText(entry, 'url', 'websiteUrl', 'lootlemon_url', 'link'),
    tags,
  };
}

function readTags(value: unknown): string[] {
  return Array.isArray(value) ? value.map(textOf) : textOf(value).split(/[;,|]/).map(textOf).filter(Boolean);
}

/** Codes lie a few levels deep. What goes on for thousands is damaged, and would end the whole reading. */
const DEEPEST = 100;

/** The row of an entry; nothing also when the entry is too malformed to be read. */
function readCode(entry: Entry, source: string): CodeCatalogRow | null {
  try {
    const row = normalizeCode(entry, source);
    // These stay as they were stored, and searches make a text of them. What can't become one throws here.
    String([row?.dlc, row?.level, row?.deserialized]);
    return row;
  } catch {
    return null;
  }
}

/** Collects the rows of all item codes in a value; the first row of a serial wins. */
function* walkCatalog(
  value: object,
  source: string,
  rows: CodeCatalogRow[],
  seen: Set<string>,
  depth = 0,
): Steps {
  if (!Array.isArray(value)) {
    const row = readCode(value as Entry, source);
    if (row && !seen.has(row.serial)) {
      seen.add(row.serial);
      rows.push(row);
      yield;
    }
  }
  for (const part of Object.values(value))
    if (typeof part === 'object' && part !== null && depth < DEEPEST)
      yield* walkCatalog(part, source, rows, seen, depth + 1);
}

/** The rows of a catalogue file. Throws when its text is no JSON. */
export function* readCatalogue(text: string, source: string): Steps<CodeCatalogRow[]> {
  const rows: CodeCatalogRow[] = [];
  yield* walkCatalog([JSON.parse(text)], source, rows, new Set());
  return rows;
}

/** One list of several files' rows; a serial that an earlier file has is left out. */
export function mergeCatalogues<Row extends { serial: string }>(lists: readonly (readonly Row[])[]): Row[] {
  const bySerial = new Map<string, Row>();
  for (const row of lists.flat()) if (!bySerial.has(row.serial)) bySerial.set(row.serial, row);
  return [...bySerial.values()];
}
