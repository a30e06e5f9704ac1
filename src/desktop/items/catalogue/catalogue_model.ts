import type { Catalog, CatalogEntry } from '../../../bridges/desktop_contract';
import type { LineKind } from '../../../shared/dom/status_text';
import type { CatalogueRow } from '../../../shared/game/catalogue_row';
import { listOf } from '../../../shared/loose_data';
import { isSerial } from '../../../shared/serial_text';
import { lowerText, textOf } from '../../../shared/text';

/** One item code, with the marks of the look-up that completes it from the game's data. */
export interface Bl4CatalogEntry extends CatalogEntry, Pick<CatalogueRow, 'listed'> {
  card_resolved?: boolean;
  card_resolve_attempted?: boolean;
}

/** What rows are told apart by. */
export const bl4EntryId = (row: Bl4CatalogEntry) => String(row.id ?? '');

/** The rows that hold exactly one serial; no others are sent, saved or copied. */
export const bl4ValidSerialEntries = (rows: readonly Bl4CatalogEntry[]) =>
  rows.filter(({ serial }) => isSerial(serial));

const VERDICTS: { codes: string[]; label: string; kind: LineKind }[] = [
  { codes: ['pass', 'vuzed'], label: 'Vuzed', kind: 'ok' },
  { codes: ['fail', 'modded'], label: 'Modded', kind: 'warning' },
  { codes: ['error'], label: 'Error', kind: 'bad' },
  { codes: [], label: 'Unchecked', kind: 'warning' },
];

export const VERDICT_LABELS = VERDICTS.map(({ label }) => label);

/** The validator's verdict on a row, in words and as a colour. */
export function verdictOf(row: Bl4CatalogEntry): { label: string; kind: LineKind } {
  const code = lowerText(row.dorvane_validator);
  return VERDICTS.find(({ codes }) => codes.includes(code)) ?? VERDICTS.at(-1)!;
}

const sourcesOf = (row: Bl4CatalogEntry) => (Array.isArray(row.sources) ? row.sources : [row.source]);
const bl4IsRyxRow = (row: Bl4CatalogEntry) => sourcesOf(row).some((source) => lowerText(source) === 'ryx');

const IMAGE_FIELDS = ['image_url', 'imageUrl', 'image', 'thumbnail', 'screenshot'];
const hasImage = (row: object) => IMAGE_FIELDS.some((field) => textOf(Reflect.get(row, field)));

/** Tells why some of these rows have no picture of their own. */
export function bl4ImageHint(rows: readonly Bl4CatalogEntry[]): string {
  const ryx = rows.filter(bl4IsRyxRow);
  const [pictured, ryxPictured] = [rows.filter(hasImage).length, ryx.filter(hasImage).length];
  if (ryx.length && !ryxPictured)
    return 'RYX image metadata is not in this local cache yet. Click Refresh RYX once to load website images.';
  if (ryxPictured < ryx.length)
    return `${ryxPictured}/${ryx.length} RYX rows include images; local, Lootlemon, and custom rows may not.`;
  if (rows.length && !pictured) return 'No image URLs are available for these local rows.';
  return `${pictured}/${rows.length} visible rows include image URLs.`;
}

/** The facts of a row under its card. */
export function metaLine(row: Bl4CatalogEntry): string {
  const level = row.item_level && `Level ${row.item_level}`;
  const facts = [row.listing, row.type, row.rarity, row.element || row.damage_type, level];
  return facts.filter(Boolean).join(' | ');
}

/** The first thing that an item does, where that is known. */
export const firstPerk = (row: Bl4CatalogEntry) => listOf(row.perk_lines).map(textOf).find(Boolean);

/** All that the catalogue knows of a row, a fact a line. */
export function formatBl4Detail(row: Bl4CatalogEntry): string {
  const always = (label: string, value: unknown) => `${label}: ${value ?? ''}`;
  const optional = (label: string, value: unknown) => (value ? always(label, value) : '');
  const parameters = row.catalog_parameters ?? {};
  const identity = Object.entries(row.decoded_identity ?? {}).map(([key, value]) => `  ${key}: ${value}`);
  return [
    always('Name', row.name),
    always('Source', row.source),
    always('Listing', row.listing),
    always('Classification', row.classification),
    always('Dorvane Result', verdictOf(row).label),
    always('Type', row.type),
    always('Manufacturer', row.manufacturer),
    always('Rarity', row.rarity),
    optional('Element', row.element || row.damage_type),
    always('Creator', row.creator),
    always('Item Level', row.item_level || 'Unknown'),
    always('Sources', sourcesOf(row).filter(Boolean).join(', ')),
    always('Tags', Array.isArray(row.tags) ? row.tags.join(', ') : row.tags),
    optional('Red text', listOf(row.red_text).join(' | ')),
    optional('Perks', listOf(row.perk_lines).join(' | ')),
    optional('Lootlemon URL', row.url),
    optional('Image URL', row.image_url),
    optional('Notes', row.notes),
    optional('Catalog parameters', Object.keys(parameters).length && JSON.stringify(parameters)),
    'Decoded identity:',
    identity.join('\n') || '  Not available in catalog.',
  ]
    .filter(Boolean)
    .join('\n');
}

/** A row as the Saved Items take it: without its id, and in the folder of its type. */
export function bl4BookmarkPayload({ id: _id, ...row }: Bl4CatalogEntry): object {
  const unsaid = { created_at: '', updated_at: '' };
  return { ...row, ...unsaid, name: row.name || 'BL4 Code', group: row.type || row.listing || 'BL4 Codes' };
}

/** The different texts of a list, sorted without regard to letter case and accents. */
export function sortedUniqueText(values: unknown): string[] {
  const { compare } = new Intl.Collator(undefined, { sensitivity: 'base' });
  return [...new Set(listOf(values).map(textOf).filter(Boolean))].sort(compare);
}

/** How many rows came from where, with zero for what the host did not tell. */
export function countsOf({ counts, entries }: Catalog) {
  const { merged, lootlemon = 0, custom = 0, ryx = 0, duplicatesCollapsed = 0 } = counts ?? {};
  return { merged: merged || entries.length, lootlemon, custom, ryx, duplicatesCollapsed };
}
