import type { Step } from '../../shared/steps';
import { withTimeLimit } from '../../shared/time';

/** How long the start waits for one step at most, in milliseconds. The step itself goes on. */
const PATIENCE = 20_000;

/** Runs steps each after the one before it. One that fails or hangs is named in the console and stops nothing. */
export async function runInOrder(steps: readonly Step[]): Promise<void> {
  for (const [name, run] of steps) {
    try {
      await withTimeLimit(
        Promise.resolve(run()),
        PATIENCE,
        'It takes too long; the start goes on without it.',
      );
    } catch (error) {
      console.warn('[QELT]', name, 'failed:', error);
    }
  }
}
