/*
 * Drives the Modded Item Builder in a browser and checks the exact item line that comes out. The
 * tests start from a fresh page and pick, move, count and remove parts by mouse, keyboard, touch
 * or pasted code. Where the item matters, expectItem compares the output line and then decodes the
 * serial beside it, so the two outputs cannot drift apart unnoticed. Steps within a test build on
 * each other: an expected line holds the result of everything done before it.
 */
import type { Locator, Page } from '@playwright/test';
import { decodeSerial } from '../simulator/services/serial_format';
import { barriers } from './barriers';
import { cutOffInGerman, openBuilder } from './editor_builder_page';
import { expect, test } from './fixtures';

const tab = (page: Page) => page.locator('#item-editor-tab');
/**
 * Several elements may carry the same key while only one is shown, hence the visible filter. The
 * locator is looked up anew on each use, so it survives a redraw of the card.
 */
const slot = (page: Page, key: string) => tab(page).locator(`[data-mi-dep-filter="${key}"]:visible`);
const trigger = (card: Locator) => card.locator('.mi-slot-cand-dropdown-trigger');
/**
 * Without exact, a name also matches as part of a longer one, and a strict locator then fails on
 * two rows.
 */
const row = (page: Page, name: string) => tab(page).getByRole('group', { name, exact: true });

/**
 * Items started here begin with 18, 0, 1. Until a test sets them, the level is 70 and the seed 1,
 * which gives the start "18, 0, 1, 70| 2, 1||".
 */
async function openShotgun(page: Page): Promise<void> {
  await openBuilder(page, 'Modded Item Builder');
  await page.locator('#mi_simpleTypeSelect').selectOption('Shotgun');
  await page.locator('#mi_simpleManufacturerSelect').selectOption('Jakobs');
}

async function parse(page: Page, line: string): Promise<void> {
  await page.getByLabel('Paste Existing Item Code').fill(line);
  await page.getByRole('button', { name: 'Parse Code' }).click();
}

async function expectItem(page: Page, line: string): Promise<void> {
  await expect(page.locator('#mi_finalOutputString')).toHaveValue(line);
  await expect(page.locator('#mi_finalOutputBase85')).toHaveValue(/^@Ug/);
  expect(decodeSerial(await page.locator('#mi_finalOutputBase85').inputValue())).toBe(line);
}

test('an item is built with the mouse, and its serial holds exactly that', async ({ page }) => {
  await openShotgun(page);
  await trigger(slot(page, 'inv_comp')).click();
  await page.getByRole('option', { name: 'Paper Tiger' }).click();
  await page.getByRole('button', { name: 'Set comp' }).click();

  const accessories = slot(page, 'body_acc');
  await trigger(accessories).click();
  await accessories.getByRole('option', { name: 'part_body_a' }).click();
  // Shift extends the selection from a to c, which takes in b. The Control click then drops b
  // again, so two parts stay selected.
  await accessories.getByRole('option', { name: 'part_body_c' }).click({ modifiers: ['Shift'] });
  await accessories.getByRole('option', { name: 'part_body_b' }).click({ modifiers: ['Control'] });
  await expect(trigger(accessories)).toContainText('2 parts selected');
  // The quantity counts for each selected part: {9} and {11} are both added twice.
  await accessories.getByLabel('Qty').fill('2');
  expect(await barriers(page, '#item-editor-tab')).toEqual([]);
  await accessories.getByRole('button', { name: 'Add selected' }).click();

  const cross = slot(page, '_mi_cross_manufacturer');
  await trigger(cross).click();
  await cross.getByLabel('Search cross-manufacturer catalog').fill('tediore assembler');
  await cross.getByRole('option', { name: 'Assembler' }).click();
  await cross.getByRole('button', { name: 'Add selected' }).click();
  // The next search takes the place of this one.
  await trigger(cross).click();
  // The keys go to whatever has the focus, so opening the list must put it into the search field
  // with the old text ready to be overwritten.
  await page.keyboard.type('torgue');
  await expect(cross.getByLabel('Search cross-manufacturer catalog')).toHaveValue('torgue');
  await page.keyboard.press('Escape');

  await row(page, 'part_body_c').locator('.mi-picked-line-drag-handle').hover();
  await page.mouse.down();
  // Dropping near the upper edge of the row puts c before a, which turns {9} {9} {11} {11} into
  // {11} {11} {9} {9}.
  await row(page, 'part_body_a').hover({ position: { x: 60, y: 4 } });
  await page.mouse.up();
  await page.locator('#mi_outputLevel').fill('55');
  await page.locator('#mi_outputSeed').fill('321');
  await page.locator('#mi_skinCustomizationValue').fill('70');
  await page.getByLabel('Firmware lock (9, 1)').check();
  // Level 55, the firmware lock as 9, 1 and seed 321 come before the double bar. After it follow
  // the comp {6}, the dragged c twice, a twice, the part of the other manufacturer, and the skin
  // value 70.
  await expectItem(page, '18, 0, 1, 55| 9, 1| 2, 321|| {6} {11} {11} {9} {9} {5:15}| "c", 70|');
  await expect(page.locator('.breakdown-part-row').nth(1)).toHaveText('✓ part_body_c ×2{11} {11}');
  // The id without the mi_ prefix belongs to another output, which building here must leave empty.
  await expect(page.locator('#finalOutputString')).toHaveValue('');

  // The next row slides under the pointer, and must stay.
  await row(page, 'part_body_c').getByRole('button', { name: 'Remove row' }).dblclick();
  // Had the second click hit the row that moved up, {9} {9} would be missing too.
  await expectItem(page, '18, 0, 1, 55| 9, 1| 2, 321|| {6} {9} {9} {5:15}| "c", 70|');

  await page.locator('#mi_simpleManufacturerSelect').selectOption('Torgue');
  await page.getByRole('button', { name: 'Discard changes' }).click();
  await expect(page.locator('#mi_finalOutputString')).toHaveValue('');
});

