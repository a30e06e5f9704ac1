import { addressOf } from '../../../shared/addresses';
import { byId } from '../../../shared/dom/elements';
import type { Page } from '../../../shared/dom/pager';
import { setLine, setText } from '../../../shared/dom/status_text';
import { catalogPageSlice } from '../../../shared/game/catalogue_listing';
import { textOf } from '../../../shared/text';
import { enrichBl4EntriesOffline } from '../../cards/offline_cards';
import { state } from '../../state';
import { drawCards, showNoCards } from './catalogue_cards';
import { activateRow, clearBl4Detail, showDetailText } from './catalogue_detail';
import { filteredBl4Entries, updateBl4ListingPills } from './catalogue_filters';
import { type Bl4CatalogEntry, bl4ImageHint } from './catalogue_model';
import { activeBl4Entry, isCurrent, replaceRows } from './catalogue_rows';

// Only the user and the catalogue's own replies redraw the list, never the game's status; and no redraw touches
// the search box. Typing is therefore never disturbed.

const NOT_LOADED = 'No BL4 catalog is loaded.';

const shownPage = () => catalogPageSlice(state.bl4FilteredEntries, state.bl4Page);

/** Filters the catalogue anew, and draws the page. */
export function renderBl4Codes({ resetPage = false } = {}): void {
  if (resetPage) state.bl4Page = 1;
  updateBl4ListingPills();
  state.bl4FilteredEntries = filteredBl4Entries();
  followWithDetail();
  renderBl4Cards();
  void enrichVisibleBl4CardsOffline();
}

/** The detail pane shows a row of the list, or says why it does not. */
function followWithDetail(): void {
  const rows = state.bl4FilteredEntries;
  const active = activeBl4Entry();
  if (!state.bl4Entries.length) clearBl4Detail(NOT_LOADED);
  else if (!rows.length) clearBl4Detail('No BL4 code is visible with the current filters.');
  else if (active && rows.includes(active)) showDetailText(active);
  else if (document.activeElement !== byId('bl4SearchInput')) activateRow(shownPage().pageItems[0]!);
  else clearBl4Detail(active && 'The active code is hidden by the current filters.');
}

/** Draws the page's cards with their marks, the counts and the pager. */
export function renderBl4Cards(): void {
  const slice = shownPage();
  const { page, totalPages, total, pageItems } = slice;
  const summary = byId('bl4CardSummary');
  state.bl4Page = page;
  setLine(
    byId('bl4Count'),
    `List: ${state.bl4SelectedIds.size} codes · ${total} match filters (${state.bl4Entries.length} merged)`,
    total ? 'ok' : 'warning',
  );
  updateBl4Pagination(slice);
  if (!state.bl4Entries.length) {
    showNoCards(NOT_LOADED);
    describeImageSource();
  } else if (!total) {
    showNoCards('No BL4 codes match the current filters. Use Search or loosen a dropdown filter.');
    setText(summary, 'No visible cards.');
  } else {
    drawCards(pageItems);
    setText(
      summary,
      `Top items by votes — page ${page} of ${totalPages} (${total} total). ${bl4ImageHint(pageItems)}`,
    );
  }
}

/** What stands with the grid while there is no catalogue. */
export function describeImageSource(): void {
  setText(
    byId('bl4CardSummary'),
    `RYX images load directly from ${addressOf('catalogueHost')} when available.`,
  );
}

function updateBl4Pagination({ page, totalPages, total, start, pageItems }: Page<unknown>): void {
  const range = `Showing ${start + 1}–${start + pageItems.length} of ${total} (sorted by votes)`;
  byId('bl4Pagination').hidden = totalPages === 1;
  // Joined here, so that `npm run untranslated` sees two texts: each has its own translation.
  setText(byId('bl4PageLabel'), [range, `Page ${page} / ${totalPages}`].join(' · '));
  byId<HTMLButtonElement>('bl4PrevPageBtn').disabled = page === 1;
  byId<HTMLButtonElement>('bl4NextPageBtn').disabled = page === totalPages;
}

/** Rows that the host is being asked about. */
const asked = new Set<Bl4CatalogEntry>();

const needsFacts = (row: Bl4CatalogEntry) =>
  !row.card_resolved &&
  !row.card_resolve_attempted &&
  !asked.has(row) &&
  textOf(row.serial || row.base85 || row.code).startsWith('@U');

/** Completes the page's rows from the game's data, each of them once. Whatever a silent host missed is asked again. */
async function enrichVisibleBl4CardsOffline(): Promise<void> {
  const rows = shownPage().pageItems.filter(needsFacts);
  if (!rows.length) return;
  for (const row of rows) asked.add(row);
  const enriched = await enrichBl4EntriesOffline(rows);
  for (const row of rows) asked.delete(row);
  if (enriched.every((row, at) => row === rows[at])) return;
  const pairs = rows.map((row, at) => [row, { ...enriched[at]!, card_resolve_attempted: true }] as const);
  replaceRows(new Map(pairs.filter(([row]) => isCurrent(row))));
  renderBl4Codes();
}
