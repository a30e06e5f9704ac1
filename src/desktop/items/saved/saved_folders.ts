import { confirmAction } from '../../../shared/dom/dialogs';
import { byId, fieldText } from '../../../shared/dom/elements';
import { state } from '../../state';
import { withFolder, without } from './saved_edits';
import { clearBookmarkForm } from './saved_form';
import { renderBookmarks } from './saved_list';
import { ALL, bookmarkInFolder, canonicalFolderPath, type SerialBookmark } from './saved_model';
import { activeBookmark, bookmarkSelectedEntries } from './saved_selection';
import { setBookmarkStatus } from './saved_status';
import { persistSerialBookmarks } from './saved_store';

const idsOf = (items: readonly SerialBookmark[]) => new Set(items.map(({ id }) => id));

/** Shows a folder, with nothing searched, marked or open. */
export function openBookmarkFolder(folder: string): void {
  state.bookmarkFilterGroup = folder;
  state.bookmarkCheckedIds.clear();
  state.bookmarkSelectionAnchor = '';
  byId<HTMLInputElement>('bookmarkSearch').value = '';
  clearBookmarkForm();
  setBookmarkStatus(`Opened ${folder}. Select items below.`, 'ok');
}

/** Makes the folder that was typed, or moves the selected items into the one that was chosen. */
export async function manageBookmarkFolder(moveSelection: boolean): Promise<void> {
  const wanted = fieldText(moveSelection ? 'bookmarkFolderPath' : 'bookmarkNewFolder');
  if (moveSelection && !wanted) return setBookmarkStatus('Choose an existing destination folder.');
  const path = canonicalFolderPath(wanted);
  if (!path)
    return setBookmarkStatus(
      'Enter a folder name or path, such as Weapons / Shotguns. All is reserved for browsing.',
    );
  const ids = idsOf(moveSelection ? bookmarkSelectedEntries() : []);
  if (moveSelection && !ids.size) return setBookmarkStatus('Select bookmarks to move first.');
  const saved = await persistSerialBookmarks(
    (collection) => withFolder(collection, path, ids),
    () => (moveSelection ? `Moved ${ids.size} bookmark(s) to ${path}.` : `Created folder: ${path}.`),
  );
  if (!saved.ok) {
    if (!saved.refused) setBookmarkStatus(`Folder could not be saved: ${saved.message}`, 'bad');
    return;
  }
  state.bookmarkFilterGroup = path;
  byId<HTMLSelectElement>('bookmarkFolderPath').value = path;
  // An open item that stayed where it was would else be moved by its next save.
  byId<HTMLSelectElement>('bookmarkGroup').value = activeBookmark()?.group ?? path;
  if (!moveSelection) byId<HTMLInputElement>('bookmarkNewFolder').value = '';
  renderBookmarks();
}

/** Deletes the selected items, after a question. */
export async function deleteSelectedBookmarks(): Promise<void> {
  const items = bookmarkSelectedEntries();
  if (!items.length) return setBookmarkStatus('Select bookmarks to delete.');
  await deleteBookmark(items, {
    question: `Delete ${items.length} selected bookmark(s)?`,
    done: `Deleted ${items.length} selected bookmark(s).`,
  });
}

/** Deletes the folder that is shown with everything below it, after a question. */
export async function deleteShownFolder(): Promise<void> {
  const folder = state.bookmarkFilterGroup;
  if (folder === ALL) return setBookmarkStatus('Choose a folder to delete first.');
  const items = state.bookmarks.filter(({ group }) => bookmarkInFolder(group, folder));
  await deleteBookmark(items, {
    question: `Delete folder "${folder}", its subfolders, and ${items.length} bookmark(s)?`,
    done: `Deleted folder "${folder}", its subfolders, and ${items.length} bookmark(s).`,
    folder,
  });
}

interface Deletion {
  question: string;
  done: string;
  /** The folder that goes with the items. */
  folder?: string;
}

async function deleteBookmark(items: SerialBookmark[], { question, done, folder }: Deletion): Promise<void> {
  const message = [question, 'This does not remove items from the game or from saved AFK loot lists.'].join(
    ' ',
  );
  if (!(await confirmAction({ message, action: 'Delete', danger: true, careful: true }))) return;
  const ids = idsOf(items);
  const { bookmarkActiveId: open, bookmarkFilterGroup: shown } = state;
  const saved = await persistSerialBookmarks(
    (collection) => without(collection, ids, folder),
    () => done,
  );
  if (saved.ok) {
    if (ids.has(open) && !activeBookmark()) clearBookmarkForm();
    return;
  }
  // The folder was gone while the host was asked, and the lists fell back to their first entries.
  state.bookmarkFilterGroup = shown;
  const group = activeBookmark()?.group;
  if (group) byId<HTMLSelectElement>('bookmarkGroup').value = group;
  renderBookmarks();
  const reason = saved.refused ? 'Bookmarks could not be saved.' : saved.message;
  setBookmarkStatus(`Deletion was not saved: ${reason}`, 'bad');
}
