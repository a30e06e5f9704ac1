import { make, maybeById } from '../../../shared/dom/elements';
import { isTyping } from '../../../shared/dom/focus';

/**
 * Shows a status line of the save or profile tab. The hint stands below it in small type.
 * The empty line stays on the page: screen readers only tell changes of what was there before.
 */
export function showSaveStatus(id: string, message: string, success: boolean, hint = ''): void {
  const line = maybeById(id);
  if (!line) return;
  line.classList.remove('past');
  line.classList.toggle('ok', success);
  line.classList.toggle('bad', !success);
  line.replaceChildren();
  if (message) line.append(make('span', { text: message }));
  if (hint) line.append(make('small', { text: hint }));
}

/** Shows how a writing goes. Its line lies below the buttons, and these are often pressed at the window's lower edge. */
export function showWriteStatus(...line: Parameters<typeof showSaveStatus>): void {
  showSaveStatus(...line);
  if (!isTyping()) maybeById(line[0])?.scrollIntoView({ block: 'nearest' });
}
