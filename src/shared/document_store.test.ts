/*
 * Drives document stores against files in memory, with refused, unanswered, overtaken and
 * overlapping saves. The first tests use real timers and a file whose last word decides what
 * becomes of a save. Those for two writers run on fake time: two pages share one file, and each
 * reads and writes after a lag, so either may write back an outdated list. The stores' own later
 * looks must repair that, which is why these tests let much time pass before they compare the file
 * with what the users wanted.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { Random } from '../../simulator/sample_data/random';
import { createDocumentStore, OVERTAKEN } from './document_store';
import { delay } from './time';

/** What becomes of a save of these words. */
const MISHAPS: Record<string, { refused?: true; written?: true }> = {
  refused: { refused: true },
  'written, no answer': { written: true },
  'neither written nor answered': {},
};

/** A store over a file of words that can be unreadable, and that others write too. */
function wordFile() {
  const file = { words: ['kept'], readable: true };
  const store = createDocumentStore<{ words: string[]; remark?: string }>({
    empty: { words: [] },
    async read() {
      if (!file.readable) return { ok: false, message: 'Locked.' };
      // The words are copied, so a later push into the file's list can't change what the store has
      // read.
      return { ok: true, document: { words: [...file.words], remark: 'Read.' } };
    },
    async write(document) {
      // The pause comes before the file is touched, which gives a test time to lock or rewrite the
      // file while the save is on its way.
      await delay(1);
      const mishap = MISHAPS[document.words.at(-1) ?? ''];
      if (mishap?.refused) return { ok: false, message: 'Disk full.' };
      if (!mishap || mishap.written) file.words = document.words;
      // A thrown error counts as a lost answer, not as a refusal, so the store reads again to
      // learn what happened.
      if (mishap) throw new Error('Line dead');
      return { ok: true, document };
    },
  });
  const add = (word: string) => store.change(({ words, ...rest }) => ({ ...rest, words: [...words, word] }));
  return { file, store, add };
}

it('saves nothing over a file that it could not read', async () => {
  const { file, add } = wordFile();
  file.readable = false;
  expect(await add('early')).toEqual({ ok: false, message: 'Locked.' });
  file.readable = true;
  // The failed load left the store unloaded, so this change reads first and builds on 'kept'
  // instead of on the empty document.
  await add('late');
  expect(file.words).toEqual(['kept', 'late']);
});

it('applies changes made at once one after another, and takes back only the refused one', async () => {
  const { file, store, add } = wordFile();
  // All four calls are made before the first has ended. The store's queue runs them in this order,
  // so 'b' builds on the list from which 'refused' has been taken back.
  const results = await Promise.all([add('a'), add('refused'), store.load(), add('b')]);
  expect(results.map(({ ok }) => ok)).toEqual([true, false, true, true]);
  expect(file.words).toEqual(['kept', 'a', 'b']);
  expect(store.current().words).toEqual(file.words);
});

it('reads again to learn what became of a save without an answer', async () => {
  const { file, store, add } = wordFile();
  expect(await add('written, no answer')).toMatchObject({ ok: true });
  expect(await add('neither written nor answered')).toEqual({ ok: false, message: 'Line dead' });
  expect(store.current().words).toEqual(['kept', 'written, no answer']);

  const lost = add('written, no answer');
  // After this pause the write has begun but not ended, so only the reading that follows the lost
  // answer meets the locked file.
  await delay(0);
  file.readable = false;
  expect(await lost).toEqual({ ok: false, unknown: true, reason: 'Line dead' });
  // What became of it shows as soon as the file can be read, and the next change builds on that.
  file.readable = true;
  await add('next');
  expect(file.words).toEqual(['kept', 'written, no answer', 'written, no answer', 'next']);
});

it.each([
  [1, true],
  [99, false],
])('makes a change again, with an end, that others have overtaken %i time(s)', async (times, ok) => {
  const file = { words: ['kept'] };
  let written = 0;
  const store = createDocumentStore<{ words: string[] }>({
    empty: { words: [] },
    hasOtherWriters: () => true,
    read: async () => ({ ok: true, document: { words: [...file.words] } }),
    async write(document) {
      // With 1, the second write succeeds. With 99, the store gives up after its three tries and
      // shows the document without 'mine'.
      if (++written <= times) {
        file.words.push(`other ${written}`);
        return { ok: false, message: OVERTAKEN };
      }
      file.words = document.words;
      return { ok: true, document };
    },
  });
  expect(await store.change(({ words }) => ({ words: [...words, 'mine'] }))).toMatchObject({ ok });
  expect(written).toBeLessThan(10);
  expect(file.words).toContain('other 1');
  for (const { words } of [file, store.current()]) expect(words.includes('mine')).toBe(ok);
});

