import type { Page } from '@playwright/test';
import { encodeSerial } from '../simulator/services/serial_format';
import { openBuilder } from './editor_builder_page';
import { openSample, savedText } from './editor_save_page';
import { expect, test } from './fixtures';

const FIRST = '18, 0, 1, 50| 2, 77|| {6} {8}|';
const SECOND = '18, 0, 1, 50| 2, 77|| {2} {11} {9999}|';

const toTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

/** Holds the next request to the converter back, and answers with the way to let it go. */
const holdNextRequest = (page: Page) =>
  new Promise<() => Promise<void>>((resolve) => {
    void page.route('**/api.php', (route) => resolve(() => route.continue()), { times: 1 });
  });

async function parse(page: Page, code: string): Promise<void> {
  await page.getByLabel('Paste Existing Item Code').fill(code);
  await page.getByRole('button', { name: 'Parse Code' }).click();
}

/** Opens a save and a builder, and answers with a check that the save is still as it was. */
async function withSave(page: Page, builder: Parameters<typeof openBuilder>[1]) {
  await openBuilder(page, builder);
  await toTab(page, 'Save Editor');
  await openSample(page);
  const before = await savedText(page);
  await toTab(page, builder);
  return async () => {
    await toTab(page, 'Save Editor');
    expect(await savedText(page)).toBe(before);
  };
}

test('two items never enter the save as one', async ({ page }) => {
  const expectUntouchedSave = await withSave(page, 'Vuzed Item Builder');
  for (const codes of [[FIRST, SECOND], [FIRST, SECOND].map(encodeSerial)]) {
    for (const [tab, field, button] of [
      ['Vuzed Item Builder', '#serialInput', '#vuzedValidatorBackpackBtn'],
      ['Modded Item Builder', '#mi_finalOutputString', '#mi_addToBackpackBtn'],
    ] as const) {
      await toTab(page, tab);
      await page.locator(field).fill(codes.join('\n'));
      await page.locator(button).click();
      await expect(page.locator(button)).not.toHaveAttribute('aria-busy');
      await expect(page.locator('#errorMessage')).toContainText('one item at a time');
    }
  }
  await expectUntouchedSave();
});

test('an item checked while "Validate & Add" waits for another is not added in its place', async ({
  page,
}) => {
  const expectUntouchedSave = await withSave(page, 'Vuzed Item Builder');
  const add = page.locator('#vuzedValidatorBackpackBtn');
  const held = holdNextRequest(page);
  await page.locator('#serialInput').fill(encodeSerial(FIRST));
  await add.click();
  const release = await held;
  await page.locator('#serialInput').fill(SECOND);
  await page.locator('#validateSerialBtn').click();
  await release();
  await expect(add).not.toHaveAttribute('aria-busy');
  await expectUntouchedSave();
});

test('a slow push does not replace the item that the Modded builder took meanwhile', async ({ page }) => {
  await openBuilder(page, 'Modded Item Builder');
  const [output, push] = [page.locator('#mi_finalOutputString'), page.locator('#mi_pushModdedBuilderBtn')];
  const held = holdNextRequest(page);
  await output.fill(encodeSerial(FIRST));
  await push.click();
  const release = await held;
  await parse(page, SECOND);
  await release();
  await expect(push).not.toHaveAttribute('aria-busy');
  await expect(output).toHaveValue(SECOND);
});

test('a line written over the picks follows the fields, until the picks change', async ({ page }) => {
  await openBuilder(page, 'Modded Item Builder');
  const output = page.locator('#mi_finalOutputString');
  await parse(page, FIRST);
  await output.fill(SECOND);
  await page.locator('#mi_outputLevel').fill('33');
  await expect(output).toHaveValue(SECOND.replace('50', '33'));
  await page.getByRole('button', { name: 'Parse Code' }).click();
  await page.locator('#mi_outputLevel').fill('34');
  await expect(output).toHaveValue(FIRST.replace('50', '34'));
});
