import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { hostOf } from '../simulator/host/desktop_app';
import { barriers } from './barriers';
import { click } from './buttons';
import { cutOffLabels } from './cut_off';
import { expect, test } from './fixtures';
import { showIn, translated } from './in_language';

const DESKTOP = '/desktop/renderer.html?host=pc';

const answer = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).click();

async function open(page: Page, tab: string, layout = 'workspace'): Promise<void> {
  await page.goto(`${DESKTOP}&nosplash=1&workspace=${layout}`);
  await page.evaluate(`QeltWorkspace.open('${tab}')`);
}

test.describe('the first start', () => {
  test.use({ firstStart: true });

  test('tells of an update, the missing loader and the phone app, one at a time after welcome and tour', async ({
    page,
    simulator: { pc },
  }) => {
    for (const fault of ['update.available', 'mods.no-loader']) pc.faults.set(fault, {});
    const shown = page.getByRole('dialog');
    await page.goto(DESKTOP);
    await expect(page.locator('#updateSummary')).toContainText('A newer desktop app is out.');
    await expect(shown).toHaveId('qeltBootSplash');
    await answer(page, 'Close');
    await expect(shown).toHaveId('walkthroughModal');
    await answer(page, 'Skip');
    for (const words of ['3.4.0 → 3.5.0', 'rez2-mod-manager v0.3 was not detected', 'Mobile Controller']) {
      await expect(shown.filter({ hasText: words })).toBeVisible();
      await expect(shown).toHaveCount(1);
      if (words === 'Mobile Controller') await page.getByLabel("Don't show this announcement again").check();
      await answer(page, 'Not Now');
    }
    await expect(shown).toHaveCount(0);
    expect(await page.evaluate("localStorage['qelt.mobileAnnounce.dismissed.v2']")).toBe('1');
  });

  test('asks after the tour for no loader that was found during it', async ({ page, simulator: { pc } }) => {
    pc.faults.set('mods.no-loader', {});
    await page.goto(DESKTOP);
    const loader = page.locator('#rez2StatusSummary');
    await expect(loader).toContainText('not found');
    await answer(page, 'Close');
    await expect(page.getByRole('dialog')).toHaveId('walkthroughModal');
    await page.evaluate("QeltWorkspace.open('updates')");
    pc.faults.active.delete('mods.no-loader');
    await page.getByLabel('sdk_mods folder').fill('E:\\BL4\\sdk_mods');
    await page.keyboard.press('Tab');
    await expect(loader).toContainText('detected');
    await answer(page, 'Skip');
    await expect(page.getByRole('dialog')).toContainText('Mobile Controller');
  });
});

test('an update is downloaded and installed, and a failed check keeps the versions', async ({
  page,
  simulator: { pc },
}) => {
  for (const fault of ['update.available', 'game.off']) pc.faults.set(fault, {});
  await open(page, 'boosting', 'classic');
  await answer(page, 'Download Desktop App Update');
  await expect(page.getByText('Click Restart and Install when ready.')).toBeVisible();
  await click(page, 'Restart and Install');
  await answer(page, 'Restart and Install');
  await expect(page.locator('#updateSummary')).toHaveText('Install request finished.');
  // On a phone the page is still there when the app is back.
  pc.faults.set('host.reject', {});
  await click(page, 'Refresh Game Connection');
  await expect(page.locator('#bridgeSummary')).toHaveText('The desktop app failed.');
  pc.faults.active.delete('host.reject');
  await click(page, 'Refresh Game Connection');
  await expect(page.locator('#boostUpdateNotice')).toHaveClass(/hidden/);

  for (const fault of ['reject', 'refuse']) {
    pc.faults.set(`host.checkUpdates.${fault}`, { value: `No network (${fault}).`, times: 1 });
    await click(page, 'Check for All Updates');
    await expect(page.locator('#updateSummary.bad')).toHaveText(`No network (${fault}).`);
    await expect(page.locator('#appVersionLine')).toHaveText('v3.5.0');
    await expect(page.locator('#bundledSdkStatus')).toContainText('ready');
  }
  expect(await barriers(page)).toEqual([]);

  await page.setViewportSize({ width: 1024, height: 700 });
  await showIn(page, 'de');
  await page.locator('#viewMenu > summary').click();
  for (const tab of ['updates', 'report', 'mobile-gateway']) {
    await page.evaluate(`switchTab('${tab}')`);
    await translated(page, 'de');
    expect(await cutOffLabels(page), tab).toEqual([]);
  }
  await expect(page.locator('#mobileGatewayDetails')).toContainText('PC-Name');
});

