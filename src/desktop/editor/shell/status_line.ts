import { make, maybeById } from '../../../shared/dom/elements';

/**
 * Shows a status line of the save or profile tab. The hint stands below it in small type.
 * The empty line stays on the page: screen readers only tell changes of what was there before.
 */
export function showSaveStatus(id: string, message: string, success: boolean, hint = ''): void {
  const line = maybeById(id);
  if (!line) return;
  line.classList.toggle('ok', success);
  line.classList.toggle('bad', !success);
  line.replaceChildren();
  if (message) line.append(make('span', { text: message }));
  if (hint) line.append(make('small', { text: hint }));
}
