import { type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import { type Player, resolveTargetValue } from '../../shared/players';
import { textOf } from '../../shared/text';
import { fetchStatus } from '../connection/gateway';

/** Reads who plays at this moment. Rejects when `check` throws: the phone may be connected to another PC by now. */
export async function readParty(check: () => void): Promise<GameStatus & { players: readonly Player[] }> {
  const { ok, data } = await fetchStatus({ timeoutMs: TIME_LIMITS.naming });
  check();
  if (!ok) throw new Error(`Cannot refresh the party. ${textOf(data.message)}`.trim());
  return { ...data, players: data.players ?? [] };
}

/** The present value of a player, who may have changed seats since he was chosen in `party`. Rejects when he has left. */
export async function findNow(target: string, party: readonly Player[], check: () => void): Promise<string> {
  const { players } = await readParty(check);
  const present = resolveTargetValue(target, players, party);
  if (!present) throw new Error(`${target} left the party; stopped.`);
  return present;
}
