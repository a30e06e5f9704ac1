import type { InventoryEntry } from '../../../bridges/desktop_contract';
import { byText, lowerText, textOf } from '../../../shared/text';
import { distinctLines, invDisplayName, isNumber } from '../../cards/card_entry';

/** The equipment slots by their numbers. */
const INV_EQUIP_SLOTS = [
  'Weapon 1',
  'Weapon 2',
  'Weapon 3',
  'Weapon 4',
  'Shield',
  'Ordnance',
  'Repkit',
  'Enhancement',
  'Class Mod',
];

/** From the lowest to the highest. */
const INV_RARITY_RANK = ['Common', 'Uncommon', 'Rare', 'Epic', 'Legendary', 'Pearlescent'];
const CATEGORIES = ['Guns', 'Shields', 'Ordnance', 'Repkits', 'Enhancements', 'Class Mods'];

/** The choice of a filter that lets everything pass. */
export const ALL = 'All';

/** Names a row across drawings: two copies of an item differ by their place. */
export function invEntryKey({
  serial,
  origin = '',
  label = '',
  backpack_index,
  slot,
}: InventoryEntry): string {
  const position = backpack_index ?? slot ?? '';
  return `${textOf(serial) || label}:${origin}:${position}`;
}

/** The class that colours a tile. */
export function invRarityClass(entry?: InventoryEntry): string {
  const rarity = lowerText(entry?.rarity);
  // By their beginnings, the highest first: "Pearl" is a rarity too, and "Uncommon" holds "common".
  const name = INV_RARITY_RANK.map(lowerText).findLast((known) => rarity.includes(known.slice(0, 5)));
  return `inv-rarity-${name ?? 'unknown'}`;
}

const typeOf = (entry: InventoryEntry) => entry.item_type || entry.character_class;

/** An item in one line. */
export function invEntryMetaLine(entry: InventoryEntry): string {
  const { label, category, manufacturer, rarity, level } = entry;
  const facts = [label, category, typeOf(entry), manufacturer, rarity, entry.damage_type || entry.element];
  const perks = distinctLines(entry.red_text, entry.perk_lines, entry.description_lines).slice(0, 2);
  return [...facts, isNumber(level) && level >= 0 && `L${level}`, ...perks].filter(Boolean).join(' · ');
}

/** A place in the grid of worn items. */
interface EquippedSlot {
  label: string;
  entry?: InventoryEntry;
}

/** The nine slots, filled or not, and after them whatever else is worn. */
export function equippedSlots(rows: readonly InventoryEntry[]): EquippedSlot[] {
  const others = rows.filter(({ slot }) => !isNumber(slot) || !INV_EQUIP_SLOTS[slot]);
  return [
    ...INV_EQUIP_SLOTS.map((label, at) => ({ label, entry: rows.findLast(({ slot }) => slot === at) })),
    ...others.map((entry) => ({ label: entry.label || 'Equipped', entry })),
  ];
}

/** What each filter list, by its id, compares of a row. */
const FILTERED_BY = {
  invRarityFilter: (entry: InventoryEntry) => entry.rarity,
  invDamageFilter: (entry: InventoryEntry) => entry.damage_type,
  invTypeFilter: typeOf,
  invManufacturerFilter: (entry: InventoryEntry) => entry.manufacturer,
};

type FilterList = keyof typeof FILTERED_BY;
export const FILTER_LISTS = Object.keys(FILTERED_BY) as FilterList[];

/** What a filter list offers for these rows. */
export function filterChoices(list: FilterList, rows: readonly InventoryEntry[]): string[] {
  const values = new Set(rows.map((row) => FILTERED_BY[list](row) ?? ''));
  return [ALL, ...[...values].filter(Boolean).sort(byText)];
}

/** How the user wants to see the backpack. */
export interface BackpackView {
  category: string;
  search: string;
  chosen: Partial<Record<FilterList, string>>;
  sort: string;
  direction: 'asc' | 'desc';
}

function searchText(entry: InventoryEntry): string {
  const { label, summary, manufacturer, item_type, character_class, category, rarity, damage_type } = entry;
  const facts = [label, summary, manufacturer, item_type, character_class, category, rarity, damage_type];
  return [invDisplayName(entry), ...facts, entry.serial, entry.set].join(' ').toLowerCase();
}

type Order = (a: InventoryEntry, b: InventoryEntry) => number;

const byNumber =
  (read: (entry: InventoryEntry) => unknown, missing: number): Order =>
  (a, b) => {
    const [first, second] = [read(a), read(b)];
    return (isNumber(first) ? first : missing) - (isNumber(second) ? second : missing);
  };

/** A row without a place in the backpack has only just arrived. */
const byRecency = byNumber((entry) => entry.backpack_index, 1e9);

/** Each from low to high. */
const ORDERS: Record<string, Order> = {
  rarity: byNumber((entry) => INV_RARITY_RANK.indexOf(entry.rarity ?? ''), -1),
  level: byNumber((entry) => entry.level, -1),
  type: (a, b) => byText(a.item_type || a.category || '', b.item_type || b.category || ''),
  manufacturer: (a, b) => byText(a.manufacturer ?? '', b.manufacturer ?? ''),
};

/** The rows that pass the filters, in the chosen order; equals go from A to Z in both directions. */
export function viewBackpack(rows: readonly InventoryEntry[], view: BackpackView): InventoryEntry[] {
  const term = lowerText(view.search);
  const admits = (choice: string | undefined, value: unknown) =>
    !choice || choice === ALL || choice === value;
  const passes = (row: InventoryEntry) =>
    admits(view.category, CATEGORIES.includes(row.category ?? '') ? row.category : 'Other') &&
    FILTER_LISTS.every((list) => admits(view.chosen[list], FILTERED_BY[list](row))) &&
    (!term || searchText(row).includes(term));
  const order = ORDERS[view.sort] ?? byRecency;
  const sign = view.direction === 'asc' ? 1 : -1;
  const invCompare: Order = (a, b) => sign * order(a, b) || byText(invDisplayName(a), invDisplayName(b));
  return rows.filter(passes).sort(invCompare);
}

/** The serials of these rows, copies included. */
export function serialsOf(rows: readonly InventoryEntry[]): string[] {
  return rows.map(({ serial }) => textOf(serial)).filter((serial) => serial.startsWith('@U'));
}
