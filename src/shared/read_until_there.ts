import type { Step } from './steps';

/** What waits for its next try. */
const missing = new Set<() => void>();

/** Answers whether somebody has asked for what is missing before the time was over. */
function pause(milliseconds: number): Promise<boolean> {
  return new Promise((resolve) => {
    const goOn = (isAsked: boolean) => {
      clearTimeout(timer);
      missing.delete(ask);
      resolve(isAsked);
    };
    const ask = () => goOn(true);
    const timer = setTimeout(goOn, milliseconds, false);
    missing.add(ask);
  });
}

/** Reads at once what is still missing, as when somebody wants to see it or the line is back. */
export function readMissing(): void {
  for (const ask of [...missing]) ask();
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

/** Tries again what has just failed. Each pause is twice as long as the one before, until somebody asks. */
export async function readAgain(read: () => unknown): Promise<void> {
  let wait = FIRST_PAUSE;
  do wait = (await pause(wait)) ? FIRST_PAUSE : 2 * wait;
  while (!(await isRead(read)));
}

/** Steps, each of which is done again until it has succeeded, or nobody wants it any more. */
export const untilThere = (steps: readonly Step[], isWanted = () => true): Step[] =>
  steps.map(([name, read]) => [name, () => readUntilThere(() => !isWanted() || read())]);
