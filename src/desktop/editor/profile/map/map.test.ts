/*
 * Checks the fog and discovery edits against real parsed YAML rather than mocks. Most tests start
 * from a profile holding each section twice, beside `shared` and inside it, then run edits in
 * sequence on that one document. Later expectations therefore build on earlier steps, and their
 * order matters.
 */
import { expect, test } from 'vitest';
import { REVEALED_FOG_GRID } from '../../save/presets/world/map_formats';
import { parseYaml, writeYaml } from '../../yaml/yaml_document';
import { listAt, recordAt, textAt } from '../../yaml/yaml_paths';
import { LOCAL, type ProfileData, SHARED } from '../profile_data';
import { profileDataMergeRavorDlmdIntoPgShared, profileDataRemoveRavorDlmdFromPgShared } from './discovery';
import * as fog from './fog';

/**
 * World_P lies in both copies with different grids, and only the legacy row has `seen`. The
 * spellings 007 and 1.0 would show any number being rewritten, and the blanks around the revealed
 * grid test the trimming.
 */
const TWO_COPIES = `domains:
  local:
    shared:
      gbx_discovery_pc_shared:
        saveid: 007
        foddatas:
        - {levelname: World_P, foddata: old, seen: 1.0}
        - {levelname: ElpisElevator_P, foddata: ' ${REVEALED_FOG_GRID} '}
      gbx_discovery_pg_shared:
        dlblob: 'DLMD_B:1:odd:1:'
    gbx_discovery_pc_shared:
      foddatas:
      - {levelname: World_P, foddata: new}
      - {levelname: Elpis_P}
    gbx_discovery_pg_shared:
      dlblob: 'DLMD_C:2:'
`;

const profileOf = (text = TWO_COPIES) => parseYaml(text) as ProfileData;
const modes = (profile: ProfileData) => fog.fogLevels(profile).map(({ level, mode }) => `${level} ${mode}`);
const levelNames = (profile: ProfileData) =>
  listAt(profile, [...LOCAL, 'gbx_discovery_pc_shared', 'foddatas'])!.map((row) =>
    textAt(row, ['levelname']),
  );

test('looking at the fog changes nothing; a change folds the legacy copy in and keeps what only that had', () => {
  const profile = profileOf();
  const before = writeYaml(profile);
  // World_P is custom because the local "new" wins over the legacy grid; Elpis_P has no grid at
  // all.
  expect(modes(profile)).toEqual(['Elpis_P empty', 'ElpisElevator_P placeholder', 'World_P custom']);
  expect(writeYaml(profile)).toBe(before);

  fog.profileDataSetPcSharedLevelFoddataMode(profile, ' Banjo_P ', 'empty');
  expect(levelNames(profile)).toEqual(['Banjo_P', 'Elpis_P', 'ElpisElevator_P', 'World_P']);
  // A fog edit folds in only the fog, so the legacy discovery section stays until discovery itself
  // is changed.
  expect(Object.keys(recordAt(profile, SHARED)!)).toEqual(['gbx_discovery_pg_shared']);
  // The legacy saveid survives because defaults fill only absent names; fodsaveversion was absent
  // and gets its 2.
  expect(writeYaml(profile)).toMatch(/saveid: 007\n[\s\S]*foddata: new\n +seen: 1\.0\n +fodsaveversion: 2/);
});

test('a level with two rows gets the mode that was asked for', () => {
  const profile = profileOf(
    'domains: {local: {gbx_discovery_pc_shared: {foddatas: [{levelname: A}, {levelname: A}]}}}',
  );
  // The edited row is appended once more and the last row of a level wins, so two rows named A
  // become one.
  fog.profileDataAddPcSharedFoddatasRow(profile, 'A');
  expect(modes(profile)).toEqual(['A placeholder']);
});

