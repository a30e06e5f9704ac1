import { createHash } from 'node:crypto';
import { gzipSync } from 'node:zlib';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { wasNotSent } from '../../shared/outcome';
import { fetchTransfer, PART_BYTES, upload } from './parts';
import { DesktopTransport } from './transport';
import type { Exchange, Operation, ReplyRecord } from './wire';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
const idsOf = (asked: Exchange) =>
  asked.op === 'start' ? asked.calls.map(({ id }) => id) : asked.op === 'poll' ? asked.ids : [];
const allAre = (state: string) => (asked: Exchange) => ({ jobs: idsOf(asked).map((id) => ({ id, state })) });

/** A phone whose PC answers as told. */
function phoneWith(
  answer: (asked: Exchange) => ReplyRecord | undefined | Promise<ReplyRecord | undefined>,
  { relay = false } = {},
) {
  const pc = { answer, open: false, heard: [] as (Exchange & { at: number })[] };
  const start = performance.now();
  const transport = new DesktopTransport({
    client: 'phone',
    async post(asked) {
      pc.heard.push({ ...asked, at: performance.now() - start });
      return { ok: true, data: { reply: await pc.answer(asked) } };
    },
    isRelay: () => relay,
    isOpen: () => pc.open,
    show() {},
  });
  const call = (...args: unknown[]) => transport.call('work', args).catch(({ message }) => message);
  return { pc, transport, call };
}

const gone = () => {
  throw new Error('Gone.');
};

it.each([
  ['at most twelve calls', Array(13).fill(1), [12, 1]],
  ['at most 1 MiB, and none overtakes another', [600_000, 600_000, 1], [1, 2]],
])('puts into a batch %s', async (_, sizes: number[], batches) => {
  const { pc, call } = phoneWith(allAre('done'));
  for (const size of sizes) void call('x'.repeat(size));
  await pass(80);
  expect(pc.heard.map((asked) => idsOf(asked).length)).toEqual(batches);
});

it.each([
  [0, ['start']],
  [1, ['upload', 'upload', 'uploadedStart']],
])('sends a call of 1 MiB and %i byte(s) as %j', async (more, operations) => {
  const { pc, call } = phoneWith(() => ({}));
  const frame = JSON.stringify({ id: crypto.randomUUID(), method: 'work', args: [''] }).length;
  void call('x'.repeat(PART_BYTES - frame + more));
  await vi.waitFor(() =>
    expect(pc.heard.map(({ op }) => op).slice(0, operations.length)).toEqual(operations),
  );
});

it('refuses a call of more than 128 parts before sending any', async () => {
  await expect(upload(gone, 'id', new Uint8Array(128 * PART_BYTES + 1))).rejects.toThrow(
    'exceeds the transfer limit',
  );
});

it('polls running jobs, and acknowledges settled ones until the PC has heard it', async () => {
  const { pc, transport, call } = phoneWith(allAre('running'));
  const results = Promise.all(Array.from({ length: 30 }, call));
  await pass(120);
  pc.answer = allAre('broken');
  await pass(3000);
  expect(new Set(await results)).toEqual(new Set(['Desktop tool failed']));
  pc.open = true;
  transport.schedulePoll();
  pc.answer = gone;
  await pass(10_000);
  pc.answer = () => undefined;
  await pass(20_000);
  pc.open = false;
  transport.schedulePoll();
  await pass(60_000);
  const polls = pc.heard
    .slice(3)
    .map((asked) => `${idsOf(asked).length} asked, ${asked.ack.length} acknowledged`);
  expect(polls).toEqual([
    '24 asked, 0 acknowledged',
    '6 asked, 24 acknowledged',
    '0 asked, 6 acknowledged',
    '0 asked, 6 acknowledged',
    '0 asked, 0 acknowledged',
  ]);
});

