import { setAt, valueAt, type YamlPath } from '../../../yaml/yaml_paths';
import { done } from '../outcomes';
import type { CharacterSaveData, SaveEdit } from '../save_document';

/** The largest amount of a currency that the game counts to. */
export const MAX_CURRENCY = 2 ** 31 - 1;
/** The most rounds that a user may ask for; more than any pouch holds. */
export const MAX_AMMO = 9999;

export const CURRENCIES = { cash: 'Cash', eridium: 'Eridium' };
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

/** Sets one value. `subject` names it in the middle of a sentence, `title` at its start. */
function setValue(path: readonly string[], value: number | bigint, subject: string, title: string): SaveEdit {
  const [section, name] = path.slice(-2);
  return (save) => {
    const change = `from ${exchange(save, path, value).toLocaleString()} to ${value.toLocaleString()}`;
    // The blank keeps "mayhem_level" from being found in "highest_unlocked_mayhem_level".
    return done(`Updating ${subject} ${change}...`, `✅ ${title} updated ${change}`, ` ${name}:`, section);
  };
}

export const setCurrency = (type: Currency, amount: number | bigint) =>
  setValue(['state', 'currencies', type], amount, type, CURRENCIES[type]);

export const setAmmo = (kind: AmmoKind, amount: number) =>
  setValue(['state', 'ammo', kind], amount, `${AMMO_KINDS[kind]} ammo`, `${AMMO_KINDS[kind]} ammo`);

export const setUVHMHighestUnlocked = (level: number) =>
  setValue(
    ['globals', 'highest_unlocked_vault_hunter_level'],
    level,
    'highest unlocked UVHM level',
    'Highest unlocked UVHM level',
  );

export const setUVHMCurrent = (level: number) =>
  setValue(['globals', 'vault_hunter_level'], level, 'current UVHM level', 'Current UVHM level');

export const setMayhemCurrent = (level: number) =>
  setValue(['globals', 'mayhem_level'], level, 'current Mayhem level', 'Current Mayhem level');

/** A save holds this level twice. */
export const setMayhemHighestUnlocked =
  (level: number): SaveEdit =>
  (save) => {
    const name = 'highest_unlocked_mayhem_level';
    const change = `from ${exchange(save, ['globals', name], level)} to ${level}`;
    const inState = exchange(save, ['state', name], level);
    return done(
      `Updating highest unlocked Mayhem level ${change}...`,
      `✅ Highest unlocked Mayhem level updated ${change} (state was ${inState})`,
      name,
      'globals',
    );
  };

/** Fills the six pouches; ammunition of any other kind goes. */
export const maxAmmo: SaveEdit = (save) => {
  setAt(save, ['state', 'ammo'], { ...FULL_AMMO });
  return done('Maxing out ammo...', '✅ Ammo maxed out!', 'ammo');
};

/** As much cash and eridium as the game counts; other currencies stay. */
export const maxCurrency: SaveEdit = (save) => {
  for (const type of Object.keys(CURRENCIES)) setAt(save, ['state', 'currencies', type], MAX_CURRENCY);
  return done('Maxing out currencies...', '✅ Currencies maxed out!', 'currencies');
};
