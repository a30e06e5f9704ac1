import { createHash, randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { hostOf } from '../simulator/host/desktop_app';
import { HOME } from '../simulator/host/files';
import { SAMPLE_STEAM_ID, SAVE_SIZES, sampleSave } from '../simulator/sample_data/saves';
import { decryptSave, encryptSave } from '../simulator/services/save_format';
import { barriers } from './barriers';
import { button, tap, tapNext } from './buttons';
import { test, expect as usualExpect } from './fixtures';
import { connect, goTo, pairByRelay } from './phone_page';

test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });
test.slow();

/** Calls wait for their turn, and through the relay more than a second each. */
const expect = usualExpect.configure({ timeout: 40_000 });

const tools = (page: Page) => page.frameLocator('#desktopToolsFrame');
const editor = (page: Page) => tools(page).frameLocator('#editorFrame');
const status = (page: Page) => page.locator('#desktopToolsStatus');

async function startPhone(page: Page, address: string): Promise<void> {
  await page.goto(address);
  await page.waitForFunction('window.mobileDesktopBridge');
}

async function openTools(page: Page): Promise<void> {
  await goTo(page, 'Home');
  await tap(page, 'Open all Windows tools');
  await expect(tools(page).locator('#bridgeSummary')).toContainText('Players: 4');
}

async function openTask(page: Page, name: string): Promise<void> {
  await tools(page).locator('#appFinderInput').fill(name);
  await tools(page).getByRole('listbox', { name: 'Feature results' }).getByText(name).first().tap();
}

/** The editor's markup shows before its script has bound it. */
async function openEditor(page: Page): Promise<void> {
  await openTask(page, 'Dorv Editor');
  const started = () =>
    editor(page)
      .locator('body')
      .evaluate(() => 'QELT_SELECT_EDITOR_TAB' in window);
  await expect.poll(started).toBe(true);
}

async function openSaveOfPc(page: Page): Promise<void> {
  await editor(page).getByLabel('Select .sav').tap();
  await tap(page, 'PC save folders');
  for (const name of ['Folder: client', '1.sav']) await tapNext(button(page, name));
  await expect(editor(page).locator('#save-decrypt-status')).toContainText('✅');
}

async function rename(page: Page, from = 'Vex'): Promise<void> {
  await editor(page).getByRole('textbox', { name: 'Decrypted YAML' }).getByText(`char_name: ${from}`).click();
  await page.keyboard.press('End');
  await page.keyboard.type('ta');
}

async function overwrite(page: Page): Promise<void> {
  await tapNext(editor(page).getByRole('button', { name: 'Overwrite Existing Save' }));
  await tapNext(editor(page).getByRole('dialog').getByRole('button', { name: 'Overwrite' }));
}

async function renameAndOverwrite(page: Page, from?: string): Promise<void> {
  await rename(page, from);
  await overwrite(page);
}

for (const way of ['the gateway', 'the relay']) {
  test(`through ${way} a player is boosted, and a save from the phone is changed and saved`, async ({
    page,
    simulator,
  }) => {
    const { pc } = simulator;
    await startPhone(page, '/?host=phone');
    await (way === 'the relay' ? pairByRelay(page) : connect(page, simulator));
    await openTools(page);
    await openTask(page, 'Currency & Vault Keys');
    await tools(page).getByRole('button', { name: 'Max Cash', exact: true }).tap();
    await expect(tools(page).locator('#latestActivity')).toContainText('maximum cash');
    expect(pc.log.actions.filter(({ action }) => action === 'max_currency')).toHaveLength(1);
    expect(await barriers(page, '.desktop-tools-bar')).toEqual([]);
    for (const menu of ['Tools & settings', 'App', 'View'])
      await tools(page).getByText(menu, { exact: true }).tap();
    const larger = tools(page).getByRole('button', { name: 'A+' });
    for (const size of ['105%', '110%']) {
      await larger.tap();
      await expect(tools(page).locator('#viewTextScaleValue')).toHaveText(size);
    }

    await openEditor(page);
    await editor(page).locator('#save-steamid').fill(SAMPLE_STEAM_ID);
    await editor(page).getByLabel('Select .sav').tap();
    expect(await barriers(page, '.file-chooser')).toEqual([]);
    const picker = page.waitForEvent('filechooser');
    await tap(page, 'Phone files');
    const buffer = encryptSave(sampleSave(SAVE_SIZES.small), SAMPLE_STEAM_ID);
    await (await picker).setFiles({ name: '7.sav', mimeType: 'application/octet-stream', buffer });
    await expect(editor(page).locator('#save-decrypt-status')).toContainText('✅');
    const saved = page.waitForEvent('download');
    await renameAndOverwrite(page);
    const written = readFileSync(await (await saved).path());
    expect(decryptSave(written, SAMPLE_STEAM_ID)).toContain('char_name: Vexta');
    await expect(editor(page).locator('#save-encrypt-status')).toHaveText('✅ Overwrote 7.sav');
    // The app's view may ignore the browser's own downloads.
    const names = page.evaluate(
      () =>
        new Promise((resolve) => {
          const { QELTFiles: app } = window as unknown as { QELTFiles: Record<string, unknown> };
          app.saveDocument = (_id: string, name: string) => resolve(name);
        }),
    );
    await editor(page).getByRole('button', { name: 'Download as YAML' }).tap();
    expect(await names).toBe('7.yaml');
    expect(pc.log.entries.filter(({ path }) => /\.php|deserialize/.test(path))).toEqual([]);
  });
}

