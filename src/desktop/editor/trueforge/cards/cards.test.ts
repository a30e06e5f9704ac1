/*
 * Tests the card modules against sample game data: which parts a slot gathers, shows or hides,
 * what its header says, which picks stop fitting and which slots an item still needs. Many cases
 * go through modelOf, which turns a root key and a string of picks into a slot model that
 * slotOffer, shownTables and buildProgress then read. One test closes the loop: follow keeps
 * picking what a card asks for until nothing is needed, then hands the built line to the
 * validator.
 */
import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { entriesOf } from '../../gamedata/index';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { refusalOfPick, toggled } from '../builder/pick_rules';
import { makeMiCrossPartRef } from '../modded/part_refs';
import { getRootsInBuilderDisplayOrder } from '../roots/root_order';
import { gameDataOf, SAMPLE, sampleData, sampleRoot } from '../rules/fixture';
import { builtLine, tokensOfPicks } from '../text/built_line';
import { validateSerialCore } from '../validator/validate_serial';
import { gradeRulesOf, partCountText } from './base_compositions';
import { buildProgress } from './build_progress';
import { buildSlotModel, type Draft, shownTables } from './slot_model';
import { countText, hiddenLabel, slotOffer } from './slot_offer';

/**
 * Picks come as one string split at spaces; filter(Boolean) turns '' into no picks instead of one
 * empty key. The root is looked up in the same data that the model gets, so a case with a changed
 * record stays consistent. rest is spread last and so overrides the defaults above it.
 */
function modelOf(rootKey: string, picks: string, rest: Partial<Draft> = {}) {
  const data = rest.data ?? sampleData;
  const root = sampleRoot(rootKey, data);
  return buildSlotModel({
    data,
    root,
    picks: picks.split(' ').filter(Boolean),
    isModded: false,
    isSimple: true,
    ...rest,
  });
}

/**
 * The default makes a table that the model lacks read as '', just like an empty one.
 */
const keysOf = (parts: readonly { key: string }[] = []) => parts.map(({ key }) => key).join(' ');

// The columns are root, picks, table, modded and the keys expected, whose order counts because
// they are joined into one string. vla_shield shows what a composition opens: its primary_augment
// is empty without one and holds three parts with comp_05_legendary_wall. In modded mode
// tor_shield gathers its augments with no composition at all.
test.each([
  ['jak_sg', '', 'body_ele', false, 'part_fire part_cryo'],
  ['jak_sg', '', 'firmware', false, ''],
  ['jak_sg', '', 'firmware', true, 'part_firmware_airstrike part_firmware_gadget_ahoy'],
  ['weapon', '', 'pearl_elem', false, 'part_pearl_fire'],
  ['vla_hw', '', 'body_ele', false, 'part_hw_fire part_fire part_cryo'],
  ['vla_shield', '', 'primary_augment', false, ''],
  [
    'vla_shield',
    'comp_05_legendary_wall',
    'primary_augment',
    false,
    'part_aug_spike part_aug_nova part_aug_energy',
  ],
  ['tor_shield', '', 'primary_augment', true, 'part_aug_blast part_aug_spike part_aug_nova part_aug_energy'],
  ['tor_repkit', 'comp_05_legendary_kit', 'payload', false, 'part_payload_heal part_payload_regen'],
  // A pick can be taken back when the composition that opened its slot has gone.
  ['tor_repkit', 'part_payload_heal', 'payload', false, 'part_payload_heal'],
])('%s with [%s] gathers its %s parts (modded: %s)', (rootKey, picks, table, isModded, keys) => {
  expect(keysOf(modelOf(rootKey, picks, { isModded }).tables.get(table))).toBe(keys);
});

// The last two columns are the keys still shown and the label for those hidden. The reasons in the
// label follow the picks: after part_mag_02 both scopes are hidden for mixed reasons, and adding
// part_barrel_02 brings part_scope_02 back, so that the label for the one left names exclusion
// alone.
test.each([
  [
    'comp_05_legendary part_barrel_01',
    'barrel_acc',
    'part_barrel_01_a part_barrel_01_b',
    '1 part(s) hidden - Missing dependency tags',
  ],
  ['comp_05_legendary part_mag_02', 'scope', '', '2 part(s) hidden - Missing dependency tags or excluded'],
  [
    'comp_05_legendary part_barrel_02 part_mag_02',
    'scope',
    'part_scope_02',
    '1 part(s) hidden - Excluded by selected parts',
  ],
  // A later slot takes nothing from an earlier one; a part of another rarity goes without a word.
  ['comp_05_legendary part_scope_01', 'magazine', 'part_mag_01 part_mag_02', ''],
  // A part that no longer fits stays, so that it can be taken back.
  [
    'comp_05_legendary part_barrel_02 part_barrel_01_a',
    'barrel_acc',
    'part_barrel_01_a part_barrel_02_a',
    '1 part(s) hidden - Missing dependency tags',
  ],
  [
    'comp_05_legendary part_barrel_02',
    'barrel',
    'part_barrel_02',
    '1 part(s) hidden - Missing dependency tags',
  ],
  ['comp_01_common', 'inv_comp', 'comp_01_common', ''],
  ['comp_05_legendary', 'body_ele', 'part_fire part_cryo', ''],
  ['comp_05_legendary', 'firmware', 'part_firmware_airstrike part_firmware_gadget_ahoy', ''],
])('after %s the slot %s shows [%s]', (picks, table, keys, label) => {
  const { shown, hidden } = slotOffer(modelOf('jak_sg', picks), table);
  expect([keysOf(shown), hidden.length ? hiddenLabel(hidden) : '']).toEqual([keys, label]);
});

