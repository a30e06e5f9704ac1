import { expect, it } from 'vitest';
import { addingPart, editedLine, parsePartCode, removingParts } from './part_edits';

const HEAD = '8, 0, 1, 50| 9, 1| 2, 306, 7||';

it.each([
  ['{2}', ' {2} {2:5} {23} {12:2} {2:[1 3]} {5:[2]}|', ' {23} {12:2} {5:[2]}|'],
  [
    '{272:011}',
    ' {272:[1 11]} {272:[11]} {272:11} {272:[1 5 11]} {272:110}|',
    ' {272:1} {272:[1 5]} {272:110}|',
  ],
  ['{2}', ' {1} {2} "key {2}"| "c", "{2}"|', ' {1} "key {2}"| "c", "{2}"|'],
  ['{2}', ' {2}|', ''],
  ['{2}', ' {2}| "c", 70|', ' | "c", 70|'],
  ['{2:0}', ' {2} {2:1}|', undefined],
  ['{2}', '', undefined],
])('removing %s from%s', (code, parts, left) => {
  const line = editedLine(HEAD + parts, removingParts([parsePartCode(code)!]));
  expect(line).toBe(left === undefined ? undefined : HEAD + left);
});

it.each([
  [' {247:[80 1]} {1} {247:[9]}|', ' {247:[1 76 80]} {1} {247:[9 76]}|'],
  [' {247:5} {76}|', ' {247:5} {76} {247:76}|'],
  [' {5}| "c", 70|', ' {5} {247:76}| "c", 70|'],
  [' "c", 70|', ' {247:76}| "c", 70|'],
  [' {247:76}|', undefined],
  [' {247:[1]} {247:[76 80]}|', undefined],
])('adding {247:76} to%s', (parts, more) => {
  expect(editedLine(HEAD + parts, addingPart(247, 76))).toBe(more && HEAD + more);
});

it.each(['{247: 76}', '{247:[76]}', '247', '{1}{2}'])('%s is no part code', (text) => {
  expect(parsePartCode(text)).toBeUndefined();
});
