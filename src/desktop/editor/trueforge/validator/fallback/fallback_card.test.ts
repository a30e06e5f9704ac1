// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { lineOf, sampleData } from '../../rules/fixture';
import { fallbackCard } from './fallback_card';

const gun = (parts: string) => lineOf('jak_sg', `comp_05_legendary ${parts} part_mag_01 weapon:part_fire`);

test.each([
  // The order of parts is not judged.
  [gun('part_barrel_01 part_body'), '✓ VUZED', 'Elements: Fire'],
  [
    gun('part_body part_barrel_01 {77:1}'),
    '✗ MODDED',
    'Part 4: Invalid base comp format {77:1} - root serial 77 does not exist',
  ],
  [gun('part_body part_barrel_01 {<b>}'), '✗ MODDED', 'Part 4: Invalid serial number "<b>"'],
  [gun('part_body part_barrel_01 {77:[1]}'), '✗ MODDED', 'Part 4[0]: '],
  [
    gun('part_body part_barrel_01 part_barrel_02_a'),
    '✗ MODDED',
    '(barrel_acc): Missing dependencies: barrel_02',
  ],
  [gun('part_body part_barrel_01 part_barrel_02'), '✗ MODDED', 'Exceeds maximum count for barrel: found 2'],
  [
    gun('part_body part_barrel_01 heavy_weapon_gadget:part_firmware_heavy'),
    '✗ MODDED',
    '(wrong root - expected 9)',
  ],
  [gun('comp_05_legendary_boom part_body part_barrel_01'), '✗ MODDED', 'Debug Info:'],
  ['77, 0, 1, 50|| {1}|', '✗ MODDED', 'Root not found - cannot validate'],
  ['9'.repeat(150), '✗ Decode Error', `Got: ${'9'.repeat(100)}...`],
])('%s is %s: %s', (line, verdict, reason) => {
  const text = fallbackCard(sampleData, line).textContent;
  expect(text.startsWith(verdict)).toBe(true);
  expect(text).toContain(reason);
});
