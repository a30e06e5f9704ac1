import { openDialog } from '../../../shared/dom/dialogs';

/** Shows a dialog of the class `credits-modal` over a page that stands still meanwhile. */
export function openModal(dialog: HTMLDialogElement, first?: HTMLElement): void {
  dialog.classList.add('active');
  document.documentElement.classList.add('page-held');
  openDialog(dialog, first);
}

/** Besides Escape, the dialog's close mark and a click on the veil around its content close it. */
export function wireModal(dialog: HTMLDialogElement): void {
  let pressed: EventTarget | null = null;
  dialog.addEventListener('pointerdown', ({ target }) => {
    pressed = target;
  });
  dialog.addEventListener('click', ({ target }) => {
    // Selecting text in the content and letting go beside it is no click on the veil.
    const onVeil = target === dialog && pressed === dialog;
    if (onVeil || (target as Element).closest('.credits-close')) dialog.close();
  });
  dialog.addEventListener('close', () => {
    dialog.classList.remove('active');
    document.documentElement.classList.remove('page-held');
  });
}
