import { openDialog } from '../../../../../shared/dom/dialogs';
import { make } from '../../../../../shared/dom/elements';
import { focusOn } from '../../../../../shared/dom/focus';
import { gameData } from '../../../gamedata/game_data';
import { pushValidationToTrueforge } from '../../../trueforge/handoff/push_to_builder';
import { mayReplaceItem, mayReplaceRepair } from '../../../trueforge/handoff/unkept_items';
import { strictBuilder } from '../../../trueforge/instances';
import { detailCard } from '../../../trueforge/validator/card/detail_card';
import { getOrValidateSerialResult } from '../../../trueforge/validator/item_results';
import { changeLine, type ItemRef } from '../cards/item_changes';
import { openSlot, sentItem } from './card_hand_offs';
import { clearInventoryEditSession } from './edit_session';

const TITLE = 'Validator details';

/** Shows the validator's card for an item. Its repairs go straight into the slot whose card opened it. */
export async function openValidationPopup(ref: ItemRef): Promise<void> {
  const sent = await sentItem(ref, 'No decoded serial for this item. Use Decode & validate inventory first.');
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

  function show(shown: string): void {
    const data = gameData();
    const result = getOrValidateSerialResult(data, shown);
    const push = async (reorderedLine: string) => {
      if (!(await mayReplaceItem(strictBuilder)) || !(await mayReplaceRepair())) return;
      dialog.close();
      const item = ref.inventory.item(ref.id);
      if (!item) return;
      openSlot(ref.inventory, item);
      const serial = reorderedLine === result.details?.inputSerial ? item.serial : null;
      if (!pushValidationToTrueforge(result, { reorderedLine, serial })) clearInventoryEditSession();
    };
    body.replaceChildren(detailCard(result, { data, changeLine: repair, push }));
  }

  async function repair(repaired: string): Promise<void> {
    // A second repair would start from the line that the first is replacing.
    body.inert = true;
    const written = await changeLine(ref, repaired);
    body.inert = false;
    if (written.ok) show(repaired);
    focusOn(close);
    // The card tells of the failure.
    if (!written.ok) throw new Error(written.message);
  }

  close.addEventListener('click', () => dialog.close());
  dialog.addEventListener('click', ({ target }) => target === dialog && dialog.close());
  dialog.addEventListener('close', () => dialog.remove());
  show(sent.line);
  document.body.append(dialog);
  openDialog(dialog);
}
