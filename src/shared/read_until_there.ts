import type { Step } from './steps';

/** What waits for its next try. */
const missing = new Set<() => void>();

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
  for (const goOn of [...missing]) goOn();
}

const FIRST_PAUSE = 1000;

/**
 * Reads something that the page needs from its start on, until it is there: a line that is gone for a moment is
 * ordinary on a phone. `read` answers false when it has failed. Whoever waits does so for the first try alone.
 */
export async function readUntilThere(read: () => unknown): Promise<void> {
  if ((await read()) === false) void readAgain(read);
}

/** Each pause is twice as long as the one before. */
async function readAgain(read: () => unknown): Promise<void> {
  let wait = FIRST_PAUSE;
  do {
    await pause(wait);
    wait *= 2;
  } while ((await read()) === false);
}

/** Steps of a page's start, each of which is done again until it has succeeded. */
export const untilThere = (steps: readonly Step[]): Step[] =>
  steps.map(([name, read]) => [name, () => readUntilThere(read)]);
