import { createBrowserStore } from '../../shared/browser_store';
import { showMessage } from '../../shared/dom/dialogs';
import { byId, fieldText, make } from '../../shared/dom/elements';
import { reconcile } from '../../shared/dom/list';
import { createPager } from '../../shared/dom/pager';
import { markPressed } from '../../shared/dom/press';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import { catalogPageSlice } from '../../shared/game/catalogue_listing';
import { validSerial } from '../../shared/serial_text';
import { logActivity } from '../frame/activity';
import { bringIntoView } from '../frame/screens';
import { addSerialSource, useInSerialSender } from '../live/serial_sender';
import { type SerialBookmark, state } from '../state';
import { type BookmarkForm, findBookmarks, saveBookmark } from './bookmarks_model';

const KEY = 'qelt.mobile.bookmarks.v1';
const FIELDS = { name: 'bookmarkName', group: 'bookmarkGroup', serial: 'bookmarkSerial' } as const;

export const BOOKMARKS_NOT_KEPT =
  'This phone has no room for the bookmarks. They last until the page is closed.';

const NEW: BookmarkForm = { id: '', name: '', group: '', serial: '' };

const store = createBrowserStore<SerialBookmark[]>({
  key: KEY,
  read: (stored) => (Array.isArray(stored) ? stored : []),
});

/** What the form was filled with. */
let filled = NEW;
/** The form was filled from the list, and not saved since. */
let tapped = false;
let page = 1;
let showPager: ReturnType<typeof createPager> | undefined;

/** Binds the screen of serial bookmarks. */
export function wireBookmarks(): void {
  addSerialSource('bookmark', () => ({
    serials: serialsToSend(),
    override: fieldText('bookmarkOverride') === 'yes',
    level: fieldText('bookmarkLevel'),
  }));
  byId('saveBookmark').addEventListener('click', save);
  byId('deleteBookmark').addEventListener('click', remove);
  byId('bookmarkUseBoost').addEventListener('click', useInBoost);
  showPager = createPager(byId('previousBookmarks'), byId('nextBookmarks'), (wanted) => {
    page = wanted;
    renderBookmarks();
    void bringIntoView(byId('bookmarkRows'), { block: 'start', behavior: 'instant' });
  });
  byId('bookmarkSearch').addEventListener('input', () => {
    page = 1;
    renderBookmarks();
  });
  byId('selectAllBookmarks').addEventListener('click', () => {
    for (const { id } of filteredBookmarks()) state.selectedBookmarks.add(id);
    renderBookmarks();
  });
  byId('bookmarkClearSelection').addEventListener('click', () => {
    state.selectedBookmarks.clear();
    tapped = false;
    renderBookmarks();
  });
}

/** Takes up the bookmarks of earlier visits. */
export function initBookmarks(): void {
  showStored();
  store.follow(showStored);
}

function showStored(): void {
  state.bookmarks = store.current();
  const ids = new Set(state.bookmarks.map(({ id }) => id));
  for (const id of state.selectedBookmarks) if (!ids.has(id)) state.selectedBookmarks.delete(id);
  renderBookmarks();
}

/** Changes the list, on the phone and on the screen, and answers whether the phone has stored it. */
export function changeBookmarks(edit: (list: SerialBookmark[]) => SerialBookmark[]): boolean {
  const written = store.change(edit);
  showStored();
  if (!written) sayBookmarks(BOOKMARKS_NOT_KEPT, 'bad');
  return written;
}

export const sayBookmarks = (text: string, kind?: LineKind) => setLine(byId('bookmarkStatus'), text, kind);

/** Shows a bookmark in the form, where a later save changes it. */
export function editBookmark({ id, name, group, serial }: BookmarkForm): void {
  filled = { id, name, group, serial };
  tapped = true;
  for (const [field, box] of Object.entries(FIELDS))
    byId<HTMLInputElement>(box).value = filled[field as keyof typeof FIELDS];
}

const filteredBookmarks = () => findBookmarks(state.bookmarks, fieldText('bookmarkSearch'));

/** Draws a page of the bookmarks that the search finds, and how many are ticked. */
function renderBookmarks(): void {
  const shown = catalogPageSlice(filteredBookmarks(), page);
  const { pageItems, total, totalPages } = shown;
  page = shown.page;
  reconcile(byId('bookmarkRows'), pageItems, {
    key: ({ id }) => id,
    create: bookmarkRow,
    update: showBookmark,
  });
  byId('noBookmarks').hidden = total > 0;
  byId('bookmarkPager').hidden = totalPages === 1;
  setText(byId('bookmarkPageText'), `Page ${page} of ${totalPages}`);
  showPager?.(shown);
  byId<HTMLButtonElement>('deleteBookmark').disabled = !state.bookmarks.some(({ id }) => id === filled.id);
  setText(byId('bookmarkSelectionSummary'), `${state.selectedBookmarks.size} selected · ${total} shown`);
}

function bookmarkRow({ id }: SerialBookmark): HTMLElement {
  const row = make('button', { type: 'button', class: 'bookmark-row', 'data-i18n-skip': true });
  row.addEventListener('click', () => {
    const { bookmarks, selectedBookmarks } = state;
    if (!selectedBookmarks.delete(id)) selectedBookmarks.add(id);
    const bookmark = bookmarks.find((each) => each.id === id);
    if (bookmark) editBookmark(bookmark);
    renderBookmarks();
  });
  return row;
}

function showBookmark(row: HTMLElement, { id, name, group }: SerialBookmark): void {
  const selected = state.selectedBookmarks.has(id);
  setText(row, `${selected ? '✓ ' : ''}${name || 'Unnamed'}${group ? ` · ${group}` : ''}`);
  markPressed(row, selected, 'selected');
}

function save(): void {
  const serial = fieldText('bookmarkSerial');
  if (!validSerial(serial)) return void showMessage('Bookmark serial must be one valid @U serial.');
  const [before, now] = [filled, new Date()];
  const { id } = before;
  const form = { id, name: fieldText('bookmarkName'), group: fieldText('bookmarkGroup'), serial };
  const picked = tapped || state.selectedBookmarks.has(id);
  const edit = (list: SerialBookmark[]) => saveBookmark(list, { ...form, picked }, now, before);
  const saved = edit(store.current()).at(-1)!;
  editBookmark(saved);
  tapped = false;
  if (changeBookmarks(edit)) tell(`Saved serial bookmark: ${saved.name}`);
}

function remove(): void {
  const { id } = filled;
  state.selectedBookmarks.delete(id);
  editBookmark(NEW);
  if (changeBookmarks((list) => list.filter((bookmark) => bookmark.id !== id)))
    tell('Deleted serial bookmark.');
}

function tell(message: string): void {
  logActivity(message);
  sayBookmarks(message, 'ok');
}

function useInBoost(): void {
  const serial = fieldText('bookmarkSerial');
  if (!validSerial(serial)) return void showMessage('Pick or enter a valid @U serial first.');
  useInSerialSender(serial, 'Loaded from bookmark — validate/confirm before send.');
  logActivity('Loaded bookmark serial into Boost sender.');
}

/** The ticked bookmarks, or the serial in the form when none is ticked. */
function serialsToSend(): string[] {
  const { bookmarks, selectedBookmarks } = state;
  const ticked = bookmarks.filter(({ id }) => selectedBookmarks.has(id)).map(({ serial }) => serial);
  const serials = (ticked.length ? ticked : [fieldText('bookmarkSerial')]).filter(validSerial);
  if (!serials.length) throw new Error('Select bookmark(s) or enter one @U serial first.');
  return serials;
}
