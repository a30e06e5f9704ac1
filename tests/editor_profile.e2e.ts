/*
 * Takes a profile through opening, editing and writing, and checks the file that comes out rather
 * than only the page. choose hands over a file made in memory, either plain YAML or encrypted for
 * an ID, and downloaded returns the bytes, which are decrypted or decoded here. An encrypted file
 * can be opened only once the matching ID is entered, so most tests enter it right after
 * showProfileTab. Faults set on the simulator slow down or spoil service answers, to show what
 * happens to edits made meanwhile. The last test runs the editor inside the PC's page instead.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { JUDGED_ITEMS } from '../simulator/sample_data/judged_items';
import { sampleProfile } from '../simulator/sample_data/profiles';
import { SAMPLE_STEAM_ID } from '../simulator/sample_data/saves';
import { decryptSave, encryptSave } from '../simulator/services/save_format';
import { decodeSerial } from '../simulator/services/serial_format';
import { readSaveOutline } from '../src/desktop/editor/save/text/outline';
import { barriers } from './barriers';
import { expectWholeInGerman, showEditor } from './editor_save_page';
import { holdService } from './editor_saves_service';
import { expect, test } from './fixtures';

const press = (page: Page, name: string) => page.getByRole('button', { name }).click();
const opened = (page: Page) => page.locator('#profile-decrypt-status');

/**
 * The file exists only in memory. Its name matters, as the tests pass encrypted bytes as .sav and
 * plain text as .yaml or .YML.
 */
const choose = (page: Page, name: string, content: string | Buffer) =>
  page
    .getByLabel('Select profile.sav')
    .setInputFiles({ name, mimeType: 'application/octet-stream', buffer: Buffer.from(content) });

async function showProfileTab(page: Page): Promise<void> {
  await page.goto('/desktop/editor/index.html');
  await expect(page.locator('.data-status-indicator')).toHaveClass(/success/);
  await page.getByRole('tab', { name: 'Profile Editor' }).click();
  // all() takes the headings present at that moment and does not wait for more, so the data has to
  // be loaded before.
  for (const heading of await page.locator('#profile-panels .panel-heading').all()) await heading.click();
}

/**
 * Tab leaves the field, and that is what commits the value. A label can fit several fields, of
 * which the first is taken.
 */
async function enter(page: Page, label: string, value: string): Promise<void> {
  await page.getByLabel(label).first().fill(value);
  await page.keyboard.press('Tab');
}

async function downloaded(page: Page, button: string): Promise<Buffer> {
  // Waiting for the download has to begin before the click, or a quick download would be missed.
  const [download] = await Promise.all([page.waitForEvent('download'), press(page, button)]);
  return readFileSync(await download.path());
}

