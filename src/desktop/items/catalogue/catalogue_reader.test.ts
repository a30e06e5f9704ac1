/*
 * Checks that the catalogue reader survives malformed input and still gives each row its own id.
 */
import { expect, it } from 'vitest';
import { atOnce } from '../../../shared/turns';
import { readCatalogRows } from './catalogue_reader';

it('reads a catalogue past malformed rows, and tells two with one id apart', () => {
  let deep: unknown = 'x';
  // Nested this deep, a value could exhaust the stack of code that walks it recursively.
  for (let level = 0; level < 10_000; level++) deep = [deep];
  const entries = [
    null,
    'text',
    {
      id: 'a',
      name: 'Bell',
      item_level: 50,
      tags: ['new', deep],
      catalog_parameters: { votes: 4, dlc: deep },
    },
    { id: 'a', name: { toString: 1 }, manufacturer: 5, perk_lines: 'none', tags: deep },
    { serial: '@Ua' },
  ];
  const rows = atOnce(readCatalogRows(entries));
  expect(rows).toHaveLength(3);
  expect(rows[0]).toEqual({
    id: 'a',
    name: 'Bell',
    item_level: 50,
    tags: ['new'],
    catalog_parameters: { votes: 4 },
  });
  expect(rows[1]).toMatchObject({ name: undefined, manufacturer: '5' });
  // The second "a" becomes "a#1", and the row without an id "#2".
  expect(new Set(rows.map(({ id }) => id)).size).toBe(3);
});
