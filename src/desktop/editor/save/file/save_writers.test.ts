// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { OpenedSave, SaveFile } from './save_state';
import { writeOver } from './save_writers';

const read = new Uint8Array([1]);
const bytes = new Uint8Array([2]);

/** A save of the page's file input, written through the browser's dialog, which does not tell where that led. */
async function writeThroughDialog(file: File) {
  const handle = {
    name: '1.sav',
    getFile: async () => new File([bytes], '1.sav'),
    createWritable: async () => ({ write: async () => {}, close: async () => {} }),
  };
  vi.stubGlobal('showSaveFilePicker', async () => handle);
  const chosen: SaveFile = { kind: 'save', file, path: '', handle: null };
  const save: OpenedSave = {
    source: chosen,
    origin: chosen,
    id: '7',
    known: [read],
    lineEnd: '\n',
    storedText: '',
  };
  const outcome = await writeOver({ bytes, id: '7', save, name: '1.sav' });
  expect(outcome.ok).toBe(true);
  expect(save.source.handle).toBe(handle);
  return { chosen, save, handle };
}

test('a copy beside the opened file does not take its place as what "Decrypt" opens', async () => {
  const file = new File([read], '1.sav');
  const { chosen, save } = await writeThroughDialog(file);
  expect(chosen).toMatchObject({ file, handle: null });
  expect(save.origin.handle).toBeNull();
});

test('the opened file itself is reached through the dialog’s handle from then on', async () => {
  const file = new File([read], '1.sav');
  // Browsers hand out no file that has changed since it was chosen.
  file.arrayBuffer = () => Promise.reject(new DOMException('Changed', 'NotReadableError'));
  const { chosen, save, handle } = await writeThroughDialog(file);
  expect([chosen.handle, save.origin.handle]).toEqual([handle, handle]);
});
