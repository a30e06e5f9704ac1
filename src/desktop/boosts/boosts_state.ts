/**
 * Whether a boost for a whole scope is under way. Raising its number ends one that goes from player to player; Max All
 * is a single command, and goes on.
 */
export const boostsState = { scopedRunActive: false, scopedRunId: 0 };
