/*
 * Tests the save editor as a page of its own, with file dialogs that hand over a real file in the
 * browser's private storage. A test encrypts SAVE into such a file with layOutFile, opens it with
 * openWith, edits and overwrites it, then reads the bytes back with fileOnDisk and decrypts them
 * outside the page. ID ties the steps together, as a file encrypted with it is refused under
 * another id. Simulator faults and calls held by holdService decide when the service fails or
 * answers.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { decryptSave, encryptSave } from '../simulator/services/save_format';
import { barriers } from './barriers';
import { openSample } from './editor_save_page';
import { holdService } from './editor_saves_service';
import { expect, test } from './fixtures';

const ID = '76561198000000001';
/**
 * Holds spellings that parsing and dumping YAML would alter: a number far above 2^53, 1.0, 007, a
 * tag, quotes, a comment and CRLF line ends. Comparing a written file with this string therefore
 * shows whether anything but the typed text has changed.
 */
const SAVE = [
  'state:',
  '  char_name: "007"',
  '  experience:',
  '  - type: Character',
  '    level: 12',
  '    points: 92233720368547758079',
  '  ratio: 1.0',
  '  seed: 007',
  'inventory: !tags',
  '  note: "élan" # kept',
  '',
].join('\r\n');

/** Gives the page's file dialogs a real file of the browser's own, and collects what is written to it. */
async function layOutFile(page: Page, name: string, content: Buffer): Promise<void> {
  // The function runs in the browser and receives its arguments in serialized form, so the bytes
  // travel as base64. atob gives one character for each byte, and charCodeAt turns them into bytes
  // again.
  await page.evaluate(
    async ([file, base64]) => {
      const folder = await navigator.storage.getDirectory();
      const handle = await folder.getFileHandle(file!, { create: true });
      const stream = await handle.createWritable();
      await stream.write(Uint8Array.from(atob(base64!), (sign) => sign.charCodeAt(0)));
      // What is written to the stream reaches the file on close(); until then a reader still sees
      // the old content.
      await stream.close();
      // A second call with the same name changes the file behind a handle that the page already
      // holds. The tests use this to play a game that saves in the meantime.
      Object.assign(window, { showOpenFilePicker: async () => [handle] });
    },
    [name, content.toString('base64')],
  );
}

async function fileOnDisk(page: Page, name: string): Promise<Buffer> {
  const bytes = await page.evaluate(async (file) => {
    const handle = await (await navigator.storage.getDirectory()).getFileHandle(file);
    // The bytes leave the page as a plain array of numbers, from which a Buffer is built on the
    // test's side.
    return [...new Uint8Array(await (await handle.getFile()).arrayBuffer())];
  }, name);
  return Buffer.from(bytes);
}

const yaml = (page: Page) => page.getByRole('textbox', { name: 'Decrypted YAML' });
const opened = (page: Page) => page.locator('#save-decrypt-status');
const written = (page: Page) => page.locator('#save-encrypt-status');

/**
 * No file is named here: the button leads to showOpenFilePicker, which layOutFile has replaced, so
 * that has to be called first.
 */
async function openWith(page: Page, id: string): Promise<void> {
  await page.getByLabel('Steam ID or Epic ID').fill(id);
  await page.getByRole('button', { name: 'Decrypt Save File' }).click();
}

/** Puts the cursor behind a text and types. */
async function typeBehind(page: Page, text: string, typed: string): Promise<void> {
  await yaml(page).click();
  // Uses the editor's own search. Enter selects the match, Escape leaves the search, and
  // ArrowRight collapses the selection to its end. With "level: 1" and "3", the line "level: 12"
  // becomes "level: 132".
  await page.keyboard.press('Control+f');
  await page.keyboard.type(text);
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await page.keyboard.press('ArrowRight');
  await page.keyboard.type(typed);
}

