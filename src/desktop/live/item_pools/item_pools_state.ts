import type { ItemPool } from '../../../shared/game/item_pools';

/** The item pools of the data file, those that the list shows, and the ids of those selected in it. */
export const itemPoolsState = {
  itemPools: [] as ItemPool[],
  filteredItemPools: [] as ItemPool[],
  selectedItemPools: new Set<string>(),
};
