/*
 * Drives the saved-items workspace of the desktop page in a real browser while a simulated PC
 * stands behind it. Most tests put a known collection into the PC's storage first and open the
 * page afterwards, since the page takes its list from there. They then press what a user would
 * press and check two sides: the texts and rows on the page, and the records that the PC holds in
 * the end. Faults set on the simulated PC refuse, delay or lose single calls, so the moment at
 * which one is set decides which call it hits. The status line doubles as the signal that a step
 * is over, which is why it is awaited before storage is read.
 */
import type { Page } from '@playwright/test';
import { sampleItem } from '../simulator/sample_data/item_codes';
import { Random } from '../simulator/sample_data/random';
import { barriers } from './barriers';
import { click } from './buttons';
import { cutOffLabels } from './cut_off';
import { openItems, storedItems, storeItems } from './desktop_saved_items';
import { expect, test } from './fixtures';
import { showIn } from './in_language';

const random = new Random(5);
const [first, second, third] = [sampleItem(random), sampleItem(random), sampleItem(random)];
/**
 * The tests lean on this shape. Opening Guns shows two items, because the path "Guns / Loud" lies
 * inside it, while Shields holds just one and is empty as soon as Gamma leaves. Alpha alone has
 * notes, which lets a test see whether a rename drops them. Counts further down start from these
 * three.
 */
const COLLECTION = [
  { id: 'a', name: 'Alpha', group: 'Guns', serial: first.serial, notes: 'from the raid' },
  { id: 'b', name: 'Beta', group: 'Guns / Loud', serial: second.serial },
  { id: 'c', name: 'Gamma', group: 'Shields', serial: third.serial },
];

const status = (page: Page) => page.locator('#bookmarkStatus');
/**
 * The whole path has to match, so "Guns" does not also find "Guns / Loud", which a match on the
 * visible name could.
 */
const folder = (page: Page, path: string) => page.locator(`#savedFolderNav [data-folder="${path}"]`);
const tiles = (page: Page) => page.locator('.bookmark-row:visible');
/**
 * Asks the PC rather than the page, in stored order. It does not retry, so a test has to await the
 * status line before it calls this.
 */
const storedNames = async (page: Page) => (await storedItems(page)).map(({ name }) => name);

async function openCollection(page: Page): Promise<void> {
  // Storing leads the page away to the simulator, so it has to come before opening. The other way
  // round, the workspace would be closed again.
  await storeItems(page, COLLECTION);
  await openItems(page, 'Saved Items & Community');
}

