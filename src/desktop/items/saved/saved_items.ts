/*
 * Binds the controls of the Saved Items to the functions that do their work. A press or click
 * changes the marks, the anchor, the folder or the open item in the shared `state`, and
 * `renderBookmarks` then brings the screen in line with it. Picking a row or clearing the marks
 * never overwrites a form with unsaved edits, while beginning a new item asks first.
 * `wireSavedItems` looks its elements up by id, so it has to run once they are in the page. The
 * collection is read by `loadSerialBookmarks`, from the reload button and through `whenTabShown`.
 */
import { hostOffers } from '../../../bridges/desktop_contract';
import { byId, fieldText } from '../../../shared/dom/elements';
import { focusOn } from '../../../shared/dom/focus';
import { listSelectionGesture } from '../../../shared/dom/list_selection';
import { keepCodesApart } from '../../../shared/dom/pasted_codes';
import { onPress } from '../../../shared/dom/press';
import { copyText } from '../../shell/form';
import { wouldBeLost } from '../../shell/page_losses';
import { whenTabShown } from '../../shell/tabs';
import { state } from '../../state';
import { fillMissingBookmarkNames, saveBookmark } from './form_saving';
import { wireSaveImport } from './save_import';
import { wireSavedDelivery } from './saved_delivery';
import {
  deleteSelectedBookmarks,
  deleteShownFolder,
  manageBookmarkFolder,
  openBookmarkFolder,
} from './saved_folders';
import {
  beginBookmark,
  duplicateBookmark,
  followOpenItem,
  hasUnsavedEdits,
  importBookmarkFromSerialTools,
  leaveBookmarkForm,
  openBookmark,
} from './saved_form';
import { renderBookmarks } from './saved_list';
import { ALL, bookmarkSerialLinesForEntries } from './saved_model';
import { clearBookmarkPreview, previewBookmarkCard, saveBookmarkScreenshot } from './saved_preview';
import { bookmarkSelectedEntries } from './saved_selection';
import { setBookmarkStatus, setBookmarkValidation } from './saved_status';
import { readSerialBookmarks } from './saved_store';
import { wireTiles } from './saved_tiles';

/** Reads the Saved Items, and answers whether they are there. */
export async function loadSerialBookmarks(): Promise<boolean> {
  const isThere = await readSerialBookmarks();
  // Only a collection that was read may change the form: an open item missing from it counts as
  // deleted, and the form would be emptied.
  if (isThere) followOpenItem();
  // A host that doesn't offer the reading counts as done too, so false is left for a reading that
  // was offered and failed.
  return isThere || !hostOffers('loadSerialBookmarks');
}

/**
 * Marks the clicked row and opens its item in the form. An id that fits no item, such as the empty
 * one of a click beside the rows, changes nothing.
 */
function selectBookmark(id: string, click: MouseEvent): void {
  const item = state.bookmarks.find((other) => other.id === id);
  if (!item) return;
  // The ids go in as the rows are shown, after folder and search, and not in the order of the
  // whole collection.
  const { selected, anchor } = listSelectionGesture(
    state.bookmarkCheckedIds,
    state.bookmarkVisibleRows.map((shown) => shown.id),
    id,
    state.bookmarkSelectionAnchor,
    click,
    state.bookmarkMultiSelect,
  );
  // Both are stored before the branch below, as either way ends in a drawing that shows the marks.
  state.bookmarkCheckedIds = selected;
  state.bookmarkSelectionAnchor = anchor;
  if (hasUnsavedEdits()) {
    renderBookmarks();
    setBookmarkStatus(`The form keeps what is not saved yet. Selected bookmark: ${item.name}`, 'ok');
  } else {
    // This draws the list as well, so `renderBookmarks` isn't called a second time here.
    openBookmark(item);
    setBookmarkStatus(`Selected bookmark: ${item.name}`, 'ok');
  }
}

function selectAllVisibleBookmarks(): void {
  const { bookmarkVisibleRows: shown, bookmarkFilterGroup: folder } = state;
  // Adds to the marks that are there. Items marked earlier and now hidden by the search stay
  // marked, but the message counts just the shown rows.
  for (const { id } of shown) state.bookmarkCheckedIds.add(id);
  renderBookmarks();
  setBookmarkStatus(
    folder === ALL
      ? `Selected ${shown.length} visible bookmark(s).`
      : `Selected ${shown.length} visible bookmark(s) in ${folder}.`,
    'ok',
  );
}

