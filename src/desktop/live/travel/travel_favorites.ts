/*
 * Keeps the user's favourite maps and stations: loads and saves them through the host, draws them
 * as buttons, and lets the user add, remove, relabel or travel to one. Reads and writes go through
 * one document store, whose change callback redraws the list. The selection is a key in the shared
 * `state`, while `filled` remembers what was last put into the label and note boxes, so that a
 * redraw can tell the user's typing from shown data. `wireTravelFavorites` has to run before the
 * buttons respond.
 */
import { callHost, type HostReply } from '../../../bridges/desktop_contract';
import { createDocumentStore, type Loaded } from '../../../shared/document_store';
import { byId, make } from '../../../shared/dom/elements';
import { reconcile } from '../../../shared/dom/list';
import { guardPress, markPressed, onPress } from '../../../shared/dom/press';
import { type LineKind, setLine, setText } from '../../../shared/dom/status_text';
import { fieldsOf, listOf } from '../../../shared/loose_data';
import { isUnknown, unknownText } from '../../../shared/outcome';
import { textOf } from '../../../shared/text';
import { showResult } from '../../shell/activity';
import { getValue } from '../../shell/form';
import { tabOf, whenTabShown } from '../../shell/tabs';
import { state } from '../../state';
import { knownPlace, selectedPlace, travelTo } from './travel';
import {
  type FavoriteRow,
  type Favorites,
  favoriteRows,
  type PlaceKind,
  travelFavoriteKey,
  withLabelAndNote,
} from './travel_model';

/** The fields in which a favourite gets another label or note. */
const FIELDS = { travelFavoriteLabel: 'label', travelFavoriteNote: 'note' } as const;
/** What they were filled with. */
let filled = { key: '', label: '', note: '' };

/** The favourites, with what the host had to say about their file. */
interface Kept {
  favorites: Favorites;
  /**
   * The first non-empty warning of the reply, or an empty string. It replaces the count after a
   * load and is appended to the success text after a save.
   */
  warning: string;
}

/**
 * Doubles as a marker: `failureKind` and `loadTravelFavorites` compare messages with this very
 * string to tell a missing feature from a failure.
 */
const NO_STORAGE = 'Travel favorites storage is not available in this build.';
const TEXTS = {
  map: { unchosen: 'Select a map before adding it to favorites.', added: 'Added map favorite.' },
  station: { unchosen: 'Select a station before adding it to favorites.', added: 'Added station favorite.' },
};
/**
 * Everything that acts on a selected favourite, disabled together while there is none. 'Label'
 * becomes the id `travelFavoriteLabel`.
 */
const CONTROLS = ['TravelBtn', 'RemoveBtn', 'SaveBtn', 'Label', 'Note'].map(
  (name) => `travelFavorite${name}`,
);

/**
 * Turns a host reply into a result for the store. `sent` stands in when the reply carries no
 * favourites, so a save keeps what was written and a load ends with an empty set.
 */
function keptIn(reply: HostReply<'loadTravelFavorites'>, failed: string, sent: Favorites = {}): Loaded<Kept> {
  if (!reply.ok)
    return {
      ok: false,
      message:
        reply.failure === 'missing' ? NO_STORAGE : `${failed} ${reply.message || 'Unknown save error'}`,
    };
  const favorites = fieldsOf(reply.data?.favorites ?? sent) as Favorites;
  return {
    ok: true,
    document: { favorites, warning: listOf(reply.warnings).map(textOf).find(Boolean) ?? '' },
  };
}

const store = createDocumentStore<Kept>({
  empty: { favorites: {}, warning: '' },
  hasOtherWriters: () => true,
  read: async () => keptIn(await callHost('loadTravelFavorites'), 'Travel favorites failed to load:'),
  async write({ favorites }) {
    const reply = await callHost('saveTravelFavorites', { version: 1, favorites });
    // An unknown outcome is neither a success nor a refusal, so it passes through unchanged for
    // `saveTravelFavorites` to word.
    return isUnknown(reply) ? reply : keptIn(reply, 'Travel favorites failed to save:', favorites);
  },
  onChange: renderTravelFavorites,
  remarks: 'warning',
});

