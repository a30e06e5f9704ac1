import { byId, maybeById } from '../../shared/dom/elements';
import { workspace } from '../workspace/workspace';
import { state } from './state';

const KEPT_LINES = 250;
/** While items are delivered, lines come in bursts; drawing each would make typing elsewhere stutter. */
const BURST = 200;
const EMPTY = 'Activity starts here.';

/** Adds a line to the activity log. */
export function appendActivity(message: string): void {
  state.activity.push(`[${new Date().toLocaleTimeString()}] ${message}`);
  if (state.activity.length > KEPT_LINES) state.activity.shift();
  state.activityFlushTimer ??= setTimeout(drawActivity, state.serialDeliveryWatch ? BURST : 0);
}

/** Empties the log on the page; the game keeps its own. */
function clearActivity(): void {
  state.activity.length = 0;
  drawActivity();
}

function drawActivity(): void {
  clearTimeout(state.activityFlushTimer);
  state.activityFlushTimer = undefined;
  // In sight on every page: a command may show its result elsewhere.
  const latest = maybeById('latestActivity');
  if (latest) latest.textContent = state.activity.at(-1) ?? '';
  const box = maybeById('activityOutput');
  if (!box) return;
  const following = box.scrollTop + box.clientHeight >= box.scrollHeight - 4;
  box.textContent = state.activity.join('\n') || EMPTY;
  if (following) box.scrollTop = box.scrollHeight;
}

/** Binds what concerns the log alone. */
export function wireActivity(): void {
  byId('latestActivity').addEventListener('click', () => workspace.open('activity'));
  byId('clearActivityBtn').addEventListener('click', clearActivity);
}
