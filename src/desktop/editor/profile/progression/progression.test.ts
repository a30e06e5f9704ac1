/*
 * Checks how the shared progression is read into a state for the controls, how single changes are
 * written back, and what the unlocking preset does. The same embedded manifest serves all tests,
 * while the profile is parsed afresh for each, since the edits change it in place. State is read
 * back through derive, and the raw document is inspected where layout matters.
 */
import { expect, test } from 'vitest';
import { profileDataGetProgressionSharedManifestEmbedded } from '../../gamedata/manifests/shared_graphs';
import { parseYaml, writeYaml } from '../../yaml/yaml_document';
import { valueAt } from '../../yaml/yaml_paths';
import { LOCAL, type ProfileData, SHARED } from '../profile_data';
import {
  profileDataApplyProgressionSharedUi as apply,
  profileDataApplyProgressionSharedPreset as applyPreset,
  profileDataDeriveProgressionSharedUiState as derive,
} from './progression';

const manifest = profileDataGetProgressionSharedManifestEmbedded();

/**
 * Graphs are a record with number keys out of order instead of a list, and names mix capitals and
 * small letters. Backpack has a gap between 02 and 05, and the points spent match no regular tier.
 */
const oddProfile = () =>
  parseYaml(`domains:
  local:
    shared:
      Progression_Shared:
        graphs:
          2: {name: other}
          1:
            name: sdu_upgrades
            group_def_name: Own_Group
            nodes:
            - {name: Backpack_02, points_spent: 1}
            - {name: Backpack_05, points_spent: 1}
            - {name: Bank_09, points_spent: 7}
            - {name: Stash_01, points_spent: 3}
          0:
            Name: vaultpower_vaultreward_upgrades
            nodes:
            - {Name: Own power, Is_Activated: 'yes'}
        Point_Pools: {EchoTokenProgressPoints: 0}
`) as ProfileData;

test('odd spellings and records in the place of lists are read', () => {
  const { vault, sduTiers, echoPoints } = derive(oddProfile(), manifest);
  expect([...vault.values()]).toEqual([false, false, false, true]);
  // A tier is the highest number among its nodes, not their count or points: Backpack_02 and
  // Backpack_05 give 5, and Stash_01 with 3 points gives 1. A line without nodes gives 0.
  expect(Object.fromEntries(sduTiers)).toMatchObject({ Backpack: 5, Bank: 9, Stash: 1, Lost_Loot: 0 });
  expect(echoPoints).toBe(0);
  // Points that are absent read as 3790, while the stored 0 above stays 0.
  expect(derive({}, manifest).echoPoints).toBe(3790);
});

test('a changed tier leaves other lines, the group and the section’s place alone', () => {
  const profile = oddProfile();
  apply(profile, manifest, { sduTiers: { Backpack: 2 } });
  // Tier 2 rebuilds the Backpack nodes as 01 and 02 with 5 and 10 points, and 05 goes. Bank_09 and
  // Stash_01 keep their unusual points because their lines were not part of the change.
  expect(valueAt(profile, [...SHARED, 'Progression_Shared', 'graphs', 1])).toEqual({
    name: 'sdu_upgrades',
    group_def_name: 'Own_Group',
    nodes: [
      { name: 'Backpack_01', points_spent: 5 },
      { name: 'Backpack_02', points_spent: 10 },
      { name: 'Bank_09', points_spent: 7 },
      { name: 'Stash_01', points_spent: 3 },
    ],
  });
  // The pattern minds capitals, so it proves that no second section in small letters appeared
  // beside the existing one.
  expect(writeYaml(profile)).not.toMatch(/point_pools|progression_shared/);
});

test('a power switched on in an empty profile brings its graph and no token points', () => {
  const profile = {};
  apply(profile, manifest, { vault: { 'Vault Power Upgrade 2 - Reduced Regen Delay': true } });
  // All three nodes of the graph are written, with only the chosen one active; their exact names
  // are left open.
  const nodes = [false, true, false].map((is_activated) => ({ name: expect.any(String), is_activated }));
  expect(valueAt(profile, [...LOCAL, 'progression_shared'])).toEqual({
    graphs: [{ name: 'vaultpower_vaultreward_upgrades', group_def_name: 'ProgressGroup_DarkSiren', nodes }],
  });
});

test('the preset unlocks everything, and keeps groups, graphs, nodes and points that it does not know', () => {
  const profile = oddProfile();
  applyPreset(profile, manifest);
  const { vault, sduTiers, echoPoints } = derive(profile, manifest);
  // Joining the tiers in the map's order checks both their values and their sequence.
  expect([[...vault.values()], [...sduTiers.values()].join(''), echoPoints]).toEqual([
    [true, true, true, true],
    '777778981',
    3790,
  ]);
  // The preset leaves the section beside `shared` under its small-letter name, unlike the single
  // change above, which kept it in place.
  const graphs = [...LOCAL, 'progression_shared', 'graphs'];
  expect(valueAt(profile, [...graphs, 1, 'group_def_name'])).toBe('Own_Group');
  expect(valueAt(profile, [...graphs, 2])).toEqual({ name: 'other' });
  // This is the live record inside the profile, so the preset must update it in place for the
  // later check to see the result.
  const pools = valueAt(profile, [...LOCAL, 'progression_shared', 'point_pools']) as Record<string, number>;
  pools.others = 7;
  pools.echotokenprogresspoints = 9000;
  applyPreset(profile, manifest);
  // The preset does not lower points: 9000 stays although its own value is 3790.
  expect(pools).toEqual({ others: 7, echotokenprogresspoints: 9000 });
  // With an explicit third argument the points are set even when that lowers them, here from 9000
  // to 3235.
  applyPreset(profile, manifest, 220);
  expect(derive(profile, manifest).echoPoints).toBe(3235);
});
