/*
 * Checks what happens to items over longer work: several built side by side, added, repaired in
 * the validator, or opened while something else is still going on. The backpack is read back from
 * the text of the save and decoded slot by slot, so that the tests compare lines and not what the
 * cards say. Again and again the question is whether an item is already in the save, as this
 * decides if it is added, if replacing it needs the user's consent and if a new level applies to
 * it. The last test mixes all of this in a fixed pseudo-random order and checks every slot after
 * each step.
 */
import type { Page } from '@playwright/test';
import { decodeSerial, encodeSerial } from '../simulator/services/serial_format';
import type { Simulator } from '../simulator/simulator';
import { readSaveOutline } from '../src/desktop/editor/save/text/outline';
import { openRoot, part, saveOf, toTab, withItems } from './editor_builder_page';
import { openSample, savedText } from './editor_save_page';
import { expect, test } from './fixtures';

/**
 * SOUND opens in the Trueforge builder as it stands, at level 30 and with seed 1649. SKINNED and
 * LOCKED are made from it and differ only in the skin at the end or in the extra head entry, so
 * they share that level and seed.
 */
const SOUND = '8, 0, 1, 30| 2, 1649|| {4} {8} {9} {13} {22} {41} {51} {56} {65}|';
const SKINNED = `${SOUND} "c", 70|`;
const LOCKED = SOUND.replace('| 2,', '| 9, 1| 2,');
/**
 * The validator finds a slot without a part here and offers to fill it. Until then the line cannot
 * be opened in the Trueforge builder and is shown in the validator.
 */
const LACKS_A_BODY = '18, 0, 1, 50| 2, 1069|| {6} {11} {12} {15} {21} {22} {44} {49} {65}|';
const MODDED = '18, 0, 1, 50| 2, 77|| {6} {8} {9999}|';

/** The lines of the items in the backpack, slot by slot. */
async function backpack(page: Page): Promise<string[]> {
  // Moves to the Save Editor tab and leaves the page there, so a test that goes on in a builder
  // has to switch back first.
  await toTab(page, 'Save Editor');
  return readSaveOutline(await savedText(page)).items.map(({ serial }) => decodeSerial(serial));
}

/** Opens a save, and adds a code to it while the game data are missing. */
async function addWithoutData(page: Page, simulator: Simulator): Promise<void> {
  // Set before the page loads, and not cleared here: the add is still waiting when this returns,
  // and the caller decides when, or whether, the data arrive.
  simulator.pc.faults.set('game-data.missing', {});
  await page.goto('/desktop/editor/index.html');
  await openSample(page, saveOf(SOUND));
  await toTab(page, 'Vuzed Item Builder');
  await page.locator('#serialInput').fill(MODDED);
  await page.locator('#vuzedValidatorBackpackBtn').click();
}

/**
 * "exact" keeps the name from matching other buttons whose label merely contains the word.
 */
const clear = (page: Page) =>
  page.locator('.selected-parts').getByRole('button', { name: 'Clear', exact: true }).click();

