/** What the controls of a card do to its item, in a save or in a profile. */
import { serializeDeserialized } from '../../../serial/service';
import { showSaveStatus } from '../../../shell/status_line';
import type { Splice } from '../../../yaml/splices';
import type { HeldItem, Inventory } from '../../text/inventory';
import { isSaveSerial, removeItem, setSerial } from '../../text/item_edits';
import type { SaveOutline } from '../../text/outline';
import { NO_SERIAL, type Written } from '../handoff/builder_items';
import { lineOf } from '../items/item_lines';

/** The item that a card stands for, wherever it has moved since the card was drawn. */
export interface ItemRef {
  readonly inventory: Inventory;
  readonly id: number;
}

const ITEM_GONE = 'Could not find this item in the save editor list.';
const ITEM_CHANGED = 'The item was changed meanwhile, so this change was not written.';

const STATUS_TIME = 3000;
let statusTimer = 0;

/** The item-code line of an item; empty when it has none or is gone. */
export const lineOfItem = ({ inventory, id }: ItemRef) => lineOf(inventory.item(id)?.serial ?? '') ?? '';

/** Changes an item as it stands now and answers how it was; nothing when it is gone. */
export function changeItem(
  { inventory, id }: ItemRef,
  change: (outline: SaveOutline, item: HeldItem) => readonly Splice[],
): HeldItem | undefined {
  const item = inventory.item(id);
  if (item) inventory.edit((outline) => change(outline, item), { renumber: item.location !== 'bank' });
  else inventory.changed();
  return item;
}

/** Gives an item and its copy another serial. */
export function changeSerial(ref: ItemRef, serial: string): Written {
  if (!isSaveSerial(serial)) return { ok: false, message: NO_SERIAL };
  const item = changeItem(ref, (outline, found) => setSerial(outline, found, serial));
  if (item?.location === 'equipped') showEquippedStatus(`✅ Updated ${item.key}`);
  return item ? { ok: true } : { ok: false, message: ITEM_GONE };
}

/** Takes a worn item off. Its copy stays in the backpack. */
export function clearEquippedSlot(ref: ItemRef): void {
  const item = changeItem(ref, removeItem);
  if (item) showEquippedStatus(`✅ Cleared ${item.key}`);
}

function showEquippedStatus(message: string): void {
  showSaveStatus('equipped-slots-status', message, true);
  clearTimeout(statusTimer);
  statusTimer = window.setTimeout(() => showSaveStatus('equipped-slots-status', '', true), STATUS_TIME);
}

/**
 * Makes an item what an item-code line says. Nothing is written when the item has changed while the service
 * was asked, or when `isWanted` says that a newer line has taken over.
 */
export async function changeLine(
  ref: ItemRef,
  line: string,
  { failure = 'Failed to serialize: ', isWanted = (): boolean => true } = {},
): Promise<Written> {
  const { inventory, id } = ref;
  const before = inventory.item(id)?.serial;
  return inventory.buffer.whileBusy('Encoding item serial', async () => {
    const reply = await serializeDeserialized(line);
    if (!reply.ok) return { ok: false, message: failure + reply.message };
    if (!isSaveSerial(reply.serial))
      return { ok: false, message: 'Serialization did not return a valid Base85 serial.' };
    const now = inventory.item(id)?.serial;
    if (!isWanted() || now !== before) return { ok: false, message: now ? ITEM_CHANGED : ITEM_GONE };
    return changeSerial(ref, reply.serial);
  });
}
