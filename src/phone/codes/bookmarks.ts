import { createBrowserStore } from '../../shared/browser_store';
import { confirmAction, showMessage } from '../../shared/dom/dialogs';
import { byId, fieldText, make } from '../../shared/dom/elements';
import { listen } from '../../shared/dom/events';
import { reconcile } from '../../shared/dom/list';
import { createPager } from '../../shared/dom/pager';
import { keepCodesApart } from '../../shared/dom/pasted_codes';
import { markPressed, onPress } from '../../shared/dom/press';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import { catalogPageSlice } from '../../shared/game/catalogue_listing';
import { changesItem, newCodes } from '../../shared/game/new_codes';
import { validSerial } from '../../shared/serial_text';
import { logActivity } from '../frame/activity';
import { bringIntoView } from '../frame/screens';
import { addSerialSource, useInSerialSender } from '../live/serial_sender';
import { type SerialBookmark, state } from '../state';
import { type FilledForm, findBookmarks, NEW_BOOKMARK, saveBookmark } from './bookmarks_model';

const KEY = 'qelt.mobile.bookmarks.v1';
const FIELDS = { name: 'bookmarkName', group: 'bookmarkGroup', serial: 'bookmarkSerial' } as const;
const FIELD_NAMES = Object.keys(FIELDS) as (keyof typeof FIELDS)[];

export const BOOKMARKS_NOT_KEPT =
  'This phone has no room for the bookmarks. They last until the page is closed.';

const store = createBrowserStore<SerialBookmark[]>({
  key: KEY,
  read: (stored) => (Array.isArray(stored) ? stored : []),
});

let filled: FilledForm = NEW_BOOKMARK;
let page = 1;
let showPager: ReturnType<typeof createPager> | undefined;

/** Binds the screen of serial bookmarks. */
export function wireBookmarks(): void {
  keepCodesApart(byId<HTMLTextAreaElement>('bookmarkSerial'));
  addSerialSource('bookmark', () => ({
    serials: serialsToSend(),
    override: fieldText('bookmarkOverride') === 'yes',
    level: fieldText('bookmarkLevel'),
  }));
  showPager = createPager(byId('previousBookmarks'), byId('nextBookmarks'), (wanted) => {
    page = wanted;
    renderBookmarks();
    void bringIntoView(byId('bookmarkRows'), { block: 'start', behavior: 'instant' });
  });
  listen('input', {
    bookmarkSearch() {
      page = 1;
      renderBookmarks();
    },
    // Whoever enters a serial by hand means this one, and no longer what is ticked.
    bookmarkSerial: untickAll,
  });
  onPress(byId('saveBookmark'), save);
  listen('click', {
    deleteBookmark: remove,
    bookmarkUseBoost: useInBoost,
    bookmarkClearSelection: untickAll,
    selectAllBookmarks() {
      for (const { id } of filteredBookmarks()) state.selectedBookmarks.add(id);
      renderBookmarks();
    },
  });
}