/**
 * Answers the first question and no other. Where the page finds a reason to ask again, the second
 * dialog stays open for the test to examine.
 */
async function overwrite(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Overwrite Existing Save' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Overwrite' }).click();
}

test.beforeEach(async ({ page }) => {
  await page.goto('/desktop/editor/index.html');
});

test('a save is opened, changed in one place and written back over its file', async ({
  page,
  simulator: { pc },
}) => {
  await layOutFile(page, '1.sav', encryptSave(SAVE, ID));
  await openWith(page, '76561198000000002');
  await expect(opened(page)).toContainText('it does not belong to this Steam or Epic ID');
  // A slow machine tells it in a notice.
  await page.locator('[data-about="Steam/Epic ID Error"]').getByRole('button').click();
  await expect(yaml(page)).toBeHidden();

  // What is told late stands until the next try.
  pc.faults.set('save.delay', { value: 1500, times: 1 });
  await openWith(page, '76561198000000003');
  const notice = page.getByRole('alert').filter({ hasText: 'Steam/Epic ID Error' });
  await expect(notice).toBeVisible();
  await openWith(page, ID);
  await expect(notice).toBeHidden();
  await expect(opened(page)).toHaveText('✅ Save file decrypted successfully!');
  expect(await barriers(page)).toEqual([]);
  await yaml(page).getByText('level: 12').click();
  await page.keyboard.press('End');
  await page.keyboard.type('5');
  await page.keyboard.press('Enter');
  await page.keyboard.type('rank: 1');
  await overwrite(page);
  await expect(written(page)).toHaveText('✅ Save file encrypted and overwritten successfully!');
  const text = decryptSave(await fileOnDisk(page, '1.sav'), ID);
  // The 5 lands behind 12, and Enter carries the indentation of four spaces and the CRLF over to
  // the new line. All other characters must come back as they were; trim() removes the final line
  // break of SAVE, which the text read back does not have.
  expect(text).toBe(SAVE.replace('level: 12', 'level: 125\r\n    rank: 1').trim());
});

test('an opening that fails says why and leaves the open save as it is', async ({
  page,
  simulator: { pc },
}) => {
  const clickDecrypt = () => page.getByRole('button', { name: 'Decrypt Save File' }).click();
  await layOutFile(page, '1.sav', encryptSave(SAVE, ID));
  await openWith(page, ID);
  await expect(yaml(page)).toContainText('level: 12');
  for (const [fault, message] of [
    ['save.status', /^❌ Error: HTTP error! status: 500 - The service at \S+ does not work right now\.$/],
    ['save.empty', '❌ Error: Decrypt succeeded, but no YAML content was returned.'],
  ] as const) {
    // The fault hits one request, so each round starts with a service that works and tests its own
    // message.
    pc.faults.set(fault, { times: 1 });
    await clickDecrypt();
    await expect(opened(page)).toHaveText(message);
  }
  // Each file fails for a different reason. 1.txt holds a valid encrypted save, but under a text
  // name it is read as text, and notes.txt is text in the wrong encoding. codes.txt can be read
  // but is not a save.
  for (const [name, buffer, message] of [
    ['photo.sav', Buffer.from('a picture'), 'This is no save file'],
    ['1.txt', encryptSave(SAVE, ID), 'The file holds no text in UTF-8.'],
    ['notes.txt', Buffer.from(SAVE, 'utf16le'), 'The file holds no text in UTF-8.'],
    ['codes.txt', Buffer.from('Paper Tiger: @UgNone\n@UgOther'), 'The file holds no save.'],
  ] as const) {
    const file = { name, mimeType: 'application/octet-stream', buffer };
    await page.getByLabel('Select .sav').setInputFiles(file);
    await expect(page.locator('#save-file-name-text')).toHaveText(name);
    await expect(opened(page)).toContainText(`❌ Error: ${message}`);
  }
  await expect(yaml(page)).toContainText('level: 12');

  // What is still open goes back to its own file.
  await typeBehind(page, 'level: 1', '3');
  await overwrite(page);
  await expect(written(page)).toHaveText(/overwritten successfully/);
  // The file chosen last was codes.txt, yet the write has to reach 1.sav, the file of the text
  // that stayed open.
  expect(decryptSave(await fileOnDisk(page, '1.sav'), ID)).toContain('level: 132');
});

