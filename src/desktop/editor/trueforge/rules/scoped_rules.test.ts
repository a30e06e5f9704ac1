import { expect, test } from 'vitest';
import { entriesOf } from '../../gamedata/index';
import { getSelectedCompRules } from './comp_rules';
import { sampleData, sampleRoot } from './fixture';
import { getForwardScopedCompRulesForSlot, getSelectedPartValidityState } from './scoped_rules';
import { getDependencyQualifiedDepEntriesForSlot } from './slot_options';

const root = sampleRoot('jak_sg');
const pickedItem = (picks: string) => ({ data: sampleData, root, picks: picks.split(' ') });

test.each([
  ['barrel_acc', 'comp_05_legendary part_barrel_01', 'part_barrel_01_a part_barrel_01_b'],
  // The scope shuts out the drum, but a slot before it keeps all its options.
  ['magazine', 'comp_05_legendary part_scope_01', 'part_mag_01 part_mag_02'],
  ['scope', 'comp_05_legendary part_mag_02', ''],
  ['scope', 'comp_05_legendary part_mag_01', 'part_scope_01'],
])('%s with %s offers %s', (slot, picks, offered) => {
  const rules = getForwardScopedCompRulesForSlot(pickedItem(picks), slot)!;
  const options = getDependencyQualifiedDepEntriesForSlot(sampleData, root, rules, slot, rules.tagPool);
  expect(options.map(({ key }) => key).join(' ')).toBe(offered);
});

test.each([
  ['part_mag_02', 'comp_05_legendary part_mag_02 part_scope_01', 'valid', ''],
  // A part that is not picked is not judged.
  ['part_scope_02', 'comp_05_legendary', 'valid', ''],
  ['part_scope_01', 'comp_05_legendary part_mag_02 part_scope_01', 'order-conflict', 'no backtracking'],
  ['part_scope_02', 'comp_05_legendary part_scope_02', 'hard-invalid', 'Missing dependencies: barrel_02'],
  ['part_barrel_01', 'comp_05_legendary_boom part_barrel_01', 'hard-invalid', 'Not allowed for barrel'],
])('%s among %s is %s', (key, picks, status, message) => {
  const item = pickedItem(picks);
  const part = entriesOf(root).entry(key)!;
  const rules = getSelectedCompRules(sampleData, root, item.picks);
  const state = getSelectedPartValidityState(item, part, rules, part.depTableName);
  expect(state).toMatchObject({ status, isCurrentlyValid: status === 'valid' });
  expect(state.message).toContain(message);
});
