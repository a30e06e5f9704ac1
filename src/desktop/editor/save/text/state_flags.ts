/** How the game marks an item in a list. An unseen item has no such value. */
interface StateFlagChoice {
  readonly value: string;
  readonly label: string;
  readonly color?: string;
}

/** The least mark of an item in the bank, which keeps no unseen ones. */
export const SEEN = '1';

const STATE_FLAGS: readonly StateFlagChoice[] = [
  { value: '', label: '⚫ Unseen' },
  { value: SEEN, label: '👁️ Seen' },
  { value: '3', label: '⭐ Marked for Favorite' },
  { value: '5', label: '🗑️ Marked for Trash' },
  { value: '9', label: '🐷 Bank' },
  { value: '17', label: '🟠🏷️ Tag Group 1', color: '#ff9800' },
  { value: '33', label: '🔵🏷️ Tag Group 2', color: '#2196f3' },
  { value: '65', label: '🟣🏷️ Tag Group 3', color: '#9c27b0' },
  { value: '129', label: '🟢🏷️ Tag Group 4', color: '#4caf50' },
];

/** The marks that an item can be given; a value that it has and that is none of them comes last. */
export function stateFlagChoices(current = ''): readonly StateFlagChoice[] {
  if (STATE_FLAGS.some(({ value }) => value === current)) return STATE_FLAGS;
  return [...STATE_FLAGS, { value: current, label: `Unknown state flag: ${current}` }];
}

/** What the mark with this value is called. */
export const stateFlagLabel = (flags: string) =>
  stateFlagChoices(flags).find(({ value }) => value === flags)!.label;
