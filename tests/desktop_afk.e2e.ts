/*
 * Drives the desktop page in a browser against a simulated PC and checks both ends: what the page
 * shows, and what the simulated game has received or holds. The lobby tests come in through
 * openLobby, set a fault just before the step that should meet it, and then read the status line
 * or the lists. Game time is stopped and moved by hand where a lobby has to stay in one state or
 * get ahead at once. The lists are also read after a reload, which shows what was stored and not
 * only displayed.
 */
import type { Page } from '@playwright/test';
import { barriers } from './barriers';
import { click } from './buttons';
import { storedItems, storeItems } from './desktop_saved_items';
import { expect, test } from './fixtures';

const status = (page: Page) => page.locator('#afkStatus');
/**
 * Given as a string, so it is evaluated in the page, where QeltWorkspace is a global that the
 * test's own types don't know.
 */
const show = (page: Page) => page.evaluate("QeltWorkspace.open('boosting', 'afk')");

/**
 * An empty layout leaves the workspace parameter without a value. The wait for the start button
 * matters: it is disabled while the game is off, so once it is enabled the page is ready for a
 * lobby.
 */
async function openLobby(page: Page, layout = ''): Promise<void> {
  await page.goto(`/desktop/renderer.html?host=pc&nosplash=1&workspace=${layout}`);
  await show(page);
  await expect(page.locator('#afkStart')).toBeEnabled();
}

/**
 * Reads once and doesn't retry, so the pool must have settled before the call. Where a change is
 * still on its way, toHaveValue is used instead.
 */
const poolOf = (page: Page) => page.locator('#afkCodes').inputValue();

test('5,000 codes are uploaded, a guest is served, and a wrong acknowledgement starts nothing', async ({
  page,
  simulator: { pc },
}) => {
  const codes = Array.from({ length: 5000 }, (_, at) => `@U${String(at).padStart(110, 'g')}`);
  await openLobby(page);
  await page.evaluate(`qeltAfkAppendLoot(${JSON.stringify(codes)})`);
  await page.getByRole('spinbutton', { name: 'Target character level' }).fill('60');
  // Holds for one transfer only, so the second start below goes through with the same list.
  pc.faults.set('afk.wrong-count', { times: 1 });
  await click(page, 'Start AFK Lobby');
  await expect(status(page)).toHaveText('AFK list transfer acknowledgement did not match. Start again.');
  // The exact list also shows that no lobby began: an afk_lobby_start would pass this filter and
  // stand as a fourth entry.
  const uploads = pc.log.actions.filter(({ action }) => action.startsWith('afk_'));
  expect(uploads.map(({ payload }) => payload.mode)).toEqual(['begin', 'append', 'cancel']);

  const ana = pc.game.players[1]!;
  // Taken before the second start, because the delivered items are those that come after this
  // count.
  const before = ana.backpack.length;
  await click(page, 'Start AFK Lobby');
  await page.getByLabel('Action password').fill(pc.game.password);
  await click(page, 'Authorize delivery');
  await expect(page.locator('#afkStop')).toBeEnabled();
  await expect(page.locator('#afkCodes')).toBeDisabled();
  // From here game time moves by skip alone, so 5,000 deliveries don't have to be waited for in
  // real time.
  pc.game.clock.speed = 0;
  pc.game.clock.skip(18_000);
  await show(page);
  await expect(page.locator('#afkLog')).toContainText('Ana: All selected boosts were sent.');
  expect(ana.level).toBe(60);
  // Comparing down to one boolean keeps thousands of codes out of a failure report. An empty slice
  // would pass as well, so the length check that follows is needed too.
  expect(ana.backpack.slice(before).every(({ serial }, at) => serial === codes[at])).toBe(true);
  expect(ana.backpack.length).toBe(before + 5000);
  expect(await barriers(page, '#afkLobbyPanel')).toEqual([]);

  await click(page, 'Stop AFK Lobby');
  await expect(status(page)).toHaveText('AFK lobby is off.');
  await page.reload();
  expect((await poolOf(page)) === codes.join('\n')).toBe(true);
});

