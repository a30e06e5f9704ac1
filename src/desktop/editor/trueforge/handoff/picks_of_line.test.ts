import { describe, expect, test } from 'vitest';
import { gameDataOf, lineOf, sampleData } from '../rules/fixture';
import { builtLine } from '../text/built_line';
import { getOrValidateSerialResult } from '../validator/item_results';
import { type LoadedItem, moddedItemOf, picksOfText, strictItemOf } from './picks_of_line';

const FIELDS = { level: '50', seed: '7', firmwareLock: false, buyback: false, skin: null };

function written(item: LoadedItem | string, data = sampleData): string {
  if (typeof item === 'string') return item;
  const { root, keys = [], lines } = item;
  return builtLine(data, root, { keys, lines, isModded: Boolean(lines) }, FIELDS);
}

const line = (type: number, parts: string) => `${type}, 0, 1, 50| 2, 7|| ${parts}|`;

describe('the Modded builder writes an item as it came', () => {
  test.each([
    ['parts out of order', line(9, '{7} {1} {5}')],
    ['parts of other item types', line(9, '{1} {12:[2 3]} {246:2}')],
    ['unknown tokens in their places', line(9, '{1} {999} {5} "no_such_part" {7}')],
    ['a list of which some parts are unknown', line(9, '{1} {1:[3 900 4 901]}')],
    ['a run of passive tiers', line(254, '{1} {4} {5} {6} {7}')],
    ['parts by their keys', line(9, '{1} "ted_ps.part_barrel_01" "part_fire" {7}')],
    ['copies of a first tier', line(254, '{1} {4} {4} {4}')],
    ['more copies than one line holds', line(9, `{1}${' {5}'.repeat(120)}`)],
  ])('%s', (_, given) => {
    expect(written(moddedItemOf(sampleData, given))).toBe(given);
  });

  test('a shared part that a shield writes as its own', () => {
    const data = gameDataOf({
      armor_shield: { number: 237, parts: { body: ['part_a'] } },
      shield: { number: 246, parts: { body: ['part_b', 'part_c'] } },
    });
    expect(written(moddedItemOf(data, line(237, '{1} {2}')), data)).toBe(line(237, '{1} {2}'));
  });

  test('two parts with one key', () => {
    const data = gameDataOf({
      mod: { number: 5, parts: { stat_group1: ['stat_a'], stat_group2: ['stat_a'] } },
    });
    expect(written(moddedItemOf(data, line(5, '{2} {1}')), data)).toBe(line(5, '{2} {1}'));
  });
});

test('parts go to the slots of their kind, whoever made them', () => {
  const given = lineOf('jak_sg', 'shield:part_aug_nova {999} ted_ps:part_ted_barrel comp_01_common');
  const { lines } = moddedItemOf(sampleData, given) as LoadedItem;
  expect(lines?.map(({ tableName }) => tableName)).toEqual([
    'inv_comp',
    'barrel',
    '_mi_cross_manufacturer',
    '_mi_does_not_exist',
  ]);
});

const SOUND = lineOf('ted_ps', 'comp_01_common part_ted_body part_ted_barrel');
const OUT_OF_ORDER = lineOf('ted_ps', 'comp_01_common part_ted_barrel part_ted_body');
const REPEATED = lineOf('classmod_siren', 'comp_05_legendary leg_body_02 passive_glow_tier_1');
const BROKEN = lineOf('ted_ps', 'comp_01_common part_ted_body {999}');

test.each([
  ['a sound item', SOUND, '', SOUND],
  ['an item out of order', OUT_OF_ORDER, '', SOUND],
  [
    'one that the user broke while reordering',
    OUT_OF_ORDER,
    BROKEN,
    'Re-validation failed — cannot push to builder.',
  ],
  ['a broken item', BROKEN, '', 'Cannot push: balance fail or prerequisite failures.'],
  // No order cures it, and nothing of it may be left out.
  ['a skill point too many', REPEATED, '', 'Cannot push: balance fail or prerequisite failures.'],
])('the builder for items of the game and %s', (_, given, edited, outcome) => {
  expect(written(strictItemOf(sampleData, getOrValidateSerialResult(sampleData, given), edited))).toBe(
    outcome,
  );
});

test('a text gives the picks of each root that it names with known parts', () => {
  const text = [line(9, '{2}'), line(777, '{1}'), line(12, '{999}'), line(9, '{1} {1:[3 4]} {999}')].join(
    '\n',
  );
  expect(picksOfText(sampleData, text)).toEqual({
    picks: new Map([['jak_sg', new Set(['comp_01_common', 'part_fire', 'part_cryo'])]]),
    unknown: ['{999}', '{999}'],
  });
});
