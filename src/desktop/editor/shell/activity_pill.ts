import { make, maybeById } from '../../../shared/dom/elements';
import { oneLine, shorten } from '../../../shared/text';

/** What a long run is doing. */
interface Activity {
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
    const pieces = activityPieces(waiting).flatMap((text) => [' · ', make('span', { text })]);
    pill.replaceChildren(...pieces.slice(1));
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

/** Phase, count and hint of an activity. Each is translated by itself. */
function activityPieces({ phase = '', current, total, hint }: Activity): string[] {
  const parts = [phase];
  if (current !== undefined && total !== undefined) parts.push(`${current}/${total}`);
  const words = oneLine(String(hint ?? ''));
  if (words) parts.push(shorten(words, HINT_LENGTH));
  return parts;
}
