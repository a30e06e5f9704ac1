import { expect, it } from 'vitest';
import { parseYaml } from '../../../yaml/yaml_document';
import { type FieldType, getCurrentValue } from './current_values';

const TWICE = 'state: {experience: [~, {type: Character, level: 3, points: 0}, {type: Character, level: 9}]}';

it.each<[string, FieldType, unknown]>([
  [TWICE, 'characterLevel', 3],
  [TWICE, 'characterXp', 0],
  [TWICE, 'specializationLevel', null],
  ['state: {experience: {type: Character, level: 3}}', 'characterLevel', null],
  ['state: {currencies: {cash: 0}}', 'cash', null],
  ['state: {currencies: {eridium: 9007199254740993}}', 'eridium', 9007199254740993n],
  ["state: {ammo: {smg: '12'}}", 'ammo', '12'],
  ['globals: {vault_hunter_level: 2, highest_unlocked_vault_hunter_level: 5}', 'uvhmCurrent', 2],
  ['globals: {mayhem_level: 0}', 'mayhemCurrent', 0],
  ['state: {highest_unlocked_mayhem_level: 5}', 'mayhemHighestUnlocked', 5],
  [
    'state: {highest_unlocked_mayhem_level: 5}\nglobals: {highest_unlocked_mayhem_level: 0}',
    'mayhemHighestUnlocked',
    0,
  ],
  ['just a text', 'cash', null],
])('in %s the %s is %s', (text, field, value) => {
  expect(getCurrentValue(parseYaml(text), field, 'smg')).toBe(value);
});
