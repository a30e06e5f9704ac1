import type { GameStatus } from '../../bridges/game_contract';
import { operations } from '../operations';
import { state } from '../state';
import { fetchStatus } from './gateway';
import { watchPc } from './same_pc';

/** Readings of the status are counted as they begin; `shown` is the newest that was taken. */
let begun = 0;
let shown = 0;

/**
 * Notes that a reading of the status begins, and answers the function that shows it. An answer is dropped when a
 * later reading has overtaken it, or when the user has picked a target meanwhile, which it does not know.
 */
export function beginReading(): (status: GameStatus) => void {
  const mine = ++begun;
  const { targetEpoch } = state;
  return (status) => {
    if (mine < shown || targetEpoch !== state.targetEpoch) return;
    shown = mine;
    operations.applyStatus(status);
  };
}

/** Drops the answers to what has been asked so far: they know nothing of a command that has just been sent. */
export function outdateReadings(): void {
  shown = begun + 1;
}

/** Shows what the game reports now, and answers whether it does. Nothing changes when it can't be read. */
export async function refreshStatus(): Promise<boolean> {
  const isSamePc = watchPc();
  outdateReadings();
  const show = beginReading();
  const reply = await fetchStatus().catch(() => undefined);
  // Meanwhile the user may have disconnected.
  const current = state.online && isSamePc();
  if (current && (reply?.status === 200 || reply?.status === 502)) show(reply.data);
  return reply?.ok === true;
}
