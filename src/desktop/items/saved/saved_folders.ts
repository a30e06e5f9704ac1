import { confirmAction } from '../../../shared/dom/dialogs';
import { byId, fieldText } from '../../../shared/dom/elements';
import { watchHands } from '../../../shared/dom/focus';
import { state } from '../../state';
import { firstLines } from '../delivery/delivery_text';
import { withFolder, without } from './saved_edits';
import { followOpenItem, leaveBookmarkForm, opened, readForm } from './saved_form';
import { chooseInForm, renderBookmarks } from './saved_list';
import {
  ALL,
  bookmarkInFolder,
  canonicalFolderPath,
  DEFAULT_FOLDER,
  type SerialBookmark,
} from './saved_model';
import { bookmarkSelectedEntries } from './saved_selection';
import { setBookmarkStatus } from './saved_status';
import { persistSerialBookmarks } from './saved_store';

const idsOf = (items: readonly SerialBookmark[]) => new Set(items.map(({ id }) => id));

/** Shows a folder, with nothing searched or marked. */
export function openBookmarkFolder(folder: string): void {
  state.bookmarkFilterGroup = folder;
  state.bookmarkCheckedIds.clear();
  state.bookmarkSelectionAnchor = '';
  byId<HTMLInputElement>('bookmarkSearch').value = '';
  leaveBookmarkForm(folder);
  setBookmarkStatus(`Opened ${folder}. Select items below.`, 'ok');
}

/** What is chosen or typed for the next step. */
const nextFolders = () => ['bookmarkFolderPath', 'bookmarkNewFolder'].map(fieldText).join('\n');

/** Whether the form holds new codes for which no folder was chosen. */
const lacksFolder = () => !opened.id && readForm().group === DEFAULT_FOLDER;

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
  const [before, isUntouched] = [nextFolders(), watchHands()];
  if (!moveSelection) leaveBookmarkForm(path);
  const isForWaiting = !moveSelection && lacksFolder();
  const saved = await persistSerialBookmarks(
    (collection) => withFolder(collection, path, ids),
    () => (moveSelection ? `Moved ${ids.size} bookmark(s) to ${path}.` : `Created folder: ${path}.`),
  );
  if (!saved.ok) {
    if (!saved.unknown && !saved.refused)
      setBookmarkStatus(`Folder could not be saved: ${saved.message}`, 'bad');
    return;
  }
  // On a slow line the user has gone on meanwhile.
  if (nextFolders() === before) {
    if (!moveSelection) byId<HTMLInputElement>('bookmarkNewFolder').value = '';
    byId<HTMLSelectElement>('bookmarkFolderPath').value = path;
  }
  if (moveSelection) {
    // Whoever sorts a folder goes on there. All is also shown in place of one that has lost its last item.
    const goesAlong = state.bookmarkFilterGroup === ALL && isUntouched();
    if (goesAlong) state.bookmarkFilterGroup = path;
    // What was moved may stay in sight, and the next move would take it along.
    if (!goesAlong) for (const id of ids) state.bookmarkCheckedIds.delete(id);
  }
  if (isForWaiting && lacksFolder()) chooseInForm(path);
  followOpenItem();
  renderBookmarks();
}

/** Deletes the selected items, after a question. */
export async function deleteSelectedBookmarks(): Promise<void> {
  const items = bookmarkSelectedEntries();
  if (!items.length) return setBookmarkStatus('Select bookmarks to delete.');
  await deleteBookmark(items, {
    question: `Delete ${items.length} selected bookmark(s)?`,
    names: items.map(({ name }) => name),
    done: (deleted) => `Deleted ${deleted} selected bookmark(s).`,
  });
}

/** Deletes the folder that is shown with everything below it, after a question. */
export async function deleteShownFolder(): Promise<void> {
  const folder = state.bookmarkFilterGroup;
  if (folder === ALL) return setBookmarkStatus('Choose a folder to delete first.');
  const items = state.bookmarks.filter(({ group }) => bookmarkInFolder(group, folder));
  await deleteBookmark(items, {
    question: `Delete folder "${folder}", its subfolders, and ${items.length} bookmark(s)?`,
    done: (deleted) =>
      state.bookmarks.some(({ group }) => bookmarkInFolder(group, folder))
        ? `Deleted ${deleted} bookmark(s). The folder stays, as items have been added to it meanwhile.`
        : `Deleted folder "${folder}", its subfolders, and ${deleted} bookmark(s).`,
    folder,
  });
}

/** So many of the items that go are named in the question. */
const NAMES_LISTED = 10;

interface Deletion {
  question: string;
  /** What the items are called, where the question does not tell. */
  names?: string[];
  /** What is said when so many items are gone. */
  done(deleted: number): string;
  /** The folder that goes with the items. */
  folder?: string;
}

async function deleteBookmark(
  items: SerialBookmark[],
  { question, names = [], done, folder }: Deletion,
): Promise<void> {
  const hint = 'This does not remove items from the game or from saved AFK loot lists.';
  const message = [`${question} ${hint}`, ...firstLines(names, NAMES_LISTED)].join('\n');
  if (!(await confirmAction({ message, action: 'Delete', danger: true, careful: true }))) return;
  const ids = idsOf(items);
  const { bookmarkFilterGroup: shown } = state;
  let deleted = 0;
  const saved = await persistSerialBookmarks(
    (collection) => {
      const left = without(collection, ids, folder);
      deleted = collection.bookmarks.length - left.bookmarks.length;
      return left;
    },
    () => done(deleted),
  );
  if (saved.ok) followOpenItem();
  // The folder was gone while the host was asked, and all items were shown instead.
  else state.bookmarkFilterGroup = shown;
  renderBookmarks();
  if (saved.ok || saved.unknown) return;
  const reason = saved.refused ? 'Bookmarks could not be saved.' : saved.message;
  setBookmarkStatus(`Deletion was not saved: ${reason}`, 'bad');
}
