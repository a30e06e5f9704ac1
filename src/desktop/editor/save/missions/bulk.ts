import { isRecord, type YamlRecord } from '../../yaml/yaml_document';
import { recordAt, setAt, textAt } from '../../yaml/yaml_paths';
import { done, refused } from '../presets/outcomes';
import type { EditOutcome, SaveEdit } from '../presets/save_document';
import {
  applyCowbellSpeakeasyPortalOpenworldStats,
  isCompleted,
  LOCAL_SETS,
  type MissionSources,
  mergedSetKeysTouchCowbellOpenworld,
  mergeMissionsetsByKeyList,
  templateMissionsetKeys,
} from './merges';
import {
  collectMissionsetKeysForZone,
  DLC_SETS,
  MAIN_SETS,
  missionSetKeyIsCowbellDlcContent,
  missionSetKeyIsDlcContent,
  SET_PREFIX,
  SIDE_SETS,
} from './set_keys';
import { EPILOGUE_SET, setStoryValues, setsAfterPrologue, stageEpilogueMission } from './story';

// The operations on many mission sets at once, for the presets and for the mission editor's buttons.

type Manifest = MissionSources['manifest'];
type Done = ReturnType<typeof done>;

const NO_TEMPLATES = '⚠️ Could not load mission templates.';
const ONLY_EXISTING = '⚠️ Could not load missions.yaml. Only updating existing mission sets.';
const DATA_FIRST = '⚠️ Load the game data first: they name these missions.';
const ONLY_TEMPLATES =
  '⚠️ Completed, except for missions that the templates do not know. Load the game data and run it again.';

/** A long player's save can hold thousands of sets that nobody knows. */
const MOST_NAMED = 10;

const setKeysOf = (save: YamlRecord) => Object.keys(recordAt(save, LOCAL_SETS) ?? {});
const isSideSet = (key: string) => key.startsWith(SIDE_SETS);

const isOpen = (save: YamlRecord, key: string) =>
  Object.values(recordAt(save, [...LOCAL_SETS, key, 'missions']) ?? {}).some(
    (mission) => !isCompleted(textAt(mission, ['status'])),
  );

/** Completes sets from their templates. The epilogue has a way of its own. */
function complete(save: YamlRecord, keys: readonly string[], sources: MissionSources): void {
  const others = keys.filter((key) => key !== EPILOGUE_SET);
  mergeMissionsetsByKeyList(save, others, sources);
  if (others.length < keys.length) stageEpilogueMission(save);
}

/**
 * The outcome of a completion. It names the sets with missions that were not known, and so stay open. What the save has
 * not begun of the newest add-ons, only the game data know.
 */
function completed(save: YamlRecord, sets: readonly string[], manifest: Manifest, outcome: Done): Done {
  const open = sets.filter((key) => key !== EPILOGUE_SET && isOpen(save, key));
  if (open.length) return { ...outcome, warning: openSetsWarning(open, manifest) };
  return manifest ? outcome : { ...outcome, warning: ONLY_TEMPLATES };
}

function openSetsWarning(open: readonly string[], manifest: Manifest): string {
  const names = open.slice(0, MOST_NAMED).join(', ');
  const more = open.length - MOST_NAMED;
  if (manifest)
    return more > 0
      ? `⚠️ Completed, except for missions that neither the templates nor the game data know: ${names} and ${more} more.`
      : `⚠️ Completed, except for missions that neither the templates nor the game data know: ${names}.`;
  return more > 0
    ? `⚠️ Completed, except for missions that the templates do not know: ${names} and ${more} more. Load the game data and run it again.`
    : `⚠️ Completed, except for missions that the templates do not know: ${names}. Load the game data and run it again.`;
}

/** Completes the main story up to the end of its epilogue; without templates, as far as the save has met it. */
export const completeAllStoryMissions =
  (sources: MissionSources): SaveEdit =>
  (save) => {
    const known = templateMissionsetKeys(sources.templates, MAIN_SETS);
    if (!known.length) completeOwnStorySets(save);
    complete(save, [...known, EPILOGUE_SET], sources);
    setStoryValues(save);
    const success = '✅ All story missions completed!';
    const outcome = done('Completing all story missions...', success, EPILOGUE_SET, 'mission_main_all');
    if (!known.length) return { ...outcome, warning: ONLY_EXISTING };
    const sets = setKeysOf(save).filter((key) => key.startsWith(MAIN_SETS));
    return completed(save, sets, sources.manifest, outcome);
  };

function completeOwnStorySets(save: YamlRecord): void {
  for (const [key, set] of Object.entries(recordAt(save, LOCAL_SETS) ?? {})) {
    if (!key.startsWith(MAIN_SETS) || key === EPILOGUE_SET || !isRecord(set)) continue;
    const missions = Object.values(recordAt(set, ['missions']) ?? {}).filter(isRecord);
    for (const node of [set, ...missions])
      if (!isCompleted(textAt(node, ['status']))) node.status = 'completed';
  }
}