function untickAll(): void {
  state.selectedBookmarks.clear();
  renderBookmarks();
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

function fillForm(bookmark: FilledForm): void {
  filled = bookmark;
  for (const name of FIELD_NAMES) byId<HTMLInputElement>(FIELDS[name]).value = filled[name];
}

/** Shows a bookmark in the form, unless a name or a code there is not saved yet, and answers whether it did. */
function openBookmark(bookmark: SerialBookmark): boolean {
  const { name, serial } = readForm();
  const isFree = ['', filled.name].includes(name) && ['', filled.serial].includes(serial);
  if (isFree) fillForm(bookmark);
  return isFree;
}

const readForm = () => ({
  name: fieldText(FIELDS.name),
  group: fieldText(FIELDS.group),
  serial: fieldText(FIELDS.serial),
});

/**
 * Keeps the bookmark that `edit` puts at the end of the list, and answers whether the phone has stored it. If the form
 * is free, it is shown there, and meant instead of what is ticked.
 */
export function keepBookmark(edit: (list: SerialBookmark[]) => SerialBookmark[]): boolean {
  if (openBookmark(edit(store.current()).at(-1)!)) state.selectedBookmarks.clear();
  return changeBookmarks(edit);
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
  byId<HTMLButtonElement>('deleteBookmark').disabled = !chosenBookmarks().length;
  setText(byId('bookmarkSelectionSummary'), `${state.selectedBookmarks.size} selected · ${total} shown`);
}

function bookmarkRow({ id }: SerialBookmark): HTMLElement {
  const row = make('button', { type: 'button', class: 'bookmark-row', 'data-i18n-skip': true });
  row.addEventListener('click', () => {
    const { bookmarks, selectedBookmarks } = state;
    if (!selectedBookmarks.delete(id)) selectedBookmarks.add(id);
    const bookmark = bookmarks.find((each) => each.id === id);
    if (bookmark && !openBookmark(bookmark))
      sayBookmarks(`The form keeps what is not saved yet. Selected bookmark: ${bookmark.name}`, 'ok');
    renderBookmarks();
  });
  return row;
}

function showBookmark(row: HTMLElement, { id, name, group }: SerialBookmark): void {
  const selected = state.selectedBookmarks.has(id);
  setText(row, `${selected ? '✓ ' : ''}${name || 'Unnamed'}${group ? ` · ${group}` : ''}`);
  markPressed(row, selected, 'selected');
}

/** The bookmark whose serial the form still shows. */
const bookmarkInForm = () =>
  fieldText(FIELDS.serial) === filled.serial ? state.bookmarks.find(({ id }) => id === filled.id) : undefined;

const tickedBookmarks = () => state.bookmarks.filter(({ id }) => state.selectedBookmarks.has(id));

/** The ticked bookmarks, or the one in the form when none is ticked. */
function chosenBookmarks(): SerialBookmark[] {
  const ticked = tickedBookmarks();
  const inForm = bookmarkInForm();
  return ticked.length || !inForm ? ticked : [inForm];
}

async function save(): Promise<void> {
  const form = readForm();
  const before = filled;
  const [serial, ...more] = newCodes(form, before);
  if (more.length || !validSerial(serial)) return showMessage('Bookmark serial must be one valid @U serial.');
  const isKept = state.bookmarks.some(({ id }) => id === before.id);
  const changes = isKept && (await changesItem(form, before));
  if (changes === undefined) return;
  const now = new Date();
  // The name of the bookmark that the form was filled with is not meant for another serial.
  const isForeign = form.name === before.name && serial !== before.serial;
  const another = { ...form, serial: serial!, name: isForeign ? '' : form.name };
  const edit = (list: SerialBookmark[]) =>
    changes ? saveBookmark(list, form, now, before) : saveBookmark(list, another, now);
  const kept = edit(store.current()).at(-1)!;
  // The next one is pasted into an empty field.
  fillForm(changes ? kept : { ...NEW_BOOKMARK, group: kept.group });
  if (changeBookmarks(edit)) tell(`Saved serial bookmark: ${kept.name}`);
}

async function remove(): Promise<void> {
  const chosen = chosenBookmarks();
  const ids = new Set(chosen.map(({ id }) => id));
  const isInForm = ids.has(bookmarkInForm()?.id ?? '');
  // The form names one that it shows. What else is ticked may stand on another page of the list.
  if (ids.size > 1 || !isInForm) {
    const names = chosen.map(({ name }) => name).join(', ');
    const message = `Delete ${ids.size} selected bookmark(s)?\n\n${names}`;
    if (!(await confirmAction({ message, action: 'Delete', danger: true, careful: true }))) return;
  }
  if (isInForm) fillForm(NEW_BOOKMARK);
  if (!changeBookmarks((list) => list.filter(({ id }) => !ids.has(id)))) return;
  tell(ids.size > 1 ? `Deleted ${ids.size} selected bookmark(s).` : 'Deleted serial bookmark.');
}

function tell(message: string): void {
  logActivity(message);
  sayBookmarks(message, 'ok');
}

function useInBoost(): void {
  const serials = chosenSerials();
  if (!serials.length) return void showMessage('Pick or enter a valid @U serial first.');
  useInSerialSender(serials.join('\n'), 'Loaded from bookmark — validate/confirm before send.');
  logActivity('Loaded bookmark serial into Boost sender.');
}

/** Those of the ticked bookmarks, or the one in the form when none is ticked. */
function chosenSerials(): string[] {
  const ticked = tickedBookmarks().map(({ serial }) => serial);
  return (ticked.length ? ticked : [fieldText(FIELDS.serial)]).filter(validSerial);
}

function serialsToSend(): string[] {
  const serials = chosenSerials();
  if (!serials.length) throw new Error('Select bookmark(s) or enter one @U serial first.');
  return serials;
}
