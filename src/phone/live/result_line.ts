import { make, maybeById } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { textOf } from '../../shared/text';
import { actionOf, isQuickControl, type LiveControl } from './commands';

const ID = 'liveResult';
let clearing: ReturnType<typeof setTimeout> | undefined;

/** Puts the line that tells what a command did above the bottom bar, where every screen shows it. */
export function wireResultLine(): void {
  document.body.append(make('p', { id: ID, role: 'status' }));
}

/** Says which command runs, and how far it has come when it goes over several players. */
export function showProgress(control: LiveControl, count = ''): void {
  const label = isQuickControl(control) ? '' : textOf(control.textContent);
  clearTimeout(clearing);
  setLine(maybeById(ID), textOf(`${label || actionOf(control)}… ${count}`));
}

/** Says what came of a command, long enough to be read. */
export function showResult(text: string, kind: LineKind): void {
  clearTimeout(clearing);
  setLine(maybeById(ID), text, kind);
  clearing = setTimeout(() => setLine(maybeById(ID), ''), 6000);
}
