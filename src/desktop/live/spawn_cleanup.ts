import type { GameStatus } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';

function describeCleanup(timer: GameStatus['mvr_autoclear']): [text: string, kind: LineKind] {
  if (!timer?.armed) return ['Automatic cleanup: idle. Spawn tracking stays on.', 'ok'];
  const seconds = timer.seconds_remaining;
  if (typeof seconds !== 'number') return ['Automatic cleanup armed', 'ok'];
  const text = `Automatic cleanup armed — clears in about ${seconds.toFixed(1)}s`;
  return [text, seconds <= 5 ? 'warning' : 'ok'];
}

/** Shows when the game will clear spawned actors away by itself. */
export function updateMvrAutoclearTimer({ mvr_autoclear: timer }: GameStatus): void {
  setLine(byId('devSpawnerTimer'), ...describeCleanup(timer));
}
