import { expect, test, vi } from 'vitest';
import { countRuleOf } from './allowed_parts';
import { getSelectedCompRules } from './comp_rules';
import { gameDataOf, SAMPLE, type ShortRoot, sampleData, sampleRoot } from './fixture';

function rulesOf(root: string, picks: string) {
  const rules = getSelectedCompRules(sampleData, sampleRoot(root), picks.split(' '));
  if (!rules) throw new Error(`No composition among ${picks}`);
  return rules;
}

/** A slot in short: `1..1 part_a part_b`. */
function slotOf(root: string, picks: string, slot: string): string {
  const rules = rulesOf(root, picks);
  const count = countRuleOf(rules, slot);
  const parts = [...(rules.slotConstraints.get(slot)?.allowedParts ?? [])];
  return [count && `${count.min}..${count.max}`, ...parts].join(' ');
}

test.each([
  // An own rule goes before the inherited one, and its parts before those of the root.
  ['jak_sg', 'comp_05_legendary_boom', 'barrel', '1..1 part_barrel_boom'],
  ['jak_sg', 'comp_05_legendary', 'barrel', '1..1 part_barrel_01 part_barrel_02 part_barrel_boom'],
  // Slots may be closed, and those known by name only never need a part.
  ['jak_sg', 'comp_01_common', 'body_ele', '0..0 part_fire part_cryo'],
  ['jak_sg', 'comp_05_legendary', 'body_ele', '1..1 part_fire part_cryo'],
  ['jak_sg', 'comp_05_legendary', 'scope', '0..1 part_scope_01 part_scope_02'],
  ['jak_sg', 'comp_05_legendary', 'pearl_elem', '0..1 part_pearl_fire'],
  ['jak_sg', 'comp_06_pearl_queen', 'pearl_elem', '1..1 part_pearl_fire'],
  // Parts come from related roots too: the generic weapon, the shield's type, the generic repair kit.
  ['vla_hw', 'comp_05_legendary', 'barrel', '1..1 part_hw_barrel'],
  ['vla_hw', 'comp_05_legendary', 'body_ele', '1..1 part_hw_fire part_fire part_cryo'],
  [
    'vla_shield',
    'comp_05_legendary_wall',
    'primary_augment',
    '0..1 part_aug_energy part_aug_spike part_aug_nova',
  ],
  ['tor_shield', 'comp_05_legendary', 'primary_augment', '0..1 part_aug_blast part_aug_spike part_aug_nova'],
  ['tor_repkit', 'comp_05_legendary_kit', 'body', '1..1 part_body_kit'],
  ['tor_repkit', 'comp_05_legendary_kit', 'payload', '1..1 part_payload_heal'],
  ['vla_grenade_gadget', 'comp_05_legendary', 'element', '1..1 part_grenade_fire'],
  ['classmod_siren', 'comp_05_legendary', 'passive_points', '0..5'],
])('%s with %s: %s takes %s', (root, picks, slot, expected) => {
  expect(slotOf(root, picks, slot).split(' ').sort()).toEqual(expected.split(' ').sort());
});

/** Compositions whose rules come to them by a detour. */
const detours = gameDataOf({
  weapon: {
    number: 1,
    type: 'Weapon',
    compositions: {
      comp_base: { rules: { body: '2..2', grip: '2..2' } },
      comp_heavy: { rules: { body_acc: '0..4', scope_acc: '0..4' } },
    },
  },
  jak_sg: {
    number: 9,
    type: 'Weapon_SG',
    compositions: {
      comp_maker: { base: 'Weapon.comp_base', rules: { grip: '0..3' } },
      comp_unique: { base: 'jak_sg.comp_maker' },
    },
  },
  repair_kit: {
    number: 243,
    type: 'Repair_Kit',
    compositions: {
      kit_comp_01: { rules: { payload: '0..2' } },
      kit_comp_04: { rules: { payload: '0..4' } },
    },
  },
  tor_repkit: {
    number: 285,
    type: 'Repair_Kit',
    compositions: {
      comp_04_epic: { base: 'repair_kit.gone_04', rules: { body: '' } },
      comp_odd: { base: 'repair_kit.gone', rules: { body: '' } },
    },
  },
  vla_hw: {
    number: 310,
    type: 'Weapon',
    compositions: { comp_heavy: { base: 'heavy_weapon_gadget.comp_gadget', rules: { body: '' } } },
  },
  heavy_weapon_gadget: {
    number: 244,
    compositions: { comp_gadget: { rules: { body_acc: '', scope_acc: '' } } },
  },
});

