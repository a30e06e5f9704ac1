/**
 * An edit session remembers which slot an item came from, to write it back there. The slot that was opened last is open
 * for whatever comes into a builder or the validator from then on; what was there before keeps the slot that it had.
 */
import type { HeldItem, Inventory } from '../../text/inventory';
import { saveInventory } from '../save_inventory';

/** The slot under edit: the number of a backpack or bank slot, the key of an equipped one. */
export interface EditSession {
  readonly kind: 'backpack' | 'equipped' | 'bank';
  readonly slot: string;
}

interface Source {
  readonly inventory: Inventory;
  readonly id: number;
  readonly serial: string;
}

/** Answers what stands for the item in one place where items are edited; nothing while the place is empty. */
type Workbench = () => object | null;

let latest: Source | null = null;
/** Items that were on a workbench before the latest slot was opened → the slot that was open for them. */
const former = new WeakMap<object, Source | null>();
const workbenches = new Set<Workbench>();
const listeners = new Set<() => void>();

export function addWorkbench(itemOn: Workbench): void {
  workbenches.add(itemOn);
}

/** Opens an item's slot. Lost loot has no slot to return to, so for that none is open. */
export function setInventoryEditSession(inventory: Inventory, { id, serial, location }: HeldItem): void {
  for (const itemOn of workbenches) {
    const item = itemOn();
    if (item && !former.has(item)) former.set(item, latest);
  }
  latest = location === 'lost_loot' ? null : { inventory, id, serial };
  inventory.onChange(tellListeners);
  tellListeners();
}

/** Ends the session of an item on a workbench, or without one the latest. */
export const clearInventoryEditSession = (item?: object) => replaceSource(item, null);

/** Keeps the slot of an item open that has got another serial. */
export function continueEditSession(item: object, serial: string): void {
  const source = sourceOf(item);
  replaceSource(item, source && { ...source, serial });
}

function replaceSource(item: object | undefined, source: Source | null): void {
  const before = sourceOf(item);
  if (item && former.has(item)) former.set(item, source);
  if (before === latest) latest = source;
  tellListeners();
}

const sourceOf = (item?: object) => (item && former.has(item) ? former.get(item) : latest) ?? null;

/**
 * What now stands in the slot that is open for an item. There is none once it is gone, has another serial, or its file
 * is closed.
 */
export function editedItem(item?: object): { inventory: Inventory; item: HeldItem } | null {
  const source = sourceOf(item);
  const found = source?.inventory.item(source.id);
  return source && found?.serial === source.serial ? { inventory: source.inventory, item: found } : null;
}

/** The slot that is open for an item, by the number that it has now. */
export function editSession(item?: object): EditSession | null {
  const found = editedItem(item)?.item;
  if (!found || found.location === 'lost_loot') return null;
  return { kind: found.location, slot: found.location === 'equipped' ? found.key : String(found.slot) };
}

/** Calls back whenever a session may have changed, and when a save is opened or closed. */
export function onEditSessionChange(listener: () => void): void {
  listeners.add(listener);
  saveInventory.onChange(tellListeners);
}

function tellListeners(): void {
  for (const listener of listeners) listener();
}
