import { byId, fieldText, make } from '../../../shared/dom/elements';
import { reconcile } from '../../../shared/dom/list';
import { type Choice, fillSelect } from '../../../shared/dom/select';
import { setLine, setText } from '../../../shared/dom/status_text';
import { bindSavedCardTitle, savedCardNames, savedItemCard } from '../../cards/lazy_tiles';
import { state } from '../../state';
import { reconcileCards } from '../card_list';
import {
  ALL,
  bookmarkGroupCounts,
  bookmarkInFolder,
  bookmarkSummarySerial,
  DEFAULT_FOLDER,
  type SerialBookmark,
} from './saved_model';
import { bookmarkSelectedEntries, renderSavedDeliverySelection, savedCollection } from './saved_selection';

// Every item has its tile for as long as it is saved. A search or a folder only hides some: that is quick with
// thousands of items, and no card is fetched twice.

interface Tile extends HTMLElement {
  /** The sign before the title, as it was last drawn. */
  mark?: string;
}

/** The collection that the tiles stand for, with one tile for each of its items. */
let drawn: { bookmarks?: unknown; folders?: unknown; tiles: Tile[]; counts: Map<string, number> } | undefined;

/** Folder paths as entries of a list. */
export const folderChoices = (paths: readonly string[]): Choice[] =>
  paths.map((path) => ({ value: path, label: path, data: true }));

/** Brings the screen in line with the collection, the folder, the search and the marks. */
export function renderBookmarks(): void {
  if (!drawn || drawn.bookmarks !== state.bookmarks || drawn.folders !== state.bookmarkFolders) {
    drawn = { ...savedCollection(), tiles: drawTiles(), counts: bookmarkGroupCounts(savedCollection()) };
    fillFolderLists(drawn.counts);
  }
  if (!drawn.counts.has(state.bookmarkFilterGroup)) state.bookmarkFilterGroup = ALL;
  byId<HTMLSelectElement>('bookmarkGroupFilter').value = state.bookmarkFilterGroup;
  drawRail(drawn.counts);
  state.bookmarkVisibleRows = filteredBookmarks();
  markTiles(drawn.tiles);
  drawCounts();
  renderSavedDeliverySelection();
}

function filteredBookmarks(): SerialBookmark[] {
  const query = fieldText('bookmarkSearch').toLowerCase();
  const folder = state.bookmarkFilterGroup;
  const groups = [...new Set(state.bookmarks.map(({ group }) => group))];
  const inside = new Set(groups.filter((group) => folder === ALL || bookmarkInFolder(group, folder)));
  return state.bookmarks.filter(
    (item) => inside.has(item.group) && (!query || bookmarkSearchText(item).includes(query)),
  );
}

function bookmarkSearchText({ name, group, serial }: SerialBookmark): string {
  const reported = savedCardNames.get(serial)?.name;
  return `${name} ${reported ? `${reported} ` : ''}${group} ${serial}`.toLowerCase();
}

function fillFolderLists(counts: Map<string, number>): void {
  const tree = [...counts.keys()].slice(1);
  const counted = [...counts].map(([path, count]) => ({
    value: path,
    label: `${path} (${count})`,
    data: true,
  }));
  fillSelect(byId('bookmarkGroupFilter'), counted);
  fillSelect(byId('bookmarkFolderPath'), [
    { value: '', label: 'Choose an existing folder' },
    ...folderChoices(tree),
  ]);
  fillSelect(byId('bookmarkGroup'), folderChoices([...new Set([DEFAULT_FOLDER, ...tree])]));
}

function drawRail(counts: Map<string, number>): void {
  reconcile(byId('savedFolderNav'), [...counts], {
    key: ([path]) => path,
    create: ([path]) =>
      make('button', { type: 'button', text: path, 'data-i18n-ui': path === ALL, data: { folder: path } }),
    update(button, [path, count]) {
      button.dataset.count = String(count);
      button.setAttribute('aria-pressed', String(path === state.bookmarkFilterGroup));
    },
  });
}

function drawTiles(): Tile[] {
  const grid = byId('bookmarkRows');
  reconcileCards(grid, state.bookmarks, {
    key: ({ id, name, group, serial, image_url }) => [id, name, group, serial, image_url].join('\0'),
    create: makeTile,
  });
  return [...grid.children] as Tile[];
}

function makeTile(item: SerialBookmark): HTMLElement {
  const card = savedItemCard(item);
  const name = make('span');
  bindSavedCardTitle(card, name, item);
  const mark = make('span', { class: 'bookmark-mark', 'aria-hidden': 'true' });
  return make(
    'div',
    { class: 'item-tile bookmark-row', 'data-i18n-skip': true, data: { id: item.id } },
    make('button', { type: 'button', class: 'item-tile-head item-tile-title' }, mark, name),
    make('span', { hidden: true, text: `${bookmarkSummarySerial(item.serial)} | ${item.group}` }),
    card,
  );
}

function markTiles(tiles: readonly Tile[]): void {
  const shown = new Set(state.bookmarkVisibleRows);
  for (const [at, item] of state.bookmarks.entries()) {
    const tile = tiles[at]!;
    if (tile.hidden === shown.has(item)) tile.hidden = !tile.hidden;
    const open = item.id === state.bookmarkActiveId;
    const marked = state.bookmarkCheckedIds.has(item.id);
    const mark = `${open ? '> ' : '  '}${marked ? '[X]' : '[ ]'} `;
    if (tile.mark === mark) continue;
    tile.mark = mark;
    tile.classList.toggle('active', open);
    tile.classList.toggle('checked', marked);
    const title = tile.firstElementChild!;
    title.setAttribute('aria-pressed', String(marked));
    title.firstElementChild!.textContent = mark;
  }
}

function drawCounts(): void {
  const [shown, saved] = [state.bookmarkVisibleRows.length, state.bookmarks.length];
  const line = `${shown} shown / ${saved} saved | ${bookmarkSelectedEntries().length} selected`;
  setLine(byId('bookmarkCount'), line, shown ? 'ok' : 'warning');
  byId('bookmarkEmpty').hidden = shown > 0;
  byId('bookmarkReloadBtn').hidden = !state.bookmarkLoadProblem;
  setText(byId('bookmarkEmpty'), emptyText());
}

function emptyText(): string {
  if (state.bookmarkLoadProblem) return 'Your saved items could not be read.';
  if (!state.bookmarks.length)
    return 'No saved serial bookmarks yet. Add a name and one @U serial, then Save.';
  return fieldText('bookmarkSearch')
    ? 'No bookmarks match the current search and group filter.'
    : 'This folder is empty.';
}
