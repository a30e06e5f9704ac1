/*
 * Checks value fields, presets and mass edits of the save editor by what they do to the save's
 * text. openPanels loads SAVE and opens the panels a test needs, and savedText fetches the text
 * after the edits. Small edits are compared with SAVE plus the expected replacements, so a stray
 * change anywhere fails the test; large presets are parsed and only the named keys compared. SAVE
 * is built once on loading and is never changed, as the tests only derive new strings from it.
 */
import type { Page } from '@playwright/test';
import { REFUSED_SERIAL, sampleSave } from '../simulator/sample_data/saves';
import { decodeSerial } from '../simulator/services/serial_format';
import { readSaveOutline } from '../src/desktop/editor/save/text/outline';
import { parseYaml } from '../src/desktop/editor/yaml/yaml_document';
import { recordAt } from '../src/desktop/editor/yaml/yaml_paths';
import { barriers } from './barriers';
import { openSample, press, savedText } from './editor_save_page';
import { expect, test } from './fixtures';

const status = (page: Page) => page.locator('#save-preset-status');
const preset = (page: Page, name: string) =>
  page.locator('#preset-buttons').getByRole('button', { name, exact: true });

/** The sample save without the gap between its slots, which the editor would close. */
let slot = 0;
/**
 * The s flag lets the dot cross line ends, so the match runs from backpack to the last
 * unknown_items. Slots inside are numbered from 0 in order of appearance: slot_0, slot_2 becomes
 * slot_0, slot_1. With a gap left in, each comparison with the whole text would fail on the
 * renumbering.
 */
const SAVE = sampleSave().replace(/backpack:.*unknown_items/s, (slots) =>
  slots.replace(/slot_\d+/g, () => `slot_${slot++}`),
);

/**
 * The editor's data must be there before the save is opened. The last two checks hold a test back
 * until the save can be downloaded and encrypted.
 */
async function openPanels(page: Page, ...headings: string[]): Promise<void> {
  await page.goto('/desktop/editor/index.html');
  await expect(page.locator('.data-status-indicator')).toHaveClass(/success/);
  await openSample(page, SAVE);
  for (const heading of headings) await press(page, heading);
  await expect(page.locator('#download-yaml-btn')).toBeVisible();
  await expect(page.locator('#encrypt-save-btn')).toBeEnabled();
}

test('values entered in quick succession all reach the save, and nothing else changes', async ({ page }) => {
  await openPanels(page, 'Edit Values');
  const [level, cash] = [page.getByLabel('Character Level:', { exact: true }), page.getByLabel('Cash:')];
  await expect(cash).toHaveValue('4,815,162');
  // Touched and left as it was: its tokens stay what they are.
  await page.getByLabel('Specialization Level:').press('End');
  // The value is changed and restored before Tab leaves the field, so no edit may be recorded for
  // it.
  for (const key of ['5', 'Backspace', 'Tab']) await page.keyboard.press(key);
  await level.fill('75');
  await level.press('Enter');
  await expect(page.locator('.notification').last()).toHaveText(
    '❌ Character level must be between 1 and 70.',
  );
  await expect(level).toHaveAttribute('aria-invalid', 'true');
  // The refused 75 still stands in the level field here. It must not keep another field's value
  // from being taken.
  await page.getByLabel('UVHM Highest Unlocked:').selectOption('7');
  await level.fill('70');
  // Dots are read as thousands separators: 3.000.000 is three million, and the ammo below is 9999,
  // not a fraction.
  await page.getByLabel('Character XP Points:').fill('3.000.000');
  await page.getByLabel('Pistol Ammo:').fill('9.999');
  // This is 2 to the power of 53 plus 1, which a JavaScript number cannot hold; it would turn into
  // a number ending in 992. The amount therefore has to pass through as text or as a BigInt.
  await cash.fill('9,007,199,254,740,993');
  // Each replace changes only the first match, so the expected text differs in six places.
  // Progress points follow the level: 20 levels more turn 49 into 69.
  expect(await savedText(page)).toBe(
    SAVE.replace('level: 50', 'level: 70')
      .replace('points: 3430227', 'points: 3000000')
      .replace(/pistol: \d+/, 'pistol: 9999')
      .replace('characterprogresspoints: 49', 'characterprogresspoints: 69')
      .replace('cash: 4815162', 'cash: 9007199254740993')
      .replace('vault_hunter_level: 5', 'vault_hunter_level: 7'),
  );
  expect(await barriers(page, '#edit-values-content')).toEqual([]);

  await page.getByRole('textbox', { name: 'Decrypted YAML' }).fill('state:\n  currencies:\n    cash: 0\n');
  // Text replaced by hand must reach the fields too: the old amount goes, and cash 0 in this short
  // text leaves the field empty.
  await expect(cash).toHaveValue('');
});

