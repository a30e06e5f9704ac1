import { expect, test } from 'vitest';
import { pastedItem } from './pasted_item';

const LINE = '"JAK_SG", 0, 1, 50| 2, 7|| {1}|';

test.each([
  ["'@UgAAA'", '@UgAAA'],
  ["slot_0:\n  serial: '@UgAAA' # mine\n  flags: 1", '@UgAAA'],
  ['{ "serial": "@UgAAA", "flags": 1 }', '@UgAAA'],
  [`serial: '@UgAAA'\nserial: "@UgBBB"`, '@UgAAA\n@UgBBB'],
  [`'${LINE}'`, LINE],
  [LINE, LINE],
  ['@UgAAA\nBBB', '@UgAAA\nBBB'],
  ['Vex: @UgAA{A mine', '@UgAA{A'],
  ['1. @UgAA{A', '@UgAA{A'],
  ['Vex:"@UgAA{A",', '@UgAA{A'],
  [`Vex: '9, 0, 1, 50|| {1}|'`, '9, 0, 1, 50|| {1}|'],
  ['Vex: @UgAA{A @UgBBB', 'Vex: @UgAA{A @UgBBB'],
  [`Vex 2: ${LINE.replace('"JAK_SG"', '9')}`, LINE.replace('"JAK_SG"', '9')],
  ['hello', 'hello'],
])('%j holds %j', (text, item) => {
  expect(pastedItem(text)).toBe(item);
});
