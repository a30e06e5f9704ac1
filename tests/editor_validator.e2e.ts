/*
 * Runs the single and the bulk validator, and the list decoder of the save tab, against items
 * whose outcome is known. Items are written as readable lines and encoded where a test needs a
 * serial, so the same line serves as input and as expected result. Results are read from cards and
 * rows as well as from the input fields, since repairs and sorting write back into those. Faults
 * and held requests are set up before the step that sends the request, as they would otherwise
 * miss it.
 */
import type { Page } from '@playwright/test';
import { JUDGED_ITEMS } from '../simulator/sample_data/judged_items';
import { encodeSerial } from '../simulator/services/serial_format';
import { barriers } from './barriers';
import { cutOffInGerman, openBuilder } from './editor_builder_page';
import { openSample, savedText } from './editor_save_page';
import { expect, test } from './fixtures';

const judged = (verdict: string) => JUDGED_ITEMS.find(({ asGame }) => asGame === verdict)!.line;

/** A rifle with flags and a skin; its parts are those of a sound one unless given. */
const rifle = (parts = '{6} {8} {11} {12} {15} {21} {22} {44} {49} {65}') =>
  `18, 0, 1, 50| 9, 1| 2, 1067|| ${parts}| "c", 70|`;
/**
 * Only the first two parts are swapped, so putting them in order has to give exactly `rifle()`.
 * Tests use that to show that nothing else was touched.
 */
const OUT_OF_ORDER = rifle('{8} {6} {11} {12} {15} {21} {22} {44} {49} {65}');

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click();

const openValidators = (page: Page) => openBuilder(page, 'Vuzed Item Builder');

async function validate(page: Page, text: string): Promise<void> {
  await page.locator('#serialInput').fill(text);
  // Two clicks at once would be a double click.
  await page.getByRole('button', { name: 'Decode & Validate' }).press('Enter');
}

test('a player pastes items of every class and reads why', async ({ page }) => {
  await openValidators(page);
  const card = page.locator('#serialValidationResult');
  for (const [verdict, check, reason] of [
    ['PASS_ALL', 'Critical Rules: ✓ Pass', 'Part Order: ✓ Pass'],
    ['FAIL_ORDER', 'Part Order: ✗ Fail', 'Canonical part order mismatch'],
    ['FAIL_TAG_DEPS', 'Part Prerequisites: ✗ Fail', 'Missing dependencies'],
    ['HARD_FAIL', 'Critical Rules: ✗ Fail', 'uses root serial 3 (wrong root)'],
  ] as const) {
    await validate(page, encodeSerial(judged(verdict)));
    await expect(card).toContainText(check);
    await expect(card).toContainText(reason);
    // The pasted serial is replaced in its field by the readable line, which shows that it was
    // decoded and not merely judged.
    await expect(page.locator('#serialInput')).toHaveValue(judged(verdict));
  }
  expect(await barriers(page, '#serialValidationResult')).toEqual([]);
  // A whole line copied from a save is accepted too: the serial is taken out of its key and
  // quotes.
  await validate(page, `serial: '${encodeSerial(judged('PASS_ALL'))}'`);
  await expect(card).toContainText('Critical Rules: ✓ Pass');
  await validate(page, 'hello');
  await expect(card).toContainText('No item code');

  await page.getByRole('tab', { name: 'Modded Item' }).click();
  // The item that fails here for its foreign root is acceptable to the modded builder. Going back
  // afterwards proves that the milder judgement does not carry over to the strict tab.
  await page.locator('#mi_parseSerialInput').fill(judged('HARD_FAIL'));
  await press(page, 'Parse Code');
  await expect(page.locator('#mi_serialValidationResult')).toContainText(
    '1 cross-root part(s) — normal for modded',
  );
  await page.getByRole('tab', { name: 'Vuzed Item Builder' }).click();
  await validate(page, judged('HARD_FAIL'));
  await expect(card).toContainText('Critical Rules: ✗ Fail');
});

