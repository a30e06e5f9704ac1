import { confirmAction } from '../../../shared/dom/dialogs';
import { byId, fieldText } from '../../../shared/dom/elements';
import { getValue, setTextValue } from '../../shell/form';
import { state } from '../../state';
import { renderBookmarks } from './saved_list';
import { DEFAULT_FOLDER, type SerialBookmark } from './saved_model';
import { clearBookmarkPreview, previewBookmarkCard } from './saved_preview';
import { activeBookmark } from './saved_selection';
import { setBookmarkStatus, setBookmarkValidation } from './saved_status';

export type FormFields = Pick<SerialBookmark, 'id' | 'name' | 'group' | 'serial'>;

/** What the form was filled with. What differs from it is the user's edit. */
export const opened = {
  fields: { id: '', name: '', group: DEFAULT_FOLDER, serial: '' } as FormFields,
  /** The user chose this very item, which the page else opens by itself. */
  byUser: false,
};

/** What the form holds; the id is that of the open item, and empty for a new one. */
export const readForm = (): FormFields => ({
  id: activeBookmark()?.id ?? '',
  name: fieldText('bookmarkName'),
  group: fieldText('bookmarkGroup') || DEFAULT_FOLDER,
  serial: fieldText('bookmarkSerial'),
});

/** The form for an item of its own: the name of the open one is not meant for it. */
export const newItem = (form = readForm()): FormFields => ({
  ...form,
  id: '',
  name: form.id && form.name === opened.fields.name ? '' : form.name,
});

/** Whether the form holds a name or codes that would be lost with it. */
export function hasUnsavedEdits(): boolean {
  const { name, serial } = readForm();
  const { id, ...before } = opened.fields;
  const hasNewCodes = serial !== '' && (serial !== before.serial || !id);
  return hasNewCodes || name !== before.name;
}

export function fillForm({ id, name, group, serial }: FormFields, validation: string, byUser = false): void {
  state.bookmarkActiveId = id;
  setTextValue(byId<HTMLInputElement>('bookmarkName'), name);
  setTextValue(byId<HTMLTextAreaElement>('bookmarkSerial'), serial);
  byId<HTMLSelectElement>('bookmarkGroup').value = group;
  Object.assign(opened, { fields: { ...readForm(), id }, byUser });
  setBookmarkValidation(validation);
  if (id) previewBookmarkCard();
  else clearBookmarkPreview();
  renderBookmarks();
}

/** Opens an item in the form. */
export function openBookmark(item: SerialBookmark, byUser = false): void {
  fillForm(item, 'Bookmark loaded. Validate / Confirm Serial before sending.', byUser);
}

/** Empties the form for a new item. */
export function clearBookmarkForm(): void {
  fillForm(
    { id: '', name: '', group: DEFAULT_FOLDER, serial: '' },
    'New bookmark staged. Add one @U serial, save, then validate before sending.',
  );
}

/** Empties the form, unless something in it is not saved yet. */
export function leaveBookmarkForm(): void {
  if (hasUnsavedEdits()) renderBookmarks();
  else clearBookmarkForm();
}

/** Shows the open item as it is saved now, unless the user is changing it. */
export function followOpenItem(): void {
  const item = activeBookmark();
  const { name, group, serial } = opened.fields;
  const isAsShown = item?.name === name && item.group === group && item.serial === serial;
  if (item && !isAsShown && !hasUnsavedEdits()) openBookmark(item, opened.byUser);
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
  else if (await mayRefill())
    stageNewItem({ ...newItem(), serial }, 'Imported text from Serial Tools. Add a name/group, then save.');
}
