import { copyToClipboard } from '../../../../../shared/dom/clipboard';
import { make } from '../../../../../shared/dom/elements';
import { onEnter } from '../../../../../shared/dom/press';
import { pastedItem } from '../../../serial/pasted_items';
import { showNotification } from '../../../shell/notifications';

const TYPING_PAUSE = 350;

/** A field that holds something that the file does not: not yet, or because it was refused. */
export const UNWRITTEN = '[data-unwritten]';

interface Options {
  label: string;
  class: string;
  placeholder: string;
  /** What the copy button calls the text. */
  kind: 'serial' | 'decoded';
  /**
   * Takes what was typed: after a pause or on leaving the field, and with `isFinal` when the user presses Enter.
   * Answers why it is refused, or the empty text. `isWanted` turns false as soon as the user types on.
   */
  write(text: string, isFinal: boolean, isWanted: () => boolean): Promise<string> | string;
}

/** A field of a card with one of its item's codes, to copy it and to change it. */
interface CodeField {
  readonly row: HTMLElement;
  /** Tells it what the file holds. What the user is typing stays. */
  show(stored: string): void;
}

const COPY_WORDS = {
  serial: { title: 'Copy serial to clipboard', copied: '✅ Copied serial to clipboard!' },
  decoded: { title: 'Copy decoded serial to clipboard', copied: '✅ Copied decoded to clipboard!' },
};

export function createCodeField({ label, class: className, placeholder, kind, write }: Options): CodeField {
  const input = make('input', {
    type: 'text',
    class: className,
    placeholder,
    spellcheck: 'false',
    autocomplete: 'off',
  });
  const copy = make('button', { type: 'button', text: '📋 Copy', title: COPY_WORDS[kind].title });
  const refusal = make('p', { class: 'bad', role: 'status' });
  let stored = '';
  let timer = 0;
  let attempts = 0;
  const isUnwritten = () => input.matches(UNWRITTEN);
  const setUnwritten = (is: boolean) => input.toggleAttribute('data-unwritten', is);

  async function submit(isFinal: boolean): Promise<void> {
    clearTimeout(timer);
    if (!isUnwritten()) return;
    const attempt = ++attempts;
    const text = pastedItem(input.value.trim());
    const message = text === stored ? '' : await write(text, isFinal, () => attempt === attempts);
    if (attempt !== attempts) return;
    // A line may be the work of minutes, and is refused also when the service fails.
    const isDropped = isFinal && message !== '' && kind === 'serial';
    showRefusal(message, message !== '' && !isDropped);
    if (isDropped) input.value = stored;
  }

  function showRefusal(message: string, keepsText: boolean): void {
    refusal.textContent = message;
    setUnwritten(keepsText);
    input.setAttribute('aria-invalid', String(keepsText));
  }

  input.addEventListener('input', () => {
    setUnwritten(true);
    attempts++;
    clearTimeout(timer);
    timer = window.setTimeout(() => void submit(false), TYPING_PAUSE);
  });
  // Browsers make a blank of each line break, where a serial would end.
  input.addEventListener('paste', (event) => {
    const text = event.clipboardData?.getData('text/plain').trim() ?? '';
    if (!text.includes('\n')) return;
    event.preventDefault();
    document.execCommand('insertText', false, pastedItem(text));
  });
  onEnter(input, () => submit(true));
  input.addEventListener('blur', () => {
    if (isUnwritten()) void submit(false);
    else if (stored) input.value = stored;
  });
  copy.addEventListener('click', async () => {
    if (!input.value.trim()) return;
    const isCopied = await copyToClipboard(input.value.trim());
    const message = isCopied ? COPY_WORDS[kind].copied : '❌ The clipboard refused the text.';
    showNotification(message, isCopied ? 'success' : 'error', {
      replaceId: 'save-inv-copy',
      durationMs: 2000,
    });
  });

  const caption = make('span', { class: 'backpack-slot-field-label', text: label });
  return {
    row: make('div', { class: 'backpack-slot-row' }, make('label', {}, caption, input), copy, refusal),
    show(value) {
      const isTyping = document.activeElement === input;
      // A text that was refused for the former item must not replace the new one when the field is next left.
      if (value !== stored && !isTyping && refusal.textContent) showRefusal('', false);
      stored = value;
      if (!isUnwritten() && !isTyping) input.value = value;
    },
  };
}
