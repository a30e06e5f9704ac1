import { all, byId, make } from '../../shared/dom/elements';
import { latestNumberIn, NUMBER_FIELD, numberIn } from '../../shared/dom/number_fields';
import {
  checkField,
  numberField,
  readSettings,
  type SettingFields,
  showSettings,
  textField,
} from '../../shared/game/afk_fields';
import {
  AFK_AMOUNTS,
  AFK_BOOSTS,
  type AfkBoost,
  type AfkLobbyConfig,
  codeList,
  USUAL_DELIVERY,
} from '../../shared/game/afk_lobby';
import { setTextValue } from '../shell/form';
import { state } from '../state';

const boostBox = (boost: string) =>
  byId('afkLobbyPanel').querySelector<HTMLInputElement>(`[data-afk-boost="${boost}"]`)!;
/** The slider and the number field of an amount. */
const amountFields = (boost: string) =>
  all<HTMLInputElement>('.afk-amount-controls input', boostBox(boost).closest('.afk-amount')!);

/** One of the two lists of item codes. */
export const lootList = (guaranteed: boolean) =>
  byId<HTMLTextAreaElement>(guaranteed ? 'afkGuaranteedCodes' : 'afkCodes');

/** Gives each boost that has an amount its slider and number field. Comes before the labels are translated. */
export function buildAfkAmounts(): void {
  for (const { boost, max, label } of AFK_AMOUNTS) {
    const amount = { min: 1, max, value: max, 'aria-label': label };
    const slider = make('input', { type: 'range', ...amount });
    const field = make('input', { ...NUMBER_FIELD, ...amount });
    slider.addEventListener('input', () => {
      field.value = slider.value;
    });
    field.addEventListener('input', () => {
      slider.value = String(numberIn(field) ?? slider.value);
    });
    const controls = make('div', { class: 'afk-amount-controls' }, slider, field);
    const option = boostBox(boost).closest('label')!;
    const group = make('div', { class: 'afk-amount' });
    option.replaceWith(group);
    option.append(` ${label}`);
    group.append(option, controls);
  }
}

/** What the panel doesn't offer, and what has a form of its own here: the boosts with their amounts, and the lists. */
type Others =
  | AfkBoost
  | `${AfkBoost}_amount`
  | `${'guaranteed_' | ''}${'codes' | 'serials'}`
  | 'kick_delay_minutes'
  | 'test_host'
  | 'concurrent_guests';

const OPTIONS: SettingFields<Exclude<keyof AfkLobbyConfig, Others>> = {
  god_mode: checkField('#afkGodMode'),
  auto_accept: checkField('#afkAutoAccept', true),
  auto_kick: checkField('#afkAutoKick'),
  kick_exempt_names: textField('#afkKickExemptNames'),
  cleanup_rewards: checkField('#afkCleanupRewards'),
  loot_mode: textField('#afkLootMode', (mode) => (mode === 'random70' ? mode : 'all')),
  random_count: numberField('#afkRandomCount', () => USUAL_DELIVERY),
  serial_override_level: checkField('#afkItemLevelOverride'),
  serial_level: numberField('#afkItemLevel', () => state.gameParameters.item_level_cap),
};

/** The settings as the panel shows them. */
export function shownConfig(): AfkLobbyConfig {
  return {
    ...Object.fromEntries(AFK_BOOSTS.map((boost) => [boost, boostBox(boost).checked])),
    ...Object.fromEntries(
      AFK_AMOUNTS.map(({ boost }) => [`${boost}_amount`, latestNumberIn(amountFields(boost)[1]!)]),
    ),
    ...readSettings(OPTIONS),
    guaranteed_codes: lootList(true).value,
    codes: lootList(false).value,
  };
}

/** Shows settings in the panel. That counts as no edit. */
export function showConfig(config: AfkLobbyConfig): void {
  showOptions(config);
  showLists(config);
}

/** Shows all settings but the item codes. */
export function showOptions(config: AfkLobbyConfig): void {
  for (const boost of AFK_BOOSTS) boostBox(boost).checked = config[boost] === true;
  for (const { boost, max } of AFK_AMOUNTS)
    for (const field of amountFields(boost)) field.value = String(config[`${boost}_amount`] ?? max);
  showSettings(OPTIONS, config);
}

/** Shows the two lists of item codes. The browser takes several frames for thousands of them. */
export function showLists(config: AfkLobbyConfig): void {
  showList(lootList(false), codeList(config.codes, config.serials));
  showList(lootList(true), codeList(config.guaranteed_codes, config.guaranteed_serials) ?? '');
}

function showList(list: HTMLTextAreaElement, text: string | undefined): void {
  if (text === undefined || text === list.value) return;
  const { value, selectionStart: start, selectionEnd: end } = list;
  setTextValue(list, text);
  // Another window may add codes while the user types one here.
  if (document.activeElement === list && text.startsWith(value.slice(0, end)))
    list.setSelectionRange(start, end);
}
