import { make, maybeById } from '../../../shared/dom/elements';

/** Shows a status line of the save or profile tab. The hint stands below it in small type. */
export function showSaveStatus(id: string, message: string, success: boolean, hint = ''): void {
  const line = maybeById(id);
  if (!line) return;
  line.classList.toggle('ok', success);
  line.classList.toggle('bad', !success);
  line.replaceChildren(make('span', { text: message }), hint ? make('small', { text: hint }) : '');
  line.hidden = message === '';
}
