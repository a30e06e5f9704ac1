import { changesItem, newCodes } from '../../../shared/game/new_codes';
import { isSerial, LONGEST_SERIAL } from '../../../shared/serial_text';
import { state } from '../../state';
import { findItemNames } from './item_names';
import { freeTitles, lacksName, withFormItems, withNames } from './saved_edits';
import { type FormFields, followOpenItem, newItem, opened, readForm, showSaved } from './saved_form';
import { type Collection, normalizeBookmarkForRenderer, type SerialBookmark } from './saved_model';
import { setBookmarkStatus } from './saved_status';
import { persistSerialBookmarks } from './saved_store';

/** Saves the form: changes the open item, or adds an item for each code. */
export async function saveBookmark(): Promise<void> {
  const form = readForm();
  // An item may hold several codes. Who renames or moves it does not mean to split it. One that somebody else has
  // deleted meanwhile comes back.
  if (opened.id && form.serial === opened.serial) return save(form, form, [form.serial]);
  const serials = newCodes(form, opened);
  const wrong = serials.findIndex((serial) => !isSerial(serial)) + 1;
  if (!serials.length) return setBookmarkStatus('Paste one or more @U item codes.', 'bad');
  if (wrong)
    return setBookmarkStatus(`Cannot save: code ${wrong} is not a single @U code. Nothing was added.`, 'bad');
  const replaces = form.id !== '' && (await changesItem(form, opened));
  if (replaces !== undefined) await save(form, replaces ? form : newItem(form), serials);
}

/** Saves codes from the form as `target`, which is the open item or a new one. */
async function save(form: FormFields, target: FormFields, serials: string[]): Promise<void> {
  const bulk = serials.length > 1;
  const { id, group } = target;
  const [shown, marks] = [opened, state.bookmarkCheckedIds];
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
  // A pasted list is the selection, for whatever comes next, unless another one was made meanwhile.
  if (bulk && marks === state.bookmarkCheckedIds)
    state.bookmarkCheckedIds = new Set(items.map((item) => item.id));
  showSaved(form, id === '');
  const oversized = items.filter(({ serial }) => serial.length > LONGEST_SERIAL).length;
  if (oversized)
    setBookmarkStatus(
      `Saved ${items.length} bookmark(s) without truncation. ${oversized} code(s) exceed the 8,192-character delivery limit and cannot be sent.`,
    );
}

/** Names the items that were saved when no name was known for them. */
export async function fillMissingBookmarkNames(): Promise<void> {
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
}
