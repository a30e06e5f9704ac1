import { expect, it } from 'vitest';
import { APP_FINDER, findRows } from './finder_rows';

it('finds rows by any of their words, in the order of the table', () => {
  const titles = (query: string) => findRows(query).map(({ title }) => title);
  expect(titles(' QR ')).toEqual(['Home', 'Connection Settings']);
  expect(titles('spawn pool')).toEqual(['Item Pools']);
  expect(titles('  ')).toEqual([]);
  expect(findRows('e')).toEqual(APP_FINDER.slice(0, 12));
});
