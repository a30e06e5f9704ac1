import { all, make, type Piece } from './elements';
import { isAwaited, watchHands } from './focus';
import { letSettle } from './press';
import { type Choice, fillSelect } from './select';

interface Question {
  message: string;
  /** What the confirming button says. */
  action?: string;
  /** A dangerous action looks like one. */
  danger?: boolean;
  /** Begins on "Cancel", where a stray Enter does nothing. */
  careful?: boolean;
  /** What the other button says, where that is no plain "Cancel". */
  otherwise?: string;
  /** A click beside the dialog closes it too. */
  light?: boolean;
  title?: string;
  id?: string;
  data?: Record<string, string>;
}

/**
 * Tells what came of a press, until the user closes it or the same thing is tried again. The answer at once is a
 * dialog. A later one is a notice that takes no key, no focus and no room from what he does by then; so let it say what
 * it is `about`, in the words of the button.
 */
export function showMessage(message: string, about = ''): void {
  // Right after another press it would look like the answer to that.
  const isForLatest = tries.get(about)?.() ?? true;
  withdrawMessage(about || message);
  tries.delete(about || message);
  const data = { about: about || message };
  if (isAwaited() && isForLatest) void open({ message, title: about, data });
  else addNotice(data, about && make('strong', { text: about }), make('p', { text: message }));
}

/** What was tried and has no answer yet, and whether the user has done nothing else since. */
const tries = new Map<string, () => boolean>();

/** Takes away what was told about something, as it is tried again. */
export function withdrawMessage(about: string): void {
  tries.set(about, watchHands());
  for (const shown of all('[data-about]')) {
    if (shown.dataset.about !== about) continue;
    if (shown instanceof HTMLDialogElement) shown.close();
    else shown.remove();
  }
}

let notices: HTMLElement | undefined;

function addNotice(data: { about: string }, ...text: Piece[]): void {
  const close = make('button', { type: 'button', 'aria-label': 'Close', text: '×' });
  const notice = make('div', { class: 'late-answer', role: 'alert', data }, make('div', {}, ...text), close);
  close.addEventListener('click', () => notice.remove());
  notices ??= make('div', { class: 'late-answers', popover: 'manual' });
  notices.append(notice);
  placeNotices();
  letSettle(notice);
}

/** Puts the notices above all else. Outside an open dialog they would take no press. */
function placeNotices(): void {
  const dialog = all('dialog').findLast((each) => each.matches(':modal'));
  // Entering the page anew closes it, and what opens last lies on top.
  (dialog ?? document.body).append(notices!);
  notices!.showPopover?.();
  dialog?.addEventListener('close', placeNotices, { once: true });
}

/** Asks for a yes or no. Closing the dialog means no. */
export async function confirmAction(question: Question): Promise<boolean> {
  return open(question, cancelButton(question.otherwise));
}

/** Asks which of two things to do and answers whether it is `action`; null when the user cancels. */
export async function askEither(question: Question & { otherwise: string }): Promise<boolean | null> {
  const other = make('button', { type: 'submit', text: question.otherwise });
  let isOther = false;
  other.addEventListener('click', () => {
    isOther = true;
  });
  return (await open(question, cancelButton(), undefined, other)) ? !isOther : null;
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

/** Asks for one of some choices and answers its value; null when the user cancels. */
export async function askChoice(question: Question & { choices: readonly Choice[] }): Promise<string | null> {
  const select = make('select', { 'aria-label': question.message });
  fillSelect(select, question.choices);
  return (await open(question, cancelButton(), select)) ? select.value : null;
}

const cancelButton = (text = 'Cancel') => make('button', { type: 'button', text });

function isBeside(dialog: HTMLElement, { target, clientX, clientY }: MouseEvent): boolean {
  const { left, right, top, bottom } = dialog.getBoundingClientRect();
  return target === dialog && (clientX < left || clientX > right || clientY < top || clientY > bottom);
}

/**
 * Opens a dialog over the page. The answer at once to the user's press begins on its first control, the one given or
 * the browser's choice; any other on the dialog itself, where a blank or Enter does nothing.
 */
export function openDialog(dialog: HTMLDialogElement, first?: HTMLElement): void {
  if (dialog.open) return;
  const awaited = isAwaited();
  dialog.tabIndex = -1;
  dialog.showModal();
  if (awaited) {
    first?.focus();
  } else {
    dialog.focus();
    letSettle(dialog);
  }
}

/** Shows a dialog and answers whether the user confirmed it. */
function open(
  question: Question,
  cancel?: HTMLButtonElement,
  input?: HTMLInputElement | HTMLSelectElement,
  other?: HTMLButtonElement,
): Promise<boolean> {
  const { message, action = 'OK', danger = false, careful = false, title, id, data } = question;
  const confirm = make('button', { class: danger ? 'danger' : 'primary', type: 'submit', text: action });
  const form = make(
    'form',
    { method: 'dialog' },
    title && make('h2', { text: title }),
    make('p', { class: 'dialog-message', text: message }),
    input,
    make('div', { class: 'dialog-actions' }, cancel, other, confirm),
  );
  const dialog = make('dialog', { id, class: 'question', 'aria-label': title || message, data }, form);
  return new Promise((resolve) => {
    let confirmed = false;
    form.addEventListener('submit', () => {
      confirmed = true;
    });
    cancel?.addEventListener('click', () => dialog.close());
    dialog.addEventListener('click', (event) => {
      if (question.light && isBeside(dialog, event)) dialog.close();
    });
    dialog.addEventListener('close', () => {
      dialog.remove();
      resolve(confirmed);
    });
    document.body.append(dialog);
    openDialog(dialog, input ?? (careful ? cancel : undefined) ?? confirm);
    if (input === document.activeElement && input instanceof HTMLInputElement) input.select();
  });
}
