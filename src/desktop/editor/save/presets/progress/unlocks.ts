/** Specializations, hover drives and the post-game: each unlock with its reset. */
import { isRecord, type YamlRecord } from '../../../yaml/yaml_document';
import { ensureList, ensureRecord, listAt, setAt, valueAt } from '../../../yaml/yaml_paths';
import { LOCAL_SETS } from '../../missions/merges';
import { PRESET_SPECIALIZATION_MAX_LEVEL, PRESET_UVHM_MAX_LEVEL, SPECIALIZATION_TOKENS } from '../limits';
import { done } from '../outcomes';
import type { CharacterSaveData, SaveEdit } from '../save_document';
import { uvhChallenges } from './challenge_tables';
import { raise, updateStatsCounters } from './counters';
import { graphsOf, isGraph, pointPoolsOf, removeGraphs, spendInGraph } from './graphs';
import { completedPostgameSet, stagedEpilogueMission } from './story_sets';

const EXPERIENCE = ['state', 'experience'];
const SPECIALIZATION_GRAPH = 'ProgressGraph_Specializations';
const SPECIALIZATIONS = ['Survivor', 'Artificer', 'Enforcer', 'Slayer', 'Hunter', 'Adventurer', 'Wanderer'];
/** Stands for the group of a graph until the save shows a real one. */
const NO_GROUP = 'progress_group';

const HOVER_DRIVES = ['unlockables', 'unlockable_hoverdrives', 'entries'];
const DRIVE_MAKERS = ['Borg', 'Daedalus', 'Jakobs', 'Maliwan', 'Order', 'Tediore', 'Torgue', 'Vladof'];
/** The game spells these two without a capital. */
const SMALL_DRIVES = ['Jakobs_01', 'Jakobs_03'];

const isSpecialization = (entry: unknown): entry is YamlRecord =>
  isRecord(entry) && entry.type === 'Specialization';

/** A set that the save has stays, however far it has come. */
function stageMissionSet(save: CharacterSaveData, key: string, set: YamlRecord): void {
  ensureRecord(save, LOCAL_SETS)[key] ??= set;
}

function fillSpecializationGraph(graphs: unknown[]): void {
  if (!graphs.some(isGraph(SPECIALIZATION_GRAPH)))
    graphs.push({ name: SPECIALIZATION_GRAPH, group_def_name: NO_GROUP });
  const graph = graphs.find(isGraph(SPECIALIZATION_GRAPH)) as YamlRecord;
  const groups = graphs.map((each) => valueAt(each, ['group_def_name']));
  graph.group_def_name = groups.find((group) => group && group !== NO_GROUP) ?? graph.group_def_name ?? '';
  const points_spent = SPECIALIZATION_TOKENS / SPECIALIZATIONS.length;
  spendInGraph(
    graph,
    SPECIALIZATIONS.map((name) => ({ name, points_spent })),
  );
}

/** The highest specialization level with every skill bought; the experience points stay. */
export const unlockAllSpecialization: SaveEdit = (save) => {
  const experience = ensureList(save, EXPERIENCE);
  if (!experience.some(isSpecialization)) experience.push({ type: 'Specialization', level: 1, points: 0 });
  for (const entry of experience.filter(isSpecialization))
    raise(entry, { level: PRESET_SPECIALIZATION_MAX_LEVEL });
  fillSpecializationGraph(graphsOf(save));
  raise(pointPoolsOf(save), { specializationtokenpool: SPECIALIZATION_TOKENS });
  stageMissionSet(save, 'missionset_main_cityepilogue', {
    missions: { mission_main_cityepilogue: stagedEpilogueMission() },
  });
  return done(
    'Unlocking all specializations and maxing them out...',
    '✅ All specializations unlocked and maxed out. Existing XP points preserved; edit XP separately if needed.',
    SPECIALIZATION_GRAPH,
    'type: Specialization',
  );
};

/** Removes the specializations' experience, skills and tokens; the missions stay. */
export const resetSpecializations: SaveEdit = (save) => {
  setAt(
    save,
    EXPERIENCE,
    ensureList(save, EXPERIENCE).filter((entry) => !isSpecialization(entry)),
  );
  removeGraphs(save, SPECIALIZATION_GRAPH);
  delete pointPoolsOf(save).specializationtokenpool;
  return done(
    'Resetting specializations...',
    '✅ Specializations reset!',
    SPECIALIZATION_GRAPH,
    'type: Specialization',
  );
};

/** Adds the five drives of every manufacturer to those that are unlocked. */
export const unlockAllHoverDrives: SaveEdit = (save) => {
  const drives = DRIVE_MAKERS.flatMap((maker) => [1, 2, 3, 4, 5].map((number) => `${maker}_0${number}`)).map(
    (drive) => `unlockable_hoverdrives.${SMALL_DRIVES.includes(drive) ? drive.toLowerCase() : drive}`,
  );
  const { compare } = new Intl.Collator(undefined, { sensitivity: 'base' });
  const entries = [...new Set([...(listAt(save, HOVER_DRIVES) ?? []), ...drives])];
  setAt(
    save,
    HOVER_DRIVES,
    entries.sort((a, b) => compare(String(a), String(b))),
  );
  return done(
    'Unlocking all hover drives...',
    `✅ All hover drives unlocked (${entries.length} total)!`,
    'unlockable_hoverdrives',
  );
};

export const resetHoverDrives: SaveEdit = (save) => {
  setAt(save, HOVER_DRIVES, []);
  return done('Resetting hover drives...', '✅ Hover drives reset!', 'unlockable_hoverdrives', 'unlockables');
};

/** The highest rank of the Ultimate Vault Hunter Mode, with the challenges and tutorials that lead there. */
export const unlockPostgame: SaveEdit = (save) => {
  raise(ensureRecord(save, ['globals']), {
    highest_unlocked_vault_hunter_level: PRESET_UVHM_MAX_LEVEL,
    vault_hunter_level: PRESET_UVHM_MAX_LEVEL,
  });
  updateStatsCounters(save, { uvh_7: 1 }, 'dlc_challenge');
  updateStatsCounters(save, uvhChallenges());
  stageMissionSet(save, 'missionset_main_postgame', completedPostgameSet());
  return done(
    'Unlocking UVHM and post-game activities...',
    '✅ UVHM and post-game activities unlocked!',
    'highest_unlocked_vault_hunter_level',
  );
};
