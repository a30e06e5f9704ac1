import { type Player, playerValue } from '../../shared/players';
import { operations } from '../operations';
import { state } from '../state';
import { followPlayer } from './scope_model';

/**
 * Lets go of the chosen player once a report of the game leaves open where they are, because somebody
 * else of the same name is there. Commands then wait until the user has picked again.
 */
export function guardTarget(): void {
  const { applyStatus } = operations;
  let party: readonly Player[] = [];
  operations.applyStatus = (status) => {
    const now = Array.isArray(status.players) ? status.players : [];
    const { selectedTarget: target } = state;
    const chosen = party.some((player) => playerValue(player) === target);
    if (chosen && now.length && !followPlayer(target, party, now))
      Object.assign(state, { selectedTarget: '', pendingTarget: '', targetInvalidated: true });
    if (now.length) party = now;
    applyStatus(status);
  };
}