test('all levels at once, a paste, and the game’s list of levels', () => {
  const profile = profileOf();
  expect(fog.profileDataClearFogOnAllPcSharedLevels(profile)).toEqual({ ok: true, count: 3 });
  // The section stands at the top of the text, without `domains`. Its grid has four signs, so it
  // passes the check for a text that breaks off.
  const paste =
    'gbx_discovery_pc_shared: !tags\n  foddatas:\n  - levelname: Elpis_P\n    foddata: !<a b> grid';
  fog.profileDataMergePcSharedFromYamlFragment(profile, paste);
  expect(modes(profile)).toEqual(['Elpis_P custom', 'ElpisElevator_P empty', 'World_P empty']);
  fog.profileDataSyncPcSharedLevelsFromRavor(profile, ['New_P', 'Elpis_P', 'ElpisElevator_P']);
  // Syncing sorts by code units, where "E" comes before "_", so ElpisElevator_P precedes Elpis_P.
  // The merge sorts with localeCompare, which gives the opposite order above. World_P is dropped
  // because the list lacks it.
  expect(levelNames(profile)).toEqual(['ElpisElevator_P', 'Elpis_P', 'New_P']);
  expect(modes(profile)).toEqual(['Elpis_P custom', 'ElpisElevator_P empty', 'New_P placeholder']);
  fog.profileDataApplyPcSharedLevelShell(profile);
  // Without names the shell falls back to the editor's own levels, in which duplicates are
  // removed.
  expect(levelNames(profile)).toHaveLength(16);
});

// The three generated pastes break off in different ways: `foddatas` without a value, a row
// without a grid, and a grid of five signs, where 5 % 4 leaves 1. Mode "Empty" fails because the
// comparison minds capitals.
test.each<[(profile: ProfileData) => unknown, string]>([
  [fog.profileDataSetFullClearMapFogOnAllPcSharedLevels, 'No foddatas rows in profile.'],
  [
    (profile) => fog.profileDataSetPcSharedLevelFoddataMode(profile, 'A', 'Empty'),
    'Mode must be placeholder or empty.',
  ],
  [(profile) => fog.profileDataMergePcSharedFromYamlFragment(profile, ' '), 'Empty paste.'],
  [
    (profile) => fog.profileDataMergePcSharedFromYamlFragment(profile, 'a: 1'),
    'No gbx_discovery_pc_shared in paste.',
  ],
  ...['', '\n  - levelname: A\n    foddimensionx: 12', '\n  - levelname: A\n    foddata: eJztw'].map(
    (end): [(profile: ProfileData) => unknown, string] => [
      (profile) =>
        fog.profileDataMergePcSharedFromYamlFragment(
          profile,
          `gbx_discovery_pc_shared:\n  saveid: 5\n  foddatas:${end}`,
        ),
      'The pasted text breaks off, so nothing was merged.',
    ],
  ),
])('fog errors (%#)', (operation, error) => {
  expect(operation({})).toEqual({ ok: false, error });
});

test('discovery takes only marker tokens, keeps odd ones, and ends as one sorted blob', () => {
  const profile = profileOf();
  const blob = () => textAt(profile, [...LOCAL, 'gbx_discovery_pg_shared', 'dlblob']);
  profileDataMergeRavorDlmdIntoPgShared(profile, ['DLMD_A', 'junk', 'DLMD_C']);
  // "junk" lacks the prefix and is dropped, DLMD_C was already held and appears once, and "odd"
  // stays because tokens read from the blob are not filtered. Capitals sort before small letters.
  expect(blob()).toBe('DLMD_A:2:DLMD_B:2:DLMD_C:2:odd:2:');
  expect(recordAt(profile, SHARED)).not.toHaveProperty('gbx_discovery_pg_shared');
  // Removal filters its input the same way, so asking for "odd" does not take it out.
  profileDataRemoveRavorDlmdFromPgShared(profile, ['DLMD_B', 'odd']);
  expect(blob()).toBe('DLMD_A:2:DLMD_C:2:odd:2:');
});
