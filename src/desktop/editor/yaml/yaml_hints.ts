/** What the YAML editor offers to insert: label, text, explanation. */
export const SUGGESTIONS: readonly [label: string, insert: string, explanation: string][] = [
  ['state', 'state:\n  ', 'Character state: name, class, experience, inventory, currencies'],
  ['missions', 'missions:\n  local_sets:\n    ', 'Mission progress and completion states'],
  ['progression', 'progression:\n  ', 'Skill trees, SDU upgrades, point pools'],
  ['stats', 'stats:\n  ', 'Achievements, challenges, openworld stats'],
  ['gbx_discovery_pc', 'gbx_discovery_pc:\n  ', 'Fog of war maps and region visit tracking'],
  ['gbx_discovery_pg', 'gbx_discovery_pg:\n  dlblob: ', 'Discovered points-of-interest (map markers)'],
  ['globals', 'globals:\n  ', 'UVH level and global character state'],
  ['unlockables', 'unlockables:\n  ', 'Unlocked items like hoverdrives'],
  ['pips', 'pips:\n  pips_list: []', 'Notification markers (remove entries to fix stuck <!>)'],
];

/** What the YAML editor says about a key under the pointer. */
export const EXPLANATIONS: ReadonlyMap<string, readonly [title: string, description: string]> = new Map([
  ['state', ['State', 'Character state including name, class, experience level, inventory, and currencies.']],
  [
    'missions',
    ['Missions', 'Mission progress and completion states. Organized in missionsets (quest chains).'],
  ],
  [
    'progression',
    [
      'Progression',
      'Skill trees, SDU upgrades, and point pools (skill points, specialization tokens, echo tokens).',
    ],
  ],
  [
    'stats',
    [
      'Statistics',
      'Achievement progress, challenge counters, and open world tracking (activities, collectibles).',
    ],
  ],
  [
    'pips',
    ['Pips', 'Notification markers. Remove entries from pips_list to fix stuck <!> notifications in-game.'],
  ],
]);
