import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { state } from '../state';
import { gatewayAction, gatewayFetch, verifiedMobilePing } from './gateway';

const DEVICE = 'd'.repeat(32);
const INSTANCE = 'a'.repeat(32);
const GAME = { ok: true, port: 49774, direct: true, name: 'Qeltmod external bridge', instance: INSTANCE };
const GATEWAY = { ok: true, port: 49774, service: 'qelt-mobile-gateway', instance: INSTANCE };

let sent: { route: string; headers: Record<string, string>; body: unknown }[] = [];

/** A PC that answers each route with what stands here: a record, or a text with its status. */
function pcAnswers(answers: Record<string, object | [status: number, text: string]>): void {
  vi.stubGlobal('fetch', async (url: string, { headers, body }: RequestInit) => {
    const route = url.replace('http://pc:49774', '');
    sent.push({ route, headers: headers as Record<string, string>, body: body && JSON.parse(String(body)) });
    const answer = answers[route];
    if (!answer) throw new TypeError('Failed to fetch');
    return Array.isArray(answer)
      ? new Response(answer[1], { status: answer[0] })
      : new Response(JSON.stringify(answer));
  });
}

const secretsOf = (route: string) =>
  Object.entries(sent.find((request) => request.route === route)!.headers)
    .filter(([name]) => name.startsWith('X-QELT-'))
    .map(([name, value]) => `${name}: ${value}`);

beforeEach(() => {
  sent = [];
  state.connection = { address: 'pc', port: '49774', pairingCode: '123456', deviceToken: DEVICE };
});
afterEach(() => vi.unstubAllGlobals());

describe('a command', () => {
  it('goes to this run of the game, after a ping that gives nothing away', async () => {
    pcAnswers({ '/mobile/ping': GAME, '/action': { ok: true } });
    expect((await gatewayAction('max_all', { target_player: '2|Ana' }, 3000)).ok).toBe(true);
    expect(sent.map(({ route }) => route)).toEqual(['/mobile/ping', '/action']);
    expect(secretsOf('/mobile/ping')).toEqual([]);
    expect(secretsOf('/action')).toEqual([
      `X-QELT-Device: ${DEVICE}`,
      `X-QELT-Instance: ${INSTANCE}`,
      'X-QELT-Pairing-Code: 123456',
    ]);
    expect(sent[1]!.body).toEqual({ action: 'max_all', payload: { target_player: '2|Ana' }, timeout: 5 });
  });

  it('names no run to the desktop gateway, nor one that is no proper id', async () => {
    for (const ping of [GATEWAY, { ...GAME, instance: 'A'.repeat(32) }]) {
      sent = [];
      state.connection = { ...state.connection };
      pcAnswers({ '/mobile/ping': ping, '/action': { ok: true } });
      await gatewayAction('max_all');
      expect(secretsOf('/action')).toEqual([`X-QELT-Device: ${DEVICE}`, 'X-QELT-Pairing-Code: 123456']);
    }
  });

  it('asks the desktop gateway who it is once, and again after a failure', async () => {
    pcAnswers({ '/mobile/ping': GATEWAY, '/action': { ok: true } });
    await gatewayAction('max_all');
    await gatewayAction('max_sdu');
    expect(sent.map(({ route }) => route)).toEqual(['/mobile/ping', '/action', '/action']);
    pcAnswers({});
    await expect(gatewayAction('max_all')).rejects.toThrow();
    sent = [];
    await expect(gatewayAction('max_all')).rejects.toThrow();
    expect(sent.map(({ route }) => route)).toEqual(['/mobile/ping']);
  });

  it.each([
    [{ ok: false, queued: true }, true],
    [{ message: 'Done.' }, true],
    [{}, true],
    [{ layout: { pages: [] } }, true],
    [{ running: true, alive: 5 }, true],
    [{ ok: false, message: 'No.' }, false],
  ])('was taken when the game answers %j: %s', async (answer, ok) => {
    pcAnswers({ '/mobile/ping': GAME, '/action': answer });
    expect((await gatewayAction('max_all')).ok).toBe(ok);
  });

  it.each(['<html>Welcome, guest</html>', '{"hello":1}'])('is not confirmed by %j', async (text) => {
    pcAnswers({ '/mobile/ping': GAME, '/action': [200, text] });
    await expect(gatewayAction('max_all')).rejects.toThrow('Not confirmed');
  });

  it('is not sent to a port that somebody else answers on', async () => {
    pcAnswers({ '/mobile/ping': { ok: true, port: 49774 }, '/action': { ok: true } });
    await expect(gatewayAction('max_all')).rejects.toThrow('Could not reach the game on this Wi‑Fi.');
    expect(sent.map(({ route }) => route)).toEqual(['/mobile/ping']);
  });
});

it.each([
  [
    'a refusal with success status',
    { ok: false, message: 'No.' },
    { ok: false, status: 200, message: 'No.' },
  ],
  ['an error that is no JSON', [500, 'Out of order'], { ok: false, status: 500, message: 'Out of order' }],
  [
    'a web page',
    [200, '<html>'],
    { ok: false, status: 200, message: expect.stringContaining('Not confirmed') },
  ],
  ['an empty answer', [200, ''], { ok: true, status: 200, message: undefined }],
] as [string, object, object][])('reads %s', async (_, answer, expected) => {
  pcAnswers({ '/status': answer });
  const { ok, status, data } = await gatewayFetch('/status');
  expect({ ok, status, message: data.message }).toEqual(expected);
});

it('fails with a sentence that says what to do', async () => {
  pcAnswers({});
  await expect(gatewayFetch('/status')).rejects.toThrow('Could not reach the game on this Wi‑Fi.');
  vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => {
    return new Promise((_resolve, reject) => signal!.addEventListener('abort', () => reject(signal!.reason)));
  });
  await expect(gatewayFetch('/status', { timeoutMs: 20 })).rejects.toThrow('Connection timed out.');
  state.connection = { address: 'pc/steal?', deviceToken: DEVICE };
  await expect(gatewayFetch('/status')).rejects.toThrow('Enter a PC address first.');
});

it('tells the game from the desktop gateway, and both from anybody else', () => {
  const answers = (data: Record<string, unknown>, port = '49774') => {
    try {
      return verifiedMobilePing({ ok: true, status: 200, data }, port);
    } catch {
      return 'refused';
    }
  };
  expect(answers(GAME)).toBe(true);
  expect(answers(GATEWAY)).toBe(false);
  for (const other of [{ port: '49774' }, { ok: 'yes' }, { direct: 1 }, { name: 'Another' }])
    expect(answers({ ...GAME, ...other })).toBe('refused');
  expect(answers(GAME, '49775')).toBe('refused');
});
