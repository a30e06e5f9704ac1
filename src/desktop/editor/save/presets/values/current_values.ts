import { isRecord, type YamlRecord } from '../../../yaml/yaml_document';
import { listAt, valueAt } from '../../../yaml/yaml_paths';

export type ExperienceType = 'Character' | 'Specialization';

/** The entry that holds a level and its points; of two with one type the first counts. */
export function experienceEntry(save: unknown, type: ExperienceType): YamlRecord | undefined {
  return listAt(save, ['state', 'experience'])
    ?.filter(isRecord)
    .find((entry) => entry.type === type);
}

const experience = (type: ExperienceType, name: string) => (save: unknown) =>
  valueAt(experienceEntry(save, type), [name]);

/** For these, 0 says the same as no entry. */
const amount = (save: unknown, ...path: string[]) => valueAt(save, path) || null;

const READERS = {
  characterLevel: experience('Character', 'level'),
  specializationLevel: experience('Specialization', 'level'),
  characterXp: experience('Character', 'points'),
  specializationXp: experience('Specialization', 'points'),
  cash: (save) => amount(save, 'state', 'currencies', 'cash'),
  eridium: (save) => amount(save, 'state', 'currencies', 'eridium'),
  ammo: (save, ammoKey) => amount(save, 'state', 'ammo', ammoKey),
  uvhmHighestUnlocked: (save) => amount(save, 'globals', 'highest_unlocked_vault_hunter_level'),
  uvhmCurrent: (save) => amount(save, 'globals', 'vault_hunter_level'),
  mayhemHighestUnlocked: (save) =>
    valueAt(save, ['globals', 'highest_unlocked_mayhem_level']) ??
    valueAt(save, ['state', 'highest_unlocked_mayhem_level']),
  mayhemCurrent: (save) => valueAt(save, ['globals', 'mayhem_level']),
} satisfies Record<string, (save: unknown, ammoKey: string) => unknown>;

export type FieldType = keyof typeof READERS;

/** A value of the character as the save holds it, unchecked; null when it has none. */
export function getCurrentValue(save: unknown, fieldType: FieldType, ammoKey = ''): unknown {
  return READERS[fieldType](save, ammoKey) ?? null;
}
