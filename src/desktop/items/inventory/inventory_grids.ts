/*
 * Draws the worn items and one page of the backpack, and redraws them when sorting, filters or
 * page change. Controls write their choice to the shared state or are read from the page;
 * invApplyFilters turns that into state.invFiltered, and invRenderBackpack cuts the page out of
 * it. Changing the page skips the filtering, while a new filter or order starts again at the first
 * page. wireGrids has to run once for the controls to work.
 */
import { numberText } from '../../../i18n/number_text';
import { all, byId, make } from '../../../shared/dom/elements';
import { createPager, pageOf } from '../../../shared/dom/pager';
import { fillSelect } from '../../../shared/dom/select';
import { setText } from '../../../shared/dom/status_text';
import { getValue } from '../../shell/form';
import { state } from '../../state';
import { ALL, equippedSlots, FILTER_LISTS, filterChoices, viewBackpack } from './inventory_model';
import { invUpdateSelectionUI } from './inventory_selection';
import { drawTiles } from './inventory_tiles';

const PAGE_SIZE = 72;

/**
 * Undefined until wireGrids has run; a drawing before that leaves the page buttons alone.
 */
let showPosition: ReturnType<typeof createPager> | undefined;

/** Draws the inventory. Not while its tab is hidden: the game would render cards that nobody sees. */
export function invRenderAll(): void {
  // Filtering is skipped too, so state.invFiltered keeps its old rows until a drawing with the tab
  // active.
  if (!byId('tab-inventory').classList.contains('active')) return;
  invApplyFilters();
  drawTiles(byId('invEquippedGrid'), equippedSlots(state.invEquipped));
  invRenderBackpack();
}

/** Has the filter lists offer what the inventory holds. */
export function invRefreshFilterOptions(): void {
  // Worn items add their values to the lists as well, although the filters narrow only the
  // backpack. A value found only on a worn item therefore leaves the backpack empty.
  const rows = [...state.invEquipped, ...state.invBackpack];
  for (const list of FILTER_LISTS) {
    const choices = filterChoices(list, rows).map((value) => ({ value, label: value, data: value !== ALL }));
    fillSelect(byId<HTMLSelectElement>(list), choices);
  }
}

function invApplyFilters(): void {
  state.invFiltered = viewBackpack(state.invBackpack, {
    category: state.invCategory,
    search: getValue('invSearch'),
    chosen: Object.fromEntries(FILTER_LISTS.map((list) => [list, byId<HTMLSelectElement>(list).value])),
    sort: state.invSort,
    direction: state.invSortDir,
  });
  setText(byId('invFilterCount'), `Filter: ${numberText(state.invFiltered.length)}`);
}

function invRenderBackpack(): void {
  const { invFiltered, invBackpack, invEquipped, invTruncated } = state;
  // state.invPage counts from 0 and pageOf from 1. The page that comes back is stored again, so
  // the state follows the page really shown.
  const shown = pageOf(invFiltered, state.invPage + 1, PAGE_SIZE);
  state.invPage = shown.page - 1;
  const grid = byId('invBackpackGrid');
  const places = shown.pageItems.map((entry) => ({ entry }));
  drawTiles(grid, places);
  // An empty page has two causes: filters that let nothing pass, or a backpack without rows.
  if (!places.length) {
    const text = invBackpack.length ? 'No items match the current filters.' : 'No backpack items loaded yet.';
    grid.append(make('p', { class: 'muted-line', text }));
  }
  showPosition?.(shown);
  setText(byId('invPageLabel'), `Page ${shown.page} / ${shown.totalPages}`);
  const counts = `${numberText(shown.total)} shown / ${numberText(invBackpack.length)} backpack`;
  setText(
    byId('invBackpackCount'),
    `${counts} · ${invEquipped.length} equipped${invTruncated ? ' (capped)' : ''}`,
  );
  invUpdateSelectionUI();
}

/**
 * A new filter or order puts other rows on each page, so the old page number has lost its meaning.
 */
function showFromStart(): void {
  state.invPage = 0;
  invRenderAll();
}

function invUpdateSortDirButton(): void {
  const button = byId('invSortDirBtn');
  const rising = state.invSortDir === 'asc';
  setText(button, rising ? '↑' : '↓');
  button.title = rising
    ? 'Sort direction: low → high (click for high → low)'
    : 'Sort direction: high → low (click for low → high)';
  // The button shows a bare arrow, so screen readers get the sentence from its title.
  button.setAttribute('aria-label', button.title);
}

/** Binds a row of chips, of which one is chosen. Its data item and the state's field have one name. */
function wireChips(selector: string, field: 'invSort' | 'invCategory'): void {
  const chips = all(selector);
  const mark = () => {
    for (const chip of chips) {
      // toggle answers whether the class is now set, and the same answer goes to aria-pressed.
      const active = chip.classList.toggle('active', chip.dataset[field] === state[field]);
      chip.setAttribute('aria-pressed', String(active));
    }
  };
  for (const chip of chips)
    chip.addEventListener('click', () => {
      // The selector finds chips by the very data item read here ("data-inv-sort" is
      // dataset.invSort), so the value is there. The state must change before mark() and the
      // drawing, which both read it.
      state[field] = chip.dataset[field]!;
      mark();
      showFromStart();
    });
  // Marks the choice already in the state, before any click.
  mark();
}

/** Binds sorting, filters and pages. */
export function wireGrids(): void {
  showPosition = createPager(byId('invPrevPageBtn'), byId('invNextPageBtn'), (page) => {
    state.invPage = page - 1;
    // The filtered rows are still right, so only the backpack is drawn again.
    invRenderBackpack();
  });
  wireChips('[data-inv-sort]', 'invSort');
  wireChips('[data-inv-category]', 'invCategory');
  byId('invSearch').addEventListener('input', showFromStart);
  for (const list of FILTER_LISTS) byId(list).addEventListener('change', showFromStart);
  byId('invSortDirBtn').addEventListener('click', () => {
    state.invSortDir = state.invSortDir === 'asc' ? 'desc' : 'asc';
    invUpdateSortDirButton();
    showFromStart();
  });
  invUpdateSortDirButton();
}