test('pasted codes get their names, are moved, and only what is shown and marked is sent', async ({
  page,
  simulator: { pc },
}) => {
  await openCollection(page);
  await click(page, '+ Add item codes');
  // One good code and one bad one: the good one must not slip in alone. Had it been added here,
  // the list of new names after the next save would hold four entries instead of three.
  await page.locator('#bookmarkSerial').fill(`${first.serial} nonsense`);
  await click(page, 'Save item(s)');
  await expect(status(page)).toHaveText('Cannot save: code 2 is not a single @U code. Nothing was added.');
  await page.locator('#bookmarkSerial').fill(`${first.serial}\n${first.serial}\n@Uunknown`);
  await click(page, 'Save item(s)');
  await expect(status(page)).toHaveText('Added 3 bookmarks to Default.');
  // The first three stored names belong to the collection and are skipped. The same code pasted
  // twice gives two items, the second with "(2)" after its name, and a code that yields no name
  // gets a numbered one.
  expect((await storedNames(page)).slice(3)).toEqual([first.name, `${first.name} (2)`, 'Saved item 1']);

  await page.getByText('Manage folders').click();
  await page.locator('#bookmarkFolderPath').selectOption('Guns / Loud');
  await click(page, 'Move selected to folder');
  // Beta was in the target folder already, so with the three moved items it shows 4 of the 3 + 3 =
  // 6 saved. The moved ones are still marked, which the delivery below needs.
  await expect(page.locator('#bookmarkCount')).toHaveText('4 shown / 6 saved | 3 selected');
  // The search leaves one of the three marked items in sight. The other two stay marked but
  // hidden, and must not be delivered.
  await page.locator('#bookmarkSearch').fill('(2)');
  await expect(tiles(page)).toHaveCount(1);

  const ana = pc.game.party[1]!;
  // Taken before sending, so that slicing from here later yields just what was delivered, whatever
  // the backpack held already.
  const before = ana.backpack.length;
  await page.locator('#savedSendMode').selectOption('selected');
  await page.locator('#bookmarkTargetSelect').selectOption('1|Ana');
  await expect(page.locator('#bookmarkTargetSummary')).toHaveClass(/ok/);
  await page.locator('#bookmarkSerialCopies').fill('2');
  await click(page, 'Send selected items');
  // One serial, not three, shows that hidden marks do not count. With two copies of it the total
  // is 1 × 2 = 2.
  await expect(page.getByRole('dialog')).toContainText(
    `Deliver 1 serial(s) (2 copies each → 2 total) from "${first.name} (2)" to 1|Ana?`,
  );
  await click(page, 'Send items');
  await expect(status(page)).toContainText('Delivery accepted:');
  // The status line reports that the delivery was accepted, not that it has arrived, so the
  // backpack is read again and again until both copies are in it.
  await expect
    .poll(() => ana.backpack.slice(before).map(({ serial }) => serial))
    .toEqual([first.serial, first.serial]);
  expect(await barriers(page, '.saved-items')).toEqual([]);
  await page.setViewportSize({ width: 1024, height: 768 });
  // Switching the language comes last because the texts expected above are English. Labels are
  // measured after both the size and the language have changed, as either can leave them too
  // little room.
  await showIn(page, 'de');
  expect(await cutOffLabels(page, '.saved-items')).toEqual([]);
});

test('of many items those near the view are drawn, and another folder opens at its top', async ({ page }) => {
  // Items m0 to m99 go to Guns and m100 to m199 to Shields, so m100 is the first one of the second
  // folder. They share one code and differ in id and name.
  const many = Array.from({ length: 200 }, (_, at) => ({
    id: `m${at}`,
    name: `Item ${at}`,
    group: at < 100 ? 'Guns' : 'Shields',
    serial: first.serial,
  }));
  await storeItems(page, many);
  await openItems(page, 'Saved Items & Community');
  await expect(page.locator('#bookmarkCount')).toContainText('200 shown');
  // The line above counts items, this one counts rows, and fewer rows than items means that the
  // rest is not drawn yet. count() does not wait, so the text has to be awaited first.
  expect(await tiles(page).count()).toBeLessThan(200);
  // Scrolling to the last drawn row brings further ones, which makes another row the last. A
  // single scroll may not reach the end, hence the repeated rounds, and the short limit of 500 ms
  // lets a round give up early and scroll again.
  await expect(async () => {
    await tiles(page).last().scrollIntoViewIfNeeded();
    await expect(tiles(page)).toHaveCount(200, { timeout: 500 });
  }).toPass();
  // The list stands at its lower end now. If the new folder kept that position, its first item
  // would be out of view.
  await folder(page, 'Shields').click();
  await expect(page.locator('.bookmark-row[data-id="m100"]')).toBeInViewport();
});

