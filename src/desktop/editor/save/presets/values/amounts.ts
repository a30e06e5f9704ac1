import { numberText } from '../../../../../i18n/number_text';
import { ensureRecord, setAt, valueAt, type YamlPath } from '../../../yaml/yaml_paths';
import { done } from '../outcomes';
import { allAt, raise } from '../progress/counters';
import type { CharacterSaveData, SaveEdit } from '../save_document';

/** The largest amount of a currency that the game counts to. */
export const MAX_CURRENCY = 2 ** 31 - 1;
/** The most rounds that a user may ask for; more than any pouch holds. */
export const MAX_AMMO = 9999;

/** What is said while a value changes, and afterwards. */
type News = (from: string, to: string) => [working: string, success: string];

export const CURRENCIES = {
  cash: {
    name: 'Cash',
    news: (from, to) => [`Updating cash from ${from} to ${to}...`, `✅ Cash updated from ${from} to ${to}`],
  },
  eridium: {
    name: 'Eridium',
    news: (from, to) => [
      `Updating eridium from ${from} to ${to}...`,
      `✅ Eridium updated from ${from} to ${to}`,
    ],
  },
} satisfies Record<string, { name: string; news: News }>;
export type Currency = keyof typeof CURRENCIES;

export const AMMO_KINDS = {
  assaultrifle: 'Assault Rifle',
  pistol: 'Pistol',
  shotgun: 'Shotgun',
  smg: 'SMG',
  sniper: 'Sniper',
};
export type AmmoKind = keyof typeof AMMO_KINDS;

const FULL_AMMO = { assaultrifle: 1260, pistol: 900, shotgun: 220, smg: 1620, sniper: 190, repairkit: 10 };

/** Sets a value and answers the one before it; none counts as 0. */
function exchange(save: CharacterSaveData, path: YamlPath, value: unknown): NonNullable<unknown> {
  const old = valueAt(save, path) || 0;
  setAt(save, path, value);
  return old;
}

/** What stood in the save may be no number. */
const shown = (value: unknown) =>
  typeof value === 'number' || typeof value === 'bigint' ? numberText(value) : String(value);

function setValue(path: readonly string[], value: number | bigint, news: News): SaveEdit {
  const [section, name] = path.slice(-2);
  return (save) => {
    const old = exchange(save, path, value);
    // The blank keeps "mayhem_level" from being found in "highest_unlocked_mayhem_level".
    return done(...news(shown(old), shown(value)), ` ${name}:`, section);
  };
}

export const setCurrency = (type: Currency, amount: number | bigint) =>
  setValue(['state', 'currencies', type], amount, CURRENCIES[type].news);

export const setAmmo = (kind: AmmoKind, amount: number) =>
  setValue(['state', 'ammo', kind], amount, (from, to) => [
    `Updating ${AMMO_KINDS[kind]} ammo from ${from} to ${to}...`,
    `✅ ${AMMO_KINDS[kind]} ammo updated from ${from} to ${to}`,
  ]);

export const setUVHMHighestUnlocked = (level: number) =>
  setValue(['globals', 'highest_unlocked_vault_hunter_level'], level, (from, to) => [
    `Updating highest unlocked UVHM level from ${from} to ${to}...`,
    `✅ Highest unlocked UVHM level updated from ${from} to ${to}`,
  ]);

export const setUVHMCurrent = (level: number) =>
  setValue(['globals', 'vault_hunter_level'], level, (from, to) => [
    `Updating current UVHM level from ${from} to ${to}...`,
    `✅ Current UVHM level updated from ${from} to ${to}`,
  ]);

export const setMayhemCurrent = (level: number) =>
  setValue(['globals', 'mayhem_level'], level, (from, to) => [
    `Updating current Mayhem level from ${from} to ${to}...`,
    `✅ Current Mayhem level updated from ${from} to ${to}`,
  ]);

/** A save holds this level twice. */
export const setMayhemHighestUnlocked =
  (level: number): SaveEdit =>
  (save) => {
    const name = 'highest_unlocked_mayhem_level';
    const old = exchange(save, ['globals', name], level);
    const inState = exchange(save, ['state', name], level);
    return done(
      `Updating highest unlocked Mayhem level from ${old} to ${level}...`,
      `✅ Highest unlocked Mayhem level updated from ${old} to ${level} (state was ${inState})`,
      name,
      'globals',
    );
  };

/** Fills the six pouches. */
export const maxAmmo: SaveEdit = (save) => {
  raise(ensureRecord(save, ['state', 'ammo']), FULL_AMMO);
  return done('Maxing out ammo...', '✅ Ammo maxed out!', 'ammo');
};

/** As much cash and eridium as the game counts; other currencies stay. */
export const maxCurrency: SaveEdit = (save) => {
  raise(ensureRecord(save, ['state', 'currencies']), allAt(MAX_CURRENCY, Object.keys(CURRENCIES)));
  return done('Maxing out currencies...', '✅ Currencies maxed out!', 'currencies');
};
