/*
 * Carries out what the user does with inventory items: copying their serials, handing them to
 * Serial Rewards, Serial Tools or the editor, and giving copies to a player. Each action takes its
 * serials from the selection, the item shown in detail or the filtered rows at the moment of the
 * click, and reports through sayInventory. Giving is the one that sends to the game: it settles
 * the numbers, sends one order and words the reply.
 */
import { copyToClipboard } from '../../../shared/dom/clipboard';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { labelOf } from '../../players/scopes_model';
import { appendActivity } from '../../shell/activity';
import { boolFromSelect, getInt, getValue, setTextValue } from '../../shell/form';
import { actionSucceeded, outcomeOf } from '../../shell/replies';
import { state } from '../../state';
import { showPanel } from '../../workspace/panel_shortcuts';
import { workspace } from '../../workspace/workspace';
import { sendSerialPayload } from '../delivery/delivery';
import { MOST_COPIES } from '../delivery/delivery_text';
import { pasteSerials, unsentCodes } from '../delivery/give_items';
import { convertSerialTools } from '../serial_tools/converter';
import { serialsOf } from './inventory_model';
import { messageOf } from './inventory_reading';
import { invSelectedEntries } from './inventory_selection';
import { sayInventory } from './inventory_status';

const invSelectedSerials = () => serialsOf(invSelectedEntries());
/**
 * The item shown in detail as a list of one or none, so that wireHandOver can treat it like a
 * selection.
 */
const shownSerials = () => serialsOf(state.invSelectedEntry ? [state.invSelectedEntry] : []);
const fillField = (id: string, value: string) => setTextValue(byId<HTMLTextAreaElement>(id), value);

/**
 * Empty text never reaches the clipboard; it gives the warning in `nothing` instead.
 */
async function copy(text: string, done: string, nothing = 'No serial selected.'): Promise<void> {
  if (!text) sayInventory(nothing, 'warning');
  else if (await copyToClipboard(text)) sayInventory(done, 'ok');
  else sayInventory('Clipboard write failed.', 'bad');
}

const invCopySerial = () => copy(getValue('invDetailSerial'), 'Serial copied.');

function invCopyVisibleSerials(): Promise<void> {
  // A selection goes before the filter. If none of the selected items has a usable serial, the
  // warning appears; the visible ones are not copied in their place.
  const selected = state.invSelectedKeys.size > 0;
  // "Visible" means every row that passes the filters, on all pages: with 100 such rows the copy
  // covers 100, not just the 72 tiles of the first page.
  const serials = selected ? invSelectedSerials() : serialsOf(state.invFiltered);
  const done = `Copied ${serials.length} ${selected ? 'selected' : 'visible'} serial(s).`;
  return copy(serials.join('\n'), done, 'No selected or visible serials to copy.');
}

/** Binds a button that takes serials to another tool. */
function wireHandOver(id: string, serialsNow: () => string[], handOver: (serials: string[]) => void): void {
  byId(id).addEventListener('click', () => {
    // Read at the click and not when the button is bound, because the selection changes in
    // between. The tool is not opened for an empty list.
    const serials = serialsNow();
    if (serials.length) handOver(serials);
    else sayInventory('Select an item first.', 'warning');
  });
}

function invSendToSerialRewards(serials: string[]): void {
  pasteSerials(serials);
  showPanel('boost-serial');
  sayInventory(`Pasted ${serials.length} serial(s) into Serial Rewards on Boosting.`, 'ok');
  appendActivity(`Inventory: sent ${serials.length} serial(s) to Serial Rewards.`);
}

/**
 * Takes the first serial of the list. The field is filled before the conversion starts, which is
 * not waited for.
 */
function invOpenInSerialTools([serial = '']: string[]): void {
  fillField('serialToolsInput', serial);
  showPanel('serial-tools-main');
  void convertSerialTools();
  sayInventory('Opened serial in Serial Tools.', 'ok');
}