test('an amount is edited digit by digit, and undoing brings back the one before', async ({ page }) => {
  await openPanels(page, 'Edit Values');
  const [cash, ammo] = [page.getByLabel('Cash:'), page.getByLabel('Pistol Ammo:')];
  await expect(cash).toHaveValue('4,815,162');
  for (const [key, shown] of [
    ['0', '48,151,620'],
    ['Backspace', '4,815,162'],
    ['Backspace', '481,516'],
  ] as const) {
    // The caret is set to the end each time because the shown value is regrouped after every
    // Enter. A digit more or less moves the separators: 4,815,162 becomes 48,151,620.
    await cash.press('End');
    await page.keyboard.press(key);
    await page.keyboard.press('Enter');
    await expect(cash).toHaveValue(shown);
  }
  // The comma is followed by one digit instead of three, so this is neither a grouped number nor a
  // whole one. Undoing must return to the last accepted amount.
  await cash.fill('12,5');
  await cash.press('Enter');
  await expect(cash).toHaveAttribute('aria-invalid', 'true');
  await cash.press('Control+z');
  await expect(cash).toHaveValue('481,516');

  const before = await ammo.inputValue();
  await ammo.press('End');
  // Tab commits the shortened ammo, Shift+Tab goes back, Control+z restores it, and the last Tab
  // commits that. In the save only the cash may differ.
  for (const key of ['Backspace', 'Tab', 'Shift+Tab', 'Control+z', 'Tab']) await page.keyboard.press(key);
  expect(await savedText(page)).toBe(SAVE.replace('cash: 4815162', 'cash: 481516'));
  await expect(ammo).toHaveValue(before);

  // Undoing goes on with the field that was edited before.
  for (const field of [cash, ammo]) {
    await field.press('End');
    for (const key of ['0', 'Tab']) await page.keyboard.press(key);
  }
  // The 0 is added to 481,516, so the result ends in 0 and cannot be confused with the original
  // 4,815,162.
  await expect(cash).toHaveValue('4,815,160');
  for (const [field, text] of [
    [ammo, before],
    [cash, '481,516'],
  ] as const) {
    // The focus is in neither field as the loop starts. The latest edit, the ammo, is undone first
    // and the cash second.
    await page.keyboard.press('Control+z');
    await expect(field).toHaveValue(text);
  }
});

test('a preset shows its place in the text without moving the page', async ({ page }) => {
  await openPanels(page, 'Edit Values', 'Apply Presets');
  await expect(page.locator('#preset-buttons button')).toHaveCount(13);
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight));
  await preset(page, 'Unlock UVHM / Postgame').scrollIntoViewIfNeeded();
  // If the text were fully in view already, a preset that scrolls the page to it would go
  // unnoticed.
  await expect(page.locator('#save-yaml-textarea')).not.toBeInViewport({ ratio: 1 });
  const scrolled = await page.evaluate(() => scrollY);
  await preset(page, 'Unlock UVHM / Postgame').click();
  await expect(status(page)).toHaveText('✅ UVHM and post-game activities unlocked!');
  // CodeMirror keeps only the lines around its visible part in the document. That this line is
  // attached shows that the text has scrolled to it, even while the box itself is off screen.
  await expect(
    page.locator('#save-yaml-textarea').getByText('highest_unlocked_vault_hunter_level'),
  ).toBeAttached();
  await expect(page.getByLabel('UVHM Current Level:')).toHaveValue('7');
  expect(await page.evaluate(() => scrollY)).toBe(scrolled);
  expect(await barriers(page, '#save-presets-section')).toEqual([]);

  // Under the pointer the text stays where it is.
  const text = page.locator('#save-yaml-textarea .cm-scroller');
  const place = await text.evaluate(({ scrollTop }) => scrollTop);
  await page.getByLabel('Cash:').fill('5');
  // Hovering moves the pointer but not the focus, so Enter still goes to the cash field.
  await text.hover();
  await page.keyboard.press('Enter');
  await expect(status(page)).toContainText('✅ Cash updated');
  expect(await text.evaluate(({ scrollTop }) => scrollTop)).toBe(place);
});

