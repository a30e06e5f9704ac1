import { byId } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { state } from '../../state';
import { qeltCommunitySelection } from '../community/library_state';
import type { Collection, SerialBookmark } from './saved_model';

/** The Saved Items as they stand. */
export const savedCollection = (): Collection => ({
  bookmarks: state.bookmarks,
  folders: state.bookmarkFolders,
});

/** The item that is open in the form. */
export const activeBookmark = () => state.bookmarks.find(({ id }) => id === state.bookmarkActiveId);

/** The marked items among those that are shown: what can't be seen is never sent, moved or deleted. */
export function bookmarkSelectedEntries(): SerialBookmark[] {
  return state.bookmarkVisibleRows.filter(({ id }) => state.bookmarkCheckedIds.has(id));
}

/** What would be sent now: the selection of the library while that is shown, else of the user's own items. */
export function savedDeliveryEntries(): Pick<SerialBookmark, 'name' | 'group' | 'serial'>[] {
  return qeltCommunitySelection() ?? bookmarkSelectedEntries();
}

/** Tells beside the send button what it would send. */
export function renderSavedDeliverySelection(): void {
  const count = savedDeliveryEntries().length;
  const view = qeltCommunitySelection() ? 'Community library' : 'My saved items';
  setText(byId('savedDeliverySelection'), `${count} item(s) selected · ${view}`);
  byId<HTMLButtonElement>('savedSendBtn').disabled = count === 0;
}
