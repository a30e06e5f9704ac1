import { aliasesOf, type ChallengeDefEntry } from '../../../gamedata/manifests/manifest_missions';
import type { Manifests } from '../../../gamedata/manifests/manifests';
import { isRecord } from '../../../yaml/yaml_document';
import { ensureRecord, listAt, recordAt, setAt } from '../../../yaml/yaml_paths';
import { done } from '../outcomes';
import type { CharacterSaveData, SaveEdit } from '../save_document';
import * as tables from './challenge_tables';
import {
  type Counters,
  pruneErroneousStatsOpenWorld,
  setDeepStatOnStatsRoot,
  updateStatsCounters,
} from './counters';

/** What the game data say about challenges. */
export type ChallengeData = Pick<
  Manifests,
  'RAVOR_CHALLENGE_BY_NAME' | 'RAVOR_CHALLENGE_LIST_COMPLETION_IDS' | 'RAVOR_CHALLENGE_ACHIEVEMENT_LIST_IDS'
>;

/** The kinds of challenge whose goal is a plain count of their stat. */
const RAVOR_CHALLENGE_PRESET_ALLOWED_TYPES = new Set(
  `FactTrigger Enemy_Kill Mission BlueprintDriven ParentChallenge LevelUp Second_Wind Enemy_Damage Equipment
  CurrencyHeld Lootable StatusEffects Healing Repair_Kit Revive SellItem AbsorbAmmo Pickup TakeDamage`.split(
    /\s+/,
  ),
);

const FISHING = {
  challenge: 'Challenge_Fishing_FishesCaught',
  stat: 'stats.openworld.misc.fish',
  goal: 50,
  bits: 7,
};
const SKILL_TREE_GOALS = { single: 1, tiered: 1000 };
const UVH_RANKS_WITH_CHALLENGES = 5;

const NO_GAME_DATA =
  "⚠️ Only the base game's challenges were completed. Load the game data and run the preset again for those of the add-ons.";

function ravorChallengeMetaAllowedForPreset({ associatedstat, challengetype }: ChallengeDefEntry): boolean {
  return (
    associatedstat !== '' &&
    !associatedstat.includes('achievement_activities') &&
    RAVOR_CHALLENGE_PRESET_ALLOWED_TYPES.has(challengetype)
  );
}

/** Beside its counter, the fishing challenge keeps a record of its objectives. */
function completeFishingObjectives(save: CharacterSaveData): void {
  const state = recordAt(save, ['state']);
  if (!state) return;
  const objectives = listAt(state, ['challenge_objectives']) ?? [];
  const known = objectives
    .filter(isRecord)
    .find(({ challenge_ident }) => challenge_ident === FISHING.challenge);
  if (known) known.challenge_bitfield = [FISHING.bits];
  else objectives.push({ challenge_ident: FISHING.challenge, challenge_bitfield: [FISHING.bits] });
  state.challenge_objectives = objectives;
}

/** Completes these challenges of the game data. Answers false when there is nothing to go by. */
export function applyRavorChallengeCompletionsForIds(
  save: CharacterSaveData,
  data: ChallengeData | null,
  ids: readonly string[] = [],
): boolean {
  const byName = data?.RAVOR_CHALLENGE_BY_NAME;
  if (!byName || !ids.length) return false;
  const stats = ensureRecord(save, ['stats']);
  for (const id of ids) {
    const meta = [id, ...aliasesOf(id)]
      .map((name) => Object.hasOwn(byName, name) && byName[name])
      .find(Boolean);
    if (!meta || !ravorChallengeMetaAllowedForPreset(meta)) continue;
    setDeepStatOnStatsRoot(stats, meta.associatedstat, meta.goalValue ?? 0);
    if (id === FISHING.challenge) completeFishingObjectives(save);
  }
  pruneErroneousStatsOpenWorld(stats);
  return true;
}

type Category = (save: CharacterSaveData, data: ChallengeData | null) => void;

/** The counters of the classes. The game data may know more of them, or higher goals. */
const completeCharacterChallenges: Category = (save, data) => {
  const stats = ensureRecord(save, ['stats']);
  for (const [prefix, trees, level] of tables.CLASS_CHALLENGES) {
    for (const tree of trees)
      for (const [kind, goal] of Object.entries(SKILL_TREE_GOALS))
        setDeepStatOnStatsRoot(stats, `${prefix}${tree}_${kind}`, goal);
    setDeepStatOnStatsRoot(stats, `${prefix}levelup`, level);
  }
  for (const { associatedstat, goalValue } of Object.values(data?.RAVOR_CHALLENGE_BY_NAME ?? {})) {
    const isOfClass = tables.CLASS_CHALLENGES.some(([prefix]) =>
      associatedstat.toLowerCase().startsWith(prefix),
    );
    if (isOfClass && goalValue) setDeepStatOnStatsRoot(stats, associatedstat, goalValue);
  }
};

const completeWorldChallenges: Category = (save) => {
  updateStatsCounters(save, tables.WORLD, 'achievements');
  const stats = ensureRecord(save, ['stats']);
  setDeepStatOnStatsRoot(stats, FISHING.stat, FISHING.goal);
  pruneErroneousStatsOpenWorld(stats);
  completeFishingObjectives(save);
};

const raising =
  (counters: Counters, group?: string): Category =>
  (save) =>
    updateStatsCounters(save, counters, group);

/** The categories of challenges, in the order in which their counters enter a save. */
export const CHALLENGE_CATEGORIES: Readonly<Record<string, Category>> = {
  completeUVHChallenges: raising(tables.uvhChallenges(UVH_RANKS_WITH_CHALLENGES)),
  completeCombatChallenges: raising(tables.COMBAT),
  completeCharacterChallenges,
  completeEnemiesChallenges: raising(tables.ENEMIES),
  completeLootChallenges: raising(tables.LOOT),
  completeWorldChallenges,
  completeEconomyChallenges: raising(tables.ECONOMY),
  completeElementalChallenges: raising(tables.ELEMENTAL),
  completeWeaponChallenges: raising(tables.WEAPON),
  completeEquipmentChallenges: raising(tables.EQUIPMENT),
  completeManufacturerChallenges: raising(tables.MANUFACTURER),
  completeLicensedPartsChallenges: raising(tables.LICENSED_PARTS),
  completePhospheneChallenges: raising(tables.PHOSPHENE, 'shinygear'),
};

/** Raises the counter of every challenge to its goal. */
export const completeAllChallenges =
  (data: ChallengeData | null): SaveEdit =>
  (save) => {
    for (const complete of Object.values(CHALLENGE_CATEGORIES)) complete(save, data);
    const hasAddOns = applyRavorChallengeCompletionsForIds(
      save,
      data,
      data?.RAVOR_CHALLENGE_LIST_COMPLETION_IDS,
    );
    return {
      ...done(
        'Applying Ravor Cowbell/Cello challenge stats…',
        '✅ All challenges completed (including Ravor list4/6).',
        'cowbell_openworld',
        'challenge',
      ),
      warning: hasAddOns ? undefined : NO_GAME_DATA,
    };
  };

/** Empties the base game's challenge counters; achievements and the add-ons' counters stay. */
export const resetChallenges: SaveEdit = (save) => {
  setAt(save, ['stats', 'challenge'], {});
  return done('Resetting all challenges...', '✅ All challenges reset!', 'challenge', 'stats');
};
