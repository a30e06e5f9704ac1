import { createBrowserStore } from '../../shared/browser_store';
import { byId, make } from '../../shared/dom/elements';
import { reconcile } from '../../shared/dom/list';
import { setText } from '../../shared/dom/status_text';
import { type ActivityEntry, state } from '../state';

const store = createBrowserStore<ActivityEntry[]>({
  key: 'qelt.mobile.activity.v1',
  read: (stored) => (Array.isArray(stored) ? stored : []),
});

/** Takes up the log of earlier visits. */
export function readActivity(): void {
  state.activity = store.current();
}

/** Notes what was done. A store that is full or blocked costs only what the next visit would see. */
export function logActivity(message: string): void {
  const entry = { at: new Date().toISOString(), message };
  store.change((entries) => [entry, ...entries].slice(0, 100));
  state.activity = store.current();
  renderActivity();
}

/** Draws the newest entries into the activity panel, and the latest one on the home screen. */
export function renderActivity(): void {
  const [latest] = state.activity;
  if (!latest) return;
  setText(byId('recentResult'), latest.message);
  // In the page's markup, the list tells that there is nothing yet.
  reconcile(byId('activityRows'), state.activity.slice(0, 30), {
    key: ({ at, message }) => `${at} ${message}`,
    create: ({ at, message }) =>
      make(
        'li',
        {},
        make('time', {
          class: 'muted',
          datetime: at,
          text: new Date(at).toLocaleString(),
          'data-i18n-skip': true,
        }),
        make('span', { text: message }),
      ),
  });
}