test('no line keeps waiting or claims success when the PC fails every call', async ({
  page,
  simulator: { pc },
}) => {
  pc.faults.set('host.reject', {});
  await open(page, 'updates');
  await expect(page.locator('#updateSummary')).toHaveClass(/bad/);
  await expect(page.locator('#tab-updates')).not.toContainText(/\.\.\.(?!\\)|…/);
  await page.evaluate("QeltWorkspace.open('report')");
  await expect(page.locator('#failureReportingStatus.bad')).toContainText('reporting may be on');
  await click(page, 'Submit Issue to Developer on GitHub');
  await expect(page.locator('#reportStatus.bad')).toContainText('could not be opened');
  await page.evaluate("QeltWorkspace.open('mobile-gateway')");
  await expect(page.locator('#mobileGatewaySummary')).toHaveText('Gateway offline: The desktop app failed.');
});

test('the mod is installed into a folder that the next start remembers; catalogs refresh', async ({
  page,
  simulator: { pc },
}) => {
  pc.faults.set('mods.missing', {});
  const shiftIntegration = { ok: false, message: 'Another mod answers for SHiFT.' };
  pc.faults.set('host.getVersionInfo.with', { value: { shiftIntegration } });
  await open(page, 'updates');
  await answer(page, 'Open Updates Tab');
  await page.getByLabel('sdk_mods folder').fill('E:\\BL4\\sdk_mods');
  await page.keyboard.press('Tab');
  await expect(page.locator('#installedSdkStatus')).toContainText('Another mod answers for SHiFT.');
  await click(page, 'Install / Update SDK Mod');
  pc.faults.active.delete('host.getVersionInfo.with');
  await answer(page, 'Install');
  await expect(page.locator('#installedSdkStatus')).toHaveClass(/ok/);
  await expect(page.locator('#boostUpdateNotice')).toBeHidden();
  await expect(page.locator('#updateSummary')).toHaveText('Desktop app is current: 3.4.0.');
  await expect(page.locator('#rez2StatusDetail')).toContainText('Qeltmod: installed/enabled');

  await open(page, 'updates');
  await expect(page.locator('#installedSdkPath')).toHaveText('Path: E:\\BL4\\sdk_mods\\Qeltmod.sdkmod');
  await expect(page.locator('#updateSummary')).toContainText('Desktop app is current');
  await expect(page.locator('#dataCacheSummary')).toContainText('Catalog cache is empty.');
  await click(page, 'Refresh Catalogs');
  await expect(page.locator('#dataCacheSummary')).toContainText('downloaded cache file(s)');
  pc.faults.set('internet.off', {});
  await click(page, 'Refresh Catalogs');
  await expect(page.locator('#dataCatalogSummary.bad')).toContainText('No internet connection.');
  await expect(page.locator('#refreshDataCatalogsBtn')).toBeEnabled();
  await expect(page.locator('#dataCatalogSummary')).toHaveClass(/bad/);
});

test('a folder that the user has named outlasts a lost answer and a slow search', async ({
  page,
  simulator: { pc },
}) => {
  await open(page, 'updates');
  const folder = page.getByLabel('sdk_mods folder');
  const path = page.locator('#installedSdkPath');
  await expect(path).toContainText('Steam');
  pc.faults.set('host.detectSdkMods.delay', { value: 1500 });
  await click(page, 'Detect Folder');
  await folder.fill('E:\\BL4\\sdk_mods');
  await page.keyboard.press('Tab');
  await expect(page.locator('#sdkInstallSummary')).toHaveClass(/ok/);
  await expect(path).toHaveText('Path: E:\\BL4\\sdk_mods\\Qeltmod.sdkmod');

  pc.faults.set('host.loadDorvEditorPrefs.reject', { times: 1 });
  await open(page, 'updates');
  await expect(path).toHaveText('Path: E:\\BL4\\sdk_mods\\Qeltmod.sdkmod');
  await expect(page.locator('#rez2StatusSummary')).toHaveClass(/ok/);
  await expect(folder).toHaveValue('E:\\BL4\\sdk_mods');
  expect(await page.evaluate('qelt.loadDorvEditorPrefs()')).toMatchObject({
    data: { sdkModsPath: 'E:\\BL4\\sdk_mods' },
  });
});

