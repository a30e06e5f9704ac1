/*
 * Drives the random item generator of the desktop editor from imported game data to the text of
 * the saved file. The batch size is typed before a save is open and has to hold when the generator
 * opens a second time over the sample save. The backpack serials from before and after are then
 * compared, and the added ones are decoded.
 */
import type { Page } from '@playwright/test';
import { sampleSave } from '../simulator/sample_data/saves';
import { decodeSerial } from '../simulator/services/serial_format';
import { nestedExport, SAMPLE_TYPES } from '../src/desktop/editor/host_catalogue/fixtures/sample_export';
import { readSaveOutline } from '../src/desktop/editor/save/text/outline';
import { barriers } from './barriers';
import { openSample, press, savedText } from './editor_save_page';
import { expect, test } from './fixtures';

const backpackOf = (text: string) =>
  readSaveOutline(text).items.flatMap(({ location, serial }) => (location === 'backpack' ? [serial] : []));

/** No control opens the generator: a caller imports an export and opens it by name. */
const openGenerator = (page: Page) =>
  page.evaluate(`processGameData(${JSON.stringify(nestedExport())}); showRandomItemModal()`);

test('a batch of random items lands in the backpack of the open save', async ({ page }) => {
  await page.goto('/desktop/editor/');
  const dialog = page.getByRole('dialog', { name: 'Random Item Generator' });
  await openGenerator(page);
  await dialog.getByLabel('Quantity:').fill('12');
  expect(await barriers(page, '#randomItemModal')).toEqual([]);
  await press(dialog, 'Load Save');
  await expect(dialog).toBeHidden();

  await openSample(page);
  await expect(page.locator('#generateAndAddBtn')).toContainText('Generate and Add to Backpack');
  await expect(page.locator('#save-decrypt-status')).toContainText('✅');
  await openGenerator(page);
  await dialog.getByLabel('Select Item Type:').selectOption(String(SAMPLE_TYPES.grenade));
  await dialog.getByLabel('leave empty to randomize').fill('33');
  await dialog.getByLabel('Modification Level:').selectOption('9');
  await press(dialog, 'Generate and Add to Backpack');
  await expect(page.locator('#randomItemProgressText')).toHaveText(
    '✅ Successfully added 12 items to backpack!',
  );
  await expect(dialog).toBeHidden();

  // savedText downloads the text as it stands on the page, so the comparison sees what a user
  // would export. Old serials must keep their order at the front, which is why slicing at
  // before.length yields the new ones.
  const [before, after] = [backpackOf(sampleSave()), backpackOf(await savedText(page))];
  expect(after.slice(0, before.length)).toEqual(before);
  const added = after.slice(before.length).map(decodeSerial);
  // A Set drops equal lines, so two identical items in the batch of twelve would leave 11.
  expect(new Set(added).size).toBe(12);
  for (const line of added)
    expect(line).toMatch(/^263, 0, 1, 33\| 2, \d+\|\| \{[5-9]\} .*\{245:\d+\}.*\{\d+:\[/);
});
