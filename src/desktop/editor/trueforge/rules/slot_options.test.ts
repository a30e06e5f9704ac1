import { expect, test } from 'vitest';
import { isPartAllowedForTable } from './allowed_parts';
import { getSelectedCompRules } from './comp_rules';
import { gameDataOf, SAMPLE, sampleData, sampleRoot } from './fixture';
import type { SlotRules } from './model';
import { getDependencyQualifiedDepEntriesForSlot, resolveRequiredMinForSlot } from './slot_options';
import { PEARL_COUNT } from './slot_rule';

test.each([
  ['part_grip_05', true],
  ['part_grip_05_long', true],
  ['part_grip_05b_homing', true],
  ['part_grip', true],
  ['part_grip_06', false],
])('a slot that loosely lists part_grip_05 takes %s: %s', (key, isAllowed) => {
  const allowedParts = new Map([['grip', new Set(['part_grip_05'])]]);
  const rules: SlotRules = { allowedParts, partCounts: new Map(), slotConstraints: new Map() };
  expect(isPartAllowedForTable({ key }, rules, 'grip')).toBe(isAllowed);
});

const TWO = { ...PEARL_COUNT, min: 2, max: 2, countSource: 'manufacturer_explicit' };

test.each([
  ['body', TWO, 1, 2],
  ['body', TWO, 0, 0],
  ['barrel_acc', TWO, 1, 1],
  ['pearl_elem', { ...PEARL_COUNT }, 0, 1],
])('%s needs of its options what its count says (%#)', (slot, count, availableOptions, needed) => {
  expect(resolveRequiredMinForSlot(count, sampleRoot('jak_sg'), null, slot, { availableOptions })).toBe(
    needed,
  );
});

test('a class mod without parts for a slot takes those of the generic one', () => {
  const data = gameDataOf({
    ...SAMPLE,
    classmod: { ...SAMPLE.classmod!, parts: { firmware: ['part_shared'] } },
  });
  const keysIn = (record: typeof data) => {
    const root = sampleRoot('classmod_siren', record);
    const rules = getSelectedCompRules(record, root, ['comp_05_legendary'])!;
    return getDependencyQualifiedDepEntriesForSlot(record, root, rules, 'firmware', rules.tagPool).map(
      ({ key }) => key,
    );
  };
  expect([keysIn(data), keysIn(sampleData)]).toEqual([['part_shared'], []]);
});
