import type { HANDLERS } from './handlers';

/** The boxes of the presets' panel, in their order. */
export const PRESET_GROUPS = ['Character', 'World', 'Reset', 'Misc'] as const;

export interface PresetRow {
  /** The name under which the page publishes what the preset does. */
  readonly handler: keyof typeof HANDLERS;
  readonly title: string;
  readonly desc: string;
  readonly group: (typeof PRESET_GROUPS)[number];
}

/** The presets that have a button. Those that only ask for one value have a field in "Edit Values" instead. */
export const PRESETS: readonly PresetRow[] = [
  {
    handler: 'showChangeClassPopup',
    title: 'Change Character Class',
    desc: 'Changes character class (select from list).',
    group: 'Character',
  },
  {
    handler: 'unlockAllSpecialization',
    title: 'Unlock All Specializations',
    desc: 'Unlocks the specialization system and all skills.',
    group: 'Character',
  },
  {
    handler: 'resetSpecializations',
    title: 'Reset Specializations',
    desc: 'Removes all specialization data (opposite of Unlock All Specializations).',
    group: 'Reset',
  },
  {
    handler: 'unlockPostgame',
    title: 'Unlock UVHM / Postgame',
    desc: 'Sets flags to unlock UVH mode and post-game activities.',
    group: 'Character',
  },
  {
    handler: 'completeAllChallenges',
    title: 'Complete All Challenges',
    desc: "Completes all challenges (doesn't grant rewards).",
    group: 'World',
  },
  {
    handler: 'completeAllAchievements',
    title: 'Complete All Achievements',
    desc: 'Completes all achievements.',
    group: 'World',
  },
  {
    handler: 'completeAllStoryMissions',
    title: 'Skip Story Missions',
    desc: 'Completes all main story missions.',
    group: 'World',
  },
  {
    handler: 'completeAllMissions',
    title: 'Skip All Missions',
    desc: 'Completes all main and side missions (including activities).',
    group: 'World',
  },
  {
    handler: 'resetAllMissions',
    title: 'Reset All Missions',
    desc: 'Removes all mission data from the save (opposite of Skip All Missions).',
    group: 'Reset',
  },
  {
    handler: 'resetAllMissionsSkipPrologue',
    title: 'Reset All Missions (Skip Prologue)',
    desc: 'Removes all mission data but keeps the prison prologue mission completed.',
    group: 'Reset',
  },
  {
    handler: 'resetChallenges',
    title: 'Reset Challenges',
    desc: 'Removes all challenge data from the save (opposite of Complete All Challenges).',
    group: 'Reset',
  },
  {
    handler: 'resetEverything',
    title: 'Reset Everything',
    desc: 'Resets challenges, missions (optional prologue keep), and specializations.',
    group: 'Reset',
  },
  {
    handler: 'unlockMaxEverything',
    title: 'Unlock / Max Everything',
    desc: 'Runs a sequence of presets: ammo, currency, missions, postgame, specializations, challenges, and max character level.',
    group: 'Misc',
  },
];