test('items are built one after another, and each is added once', async ({ page }) => {
  const send = await withItems(page, LOCKED);
  await send(0, 'Edit in Trueforge');
  const built = page.locator('#finalOutputString');
  await expect(built).toHaveValue(LOCKED);
  const add = page.locator('#addToBackpackBtn');
  // A part of another root begins a second item and leaves LOCKED in the builder. The new one came
  // from no slot, so the button to overwrite goes away.
  await part(await openRoot(page, 'jak_sg', 'Weapons', 'Shotgun ('), 'comp_05_legendary_papertiger').click();
  await expect(page.locator('#overwriteSourceBtn')).toBeHidden();
  await add.click();
  // One item and not two: LOCKED came from the save and is unchanged, so only the shotgun is new.
  await expect(page.getByText('Added 1 item to backpack')).toBeVisible();
  const shotgun = (await backpack(page))[1]!;
  expect(shotgun).toMatch(/^18, 0, 1, 70\| 2, \d+\|\| \{6\}\|$/);

  await toTab(page, 'Vuzed Item Builder');
  // Both items in the builder are already in the save, so this level is meant for the items begun
  // next and must leave those two alone.
  await page.locator('#outputLevel').fill('40');
  const shield = await openRoot(page, 'tor_shield', 'Shields');
  await part(shield, 'comp_05_legendary_glasshouse').click();
  const repkit = await openRoot(page, 'tor_repkit', 'Repkits');
  await repkit.locator('.dep-item.selectable').first().click();
  // Both begun items follow to level 60, while LOCKED stays at 30 and the shotgun at 70. That
  // makes four lines, of which the two that are not yet in the save are picked out below.
  await page.locator('#outputLevel').fill('60');
  const lines = (await built.inputValue()).split('\n');
  expect(lines).toHaveLength(4);
  expect(lines).toEqual(expect.arrayContaining([LOCKED, shotgun]));
  const begun = lines.filter((line) => ![LOCKED, shotgun].includes(line));
  for (const line of begun) expect(line).toContain(', 0, 1, 60|');
  await add.click();
  await expect(page.getByText('Added 2 items to backpack')).toBeVisible();
  // The full list also proves that nothing was added twice: the two items from before stand once
  // each, and the new ones follow in the order of the output.
  expect(await backpack(page)).toEqual([LOCKED, shotgun, ...begun]);

  await toTab(page, 'Vuzed Item Builder');
  // One more part turns the shield, which was saved a moment ago, into unsaved work again. So
  // Clear asks, and after Escape exactly one item is left to add.
  await shield.locator('.dep-item.selectable:not(.selected)').first().click();
  await clear(page);
  await expect(page.getByRole('dialog')).toContainText(
    'Your work on the item in the builder is in no save yet.',
  );
  await page.keyboard.press('Escape');
  await add.click();
  await expect(page.getByText('Added 1 item to backpack')).toBeVisible();
  await clear(page);
  await expect(built).toHaveValue('');

  await send(0, 'Edit in Trueforge');
  await page.locator('#overwriteSourceBtn').click();
  await expect(page.locator('#overwriteSourceBtn')).toBeHidden();
  // The item was just written back to slot 0, so 40 goes to the next one. The output shows the
  // shield at 40 and LOCKED still at 30.
  await page.locator('#outputLevel').fill('40');
  await part(shield, 'comp_05_legendary_glasshouse').click();
  await expect(built).toHaveValue(/^312, 0, 1, 40\|.*\n8, 0, 1, 30\|/);

  // Another character gets both, though they lie in this one's save.
  await add.click();
  // The answer is not used. The call moves to the Save Editor and reads the text there before
  // another save is opened over this one.
  await backpack(page);
  await openSample(page, saveOf(SKINNED));
  await toTab(page, 'Vuzed Item Builder');
  // Neither item has changed since the last add, but the save is a different one. Being in the
  // save has to be judged for the save that is open now, so both are added.
  await add.click();
  await expect(page.getByText('Added 2 items to backpack')).toBeVisible();
});

test('an item that was only looked at, checked or added is in nobody’s way', async ({ page }) => {
  const send = await withItems(page, SOUND, SKINNED);
  const built = page.locator('#finalOutputString');
  // Writes a new seed into the slot from the other builder, so that the copy in the Trueforge
  // builder no longer matches what the save holds.
  const changeInModdedBuilder = async (slot: number) => {
    await send(slot, 'Edit in Modded builder');
    await page.locator('#mi_outputSeed').fill('7');
    await page.locator('#mi_overwriteSourceBtn').click();
    await expect(page.getByText(`Item overwritten in slot ${slot}`)).toBeVisible();
  };
  await send(0, 'Edit in Trueforge');
  await expect(built).toHaveValue(SOUND);
  await changeInModdedBuilder(0);
  // The item that was opened first has not been worked on here, so it gives way without a
  // question, even though its slot has changed meanwhile.
  await send(1, 'Edit in Trueforge');
  await expect(built).toHaveValue(SKINNED);

  const validate = page.locator('.selected-parts').getByRole('button', { name: 'Validate' });
  await validate.click();
  await page.locator('#outputLevel').fill('33');
  await page.locator('#addToBackpackBtn').click();
  await expect(page.getByText('Added to backpack')).toBeVisible();
  // Slot 2 is the item that was just added. Changing it elsewhere must not turn the copy left in
  // the builder into unsaved work, so Clear has to run through unasked.
  await changeInModdedBuilder(2);
  await toTab(page, 'Vuzed Item Builder');
  await clear(page);
  await expect(built).toHaveValue('');

  // Checking a code by itself is no work on it either. The code in the validator has to make room
  // for the shield at the end without a question.
  await page.locator('#validateSerialBtn').click();
  await part(await openRoot(page, 'classmod_dark_siren', 'ClassMods'), 'comp_05_legendary_tuba').click();
  await expect(built).toHaveValue(/^254, 0, 1, 70\| 2, \d+\|\| \{\d+\}\|$/);
  await part(await openRoot(page, 'tor_shield', 'Shields'), 'comp_05_legendary_glasshouse').click();
  await validate.click();
  await expect(page.locator('#serialInput')).toHaveValue(/^312, /);
});