test('items are handed over, and a lobby from the phone leaves the lists as they were', async ({
  page,
  simulator: { pc },
}) => {
  await openLobby(page, 'classic');
  const strip = page.locator('[data-afk-source="serials"]');
  // The second line is not accepted, and the good first line is then held back with it. Had it
  // been added, the pool would end up with three codes below instead of two.
  await page.locator('#boostSerialText').fill('@Ugr1\n7, 0, 1, 70| 2');
  await strip.getByRole('button', { name: 'Add to AFK loot pool' }).click();
  await expect(strip.getByRole('status')).toContainText('Nothing added.');
  await page.locator('#boostSerialText').fill('@Ugr1\n\n@Ugr1');
  await strip.getByRole('button', { name: 'Add to AFK loot pool' }).click();
  await strip.getByRole('button', { name: 'Review AFK list' }).click();
  await expect(page.locator('#afkCodes')).toBeFocused();
  await expect(page.locator('#afkCodes')).toBeInViewport();
  await expect(page.locator('.afk-item-handoff')).toHaveCount(5);

  // Goes to the game directly, past the page, as a phone would. While that lobby runs the page
  // shows its code, and its own two lines return when it stops.
  await pc.game.act('afk_lobby_start', { level: true, codes: '@Uphone' });
  await show(page);
  await expect(page.locator('#afkCodes')).toHaveValue('@Uphone');
  await strip.getByRole('button', { name: 'Add to guaranteed items' }).click();
  await expect(strip.getByRole('status')).toHaveText('Stop AFK Lobby before changing its loot list.');
  await click(page, 'Stop AFK Lobby');
  await expect(page.locator('#afkCodes')).toHaveValue('@Ugr1\n@Ugr1');
  await page.reload();
  expect(await poolOf(page)).toBe('@Ugr1\n@Ugr1');
  await expect(page.getByLabel('Send selected loot')).toBeChecked();
});

test('a start whose reply is lost is in doubt only until the game reports the lobby', async ({
  page,
  simulator: { pc },
}) => {
  await openLobby(page);
  // Stopped before the start, so that the lobby doesn't move on with game time while the page
  // finds out that it is running.
  pc.game.clock.speed = 0;
  pc.faults.set('game.afk_lobby_start.lost-reply', { times: 1 });
  await click(page, 'Start AFK Lobby');
  await expect(status(page)).toHaveText('Waiting for guests.');
});

test('the code for remote access is shown only while that is on', async ({ page }) => {
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await page.evaluate("QeltWorkspace.open('mobile-gateway')");
  await expect(page.locator('#remoteAfkQr')).toBeVisible();
  await click(page, 'Disable & revoke pairing');
  await expect(page.locator('#remoteAfkStatus')).toHaveText('Remote access is off.');
  // Being out of sight is not enough: a hidden element would still carry the code in the document.
  await expect(page.locator('#remoteAfkQr')).not.toHaveAttribute('src');
  await click(page, 'Enable remote AFK');
  await expect(page.locator('#remoteAfkQr')).toBeVisible();
});

test('items of the catalogue and of a backpack reach their lists', async ({ page, simulator: { pc } }) => {
  await openLobby(page);
  await page.evaluate("QeltWorkspace.open('bl4-codes')");
  // The page fills in the serial by itself, so the button is pressed only once there is one to
  // add.
  await expect(page.locator('#bl4Serial')).toHaveValue(/^@U/);
  await page.locator('#bl4AddGuaranteedAfkBtn').click();
  await expect(page.locator('#afkGuaranteedCodes')).toHaveValue(
    await page.locator('#bl4Serial').inputValue(),
  );

  await page.evaluate("QeltWorkspace.open('inventory')");
  await click(page, 'Refresh Inventory');
  await page.locator('#invBackpackGrid .inv-pick').first().click();
  await click(page, 'Add to AFK loot pool');
  // The whole text of the pool is looked for as one serial, so this fails too if more than one
  // item was added.
  expect(pc.game.host!.backpack.map(({ serial }) => serial)).toContain(await poolOf(page));
});

