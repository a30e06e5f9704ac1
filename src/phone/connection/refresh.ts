import type { GameStatus } from '../../bridges/game_contract';
import { operations } from '../operations';
import { state } from '../state';
import { gatewayFetch } from './gateway';

/** Shows what the game reports now. Nothing changes when it can't be read. */
export async function refreshStatus(): Promise<void> {
  const { connection, targetEpoch } = state;
  const reply = await gatewayFetch<GameStatus>('/status', { timeoutMs: 8000 }).catch(() => undefined);
  // Meanwhile the user may have disconnected, or picked another target, which this answer does not know.
  const current = state.online && connection === state.connection && targetEpoch === state.targetEpoch;
  if (current && (reply?.status === 200 || reply?.status === 502)) operations.applyStatus(reply.data);
}
