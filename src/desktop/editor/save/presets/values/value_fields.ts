/** The fields of "Edit Values": what each shows of a save, and what an entry in it does. */
import { numberText } from '../../../../../i18n/number_text';
import { wholeDigits } from '../../../../../shared/text';
import { PRESET_MAYHEM_MAX_LEVEL, PRESET_UVHM_MAX_LEVEL } from '../limits';
import type { SaveEdit } from '../save_document';
import {
  AMMO_KINDS,
  type AmmoKind,
  CURRENCIES,
  type Currency,
  MAX_AMMO,
  setAmmo,
  setCurrency,
  setMayhemCurrent,
  setMayhemHighestUnlocked,
  setUVHMCurrent,
  setUVHMHighestUnlocked,
} from './amounts';
import { levelProblem, setCharacterLevel, setExperiencePoints, setSpecializationLevel } from './character';
import { type ExperienceType, type FieldType, getCurrentValue } from './current_values';

export interface ValueField {
  readonly id: string;
  readonly label: string;
  /** A choice offers the numbers from 0 to its `max`. */
  readonly control: 'number' | 'text' | 'choice';
  readonly attributes: { max?: number; title?: string; placeholder?: string };
  shown(save: unknown): string;
  /** The edit that an entry asks for, of a number field the plain number; or what is wrong with it. */
  read(entry: string): SaveEdit | string;
}

const LEVEL_LABELS = { Character: 'Character Level:', Specialization: 'Specialization Level:' };
const POINTS_LABELS = { Character: 'Character XP Points:', Specialization: 'Specialization XP Points:' };
const AMOUNT_LABELS: Record<Currency | AmmoKind, string> = {
  cash: 'Cash:',
  eridium: 'Eridium:',
  assaultrifle: 'Assault Rifle Ammo:',
  pistol: 'Pistol Ammo:',
  shotgun: 'Shotgun Ammo:',
  smg: 'SMG Ammo:',
  sniper: 'Sniper Ammo:',
};

const plain = (type: FieldType, ammoKey?: string) => (save: unknown) =>
  String(getCurrentValue(save, type, ammoKey) ?? '');

function levelField(type: ExperienceType, value: FieldType, set: (level: number) => SaveEdit): ValueField {
  return {
    id: `preset-input-${type.toLowerCase()}-level`,
    label: LEVEL_LABELS[type],
    control: 'number',
    attributes: {},
    shown: (save) => String(getCurrentValue(save, value) || ''),
    read: (entry) => levelProblem(type, Number(entry)) || set(Number(entry)),
  };
}

function pointsField(type: ExperienceType, value: FieldType): ValueField {
  const title = 'Saved exactly as entered; changing XP does not change the level.';
  return {
    id: `preset-input-${type.toLowerCase()}-xp`,
    label: POINTS_LABELS[type],
    control: 'number',
    attributes: { title },
    shown: plain(value),
    read: (entry) => setExperiencePoints(type, Number(entry)),
  };
}

function choiceField(
  name: string,
  label: string,
  value: FieldType,
  max: number,
  set: (level: number) => SaveEdit,
): ValueField {
  return {
    id: `preset-input-${name}`,
    label,
    control: 'choice',
    attributes: { max },
    shown: (save) => plain(value)(save) || '0',
    read: (entry) => set(Number(entry)),
  };
}

function currencyField(type: Currency): ValueField {
  return {
    id: `preset-input-${type}`,
    label: AMOUNT_LABELS[type],
    control: 'text',
    attributes: { placeholder: '0' },
    shown(save) {
      const digits = plain(type)(save);
      return /^-?\d+$/.test(digits) ? numberText(BigInt(digits)) : digits;
    },
    read(entry) {
      const digits = wholeDigits(entry);
      if (!digits || digits.startsWith('-'))
        return `❌ ${CURRENCIES[type].name} must be a valid number >= 0.`;
      return setCurrency(type, Number.isSafeInteger(Number(digits)) ? Number(digits) : BigInt(digits));
    },
  };
}

function ammoField(kind: AmmoKind): ValueField {
  return {
    id: `preset-input-ammo-${kind}`,
    label: AMOUNT_LABELS[kind],
    control: 'number',
    attributes: { placeholder: '0' },
    shown: plain('ammo', kind),
    read(entry) {
      const amount = Number(entry);
      if (amount >= 0 && amount <= MAX_AMMO) return setAmmo(kind, amount);
      return `❌ ${AMMO_KINDS[kind]} ammo must be between 0 and 9,999.`;
    },
  };
}

/** The fields in the groups in which they stand, a group with the help below it. */
export const VALUE_GROUPS: readonly { fields: readonly ValueField[]; help?: string }[] = [
  {
    fields: [
      levelField('Character', 'characterLevel', setCharacterLevel),
      levelField('Specialization', 'specializationLevel', setSpecializationLevel),
    ],
    help: 'Changing a level preserves saved XP points. Edit XP separately below; exact level thresholds have not been verified.',
  },
  { fields: [pointsField('Character', 'characterXp'), pointsField('Specialization', 'specializationXp')] },
  {
    fields: [
      choiceField(
        'uvhm-highest-unlocked',
        'UVHM Highest Unlocked:',
        'uvhmHighestUnlocked',
        PRESET_UVHM_MAX_LEVEL,
        setUVHMHighestUnlocked,
      ),
      choiceField(
        'uvhm-current',
        'UVHM Current Level:',
        'uvhmCurrent',
        PRESET_UVHM_MAX_LEVEL,
        setUVHMCurrent,
      ),
      choiceField(
        'mayhem-highest-unlocked',
        'Mayhem Highest Unlocked:',
        'mayhemHighestUnlocked',
        PRESET_MAYHEM_MAX_LEVEL,
        setMayhemHighestUnlocked,
      ),
      choiceField(
        'mayhem-current',
        'Mayhem Current Level:',
        'mayhemCurrent',
        PRESET_MAYHEM_MAX_LEVEL,
        setMayhemCurrent,
      ),
    ],
  },
  { fields: [currencyField('cash'), currencyField('eridium')] },
  { fields: (Object.keys(AMMO_KINDS) as AmmoKind[]).map(ammoField) },
];
