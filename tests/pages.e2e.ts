import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { barriers } from './barriers';
import { expect, test } from './fixtures';

for (const [name, address] of [
  ['phone controller', '/'],
  ['desktop tools', '/desktop/renderer.html?host=pc&nosplash=1'],
  ['editor', '/desktop/editor/index.html'],
  ['simulator', '/simulator/'],
] as const) {
  test(`the ${name} page opens without an error, for everybody`, async ({ page }) => {
    const errors: string[] = [];
    page.on('pageerror', (error) => errors.push(error.message));
    // The wait for the PC's events would keep the network busy for ever.
    await page.route('**/simulator/host/events*', (route) => route.abort());
    await page.goto(address);
    await expect(page).toHaveTitle(/Varnokit/);
    await page.waitForLoadState('networkidle');
    expect(await barriers(page)).toEqual([]);
    expect(errors).toEqual([]);
  });
}

test('the built editor works from a file, without any server', async ({ page }) => {
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(error.message));
  await page.goto(pathToFileURL(join(process.env.PAGES!, 'desktop/editor/index.html')).href);
  const file = { name: 'export.yaml', mimeType: 'text/yaml', buffer: Buffer.from('level: 50\n') };
  await page.getByLabel('Select .sav').setInputFiles(file);
  await expect(page.getByRole('textbox', { name: 'Decrypted YAML' })).toContainText('level: 50');
  expect(errors).toEqual([]);
});
