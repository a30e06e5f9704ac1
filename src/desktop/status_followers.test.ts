// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../tests/desktop_page';
import { byId } from '../shared/dom/elements';
import { wireFarmingLab } from './live/farming/farming';
import { wireLiveToggles } from './live/live_toggles';
import { state } from './state';
import { updateItempoolBulkProgress } from './status/bulk_progress';
import { startItempoolStatusWatch } from './status/progress_watches';
import { bridgeStatus, followStatus } from './status/status_loop';
import { STATUS_CONSUMERS } from './status_followers';

// Here things begin and end between two readings, so that the game's status never changes.
const STATUS = { ok: true, instant_drops: { enabled: false }, itempool_bulk: { active: false, total: 1 } };
const TOGGLED = { ok: true, instant_drops: { enabled: true } };

const read = () => bridgeStatus({ quiet: true });

beforeEach(async () => {
  showDesktopPage();
  wireFarmingLab();
  vi.useFakeTimers();
  window.qelt = {
    bridgeRequest: async ({ path }) => ({
      ok: true,
      status: 200,
      data: path === '/action' ? TOGGLED : STATUS,
    }),
  };
  followStatus(STATUS_CONSUMERS);
  await read();
});

afterEach(() => {
  vi.clearAllTimers();
  vi.useRealTimers();
});

it('shows an effect as off that was switched on here and off again in the game', async () => {
  wireLiveToggles();
  const button = byId('instantDropsToggleBtn');
  button.click();
  await vi.advanceTimersByTimeAsync(0);
  expect(button.textContent).toBe('Instant Drops: On');
  await read();
  expect(button.textContent).toBe('Instant Drops: Off');
});

it('takes the bar of a short spawn away, and stops watching it', async () => {
  updateItempoolBulkProgress({ active: true, total: 1 });
  startItempoolStatusWatch();
  await read();
  expect([byId('qeltBulkProgress').classList.contains('hidden'), state.itempoolStatusWatch]).toEqual([
    true,
    false,
  ]);
});