test('Saved Items reach the lists from their own page, and by folder from the lobby', async ({ page }) => {
  await storeItems(page, [
    { id: 'a', name: 'Pump', group: 'Weapons / Shotguns', serial: '@Ugr1' },
    { id: 'b', name: 'Rifle', group: 'Weapons', serial: '@Ugr2' },
    { id: 'c', name: 'Shield', group: 'Gear', serial: '@Ugr3' },
    { id: 'd', name: 'Wreck', group: 'Old', serial: '@Ugr4' },
  ]);
  await openLobby(page);
  await page.getByText('Loot from bookmarks or item codes').click();
  // Chosen while the folder still exists, so that the page is left with a choice whose items are
  // gone by the time of the click.
  await page.locator('#afkBookmarkFolder').selectOption('Old');
  // Another window deletes it.
  const bookmarks = (await storedItems(page)).filter(({ group }) => group !== 'Old');
  await page.evaluate(
    (left) => window.qelt!.saveSerialBookmarks!({ version: 1, bookmarks: left, folders: [] }),
    bookmarks,
  );
  await click(page, 'Add Local Folder to Loot Pool');
  await expect(page.locator('#afkBookmarkNote')).toHaveText('Select an item first.');
  await page.locator('#afkBookmarkFolder').selectOption('Weapons');
  await click(page, 'Add Local Folder to Loot Pool');
  await page.locator('#afkBookmarks').selectOption('@Ugr1');
  await click(page, 'Add selected to guaranteed items');

  await page.evaluate("QeltWorkspace.open('serial-tools', 'saved')");
  await page.locator('#bookmarkSearch').fill('Shield');
  await page.locator('#bookmarkSelectAllBtn').click();
  await click(page, 'Add to guaranteed items');
  await click(page, 'Review AFK list');
  await expect(page.locator('#afkGuaranteedCodes')).toBeFocused();
  await expect(page.locator('#afkGuaranteedCodes')).toHaveValue('@Ugr1\n@Ugr3');
  expect((await poolOf(page)).split('\n').sort()).toEqual(['@Ugr1', '@Ugr2']);
});

test('a start that waits in the game says so, a broken line is soon forgotten, and a game that ends frees the lists', async ({
  page,
  simulator: { pc },
}) => {
  await openLobby(page);
  pc.faults.set('game.afk_lobby_start.queued', { value: 3000, times: 1 });
  await click(page, 'Start AFK Lobby');
  await expect(status(page)).toHaveText('Queued until the game has time.');
  // A start in the queue already counts: it can't be sent again, but it can be called off.
  await expect(page.locator('#afkStart')).toBeDisabled();
  await expect(page.locator('#afkStop')).toBeEnabled();
  pc.game.clock.speed = 0;
  pc.faults.set('game.shift_overlay_control.lost-reply', { times: 1 });
  await click(page, 'Close SHiFT / restore controls');
  await expect(status(page)).toContainText('may still arrive');
  // The doubt about the lost reply runs out with game time, while the lobby goes on and keeps the
  // lists locked.
  pc.game.clock.skip(60_000);
  await expect(status(page)).not.toContainText('may still arrive');
  await expect(page.locator('#afkCodes')).toBeDisabled();
  // Without a game no lobby can hold the lists, so they open for editing, but there is nothing to
  // start one in.
  pc.faults.set('game.off', {});
  await expect(page.locator('#afkCodes')).toBeEnabled();
  await expect(page.locator('#afkStart')).toBeDisabled();
});