it.each(['start', 'poll'])('fails a call whose %s is lost, and never sends it again', async (lost) => {
  const { pc, call } = phoneWith((asked) => (asked.op === lost ? gone() : allAre('running')(asked)));
  const result = call();
  await pass(60_000);
  expect(await result).toBe('Gone.');
  expect(pc.heard.filter(({ op }) => op === 'start')).toHaveLength(1);
});

it.each([
  ['a part of it was lost', gone],
  ['the phone has left that PC meanwhile', () => new Promise<never>(() => {})],
])('knows that the PC has not begun a large call when %s', async (_, answer) => {
  const { pc, transport } = phoneWith((asked) => (asked.op === 'upload' ? answer() : {}));
  const failure = transport.call('work', ['x'.repeat(PART_BYTES)]).catch((error) => error);
  await pass(40);
  vi.useRealTimers();
  await vi.waitFor(() => expect(pc.heard).not.toEqual([]));
  void transport.begin();
  expect(wasNotSent(await failure)).toBe(true);
});

it('refuses a call that cannot be written down, and goes on with the others', async () => {
  const { call } = phoneWith(allAre('done'));
  const results = Promise.all([call(1n), call()]);
  await pass(100);
  expect(await results).toEqual([expect.stringContaining('BigInt'), undefined]);
});

it('takes no call that waited for one PC to the next', async () => {
  const { pc, transport, call } = phoneWith(allAre('done'));
  const result = call();
  await transport.begin();
  await pass(5000);
  expect(await result).toContain('connection has changed');
  expect(pc.heard.map(({ op }) => op)).toEqual(['begin']);
});

const onGame = (method: 'GET' | 'POST') => ['bridgeRequest', [{ method }]] as const;

it.each([
  ['the relay', true],
  ['the gateway', false],
])('keeps a command of the user from nothing that hangs on a slow line over %s', async (_, relay) => {
  const { pc, transport } = phoneWith(allAre('running'), { relay });
  void transport.call('work');
  await pass(100);
  pc.answer = () => new Promise(() => {});
  void transport.call(...onGame('GET'));
  await pass(15_000);
  // Nobody has answered the poll, nor the reading. Neither is asked again.
  expect(pc.heard.map(({ op }) => op).sort()).toEqual(['poll', 'start', 'start']);
  void transport.call(...onGame('POST'));
  await pass(40);
  expect(pc.heard).toHaveLength(4);
});

it('lets a reading of the game wait for no file that is read at the same time', async () => {
  const { pc, transport } = phoneWith(allAre('running'));
  void transport.call('$pcFiles');
  void transport.call(...onGame('GET'));
  await pass(200);
  expect(pc.heard.map((asked) => asked.op === 'start' && asked.calls.map(({ method }) => method))).toEqual([
    ['bridgeRequest'],
    ['$pcFiles'],
  ]);
});

it('never sends a command that the page has given up', async () => {
  const { pc, transport } = phoneWith(() => new Promise((answer) => setTimeout(answer, 35_000)));
  void transport.call(...onGame('POST'));
  await pass(50);
  const second = transport.call(...onGame('POST')).catch((error) => error);
  await pass(120_000);
  expect(wasNotSent(await second)).toBe(true);
  expect(pc.heard.filter(({ op }) => op === 'start')).toHaveLength(1);
});

it('sends no change that has waited while the phone slept', async () => {
  const { pc, transport } = phoneWith(allAre('done'), { relay: true });
  const results = ['bridgeRequest', 'saveSerialBookmarks', 'loadSerialBookmarks'].map((method) =>
    transport.call(method, [{ method: 'POST' }]).catch(wasNotSent),
  );
  vi.setSystemTime(Date.now() + 70_000);
  await pass(5000);
  expect(await Promise.all(results)).toEqual([true, true, undefined]);
  expect(pc.heard.flatMap(idsOf)).toHaveLength(1);
});

