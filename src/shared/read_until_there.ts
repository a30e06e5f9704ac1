import type { Step } from './steps';

/** What waits for its next try. */
const missing = new Set<() => void>();
/** How often somebody has asked for what is missing. */
let asked = 0;

/** Waits, at most until somebody asks. */
function pause(milliseconds: number): Promise<void> {
  return new Promise((resolve) => {
    const goOn = () => {
      clearTimeout(timer);
      missing.delete(goOn);
      resolve();
    };
    const timer = setTimeout(goOn, milliseconds);
    missing.add(goOn);
  });
}

/** Reads at once what is still missing, as when somebody wants to see it or the line is back. */
export function readMissing(): void {
  asked++;
  for (const goOn of [...missing]) goOn();
}

const FIRST_PAUSE = 1000;

/**
 * Reads something that the page needs from its start on, until it is there: a line that is gone for a moment is
 * ordinary on a phone. `read` has failed when it answers false or throws. Whoever waits does so for the first try alone.
 */
export async function readUntilThere(read: () => unknown): Promise<void> {
  if (!(await isRead(read))) void readAgain(read);
}

async function isRead(read: () => unknown): Promise<boolean> {
  try {
    return (await read()) !== false;
  } catch (error) {
    console.warn('[QELT] to be read again:', error);
    return false;
  }
}

/**
 * Tries again what has just failed. Each pause is twice as long as the one before, until somebody asks, be it in the
 * middle of a try that fails.
 */
export async function readAgain(read: () => unknown): Promise<void> {
  let wait = FIRST_PAUSE;
  let isThere = false;
  while (!isThere) {
    const before = asked;
    await pause(wait);
    isThere = await isRead(read);
    wait = asked === before ? 2 * wait : FIRST_PAUSE;
  }
}

/** Steps, each of which is done again until it has succeeded, or nobody wants it any more. */
export const untilThere = (steps: readonly Step[], isWanted = () => true): Step[] =>
  steps.map(([name, read]) => [name, () => readUntilThere(() => !isWanted() || read())]);
