import { maybeById } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { shorten } from './notifications';

/** What a long run is doing. */
export interface Activity {
  phase?: string;
  current?: number;
  total?: number;
  hint?: unknown;
}

const HINT_LENGTH = 52;

let waiting: Activity | null = null;
let redraw = 0;

/** Shows the progress of long work; however often it is called, the page draws once a frame. */
export function showVuzedActivityPill(activity: Activity): void {
  waiting = activity;
  redraw ||= requestAnimationFrame(() => {
    redraw = 0;
    const pill = maybeById('vuzed-activity-pill');
    if (!pill || !waiting) return;
    setText(pill, activityText(waiting));
    pill.hidden = false;
    waiting = null;
  });
}

export function hideVuzedActivityPill(): void {
  cancelAnimationFrame(redraw);
  redraw = 0;
  waiting = null;
  const pill = maybeById('vuzed-activity-pill');
  if (pill) pill.hidden = true;
}

/** Phase, count and hint of an activity in one line. */
function activityText({ phase = '', current, total, hint }: Activity): string {
  const parts = [phase];
  if (current !== undefined && total !== undefined) parts.push(`${current}/${total}`);
  const words = String(hint ?? '')
    .replace(/\s+/g, ' ')
    .trim();
  if (words) parts.push(shorten(words, HINT_LENGTH));
  return parts.join(' · ');
}
