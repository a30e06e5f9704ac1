import { all, byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import {
  type AfkBoost,
  type AfkLobbyConfig,
  codeList,
  USUAL_DELIVERY,
  withCodes,
} from '../../shared/game/afk_lobby';
import { readStored, writeStored } from '../../shared/platform/storage';
import { state } from '../state';

const KEY = 'qelt.mobile.afk.v1';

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
  const stored = readStored<AfkLobbyConfig | null>(KEY, null);
  if (stored && typeof stored === 'object') showSettings(stored);
  for (const type of ['input', 'change']) byId('afkSettings').addEventListener(type, storeSettings);
  for (const button of all('[data-afk-from]')) onPress(button, () => addPicked(button));
}

/** The settings as the card shows them. */
export function readSettings(): AfkLobbyConfig {
  const delay = field('afkKickDelay').value;
  return {
    ...Object.fromEntries(boxes().map((box) => [box.dataset.afk, box.checked])),
    kick_delay_minutes: delay === '' ? '' : Number(delay),
    loot_mode: field('afkMode').value,
    random_count: Number(field('afkCount').value) || USUAL_DELIVERY,
    codes: field('afkPool').value,
    guaranteed_codes: field('afkGuaranteed').value,
  };
}

/** Makes these settings the phone's own. */
export function adoptSettings(config: AfkLobbyConfig): void {
  showSettings(config);
  storeSettings();
}

function showSettings(config: AfkLobbyConfig): void {
  for (const box of boxes()) box.checked = config[box.dataset.afk as AfkBoost] === true;
  field('afkKickDelay').value = String(config.kick_delay_minutes ?? 0);
  field('afkMode').value = config.loot_mode === 'all' ? 'all' : 'random70';
  field('afkCount').value = String(config.random_count || USUAL_DELIVERY);
  field('afkPool').value = codeList(config.codes, config.serials) ?? '';
  field('afkGuaranteed').value = codeList(config.guaranteed_codes, config.guaranteed_serials) ?? '';
}

function storeSettings(): void {
  writeStored(KEY, readSettings());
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
  adoptSettings({ ...readSettings(), loot: true });
  setLine(byId('afkAddStatus'), `Added ${serials.length} selected items.`, 'ok');
}
