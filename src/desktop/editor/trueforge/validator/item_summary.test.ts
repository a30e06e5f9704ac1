import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { gameDataOf, lineOf, SAMPLE, sampleData } from '../rules/fixture';
import {
  getOrValidateSerialResult,
  getReorderedSerialForFailOrder,
  getValidatorValidStatus,
} from './item_results';
import {
  getValidatorDerivedString,
  getValidatorEnhancementCorePart,
  getValidatorSearchText,
  getValidatorShieldBodyPart,
  getValidatorWeaponBarrelPart,
} from './item_summary';

const SOUND = lineOf('jak_sg', 'comp_05_legendary part_body part_barrel_01 part_mag_01 weapon:part_fire');
const MIXED_UP = lineOf('jak_sg', 'part_body comp_05_legendary part_barrel_01 part_mag_01 weapon:part_fire');

test.each([
  [SOUND, 'Valid', null],
  [MIXED_UP, 'Reorder to make vuzed', SOUND],
  ['9, 0, 1, 50| 2, 7|| {99}|', 'Invalid', null],
  ['', 'Invalid', null],
])('%s is marked %s', (line, status, reordered) => {
  expect(getValidatorValidStatus(sampleData, line)).toBe(status);
  expect(getReorderedSerialForFailOrder(sampleData, line)).toBe(reordered);
});

test('an item is checked once, and anew when other game data are loaded or it may be modded', () => {
  const result = getOrValidateSerialResult(sampleData, SOUND);
  expect(getOrValidateSerialResult(sampleData, ` ${SOUND}\n`)).toBe(result);
  expect(getOrValidateSerialResult(sampleData, SOUND, { moddedRelaxedValidation: true })).not.toBe(result);
  const { jak_sg, ...others } = SAMPLE;
  expect(getValidatorValidStatus(gameDataOf(others), SOUND)).toBe('Invalid');
  expect(getValidatorValidStatus(null, SOUND)).toBe('Invalid');
  expect(getValidatorValidStatus(gameDataOf({ ...others, jak_sg: jak_sg! }), SOUND)).toBe('Valid');
});

test.each([
  ['jak_sg', 'comp_05_legendary_papertiger part_barrel_01_papertiger', getValidatorWeaponBarrelPart],
  ['dad_shield', 'comp_05_legendary_overswarm part_body_energy_overswarm', getValidatorShieldBodyPart],
  ['atl_enhancement', 'comp_05_legendary_ducttape part_core_ducttape', getValidatorEnhancementCorePart],
])('a unique %s with %s is told by its special part', (root, parts, specialPart) => {
  const data = sampleRecord();
  const line = lineOf(root, parts, data);
  const [, name = 'no name'] = /^(\w+ \w+) \(part_/.exec(specialPart(data, line).name) ?? [];
  expect(parts.endsWith(name.toLowerCase().replace(' ', ''))).toBe(true);
  expect(getValidatorDerivedString(data, line)).toContain(name);
  expect(getValidatorSearchText(data, line)).toContain(name.toLowerCase());
});
