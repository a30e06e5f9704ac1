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
