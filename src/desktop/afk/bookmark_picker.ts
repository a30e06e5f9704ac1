import { callHost } from '../../bridges/desktop_contract';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { fillSelect } from '../../shared/dom/select';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import {
  bookmarkGroups,
  bookmarkInFolder,
  normalizeBookmarkForRenderer,
  type SerialBookmark,
} from '../items/saved/saved_model';
import { BOOKMARKS_CHANGED } from '../items/saved/saved_store';
import { addedKind, appendLoot } from './settings';

let rows: SerialBookmark[] = [];

const folderList = () => byId<HTMLSelectElement>('afkBookmarkFolder');
const itemList = () => byId<HTMLSelectElement>('afkBookmarks');
const note = (text: string, kind?: LineKind) => setLine(byId('afkBookmarkNote'), text, kind);

/** Binds the choice of loot from the Saved Items. They are read when somebody looks, as they can be thousands. */
export function wireBookmarkPicker(): void {
  const section = byId<HTMLDetailsElement>('afkLootDetails');
  const refreshIfOpen = () => section.open && loadBookmarks();
  section.addEventListener('toggle', refreshIfOpen);
  window.addEventListener(BOOKMARKS_CHANGED, refreshIfOpen);
  onPress(byId('afkLoadBookmarks'), loadBookmarks);
  folderList().addEventListener('change', renderBookmarkItems);
  onPress(byId('afkAddBookmarks'), () => add(chosenSerials(), false));
  onPress(byId('afkAddGuaranteedBookmarks'), () => add(chosenSerials(), true));
  onPress(byId('afkAddFolder'), () => addFolder(false));
  onPress(byId('afkAddGuaranteedFolder'), () => addFolder(true));
}

async function loadBookmarks(): Promise<void> {
  const reply = await callHost('loadSerialBookmarks');
  if (!reply.ok) return note(reply.message || 'Could not load bookmarks.', 'bad');
  rows = (reply.data?.bookmarks ?? []).map(normalizeBookmarkForRenderer);
  const folders = bookmarkGroups({ bookmarks: rows, folders: reply.data?.folders ?? [] });
  fillSelect(folderList(), [
    { value: '', label: 'All folders' },
    ...folders.map((value) => ({ value, label: value, data: true })),
  ]);
  renderBookmarkItems();
}

function folderRows(): SerialBookmark[] {
  const folder = folderList().value;
  return folder ? rows.filter(({ group }) => bookmarkInFolder(group, folder)) : rows;
}

function renderBookmarkItems(): void {
  const shown = folderRows();
  itemList().replaceChildren(
    ...shown.map(({ group, name, serial }) => new Option(`${group} · ${name || 'Unnamed item'}`, serial)),
  );
  note(
    `${shown.length} bookmark(s) in this view. Select individual items or add the whole folder, including subfolders.`,
  );
}

const chosenSerials = () => [...itemList().selectedOptions].map(({ value }) => value);

function addFolder(guaranteed: boolean): void {
  if (folderList().value)
    add(
      folderRows().map(({ serial }) => serial),
      guaranteed,
    );
  else note('Choose a folder first.', 'warning');
}

function add(serials: string[], guaranteed: boolean): void {
  const added = appendLoot(serials, guaranteed);
  note(added.message, addedKind(added));
}
