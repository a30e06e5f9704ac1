import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import * as client from '../../src/desktop/editor/save/file/save_crypt';
import {
  askService,
  deserializeSerialHelper,
  deserializeSerialsBulk,
  ensureTrailingPipe,
  serializeDeserialized,
} from '../../src/desktop/editor/serial/service';
import { toBase64 } from '../../src/shared/platform/bytes';
import { delay } from '../../src/shared/time';
import { Faults } from '../faults';
import type { Call } from '../http';
import type { Pc } from '../pc';
import { decryptSave, encryptSave } from './save_format';
import { saveRoutes } from './saves';
import { encodeSerial } from './serial_format';
import { serialRoutes } from './serials';

const faults = new Faults();
const pc = { faults } as Pc;
const routes = [...serialRoutes(pc), ...saveRoutes(pc)];
const asked: string[] = [];

/** The services without a network between. */
async function fetchFromServices(path: string, init: RequestInit): Promise<Response> {
  asked.push(path);
  const call = { method: init.method, path, json: () => JSON.parse(String(init.body)) } as Call;
  for (const route of routes) {
    const answer = await route(call);
    if (answer)
      return new Response(
        typeof answer.body === 'string' ? answer.body : JSON.stringify(answer.body),
        answer,
      );
  }
  return new Response('Not found', { status: 404 });
}

beforeEach(() => {
  faults.clear();
  asked.length = 0;
  vi.stubGlobal('fetch', fetchFromServices);
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const LINES = ['8, 0, 1, 50| 2, 306|| {5} {8:3}|', '259, 0, 1, 7|| {1}|', '14, 0, 1, 0|| {2}| "c", 70|'];
const SERIALS = LINES.map(encodeSerial);
const REFUSED = '@UgNobodyKnowsThis';

describe('decoding many serials', () => {
  it.each([
    ['the primary service answers', {}, 1],
    ['it leaves half of them out', { 'serial.primary.half': {} }, 2],
    ['it is down', { 'serial.primary.status': { value: 503 } }, 2],
    ['it answers a web page', { 'serial.primary.not-json': {} }, 2],
    ['its keys lack the "@"', { 'serial.bare-keys': {} }, 1],
    ['its map is the reply itself', { 'serial.map': {} }, 1],
    ['no entry says that it is a success', { 'serial.unmarked': {} }, 1],
  ])('works when %s', async (_, wanted, requests) => {
    for (const [name, fault] of Object.entries(wanted)) faults.set(name, fault);
    const bare = SERIALS.map((serial) => serial.slice(1));
    const { results, missing } = await deserializeSerialsBulk(bare);
    expect(SERIALS.map((serial) => results[serial]?.deserialized)).toEqual(LINES);
    expect(missing).toEqual([]);
    expect(asked).toHaveLength(requests);
  });

  it('names those that nobody can decode', async () => {
    const { results, missing } = await deserializeSerialsBulk([REFUSED, SERIALS[0]!]);
    expect(Object.keys(results)).toEqual([SERIALS[0]]);
    expect(missing).toEqual([REFUSED]);
  });
});

it('decodes one serial by the last road that is open', async () => {
  faults.set('serial.primary.status', {});
  faults.set('serial.hosted.error', { times: 1 });
  expect(await deserializeSerialHelper(SERIALS[0]!)).toMatchObject({ ok: true, deserialized: LINES[0] });
  expect(await deserializeSerialHelper(REFUSED)).toEqual({ ok: false, message: 'Deserialization failed' });
});

it('encodes a line, at the second address when the first fails, and says why when both do', async () => {
  faults.set('serial.status', { times: 1 });
  expect(await serializeDeserialized(LINES[0]!)).toEqual({ ok: true, serial: SERIALS[0] });
  expect(await serializeDeserialized('no line')).toEqual({
    ok: false,
    message: 'Both serialize APIs failed. Last error: Fallback API returned invalid response',
  });
});

it.each([
  [
    'is taken as long as it comes',
    ['{"serial_b85"', ':"@Ug', '"}'],
    true,
    { ok: true, body: { serial_b85: '@Ug' } },
  ],
  ['is given up when it stops', ['{'], false, { ok: false, message: 'The service did not answer in time.' }],
])('a reply that takes longer than the time-out %s', async (_, pieces, ends, outcome) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.stubGlobal('fetch', async (_: string, { signal }: { signal: AbortSignal }) => {
    const body = new ReadableStream({
      async start(reply) {
        signal.addEventListener('abort', () => reply.error(signal.reason));
        for (const piece of pieces) {
          await delay(800);
          reply.enqueue(new TextEncoder().encode(piece));
        }
        if (ends) reply.close();
      },
    });
    return new Response(body);
  });
  const reply = askService('/api.php', {}, 1000);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await reply).toMatchObject(outcome);
});

it('converts the lines of several items in one text', async () => {
  const reply = await askService('/api.php', { deserialized: LINES.join('\n') }, 1000);
  expect(reply).toEqual({ ok: true, body: { serial_b85: SERIALS.join('\n') } });
});

it('closes a line with a bar', () => {
  expect([' abc ', 'abc| ', ' '].map(ensureTrailingPipe)).toEqual(['abc|', 'abc|', '']);
});

describe('save encryption', () => {
  const id = '76561198000000001';
  const yaml = 'state:\n  name: !tags "Änne"\n';
  const ask = (order: object) => askService('/sealbox/api.php', order, 1000);

  it('converts both ways', async () => {
    const encrypted = toBase64(encryptSave(yaml, id));
    expect(await ask({ command: 'encrypt', steamid: id, yaml_content: yaml })).toEqual({
      ok: true,
      body: { success: true, encrypted },
    });
    expect(await ask({ command: 'decrypt', steamid: id, sav_data: encrypted })).toEqual({
      ok: true,
      body: { success: true, yaml_content: yaml },
    });
  });

  it.each(['encrypted', 'encrypted_data', 'sav_data', 'data'])(
    'takes an encrypted file that comes as "%s"',
    async (field) => {
      faults.set('save.field', { value: field });
      const reply = await client.encryptSave(yaml, id, 'save');
      expect(reply.ok && decryptSave(Buffer.from(reply.bytes), id)).toBe(yaml);
    },
  );

  it('fails for the id of another account', async () => {
    const sav_data = toBase64(encryptSave(yaml, id));
    expect(await ask({ command: 'decrypt', steamid: '76561198000000002', sav_data })).toMatchObject({
      body: { success: false, error: expect.stringContaining('Zlib decompression failed') },
    });
  });
});
