/*
 * Decides whether a catalogue row passes each of the four filters: item type, rarity, manufacturer
 * and content pack. An empty choice or "All" passes every row, and otherwise the choice and the
 * row are brought to comparable names first. The lists of choices at the end come from the same
 * options that these rules understand.
 */
import { lowerText, textOf } from '../text';
import {
  ANY_DLC,
  RYX_DLC_SEARCH_OPTIONS,
  RYX_SEARCH_MANUFACTURERS,
  RYX_SEARCH_RARITIES,
  RYX_SEARCH_TYPE_OPTIONS,
} from './catalogue_options';
import {
  type CatalogueRow,
  canonicalClass,
  classOfHero,
  dlcLabel,
  isClassmodCatalogItem,
  knownManufacturer,
  namesClassmod,
  rowDlcPacks,
  rowManufacturer,
} from './catalogue_row';

/** The catalogue and the game call the same things differently. */
const SAME_TYPES = [
  ['sniper', 'sniper rifle'],
  ['grenade', 'ordnance'],
  ['heavy weapon', 'heavy gun ordnance'],
];

/** Whether a row is of the wanted item type; a class or its hero means the class mods of that class. */
export function matchesItemTypeFilter(row: CatalogueRow, wanted: unknown): boolean {
  const type = lowerText(wanted);
  if (!type || type === 'all') return true;
  if (namesClassmod(type)) return isClassmodCatalogItem(row);
  const rowType = lowerText(row.type);
  const heroClass = classOfHero(type);
  // "Amon" gives Paladin, which a row may state as its type or, by class or hero name, as its
  // character class.
  if (heroClass)
    return rowType === heroClass.toLowerCase() || canonicalClass(row.character_class) === heroClass;
  const same = SAME_TYPES.find((names) => names.includes(type));
  return same ? same.includes(rowType) : rowType === type;
}

/**
 * The search choices say "Pearlescent" and the submission choices "Pearl", so either must find
 * both.
 */
const PEARL = new Set(['pearl', 'pearlescent']);

export function matchesRarityFilter(row: CatalogueRow, wanted: unknown): boolean {
  const rarity = lowerText(wanted);
  if (!rarity || rarity === 'all') return true;
  const rowRarity = lowerText(row.rarity);
  return PEARL.has(rarity) ? PEARL.has(rowRarity) : rowRarity === rarity;
}

export function matchesManufacturerFilter(row: CatalogueRow, wanted: unknown): boolean {
  const name = textOf(wanted);
  if (!name || name === 'All') return true;
  // A row can match under two names: with manufacturer "Jakobs" and category "order" it passes for
  // Jakobs and for Order. The plain comparison also admits a category that is no known
  // manufacturer.
  return (
    textOf(row.category) === name || rowManufacturer(row) === name || knownManufacturer(row.category) === name
  );
}

/** Two names of one pack. */
const FIRST_PACK = ['Stone Demon', 'Bounty Pack 2'];

export function matchesDlcFilter(row: CatalogueRow, wanted: unknown): boolean {
  const pack = textOf(wanted);
  if (!pack || pack === 'All') return true;
  const packs = rowDlcPacks(row);
  const label = dlcLabel(packs);
  if (pack === ANY_DLC) return label !== '' && label !== 'Base Game';
  // A row that names no pack counts as base game. One that names the base game and another pack is
  // mixed, so it fails here but passes as any DLC.
  if (pack === 'Base Game') return label === '' || label === 'Base Game';
  if (FIRST_PACK.includes(pack)) return packs.some((name) => FIRST_PACK.includes(name));
  // Gilded Glory with Harmonica is labelled "Mixed DLC", and is found under that label and under
  // either pack.
  return label === pack || packs.includes(pack);
}

/** The choices of the four filters, as copies that a page may add to. */
export const mergeTypeFilters = () => [...RYX_SEARCH_TYPE_OPTIONS];
export const mergeManufacturerFilters = () => [...RYX_SEARCH_MANUFACTURERS];
export const mergeRarityFilters = () => [...RYX_SEARCH_RARITIES];
/**
 * Only the array is new. Its entries are the shared objects, so add to the list but don't change
 * an entry.
 */
export const mergeDlcFilters = () => [...RYX_DLC_SEARCH_OPTIONS];
