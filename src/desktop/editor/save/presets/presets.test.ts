import { describe, expect, it } from 'vitest';
import { sampleFiles } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { sampleSave } from '../../../../../simulator/sample_data/saves';
import { collectManifests } from '../../gamedata/manifests/manifests';
import { copyYaml, parseYaml, writeYaml, type YamlRecord } from '../../yaml/yaml_document';
import { listAt, recordAt, valueAt } from '../../yaml/yaml_paths';
import { completeAllMissions, completeAllStoryMissions, completeZoneMissionsBulk } from '../missions/bulk';
import { augmentMissionTemplatesWithRavorStubs } from '../missions/merges';
import { resetEverything, unlockMaxEverything } from './composites';
import { completeAllAchievements } from './progress/achievements';
import { completeAllChallenges, resetChallenges } from './progress/challenges';
import {
  completeAllCollectibles,
  resetCollectibles,
  resetVaultPowers,
  unlockVaultPowers,
} from './progress/collectibles';
import { resetSDU, setMaxSDU, updateSDUPoints } from './progress/storage';
import * as unlocks from './progress/unlocks';
import type { SaveEdit } from './save_document';
import * as amounts from './values/amounts';
import {
  setCharacterClass,
  setCharacterLevel,
  setCharacterToMaxLevel,
  setExperiencePoints,
  setSpecializationLevel,
} from './values/character';
import * as map from './world/world_map';

const DATA = collectManifests(sampleFiles());
const PLAYED = sampleSave();
const FRESH =
  'state:\n  class: Char_Paladin\n  experience:\n  - type: Character\n    level: 1\n    points: 0\n';

const manifest = DATA.RAVOR_MISSION_MANIFEST;
const SOURCES = { manifest, templates: augmentMissionTemplatesWithRavorStubs(null, manifest) };
const achievements = completeAllAchievements(DATA, SOURCES);

function run(edit: SaveEdit, before: string) {
  const save = copyYaml(parseYaml(before)) as YamlRecord;
  const outcome = edit(save);
  const text = writeYaml(save);
  return { outcome, text, save: parseYaml(text) };
}

/** Every line that holds a value, as it is written, behind the keys that lead to it. */
function placedLines(text: string): string[] {
  const way: string[] = [];
  return text.split('\n').flatMap((line) => {
    const depth = line.search(/[^ -]|$/) / 2;
    way.splice(depth, way.length, line.slice(2 * depth).split(':')[0]!);
    return /:( !tags| \{\}| \[\])?$|^$/.test(line) ? [] : `${way.join('.')} ${line}`;
  });
}

const POOLS = 'progression.point_pools';
const COLLECTED = 'stats.openworld.collectibles';
const SPECIALIZATIONS = `state.experience progression.graphs ${POOLS}.specializationtokenpool`;
const SDU = `progression.graphs ${POOLS}.echotokenprogresspoints`;
const SAFEHOUSES = 'missions.local_sets.missionset_zoneactivity_s gbx_discovery_pg.dlblob';

