import { make, maybeById } from '../../../shared/dom/elements';

const STATES = {
  success: ['✅', 'Data loaded'],
  error: ['❌', 'Error'],
  warning: ['⚠️', 'Warning'],
  loading: ['⏳', 'Loading…'],
  'not-loaded': ['⏳', 'Data not loaded'],
} as const;

export type DataState = keyof typeof STATES;

/** Tells in the header whether the game data are loaded; without a message by the state's own words. */
export function updateDataStatusIndicator(message: string, state: DataState): void {
  const indicator = maybeById('dataStatusIndicator');
  if (!indicator) return;
  const [icon, words] = STATES[state];
  indicator.classList.remove(...Object.keys(STATES));
  indicator.classList.add(state);
  indicator.replaceChildren(
    make('span', { text: icon, 'aria-hidden': 'true' }),
    ' ',
    make('span', { text: message.trim() ? message : words }),
  );
}

const CLICKS = 5;
const LONGEST_PAUSE = 4000;

/** Runs an action at every fifth click on the indicator, if no two clicks are more than four seconds apart. */
export function wireDataStatusIndicatorAdvancedUnlock(unlock: () => void): void {
  const indicator = maybeById('dataStatusIndicator');
  if (!indicator || indicator.dataset.advUnlockWired) return;
  indicator.dataset.advUnlockWired = '1';
  indicator.dataset.repeats = '';
  indicator.title = 'Click 5× to unlock Advanced mode in the item builders';
  // Quick clicks would select the text.
  indicator.addEventListener('mousedown', (event) => event.detail > 1 && event.preventDefault());
  let clicks = 0;
  let last = 0;
  indicator.addEventListener('click', (event) => {
    if (event.button !== 0 || event.ctrlKey || event.metaKey) return;
    const now = Date.now();
    clicks = now - last > LONGEST_PAUSE ? 1 : clicks + 1;
    last = now;
    if (clicks < CLICKS) return;
    clicks = 0;
    event.preventDefault();
    event.stopImmediatePropagation();
    unlock();
  });
}