const rows = () => favoriteRows(store.current().favorites);
/**
 * Looked up anew on each call: a key whose favourite is gone gives undefined, not an old row.
 */
const selectedFavorite = () => rows().find(({ key }) => key === state.travelFavoriteSelectedKey);
const failureKind = (message: string) => (message === NO_STORAGE ? 'warning' : 'bad');
const say = (text: string, kind: LineKind) => setLine(byId('travelFavoriteSummary'), text, kind);

/** The buttons that add a favourite are in another panel, from which the summary may be out of sight. */
function tell(text: string, kind: LineKind): void {
  say(text, kind);
  showResult(text, kind);
}

/** Reads the favourites that the PC keeps. Answers whether that worked. */
export async function loadTravelFavorites(): Promise<boolean> {
  const result = await store.load();
  const count = rows().length;
  // The order decides which text wins: a failure hides a warning, and a warning hides the count.
  if (!result.ok) say(result.message, failureKind(result.message));
  else if (result.document.warning) say(result.document.warning, 'warning');
  else if (count) say(`${count} travel favorite(s)`, 'ok');
  else say(`${count} travel favorites`, 'warning');
  // Missing storage counts as having worked, so false is left for the other failures.
  return result.ok || result.message === NO_STORAGE;
}

/** Stores what `edit` makes of the favourites, says how that ended, and answers whether they are stored. */
async function saveTravelFavorites(
  edit: (favorites: Favorites) => Favorites,
  done: string,
): Promise<boolean> {
  // `edit` must build on the favourites it is given, because the store may hold newer ones than
  // the page showed at the press. The spread carries the warning along.
  const result = await store.change((kept) => ({ ...kept, favorites: edit(kept.favorites) }));
  if (isUnknown(result)) tell(unknownText('The change may have been saved.', result), 'warning');
  else if (!result.ok) tell(result.message, failureKind(result.message));
  else {
    const { warning } = result.document;
    // Without a warning the template ends in a space, which `trim` takes off.
    tell(`${done} ${warning}`.trim(), warning ? 'warning' : 'ok');
  }
  return result.ok;
}

function renderTravelFavorites(): void {
  const [list, shown] = [byId('travelFavoriteRows'), rows()];
  // A selection that is empty or no longer listed moves to the first row, or to '' in an empty
  // list. This has to come before `reconcile`, because `showFavorite` marks the pressed row by
  // this key.
  if (!selectedFavorite()) state.travelFavoriteSelectedKey = shown[0]?.key ?? '';
  reconcile(list, shown, { key: ({ key }) => key, create: favoriteButton, update: showFavorite });
  if (!shown.length)
    list.append(
      make('p', { class: 'muted-line', text: 'No travel favorites yet. Add a map or station above.' }),
    );
  renderTravelFavoriteControls();
}

/**
 * Makes the bare button; `showFavorite` fills its two children by position, title first and meta
 * last. The handlers hold just the key, so they stay right when the label changes.
 */
function favoriteButton({ key }: FavoriteRow): HTMLElement {
  const button = make(
    'button',
    { type: 'button', 'data-i18n-skip': true },
    make('strong'),
    make('span', { class: 'muted-line' }),
  );
  button.addEventListener('click', () => select(key));
  // The clicks that make up a double click have selected this row already, so the travel action
  // finds it as the selection.
  button.addEventListener('dblclick', () =>
    guardPress(byId('travelFavoriteTravelBtn'), travelSelectedFavorite),
  );
  return button;
}

function showFavorite(button: HTMLElement, { key, title, meta }: FavoriteRow): void {
  setText(button.firstElementChild, title);
  setText(button.lastElementChild, meta);
  markPressed(button, key === state.travelFavoriteSelectedKey, 'selected');
}

function select(key: string): void {
  state.travelFavoriteSelectedKey = key;
  renderTravelFavorites();
}