describe.each([
  ['fresh', FRESH],
  ['well-played', PLAYED],
])('on a %s save', (_, before) => {
  it.each<[string, SaveEdit, places: string]>([
    ['the level', setCharacterLevel(70), `state.experience.level ${POOLS}.characterprogresspoints`],
    [
      'the specialization level',
      setSpecializationLevel(3),
      `state.experience ${POOLS}.specializationtokenpool`,
    ],
    ['cash', amounts.setCurrency('cash', 5), 'state.currencies.cash'],
    ['full pouches', amounts.maxAmmo, 'state.ammo'],
    ['riches', amounts.maxCurrency, 'state.currencies.cash state.currencies.eridium'],
    ['the Mayhem level', amounts.setMayhemCurrent(4), 'globals.mayhem_level'],
    [
      'specializations',
      unlocks.unlockAllSpecialization,
      `${SPECIALIZATIONS} missions.local_sets.missionset_main_cityepilogue`,
    ],
    ['their reset', unlocks.resetSpecializations, SPECIALIZATIONS],
    [
      'the post-game',
      unlocks.unlockPostgame,
      'globals.highest_unlocked_vault globals.vault_hunter_level stats.dlc_challenge.uvh_7 stats.challenge.mission_uvh stats.challenge.uvh missions.local_sets.missionset_main_postgame',
    ],
    ['hover drives', unlocks.unlockAllHoverDrives, 'unlockables.unlockable_hoverdrives.entries'],
    ['their reset', unlocks.resetHoverDrives, 'unlockables.unlockable_hoverdrives.entries'],
    ['storage', setMaxSDU, SDU],
    ['its reset', resetSDU, SDU],
    ['vault powers', unlockVaultPowers, `${COLLECTED}.vaultpower_`],
    ['their reset', resetVaultPowers, `${COLLECTED}.vaultpower_`],
    ['collectibles', completeAllCollectibles({}), `state.seen_eridium_logs ${POOLS}.echotokenprogresspoints`],
    ['their reset', resetCollectibles, COLLECTED],
    ['challenges', completeAllChallenges(DATA), 'stats state.challenge_objectives'],
    ['their reset', resetChallenges, 'stats.challenge.'],
    [
      'achievements',
      achievements,
      'stats.achievements stats.challenge.loot_redchest stats.cowbell_challenges missions.local_sets',
    ],
    ['the fog', map.clearMapFog, 'gbx_discovery_pc.foddatas gbx_discovery_pc.metrics.hasseen'],
    ['its reset', map.resetMapFog, 'gbx_discovery_pc.foddatas gbx_discovery_pc.metrics.hasseen'],
    ['locations', map.discoverAllLocations, 'stats.achievements'],
    ['their reset', map.resetAllLocations, 'gbx_discovery_pg.dlblob'],
    ['safehouses', map.completeAllSafehouseMissions, `${SAFEHOUSES} ${POOLS}.echotokenprogresspoints`],
    ['their reset', map.resetSafehouses, SAFEHOUSES],
    [
      'resetting everything',
      resetEverything(true),
      `${SPECIALIZATIONS} stats.challenge. missions.local_sets`,
    ],
    [
      'unlocking everything',
      unlockMaxEverything(DATA, SOURCES),
      'state.ammo state.currencies.cash state.currencies.eridium state.experience state.challenge_objectives stats globals progression missions.local_sets unlockables.character_progress gbx_discovery_pc.pins_state',
    ],
  ])('the preset for %s changes only its own lines, and only once', (_, edit, places) => {
    const { text, outcome } = run(edit, before);
    expect(outcome.ok).toBe(true);
    const [old, now] = [placedLines(before), placedLines(text)];
    const changed = [
      ...old.filter((line) => !now.includes(line)),
      ...now.filter((line) => !old.includes(line)),
    ];
    expect(changed.filter((line) => !places.split(' ').some((place) => line.startsWith(place)))).toEqual([]);
    expect(run(edit, text).text).toBe(text);
  });
});

const experience = (...entries: string[]) => `state: {experience: [${entries.map((entry) => `{${entry}}`)}]}`;
const ACTIVITIES = `missions: {local_sets: {missionset_zoneactivity_mine: {missions:
  {a: {status: completed}, b: {status: Completed_PostFinished}, c: {status: completed}, d: {status: Completed_Finishing}}}}}
stats: {openworld: {collectibles: {capsules: {a: 1, b: 1, c: 1, d: 1}, vaultsymbols: 1, safes: null}}}`;
const COWBELL = `stats:
  cowbell_openworld: {openworld: {}, OpenWorld: {Misc: 3}}
  openworld: {misc: {fish: 90}}
  OpenWorld: {misc: {fish: 80, tipjar: 4}}`;