/** The editor takes an item only by pasting, so the serial also goes to the clipboard. */
function invOpenInDorvEditor([serial = '']: string[]): void {
  fillField('serialToolsInput', serial);
  // Pastes only when unsentCodes() reports nothing, so codes that still wait there are left as
  // they are.
  if (!unsentCodes()) pasteSerials([serial]);
  void convertSerialTools({ quiet: true });
  void copy(serial, 'Serial ready — use Dorv Editor with Serial Tools / pasted @U.');
  workspace.open('dorv-editor');
  appendActivity('Inventory: opened item toward Dorv Editor.');
}

/** A field's whole number within its bounds; the field then shows what is sent. */
function settledNumber(id: string, most: number, fallback: number): number {
  // Writing the number back keeps the field and the order the same: if getInt settles on another
  // value than the typed one, the user sees it.
  const value = getInt(id, 1, most, fallback);
  fillField(id, String(value));
  return value;
}

/** Gives copies of the selected items. What goes to whom is fixed before the first wait. */
async function invGiveSerialToGame(): Promise<void> {
  const serials = invSelectedSerials();
  if (!serials.length) return sayInventory('Select an item with a valid @U serial first.', 'warning');
  const receiver = getValue('invGiveTargetSelect');
  if (!receiver)
    return sayInventory('Pick a Give-to player (separate from Party player / viewing).', 'warning');
  // The cap is both the upper bound and the fallback of the level, so a field without a usable
  // number means the highest level the game allows.
  const cap = state.gameParameters.item_level_cap;
  const copies = settledNumber('invSerialCopies', MOST_COPIES, 1);
  const level = settledNumber('invSerialLevel', cap, cap);
  const overrideLevel = boolFromSelect('invSerialOverride');

  // The receiver and the viewed player may differ, so the messages name both.
  const [to, viewing] = [receiver, getValue('invTargetSelect')].map((value) => labelOf(value, state.players));
  const total = serials.length * copies;
  const what = `${serials.length} serial(s)${copies > 1 ? ` × ${copies}` : ''}`;
  // With 3 serials and 2 copies, `total` is 6, `what` reads "3 serial(s) × 2" and `counted` reads
  // "3 serial(s) × 2 (6 total)". With one copy both read "3 serial(s)".
  const counted = copies > 1 ? `${serials.length} serial(s) × ${copies} (${total} total)` : what;
  const atLevel = overrideLevel ? ` at L${level}` : '';
  sayInventory(
    overrideLevel
      ? `Sending ${counted} at L${level} to ${to} (viewing ${viewing})...`
      : `Sending ${counted} to ${to} (viewing ${viewing})...`,
    'warning',
  );
  appendActivity(`Inventory: give ${what}${atLevel} to ${to} (view ${viewing}).`);

  // One serial a line. The level is passed even without the override; overrideLevel tells whether
  // it was asked for.
  const order = { mode: 'selected', receiver, text: serials.join('\n'), copies, overrideLevel, level };
  const reply = await sendSerialPayload({ ...order, output: byId('boostOutput'), label: 'Inventory' });
  const sent = total > 1 ? `Queued/sent ${counted} to ${to}.` : `Queued/sent to ${to}.`;
  // Words that came with the reply go first. The fixed sentences step in when there are none, and
  // outcomeOf picks the kind of line from the reply itself, not from the text.
  const message = messageOf(reply) || (actionSucceeded(reply) ? sent : 'Give serial failed.');
  sayInventory(message, outcomeOf(reply));
  appendActivity(`Inventory give: ${message}`);
}

/** Binds what can be done with selected items. */
export function wireItemActions(): void {
  byId('invCopyAllBtn').addEventListener('click', invCopyVisibleSerials);
  byId('invCopySerialBtn').addEventListener('click', invCopySerial);
  // Rewards take the whole selection; the two tools below take the item shown in detail.
  wireHandOver('invSendRewardsBtn', invSelectedSerials, invSendToSerialRewards);
  wireHandOver('invOpenToolsBtn', shownSerials, invOpenInSerialTools);
  wireHandOver('invOpenEditorBtn', shownSerials, invOpenInDorvEditor);
  onPress(byId('invGiveSerialBtn'), invGiveSerialToGame);
}