test('a phone opens a file of the PC as the game has left it, whatever was chosen meanwhile', async ({
  page,
  simulator,
}) => {
  const { files } = hostOf(simulator.pc);
  const status = editor(page).locator('#save-encrypt-status');
  const text = editor(page).getByRole('textbox', { name: 'Decrypted YAML' });
  const decrypt = () => tapNext(editor(page).getByRole('button', { name: 'Decrypt Save File' }));
  await startPhone(page, '/');
  await connect(page, simulator);
  await openTools(page);
  await openEditor(page);
  await openSaveOfPc(page);
  await rename(page);
  await tapNext(editor(page).getByLabel('Select .sav'));
  await tap(page, 'PC save folders');
  for (const name of ['Folder: client', '2.sav']) await tapNext(button(page, name));
  await editor(page).getByRole('dialog').getByRole('button', { name: 'Cancel' }).tap();
  // A backup that the browser has taken as a download is no place to write to.
  await editor(page).getByRole('button', { name: 'Encrypt Save File' }).tap();
  await expect(status).toContainText('✅ Save file encrypted and downloaded');
  await overwrite(page);
  await expect(status).toHaveText(/^✅ Overwrote C:.*1\.sav$/);

  const [path] = files.find('\\1.sav');
  files.write(path!, encryptSave('state:\n  char_name: Played\n', SAMPLE_STEAM_ID));
  await decrypt();
  await expect(text).toContainText('char_name: Played');
  await page.route('**/desktop', (route) => route.abort());
  await decrypt();
  await expect(editor(page).locator('#save-decrypt-status')).toContainText('❌');
  await page.unrouteAll();

  // A browser's download replaces no file.
  await tapNext(editor(page).getByLabel('Select .sav'));
  const picker = page.waitForEvent('filechooser');
  await tap(page, 'Phone files');
  const buffer = encryptSave('state:\n  char_name: Mine\n', SAMPLE_STEAM_ID);
  await (await picker).setFiles({ name: '7.sav', mimeType: 'application/octet-stream', buffer });
  await expect(text).toContainText('char_name: Mine');
  await overwrite(page);
  await expect(status).toContainText(
    '✅ Save file encrypted and downloaded as "7.sav"! Replace your original file',
  );
});