it.each<[string, SaveEdit, before: string, expected: Record<string, unknown>]>([
  [
    'a level goes to the first character and brings its skill points',
    setCharacterLevel(70),
    experience('type: Character, level: 50, points: 9', 'type: Character, level: 2'),
    {
      'state.experience': [
        { type: 'Character', level: 70, points: 9 },
        { type: 'Character', level: 2 },
      ],
      [POOLS]: { characterprogresspoints: 69 },
    },
  ],
  [
    'a first specialization level begins without points',
    setSpecializationLevel(3),
    experience(),
    {
      'state.experience': [{ type: 'Specialization', level: 3, points: 0 }],
      [POOLS]: { specializationtokenpool: 300 },
    },
  ],
  [
    'the tokens have an end',
    setSpecializationLevel(701),
    experience(),
    { [POOLS]: { specializationtokenpool: 700 } },
  ],
  [
    'points are written exactly and bring no tokens',
    setExperiencePoints('Specialization', 2 ** 53 - 1),
    experience(),
    {
      'state.experience': [{ type: 'Specialization', level: 1, points: 9007199254740991 }],
      progression: undefined,
    },
  ],
  [
    'a class comes with its name and a new identifier',
    setCharacterClass('RoboDealer'),
    'state: {class: Char_Paladin}',
    {
      state: {
        class: 'Char_RoboDealer',
        char_name: 'C4sh',
        char_guid: expect.stringMatching(/^[\dA-F]{12}4[\dA-F]{3}[89AB][\dA-F]{15}$/),
      },
    },
  ],
  [
    'the highest Mayhem level stands twice',
    amounts.setMayhemHighestUnlocked(12),
    '{}',
    { globals: { highest_unlocked_mayhem_level: 12 }, state: { highest_unlocked_mayhem_level: 12 } },
  ],
  [
    'activities and collectibles earn storage points',
    updateSDUPoints,
    ACTIVITIES,
    { [`${POOLS}.echotokenprogresspoints`]: 185 },
  ],
  [
    'all upgrades take the place of some',
    setMaxSDU,
    'progression: {graphs: [{name: sdu_upgrades}, {name: other}]}',
    {
      'progression.graphs.0.nodes.58': { name: 'Lost_Loot_08', points_spent: 235 },
      'progression.graphs.1': { name: 'other' },
      [POOLS]: { echotokenprogresspoints: 3225 },
    },
  ],
  [
    'specializations join the first real group and leave a finished epilogue alone',
    unlocks.unlockAllSpecialization,
    `progression: {graphs: [{group_def_name: progress_group}, {group_def_name: A}, {group_def_name: B}]}
missions: {local_sets: {missionset_main_cityepilogue: {status: completed}}}`,
    {
      'state.experience': [{ type: 'Specialization', level: 701, points: 0 }],
      'progression.graphs.3.group_def_name': 'A',
      'progression.graphs.3.nodes.6': { name: 'Wanderer', points_spent: 100 },
      'missions.local_sets': { missionset_main_cityepilogue: { status: 'completed' } },
    },
  ],
  [
    'their reset leaves no pool and no entry',
    unlocks.resetSpecializations,
    run(unlocks.unlockAllSpecialization, '{}').text,
    { 'state.experience': [], progression: { graphs: [], point_pools: {} } },
  ],
  [
    'counters are raised, never lowered, and the game data raise the goals',
    completeAllChallenges(DATA),
    'stats: {challenge: {pistol_kill: 9000, smg_kill: ~, getcash: many, siren_levelup: many}}',
    {
      'stats.challenge.pistol_kill': 9000,
      'stats.challenge.smg_kill': 2000,
      'stats.challenge.getcash': 'many',
      'stats.challenge.siren_levelup': 50,
      'stats.challenge.siren_action_kills': 60,
      'stats.challenge.general_kill_enemies': 12000,
      'stats.openworld.misc': { fish: 50, clot_05: 1, clot_26: 1 },
      state: undefined,
    },
  ],
  [
    "the open world's counters move into the add-on's node",
    completeAllChallenges(null),
    `${COWBELL}\nstate: {challenge_objectives: [{challenge_ident: Challenge_Fishing_FishesCaught, challenge_bitfield: [1]}]}`,
    {
      'stats.cowbell_openworld': { openworld: {}, OpenWorld: { Misc: { fish: 90, tipjar: 4 } } },
      'stats.openworld': {},
      'stats.OpenWorld': undefined,
      'state.challenge_objectives': [
        { challenge_ident: 'Challenge_Fishing_FishesCaught', challenge_bitfield: [7] },
      ],
    },
  ],
  [
    'achievements are raised, and bring the activities',
    achievements,
    'stats: {achievements: {04_cosmetics_collect: 75, 19_vaultguardian_defeat: {more: 2}}}',
    {
      'stats.achievements.04_cosmetics_collect': 75,
      'missions.local_sets.missionset_zoneactivity_mine.missions.zoneactivity_grasslands_mine1.ui_flags': 1,
      'missions.local_sets.missionset_main_beach': undefined,
      'stats.achievements.19_vaultguardian_defeat.more': 2,
      'stats.achievements.19_vaultguardian_defeat.19_vaultguardian_mountains': 1,
    },
  ],
  [
    'collectibles join those of the save and earn their points',
    completeAllCollectibles({ caches: { a: 1, b: { deep: 1 } } }),
    'stats: {openworld: {collectibles: {caches: {old: 1}, own: 3}}}',
    {
      [COLLECTED]: { caches: { old: 1, a: 1, b: { deep: 1 } }, own: 3 },
      [POOLS]: { echotokenprogresspoints: 30 },
      'state.seen_eridium_logs': 262143,
    },
  ],
  [
    'revealed maps take the place of their rows',
    map.clearMapFog,
    'gbx_discovery_pc: {foddatas: [{levelname: Cowbell_P}, {levelname: World_P, more: 1}], metrics: {hasseenregionlist: [Zeta, alpha]}}',
    {
      'gbx_discovery_pc.foddatas.0': { levelname: 'Cowbell_P' },
      'gbx_discovery_pc.foddatas.1.more': undefined,
      'gbx_discovery_pc.foddatas.11.levelname': 'UpperCity_P',
      'gbx_discovery_pc.metrics.hasseenregionlist.0': 'alpha',
      'gbx_discovery_pc.metrics.hasseenregionlist.30': 'Zeta',
    },
  ],
  [
    'safehouses bring 26 markers and 920 points',
    map.completeAllSafehouseMissions,
    "gbx_discovery_pg: {dlblob: 'A:1:B:2:A:2:'}",
    {
      'gbx_discovery_pg.dlblob': expect.stringMatching(/^A:2:B:2:(DLMD_World_P_PoAActor_UAID_\w+:2:){26}$/),
      [POOLS]: { echotokenprogresspoints: 920 },
    },
  ],
  [
    'their reset leaves other markers and the points',
    map.resetSafehouses,
    run(map.completeAllSafehouseMissions, "gbx_discovery_pg: {dlblob: 'A:1:'}").text,
    {
      'gbx_discovery_pg.dlblob': 'A:2:',
      'missions.local_sets': {},
      [POOLS]: { echotokenprogresspoints: 920 },
    },
  ],
])('%s', (_, edit, before, expected) => {
  const { save } = run(edit, before);
  const at = (path: string) =>
    valueAt(
      save,
      path.split('.').map((step) => (/^\d+$/.test(step) ? Number(step) : step)),
    );
  expect(Object.fromEntries(Object.keys(expected).map((path) => [path, at(path)]))).toEqual(expected);
});

