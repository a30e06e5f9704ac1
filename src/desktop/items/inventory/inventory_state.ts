import type { InventoryEntry } from '../../../bridges/desktop_contract';

/** The inventory that is shown, and who gets items from it. */
export const inventoryState = {
  invEquipped: [] as InventoryEntry[],
  invBackpack: [] as InventoryEntry[],
  invGiveTarget: '',
};
