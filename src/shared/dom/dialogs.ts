import { make } from './elements';

interface Question {
  message: string;
  /** What the confirming button says. */
  action?: string;
  /** A dangerous action looks like one. */
  danger?: boolean;
  /** Begins on "Cancel", where a stray Enter does nothing. */
  careful?: boolean;
  title?: string;
  id?: string;
}

/** Shows a message until the user closes it. */
export async function showMessage(message: string): Promise<void> {
  await open({ message });
}

/** Asks for a yes or no. Closing the dialog means no. */
export async function confirmAction(question: Question): Promise<boolean> {
  return open(question, cancelButton());
}

/** Asks for a text; null when the user cancels. A password is not shown while typing. */
export async function askText(
  question: Question & { value?: string; label?: string; password?: boolean },
): Promise<string | null> {
  const input = make('input', {
    type: question.password ? 'password' : 'text',
    value: question.value ?? '',
    'aria-label': question.label ?? question.message,
    autocomplete: 'off',
  });
  return (await open(question, cancelButton(), input)) ? input.value : null;
}

const cancelButton = () => make('button', { type: 'button', text: 'Cancel' });

/** Shows a dialog and answers whether the user confirmed it. */
function open(question: Question, cancel?: HTMLButtonElement, input?: HTMLInputElement): Promise<boolean> {
  const { message, action = 'OK', danger = false, careful = false, title, id } = question;
  const confirm = make('button', { class: danger ? 'danger' : 'primary', type: 'submit', text: action });
  const form = make(
    'form',
    { method: 'dialog' },
    title && make('h2', { text: title }),
    make('p', { class: 'dialog-message', text: message }),
    input,
    make('div', { class: 'dialog-actions' }, cancel, confirm),
  );
  const dialog = make('dialog', { id, class: 'question', 'aria-label': title ?? message }, form);
  return new Promise((resolve) => {
    let confirmed = false;
    form.addEventListener('submit', () => {
      confirmed = true;
    });
    cancel?.addEventListener('click', () => dialog.close());
    dialog.addEventListener('close', () => {
      dialog.remove();
      resolve(confirmed);
    });
    document.body.append(dialog);
    dialog.showModal();
    (input ?? (careful ? cancel : undefined) ?? confirm).focus();
    input?.select();
  });
}
