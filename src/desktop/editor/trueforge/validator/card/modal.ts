import { openDialog } from '../../../../../shared/dom/dialogs';
import { byId } from '../../../../../shared/dom/elements';
import { validatorHandOffs } from '../hand_off';

const modal = () => byId<HTMLDialogElement>('validationDetailsModalOverlay');

/** Shows a result card, or the help, over the page. */
export function openValidationDetailsModal(content: Node): void {
  byId('validationDetailsModalContent').replaceChildren(content);
  validatorHandOffs.refreshButtons?.();
  openDialog(modal());
  modal().scrollTop = 0;
}

export function closeValidationDetailsModal(): void {
  modal().close();
}

/** Explains the verdicts. */
export function openValidationRulesHelp(): void {
  openValidationDetailsModal(byId<HTMLTemplateElement>('validationRulesHelp').content.cloneNode(true));
}

/** Lets its button and a click beside it close the modal; Escape does so by itself. */
export function wireValidationModal(): void {
  byId('validationDetailsModalCloseBtn').addEventListener('click', closeValidationDetailsModal);
  // A selection that is dragged out of the dialog ends in a click beside it, too.
  let beganOutside = false;
  modal().addEventListener('pointerdown', ({ target }) => {
    beganOutside = target === modal();
  });
  modal().addEventListener('click', ({ target }) => {
    if (beganOutside && target === modal()) closeValidationDetailsModal();
  });
}
