import { callHost, hostOffers } from '../../../bridges/desktop_contract';
import { byId } from '../../../shared/dom/elements';
import { type LineKind, setLine, setText } from '../../../shared/dom/status_text';
import { isUnknown } from '../../../shared/outcome';
import { errorText } from '../../../shared/text';
import { enrichInventoryEntriesOffline } from '../../cards/offline_cards';
import { labelOf } from '../../players/scopes_model';
import { bridgeAction } from '../../shell/actions';
import { appendActivity } from '../../shell/activity';
import { getValue } from '../../shell/form';
import { state } from '../../state';
import { invRefreshFilterOptions, invRenderAll } from './inventory_grids';
import {
  entriesIn,
  type Inventory,
  type InventoryReading,
  mergeOlderReads,
  needsOlderReads,
  readingOf,
} from './inventory_reading';
import { dropSelection } from './inventory_selection';

/** The game may be busy for long, in milliseconds. */
const PATIENCE = 60_000;

let refreshing = false;
/** Counts refreshes, so that the stored inventory never replaces a fresh one. */
let inventoryRefreshGeneration = 0;
/** The reading that came last. An earlier one whose cards take longer must not replace it. */
let newest: InventoryReading | undefined;
/** When the shown inventory was stored; empty for one that was read just now. */
let inventorySavedAt = '';

/** Not in the status bar: boosts refresh the inventory too, and their own result stands there. */
const say = (text: string, kind: LineKind) => setLine(byId('invStatus'), text, kind);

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
  if (refreshing) return say('Inventory refresh already running…', 'warning');
  inventoryRefreshGeneration++;
  const target = getValue('invTargetSelect') || state.selectedTarget;
  if (!target && !state.players.length)
    return say('Refresh Status on Boosting first, then pick a party player.', 'warning');
  refreshing = true;
  say('Reading inventory from bridge...', 'warning');
  showReadingLine(target ? `Reading: ${labelOf(target, state.players)}…` : 'Reading: …');
  appendActivity('Inventory: refreshing...');
  try {
    await takeOverReading(await readInventory(target), target);
  } catch (error) {
    const problem = `Inventory refresh failed: ${errorText(error)}`;
    say(problem, 'bad');
    appendActivity(`Inventory: ${problem}`);
  } finally {
    refreshing = false;
    invRenderReading();
  }
}

/** Shows a reading that was just made, and keeps it for times without the game. */
export async function takeOverReading(reading: InventoryReading, target: string): Promise<void> {
  const { ok, queued, equipped, backpack } = reading;
  if (queued) {
    const wait =
      'Inventory read still queued — wait for serial delivery to finish, unpause in-game, then press Refresh Inventory again.';
    say(reading.message || wait, 'warning');
    appendActivity('Inventory: queued (retry after unpause / delivery).');
    return;
  }
  if (ok || equipped.length + backpack.length > 0) {
    await showReading(reading);
    if (newest !== reading) return;
  }
  const message = reading.message || (ok ? 'Inventory refreshed.' : 'Inventory refresh failed.');
  say(message, ok ? 'ok' : 'warning');
  appendActivity(`Inventory: ${message}`);
  const problem = ok && (await storeReading(reading, target));
  if (problem) say(`${message} Could not save inventory for offline use: ${problem}`, 'warning');
}

/** The facts of a long backpack take their time, so it is drawn without them first. */
async function showReading(reading: InventoryReading): Promise<void> {
  inventoryRefreshGeneration++;
  newest = reading;
  const equipped = await enrichInventoryEntriesOffline(reading.equipped);
  if (newest !== reading) return;
  state.invPage = 0;
  dropSelection();
  showInventory({ ...reading, equipped }, reading.reading, '');
  const backpack = await enrichInventoryEntriesOffline(reading.backpack);
  if (newest === reading) showInventory({ ...reading, equipped, backpack }, reading.reading, '');
}

function showInventory({ equipped, backpack, truncated }: Inventory, whose: string, savedAt: string): void {
  state.invEquipped = equipped;
  state.invBackpack = backpack;
  state.invTruncated = truncated;
  state.invReading = whose;
  inventorySavedAt = savedAt;
  invRenderReading();
  invRefreshFilterOptions();
  invRenderAll();
}

/** Stores the rows as the game sent them; answers why that failed, or the empty text. */
async function storeReading(read: InventoryReading, target: string): Promise<string> {
  if (!hostOffers('saveInventorySnapshot')) return '';
  const { truncated, equipped, backpack } = read;
  const saved = await callHost('saveInventorySnapshot', {
    version: 1,
    saved_at: new Date().toISOString(),
    reading: read.reading || `Player ${target || 'unknown'}`,
    truncated,
    equipped,
    backpack,
  });
  if (isUnknown(saved)) return `No answer: ${saved.reason}`;
  return saved.ok ? '' : saved.message || 'Save failed.';
}

/** Shows the inventory that was read last in an earlier run. */
export async function restoreInventorySnapshot(): Promise<void> {
  if (!hostOffers('loadInventorySnapshot')) return;
  const before = inventoryRefreshGeneration;
  const { ok, message, snapshot } = await callHost('loadInventorySnapshot');
  if (!ok) {
    const reason = message || 'Could not read saved inventory.';
    return appendActivity(`Inventory: saved inventory could not be loaded: ${reason}`);
  }
  if (!snapshot || inventoryRefreshGeneration !== before) return;
  const equipped = await enrichInventoryEntriesOffline(entriesIn(snapshot.equipped));
  const backpack = await enrichInventoryEntriesOffline(entriesIn(snapshot.backpack));
  if (inventoryRefreshGeneration !== before) return;
  showInventory({ equipped, backpack, truncated: snapshot.truncated }, snapshot.reading, snapshot.saved_at);
  const hint =
    'Showing saved inventory. Refresh Inventory updates it from the selected player when BL4 is running.';
  say(hint, 'warning');
}

/** Draws whose inventory is shown. */
function invRenderReading(): void {
  const whose = state.invReading;
  const saved = `Saved inventory — ${whose || 'Unknown player'} — ${new Date(inventorySavedAt).toLocaleString()}`;
  showReadingLine(inventorySavedAt ? saved : whose || 'Reading: none');
}

function showReadingLine(text: string): void {
  // The game's words may be a bare name. While no item is shown, others write this line too.
  const isName = text === state.invReading && state.invEquipped.length + state.invBackpack.length > 0;
  byId('invReading').toggleAttribute('data-i18n-skip', isName);
  setText(byId('invReading'), text);
}
