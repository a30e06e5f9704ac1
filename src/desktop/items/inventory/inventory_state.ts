import type { InventoryEntry } from '../../../bridges/desktop_contract';
import { NOBODY } from '../../../shared/chosen_player';

/** The inventory that is shown, how it is looked at, and who gets items from it. */
export const inventoryState = {
  invEquipped: [] as InventoryEntry[],
  invBackpack: [] as InventoryEntry[],
  /** Whose inventory it is, in the game's words; empty for nobody's. */
  invReading: '',
  /** The game left out some of the backpack. */
  invTruncated: false,
  /** The backpack rows that pass the filters, sorted, of all pages. */
  invFiltered: [] as InventoryEntry[],
  invSort: 'recent',
  invSortDir: 'desc' as 'asc' | 'desc',
  invCategory: 'All',
  /** Counts from 0. */
  invPage: 0,
  invSelectedKeys: new Set<string>(),
  invSelectionAnchor: '',
  invMultiSelect: false,
  /** The row in the detail pane. */
  invSelectedEntry: undefined as InventoryEntry | undefined,
  /** Whose inventory "Refresh Inventory" reads, and who gets copies of what is selected there. */
  invViewed: NOBODY,
  invGiveTarget: NOBODY,
};
