import { expect, test } from 'vitest';
import { makeMiCrossPartRef, makeMiMissingPartRef } from '../modded/part_refs';
import { sampleData, sampleRoot } from '../rules/fixture';
import { builtLine, mergeModdedDecodedViewUiIntoHumanSerialText } from './built_line';

const PLAIN = { level: '70', seed: '1234', firmwareLock: false, buyback: false, skin: null };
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

test.each([
  ['255, 0, 1, 50| 10, 1| 2, 9|| {1} {2}|', '255, 0, 1, 60| 9, 1| 2, 77|| {1} {2}| "c", 5|'],
  [
    '255,0,1,50|| {3:4} {3:5} "key"| "c", 1| "c" "Old"|',
    '255, 0, 1, 60| 9, 1| 2, 77|| {3:[4 5]} "key"| "c", 5|',
  ],
  ['255, 0, 1, 50| 2, 9|| {61} "c", 007|', '255, 0, 1, 60| 9, 1| 2, 77|| {61}| "c", 5|'],
  ['255, 0, 1, 50| "x", 1| 2, 9|| {1}|', '255, 0, 1, 60| 9, 1| 2, 77|| {1}| "c", 5|'],
  ['255, 0, 1, 50| 2, 9|| "a" "b"|', '255, 0, 1, 60| 9, 1| 2, 77|| "a" "b"| "c", 5|'],
  ['"JAK_SG", 0, 1, 50| 2, 9|| {1}|', '"JAK_SG", 0, 1, 50| 2, 9|| {1}| "c", 5|'],
])('a pasted line takes the fields: %s', (pasted, line) => {
  const fields = { level: '60', seed: '77', firmwareLock: true, buyback: false, skin: 5 };
  expect(mergeModdedDecodedViewUiIntoHumanSerialText(pasted, fields)).toBe(line);
});