test('the class is changed only when it is confirmed, and nothing is applied to a broken text', async ({
  page,
}) => {
  await openPanels(page, 'Apply Presets');
  await preset(page, 'Change Character Class').click();
  // A click outside the dialog counts as a no: the status stays empty, and the next click on the
  // preset asks again.
  await page.mouse.click(5, 5);
  await expect(status(page)).toBeEmpty();
  await preset(page, 'Change Character Class').click();
  await page.getByLabel('Select the class').selectOption({ label: 'Robo-Dealer (C4sh)' });
  await press(page, 'Confirm');
  await expect(status(page)).toHaveText('✅ Character class changed to Robo-Dealer (C4sh)');
  expect(parseYaml(await savedText(page))).toMatchObject({
    state: { class: 'Char_RoboDealer', char_name: 'C4sh' },
  });

  await page.getByRole('textbox', { name: 'Decrypted YAML' }).fill('state: [');
  for (const button of await page.locator('#preset-buttons button').all()) {
    await button.click();
    // The message is the same for each preset, so only the button's own state proves that this
    // click was handled. Presets that normally ask first must fail before their dialog opens, or
    // it would cover the next button.
    await expect(button).toHaveAttribute('data-state', 'failed');
    await expect(status(page)).toContainText('⚠️ This preset requires YAML parsing.');
  }
});

test('everything is unlocked, and reset again but for the prologue', async ({ page }) => {
  await openPanels(page, 'Apply Presets');
  await preset(page, 'Unlock / Max Everything').click();
  await expect(status(page)).toContainText('✅ Unlock / Max Everything applied.');
  // Only the keys named here are compared, but arrays must agree in length: there have to be
  // exactly two experience entries, in this order.
  expect(parseYaml(await savedText(page))).toMatchObject({
    state: { currencies: { cash: 2147483647 }, experience: [{ level: 70, points: 3430227 }, { level: 701 }] },
    stats: { challenge: { general_kill_enemies: 12000 } },
    missions: { local_sets: { missionset_main_city: { status: 'completed' } } },
  });

  const unlocked = await savedText(page);
  await preset(page, 'Reset Everything').click();
  await page.keyboard.press('Escape');
  await expect(preset(page, 'Reset Everything')).toHaveAttribute('data-state', 'idle');
  expect(await savedText(page)).toBe(unlocked);

  await preset(page, 'Reset Everything').click();
  await press(page.getByRole('dialog'), 'Skip Prologue');
  await expect(status(page)).toHaveText('✅ Reset Everything applied!');
  const reset = parseYaml(await savedText(page));
  // Comparing the complete list of keys shows that no other mission set survived the reset.
  expect(Object.keys(recordAt(reset, ['missions', 'local_sets'])!)).toEqual([
    'missionset_main_prisonprologue',
  ]);
  // The record has to remain, only emptied; a missing one would not equal an empty object.
  expect(recordAt(reset, ['stats', 'challenge'])).toEqual({});
});

test('mass edits keep skins, seeds and every other line', async ({ page }) => {
  await openPanels(page, 'Mass Edit Tools');
  const said = page.locator('#quick-remove-status');
  // A mass edit may still be working on the serials when the next one is due, so each waits until
  // encrypting is possible again.
  const afterDecoding = async (name: string) => {
    await expect(page.locator('#encrypt-save-btn')).toBeEnabled();
    await press(page, name);
  };
  await page.getByLabel('Mass Level Changer:').fill('70');
  await afterDecoding('Change All Levels');
  await expect(said).toContainText('✅ Changed level to 70 for');
  await page.getByRole('textbox', { name: 'Mass Part Adder:' }).fill(' {298:8} ');
  await afterDecoding('Add Part');
  // The spaces around the part were dropped. One of the 60 items cannot take it and is reported as
  // left alone.
  await expect(said).toContainText('✅ Added {298:8} to 59 items (out of 60 total).');
  await expect(said).toContainText('Left as they were');
  await afterDecoding('Torgue Slippy');
  await expect(said).toContainText('✅ Removed {298:8} from 59 items');

  const after = await savedText(page);
  // The refused serial is left out because it has no line to compare.
  const lines = (text: string) =>
    readSaveOutline(text)
      .items.filter(({ location, serial }) => location === 'backpack' && serial !== REFUSED_SERIAL)
      .map(({ serial }) => decodeSerial(serial));
  // Adding and removing {298:8} cancel out, so only the level differs. Without the g flag just the
  // first number before a bar changes: "18, 0, 1, 50| 2, 7||" becomes "18, 0, 1, 70| 2, 7||", and
  // the seed stays.
  expect(lines(after)).toEqual(lines(SAVE).map((line) => line.replace(/, \d+\|/, ', 70|')));
  const withoutSerials = (text: string) => text.replace(/serial: .*/g, '');
  expect(withoutSerials(after)).toBe(withoutSerials(SAVE));
  expect(await barriers(page, '#save-mass-edit-tools-content')).toEqual([]);
});
