import type { YamlRecord } from '../../yaml/yaml_document';
import { ensureList, setAt, textAt } from '../../yaml/yaml_paths';
import { updateStatsCounters } from '../presets/progress/counters';
import { stagedEpilogueMission } from '../presets/progress/story_sets';
import { experienceEntry } from '../presets/values/current_values';
import { isCompleted, LOCAL_SETS } from './merges';

export const EPILOGUE_SET = 'missionset_main_cityepilogue';
const EPILOGUE = [...LOCAL_SETS, EPILOGUE_SET, 'missions', 'mission_main_cityepilogue'];

const MAIN_MISSIONS = 18;
const SEEN_CREDITS = 'character_progress.seen_credits';

const finished = () => ({ status: 'Completed_PostFinished' });

const epilogueObjectives = () => ({
  entervault: finished(),
  defeat_arjay: finished(),
  entervault_todefeatarjay: { status: 'Deactivated_PostFinished' },
  explore_vault: finished(),
  lootchests: { ...finished(), updatecount: 4 },
  returntomoxxisbar: { status: 'Completed_Finishing' },
  speaktolilith: finished(),
  take_object: finished(),
  inv_readyforspeaktolilith: finished(),
  _lootchests_sub3: finished(),
  _lootchests_sub1: finished(),
  _lootchests_sub2: finished(),
  _lootchests_sub0: finished(),
  inv_playerarrivedatfinalplatform: finished(),
  inv_openportal: finished(),
  inv_interactwithrift: finished(),
});

/**
 * Leaves the epilogue just before its end: finishing it in the game is what unlocks the specializations. Whoever has
 * finished it and has them is done with it.
 */
export function stageEpilogueMission(save: YamlRecord): void {
  const isFinished = isCompleted(textAt(save, [...EPILOGUE, 'status']));
  if (isFinished && experienceEntry(save, 'Specialization')) return;
  const mission = { ...stagedEpilogueMission(), objectives: epilogueObjectives() };
  setAt(save, [...LOCAL_SETS, EPILOGUE_SET], { missions: { mission_main_cityepilogue: mission } });
}

/** What the game notes outside the missions once the story is told. */
export function setStoryValues(save: YamlRecord): void {
  setAt(save, ['globals', 'lockdownlifted'], true);
  updateStatsCounters(save, { mission_main_all: MAIN_MISSIONS });
  const progress = ensureList(save, ['unlockables', 'character_progress', 'entries']);
  if (!progress.includes(SEEN_CREDITS)) progress.push(SEEN_CREDITS);
}

/** The mission sets of a character who has just left the prison. */
export const setsAfterPrologue = () => ({
  missionset_main_prisonprologue: {
    status: 'completed',
    missions: {
      mission_main_prisonprologue: { status: 'completed', final: { obj_firstswim_endstate: 'completed' } },
    },
  },
});