test('of two openings the newer one counts, also for where the text is written', async ({ page }) => {
  const other = encryptSave(SAVE.replace('007', 'Slow'), ID);
  await layOutFile(page, 'slow.sav', other);
  const held = await holdService(page, 'decrypt');
  await openWith(page, ID);
  // Makes sure that the first opening has reached the service before the second begins; otherwise
  // the two might not overlap at all.
  await held.asked;
  await page.getByLabel('Select .sav').setInputFiles({
    name: 'notes.yaml',
    mimeType: 'text/yaml',
    buffer: Buffer.from('name: quick\n'),
  });
  await expect(opened(page)).toHaveText('✅ File loaded successfully!');
  // The older answer arrives now, after the newer file is shown, and must not replace it.
  await held.release();
  await expect(yaml(page)).toContainText('name: quick');

  // A text export is no encrypted file: it needs a place of its own.
  await page.evaluate(() =>
    Object.assign(window, {
      // The title serves as a place from which the test can read the suggested name. The
      // AbortError is what a browser throws when the user closes the dialog.
      showSaveFilePicker: async ({ suggestedName }: { suggestedName: string }) => {
        document.title = suggestedName;
        throw new DOMException('No', 'AbortError');
      },
    }),
  );
  await overwrite(page);
  await expect(written(page)).toHaveText('❌ Save cancelled.');
  await expect(page).toHaveTitle('notes.sav');
  expect(await fileOnDisk(page, 'slow.sav')).toEqual(other);
});

test('a save that cannot be written stays as it was, and the buttons work again', async ({
  page,
  simulator: { pc },
}) => {
  const file = encryptSave(SAVE, ID);
  await layOutFile(page, '1.sav', file);
  await openWith(page, ID);
  await expect(opened(page)).toContainText('✅');
  const button = page.getByRole('button', { name: 'Overwrite Existing Save' });

  pc.faults.set('save.silent', { times: 1 });
  // The clock is replaced after the opening and before the write, so the write's time limit runs
  // on the fake clock. runFor then lets 121 seconds pass at once.
  await page.clock.install();
  await overwrite(page);
  await expect(button).toBeDisabled();
  await page.clock.runFor(121_000);
  await expect(written(page)).toHaveText('❌ Error: The service did not answer in time.');
  await expect(button).toBeEnabled();

  await page.evaluate(() => {
    const refuse = async () => {
      throw new DOMException('Read-only', 'NotAllowedError');
    };
    // The page already holds a handle, so the method is replaced on the prototype, where that
    // handle looks it up too. With the save dialog refusing as well, a download is the way left.
    FileSystemFileHandle.prototype.createWritable = refuse;
    Object.assign(window, { showSaveFilePicker: refuse });
  });
  const download = page.waitForEvent('download');
  await overwrite(page);
  await expect(written(page)).toContainText('Replace your original file with this one.');
  expect((await download).suggestedFilename()).toBe('1.sav');
  expect(await fileOnDisk(page, '1.sav')).toEqual(file);
});

