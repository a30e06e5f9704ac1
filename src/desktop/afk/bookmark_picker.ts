import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { fillListBox } from '../../shared/dom/select';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { followCollection } from '../items/saved/saved_list';
import { bookmarkInFolder, type SerialBookmark } from '../items/saved/saved_model';
import { readSerialBookmarks } from '../items/saved/saved_store';
import { state } from '../state';
import { addedKind, appendLoot } from './settings';

const folderList = () => byId<HTMLSelectElement>('afkBookmarkFolder');
const itemList = () => byId<HTMLSelectElement>('afkBookmarks');
const note = (text: string, kind?: LineKind) => setLine(byId('afkBookmarkNote'), text, kind);

/** Binds the choice of loot from the Saved Items. They are listed when somebody looks, as they can be thousands. */
export function wireBookmarkPicker(): void {
  const section = byId<HTMLDetailsElement>('afkLootDetails');
  section.addEventListener('toggle', () => section.open && loadBookmarks());
  followCollection(() => section.open && renderBookmarkItems());
  onPress(byId('afkLoadBookmarks'), loadBookmarks);
  folderList().addEventListener('change', renderBookmarkItems);
  onPress(byId('afkAddBookmarks'), () => add(chosenSerials(), false));
  onPress(byId('afkAddGuaranteedBookmarks'), () => add(chosenSerials(), true));
  onPress(byId('afkAddFolder'), () => addFolder(false));
  onPress(byId('afkAddGuaranteedFolder'), () => addFolder(true));
}

/** Reads the items anew: another window or a phone may have changed them. Answers whether they are there. */
async function loadBookmarks(): Promise<boolean> {
  const isThere = await readSerialBookmarks();
  if (isThere) renderBookmarkItems();
  else note(state.bookmarkLoadProblem || 'Could not load bookmarks.', 'bad');
  return isThere;
}

const itemsIn = (folder: string): SerialBookmark[] =>
  state.bookmarks.filter(({ group }) => !folder || bookmarkInFolder(group, folder));

function renderBookmarkItems(): void {
  const shown = itemsIn(folderList().value);
  fillListBox(
    itemList(),
    shown.map(({ group, name, serial }) => ({
      value: serial,
      label: `${group} · ${name || 'Unnamed item'}`,
    })),
  );
  note(
    `${shown.length} bookmark(s) in this view. Select individual items or add the whole folder, including subfolders.`,
  );
}

const chosenSerials = () => [...itemList().selectedOptions].map(({ value }) => value);

async function addFolder(guaranteed: boolean): Promise<void> {
  // The list chooses another when somebody has deleted this one meanwhile.
  const folder = folderList().value;
  if (!folder) return note('Choose a folder first.', 'warning');
  if (await loadBookmarks())
    add(
      itemsIn(folder).map(({ serial }) => serial),
      guaranteed,
    );
}

function add(serials: string[], guaranteed: boolean): void {
  const added = appendLoot(serials, guaranteed);
  note(added.message, addedKind(added));
}