test('an item keeps its slot from the validator to the builder, whatever is opened meanwhile', async ({
  page,
}) => {
  const send = await withItems(page, LACKS_A_BODY, MODDED);
  await send(0, 'Edit in Trueforge');
  // The slot stays with the item in the validator although it could not be opened in the builder.
  await expect(page.locator('#vuzedValidatorOverwriteBtn')).toHaveText(/Overwrite Slot 0$/);
  await send(1, 'Edit in Modded builder');
  const code = page.locator('#mi_finalOutputString');
  await expect(code).toHaveValue(MODDED);

  await toTab(page, 'Vuzed Item Builder');
  // The button fills the missing slot and takes the item over into the builder. Slot 0 has to go
  // with it, although slot 1 was opened in the other builder in between.
  await page.locator('[data-missing-slot-row="0"]').getByRole('button').click();
  await expect(page.locator('#finalOutputString')).not.toHaveValue('');
  await page.locator('#overwriteSourceBtn').click();
  await expect(page.getByText('Item overwritten in slot 0')).toBeVisible();

  await toTab(page, 'Modded Item Builder');
  // The code of slot 1 is changed by hand and pushed, which keeps the slot, so the overwrite below
  // goes to slot 1.
  await code.fill(MODDED.replace('{9999}', '{9}'));
  await page.getByRole('button', { name: 'Push to Modded Builder' }).click();
  await page.locator('#mi_overwriteSourceBtn').click();
  await expect(page.getByText('Item overwritten in slot 1')).toBeVisible();
  const [first, second] = await backpack(page);
  // The part that was filled in stands between {6} and {11}, and seed 1069 shows that it is still
  // the item of slot 0.
  expect(first).toMatch(/^18, 0, 1, 50\| 2, 1069\|\| \{6\} \{\d+\} \{11\}/);
  expect(second).toBe(MODDED.replace('{9999}', '{9}'));
});

test('a name behind a pasted code stays out of the save', async ({ page }) => {
  await withItems(page, SOUND);
  // A serial with a name behind it, as one text. Both ways in have to take the serial and leave
  // the name, so the same clean line is expected twice at the end.
  const shared = `${encodeSerial(MODDED)} Hellwalker`;
  await toTab(page, 'Vuzed Item Builder');
  await page.locator('#serialInput').fill(shared);
  await page.locator('#vuzedValidatorBackpackBtn').click();
  await expect(page.getByText('Added to backpack')).toBeVisible();
  await toTab(page, 'Modded Item Builder');
  await page.getByLabel('Paste Existing Item Code').fill(shared);
  await page.getByRole('button', { name: 'Parse Code' }).click();
  await expect(page.locator('#mi_finalOutputString')).toHaveValue(MODDED);
  await page.locator('#mi_addToBackpackBtn').click();
  await expect(page.getByText('Added to backpack')).toBeVisible();
  expect(await backpack(page)).toEqual([SOUND, MODDED, MODDED]);
});

