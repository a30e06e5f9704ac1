import { confirmAction } from '../../../../shared/dom/dialogs';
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

/** The lines and serials that lie elsewhere too: they were pasted or copied, or are in a save or in the game. */
const kept = new Set<string>();

/** Notes an item, in one form or both, that can't be lost with its builder. */
export function keepItem(...forms: readonly (string | null | undefined)[]): void {
  for (const form of forms) if (form) kept.add(form);
  reportUnwrittenEdits();
}

/** Notes that another item was written over one, which the builder may still return to. */
export const itemWasReplaced = (serial: string) => kept.delete(serial);

/** Whether an item lies elsewhere too. */
export const isKept = (line: string, serial?: string | null) => kept.has(line) || kept.has(serial ?? '');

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
