import { type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import { type Player, resolveTargetValue } from '../../shared/players';
import { fetchStatus } from '../connection/gateway';
import type { Outcome } from './commands';

/** Reads who plays at this moment. Rejects when `check` throws: the phone may be connected to another PC by now. */
export async function readParty(check: () => void): Promise<GameStatus & { players: readonly Player[] }> {
  const { ok, data } = await fetchStatus({ timeoutMs: TIME_LIMITS.naming });
  check();
  if (!ok) throw new Error('Cannot refresh the party.');
  return { ...data, players: data.players ?? [] };
}

/** The present value of a player, who may have changed seats since he was chosen in `party`. Rejects when he has left. */
export async function findNow(target: string, party: readonly Player[], check: () => void): Promise<string> {
  const { players } = await readParty(check);
  const present = resolveTargetValue(target, players, party);
  if (!present) throw new Error(`${target} left the party; stopped.`);
  return present;
}

/**
 * Sends a command that names its player. When a seat has become free just before, the game knows nobody by his value of
 * a moment ago and does nothing: the command then goes out once more, for his new one.
 */
export async function sendToPlayer(
  player: string,
  find: () => Promise<string>,
  send: (player: string) => Promise<Outcome>,
): Promise<Outcome> {
  const outcome = await send(player);
  const present = outcome.ok ? player : await find().catch(() => player);
  return present === player ? outcome : send(present);
}
