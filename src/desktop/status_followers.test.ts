// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../tests/desktop_page';
import type { GameStatus } from '../bridges/game_contract';
import { byId } from '../shared/dom/elements';
import { runScopedPlayerAction } from './boosts/scoped_run';
import { wireFarmingLab } from './live/farming/farming';
import { wireLiveToggles } from './live/live_toggles';
import { state } from './state';
import { updateItempoolBulkProgress } from './status/bulk_progress';
import { startItempoolStatusWatch } from './status/progress_watches';
import { bridgeStatus, followStatus } from './status/status_loop';
import { STATUS_CONSUMERS } from './status_followers';

// Here things begin and end between two readings, so that the game's status never changes.
const STATUS = { ok: true, instant_drops: { enabled: false } };
const TOGGLED = { ok: true, instant_drops: { enabled: true } };

let status: GameStatus;

const read = () => bridgeStatus({ quiet: true });

beforeEach(async () => {
  showDesktopPage();
  status = STATUS;
  wireFarmingLab();
  vi.useFakeTimers();
  window.qelt = {
    bridgeRequest: async ({ path }) => ({
      ok: true,
      status: 200,
      data: path === '/action' ? TOGGLED : status,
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

it.each([
  ['tells of its end', { active: false, total: 1 }],
  ['says no more of it', undefined],
])('takes the bar of a spawn away when the game %s, and stops watching it', async (_, itempool_bulk) => {
  status = { ...STATUS, itempool_bulk };
  await read();
  updateItempoolBulkProgress({ active: true, total: 1 });
  startItempoolStatusWatch();
  await read();
  expect([byId('qeltBulkProgress').classList.contains('hidden'), state.itempoolStatusWatch]).toEqual([
    true,
    false,
  ]);
});

it('follows whoever picks the host on a phone after a boost for him, which had the game select him for a moment', async () => {
  const players = ['Amy', 'Bob'].map((name, index) => ({ index, name }));
  const select = (index: number) => {
    status = {
      ok: true,
      players,
      host_player_index: 0,
      selected_player: players[index]!.name,
      selected_player_index: index,
    };
  };
  window.qelt!.bridgeRequest = async ({ payload }) => {
    const { target_player: target } = (payload?.payload ?? {}) as { target_player?: string };
    if (target) select(Number.parseInt(target, 10));
    return { ok: true, status: 200, data: status };
  };
  select(1);
  await read();
  await Promise.all([runScopedPlayerAction('fog_of_war_clear'), vi.advanceTimersByTimeAsync(1000)]);
  await read();
  expect(state.selectedTarget).toBe('1|Bob');
  select(0);
  for (let reading = 0; reading < 2; reading++) await read();
  expect(state.selectedTarget).toBe('0|Amy');
});
