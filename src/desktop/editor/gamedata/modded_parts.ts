// What the Modded builder's part lines are told apart by.

/** The table name of a part that is taken from another root. */
export const MI_CROSS_TABLE = '_mi_cross_manufacturer';

/** The table name of a part that the game data don't know; it is still written into the item code. */
export const MI_DOES_NOT_EXIST_TABLE = '_mi_does_not_exist';

/** The most lines that one slot holds; the composition slot holds one. */
export const MI_MODDED_MAX_PICKED_LINES = 2048;

/** The slots of pearlescent items. Their parts stand on the generic weapon root, and each takes the other's lines. */
export const MI_PEARL_SLOT_TYPES: readonly string[] = ['pearl_elem', 'pearl_stat'];

/** The chain and tier of a passive part: `passive_blue_1_1` and 3 for `passive_blue_1_1_tier_3`. */
export function parsePassivePointsTierKey(key: string): { chainBase: string; tier: number } | null {
  const match = /^(.*)_tier_([1-5])$/i.exec(key);
  return match ? { chainBase: match[1]!, tier: Number(match[2]) } : null;
}
