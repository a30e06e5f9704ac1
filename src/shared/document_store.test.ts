import { expect, it } from 'vitest';
import { createDocumentStore } from './document_store';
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
      return { ok: true, document: { words: [...file.words], remark: 'Read.' } };
    },
    async write(document) {
      await delay(1);
      const mishap = MISHAPS[document.words.at(-1) ?? ''];
      if (mishap?.refused) return { ok: false, message: 'Disk full.' };
      if (!mishap || mishap.written) file.words = document.words;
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
  await add('late');
  expect(file.words).toEqual(['kept', 'late']);
});

it('applies changes made at once one after another, and takes back only the refused one', async () => {
  const { file, store, add } = wordFile();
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
  await delay(0);
  file.readable = false;
  expect(await lost).toEqual({ ok: false, unknown: true, reason: 'Line dead' });
  // What became of it shows as soon as the file can be read, and the next change builds on that.
  file.readable = true;
  await add('next');
  expect(file.words).toEqual(['kept', 'written, no answer', 'written, no answer', 'next']);
});

it('leaves open whether a save arrived when somebody else has written the same place since', async () => {
  const { file, store, add } = wordFile();
  await store.load();
  const lost = add('neither written nor answered');
  await delay(0);
  file.words = ['kept', 'another window'];
  expect(await lost).toMatchObject({ unknown: true });
  expect(store.current().words).toEqual(file.words);
});