test('what is said of updates is of the folder in the field, and a failed check stays told', async ({
  page,
  simulator: { pc },
}) => {
  await open(page, 'updates');
  const summary = page.locator('#updateSummary');
  const nameFolder = async (folder: string) => {
    await page.getByLabel('sdk_mods folder').fill(folder);
    await page.keyboard.press('Tab');
    await expect(page.locator('#installedSdkPath')).toContainText(`Path: ${folder}`);
  };
  await expect(summary).toHaveText('Desktop app is current: 3.4.0.');
  pc.faults.set('internet.off', {});
  await click(page, 'Check for All Updates');
  await expect(summary).toHaveText('The update server can’t be reached.');
  await nameFolder('E:\\Epic\\sdk_mods');
  await expect(summary).toHaveText('The update server can’t be reached.');

  pc.faults.active.delete('internet.off');
  pc.faults.set('host.checkUpdates.delay', { value: 1500 });
  pc.faults.set('host.checkUpdates.with', { value: { installedSdkmod: { status: 'different' } }, times: 1 });
  await click(page, 'Check for All Updates');
  await expect(summary).toHaveText('Checking GitHub Releases...');
  await nameFolder('E:\\Steam\\sdk_mods');
  await expect(page.locator('#updateOutput')).toContainText('different');
  await expect(summary).toHaveText('Desktop app is current: 3.4.0.');

  // The game has moved since, and is started later than the app.
  pc.faults.set('game.off', {});
  pc.faults.set('host.detectRez2.with', { value: { path: 'F:\\Steam\\sdk_mods' } });
  await open(page, 'updates');
  await expect(page.locator('#installedSdkPath')).toContainText('Path: F:\\Steam');
  await expect(page.locator('#installedSdkStatus')).toContainText('The game is not running.');
  pc.faults.active.delete('game.off');
  await expect(page.locator('#installedSdkStatus')).toContainText('The running game has this app’s mod.');
});

test('a host that names the update otherwise is understood, and one that hands the backup over', async ({
  page,
  simulator: { pc },
}) => {
  const newer = { electronUpdateAvailable: true, remote: { desktop_version: '9.0' } };
  pc.faults.set('host.checkUpdates.with', { value: newer });
  await open(page, 'updates');
  await expect(page.locator('#updateSummary')).toHaveText('Desktop app update available: 3.4.0 -> 9.0');
  await answer(page, 'Not Now');
  pc.faults.set('host.checkUpdates.with', {
    value: { updater: { status: 'error', message: 'No room left.' } },
  });
  await click(page, 'Check for All Updates');
  await expect(page.locator('#updateSummary.bad')).toHaveText('No room left.');
  pc.faults.active.delete('host.checkUpdates.with');
  pc.faults.set('update.available', {});
  await click(page, 'Check for All Updates');
  const state = { status: 'progress' };
  pc.faults.set('host.downloadUpdate.answer', { value: { ok: true, message: 'Started.', state } });
  await click(page, 'Download Update');
  await expect(page.locator('#updateSummary')).toHaveText('The desktop app update is downloading.');
  hostOf(pc).send('onUpdateState', { ...state, progress: { percent: 40 } });
  await expect(page.locator('#updateSummary')).toContainText('(40.0%)');
  const file = { name: 'backup.json', base64: btoa('{"kept":1}'), mime: 'application/json' };
  pc.faults.set('host.exportUserDataBackup.answer', { value: { download: file } });
  await page.getByText('Saved Settings and Backups').click();
  const saved = page.waitForEvent('download');
  await click(page, 'Export Settings Backup');
  expect(readFileSync(await (await saved).path(), 'utf8')).toBe('{"kept":1}');
});

