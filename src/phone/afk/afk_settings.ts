import { createBrowserStore } from '../../shared/browser_store';
import { confirmAction } from '../../shared/dom/dialogs';
import { all, byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import {
  checkField,
  numberField,
  readSettings,
  type SettingFields,
  showSettings,
  textField,
} from '../../shared/game/afk_fields';
import { type AfkLobbyConfig, codeList, USUAL_DELIVERY, withCodes } from '../../shared/game/afk_lobby';
import { readStored, writeStored } from '../../shared/platform/storage';
import { sameData, withChanges } from '../../shared/records';
import { showResult } from '../live/result_line';
import { state } from '../state';

const NO_ROOM = 'This phone has no room for these settings. They last until the page is closed.';

/** What only the desktop tools offer, and what a running lobby alone reports. */
type Others =
  | 'vault_levels'
  | 'mayhem'
  | `${string}_amount`
  | 'god_mode'
  | 'kick_exempt_names'
  | `serial_${string}`
  | `${'guaranteed_' | ''}serials`
  | 'test_host'
  | 'concurrent_guests';

const box = (name: string) => checkField(`[data-afk="${name}"]`);

const FIELDS: SettingFields<Exclude<keyof AfkLobbyConfig, Others>> = {
  level: box('level'),
  spec: box('spec'),
  sdu: box('sdu'),
  cash: box('cash'),
  eridium: box('eridium'),
  keys: box('keys'),
  challenges: box('challenges'),
  uvhm: box('uvhm'),
  cosmetics: box('cosmetics'),
  loot: box('loot'),
  auto_accept: box('auto_accept'),
  auto_kick: box('auto_kick'),
  cleanup_rewards: box('cleanup_rewards'),
  kick_delay_minutes: numberField('#afkKickDelay', () => 0),
  loot_mode: textField('#afkMode', (mode) => (mode === 'all' ? mode : 'random70')),
  random_count: numberField('#afkCount', () => USUAL_DELIVERY),
  codes: textField('#afkPool'),
  guaranteed_codes: textField('#afkGuaranteed'),
};

/** The phone's own settings; undefined while it has none. */
const store = createBrowserStore<AfkLobbyConfig | undefined>({
  key: 'qelt.mobile.afk.v1',
  read: (stored) => (stored && typeof stored === 'object' ? stored : undefined),
});

/**
 * The settings of a lobby that was started elsewhere. The card shows them in place of the phone's own, also once the
 * lobby has ended: then it starts again as it was.
 */
interface Borrowed {
  settings: AfkLobbyConfig;
  /** The user has changed them here since. */
  edited?: boolean;
}

const BORROWED = 'qelt.mobile.afk.borrowed.v1';
let borrowed: Borrowed | undefined;
/** The running lobby's settings as the game reported them last. */
let running: AfkLobbyConfig | undefined;
/** What the markup shows a user who has stored nothing yet. */
let fresh: AfkLobbyConfig;
/** The card as it last agreed with what is stored. What differs from it is the user's edit. */
let shown: AfkLobbyConfig;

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

/** Brings the stored settings back into the card, and keeps every edit from now on. */
export function wireAfkSettings(): void {
  fresh = readSettings(FIELDS);
  borrowed = readStored<Borrowed | undefined>(BORROWED, undefined);
  showCard();
  store.follow(() => borrowed || showCard());
  for (const type of ['input', 'change']) byId('afkSettings').addEventListener(type, storeEdits);
  for (const button of all('[data-afk-from]')) onPress(button, () => addPicked(button));
  onPress(byId('afkUseOwn'), returnBorrowed);
}

/** What a lobby starts with: the card, and what only the desktop tools show of the lobby that it is to repeat. */
export function startSettings(lobby = borrowed?.settings): AfkLobbyConfig {
  const { test_host, concurrent_guests, serials, guaranteed_serials, ...settings } = lobby ?? {};
  return { ...settings, ...readSettings(FIELDS) };
}

/** Shows the settings of a running lobby. They stay when it has ended. */
export function followLobby(config: AfkLobbyConfig | undefined): void {
  if (config && !sameData(config, running)) {
    const [own, before] = [shown, startSettings()];
    show(config);
    if (!sameData(startSettings(config), before)) {
      // What the user has made of an earlier lobby's settings never replaces his own.
      if (borrowed?.edited) store.change((settings) => settings ?? own);
      borrow({ settings: config });
    }
  }
  running = config;
  drawOrigin();
}

/** Another PC has nothing to do with the lobbies of the earlier one. What the user has made of their settings is his. */
export function forgetLobbies(): void {
  running = undefined;
  if (!borrowed?.edited) borrow(undefined);
  showCard();
}

/** Whether there are item lists on the phone that these settings would replace. */
export function replacesItems(config: AfkLobbyConfig): boolean {
  const other = listsOf(config);
  return [store.current() ?? {}, shown].some((own) =>
    listsOf(own).some((list, at) => list.trim() !== '' && list !== other[at]),
  );
}

/** Makes these settings the phone's own, and answers whether it has stored them. */
export function adoptSettings(config: AfkLobbyConfig): boolean {
  const own = show(config);
  borrow(undefined);
  return tellStored(store.change(() => own));
}

function borrow(next: Borrowed | undefined): boolean {
  borrowed = next;
  drawOrigin();
  return writeStored(BORROWED, next ?? null);
}

async function returnBorrowed(): Promise<void> {
  const message = 'Your changes to the last lobby’s settings will be lost.';
  if (borrowed?.edited && !(await confirmAction({ message, action: 'Discard changes', danger: true })))
    return;
  borrow(undefined);
  showCard();
}

/** Says with what the next lobby starts, when the phone has settings of its own beside those in the card. */
function drawOrigin(): void {
  byId('afkBorrowed').hidden = !borrowed || running !== undefined || !store.current();
}

const listsOf = ({ codes, serials, guaranteed_codes, guaranteed_serials }: AfkLobbyConfig) => [
  codeList(codes, serials) ?? '',
  codeList(guaranteed_codes, guaranteed_serials) ?? '',
];

const showCard = () => show(borrowed?.settings ?? store.current() ?? fresh);

/** Shows settings in the card, and answers them as it has them now. */
function show(config: AfkLobbyConfig): AfkLobbyConfig {
  const [codes, guaranteed_codes] = listsOf(config);
  showSettings(FIELDS, { ...config, codes, guaranteed_codes });
  shown = readSettings(FIELDS);
  return shown;
}

function storeEdits(): boolean {
  const [before, edited] = [shown, readSettings(FIELDS)];
  shown = edited;
  if (borrowed)
    return tellStored(borrow({ settings: withChanges(borrowed.settings, before, edited), edited: true }));
  return tellStored(store.change((own) => (own ? withChanges(own, before, edited) : edited)));
}

function tellStored(stored: boolean): boolean {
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
  const list = byId<HTMLTextAreaElement>(dataset.afkList!);
  list.value = withCodes(list.value, serials);
  FIELDS.loot.show(true);
  if (storeEdits()) setLine(byId('afkAddStatus'), `Added ${serials.length} selected items.`, 'ok');
}
