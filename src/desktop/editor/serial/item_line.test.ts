import { describe, expect, it } from 'vitest';
import {
  arrangeParts,
  formatPart,
  type ItemCodePart,
  parseItemLine,
  parsePart,
  parseSerialPatternSpans,
  writeItemLine,
} from './item_line';

it.each([
  ['{3} {12:[4 5]}', [0, 3], [4, 14]],
  ['{1{2}3}', [0, 7]],
  ['  {3}  x 7 {4', [2, 5]],
  ['}{9}', [1, 4]],
  ['{1|2} {3}', [0, 5], [6, 9]],
  ['"a\\"b" {5}', [0, 6], [7, 10]],
  ['"a\\\\" {5}', [0, 5], [6, 9]],
  ['"open {6}', [6, 9]],
  ['{a"}"} {2}', [0, 4], [7, 10]],
  ['{7 {8}', [3, 6]],
  [' | '],
] as [string, ...[number, number][]][])('finds the parts of %s', (text, ...places) => {
  expect(parseSerialPatternSpans(text)).toEqual(
    places.map(([start, end]) => ({ text: text.slice(start, end), start, end })),
  );
});

describe('a whole line', () => {
  it.each([
    '8, 0, 1, 50| 9, 1| 10, 1| 2, 306|| {5} {8:3} {234:[31 3]} "JAK_SG.part_a"| "c", 70|',
    '"JAK_SG", 0, 1, 7| 2, 1|| {5}| "c", "Cosmetics_Weapon_Mat43_Snowfall"|',
    '254, 0, 1, 0| 10, 1|| {1}|',
    '8, 0, 1, 50|| {5}|',
  ])('%s comes back as it was', (line) => {
    expect(writeItemLine(parseItemLine(line))).toBe(line);
  });

  it.each([
    [
      'line breaks and a missing bar',
      ' 8,0,  1, 50|\n2,306||\n{5}\n{8:3}',
      '8, 0, 1, 50| 2, 306|| {5} {8:3}|',
    ],
    ['unknown segments', '8, 0, 1, 50| 9, 0| 77| 2, 306|| {5}|', '8, 0, 1, 50| 2, 306|| {5}|'],
    ['odd parts', '8, 0, 1, 50|| {9: 55}, 4 {234:[31, 3]} {234:[]} {}|', '8, 0, 1, 50|| {9} {234:[31 3]}|'],
  ])('is read with %s', (_, text, line) => {
    expect(writeItemLine(parseItemLine(text))).toBe(line);
  });

  it.each([
    ['8, 0, 1, 50| {5}|', 'Missing "||" separator'],
    ['8, 0, 1, 50 | 2, 306|| {5}|', 'Invalid item code format. Expected format'],
    ['8, 0, 1|| {5}|', 'Invalid item code format. Expected format'],
  ])('is refused as %s', (text, message) => {
    expect(() => parseItemLine(text)).toThrow(message);
  });
});

it('arranges parts as a line lists them', () => {
  const parts = ['5', '9:55', '0', '6', '9:55', '9:56', '4:[0 0]', '4:[0 2]', '7'].map(parsePart);
  const blank: ItemCodePart = { type: 'string', value: ' ' };
  const arranged = arrangeParts([...parts, blank], (part) => part.type === 'simple' && part.value === 7);
  expect(arranged.map(formatPart).join(' ')).toBe('{7} {5} {9:[55 55]} {6} {9:56} {4:[2]}');
});
