/*
 * Plays a phone user in a real browser against a simulated PC and checks both ends: what the page
 * shows, and which serials land in the backpacks of the simulated party. Every test starts at the
 * root page and moves about with `goTo`; `connect` joins page and simulator, and the catalogue
 * test that needs no PC leaves it out. Deliveries are read through `newest`, which moves the game
 * clock on, so it belongs after the click that sends. Bookmarks live in the page's localStorage,
 * which some tests read or write directly and others check through a reload.
 */
import type { Page } from '@playwright/test';
import { OPEN_TO_PAGES } from '../simulator/http';
import type { Simulator } from '../simulator/simulator';
import { expect, test } from './fixtures';
import { connect, goTo } from './phone_page';

// `hasTouch` is needed for the `tap()` calls further down, which Playwright refuses in a context
// without touch.
test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

const codes = (page: Page) => page.locator('.code-row');
/**
 * Matches whatever dialog is open at the moment of use. Tests close or answer one dialog before
 * they cause the next, since two at once would make this locator ambiguous.
 */
const message = (page: Page) => page.getByRole('dialog');

/** The newest items in each player's backpack, once everything that is on its way has arrived. */
function newest({ pc: { game } }: Simulator, count: number): string[][] {
  // The clock has to move before the backpacks are read, or items still under way would be
  // missing. Each call skips another 60,000, also when `expect.poll` repeats it.
  game.clock.skip(60_000);
  game.status();
  // The outer list follows the order of the party, so `[2]` is the third player. A backpack with
  // fewer than `count` items gives what it has; a count of 0 would give the whole backpack,
  // because `slice(-0)` starts at the front.
  return game.party.map(({ backpack }) => backpack.slice(-count).map(({ serial }) => serial));
}

test.beforeEach(async ({ page }) => {
  await page.goto('/');
});

test('two codes found in the catalogue reach every backpack', async ({ page, simulator }) => {
  await connect(page, simulator);
  await goTo(page, 'Codes');
  const toAll = page.getByRole('button', { name: 'All Players' });
  await toAll.click();
  await expect(message(page)).toContainText('Select one or more codes first.');
  await page.keyboard.press('Enter');
  // Read after the dialog has been answered, so that it also shows that confirming the message
  // sends nothing.
  expect(simulator.pc.log.actions.map(({ action }) => action)).not.toContain('give_serial_all');

  // Names and serials come from the catalogue that is served, so the test holds no codes of its
  // own.
  const { entries } = await (await page.request.get('/Qeltmod_ryx_codes.json')).json();
  const [one, two] = entries;
  for (const { name, serial } of [one, two]) {
    // The search text joins the name with the last 12 characters of the serial, in capitals. A hit
    // therefore needs a search that looks at both fields and ignores case.
    await page.getByLabel('Search codes').fill(`${name} ${serial.slice(-12)}`.toUpperCase());
    await page.getByRole('checkbox', { name: `Select ${name}` }).check();
  }
  // The second search hides the first code, yet its tick still counts: 2 selected, 1 in view.
  await expect(page.getByText('2 selected · 1 filtered')).toBeVisible();
  await page.getByText('DELIVERY', { exact: true }).click();
  await page.getByRole('spinbutton', { name: 'Copies' }).fill('2');
  // The second click folds the section again, so the number of copies has to be readable from the
  // summary alone.
  await page.getByText('DELIVERY', { exact: true }).click();
  await expect(page.locator('.delivery summary')).toContainText('× 2');
  await toAll.click();
  // 2 codes × 2 copies = 4 items for each player.
  await expect(page.getByText(/^4 item\(s\) on their way/)).toBeVisible();
  const [line, card] = [
    await page.locator('#liveResult').boundingBox(),
    await page.locator('.delivery').boundingBox(),
  ];
  // Compares the lower edge of the result line with the upper edge of the delivery card.
  // `boundingBox()` gives null for an element that isn't visible, and the test then fails here.
  expect(line!.y + line!.height, 'the result covers no field').toBeLessThan(card!.y);

  // Copies repeat the whole selection, one-two-one-two, rather than doubling each code in turn.
  // The four equal lists stand for the four players.
  const sent = [one.serial, two.serial, one.serial, two.serial];
  expect(newest(simulator, 4)).toEqual([sent, sent, sent, sent]);
});

