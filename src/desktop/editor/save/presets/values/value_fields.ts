/** The fields of "Edit Values": what each shows of a save, and what an entry in it does. */
import { leadingInt, ungrouped } from '../../../../../shared/text';
import { type ExperienceType, type FieldType, getCurrentValue } from '../character_values';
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
import {
  levelProblem,
  MAX_LEVELS,
  setCharacterLevel,
  setExperiencePoints,
  setSpecializationLevel,
} from './character';

export interface ValueField {
  readonly id: string;
  readonly label: string;
  /** A choice offers the numbers from 0 to its `max`. */
  readonly control: 'number' | 'text' | 'choice';
  readonly attributes: { min?: number; max?: number; step?: number; title?: string; placeholder?: string };
  /** Whether an entry applies while the user types, and not only once it is confirmed. */
  readonly isLive: boolean;
  shown(save: unknown): string;
  /** The edit that an entry asks for, or what is wrong with it. */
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
    attributes: { min: 1, max: MAX_LEVELS[type] },
    isLive: true,
    shown: (save) => String(getCurrentValue(save, value) || ''),
    read: (entry) => levelProblem(type, leadingInt(entry)) || set(leadingInt(entry)),
  };
}

function pointsField(type: ExperienceType, value: FieldType): ValueField {
  const title = 'Saved exactly as entered; changing XP does not change the level.';
  return {
    id: `preset-input-${type.toLowerCase()}-xp`,
    label: POINTS_LABELS[type],
    control: 'number',
    attributes: { min: 0, max: Number.MAX_SAFE_INTEGER, step: 1, title },
    isLive: false,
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
    isLive: false,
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
    isLive: true,
    shown: (save) => plain(type)(save).replace(/\B(?=(\d{3})+$)/g, ','),
    read(entry) {
      const digits = /^\+?(\d+)/.exec(ungrouped(entry.replaceAll(',', '')))?.[1];
      if (!digits) return `❌ ${CURRENCIES[type]} must be a valid number >= 0.`;
      return setCurrency(type, Number.isSafeInteger(Number(digits)) ? Number(digits) : BigInt(digits));
    },
  };
}

function ammoField(kind: AmmoKind): ValueField {
  return {
    id: `preset-input-ammo-${kind}`,
    label: AMOUNT_LABELS[kind],
    control: 'number',
    attributes: { min: 0, max: MAX_AMMO, placeholder: '0' },
    isLive: true,
    shown: plain('ammo', kind),
    read(entry) {
      const amount = leadingInt(entry, -1);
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
