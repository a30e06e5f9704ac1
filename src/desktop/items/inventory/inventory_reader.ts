import { callHost, hostOffers } from '../../../bridges/desktop_contract';
import { maybeById } from '../../../shared/dom/elements';
import { setLine, setText } from '../../../shared/dom/status_text';
import { labelOf } from '../../players/scopes_model';
import { bridgeAction } from '../../shell/actions';
import { appendActivity } from '../../shell/activity';
import { getValue } from '../../shell/form';
import { state } from '../../state';
import { type InventoryReading, mergeOlderReads, needsOlderReads, readingOf } from './inventory_reading';

/** The game may be busy for long, in milliseconds. */
const PATIENCE = 60_000;

/** Whose inventory `state` holds. */
const shownInventory = {
  /** In the game's words; empty for nobody. */
  reading: '',
  truncated: false,
  /** When it was stored; empty for one that was read just now. */
  savedAt: '',
};

let refreshing = false;
/** Counts refreshes, so that the stored inventory never replaces a fresh one. */
let generation = 0;

/** Reads what a player wears and carries; without a player, what the named one does. Never rejects. */
export async function readInventory(target: string): Promise<InventoryReading> {
  const payload = target ? { target_player: target } : {};
  const reply = await bridgeAction('read_inventory', payload, PATIENCE);
  if (!needsOlderReads(reply)) return readingOf(reply);
  appendActivity('Inventory: falling back to read_equipped + read_backpack...');
  const worn = await bridgeAction('read_equipped_serials', payload, PATIENCE);
  return mergeOlderReads(worn, await bridgeAction('read_backpack_serials', payload, PATIENCE));
}

/** Reads the inventory of the player chosen on the inventory page, else of the named one, and shows it. */
export async function refreshInventory(): Promise<void> {
  const line = maybeById('invStatus');
  if (refreshing) return setLine(line, 'Inventory refresh already running…', 'warning');
  generation++;
  const target = getValue('invTargetSelect') || state.selectedTarget;
  if (!target && !state.players.length)
    return setLine(line, 'Refresh Status on Boosting first, then pick a party player.', 'warning');
  refreshing = true;
  setLine(line, 'Reading inventory from bridge...', 'warning');
  setText(maybeById('invReading'), target ? `Reading: ${labelOf(target, state.players)}…` : 'Reading: …');
  appendActivity('Inventory: refreshing...');
  const reading = await readInventory(target);
  refreshing = false;
  await takeOverReading(reading, target);
}

/** Shows a reading that was just made, and keeps it for times without the game. */
export async function takeOverReading(reading: InventoryReading, target: string): Promise<void> {
  const line = maybeById('invStatus');
  const { ok, queued, equipped, backpack, truncated } = reading;
  if (!queued && (ok || equipped.length + backpack.length > 0)) {
    generation++;
    state.invEquipped = equipped;
    state.invBackpack = backpack;
    Object.assign(shownInventory, { reading: reading.reading, truncated, savedAt: '' });
  }
  invRenderReading();
  if (queued) {
    const wait =
      'Inventory read still queued — wait for serial delivery to finish, unpause in-game, then press Refresh Inventory again.';
    setLine(line, reading.message || wait, 'warning');
    appendActivity('Inventory: queued (retry after unpause / delivery).');
    return;
  }
  const message = reading.message || (ok ? 'Inventory refreshed.' : 'Inventory refresh failed.');
  setLine(line, message, ok ? 'ok' : 'warning');
  appendActivity(`Inventory: ${message}`);
  if (!ok || !hostOffers('saveInventorySnapshot')) return;
  const saved = await callHost('saveInventorySnapshot', {
    version: 1,
    saved_at: new Date().toISOString(),
    reading: reading.reading || `Player ${target || 'unknown'}`,
    truncated,
    equipped,
    backpack,
  });
  if (saved.ok) return;
  const problem = `${message} Could not save inventory for offline use: ${saved.message || 'Save failed.'}`;
  setLine(line, problem, 'warning');
}

/** Shows the inventory that was read last in an earlier run. */
export async function restoreInventorySnapshot(): Promise<void> {
  if (!hostOffers('loadInventorySnapshot')) return;
  const before = generation;
  const reply = await callHost('loadInventorySnapshot');
  if (!reply.ok) {
    const reason = reply.message || 'Could not read saved inventory.';
    appendActivity(`Inventory: saved inventory could not be loaded: ${reason}`);
    return;
  }
  const { snapshot } = reply;
  if (!snapshot || generation !== before) return;
  state.invEquipped = Array.isArray(snapshot.equipped) ? snapshot.equipped : [];
  state.invBackpack = Array.isArray(snapshot.backpack) ? snapshot.backpack : [];
  const { reading, truncated, saved_at: savedAt } = snapshot;
  Object.assign(shownInventory, { reading, truncated, savedAt });
  invRenderReading();
  const hint = 'Refresh Inventory updates it from the selected player when BL4 is running.';
  setLine(maybeById('invStatus'), `Showing saved inventory. ${hint}`, 'warning');
}

/** Draws whose inventory is shown. */
function invRenderReading(): void {
  const { reading, savedAt } = shownInventory;
  const saved = `Saved inventory — ${reading || 'Unknown player'} — ${new Date(savedAt).toLocaleString()}`;
  setText(maybeById('invReading'), savedAt ? saved : reading || 'Reading: none');
}
