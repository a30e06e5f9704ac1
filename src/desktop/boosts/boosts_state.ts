/** A run over several players, one after another. Raising its number cancels it. */
export const boostsState = { scopedRunActive: false, scopedRunId: 0 };