// Three kinds of header: with no composition the count is only assumed, with one it is either a
// range such as 0-2 or a single number such as 0.
test.each([
  ['', 'barrel', '[Count: Unknown (assumed 1-1)]'],
  ['comp_01_common', 'barrel_acc', '[Count: 0-2]'],
  ['comp_01_common', 'body_ele', '[Count: 0]'],
])('after [%s] the header of %s says %s', (picks, table, text) => {
  expect(countText(slotOffer(modelOf('jak_sg', picks), table))).toBe(text);
});

test('a class mod with a composition offers no passives of the generic mod, and none that it already has', () => {
  // Gives the generic class mod a passive of its own, so that the test can tell the generic mod's
  // parts from those of classmod_siren.
  const classmod = { ...SAMPLE.classmod!, parts: { passive_points: ['passive_other'] } };
  const data = gameDataOf({ ...SAMPLE, classmod });
  const offered = (picks: string) =>
    keysOf(slotOffer(modelOf('classmod_siren', picks, { data }), 'passive_points').shown);
  // This must hold first: it proves that passive_other is gathered at all, so its absence in the
  // next check is the composition's doing.
  expect(offered('')).toContain('passive_other');
  expect(offered('comp_05_legendary')).toBe('passive_glow_tier_1 passive_burn_tier_1');
  // This body brings the first point of a skill, whenever it is picked.
  expect(offered('passive_burn_tier_1 comp_05_legendary leg_body_02')).toBe(
    'passive_glow_tier_2 passive_burn_tier_1',
  );
});

test('a slot that the root does not name is listed when the item needs it', () => {
  const listed = (picks: string) => {
    const model = modelOf('jak_sg', picks);
    // Only the last two tables are compared. The needed map comes from the same model, and it is
    // what brings pearl_elem and pearl_stat into the list for comp_06_pearl_queen.
    return shownTables(model, buildProgress(model).needed).slice(-2);
  };
  expect(listed('comp_05_legendary')).toEqual(['body_ele', 'firmware']);
  expect(listed('comp_06_pearl_queen')).toEqual(['pearl_elem', 'pearl_stat']);
});

// Each expected row is a slot, a part key and a piece of the issue. The first case is a set of
// picks that fit together and must give no misfits. When two magazines are picked where fewer are
// allowed, both are reported, not just the later one.
test.each([
  ['comp_05_legendary part_mag_02 part_barrel_02 part_scope_02', []],
  // A pick for an earlier slot, or another composition, makes a part fail that was sound.
  ['comp_05_legendary part_scope_01 part_mag_02', [['scope', 'part_scope_01', 'Excludes tags in pool']]],
  ['part_fire comp_01_common', [['body_ele', 'part_fire', 'Not in allowed parts']]],
  [
    'comp_01_common part_mag_01 part_mag_02',
    ['part_mag_01', 'part_mag_02'].map((key) => ['magazine', key, 'Exceeds maximum count']),
  ],
])('after %s these picks do not fit: %j', (picks, expected) => {
  // Flattens the map of maps into one row for each failing part, in the shape of the expected
  // rows.
  const misfits = [...buildProgress(modelOf('jak_sg', picks)).misfits].flatMap(([slot, parts]) =>
    [...parts].map(([key, issue]) => [slot, key, issue]),
  );
  expect(misfits).toEqual(expected.map(([slot, key, issue]) => [slot, key, expect.stringContaining(issue!)]));
});