test('reordering, removing a part and filling its slot change nothing else', async ({ page }) => {
  await openValidators(page);
  const input = page.locator('#serialInput');
  await validate(page, OUT_OF_ORDER);
  await press(page, 'Use Reordered Serial');
  await expect(input).toHaveValue(rifle());

  // The repaired item is nowhere else yet: a row of the bulk validator takes its place only after a question.
  await page.locator('#bulkSerialInput').fill(rifle('{6} {8} {11} {12} {15} {21} {22} {44} {49}'));
  // This row lacks `{65}`, so it is a different item from the one in the single field and has a
  // repair to offer. After Cancel that field must still hold the repaired rifle.
  await press(page, 'Validate All Serials');
  await page.locator('[data-bulk-row-id]').click();
  await page.locator('#validationDetailsModalOverlay').getByText('Apply & update serial').first().click();
  const question = page.getByRole('dialog', { name: 'Another item would take its place.' });
  await question.getByRole('button', { name: 'Cancel' }).click();
  await press(page, 'Close');
  await expect(input).toHaveValue(rifle());

  const body = page.locator('.part-row', { hasText: 'Part 2: ' });
  // The second part of the line is `{8}`. Its button disappears together with the row, so the
  // focus has to move on, here to the heading, or a keyboard user would lose their place.
  await body.getByRole('button', { name: 'Remove' }).press('Enter');
  await expect(input).toHaveValue(rifle().replace(' {8}', ''));
  await expect(page.getByRole('heading', { name: 'Decoded Serial' })).toBeFocused();
  await expect(page.getByRole('heading', { name: 'Decoded Serial' })).toBeInViewport();
  // Filling the slot puts `{8}` back between `{6}` and `{11}` rather than at the end, which is why
  // the full line equals the sound rifle again.
  await page.locator('[data-missing-slot-row="0"]').getByRole('button').click();
  await expect(input).toHaveValue(rifle());
  await expect(page.locator('#serialValidationResult .checks')).not.toContainText('Fail');
  await expect(page.locator('#finalOutputString')).toHaveValue(/\{6\} \{8\} \{11\}/);
});

test('a slow answer never replaces what was pasted after it', async ({ page }) => {
  await openValidators(page);
  // Resolves with a function that lets the held request go on, so the test can first wait until
  // the request is under way and release it later. `times: 1` leaves the second request
  // unhindered, and its answer can overtake the first.
  const held = new Promise<() => Promise<void>>((resolve) => {
    void page.route('**/api.php', (route) => resolve(() => route.continue()), { times: 1 });
  });
  await validate(page, encodeSerial(judged('HARD_FAIL')));
  const release = await held;
  await validate(page, rifle());
  // The page ends a request when it has read the answer; what it makes of that follows in the same turn.
  await page.evaluate(() => {
    // The patch has to be in place before the release, or the late answer's abort could go unseen.
    // The timer sets the mark in a later task, after the page's current turn. Without this wait
    // the checks below could pass before the late answer had a chance to do harm.
    const { abort } = AbortController.prototype;
    AbortController.prototype.abort = function (this: AbortController) {
      setTimeout(() => document.body.setAttribute('data-answered', ''));
      abort.call(this);
    };
  });
  await release();
  await page.locator('body[data-answered]').waitFor();
  await expect(page.locator('#serialValidationResult .checks')).not.toContainText('Fail');
  await expect(page.locator('#serialInput')).toHaveValue(rifle());
});

test('verdicts are renewed when game data arrive', async ({ page, simulator }) => {
  // Set before the page opens, because the game data are requested at its start. The wait for the
  // indicator accepts a warning as well, as loading ends with one part missing.
  simulator.pc.faults.set('game-data.inv4.status', { value: 500 });
  await page.goto('/desktop/editor/index.html');
  await page.locator('#dataStatusIndicator:is(.success, .warning)').waitFor();
  await page.getByRole('tab', { name: 'Vuzed Item Builder' }).click();
  const addOnItem = JUDGED_ITEMS.find(({ line }) => line.startsWith('404'))!.line;
  await validate(page, addOnItem);
  await page.locator('#bulkSerialInput').fill(addOnItem);
  await press(page, 'Validate All Serials');
  const [card, row] = [page.locator('#serialValidationResult'), page.locator('[data-bulk-row-id]')];
  for (const place of [card, row]) await expect(place).toContainText('Some game data have not loaded');

  simulator.pc.faults.clear();
  // Nothing is clicked after the fault is cleared: the page has to fetch the data again and renew
  // both verdicts by itself.
  await expect(card).toContainText('Critical Rules: ✓ Pass');
  await expect(row).toContainText('✓ Critical Rules: Pass');
});

