import type { ItemPool } from '../../shared/game/item_pools';

/** The item pools of the data file, and the one that is chosen. */
export const poolsState = { rows: [] as ItemPool[], selected: undefined as ItemPool | undefined };
