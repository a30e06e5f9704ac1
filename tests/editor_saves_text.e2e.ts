/*
 * Drives the editor in a browser with save texts of unusual form and compares what the page shows
 * with the text that it gives back. The hook opens the editor first; a save then enters as an
 * encrypted file through the picker or by `openSample`. Changes are made by buttons or by
 * keystrokes in the text box, and `savedText` reads the outcome. Since the tests share one page
 * across several steps, the order matters: a later step builds on the text, the tab and the focus
 * that the earlier one left.
 */
import type { Page } from '@playwright/test';
import { SAMPLE_STEAM_ID, sampleSave } from '../simulator/sample_data/saves';
import { encryptSave } from '../simulator/services/save_format';
import { parseYaml } from '../src/desktop/editor/yaml/yaml_document';
import { openSample, press, savedText } from './editor_save_page';
import { expect, test } from './fixtures';

// Saves whose text has another form than the game's own, or that somebody has changed by hand.

const items = (page: Page) => page.locator('#backpack-items-count');
const card = (page: Page, slot: number) => page.locator(`.backpack-slot-item[data-slot="${slot}"]`);
const preset = (page: Page, name: string) => page.locator('#preset-buttons').getByRole('button', { name });

/**
 * The file is encrypted for `SAMPLE_STEAM_ID` whatever the page's ID field holds, so a test
 * decides by that field alone whether the ID fits. The default applies just when the text is left
 * out: an empty string is encrypted as it is.
 */
const chooseSav = (page: Page, text = sampleSave()) =>
  page.getByLabel('Select .sav').setInputFiles({
    name: '1.sav',
    mimeType: 'application/octet-stream',
    buffer: encryptSave(text, SAMPLE_STEAM_ID),
  });

/** Marks the first place of a text and types or pastes over it. */
async function replaceInText(page: Page, place: string, text: string): Promise<void> {
  // The click comes first so that the shortcut reaches the text box. Enter selects the match and
  // Escape leaves the search with the match still selected, which is what the insertion then
  // overwrites. `insertText` sends one input event without key presses, so line breaks in the text
  // do not act as the Enter key.
  await page.getByRole('textbox', { name: 'Decrypted YAML' }).click();
  await page.keyboard.press('Control+f');
  await page.keyboard.type(place);
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await page.keyboard.insertText(text);
}

test.beforeEach(async ({ page }) => {
  await page.goto('/desktop/editor/index.html');
});

test('a save that comes as a record shows its items, and they can be changed', async ({
  page,
  simulator: { pc },
}) => {
  // The fault has to be set before the file is chosen, because choosing it starts the decryption
  // that is to answer with a record.
  pc.faults.set('save.structured', { times: 1 });
  await page.getByLabel('Steam ID or Epic ID').fill(SAMPLE_STEAM_ID);
  await chooseSav(page);
  await expect(items(page)).toHaveText('(60 items)');
  await press(page, 'Backpack Items');
  await press(card(page, 0), 'Remove');
  await expect(items(page)).toHaveText('(59 items)');
  expect(parseYaml(await savedText(page))).toMatchObject({ state: { char_name: 'Vex', ammo: { smg: 360 } } });
});

test('a slot that is pasted into the wrong column hides no other, and many lost items are asked about', async ({
  page,
}) => {
  await openSample(page);
  await expect(items(page)).toHaveText('(60 items)');
  const pasted = "slot_1:\n        serial: '@UgPasted'\n";
  // The match takes in two of the spaces before the key, so the inserted slot begins two columns
  // left of the old one. The replacement ends with `slot_1:` again, which keeps the old slot and
  // brings the count from 60 to 61.
  await replaceInText(page, '  slot_1:', `${pasted}        slot_1:`);
  await press(page, 'Backpack Items');
  await expect(items(page)).toHaveText('(61 items)');
  await press(card(page, 1), '▼ Details');
  await expect(card(page, 1).getByLabel('Serial', { exact: true })).toHaveValue('@UgPasted');

  // The quotes that a serial lacks come when its line is done, and not into the next one.
  await replaceInText(page, "'@UgPasted'", '@UgPasted');
  // A plain YAML value cannot begin with `@`, so the line stays invalid during this pause. The
  // pause gives quotes that come too early time to show up; the line break typed next is what
  // finishes the line.
  await page.waitForTimeout(1500);
  await page.keyboard.type('\nstate_flags: 3');
  await expect(card(page, 1).getByLabel('State Flags')).toHaveValue('3');
  await page.locator('#save-steamid').focus();
  expect(await savedText(page)).toContain("serial: '@UgPasted'\n          state_flags: 3\n");

  // Nothing can be made of this, so it has to be asked about.
  await replaceInText(page, 'backpack:', 'packback:');
  await page.getByLabel('Steam ID or Epic ID').fill(SAMPLE_STEAM_ID);
  await press(page, 'Encrypt Save File');
  const question = page.getByRole('dialog');
  await expect(question).toContainText('⚠ Items would be lost');
  await press(question, 'Cancel');
  await expect(page.locator('#save-encrypt-status')).toHaveText('Save cancelled.');
});

test('lines that come without a paste, as phones and dictation bring them, leave all others alone', async ({
  page,
}) => {
  const text = Array.from({ length: 600 }, (_, at) => `line_${at}: ${at}\n`).join('');
  await openSample(page, text);
  // Each place occurs once in the text, so the search and `String.replace` hit the same spot.
  // `line_500` lacks its colon, which leaves the rest of the line behind the insertion: `one:`, an
  // empty line, `  two: 500`.
  for (const place of ['line_2:', 'line_300:', 'line_500', 'line_599: 599']) {
    await replaceInText(page, place, 'one:\n\n  two');
    expect(await savedText(page)).toBe(text.replace(place, 'one:\n\n  two'));
    await page.getByRole('textbox', { name: 'Decrypted YAML' }).focus();
    // One undo has to take back the whole insertion, or the next round would start from a changed
    // text.
    await page.keyboard.press('Control+z');
    expect(await savedText(page)).toBe(text);
  }
});

test('a valid save with aliases is called what it is', async ({ page }) => {
  await openSample(page, `${sampleSave()}first: &it\n  a: 1\nsecond: *it\n`);
  await press(page, 'Apply Presets');
  await preset(page, 'Unlock UVHM').click();
  await expect(page.locator('#save-preset-status')).toContainText(
    'The file is valid, but it uses YAML aliases',
  );
});

test('whoever loads a save from a builder is told there why it fails', async ({ page }) => {
  const tab = page.getByRole('tab', { name: 'Modded Item Builder' });
  const notice = page.locator('.notification');
  await tab.click();
  await chooseSav(page, '');
  await expect(notice).toContainText('Please enter your Steam ID or Epic ID');
  await expect(page.getByLabel('Steam ID or Epic ID')).toBeFocused();
  // The keys go to the ID field because the notice has moved the focus there. This ID is not the
  // one that the file was encrypted for, which leads to the dialog below.
  await page.keyboard.type('76561198000000002');

  await tab.click();
  await chooseSav(page);
  const problem = page.getByRole('dialog', { name: 'Steam/Epic ID Error' });
  await expect(problem).toContainText('it does not belong to this Steam or Epic ID');
  await press(problem, 'OK');
  await page.getByLabel('Steam ID or Epic ID').fill(SAMPLE_STEAM_ID);

  await tab.click();
  // A single space gets through decryption with the right ID but holds no YAML, so this reaches
  // the failure that comes after decrypting.
  await chooseSav(page, ' ');
  await expect(notice).toHaveText('Save failed: Decrypt succeeded, but no YAML content was returned.');
});