test('a piece of a save is checked, sorted and repaired; a dead service leaves it alone', async ({
  page,
  simulator,
}) => {
  await openValidators(page);
  const input = page.locator('#bulkSerialInput');
  const unknownPart = rifle('{6} {999}');
  // Builds three slots as they stand in a save, holding in this order an unknown part 999, a wrong
  // order and a sound rifle. The expectations for the rows below follow that order.
  const pasted = [unknownPart, OUT_OF_ORDER, rifle()]
    .map((line, slot) => `slot_${slot}:\n  serial: '${encodeSerial(line)}'`)
    .join('\n');
  const rows = page.locator('[data-bulk-row-id]');
  simulator.pc.faults.set('serial.status', { value: 503, times: 1 });
  await input.fill(pasted);
  await press(page, 'Validate All Serials');
  await expect(rows.last()).toContainText('API responded with 503');
  // The counters' text runs together without blanks: 3 in total, 0 valid, 0 invalid and, at the
  // end, 3 not checked. A failed service must not make an item count as invalid.
  await expect(page.locator('.bulk-counts')).toHaveText(/3Total Serials0Valid0Invalid.*3Not checked$/);
  await expect(input).toHaveValue(pasted);

  await press(page, 'Validate All Serials');
  await expect(rows).toContainText(['Balance Fail', 'Order Issue', 'Critical Rules: Pass']);
  await expect(page.getByLabel('Missing Part Serials (1 unique):')).toHaveText('999');
  expect(await barriers(page, '#bulkValidatorDetails')).toEqual([]);
  await press(page, 'Sort bad serials to bottom');
  // The sound rifle moves to the top while the two bad ones keep their order. The field now holds
  // readable lines in place of the pasted slots.
  await expect(input).toHaveValue([rifle(), unknownPart, OUT_OF_ORDER].join('\n'));

  await rows.filter({ hasText: 'Order Issue' }).click();
  expect(await barriers(page, '#validationDetailsModalOverlay')).toEqual([]);
  await press(page, 'Update Bulk Validator');
  // The repaired line stays in third place, and the item with the unknown part is left as it was.
  await expect(input).toHaveValue([rifle(), unknownPart, rifle()].join('\n'));
  await expect(page.locator('#validationDetailsModalOverlay')).toBeHidden();

  await validate(page, OUT_OF_ORDER);
  await expect(rows).toHaveCount(3);
  expect(await cutOffInGerman(page)).toEqual([]);
});

test("a row's card hands its item to the save, the builder and the single validator", async ({ page }) => {
  await openValidators(page);
  await page.getByRole('tab', { name: 'Save Editor' }).click();
  await openSample(page);
  await page.getByRole('tab', { name: 'Vuzed Item Builder' }).click();
  const serial = encodeSerial(OUT_OF_ORDER);
  await page.locator('#bulkSerialInput').fill(serial);
  await press(page, 'Validate All Serials');
  const row = page.locator('[data-bulk-row-id]');
  const inCard = (name: string) => page.getByRole('dialog').getByRole('button', { name });

  await row.click();
  // The double click must add the item just once; the last line of the test counts it.
  await inCard('Add to Backpack').dblclick();
  await expect(page.getByText('Added to backpack')).toBeVisible();
  await inCard('Push to builder').click();
  const built = page.locator('#finalOutputString');
  await expect(built).toHaveValue(rifle());
  // The card closed when its item went to the builder, so it is opened again for the next button.
  await row.click();
  await inCard('Send to Single Validator').click();
  await expect(page.locator('#serialInput')).toHaveValue(rifle());

  // Checking an item without a skin leaves the built one its own.
  await validate(page, judged('PASS_ALL'));
  // The new level makes the builder write its line afresh. An item without a skin has been checked
  // meanwhile, yet `"c", 70` must still end the line.
  await page.locator('#outputLevel').fill('51');
  await expect(built).toHaveValue(/^18, 0, 1, 51\|.*"c", 70\|$/);
  await page.getByRole('tab', { name: 'Save Editor' }).click();
  // Splitting at a text that occurs once gives two pieces. The search is for the serial as pasted,
  // so the save received the item in its old order, while the builder got the sorted one.
  expect((await savedText(page)).split(serial)).toHaveLength(2);
});

test('the save tab decodes a list and encodes it again', async ({ page }) => {
  await page.goto('/desktop/editor/index.html');
  await page.getByRole('button', { name: 'Bulk Serial Decoder & Encoder' }).click();
  const [input, output] = [page.locator('#bulk-serial-input'), page.locator('#bulk-serial-output')];
  // One line is a serial and the other is readable already. Decoding leaves the second as it is,
  // and encoding then turns both into serials, hence the 2 items in the status.
  await input.fill(`${encodeSerial(rifle())}\n${OUT_OF_ORDER}`);
  await press(page, '🔓 Deserialize');
  await expect(output).toHaveValue(`${rifle()}\n${OUT_OF_ORDER}`);
  await press(page, '⚙️ Serialize');
  await expect(output).toHaveValue([rifle(), OUT_OF_ORDER].map(encodeSerial).join('\n'));
  await expect(page.locator('#bulk-serial-status')).toHaveText('Successfully encoded 2 items.');
  expect(await barriers(page, '#bulk-decoder-content')).toEqual([]);
});