test('a failed load, a refused save and two changes at once lose nothing', async ({
  page,
  simulator: { pc },
}) => {
  await storeItems(page, COLLECTION);
  // Set between storing and opening, which is why openCollection is not used here: the collection
  // has to be on the PC before the page fails to read it.
  pc.faults.set('host.loadSerialBookmarks.refuse', { value: 'The file is locked.' });
  await openItems(page, 'Saved Items & Community');
  await expect(status(page)).toHaveText('The file is locked.');
  await click(page, '+ Add item codes');
  await page.locator('#bookmarkName').fill('Delta');
  await page.locator('#bookmarkSerial').fill('@Udelta');
  await click(page, 'Save item(s)');
  await expect(status(page)).toContainText('Your pasted codes are still in the box.');
  pc.faults.clear();
  // The same press once more, with nothing typed again: this works only if the refused attempt
  // left the name and the code in the form.
  await click(page, 'Save item(s)');
  await expect(status(page)).toHaveText('Bookmark added.');
  // The three old names prove that the failed load was not taken for an empty list. Saving on that
  // basis would have left Delta alone.
  expect(await storedNames(page)).toEqual(['Alpha', 'Beta', 'Gamma', 'Delta']);

  await folder(page, 'Guns').click();
  await page.getByText('Manage folders').click();
  // Refuses a single save, the one of the deletion, so the rename and the new folder below get
  // through. Both items of the folder must then still be there.
  pc.faults.set('host.saveSerialBookmarks.refuse', { times: 1 });
  await click(page, 'Delete folder and contents');
  await click(page, 'Delete');
  await expect(status(page)).toHaveText('Deletion was not saved: Bookmarks could not be saved.');
  await expect(tiles(page)).toHaveCount(2);

  await tiles(page).first().locator('.item-tile-title').click();
  await page.locator('#bookmarkName').fill('Renamed');
  // Spaces at the ends go and runs of them shrink to one, so the folder becomes "Gifts / For Ana",
  // as the status line says below.
  await page.locator('#bookmarkNewFolder').fill(' Gifts /  For   Ana');
  // Both clicks happen within one script run, so the second begins before the PC can have answered
  // the first. Two clicks by Playwright would leave time in between and might miss the clash.
  await page.evaluate(() => {
    for (const id of ['bookmarkSaveBtn', 'bookmarkCreateFolderBtn']) document.getElementById(id)!.click();
  });
  await expect(status(page)).toHaveText('Created folder: Gifts / For Ana.');
  // The folder was created last, yet the new name is stored. A save built on the list from before
  // the rename would bring "Alpha" back. Group and notes show that the rename touched nothing
  // else.
  expect((await storedItems(page))[0]).toMatchObject({
    name: 'Renamed',
    group: 'Guns',
    notes: 'from the raid',
  });
});

