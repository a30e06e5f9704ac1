/*
 * Opens two pages in one browser context, so that both work on the same stored data, and lets them
 * edit in turns. After a change in one window the tests look into the other, and some also at the
 * storage or at what a reload brings back. The order of steps matters: a window must already stand
 * open with the older state when the other one saves, or it would get the new state merely by
 * loading.
 */
import type { BrowserContext, Page } from '@playwright/test';
import { click } from './buttons';
import { openItems, storedItems, storeItems } from './desktop_saved_items';
import { expect, test } from './fixtures';
import { goTo } from './phone_page';

// Each window edits something while the other one shows it too. Neither may lose what the other has done.

const windows = (context: BrowserContext) => Promise.all([context.newPage(), context.newPage()]);

async function openDesktop(page: Page, layout = ''): Promise<void> {
  await page.goto(`/desktop/renderer.html?host=pc&nosplash=1&workspace=${layout}`);
  await page.locator('#gameStateLine.ok').waitFor();
}

test('lists, plans and panels keep what both windows change', async ({ context }) => {
  const [one, two] = await windows(context);
  for (const page of [one, two]) await openDesktop(page, 'classic');

  // Whoever types a code meanwhile goes on where he was.
  await two.locator('#afkLobbyPanel summary').filter({ hasText: 'item codes' }).click();
  await two.locator('#afkCodes').pressSequentially('@Ug');
  await expect(one.locator('#afkCodes')).toHaveValue('@Ug');
  await one.evaluate("qeltAfkAppendLoot(['@Ugr1', '@Ugr2'])");
  await expect(two.locator('#afkCodes')).toHaveValue('@Ug\n@Ugr1\n@Ugr2');
  await two.keyboard.type('r0');
  await two.locator('#afkKickExemptNames').fill('Ana');
  await expect(one.locator('#afkKickExemptNames')).toHaveValue('Ana');
  await one.getByRole('spinbutton', { name: 'Target character level' }).fill('60');

  const panel = (page: Page, id = 'boost-debug') => page.locator(`[data-qelt-panel="${id}"]`);
  await panel(two).getByRole('button', { name: 'Hide panel' }).click();
  await expect(panel(one)).toBeHidden();
  await panel(one, 'boost-farm').getByText('Golden Chest', { exact: true }).first().click();

  for (const [at, page] of [one, two].entries()) {
    await page.evaluate("switchTab('hoard-builder')");
    await page.locator('.hoard-actor').nth(at).dblclick();
    await page.locator('#hoardFavoriteName').fill(`Plan ${at}`);
    await click(page, 'Save Full Plan');
    // The list is turned round to reach the other window: for `at` 0, `one` saves Plan 0 and `two`
    // must show 1; for `at` 1, `two` saves Plan 1 and `one` must show 2. The wait also keeps the
    // second save from starting before the first has arrived.
    await expect([two, one][at]!.locator('#hoardFavoriteSummary')).toContainText(`${at + 1} favorite(s)`);
  }
  // Closing a window in which nobody moved a panel writes no arrangement over another's.
  await two.evaluate("switchTab('boosting')");
  await panel(two, 'boost-uvh').getByRole('button', { name: 'Hide panel' }).click();
  // Comes after `two` has hidden `boost-uvh`: an arrangement written on leaving would be the last
  // one stored, and the panel could be back after the reload.
  await one.goto('about:blank');

  await two.reload();
  await expect(two.locator('#afkCodes')).toHaveValue('@Ugr0\n@Ugr1\n@Ugr2');
  await expect(two.getByRole('spinbutton', { name: 'Target character level' })).toHaveValue('60');
  await expect(two.locator('#afkKickExemptNames')).toHaveValue('Ana');
  await expect(panel(two, 'boost-farm')).toBeVisible();
  for (const id of ['boost-debug', 'boost-uvh']) await expect(panel(two, id)).toBeHidden();
  await two.evaluate("switchTab('hoard-builder')");
  await expect(two.locator('#hoardPlanSummary')).toHaveText('1 wave · 2 enemies');
  await expect(two.locator('#hoardFavoriteSelect option')).toHaveCount(2);
});

