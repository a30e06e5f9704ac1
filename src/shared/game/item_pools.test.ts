/*
 * Reads one small list of pools and checks the reading, the category list and the search against
 * that shared result.
 */
import { expect, it } from 'vitest';
import { findItemPools, itemPoolCategories, itemPoolLabel, readItemPools } from './item_pools';

/**
 * No pool has the category "Pearl": one mentions it in its display name, another only in its id,
 * so both must be found by text.
 */
const FILE = [
  { itempool: 'Pool_Odd', category: 'Weird', display_name: 'Pearl Hunter' },
  { itempool: 'Pool_Sniper_PEARL', category: 'Shield' },
  { itempool: 'Pool_Sniper', category: 'Shield', name: 'Long Shot' },
];
const pools = readItemPools(FILE);

it('reads a list, bare or under "pools", and nothing else', () => {
  expect(readItemPools({ pools: FILE })).toEqual(pools);
  expect(readItemPools({ rows: FILE })).toEqual([]);
  // An entry that is no record still becomes a row of empty texts, hence the "Unknown" for null.
  expect(readItemPools([{ itempool: 'Bare' }, null]).map(itemPoolLabel)).toEqual([
    '[Other] Bare',
    '[Other] Unknown',
  ]);
});

it('offers the categories that hold something, the known ones first', () => {
  expect(itemPoolCategories(pools)).toEqual(['All', 'Pearl', 'Shield', 'Weird']);
});

// An empty category filters nothing. The last row finds nothing because the phone's search leaves
// out `name`, the only field with "Long Shot".
it.each([
  ['Pearl', '', 'phone', ['Pool_Odd', 'Pool_Sniper_PEARL']],
  ['Pearl', ' SNIPER ', 'desktop', ['Pool_Sniper_PEARL']],
  ['Shield', '', 'desktop', ['Pool_Sniper_PEARL', 'Pool_Sniper']],
  ['All', 'long shot', 'desktop', ['Pool_Sniper']],
  ['', 'long shot', 'phone', []],
] as const)('finds in "%s" with "%s" on the %s', (category, search, page, ids) => {
  expect(findItemPools(pools, { category, search, page }).map(({ itempool }) => itempool)).toEqual(ids);
});
