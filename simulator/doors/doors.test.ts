import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { get } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  open,
  type RelayEnvelope,
  replyContext,
  requestContext,
  seal,
} from '../../src/bridges/relay_envelope';
import { ownAddress } from '../own_address';
import { type Simulator, startSimulator } from '../simulator';

const DEVICE = '0123456789abcdef'.repeat(2);
const folder = mkdtempSync(join(tmpdir(), 'varnokit-doors-'));
const options = {
  host: ownAddress(),
  port: 5173,
  pages: (_request: unknown, _response: unknown, next: () => void) => next(),
  folder,
};
let simulator: Simulator;

beforeAll(async () => {
  simulator = await startSimulator(options);
});
beforeEach(() => simulator.reset());
afterAll(() => {
  simulator.close();
  rmSync(folder, { recursive: true, force: true });
});

interface Ask {
  body?: unknown;
  headers?: Record<string, string>;
  method?: string;
}

async function ask(port: number, path: string, { body, headers = {}, method }: Ask = {}) {
  const response = await fetch(`http://${options.host}:${port}${path}`, {
    method: method ?? (body === undefined ? 'GET' : 'POST'),
    headers: { 'Content-Type': 'application/json', ...headers },
    ...(body !== undefined && { body: typeof body === 'string' ? body : JSON.stringify(body) }),
  });
  const text = await response.text();
  return { status: response.status, headers: response.headers, data: text && JSON.parse(text) };
}

describe('the game’s own door', () => {
  const ping = async () => (await ask(49774, '/mobile/ping')).data.instance as string;

  it('lets a phone in once per nonce, and then obeys it', async () => {
    const { pairing } = simulator.pc;
    const headers = { 'X-QELT-Device': DEVICE, 'X-QELT-Instance': await ping() };
    expect(await ask(49774, '/status', { headers })).toMatchObject({ status: 401, data: { ok: false } });
    const body = { nonce: pairing.nonce, device: DEVICE, name: 'Phone' };
    expect(await ask(49774, '/mobile/enroll', { body, headers })).toMatchObject({ data: { device: DEVICE } });
    const stranger = { ...body, device: 'f'.repeat(32) };
    expect((await ask(49774, '/mobile/enroll', { body: stranger, headers })).status).toBe(401);

    const order = { action: 'max_currency', payload: { target_player: '1|Ana' }, timeout: 45 };
    expect(await ask(49774, '/action', { body: order, headers })).toMatchObject({ data: { ok: true } });
    await ask(49774, '/action', {
      body: { action: 'set_target_player', payload: { target_player: 'Ana' } },
      headers,
    });
    // The game selects her with its next tick.
    const reading = async () => (await ask(49774, '/status', { headers })).data.player_readback;
    expect(await reading()).toMatchObject({ name: 'Nova' });
    await expect.poll(reading).toMatchObject({ name: 'Ana', currencies: { Cash: 2_147_483_647 } });
  });

  it('turns down a command that was meant for an earlier run of the game', async () => {
    const headers = { 'X-QELT-Device': DEVICE, 'X-QELT-Instance': await ping() };
    simulator.pc.restartGame();
    const body = { action: 'max_all', payload: {} };
    expect((await ask(49774, '/action', { body, headers })).status).toBe(409);
  });
});

it('opens both doors to pages of any origin, and the one that reads files to none', async () => {
  for (const port of [49774, 49775]) {
    const { status, headers } = await ask(port, '/action', { method: 'OPTIONS' });
    expect(status).toBe(204);
    expect(headers.get('Access-Control-Allow-Origin')).toBe('*');
    expect(headers.get('Access-Control-Allow-Headers')).toContain('X-QELT-Pairing-Code');
  }
  const { headers } = await ask(5173, '/simulator/control', { method: 'OPTIONS' });
  expect(headers.has('Access-Control-Allow-Origin')).toBe(false);
});

