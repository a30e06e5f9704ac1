import { type ActionReply, type Payload, TIME_LIMITS } from '../../bridges/game_contract';
import { choosePlayer } from '../../shared/chosen_player';
import { byId } from '../../shared/dom/elements';
import { readInventory, refreshInventory, takeOverReading } from '../items/inventory/inventory_reader';
import { backpackSerialsFromRows } from '../items/inventory/inventory_reading';
import { actionSucceeded } from '../shell/replies';
import { state } from '../state';
import { runScopedPlayerAction } from './scoped_run';

/**
 * What goes with the order to delete a player's items: their serials, so that they can be given back.
 * Throws when the inventory could not be read, for then nothing may be deleted.
 */
async function captureBackpackSerials(target: string): Promise<{ serials: string[] }> {
  byId<HTMLSelectElement>('invTargetSelect').value = target;
  state.invViewed = choosePlayer(target, state.players);
  const reading = await readInventory(target);
  void takeOverReading(reading, target);
  if (reading.problem)
    throw new Error(`Nothing was deleted, because the inventory could not be read: ${reading.problem}`);
  if (reading.truncated)
    throw new Error(
      'Nothing was deleted: the game named only some of the items, so Undo could not give all back.',
    );
  return { serials: backpackSerialsFromRows(reading) };
}

/** Runs a command on the backpacks of the players in the party-action scope. */
async function runOnBackpacks(
  action: 'chaos_empty_backpack' | 'chaos_undo_empty_backpack',
  payload: typeof captureBackpackSerials | Payload = {},
): Promise<ActionReply> {
  const reply = await runScopedPlayerAction(action, {
    payload,
    timeoutMs: TIME_LIMITS.inventory,
    kind: 'dev',
  });
  // Where the answer was lost, the inventory shows what became of it.
  if (actionSucceeded(reply) || reply.unanswered) void refreshInventory();
  return reply;
}

/** Deletes the items of the players in the party-action scope. */
export const runEmptyBackpackWithCapture = () =>
  runOnBackpacks('chaos_empty_backpack', captureBackpackSerials);

/** Gives deleted items back to the players in the party-action scope. */
export const runUndoEmptyBackpack = () => runOnBackpacks('chaos_undo_empty_backpack');
