/*
 * Follows BL4 codes through the desktop catalogue: searching, validating, bookmarking, delivering
 * to players and submitting a code. Each test opens the catalogue through one helper, acts on the
 * page as a user would, and then compares what the page says with the backpacks in the simulator,
 * where a delivery shows its real effect. Replies of the host are replaced, delayed or refused
 * through the simulator's faults, which have to be set before the step that asks for them. Several
 * tests are about timing: a question, a status or a refresh arrives while the user is doing
 * something else.
 */
import type { Page } from '@playwright/test';
import { describeSerial } from '../simulator/game/items';
import { sampleItem } from '../simulator/sample_data/item_codes';
import { Random } from '../simulator/sample_data/random';
import { barriers } from './barriers';
import { click } from './buttons';
import { cutOffLabels } from './cut_off';
import { openItems, storedItems } from './desktop_saved_items';
import { expect, test } from './fixtures';
import { showIn } from './in_language';

const cards = (page: Page) => page.locator('.bl4-code-card');
const deliveryLine = (page: Page) => page.locator('#bl4DeliveryStatus');

/**
 * Waits for the count of codes, since before that the list may still be loading and a card picked
 * by its position could change.
 */
async function openCatalogue(page: Page): Promise<void> {
  await openItems(page, 'Item Catalog');
  await expect(page.locator('#bl4Status')).toContainText('unique local BL4 code(s)');
}

test('an item is found, kept, found again after a restart, delivered and seen in the inventory', async ({
  page,
  simulator: { pc },
}) => {
  await openCatalogue(page);
  await page.locator('#bl4SearchInput').fill('shotgun');
  await page.keyboard.press('Enter');
  const card = cards(page).first();
  await card.locator('.item-tile-title').click();
  await expect(card.locator('.bl4-code-meta')).toContainText('Shotgun | ');
  await expect(card.locator('.bl4-item-card img')).toBeVisible();
  // The box first holds a placeholder or nothing. The check waits until its text is neither empty
  // nor begins with one of the two known openings.
  await expect(page.locator('#bl4Breakdown')).not.toHaveValue(/^(Generating|Parts breakdown|$)/);
  // Serial and name are taken down now, because the reload below clears the page and they are
  // needed to recognise the item in the bookmarks, the backpack and the inventory.
  const serial = await page.locator('#bl4Serial').inputValue();
  const name = await card.locator('.item-tile-title').innerText();
  await click(page, 'Validate Selected Code');
  await expect(deliveryLine(page)).toContainText('Confirmed');
  await expect(card.locator('.bl4-code-verdict')).not.toHaveText('Unchecked');
  await click(page, 'Bookmark This');
  await expect(page.locator('#bl4Status')).toContainText('1 added, 0 updated.');
  expect(await barriers(page, '#tab-bl4-codes')).toEqual([]);
  await page.locator('#appFinderInput').fill('Save Selected to Bookmarks');
  await page.keyboard.press('Enter');
  const place = (id: string) => page.locator(id).boundingBox();
  // The finder scrolls to the button, which takes a moment, so the position is polled until the
  // button is near the top of the window.
  await expect.poll(async () => (await place('#bl4ImportSelectedBtn'))!.y).toBeLessThan(150);
  const status = (await place('#bl4Status'))!;
  // The button's upper edge has to lie below the lower edge of the status, or the status would
  // cover what the finder has just led to.
  expect((await place('#bl4ImportSelectedBtn'))!.y).toBeGreaterThan(status.y + status.height);

  // After a reload the bookmark can come from storage alone, no longer from the page's memory.
  await page.reload();
  await openItems(page, 'Saved Items & Community');
  expect(await storedItems(page)).toMatchObject([{ serial, group: 'Shotgun' }]);
  await page.locator('.bookmark-row .item-tile-title').click();
  await click(page, 'Send selected items');
  await click(page, 'Send items');
  // Delivery goes on after the click has returned, so the end of the backpack is polled instead of
  // read once.
  await expect.poll(() => pc.game.party[0]!.backpack.at(-1)?.serial).toBe(serial);

  await page.getByRole('navigation', { name: 'Main workspaces' }).getByText('Inventory & Bank').click();
  await click(page, 'Refresh Inventory');
  await expect(page.locator('#invBackpackGrid .inv-item-name').first()).toHaveText(name);
});

test('a code is found by its creator’s name and type, also once the game has told its own', async ({
  page,
  simulator: { pc },
}) => {
  const { serial } = sampleItem(new Random(7));
  const entries = [{ id: 'a', name: 'Grandpa', type: 'Repkit', serial, listing: 'Vuzed' }];
  const card = { meta_ok: true, display_name: 'Hot Kickballer', stat_prefix: 'Hot', item_type: 'Shotgun' };
  // The entry carries the creator's words, Grandpa and Repkit, while the card resolved for the
  // same serial says Hot Kickballer and Shotgun. Both replies must be in place before the
  // catalogue is opened.
  pc.faults.set('host.loadBl4Catalog.with', { value: { entries } });
  pc.faults.set('host.serialCardResolve.with', { value: { cards: [{ ok: true, card }] } });
  await openCatalogue(page);
  // Waiting for the resolved title makes sure that the searches run after the game's name has
  // replaced the creator's on the card.
  await expect(cards(page).locator('.item-tile-title')).toHaveText('Hot Kickballer');
  await page.locator('#bl4TypeFilter').selectOption('Repkit');
  // The first query matches the creator's entry and the second the resolved card. The filter stays
  // on Repkit for both, so the creator's type must go on counting although the card says Shotgun.
  for (const query of ['grandpa repkit', 'kickballer shotgun']) {
    await page.locator('#bl4SearchInput').fill(query);
    await page.keyboard.press('Enter');
    await expect(page.locator('#bl4Count')).toContainText('1 match filters');
  }
});