function clearBookmarkSelection(): void {
  state.bookmarkCheckedIds.clear();
  state.bookmarkSelectionAnchor = '';
  // `opened` still holds the former item when the form is left, so an emptied form takes the
  // folder being browsed and not that item's. With unsaved edits the text stays, but `readForm`
  // then gives no id for it.
  state.bookmarkActiveId = '';
  leaveBookmarkForm();
  setBookmarkStatus('Cleared checked bookmark rows.', 'ok');
}

async function copySelectedBookmarkSerials(): Promise<void> {
  const lines = bookmarkSerialLinesForEntries(bookmarkSelectedEntries());
  if (!lines.length) return setBookmarkStatus('Select one or more bookmarked serials to copy.');
  await copyText(lines.join('\n'), byId('bookmarkStatus'), `${lines.length} bookmarked serial(s)`);
}

const copyBookmarkSerial = () =>
  copyText(fieldText('bookmarkSerial'), byId('bookmarkValidationStatus'), 'Bookmark serial');

async function beginItem(fill: () => Promise<void>): Promise<void> {
  // Waits for the question about unsaved edits, if there is one. The steps below follow whatever
  // the answer was.
  await fill();
  const editor = byId<HTMLDetailsElement>('savedItemEditor');
  // Opened before the focus is set, since what a closed details element hides can't take it.
  editor.open = true;
  focusOn(byId('bookmarkSerial'));
  byId('bookmarkSaveBtn').scrollIntoView({ block: 'nearest' });
}

/**
 * Each key is the id of a button that must be in the page, as `wireSavedItems` looks up all of
 * them.
 */
const BUTTONS: Record<string, () => unknown> = {
  bookmarkNewBtn: () => beginItem(beginBookmark),
  bookmarkImportBtn: () => beginItem(importBookmarkFromSerialTools),
  // False makes the folder that was typed; true, in the next entry, moves the selected items into
  // the chosen one.
  bookmarkCreateFolderBtn: () => manageBookmarkFolder(false),
  bookmarkMoveFolderBtn: () => manageBookmarkFolder(true),
  bookmarkDeleteFolderBtn: deleteShownFolder,
  bookmarkDeleteBtn: deleteSelectedBookmarks,
  bookmarkSelectAllBtn: selectAllVisibleBookmarks,
  bookmarkClearSelectedBtn: clearBookmarkSelection,
  bookmarkCopySelectedBtn: copySelectedBookmarkSerials,
  bookmarkSaveBtn: saveBookmark,
  bookmarkDuplicateBtn: duplicateBookmark,
  bookmarkCopyBtn: copyBookmarkSerial,
  bookmarkResolveNamesBtn: fillMissingBookmarkNames,
  bookmarkPreviewBtn: previewBookmarkCard,
  bookmarkScreenshotBtn: saveBookmarkScreenshot,
  bookmarkReloadBtn: loadSerialBookmarks,
};

/**
 * Searches upwards from the element that was hit, so a click on something inside a button or row
 * still finds the attribute.
 */
const marked = ({ target }: Event, name: string) =>
  (target as Element).closest(`[${name}]`)?.getAttribute(name) ?? undefined;

/** Binds the Saved Items. */
export function wireSavedItems(): void {
  wireTiles();
  for (const [id, work] of Object.entries(BUTTONS)) onPress(byId(id), work);
  byId('bookmarkSearch').addEventListener('input', renderBookmarks);
  byId('bookmarkGroupFilter').addEventListener('change', () =>
    openBookmarkFolder(fieldText('bookmarkGroupFilter')),
  );
  // Bound to the container, as the folder buttons come and go with the collection. A click between
  // them finds no folder.
  byId('savedFolderNav').addEventListener('click', (click) => {
    const folder = marked(click, 'data-folder');
    if (folder) openBookmarkFolder(folder);
  });
  byId('bookmarkRows').addEventListener('click', (click) =>
    selectBookmark(marked(click, 'data-id') ?? '', click),
  );
  keepCodesApart(byId<HTMLTextAreaElement>('bookmarkSerial'));
  byId('bookmarkSerial').addEventListener('input', () => {
    // Preview and validation belong to the serial as it was before this input.
    clearBookmarkPreview();
    setBookmarkValidation('Serial changed. Validate / Confirm Serial before sending.');
  });
  // Another window or a phone may have changed the collection, or an earlier reading may have failed.
  whenTabShown({ name: 'saved items', tabs: ['serial-tools'], run: loadSerialBookmarks });
  // Handed over as a function, so that it can tell how the form stands whenever it is called.
  wouldBeLost(() =>
    hasUnsavedEdits() ? 'The form in Saved Items holds an item that is not saved yet.' : '',
  );
  wireSavedDelivery();
  wireSaveImport();
}
