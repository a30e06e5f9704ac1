import { expect, it } from 'vitest';
import { createDocumentStore } from './document_store';
import { delay } from './time';

/** A store over a file of words that can be unreadable, and that refuses the word "refused". */
function wordFile() {
  const file = { words: ['kept'], readable: true };
  const store = createDocumentStore<string[]>({
    empty: [],
    read: async () =>
      file.readable ? { ok: true, document: file.words } : { ok: false, message: 'Locked.' },
    async write(words) {
      await delay(1);
      if (words.includes('refused')) throw new Error('Disk full.');
      file.words = words;
      return { ok: true, document: words };
    },
  });
  return { file, store, add: (word: string) => store.change((words) => [...words, word]) };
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
  expect(store.current()).toEqual(file.words);
});
