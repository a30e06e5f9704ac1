/** The slots of saves and profiles, as items remember them that are worked on elsewhere. */
import { profileState } from '../../../profile/file/profile_buffer';
import { differInLevelOnly } from '../../../serial/level';
import { type OpenedSave, saveEditorState } from '../../file/save_state';
import type { HeldItem, Inventory } from '../../text/inventory';

/** A slot with the item that was last seen in it. */
export interface ItemSlot {
  readonly inventory: Inventory;
  readonly id: number;
  readonly serial: string;
  /** The file that was open then. */
  readonly file: OpenedSave | null;
}

/** A slot as the buttons name it: by the number of a backpack or bank slot, or by the key of an equipped one. */
export interface SlotName {
  readonly kind: 'backpack' | 'equipped' | 'bank';
  readonly slot: string;
}

export const slotOf = (inventory: Inventory, { id, serial, location }: HeldItem): ItemSlot => ({
  inventory,
  id,
  serial,
  file: (location === 'bank' ? profileState : saveEditorState).opened,
});

/**
 * The item in a slot, as it is now. Nothing once it is gone with its file, or another one lies there. The page may set
 * the level of all items at once: they stay the same items.
 */
export function itemInSlot({ inventory, id, serial }: ItemSlot): HeldItem | undefined {
  const item = inventory.item(id);
  return item && (item.serial === serial || differInLevelOnly(item.serial, serial)) ? item : undefined;
}

/** A slot that an item can return to, by the name that it has now. */
export function nameOfSlot(slot: ItemSlot | null): SlotName | null {
  const item = slot && itemInSlot(slot);
  if (!item || item.location === 'lost_loot') return null;
  return { kind: item.location, slot: item.location === 'equipped' ? item.key : String(item.slot) };
}

/**
 * Whether what was written into a slot is still there, or what has become of it by another hand: an undo may have taken
 * it out. What is closed stays as it was last written.
 */
export function isStillInSlot({ inventory, id, serial, file }: ItemSlot): boolean {
  const isOpen = [saveEditorState.opened, profileState.opened].includes(file);
  return isOpen ? inventory.item(id) !== undefined : (file?.storedText.includes(serial) ?? false);
}