test('without a PC, codes are browsed, filtered and kept as bookmarks', async ({ page }) => {
  await goTo(page, 'Codes');
  await expect(page.getByRole('button', { name: 'All Players' })).toBeDisabled();
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByText('Page 2 of')).toBeVisible();
  await page.getByText('Filters').click();
  await page.getByRole('combobox', { name: 'Type' }).selectOption('Sniper');
  await page.getByRole('combobox', { name: 'Rarity' }).selectOption('Pearlescent');
  // Filtering from page 2 has to lead back to page 1. This wait also matters for the next line, as
  // `allTextContents()` reads the rows at once without waiting for the filtered list.
  await expect(page.getByText('Page 1 of 1 ·')).toBeVisible();
  for (const text of await codes(page).allTextContents()) expect(text).toMatch(/Sniper.*Pearl/);

  await page.getByRole('button', { name: 'Details of' }).first().click();
  const serial = await message(page).getByText('@U').textContent();
  await page.keyboard.press('Escape');

  await goTo(page, 'Marks');
  await page.getByRole('textbox', { name: 'Name' }).fill('Wall');
  // Two valid serials in one field must be refused, even when they are the same one twice.
  await page.getByLabel('Serial', { exact: true }).fill(`${serial} ${serial}`);
  await page.getByRole('button', { name: 'Save Local' }).click();
  await expect(message(page)).toContainText('Bookmark serial must be one valid @U serial.');
  await page.keyboard.press('Enter');
  await page.getByLabel('Serial', { exact: true }).fill(serial!);
  await page.getByRole('button', { name: 'Save Local' }).click();
  // After the reload the bookmark can come only from storage, not from the memory of the page.
  await page.reload();
  await goTo(page, 'Marks');
  await page.getByRole('button', { name: 'Wall' }).click();
  await expect(page.getByLabel('Serial', { exact: true })).toHaveValue(serial!);

  const many = Array.from({ length: 60 }, (_, at) => ({ id: `mobile-${at}`, name: `Item ${at}`, serial }));
  // Written past the page's own code, so the reload below is what makes the page take up the new
  // list.
  await page.evaluate((list) => localStorage.setItem('qelt.mobile.bookmarks.v1', list), JSON.stringify(many));
  await page.reload();
  await goTo(page, 'Marks');
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByText('Page 2 of 3')).toBeVisible();
  // With 25 rows to a page, 60 bookmarks make 3 pages: items 0–24, 25–49 and 50–59. The second one
  // opens with Item 25.
  await expect(page.locator('.bookmark-row').first()).toHaveText('Item 25');
  await page.getByRole('button', { name: 'Select All' }).click();
  // Select All reaches over all pages, not just the 25 rows in view.
  await expect(page.getByText('60 selected · 60 shown')).toBeVisible();
  await page.getByLabel('Search bookmarks').fill('item 7');
  // "item 7" is not part of "Item 17", and the list ends at Item 59, so one row is left. Its tick
  // has outlived the search.
  await expect(page.locator('.bookmark-row')).toHaveText('✓ Item 7');

  // A list that can't be read is set aside before anything is written over it.
  await page.evaluate("localStorage['qelt.mobile.bookmarks.v1'] = '[{'");
  await page.reload();
  await expect.poll(() => page.evaluate("localStorage['qelt.mobile.bookmarks.v1.damaged']")).toBe('[{');
});

