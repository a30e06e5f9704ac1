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
  setText(byId('recentResult'), message);
}

/** Draws the newest entries into the activity panel. */
export function renderActivity(): void {
  const rows = byId('activityRows');
  if (!state.activity.length) {
    rows.replaceChildren(make('li', { class: 'muted', text: 'No activity yet.' }));
    return;
  }
  reconcile(rows, state.activity.slice(0, 30), {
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