it('leaves open whether a save arrived when somebody else has written the same place since', async () => {
  const { file, store, add } = wordFile();
  await store.load();
  const lost = add('neither written nor answered');
  await delay(0);
  // The list now shows neither the old state nor the wanted one, so the store can't tell whether
  // its word was written and then overwritten.
  file.words = ['kept', 'another window'];
  expect(await lost).toMatchObject({ unknown: true });
  expect(store.current().words).toEqual(file.words);
});

describe('of two who save at once', () => {
  afterEach(() => vi.useRealTimers());

  /** A page's list of words in a file that others write too. On a slow line it writes what it read seconds ago. */
  function page(file: { words: string[] }, lag: () => number) {
    const onLost = vi.fn();
    const store = createDocumentStore<{ words: string[] }>({
      empty: { words: [] },
      hasOtherWriters: () => true,
      onLost,
      async read() {
        // Copied before the lag, so the page gets the file as it was when the reading began.
        const document = { words: [...file.words] };
        await delay(lag());
        return { ok: true, document };
      },
      async write(document) {
        await delay(lag());
        // Replaces the whole list without a check, so whatever others saved since this page's
        // reading is lost until they repair it.
        file.words = document.words;
        return { ok: true, document: { words: [...file.words] } };
      },
    });
    return {
      onLost,
      add: (word: string) => store.change(({ words }) => ({ words: [...words, word] })),
      remove: (...gone: string[]) =>
        store.change(({ words }) => ({ words: words.filter((word) => !gone.includes(word)) })),
    };
  }

  function lists(lag: number | (() => number)) {
    vi.useFakeTimers();
    const file = { words: ['old', 'older'] };
    return {
      file,
      pc: page(file, () => 5),
      phone: page(file, typeof lag === 'number' ? () => lag : lag),
      // Far longer than the 8 seconds for which a page looks after a change to a short list.
      settled: () => vi.advanceTimersByTimeAsync(99_000),
    };
  }

  it.each([5, 1000, 1500])(
    'both keep their changes when one takes %i ms to read and to write',
    async (lag) => {
      const { file, pc, phone, settled } = lists(lag);
      // Nobody waits for these four. At a lag of 1000 ms the phone reads at 0 and writes at 2000,
      // over the 'pc' that was saved at 10 ms.
      phone.add('phone');
      phone.remove('old');
      pc.add('pc');
      pc.remove('older');
      await settled();
      expect(file.words.sort()).toEqual(['pc', 'phone']);
    },
  );

  // Each moment is another order of reading and writing.
  it.each([1000, 2000, 4000])(
    'one adds and takes back while the other on a slow line deletes, %i ms apart',
    async (apart) => {
      const { file, pc, phone, settled } = lists(1000);
      pc.add('first');
      // By now the PC no longer looks after 'first', so it won't bring it back when the phone
      // deletes it.
      await vi.advanceTimersByTimeAsync(10_000);
      phone.remove('first', 'old');
      await vi.advanceTimersByTimeAsync(apart);
      pc.add('second');
      await vi.advanceTimersByTimeAsync(apart);
      pc.remove('second');
      pc.add('third');
      await settled();
      expect(file.words).toEqual(['older', 'third']);
    },
  );

  it('a long list, which is longer on its way, takes nothing away for good', async () => {
    const { file, pc, phone, settled } = lists(4000);
    file.words = ['long'.repeat(100_000)];
    phone.add('phone');
    await vi.advanceTimersByTimeAsync(100);
    // Saved at about 110 ms, and overwritten by the phone at 8000. The 400,000 signs add 4 seconds
    // to the usual 8, so the PC still looks after that. With 8 seconds alone, its last look would
    // come at about 7 seconds.
    pc.add('pc');
    await settled();
    expect(file.words.slice(1).sort()).toEqual(['pc', 'phone']);
  });

  it('a long list that was deleted at once does not come back with the next change', async () => {
    const { file, pc, settled } = lists(5);
    const long = 'long'.repeat(300_000);
    pc.add(long);
    await vi.advanceTimersByTimeAsync(3000);
    pc.remove(long);
    await vi.advanceTimersByTimeAsync(9000);
    // This is at 12 seconds. The 1,200,000 signs are looked after for 20 seconds, their deletion
    // by itself only until about 11, so the deletion takes over the later end. Otherwise this load
    // would find only the addition and restore it.
    pc.add('pc');
    await settled();
    expect(file.words).toEqual(['old', 'older', 'pc']);
  });

  it('nobody brings back what the other has deleted meanwhile', async () => {
    const { file, pc, phone, settled } = lists(5);
    pc.add('new');
    await vi.advanceTimersByTimeAsync(4000);
    // The PC still looks after 'new' and may write it again. The phone's change is the later one,
    // so the phone looks last and deletes it again.
    phone.remove('new', 'old');
    phone.add('phone');
    await settled();
    expect(file.words).toEqual(['older', 'phone']);
  });

  it.each([1, 2])(
    'nothing is lost in an evening of %i with a PC and a phone on a changing line',
    async (people) => {
      for (let seed = 1; seed <= 30; seed++) {
        // The seed makes the lags and choices repeatable.
        const chance = new Random(seed);
        const { file, pc, phone, settled } = lists(() => chance.whole(10, 1000));
        const wanted = new Set(file.words);
        /** Adds words of his own and deletes them again, and often does not wait until the last change is through. */
        const changeWords = async (name: string, devices: (typeof pc)[]) => {
          for (let count = 0; count < 12; count++) {
            const word = `${name} ${chance.whole(1, 4)}`;
            const device = chance.pick(devices);
            // `delete` answers whether the word was there, so each turn adds a missing word or
            // removes a present one.
            const isThere = wanted.delete(word);
            if (!isThere) wanted.add(word);
            const change = isThere ? device.remove(word) : device.add(word);
            // Somebody with two devices waits, because only the queue of a single page keeps
            // changes in order.
            if (devices.length > 1 || chance.chance(0.5)) await change;
            await delay(chance.whole(3000, 15_000));
          }
        };
        if (people === 1) void changeWords('Ana', [pc, phone]);
        else for (const device of [pc, phone]) void changeWords(device === pc ? 'Ana' : 'Bo', [device]);
        await settled();
        // Twelve pauses of up to 15 seconds make 180, more than one call covers.
        await settled();
        // The seed stands in both lists so that a failure names it.
        expect([seed, ...file.words].sort()).toEqual([seed, ...wanted].sort());
      }
    },
  );

  it('a phone that slept before its reading came builds on a new one', async () => {
    const { file, phone, settled } = lists(100);
    phone.add('phone');
    await vi.advanceTimersByTimeAsync(50);
    // Moves the clock without running the timers, as sleep does. The reading then seems to have
    // taken over 8 seconds, so the store reads again and finds 'others'.
    vi.setSystemTime(Date.now() + 60_000);
    file.words = ['others'];
    await settled();
    expect(file.words).toEqual(['others', 'phone']);
  });

  it('nobody who was asleep brings back what is long gone', async () => {
    const { file, pc } = lists(5);
    pc.add('new');
    await vi.advanceTimersByTimeAsync(500);
    // The change has expired when the first look comes, so that look only takes over what it
    // finds.
    vi.setSystemTime(Date.now() + 3_600_000);
    file.words = ['others'];
    await vi.advanceTimersByTimeAsync(99_000);
    expect(file.words).toEqual(['others']);
  });

  it('none goes on for ever against a program that always writes its own list, and the user is told', async () => {
    const { file, pc } = lists(5);
    let written = 0;
    const other = setInterval(() => {
      if (file.words.includes('pc')) written++;
      file.words = ['other', String(Date.now())];
    }, 500);
    pc.add('pc');
    await vi.advanceTimersByTimeAsync(300_000);
    clearInterval(other);
    // The first save and at most five repairs make six.
    expect(written).toBeLessThan(10);
    expect(pc.onLost).toHaveBeenCalledTimes(1);
  });
});
