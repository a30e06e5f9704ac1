/** What presets ask the user. Those that also write answer whether they did, and nothing when they were cancelled. */
import { numberText } from '../../../../../i18n/number_text';
import { askChoice, askEither, askText } from '../../../../../shared/dom/dialogs';
import { readWhole } from '../../../../../shared/text';
import { numberAt, recordAt } from '../../../yaml/yaml_paths';
import { refused } from '../outcomes';
import {
  changeSaveWith,
  getYamlDataFromTextarea,
  NO_CHARACTER_SAVE,
  refuseChange,
  type SaveEdit,
} from '../save_document';
import { type AmmoKind, type Currency, MAX_AMMO, MAX_CURRENCY, setAmmo, setCurrency } from './amounts';
import {
  CHARACTER_CLASSES,
  type ClassKey,
  levelProblem,
  MAX_LEVELS,
  setCharacterClass,
  setCharacterLevel,
  setSpecializationLevel,
} from './character';
import { type ExperienceType, experienceEntry } from './current_values';

/** Asks for a class and gives it to the character. */
export async function showChangeClassPopup(): Promise<boolean | undefined> {
  const local = recordAt(getYamlDataFromTextarea(), ['domains', 'local']);
  // A character's save may have this section too, but then with its characters and nothing shared.
  if (local && (local.shared || !local.characters)) return refuseChange(NO_CHARACTER_SAVE);
  const ask = () =>
    askChoice({
      title: 'Change Character Class',
      message: 'Select the class you want to change to:',
      action: 'Confirm',
      light: true,
      choices: Object.entries(CHARACTER_CLASSES).map(([value, row]) => ({
        value,
        label: `${row.class} (${row.name})`,
      })),
    });
  return changeSaveWith(ask, (chosen) => setCharacterClass(chosen as ClassKey));
}

/** Asks whether the prologue stays completed; null when the user wants no reset after all. */
export const showPrologueChoiceModal = () =>
  askEither({
    title: 'Reset Everything - Prologue Choice',
    message: 'Would you like to keep the prologue mission completed?',
    action: 'Skip Prologue',
    otherwise: 'Reset All Missions',
    light: true,
  });

/** Asks for a level of this kind and sets it. */
export async function askForLevel(type: ExperienceType): Promise<boolean | undefined> {
  const current = numberAt(experienceEntry(getYamlDataFromTextarea(), type), ['level']) || 1;
  const message = `Enter ${type === 'Character' ? 'character' : 'specialization'} level (1-${MAX_LEVELS[type]}):\n\nCurrent level: ${current}`;
  const ask = () => askText({ message, value: String(current) });
  return changeSaveWith(ask, (answer) => {
    const level = readWhole(answer.trim()) ?? Number.NaN;
    if (levelProblem(type, level))
      return () => refused(`❌ Invalid level. Please enter a number between 1 and ${MAX_LEVELS[type]}.`);
    return (type === 'Character' ? setCharacterLevel : setSpecializationLevel)(level);
  });
}

/**
 * How the questions name an amount. The key `label` tells `npm run untranslated` that even a lone lower-case word is a
 * text of the page.
 */
const NOUNS = {
  cash: { label: 'cash' },
  eridium: { label: 'eridium' },
  ammo: { label: 'ammo' },
  assaultrifle: { label: 'assault rifle ammo' },
  pistol: { label: 'pistol ammo' },
  shotgun: { label: 'shotgun ammo' },
  smg: { label: 'SMG ammo' },
  sniper: { label: 'sniper ammo' },
};

/** Asks for an amount of a currency and sets it. */
export const askForCurrency = (type: Currency) =>
  askForAmount(NOUNS[type].label, NOUNS[type].label, ['currencies', type], MAX_CURRENCY, (amount) =>
    setCurrency(type, amount),
  );

/** Asks for a count of rounds and sets it. */
export function askForAmmo(kind: AmmoKind): Promise<boolean | undefined> {
  return askForAmount(NOUNS[kind].label, NOUNS.ammo.label, ['ammo', kind], MAX_AMMO, (amount) =>
    setAmmo(kind, amount),
  );
}

async function askForAmount(
  subject: string,
  noun: string,
  pathInState: readonly string[],
  max: number,
  set: (amount: number) => SaveEdit,
): Promise<boolean | undefined> {
  const current = numberAt(getYamlDataFromTextarea(), ['state', ...pathInState]) ?? 0;
  const message = `Enter ${subject} amount (0-${max}):\n\nCurrent ${noun}: ${numberText(current)}`;
  const ask = () => askText({ message, value: String(current) });
  return changeSaveWith(ask, (answer) => {
    const amount = readWhole(answer.trim()) ?? -1;
    if (amount >= 0 && amount <= max) return set(amount);
    return () => refused(`❌ Invalid amount. Please enter a number between 0 and ${numberText(max)}.`);
  });
}
