/** The boxes of the save tab into which items are pasted to be added. */
import { showMessage, withdrawMessage } from '../../../../../shared/dom/dialogs';
import { byId, fieldText } from '../../../../../shared/dom/elements';
import { onPress } from '../../../../../shared/dom/press';
import { shorten } from '../../../../../shared/text';
import { isWhole } from '../../../serial/base85';
import { looksLikeSerial, pastedItem, readPastedItems } from '../../../serial/pasted_items';
import { showNotification } from '../../../shell/notifications';
import { showSaveStatus } from '../../../shell/status_line';
import type { Splice } from '../../../yaml/splices';
import { whileSaveChanges } from '../../file/save_busy';
import { saveEditorState } from '../../file/save_state';
import { addLostLoot, addSlots, isSaveSerial } from '../../text/item_edits';
import type { SaveOutline } from '../../text/outline';
import { stateFlagLabel } from '../../text/state_flags';
import { showStateFlags } from '../cards/card_pieces';
import { decodeYamlInventory } from '../decoding';
import { NO_BACKPACK, type Written } from '../handoff/builder_items';
import { lineOf } from '../items/item_lines';
import { hideProgress, showProgress } from '../progress_box';
import { saveInventory } from '../save_inventory';
import { revealItem } from '../save_lists';
import { type EncodedLines, encodeLines, serialOfPasted } from './encode_lines';

const MOST_COPIES = 999;
const HINT_LENGTH = 40;
const BULK_PROGRESS = 'save-bulk-progress';
const BUSY = 'Cannot add items while another process is running. Please wait.';
const SAVE_GONE = 'Save file not loaded. Please go to Save Editor tab and decrypt a save file first.';

/** What an adder has to say, and how many items it has added. */
interface Report {
  added: number;
  message: string;
}

const failed = (message: string): Report => ({ added: 0, message: `❌ ${message}` });

export function wireAdders(): void {
  showStateFlags(byId('quantity-adder-tag-group'), '');
  onPress(byId('add-to-backpack-btn'), addSerialToBackpack);
  onPress(byId('add-to-lost-loot-btn'), addSerialToLostLoot);
  onPress(byId('bulk-add-button'), addFromBulkBox);
  onPress(byId('quantity-adder-button'), () => runAdder('quantity-adder-status', addQuantityItems));
}

/** Adds the items that stand in the box of the bulk adder. */
export const addFromBulkBox = () => runAdder('save-bulk-status', addBulkItems);

/** The page scrolls away to the new cards, so a success is a notice too. */
async function runAdder(statusId: string, add: () => Promise<Report>): Promise<Report> {
  showSaveStatus(statusId, '', true);
  const { added, message } = saveEditorState.isProcessing
    ? failed(BUSY)
    : await whileSaveChanges('Adding items to backpack', add);
  showSaveStatus(statusId, message, added > 0);
  if (added) showNotification(message, 'success', { replaceId: 'save-items-added', durationMs: 5000 });
  return { added, message };
}

/** Adds one pasted item, a serial or an item-code line, to the save that is open now. */
async function addPasted(
  text: string,
  add: (outline: SaveOutline, serial: string) => Splice[] | undefined,
  { noPlace = NO_BACKPACK, renumber = false } = {},
): Promise<Written> {
  const item = pastedItem(text);
  if (/\n/.test(item))
    return { ok: false, message: 'Please enter one item on one line. The Bulk Item Adder takes a list.' };
  const { opened } = saveEditorState;
  const reply = await serialOfPasted(item);
  if (!reply.ok) return reply;
  if (!opened || saveEditorState.opened !== opened) return { ok: false, message: SAVE_GONE };
  const [first] = saveInventory.edit((outline) => add(outline, reply.serial), { renumber }) ?? [];
  if (!first) return { ok: false, message: noPlace };
  await revealItem(first);
  return { ok: true };
}

