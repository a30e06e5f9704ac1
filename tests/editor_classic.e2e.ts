/*
 * Checks the classic editor by calling the functions it publishes on window and then working its
 * controls as a user would. Where a test needs the form, a route handler splices it into the
 * served HTML, and sample game data are handed over before a serial is loaded. The decoded line in
 * #outputCode is the usual yardstick: a step is right when that text is exactly the expected one.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { encodeSerial } from '../simulator/services/serial_format';
import { nestedExport } from '../src/desktop/editor/host_catalogue/fixtures/sample_export';
import { barriers } from './barriers';
import { openSample } from './editor_save_page';
import { expect, test } from './fixtures';

const FORM = readFileSync(
  new URL('../src/desktop/editor/classic/fixtures/form.html', import.meta.url),
  'utf8',
);

/** Calls one of the editor's published operations. */
const call = (page: Page, name: string, ...values: unknown[]) =>
  page.evaluate(({ name, values }) => Reflect.get(window, name)(...values), { name, values });

/** Opens the editor with the form put into it, over the sample export. */
async function openWithForm(page: Page): Promise<void> {
  // Has to be registered before the goto, or the page would arrive without the form. The pattern
  // ends in a slash, so it catches the page's own address and leaves its scripts and data alone.
  await page.route('**/desktop/editor/', async (route) => {
    const response = await route.fetch();
    // With the m flag ^ and $ match at line ends, so whole lines that mention skinCustomization
    // drop out and the rest of the form stays.
    const form = FORM.replace(/^.*skinCustomization.*$/gm, '');
    const body = (await response.text()).replace('</main>', `<div id="classic">${form}</div></main>`);
    await route.fulfill({ response, body });
  });
  await page.goto('/desktop/editor/');
  await call(page, 'processGameData', nestedExport());
}

test('without its form the classic editor is idle and changes nothing', async ({ page }) => {
  await page.goto('/desktop/editor/');
  const seed = await page.locator('#outputSeed').inputValue();
  for (const name of ['clearItemEditor', 'generateCode', 'renderParts', 'updateGuidelinesChecklist'])
    await call(page, name);
  await expect(page.locator('#outputSeed')).toHaveValue(seed);
  // Passed as a string, the expression runs in the page's global scope and so finds top-level
  // const and let names too, which a lookup on window would miss.
  const state =
    '[partsMap.size, serializeCodeQueue.length, serializeCodeProcessing, bl4ReleaseNewParts.serialIds.size]';
  expect(await page.evaluate(state)).toEqual([0, 0, false, 774]);
  expect(await page.evaluate('Object.keys(PART_SELECTION_DATA).length')).toBe(139);
});

test('in a page with the form, a serial is read, changed through the browser and encoded again', async ({
  page,
}) => {
  await openWithForm(page);
  await call(page, 'loadExample', encodeSerial('3, 0, 1, 50| 2, 306|| {99} {5} {1:[12 13]}|'));
  await call(page, 'setViewMode', 'list');

  // Indexes start at 0: {99} is part 0, so this is the card of {5}. Choosing Magazine 02 turns it
  // into {10}, while its neighbours {99} and {1:[12 13]} have to come through unchanged.
  const card = page.locator('[data-part-index="1"]');
  await card.getByRole('button', { name: 'Browse' }).click();
  await card.getByLabel('Search parts').fill('02');
  expect(await barriers(page, '#partsContainer')).toEqual([]);
  await card.getByRole('button', { name: 'Magazine 02' }).click();
  const line = '3, 0, 1, 50| 2, 306|| {99} {10} {1:[12 13]}|';
  await expect(page.locator('#outputCode')).toHaveValue(line);
  await expect(page.locator('#serializedOutput')).toHaveText(encodeSerial(line));

  await page.locator('#typeId').selectOption('268');
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await expect(page.locator('#outputCode')).toHaveValue(line);

  await expect(page.locator('#autoAddToBackpack')).toBeDisabled();
  await openSample(page);
  await expect(page.locator('#autoAddToBackpack')).toBeEnabled();
  await expect(page.locator('#addToBackpackBtnRoll')).toHaveText('📦 Add to Backpack');
});

test('the loot signature and the quick clear reach the form', async ({ page }) => {
  await openWithForm(page);
  await call(page, 'loadExample', '3, 0, 1, 50| 2, 306|| {5}|');
  await call(page, 'switchTab', 'item-editor-tab');
  await page.locator('#floating-tab-restore').click();
  await page.locator('#floating-tab-loot-signature').fill('77');
  await page.keyboard.press('Enter');
  await expect(page.locator('#outputCode')).toHaveValue('3, 0, 1, 50| 2, 77|| {5}|');
  await page.locator('#floating-tab-clear').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Clear current tab' }).click();
  await expect(page.locator('#partsContainer')).toContainText('No parts added yet.');
});

test('the guidelines add a skill, change its points and remove a part', async ({ page }) => {
  await openWithForm(page);
  await call(page, 'loadExample', '254, 0, 1, 50| 2, 306|| {5} {1}|');
  const [line, skills] = [page.locator('#outputCode'), page.getByRole('group', { name: 'Skills' })];
  await skills.getByRole('button', { name: 'Select a part to add...' }).click();
  await skills.getByLabel('Haunt (Max 5)').check();
  expect(await barriers(page, '#itemGuidelines')).toEqual([]);
  // A click outside closes the list, yet the tick made in it has to survive, as the count in "Add
  // Selected (1)" shows.
  await page.getByText('Class Mods', { exact: true }).last().click();
  await expect(skills.getByLabel('Select All')).toBeHidden();

  await skills.getByRole('button', { name: 'Add Selected (1)' }).click();
  await skills.getByRole('button', { name: 'Add 1 point' }).click();
  // Adding gave one point and the click a second. Enter makes the third, which works only if the
  // button still has the focus after the click.
  await page.keyboard.press('Enter');
  await expect(skills).toContainText('Haunt (3 points)');
  await page.getByRole('group', { name: 'Body' }).getByRole('button', { name: 'Remove this part' }).click();
  // A point is a part of its own, so three points of Haunt are {20} {21} {22}. Removing the body
  // took {1} out and left {5}.
  await expect(line).toHaveValue('254, 0, 1, 50| 2, 306|| {5} {20} {21} {22}|');
});