test('a save of the PC is written back there, and reopened after a restart', async ({ page, simulator }) => {
  const { files } = hostOf(simulator.pc);
  const text = editor(page).getByRole('textbox', { name: 'Decrypted YAML' });
  await startPhone(page, '/?host=phone');
  await connect(page, simulator);
  await openTools(page);
  await openEditor(page);
  await openSaveOfPc(page);
  // A copy for the phone moves nothing there.
  await editor(page).getByRole('button', { name: 'Encrypt Save File' }).tap();
  await expect(editor(page).locator('#save-encrypt-status')).toHaveText('✅ Save file encrypted to "1.sav"');
  await renameAndOverwrite(page);
  await expect(editor(page).locator('#save-encrypt-status')).toHaveText(/^✅ Overwrote C:.*1\.sav$/);
  const onPc = () => decryptSave(files.read(files.find('\\1.sav')[0]!), SAMPLE_STEAM_ID);
  expect(onPc()).toContain('char_name: Vexta');

  // The line breaks before the answer, and for the look at the file too. What stands there is the phone's own.
  let broken = false;
  await page.route('**/desktop', async (route) => {
    const saves = route.request().postData()?.includes('dorvEditorSaveFile');
    if (saves) await route.fetch();
    broken ||= saves === true;
    await (broken ? route.abort() : route.continue());
  });
  const outcome = editor(page).locator('#save-encrypt-status');
  await renameAndOverwrite(page, 'Vexta');
  await expect(outcome).toContainText('The file may have been written');
  expect(onPc()).toContain('char_name: Vextata');
  await page.unrouteAll();
  await overwrite(page);
  await expect(outcome).toHaveText(/^✅ Overwrote C:.*1\.sav$/);

  // What only a copy has is not written, and the copy is not what was opened.
  await rename(page, 'Vextata');
  await editor(page).getByRole('button', { name: 'Encrypt Save File' }).tap();
  await expect(outcome).toHaveText('✅ Save file encrypted to "1.sav"');
  await tapNext(editor(page).getByRole('button', { name: 'Reopen last save' }));
  await tapNext(editor(page).getByRole('dialog').getByRole('button', { name: 'Discard changes' }));
  await expect(text.getByText(/char_name: Vextata$/)).toBeVisible();

  await page.reload();
  await expect(page.locator('#connectionBadge')).toHaveText('ONLINE');
  await openTools(page);
  await openEditor(page);
  await editor(page).getByRole('button', { name: 'Reopen last save' }).tap();
  await expect(text.getByText(/char_name: Vextata$/)).toBeVisible();
  await tools(page).locator('#editorTabChoice').selectOption('trueforge-tab');
  await expect(
    editor(page).locator('#rootsContent').getByRole('button', { name: 'Weapons' }).first(),
  ).toBeVisible();
});

test('20 MB go each way in verified parts, and every mishap ends in a message', async ({
  page,
  simulator,
}) => {
  const { faults, log } = simulator.pc;
  const { files } = hostOf(simulator.pc);
  const digest = (name: string) =>
    createHash('sha256')
      .update(files.read(HOME + name))
      .digest('hex');
  /** Fetches a file of the PC and sends it back under another name. */
  const copy = (from: string, to: string) =>
    page.evaluate(
      `mobileDesktopBridge.call('$pcFiles', [{ operation: 'read', path: ${JSON.stringify(HOME + from)} }])
        .then(({ base64 }) => mobileDesktopBridge.call('dorvEditorSaveFile', [{ base64, overwrite: true, overwritePath: ${JSON.stringify(HOME + to)} }]))
        .then(({ name }) => name, ({ message }) => message)`,
    );
  files.write(`${HOME}large.sav`, randomBytes(20 * 1024 * 1024));
  files.write(`${HOME}middle.sav`, randomBytes(1024 * 1024));
  await startPhone(page, '/');
  await connect(page, simulator);
  expect(await copy('large.sav', 'copy.sav')).toBe('copy.sav');
  expect(digest('copy.sav')).toBe(digest('large.sav'));

  faults.set('desktop.corrupt', { times: 1 });
  expect(await copy('middle.sav', 'bad.sav')).toContain('Tool data checksum mismatch.');
  faults.set('desktop.corrupt-upload', { times: 1 });
  expect(await copy('middle.sav', 'bad.sav')).toContain('The file arrived damaged.');
  expect(files.find('bad.sav')).toEqual([]);

  await openTools(page);
  await openTask(page, 'Currency & Vault Keys');
  await page.route('**/desktop', async (route) => {
    if (!route.request().postData()?.includes('give_currency')) return route.continue();
    await route.fetch();
    await route.abort();
  });
  await tools(page).getByRole('button', { name: 'Give Currency', exact: true }).tap();
  await expect(tools(page).locator('#latestActivity')).toHaveClass(/warning|bad/);
  faults.set('gateway.off', {});
  await expect(status(page)).toContainText('Could not reach the game');
  faults.clear();
  await expect(status(page)).toHaveText('Connected to Windows companion');
  expect(log.actions.filter(({ action }) => action === 'give_currency')).toHaveLength(1);
});

