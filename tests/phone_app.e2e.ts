import { barriers } from './barriers';
import { button } from './buttons';
import { expect, test } from './fixtures';
import { connect, goTo } from './phone_page';

test.use({ viewport: { width: 430, height: 900 }, hasTouch: true });

test('an update that was put off is offered again in About, and installed from there', async ({
  page,
  simulator: { pc },
}) => {
  const banner = page.locator('#updateBanner');
  const status = page.locator('#aboutUpdateStatus');
  await page.clock.install();
  await page.goto('/?host=phone');
  await expect(banner).toContainText('Varnokit Mobile 2.12.0 is available (you have 2.11.0).');
  await button(page, 'Later').tap();
  await page.reload();
  await expect(status).toHaveText('Update available: 2.12.0 (current 2.11.0).');
  await expect(banner).toBeHidden();

  // A check that the app never answers does not block the next one.
  pc.faults.set('phone.silent', {});
  await goTo(page, 'More');
  await button(page, 'About').tap();
  await expect(status).toHaveText('Checking for updates…');
  await page.clock.fastForward(60_000);
  await expect(status).toHaveText('Update check timed out.');
  await page.evaluate('__qeltUpdateCheck({ ok: true, updateAvailable: false })');
  await expect(status).toHaveText('You are on the latest app (2.11.0).');
  pc.faults.clear();
  await button(page, 'Check for updates').click();
  await expect(banner).toBeVisible();
  expect(await barriers(page)).toEqual([]);

  pc.faults.set('phone.update-error', { times: 1 });
  await button(page, 'Download & install').click();
  await expect(page.getByRole('dialog')).toContainText('The download broke off.');
  await button(page, 'OK').click();
  await button(page, 'Update').click();
  await expect(status).toHaveText('Opening the installer…');
  await button(page, 'Check for updates').click();
  await expect(status).toHaveText('You are on the latest app (2.12.0).');
  await expect(banner).toBeHidden();
});

test('a code is decoded by the PC, reviewed and submitted once', async ({ page, simulator }) => {
  const form = page.locator('#mobileRyxForm');
  const status = page.locator('#ryxStatus');
  const decode = () => button(page, 'Decode & fill details').click();
  await page.goto('/');
  const { entries } = await (await page.request.get('/Qeltmod_ryx_codes.json')).json();
  await goTo(page, 'Codes');
  await page.locator('#ryxOpen').click();
  await form.getByLabel('Item code').fill(entries[0].serial);
  await decode();
  await expect(status).toContainText('Enter the PC address in Connection Settings');

  await connect(page, simulator);
  await goTo(page, 'Codes');
  // The answer about a code that was changed meanwhile is dropped.
  await page.route(
    '**/ryx/prepare',
    async (route) => {
      await form.getByLabel('Item code').fill(entries[1].serial);
      await route.continue();
    },
    { times: 1 },
  );
  await decode();
  await expect(status).toHaveText('Code changed. Decode again or attach a new image.');
  await expect(page.locator('#ryxPrepare')).toBeEnabled();
  await expect(page.locator('#ryxRarity')).toHaveValue('');

  await form.getByLabel('Display name').fill('My own name');
  await form.getByLabel('pairing code').fill(simulator.pc.pairing.code.replace(/(?=...$)/, '-'));
  await decode();
  await expect(status).toHaveText('Details ready. Review them before submitting.');
  await expect(page.locator('#ryxType')).not.toHaveValue('');
  await expect(form.getByAltText('Submission screenshot')).toBeVisible();
  expect(await barriers(page, '#mobileRyxForm')).toEqual([]);
  await page
    .locator('#ryxImage')
    .setInputFiles({ name: 'a.gif', mimeType: 'image/gif', buffer: Buffer.from('GIF') });
  await expect(status).toHaveText('Choose PNG, JPEG or WebP smaller than 8 MB.');
  await button(page, 'Submit to RYX').click();
  await expect(status).toContainText('Choose a destination');

  await form.getByLabel('Destination').selectOption('Modded');
  await form.getByLabel('Creator name').fill('Ana');
  const request = page.waitForRequest('**/ryx/submit');
  await button(page, 'Submit to RYX').dblclick();
  expect((await request).postDataJSON()).toMatchObject({
    base85: entries[1].serial,
    name: 'My own name',
    listing: 'Modded',
    imageType: 'image/png',
  });
  await expect(status).toHaveClass(/\bok\b/);
  await expect(form.getByLabel('Item code')).toHaveValue('');
  expect(simulator.pc.log.entries.filter(({ path }) => path.endsWith('/submit'))).toHaveLength(1);

  // The next item gets neither the name nor the notes of the one before, and keeps the picture that the user attached.
  const capture = { ok: true, base64: 'AAAA' };
  await page.route('**/ryx/prepare', (route) =>
    route.fulfill({ json: { ok: true, fields: { name: 'Next' }, capture } }),
  );
  await form.getByLabel('Item code').fill(entries[0].serial);
  await page
    .locator('#ryxImage')
    .setInputFiles({ name: 'a.webp', mimeType: 'image/webp', buffer: Buffer.from('Mine') });
  await decode();
  await expect(form.getByLabel('Display name')).toHaveValue('Next');
  for (const id of ['#ryxNotes', '#ryxType']) await expect(page.locator(id)).toHaveValue('');
  await expect(form.getByAltText('Submission screenshot')).toHaveAttribute('src', /webp;base64,TWluZQ==$/);
});

test('a catalogue refresh that fails says so where the user looks, and loses no code', async ({
  page,
  simulator: { pc },
}) => {
  const result = page.locator('#liveResult');
  await page.goto('/');
  await goTo(page, 'Codes');
  await expect(page.locator('.code-row')).toHaveCount(25);
  await page.route('**/*_codes.json', (route) => route.abort());
  await button(page, 'Refresh').tap();
  await expect(result).toHaveText('Catalog refresh soft-failed.');
  await expect(page.locator('.code-row')).toHaveCount(25);

  pc.faults.set('internet.off', {});
  await page.goto('/?host=phone');
  await goTo(page, 'Codes');
  await button(page, 'Refresh').press('Enter');
  await expect(result).toHaveText('Catalog refresh soft-failed.');
  await expect(result).toBeInViewport();
  await expect(button(page, 'Refresh')).toBeFocused();
});
