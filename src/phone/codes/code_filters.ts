import {
  matchesDlcFilter,
  matchesItemTypeFilter,
  matchesManufacturerFilter,
  matchesRarityFilter,
} from '../../shared/game/catalogue_filters';
import { namesClassmod, rowDlcLabel, rowManufacturer } from '../../shared/game/catalogue_row';
import type { CodeCatalogRow } from '../../shared/game/catalogue_rows';
import { searchTest } from '../../shared/game/catalogue_search';
import { byText, textOf } from '../../shared/text';

/** What the user looks for. An empty text asks for nothing. */
export interface CodeFilters {
  search: string;
  listing: string;
  creator: string;
  source: string;
  type: string;
  manufacturer: string;
  rarity: string;
  dlc: string;
  level: string;
}

type RowTest = (row: CodeCatalogRow) => boolean;

/** The test for a search and its filters, to be used on all rows. */
export function codeTest(wanted: CodeFilters): RowTest {
  const tests: (RowTest | false)[] = [
    wanted.listing !== '' && ((row) => listingMatches(row, wanted.listing)),
    wanted.creator !== '' && ((row) => row.creator === wanted.creator),
    wanted.source !== '' && ((row) => row.source === wanted.source),
    wanted.type !== '' && ((row) => matchesItemTypeFilter(row, wanted.type)),
    wanted.manufacturer !== '' && ((row) => matchesManufacturerFilter(row, wanted.manufacturer)),
    wanted.rarity !== '' && ((row) => matchesRarityFilter(row, wanted.rarity)),
    wanted.dlc !== '' && ((row) => matchesDlcFilter(row, wanted.dlc)),
    wanted.level !== '' && ((row) => textOf(row.level) === wanted.level),
    wanted.search.trim() !== '' && searchTest(wanted.search),
  ];
  const asked = tests.filter((test) => test !== false);
  return (row) => asked.every((test) => test(row));
}

/** Whether a row belongs to a listing, by any of the marks that catalogues put on their codes. */
function listingMatches(row: CodeCatalogRow, wanted: string): boolean {
  const listing = wanted.toLowerCase();
  return [row.listing, row.classification, row.source, ...row.tags].some(
    (mark) => mark.toLowerCase() === listing,
  );
}

/** The level in a readable item line is its fourth number. */
const LINE_LEVEL = /^\s*-?\d+\s*,\s*-?\d+\s*,\s*-?\d+\s*,\s*(\d+)\b/;

/** Fills in what a row tells in other places: its maker in the category, its level in the readable line. */
export function completeRow(row: CodeCatalogRow): void {
  row.manufacturer = rowManufacturer(row) || row.manufacturer;
  const level = LINE_LEVEL.exec(textOf(row.deserialized))?.[1];
  if (level !== undefined) row.level ??= Number(level);
}

const distinct = (values: readonly unknown[]) =>
  [...new Set(values.map(textOf))].filter(Boolean).sort(byText);

/** What the filters can offer for these rows. */
export function filterChoices(rows: readonly CodeCatalogRow[]) {
  return {
    creator: distinct(rows.map(({ creator }) => creator)),
    source: distinct(rows.map(({ source }) => source)),
    // Of the categories, only that of the class mods is a type too; the others name makers and would find nothing.
    type: distinct(rows.flatMap(({ type, category }) => (namesClassmod(category) ? [type, category] : type))),
    manufacturer: distinct(rows.map(({ manufacturer }) => manufacturer)),
    rarity: distinct(rows.map(({ rarity }) => rarity)),
    dlc: distinct(rows.map(rowDlcLabel)),
    level: distinct(rows.map(({ level }) => level)),
  };
}
