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
import { pieces } from '../live/serial_model';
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
 * The last lobby, when it ran with other settings than the phone's own. The card shows these in their place, and the
 * next one starts as it was, until the user changes something or takes his own again.
 */
interface Borrowed {
  settings: AfkLobbyConfig;
  /** In older records: the user has changed them since, which makes them his own. */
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
  if (borrowed?.edited) takeUpEdits(borrowed.settings);
  showCard();
  store.follow(() => borrowed || showCard());
  for (const type of ['input', 'change']) byId('afkSettings').addEventListener(type, storeEdits);
  for (const button of all('[data-afk-from]')) onPress(button, () => addPicked(button));
}

/** What a lobby starts with: what the card shows, with the rest of the lobby that it is to repeat. */
export function startSettings(lobby = borrowed?.settings): AfkLobbyConfig {
  const { test_host, concurrent_guests, serials, guaranteed_serials, ...settings } = lobby ?? {};
  return { ...settings, ...readSettings(FIELDS) };
}

/** Shows the settings of a running lobby. They stay when it has ended. */
export function followLobby(config: AfkLobbyConfig | undefined): void {
  if (config && !sameData(config, running)) {
    show(config);
    const isOwn = sameData(startSettings(config), store.current() ?? fresh);
    borrow(isOwn ? undefined : { settings: config });
  }
  running = config;
  drawOrigin();
}

/** Returns to the phone's own settings. Another PC has nothing to do with the lobbies of the earlier one. */
export function forgetLobbies(): void {
  running = undefined;
  borrow(undefined);
  showCard();
}

/** Whether there are item lists that were typed on this phone, and that these settings would replace. */
function replacesItems(config: AfkLobbyConfig): boolean {
  const codesIn = (settings: AfkLobbyConfig) => listsOf(settings).map((list) => pieces(list).join(' '));
  const others = codesIn(config);
  return codesIn(store.current() ?? {}).some((codes, at) => codes !== '' && codes !== others[at]);
}

/** Whether the user has to say first which settings he wants to change: the last lobby's or the phone's own. */
export const needsChoice = () => borrowed !== undefined && replacesItems(borrowed.settings);

/** Makes these settings the phone's own, and answers whether it has stored them. Typed lists go only after a question. */
export async function adoptSettings(config = borrowed?.settings): Promise<boolean> {
  const question = {
    message: 'Replace the item lists typed on this phone with those of the PC?',
    action: 'Replace',
    danger: true,
  };
  if (!config || (replacesItems(config) && !(await confirmAction(question)))) return false;
  return keep(show(config));
}

/** Older records hold what the user has made of a lobby's settings beside his own, with lists that he typed in both. */
function takeUpEdits(settings: AfkLobbyConfig): void {
  const own = listsOf(store.current() ?? {});
  const [codes, guaranteed_codes] = listsOf(settings).map((list, at) => {
    const known = new Set(pieces(list));
    return withCodes(
      list,
      pieces(own[at]).filter((code) => !known.has(code)),
    );
  });
  keep(show({ ...settings, codes, guaranteed_codes }));
}

/** Makes these settings the phone's own. What was borrowed goes first, as the phone may have no room for both. */
function keep(settings: AfkLobbyConfig): boolean {
  borrow(undefined);
  return tellStored(store.change(() => settings));
}

function borrow(next: Borrowed | undefined): void {
  borrowed = next;
  drawOrigin();
  writeStored(BORROWED, next ?? null);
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
  if (sameData(before, edited)) return true;
  shown = edited;
  if (borrowed) return keep(edited);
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
