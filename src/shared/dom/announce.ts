import { afterPause } from '../time';
import { make } from './elements';

/** Whoever types hears his own keys, so nothing is said before they have rested for so long, in milliseconds. */
const PAUSE = 900;

/** The page's one place for such news. */
let region: HTMLElement | undefined;
const waiting = new Set<Element>();

const { schedule } = afterPause(PAUSE, () => {
  const lines = [...waiting].filter((line) => line.checkVisibility());
  waiting.clear();
  region?.replaceChildren(...lines.map((line) => make('p', { text: line.textContent })));
});

/**
 * Has screen readers say what a line tells, once there has been a pause. For news that comes with every key, or for
 * lines that also change when there is no news: there the line itself must not be a live region.
 */
export function announceSoon(line: Element): void {
  if (!region?.isConnected) {
    // What will stand there was translated where it was read.
    region = make('div', { class: 'visually-hidden', 'aria-live': 'polite', 'data-i18n-skip': true });
    document.body.append(region);
  }
  waiting.add(line);
  schedule();
}
