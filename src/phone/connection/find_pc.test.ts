// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { findPc } from './find_pc';
import type { MobileConnection } from './record';

/** A place where somebody answers, after so many milliseconds. Everywhere else there is silence. */
interface Place {
  service: 'game' | 'gateway';
  after?: number;
  /** Does not know this phone. */
  refuses?: boolean;
}

let asked: string[] = [];

const record: MobileConnection = {
  address: 'a',
  port: '49774',
  hosts: ['b'],
  pairingCode: '111111',
  deviceToken: 'd',
};

function answering(places: Record<string, Place>): void {
  vi.stubGlobal('fetch', async (url: string) => {
    const { host, port, pathname } = new URL(url);
    const place = places[host];
    if (pathname !== '/mobile/ping') asked.push(host + pathname);
    if (!place) return new Promise(() => {});
    await new Promise((resolve) => setTimeout(resolve, place.after ?? 10));
    const who =
      place.service === 'game'
        ? { direct: true, name: 'Qeltmod external bridge', instance: 'a'.repeat(32) }
        : { service: 'qelt-mobile-gateway' };
    if (pathname === '/mobile/ping') return Response.json({ ok: true, port: Number(port), ...who });
    return Response.json({ ok: true, name: host }, { status: place.refuses ? 401 : 200 });
  });
}

beforeEach(() => {
  vi.useFakeTimers();
  asked = [];
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each<[string, Record<string, Place>, string[]]>([
  ['the only one that answers', { 'b:49775': { service: 'gateway' } }, ['b:49775/status']],
  [
    'the preferred one, though another is quicker',
    { 'a:49774': { service: 'game', after: 500 }, 'b:49774': { service: 'game' } },
    ['a:49774/status'],
  ],
  [
    'another when the preferred one is slow',
    { 'a:49774': { service: 'game', after: 4000 }, 'b:49774': { service: 'game' } },
    ['b:49774/status'],
  ],
  [
    'the next one when the preferred one does not know the phone',
    { 'a:49774': { service: 'game', refuses: true }, 'a:49775': { service: 'gateway' } },
    ['a:49774/status', 'a:49775/status'],
  ],
])('gives token and code to %s, within three seconds', async (_, places, expected) => {
  answering(places);
  const search = findPc(record, () => true);
  await vi.advanceTimersByTimeAsync(3000);
  expect(asked).toEqual(expected);
  expect(await search).toMatchObject({ status: { name: expected.at(-1)!.replace('/status', '') } });
});

it.each<[string, Place, string[], object]>([
  [
    'answers late',
    { service: 'gateway', after: 1400 },
    ['a:49775/status'],
    { port: '49775', standInPort: undefined },
  ],
  [
    'refuses the code',
    { service: 'gateway', refuses: true },
    ['a:49775/status', 'a:49774/status'],
    { port: '49775', standInPort: '49774' },
  ],
])(
  'keeps to the desktop app that the phone is paired with when it %s',
  async (_, app, expected, connection) => {
    answering({ 'a:49774': { service: 'game' }, 'a:49775': app });
    const search = findPc({ ...record, port: '49775', standInPort: '49774' }, () => true);
    await vi.advanceTimersByTimeAsync(3000);
    expect(asked).toEqual(expected);
    expect(await search).toMatchObject({ connection });
  },
);

it('keeps the token that a game has given, though its status can’t be read right after', async () => {
  const replies: Record<string, [status: number, answer: object]> = {
    '/mobile/ping': [200, { ok: true, port: 49774, direct: true, name: 'Qeltmod external bridge' }],
    '/mobile/enroll': [200, { ok: true, device: 'given' }],
    '/status': [503, { ok: false, message: 'Loading.' }],
  };
  vi.stubGlobal('fetch', async (url: string) => {
    const [status, answer] = replies[new URL(url).pathname]!;
    return Response.json(answer, { status });
  });
  const search = findPc({ address: 'a', deviceToken: 'd', enrollNonce: 'n' }, () => true);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await search).toMatchObject({
    connection: { deviceToken: 'given' },
    failure: { message: 'Loading.' },
  });
});

it('gives nothing to anybody once another connection is wanted', async () => {
  answering({ 'a:49774': { service: 'game' } });
  const search = findPc(record, () => false);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await search).toEqual({ failure: undefined });
  expect(asked).toEqual([]);
});
