// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../tests/desktop_page';
import type { GameStatus } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { delay } from '../../shared/time';
import { bridgeAction } from '../shell/actions';
import { state } from '../state';
import { pollDelay, serialDeliveryFingerprint, stableFingerprint } from './poll_coordinator';
import { startSerialDeliveryProgressWatch } from './progress_watches';
import { bridgeStatus, followStatus, startBridgeStatusPolling } from './status_loop';

let game: GameStatus;
let readings: number;
let hidden = false;

beforeEach(() => {
  showDesktopPage();
  vi.useFakeTimers();
  Object.defineProperty(document, 'hidden', { configurable: true, get: () => hidden });
  game = { ok: true, players: [{ index: 0, name: 'Amy' }] };
  readings = 0;
  window.qelt = {
    async bridgeRequest() {
      readings++;
      return { ok: game.ok, status: 200, data: structuredClone(game) };
    },
  };
});

afterEach(() => {
  vi.clearAllTimers();
  vi.useRealTimers();
});

/** How many readings there are in so many milliseconds. */
async function readingsWithin(milliseconds: number): Promise<number> {
  const before = readings;
  await vi.advanceTimersByTimeAsync(milliseconds);
  return readings - before;
}

it('reads the status as often as it is needed', async () => {
  followStatus([]);
  startBridgeStatusPolling();
  expect(await readingsWithin(1)).toBe(1);
  expect([await readingsWithin(3990), await readingsWithin(20)]).toEqual([0, 1]);

  hidden = true;
  document.dispatchEvent(new Event('visibilitychange'));
  expect([await readingsWithin(7990), await readingsWithin(20)]).toEqual([0, 1]);
  hidden = false;
  document.dispatchEvent(new Event('visibilitychange'));
  expect(await readingsWithin(1)).toBe(1);

  // An ended delivery is followed for three more readings, as long as it has something to say.
  game.serial_delivery = { active: true, message: 'Sending' };
  startSerialDeliveryProgressWatch();
  expect([await readingsWithin(1240), await readingsWithin(20)]).toEqual([0, 1]);
  game.serial_delivery = { active: false, message: 'Done' };
  expect(await readingsWithin(3 * 1250)).toBe(3);
  expect(state.serialDeliveryWatch).toBe(true);
  await readingsWithin(1250);
  expect(state.serialDeliveryWatch).toBe(false);
  expect([await readingsWithin(3900), await readingsWithin(110)]).toEqual([0, 1]);
});

it('tells each part of the page only what is new, and goes on when one fails', async () => {
  const told: string[] = [];
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  followStatus([
    {
      name: 'broken',
      apply() {
        throw new Error('no');
      },
    },
    {
      name: 'players',
      watches: ({ players }) => players,
      apply: ({ players }) => told.push(`${players?.length} players`),
      offline: (message) => told.push(message),
    },
  ]);
  const read = () => bridgeStatus({ quiet: true });
  await read();
  game.players = [{ name: 'Amy', index: 0 }];
  await read();
  game.players.push({ index: 1, name: 'Ben' });
  await read();
  game = { ...game, ok: false, message: 'The game is not running.' };
  await read();
  await read();
  expect(state.bridgeOnline).toBe(false);
  game.ok = true;
  await read();
  expect(told).toEqual(['1 players', '2 players', 'The game is not running.', '2 players']);
  expect(warn).toHaveBeenCalledTimes(4);
});

it.each([
  ['an old party', { ok: true, status: 200, data: { ok: true, players: [] } }, true],
  ['a failure', { ok: false, message: 'No answer.' }, true],
  ['a failure, asked for by the user', { ok: false, message: 'No answer.' }, false],
])('lets no slow reading undo a newer one: %s', async (_, late, quiet) => {
  let party: unknown;
  followStatus([{ name: 'players', apply: ({ players }) => (party = players) }]);
  const host = window.qelt;
  window.qelt = { bridgeRequest: () => delay(500).then(() => late) };
  const slow = bridgeStatus({ quiet });
  window.qelt = host;
  await bridgeStatus({ quiet: true });
  await vi.advanceTimersByTimeAsync(500);
  await slow;
  expect([state.bridgeOnline, party]).toEqual([true, game.players]);
  expect(byId('bridgeSummary').textContent).toMatch(/^Game connected \| Players: 1/);
});

it('does not show a status from before a command that was answered first', async () => {
  const seen: unknown[] = [];
  followStatus([{ name: 'toggles', apply: ({ instant_drops }) => seen.push(instant_drops?.enabled) }]);
  game.instant_drops = { enabled: false };
  const host = window.qelt!;
  const early = structuredClone(game);
  window.qelt = { bridgeRequest: () => delay(500).then(() => ({ ok: true, status: 200, data: early })) };
  const slow = bridgeStatus({ quiet: true });
  window.qelt = host;
  await bridgeAction('instant_drops_toggle');
  game.instant_drops.enabled = true;
  await vi.advanceTimersByTimeAsync(500);
  await slow;
  expect(seen).toEqual([true]);
});

it('waits and compares as other documents expect it', () => {
  expect([{ hidden: true, active: true }, { active: true }, {}].map((flags) => pollDelay(flags))).toEqual([
    8000, 1250, 4000,
  ]);
  expect(pollDelay({ active: true }, { active: 0 })).toBe(1250);
  const shared = { x: 1 };
  expect(stableFingerprint({ b: shared, a: shared, c: undefined, d: () => {} })).toBe(
    stableFingerprint({ a: { x: 1 }, b: '[Circular]' }),
  );
  const sending = { active: true, total: 9, stage: 'pack', percent: 10 };
  expect(serialDeliveryFingerprint({ ...sending, percent: 20 })).toBe(serialDeliveryFingerprint(sending));
  expect(serialDeliveryFingerprint({ ...sending, stage: 'send' })).not.toBe(
    serialDeliveryFingerprint(sending),
  );
});