/** Fills the fields anew, unless the user has changed them for this very favourite. */
function renderTravelFavoriteControls(): void {
  const row = selectedFavorite();
  for (const id of CONTROLS) byId(id).toggleAttribute('disabled', !row);
  // The label box gets the row's title, so a favourite stored without a label shows its id there.
  const next = { key: row?.key ?? '', label: row?.title ?? '', note: row?.note ?? '' };
  for (const [id, field] of Object.entries(FIELDS)) {
    const box = byId<HTMLInputElement>(id);
    // Suppose `filled.label` is 'Home' and the box says 'Home 2' under the same key: the box is
    // left alone and `filled.label` stays 'Home', even if the store now says 'Base'. The text the
    // edit started from thus survives a redraw. An untouched box, or another key, takes the stored
    // text.
    if (next.key === filled.key && box.value !== filled[field]) next[field] = filled[field];
    else box.value = next[field];
  }
  filled = next;
}

async function addTravelFavorite(kind: PlaceKind): Promise<void> {
  const id = selectedPlace(kind);
  if (!id) return tell(TEXTS[kind].unchosen, 'warning');
  const key = travelFavoriteKey(kind, id);
  // A place that is there already is selected instead of saved, which leaves its label and note as
  // they are.
  if (store.current().favorites[key]) {
    select(key);
    return tell('Already in travel favorites.', 'warning');
  }
  // A place that `knownPlace` doesn't find gets a label from its id: map `X` becomes '[Map] X',
  // with an empty world.
  const { label = `[${kind === 'map' ? 'Map' : 'Station'}] ${id}`, world = '' } = knownPlace(kind, id) ?? {};
  const now = new Date().toISOString();
  const entry = { kind, id, world, label, note: '', created_at: now, updated_at: now };
  await saveTravelFavorites((favorites) => {
    // Set within the edit, so that a redraw after the change marks the new row.
    state.travelFavoriteSelectedKey = key;
    // A file that has only now been read may hold the place already, with a label and a note.
    return { [key]: entry, ...favorites };
  }, TEXTS[kind].added);
}

async function removeSelectedTravelFavorite(): Promise<void> {
  // Held in a variable, because the redraw after the removal moves the selection to another row.
  const key = state.travelFavoriteSelectedKey;
  await saveTravelFavorites(({ [key]: _removed, ...others }) => others, 'Removed travel favorite.');
  // After a refusal it is back, and a second try has to mean the same one.
  if (store.current().favorites[key]) select(key);
}

async function saveSelectedTravelFavoriteMeta(): Promise<void> {
  // The old texts come from `filled`, not from the store: they are what the user saw when typing
  // began, and `withLabelAndNote` compares against them.
  const { key, ...shown } = filled;
  const typed = { label: getValue('travelFavoriteLabel'), note: getValue('travelFavoriteNote') };
  const edit = { shown, typed, now: new Date() };
  const saved = await saveTravelFavorites(
    (favorites) => withLabelAndNote(favorites, key, edit),
    'Saved travel favorite label/note.',
  );
  // The user may have selected another favourite during the save; `filled` then belongs to that
  // one and must not be replaced.
  if (!saved || filled.key !== key) return;
  // Boxes that still hold the saved text now count as unedited, so the next call shows the stored
  // form, which is one line of at most 160 or 320 characters. Anything typed during the save
  // differs from it and stays.
  filled = { key, ...typed };
  renderTravelFavoriteControls();
}

async function travelSelectedFavorite(): Promise<void> {
  const row = selectedFavorite();
  if (row) await travelTo(row.kind, row.id);
  else tell('Select a travel favorite first.', 'warning');
}

/** Binds the one list of favourite maps and stations. */
export function wireTravelFavorites(): void {
  // Another window or a phone may have changed them.
  whenTabShown({
    name: 'travel favorites',
    tabs: [tabOf(byId('travelFavoriteRows'))],
    run: loadTravelFavorites,
  });
  onPress(byId('travelFavoriteAddMapBtn'), () => addTravelFavorite('map'));
  onPress(byId('travelFavoriteAddStationBtn'), () => addTravelFavorite('station'));
  onPress(byId('travelFavoriteTravelBtn'), travelSelectedFavorite);
  onPress(byId('travelFavoriteRemoveBtn'), removeSelectedTravelFavorite);
  onPress(byId('travelFavoriteSaveBtn'), saveSelectedTravelFavoriteMeta);
}
