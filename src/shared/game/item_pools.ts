import { fieldsOf } from '../loose_data';
import { type RowSearch, readRows, searchIn } from './data_rows';

export const ITEM_POOLS_FILE = 'item_pools.json';

const FIELDS = ['itempool', 'name', 'display_name', 'category'] as const;

/** One of the game's tables from which it rolls loot; `itempool` is its id. */
export type ItemPool = Record<(typeof FIELDS)[number], string>;

/** The pools of the data file, which is a list or holds one as `pools`. */
export const readItemPools = (file: unknown): ItemPool[] =>
  readRows(Array.isArray(file) ? file : fieldsOf(file).pools, FIELDS);

/** What the game calls a pool. */
export const itemPoolId = (pool: ItemPool) => pool.itempool || pool.name;

const categoryOf = (pool: ItemPool) => pool.category || 'Other';

/** A pool as the desktop tools list it: "[Shield] Rare Shield". */
export const itemPoolLabel = (pool: ItemPool) =>
  `[${categoryOf(pool)}] ${pool.display_name || pool.name || pool.itempool || 'Unknown'}`;

/** Each page searches the texts in the order in which it shows them. */
const SEARCHES = {
  phone: searchIn<ItemPool>('display_name', 'itempool', 'category'),
  desktop: searchIn<ItemPool>('category', 'display_name', 'name', 'itempool'),
} satisfies Record<string, RowSearch<ItemPool>>;

interface PoolFilter {
  search: string;
  /** "Pearl" is no category of the file: it stands for all pools that mention pearlescent items anywhere. */
  category: string;
  page: keyof typeof SEARCHES;
}

/** The pools of a category that hold the searched text, in the file's order. */
export function findItemPools(
  pools: readonly ItemPool[],
  { search, category, page }: PoolFilter,
): ItemPool[] {
  const found = SEARCHES[page](pools, search);
  if (!category || category === 'All') return found;
  if (category === 'Pearl') return SEARCHES[page](found, 'pearl');
  return found.filter((pool) => categoryOf(pool) === category);
}

const CATEGORY_ORDER = [
  'All',
  'Pearl',
  'Assault Rifle',
  'Pistol',
  'SMG',
  'Sniper',
  'Shotgun',
  'Heavy',
  'Class Mod',
  'Shield',
  'Ordnance',
  'Repkit',
  'Ammo',
  'Currency',
  'Shiny',
  'Other',
];

/** The categories that hold a pool: the known ones in their usual order, then the others. */
export function itemPoolCategories(pools: readonly ItemPool[]): string[] {
  const present = new Set(['All', ...pools.map(categoryOf)]);
  if (SEARCHES.desktop(pools, 'pearl').length) present.add('Pearl');
  const unknown = [...present].filter((category) => !CATEGORY_ORDER.includes(category));
  return [...CATEGORY_ORDER.filter((category) => present.has(category)), ...unknown.sort()];
}
