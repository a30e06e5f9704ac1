/*
 * Opens a modal dialog with the validation card of one inventory item. The card is drawn from a
 * decoded line: first the one sent for the item, then each repaired line once it has been written
 * to the slot. From the card the item can also be pushed to the strict builder, which closes the
 * dialog.
 */
import { openDialog } from '../../../../../shared/dom/dialogs';
import { make } from '../../../../../shared/dom/elements';
import { focusOn } from '../../../../../shared/dom/focus';
import { gameData } from '../../../gamedata/game_data';
import { pushValidationToTrueforge } from '../../../trueforge/handoff/push_to_builder';
import { mayReplaceCode, mayReplaceItem } from '../../../trueforge/handoff/unkept_items';
import { strictBuilder } from '../../../trueforge/instances';
import { detailCard } from '../../../trueforge/validator/card/detail_card';
import { getOrValidateSerialResult } from '../../../trueforge/validator/item_results';
import { clearSerialDecoderValidator } from '../../../trueforge/validator/single/single_validator';
import { changeLine, type ItemRef } from '../cards/item_changes';
import { itemFromSlot, sentItem } from './card_hand_offs';

const TITLE = 'Validator details';
const NO_LINE = 'No decoded serial for this item. Use Decode & validate inventory first.';

/** Shows the validator's card for an item. Its repairs go straight into the slot whose card opened it. */
export async function openValidationPopup(ref: ItemRef): Promise<void> {
  const sent = await sentItem(ref, TITLE, NO_LINE);
  if (!sent) return;
  const close = make('button', {
    type: 'button',
    class: 'save-editor-validation-modal-close',
    text: 'Close',
  });
  const body = make('div', { class: 'save-editor-validation-modal-body' });
  const header = make('header', {}, make('h2', { text: TITLE }), close);
  const dialog = make(
    'dialog',
    { id: 'save-editor-validation-modal-overlay', 'aria-label': TITLE },
    make('div', { class: 'save-editor-validation-modal-panel' }, header, body),
  );

  // Runs on opening and after each successful repair, so that `result` and `push` belong to the
  // line on display.
  function show(shown: string): void {
    const data = gameData();
    const result = getOrValidateSerialResult(data, shown);
    const push = async (reorderedLine: string) => {
      // Both questions come before the dialog closes: a refusal leaves it open and the builder
      // untouched.
      if (!(await mayReplaceItem(strictBuilder)) || !(await mayReplaceCode(strictBuilder))) return;
      dialog.close();
      // Looked up only now, as the item may have gone while the questions were open.
      const held = ref.inventory.item(ref.id);
      if (!held) return;
      clearSerialDecoderValidator(strictBuilder);
      // The held serial goes along only if the pushed line is the one validated; a reordered line
      // gets null, since that serial encodes the former order.
      const serial = reorderedLine === result.details?.inputSerial ? held.serial : null;
      const item = itemFromSlot(ref.inventory, held, shown);
      pushValidationToTrueforge(result, { reorderedLine, serial, item });
    };
    body.replaceChildren(detailCard(result, { data, changeLine: repair, push }));
  }

  async function repair(repaired: string): Promise<void> {
    // A second repair would start from the line that the first is replacing.
    body.inert = true;
    const written = await changeLine(ref, repaired);
    body.inert = false;
    if (written.ok) show(repaired);
    // Redrawing the card removes the button that was pressed, so the focus moves to one that
    // stays.
    focusOn(close);
    // The card tells of the failure.
    if (!written.ok) throw new Error(written.message);
  }

  close.addEventListener('click', () => dialog.close());
  // The target is the dialog itself only for clicks outside its content, such as on the backdrop.
  dialog.addEventListener('click', ({ target }) => target === dialog && dialog.close());
  dialog.addEventListener('close', () => dialog.remove());
  show(sent.line);
  document.body.append(dialog);
  openDialog(dialog);
}
