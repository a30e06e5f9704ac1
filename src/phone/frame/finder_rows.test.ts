/*
 * Runs the search on the real table with a one-entry translation: blanks and case don't matter,
 * translated titles count, an empty query finds nothing, and a broad one stops at twelve.
 */
import { expect, it } from 'vitest';
import { APP_FINDER, findRows } from './finder_rows';

it('finds rows by any of their words, in the order of the table', () => {
  const german = (text: string) => ({ 'Hoard Builder': 'Horden-Planer' })[text] ?? text;
  const titles = (query: string) => findRows(query, german).map(({ title }) => title);
  expect(titles(' QR ')).toEqual(['Home', 'Connection Settings']);
  expect(titles('spawn pool')).toEqual(['Item Pools']);
  expect(titles('horde')).toEqual(['Hoard Builder']);
  expect(titles('  ')).toEqual([]);
  expect(findRows('e', german)).toEqual(APP_FINDER.slice(0, 12));
});