test('whoever empties a folder goes along with its items, and what deletes a folder names it', async ({
  page,
  simulator: { pc },
}) => {
  await openCollection(page);
  await folder(page, 'Shields').click();
  await page.getByText('Manage folders').click();
  await click(page, 'Select All');
  await page.locator('#bookmarkFolderPath').selectOption('Guns');
  // The place of the button is measured before the press, because the layout may shift once the
  // folder is gone. The same point is looked at again afterwards.
  const move = (await page.locator('#bookmarkMoveFolderBtn').boundingBox())!;
  const hand = { x: move.x + move.width / 2, y: move.y + move.height / 2 };
  await page.mouse.click(hand.x, hand.y);
  await expect(folder(page, 'Shields')).toHaveCount(0);
  await expect(page.locator('#bookmarkOpenedFolder')).toHaveText('Opened folder: Guns');
  await expect(page.locator('#bookmarkCount')).toHaveText('3 shown / 3 saved | 1 selected');
  // Somebody who presses twice hits the same spot again. Whatever has moved there by then, it must
  // not be the button that deletes the folder just opened.
  const below = await page.evaluate(({ x, y }) => document.elementFromPoint(x, y)?.id, hand);
  expect(below).not.toBe('bookmarkDeleteFolderBtn');

  // Whoever sorts a folder that still holds something goes on there.
  await page.locator('#bookmarkFolderPath').selectOption('Guns / Loud');
  // Gamma is still marked from the first move, so it goes one level deeper. Guns keeps Alpha and
  // therefore stays open, and all three still count as shown because the subfolder belongs to it.
  await click(page, 'Move selected to folder');
  await expect(status(page)).toHaveText('Moved 1 bookmark(s) to Guns / Loud.');
  await expect(page.locator('#bookmarkOpenedFolder')).toHaveText('Opened folder: Guns');
  // The next move is not meant for what has found its place, though it is still in sight.
  await expect(page.locator('#bookmarkCount')).toHaveText('3 shown / 3 saved | 0 selected');

  // Who makes a folder wants the next new items in it, whatever item is open.
  await tiles(page).first().locator('.item-tile-title').click();
  await page.locator('#bookmarkNewFolder').fill('Gifts');
  await click(page, 'Create folder');
  await expect(status(page)).toHaveText('Created folder: Gifts.');
  await click(page, '+ Add item codes');
  await expect(page.locator('#bookmarkGroup')).toHaveValue('Gifts');
  // Assigning the value fires no input event, so the import has to read the box at the moment it
  // is pressed.
  await page.locator('#serialToolsInput').evaluate((input: HTMLTextAreaElement) => {
    input.value = '@Uconverted';
  });
  await click(page, 'Import codes');
  await expect(page.locator('#bookmarkGroup')).toHaveValue('Gifts');
  await click(page, 'Save item(s)');
  await expect(folder(page, 'Gifts')).toHaveAttribute('data-count', '1');

  // Who goes on sorting while the PC still stores the last move means what he marks then.
  await folder(page, 'All').click();
  await tiles(page).nth(0).locator('.item-tile-title').click();
  await page.locator('#bookmarkFolderPath').selectOption('Gifts');
  pc.faults.set('host.saveSerialBookmarks.delay', { value: 2000, times: 1 });
  await click(page, 'Move selected to folder');
  // Clicked while the first move is still held back for two seconds. When its answer comes, it may
  // clear the mark of the item it moved, but not this one, hence "1 selected" below.
  await tiles(page).nth(1).locator('.item-tile-title').click();
  await expect(status(page)).toHaveText('Moved 1 bookmark(s) to Gifts.');
  await expect(page.locator('#bookmarkOpenedFolder')).toHaveText('Opened folder: All');
  await expect(page.locator('#bookmarkCount')).toHaveText('4 shown / 4 saved | 1 selected');

  // That of an item that was only looked at is not chosen for new ones.
  await expect(page.locator('#bookmarkGroup')).not.toHaveValue('Default');
  await click(page, '+ Add item codes');
  await expect(page.locator('#bookmarkGroup')).toHaveValue('Default');

  // Codes that wait in the form go into the folder that is made for them, unless another one was chosen by hand.
  const waiting = page.locator('#bookmarkGroup');
  await page.locator('#bookmarkSerial').fill('@Uwaits');
  for (const name of ['Raid', 'Other']) {
    await page.locator('#bookmarkNewFolder').fill(name);
    await click(page, 'Create folder');
    await expect(status(page)).toHaveText(`Created folder: ${name}.`);
    // In the first round nothing was chosen by hand, so the form follows to Raid. Guns is then
    // picked by hand, and in the second round the new folder Other must leave that choice alone.
    await expect(waiting).toHaveValue(name === 'Raid' ? 'Raid' : 'Guns');
    await waiting.selectOption('Guns');
  }
  await page.locator('#bookmarkSerial').fill('');

  // Of a folder that is made and one that is opened meanwhile, the latter is meant for the next codes.
  await page.locator('#bookmarkNewFolder').fill('Late');
  pc.faults.set('host.saveSerialBookmarks.delay', { value: 2000, times: 1 });
  await click(page, 'Create folder');
  await click(page, '+ Add item codes');
  await expect(page.locator('#bookmarkGroup')).toHaveValue('Late');
  // Opened while the creation of Late is still under way. The answer is awaited on the next line,
  // since the form would show Guns before it in any case and the check would prove nothing.
  await folder(page, 'Guns').click();
  await expect(status(page)).toHaveText('Created folder: Late.');
  await expect(page.locator('#bookmarkGroup')).toHaveValue('Guns');

  // One that is chosen for them during a move stays, and none that is deleted comes back with them.
  await tiles(page).first().locator('.item-tile-title').click();
  await page.locator('#bookmarkFolderPath').selectOption('Gifts');
  pc.faults.set('host.saveSerialBookmarks.delay', { value: 2000, times: 1 });
  await click(page, 'Move selected to folder');
  await click(page, '+ Add item codes');
  await page.locator('#bookmarkGroup').selectOption('Late');
  await expect(status(page)).toHaveText('Moved 1 bookmark(s) to Gifts.');
  await expect(page.locator('#bookmarkGroup')).toHaveValue('Late');
  // Looking at an item of Gifts and then deleting that folder could leave its name in the form.
  // The next codes would bring the folder back, so the form has to fall back to Default.
  await folder(page, 'Gifts').click();
  await tiles(page).first().locator('.item-tile-title').click();
  await click(page, 'Delete folder and contents');
  await click(page, 'Delete');
  await expect(status(page)).toContainText('Deleted folder "Gifts"');
  await expect(page.locator('#bookmarkGroup')).toHaveValue('Default');
});

