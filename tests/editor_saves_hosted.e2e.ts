/*
 * Tests the save editor inside the desktop tools, where it runs in a frame and a simulated PC
 * reads and writes the files. Locators for the editor go through editor(page), while file dialogs
 * and the questions about reloading belong to the outer page. Through hostOf(pc).files a test
 * changes the PC's disk between two steps, as the game would. Each test starts with 1.sav opened
 * and unedited, because beforeEach waits for that.
 */
import type { Page } from '@playwright/test';
import { hostOf } from '../simulator/host/desktop_app';
import { HOME } from '../simulator/host/files';
import { sampleProfile } from '../simulator/sample_data/profiles';
import { SAMPLE_STEAM_ID, sampleSave } from '../simulator/sample_data/saves';
import { decryptSave, encryptSave } from '../simulator/services/save_format';
import { showEditor } from './editor_save_page';
import { holdService } from './editor_saves_service';
import { expect, test } from './fixtures';

const FRIEND = 'a1b2c3d4e5f6789012345678901234ab';

/**
 * Locators of the page do not look into frames, so a dialog sought on page and one sought through
 * question are different dialogs.
 */
const editor = (page: Page) => page.frameLocator('#editorFrame');
const yaml = (page: Page) => editor(page).getByRole('textbox', { name: 'Decrypted YAML' });
const written = (page: Page) => editor(page).locator('#save-encrypt-status');
const question = (page: Page) => editor(page).getByRole('dialog');
const press = (page: Page, name: string) => editor(page).getByRole('button', { name }).click();

/**
 * The click falls on the file field in the frame, but the list of files opens in the outer page.
 */
async function choose(page: Page, name: string): Promise<void> {
  await editor(page).getByLabel('Select .sav').click();
  await page.getByRole('dialog', { name: 'Open a save' }).getByRole('button', { name }).click();
}

/**
 * Appends to the line, so a second call works on the first one's result: Vex becomes Vexta, then
 * Vextata. The text sought is a substring and matches each time.
 */
async function rename(page: Page): Promise<void> {
  await yaml(page).getByText('char_name: Vex').click();
  await page.keyboard.press('End');
  await page.keyboard.type('ta');
}

/**
 * Confirms the first question alone; a further one is left open for the test to read.
 */
async function overwrite(page: Page): Promise<void> {
  await press(page, 'Overwrite Existing Save');
  await question(page).getByRole('button', { name: 'Overwrite' }).click();
}

test.beforeEach(async ({ page }) => {
  await page.setViewportSize({ width: 1100, height: 700 });
  await showEditor(page);
  // A ratio of 1 asks for the whole field to be in view at this window size, with no scrolling.
  await expect(editor(page).getByLabel('Select .sav')).toBeInViewport({ ratio: 1 });
  await choose(page, '1.sav');
  await expect(editor(page).locator('#save-decrypt-status')).toHaveText(
    '✅ Save file decrypted successfully!',
  );
});

