import { describe, expect, test } from 'vitest';
import { lineOf, sampleData } from '../rules/fixture';
import { SERIAL_VALIDATION_CLASS } from './outcome';
import { validateSerialCore } from './validate_serial';

const { PASS_ALL, FAIL_ORDER, FAIL_TAG_DEPS, HARD_FAIL, MODDED_BUILD } = SERIAL_VALIDATION_CLASS;

const SHOTGUN = 'comp_05_legendary part_body part_barrel_01';
const REST = 'part_mag_01 weapon:part_fire';

describe('a line is judged as an item of the game and as a modded one', () => {
  test.each([
    ['sound', 'jak_sg', `${SHOTGUN} part_barrel_01_a ${REST}`, PASS_ALL, PASS_ALL, true],
    [
      'out of order',
      'jak_sg',
      `comp_05_legendary part_barrel_01 part_body ${REST}`,
      FAIL_ORDER,
      MODDED_BUILD,
      true,
    ],
    ['missing a tag', 'jak_sg', `${SHOTGUN} part_barrel_02_a ${REST}`, FAIL_TAG_DEPS, MODDED_BUILD, true],
    [
      'over a tag cap',
      'jak_sg',
      `comp_05_legendary part_body_b part_barrel_01 part_barrel_01_a part_barrel_01_b ${REST}`,
      FAIL_TAG_DEPS,
      MODDED_BUILD,
      true,
    ],
    [
      'with a borrowed part',
      'jak_sg',
      `${SHOTGUN} ${REST} ted_ps:part_ted_body`,
      HARD_FAIL,
      MODDED_BUILD,
      true,
    ],
    ['with an unknown part', 'jak_sg', `${SHOTGUN} ${REST} {99}`, HARD_FAIL, HARD_FAIL, false],
    ['without a composition', 'jak_sg', `part_body part_barrel_01 ${REST}`, HARD_FAIL, HARD_FAIL, false],
    ['with a part twice', 'jak_sg', `${SHOTGUN} part_body ${REST}`, HARD_FAIL, HARD_FAIL, false],
    [
      'with two parts that exclude each other',
      'jak_sg',
      `${SHOTGUN} part_mag_02 part_scope_01 weapon:part_fire`,
      HARD_FAIL,
      HARD_FAIL,
      false,
    ],
    ['with an empty slot', 'jak_sg', `${SHOTGUN} part_mag_01`, HARD_FAIL, HARD_FAIL, false],
    ['with a full slot', 'jak_sg', `${SHOTGUN} part_barrel_02 ${REST}`, HARD_FAIL, HARD_FAIL, false],
    ['without parts', 'jak_sg', '{[]}', HARD_FAIL, HARD_FAIL, false],
    [
      'of a class mod with tiers in order',
      'classmod_siren',
      'comp_05_legendary leg_body_01 passive_glow_tier_1 passive_glow_tier_2',
      PASS_ALL,
      PASS_ALL,
      true,
    ],
    [
      'of a class mod without the first tier',
      'classmod_siren',
      'comp_05_legendary leg_body_01 passive_glow_tier_2',
      FAIL_TAG_DEPS,
      MODDED_BUILD,
      true,
    ],
    [
      'of a repair kit with a generic part',
      'tor_repkit',
      'comp_05_legendary_kit part_body_kit repair_kit:part_payload_heal',
      PASS_ALL,
      PASS_ALL,
      true,
    ],
  ])('one %s', (_, root, parts, strict, relaxed, isLoadable) => {
    const line = lineOf(root, parts);
    const asGame = validateSerialCore(sampleData, line);
    const asModded = validateSerialCore(sampleData, line, { moddedRelaxedValidation: true });
    expect([asGame.details?.validationClass, asModded.details?.validationClass]).toEqual([strict, relaxed]);
    expect([asGame.valid, asModded.valid]).toEqual([strict === PASS_ALL, isLoadable]);
  });
});

test.each([
  // Flags, a second seed, bracket lists and the skin are the item's too.
  [
    '9, 0, 1, 50| 9, 1| 2, 7, 8|| {1:3} {2} {7} {5} {13}| "c" "Mat_Snow"|',
    '9, 0, 1, 50| 9, 1| 2, 7, 8|| {2} {5} {7} {13} {1:3}| "c", "Mat_Snow"|',
  ],
  ['"VLA_HW", 0, 1, 50|| {310:[2 3]} {1}| c, 70|', '"VLA_HW", 0, 1, 50|| {1} {310:[2 3]}| "c", 70|'],
])('%s gets its parts put in order', (line, reordered) => {
  const { details } = validateSerialCore(sampleData, line);
  expect(details?.reorderedSerial).toBe(reordered);
  expect(validateSerialCore(sampleData, reordered).valid).toBe(true);
});

test.each([
  ['9, 0, 1, 50', 'Invalid serial format. Decoded format should be'],
  ['9|', 'Invalid serial format.'],
  ['9, 0, 50| {1}|', 'Invalid header format.'],
  ['9,, 0, 1, 50| 2, 7|| "jak_sg.part_body"|', 'no part list found'],
])('%s cannot be read', (line, error) => {
  const result = validateSerialCore(sampleData, line);
  expect(result).toMatchObject({ valid: false, details: null });
  expect(result.error).toContain(error);
});

test.each([
  ['77, 0, 1, 50|| {1}|', 'Root serial 77 not found', { rootSerial: 77, level: 50 }],
  ['0x4D, 0, 1, 0x10|| {1}|', 'Root serial 77 not found', { rootSerial: 77, level: 16 }],
  ['"JAK, SG", 0, 1, 50|| {1}|', 'Root key "JAK, SG" not found', { rootSerialKey: 'JAK, SG' }],
])('%s tells the item type that is unknown', (line, error, details) => {
  const result = validateSerialCore(sampleData, line, { index: 4 });
  expect(result).toMatchObject({ index: 4, valid: false, error, details: { ...details, rootKey: '' } });
});

/** The parts of a line in short: place, type that lends it, key. */
function partsOf(line: string): string[] {
  const { details } = validateSerialCore(sampleData, line, { includePartDetails: true });
  return (details?.validatedParts ?? []).map(
    ({ index, foundInRoot, partKey, rawPatternText }) =>
      `${index} ${foundInRoot ? `${foundInRoot}.${partKey}` : rawPatternText}`,
  );
}

test.each([
  ['{5} {x} "any.PART_barrel_01"', '1 jak_sg.part_body', '3 jak_sg.part_barrel_01', '2 {x}'],
  [
    '{[5 7]} {1:[3]} {1:[]} {1:[3, 99]}',
    '1 jak_sg.part_body',
    '2 jak_sg.part_barrel_01',
    '3 weapon.part_fire',
    '4 weapon.part_fire',
    '5 {1:[3, 99]}',
  ],
  ['{0xD} {0x1:0x3}', '1 jak_sg.part_mag_01', '2 weapon.part_fire'],
  ['{5}| "c", 7| {x:5} {:5}', '1 jak_sg.part_body', '2 {x:5}', '3 {:5}'],
])('%s names its parts', (list, ...parts) => {
  expect(partsOf(`9, 0, 1, 50|| ${list}|`)).toEqual(parts);
});
