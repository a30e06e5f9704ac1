import type { ItemSlot } from '../save/inventory/handoff/item_slot';
import type { GivenItem, ItemFields } from './text/given_item';

/**
 * An item that is worked on in the validator or in a builder. One hands it to the other as the same object, so that its
 * slot and the state of its saving go along.
 */
export interface WorkItem {
  /** Where it can be written to in a save or profile: where it came from, or the item over which it was pasted. */
  slot: ItemSlot | null;
  /** The form in which it came or was stored last: in a slot, or else wherever the user has it from. */
  stored: { readonly line: string; readonly slot?: ItemSlot | undefined } | null;
  /** How it came into its builder, or back to it; nothing for one that was begun there and has not left. */
  given: GivenItem | null;
  /** Its line as its builder shows it, or did last. Empty for an item that was in none, or was changed outside since. */
  line: string;
  /** What the builder's fields say of it, also while they show another item. */
  fields?: ItemFields;
}

export const newItem = (stored: WorkItem['stored'] = null): WorkItem => ({
  slot: null,
  stored,
  given: null,
  line: '',
});
