// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest';
import { NotSent } from '../shared/outcome';
import { callHost, hostOffers, onHost, onLongWait, QeltDesktopContract } from './desktop_contract';

// `callHost` looks up `window.qelt` at each call, so a host left behind would answer in the next
// test, and fake timers would stall it.
afterEach(() => {
  delete window.qelt;
  vi.useRealTimers();
});

it('names 79 methods and 3 events, most on a channel of their own name', () => {
  const methods = Object.entries(QeltDesktopContract.methods);
  expect(methods).toHaveLength(79);
  expect(Object.keys(QeltDesktopContract.events)).toHaveLength(3);
  // The eleven are `bridgeRequest`, `installDownloadedUpdate`, four `remoteAfk` channels and five
  // `mobileGateway` channels.
  expect(methods.filter(([name, channel]) => channel !== `app:${name}`)).toHaveLength(11);
  expect(new Set(methods.map(([, channel]) => channel)).size).toBe(79);
});

// `loadTravelFavorites` only reads and must say `ok`, so silence counts as a refusal and a lost
// answer as 'unanswered'.
it.each([
  ['a record', async () => ({ ok: true, data: { version: 1 } }), { ok: true, data: { version: 1 } }],
  ['success in words', async () => ({ ok: 'true' }), { ok: true, message: '' }],
  ['a refusal', async () => ({ ok: false, message: 'Disk full' }), { ok: false, failure: 'refused' }],
  ['an empty answer', async () => undefined, { ok: false, failure: 'refused', message: '' }],
  [
    'a rejection',
    () => Promise.reject(new Error('Gone')),
    { ok: false, failure: 'unanswered', message: 'Gone' },
  ],
  [
    'an exception',
    () => {
      // Thrown before there is a promise; `callHost` still catches it, because it calls the method
      // inside an async function.
      throw new Error('Broken');
    },
    { ok: false, failure: 'unanswered', message: 'Broken' },
  ],
])('reads %s', async (_what, loadTravelFavorites, reply) => {
  window.qelt = { loadTravelFavorites };
  expect(await callHost('loadTravelFavorites')).toMatchObject(reply);
});

it('takes answers that need no "ok" for success, and a bare text for an address', async () => {
  // The first may leave out `ok` but must answer a record; the second may answer nothing at all.
  // The bare address is wrapped in a record with `ok: true` and read again.
  window.qelt = {
    remoteAfkInfo: async () => ({ enabled: true, connected: false, lastError: '' }),
    setWindowOpacity: async () => undefined,
    dorvEditorUrl: async () => 'http://pc/editor',
  };
  expect(await callHost('remoteAfkInfo')).toMatchObject({ ok: true, enabled: true });
  expect(await callHost('setWindowOpacity', 0.5)).toMatchObject({ ok: true });
  expect(await callHost('dorvEditorUrl')).toMatchObject({
    url: 'http://pc/editor',
    message: 'Loaded raw editor file.',
  });
});

it('says what is missing', async () => {
  // No host is set here. `onHost` still gives a function, so a caller can end its subscription
  // without asking whether there was one.
  expect(hostOffers('validatorBasic')).toBe(false);
  expect(await callHost('validatorBasic', '')).toMatchObject({ ok: false, failure: 'missing' });
  expect(onHost('onUpdateState', () => {})).toBeTypeOf('function');
});

it('takes a change without an answer for unknown, unless it was never sent', async () => {
  const failWith = (error: Error) => {
    // `installSdkMod` is among the changing methods, so a plain error leaves the outcome open.
    // `NotSent` is checked before that, since a request that never left can't have changed
    // anything.
    window.qelt = { installSdkMod: () => Promise.reject(error) };
    return callHost('installSdkMod', '');
  };
  expect(await failWith(new Error('Gone'))).toEqual({ ok: false, unknown: true, reason: 'Gone' });
  expect(await failWith(new NotSent('No PC'))).toEqual({ ok: false, failure: 'unsent', message: 'No PC' });
});

it('takes an answer whenever it comes, and says meanwhile that it takes long; only the game has a limit', async () => {
  vi.useFakeTimers();
  const told: boolean[] = [];
  onLongWait((waiting) => told.push(waiting));
  const late = (answer: object) => new Promise((resolve) => setTimeout(resolve, 300_000, answer));
  window.qelt = { validatorBulk: () => late({ ok: true, summary: 'Done' }), bridgeRequest: () => late({}) };
  const verdict = callHost('validatorBulk', '');
  // The page gives up after 8000 + 30,000 ms = 38 seconds, the host's limit plus `GAME_MARGIN`.
  const status = callHost('bridgeRequest', { path: '/status', timeoutMs: 8000 });
  await vi.advanceTimersByTimeAsync(66_000);
  // At 66 seconds, the validator has passed the 20 seconds of `LONG_WAIT`. The game's call is
  // silent here, as it has a limit instead of a notice.
  expect(told).toEqual([true]);
  expect(await status).toMatchObject({ ok: false, failure: 'unanswered' });
  // Now at 366 seconds, past the 300 at which both answers come: the validator's counts and takes
  // the notice back, while the game's reply is settled already.
  await vi.advanceTimersByTimeAsync(300_000);
  expect(await verdict).toMatchObject({ ok: true, summary: 'Done' });
  expect(told).toEqual([true, false]);
});
