/** Which items the builders and validators alone hold, and the questions before one of them goes. */
import { confirmAction } from '../../../../shared/dom/dialogs';
import { type ItemSlot, isStillInSlot } from '../../save/inventory/handoff/item_slot';
import { normalizeDeserializedSerialInterPartSpacing } from '../../serial/line_segments';
import { guardUnwrittenEdits, reportUnwrittenEdits } from '../../shell/unwritten_edits';
import { builtText, shownItems, shownSerial, type TrueforgeInstance, trueforgeInstances } from '../instances';
import { isLine, onOutputChanged } from '../output/final_output';
import { storedFields } from '../output/item_fields';
import { itemInValidator, onValidated, validatorText } from '../validator/hand_off';
import type { WorkItem } from '../work_item';

/** Whether two lines say the same, with whatever blanks between the parts. */
export const isSameLine = (line: string, other: string) =>
  line === other ||
  normalizeDeserializedSerialInterPartSpacing(line) === normalizeDeserializedSerialInterPartSpacing(other);

/**
 * Whether an item was changed since it came or was stored last. What a builder has written may be undone there; what was
 * only opened is nobody's work, whatever becomes of its slot.
 */
export function isChanged({ slot, stored }: WorkItem, line: string): boolean {
  if (!stored || !isSameLine(stored.line, line)) return true;
  return stored.slot !== undefined && stored.slot !== slot && !isStillInSlot(stored.slot);
}

/** Whether an item lies in a save or profile as it is. */
export const isInFile = (item: WorkItem, line: string) =>
  item.stored?.slot !== undefined && !isChanged(item, line);

/** Whether an item that was put into a file, or came from one, lies in the one that is open now. */
export const isInOpenFile = ({ stored }: WorkItem) =>
  stored?.slot?.inventory
    .items()
    .some(({ id, serial }) => id === stored.slot?.id || serial === stored.slot?.serial) ?? false;

/**
 * Notes that an item lies elsewhere too, as it is: in a slot, or where the user or the game has it. Without a new slot,
 * an unchanged one keeps its own.
 */
export function keepItem(item: WorkItem, line: string, slot?: ItemSlot): void {
  if (slot || isChanged(item, line)) item.stored = { line, slot };
  reportUnwrittenEdits();
}

/** The same for all that a builder shows. */
export function keepShown(builder: TrueforgeInstance): void {
  for (const item of shownItems(builder)) keepItem(item, item.line);
}

/** The same for the item whose serial has gone to the game. A builder shows one a line, as it does its items. */
export function keepDelivered(serial: string): void {
  for (const builder of trueforgeInstances) {
    const at = shownSerial(builder).split('\n').indexOf(serial);
    const line = builtText(builder).split('\n')[at];
    for (const item of shownItems(builder)) if (item.line === line) keepItem(item, line);
  }
}

/** The items that a builder alone holds. Fields that were set for the next one are nobody's work. */
const unkeptItems = (builder: TrueforgeInstance) =>
  shownItems(builder).filter((item) =>
    isChanged(item, storedFields(builder, item) ? item.stored!.line : item.line),
  );

export const holdsUnkeptItem = (builder: TrueforgeInstance) => unkeptItems(builder).length > 0;

/**
 * Whether only a validator's field holds an item: its card has repaired it, or the user has changed it by hand. The copy
 * of a builder's item is none: the user is asked about that one there.
 */
function holdsUnkeptCode(instance: TrueforgeInstance): boolean {
  const [item, text] = [itemInValidator(instance), validatorText(instance)];
  return isLine(text) && !item.line && isChanged(item, text);
}

const mayDiscard = (message: string) =>
  confirmAction({ message, action: 'Discard changes', danger: true, careful: true });

/** Whether a builder may be emptied. The user is asked when it alone holds an item. */
export async function mayClear(
  builder: TrueforgeInstance,
  single = '⚠ Your work on the item in the builder is in no save yet.',
): Promise<boolean> {
  const { length } = unkeptItems(builder);
  const message = length === 1 ? single : `⚠ ${length} items in the builder are in no save yet.`;
  return !length || mayDiscard(message);
}

/** The same when another item is to take the place of what is there. */
export const mayReplaceItem = async (builder: TrueforgeInstance, next = '') =>
  builtText(builder) === next ||
  mayClear(
    builder,
    '⚠ Your work on the item in the builder is in no save yet. Another item would take its place.',
  );

/** Whether a validator may be emptied. */
export const mayClearCode = async (
  instance: TrueforgeInstance,
  message = '⚠ Your work on the item in the validator is in no save yet.',
) => !holdsUnkeptCode(instance) || mayDiscard(message);

/** The same when another item is to take the place of the one there. */
export const mayReplaceCode = async (instance: TrueforgeInstance, next = '') =>
  validatorText(instance) === next ||
  mayClearCode(
    instance,
    '⚠ Your work on the item in the validator is in no save yet. Another item would take its place.',
  );

/** From now on the page is not left without a question while it alone holds an item. */
export function guardBuiltItems(): void {
  guardUnwrittenEdits(() =>
    trueforgeInstances.some((instance) => holdsUnkeptItem(instance) || holdsUnkeptCode(instance)),
  );
  for (const follow of [onOutputChanged, onValidated]) follow(() => reportUnwrittenEdits());
}
