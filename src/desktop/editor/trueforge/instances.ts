import { byId, maybeById } from '../../../shared/dom/elements';
import { BUILDERS } from '../gamedata/builders';
import type { MiPartLine } from './modded/part_lines';
import { plainKeyOf } from './modded/part_refs';
import { FIRST_FIELDS, type ItemFields } from './text/given_item';
import { newItem, type WorkItem } from './work_item';

/** One of the page's two item builders and what is picked in it. */
export interface TrueforgeInstance {
  readonly tabId: string;
  /** What the ids of its elements begin with. */
  readonly idPrefix: string;
  /** Whether it takes parts that the rules refuse; only the Modded builder does. */
  readonly relaxedPicker: boolean;
  /** Root key → the keys picked on that root, in the order of picking. */
  readonly selectedParts: Map<string, Set<string>>;
  /** Modded builder: root key → its part lines. Where a root has an entry here, its item is made of these. */
  readonly miPartLines: Map<string, readonly MiPartLine[]>;
  /** Modded builder: root key → the slots that the user has added to its card. */
  readonly miModdedExtraPartSlots: Map<string, readonly string[]>;
  /** Modded builder: the slots that list the parts of all roots, each as root key, NUL and slot key. */
  readonly miSlotAllManufacturersUnlock: Set<string>;
  /** Root key → the item that is built on that root. Each has a line of its own. */
  readonly items: Map<string, WorkItem>;
  /** The one that was worked on last. The fields show its values. */
  item: WorkItem;
  /** The values with which the next item begins: what the user has set, and nothing that came along with an item. */
  nextFields: ItemFields;
}

/** The builder for items of the game, and the Modded builder. */
export const trueforgeInstances: readonly TrueforgeInstance[] = BUILDERS.map(({ tab, prefix }) => ({
  tabId: tab,
  idPrefix: prefix,
  relaxedPicker: tab === 'item-editor-tab',
  selectedParts: new Map(),
  miPartLines: new Map(),
  miModdedExtraPartSlots: new Map(),
  miSlotAllManufacturersUnlock: new Set(),
  items: new Map(),
  item: newItem(),
  nextFields: FIRST_FIELDS,
}));

export const strictBuilder = trueforgeInstances[0]!;
export const moddedBuilder = trueforgeInstances[1]!;

/** The element of this id in one builder, for elements that only one of the two has. */
export const tfEl = <T extends HTMLElement>({ idPrefix }: TrueforgeInstance, id: string): T | null =>
  maybeById<T>(idPrefix + id);

/** The element of this id in one builder, for elements that both have. */
export const builderEl = <T extends HTMLElement = HTMLElement>(
  { idPrefix }: TrueforgeInstance,
  id: string,
): T => byId<T>(idPrefix + id);

/** The field into which a code is pasted to be taken apart. */
export const tfSerialInputEl = (instance: TrueforgeInstance) =>
  builderEl<HTMLTextAreaElement>(instance, instance.relaxedPicker ? 'parseSerialInput' : 'serialInput');

/** The field with the item-code lines of what is built. */
export const tfGeneratedHumanEl = (instance: TrueforgeInstance) =>
  builderEl<HTMLTextAreaElement>(instance, 'finalOutputString');

/** The items that a builder shows, each with its line. A text that it has not read counts as one. */
export const shownItems = ({ item, items }: TrueforgeInstance): readonly WorkItem[] =>
  (item.given && !item.given.picks ? [item] : [...items.values()]).filter(({ line }) => line);

/** What stands in that field; empty while nothing is built. */
export const builtText = (instance: TrueforgeInstance) => tfGeneratedHumanEl(instance).value.trim();

/** Whether the builder's tab is the one on the screen. */
export const isShown = ({ tabId }: TrueforgeInstance) =>
  maybeById(tabId)?.classList.contains('active') ?? false;

/** Hears that picks changed: those of one root, or without a key possibly all. */
type PicksListener = (instance: TrueforgeInstance, rootKey?: string) => void;

const listeners = new Set<PicksListener>();

/** Lets a view follow the picks of both builders. */
export function onPicksChanged(listener: PicksListener): void {
  listeners.add(listener);
}

/** Whoever changes a builder's picks calls this once afterwards: cards, side panel and outputs follow. */
export function picksChanged(instance: TrueforgeInstance, rootKey?: string): void {
  for (const listener of listeners) listener(instance, rootKey);
}

/** Replaces the part lines of a root in the Modded builder, and with them its picked keys. */
export function setPartLines(rootKey: string, lines: readonly MiPartLine[]): void {
  moddedBuilder.miPartLines.set(rootKey, lines);
  moddedBuilder.selectedParts.set(rootKey, new Set(lines.map(({ partKey }) => plainKeyOf(partKey))));
}

/** Whether an item stands in a builder. Its text in the validator is then only a copy. */
export const holdsItem = ({ item, items }: TrueforgeInstance, wanted: WorkItem) =>
  item === wanted || [...items.values()].includes(wanted);

/** Takes an item out of a builder, with its picks. The others stay. */
export function takeOut(instance: TrueforgeInstance, item: WorkItem): void {
  const { items, selectedParts, miPartLines, miModdedExtraPartSlots } = instance;
  for (const [rootKey, other] of items) {
    if (other !== item) continue;
    for (const ofRoots of [items, selectedParts, miPartLines, miModdedExtraPartSlots])
      ofRoots.delete(rootKey);
  }
}

/** What a serial field says while it waits for the service. */
export const SERIALIZING = 'Serializing...';

/** The serial that a builder shows; empty while it shows none, waits for one or tells of a failure. */
export function shownSerial(instance: TrueforgeInstance): string {
  const text = tfEl<HTMLTextAreaElement>(instance, 'finalOutputBase85')?.value.trim() ?? '';
  return text === SERIALIZING || text.startsWith('Error:') ? '' : text;
}

/** The item code that the visible builder shows; that of the other one while it has none. Empty without any. */
export function getActiveTrueforgeBase85(): string {
  const [first, second] = isShown(strictBuilder)
    ? [strictBuilder, moddedBuilder]
    : [moddedBuilder, strictBuilder];
  return shownSerial(first) || shownSerial(second);
}