/** A character that is beyond what the editor knows in everything, as after an update of the game. */
const FINISHED = writeYaml({
  state: {
    experience: [
      { type: 'Character', level: 80, points: 9 },
      { type: 'Specialization', level: 710, points: 9 },
    ],
    ammo: { pistol: 1000, heavy: 12 },
    currencies: { cash: 3_000_000_000, goldenkeys: 5 },
    seen_eridium_logs: 2 ** 19 - 1,
  },
  globals: { highest_unlocked_vault_hunter_level: 8, vault_hunter_level: 8 },
  progression: {
    graphs: [
      {
        name: 'ProgressGraph_Specializations',
        nodes: [{ name: 'Survivor', points_spent: 110 }, { name: 'New' }],
      },
      { name: 'sdu_upgrades', nodes: [{ name: 'Backpack_09', points_spent: 400 }] },
    ],
    point_pools: {
      characterprogresspoints: 90,
      specializationtokenpool: 900,
      echotokenprogresspoints: 9000,
    },
  },
  stats: {
    achievements: { '13_contracts_complete': 300, '14_discovery_grasslands': 60 },
    challenge: { mission_main_all: 20, pistol_kill: 9000 },
    openworld: { collectibles: { caches: { own: 1 }, vaultpower_mountains: 2 } },
    cowbell_openworld: { cowbell_activities: { speakeasyportals: { speakeasyportal_1: 3 } } },
  },
  missions: {
    local_sets: Object.fromEntries(
      Object.entries({
        ...manifest,
        missionset_main_cityepilogue: { missions: { mission_main_cityepilogue: {} } },
        missionset_zoneactivity_silo: { missions: { zoneactivity_grasslands_silo1: {} } },
      }).map(([key, { missions }]) => [
        key,
        {
          missions: {
            ...Object.fromEntries(
              Object.keys(missions).map((name) => [
                name,
                { status: 'Completed_PostFinished', final: { chosen: 'mercy' } },
              ]),
            ),
            mission_of_an_update: { status: 'Active', cursorposition: 2 },
          },
        },
      ]),
    ),
  },
});

