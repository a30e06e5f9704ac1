/*
 * Checks which page buttons are offered when up to seven pages all get one, with a dash for each
 * gap.
 */
import { expect, test } from 'vitest';
import { pageNumbers } from './paging';

test.each([
  [7, 7, '1 2 3 4 5 6 7'],
  [1, 20, '1 2 3 – 20'],
  [4, 20, '1 2 3 4 5 6 – 20'],
  [10, 20, '1 – 8 9 10 11 12 – 20'],
  [20, 20, '1 – 18 19 20'],
])('page %i of %i offers %s', (page, total, shown) => {
  expect(
    pageNumbers(page, total, 7)
      .map((each) => each ?? '–')
      .join(' '),
  ).toBe(shown);
});
