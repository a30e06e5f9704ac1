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
 * ordinary on a phone. `read` answers false when it has failed. Each pause is twice as long as the one before.
 */
export async function readUntilThere(read: () => unknown): Promise<void> {
  for (let wait = FIRST_PAUSE; (await read()) === false; wait *= 2) await pause(wait);
}

/** Steps of a page's start, each of which is done again until it has succeeded. */
export const untilThere = (steps: readonly Step[]): Step[] =>
  steps.map(([name, read]) => [name, () => readUntilThere(read)]);
