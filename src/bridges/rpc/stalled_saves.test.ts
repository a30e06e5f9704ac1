import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Random } from '../../../simulator/sample_data/random';
import { createDocumentStore, type Loaded, type Stored } from '../../shared/document_store';
import { unknownOutcome, wasNotSent } from '../../shared/outcome';
import { delay } from '../../shared/time';
import { DesktopTransport } from './transport';
import type { CallRecord, Exchange } from './wire';

beforeEach(() => {
  vi.useFakeTimers();
  // The real one takes its time from another clock.
  vi.spyOn(crypto.subtle, 'digest').mockResolvedValue(new ArrayBuffer(32));
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

interface Words {
  words: string[];
  others: string;
}

/**
 * A list of words on the PC, beside so many signs of others, with one page there and another on a phone, whose line
 * takes so long for an exchange.
 */
function lists(signs: number, wayMs: (exchange: Exchange) => number) {
  const file: Words = { words: [], others: ' '.repeat(signs) };
  const keptBy = (read: () => Promise<Loaded<Words>>, write: (document: Words) => Promise<Stored<Words>>) => {
    const store = createDocumentStore<Words>({
      empty: { words: [], others: '' },
      hasOtherWriters: () => true,
      read,
      write,
    });
    return (word: string) => store.change(({ words, others }) => ({ words: [...words, word], others }));
  };
  const read = async () => ({ ...file });
  const write = async (document: Words) => {
    file.words = document.words;
    return document;
  };
  const stands = (document: Words) => ({ ok: true as const, document });

  /** The parts of calls that are too long for one exchange. */
  const uploads = new Map<string, string>();
  const callsIn = (exchange: Exchange): CallRecord[] => {
    if (exchange.op === 'upload')
      uploads.set(exchange.id, (uploads.get(exchange.id) ?? '') + atob(exchange.base64));
    if (exchange.op === 'uploadedStart') return [JSON.parse(uploads.get(exchange.id)!)];
    return exchange.op === 'start' ? exchange.calls : [];
  };
  const transport = new DesktopTransport({
    client: 'phone',
    async post(exchange: Exchange, longestMs) {
      const way = wayMs(exchange);
      await delay(Math.min(way, longestMs));
      if (way > longestMs) throw new Error('Connection timed out.');
      const jobs = await Promise.all(
        callsIn(exchange).map(async ({ id, method, args = [] }) => {
          const data = await (method === 'loadSerialBookmarks' ? read() : write(args[0] as Words));
          return { id, state: 'done', value: { ok: true, data } };
        }),
      );
      await delay(200);
      return { ok: true, data: { reply: { jobs } } };
    },
    isRelay: () => false,
    isOpen: () => false,
    show() {},
  });
  const onPhone = async (method: string, ...args: unknown[]) =>
    stands(((await transport.call(method, args)) as { data: Words }).data);
  const failure = (error: Error) =>
    wasNotSent(error) ? { ok: false as const, message: error.message } : unknownOutcome(error.message);
  return {
    file,
    addOnPc: keptBy(
      () => read().then(stands),
      (document) => write(document).then(stands),
    ),
    addOnPhone: keptBy(
      () => onPhone('loadSerialBookmarks'),
      (document) => onPhone('saveSerialBookmarks', document).catch(failure),
    ),
  };
}

it('saves a list of 500 kB from a phone whose line carries 0.3 Mbit in a second', async () => {
  const { file, addOnPhone } = lists(500_000, (exchange) => JSON.stringify(exchange).length / 37);
  const saved = addOnPhone('word');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await saved).toMatchObject({ ok: true });
  expect(file.words).toEqual(['word']);
});

it.each([
  ['a short', 0, 40],
  ['a long', 900_000, 10],
  ['a very long', 1_200_000, 3],
])(
  'takes nothing away from the PC with %s list, however long the phone’s line stalls',
  async (_, signs, seeds) => {
    for (let seed = 1; seed <= seeds; seed++) {
      const chance = new Random(seed);
      const { file, addOnPc, addOnPhone } = lists(signs, (exchange) => {
        const stall = chance.chance(0.3) ? chance.whole(10_000, 40_000) : chance.whole(20, 1000);
        return stall + JSON.stringify(exchange).length / 150;
      });
      const added: string[] = [];
      const add = async (word: string, change: typeof addOnPc) => {
        const { ok } = await change(word);
        if (ok) added.push(word);
      };
      for (let count = 0; count < 6; count++) {
        void add(`phone ${count}`, addOnPhone);
        await vi.advanceTimersByTimeAsync(chance.whole(100, 9000));
        void add(`pc ${count}`, addOnPc);
        await vi.advanceTimersByTimeAsync(chance.whole(100, 40_000));
      }
      await vi.advanceTimersByTimeAsync(400_000);
      expect([seed, ...added.filter((word) => !file.words.includes(word))]).toEqual([seed]);
      expect(added.filter((word) => word.startsWith('pc'))).toHaveLength(6);
    }
  },
);