/** Completes every mission set that the templates know. */
export const completeAllMissions =
  (sources: MissionSources): SaveEdit =>
  (save) => {
    const known = templateMissionsetKeys(sources.templates);
    if (!known.length) return completeAllStoryMissions(sources)(save);
    complete(save, [...known, EPILOGUE_SET], sources);
    if (mergedSetKeysTouchCowbellOpenworld(known) || setKeysOf(save).some(missionSetKeyIsCowbellDlcContent))
      applyCowbellSpeakeasyPortalOpenworldStats(save);
    setStoryValues(save);
    const outcome = done('Completing all missions...', '✅ All missions completed!', SET_PREFIX, 'missions');
    return completed(save, setKeysOf(save), sources.manifest, outcome);
  };

/** Completes some of the sets that the templates know; `finish` hears which. */
const completeSome =
  (
    sources: MissionSources,
    select: (keys: string[]) => string[],
    whenNone: string,
    finish: (keys: string[], save: YamlRecord) => Done,
  ): SaveEdit =>
  (save) => {
    if (!sources.templates) return refused(NO_TEMPLATES);
    const keys = select(templateMissionsetKeys(sources.templates));
    if (!keys.length) return refused(sources.manifest ? whenNone : DATA_FIRST);
    complete(save, keys, sources);
    return completed(save, select(setKeysOf(save)), sources.manifest, finish(keys, save));
  };

/** Completes the sets of all add-ons. */
export const completeDlcMissionsBulk = (sources: MissionSources) =>
  completeSome(
    sources,
    (keys) => keys.filter((key) => missionSetKeyIsDlcContent(key, sources.manifest)),
    '⚠️ No DLC mission sets in templates.',
    (keys, save) => {
      if (mergedSetKeysTouchCowbellOpenworld(keys)) applyCowbellSpeakeasyPortalOpenworldStats(save);
      return done(
        'Completing DLC missions…',
        '✅ DLC missions completed (template merge).',
        DLC_SETS,
        'missions',
      );
    },
  );

/** Completes the side missions. */
export const completeSideMissionsBulk = (sources: MissionSources) =>
  completeSome(
    sources,
    (keys) => keys.filter(isSideSet),
    '⚠️ No side mission sets in templates.',
    () =>
      done(
        'Completing side missions…',
        '✅ Side missions completed (template merge).',
        SIDE_SETS,
        'missions',
      ),
  );

/** Completes the sets of an area or an add-on. */
export const completeZoneMissionsBulk = (sources: MissionSources, zoneId: string) =>
  completeSome(
    sources,
    (keys) => collectMissionsetKeysForZone(zoneId, keys, sources.manifest),
    '⚠️ No mission sets matched this zone in templates.',
    ([first]) =>
      done('Completing zone missions…', '✅ Zone missions completed (template merge).', first!, 'missions'),
  );

/** Forgets every mission. What the story has changed elsewhere in the save stays, as with all resets. */
export const resetAllMissions: SaveEdit = (save) => {
  setAt(save, LOCAL_SETS, {});
  return done('Resetting all missions...', '✅ All missions reset!', 'missions');
};

/** Forgets every mission, and counts the prologue as played. */
export const resetAllMissionsSkipPrologue: SaveEdit = (save) => {
  setAt(save, LOCAL_SETS, setsAfterPrologue());
  return done(
    'Resetting all missions except prologue...',
    '✅ All missions reset (prologue kept)!',
    'missions',
  );
};

function resetLocalSetsMatching(save: YamlRecord, matches: (key: string) => boolean, outcome: EditOutcome) {
  const sets = recordAt(save, LOCAL_SETS);
  if (!sets) return refused('⚠️ No mission sets to reset.');
  const keys = Object.keys(sets).filter(matches);
  for (const key of keys) delete sets[key];
  return keys.length ? outcome : refused('');
}

/** Removes the sets of all add-ons. */
export const resetDlcMissionsBulk =
  (manifest: Manifest): SaveEdit =>
  (save) =>
    resetLocalSetsMatching(
      save,
      (key) => missionSetKeyIsDlcContent(key, manifest),
      done('Removing DLC mission sets…', '✅ Removed DLC mission sets from save.', 'missions'),
    );

/** Removes the side missions. */
export const resetSideMissionsBulk: SaveEdit = (save) =>
  resetLocalSetsMatching(
    save,
    isSideSet,
    done('Removing side mission sets…', '✅ Removed side mission sets from save.', 'missions'),
  );

/** Removes the sets of an area or an add-on. */
export const resetZoneMissionsBulk =
  (manifest: Manifest, zoneId: string): SaveEdit =>
  (save) => {
    const keys = new Set(collectMissionsetKeysForZone(zoneId, setKeysOf(save), manifest));
    if (!keys.size) return refused('⚠️ No mission sets in save matched this zone.');
    return resetLocalSetsMatching(
      save,
      (key) => keys.has(key),
      done('Removing zone mission sets…', '✅ Removed zone-related main/side mission sets.', 'missions'),
    );
  };