test('the item that is begun after another has neither its slot, its skin nor its seed', async ({ page }) => {
  // An init script runs before the page's own scripts, so the seed is already stored when the
  // editor starts. New items then get 321 and not a random number, which makes any seed carried
  // over from SKINNED visible.
  await page.addInitScript(() => localStorage.setItem('permanentSeed', '321'));
  const send = await withItems(page, SKINNED);
  await send(0, 'Edit in Trueforge');
  await expect(page.locator('#overwriteSourceBtn')).toBeVisible();
  await clear(page);
  await part(await openRoot(page, 'classmod_dark_siren', 'ClassMods'), 'comp_05_legendary_tuba').click();
  // Level 70, seed 321, one part and nothing behind it: with anything left of SKINNED the line
  // would show level 30, seed 1649 or the skin.
  await expect(page.locator('#finalOutputString')).toHaveValue(/^\d+, 0, 1, 70\| 2, 321\|\| \{\d+\}\|$/);
  await expect(page.locator('#overwriteSourceBtn')).toBeHidden();

  await send(0, 'Edit in Modded builder');
  const overwrite = page.locator('#mi_overwriteSourceBtn');
  await expect(overwrite).toBeVisible();
  // Begins a class mod in the Modded builder through its lists and picks a part from the keyboard.
  // It waits for no result, so callers check the output themselves.
  const beginClassMod = async () => {
    await page.locator('#mi_simpleTypeSelect').selectOption('Class mod');
    await page.locator('#mi_simpleManufacturerSelect').selectOption({ index: 1 });
    await page
      .locator('#item-editor-tab [data-mi-dep-filter="inv_comp"] .mi-slot-cand-dropdown-trigger:visible')
      .click();
    await page.keyboard.press('Enter');
    await page.keyboard.press('Enter');
  };
  await beginClassMod();
  await expect(page.locator('#mi_finalOutputString')).toHaveValue(/^\d+, 0, 1, 70\| 2, 321\|\| \{\d+\}\|$/);
  await expect(overwrite).toBeHidden();

  // What is set once the item is written is for the next one, and no work on this one.
  await send(0, 'Edit in Modded builder');
  // The class mod begun before is in no save, so opening slot 0 over it has to be confirmed.
  await page.getByRole('button', { name: 'Discard changes' }).click();
  await overwrite.click();
  await expect(overwrite).toBeHidden();
  // The item has been written and nothing is left to do on it, so 40 is kept for the one begun
  // next.
  await page.locator('#mi_outputLevel').fill('40');
  const expectNextAtLevel40 = async () => {
    await beginClassMod();
    await expect(page.locator('#mi_finalOutputString')).toHaveValue(/^\d+, 0, 1, 40\| 2, 321\|\| \{\d+\}\|$/);
  };
  await expectNextAtLevel40();
  // It stays set while the builder shows another item, and then a code in the place of that one's.
  await send(0, 'Edit in Modded builder');
  await page.getByRole('button', { name: 'Discard changes' }).click();
  await expect(overwrite).toBeVisible();
  // Emptying the field and then filling in a serial of level 30 must not change the level set for
  // new items. The class mod begun afterwards still has to come out at 40.
  for (const code of ['', encodeSerial(SOUND)]) await page.locator('#mi_finalOutputString').fill(code);
  await expectNextAtLevel40();
});

