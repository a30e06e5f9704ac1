/*
 * Checks that changedLine and changedText rewrite just the values that differ between two sets of
 * fields and keep the rest of a given text as written.
 */
import { expect, test } from 'vitest';
import { changedLine, changedText, type ItemFields } from './given_item';

const FIELDS: ItemFields = { level: '50', seed: '1067', firmwareLock: true, buyback: false, skin: 70 };
/**
 * The double space, the extra 7 and the segment 11, 5 are there to show that they survive.
 */
const LINE = '18, 0, 1, 50| 9, 1| 2, 1067, 7| 11, 5|| {6}  {1:3} {1:4}| "c", 70|';
const SHORT = '"JAK_SG", 0, 1, 50|| {6}|';

// Changes are judged against FIELDS, not against the line: SHORT gains no 9, 1 although
// firmwareLock is true, because that field didn't change.
test.each<[string, Partial<ItemFields>, string]>([
  [LINE, {}, LINE],
  [LINE, { level: '33' }, LINE.replace('50', '33')],
  [LINE, { seed: '8' }, LINE.replace('1067', '8')],
  [LINE, { firmwareLock: false }, LINE.replace(' 9, 1|', '')],
  [LINE, { buyback: true }, LINE.replace('9, 1|', '9, 1| 10, 1|')],
  [LINE, { skin: 'Mat"1' }, LINE.replace('"c", 70', '"c", "Mat\\"1"')],
  [LINE, { skin: null }, LINE.replace(' "c", 70|', '')],
  [SHORT, { level: '7', seed: '9', buyback: true }, '"JAK_SG", 0, 1, 7| 10, 1| 2, 9|| {6}|'],
  ['18, 0, 1, 50| 9, 1| 306| {6}|', { seed: '9', firmwareLock: false }, '18, 0, 1, 50| 9| {6}|'],
])('of %s only %j is written anew', (line, changes, changed) => {
  expect(changedLine({ line, fields: FIELDS }, { ...FIELDS, ...changes })).toBe(changed);
});

test('other parts take the place of the old ones between head and skin', () => {
  // The fields are the same on both sides, so the head stays, but the double space goes with the
  // old parts.
  expect(changedLine({ line: LINE, fields: FIELDS }, FIELDS, '{6} {8}')).toBe(
    '18, 0, 1, 50| 9, 1| 2, 1067, 7| 11, 5|| {6} {8}| "c", 70|',
  );
});

test('a changed field reaches the line of each item, and nothing else', () => {
  const text = ['Mine:', LINE, '', '@Ug!|serial', SHORT].join('\n');
  expect(changedText({ line: text, fields: FIELDS }, { ...FIELDS, level: '7' })).toBe(
    text.replaceAll('1, 50|', '1, 7|'),
  );
});
