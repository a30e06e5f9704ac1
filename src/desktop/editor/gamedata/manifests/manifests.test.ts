/*
 * Checks the manifests through `collectManifests`, the way the editor gets them, instead of
 * calling each collector. Some tests read one shared result from the sample files; others build
 * tiny files in which each row stands for one edge case. Together they pin down how files are
 * merged, how ids are spelled and what is left out when a file is missing.
 */
import { expect, it } from 'vitest';
import { sampleFiles } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { collectManifests, withoutPartialLists } from './manifests';

/**
 * Gathered once and shared by several tests, so none of them may change it.
 */
const sample = collectManifests(sampleFiles());

/**
 * Wraps rows in the nesting that game files have: a table, its records and their entries. The
 * default name looks like a base game file, which matters wherever the file name decides.
 */
const file = (table: string, rows: object, name = `Ravor-Data-${table}0.json`) => ({
  name,
  data: { [table]: { records: [{ entries: [rows] }] } },
});
/**
 * Spreading the array gives an object with the keys `0`, `1` and so on; the collector reads only
 * the values of `pairs`.
 */
const storage = (...pairs: object[]) =>
  file('progress_graph', { row: { progress_graph: 'sdu_upgrades', nodes: { pairs: { ...pairs } } } });
const tier = (key: string, maxprogresspoints: string) => ({ key, value: { maxprogresspoints } });

it("lays the game's graphs over the editor's own", () => {
  // One readable price with spaces around it, one unreadable price and one tier without a name:
  // the first gives 12, the second 0, and the third is dropped.
  const first = storage(tier('Bank_01', ' 12 '), tier('Bank_02', '12x'), tier('', '1'));
  const graphsOf = (...files: ReturnType<typeof file>[]) =>
    collectManifests(files).RAVOR_PROGRESSION_SHARED_MANIFEST?.graphs;
  expect(graphsOf()).toBeUndefined();
  const [powers, upgrades] = graphsOf(first)!;
  // The file says nothing about this graph, so its three built-in powers remain.
  expect([powers?.name, powers?.nodes.length]).toEqual(['vaultpower_vaultreward_upgrades', 3]);
  expect(upgrades?.nodes).toEqual([
    { name: 'Bank_01', points_spent: 12 },
    { name: 'Bank_02', points_spent: 0 },
  ]);
  // An add-on's file adds its tiers, and may set another price.
  expect(graphsOf(first, storage(tier('Bank_03', '7'), tier('Bank_01', '10')))?.[1]?.nodes).toEqual([
    { name: 'Bank_01', points_spent: 10 },
    { name: 'Bank_02', points_spent: 0 },
    { name: 'Bank_03', points_spent: 7 },
  ]);
});

it("leaves the upgrades to the editor's own list while the game's is not whole", () => {
  const ofAddOn = collectManifests([storage(tier('Backpack_09', '300'))]);
  const offered = (...missingFiles: string[]) =>
    withoutPartialLists(ofAddOn, { missingFiles }).RAVOR_PROGRESSION_SHARED_MANIFEST;
  expect(offered('Ravor-Data-progress_graph0.json')).toBeNull();
  // The missing file belongs to another table whose name merely begins the same, so the graphs
  // must stay.
  expect(offered('Ravor-Data-progress_graph_group0.json')).not.toBeNull();
});

it('gathers a mission from all files that speak of it', () => {
  const { missions, dependencies } = sample.RAVOR_MISSION_MANIFEST!.missionset_main_beach!;
  expect(dependencies).toEqual(['missionset_main_prisonprologue']);
  // The first final is built from the objective's name with `_endstate`; the second has no such
  // ending because it comes from a custom alias.
  expect(missions.mission_main_beach).toMatchObject({
    title: 'Beach',
    rememberedFinals: { obj_mission_main_beach_done_endstate: 'completed', boat_repaired_fact: 'completed' },
  });
});

it('knows each challenge by its highest goal, and the clots by both their names', () => {
  const byName = sample.RAVOR_CHALLENGE_BY_NAME!;
  expect(byName.Challenge_Kill_Enemies).toMatchObject({
    associatedstat: 'stats.challenge.general_kill_enemies',
    challengetype: 'Enemy_Kill',
    goalValue: 12000,
  });
  // No readable goal must give null, not 0.
  expect(byName.Challenge_Hidden?.goalValue).toBeNull();
  // The order is by character code, so both capitalized names precede the small ones, and `26`
  // precedes `5`.
  expect(Object.keys(byName).filter((name) => /clot/i.test(name))).toEqual([
    'Challenge_Clot_05',
    'Challenge_Clot_26',
    'challenge_clot_26',
    'challenge_clot_5',
  ]);
});

it("takes challenge lists from the add-ons' files only", () => {
  expect(sample.RAVOR_CHALLENGE_ACHIEVEMENT_LIST_IDS).toEqual([
    'Challenge_Loot_RedChest',
    'Challenge_Robodealer_Deal',
  ]);
  expect(sample.RAVOR_CHALLENGE_LIST_COMPLETION_IDS).toHaveLength(6);
  // The default name belongs to neither add-on list, so its challenge must not show up.
  const ofBaseGame = file('challenge_list', { list: { challenges: ["challenge'A'"] } });
  expect(collectManifests([ofBaseGame]).RAVOR_CHALLENGE_LIST_COMPLETION_IDS).toEqual([]);
});

it('spells unlocks as a profile does', () => {
  // The first two are kept. The third has an `Unlockable_` section, and the section of the fourth
  // does not end in `_challenges`.
  const ids = ['SharedProgress_Echo.Foo_Bar', 'Echo_Challenges.Foo', 'Unlockable_X.Y', 'Vault_Rewards.Y'];
  const granted = collectManifests([
    file('challenge', { row: { rewards: ids.map((id) => `unlockable'${id}'`) } }),
  ]);
  expect(
    granted.RAVOR_ALL_CHALLENGE_UNLOCKABLES.map(({ normalized, sectionKey }) => [normalized, sectionKey]),
  ).toEqual([
    ['echo_challenges.foo', 'echo_challenges'],
    ['SharedProgress_Echo.foo_bar', 'sharedprogress_echo'],
  ]);
  expect(sample.RAVOR_ALL_COSMETICS).toEqual(
    expect.arrayContaining([
      'Unlockable_Weapons.Cosmetics_Weapon_Mat01_Plain',
      'Unlockable_Vehicles.Jakobs_01',
      'Unlockable_Heads.Cosmetics_Head_Cap',
      'Unlockable_Echo.Cosmetics_Echo_Theme03',
    ]),
  );
});

it('files a place under the first category that says something', () => {
  const table = 'gbx_discovery_location_meta_data';
  // Three rows describe one token. The first keeps an empty type, which means scaffolding, and so
  // has to give way to `FastTravel`; the third ranks equal and comes too late.
  const rows = ['', 'FastTravel', 'PointOfInterest'].map((type) => ({
    [table]: 'DLMD_A',
    locationtype: type && `gbx_discovery_location_type_def'${type}'`,
  }));
  const found = collectManifests([
    file(table, { ...rows, other: { [table]: 'A', worldmapname: ' Moon_P ' } }),
  ]);
  expect(found.RAVOR_DISCOVERY_DLMD_GROUPS).toEqual([
    { key: 'fast_travel', label: 'Fast travel', tokens: ['DLMD_A'] },
  ]);
  expect(found.RAVOR_DISCOVERY_WORLD_MAP_NAMES).toEqual(['Moon_P']);
});
