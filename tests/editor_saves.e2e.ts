import type { Page } from '@playwright/test';
import { decryptSave, encryptSave } from '../simulator/services/save_format';
import { expect, test } from './fixtures';

const ID = '76561198000000001';
const SAVE = [
  'state:',
  '  char_name: "007"',
  '  experience:',
  '  - type: Character',
  '    level: 12',
  '    points: 92233720368547758079',
  '  ratio: 1.0',
  '  seed: 007',
  'inventory: !tags',
  '  note: "élan" # kept',
  '',
].join('\r\n');

/** Gives the page's file dialogs a real file of the browser's own, and collects what is written to it. */
async function layOutFile(page: Page, name: string, content: Buffer): Promise<void> {
  await page.evaluate(
    async ([file, base64]) => {
      const folder = await navigator.storage.getDirectory();
      const handle = await folder.getFileHandle(file!, { create: true });
      const stream = await handle.createWritable();
      await stream.write(Uint8Array.from(atob(base64!), (sign) => sign.charCodeAt(0)));
      await stream.close();
      Object.assign(window, { showOpenFilePicker: async () => [handle] });
    },
    [name, content.toString('base64')],
  );
}

async function fileOnDisk(page: Page, name: string): Promise<Buffer> {
  const bytes = await page.evaluate(async (file) => {
    const handle = await (await navigator.storage.getDirectory()).getFileHandle(file);
    return [...new Uint8Array(await (await handle.getFile()).arrayBuffer())];
  }, name);
  return Buffer.from(bytes);
}

const yaml = (page: Page) => page.getByRole('textbox', { name: 'Decrypted YAML' });
const opened = (page: Page) => page.locator('#save-decrypt-status');
const written = (page: Page) => page.locator('#save-encrypt-status');

async function openWith(page: Page, id: string): Promise<void> {
  await page.getByLabel('Steam ID or Epic ID').fill(id);
  await page.getByRole('button', { name: 'Decrypt Save File' }).click();
}

/** Puts the cursor behind a text and types. */
async function typeBehind(page: Page, text: string, typed: string): Promise<void> {
  await yaml(page).click();
  await page.keyboard.press('Control+f');
  await page.keyboard.type(text);
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await page.keyboard.press('ArrowRight');
  await page.keyboard.type(typed);
}

async function overwrite(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Overwrite Existing Save' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Overwrite' }).click();
}

test.beforeEach(async ({ page, simulator }) => {
  simulator.pc.faults.clear();
  await page.goto('/desktop/editor/index.html');
});

test('a save is opened, changed in one place and written back over its file', async ({ page }) => {
  await layOutFile(page, '1.sav', encryptSave(SAVE, ID));
  await openWith(page, '76561198000000002');
  await expect(page.getByRole('dialog')).toContainText('Steam/Epic ID Error');
  await page.keyboard.press('Enter');
  await expect(yaml(page)).toBeHidden();

  await openWith(page, ID);
  await expect(opened(page)).toHaveText('✅ Save file decrypted successfully!');
  await typeBehind(page, 'level: 1', '5');
  await overwrite(page);
  await expect(written(page)).toHaveText('✅ Save file encrypted and overwritten successfully!');
  const text = decryptSave(await fileOnDisk(page, '1.sav'), ID);
  expect(text).toBe(SAVE.replace('level: 12', 'level: 152').trim());
});
