/*
 * Pins down how single segments of a typed item line are read and edited: taking out one part,
 * evening out blanks, reading seeds and flags, splitting a line and dropping skins. Results are
 * compared as exact text, so a blank or bar that changes where no edit was asked for fails a row.
 */
import { describe, expect, it } from 'vitest';
import {
  normalizeDeserializedSerialInterPartSpacing,
  parseModdedFirmwareBuybackFlagsFromDeserialized,
  parseRavorSeedSegment,
  removeOneValidatorPartFromDeserializedSerial,
  splitSerialHeaderSeedAndList,
  stripCosmeticSelectionSegments,
} from './line_segments';

/**
 * Ends in the double bar, so the list that a row appends is found even when it is empty and holds
 * no brace.
 */
const HEAD = '255, 0, 1, 50| 2, 1234||';

describe('removing one part', () => {
  // The place in the brackets counts only together with `isArrayBlock`, and not for a quoted key:
  // the row 'a key' passes both and still loses the whole token.
  const inList = (withinArrayIndex: number) => ({ withinArrayIndex, isArrayBlock: true });

  // Skins are blanked out before parts are counted, so {2} behind a skin has place 1. Numbers go
  // by place and not by value: of [4 5 4], place 2 drops the last 4 and leaves [4 5]. A segment
  // that is left empty goes with its bar, since an empty one would end the part list.
  it.each([
    ['a whole part', ' {1} {2} {3:[4 5]}|', 1, {}, ' {1} {3:[4 5]}|'],
    ['one number of a list', ' {1} {2} {3:[4 5]}|', 2, inList(0), ' {1} {2} {3:[5]}|'],
    ['one of two equal numbers', ' { 3 :[4 5  4 ]}|', 0, inList(2), ' { 3 :[4 5]}|'],
    ['a list with one number', ' {1} {3:[5]}|', 1, inList(0), ' {1}|'],
    ['the only part', ' {1}|', 0, {}, ''],
    ['the only part before a skin', ' {1}| "c", 70|', 0, {}, ' "c", 70|'],
    ['a part before the skin', ' {1}| {2}| "c", 70|', 0, {}, ' {2}| "c", 70|'],
    ['a part between skins', ' {1}| "c", "a b"| {2}| c, 5', 1, {}, ' {1}| "c", "a b"| c, 5'],
    ['a key', ' {1} "a.b" {2}|', 1, { ...inList(0), isQuotedKeyPart: true }, ' {1} {2}|'],
  ])('takes out %s', (_, list, patternTokenIndex, place, left) => {
    const line = HEAD + list;
    expect(removeOneValidatorPartFromDeserializedSerial(line, { patternTokenIndex, ...place })).toBe(
      HEAD + left,
    );
  });

  // In turn: a place behind the last part, no place at all (read as -1), a token that reaches
  // across a bar, and an empty list.
  it.each([
    ['{1}|', 1],
    ['{1}|', undefined],
    ['{1|2}|', 0],
    ['', 0],
  ])('finds none in %s at %s', (list, patternTokenIndex) => {
    expect(removeOneValidatorPartFromDeserializedSerial(HEAD + list, { patternTokenIndex })).toBeNull();
  });
});

it.each([
  [`${HEAD} {1} {2}   {3:[4 5]}|`, `${HEAD} {1} {2} {3:[4 5]}|`],
  ['8, 0, 1, 50| 2, 1| {1}  {2}|', '8, 0, 1, 50| 2, 1| {1} {2}|'],
  ['8, 0, 1, 50||| {1} , 7 {2} | x  {3} y |  ', '8, 0, 1, 50||| {1} {2}| x  {3} y |'],
  [
    `${HEAD}{1}{2}| "c", "Cosmetics_Weapon_Mat43_Snowfall" |`,
    `${HEAD}{1} {2}| "c", "Cosmetics_Weapon_Mat43_Snowfall"|`,
  ],
  ['no  parts', 'no  parts'],
])('puts the blanks of %s right', (line, result) => {
  expect(normalizeDeserializedSerialInterPartSpacing(line)).toBe(result);
  // A second pass must change nothing.
  expect(normalizeDeserializedSerialInterPartSpacing(result)).toBe(result);
});

// A leading 2 is dropped only when another number follows, so "2, x" has the seed 2, while "x, 2,
// 7" loses its 2 and gives 7.
it.each([
  ['2, 306', 306, null],
  ['2, 306, 7', 306, 7],
  ['5, 9', 5, 9],
  ['306', 306, null],
  ['2', 2, null],
  ['2, x', 2, null],
  ['x, 2, 7', 7, null],
  [' ', null, null],
])('reads the seeds of "%s"', (segment, seed, seed2) => {
  expect(parseRavorSeedSegment(segment)).toEqual({ seed, seed2 });
});

// The first field is skipped as the header, so a line that begins with "9, 1" has no lock. A flag
// behind the first part doesn't count either.
it.each([
  ['8, 0, 1, 50| 10, 1| 9,1| 2, 5|| {1}|', true, true],
  ['8, 0, 1, 50| 9, 1| {1}|', true, false],
  ['8, 0, 1, 50| 9, 0| 2, 5|| {1}| 10, 1|', false, false],
  ['9, 1| {1}|', false, false],
  ['8, 0, 1, 50| 9, 1| 2, 5|| | "c", 70|', true, false],
])('reads the flags of %s', (line, firmwareLock, buyback) => {
  expect(parseModdedFirmwareBuybackFlagsFromDeserialized(line)).toEqual({ firmwareLock, buyback });
});

it('splits a line into seed, flags and parts', () => {
  // The splitter expects segments without blank ones, so the double bar is gone before it sees
  // them and the first brace alone marks the part list.
  const split = (line: string) => splitSerialHeaderSeedAndList(line.split('|').filter((part) => part.trim()));
  expect(split('8, 0, 1, 50| 9, 1| 2, 7|| {1}| "c", 5|')).toEqual({
    seedPart: '2, 7',
    serialListStr: '{1}| "c", 5',
    rawPipeBeforePartList: ' 9, 1| 2, 7',
  });
  expect(split('8, 0, 1, 50|| {1}|')).toMatchObject({ seedPart: null, serialListStr: '{1}' });
  expect(split('8, 0, 1, 50| 9, 1|| {1}|').seedPart).toBeNull();
  expect(split('8, 0, 1, 50| 2, 7| 10, 1|| {1}|').seedPart).toBe('2, 7');
  expect(split('8, 0, 1, 50|')).toMatchObject({ seedPart: null, serialListStr: '' });
});

it('strips skins wherever they stand', () => {
  // The lone "c" stays, because it needs a comma or a value behind it to count as a skin.
  expect(stripCosmeticSelectionSegments(' {1}| C, 5|| "c" "key"| "c"| "comp.a" {2}| \'c\' , x|')).toBe(
    '{1}|"c"|"comp.a" {2}',
  );
});