test('parts are picked, moved, counted and removed by keyboard', async ({ page }) => {
  // Takes key names separated by spaces and presses them in turn. Each key acts on the element
  // focused at that moment, so a string is a path through the page and breaks if a control is
  // added on the way.
  const press = async (keys: string) => {
    for (const key of keys.split(' ')) await page.keyboard.press(key);
  };
  await openShotgun(page);
  const opener = trigger(slot(page, 'body_acc'));
  await opener.focus();
  await press('Enter Escape');
  await expect(opener).toHaveAttribute('aria-expanded', 'false');
  // The first two options give {9} and {10}, End jumps to the last one, {12}, and Enter adds all
  // three and closes the list.
  await press('Enter ArrowDown Space ArrowDown Space End Space Enter');
  await expect(opener).toBeFocused();
  await expectItem(page, '18, 0, 1, 70| 2, 1|| {9} {10} {12}|');
  // Past "Clear" and the first row's "up" to its "down", twice; then its quantity.
  await press('Tab Tab Tab Enter Enter Tab 3 Enter');
  // Two moves down lead from {9} {10} {12} over {10} {9} {12} to {10} {12} {9}, so the focus has
  // to travel with the row. The typed 3 replaces the old quantity.
  await expectItem(page, '18, 0, 1, 70| 2, 1|| {10} {12} {9} {9} {9}|');
  await press('Tab Enter');
  await expectItem(page, '18, 0, 1, 70| 2, 1|| {10} {12}|');
  // The pressed button vanished with its row. Without a new place for the focus, keyboard users
  // would lose their position.
  await expect(opener).toBeFocused();
});

