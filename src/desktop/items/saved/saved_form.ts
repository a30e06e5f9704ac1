import { confirmAction } from '../../../shared/dom/dialogs';
import { byId, fieldText } from '../../../shared/dom/elements';
import { sameData } from '../../../shared/records';
import { getValue, setTextValue } from '../../shell/form';
import { state } from '../../state';
import { chooseInForm, renderBookmarks } from './saved_list';
import { ALL, DEFAULT_FOLDER, type SerialBookmark } from './saved_model';
import { clearBookmarkPreview, previewBookmarkCard } from './saved_preview';
import { activeBookmark } from './saved_selection';
import { setBookmarkStatus, setBookmarkValidation } from './saved_status';

export type FormFields = Pick<SerialBookmark, 'id' | 'name' | 'group' | 'serial'>;

const NOTHING: FormFields = { id: '', name: '', group: '', serial: '' };

/** The item that was opened in the form, as it was then; of no item while the form takes new codes. */
export let opened = NOTHING;

/** What the form holds; the id is that of the open item, and empty for new ones. */
export const readForm = (): FormFields => ({
  id: activeBookmark()?.id ?? '',
  name: fieldText('bookmarkName'),
  group: fieldText('bookmarkGroup') || DEFAULT_FOLDER,
  serial: fieldText('bookmarkSerial'),
});

/** What the form holds, for items of their own: the name of the open one is not meant for them. */
export const newItem = (form: FormFields): FormFields => ({
  ...form,
  id: '',
  name: form.name === opened.name ? '' : form.name,
});

/** Whether the form holds a name or codes that would be lost with it. */
export function hasUnsavedEdits(): boolean {
  const { name, serial } = readForm();
  return name !== opened.name || (serial !== '' && serial !== opened.serial);
}

/** Fills the form with an item to change, or with what is to become a new one. */
function fillForm({ id, name, group, serial }: FormFields, validation: string): void {
  state.bookmarkActiveId = id;
  setTextValue(byId<HTMLInputElement>('bookmarkName'), name);
  setTextValue(byId<HTMLTextAreaElement>('bookmarkSerial'), serial);
  chooseInForm(group);
  opened = id ? readForm() : NOTHING;
  setBookmarkValidation(validation);
  if (id) previewBookmarkCard();
  else clearBookmarkPreview();
  renderBookmarks();
}

/** Opens an item in the form. */
export function openBookmark(item: SerialBookmark): void {
  fillForm(item, 'Bookmark loaded. Validate / Confirm Serial before sending.');
}

/** Empties the form for new codes. They go to the folder that it shows; where that is an item's, to the one that is open. */
function clearBookmarkForm(folder = opened.id ? state.bookmarkFilterGroup : readForm().group): void {
  const group = folder === ALL ? DEFAULT_FOLDER : folder;
  fillForm(
    { ...NOTHING, group },
    'New bookmark staged. Add one @U serial, save, then validate before sending.',
  );
}

/** Empties the form, unless something in it is not saved yet. */
export function leaveBookmarkForm(folder?: string): void {
  if (hasUnsavedEdits()) renderBookmarks();
  else clearBookmarkForm(folder);
}

/** Shows the open item as it is saved now, unless the user is changing it. */
export function followOpenItem(): void {
  if (!opened.id || hasUnsavedEdits()) return;
  const item = activeBookmark();
  const { name, group, serial } = opened;
  if (!item) clearBookmarkForm();
  else if (item.name !== name || item.group !== group || item.serial !== serial) openBookmark(item);
}

/**
 * Shows the changed item as it is stored, or has new codes that were saved make way for the next. What was typed or
 * opened since they were `sent` stays.
 */
export function showSaved(sent: FormFields, areNew: boolean): void {
  const form = readForm();
  const item = activeBookmark();
  const message = 'Bookmarks saved. Validate / Confirm Serial before sending.';
  if (form.id === sent.id && areNew) {
    const name = form.name === sent.name ? '' : form.name;
    const serial = form.serial.replace(sent.serial, '').trim();
    fillForm({ id: '', name, group: form.group, serial }, message);
  } else if (item && sameData(form, sent)) {
    fillForm(item, message);
  } else {
    if (form.id === sent.id) opened = sent;
    renderBookmarks();
  }
}

/** Whether the form may be filled anew: the user is asked when something in it is not saved yet. */
async function mayRefill(): Promise<boolean> {
  if (!hasUnsavedEdits()) return true;
  const message = 'The form holds an item that is not saved yet. Discard it?';
  return confirmAction({ message, action: 'Discard', danger: true, careful: true });
}

/** Begins a new item, unless the user keeps what the form holds. */
export async function beginBookmark(): Promise<void> {
  if (await mayRefill()) clearBookmarkForm();
}

function stageNewItem(fields: FormFields, message: string): void {
  fillForm({ ...fields, id: '' }, message);
  setBookmarkStatus(message, 'ok');
}

/** Makes the open item the beginning of a new one. */
export async function duplicateBookmark(): Promise<void> {
  const item = activeBookmark();
  if (!item) setBookmarkStatus('Select a bookmark before duplicating.');
  else if (await mayRefill())
    stageNewItem(
      { ...item, name: `${item.name} Copy` },
      'Duplicated into a new unsaved entry. Review, then Save.',
    );
}

/** Begins a new item with what the serial converter holds. */
export async function importBookmarkFromSerialTools(): Promise<void> {
  const serial = ['serialToolsSerialized', 'serialToolsDeserialized', 'serialToolsInput']
    .map(getValue)
    .find(Boolean);
  if (!serial) setBookmarkStatus('Serial Tools has no output/input to import.');
  else if (await mayRefill()) {
    clearBookmarkForm();
    stageNewItem({ ...readForm(), serial }, 'Imported text from Serial Tools. Add a name/group, then save.');
  }
}
