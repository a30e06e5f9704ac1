import { clamp } from '../text';

type Steps = Readonly<Record<string, number>>;

const PAGE = 10;
const ENDS: Steps = { End: Infinity, Home: -Infinity };
const DOWN_A_LIST: Steps = { ...ENDS, ArrowDown: 1, ArrowUp: -1, PageDown: PAGE, PageUp: -PAGE };

/** How far keys lead in a row of tabs. */
export const ALONG_A_ROW: Steps = { ...ENDS, ArrowRight: 1, ArrowLeft: -1 };

/** Where a key takes the cursor of a list; nothing for any other key. A cursor at -1 has not entered it yet. */
export function cursorAfter(
  { key, altKey }: KeyboardEvent,
  cursor: number,
  length: number,
  steps = DOWN_A_LIST,
): number | undefined {
  const step = steps[key];
  return step && length && !altKey ? clamp(cursor + step, 0, length - 1) : undefined;
}
