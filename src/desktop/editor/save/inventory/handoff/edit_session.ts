/** An edit session remembers which slot the item in a builder or the validator came from, to write it back there. */
import type { HeldItem, Inventory } from '../../text/inventory';
import { saveInventory } from '../save_inventory';

/** The slot under edit: the number of a backpack or bank slot, the key of an equipped one. */
export interface EditSession {
  readonly kind: 'backpack' | 'equipped' | 'bank';
  readonly slot: string;
}

let source: { inventory: Inventory; id: number; serial: string } | null = null;
const listeners = new Set<() => void>();

/** Begins a session for an item. Lost loot has no slot to return to and ends the former session all the same. */
export function setInventoryEditSession(inventory: Inventory, { id, serial, location }: HeldItem): void {
  source = location === 'lost_loot' ? null : { inventory, id, serial };
  inventory.onChange(tellListeners);
  tellListeners();
}

export function clearInventoryEditSession(): void {
  source = null;
  tellListeners();
}

/** The item under edit as it stands now. There is none once it is gone, has another serial, or its file is closed. */
export function editedItem(): { inventory: Inventory; item: HeldItem } | null {
  const item = source?.inventory.item(source.id);
  return source && item?.serial === source.serial ? { inventory: source.inventory, item } : null;
}

/** The slot under edit, by the number that it has now. */
export function editSession(): EditSession | null {
  const item = editedItem()?.item;
  if (!item || item.location === 'lost_loot') return null;
  return { kind: item.location, slot: item.location === 'equipped' ? item.key : String(item.slot) };
}

/** Calls back whenever the session may have changed, and when a save is opened or closed. */
export function onEditSessionChange(listener: () => void): void {
  listeners.add(listener);
  saveInventory.onChange(tellListeners);
}

function tellListeners(): void {
  for (const listener of listeners) listener();
}
