/*
 * Tests the desktop inventory against the simulated party: reading a backpack, picking items,
 * giving copies to another player and handing codes to the other tools. Two helpers do the common
 * part, one opening the page and the other choosing a player and reading the backpack. Players are
 * known on the page by seat number and name, and seats shift when someone leaves, so much of the
 * checking is about who ends up with the items. Answers that are late, refused or absent are
 * arranged in the simulator, and its backpacks tell whether anything was really given.
 */
import type { Page } from '@playwright/test';
import { barriers } from './barriers';
import { button, click } from './buttons';
import { cutOffLabels } from './cut_off';
import { expect, test } from './fixtures';
import { showIn } from './in_language';

const tiles = (page: Page) => page.locator('#invBackpackGrid .inv-item-card');

/**
 * The layout goes into the address as it is. Left out, the parameter is empty; the tests that use
 * the classic tabs pass "classic".
 */
async function openInventory(page: Page, layout = ''): Promise<void> {
  await page.goto(`/desktop/renderer.html?host=pc&nosplash=1&workspace=${layout}`);
  await page.evaluate("QeltWorkspace.open('inventory')");
}

/**
 * The name has to be confirmed before the refresh, which would otherwise read whoever was named
 * before. The second wait makes sure that the reading is done when this returns.
 */
async function read(page: Page, player: string): Promise<void> {
  await page.getByLabel('Party player').selectOption(player);
  await expect(page.locator('#invStatus')).toContainText('Named player');
  await click(page, 'Refresh Inventory');
  await expect(page.locator('#invStatus')).toContainText('in the backpack');
}

test('items are found in one backpack, and copies given to another player', async ({
  page,
  simulator: { pc },
}) => {
  await openInventory(page);
  await read(page, '3 | Rook');
  // Rook's 120 items fill a page of 72 and leave 48 for the second.
  await expect(tiles(page)).toHaveCount(72);
  await click(page, 'Next');
  await expect(tiles(page)).toHaveCount(48);
  await click(page, 'Shields');
  // The filter is set while page 2 is open. The view must go back to page 1, as the shorter list
  // has no second one.
  await expect(page.locator('#invPageLabel')).toHaveText('Page 1 / 1');
  await expect(tiles(page).last().getByRole('img')).toBeVisible();

  await tiles(page).nth(0).getByRole('img').click();
  await tiles(page)
    .nth(1)
    .locator('.inv-pick')
    .click({ modifiers: ['Shift'] });
  await expect(page.locator('#invDetailTitle')).toHaveText('2 items selected');
  expect(await barriers(page, '#tab-inventory')).toEqual([]);
  // The pane shows the item that was just let go, and must not pass it off as the one to be sent.
  const toggleSecond = () =>
    tiles(page)
      .nth(1)
      .locator('.inv-pick')
      .click({ modifiers: ['ControlOrMeta'] });
  await toggleSecond();
  await expect(page.locator('#invDetailTitle')).toHaveText('1 selected');
  await toggleSecond();

  // Picks seats 1 and 3 of the party, the one who receives and the one whose items are copied.
  const [, receiver, , owner] = pc.game.party;
  const before = receiver!.backpack.length;
  await page.locator('#invGiveTargetSelect').selectOption(`1|${receiver!.name}`);
  await page.getByRole('spinbutton', { name: 'Multiplier' }).fill('3');
  // A player whom the game does not confirm gets nothing, and neither does the one named before.
  pc.faults.set('game.give_serial_selected.refuse', { value: 'Still loading.', times: 1 });
  await click(page, 'Send to Game');
  await expect(page.locator('#invStatus')).toHaveText('Still loading.');
  // The first send was refused and gave nothing. This double click may count once: 2 items with 3
  // copies make 6, whereas two deliveries would have made 12.
  await button(page, 'Send to Game').dblclick();
  await expect(page.locator('#invStatus')).toHaveClass(/ok/);

  await read(page, `1 | ${receiver!.name}`);
  await expect(page.locator('#invBackpackCount')).toContainText(`/ ${before + 6} backpack`);
  // The selection belonged to Rook's backpack, so the pane closes when another player's is read.
  await expect(page.locator('#invDetail')).toBeHidden();
  // The owner still has 120 items, because giving hands out copies and takes nothing away.
  expect(owner!.backpack).toHaveLength(120);

  await tiles(page).first().locator('.inv-pick').click();
  await page.setViewportSize({ width: 1024, height: 768 });
  await showIn(page, 'de');
  expect(await cutOffLabels(page, '#tab-inventory')).toEqual([]);
  await expect(page.locator('.inv-slot-label').first()).toHaveText('Waffe 1');
});