test('bookmarks of the phone stay beside those pulled from the PC, and go to the named player', async ({
  page,
  simulator,
}) => {
  const item = (id: string, serial: string) => ({ id, name: id, group: '', serial });
  const savedItems = {
    version: 1,
    folders: [],
    bookmarks: [item('First', '@Ugone'), item('Two items', '@Uga @Ugb')],
  };
  const { pc } = simulator;
  // The PC has to hold its bookmarks before the phone connects, because the pull checked below
  // follows from connecting.
  await page.request.post('/simulator/host/call', {
    data: { method: 'saveSerialBookmarks', args: [savedItems] },
  });
  await goTo(page, 'Marks');
  await page.getByRole('textbox', { name: 'Serial', exact: true }).fill('@Ugslip');
  await page.getByRole('button', { name: 'Save Local' }).click();
  await connect(page, simulator);
  await goTo(page, 'Marks');
  await expect(page.getByText('Pulled 1 serial bookmark(s) from the desktop app.')).toBeVisible();
  await expect(page.locator('.bookmark-row')).toHaveText(['First · Default', 'Unnamed']);

  // Somebody else answers the next pull.
  for (const body of ['<html>Welcome, guest</html>', '{}']) {
    // The first body isn't JSON, the second is JSON without any bookmarks. Neither may pass for a
    // successful pull, nor cost the list its entries, which are sent further down.
    await page.route('**/mobile/bookmarks', (route) => route.fulfill({ body, headers: OPEN_TO_PAGES }));
    await page.getByRole('button', { name: 'Pull From Varnokit' }).click();
    await expect(message(page)).toContainText('Not confirmed');
    await page.keyboard.press('Enter');
  }
  // A corrected serial is the one that is sent.
  await page.getByRole('button', { name: 'Unnamed' }).click();
  await page.getByRole('textbox', { name: 'Serial', exact: true }).fill('@Ugmine');
  await page.getByRole('button', { name: 'Save Local' }).click();
  await message(page).getByRole('combobox').selectOption('Replace the code of this item');
  await message(page).getByRole('button', { name: 'Save' }).click();
  await page.getByRole('button', { name: 'Select All' }).click();
  await page.getByRole('combobox', { name: 'Target' }).selectOption('2 | Zoë K');
  await page.getByRole('button', { name: 'Named Player' }).click();
  await expect(page.getByText(/^2 item\(s\) on their way to Zoë K/)).toBeVisible();
  // Index 2 is the player picked as `2 | Zoë K`. The next line makes sure that nobody else got the
  // item.
  expect(newest(simulator, 2)[2]).toEqual(['@Ugone', '@Ugmine']);
  expect(pc.game.party.filter(({ backpack }) => backpack.at(-1)!.serial === '@Ugmine')).toHaveLength(1);
});

test('what is entered after a tap on a bookmark is another one, and what is sent', async ({
  page,
  simulator,
}) => {
  const rows = page.locator('.bookmark-row');
  const enter = async (name: string, serial: string) => {
    await page.getByRole('textbox', { name: 'Name' }).fill(name);
    await page.getByLabel('Serial', { exact: true }).fill(serial);
  };
  await connect(page, simulator);
  await goTo(page, 'Marks');
  await enter('Wall', '@Ugwall');
  await page.getByRole('button', { name: 'Save Local' }).click();
  await page.getByLabel('Search bookmarks').fill('wall');
  // A click needs exactly one match, so this also shows that the search left a single row.
  await rows.click();
  await enter('Tent', '@Ugtent');
  await page.getByRole('button', { name: 'Named Player' }).click();
  await expect(page.getByText(/^1 item\(s\) on their way/)).toBeVisible();
  expect(newest(simulator, 1)[0]).toEqual(['@Ugtent']);
  await page.getByRole('button', { name: 'Save Local' }).press('Enter');
  // Tent is saved by now but hidden, as the search still says "wall". Clearing the search shows
  // both, so Wall was not overwritten.
  await expect(rows).toHaveText(['Wall']);
  await page.getByLabel('Search bookmarks').fill('');
  await expect(rows).toHaveText(['Wall', 'Tent']);

  // What lost its tick is spared, though the form shows it.
  await page.getByRole('button', { name: 'Select All' }).click();
  // Takes the tick off Tent, the last row, after Select All had ticked both.
  await rows.last().click();
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(message(page)).toContainText('Wall');
  await message(page).getByRole('button', { name: 'Delete' }).click();
  await expect(rows).toHaveText(['Tent']);
  await page.reload();
  await expect(page.locator('#recentResult')).toHaveText('Deleted serial bookmark.');
});

