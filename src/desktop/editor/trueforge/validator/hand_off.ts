/** What the validators hand to the builders and the save. Those build on the validators, so they enter themselves here. */
import type { TrueforgeInstance } from '../instances';
import type { LineChange } from './card/detail_card';
import type { SerialValidationResult } from './result';

/** The line that a builder's single validator has checked last. */
export interface Validated {
  readonly line: string;
  /** The serial from which the line was just decoded: it goes into a save as it is, without being encoded anew. */
  readonly base85: string | null;
  readonly result: SerialValidationResult;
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
  pushToBuilder(instance: TrueforgeInstance, line: string, result: SerialValidationResult): unknown;
  /** Lets the strict builder follow an item that a card has changed. `former` is the line that the card showed. */
  followRepair(result: SerialValidationResult, change: LineChange, former?: string): void;
  addToBackpack(item: { readonly deserialized: string; readonly base85: string | null }): unknown;
  /** Labels the buttons that add to the backpack. */
  refreshButtons(): void;
}

/** Filled by the builders when they start. */
export const validatorHandOffs: Partial<HandOffs> = {};
