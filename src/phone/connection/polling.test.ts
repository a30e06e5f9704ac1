// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest';
import { operations } from '../operations';
import { state } from '../state';
import { startStatusPolling, stopStatusPolling } from './polling';
import { refreshStatus } from './refresh';

afterEach(() => {
  stopStatusPolling();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('lets no slow poll take back what a later reading has shown', async () => {
  vi.useFakeTimers();
  const answers: ((player: string) => void)[] = [];
  vi.stubGlobal('fetch', async () => {
    const selected_player = await new Promise((resolve) => answers.push(resolve));
    return { ok: true, status: 200, text: async () => JSON.stringify({ selected_player }) };
  });
  const shown: unknown[] = [];
  operations.applyStatus = ({ selected_player }) => void shown.push(selected_player);
  Object.assign(state, { online: true, connection: { address: 'pc', deviceToken: 'd' } });

  startStatusPolling();
  await vi.advanceTimersByTimeAsync(5000);
  const refreshed = refreshStatus();
  answers[1]!('Bo');
  await refreshed;
  answers[0]!('Ana');
  await vi.advanceTimersByTimeAsync(5000);
  answers[2]!('Cy');
  await vi.advanceTimersByTimeAsync(0);
  expect(shown).toEqual(['Bo', 'Cy']);
});

it('takes one lost answer for no lost connection, but a second one', async () => {
  vi.useFakeTimers();
  let lost = 1;
  const fetched = vi.fn(async () => {
    if (lost-- > 0) throw new TypeError('Failed to fetch');
    return { ok: true, status: 200, text: async () => '{"ok":true}' };
  });
  vi.stubGlobal('fetch', fetched);
  operations.applyStatus = () => {};
  Object.assign(state, { online: true, connection: { address: 'pc', deviceToken: 'd' } });
  startStatusPolling();
  await vi.advanceTimersByTimeAsync(5000);
  expect([state.online, fetched.mock.calls.length]).toEqual([true, 2]);
  lost = 2;
  await vi.advanceTimersByTimeAsync(5000);
  expect(state.online).toBe(false);
});
