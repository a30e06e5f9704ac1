/** What the validators hand to the builders and the save. Those build on the validators, so they enter themselves here. */
import { type TrueforgeInstance, tfSerialInputEl } from '../instances';
import { newItem, type WorkItem } from '../work_item';
import type { LineChange } from './card/detail_card';
import type { SerialValidationResult } from './result';

/** The item whose code stands in each validator's field. */
const inField = new Map<TrueforgeInstance, WorkItem>();

export const validatorText = (instance: TrueforgeInstance) => tfSerialInputEl(instance).value.trim();

export function itemInValidator(instance: TrueforgeInstance): WorkItem {
  const item = inField.get(instance) ?? newItem();
  inField.set(instance, item);
  return item;
}

/** Makes an item the one that stands in a validator. */
export function setItemInValidator(instance: TrueforgeInstance, item: WorkItem): void {
  inField.set(instance, item);
}

/** The line that a builder's single validator has checked last. */
export interface Validated {
  readonly line: string;
  /** The serial from which the line was just decoded: it goes into a save as it is, without being encoded anew. */
  readonly base85: string | null;
  readonly result: SerialValidationResult;
  readonly item: WorkItem;
}

/** Hears of every single validation; null when the validator was emptied. */
type Listener = (instance: TrueforgeInstance, validated: Validated | null) => void;

const last = new Map<TrueforgeInstance, Validated | null>();
const listeners = new Set<Listener>();

export const lastValidated = (instance: TrueforgeInstance): Validated | null => last.get(instance) ?? null;

/** Lets a builder's fields and buttons follow its validator. */
export function onValidated(listener: Listener): void {
  listeners.add(listener);
}

/** Keeps a new verdict on the same line. Nobody is told: a builder would drop what was changed in it since. */
export function renewValidated(instance: TrueforgeInstance, validated: Validated): void {
  last.set(instance, validated);
}

/** Keeps what was checked and tells everybody who follows. */
export function recordValidated(instance: TrueforgeInstance, validated: Validated | null): void {
  last.set(instance, validated);
  for (const listener of listeners) listener(instance, validated);
}

interface HandOffs {
  /**
   * Loads an item into a builder, if the user lets go of what that alone holds. `line` is the reordered one, as the
   * user left it, where the result has one.
   */
  pushToBuilder(
    instance: TrueforgeInstance,
    line: string,
    result: SerialValidationResult,
    item: WorkItem,
  ): unknown;
  /** Lets the strict builder follow an item that a card has changed. */
  followRepair(validated: Validated, change: LineChange): void;
  addToBackpack(item: { readonly deserialized: string; readonly base85: string | null }): unknown;
  /** Labels the buttons that add to the backpack. */
  refreshButtons(): void;
}

/** Filled by the builders when they start. */
export const validatorHandOffs: Partial<HandOffs> = {};
