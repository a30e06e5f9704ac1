import { expect, test } from 'vitest';
import { applySplices } from '../../../yaml/splices';
import { findTarget, missionParts, parseMissionsFromYAML, type Section, setStatus } from './mission_text';

const SAVE = `missions:
  local_sets:
    missionset_main_beach:
      missions:
        mission_a:
          objectives:
            side_missions:
              status: Completed_PostFinished
          final:
            swim: true # first try
            nested:
              status: dormant
            counted:
              count: 2
        micro_b:
          status: 'Active'
        micro_c: {}
      status: Active
    missionset_side_none:
      missions:
stats:
  missionset_side_counter: 1
`;

test('every key below a set’s missions is a mission, with no status but its own', () => {
  const sets = [...parseMissionsFromYAML(SAVE)];
  const statuses = (entries: readonly { key: string; status: string }[]) =>
    entries.map(({ key, status }) => `${key} ${status}`);
  expect(sets.map(({ key, setStatus, missions }) => [key, setStatus, statuses(missions)])).toEqual([
    ['missionset_main_beach', 'Active', ['mission_a unknown', 'micro_b Active', 'micro_c unknown']],
    ['missionset_side_none', '', []],
  ]);
  const parts = (section: Section) => statuses(missionParts(SAVE, sets[0]!.missions[0]!.block, section));
  expect(parts('objectives')).toEqual(['side_missions Completed_PostFinished']);
  expect(parts('final')).toEqual(['swim true', 'nested dormant', 'counted unknown']);
});

test.each<[string, Section | undefined, string, string, string | undefined]>([
  ['micro_b', undefined, '', "status: 'Active'", 'status: X'],
  ['mission_a', undefined, '', 'mission_a:\n', 'mission_a:\n          status: X\n'],
  ['micro_c', undefined, '', 'micro_c: {}\n', 'micro_c:\n          status: X\n'],
  ['mission_a', 'objectives', 'side_missions', 'Completed_PostFinished', 'X'],
  ['mission_a', 'final', 'swim', 'swim: true', 'swim: X'],
  ['mission_a', 'final', 'nested', 'dormant', 'X'],
  ['mission_a', 'final', 'counted', '', undefined],
])('setting the status of %s %s %s changes that alone', (missionKey, section, key, before, after) => {
  const block = findTarget(SAVE, {
    setKey: 'missionset_main_beach',
    missionKey,
    ...(section && { part: { section, key } }),
  });
  const splices = setStatus(SAVE, block!, 'X', section);
  expect(splices && applySplices(SAVE, splices)).toBe(after && SAVE.replace(before, after));
});
