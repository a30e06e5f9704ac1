/** Where finished items of the builders and the validator enter the save or the profile. */
import { byId } from '../../../../../shared/dom/elements';
import { showNotification } from '../../../shell/notifications';
import { VUZED_BACKPACK_TOAST_ID } from '../../../trueforge/builder/messages';
import { saveEditorState } from '../../file/save_state';
import { addSlots, isSaveSerial, setOwnStateFlags, setSerial } from '../../text/item_edits';
import { SEEN } from '../../text/state_flags';
import { saveInventory } from '../save_inventory';
import { clearInventoryEditSession, continueEditSession, editedItem, editSession } from './edit_session';

export type Written = { ok: true } | { ok: false; message: string };

export const NO_BACKPACK = 'Backpack section not found in YAML.';
export const NO_SERIAL = 'This is no item serial: one begins with @Ug and holds no blanks or quotes.';

/** Asks for a save without leaving the tab. */
export function loadSaveFileFromItemEditor(): void {
  byId('save-file-input').click();
}

/** Puts an item into a new backpack slot. An edit session goes on. */
export function addItemToBackpack(given: string): Written {
  const serial = given.trim();
  if (!saveEditorState.opened) return refuse('Save not ready. Open Save Editor and load a save.');
  if (!isSaveSerial(serial)) return refuse('Invalid serial for backpack.');
  const added = saveInventory.edit((outline) => addSlots(outline, 'backpack', [{ serial }]));
  return added ? announce('Added to backpack') : refuse(NO_BACKPACK);
}

/**
 * Writes the serial of an item in a builder over the one in its slot, and over that one's copy. The slot keeps its
 * flags, and the session ends, unless the builder shows a newer form of the item by now (`isEdited`). An item that has
 * not changed leaves the file as it was.
 */
export function overwriteEditedItem(given: string, from: object, isEdited = false): Written {
  const serial = given.trim();
  const edited = editedItem(from);
  const session = editSession(from);
  if (!edited || !session) return refuse('No source slot is active for overwrite.');
  const { inventory, item } = edited;
  const isBank = session.kind === 'bank';
  if (!isSaveSerial(serial))
    return refuse(isBank ? 'Invalid serial for bank.' : 'Invalid serial for backpack.');
  if (serial !== item.serial)
    inventory.edit((outline) => [
      ...setSerial(outline, item, serial),
      ...(isBank && !Number(item.state_flags) ? setOwnStateFlags(outline, item, SEEN) : []),
    ]);
  if (isEdited) continueEditSession(from, serial);
  else clearInventoryEditSession(from);
  const done = {
    backpack: `Item overwritten in slot ${session.slot}`,
    equipped: `Updated equipped slot: ${session.slot}`,
    bank: `✅ Bank slot ${item.key} updated!`,
  };
  return announce(done[session.kind]);
}

function announce(message: string): Written {
  showNotification(message, 'success', { replaceId: VUZED_BACKPACK_TOAST_ID, durationMs: 4000 });
  return { ok: true };
}

function refuse(message: string): Written {
  showNotification(message, 'error', { replaceId: VUZED_BACKPACK_TOAST_ID, durationMs: 5000 });
  return { ok: false, message };
}
