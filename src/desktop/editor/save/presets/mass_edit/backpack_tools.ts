/*
 * Connects the shared mass edit rows to the open save's inventory, and turns each change they
 * report into a preset outcome for `showChange`.
 */
import { completePendingWrites } from '../../file/save_buffer';
import { saveInventory } from '../../inventory/save_inventory';
import { done } from '../outcomes';
import { isSaveValid, showChange } from '../save_document';
import { wireToolRows } from './tool_rows';
import { BACKPACK_WORDING } from './wording';

/** Binds the mass edit tools of the save tab. */
export function wireBackpackTools(): void {
  wireToolRows({
    prefix: '',
    statusId: 'save-decrypt-status',
    isStatusFar: true,
    changed: (working, { message }) => showChange(done(working, message, 'backpack', 'inventory')),
    target: {
      inventory: saveInventory,
      location: 'backpack',
      words: BACKPACK_WORDING,
      isReadable() {
        // Edits still held back must reach the text first, or the validity check would judge an
        // outdated one.
        completePendingWrites();
        return isSaveValid();
      },
    },
  });
}