test('what two windows save at once is all there, however long one of them takes', async ({
  context,
  page,
  simulator: { pc },
}) => {
  const other = await context.newPage();
  await openCollection(page);
  await openItems(other, 'Saved Items & Community');
  await other.getByText('Manage folders').click();
  await other.locator('#bookmarkNewFolder').fill('Gifts');
  await click(page, '+ Add item codes');
  await page.locator('#bookmarkName').fill('Delta');
  await page.locator('#bookmarkSerial').fill('@Udelta');
  // Holds back the next save, whichever window it comes from. The other window therefore has to
  // press first.
  pc.faults.set('host.saveSerialBookmarks.delay', { value: 1500, times: 1 });
  await click(other, 'Create folder');
  // The fault counts as used up once the save of the other window has reached the PC. Pressing
  // earlier could let this window's save take the delay, and the two would not overlap as meant.
  await expect.poll(() => pc.faults.active.size).toBe(0);
  await click(page, 'Save item(s)');
  await expect(status(page)).toHaveText('Bookmark added.');
  await expect(status(other)).toHaveText('Created folder: Gifts.');
  await expect(folder(page, 'Gifts')).toBeVisible();
  // The slow save began before Delta was stored and ends after it. Had it written the list as it
  // was at its start, Delta would be missing here.
  expect(await storedNames(page)).toEqual(['Alpha', 'Beta', 'Gamma', 'Delta']);
});

test('codes that are pasted into one another stay whole, and only what the user marks goes along', async ({
  page,
}) => {
  const box = page.locator('#bookmarkSerial');
  const count = page.locator('#bookmarkCount');
  /** Pastes a code where a click into the box may have put the caret. */
  const paste = async (serial: string) => {
    // The name field serves as a stand for the clipboard: the code is written there, selected and
    // cut, which leaves the field empty and the code ready to paste.
    await page.locator('#bookmarkName').fill(serial);
    for (const key of ['a', 'x']) await page.keyboard.press(`ControlOrMeta+${key}`);
    await box.press('ControlOrMeta+Home');
    for (const key of ['ArrowRight', 'ArrowRight', 'ControlOrMeta+v']) await page.keyboard.press(key);
  };
  await openCollection(page);
  await click(page, '+ Add item codes');
  for (const serial of ['@Uone', '@Utwo']) await paste(serial);
  await expect(box).toHaveValue('@Uone\n@Utwo');
  // The paste takes two steps to undo, one for the text and one for the line break. After both,
  // the box holds the first code as it was.
  for (const _paste of ['text', 'line']) await page.keyboard.press('ControlOrMeta+z');
  await expect(box).toHaveValue('@Uone');
  // Keyboards of phones insert it as text. The next line is begun by hand.
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.insertText('@Utwo');
  // Leaves an empty line at the end, which must not count as a code: two are added, not three.
  await page.keyboard.press('Enter');
  await click(page, 'Save item(s)');
  await expect(status(page)).toHaveText('Added 2 bookmarks to Default.');
  await expect(count).toHaveText('5 shown / 5 saved | 2 selected');

  // A single one lies where it was meant to, and changes nothing that is shown or marked.
  await paste('@Uthree');
  await page.locator('#bookmarkGroup').selectOption('Shields');
  await folder(page, 'Guns').click();
  await page.locator('#bookmarkSearch').fill('beta');
  await click(page, 'Save item(s)');
  await expect(status(page)).toHaveText('Bookmark added.');
  await tiles(page).first().locator('.item-tile-title').click();
  // The box holds the code of Beta, whose tile was just opened. The pasted one must become an item
  // of its own in the folder of Beta, not replace its code.
  await paste('@Ubehind');
  await click(page, 'Save item(s)');
  await expect(status(page)).toHaveText('Bookmark added.');
  // 3 + 2 + 1 + 1 = 7 saved. The mark is still the one on Beta: an added single item does not mark
  // itself.
  await expect(count).toHaveText('1 shown / 7 saved | 1 selected');
  await page.locator('#bookmarkSearch').fill('');
  await page.getByText('Manage folders').click();
  await page.locator('#bookmarkFolderPath').selectOption('Shields');
  await click(page, 'Move selected to folder');
  await expect(status(page)).toHaveText('Moved 1 bookmark(s) to Shields.');
  expect((await storedItems(page)).map(({ group, serial }) => [group, serial])).toEqual([
    ['Guns', first.serial],
    ['Shields', second.serial],
    ['Shields', third.serial],
    ['Default', '@Uone'],
    ['Default', '@Utwo'],
    ['Shields', '@Uthree'],
    ['Guns / Loud', '@Ubehind'],
  ]);
});

