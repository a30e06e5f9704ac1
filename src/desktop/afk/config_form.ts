import { all, byId, make } from '../../shared/dom/elements';
import { latestNumberIn, numberIn } from '../../shared/dom/number_fields';
import {
  AFK_AMOUNTS,
  AFK_BOOSTS,
  type AfkLobbyConfig,
  codeList,
  USUAL_DELIVERY,
} from '../../shared/game/afk_lobby';
import { setTextValue } from '../shell/form';
import { state } from '../state';

const input = (id: string) => byId<HTMLInputElement>(id);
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
    const field = make('input', {
      role: 'spinbutton',
      inputmode: 'numeric',
      autocomplete: 'off',
      ...amount,
    });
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

/** The settings as the panel shows them. */
export function selection(): AfkLobbyConfig {
  return {
    ...Object.fromEntries(AFK_BOOSTS.map((boost) => [boost, boostBox(boost).checked])),
    ...Object.fromEntries(
      AFK_AMOUNTS.map(({ boost }) => [`${boost}_amount`, latestNumberIn(amountFields(boost)[1]!)]),
    ),
    god_mode: input('afkGodMode').checked,
    auto_accept: input('afkAutoAccept').checked,
    auto_kick: input('afkAutoKick').checked,
    kick_exempt_names: input('afkKickExemptNames').value,
    cleanup_rewards: input('afkCleanupRewards').checked,
    loot_mode: input('afkLootMode').value,
    random_count: latestNumberIn(input('afkRandomCount')),
    serial_override_level: input('afkItemLevelOverride').checked,
    serial_level: latestNumberIn(input('afkItemLevel')),
    guaranteed_codes: lootList(true).value,
    codes: lootList(false).value,
  };
}

/** Shows settings in the panel. That counts as no edit. */
export function apply(config: AfkLobbyConfig): void {
  applyOptions(config);
  applyLists(config);
}

/** Shows all settings but the item codes. */
export function applyOptions(config: AfkLobbyConfig): void {
  for (const boost of AFK_BOOSTS) boostBox(boost).checked = config[boost] === true;
  for (const { boost, max } of AFK_AMOUNTS)
    for (const field of amountFields(boost)) field.value = String(config[`${boost}_amount`] ?? max);
  input('afkGodMode').checked = config.god_mode === true;
  input('afkAutoAccept').checked = config.auto_accept !== false;
  input('afkAutoKick').checked = config.auto_kick === true;
  input('afkKickExemptNames').value = config.kick_exempt_names ?? '';
  input('afkCleanupRewards').checked = config.cleanup_rewards === true;
  input('afkLootMode').value = config.loot_mode === 'random70' ? 'random70' : 'all';
  input('afkRandomCount').value = String(config.random_count || USUAL_DELIVERY);
  input('afkItemLevelOverride').checked = config.serial_override_level === true;
  input('afkItemLevel').value = String(config.serial_level || state.gameParameters.item_level_cap);
}

/** Shows the two lists of item codes. The browser takes several frames for thousands of them. */
export function applyLists(config: AfkLobbyConfig): void {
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