test('the PC writes the save back, and nothing reloads over unwritten edits', async ({
  page,
  simulator: { pc },
}) => {
  await rename(page);
  const cancel = page.getByRole('dialog').getByRole('button', { name: 'Cancel' });
  await page.getByRole('button', { name: 'Reload', exact: true }).click();
  await cancel.click();
  // dispatchEvent fires the click on the element directly, without Playwright's checks that it is
  // visible and can be reached by the pointer.
  await page.getByText('Classic layout', { exact: true }).dispatchEvent('click');
  await cancel.click();
  // What the PC is to remember beside holds up nothing.
  pc.faults.set('host.saveDorvEditorPrefs.hang', { times: 1 });
  await overwrite(page);
  await expect(written(page)).toHaveText(/^✅ Overwrote C:.*1\.sav$/);

  await yaml(page).getByText('char_name: Vexta').click();
  await page.keyboard.type('§');
  // The message of success speaks of the written text, so it has to go as soon as the text differs
  // from it.
  await expect(written(page).getByText('✅')).toBeHidden();
  await page.getByRole('button', { name: 'Reload', exact: true }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Discard changes' }).click();
  await press(page, 'Reopen last save');
  // Vexta was written before the reload and § was not, so reopening has to bring back the one
  // without the other.
  await expect(yaml(page)).toContainText('char_name: Vexta');
  await expect(yaml(page)).not.toContainText('§');
});

test('overwriting looks at the open save’s own file, and asks when it cannot', async ({
  page,
  simulator: { pc },
}) => {
  const { files } = hostOf(pc);
  // The opening of 2.sav fails, so 1.sav is still the open save and has to be the target of the
  // write that follows.
  pc.faults.set('save.status', { times: 1 });
  await choose(page, '2.sav');
  await expect(editor(page).locator('#save-decrypt-status')).toContainText('❌');
  await overwrite(page);
  await expect(written(page)).toHaveText(/^✅ Overwrote C:.*1\.sav$/);
  // What did not open is not what is to be reopened the next day.
  await expect(editor(page).locator('#save-remembered-path')).toContainText('1.sav');

  // An answer that is lost is settled by a look at the file.
  await rename(page);
  pc.faults.set('host.dorvEditorSaveFile.lost-reply', { times: 1 });
  await overwrite(page);
  // An empty set of faults shows that the reply really was lost. Without this wait the success
  // message could be seen while the fault was still unused.
  await expect.poll(() => pc.faults.active.size).toBe(0);
  await expect(written(page)).toHaveText(/^✅ Overwrote C:.*1\.sav$/);

  await rename(page);
  // If the file cannot be read before the write, the page cannot tell whether it has changed, so
  // it has to ask.
  pc.faults.set('host.dorvEditorReopenFile.reject', { times: 1 });
  await overwrite(page);
  await expect(question(page)).toContainText('The file could not be read again.');
  // This rejection comes from the write itself. The page cannot know how far it got, and its
  // message has to leave that open.
  pc.faults.set('host.dorvEditorSaveFile.reject', { times: 1 });
  await question(page).getByRole('button', { name: 'Overwrite' }).click();
  await expect(written(page)).toContainText('The file may have been written');

  pc.faults.set('save.status', { times: 1 });
  await choose(page, '2.sav');
  await question(page).getByRole('button', { name: 'Discard changes' }).click();
  await expect(editor(page).locator('#save-remembered-path')).toContainText('2.sav');
  // Waits until the failing answer is used up, so that the attempt at 2.sav is decided before the
  // disk is changed.
  await expect.poll(() => pc.faults.active.size).toBe(0);
  // Bytes that are no save will do here, since any difference from what was opened must raise the
  // question. It also shows that the look goes to 1.sav, not to the file chosen last.
  files.write(files.find('\\1.sav')[0]!, Buffer.from('saved by the game'));
  await overwrite(page);
  await expect(question(page)).toContainText('The file has changed since you opened it here.');
});

// Runs the same steps for both editors. kind is also the prefix of the ids of their status lines,
// so a new entry needs elements named in the same way.
for (const { kind, tab, file, content } of [
  { kind: 'save', tab: 'Save Editor', file: '1.sav', content: sampleSave() },
  { kind: 'profile', tab: 'Profile Editor', file: 'profile.sav', content: sampleProfile() },
])
  test(`a ${kind} loses nothing that the game has saved since, nor what is typed here`, async ({
    page,
    simulator: { pc },
  }) => {
    const { files } = hostOf(pc);
    const path = files.find(`\\${file}`)[0]!;
    const place = editor(page).getByRole('tabpanel', { name: tab });
    const opened = editor(page).locator(`#${kind}-decrypt-status`);
    const told = editor(page).locator(`#${kind}-encrypt-status`);
    const text = place.locator('.cm-content').first();
    const pressIn = (name: string) => place.getByRole('button', { name }).click();
    const answer = (name: string) => question(page).getByRole('button', { name }).click();
    // Plays the game: the file gets a new first line and is encrypted for the same account, so it
    // can still be opened but differs from what the page has read.
    const play = (mark: string) => files.write(path, encryptSave(`${mark}: 1\n${content}`, SAMPLE_STEAM_ID));
    await editor(page).getByRole('tab', { name: tab }).click();
    // beforeEach has opened a save but no profile, so the profile is chosen here.
    if (kind === 'profile') {
      await place.getByLabel('Select profile.sav').click();
      await page.getByRole('dialog').getByRole('button', { name: file }).click();
    }
    await expect(opened).toContainText('✅');

    await text.click();
    await page.keyboard.press('Control+Home');
    await page.keyboard.type('typed: 1');
    await page.keyboard.press('Enter');
    const exported = page.waitForEvent('download');
    await pressIn('Download as YAML');
    await exported;
    await expect(told.getByText('✅')).toBeVisible();
    // Undo changes the text that was exported, so the message has to go. Redo then restores the
    // typed line, which the next steps need as an unwritten change.
    await text.press('Control+z');
    await expect(told.getByText('✅')).toBeHidden();
    await text.press('Control+y');
    play('played');
    await pressIn(kind === 'save' ? 'Encrypt Save File' : 'Encrypt Profile File');
    await expect(question(page)).toContainText('The file has changed since you opened it here.');
    await answer('Cancel');
    await expect(told).toContainText('Save cancelled.');

    const decrypt = kind === 'save' ? 'Decrypt Save File' : 'Decrypt Profile File';
    await pressIn(decrypt);
    // The export above does not count as writing: the file on the PC still lacks the typed line,
    // so the page has to ask before it opens anything.
    await expect(question(page)).toContainText('Your changes to the open file are not written yet.');
    await answer('Discard changes');
    // The mark shows that the button reads the disk again; content kept from the first opening
    // would lack it.
    await expect(text).toContainText('played: 1');

    // What was read before is no file of now.
    play('later');
    pc.faults.set('host.dorvEditorReopenFile.reject', { times: 1 });
    await pressIn(decrypt);
    await expect(opened).toContainText('❌');
    // When reading fails, the text shown before stays, and "later" must not appear from anywhere.
    await expect(text).toContainText('played: 1');
  });

test('a backup stays a backup: the opened file still lacks the changes, and is the one to be reopened', async ({
  page,
  simulator: { pc },
}) => {
  const { files } = hostOf(pc);
  const reload = page.getByRole('button', { name: 'Reload', exact: true });
  // The path typed decides what the write means to the page: the opened file itself, or a copy
  // somewhere else.
  const encryptTo = async (path: string) => {
    await press(page, 'Encrypt Save File');
    const place = page.getByRole('dialog', { name: 'Save as' });
    await place.getByLabel('File name').fill(path);
    await place.getByRole('button', { name: 'OK' }).click();
    await expect(written(page)).toHaveText(`✅ Save file encrypted to "${path}"`);
  };
  await rename(page);
  await encryptTo(files.find('client\\1.sav')[0]!);
  // No question is expected here, as the edit went into the opened file. One would remain
  // unanswered and hold up the reload.
  await reload.click();
  await press(page, 'Reopen last save');
  await expect(yaml(page)).toContainText('char_name: Vexta');

  await rename(page);
  await encryptTo(`${HOME}Documents\\1.sav`);
  await reload.click();
  // Now the reload does ask, because the second edit went to a copy in Documents and the opened
  // file does not have it.
  await page.getByRole('dialog').getByRole('button', { name: 'Discard changes' }).click();
  await press(page, 'Reopen last save');
  // The $ matters: the copy reads Vextata, and without the anchor that line would match as well.
  await expect(yaml(page).getByText(/char_name: Vexta$/)).toBeVisible();
});

test('a new file may take the place of the opened one, also after a backup or a copy for a friend', async ({
  page,
  simulator: { pc },
}) => {
  const { files } = hostOf(pc);
  const account = editor(page).getByLabel('Steam ID or Epic ID');
  await press(page, 'Encrypt Save File');
  await page.getByRole('dialog', { name: 'Save as' }).getByRole('button', { name: 'OK' }).click();
  await expect(written(page)).toContainText('✅ Save file encrypted to');
  const played = encryptSave(`played: 1\n${sampleSave()}`, SAMPLE_STEAM_ID);
  files.write(files.find('client\\1.sav')[0]!, played);
  await press(page, 'Encrypt Save File');
  // The encrypted copy has not become the open file, so the page still watches the original, which
  // the game has just changed.
  await expect(question(page)).toContainText('The file has changed since you opened it here.');
  await question(page).getByRole('button', { name: 'Cancel' }).click();

  // The backup is not what was chosen.
  await press(page, 'Decrypt Save File');
  await expect(yaml(page)).toContainText('played: 1');

  await account.fill(FRIEND);
  await press(page, 'Encrypt Save File');
  await question(page).getByRole('button', { name: 'Encrypt' }).click();
  await page.getByRole('dialog', { name: 'Save as' }).getByRole('button', { name: 'OK' }).click();
  await expect(written(page)).toContainText('✅ Save file encrypted to');
  const own = files.find('client\\1.sav')[0]!;
  // Nobody wants to find a friend's copy there the next day.
  await expect(editor(page).locator('#save-remembered-path')).toHaveText(`Remembered: ${own}`);
  // The file is changed once more, this time after a copy for another account, to see that such a
  // copy does not end the watch over the original either.
  files.write(own, encryptSave(sampleSave(), SAMPLE_STEAM_ID));
  await account.fill(SAMPLE_STEAM_ID);
  await press(page, 'Encrypt Save File');
  await expect(question(page)).toContainText('The file has changed since you opened it here.');
});

test('an empty file is told as one, however long it took to choose it, and the open save stays', async ({
  page,
  simulator: { pc },
}) => {
  const { files } = hostOf(pc);
  // Done before the file is chosen, so that the PC hands over zero bytes.
  files.write(files.find('\\2.sav')[0]!, Buffer.alloc(0));
  // Minutes pass at once.
  await yaml(page).evaluate(() => {
    // Keeps the real function, since quick takes its place on window and would otherwise call
    // itself. Waits below 60,000 ms keep their length and longer ones become 0, so 500 stays 500
    // while 120,000 runs out at once. A limit of minutes thus ends while the file dialog is still
    // open.
    const wait = setTimeout;
    const quick = (work: () => void, time = 0) => wait(work, time < 60_000 ? time : 0);
    Object.assign(window, { setTimeout: quick });
  });
  await choose(page, '2.sav');
  await expect(editor(page).locator('#save-decrypt-status')).toHaveText('❌ Error: The file is empty.');
  await expect(editor(page).locator('#save-opened-name')).toHaveText('1.sav');
});

test('a write that ends after another opening does not become the remembered file', async ({ page }) => {
  const held = await holdService(page, 'encrypt');
  await overwrite(page);
  await held.asked;
  // The write of 1.sav is still held when 2.sav is opened, so it ends as the older of the two
  // actions.
  await choose(page, '2.sav');
  await expect(editor(page).locator('#save-opened-name')).toHaveText('2.sav');
  await held.release();
  await expect(written(page)).toHaveText(/^✅ Overwrote C:.*1\.sav$/);
  await expect(editor(page).locator('#save-remembered-path')).toContainText('2.sav');
  // Loading the tools again shows that the remembered path is right where it is stored, not just
  // on the page.
  await showEditor(page);
  await expect(editor(page).locator('#save-remembered-path')).toContainText('2.sav');
});

test('a save for another account goes into one’s own folder only after a question', async ({
  page,
  simulator: { pc },
}) => {
  const { files } = hostOf(pc);
  const own = files.find('\\1.sav')[0]!;
  await editor(page).getByLabel('Steam ID or Epic ID').fill(FRIEND);
  await choose(page, 'friend.sav');
  await expect(editor(page).locator('#save-opened-name')).toHaveText('friend.sav');
  await press(page, 'Encrypt Save File');
  const place = page.getByRole('dialog', { name: 'Save as' });
  await place.getByLabel('File name').fill(own);
  await place.getByRole('button', { name: 'OK' }).click();
  await expect(question(page)).toContainText(`that folder is of the account ${SAMPLE_STEAM_ID}`);
  // Leaves the file encrypted for the other account in this folder, which is why a warning follows
  // instead of plain success.
  await question(page).getByRole('button', { name: 'Leave it' }).click();
  await expect(written(page)).toContainText('⚠ The game cannot read the file where it lies');

  await press(page, 'Overwrite Existing Save');
  // The last write has moved the target to one's own path although friend.sav was opened, so the
  // question has to name both files.
  await expect(question(page)).toContainText(`File: ${own}`);
  await expect(question(page)).toContainText(/This is not the file that you opened: C:.*friend\.sav/);
  await question(page).getByRole('button', { name: 'Overwrite' }).click();
  await expect(question(page)).toContainText('The game cannot read the file where it lies');
  await question(page).getByRole('button', { name: 'Cancel' }).click();
  await press(page, 'Encrypt Save File');
  await place.getByLabel('File name').fill(own);
  await place.getByRole('button', { name: 'OK' }).click();
  await question(page).getByRole('button', { name: 'Encrypt it for this folder' }).click();
  await expect(written(page)).toHaveText(/^✅ Overwrote C:.*1\.sav$/);
  // Decrypting with one's own id and finding the friend's character proves both halves: the
  // content came from friend.sav, and the encryption was changed to fit the folder.
  expect(decryptSave(files.read(own), SAMPLE_STEAM_ID)).toContain('char_name: Mo');
  // What was opened can't be read with one's own id any more.
  await expect(editor(page).locator('#save-remembered-path')).toHaveText(`Remembered: ${own}`);
});

test('each window keeps to the file that it has opened', async ({ page, context }) => {
  // A second page of the same context shares the browser's storage with the first, so the two
  // windows could overwrite each other's remembered file.
  const other = await context.newPage();
  await showEditor(other);
  await choose(other, '2.sav');
  await expect(editor(other).locator('#save-opened-name')).toHaveText('2.sav');

  await overwrite(page);
  await expect(written(page)).toHaveText(/^✅ Overwrote C:.*1\.sav$/);
  // The first window wrote last, yet this one has to reopen 2.sav: its own choice counts before
  // what was remembered most recently.
  await press(other, 'Reopen last save');
  await expect(editor(other).locator('#save-decrypt-status')).toContainText('✅');
  await press(page, 'Reopen last save');
  await expect(editor(page).locator('#save-decrypt-status')).toContainText('✅');
  await expect(editor(page).locator('#save-opened-name')).toHaveText('1.sav');
  await expect(editor(other).locator('#save-opened-name')).toHaveText('2.sav');
});

test('another site in the editor’s frame is not listened to', async ({ page }) => {
  await page.route('http://stranger.test/', (route) =>
    route.fulfill({ contentType: 'text/html', body: 'Hi' }),
  );
  // The frame leaves the editor for a faked page of another origin, while the outer page and its
  // message listener stay as they are.
  await yaml(page).evaluate(() => location.assign('http://stranger.test/'));
  await editor(page).getByText('Hi', { exact: true }).waitFor();
  // Listeners are called in order: when this one has the message, the page's own has decided.
  const calls = page.evaluate(
    () =>
      new Promise((resolve) => {
        let count = 0;
        // Replaces the call to the PC with a counter, so a request that was obeyed would show as
        // 1.
        Object.assign(window.qelt!, { dorvEditorReopenFile: async () => count++ });
        addEventListener('message', () => resolve(count));
      }),
  );
  // The evaluate above is not awaited, because it ends with the message. This empty one returns
  // after it has run, so the listener is in place before anything is posted.
  await page.evaluate(() => undefined);
  await editor(page)
    .locator('body')
    .evaluate(() => parent.postMessage({ qeltEditorRequest: 'reopenFile', id: 'x' }, '*'));
  expect(await calls).toBe(0);
});
