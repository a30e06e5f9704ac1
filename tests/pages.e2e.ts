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

test('the pages’ host sets the addresses, and one where nobody answers is named plainly', async ({
  page,
}) => {
  const addresses = { editorPage: 'https://elsewhere.example/editor', saves: '/no/such/service' };
  await page.route('**/settings.js', (route) =>
    route.fulfill({ body: `window.VARNOKIT_ADDRESSES = ${JSON.stringify(addresses)};` }),
  );
  await page.goto('/desktop/editor/index.html');
  await expect(page.getByRole('link', { name: 'Mod page' })).toHaveAttribute('href', addresses.editorPage);
  await expect(page.getByRole('link', { name: 'Support me on Ko-fi' }).first()).toHaveAttribute(
    'href',
    'https://dorvane.example/support',
  );
  await page.getByLabel('Steam ID or Epic ID').first().fill('76561198000000001');
  await page
    .locator('#save-file-input')
    .setInputFiles({ name: '1.sav', mimeType: 'application/octet-stream', buffer: Buffer.alloc(32) });
  await page.getByRole('button', { name: 'Decrypt Save File' }).click();
  await expect(page.getByText('No such service answers at /no/such/service.').first()).toBeVisible();
});