it.each([
  ['saveReportFile', 'its last part', ['upload', 'upload']],
  ['saveSerialBookmarks', 'a look at what it would replace', ['upload', 'upload', 'start']],
])('does not begin a large %s when the phone has slept after %s', async (method, _, operations) => {
  const { pc, transport } = phoneWith(allAre('done'), { relay: true });
  const result = transport.call(method, ['x'.repeat(PART_BYTES)]).catch(wasNotSent);
  await vi.waitFor(() => expect(pc.heard.map(({ op }) => op)).toEqual(operations), 10_000);
  vi.setSystemTime(Date.now() + 3_600_000);
  await pass(5000);
  expect(await result).toBe(true);
  expect(pc.heard.map(({ op }) => op)).not.toContain('uploadedStart');
});

it('tells events once that two replies bring at the same time', async () => {
  const news = (after: number, cursor: number) =>
    new Promise<ReplyRecord>((answer) =>
      setTimeout(answer, after, { cursor, events: [{ channel: 'news', payload: cursor }] }),
    );
  const answers = [news(500, 1), news(400, 2)];
  const { transport } = phoneWith(() => answers.shift() ?? {});
  const heard = vi.fn();
  transport.on('news', heard);
  void transport.call(...onGame('GET'));
  await pass(50);
  void transport.call(...onGame('POST'));
  await pass(1000);
  expect(heard.mock.calls).toEqual([[2]]);
});

it('delivers events past a subscriber that throws, follows the cursor, and spares the relay', async () => {
  const replies = [{ cursor: 7, events: [{ channel: 'news', payload: 1 }] }, {}, { cursor: 0 }, {}];
  const { pc, transport, call } = phoneWith((asked) => ({ ...allAre('done')(asked), ...replies.shift() }), {
    relay: true,
  });
  const heard = vi.fn();
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
  transport.on('news', gone);
  transport.on('news', heard);
  for (let count = 0; count < 4; count++) {
    void call();
    await pass(1000);
  }
  await pass(5000);
  expect(heard.mock.calls).toEqual([[1]]);
  expect(pc.heard.map(({ cursor, at }) => `${cursor} at ${at}`)).toEqual([
    '0 at 40',
    '7 at 1290',
    '7 at 2540',
    '0 at 3790',
  ]);
});

it.each([
  ['an intact transfer', {}, { cursor: 5 }, true],
  ['one of unsaid decoded length', { decodedBytes: 0 }, { cursor: 5 }, true],
  ['a short one', { bytes: 1000 }, 'checksum mismatch', false],
  ['a changed one', { sha256: '0'.repeat(64) }, 'checksum mismatch', false],
  ['one that decodes to another length', { decodedBytes: 13 }, 'is incomplete', true],
])('checks %s, whether or not its release arrives', async (_, claims, expected, released) => {
  vi.useRealTimers();
  const packed = gzipSync('{"cursor":5}');
  const sha256 = createHash('sha256').update(packed).digest('hex');
  const transfer = {
    id: 't',
    parts: 2,
    bytes: packed.length,
    sha256,
    encoding: 'gzip',
    decodedBytes: 12,
    ...claims,
  };
  const send = vi.fn(async (asked: Operation) =>
    asked.op === 'part'
      ? { base64: (asked.index ? packed.subarray(9) : packed.subarray(0, 9)).toString('base64') }
      : gone(),
  );
  const result = await fetchTransfer(send, transfer, () => {}).catch(({ message }) => message);
  expect(result).toEqual(typeof expected === 'string' ? expect.stringContaining(expected) : expected);
  expect(send.mock.lastCall?.[0].op).toBe(released ? 'release' : 'part');
});

it('lets calls that wait for the relay travel together, and still asks about a running job', async () => {
  const { pc, call } = phoneWith(allAre('running'), { relay: true });
  const slow = call();
  await pass(100);
  pc.answer = allAre('done');
  for (let count = 0; count < 40; count++) {
    void call();
    await pass(200);
  }
  expect(await Promise.race([slow, 'still waiting'])).toBeUndefined();
  await pass(60_000);
  expect(pc.heard.length).toBeLessThan(12);
});
