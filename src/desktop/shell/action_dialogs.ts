import { make } from '../../shared/dom/elements';

interface Question {
  id: string;
  title: string;
  text: string;
  action: string;
  input?: HTMLInputElement;
}

/** Asks for the password of an action; null when the user cancels. It is kept nowhere. */
export async function requestBackpackPassword(kind = 'backpack'): Promise<string | null> {
  const bulk = kind === 'bulk_loot';
  const input = make('input', { type: 'password', autocomplete: 'off', 'aria-label': 'Action password' });
  const confirmed = await ask({
    id: 'backpackPasswordDialog',
    title: bulk ? 'Unlock more than 70 items' : 'Unlock guest backpack action',
    text: bulk
      ? 'Enter the password once to unlock this installation, including deliveries over 70 items and guest backpack actions.'
      : 'Enter the password once to unlock this installation, including guest backpack actions and deliveries over 70 items.',
    action: bulk ? 'Authorize delivery' : 'Apply to selected player',
    input,
  });
  const password = input.value;
  input.value = '';
  return confirmed ? password : null;
}

const DELIVERY_DIALOG = 'savedDeliveryConfirmDialog';

/** Asks before saved items are sent. One question at a time: a second one is answered with no. */
export async function requestSavedDeliveryConfirmation(message: string): Promise<boolean> {
  if (document.getElementById(DELIVERY_DIALOG)) return false;
  return ask({
    id: DELIVERY_DIALOG,
    title: 'Confirm saved item delivery',
    text: message,
    action: 'Send items',
  });
}

function ask({ id, title, text, action, input }: Question): Promise<boolean> {
  const cancel = make('button', { type: 'button', text: 'Cancel' });
  const form = make(
    'form',
    { method: 'dialog' },
    make('h2', { id: `${id}Title`, text: title }),
    make('p', { class: 'dialog-message', text }),
    input,
    make('div', { class: 'dialog-actions' }, cancel, make('button', { class: 'primary', text: action })),
  );
  const dialog = make('dialog', { id, class: 'question', 'aria-labelledby': `${id}Title` }, form);
  return new Promise((resolve) => {
    let confirmed = false;
    form.addEventListener('submit', () => {
      confirmed = true;
    });
    cancel.addEventListener('click', () => dialog.close());
    dialog.addEventListener('close', () => {
      dialog.remove();
      resolve(confirmed);
    });
    document.body.append(dialog);
    dialog.showModal();
    // A stray Enter must not send anything.
    (input ?? cancel).focus();
  });
}