test('every panel changes the profile, and the download opens again', async ({ page }) => {
  await showProfileTab(page);
  await choose(page, 'profile.sav', encryptSave(sampleProfile(), SAMPLE_STEAM_ID));
  // The file is chosen before the ID on purpose. It must be kept and opened as soon as the ID is
  // entered, without being chosen again.
  await expect(opened(page)).toContainText('Please enter your Steam ID or Epic ID first');
  await enter(page, 'Steam ID / Epic ID:', SAMPLE_STEAM_ID);
  await expect(opened(page)).toHaveText('✅ Profile file decrypted successfully!');
  // Without edits the text comes back character for character, comments and number formats
  // included.
  expect(String(await downloaded(page, 'Download as YAML'))).toBe(sampleProfile());

  await page.locator('[data-bank-slot=slot_1] .remove-bank-slot-btn').click();
  // The item is pasted with a name above it and backticks around it, and the editor has to find
  // the line in there. It goes behind the last slot as slot_41, not into the freed slot_1.
  await page.locator('#add-to-bank-serial-input').fill(`Paper Tiger:\n\`${JUDGED_ITEMS[0]!.line}\``);
  await press(page, 'Add to Bank');
  await expect(page.locator('[data-bank-slot=slot_41]')).toContainText(JUDGED_ITEMS[0]!.line.slice(0, 12));
  await page.locator('[data-bank-slot=slot_41] .save-inv-open-modded-btn').click();
  await press(page, 'Overwrite Bank Slot 41');
  await expect(page.getByText('✅ Bank slot slot_41 updated!')).toBeVisible();
  // Opening the item in the builder left this tab, so the test has to return before it goes on.
  await page.getByRole('tab', { name: 'Profile Editor' }).click();
  await page.locator('#profile-mass-state-flag-select').selectOption('3');
  await press(page, 'Change all bank flags');
  await page.getByLabel('Challenge unlock').selectOption('SharedProgress_Loot.redchest');
  await page.locator('#shared-progress-add-btn').click();
  await page.getByRole('group', { name: 'Fast travel' }).getByRole('button', { name: 'Add' }).click();
  await page.getByRole('group', { name: 'Mountains_P' }).getByRole('button', { name: 'Add reset' }).click();
  await page.getByLabel('Vault Power Upgrade 2').check();
  await page.locator('#profile-sdu-Bank').selectOption('Tier 2');
  await enter(page, 'SDU token points', '4000');
  await page.locator('#profile-blackmarket-0-search').fill('avarice');
  await page.locator('#profile-blackmarket-0-item').selectOption('jak_ps.comp_05_legendary_avarice');
  await press(page, 'Unlock All Cosmetics');
  await enter(page, 'golden_key', '99');
  await enter(page, 'VaultCard01_Experience level', '10000');
  await expect(page.locator('#currencies-items-status')).toHaveText(
    '❌ Enter a whole number from 1 to 9999.',
  );
  // 10000 is above the limit of 9999, so the field falls back to the 14 of the profile, which the
  // download must contain as well.
  await expect(page.getByLabel('VaultCard01_Experience level')).toHaveValue('14');
  expect(await barriers(page, '#profile-editor-tab')).toEqual([]);

  await choose(page, 'other.yaml', 'a: 1');
  // With edits pending, another file is opened only after a question. Cancel has to keep the
  // profile and all edits, which the file downloaded next proves.
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  const file = await downloaded(page, 'Encrypt Profile File');
  const text = decryptSave(file, SAMPLE_STEAM_ID);
  // The colon keeps slot_10 and the like from matching. No flag of 9 may be left after all were
  // set to 3.
  expect(text).not.toMatch(/slot_1:|state_flags: 9/);
  // The patterns check the place as well as the value, by naming neighbouring lines. Doubled
  // quotes are YAML's way to write one quote inside single quotes. The last piece shows that
  // untouched values stay text: as numbers, the long timestamp would lose digits and 1.0 would
  // become 1.
  for (const piece of [
    /slot_41:\n.*\n +state_flags: 3/,
    /sharedprogress_loot:\n +entries:\n +- SharedProgress_Loot.redchest/,
    /DLMD_Mountains_P_FastTravel:2:DLMD_Retired_P_Camp:2:/,
    /levelname: Mountains_P\n(.*\n){3} +foddata: ''/,
    /ProgressGroup_Paladin[\s\S]*Reduced Regen Delay\n +is_activated: true/,
    /Backpack_02[\s\S]*Bank_02\n +points_spent: 10\n +point_pools:\n +echotokenprogresspoints: 4000/,
    /itemtype: jak_ps\n +itemcomp: 'inv''jak_ps.comp_05_legendary_avarice'''\n +gamestage: 50/,
    /unlockables: !tags[\s\S]*Unlockable_Heads.Cosmetics_Head_Cap/,
    /golden_key: 99[\s\S]*level: 14/,
    /timestamp: 98765432109876543210\n {2}build: 1\.0/,
  ])
    expect(text).toMatch(piece);

  await choose(page, 'profile_encrypted.sav', file);
  await expect(page.locator('#profile-opened-name')).toHaveText('profile_encrypted.sav');
  await expect(page.getByLabel('golden_key')).toHaveValue('99');

  await page.getByRole('button', { name: 'Unlock all Discovery points' }).dblclick();
  await expect(page.locator('#profile-discovery-status')).toContainText('✅ Unlocked');
  await expectWholeInGerman(page, '#profile-editor-tab');
});

