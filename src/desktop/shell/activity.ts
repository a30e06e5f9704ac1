import { onLongWait } from '../../bridges/desktop_contract';
import { originalText } from '../../i18n/page_translator';
import { all, byId, make } from '../../shared/dom/elements';
import { PRESS_REFUSED } from '../../shared/dom/field_problem';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { shellState } from './state';
import { whenTabShown } from './tabs';

const KEPT_LINES = 250;
/** While items are delivered, lines come in bursts; drawing each would make typing elsewhere stutter. */
const BURST = 200;
const EMPTY = 'Activity starts here.';

let activityFlushTimer: ReturnType<typeof setTimeout> | undefined;
let shownResult = '';
/** The log shows its latest line, or did when the user left it. */
let isFollowing = true;

/** Adds a line to the activity log. */
export function appendActivity(message: string): void {
  const { activity, serialDeliveryWatch } = shellState;
  activity.push(`[${new Date().toLocaleTimeString()}] ${message}`);
  if (activity.length > KEPT_LINES) activity.shift();
  activityFlushTimer ??= setTimeout(drawActivity, serialDeliveryWatch ? BURST : 0);
}

/** Shows what came of the user's last press in the status bar, which is in sight on every page. */
export function showResult(text: string, kind?: LineKind): void {
  shownResult = text;
  const bar = byId('latestActivity');
  // Screen readers hear it once: there, when a line beside the controls says the same.
  const isHeard = all('[role="status"]').some((line) => line.textContent === text && line.checkVisibility());
  bar.parentElement!.ariaLive = isHeard ? 'off' : 'polite';
  setLine(bar, text, kind);
}

/** What the status bar says. */
export const latestResult = () => shownResult;

/** Takes a result that no longer holds out of the status bar, unless another has replaced it. */
export function withdrawResult(text: string): void {
  if (text === shownResult) showResult('');
}

/** Shows a result in the status bar and logs it. */
export function report(text: string, kind: LineKind): void {
  showResult(text, kind);
  appendActivity(text);
}

/** Shows a warning that no later result or warning replaces. It stays until it is dismissed. */
export function keepInSight(text: string): void {
  const dismiss = make('button', { type: 'button', text: 'Dismiss' });
  const notice = make('div', {}, make('span', { class: 'warning', text, 'data-i18n-ui': true }), dismiss);
  dismiss.addEventListener('click', () => {
    const neighbour = notice.nextElementSibling ?? notice.previousElementSibling;
    notice.remove();
    neighbour?.querySelector('button')?.focus();
  });
  byId('keptNotices').append(notice);
}

/** Takes away the warnings with these words, which no longer hold. */
export function withdrawWarnings(words: string): void {
  for (const notice of [...byId('keptNotices').children])
    if (originalText(notice.firstElementChild!).includes(words)) notice.remove();
}

/** Empties the log on the page; the game keeps its own. */
function clearActivity(): void {
  shellState.activity.length = 0;
  isFollowing = true;
  drawActivity();
}

function drawActivity(): void {
  clearTimeout(activityFlushTimer);
  activityFlushTimer = undefined;
  const box = byId('activityOutput');
  box.toggleAttribute('data-i18n-ui', !shellState.activity.length);
  box.textContent = shellState.activity.join('\n') || EMPTY;
  follow();
}

/** Keeps the latest line in view, unless the user has scrolled up to an earlier one. */
function follow(): void {
  const box = byId('activityOutput');
  if (isFollowing) box.scrollTop = box.scrollHeight;
}

const LONG_WAIT = 'The PC is still working. Its answer will be shown when it comes.';

/** Binds the log and the status bar, which leads to it. */
export function wireActivity(layout: { open(tab: string): void }): void {
  byId('latestActivity').addEventListener('click', () => {
    isFollowing = true;
    layout.open('activity');
  });
  byId('clearActivityBtn').addEventListener('click', clearActivity);
  const box = byId('activityOutput');
  box.addEventListener('scroll', () => {
    isFollowing = box.scrollTop + box.clientHeight >= box.scrollHeight - 4;
  });
  // A hidden box can't be scrolled.
  whenTabShown({ name: 'activity log', tabs: ['activity'], run: follow });
  document.addEventListener(PRESS_REFUSED, () => byId('latestActivity').matches('.ok') && showResult(''));
  onLongWait((waiting) => (waiting ? showResult(LONG_WAIT, 'warning') : withdrawResult(LONG_WAIT)));
}