test('a delivery reaches the player whom its question named, whoever is named since', async ({
  page,
  simulator: { pc },
}) => {
  const counts = () => pc.game.party.map(({ backpack }) => backpack.length);
  const before = counts();
  // Takes the option's value, such as "1|Ana", and cuts off the first two characters to look for
  // "Ana" in the summary. Waiting for it ensures that the choice has taken effect before the next
  // step.
  const name = async (player: string) => {
    await page.locator('#bl4TargetSelect').selectOption(player);
    await expect(page.locator('#bl4TargetSummary')).toHaveText(
      new RegExp(`Named player: .*${player.slice(2)}`),
    );
  };
  await openCatalogue(page);
  // A click on the first card and a Shift-click on the third select three cards. Unticking the
  // middle one leaves two, and with 3 copies each that makes 6 serials.
  await cards(page).nth(0).locator('.item-tile-title').click();
  await cards(page)
    .nth(2)
    .locator('.item-tile-title')
    .click({ modifiers: ['Shift'] });
  await cards(page).nth(1).getByRole('checkbox').uncheck();
  await page.locator('#bl4SerialCopies').fill('3');
  await page.locator('#bl4OverrideLevel').selectOption('Yes');
  await page.locator('#bl4DeliveryLevel').fill('12');
  await name('1|Ana');
  await page.locator('[data-bl4-send-mode="selected"]').click();
  await expect(page.locator('#bl4InlineConfirmMessage')).toHaveText(
    'Deliver 2 selected BL4 codes to 1|Ana? Copies: 3 each → 6 total serials.',
  );
  // The target changes while the question still stands. The confirmation must go by the name in
  // the question, Ana, and not by the one in the list, Rook.
  await name('3|Rook');
  await click(page, 'Confirm');
  await expect(deliveryLine(page)).toHaveText('Delivery accepted: 6 item(s) on their way to Ana.');
  await expect(page.locator('#bl4SearchInput')).toBeFocused();
  // Comparing the whole party shows both that Ana received 6 and that nobody else's backpack
  // changed.
  await expect.poll(counts).toEqual([before[0], before[1]! + 6, ...before.slice(2)]);
  // The last item delivered is decoded to see that the level chosen above went into the serial
  // itself.
  expect(describeSerial(pc.game.party[1]!.backpack.at(-1)!.serial)?.level).toBe(12);

  await page.setViewportSize({ width: 1024, height: 768 });
  await showIn(page, 'de');
  expect(await cutOffLabels(page, '#tab-bl4-codes')).toEqual([]);
});

test('a question that comes after a wait is answered by nothing that was meant for something else', async ({
  page,
  simulator: { pc },
}) => {
  const items = () => pc.game.party.map(({ backpack }) => backpack.length);
  const before = items();
  const question = page.locator('#bl4InlineConfirmMessage');
  await openCatalogue(page);
  await cards(page).first().getByRole('checkbox').check();
  const everybody = page.locator('[data-bl4-send-mode="all"]');
  // The second half of a double click must not answer the question that the first half has raised,
  // so the question has to be there still.
  await everybody.dblclick();
  await expect(question).toContainText('to all players?');
  await click(page, 'Cancel');

  await page.locator('#bl4OverrideLevel').selectOption('Yes');
  // The check answers after 700 ms, while the eight typed characters take about 1200 ms. The
  // question therefore comes up in the middle of the typing, and neither the letters nor the
  // spaces may go to its buttons.
  pc.faults.set('host.serialDecodeCheck.delay', { value: 700 });
  await everybody.click();
  await page.locator('#bl4SearchInput').click();
  await page.keyboard.type('e mag of', { delay: 150 });
  await expect(question).toBeVisible();
  await expect(page.locator('#bl4SearchInput')).toHaveValue('e mag of');
  await click(page, 'Cancel');

  // The place of the neighbouring button is measured before the question appears, as the layout
  // may shift then. The clicks below go to fixed points at that place, whatever lies there by the
  // time they land.
  const { x, y } = (await page.locator('[data-bl4-send-mode="local"]').boundingBox())!;
  pc.faults.set('host.serialDecodeCheck.delay', { value: 1200 });
  await everybody.click();
  await question.waitFor();
  for (const down of [5, 30, 55]) await page.mouse.click(x + 20, y + down);
  await page.keyboard.press('Enter');
  await expect(question).toBeVisible();
  // Unchanged counts show that neither the clicks nor the Enter key has set off a delivery.
  expect(items()).toEqual(before);
});