test.each([
  ['vla_shield', 'part_aug_energy', '{248:2}'],
  ['vla_hw', 'part_fire', '{1:3}'],
])('%s writes the %s that its card shows, not that of an earlier root', (rootKey, key, token) => {
  const armor_shield = {
    number: 237,
    parts: { primary_augment: ['part_aug_energy'], element: ['part_fire'] },
  };
  // armor_shield goes in ahead of the sample roots and lists both keys, so a lookup that took the
  // first root with a matching key would write 237 into the token.
  const data = gameDataOf({ armor_shield, ...SAMPLE });
  expect(tokensOfPicks(data, sampleRoot(rootKey, data), [key])).toEqual([token]);
});

test('a loaded part that has a namesake on the item’s own root shows as picked, fills its slot and can leave', () => {
  // ted_ps is a copy of jak_sg with its own number and its own part_fire, while the pick below
  // refers to the part_fire of weapon. The two share a key but are different parts.
  const data = gameDataOf({
    ...SAMPLE,
    ted_ps: { ...SAMPLE.jak_sg!, number: 12, parts: { body_ele: ['part_fire'] } },
  });
  const picks = ['comp_05_legendary', makeMiCrossPartRef('weapon', 'part_fire')];
  const model = modelOf('ted_ps', picks.join(' '), { data });
  const picked = new Set(picks);
  // Both namesakes are shown, the root's own and the picked one from weapon.
  expect(keysOf(slotOffer(model, 'body_ele').shown)).toBe('part_fire part_fire');
  // The picked reference counts towards body_ele, so a further element is refused as one too many.
  expect(refusalOfPick({ ...model, picked, partKey: 'part_cryo', slot: 'body_ele' })).toContain(
    'more than 1',
  );
  // Toggling by the bare key takes the cross-part reference out instead of adding a second
  // part_fire beside it.
  expect([...toggled(picked, 'part_fire')]).toEqual(['comp_05_legendary']);
});

/**
 * What a line needs besides its root and picks. It stays fixed, so the outcome of follow depends
 * on the picks alone.
 */
const FIELDS = { level: '50', seed: '5', firmwareLock: false, buyback: false, skin: null };

/** Clicks the first part of the first slot that the card asks for, until it asks for none. Answers what went wrong. */
function follow(data: GameDataRecord, root: RootDefinition, picks: readonly string[]): string | null {
  const model = buildSlotModel({ data, root, picks, isModded: false, isSimple: true });
  const { needed } = buildProgress(model);
  // The recursion ends here once nothing is needed. null stands for success, so a validator
  // failure without a message still has to answer some text.
  if (!needed.size) {
    const { valid, error } = validateSerialCore(
      data,
      builtLine(data, root, { keys: picks, isModded: false }, FIELDS),
    );
    return valid ? null : (error ?? 'invalid');
  }
  // needed is keyed by normalized slot names and shownTables lists table names, so each table is
  // normalized before it is looked up.
  const slot = shownTables(model, needed).find((table) => needed.has(normalizeDepTableName(table))) ?? '';
  const picked = new Set(picks);
  // Skipping what is already picked keeps the walk moving: without it the same part could be
  // chosen again and again while the slot stays unfilled.
  const part = slotOffer(model, slot).shown.find(
    ({ key }) => !picked.has(key) && !refusalOfPick({ data, root, picked, partKey: key, slot }),
  );
  return part ? follow(data, root, [...picks, part.key]) : `nothing offered for ${[...needed.keys()]}`;
}

test('from any composition, what the card asks for and offers leads to an item that the validator passes', () => {
  const data = sampleRecord();
  const stuck = getRootsInBuilderDisplayOrder(data, { isSimple: true }).flatMap((root) =>
    (entriesOf(root).slots.get('inv_comp') ?? []).flatMap(({ key }) => {
      // Each walk starts from the composition alone. Failures are collected as root, composition
      // and reason, so one run names all that get stuck instead of stopping at the first.
      const problem = follow(data, root, [key]);
      return problem ? [`${root.key}.${key}: ${problem}`] : [];
    }),
  );
  expect(stuck).toEqual([]);
});

test('the rules panel finds the counts of plain grades on the base composition, or on the generic root', () => {
  const data = gameDataOf({ ...SAMPLE, jak_grenade_gadget: { number: 400, type: 'Grenade_Gadget' } });
  const counts = (rootKey: string) =>
    gradeRulesOf(data, sampleRoot(rootKey, data)).map(({ compKey, rules }) =>
      [compKey, ...rules.map(({ count }) => partCountText(count))].filter(Boolean),
    );
  expect(counts('jak_sg')).toEqual([
    ['comp_01_common', 'Part Count: 0 - 2', 'Part Count: 0 (Disabled)'],
    ['comp_05_legendary', 'Part Count: 0 - 2'],
  ]);
  // This root is added above without any parts, so the composition and count listed here come from
  // the generic root.
  expect(counts('jak_grenade_gadget')).toEqual([['comp_05_legendary', 'Part Count: 0 (Disabled)']]);
});
