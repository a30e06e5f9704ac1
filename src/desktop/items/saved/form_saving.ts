import { askChoice } from '../../../shared/dom/dialogs';
import { isSerial, LONGEST_SERIAL } from '../../../shared/serial_text';
import { state } from '../../state';
import { findItemNames } from './item_names';
import { freeTitles, lacksName, withFormItems, withNames } from './saved_edits';
import { type FormFields, fillForm, followOpenItem, newItem, opened, readForm } from './saved_form';
import { renderBookmarks } from './saved_list';
import { type Collection, normalizeBookmarkForRenderer, type SerialBookmark } from './saved_model';
import { setBookmarkStatus } from './saved_status';
import { persistSerialBookmarks } from './saved_store';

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

/** Saves the form: changes the open item, or adds an item for each code. */
export const saveBookmark = () =>
  oneAtATime(async () => {
    const form = readForm();
    // An item may hold several codes. Who renames or moves it does not mean to split it.
    if (form.id && form.serial === opened.fields.serial) return save(form, form, [form.serial]);
    const serials = form.serial.split(/\s+/).filter(Boolean);
    const wrong = serials.findIndex((serial) => !isSerial(serial)) + 1;
    if (!serials.length) return setBookmarkStatus('Paste one or more @U item codes.', 'bad');
    if (wrong)
      return setBookmarkStatus(
        `Cannot save: code ${wrong} is not a single @U code. Nothing was added.`,
        'bad',
      );
    const target = serials.length > 1 ? newItem(form) : await targetOf(form);
    if (target) await save(form, target, serials);
  });

/**
 * What another code in the form is for. It replaces that of the open item only when the user says so, and under another
 * name it is an item of its own.
 */
async function targetOf(form: FormFields): Promise<FormFields | undefined> {
  if (!form.id || !opened.byUser || form.name !== opened.fields.name) return newItem(form);
  const answer = await askChoice({
    title: 'Save the new code',
    message: `You changed the code of this item: ${opened.fields.name}`,
    choices: [
      { value: 'add', label: 'Add the new code as another item' },
      { value: 'replace', label: 'Replace the code of this item' },
    ],
    action: 'Save',
  });
  if (answer === 'add') return newItem(form);
  return answer ? form : undefined;
}

async function save(form: FormFields, target: FormFields, serials: string[]): Promise<void> {
  const bulk = serials.length > 1;
  const { id, group } = target;
  const shown = opened.fields;
  const known = target.name ? undefined : await findItemNames(serials);
  let items: SerialBookmark[] = [];
  let single = '';
  const edit = (collection: Collection) => {
    const others = collection.bookmarks.filter((item) => item.id !== id);
    const names = known
      ? freeTitles(
          serials.map((serial) => known.get(serial)),
          others,
        )
      : serials.map((_, at) => (bulk ? `${target.name} ${at + 1}` : target.name));
    items = serials.map((serial, at) => normalizeBookmarkForRenderer({ ...target, serial, name: names[at] }));
    single = others.length < collection.bookmarks.length ? 'Bookmark updated.' : 'Bookmark added.';
    return withFormItems(collection, items, shown);
  };
  const saved = await persistSerialBookmarks(edit, () =>
    bulk ? `Added ${serials.length} bookmarks to ${group}.` : single,
  );
  if (!saved.ok) {
    if (saved.unknown) return;
    const reason = saved.refused ? 'Bookmarks could not be saved' : saved.message.replace(/\.$/, '');
    return setBookmarkStatus(`Save failed: ${reason}. Your pasted codes are still in the box.`, 'bad');
  }
  showSaved(form, target, items);
}

function showSaved(sent: FormFields, target: FormFields, items: SerialBookmark[]): void {
  const bulk = items.length > 1;
  if (bulk) state.bookmarkCheckedIds = new Set(items.map(({ id }) => id));
  const [first] = items;
  const stored = state.bookmarks.find(({ id }) => id === first!.id) ?? first!;
  // What was typed or opened while the host was saving stays.
  if (JSON.stringify(readForm()) !== JSON.stringify(sent)) renderBookmarks();
  else
    fillForm(
      bulk ? { ...target, serial: '' } : stored,
      'Bookmarks saved. Validate / Confirm Serial before sending.',
      opened.byUser && stored.id === sent.id,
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
    const saved = await persistSerialBookmarks(
      (collection) => withNames(collection, names),
      () => `Named ${named} items; ${serials.length - named} still unresolved.`,
    );
    if (!saved.ok && saved.unknown) return;
    if (saved.ok) followOpenItem();
    else setBookmarkStatus(saved.refused ? 'Could not save item names.' : saved.message, 'bad');
  });
