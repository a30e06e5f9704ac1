import { createBrowserStore } from '../../shared/browser_store';
import { all, byId } from '../../shared/dom/elements';
import { latestNumberIn } from '../../shared/dom/number_fields';
import { onPress } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import {
  type AfkBoost,
  type AfkLobbyConfig,
  codeList,
  USUAL_DELIVERY,
  withCodes,
} from '../../shared/game/afk_lobby';
import { withChanges } from '../../shared/records';
import { showResult } from '../live/result_line';
import { state } from '../state';

const NO_ROOM = 'This phone has no room for these settings. They last until the page is closed.';

/** The phone's own settings; undefined while it has none. */
const store = createBrowserStore<AfkLobbyConfig | undefined>({
  key: 'qelt.mobile.afk.v1',
  read: (stored) => (stored && typeof stored === 'object' ? stored : undefined),
});

/** What the markup shows a user who has stored nothing yet. */
let fresh: AfkLobbyConfig;
/** The card as it last agreed with the store. What differs from it is the user's edit. */
let shown: AfkLobbyConfig;
/** The card shows a running lobby's settings in place of the phone's own. */
let borrowed = false;

/** Where items can be picked on the phone, by the name on the buttons that take them. */
const SOURCES = {
  catalog: {
    picked: () => state.codes.filter(({ id }) => state.selectedCodes.has(id)),
    none: 'Select items in BL4 Codes first.',
  },
  bookmarks: {
    picked: () => state.bookmarks.filter(({ id }) => state.selectedBookmarks.has(id)),
    none: 'Select items in Bookmarks first.',
  },
};

const field = (id: string) => byId<HTMLInputElement>(id);
const boxes = () => all<HTMLInputElement>('[data-afk]', byId('afkSettings'));

/** Brings the stored settings back into the card, and keeps every edit from now on. */
export function wireAfkSettings(): void {
  fresh = readSettings();
  showOwn();
  store.follow(() => borrowed || showOwn());
  for (const type of ['input', 'change']) byId('afkSettings').addEventListener(type, storeEdits);
  for (const button of all('[data-afk-from]')) onPress(button, () => addPicked(button));
}

/** The settings as the card shows them. */
export function readSettings(): AfkLobbyConfig {
  return {
    ...Object.fromEntries(boxes().map((box) => [box.dataset.afk, box.checked])),
    kick_delay_minutes: latestNumberIn(field('afkKickDelay')),
    loot_mode: field('afkMode').value,
    random_count: latestNumberIn(field('afkCount')),
    codes: field('afkPool').value,
    guaranteed_codes: field('afkGuaranteed').value,
  };
}

/** Shows a running lobby's settings; once it has ended, the phone's own are back. */
export function followLobby(running: AfkLobbyConfig | undefined): void {
  if (running) showSettings(running);
  else if (borrowed) showOwn();
  borrowed = Boolean(running);
}

/** Whether the phone has item lists of its own that these settings would replace. */
export function replacesItems(config: AfkLobbyConfig): boolean {
  const [own, other] = [store.current() ?? {}, config].map(listsOf);
  return own!.some((list, at) => list.trim() !== '' && list !== other![at]);
}

/** Makes these settings the phone's own, and answers whether it has stored them. */
export function adoptSettings(config: AfkLobbyConfig): boolean {
  showSettings(config);
  shown = readSettings();
  const own = shown;
  return keep(() => own);
}

function showOwn(): void {
  showSettings(store.current() ?? fresh);
  shown = readSettings();
}

const listsOf = ({ codes, serials, guaranteed_codes, guaranteed_serials }: AfkLobbyConfig) => [
  codeList(codes, serials) ?? '',
  codeList(guaranteed_codes, guaranteed_serials) ?? '',
];

function showSettings(config: AfkLobbyConfig): void {
  for (const box of boxes()) box.checked = config[box.dataset.afk as AfkBoost] === true;
  field('afkKickDelay').value = String(config.kick_delay_minutes ?? 0);
  field('afkMode').value = config.loot_mode === 'all' ? 'all' : 'random70';
  field('afkCount').value = String(config.random_count || USUAL_DELIVERY);
  const [pool, guaranteed] = listsOf(config);
  field('afkPool').value = pool!;
  field('afkGuaranteed').value = guaranteed!;
}

function storeEdits(): boolean {
  const [before, edited] = [shown, readSettings()];
  shown = edited;
  return keep((own) => (own ? withChanges(own, before, edited) : edited));
}

function keep(edit: Parameters<typeof store.change>[0]): boolean {
  const stored = store.change(edit);
  setLine(byId('afkAddStatus'), stored ? '' : NO_ROOM, 'bad');
  // The card is long, and its own line may be out of sight.
  if (!stored) showResult(NO_ROOM, 'bad');
  return stored;
}

function addPicked({ dataset }: HTMLElement): void {
  const { picked, none } = SOURCES[dataset.afkFrom as keyof typeof SOURCES];
  const serials = picked().map(({ serial }) => serial);
  if (!serials.length) {
    setLine(byId('afkAddStatus'), none, 'warning');
    return;
  }
  const list = field(dataset.afkList!);
  list.value = withCodes(list.value, serials);
  showSettings({ ...readSettings(), loot: true });
  if (storeEdits()) setLine(byId('afkAddStatus'), `Added ${serials.length} selected items.`, 'ok');
}
