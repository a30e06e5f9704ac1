import { byId, make } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { textOf } from '../../shared/text';
import { after } from '../operations';
import { actionOf, type LiveControl, labelOf, type Outcome } from './commands';

const ID = 'liveResult';
let clearing: ReturnType<typeof setTimeout> | undefined;

/**
 * Puts the line that tells what a command did above the bottom bar, where every screen shows it. A screen with
 * controls of its own down there marks their card `data-result-dock`, and the line stands on top of that.
 */
export function wireResultLine(): void {
  const line = make('p', { id: ID, role: 'status' });
  document.body.append(line);
  after('showScreen', () => {
    const place = document.querySelector('.screen.active [data-result-dock]') ?? document.body;
    if (line.parentElement !== place) place.append(line);
  });
}

/** Says which command runs, and how far it has come when it goes over several players. */
export function showProgress(control: LiveControl, count = ''): void {
  clearTimeout(clearing);
  setLine(byId(ID), textOf(`${labelOf(control) || actionOf(control)}… ${count}`));
}

/** The colour of an outcome. A command that is queued is not done yet. */
export const kindOf = ({ ok, queued }: Outcome): LineKind => (queued ? 'warning' : ok ? 'ok' : 'bad');

/** Says what came of a command, long enough to be read. */
export function showResult(text: string, kind?: LineKind): void {
  clearTimeout(clearing);
  setLine(byId(ID), text, kind);
  clearing = setTimeout(() => setLine(byId(ID), ''), 6000);
}