test('with reduced motion a list stands at its button, however often it opens', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await openShotgun(page);
  const card = slot(page, 'inv_comp');
  const leftOf = async (part: Locator) => (await part.boundingBox())!.x;
  for (let opening = 0; opening < 2; opening++) {
    await trigger(card).click();
    await page.evaluate(() => dispatchEvent(new Event('resize')));
    // Hovering waits until the option has stopped moving, so the panel is not measured on its way.
    await card.getByRole('option').first().hover();
    expect(await leftOf(card.locator('.mi-slot-cand-dropdown-panel'))).toBeCloseTo(
      await leftOf(trigger(card)),
    );
    await page.keyboard.press('Escape');
  }
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 800 }, hasTouch: true });

  test('each tap selects one more part, and a finger drags a row', async ({ page }) => {
    await openShotgun(page);
    const card = slot(page, 'body_acc');
    // The second round opens the list again and must add to the rows of the first, not replace
    // them.
    for (const names of [['part_body_a', 'part_body_b'], ['part_body_d']]) {
      await trigger(card).tap();
      for (const name of names) await card.getByRole('option', { name }).tap();
      await card.getByRole('button', { name: 'Add selected' }).tap();
    }
    await expectItem(page, '18, 0, 1, 70| 2, 1|| {9} {10} {12}|');

    // Touch points and bounding boxes both count from the viewport, so scrolling has to be
    // finished before anything is measured.
    await card.evaluate((element) => element.scrollIntoView({ block: 'center' }));
    const from = (await row(page, 'part_body_a').locator('.mi-picked-line-drag-handle').boundingBox())!;
    const to = (await row(page, 'part_body_d').boundingBox())!;
    // Playwright's touchscreen can only tap. A drag needs raw touch events through the DevTools
    // protocol, which exists only in Chromium.
    const screen = await page.context().newCDPSession(page);
    const at = (y: number) => [{ x: from.x + from.width / 2, y }];
    await screen.send('Input.dispatchTouchEvent', {
      type: 'touchStart',
      touchPoints: at(from.y + from.height / 2),
    });
    // Five pixels above the lower edge of d is past its middle, so a lands behind it.
    await screen.send('Input.dispatchTouchEvent', {
      type: 'touchMove',
      touchPoints: at(to.y + to.height - 5),
    });
    await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await expectItem(page, '18, 0, 1, 70| 2, 1|| {10} {12} {9}|');
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(390);
    expect(await cutOffInGerman(page)).toEqual([]);
  });
});

test('a second item takes the place of the first, follows into advanced mode, and clears', async ({
  page,
}) => {
  await openBuilder(page, 'Modded Item Builder');
  await parse(page, '18, 0, 1, 50| 2, 7|| {6} {9}|');
  await parse(page, '18, 0, 1, 50| 2, 7|| {9999} {10} {7}|');
  await expect(page.locator('#mi_simpleManufacturerSelect')).toHaveValue('Jakobs');
  // Pasted as {9999} {10} {7}, the parts are listed in the builder's own order, and the unknown
  // {9999} is kept at the end.
  await expect(tab(page).locator('.mi-slot-picked-line .mi-cand-token')).toHaveText([
    '{7}',
    '{10}',
    '{9999}',
  ]);

  await tab(page).getByLabel('Part type to add').focus();
  await tab(page).getByLabel('Part type to add').selectOption('Passive Points');
  await page.getByRole('button', { name: 'Add category' }).click();
  const passives = slot(page, 'passive_points');
  await trigger(passives).click();
  await passives.getByLabel('Filter parts').fill('{254:1}');
  await passives.getByRole('option').click();
  await passives.getByLabel('Qty').fill('3');
  await passives.getByLabel('Qty').press('Enter');
  // Quantity 3 on {254:1} means the points 1, 2 and 3 in one group, not the first point three
  // times.
  await expectItem(page, '18, 0, 1, 50| 2, 7|| {7} {10} {254:[1 2 3]} {9999}|');
  await passives.getByRole('button', { name: 'Remove', exact: true }).click();
  await expect(passives).toHaveCount(0);

  // With a listener present Playwright intercepts file choosers, so no system dialog can open and
  // block the clicks.
  page.on('filechooser', () => {});
  await page.locator('#dataStatusIndicator').click({ clickCount: 5 });
  await page.locator('#mi_searchInput').fill('jak_sg');
  await page.locator('#mi_searchInput').press('Enter');
  await page.locator('#mi_searchContent .root-header').first().click();
  await row(page, '{9999}').getByRole('button', { name: 'Remove row' }).click();
  await tab(page).getByRole('button', { name: 'Simple Mode' }).click();
  // The row was removed in advanced mode. Two rows here show that both modes work on the same
  // item.
  await expect(page.locator('#mi_simpleBuilderHost .mi-slot-picked-line')).toHaveCount(2);
  await expectItem(page, '18, 0, 1, 50| 2, 7|| {7} {10}|');

  await page.getByRole('button', { name: 'Clear Builder' }).click();
  await page.getByRole('button', { name: 'Discard changes' }).click();
  await expect(page.locator('#mi_finalOutputString')).toHaveValue('');
  await expect(page.locator('#mi_simpleTypeSelect')).toHaveValue('');
  await expect(page.locator('#mi_simpleBuilderPlaceholder')).toBeVisible();
});