test('a level is set once for all items that are begun, also when the validator repairs one', async ({
  page,
}) => {
  const send = await withItems(page, SKINNED);
  await toTab(page, 'Vuzed Item Builder');
  const [level, built] = [page.locator('#outputLevel'), page.locator('#finalOutputString')];
  // Set before there is any item, so that the first one begun already takes it.
  await level.fill('40');
  await part(await openRoot(page, 'jak_sg', 'Weapons', 'Shotgun ('), 'comp_05_legendary_papertiger').click();
  await page.locator('.selected-parts').getByRole('button', { name: 'Validate' }).click();
  // Filling the slot from the validator must work on the same item: {8} joins {6} at level 40, and
  // does not start again at 70.
  await page.locator('[data-missing-slot-row="0"]').getByRole('button').click();
  await expect(built).toHaveValue(/^18, 0, 1, 40\| 2, \d+\|\| \{6\} \{8\}\|$/);
  const shield = part(await openRoot(page, 'tor_shield', 'Shields'), 'comp_05_legendary_glasshouse');
  await shield.click();
  await expect(built).toHaveValue(/^312, 0, 1, 40\|.*\n18, 0, 1, 40\|/);
  // Neither of the two is in a save yet, so one change of the level reaches both lines.
  await level.fill('41');
  await expect(built).toHaveValue(/^312, 0, 1, 41\|.*\n18, 0, 1, 41\|/);

  await send(0, 'Edit in Trueforge');
  await page.getByRole('button', { name: 'Discard changes' }).click();
  // The opened item brings its own level 30 and does not take the 41 that was set. After it is
  // cleared, the next shield is at 41 again, with neither the level nor the skin of SKINNED.
  await expect(built).toHaveValue(SKINNED);
  await clear(page);
  await shield.click();
  await expect(built).toHaveValue(/^312, 0, 1, 41\| 2, \d+\|\| \{\d+\}\|$/);

  // Going back to one that lies in a save gives its level to no other.
  await page.locator('#addToBackpackBtn').click();
  await expect(page.getByText('Added to backpack')).toBeVisible();
  await part(await openRoot(page, 'jak_sg', 'Weapons', 'Shotgun ('), 'comp_05_legendary_papertiger').click();
  // The shield is in the save at 41 by now, so only the new shotgun takes 42.
  await level.fill('42');
  await (await openRoot(page, 'tor_shield', 'Shields')).locator('.selectable:not(.selected)').first().click();
  // Picking a part of the shield shows that item's own level in the field, 41. The class mod begun
  // next must still get 42, the level last set, and the shotgun must keep its 42.
  await expect(level).toHaveValue('41');
  await part(await openRoot(page, 'classmod_dark_siren', 'ClassMods'), 'comp_05_legendary_tuba').click();
  await expect(built).toHaveValue(/^254, 0, 1, 42\|.*\n312, 0, 1, 41\|.*\n18, 0, 1, 42\|/);
});

test('a code that was changed by hand is worked on as it stands, and not dropped unasked', async ({
  page,
}) => {
  const send = await withItems(page, SOUND);
  await toTab(page, 'Vuzed Item Builder');
  const [code, card] = [page.locator('#serialInput'), page.locator('#serialValidationResult')];
  await code.fill(LACKS_A_BODY);
  await page.locator('#validateSerialBtn').click();
  // Nine parts in the line give nine buttons. The last of them is the one for {65}, which is
  // removed further down.
  await expect(card.getByRole('button', { name: 'Remove' })).toHaveCount(9);
  await code.focus();
  // Characters 10 and 11 of the line are the "50" of the level, so typing replaces just that with
  // 41. Real key presses in a selection are used in order to change the code as a user would, and
  // not as a whole new text.
  await code.evaluate((field: HTMLTextAreaElement) => field.setSelectionRange(10, 12));
  await page.keyboard.type('41');
  // The list of parts belonged to the old text. A removal based on it could undo what was typed,
  // so it gives way to a notice until the code is checked again.
  await expect(card).toHaveText('The code above has changed. Check it again to see its parts.');
  await send(0, 'Edit in Trueforge');
  await expect(page.getByRole('dialog')).toContainText('is in no save yet');
  await page.keyboard.press('Escape');
  await toTab(page, 'Vuzed Item Builder');
  await page.locator('#validateSerialBtn').click();
  await card.getByRole('button', { name: 'Remove' }).last().click();
  // Both changes have to be there: the level typed by hand and the part removed by button.
  await expect(code).toHaveValue(LACKS_A_BODY.replace(' 50|', ' 41|').replace(' {65}', ''));
});

test('a code is added once the game data are there, and a serial at the level that is shown', async ({
  page,
  simulator,
}) => {
  await addWithoutData(page, simulator);
  await expect(page.getByText('This is done as soon as they are there.')).toBeVisible();
  // The add was pressed before and is not pressed again. It has to finish by itself once the data
  // can be loaded.
  simulator.pc.faults.clear();
  await expect(page.getByText('Added to backpack')).toBeVisible();

  await toTab(page, 'Modded Item Builder');
  await page.locator('#mi_finalOutputString').fill(encodeSerial(MODDED));
  // The level field shows 50 only after the serial has been read. Waiting for this keeps the 33
  // below from being overwritten by a late answer.
  await expect(page.locator('#mi_outputLevel')).toHaveValue('50');
  await page.locator('#mi_outputLevel').fill('33');
  const [seed, add] = [page.locator('#mi_outputSeed'), page.locator('#mi_addToBackpackBtn')];
  const before = await seed.inputValue();
  // Only the level is applied to a serial that has not been pushed. With the seed changed as well
  // the add is refused, and with the seed put back it goes through at level 33.
  await seed.fill('5');
  await add.click();
  await expect(page.locator('#mi_errorMessage')).toContainText('Press "Push to Modded Builder" first');
  await seed.fill(before);
  await add.click();
  await expect(page.getByText('Added to backpack')).toBeVisible();
  expect(await backpack(page)).toEqual([SOUND, MODDED, MODDED.replace(' 50|', ' 33|')]);
});