test('a report names no player, user folder or pairing code, and a long one is not lost', async ({
  page,
  simulator: { pc },
}) => {
  pc.game.sdkLog.push(
    'Gave cash to Zoë K',
    'Wrote C:/Users/Annabel/x.log',
    `Pairing code: ${pc.pairing.code}`,
  );
  await open(page, 'report');
  await page.getByLabel('Title', { exact: true }).fill('Rook got nothing');
  await click(page, 'Refresh Preview');
  const preview = page.locator('#reportPreview');
  await expect(preview).toContainText('Gave cash to [redacted]');
  await expect(preview).not.toContainText(new RegExp(`Zoë|Rook|Annabel|${pc.pairing.code}`));
  expect(await barriers(page)).toEqual([]);
  await page.getByLabel('Optional Notes').fill('More');
  await expect(preview).toBeEmpty();

  // After a crash, the log still tells of a party that the page has not seen.
  pc.faults.set('game.off', {});
  const line = `Gave {"cash":{"added":[1000],"kept":["yes"]},"bank":{"added":[]}} to Zoë K`;
  pc.game.sdkLog.push(...Array.from({ length: 70 }, (_, at) => `[${at}] ${line}`));
  await open(page, 'report');
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  const issue = page.waitForEvent('popup');
  await click(page, 'Submit Issue to Developer on GitHub');
  await expect(page.locator('#reportStatus')).toContainText('The whole report is in the clipboard');
  expect((await issue).url().length).toBeLessThan(8192);
  await page.bringToFront();
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  expect(copied).toContain(`[69] ${line.replace('Zoë K', '[redacted]')}`);
  expect(copied).not.toContain('Zoë');
});

test('a half-written text is asked about at each attempt to leave, until it is sent or given up', async ({
  page,
}) => {
  // An app's window just stays open.
  page.on('dialog', (dialog) => dialog.dismiss());
  const leave = () => page.evaluate(() => void setTimeout(() => location.reload()));
  const question = page.getByRole('dialog').filter({ hasText: 'The window stays open.' });
  await open(page, 'report');
  for (const title of ['Half', 'Half of it']) {
    await page.getByLabel('Title', { exact: true }).fill(title);
    await leave();
    await leave();
    await expect(question).toContainText('Your report to the developer has not been sent or saved.');
    await answer(page, 'Agree');
    await expect(question).toHaveCount(0);
  }
  await page.getByLabel('Title', { exact: true }).fill('All of it');
  await click(page, 'Submit Issue to Developer on GitHub');
  await expect(page.locator('#reportStatus')).toContainText('Opened');
  await page.evaluate("QeltWorkspace.open('serial-tools')");
  await page.locator('#savedItemsShareBtn').click();
  await page.getByLabel('Folder notes').fill('For snipers');
  await leave();
  await expect(question).toContainText('Your notes on the folder that you want to share have not been sent.');
  await expect(question).not.toContainText('report');
  await answer(page, 'Agree');
  const left = page.waitForEvent('load');
  await leave();
  await left;
});

test('refreshed data files reach the lists without a restart', async ({ page, simulator: { pc } }) => {
  pc.faults.set('host.readResourceJson.refuse', {});
  await open(page, 'updates');
  await expect(page.locator('#itempoolSummary')).toContainText('failed to load');
  await expect(page.locator('#travelMapSummary')).toContainText('failed to load');
  pc.faults.active.delete('host.readResourceJson.refuse');
  await click(page, 'Refresh Catalogs');
  await expect(page.locator('#itempoolSummary')).not.toContainText('failed to load');
  await expect(page.locator('#travelMapList option').first()).toBeAttached();
});

test('a missing loader is installed from the start dialog, and the cache is cleared', async ({
  page,
  simulator: { pc },
}) => {
  pc.faults.set('mods.no-loader', {});
  await open(page, 'updates');
  await answer(page, 'Install SDK Manager');
  await answer(page, 'Install');
  await expect(page.locator('#rez2StatusSummary')).toHaveClass(/ok/);
  await expect(page.locator('#sdkInstallSummary')).toBeInViewport();
  await click(page, 'Refresh Catalogs');
  await expect(page.locator('#dataCacheSummary')).toContainText('downloaded cache file(s)');
  await click(page, 'Clear Catalog Cache');
  await answer(page, 'Clear Catalog Cache');
  await expect(page.locator('#dataCacheSummary')).toContainText('Catalog cache is empty.');
});
