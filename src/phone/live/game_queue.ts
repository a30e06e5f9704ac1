import { outdateReadings } from '../connection/refresh';
import { after } from '../operations';
import { state } from '../state';

const waiting = new Set<() => unknown>();

/** Does something once the game has worked off the commands that it had queued: only then it shows what became of them. */
export function afterQueue(act: () => unknown): void {
  outdateReadings();
  waiting.add(act);
}

/** Looks at each report of the game for how many commands still wait in it. */
export function followGameQueue(): void {
  after('applyStatus', ({ queue }) => {
    if (queue || !state.bridgeOnline) return;
    const due = [...waiting];
    waiting.clear();
    for (const act of due) act();
  });
  after('otherPc', () => waiting.clear());
}