test('a movement preset saved in one window is the one of the other, and waits for the next connection', async ({
  context,
  simulator: { pc },
}) => {
  const [one, two] = await windows(context);
  const speed = (page: Page) => page.locator('#movementWalkSpeed');
  const atStart = (page: Page) => page.locator('#movementAutoApplySaved');
  for (const page of [one, two]) {
    await openDesktop(page);
    await page.evaluate("switchTab('player-movement')");
  }
  // This window never presses Save Preset, so its 900 must give way to the other's 800 on Load
  // Saved.
  await speed(one).fill('900');
  await atStart(one).check();
  await expect(one.locator('#movementSavedSummary')).toContainText('Auto apply is enabled.');
  await speed(two).fill('800');
  await click(two, 'Save Preset');
  await expect(two.locator('#movementSavedSummary')).toContainText('Saved current movement values');
  await expect(atStart(two)).toBeChecked();
  await click(one, 'Load Saved');
  await expect(speed(one)).toHaveValue('800');
  await expect(atStart(one)).toBeChecked();
  await click(two, 'Status');
  await expect(two.locator('#latestActivity')).toContainText('Game connected');
  // Looks only once, hence the wait for `Game connected` before it: earlier, the command could be
  // absent just because the game had not been reached yet.
  expect(pc.log.actions.map(({ action }) => action)).not.toContain('movement_apply_all');
});

test('an open pairing page shows the code that the other window has made', async ({
  context,
  simulator: { pc },
}) => {
  const [one, two] = await windows(context);
  // Both pages show the first code before either asks for another, so the second window has to
  // learn of the new one while it stands open.
  for (const page of [one, two]) {
    await openDesktop(page);
    await page.evaluate("QeltWorkspace.open('mobile-gateway')");
    await expect(page.locator('#mobileGatewayCode')).toHaveText(pc.pairing.code);
  }
  await click(one, 'New Pairing Code');
  await expect(one.locator('#mobileGatewayCode')).toHaveText(pc.pairing.code);
  await expect(two.locator('#mobileGatewayCode')).toHaveText(pc.pairing.code);
});

test('one Saved Item keeps the code from one window and the folder from another', async ({ context }) => {
  const [one, two] = await windows(context);
  await storeItems(one, [
    { id: 'a', name: 'Alpha', group: 'Guns', serial: '@Ugr1' },
    { id: 'b', name: 'Beta', group: 'Shields', serial: '@Ugr2' },
  ]);
  for (const page of [one, two]) {
    await openItems(page, 'Saved Items & Community');
    await page.locator('.bookmark-row .item-tile-title').first().click();
    await page.getByText('Item details and code editor').click();
  }
  await one.locator('#bookmarkSerial').fill('@Ugr9');
  await click(one, 'Save item(s)');
  await one.getByRole('dialog').getByRole('combobox').selectOption('Replace the code of this item');
  await click(one, 'Save');
  await expect(one.locator('#bookmarkStatus')).toHaveText('Bookmark updated.');
  // Typed but not saved, so the stored name is still Alpha when the other window saves its folder.
  // The name waits in this field until the last save of the test.
  await one.locator('#bookmarkName').fill('Mine');
  await two.locator('#bookmarkGroup').selectOption('Shields');
  await click(two, 'Save item(s)');
  await expect(two.locator('#bookmarkStatus')).toHaveText('Bookmark updated.');
  expect((await storedItems(two))[0]).toMatchObject({ name: 'Alpha', group: 'Shields', serial: '@Ugr9' });
  // Its folder has gone with it, and whoever only renames it moves it nowhere else.
  for (const name of ['Item Catalog', 'Saved Items & Community'] as const) await openItems(one, name);
  await expect(one.locator('#savedFolderNav [data-folder="Guns"]')).toHaveCount(0);
  await click(one, 'Save item(s)');
  // Polls, since nothing on the page is awaited after the click. A save that wrote back the folder
  // this window opened the item with would store Guns again.
  await expect
    .poll(async () => (await storedItems(one))[0])
    .toMatchObject({ name: 'Mine', group: 'Shields' });
});

test.describe('on the phone', () => {
  test.use({ viewport: { width: 360, height: 780 }, hasTouch: true, isMobile: true });

  test('bookmarks of two tabs stand side by side', async ({ context }) => {
    const [one, two] = await windows(context);
    for (const page of [one, two]) {
      await page.goto('/');
      await goTo(page, 'Marks');
    }
    for (const [at, page] of [one, two].entries()) {
      await page.getByRole('textbox', { name: 'Name' }).fill(`Item ${at}`);
      await page.getByRole('textbox', { name: 'Serial', exact: true }).fill(`@Ugr${at}`);
      await page.getByRole('button', { name: 'Save Local' }).tap();
      // Both tabs must show one row before the second saves, then two. A tab that stored only its
      // own bookmarks would leave the count at 1.
      for (const each of [one, two]) await expect(each.locator('.bookmark-row')).toHaveCount(at + 1);
    }
  });
});
