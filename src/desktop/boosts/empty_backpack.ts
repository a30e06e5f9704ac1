import { type ActionReply, TIME_LIMITS } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { readInventory, refreshInventory, takeOverReading } from '../items/inventory/inventory_reader';
import { backpackSerialsFromRows } from '../items/inventory/inventory_reading';
import { actionSucceeded } from '../shell/replies';
import { runScopedPlayerAction } from './scoped_run';

/**
 * What goes with the order to delete a player's items: their serials, so that they can be given back.
 * Throws when the inventory could not be read, for then nothing may be deleted.
 */
async function captureBackpackSerials(target: string): Promise<{ serials: string[] }> {
  byId<HTMLSelectElement>('invTargetSelect').value = target;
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

/** Deletes the items of the players in the party-action scope. */
export async function runEmptyBackpackWithCapture(): Promise<ActionReply> {
  const reply = await runScopedPlayerAction('chaos_empty_backpack', {
    payload: captureBackpackSerials,
    timeoutMs: TIME_LIMITS.inventory,
    kind: 'dev',
  });
  if (actionSucceeded(reply)) void refreshInventory();
  return reply;
}

/** Gives deleted items back to the players in the party-action scope. */
export async function runUndoEmptyBackpack(): Promise<ActionReply> {
  const reply = await runScopedPlayerAction('chaos_undo_empty_backpack', {
    timeoutMs: TIME_LIMITS.inventory,
    kind: 'dev',
  });
  if (actionSucceeded(reply)) void refreshInventory();
  return reply;
}
