import { expect, test } from 'vitest';
import { applySplices, joinEdits } from './splices';

test.each([
  ['before', { from: 0, to: 1, insert: '' }, 'X'],
  ['right before', { from: 1, to: 1, insert: 'Y' }, 'aYX'],
  ['right behind', { from: 2, to: 2, insert: 'Y' }, 'aXY'],
])('an edit %s what another has replaced joins it', (_, second, expected) => {
  const first = [{ from: 1, to: 2, insert: 'X' }];
  expect(applySplices('ab', joinEdits(first, [second]))).toBe(expected);
});