/** What is lower than before, another or gone; of missions also what is new. */
function losses(before: unknown, after: unknown, path = ''): string[] {
  if (typeof before === 'number') return Number(after) >= before ? [] : [path];
  if (typeof before !== 'object' || before === null) return Object.is(before, after) ? [] : [path];
  const added = /missions\.\w+$/.test(path) ? Object.keys(Object(after)) : [];
  return [...new Set([...Object.keys(before), ...added])].flatMap((name) =>
    losses((before as YamlRecord)[name], Object(after)[name], `${path}.${name}`),
  );
}

it.each<[string, SaveEdit]>([
  ['the highest level', setCharacterToMaxLevel],
  ['full pouches', amounts.maxAmmo],
  ['riches', amounts.maxCurrency],
  ['specializations', unlocks.unlockAllSpecialization],
  ['the post-game', unlocks.unlockPostgame],
  ['storage', setMaxSDU],
  ['vault powers', unlockVaultPowers],
  ['collectibles', completeAllCollectibles({ caches: { a: 1 } })],
  ['challenges', completeAllChallenges(DATA)],
  ['achievements', achievements],
  ['locations', map.discoverAllLocations],
  ['safehouses', map.completeAllSafehouseMissions],
  ['the story', completeAllStoryMissions(SOURCES)],
  ['all missions', completeAllMissions(SOURCES)],
  ['the city', completeZoneMissionsBulk(SOURCES, 'city')],
  ['everything', unlockMaxEverything(DATA, SOURCES)],
])('%s cost a finished character nothing', (_, edit) => {
  const { save, outcome } = run(edit, FINISHED);
  expect(outcome.ok).toBe(true);
  expect(losses(parseYaml(FINISHED), save)).toEqual([]);
});

it('writes whole tables', () => {
  const count = (edit: SaveEdit, ...path: string[]) =>
    Object.keys(recordAt(run(edit, '{}').save, path)!).length;
  expect(count(completeAllChallenges(null), 'stats', 'challenge')).toBe(228);
  expect(count(completeAllChallenges(null), 'stats', 'shinygear', 'base')).toBe(69);
  expect(count(unlocks.unlockPostgame, 'stats', 'challenge')).toBe(27);
  expect(count(achievements, 'stats', 'achievements')).toBe(34);
  const owned = 'unlockables: {unlockable_hoverdrives: {entries: [unlockable_hoverdrives.Jakobs_01]}}';
  const drives = listAt(run(unlocks.unlockAllHoverDrives, owned).save, [
    'unlockables',
    'unlockable_hoverdrives',
    'entries',
  ])!;
  expect(drives).toHaveLength(41);
  expect(drives.slice(10, 14).join().replaceAll('unlockable_hoverdrives.', '')).toBe(
    'Jakobs_01,jakobs_01,Jakobs_02,jakobs_03',
  );
});

it.each<[SaveEdit, before: string, message: string]>([
  [setCharacterLevel(71), FRESH, 'Character level must be between 1 and 70.'],
  [setSpecializationLevel(2.5), FRESH, 'Specialization level must be between 1 and 701.'],
  [setCharacterLevel(5), 'a: 1', 'missing state object'],
  [setCharacterLevel(5), 'state: {experience: {}}', 'missing experience array'],
  [setExperiencePoints('Character', 1), experience(), 'Character experience entry not found'],
  [setExperiencePoints('Character', 2 ** 53), FRESH, 'non-negative whole number'],
])('refuses what cannot be done (%#)', (edit, before, message) => {
  expect(run(edit, before).outcome).toEqual({ ok: false, message: expect.stringContaining(message) });
});

it('does not call the collectibles complete without a list of them', () => {
  expect(run(completeAllCollectibles({}), FRESH).outcome).toMatchObject({
    warning: expect.stringContaining('no list of the collectibles'),
  });
});

it('does not call "everything" what is only a part', () => {
  expect(run(unlockMaxEverything(DATA, SOURCES), PLAYED).outcome).toMatchObject({ warning: undefined });
  const { outcome, save } = run(unlockMaxEverything(null, SOURCES), experience());
  expect(outcome).toMatchObject({
    warning: expect.stringMatching(/only in part.*Load the game data.*entry not found/s),
  });
  expect(valueAt(save, ['state', 'currencies', 'cash'])).toBe(2147483647);
});