test('overwriting asks again when it would do harm', async ({ page }) => {
  await layOutFile(page, '1.sav', encryptSave(SAVE, ID));
  await openWith(page, ID);
  await expect(opened(page)).toContainText('✅');
  const played = encryptSave(SAVE.replace('level: 12', 'level: 13'), ID);
  await layOutFile(page, '1.sav', played);
  await page.getByLabel('Steam ID or Epic ID').fill('76561198000000002');
  // "level: 12: broken" puts a mapping inside a plain value on one line, which YAML forbids.
  // Together with the newer file and the other id, this gives the question three reasons to name.
  await typeBehind(page, 'level: 12', ': broken');

  await overwrite(page);
  const question = page.getByRole('dialog');
  await expect(question).toContainText('The file has changed since you opened it here.');
  await expect(question).toContainText(`encrypted for the account it was opened with: ${ID}`);
  await expect(question).toContainText('The text is no valid YAML');
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(written(page)).toHaveText('❌ Save cancelled.');
  expect(await fileOnDisk(page, '1.sav')).toEqual(played);

  await openWith(page, ID);
  await question.getByRole('button', { name: 'Discard changes' }).click();
  await expect(yaml(page)).toContainText('level: 13');
  await page.getByLabel('Steam ID or Epic ID').fill('76561198000000002');
  await overwrite(page);
  await question.getByRole('button', { name: 'Overwrite' }).click();
  await expect(written(page)).toContainText('✅');
  // Decrypting with ID succeeds although another id stood in the field: the write keeps to the
  // account the save was opened with.
  expect(decryptSave(await fileOnDisk(page, '1.sav'), ID)).toContain('level: 13');
});

test('a file that is not the text on the page replaces none without a question', async ({
  page,
  simulator: { pc },
}) => {
  const file = encryptSave(SAVE, ID);
  await layOutFile(page, '1.sav', file);
  await openWith(page, ID);
  await expect(opened(page)).toContainText('✅');
  // A correctly encrypted file that holds just the first 100 characters. It decrypts without
  // error, so comparing its text is what reveals it, whereas "done" in the other round cannot be
  // decrypted at all.
  const cutOff = encryptSave(SAVE.slice(0, 100), ID).toString('base64');
  for (const [data, question] of [
    ['done', 'could not decrypt the new file again'],
    [cutOff, 'does not hold the text that stands here'],
  ]) {
    // The faked answer serves one request; those that follow reach the simulator, where the new
    // file is checked.
    await page.route('**/sealbox/**', (route) => route.fulfill({ json: { success: true, data } }), {
      times: 1,
    });
    await overwrite(page);
    await expect(page.getByRole('dialog')).toContainText(question!);
    // Enter has to choose Cancel here, so that a hasty key press leaves the file as it is.
    await page.keyboard.press('Enter');
    await expect(written(page)).toHaveText('❌ Save cancelled.');
  }
  expect(await fileOnDisk(page, '1.sav')).toEqual(file);

  // Another spelling of the same document is no reason to ask, nor is YAML that the page's tools can't work with.
  pc.faults.set('save.structured', { times: 1 });
  await overwrite(page);
  await expect(written(page)).toContainText('✅');
  await typeBehind(page, 'ratio: 1.0', '');
  // insertText enters the block as one piece without key presses, so the editor adds no
  // indentation of its own. The keys 5 and '5' differ in YAML but fall together as property names
  // of a JavaScript object, and the alias *it repeats a node.
  await page.keyboard.insertText("\n  first: &it {b: 1, a: 2}\n  second: *it\n  5: five\n  '5': text");
  await overwrite(page);
  // A file can't be read while it is being replaced.
  await expect(async () => {
    expect(decryptSave(await fileOnDisk(page, '1.sav'), ID)).toContain('second: *it');
  }).toPass();
});

