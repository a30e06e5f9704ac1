import { randomUuid } from '../../../../../shared/platform/bytes';
import { listAt, numberAt, recordAt, setAt } from '../../../yaml/yaml_paths';
import {
  PRESET_CHARACTER_MAX_LEVEL,
  PRESET_SPECIALIZATION_MAX_LEVEL,
  SPECIALIZATION_TOKENS,
} from '../limits';
import { done, refused } from '../outcomes';
import type { CharacterSaveData, SaveEdit } from '../save_document';
import { type ExperienceType, experienceEntry } from './current_values';

// The editor does not know the game's experience curve, so a level and its points never change each other.

const NO_STATE = '⚠️ Invalid save file structure: missing state object.';
const NO_EXPERIENCE = '⚠️ Invalid save file structure: missing experience array.';
const NO_CHARACTER = '⚠️ Character experience entry not found in save data.';
const BEYOND_MAX = '✅ The character has a higher level already, and keeps it.';

const TOKENS_PER_LEVEL = 100;
const SKILL_POINTS = ['progression', 'point_pools', 'characterprogresspoints'];

export const MAX_LEVELS: Record<ExperienceType, number> = {
  Character: PRESET_CHARACTER_MAX_LEVEL,
  Specialization: PRESET_SPECIALIZATION_MAX_LEVEL,
};

/** The playable classes by key: the name that a new character has, and what players call the class. */
export const CHARACTER_CLASSES = {
  DarkSiren: { name: 'Vex', class: 'Siren' },
  Paladin: { name: 'Amon', class: 'Forgeknight' },
  Gravitar: { name: 'Harlowe', class: 'Gravitar' },
  ExoSoldier: { name: 'Rafa', class: 'Exo-Soldier' },
  RoboDealer: { name: 'C4sh', class: 'Robo-Dealer' },
  CorpoHacker: { name: 'Loveless', class: 'Hacker' },
};

export type ClassKey = keyof typeof CHARACTER_CLASSES;

const experienceOf = (save: CharacterSaveData) => listAt(save, ['state', 'experience']);

/** What is said about a level that the game does not have; empty for one that it has. */
export function levelProblem(type: ExperienceType, level: number): string {
  const fits = Number.isInteger(level) && level >= 1 && level <= MAX_LEVELS[type];
  return fits ? '' : `❌ ${type} level must be between 1 and ${MAX_LEVELS[type]}.`;
}

function structureProblem(save: CharacterSaveData): string {
  if (!recordAt(save, ['state'])) return NO_STATE;
  return experienceOf(save) ? '' : NO_EXPERIENCE;
}

function addSpecialization(save: CharacterSaveData) {
  const entry = { type: 'Specialization', level: 1, points: 0 };
  experienceOf(save)!.push(entry);
  return entry;
}

/** Sets the level, and the skill points that go with it. */
export const setCharacterLevel =
  (level: number): SaveEdit =>
  (save) => {
    const problem = levelProblem('Character', level) || structureProblem(save);
    const entry = experienceEntry(save, 'Character');
    if (problem || !entry) return refused(problem || NO_CHARACTER);
    const old = entry.level || 1;
    entry.level = level;
    setAt(save, SKILL_POINTS, level - 1);
    return done(
      `Updating character level from ${old} to ${level}...`,
      `✅ Character level updated from ${old} to ${level}. XP points preserved; edit them separately if needed.`,
      `level: ${level}`,
      'type: Character',
    );
  };

/** The highest level that the editor knows. An update of the game may have led beyond it. */
export const setCharacterToMaxLevel: SaveEdit = (save) => {
  if (Number(experienceEntry(save, 'Character')?.level) > PRESET_CHARACTER_MAX_LEVEL)
    return { ok: true, successMessage: BEYOND_MAX, searchText: 'type: Character' };
  const points = numberAt(save, SKILL_POINTS) ?? 0;
  const outcome = setCharacterLevel(PRESET_CHARACTER_MAX_LEVEL)(save);
  if (outcome.ok) setAt(save, SKILL_POINTS, Math.max(points, PRESET_CHARACTER_MAX_LEVEL - 1));
  return outcome;
};

/** Sets the specialization level, and the tokens that go with it. */
export const setSpecializationLevel =
  (level: number): SaveEdit =>
  (save) => {
    const problem = levelProblem('Specialization', level) || structureProblem(save);
    if (problem) return refused(problem);
    const known = experienceEntry(save, 'Specialization');
    const entry = known ?? addSpecialization(save);
    const old = entry.level || 1;
    entry.level = level;
    const tokens = Math.min(level * TOKENS_PER_LEVEL, SPECIALIZATION_TOKENS);
    setAt(save, ['progression', 'point_pools', 'specializationtokenpool'], tokens);
    return done(
      `Updating specialization level from ${old} to ${level}...`,
      `✅ Specialization level updated from ${old} to ${level}. XP points ${known ? 'preserved' : 'initialized to 0'}; edit them separately if needed.`,
      `level: ${level}`,
      'type: Specialization',
    );
  };

/** Sets the experience points of one kind. */
export const setExperiencePoints =
  (type: ExperienceType, points: number): SaveEdit =>
  (save) => {
    if (!Number.isSafeInteger(points) || points < 0)
      return refused(
        "❌ XP points must be a non-negative whole number within the editor's exact integer range.",
      );
    if (!experienceOf(save)) return refused(NO_EXPERIENCE);
    const entry = experienceEntry(save, type) ?? (type === 'Specialization' && addSpecialization(save));
    if (!entry) return refused(NO_CHARACTER);
    entry.points = points;
    return done(
      `Updating ${type === 'Character' ? 'character' : 'specialization'} XP points…`,
      `✅ ${type} XP points saved exactly as entered. Level preserved.`,
      `type: ${type}`,
    );
  };

/** Gives the character another class and that class's name. The game drops the old skills when it loads the save. */
export const setCharacterClass =
  (key: ClassKey): SaveEdit =>
  (save) => {
    const state = recordAt(save, ['state']);
    if (!state) return refused(NO_STATE);
    const { name, class: label } = CHARACTER_CLASSES[key];
    // With the old identifier the game's main menu would go on showing parts of the old character.
    Object.assign(state, { class: `Char_${key}`, char_name: name, char_guid: generateUUID() });
    return done(
      `Changing character class to ${label} (${name})...`,
      `✅ Character class changed to ${label} (${name})`,
      `class: Char_${key}`,
      'char_name',
    );
  };

/** A UUID as the game writes it: 32 digits, in capitals. */
const generateUUID = () => randomUuid().replaceAll('-', '').toUpperCase();