test('the tools keep their page until the phone is paired with another PC and no edit is lost by it', async ({
  page,
  simulator,
}) => {
  await startPhone(page, '/?host=phone');
  await connect(page, simulator);
  await openTools(page);
  await openEditor(page);
  await openSaveOfPc(page);
  await rename(page);
  const finder = tools(page).locator('#appFinderInput');
  await finder.fill('kept');
  await tap(page, '‹ Phone controls');
  await openTools(page);
  await expect(finder).toHaveValue('kept');
  await tap(page, '‹ Phone controls');
  await goTo(page, 'More');
  for (const name of ['Scan QR to pair', 'Remote link, in the desktop app'])
    await tapNext(button(page, name));
  await expect(page.locator('[data-screen="afk"]')).toBeVisible();
  // The old page still runs out of sight.
  const stray = await page.evaluate('frames[0].qelt.detectSdkMods().catch(({ message }) => message)');
  expect(stray).toBe('The phone’s connection has changed.');
  await goTo(page, 'Home');
  await tap(page, 'Open all Windows tools');
  await tap(page, 'Cancel');
  await expect(editor(page).getByRole('textbox', { name: 'Decrypted YAML' })).toContainText('Vexta');
  await tap(page, '‹ Phone controls');
  await tap(page, 'Open all Windows tools');
  await tap(page, 'Discard changes');
  await expect(tools(page).locator('#bridgeSummary')).toContainText('Players: 4');
  await expect(finder).toHaveValue('');
  await expect(status(page)).toHaveText('Connected remotely · AFK runs independently');
});

test('a phone that renews the pairing code stays paired, and reads what became of a link that it ends', async ({
  page,
  simulator: { pc },
  simulator,
}) => {
  await startPhone(page, '/?host=phone');
  await connect(page, simulator);
  await openTools(page);
  await openTask(page, 'Mobile Gateway');
  const code = tools(page).locator('#mobileGatewayCode');
  const old = pc.pairing.code;
  await expect(code).toHaveText(old);
  await tools(page).getByRole('button', { name: 'New Pairing Code' }).tap();
  await expect(code).not.toHaveText(old);
  await expect(code).toHaveText(pc.pairing.code);
  await page.reload();
  await expect(page.locator('#connectionStatus')).toContainText(`Connected to game at ${pc.host}:49775`);

  await pairByRelay(page);
  await expect(page.locator('[data-screen="afk"]')).toBeVisible();
  await openTools(page);
  await openTask(page, 'Mobile Gateway');
  const link = tools(page).locator('#remoteAfkStatus');
  await expect(link).toContainText('Remote AFK connected.');
  await tools(page).getByRole('button', { name: 'Disable & revoke pairing' }).tap();
  await expect(link).toHaveText('Remote access is off.');
});

test('a phone that is paired with the game alone is led to what the tools need', async ({
  page,
  simulator: { pc },
}) => {
  await startPhone(page, '/?host=phone');
  await tap(page, 'Set up connection');
  for (const name of ['Scan QR to pair', 'Phone pairing, in the game']) await tapNext(button(page, name));
  await expect(page.locator('#connectionBadge')).toHaveText('ONLINE');
  await goTo(page, 'Home');
  await tap(page, 'Open all Windows tools');
  await expect(status(page)).toContainText('Connect to the desktop Mobile Gateway');
  await tap(page, 'Set up connection');
  const outcome = page.locator('#connectionStatus');
  for (const [code, said] of [
    ['000000', /^Invalid pairing code.* Connected to game at .*:49774/],
    [pc.pairing.code, /^Connected to game at .*:49775/],
  ] as const) {
    await page.getByLabel('Desktop pairing code').fill(code);
    await tap(page, 'Connect / Test');
    await expect(outcome).toHaveText(said);
  }
});

test('the tools outlive a new pairing with their PC, and another PC takes nothing that was pasted there unasked', async ({
  page,
  simulator,
}) => {
  const { pairing } = simulator.pc;
  const pasted = tools(page).locator('#boostSerialText');
  await startPhone(page, '/?host=phone');
  await connect(page, simulator);
  await openTools(page);
  await openTask(page, 'Give Items by Serial');
  await pasted.fill('@Ugx');
  await tap(page, '‹ Phone controls');
  pairing.rotateCode();
  await connect(page, simulator);
  await openTools(page);
  await expect(pasted).toHaveValue('@Ugx');
  await tap(page, '‹ Phone controls');
  await pairByRelay(page);
  await goTo(page, 'Home');
  await tap(page, 'Open all Windows tools');
  await expect(page.getByRole('dialog')).toContainText('have not been sent');
  await tap(page, 'Cancel');
  await expect(pasted).toHaveValue('@Ugx');
});
