import { ensureRecord } from '../../../yaml/yaml_paths';
import {
  LOCAL_SETS,
  type MissionSources,
  mergeMissionsetsByKeyList,
  templateMissionsetKeys,
} from '../../missions/merges';
import { done } from '../outcomes';
import type { SaveEdit } from '../save_document';
import { applyRavorChallengeCompletionsForIds, type ChallengeData } from './challenges';
import { type Counters, updateStatsCounters } from './counters';

/** How many places there are to discover in each area. */
export const DISCOVERY_COUNTERS = {
  '14_discovery_grasslands': 54,
  '15_discovery_mountains': 62,
  '16_discovery_shatteredlands': 47,
  '17_discovery_city': 21,
};

/** Number 09, for all activities, has no counter: the game looks at the activities' missions. */
const ACHIEVEMENTS: Counters = {
  '00_level_10': 1,
  '01_level_30': 1,
  '02_level_50': 1,
  '03_uvh_5': 1,
  '04_cosmetics_collect': 60,
  '05_vehicles_collect': 10,
  '06_legendaries_equip': 1,
  '07_challenges_gear': 1,
  '08_challenges_manufacturer': 1,
  '10_worldevents_colosseum': 1,
  '11_worldevents_airship': 1,
  '12_worldevents_meteor': 1,
  '13_contracts_complete': 80,
  ...DISCOVERY_COUNTERS,
  '18_worldboss_defeat': 1,
  '19_vaultguardian_defeat': {
    '19_vaultguardian_grasslands': 1,
    '19_vaultguardian_mountains': 1,
    '19_vaultguardian_shatteredlands': 1,
  },
  '20_missions_survivalist': 3,
  '21_missions_auger': 7,
  '22_missions_electi': 3,
  '23_missions_claptrap': 5,
  '24_missions_side': 98,
  '25_missions_grasslands': 1,
  '26_missions_mountains': 1,
  '27_missions_shatteredlands': 1,
  '28_missions_elpis': 1,
  '29_missions_main': 1,
  '30_moxxi_hidden': 1,
  '31_tannis_hidden': 1,
  '32_zane_hidden': 1,
  '33_oddman_hidden': 1,
  '34_dave_hidden': 1,
};

const NO_GAME_DATA =
  "⚠️ Only the base game's achievements were completed. Load the game data and run the preset again for those of the add-ons.";

/** Raises every achievement's counter to its goal. */
export const completeAllAchievements =
  (data: ChallengeData | null, sources: MissionSources): SaveEdit =>
  (save) => {
    updateStatsCounters(save, ACHIEVEMENTS, 'achievements');
    const hasAddOns = applyRavorChallengeCompletionsForIds(
      save,
      data,
      data?.RAVOR_CHALLENGE_ACHIEVEMENT_LIST_IDS,
    );
    ensureRecord(save, LOCAL_SETS);
    const activities = templateMissionsetKeys(sources.templates, 'missionset_zoneactivity_');
    mergeMissionsetsByKeyList(save, activities, sources);
    return {
      ...done(
        'Completing all achievements...',
        '✅ All achievements completed!',
        '01_level_30',
        'achievements',
      ),
      warning: hasAddOns ? undefined : NO_GAME_DATA,
    };
  };
