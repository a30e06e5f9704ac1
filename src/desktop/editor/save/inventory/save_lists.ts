import { byId } from '../../../../shared/dom/elements';
import { toggleSection } from '../../shell/panels';
import type { HeldItem } from '../text/inventory';
import { ItemList } from './cards/item_list';
import { saveInventory } from './save_inventory';

/** The item lists of the save tab, each with the panel that holds it. */
const LISTS = [
  {
    location: 'equipped',
    name: 'equipped',
    containerId: 'equipped-slots-container',
    panelId: 'equipped-slots-content',
  },
  {
    location: 'backpack',
    name: 'backpack',
    containerId: 'backpack-items-container',
    panelId: 'backpack-items-content',
    paging: { storageKey: 'backpackItemsPerPage', sizes: [10, 20, 50, 100, 1000], allPagesUpTo: 7 },
  },
  {
    location: 'lost_loot',
    name: 'lost-loot',
    containerId: 'lost-loot-items-container',
    panelId: 'lost-loot-items-content',
    paging: { storageKey: 'lostLootItemsPerPage', sizes: [10, 20, 50, 100, 200], allPagesUpTo: 12 },
  },
] as const;

let lists: readonly ItemList[] = [];

export function wireSaveLists(): void {
  lists = LISTS.map((options) => new ItemList(saveInventory, options));
}

/** Opens the panel of an item of the save and brings its card into view. */
export async function revealItem(item: HeldItem): Promise<void> {
  const at = LISTS.findIndex(({ location }) => location === item.location);
  const panelId = LISTS[at]?.panelId;
  if (panelId && byId(panelId).hidden) toggleSection(panelId);
  await lists[at]?.reveal(item);
}
