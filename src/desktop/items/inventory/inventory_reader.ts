import { callHost, hostOffers, wasSilent } from '../../../bridges/desktop_contract';
import type { ActionId } from '../../../bridges/game_contract';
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

/** Whose inventory is being read now. */
let wanted: string | undefined;
/** Whether an inventory was asked for: the stored one never replaces a fresh one. */
let isAskedFor = false;
/** The reading that came last. An earlier one whose cards take longer must not replace it. */
let newest: InventoryReading | undefined;
/** When the shown inventory was stored; empty for one that was read just now. */
let inventorySavedAt = '';

/** Not in the status bar: boosts refresh the inventory too, and their own result stands there. */
const say = (text: string, kind: LineKind) => setLine(byId('invStatus'), text, kind);

/** Reads what a player wears and carries; without a player, what the named one does. Never rejects. */
export async function readInventory(target: string): Promise<InventoryReading> {
  const ask = async (action: ActionId) => {
    const reply = await bridgeAction(action, target ? { target_player: target } : {}, PATIENCE);
    // Reading changes nothing in the game, so there is nothing to check there.
    return reply.unanswered ? { ...reply, message: 'The game did not answer.' } : reply;
  };
  const reply = await ask('read_inventory');
  if (!needsOlderReads(reply)) return readingOf(reply);
  appendActivity('Inventory: falling back to read_equipped + read_backpack...');
  const worn = await ask('read_equipped_serials');
  return mergeOlderReads(worn, await ask('read_backpack_serials'));
}

/**
 * Reads the inventory of the player chosen on the inventory page, else of the named one, and shows it. Of several
 * players the one who was asked for last counts.
 */
export async function refreshInventory(): Promise<void> {
  const { away } = state.invViewed;
  const target = getValue('invTargetSelect') || (away ? '' : state.selectedTarget);
  if (wanted === target) return say('Inventory refresh already running…', 'warning');
  isAskedFor = true;
  // Nobody else is read in the place of a player who is away.
  if (!target && (away || !state.players.length))
    return say('Refresh Status on Boosting first, then pick a party player.', 'warning');
  wanted = target;
  say('Reading inventory from bridge...', 'warning');
  showReadingLine(target ? `Reading: ${labelOf(target, state.players)}…` : 'Reading: …');
  appendActivity('Inventory: refreshing...');
  try {
    const reading = await readInventory(target);
    if (wanted === target) await takeOverReading(reading, target);
  } catch (error) {
    const problem = `Inventory refresh failed: ${errorText(error)}`;
    say(problem, 'bad');
    appendActivity(`Inventory: ${problem}`);
  } finally {
    if (wanted === target) {
      wanted = undefined;
      invRenderReading();
    }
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
  isAskedFor = true;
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

/** Shows the inventory that was read last in an earlier run. Answers false when the host was silent. */
export async function restoreInventorySnapshot(): Promise<boolean> {
  if (!hostOffers('loadInventorySnapshot') || isAskedFor) return true;
  const reply = await callHost('loadInventorySnapshot');
  if (!reply.ok) {
    const reason = reply.message || 'Could not read saved inventory.';
    appendActivity(`Inventory: saved inventory could not be loaded: ${reason}`);
    return !wasSilent(reply);
  }
  const { snapshot } = reply;
  if (!snapshot) return true;
  const equipped = await enrichInventoryEntriesOffline(entriesIn(snapshot.equipped));
  const backpack = await enrichInventoryEntriesOffline(entriesIn(snapshot.backpack));
  if (isAskedFor) return true;
  showInventory({ equipped, backpack, truncated: snapshot.truncated }, snapshot.reading, snapshot.saved_at);
  const hint =
    'Showing saved inventory. Refresh Inventory updates it from the selected player when BL4 is running.';
  say(hint, 'warning');
  return true;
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
