import { byId, fieldText } from '../../../shared/dom/elements';
import { isSerial, LONGEST_SERIAL } from '../../../shared/serial_text';
import { getValue, setTextValue } from '../../shell/form';
import { state } from '../../state';
import { findItemNames } from './item_names';
import { freeTitles, lacksName, withFormItems, withNames } from './saved_edits';
import { renderBookmarks } from './saved_list';
import {
  type Collection,
  DEFAULT_FOLDER,
  normalizeBookmarkForRenderer,
  type SerialBookmark,
} from './saved_model';
import { clearBookmarkPreview, previewBookmarkCard } from './saved_preview';
import { activeBookmark } from './saved_selection';
import { setBookmarkStatus, setBookmarkValidation } from './saved_status';
import { persistSerialBookmarks } from './saved_store';

type FormFields = Pick<SerialBookmark, 'id' | 'name' | 'group' | 'serial'>;

/** What the form holds; the id is that of the open item, and empty for a new one. */
const readForm = (): FormFields => ({
  id: activeBookmark()?.id ?? '',
  name: fieldText('bookmarkName'),
  group: fieldText('bookmarkGroup') || DEFAULT_FOLDER,
  serial: fieldText('bookmarkSerial'),
});

function fillForm({ id, name, group, serial }: FormFields, validation: string): void {
  state.bookmarkActiveId = id;
  setTextValue(byId<HTMLInputElement>('bookmarkName'), name);
  setTextValue(byId<HTMLTextAreaElement>('bookmarkSerial'), serial);
  byId<HTMLSelectElement>('bookmarkGroup').value = group;
  setBookmarkValidation(validation);
  if (id) previewBookmarkCard();
  else clearBookmarkPreview();
  renderBookmarks();
}

/** Opens an item in the form. */
export function openBookmark(item: SerialBookmark): void {
  fillForm(item, 'Bookmark loaded. Validate / Confirm Serial before sending.');
}

/** Empties the form for a new item. */
export function clearBookmarkForm(): void {
  fillForm(
    { id: '', name: '', group: DEFAULT_FOLDER, serial: '' },
    'New bookmark staged. Add one @U serial, save, then validate before sending.',
  );
}

function stageNewItem(fields: FormFields, message: string): void {
  fillForm({ ...fields, id: '' }, message);
  setBookmarkStatus(message, 'ok');
}

/** Makes the open item the beginning of a new one. */
export function duplicateBookmark(): void {
  const item = activeBookmark();
  if (!item) setBookmarkStatus('Select a bookmark before duplicating.');
  else
    stageNewItem(
      { ...item, name: `${item.name} Copy` },
      'Duplicated into a new unsaved entry. Review, then Save.',
    );
}

/** Begins a new item with what the serial converter holds. */
export function importBookmarkFromSerialTools(): void {
  const serial = ['serialToolsSerialized', 'serialToolsDeserialized', 'serialToolsInput']
    .map(getValue)
    .find(Boolean);
  if (!serial) setBookmarkStatus('Serial Tools has no output/input to import.');
  else
    stageNewItem({ ...readForm(), serial }, 'Imported text from Serial Tools. Add a name/group, then save.');
}

let bookmarkSaveBusy = false;

/** Saving and naming both hand out titles, so only one of them runs at a time. */
async function oneAtATime(work: () => Promise<void>): Promise<void> {
  if (bookmarkSaveBusy) return;
  bookmarkSaveBusy = true;
  try {
    await work();
  } finally {
    bookmarkSaveBusy = false;
  }
}

/** Saves the form: one serial changes the open item or adds one, several are added each as an item. */
export const saveBookmark = () =>
  oneAtATime(async () => {
    const form = readForm();
    const serials = form.serial.split(/\s+/).filter(Boolean);
    const wrong = serials.findIndex((serial) => !isSerial(serial)) + 1;
    if (!serials.length) return setBookmarkStatus('Paste one or more @U item codes.', 'bad');
    if (wrong)
      return setBookmarkStatus(
        `Cannot save: code ${wrong} is not a single @U code. Nothing was added.`,
        'bad',
      );
    await saveSerials(form, serials);
  });

async function saveSerials(form: FormFields, serials: string[]): Promise<void> {
  const bulk = serials.length > 1;
  const id = bulk ? '' : form.id;
  const known = form.name ? undefined : await findItemNames(serials);
  let items: SerialBookmark[] = [];
  const edit = (collection: Collection) => {
    const others = collection.bookmarks.filter((item) => item.id !== id);
    const names = known
      ? freeTitles(
          serials.map((serial) => known.get(serial)),
          others,
        )
      : serials.map((_, at) => (bulk ? `${form.name} ${at + 1}` : form.name));
    items = serials.map((serial, at) =>
      normalizeBookmarkForRenderer({ ...form, id, serial, name: names[at] }),
    );
    return withFormItems(collection, items);
  };
  const single = id ? 'Bookmark updated.' : 'Bookmark added.';
  const saved = await persistSerialBookmarks(edit, () =>
    bulk ? `Added ${serials.length} bookmarks to ${form.group}.` : single,
  );
  if (!saved.ok) {
    const reason = saved.refused ? 'Bookmarks could not be saved' : saved.message.replace(/\.$/, '');
    return setBookmarkStatus(`Save failed: ${reason}. Your pasted codes are still in the box.`, 'bad');
  }
  showSaved(form, items);
}

function showSaved(sent: FormFields, items: SerialBookmark[]): void {
  const bulk = items.length > 1;
  if (bulk) state.bookmarkCheckedIds = new Set(items.map(({ id }) => id));
  // What was typed or opened while the host was saving stays.
  if (JSON.stringify(readForm()) !== JSON.stringify(sent)) renderBookmarks();
  else
    fillForm(
      bulk ? { ...sent, id: '', serial: '' } : items[0]!,
      'Bookmarks saved. Validate / Confirm Serial before sending.',
    );
  const oversized = items.filter(({ serial }) => serial.length > LONGEST_SERIAL).length;
  if (oversized)
    setBookmarkStatus(
      `Saved ${items.length} bookmark(s) without truncation. ${oversized} code(s) exceed the 8,192-character delivery limit and cannot be sent.`,
    );
}

/** Names the items that were saved when no name was known for them. */
export const fillMissingBookmarkNames = () =>
  oneAtATime(async () => {
    const serials = state.bookmarks.filter(lacksName).map(({ serial }) => serial);
    if (!serials.length) return setBookmarkStatus('No generated placeholder names to replace.', 'ok');
    const names = await findItemNames(serials);
    const named = serials.filter((serial) => names.has(serial)).length;
    const before = activeBookmark();
    const saved = await persistSerialBookmarks(
      (collection) => withNames(collection, names),
      () => `Named ${named} items; ${serials.length - named} still unresolved.`,
    );
    if (!saved.ok)
      return setBookmarkStatus(saved.refused ? 'Could not save item names.' : saved.message, 'bad');
    const open = activeBookmark();
    if (open && fieldText('bookmarkName') === before?.name)
      setTextValue(byId<HTMLInputElement>('bookmarkName'), open.name);
  });
