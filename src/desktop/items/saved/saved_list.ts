import { announceSoon } from '../../../shared/dom/announce';
import { byId, fieldText, make } from '../../../shared/dom/elements';
import { isTyping } from '../../../shared/dom/focus';
import { reconcile } from '../../../shared/dom/list';
import { type Choice, fillSelect } from '../../../shared/dom/select';
import { setLine, setText } from '../../../shared/dom/status_text';
import { savedCardNames } from '../../cards/lazy_tiles';
import { state } from '../../state';
import {
  ALL,
  bookmarkGroupCounts,
  bookmarkInFolder,
  DEFAULT_FOLDER,
  type SerialBookmark,
} from './saved_model';
import { bookmarkSelectedEntries, renderSavedDeliverySelection, savedCollection } from './saved_selection';
import { drawTiles, forgetTiles } from './saved_tiles';

/** The collection as it was last drawn, and the list that was shown of it. */
let drawn: { bookmarks?: unknown; folders?: unknown; counts: Map<string, number> } | undefined;
let shown: { folder: string; query: string } | undefined;

const followers: (() => void)[] = [];

/** Has something drawn anew whenever the collection has changed, whoever changed it. */
export function followCollection(draw: () => void): void {
  followers.push(draw);
}

/** Brings the screen in line with the collection, the folder, the search and the marks. */
export function renderBookmarks(): void {
  if (!drawn || drawn.bookmarks !== state.bookmarks || drawn.folders !== state.bookmarkFolders) {
    drawn = { ...savedCollection(), counts: bookmarkGroupCounts(savedCollection()) };
    fillFolderLists(drawn.counts);
    forgetTiles(state.bookmarks);
    for (const draw of followers) draw();
  }
  if (!drawn.counts.has(state.bookmarkFilterGroup)) state.bookmarkFilterGroup = ALL;
  byId<HTMLSelectElement>('bookmarkGroupFilter').value = state.bookmarkFilterGroup;
  drawRail(drawn.counts);
  setText(byId('bookmarkOpenedFolder').lastElementChild, state.bookmarkFilterGroup);
  state.bookmarkVisibleRows = filteredBookmarks();
  const [folder, query] = [state.bookmarkFilterGroup, fieldText('bookmarkSearch')];
  const [otherFolder, otherQuery] = [folder !== shown?.folder, query !== shown?.query];
  drawTiles(state.bookmarkVisibleRows, otherFolder || otherQuery);
  drawCounts();
  // The page may be scrolled to the end of the folder before. Else nothing moves under the hand.
  const isAbove = () => byId('bookmarkCount').getBoundingClientRect().top < 0;
  if (shown && otherFolder && !isTyping() && isAbove())
    byId('bookmarkCount').scrollIntoView({ block: 'nearest' });
  if (shown && (otherFolder || otherQuery)) announceSoon(byId('bookmarkCount'));
  shown = { folder, query };
  renderSavedDeliverySelection();
}

function filteredBookmarks(): SerialBookmark[] {
  const { bookmarkFilterGroup: folder } = state;
  const query = fieldText('bookmarkSearch').toLowerCase();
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

/** All lists of folders to choose from, with what stands in them before the folders. */
const FOLDER_LISTS: Record<string, Choice[]> = {
  bookmarkFolderPath: [{ value: '', label: 'Choose an existing folder' }],
  bookmarkGroup: [{ value: DEFAULT_FOLDER, label: DEFAULT_FOLDER, data: true }],
  saveItemsExisting: [],
  communitySubmitFolder: [{ value: '', label: 'Choose a folder' }],
  afkBookmarkFolder: [{ value: '', label: 'All folders' }],
};

function fillFolderLists(counts: Map<string, number>): void {
  const choices = [...counts].map(([path, count]) => ({
    value: path,
    label: `${path} (${count})`,
    data: true,
  }));
  fillSelect(byId('bookmarkGroupFilter'), choices);
  const tree = choices.slice(1).map(({ value }) => ({ value, label: value, data: true }));
  const chosen = fieldText('bookmarkGroup');
  for (const [id, first] of Object.entries(FOLDER_LISTS)) {
    const others = tree.filter(({ value }) => value !== first[0]?.value);
    fillSelect(byId(id), [...first, ...others]);
  }
  // The folder may be gone with its last item. What is in the form keeps it, or the next save would move that.
  if (fieldText('bookmarkSerial')) chooseInForm(chosen);
}

/** Has the form show a folder, also one that isn't there or is still being made. */
export function chooseInForm(folder: string): void {
  const form = byId<HTMLSelectElement>('bookmarkGroup');
  if (form.value !== folder) form.value = folder;
  if (form.value !== folder) form.add(new Option(folder, folder, true, true));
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