test('each pasted code is a bookmark of its own, replaces none unasked, and only what is ticked is sent', async ({
  page,
  simulator,
}) => {
  const paste = async (serial: string) => {
    // The caret goes to the end first, so the text is added to what the field already holds, as a
    // paste would do. `insertText` sends no key presses, just the input.
    await page.getByLabel('Serial', { exact: true }).press('ControlOrMeta+End');
    await page.keyboard.insertText(serial);
  };
  const save = () => page.getByRole('button', { name: 'Save Local' }).click();
  const serials = () =>
    page.evaluate(() => {
      const list: { serial: string }[] = JSON.parse(localStorage['qelt.mobile.bookmarks.v1']);
      return list.map(({ serial }) => serial);
    });
  await connect(page, simulator);
  await goTo(page, 'Marks');
  await paste('@Ugone');
  await save();
  await page.locator('.bookmark-row').click();
  await goTo(page, 'Inv');
  await page.getByRole('button', { name: 'Backpack Only' }).click();
  await page.locator('#invRows button').first().click();
  await page.getByRole('button', { name: 'Bookmark', exact: true }).click();
  await expect.poll(async () => (await serials()).length).toBe(2);
  const [, item] = await serials();
  await goTo(page, 'Marks');
  await expect(page.locator('.bookmark-row.selected')).toHaveCount(0);
  await page.getByRole('button', { name: 'Named Player' }).click();
  await expect(page.getByText(/^1 item\(s\) on their way/)).toBeVisible();
  expect(newest(simulator, 1)[0]).toEqual([item]);

  // What is not saved yet stays in the form, and what is tapped is what is sent, also once that is saved.
  await page.locator('#bookmarkName').fill('Two');
  await page.locator('.bookmark-row').first().click();
  await paste('@Ugtwo');
  await page.locator('.bookmark-row').first().click();
  await expect(page.locator('#bookmarkStatus')).toContainText('The form keeps what is not saved yet.');
  await save();
  await expect(page.locator('#bookmarkStatus')).toHaveText('Saved serial bookmark: Two');
  await page.getByRole('button', { name: 'Named Player' }).click();
  await expect.poll(() => newest(simulator, 1)[0]).toEqual(['@Ugone']);
  await paste('@Ugthree');
  await save();
  await expect(page.getByLabel('Serial', { exact: true })).toHaveValue('');
  expect(await serials()).toEqual(['@Ugone', item, '@Ugtwo', '@Ugthree']);
  await page.locator('.bookmark-row').last().click();
  await page.getByLabel('Serial', { exact: true }).fill('@Ugfour');
  await save();
  await message(page).getByRole('button', { name: 'Save' }).click();
  await expect.poll(serials).toEqual(['@Ugone', item, '@Ugtwo', '@Ugthree', '@Ugfour']);

  const sender = page.locator('#boostSerial');
  await goTo(page, 'Boost');
  await sender.fill('@Ugunsent');
  await goTo(page, 'Marks');
  await page.locator('.bookmark-row').last().click();
  await page.getByRole('button', { name: 'Use in Boost Sender' }).click();
  // The bookmark goes on a line of its own below the unsent text, which must not be lost.
  await expect(sender).toHaveValue('@Ugunsent\n@Ugfour');
});

test('on a small phone, the way to the PC and what a search finds come into sight, in the Windows tools too', async ({
  page,
  simulator,
}) => {
  await page.setViewportSize({ width: 360, height: 640 });
  await goTo(page, 'Home');
  // `toBeInViewport` doesn't scroll, so the page itself has to bring the button into sight; a
  // ratio of 1 means all of it.
  await expect(page.getByRole('button', { name: 'Set up connection' })).toBeInViewport({ ratio: 1 });
  await connect(page, simulator);
  await goTo(page, 'Codes');
  await expect(codes(page).first()).toBeInViewport({ ratio: 1 });
  await page.getByLabel('Search codes').fill('sniper');
  await page.keyboard.press('Enter');
  await expect(codes(page).first()).toBeInViewport({ ratio: 1 });

  await goTo(page, 'Home');
  await page.getByRole('button', { name: 'Open all Windows tools' }).tap();
  const tools = page.frameLocator('#desktopToolsFrame');
  // Waits until the tools inside the frame have their data, before anything is typed there.
  await expect(tools.locator('#bridgeSummary')).toContainText('Players: 4');
  await tools.locator('#appFinderInput').fill('Item Catalog');
  await tools.getByRole('listbox', { name: 'Feature results' }).getByText('Item Catalog').first().tap();
  await tools.locator('#bl4SearchInput').fill('sniper');
  // Keys go to whatever has the focus, which `fill` has just put on the search field inside the
  // frame.
  await page.keyboard.press('Enter');
  // A card may be taller than what is left of the small screen, so 40% of it is enough, while the
  // button below has to be wholly visible.
  await expect(tools.locator('.bl4-code-card').first()).toBeInViewport({ ratio: 0.4 });
  await expect(tools.getByRole('button', { name: 'Spawn in' })).toBeInViewport({ ratio: 1 });
});