test('a half-typed value does not go over to the next profile', async ({ page, simulator }) => {
  await showProfileTab(page);
  await enter(page, 'Steam ID / Epic ID:', SAMPLE_STEAM_ID);
  await choose(page, 'first.yaml', sampleProfile());
  await expect(opened(page)).toContainText('✅');
  // The delay leaves time to type into the first profile's field while the next file is still
  // being opened.
  simulator.pc.faults.set('save.delay', { value: 1000 });
  const next = sampleProfile().replace(/golden_key: \d+/, 'golden_key: 8');
  await choose(page, 'next.sav', encryptSave(next, SAMPLE_STEAM_ID));
  const key = page.getByLabel('golden_key');
  await key.focus();
  await page.keyboard.type('777');
  await expect(page.locator('#profile-opened-name')).toHaveText('next.sav');
  // The field has the focus and holds unfinished input, yet it must show the new profile's value.
  // Leaving it with Tab must not write 777 into that profile either.
  await expect(key).toHaveValue('8');
  await page.keyboard.press('Tab');
  expect(String(await downloaded(page, 'Download as YAML'))).toContain('golden_key: 8');
});

test('what was refused is told before it is left out, and goes with its profile', async ({
  page,
  simulator: { pc },
}) => {
  const question = page.getByRole('dialog');
  await showProfileTab(page);
  await enter(page, 'Steam ID / Epic ID:', SAMPLE_STEAM_ID);
  // The profile has to open even though no serial can be decoded; its cards then say so.
  pc.faults.set('serial.status', {});
  await choose(page, 'first.yaml', sampleProfile());
  await expect(opened(page)).toContainText('✅');
  const card = page.locator('[data-bank-slot=slot_1]');
  await expect(card).toContainText('No decode');
  await expect(page.locator('#bank-items-status')).toContainText('The serial service does not answer');
  pc.faults.clear();
  // Nothing is clicked after the fault is cleared, so the editor has to ask the service again by
  // itself.
  await expect(page.locator('#bank-items-status')).toBeEmpty();
  await expect(card).not.toContainText('No decode');

  await enter(page, 'golden_key', '10k');
  await press(page, 'Unlock All Cosmetics');
  // The preset changed the profile in between, and the refused entry must still stand in its field
  // for the user to correct.
  await expect(page.getByLabel('golden_key')).toHaveValue('10k');
  await press(page, 'Encrypt Profile File');
  // 10k was never taken into the profile, so the user is told before a file is written without it.
  await expect(question).toContainText('An entry that was refused is not in the save.');
  await question.getByRole('button', { name: 'Cancel' }).click();
  await choose(page, 'next.yaml', sampleProfile());
  await question.getByRole('button', { name: 'Discard changes' }).click();
  await expect(page.locator('#profile-opened-name')).toHaveText('next.yaml');
  // The refused entry belonged to the profile just discarded and must not reappear in the next
  // one.
  await expect(page.getByLabel('golden_key')).not.toHaveValue('10k');

  await card.getByRole('button', { name: '▼ Details' }).click();
  await card.getByLabel('Deserialized').fill('no code');
  await page.keyboard.press('Enter');
  await expect(card.getByLabel('Deserialized')).toHaveAttribute('aria-invalid', 'true');
  await choose(page, 'first.yaml', sampleProfile());
  // In this profile nothing was accepted yet. A refused entry alone is enough to ask before it is
  // lost.
  await expect(question).toContainText('Your changes to the open file are not written yet.');
});