test('a pasted code replaces no item unasked, and codes that are not saved yet stay', async ({ page }) => {
  await openCollection(page);
  await page.getByText('Item details and code editor').click();
  await tiles(page).nth(1).locator('.item-tile-title').click();
  await page.locator('#bookmarkSerial').fill('@Uthree');
  await click(page, 'Save item(s)');
  // Answers the question that saving over another code raises. Escape means no, and the last check
  // finds Beta as it was.
  await page.keyboard.press('Escape');
  await folder(page, 'Shields').click();
  await tiles(page).first().locator('.item-tile-title').click();
  // Neither another folder nor a click on another tile may overwrite the typed code. It goes once
  // the user agrees to discard it.
  await expect(page.locator('#bookmarkSerial')).toHaveValue('@Uthree');
  await click(page, '+ Add item codes');
  await click(page, 'Discard');
  await expect(page.locator('#bookmarkSerial')).toHaveValue('');
  expect((await storedItems(page))[1]).toMatchObject(COLLECTION[1]!);
});

test('the items of a friend’s save come in once the account id is given', async ({
  page,
  simulator: { pc },
}) => {
  await openCollection(page);
  await click(page, 'Import from save');
  await click(page, 'Choose .yaml or .sav');
  await page.getByRole('button', { name: /friend\.sav$/ }).click();
  await page.locator('#saveItemsAccount').fill('a1b2c3d4e5f6789012345678901234ab');
  pc.faults.set('host.previewSaveItems.reject', { value: 'The line is gone.', times: 1 });
  await click(page, 'Preview save');
  await expect(page.locator('#saveItemsPreview')).toHaveText('The line is gone.');
  // The account id and the chosen file have to outlast the failed attempt, as neither is given
  // again.
  await click(page, 'Preview save');
  await expect(page.locator('#saveItemsPreview')).toHaveText(
    /^Mo · Level 60: \d+ backpack \+ \d+ equipped items/,
  );
  // The second click of the two must not import again. The number is taken from storage below, so
  // a double import would differ from the one that the page reports.
  await page.locator('#saveItemsCommit').dblclick();
  await expect(status(page)).toHaveText('Opened Mo level 60. Select items below.');
  const imported = (await storedItems(page)).length - COLLECTION.length;
  await expect(page.locator('#saveItemsPreview')).toHaveText(`Imported ${imported} items into Mo level 60.`);
  await expect(page.locator('#bookmarkCount')).toContainText(`${imported} shown`);
  // The next save may go there too, and so may everything else.
  for (const id of ['saveItemsExisting', 'communitySubmitFolder', 'afkBookmarkFolder'])
    await expect(page.locator(`#${id} option[value="Mo level 60"]`)).toHaveCount(1);
});

