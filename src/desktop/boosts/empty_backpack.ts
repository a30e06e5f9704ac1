import { maybeById } from '../../shared/dom/elements';
import { readInventory, refreshInventory, takeOverReading } from '../items/inventory/inventory_reader';
import { backpackSerialsFromRows } from '../items/inventory/inventory_reading';
import { setTarget } from '../players/targets';
import { appendActivity } from '../shell/activity';
import type { ActionReply } from '../shell/game_status';
import { actionSucceeded } from '../shell/replies';
import { state } from '../shell/state';
import { runScopedPlayerAction } from './scoped_run';

/** Reading and deleting hundreds of items takes its time, in milliseconds. */
const PATIENCE = 60_000;

/**
 * What goes with the order to delete the named player's items: their serials, so that they can be given back.
 * Throws when the inventory could not be read, for then nothing may be deleted.
 */
async function captureBackpackSerialsForCurrentTarget(): Promise<{ serials: string[] }> {
  const target = state.selectedTarget;
  const list = maybeById<HTMLSelectElement>('invTargetSelect');
  if (list) list.value = target;
  const reading = await readInventory(target);
  void takeOverReading(reading, target);
  if (reading.problem)
    throw new Error(`Nothing was deleted, because the inventory could not be read: ${reading.problem}`);
  // Reading takes long enough for somebody else to be named: here, on a phone or in the game's own menu.
  if (state.selectedTarget !== target) throw new Error('Nothing was deleted: the named player changed.');
  const named = await setTarget(target, { keepBoostScope: true, skipStatus: true, fromScopedRun: true });
  if (named?.data?.ok !== true) throw new Error('Nothing was deleted: the game did not confirm the player.');
  const serials = backpackSerialsFromRows(reading);
  if (reading.truncated)
    appendActivity(`The game named only ${serials.length} items of ${target}; Undo gives back these.`);
  return { serials };
}

let emptying = false;

/** Deletes the items of the players in the party-action scope. */
export async function runEmptyBackpackWithCapture(): Promise<ActionReply> {
  // A double click would begin again, and capture what is left in place of what was deleted.
  if (emptying) return { ok: false, message: 'Backpacks are being emptied already.' };
  emptying = true;
  try {
    const reply = await runScopedPlayerAction('chaos_empty_backpack', {
      payload: captureBackpackSerialsForCurrentTarget,
      timeoutMs: PATIENCE,
      kind: 'dev',
    });
    if (actionSucceeded(reply)) void refreshInventory();
    return reply;
  } finally {
    emptying = false;
  }
}

/** Gives deleted items back to the players in the party-action scope. */
export async function runUndoEmptyBackpack(): Promise<ActionReply> {
  const reply = await runScopedPlayerAction('chaos_undo_empty_backpack', {
    timeoutMs: PATIENCE,
    kind: 'dev',
  });
  if (actionSucceeded(reply)) void refreshInventory();
  return reply;
}