test('a browser without file dialogs tells which download counts, and knows it when it comes back', async ({
  page,
}, testInfo) => {
  const place = testInfo.outputPath('1.sav');
  writeFileSync(place, encryptSave(SAVE, ID));
  await page.evaluate(() =>
    Object.assign(window, { showOpenFilePicker: undefined, showSaveFilePicker: undefined }),
  );
  await page.getByLabel('Steam ID or Epic ID').fill(ID);
  await page.getByLabel('Select .sav').setInputFiles(place);
  await expect(opened(page)).toContainText('✅');
  for (const digit of ['3', '4']) {
    await typeBehind(page, 'level: 1', digit);
    const download = page.waitForEvent('download');
    await overwrite(page);
    // Saving over the chosen file does what a user is told to do with the download. In the second
    // round the page must take this changed file for its own output and write without a further
    // question.
    await (await download).saveAs(place);
    await expect(written(page)).toContainText('The newest download counts.');
    expect(decryptSave(readFileSync(place), ID)).toContain(`level: 1${digit}`);
  }
  // After an hour the game may have written the file as well.
  await page.evaluate((later) => Object.assign(Date, { now: () => later }), Date.now() + 3_600_000);
  await overwrite(page);
  await expect(page.getByRole('dialog')).toContainText('If the game has saved since');
});

test('items that a break has left undecoded are decoded once the service answers', async ({
  page,
  simulator: { pc },
}) => {
  pc.faults.set('serial.status', {});
  await openSample(page);
  const item = page.locator('.save-inv-card').first();
  await expect(item).toContainText('No decode');
  await expect(page.locator('#save-decode-failure')).toContainText('The serial service does not answer');
  pc.faults.clear();
  // Nothing is pressed after clear(), so the page has to ask the service again by itself.
  await expect(page.locator('#save-decode-failure')).toBeEmpty();
  await expect(item).not.toContainText('No decode');
});

test('whoever passes through the text with the Tab key changes nothing', async ({ page }) => {
  await layOutFile(page, '1.sav', encryptSave(SAVE, ID));
  await openWith(page, ID);
  await expect(opened(page)).toContainText('✅');
  await page.getByRole('button', { name: 'Decode & validate inventory' }).focus();
  await page.keyboard.press('Tab');
  await expect(yaml(page)).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(yaml(page)).not.toBeFocused();
  await page.keyboard.press('Shift+Tab');
  // Until something is typed, Tab moves the focus on, as the steps above show. After this
  // character the same key indents the line and the focus stays, which is why the line is expected
  // to begin with spaces.
  await page.keyboard.type('#');
  await page.keyboard.press('Tab');
  await expect(yaml(page)).toBeFocused();
  await expect(yaml(page).locator('.cm-line').first()).toHaveText(/^ +#state:$/);
});

test('the game’s saving counts up to the moment of writing', async ({ page }) => {
  await layOutFile(page, '1.sav', encryptSave(SAVE, ID));
  await openWith(page, ID);
  await expect(opened(page)).toContainText('✅');
  const held = await holdService(page, 'encrypt');
  await overwrite(page);
  await held.asked;
  // The question of overwrite is already answered and the encryption is under way when the file
  // changes. The page has to compare the file once more after the release, just before it writes.
  await layOutFile(page, '1.sav', encryptSave('state: played', ID));
  await held.release();
  await expect(page.getByRole('dialog')).toContainText('The file has changed since you opened it here.');
});

test('unwritten edits survive a slow opening and a reload unless the user gives them up', async ({
  page,
}) => {
  await layOutFile(page, '1.sav', encryptSave(SAVE, ID));
  await openWith(page, ID);
  await expect(opened(page)).toContainText('✅');
  const held = await holdService(page, 'decrypt');
  await openWith(page, ID);
  await held.asked;
  // Typed after the opening was requested, when there was nothing yet to ask about. The question
  // has to come when the answer arrives, and Cancel keeps the edit.
  await typeBehind(page, 'level: 1', '5');
  await held.release();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();

  const question = page.waitForEvent('dialog');
  // The timer lets evaluate return before the reload begins; void keeps the timer's id from being
  // its result. Dismissing the beforeunload dialog means staying on the page.
  await page.evaluate(() => void setTimeout(() => location.reload()));
  expect((await question).type()).toBe('beforeunload');
  await (await question).dismiss();
  await expect(yaml(page)).toContainText('level: 152');
});