test('neither a status nor a refresh disturbs the search and the filters', async ({
  page,
  simulator: { pc },
}) => {
  await openCatalogue(page);
  await page.locator('#bl4RarityFilter').selectOption('Legendary');
  await click(page, 'Refresh RYX');
  await expect(page.locator('#bl4Status')).toContainText('Refreshed');
  await expect(page.locator('#bl4RarityFilter')).toHaveValue('Legendary');
  const search = page.locator('#bl4SearchInput');
  await search.fill('legend');
  await search.press('Enter');
  // Part of the text is marked, from 2 to 4, because a redrawn box could keep its value and still
  // lose the selection.
  await search.evaluate((box: HTMLInputElement) => box.setSelectionRange(2, 4));
  // A handle holds on to this very node, while a locator would quietly find a replacement. It
  // shows below whether the card was kept or drawn anew.
  const card = await cards(page).first().elementHandle();
  pc.faults.set('party.left', {});
  // The event is sent straight to the button, as a real click would take the focus from the search
  // box, and that focus is what gets checked.
  await page.locator('#statusBtn').dispatchEvent('click');
  // The changed number of options proves that the new party has been drawn. Checked earlier, the
  // focus and selection would prove nothing.
  await expect(page.locator('#bl4TargetSelect option')).toHaveCount(4);
  await expect(search).toBeFocused();
  expect(await search.evaluate((box: HTMLInputElement) => [box.selectionStart, box.selectionEnd])).toEqual([
    2, 4,
  ]);
  expect(await card!.evaluate((node) => node.isConnected)).toBe(true);

  pc.faults.set('host.refreshDataCatalogs.with', { value: { soft: true, message: '2 files are old.' } });
  await click(page, 'Refresh Catalogs');
  // The button is enabled again once the refresh has ended, so the message read next belongs to
  // its outcome.
  await expect(page.locator('#bl4RefreshCatalogsBtn')).toBeEnabled();
  await expect(page.locator('#bl4Status.warning')).toHaveText('2 files are old.');

  // A refused load must show the host's own words as an error, in contrast to the soft reply
  // above, which gives a warning.
  pc.faults.set('host.loadBl4Catalog.refuse', { value: 'The file is damaged.' });
  await click(page, 'Refresh Catalogs');
  await expect(page.locator('#bl4RefreshCatalogsBtn')).toBeEnabled();
  await expect(page.locator('#bl4Status.bad')).toHaveText('The file is damaged.');
});

test('a pasted code fills the submission, keeps what was typed, and is sent with its card', async ({
  page,
  simulator: { pc },
}) => {
  pc.faults.set('host.submitRyxCode.with', { value: { editUrl: `${pc.url}simulator/` } });
  const item = sampleItem(new Random(4242));
  const line = page.locator('#ryxSubmitStatus');
  await openCatalogue(page);
  await click(page, 'Submit Your Code to RYX');
  await page.locator('#ryxSubmitName').fill('My own name');
  // Somebody looks something up.
  await page.locator('#ryxSubmitCloseBtn').click();
  await click(page, 'Submit Your Code to RYX');
  // The name typed before the dialog was closed is missing from the list of required fields, which
  // shows that closing has kept it.
  await click(page, 'Submit to server');
  await expect(line).toHaveText(
    'Required before submission: listing, creator, base85 or deserialized, image.',
  );
  // Pasting a code fills the empty fields and leaves the typed name alone.
  await page.locator('#ryxSubmitBase85').fill(item.serial);
  await expect(line).toContainText('Item card generated. Auto-filled name, category, type, rarity.');
  await expect(page.locator('#ryxSubmitName')).toHaveValue('My own name');
  await expect(page.locator('#ryxSubmitDeserialized')).toHaveValue(item.line);
  await expect(page.locator('#ryxSubmitShotStatus')).toHaveText('Screenshot: generated item card.');
  expect(await barriers(page, '#ryxSubmitModal')).toEqual([]);

  await page
    .locator('#ryxSubmitImage')
    .setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('x') });
  // Asking for a card by button is a clear wish, so here the item's name does replace the typed
  // one. The picture chosen just before stays, as the result further down still names a.png.
  await click(page, 'Generate item card');
  await expect(page.locator('#ryxSubmitName')).toHaveValue(item.name);
  await expect(line).toContainText('Item card generated.');
  await page.locator('#ryxSubmitListing').selectOption('Vuzed');
  await page.locator('#ryxSubmitCreator').fill('Nova');
  await click(page, 'Submit to server');
  await expect(line).toContainText('Submitted to RYX Pending for developer review. Edit URL:');
  await expect(page.locator('#ryxSubmitResult')).toContainText('Image sent: a.png');
  await page.locator('#ryxSubmitCloseBtn').click();
  await click(page, 'Submit Your Code to RYX');
  // After a successful submission the form opens empty, unlike after a mere close.
  await expect(page.locator('#ryxSubmitName')).toHaveValue('');
});
