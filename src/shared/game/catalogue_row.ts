import { lowerText, textOf } from '../text';
import { RYX_SEARCH_MANUFACTURERS } from './catalogue_options';

/** One item code of a catalogue. Rows come from files and hosts, so no field is sure to be there. */
export interface CatalogueRow {
  name?: unknown;
  type?: unknown;
  /** What the catalogue calls an item that the game's data name otherwise. Players look for it by either. */
  listed?: { name?: unknown; type?: unknown };
  category?: unknown;
  /** The class of a class mod, where the row's type does not tell it. */
  character_class?: unknown;
  manufacturer?: unknown;
  rarity?: unknown;
  creator?: unknown;
  listing?: unknown;
  source?: unknown;
  classification?: unknown;
  serial?: unknown;
  notes?: unknown;
  item_level?: unknown;
  dorvane_validator?: unknown;
  url?: unknown;
  tags?: unknown;
  dlc?: unknown;
  content?: unknown;
  votes?: unknown;
  catalog_parameters?: unknown;
}

/** A key for comparing names: lower-case letters and digits only. */
export function compact(value: unknown): string {
  return lowerText(value).replace(/[^a-z0-9]+/g, '');
}

/** The texts of a list without empty ones and repetitions; letter case makes no difference. */
export function unique(values: readonly unknown[]): string[] {
  const found = new Map<string, string>();
  for (const value of values) {
    const text = textOf(value);
    const key = text.toLowerCase();
    if (text && !found.has(key)) found.set(key, text);
  }
  return [...found.values()];
}

const MANUFACTURERS = new Map([
  ...RYX_SEARCH_MANUFACTURERS.map((name) => [compact(name), name] as const),
  ['classmod', 'Classmod'],
  ['classmods', 'Classmod'],
  ['unknown', 'Unknown'],
]);

/** The manufacturer that a text names, as the catalogue spells it, or nothing. */
export function knownManufacturer(value: unknown): string {
  return MANUFACTURERS.get(compact(value)) ?? '';
}

/** Who made the item; many rows tell it only as their category. */
export function rowManufacturer(row: CatalogueRow): string {
  return knownManufacturer(row.manufacturer) || knownManufacturer(row.category);
}

/** The classes, each with its hero and the words that players search it by. */
const CLASSES = [
  { name: 'Paladin', hero: 'amon', words: 'amon paladin' },
  { name: 'Gravitar', hero: 'harlowe', words: 'harlowe gravitar' },
  { name: 'Siren', hero: 'vex', words: 'vex siren' },
  { name: 'Exo Soldier', hero: 'rafa', words: 'rafa exo soldier' },
  { name: 'C4SH', hero: 'c4sh', words: 'cash c4sh robo dealer' },
  { name: 'Loveless', hero: 'loveless', words: 'loveless hacker corpo hacker' },
];
const CLASS_NAMES = new Map(CLASSES.map(({ name }) => [name.toLowerCase(), name]));
const HEROES = new Map(CLASSES.map(({ name, hero }) => [hero, name]));
const CLASS_WORDS = new Map(CLASSES.map(({ name, words }) => [name, words]));
const CLASSMOD = new Set(['classmod', 'class mod', 'class mods']);

export const namesClassmod = (value: unknown) => CLASSMOD.has(lowerText(value));

/** The class of a hero's name: "Paladin" for "Amon". */
export const classOfHero = (value: unknown) => HEROES.get(lowerText(value)) ?? '';

/** The class that a text names, by its own name or its hero's. */
export function canonicalClass(value: unknown): string {
  return CLASS_NAMES.get(lowerText(value)) ?? classOfHero(value);
}

/** The class of a class mod, or nothing. */
function rowClass(row: CatalogueRow): string {
  return CLASS_NAMES.get(lowerText(row.type)) ?? canonicalClass(row.character_class);
}

export function isClassmodCatalogItem(row: CatalogueRow): boolean {
  return namesClassmod(row.category) || namesClassmod(row.type) || rowClass(row) !== '';
}

/** Words by which players find a class mod though the row does not hold them. */
export function classmodSearchAliases(row: CatalogueRow): string {
  if (!isClassmodCatalogItem(row)) return '';
  const words = CLASS_WORDS.get(rowClass(row));
  return `class mod class mods classmod classmods${words ? ` ${words}` : ''}`;
}

/** The content packs that a row names, each once. */
export function rowDlcPacks(row: CatalogueRow): string[] {
  const parameters = row.catalog_parameters as CatalogueRow | null | undefined;
  const named = [row.dlc, parameters?.dlc, parameters?.content, row.content];
  return named.some(Boolean) ? unique(named.flat()) : [];
}

/** What a row's content packs are called together. */
export function rowDlcLabel(row: CatalogueRow): string {
  return dlcLabel(rowDlcPacks(row));
}

export const dlcLabel = (packs: readonly string[]) => (packs.length > 1 ? 'Mixed DLC' : (packs[0] ?? ''));
