import { expect, it } from 'vitest';
import { updateSerialLevel } from '../../src/desktop/editor/serial/level';
import { findSerials } from '../../src/shared/serial_text';
import { REFUSED_SERIAL, sampleSave } from '../sample_data/saves';
import { decodeSerial, encodeSerial } from './serial_format';

it.each([
  [
    '8, 0, 1, 50| 2, 306|| {5} {8:3} {234:[31 3]}| "c", 70|',
    '@Ugb>1LfC)wpA_O=90(p!;GXu2r!~l&6^_Cz&oQWWP;}n2^@c{',
  ],
])('writes the known serial of %s', (line, serial) => {
  expect(encodeSerial(line)).toBe(serial);
});

it.each([
  '8, 0, 1, 0| 2, 306|| {5}|',
  '65535, 0, 1, 50|| {1}|',
  '"JAK_SG", 0, 1, 50| 2, 7|| {5} "JAK_SG.part_barrel_01" {9:[1 2 2]}| "c", "Cosmetics_Weapon_Mat43_Snowfall"|',
  '259, 0, 1, 70| 9, 1| 10, 1| 2, 4096|| {1} "Ünï|code"|',
])('gives back %s, also after its level was changed', (line) => {
  const serial = encodeSerial(line);
  expect(serial).toMatch(/^@Ug[^\s"'|]+$/);
  expect(decodeSerial(serial)).toBe(line);
  for (const level of [1, 50, 300])
    expect(decodeSerial(updateSerialLevel(serial, level))).toBe(line.replace(/, \d+\|/, `, ${level}|`));
});

it('refuses what is no line and no serial', () => {
  for (const text of ['', '50|', 'hello {1}', '8, 0, 1, {5}|']) expect(() => encodeSerial(text)).toThrow();
  for (const text of ['', '@Ug', '@UH4g@uVC0y31O', 'hello']) expect(() => decodeSerial(text)).toThrow();
});

it('reads every serial of a save but the damaged one, also after its level was changed in place', () => {
  const serials = [...new Set(findSerials(sampleSave()))];
  expect(serials.length).toBeGreaterThan(50);
  for (const serial of serials) {
    if (serial === REFUSED_SERIAL) {
      expect(() => decodeSerial(serial)).toThrow();
      continue;
    }
    const line = decodeSerial(serial);
    expect(encodeSerial(line)).toBe(serial);
    expect(decodeSerial(updateSerialLevel(serial, 37))).toBe(line.replace(/, \d+\|/, ', 37|'));
  }
});
