/** Where finished items of the builders and the validator enter the save or the profile. */
import { byId } from '../../../../../shared/dom/elements';
import { showNotification } from '../../../shell/notifications';
import { VUZED_BACKPACK_TOAST_ID } from '../../../trueforge/builder/messages';
import { saveEditorState } from '../../file/save_state';
import { addSlots, isSaveSerial, setOwnStateFlags, setSerial } from '../../text/item_edits';
import { SEEN } from '../../text/state_flags';
import { saveInventory } from '../save_inventory';
import { type ItemSlot, itemInSlot, nameOfSlot, slotOf } from './item_slot';

export type Written = { ok: true } | { ok: false; message: string };

export const NO_BACKPACK = 'Backpack section not found in YAML.';
export const NO_SERIAL = 'This is no item serial: one begins with @Ug and holds no blanks or quotes.';

/** Asks for a save without leaving the tab. */
export function loadSaveFileFromItemEditor(): void {
  byId('save-file-input').click();
}

/** Puts items into new backpack slots, and answers those; nothing when that is refused, which the user is told. */
export function addItemsToBackpack(serials: readonly string[], done: string): ItemSlot[] | undefined {
  if (!saveEditorState.opened) return refuse('Save not ready. Open Save Editor and load a save.');
  if (!serials.every(isSaveSerial)) return refuse('Invalid serial for backpack.');
  const items = serials.map((serial) => ({ serial }));
  const added = saveInventory.edit((outline) => addSlots(outline, 'backpack', items));
  if (!added) return refuse(NO_BACKPACK);
  announce(done);
  return added.map((item) => slotOf(saveInventory, item));
}

/**
 * Writes a serial over the one in a slot, and over that one's copy, and answers the slot as it is then. It keeps its
 * flags. An item that has not changed leaves the file as it was.
 */
export function overwriteSlot(slot: ItemSlot, serial: string): ItemSlot | undefined {
  const { inventory } = slot;
  const [item, name] = [itemInSlot(slot), nameOfSlot(slot)];
  if (!item || !name) return refuse('No source slot is active for overwrite.');
  const isBank = name.kind === 'bank';
  if (!isSaveSerial(serial))
    return refuse(isBank ? 'Invalid serial for bank.' : 'Invalid serial for backpack.');
  if (serial !== item.serial)
    inventory.edit((outline) => [
      ...setSerial(outline, item, serial),
      ...(isBank && !Number(item.state_flags) ? setOwnStateFlags(outline, item, SEEN) : []),
    ]);
  const done = {
    backpack: `Item overwritten in slot ${name.slot}`,
    equipped: `Updated equipped slot: ${name.slot}`,
    bank: `✅ Bank slot ${item.key} updated!`,
  };
  announce(done[name.kind]);
  return { ...slot, serial };
}

function announce(message: string): void {
  showNotification(message, 'success', { replaceId: VUZED_BACKPACK_TOAST_ID, durationMs: 4000 });
}

function refuse(message: string): undefined {
  showNotification(message, 'error', { replaceId: VUZED_BACKPACK_TOAST_ID, durationMs: 5000 });
}