it.each([
  ['/simulator/control', {}, 200],
  ['/simulator/control', { Origin: `http://${options.host}:5173` }, 200],
  ['/', { Host: 'localhost:5173', 'Sec-Fetch-Mode': 'navigate' }, 302],
  ['/simulator/control', { Origin: 'http://evil.example' }, 403],
  ['/simulator/host/call', { Origin: 'null' }, 403],
  ['/simulator/control', { Host: 'evil.example:5173' }, 403],
  ['/main.ts', { 'Sec-Fetch-Site': 'cross-site', 'Sec-Fetch-Mode': 'no-cors' }, 403],
  ['/desktop/renderer.html?host=pc', { 'Sec-Fetch-Site': 'cross-site', 'Sec-Fetch-Mode': 'navigate' }, 404],
  ['/__open-in-editor?file=a.html', { 'Sec-Fetch-Site': 'cross-site', 'Sec-Fetch-Mode': 'navigate' }, 403],
  ['/index.html', { Host: 'evil.example:5173' }, 403],
])('answers %s with the headers %j by %d, and lets no other site frame it', async (path, headers, status) => {
  const [response] = await once(get({ host: options.host, port: 5173, path, headers }), 'response');
  response.resume();
  expect(response.statusCode).toBe(status);
  expect(response.headers['content-security-policy']).toBe("frame-ancestors 'self'");
});

describe('the desktop gateway', () => {
  const paired = () => ({ 'X-QELT-Pairing-Code': simulator.pc.pairing.code });
  const max = { action: 'max_player_level', payload: { target_player: '2|Zoë K' } };

  it.each([
    ['without the pairing code', { headers: { 'X-QELT-Pairing-Code': '1' } }, 401, /pairing code/],
    ['with a body that is no JSON', { body: '{"action":' }, 400, /JSON/],
    ['with a body that is no order', { body: ['max_all'] }, 400, /action/],
    ['with a payload that is no record', { body: { action: 'max_all', payload: 7 } }, 400, /payload/],
    ['by the wrong method', {}, 405, /POST/],
    [
      'for an action that nobody knows',
      { body: { action: 'constructor', payload: {} } },
      200,
      /Unknown action/,
    ],
    ['that is too large', { body: `"${'x'.repeat(9 * 1024 * 1024)}"` }, 413, /too large/],
  ])('answers a command %s with a clear error, and goes on', async (_, request: Ask, status, message) => {
    const reply = await ask(49775, '/action', { headers: paired(), ...request });
    expect(reply).toMatchObject({ status, data: { ok: false, message: expect.stringMatching(message) } });
    expect(await ask(49775, '/status', { headers: paired() })).toMatchObject({ data: { ok: true } });
  });

  it('does the work when the reply is lost, and not when the game fails', async () => {
    const { faults, game } = simulator.pc;
    const level = () => game.players[2]!.level;
    const before = level();
    faults.set('game.action.error', { value: 503, times: 1 });
    expect((await ask(49775, '/action', { body: max, headers: paired() })).status).toBe(503);
    expect(level()).toBe(before);
    faults.set('game.max_player_level.lost-reply', { times: 1 });
    await expect(ask(49775, '/action', { body: max, headers: paired() })).rejects.toThrow();
    expect(level()).toBe(70);
  });

  it('carries a queued command out later', async () => {
    const { faults, game } = simulator.pc;
    game.clock.speed = 100;
    faults.set('game.queued', { times: 1 });
    const reply = await ask(49775, '/action', { body: max, headers: paired() });
    expect(reply).toMatchObject({ status: 202, data: { ok: true, queued: true } });
    expect(game.players[2]!.level).toBe(12);
    await expect.poll(() => game.players[2]!.level).toBe(70);
  });

  it('stays open when the game is off', async () => {
    simulator.pc.faults.set('game.off', {});
    expect(await ask(49775, '/mobile/ping')).toMatchObject({ data: { service: 'qelt-mobile-gateway' } });
    expect((await ask(49775, '/status', { headers: paired() })).status).toBe(502);
    await expect(ask(49774, '/mobile/ping')).rejects.toThrow();
  });
});

