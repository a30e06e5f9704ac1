import { callHost, type HostReply } from '../../../bridges/desktop_contract';
import { createDocumentStore, type Stored } from '../../../shared/document_store';
import { byId, make } from '../../../shared/dom/elements';
import { reconcile } from '../../../shared/dom/list';
import { guardPress, markPressed, onPress } from '../../../shared/dom/press';
import { type LineKind, setLine, setText } from '../../../shared/dom/status_text';
import { fieldsOf, listOf } from '../../../shared/loose_data';
import { textOf } from '../../../shared/text';
import { showResult } from '../../shell/activity';
import { getValue } from '../../shell/form';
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

/** The favourites, with what the host had to say about their file. */
interface Kept {
  favorites: Favorites;
  warning: string;
}

const NO_STORAGE = 'Travel favorites storage is not available in this build.';
const TEXTS = {
  map: { unchosen: 'Select a map before adding it to favorites.', added: 'Added map favorite.' },
  station: { unchosen: 'Select a station before adding it to favorites.', added: 'Added station favorite.' },
};
const CONTROLS = ['TravelBtn', 'RemoveBtn', 'SaveBtn', 'Label', 'Note'].map(
  (name) => `travelFavorite${name}`,
);

function keptIn(reply: HostReply<'loadTravelFavorites'>, failed: string, sent: Favorites = {}): Stored<Kept> {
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
  write: async ({ favorites }) =>
    keptIn(
      await callHost('saveTravelFavorites', { version: 1, favorites }),
      'Travel favorites failed to save:',
      favorites,
    ),
  onChange: renderTravelFavorites,
});

const rows = () => favoriteRows(store.current().favorites);
const selectedFavorite = () => rows().find(({ key }) => key === state.travelFavoriteSelectedKey);
const failureKind = (message: string) => (message === NO_STORAGE ? 'warning' : 'bad');
const say = (text: string, kind: LineKind) => setLine(byId('travelFavoriteSummary'), text, kind);

/** The buttons that add a favourite are in another panel, from which the summary may be out of sight. */
function tell(text: string, kind: LineKind): void {
  say(text, kind);
  showResult(text, kind);
}

/** Reads the favourites that the PC keeps. */
export async function loadTravelFavorites(): Promise<void> {
  const result = await store.load();
  if (!result.ok) return say(result.message, failureKind(result.message));
  const count = rows().length;
  if (result.document.warning) say(result.document.warning, 'warning');
  else if (count) say(`${count} travel favorite(s)`, 'ok');
  else say(`${count} travel favorites`, 'warning');
}

/** Stores what `edit` makes of the favourites, and says how that ended. */
async function saveTravelFavorites(edit: (favorites: Favorites) => Favorites, done: string): Promise<void> {
  const result = await store.change((kept) => ({ ...kept, favorites: edit(kept.favorites) }));
  if (!result.ok) return tell(result.message, failureKind(result.message));
  const { warning } = result.document;
  tell(`${done} ${warning}`.trim(), warning ? 'warning' : 'ok');
}

function renderTravelFavorites(): void {
  const [list, shown] = [byId('travelFavoriteRows'), rows()];
  if (!selectedFavorite()) state.travelFavoriteSelectedKey = shown[0]?.key ?? '';
  reconcile(list, shown, { key: ({ key }) => key, create: favoriteButton, update: showFavorite });
  if (!shown.length)
    list.append(
      make('p', { class: 'muted-line', text: 'No travel favorites yet. Add a map or station above.' }),
    );
  renderTravelFavoriteControls();
}

function favoriteButton({ key }: FavoriteRow): HTMLElement {
  const button = make(
    'button',
    { type: 'button', 'data-i18n-skip': true },
    make('strong'),
    make('span', { class: 'muted-line' }),
  );
  button.addEventListener('click', () => select(key));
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

function renderTravelFavoriteControls(): void {
  const row = selectedFavorite();
  for (const id of CONTROLS) byId(id).toggleAttribute('disabled', !row);
  for (const [id, text] of Object.entries({
    travelFavoriteLabel: row?.title,
    travelFavoriteNote: row?.note,
  })) {
    const box = byId<HTMLInputElement>(id);
    if (!row || box !== document.activeElement) box.value = text ?? '';
  }
}

async function addTravelFavorite(kind: PlaceKind): Promise<void> {
  const id = selectedPlace(kind);
  if (!id) return tell(TEXTS[kind].unchosen, 'warning');
  const key = travelFavoriteKey(kind, id);
  if (store.current().favorites[key]) {
    select(key);
    return tell('Already in travel favorites.', 'warning');
  }
  const { label = `[${kind === 'map' ? 'Map' : 'Station'}] ${id}`, world = '' } = knownPlace(kind, id) ?? {};
  const now = new Date().toISOString();
  const entry = { kind, id, world, label, note: '', created_at: now, updated_at: now };
  await saveTravelFavorites((favorites) => {
    state.travelFavoriteSelectedKey = key;
    // A file that has only now been read may hold the place already, with a label and a note.
    return { [key]: entry, ...favorites };
  }, TEXTS[kind].added);
}

async function removeSelectedTravelFavorite(): Promise<void> {
  const key = state.travelFavoriteSelectedKey;
  await saveTravelFavorites(({ [key]: _removed, ...others }) => others, 'Removed travel favorite.');
  // After a refusal it is back, and a second try has to mean the same one.
  if (store.current().favorites[key]) select(key);
}

function saveSelectedTravelFavoriteMeta(): Promise<void> {
  const key = state.travelFavoriteSelectedKey;
  const typed = { label: getValue('travelFavoriteLabel'), note: getValue('travelFavoriteNote') };
  return saveTravelFavorites(
    (favorites) => withLabelAndNote(favorites, key, typed, new Date()),
    'Saved travel favorite label/note.',
  );
}

async function travelSelectedFavorite(): Promise<void> {
  const row = selectedFavorite();
  if (row) await travelTo(row.kind, row.id);
  else tell('Select a travel favorite first.', 'warning');
}

/** Binds the one list of favourite maps and stations. */
export function wireTravelFavorites(): void {
  onPress(byId('travelFavoriteAddMapBtn'), () => addTravelFavorite('map'));
  onPress(byId('travelFavoriteAddStationBtn'), () => addTravelFavorite('station'));
  onPress(byId('travelFavoriteTravelBtn'), travelSelectedFavorite);
  onPress(byId('travelFavoriteRemoveBtn'), removeSelectedTravelFavorite);
  onPress(byId('travelFavoriteSaveBtn'), saveSelectedTravelFavoriteMeta);
}