test('what was done although its answer got lost is not done twice', async ({ page, simulator: { pc } }) => {
  // The PC carries the call out, but its answer does not get back to the page. It happens once per
  // call of this helper, so it has to be set right before the press it is meant for.
  const lose = (method: string) => pc.faults.set(`host.${method}.lost-reply`, { times: 1 });
  await openCollection(page);
  await click(page, '+ Add item codes');
  await page.locator('#bookmarkName').fill('Delta');
  await page.locator('#bookmarkSerial').fill('@Udelta');
  lose('saveSerialBookmarks');
  await click(page, 'Save item(s)');
  await expect(status(page)).toHaveText('Bookmark added.');
  // The page has found out that Delta was stored and has cleared the form. Pressing again
  // therefore asks for codes instead of adding Delta a second time.
  await click(page, 'Save item(s)');
  await expect(status(page)).toHaveText('Paste one or more @U item codes.');
  expect(await storedNames(page)).toEqual(['Alpha', 'Beta', 'Gamma', 'Delta']);

  pc.faults.set('library.slow-review', {});
  await click(page, 'Share a folder');
  await page.locator('#communitySubmitFolder').selectOption('Guns');
  await page.locator('#communitySubmitCreator').fill('Nova');
  await page.locator('#communitySubmitConsent').check();
  lose('communityFolders');
  await click(page, 'Submit for approval');
  const line = page.locator('#communityStatus');
  await expect(line).toContainText('Submitted for approval.');
  await expect(page.locator('#communitySubmitConsent')).not.toBeChecked();

  // A newer version that never got there is not the one that waits there.
  await page.locator('#communitySubmitDescription').fill('Now with notes');
  await page.locator('#communitySubmitConsent').check();
  // Here the call fails before anything is done. An older submission of the same folder waits in
  // the library, and the page must not take it for the new one, so it reports doubt instead of
  // success.
  pc.faults.set('host.communityFolders.reject', { times: 1 });
  await click(page, 'Submit for approval');
  await expect(line).toContainText('The folder may have been submitted');
  pc.faults.clear();

  await page.getByText('Open a shared link or check my submissions').click();
  await click(page, 'My submissions');
  await click(page, 'Guns — Nova · 2 items · pending');
  await page.getByText('Save a local copy or share this folder').click();
  lose('communityFolders');
  await click(page, 'Save folder to My saved items');
  await expect(line).toContainText('Imported 2 entries into “Guns (2)”.');
  // Three from the collection, Delta, and the two imported ones make six. A repeated import after
  // the lost answer would make eight.
  expect(await storedItems(page)).toHaveLength(6);
});

test('a folder is shared, can be used only once approved, and comes back as a new folder', async ({
  context,
  page,
  simulator: { pc },
}) => {
  const line = page.locator('#communityStatus');
  await openCollection(page);
  await click(page, 'Select All');
  await click(page, 'Share a folder');
  // Two choices in a row, to see that the suggested title follows the folder as long as nobody has
  // typed one.
  await page.locator('#communitySubmitFolder').selectOption('Shields');
  await page.locator('#communitySubmitFolder').selectOption('Guns');
  await expect(page.locator('#communitySubmitTitle')).toHaveValue('Guns');
  await expect(page.locator('#communitySubmitCount')).toContainText('2 item entries');
  await page.locator('#communitySubmitCreator').fill('Nova');
  await page.locator('#communitySubmitDescription').fill('For raids');
  await click(page, 'Submit for approval');
  await expect(line).toHaveText('Confirm that you want to share the selected folder.');
  await page.locator('#communitySubmitConsent').check();
  // What another window has taken out since is not shared.
  await storeItems(await context.newPage(), COLLECTION.slice(1));
  // Alpha was taken out of storage by the other window after this one had counted two entries. The
  // submission listed below has one, so the folder is read afresh when it is sent.
  await click(page, 'Submit for approval');
  await expect(line).toContainText('Submitted for approval.');
  // The next one gets a title and notes of its own.
  await page.locator('#communitySubmitFolder').selectOption('Shields');
  await expect(page.locator('#communitySubmitTitle')).toHaveValue('Shields');
  await expect(page.locator('#communitySubmitDescription')).toHaveValue('');
  await expect(page.locator('#communitySubmitCreator')).toHaveValue('Nova');

  // Keeps the submission pending, so that it can be looked at before approval. In that state its
  // items can neither be ticked nor sent.
  pc.faults.set('library.slow-review', {});
  await page.getByText('Open a shared link or check my submissions').click();
  await click(page, 'My submissions');
  await click(page, 'Guns — Nova · 1 items · pending');
  await expect(page.locator('#communityPreviewCount')).toHaveText('1 item entries · pending');
  await expect(page.locator('#communitySelectAll')).toBeDisabled();
  await expect(page.locator('#savedSendBtn')).toBeDisabled();

  pc.faults.clear();
  // The button still says pending, as the list has not been loaded again. Opening the entry
  // fetches its present state.
  await click(page, 'Guns — Nova · 1 items · pending');
  await expect(page.locator('#communityPreviewCount')).toHaveText('1 item entries · approved');
  await page.getByText('Save a local copy or share this folder').click();
  await click(page, 'Save folder to My saved items');
  await expect(line).toContainText('Imported 1 entries into “Guns (2)”.');
  expect(await barriers(page, '.saved-items')).toEqual([]);
  // What is ticked in a submission outlasts a look at the own items. The next press leads back to the library.
  await click(page, 'Select all items');
  for (const view of ['My saved items', 'Community library']) await click(page, view);
  await expect(page.locator('#savedDeliverySelection')).toHaveText('1 item(s) selected · Community library');
  await click(page, 'Community library');
  await expect(line).toContainText('folder(s) on this page.');
  await click(page, 'My saved items');
  // The subfolder is rebuilt below the new name, and the copy does not mix with the existing Guns.
  await folder(page, 'Guns (2) / Loud').click();
  await expect(tiles(page)).toHaveCount(1);
});

