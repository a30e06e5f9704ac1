import { type Page, pageOf } from '../dom/pager';
import { byText, lowerText, textOf } from '../text';
import { CATALOG_PAGE_SIZE } from './catalogue_options';
import type { CatalogueRow } from './catalogue_row';

const isModded = (value: unknown) => lowerText(value) === 'modded';

/** The catalogue has two sections; whatever is not called modded stands under "Vuzed". */
export function matchesListingSection(row: CatalogueRow, section: unknown): boolean {
  return isModded(section) === (isModded(row.listing) || isModded(row.classification));
}

export function listingCounts(rows: readonly CatalogueRow[]): { vuzed: number; modded: number } {
  if (!Array.isArray(rows)) return { vuzed: 0, modded: 0 };
  const modded = rows.filter((row) => matchesListingSection(row, 'Modded')).length;
  return { vuzed: rows.length - modded, modded };
}

export function voteCount(row: CatalogueRow): number {
  const votes = row.votes ?? (row.catalog_parameters as CatalogueRow | null | undefined)?.votes;
  return Number(votes) || 0;
}

/**
 * The rows by their votes, then by name. Filtering keeps this order, so sort a catalogue once
 * and not what each keystroke leaves of it.
 */
export function sortItemsByVotes<Row extends CatalogueRow>(rows: readonly Row[] | null | undefined): Row[] {
  return (rows ?? [])
    .map((row) => ({ row, votes: voteCount(row), name: textOf(row.name) }))
    .sort((a, b) => b.votes - a.votes || byText(a.name, b.name))
    .map(({ row }) => row);
}

/** One page of a list; a page beyond its end gives the last one. */
export function catalogPageSlice<Row>(
  rows: readonly Row[] | null | undefined,
  page: unknown,
  size?: unknown,
): Page<Row> {
  return pageOf(rows ?? [], Number(page), Number(size) > 0 ? Number(size) : CATALOG_PAGE_SIZE);
}