it('passes a phone’s requests on through the relay, when they are sealed for this PC', async () => {
  const { room, token, key } = simulator.pc.pairing.relay;
  const post = async (bearer: string, route: string, payload: unknown = null) => {
    const packet = { id: route, time: Date.now(), route, payload };
    const body = await seal(key, packet, requestContext(room));
    const headers = { Authorization: `Bearer ${bearer}` };
    return ask(5173, `/relay/room/${room}/request`, { body, headers });
  };
  const read = async (reply: { data: RelayEnvelope }) => open(key, reply.data, replyContext(room));
  expect((await post('0', '/status')).status).toBe(401);
  const status = { ok: true, players: expect.any(Array) };
  expect(await read(await post(token, '/status'))).toMatchObject({
    id: '/status',
    result: { ok: true, data: status },
  });
  const order = { action: 'max_currency', payload: { target_player: '1|Ana' } };
  expect(await read(await post(token, '/action', order))).toMatchObject({
    result: { ok: true, status: 200 },
  });
  expect(simulator.pc.game.players[1]!.currencies.Cash).toBe(2_147_483_647);
});

it('carries out a packet once that a browser sends again, and gives both the first answer', async () => {
  const { room, token, key } = simulator.pc.pairing.relay;
  const payload = { action: 'max_currency', payload: { target_player: '1|Ana' } };
  const packet = { id: 'twice', time: Date.now(), route: '/action', payload };
  const body = await seal(key, packet, requestContext(room));
  simulator.pc.faults.set('game.max_currency.delay', { value: 100 });
  const replies = [1, 2].map(async () => {
    const headers = { Authorization: `Bearer ${token}` };
    const { data } = await ask(5173, `/relay/room/${room}/request`, { body, headers });
    return open(key, data, replyContext(room));
  });
  const [first, second] = await Promise.all(replies);
  expect(first).toMatchObject({ id: 'twice', result: { ok: true } });
  expect(second).toEqual(first);
  const headers = { Authorization: `Bearer ${token}` };
  const old = { ...packet, id: 'old', time: Date.now() - 3_600_000 };
  const late = { body: await seal(key, old, requestContext(room)), headers };
  expect((await ask(5173, `/relay/room/${room}/request`, late)).status).toBe(400);
  expect(simulator.pc.log.actions).toHaveLength(1);
});

it('lets a phone that makes a new pairing code fetch it with the old one', async () => {
  const { pairing } = simulator.pc;
  const show = async (code: string, body?: object) =>
    (await ask(49775, body ? '/desktop' : '/status', { body, headers: { 'X-QELT-Pairing-Code': code } }))
      .status;
  const old = pairing.code;
  const calls = [{ id: 'new code', method: 'mobileGatewayRotateCode', args: [] }];
  simulator.pc.faults.set('host.mobileGatewayRotateCode.delay', { value: 300 });
  await show(old, { op: 'start', client: 'phone', calls });
  // The phone goes on asking for other things meanwhile.
  expect(await show(old)).toBe(200);
  await vi.waitFor(() => expect(pairing.code).not.toBe(old));
  expect([await show(old), await show(pairing.code), await show(old)]).toEqual([200, 200, 401]);
  const next = pairing.code;
  pairing.rotateCode();
  expect(await show(next)).toBe(401);
});

it('logs commands without their secrets', async () => {
  const payload = { serial_text: '@Uabc', bulk_loot_password: '1234' };
  const headers = { 'X-QELT-Pairing-Code': simulator.pc.pairing.code };
  await ask(49775, '/action', { body: { action: 'give_serial_all', payload }, headers });
  expect(simulator.pc.log.actions).toEqual([
    { action: 'give_serial_all', payload: { ...payload, bulk_loot_password: '(hidden)' } },
  ]);
});

it('says which port is taken, and by whom it may be', async () => {
  await expect(startSimulator({ ...options, port: 5174 })).rejects.toThrow(/Port 49774 of 127\..* is taken/);
});

it('lets nobody try out the gateway’s codes, and keeps its phones', async () => {
  const show = async (code: string, device: string) =>
    (await ask(49775, '/status', { headers: { 'X-QELT-Pairing-Code': code, 'X-QELT-Device': device } }))
      .status;
  const { code } = simulator.pc.pairing;
  expect(await show(code, DEVICE)).toBe(200);
  const tries = [];
  for (const wrong of ['1', '1', '2', '3', '4', '5', '6', code]) tries.push(await show(wrong, 'stranger'));
  expect(tries).toEqual([401, 401, 401, 401, 401, 401, 429, 429]);
  expect(await show(code, DEVICE)).toBe(200);
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  expect(await show(code, 'stranger')).toBe(200);
  later.mockRestore();
});