test.each([
  // A unique weapon takes the generic weapon's rules, and its maker's over those.
  ['jak_sg', 'comp_unique', 'body', 2],
  ['jak_sg', 'comp_unique', 'grip', 3],
  // A repair kit finds its generic composition by the grade's number, else takes the first.
  ['tor_repkit', 'comp_04_epic', 'payload', 4],
  ['tor_repkit', 'comp_odd', 'payload', 2],
  // The generic weapon counts a heavy weapon's accessories, but for those of body and barrel.
  ['vla_hw', 'comp_heavy', 'scope_acc', 4],
  ['vla_hw', 'comp_heavy', 'body_acc', 1],
])('%s with %s: %s takes %i parts at most', (root, composition, slot, max) => {
  const rules = getSelectedCompRules(detours, sampleRoot(root, detours), [composition])!;
  expect(countRuleOf(rules, slot)?.max).toBe(max);
});

/** The count of a slot on a weapon with only these rules and parts. */
function countOf(slot: string, rule: string, parts: ShortRoot['parts'] = {}, slots = '') {
  const data = gameDataOf({
    weapon: { number: 1, slots, compositions: { comp_01_common: { rules: { [slot]: rule } } }, parts },
  });
  const rules = getSelectedCompRules(data, data.rootDefinitions[0]!, ['comp_01_common']);
  const count = rules && countRuleOf(rules, slot);
  return count && `${count.min}..${count.max} ${count.countSource}`;
}

test.each([
  ['body', '..2', 'part_a', '1..2 manufacturer_explicit'],
  ['body', '2..', 'part_a', '2..1 manufacturer_explicit'],
  ['body', '2..3', 'part_a ?missing', '0..3 manufacturer_explicit_zero_qualified_relaxed'],
  ['body', '', 'part_a', '1..1 base_generic_tagpool_qualified_1_1'],
  ['body', '', 'part_a ?missing', '0..1 base_generic'],
  ['body', '0..0', 'part_a', '0..0 manufacturer_explicit'],
  ['body_acc', '', 'part_a', '0..1 base_generic'],
  ['firmware', '1..1', 'part_a', '0..1 manufacturer_explicit'],
])('a slot %s with the rule "%s" and the part %s is counted %s', (slot, rule, part, expected) => {
  expect(countOf(slot, rule, { [slot]: [part] })).toBe(expected);
});

test.each([
  // Parts may stand before those whose tags they need.
  ['jak_sg', 'part_barrel_01_a comp_05_legendary part_barrel_01', 'legendary licensed barrel_01'],
  ['jak_sg', 'comp_05_legendary part_barrel_01_a', 'legendary'],
  // A part adds its tags although it excludes them, but not against one that came first.
  ['jak_sg', 'comp_05_legendary part_mag_02 part_scope_01', 'legendary drum'],
  ['jak_sg', 'comp_05_legendary_boom', 'legendary uni_boom'],
])('%s with %s puts %s into play', (root, picks, tags) => {
  expect([...rulesOf(root, picks).tagPool].sort()).toEqual(tags.split(' ').sort());
});

test('a composition caps tags over those of its base', () => {
  expect(rulesOf('jak_sg', 'comp_05_legendary_boom').partTagMaxRules).toEqual([
    { tags: ['licensed'], max: 1, sourceComp: 'comp_05_legendary_boom' },
  ]);
});

test('compositions based on each other end the search for rules', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const data = gameDataOf({
    odd: { number: 1, compositions: { comp_a: { base: 'odd.comp_b' }, comp_b: { base: 'odd.comp_a' } } },
  });
  expect(getSelectedCompRules(data, data.rootDefinitions[0]!, ['comp_a'])?.partCounts.size).toBe(0);
  expect(warn.mock.calls.flat().join()).toContain('Circular reference detected for compKey');
  warn.mockRestore();
});

test('rules are worked out once for the same picks, and anew for new game data', () => {
  const rules = rulesOf('jak_sg', 'comp_05_legendary part_body');
  expect(rulesOf('jak_sg', 'comp_05_legendary part_body')).toBe(rules);
  const reloaded = gameDataOf({
    ...SAMPLE,
    jak_sg: { ...SAMPLE.jak_sg!, parts: { body: ['part_body_new'] } },
  });
  const root = reloaded.rootDefinitions.find(({ key }) => key === 'jak_sg')!;
  const anew = getSelectedCompRules(reloaded, root, ['comp_05_legendary', 'part_body']);
  expect([...(anew?.slotConstraints.get('body')?.allowedParts ?? [])]).toEqual(['part_body_new']);
});

test('without a composition there are no rules', () => {
  expect(getSelectedCompRules(sampleData, sampleRoot('jak_sg'), ['part_body'])).toBeNull();
  expect(getSelectedCompRules(sampleData, sampleRoot('jak_sg'), [])).toBeNull();
});