test('a save is written and another one opened while a code waits for game data that do not come', async ({
  page,
  simulator,
}) => {
  await addWithoutData(page, simulator);
  await expect(page.locator('#serialValidationResult')).toHaveText('Waiting for the game data...');
  // The waiting add must not block the save: its text can be read, and still holds the one item.
  expect(await backpack(page)).toEqual([SOUND]);
  await openSample(page, saveOf(SKINNED));
  // Polled because just after the file is chosen the text of the earlier save may still be read.
  await expect.poll(() => backpack(page)).toEqual([SKINNED]);
  await toTab(page, 'Vuzed Item Builder');
  simulator.pc.faults.clear();
  // The add was asked for with the first save open. Now that the data come it has to give up, not
  // put its code into the save that took the other's place.
  await expect(page.locator('#errorMessage')).toContainText('Another save was opened meanwhile.');
  expect(await backpack(page)).toEqual([SKINNED]);
});

test('a code that is pasted over an item can go into its slot, once', async ({ page }) => {
  const send = await withItems(page, LACKS_A_BODY, SOUND, MODDED);
  const [code, overwrite] = [page.locator('#serialInput'), page.locator('#vuzedValidatorOverwriteBtn')];
  await send(0, 'Edit in Trueforge');
  await expect(code).toHaveValue(LACKS_A_BODY);
  // The text is replaced in one go, without the field being empty in between, so the code counts
  // as a new version of the item in slot 0.
  await code.fill(encodeSerial(SKINNED));
  await expect(overwrite).toHaveText(/Validate & Overwrite Slot 0$/);
  await overwrite.click();
  await expect(page.getByText('Item overwritten in slot 0')).toBeVisible();
  await expect(overwrite).toBeHidden();
  // The slot was used up by the overwrite, so the next code has no claim to it.
  await code.fill(encodeSerial(LOCKED));
  await expect(overwrite).toBeHidden();

  await send(2, 'Edit in Trueforge');
  await expect(overwrite).toHaveText(/Overwrite Slot 2$/);
  // Here the field is emptied before the next code comes. That cuts the tie to slot 2, and the
  // code is one that can only be added.
  await code.fill('1');
  await code.press('Backspace');
  await code.fill(encodeSerial(LOCKED));
  await expect(overwrite).toBeHidden();

  // The slot of an item in a builder is that one's own.
  await send(1, 'Edit in Modded builder');
  await expect(page.locator('#mi_overwriteSourceBtn')).toHaveText(/Overwrite Slot 1$/);
  // Parsing begins an item of its own in the Modded builder, so slot 1 is no longer offered. The
  // final check shows that of the three slots only the first was changed.
  await page.getByLabel('Paste Existing Item Code').fill(encodeSerial(LOCKED));
  await page.getByRole('button', { name: 'Parse Code' }).click();
  await expect(page.locator('#mi_finalOutputString')).toHaveValue(LOCKED);
  await expect(page.locator('#mi_overwriteSourceBtn')).toBeHidden();
  expect(await backpack(page)).toEqual([SKINNED, SOUND, MODDED]);
});

test('whoever has gone on is told that his item can be opened, and is not led to it', async ({ page }) => {
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Everything under this path is held until answer is called, so the click on the first item
  // below cannot be carried out at once.
  await page.route('**/brask/**', async (route) => {
    await answered;
    await route.continue();
  });
  await withItems(page, SOUND, MODDED);
  const open = page.locator('#backpack-items-content').getByRole('button', { name: 'Edit in Trueforge' });
  await open.first().click();
  // Opening the details of the other item is what counts as having gone on. When the answer comes,
  // the page must stay where it is and only say that the item is ready, so a second click is
  // needed to open it.
  await page.getByRole('button', { name: 'Details' }).last().click();
  answer();
  await expect(page.getByText('The item can be opened now.')).toBeVisible();
  await expect(open.first()).toBeVisible();
  await open.first().click();
  await expect(page.locator('#finalOutputString')).toHaveValue(SOUND);
});

