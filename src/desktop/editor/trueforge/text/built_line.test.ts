/*
 * Checks whole item-code lines that builtLine writes from picks on sample roots, with no given
 * item, so that each line is built from the fields and parts alone.
 */
import { expect, test } from 'vitest';
import { makeMiCrossPartRef, makeMiMissingPartRef } from '../modded/part_refs';
import { sampleData, sampleRoot } from '../rules/fixture';
import { builtLine } from './built_line';

const PLAIN = { level: '70', seed: '1234', firmwareLock: false, buyback: false, skin: null };
/**
 * 'no_such_part' leaves no token, so six keys give five. The order picked isn't the order written:
 * slots decide, and the modded line then joins {1:3} {1:4} to {1:[3 4]}.
 */
const KEYS = ['part_fire', 'part_cryo', 'part_barrel_01', 'no_such_part', 'comp_01_common', 'part_body'];

test.each([
  [false, PLAIN, '9, 0, 1, 70| 2, 1234|| {1} {5} {7} {1:3} {1:4}|'],
  [
    true,
    { ...PLAIN, firmwareLock: true, buyback: true, skin: 'Mat"1' },
    '9, 0, 1, 70| 9, 1| 10, 1| 2, 1234|| {1} {5} {7} {1:[3 4]}| "c", "Mat\\"1"|',
  ],
])('picks are written slot by slot (modded: %s)', (isModded, fields, line) => {
  expect(builtLine(sampleData, sampleRoot('jak_sg'), { keys: KEYS, isModded }, fields)).toBe(line);
});

test('the quantity of a first tier counts up its tiers, and a skin is never a part', () => {
  // A quantity of 3 on tier 1 gives {4} {5} {6}, while a raw token is simply repeated.
  const lines = [
    {
      tableName: 'passive_points',
      partKey: makeMiCrossPartRef('classmod_siren', 'passive_glow_tier_1'),
      qty: 3,
    },
    { tableName: '_mi_does_not_exist', partKey: makeMiMissingPartRef('"Cosmetics_Weapon_Mat01"'), qty: 1 },
    { tableName: '_mi_does_not_exist', partKey: makeMiMissingPartRef('{12:34}'), qty: 2 },
  ];
  expect(
    builtLine(sampleData, sampleRoot('classmod_siren'), { keys: [], lines, isModded: true }, PLAIN),
  ).toBe('254, 0, 1, 70| 2, 1234|| {4} {5} {6} {12:[34 34]}|');
});