test('who was chosen to get items gets them after an absence, and nobody does in his place', async ({
  page,
  simulator: { pc },
}) => {
  const { game, faults } = pc;
  const [, ana, zoe, rook] = game.players;
  // Counts by the player objects taken above and not by seat, so the figures stay comparable while
  // people leave and return.
  const items = () => [ana, zoe, rook].map((player) => player!.backpack.length);
  const receiver = page.locator('#invGiveTargetSelect');
  await openInventory(page);
  await read(page, '3 | Rook');
  await tiles(page).first().locator('.inv-pick').click();
  await receiver.selectOption('1 | Ana');
  const before = items();

  // The status can't be read for a moment, and then Ana is gone.
  faults.set('game.off', {});
  // The empty list must have reached the page before Ana leaves, so that her choice is put to the
  // test by both events in turn.
  await expect(receiver).toHaveText('No players loaded');
  game.seat(ana!, false);
  faults.clear();
  await expect(receiver).toContainText('Rook');
  // Somebody else has moved up to seat 1. The choice must become empty instead of passing to
  // whoever sits there now.
  await expect(receiver).toHaveValue('');
  await click(page, 'Send to Game');
  await expect(page.locator('#invStatus')).toContainText('Pick a Give-to player');

  game.seat(ana!, true);
  // Ana comes back at seat 3, and Rook, who was read from seat 3, now has seat 2. Both choices
  // have to follow the name and take the new number.
  await expect(receiver).toHaveValue('3|Ana');
  await expect(page.getByLabel('Party player')).toHaveValue('2|Rook');
  await click(page, 'Send to Game');
  await expect.poll(items).toEqual([before[0]! + 1, before[1], before[2]]);
});

test('the player who was chosen last is shown, and pasted codes stay beside those from the inventory', async ({
  page,
  simulator: { pc },
}) => {
  await openInventory(page, 'classic');
  // Holds back the first reading by a second, a single time, so that Ana's answer arrives after
  // Rook's.
  pc.faults.set('game.read_inventory.delay', { value: 1000, times: 1 });
  for (const player of ['1 | Ana', '3 | Rook']) {
    await page.getByLabel('Party player').selectOption(player);
    await expect(page.locator('#invStatus')).toContainText('Named player');
    await click(page, 'Refresh Inventory');
  }
  await expect(page.locator('#invBackpackCount')).toContainText('120 backpack');
  await expect.poll(() => pc.faults.active.size).toBe(0);
  // Gives the delayed answer time to come in. Checked sooner, the name would be right even if a
  // late reading could overwrite it.
  await page.waitForTimeout(1000);
  await expect(page.locator('#invReading')).toHaveText('Rook');

  const give = page.locator('#boostSerialText');
  await page.evaluate("switchTab('boosting')");
  await give.fill('@Umine');
  await page.evaluate("switchTab('inventory')");
  await tiles(page).first().locator('.inv-pick').click();
  // Opening the editor with a selected item must leave the pasted code in the other tool
  // untouched.
  await click(page, 'Open Dorv Editor');
  await expect(give).toHaveValue('@Umine');
  await page.evaluate("switchTab('inventory')");
  await click(page, 'Open in Give Items by Serial');
  // The picked serial is added on a line of its own below the pasted one. The first tile
  // corresponds to the last item in the backpack, hence at(-1).
  await expect(give).toHaveValue(`@Umine\n${pc.game.party[3]!.backpack.at(-1)!.serial}`);
});

test('the last reading is there without the game, and its items open in the other tools', async ({
  page,
  simulator: { pc },
}) => {
  await openInventory(page, 'classic');
  // Listens for the save before the reading that causes it. It is awaited before the game goes
  // off, so the page opened next has a stored reading to show.
  const stored = page.waitForResponse((reply) =>
    /saveInventorySnapshot/.test(reply.request().postData() ?? ''),
  );
  await read(page, '0 | Nova');
  await stored;
  pc.faults.set('game.off', {});
  await openInventory(page, 'classic');
  await expect(page.locator('#invReading')).toContainText('Saved inventory — Nova');
  await click(page, 'Refresh Inventory');
  // A refresh that fails must leave the six saved items in place.
  await expect(tiles(page)).toHaveCount(6);

  const { serial } = pc.game.party[0]!.backpack.at(-1)!;
  await tiles(page).first().locator('.inv-pick').press('Enter');
  // The browser denies reading the clipboard without this permission, and the check below needs it
  // to compare the copied serial.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await click(page, 'Open Dorv Editor');
  await expect(page.locator('#invStatus')).toContainText('Serial ready');
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(serial);
  await page.evaluate("QeltWorkspace.open('inventory')");
  await click(page, 'Open in Serial Tools');
  await expect(page.getByLabel('@U Serialized Output')).toHaveValue(serial);
  await expect(page.getByLabel('Deserialized Output')).toHaveValue(/^\d+, 0, 1, /);
  // One real serial and one line of nonsense: both count as checked, so the total is 2.
  await page.getByLabel('Bulk validator input').fill(`${serial}\nnonsense`);
  await click(page, 'Validate Bulk');
  await expect(page.locator('#validatorStatus')).toContainText('2 checked');
  expect(await barriers(page, '#tab-serial-tools')).toEqual([]);
});