/** What players do with items of a save, in no order. Whatever is not there is left out. */
const STEPS = [
  '.backpack-slot-item[data-slot="SLOT"] .save-inv-open-trueforge-btn',
  '.backpack-slot-item[data-slot="SLOT"] .save-inv-open-modded-btn',
  '#outputLevel',
  '#mi_outputLevel',
  '.selected-parts [data-builder-action="validate"]',
  '.selected-parts [data-builder-action="clearPicks"]',
  '[data-builder-action="clearBuilder"]',
  '#serialValidationResult .part-row button',
  '#serialValidationResult [title="Clear builder and apply these parts"]',
  '#mi_pushModdedBuilderBtn',
  ...['#overwriteSourceBtn', '#vuzedValidatorOverwriteBtn', '#mi_overwriteSourceBtn'],
  ...['#overwriteSourceBtn', '#vuzedValidatorOverwriteBtn', '#mi_overwriteSourceBtn'],
];

// The overwrite buttons are listed twice in STEPS, so six of its sixteen entries are overwrites.
// Steps may change levels and parts but leave the seeds alone, so comparing seeds is enough to see
// an item in a wrong slot.
test('whatever is done with items in both builders, every slot holds its own', async ({ page }) => {
  test.slow();
  // Each item is known by its seed.
  const items = [SOUND, LACKS_A_BODY, MODDED, SKINNED.replace('1649', '1650')];
  // The seeds are 1649, 1069, 77 and 1650. SKINNED would have the seed of SOUND, so it gets
  // another one above to keep the two apart.
  const seedOf = (line: string) => /\| 2, (\d+)\|/.exec(line)?.[1];
  await withItems(page, ...items);
  await expect(page.locator('#backpack-items-count')).toHaveText('(4 items)');
  let state = 7;
  const random = (below: number) => {
    // A fixed start gives the same steps on each run, so a failure can be repeated. From 7 the
    // first state is 337897, and modulo 16 that is 9, the button that pushes into the Modded
    // builder. The products stay far below the limit for exact integers.
    state = (state * 48_271) % 2_147_483_647;
    return state % below;
  };
  const discard = page.getByRole('button', { name: 'Discard changes' });
  const log: string[] = [];
  let overwritten = 0;
  for (let step = 0; step < 70; step++) {
    // The slot is drawn at each step, also for a selector without SLOT in it. Drawing it only when
    // needed would shift all later numbers and give another sequence.
    const selector = STEPS[random(STEPS.length)]!.replace('SLOT', String(random(items.length)));
    const tab = selector.startsWith('.backpack')
      ? 'Save Editor'
      : /mi_|clearBuilder/.test(selector)
        ? 'Modded Item Builder'
        : 'Vuzed Item Builder';
    await toTab(page, tab);
    const control = page.locator(selector).first();
    // Neither check waits, so a control that is not there is passed over at once. A skipped step
    // still counts towards the 70.
    if (!(await control.isVisible()) || !(await control.isEnabled())) continue;
    log.push(selector);
    if (selector.endsWith('Level')) await control.fill(String(10 + random(50)));
    else await control.click();
    // An action can stay busy because a question is open, and would then never end by itself. So
    // the question is answered inside the loop, with the choice that lets the action go on.
    while (await page.locator('[aria-busy="true"]').count()) {
      if (await discard.isVisible()) await discard.click();
      await page.waitForTimeout(20);
    }
    // A question that is open with nothing busy is declined, so that it does not cover the
    // controls of the next step.
    if (await page.locator('dialog.question').isVisible()) await page.keyboard.press('Escape');
    if (/overwrite/i.test(selector)) overwritten++;
    // The log of selectors is the message, so a failure shows the steps that led to it.
    expect((await backpack(page)).map(seedOf), log.join('\n')).toEqual(items.map(seedOf));
  }
  // Steps can be skipped, so this guards against a run that passes because hardly anything was
  // written: at least five clicks on an overwrite button are needed.
  expect(overwritten).toBeGreaterThan(4);
});
