// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest';
import { callHost, callHostWithin, hostOffers, onHost, QeltDesktopContract } from './desktop_contract';

afterEach(() => {
  delete window.qelt;
  vi.useRealTimers();
});

it('names 79 methods and 3 events, most on a channel of their own name', () => {
  const methods = Object.entries(QeltDesktopContract.methods);
  expect(methods).toHaveLength(79);
  expect(Object.keys(QeltDesktopContract.events)).toHaveLength(3);
  expect(methods.filter(([name, channel]) => channel !== `app:${name}`)).toHaveLength(11);
  expect(new Set(methods.map(([, channel]) => channel)).size).toBe(79);
});

it.each([
  ['a record', async () => ({ ok: true, data: { version: 1 } }), { ok: true, data: { version: 1 } }],
  ['success in words', async () => ({ ok: 'true' }), { ok: true, message: '' }],
  ['a refusal', async () => ({ ok: false, message: 'Disk full' }), { ok: false, failure: 'refused' }],
  ['an empty answer', async () => undefined, { ok: false, failure: 'refused', message: '' }],
  ['a rejection', () => Promise.reject(new Error('Gone')), { ok: false, failure: 'thrown', message: 'Gone' }],
  [
    'an exception',
    () => {
      throw new Error('Broken');
    },
    { ok: false, failure: 'thrown', message: 'Broken' },
  ],
])('reads %s', async (_what, loadTravelFavorites, reply) => {
  window.qelt = { loadTravelFavorites };
  expect(await callHost('loadTravelFavorites')).toMatchObject(reply);
});

it('takes answers that need no "ok" for success, and a bare text for an address', async () => {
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

it('says what is missing, and ends a wait for a silent host', async () => {
  expect(hostOffers('validatorBasic')).toBe(false);
  expect(await callHost('validatorBasic', '')).toMatchObject({ ok: false, failure: 'missing' });
  expect(onHost('onUpdateState', () => {})).toBeTypeOf('function');

  vi.useFakeTimers();
  window.qelt = { validatorBasic: () => new Promise(() => {}) };
  const reply = callHostWithin(2500, 'validatorBasic', '');
  await vi.advanceTimersByTimeAsync(2500);
  expect(await reply).toMatchObject({ ok: false, failure: 'late' });
});
