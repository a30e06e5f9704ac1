import { describe, expect, it } from 'vitest';
import { bytesToCustomB85, customBase85Decode } from './base85';
import { encodeVarintChunks, LEVEL_PREFIX, parseVarintChunks, updateSerialLevel } from './level';

const hex = (text: string) => Uint8Array.from(text.match(/../g) ?? [], (byte) => Number.parseInt(byte, 16));

describe('Base85', () => {
  it.each([
    ['616263', 'VPaz'],
    ['ffffffff', '|NsC0'],
    ['00', '00'],
    ['ffffff', '|Ns9'],
    ['0102030405', '0RjUA1p'],
    ['', ''],
  ])('writes and reads the bytes %s as %s', (bytes, text) => {
    expect(bytesToCustomB85(hex(bytes))).toBe(text);
    expect(customBase85Decode(`@U${text.replaceAll('|', '/')}`)).toEqual(hex(bytes));
  });

  it.each(['VP"az', '~~~~~', 'VPazzV'])('refuses %s', (text) => {
    expect(() => customBase85Decode(text)).toThrow();
  });
});

describe('the level of a serial', () => {
  it.each([
    [0, '00000'],
    [15, '11110'],
    [16, '0000110000'],
    [50, '0100111000'],
    [70, '0110100100'],
    [256, '000010000110000'],
  ])('writes and reads %i as %s', (level, bits) => {
    expect(encodeVarintChunks(level)).toBe(bits);
    expect(parseVarintChunks(LEVEL_PREFIX + bits).value).toBe(level);
  });

  it.each([
    ['rewrites a level', '@UH4g@uVC0y31O', 70, '@UH4g@uU@Vz>1O'],
    ['keeps the length with a shorter level', '@UH4g@uVC0y31O', 1, '@UH4g@uV8YZR00'],
    ['gives back the same text for the same level', '@UH4g@uVC0y31O', 50, '@UH4g@uVC0y31O'],
    ['inserts a missing level', '@UH4g?D;nX7l', 50, '@UH4g@uVB{desYd_+'],
    ['refuses a level that makes the serial much longer', '@UH4g@uVC0y31O', 2 ** 40, '@UH4g@uVC0y31O'],
    ['refuses what is no number', '@UH4g@uVC0y31O', Number.NaN, '@UH4g@uVC0y31O'],
    ['refuses a level below zero', '@UH4g@uVC0y31O', -1, '@UH4g@uVC0y31O'],
    ['refuses a fraction', '@UH4g?D;nX7l', 1.5, '@UH4g?D;nX7l'],
    ['leaves a serial without a place for it', '@UVPaz', 50, '@UVPaz'],
    ['leaves text that is no serial', 'no serial', 50, 'no serial'],
  ])('%s', (_, serial, level, result) => {
    expect(updateSerialLevel(serial, level)).toBe(result);
  });
});