test('the library pages and searches, and a large folder is drawn in parts but ticked whole', async ({
  page,
  simulator: { pc },
}) => {
  await openItems(page, 'Saved Items & Community');
  await click(page, 'Community library');
  await click(page, 'Next page');
  await expect(page.locator('#communityStatus')).toHaveText('4 folder(s) on this page.');
  await expect(page.locator('#communityMoreBtn')).toBeDisabled();
  // The last choice wins, and a folder that comes while somebody types takes nothing from him.
  pc.faults.set('host.communityFolders.delay', { value: 500, times: 1 });
  const rows = page.locator('#communityResults button');
  // The delay hits this first choice, so its answer arrives after that of the second. The title
  // has to belong to the second all the same.
  await rows.nth(0).click();
  await rows.nth(1).click();
  const name = await rows.nth(1).locator('span').first().innerText();
  await expect(page.locator('#communityPreviewTitle')).toHaveText(name.split(' — ')[0]!);
  pc.faults.set('host.communityFolders.delay', { value: 500, times: 1 });
  await rows.nth(0).click();
  await page.locator('#communitySearch').click();
  // Seven letters at 150 ms each take about a second, so the folder held back for 500 ms arrives
  // in the middle of the word. If it took the focus, letters would be lost.
  await page.keyboard.type('armoury', { delay: 150 });
  await expect(page.locator('#communitySearch')).toHaveValue('armoury');
  await expect(page.locator('#communityPagination')).toBeHidden();
  // Else a search that still waits for a pause in the typing would close the folder again.
  await page.keyboard.press('Enter');
  await expect(page.locator('#communityFoldersPanel')).not.toHaveAttribute('aria-busy');
  // Playwright refuses to click when several elements match, so this also proves that the search
  // left a single folder.
  await rows.click();
  await expect(page.locator('[data-item-index]')).toHaveCount(100);
  await click(page, 'Select all items');
  await page.locator('[data-item-index="1"]').uncheck();
  await page.locator('#communityPreviewMore').dispatchEvent('click');
  // 200 rows are drawn by now and one was unticked, which leaves 199. The second hundred came up
  // ticked although it was not drawn when everything was selected.
  await expect(page.locator('[data-item-index]:checked')).toHaveCount(199);
  for (const view of ['My saved items', 'Community library']) await click(page, view);
  // The count covers the rows not drawn yet too: 250 items less the one unticked are 249. The trip
  // to the own items and back has not changed it.
  await expect(page.locator('#savedDeliverySelection')).toHaveText(
    '249 item(s) selected · Community library',
  );
});