test('the bank tools change only the items, and a download waits for them', async ({ page, simulator }) => {
  const lines = (text: string) => readSaveOutline(text).items.map(({ serial }) => decodeSerial(serial));
  const text = async () => String(await downloaded(page, 'Download as YAML'));
  await showProfileTab(page);
  await enter(page, 'Steam ID / Epic ID:', SAMPLE_STEAM_ID);
  await choose(page, 'profile.yaml', sampleProfile());
  await page.getByLabel('Mass Level:').fill('70');
  await press(page, 'Change all bank levels');
  await expect(page.locator('#bank-items-status')).toContainText('✅ Set level 70 on');

  simulator.pc.faults.set('serial.delay', { value: 500 });
  await page.getByRole('textbox', { name: 'Mass Part Adder:' }).fill('{298:8}');
  await press(page, 'Add part');
  // The download is requested while the slowed service is still at work. It must wait, or some
  // lines would lack the part.
  const added = await text();
  // Comparing the lines without the part to an empty list shows the offending ones when the test
  // fails.
  expect(lines(added).filter((line) => !line.includes('{298:8}'))).toEqual([]);

  simulator.pc.faults.clear();
  simulator.pc.faults.set('serial.short', {});
  await press(page, 'Torgue Slippy');
  await expect(page.locator('#profile-quick-remove-status')).toHaveText('❌ API returned invalid format');
  // A faulty answer must change nothing at all: no item may lose its part while others keep it.
  expect(await text()).toBe(added);

  simulator.pc.faults.clear();
  await press(page, 'Torgue Slippy');
  const after = await text();
  // The part was added and removed again, so only the level may differ from the sample. The
  // pattern hits the first number before a bar and leaves the seed alone.
  expect(lines(after)).toEqual(lines(sampleProfile()).map((line) => line.replace(/, \d+\|/, ', 70|')));
  expect(after.replace(/serial: .*/g, '')).toBe(sampleProfile().replace(/serial: .*/g, ''));

  // What lands first does not hide that the file is being written.
  const held = await holdService(page, 'encrypt');
  simulator.pc.faults.set('serial.delay', { value: 500 });
  await press(page, 'Add part');
  await press(page, 'Encrypt Profile File');
  // The encrypt request arrives only after the slowed items are done. It is then held back, so the
  // message can be checked while writing is certain to be under way.
  await held.asked;
  await expect(page.getByText('⏳ Encrypting profile file...')).toBeVisible();
  await held.release();
  await expect(page.locator('#profile-encrypt-status')).toContainText('✅ Profile file encrypted');
});

test('nothing is written into what the editor does not recognise', async ({ page }) => {
  // The word none stands where the editor expects a group of currencies. Writing into it would
  // destroy what is there.
  const bare = 'domains:\n  local:\n    shared:\n      currencies: none\n';
  await showProfileTab(page);
  await enter(page, 'Steam ID / Epic ID:', SAMPLE_STEAM_ID);
  await choose(page, 'profile.YML', bare);
  await expect(page.locator('#profile-panels').getByText('so nothing is written')).toHaveCount(5);
  await press(page, 'Unlock All Cosmetics');
  await expect(page.locator('#profile-preset-status')).toContainText('❌');

  // Encrypted for another ID, the file cannot be read with the one entered. The profile opened
  // before has to stay, as the download shows.
  await choose(page, 'profile.sav', encryptSave(bare, '76561198000000002'));
  await expect(opened(page)).toContainText('does not belong to this Steam or Epic ID');
  expect(String(await downloaded(page, 'Download as YAML'))).toBe(bare);

  // The characters entry marks this as a player save, which is turned away although its YAML is
  // valid.
  await choose(page, '1.yaml', 'domains: {local: {characters: [1]}}');
  await expect(opened(page)).toContainText('This is a player save file');
  expect(String(await downloaded(page, 'Download as YAML'))).toBe(bare);
});

test('the PC opens the profile, and nothing reloads over unwritten edits', async ({ page }) => {
  const editor = page.frameLocator('#editorFrame');
  await showEditor(page);
  await expect(editor.locator('.data-status-indicator')).toHaveClass(/success/);
  await editor.getByRole('tab', { name: 'Profile Editor' }).click();
  await editor.getByLabel('Select profile.sav').click();
  // The file dialog belongs to the page around the frame, so it is looked for there and not inside
  // the editor.
  await page.getByRole('dialog').getByRole('button', { name: 'profile.sav' }).click();
  await expect(editor.locator('#profile-remembered-path')).toHaveText(/^Remembered: .*profile\.sav$/);
  await editor.getByRole('button', { name: 'Shared Map Fog' }).click();
  await editor.getByRole('button', { name: 'Clear all map fog' }).click();
  await expect(editor.locator('#profile-fog-status')).toHaveText('✅ Revealed the map of 3 level(s).');
  // Clearing the fog has left an edit that is not written, so reloading has to ask first.
  await page.getByRole('button', { name: 'Reload', exact: true }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Discard changes' }).click();
  await expect(editor.locator('#bank-items-count')).toHaveText('(0 items)');
  // The reload empties the editor, but the remembered path survives it and lets the profile be
  // opened again without the file dialog.
  await expect(editor.locator('#profile-reopen-last-btn')).toBeEnabled();
  await editor.getByRole('tab', { name: 'Profile Editor' }).click();
  await editor.getByRole('button', { name: 'Reopen last profile' }).click();
  await expect(editor.locator('#bank-items-count')).toHaveText('(40 items)');
});
