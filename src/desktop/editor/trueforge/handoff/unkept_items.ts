import { confirmAction } from '../../../../shared/dom/dialogs';
import { bankInventory } from '../../profile/bank/bank_inventory';
import { profileState } from '../../profile/file/profile_buffer';
import { type OpenedSave, saveEditorState } from '../../save/file/save_state';
import { saveInventory } from '../../save/inventory/save_inventory';
import { isBase85Format } from '../../serial/serial_calls';
import { guardUnwrittenEdits, reportUnwrittenEdits } from '../../shell/unwritten_edits';
import {
  builtText,
  shownSerial,
  strictBuilder,
  type TrueforgeInstance,
  tfSerialInputEl,
  trueforgeInstances,
} from '../instances';
import { onOutputChanged } from '../output/final_output';
import { lastValidated, onValidated } from '../validator/hand_off';
import { holdsCopyOfBuild } from './checked_build';

/** The lines and serials that lie elsewhere too, for good: they were pasted or copied, or went to the game. */
const kept = new Set<string>();
/** Lines and serials of items that were seen in a save or profile → their serials there. */
const filed = new Map<string, string>();
/** The saves and profiles in which they were. */
const files = new Set<OpenedSave>();

/** Notes an item, in one form or both, that can't be lost with its builder. */
export function keepItem(...forms: readonly (string | null | undefined)[]): void {
  for (const form of forms) if (form) kept.add(form);
  reportUnwrittenEdits();
}

const openFiles = () => [saveEditorState.opened, profileState.opened].filter((file) => file !== null);

/** Notes an item of an open save or profile. It counts as kept for as long as it is there. */
export function keepFiledItem(serial: string, line = serial): void {
  for (const form of [serial, line]) filed.set(form, serial);
  for (const file of openFiles()) files.add(file);
  reportUnwrittenEdits();
}

/** Has a line count as the same item as another. */
export function keepAlike(line: string, other: string, serial: string | null): void {
  if (isKeptForGood(other, serial)) kept.add(line);
  const inFile = filed.get(other) ?? filed.get(serial ?? '');
  if (inFile) filed.set(line, inFile);
}

const isKeptForGood = (line: string, serial?: string | null) => kept.has(line) || kept.has(serial ?? '');

/** An undo takes an item out of its file again. What is closed stays as it was last written. */
function isInFile(serial: string): boolean {
  const items = [saveInventory, bankInventory].flatMap((inventory) => inventory.items());
  if (items.some((item) => item.serial === serial)) return true;
  const open = openFiles();
  return [...files].some((file) => !open.includes(file) && file.storedText.includes(serial));
}

/** Whether an item lies elsewhere too. */
function isKept(line: string, serial?: string | null): boolean {
  const inFile = filed.get(line) ?? filed.get(serial ?? '');
  return isKeptForGood(line, serial) || (inFile !== undefined && isInFile(inFile));
}

/** Whether a builder alone holds its item. */
export function holdsUnkeptItem(builder: TrueforgeInstance): boolean {
  const text = builtText(builder);
  return text !== '' && !isBase85Format(text) && !isKept(text, shownSerial(builder));
}

/** Whether only the validator holds an item, as its card has repaired it. */
function holdsUnkeptRepair(): boolean {
  const validated = lastValidated(strictBuilder);
  return (
    validated !== null &&
    validated.line === tfSerialInputEl(strictBuilder).value.trim() &&
    !holdsCopyOfBuild() &&
    !isKept(validated.line, validated.base85)
  );
}

const mayDiscard = (message: string) =>
  confirmAction({ message, action: 'Discard changes', danger: true, careful: true });

/** Whether another item may take the place of a builder's. The user is asked when only the builder holds that. */
export async function mayReplaceItem(builder: TrueforgeInstance, next = ''): Promise<boolean> {
  if (!holdsUnkeptItem(builder) || builtText(builder) === next) return true;
  return mayDiscard(
    '⚠ Your work on the item in the builder is in no save yet. Another item would take its place.',
  );
}

/** The same for the item in the validator. */
export async function mayReplaceRepair(next = ''): Promise<boolean> {
  if (!holdsUnkeptRepair() || lastValidated(strictBuilder)?.line === next) return true;
  return mayDiscard(
    '⚠ Your work on the item in the validator is in no save yet. Another item would take its place.',
  );
}

/** From now on the page is not left without a question while it alone holds an item. */
export function guardBuiltItems(): void {
  guardUnwrittenEdits(() => trueforgeInstances.some(holdsUnkeptItem) || holdsUnkeptRepair());
  for (const follow of [onOutputChanged, onValidated]) follow(() => reportUnwrittenEdits());
}
