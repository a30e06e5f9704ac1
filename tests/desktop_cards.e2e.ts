/*
 * Drives the desktop page in a browser and checks how item cards are drawn, enlarged and replaced
 * when a picture can't be had. The simulator behind the page supplies a party with gear, and its
 * switches take the game or a host function away while the page is open. Cards are reached in
 * three ways: by pasting codes into the bulk validator, by opening the inventory, and from stored
 * items. The switches and network routes are set before the step that depends on them, since the
 * page asks as soon as it loads or is refreshed.
 */
import { createHash } from 'node:crypto';
import type { Locator, Page } from '@playwright/test';
import { encodeSerial } from '../simulator/services/serial_format';
import type { Simulator } from '../simulator/simulator';
import { barriers } from './barriers';
import { openItems, storeItems } from './desktop_saved_items';
import { expect, test } from './fixtures';

/**
 * Relies on the first party member having something equipped. The assertions vanish at run time,
 * so an empty party or slot would throw here.
 */
const gunOf = ({ pc }: Simulator) => pc.game.party[0]!.equipped[0]!.serial;

/** Pastes codes into the validator and opens their cards. */
async function showCards(page: Page, codes: string[]): Promise<Locator> {
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await page.evaluate("QeltWorkspace.open('serial-tools', 'validate')");
  await page.getByLabel('Bulk validator input').fill(codes.join('\n'));
  const strip = page.locator('[data-serial-preview-for="validatorBulkInput"]');
  await strip.getByText('Item cards').click();
  return strip;
}

test("the game's card changes its layout and opens large", async ({ page, simulator }) => {
  // Three lines go in, but two are the same serial and one is no serial at all, so a single card
  // is expected.
  const strip = await showCards(page, [gunOf(simulator), 'word', gunOf(simulator)]);
  await expect(strip).toContainText('Item cards (1)');
  await expect(strip).toContainText('Game card · standalone stats · expanded layout');
  await strip.getByText('Compact layout').click();
  await expect(strip.getByRole('button', { name: 'Expanded layout' })).toBeVisible();
  await expect(strip.getByRole('img')).toHaveCount(1);

  await strip.getByRole('img').hover();
  await expect(page.locator('.item-card-popout')).toContainText('Preview');
  await strip.getByText('View card').click();
  await page.getByLabel('Card zoom').fill('150');
  await expect(page.getByRole('dialog')).toContainText('150%');
  expect(await barriers(page, '.item-card-popout')).toEqual([]);
  await page.keyboard.press('Escape');
  await expect(page.locator('.item-card-popout')).toHaveCount(0);
  // Closing with Escape must hand the focus back to the button that opened the card, or a keyboard
  // user would lose their place.
  await expect(strip.getByText('View card')).toBeFocused();
});

test('cards near the view show their items without the game, and get their pictures when it starts', async ({
  page,
  simulator,
}) => {
  // Switched off before the page loads, so that the first drawing of the cards has to do without
  // the game.
  simulator.pc.faults.set('game.off', {});
  // The 44 codes differ in one number, so none is dropped as a duplicate. With the gun that makes
  // 45 cards: 40 at first, and the remaining 5 after "Show more cards".
  const others = Array.from({ length: 44 }, (_, at) => encodeSerial(`3, 0, 1, 50| 2, ${at}|| {1}|`));
  const strip = await showCards(page, [gunOf(simulator), ...others]);
  const tiles = strip.locator('.saved-item-card');
  await expect(tiles.first()).toContainText(/Lvl \d+.*DPS.*Open a supported BL4 game session/);
  await expect(tiles.first()).not.toHaveAttribute('data-rarity', 'unknown');
  await expect(tiles).toHaveCount(40);
  // The fortieth card lies far down the list and has not been near the view, so it still waits
  // with its placeholder.
  await expect(tiles.last()).toHaveText('Loading item card…');
  expect(await barriers(page, '#tab-serial-tools')).toEqual([]);
  await strip.getByText('Show more cards').click();
  await expect(tiles).toHaveCount(45);
  await expect(strip.getByText('Show more cards')).toBeHidden();

  // The page must have noticed the absence before the game returns. Otherwise the pictures below
  // would not show that it reacts to a start.
  await expect(page.locator('#gameStateLine')).toHaveClass(/bad/);
  simulator.pc.faults.clear();
  await page.locator('#statusBtn').dispatchEvent('click');
  await expect(tiles.first()).toHaveText(/^Game card · standalone stats/);
  await expect(tiles.first().getByRole('img')).toHaveCount(1);
});

for (const pageAnswers of [true, false])
  test(`a host without game cards, whose card page ${pageAnswers ? 'draws' : 'is silent'}`, async ({
    page,
    simulator: { pc },
  }) => {
    pc.faults.set('host.nativeItemPreview.absent', {});
    if (!pageAnswers) await page.route('**/simulator/card.html', (route) => route.abort());
    await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
    await page.evaluate("QeltWorkspace.open('inventory')");
    await page.getByLabel('Party player').selectOption('0 | Nova');
    await page.locator('#invRefreshBtn').click();
    const card = page.locator('#invEquippedGrid .bl4-item-card').first();
    const drawn = pageAnswers ? card.locator('iframe[data-rendered]').contentFrame() : card;
    await expect(drawn.getByText('DPS')).toBeVisible();
    await expect(card.locator('.bl4-card-stand-in')).toBeVisible({ visible: !pageAnswers });
  });

test('a screenshot shows for its own serial only, and one that never comes gives way', async ({
  page,
  simulator,
}) => {
  const serial = gunOf(simulator);
  const hash = createHash('sha256').update(serial).digest('hex');
  const item = (picture: string, image_serial_hash: string) => ({
    serial,
    image_url: `https://library.varnokit.example/images/${picture}`,
    image_serial_hash,
  });
  const body = '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="200"/>';
  await page.route('**/images/a', (route) => route.fulfill({ contentType: 'image/svg+xml', body }));
  // A handler that does nothing leaves the request open, so this picture neither arrives nor
  // fails.
  await page.route('**/images/b', () => {});
  await storeItems(page, [item('a', hash), item('a', hash.toUpperCase()), item('b', hash)]);
  // The clock is replaced before the items are opened, so that the timers which the cards start
  // can be moved on by hand.
  await page.clock.install();
  // Listening begins before the page is opened, as the request could otherwise pass unseen.
  const waiting = page.waitForRequest('**/images/b');
  await openItems(page, 'Saved Items & Community');
  const captions = page.locator('#bookmarkRows .item-card-caption');
  await waiting;
  await expect(captions).toContainText(['Community screenshot', 'Game card']);
  // Ten seconds go by at once on the page's clock, and the card whose picture is still pending
  // must have fallen back to the game card.
  await page.clock.fastForward(10_000);
  await expect(captions.last()).toContainText('Game card');
});