/** Adds the item that stands in a field, at a press of the button that is named `about`. */
async function addFromField(
  fieldId: string,
  about: string,
  add: (text: string) => Promise<Written>,
): Promise<void> {
  withdrawMessage(about);
  const text = fieldText(fieldId);
  if (!text) return showMessage('Please enter a serial to add.', about);
  const written = await whileSaveChanges('Adding an item', () => add(text));
  const isStillThere = fieldText(fieldId) === text;
  if (written.ok && isStillThere) byId<HTMLTextAreaElement>(fieldId).value = '';
  // The next item may stand there by now, and must not be taken for the one that failed.
  if (!written.ok)
    showMessage(isStillThere ? written.message : `${written.message} (${shorten(text, HINT_LENGTH)})`, about);
}

const addSerialToBackpack = () =>
  addFromField('add-to-backpack-serial-input', 'Add to Backpack', (text) =>
    addPasted(text, (outline, serial) => addSlots(outline, 'backpack', [{ serial }])),
  );

const addSerialToLostLoot = () =>
  addFromField('add-to-lost-loot-serial-input', 'Add to Lost Loot', (text) =>
    addPasted(text, addLostLoot, { noPlace: 'Lost loot section not found in YAML.' }),
  );

async function addQuantityItems(): Promise<Report> {
  const text = fieldText('quantity-adder-serial-input');
  const count = Number(fieldText('quantity-adder-count'));
  const stateFlags = fieldText('quantity-adder-tag-group');
  if (!text) return failed('Please enter a serial.');
  if (count < 1 || count > MOST_COPIES) return failed('Please enter a valid quantity (1-999).');
  const written = await addPasted(
    text,
    (outline, serial) => addSlots(outline, 'backpack', Array(count).fill({ serial, stateFlags })),
    { renumber: true },
  );
  if (!written.ok) return failed(written.message);
  const message = `✅ Successfully added ${count} ${count === 1 ? 'item' : 'items'} to backpack${stateFlags ? ` with ${stateFlagLabel(stateFlags)}` : ''}!`;
  return { added: count, message };
}

async function addBulkItems(): Promise<Report> {
  const text = fieldText('save-bulk-items-input');
  if (!text) return failed('Please paste item serials');
  const pasted = readPastedItems(text);
  if (pasted.length === 0) return failed('No valid serials found. Please check your input format.');
  const { opened } = saveEditorState;
  const { serials: encoded, cause } = await serialsOf(pasted);
  const serials = encoded.filter((serial) => isSaveSerial(serial) && isWhole(serial));
  const lost = pasted.length - serials.length;
  if (serials.length === 0)
    return failed([`Failed to process any items. ${lost} items failed.`, cause].filter(Boolean).join(' '));
  if (!opened || saveEditorState.opened !== opened) return failed(SAVE_GONE);
  const items = serials.map((serial) => ({ serial }));
  const [first] = saveInventory.edit((outline) => addSlots(outline, 'backpack', items)) ?? [];
  if (!first) return failed(`${NO_BACKPACK} Please ensure you have a valid save file YAML.`);
  await revealItem(first);
  await decodeYamlInventory().catch(() => {});
  const unread = serials.filter((serial) => !lineOf(serial)).length;
  const total = saveInventory.items().filter(({ location }) => location === 'backpack').length;
  const message =
    `✅ Successfully added ${serials.length} items to backpack${lost ? ` (${lost} failed)` : ''}` +
    `${unread ? ` (${unread} slots may have invalid/unsupported serials)` : ''}. Backpack shows ${total} items.`;
  return { added: serials.length, message };
}

/** The serial of each pasted item, in their order; empty for a line that could not be encoded. */
async function serialsOf(pasted: readonly string[]): Promise<EncodedLines> {
  const lines = pasted.filter((item) => !looksLikeSerial(item));
  try {
    const { serials, cause } = await encodeLines(lines, (text, share) =>
      showProgress(BULK_PROGRESS, text, share),
    );
    let next = 0;
    return { serials: pasted.map((item) => (looksLikeSerial(item) ? item : (serials[next++] ?? ''))), cause };
  } finally {
    hideProgress(BULK_PROGRESS);
  }
}
