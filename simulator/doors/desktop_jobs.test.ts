import { createHash, randomBytes, randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { hostOf } from '../host/desktop_app';
import { HOME } from '../host/files';
import { Pc } from '../pc';
import { answerDesktop } from './desktop_jobs';

let pc: Pc;

beforeEach(() => {
  pc = new Pc(mkdtempSync(join(tmpdir(), 'varnokit-jobs-')), 'http://127.0.0.1:5173/');
});
afterEach(() => rmSync(pc.folder, { recursive: true, force: true }));

interface Reply {
  cursor: number;
  events: { channel: string }[];
  jobs: { id: string; state: string; value?: { ok?: boolean; [field: string]: unknown }; message?: string }[];
  transfer?: { id: string; parts: number; bytes: number; sha256: string; decodedBytes: number };
  base64?: string;
}

async function exchange(op: string, fields: object = {}): Promise<Reply> {
  const { body } = await answerDesktop(pc, { op, client: 'phone', ...fields });
  return (body as { reply: Reply }).reply;
}

const start = (method: string, ...args: unknown[]) =>
  exchange('start', { calls: [{ id: randomUUID(), method, args }] });
const digest = (bytes: Buffer) => createHash('sha256').update(bytes).digest('hex');

it.each([
  ['a host method', 'loadTravelFavorites', undefined, { state: 'done', value: { ok: true } }],
  [
    'a method that fails',
    'saveSerialBookmarks',
    {},
    { state: 'failed', message: expect.stringContaining('list is missing') },
  ],
  [
    'one that nobody knows',
    'constructor',
    undefined,
    { state: 'failed', message: 'Unknown method: constructor' },
  ],
  ['a backup, which the phone saves itself', 'exportUserDataBackup', undefined, { value: { download: {} } }],
  ['the save folders', '$pcFiles', { operation: 'roots' }, { value: { ok: true, roots: [{}, {}] } }],
  [
    'a request of the editor',
    '$editorFetch',
    { route: '/api.php', method: 'POST', body: '{"deserialized":"8, 0, 1, 5| 2, 7|| {5}|"}' },
    { value: { status: 200, body: expect.stringContaining('serial_b85') } },
  ],
])('carries out %s', async (_, method, argument, expected) => {
  const { jobs } = await start(method, argument);
  expect(jobs[0]).toMatchObject(expected);
});

it('reports a long call when it is finished, and carries out none twice', async () => {
  pc.faults.set('host.installSdkMod.delay', { value: 400 });
  const call = { id: 'long', method: 'installSdkMod', args: [''] };
  expect((await exchange('start', { calls: [call] })).jobs).toEqual([]);
  await exchange('start', { calls: [call] });
  await expect.poll(async () => (await exchange('poll', { ids: ['long'] })).jobs[0]?.state).toBe('done');
  expect((await exchange('poll', { ids: ['long'], ack: ['long'] })).jobs).toMatchObject([{ state: 'lost' }]);
});

it('sends a large answer in parts that can be checked', async () => {
  const path = `${HOME}large.sav`;
  hostOf(pc).files.write(path, randomBytes(2 * 1024 * 1024));
  const { transfer } = await start('$pcFiles', { operation: 'read', path });
  const { id, parts, ...sums } = transfer!;
  const fetched = [];
  for (let index = 0; index < parts; index++)
    fetched.push(Buffer.from((await exchange('part', { id, index })).base64!, 'base64'));
  const bytes = Buffer.concat(fetched);
  const decoded = gunzipSync(bytes);
  expect(parts).toBeGreaterThan(1);
  expect(sums).toMatchObject({ bytes: bytes.length, sha256: digest(bytes), decodedBytes: decoded.length });
  const { jobs } = JSON.parse(decoded.toString()) as Reply;
  expect(jobs).toMatchObject([{ state: 'done', value: { ok: true } }]);
});

it('takes a large call in parts, and none that arrived damaged', async () => {
  const call = {
    id: 'up',
    method: 'dorvEditorSaveFile',
    args: [{ base64: 'aGk='.repeat(9), suggestedName: 'a.sav' }],
  };
  const bytes = Buffer.from(JSON.stringify(call));
  const upload = async (sha256: string) => {
    for (const [index, part] of [bytes.subarray(0, 40), bytes.subarray(40)].entries())
      await exchange('upload', { id: 'up', index, parts: 2, sha256, base64: part.toString('base64') });
    return exchange('uploadedStart', { id: 'up' });
  };
  await expect(upload(digest(Buffer.from('x')))).rejects.toThrow('arrived damaged');
  expect((await upload(digest(bytes))).jobs).toMatchObject([
    { state: 'done', value: { ok: true, name: 'a.sav' } },
  ]);
});

it('passes on what the PC tells its pages, once', async () => {
  const { cursor } = await exchange('begin');
  hostOf(pc).send('onUpdateState', { status: 'available' });
  const news = await exchange('poll', { cursor });
  expect(news.events).toMatchObject([{ channel: 'app:updateState' }]);
  expect((await exchange('poll', { cursor: news.cursor })).events).toEqual([]);
});

it('sends a phone the large texts of a status once', async () => {
  pc.faults.set('game.large-status', { value: 20_000 });
  const read = async (hashes: string[]) => {
    const { jobs } = await start('bridgeRequest', { path: '/status', mobileStatusHashes: hashes });
    return jobs[0]!.value as unknown as { mobileStatus: { texts: Record<string, string> } };
  };
  const { texts } = (await read([])).mobileStatus;
  expect(Object.entries(texts).map(([hash, text]) => digest(Buffer.from(text)) === hash)).toContain(true);
  expect((await read(Object.keys(texts))).mobileStatus.texts).toEqual({});
});
