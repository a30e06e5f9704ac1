/*
 * Follows items on their way between a save and the two builders, and checks that each one ends in
 * its own slot, unchanged but for what was edited. Most tests open a save with known lines through
 * withItems, which answers with a function that sends the item of a slot to a builder, and at the
 * end compare the whole text of the save with saveOf. Several tests hold a converter request back,
 * do something else in the meantime and then let it go, to show that a late answer does no harm.
 * Others count on a question being asked before unsaved work is replaced.
 */
import type { Page } from '@playwright/test';
import { encodeSerial } from '../simulator/services/serial_format';
import { click } from './buttons';
import { openBuilder, openRoot, part, saveOf, toTab, withItems } from './editor_builder_page';
import { openSample, savedText } from './editor_save_page';
import { expect, test } from './fixtures';

/**
 * In these lines the fourth number is the level, the number after "2," is the seed, and the parts
 * follow the double bar. FIRST and SECOND have the same head and differ only in their parts, so
 * the parts tell which of the two is shown.
 */
const FIRST = '18, 0, 1, 50| 2, 77|| {6} {8}|';
const SECOND = '18, 0, 1, 50| 2, 77|| {2} {11} {9999}|';

/** Holds the next request to the converter back, and answers with the way to let it go. */
const holdNextRequest = (page: Page) =>
  new Promise<() => Promise<void>>((resolve) => {
    // The promise resolves when the request arrives, not when it is answered, so awaiting it
    // proves that the conversion is under way. With times set to 1 only that one request is held;
    // whatever the page asks afterwards goes straight through.
    void page.route('**/api.php', (route) => resolve(() => route.continue()), { times: 1 });
  });

/**
 * Returns right after the click. The caller has to wait for the outcome, or answer the question if
 * the builder still holds unsaved work.
 */
async function parse(page: Page, code: string): Promise<void> {
  await page.getByLabel('Paste Existing Item Code').fill(code);
  await page.getByRole('button', { name: 'Parse Code' }).click();
}

/** Opens a save and a builder, and answers with a check that the save is still as it was. */
async function withSave(page: Page, builder: Parameters<typeof openBuilder>[1]) {
  // The text is read before the builder is used, and compared as a whole later, so an added,
  // changed or lost item would show. The returned check leaves the page on the Save Editor tab.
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
  // Four cases: the pair as lines and as serials, each in both builders. The save is compared once
  // after the last, which is enough, as an item added in any pass would still be in it.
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
  // Held before the click, so that the conversion started by "Validate & Add" is the one that is
  // caught. FIRST is entered as a serial because a serial has to be converted before it can be
  // judged.
  const held = holdNextRequest(page);
  await page.locator('#serialInput').fill(encodeSerial(FIRST));
  await add.click();
  const release = await held;
  // While FIRST is still waiting, the field and the validator go over to SECOND. When the answer
  // for FIRST comes, the button must add neither: not SECOND, for which it was not pressed, and
  // not FIRST, which is no longer there.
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
  // The push has to be finished before the output is read. Otherwise the check could pass on
  // SECOND just before the late answer replaced it.
  await expect(push).not.toHaveAttribute('aria-busy');
  await expect(output).toHaveValue(SECOND);
});

test('a line written over the picks follows the fields, until the picks change', async ({ page }) => {
  await openBuilder(page, 'Modded Item Builder');
  const output = page.locator('#mi_finalOutputString');
  await parse(page, FIRST);
  // The name in front is not part of the code: the serial expected below is that of SECOND alone,
  // and the next change of a field writes the line without it.
  await output.fill(`Vex: ${SECOND}`);
  await expect(page.locator('#mi_finalOutputBase85')).toHaveValue(encodeSerial(SECOND));
  await page.locator('#mi_outputLevel').fill('33');
  await expect(output).toHaveValue(SECOND.replace('50', '33'));
  // The paste field still holds FIRST, so parsing again brings back the picks in place of the line
  // typed over them. That line was unsaved work, hence the question.
  await page.getByRole('button', { name: 'Parse Code' }).click();
  await click(page, 'Discard changes');
  await page.locator('#mi_outputLevel').fill('34');
  await expect(output).toHaveValue(FIRST.replace('50', '34'));

  // What is typed counts, also beyond what the game makes.
  await page.locator('#mi_outputLevel').fill('99');
  // Both fields are written out as typed: FIRST becomes "18, 0, 1, 99| 2, 9999|| {6} {8}|".
  // Leaving the field with Tab makes sure the seed is taken up.
  await page.locator('#mi_outputSeed').fill('9999');
  await page.keyboard.press('Tab');
  await expect(output).toHaveValue(FIRST.replace('50', '99').replace('77', '9999'));
});

/**
 * The head carries more than level and seed: entries 9, 10 and 11 and a third number after the
 * seed. A builder that rebuilt the head from its own fields alone would drop some of these.
 */
const ODD = '18, 0, 1, 50| 9, 1| 10, 1| 2, 1067, 7| 11, 5|| {6} {8} {11} {12} {15} {21} {22} {44} {49} {65}|';
const SOUND = '8, 0, 1, 30| 2, 1649|| {4} {8} {9} {13} {22} {41} {51} {56} {65}|';
/**
 * The Trueforge builder does not take this line up; it is shown in the validator instead, while
 * the builder's output stays empty.
 */
const REFUSED = '18, 0, 1, 50| 2, 1069|| {6} {8} {11} {12} {15} {21} {22} {27} {44} {49} {65}|';
const TURRET = '297, 0, 1, 50| 2, 5|| {1} {3}|';

/**
 * For each builder: the button on the item's card, the tab, the output line and the level field.
 */
const builders = [
  ['Edit in Trueforge', '#trueforge-tab', '#finalOutputString', '#outputLevel'],
  ['Edit in Modded builder', '#item-editor-tab', '#mi_finalOutputString', '#mi_outputLevel'],
] as const;

test('an item comes back from either builder as it went, but for what was changed last', async ({ page }) => {
  const items = [ODD, TURRET, REFUSED];
  const send = await withItems(page, ...items);
  // Six round trips without any edit, three items through two builders. A name given as a string
  // matches part of a label, so the search also finds the validator's "Validate & Overwrite"
  // button, which is the one that REFUSED gets.
  for (const [button, tab] of builders) {
    for (const slot of items.keys()) {
      await send(slot, button);
      await page
        .locator(tab)
        .getByRole('button', { name: `Overwrite Slot ${slot}` })
        .click();
      await expect(page.getByText(`Item overwritten in slot ${slot}`)).toBeVisible();
    }
  }
  await toTab(page, 'Save Editor');
  expect(await savedText(page)).toBe(saveOf(...items));

  // Slot 0 is sent to each builder in turn, with level 33 in the first and 34 in the second. By
  // the second pass the slot already holds level 33, so the line expected is still ODD with only
  // its level replaced.
  for (const [at, [button, tab, code, level]] of builders.entries()) {
    await send(0, button);
    if (at === 0) {
      await page.locator('.selected-parts').getByRole('button', { name: 'Validate' }).click();
      // The validator holds only a copy, which has no way of its own into the save.
      await expect(page.locator('#vuzedValidatorOverwriteBtn')).toBeHidden();
    }
    await page.locator(level).fill(String(33 + at));
    await expect(page.locator(code)).toHaveValue(ODD.replace('50|', `${33 + at}|`));
    const overwrite = page.locator(tab).getByRole('button', { name: 'Overwrite Slot 0' });
    await expect(overwrite).toBeInViewport({ ratio: 1 });
    // A double click must write only once. The button goes away once the item is back in its slot,
    // and the other two items have to stay as they were.
    await overwrite.dblclick();
    await expect(overwrite).toBeHidden();
    await toTab(page, 'Save Editor');
    expect(await savedText(page)).toBe(saveOf(ODD.replace('50|', `${33 + at}|`), TURRET, REFUSED));
  }
});

test('an item is never offered for the slot of another, in whatever builder that was opened', async ({
  page,
}) => {
  const send = await withItems(page, ODD, SOUND, REFUSED);
  // getByRole leaves out hidden elements, so a button that exists but is not shown counts as not
  // offered.
  const offered = (tab: string) => page.locator(tab).getByRole('button', { name: /Overwrite Slot/ });
  await toTab(page, 'Modded Item Builder');
  // FIRST was pasted and comes from no slot. Opening slot 0 in the other builder must therefore
  // not give this one a button for that slot.
  await parse(page, FIRST);
  await send(0, 'Edit in Trueforge');
  await expect(offered('#trueforge-tab')).toHaveText(/Overwrite Slot 0$/);
  await toTab(page, 'Modded Item Builder');
  await expect(offered('#item-editor-tab')).toHaveCount(0);
  await parse(page, SECOND);
  await expect(offered('#item-editor-tab')).toHaveCount(0);
  await send(1, 'Edit in Modded builder');
  await expect(offered('#item-editor-tab')).toHaveText(/Overwrite Slot 1$/);

  // An item that only the validator can show is still tied to its slot, and the Modded builder
  // keeps the button for slot 1 all the while.
  await send(2, 'Edit in Trueforge');
  await expect(page.locator('#finalOutputString')).toHaveValue('');
  await expect(page.locator('#serialInput')).toHaveValue(REFUSED);
  await expect(offered('#trueforge-tab')).toHaveText(/Overwrite Slot 2$/);
  await toTab(page, 'Modded Item Builder');
  await expect(offered('#item-editor-tab')).toHaveText(/Overwrite Slot 1$/);
});

test('no other item takes the place of one that only a builder holds, unless the user agrees', async ({
  page,
}) => {
  const send = await withItems(page, SOUND, REFUSED);
  // Tries one way after the other to put another item in the place of the current one. Each must
  // raise the question, and after Escape the output must still hold the given line. The number in
  // the message tells which way failed.
  const expectKept = async (output: string, line: string, ...ways: (() => Promise<void>)[]) => {
    for (const [at, openAnother] of ways.entries()) {
      await openAnother();
      await expect(page.getByRole('dialog'), `way ${at}`).toContainText('is in no save yet');
      await page.keyboard.press('Escape');
      await expect(page.locator(output)).toHaveValue(line);
    }
  };
  await send(0, 'Edit in Trueforge');
  // The new level is what makes this unsaved work. Even opening the same slot again would then
  // lose it, so that is the first of the three ways tried.
  await page.locator('#outputLevel').fill('33');
  await expectKept(
    '#finalOutputString',
    SOUND.replace('30|', '33|'),
    () => send(0, 'Edit in Trueforge'),
    () => send(1, 'Edit in Trueforge'),
    async () => {
      await toTab(page, 'Vuzed Item Builder');
      await page.locator('#serialInput').fill(SOUND);
      await page.locator('#validateSerialBtn').click();
      await click(page, 'Push to builder');
    },
  );
  await page.locator('#overwriteSourceBtn').click();
  await expect(page.getByText('Item overwritten in slot 0')).toBeVisible();
  // No question is expected here, because the changed item has just been written into slot 0.
  await send(1, 'Edit in Trueforge');
  await expect(page.locator('#finalOutputString')).toHaveValue('');
  await page.locator('#serialValidationResult').getByRole('button', { name: 'Remove' }).first().click();
  const repaired = REFUSED.replace(' {6}', '');
  await expect(page.locator('#serialInput')).toHaveValue(repaired);
  // The validator now holds a repaired line that is nowhere else. Validating the shield from the
  // builder would put another code over it, so that has to be asked about too.
  await part(await openRoot(page, 'tor_shield', 'Shields'), 'comp_05_legendary_glasshouse').click();
  await expectKept('#serialInput', repaired, () =>
    page.locator('.selected-parts').getByRole('button', { name: 'Validate' }).click(),
  );

  await send(1, 'Edit in Modded builder');
  const [level, maker] = [page.locator('#mi_outputLevel'), page.locator('#mi_simpleManufacturerSelect')];
  await level.fill('34');
  await expectKept(
    '#mi_finalOutputString',
    REFUSED.replace('50|', '34|'),
    () => send(0, 'Edit in Modded builder'),
    async () => {
      await toTab(page, 'Modded Item Builder');
      await parse(page, FIRST);
    },
    () => maker.press('ArrowDown'),
  );
  // The declined choice must be undone in the list as well, so that it shows the maker of the item
  // that was kept.
  await expect(maker).toHaveValue('Jakobs');
  await expect(page.locator('#mi_itemPartsBreakdownContent')).toContainText('Manufacturer: Jakobs');
  // With level 50 the item is again what slot 1 holds, so there is no work left to lose, and
  // choosing another maker empties the output without a question.
  await level.fill('50');
  await maker.selectOption('Torgue');
  await expect(page.locator('#mi_finalOutputString')).toHaveValue('');
});

test('what an undo takes out of the save is asked about, and what it brings back keeps its slot', async ({
  page,
}) => {
  const send = await withItems(page, SOUND, ODD);
  const undo = async () => {
    await toTab(page, 'Save Editor');
    await page.getByRole('textbox', { name: 'Decrypted YAML' }).press('Control+z');
  };
  const overwrite = page.locator('#mi_overwriteSourceBtn');
  await send(1, 'Edit in Modded builder');
  await toTab(page, 'Save Editor');
  // The last card is that of slot 1, the item that is open in the builder. The undo that follows
  // brings it back, and the builder must still know its slot.
  await page.locator('#backpack-items-content').getByRole('button', { name: 'Remove' }).last().click();
  await undo();
  await toTab(page, 'Modded Item Builder');
  await page.locator('#mi_outputLevel').fill('33');
  await expect(overwrite).toHaveText(/Overwrite Slot 1$/);
  await overwrite.click();
  await expect(page.getByText('Item overwritten in slot 1')).toBeVisible();
  // This undo takes the overwritten item out of the save again. The version with level 33 is then
  // held by the builder alone, so opening another item has to ask.
  await undo();
  await send(0, 'Edit in Modded builder');
  await expect(page.getByRole('dialog')).toContainText('is in no save yet');
});

test('an item is opened as it was just typed on its card, or not at all', async ({ page, simulator }) => {
  const send = await withItems(page, SOUND);
  await page.getByRole('button', { name: 'Details' }).click();
  const line = page.locator('.backpack-slot-decoded');
  await expect(line).toHaveValue(SOUND);
  // While the fault is set the converter fails, so level 32 never gets into the save. The item
  // must not be opened at its old level 30 as if nothing had been typed.
  simulator.pc.faults.set('serial.status', {});
  await line.fill(SOUND.replace('30|', '32|'));
  await send(0, 'Edit in Trueforge');
  await expect(page.getByRole('dialog')).toContainText('An entry that was refused is not in the save.');
  await page.keyboard.press('Escape');
  simulator.pc.faults.clear();
  const held = holdNextRequest(page);
  await line.fill(SOUND.replace('30|', '33|'));
  // Sent while the new entry is still being converted. The builder has to wait for the answer and
  // open the item at level 33, not at the 30 that the save holds until then.
  await send(0, 'Edit in Trueforge');
  await (await held)();
  await expect(page.locator('#finalOutputString')).toHaveValue(SOUND.replace('30|', '33|'));
  await page.locator('#outputLevel').fill('34');
  await page.locator('#overwriteSourceBtn').click();
  await expect(page.getByText('Item overwritten in slot 0')).toBeVisible();
  await toTab(page, 'Save Editor');
  expect(await savedText(page)).toBe(saveOf(SOUND.replace('30|', '34|')));
});

test('without game data an item waits for them, and is not blamed for it', async ({ page, simulator }) => {
  // Set before the page is loaded, so that the editor starts without its game data.
  simulator.pc.faults.set('game-data.missing', {});
  await page.goto('/desktop/editor/index.html');
  await openSample(page, saveOf(SOUND));
  await page.getByRole('button', { name: 'Backpack Items' }).click();
  await page.getByRole('button', { name: 'Edit in Trueforge' }).click();
  await expect(page.getByText('The game data are still loading.')).toBeVisible();
  // Nothing is clicked after this: the request made earlier is kept, and the item opens by itself
  // once the data can be loaded.
  simulator.pc.faults.clear();
  await expect(page.locator('#finalOutputString')).toHaveValue(SOUND);
});

test('several items are put in order at once', async ({ page, simulator }) => {
  const levels = ['30|', '31|', '32|'].map((level) => SOUND.replace('30|', level));
  // The items get levels 30 to 32 to tell them apart, and {8} and {9} are swapped in each, so that
  // there is something to put in order.
  await withItems(page, ...levels.map((line) => line.replace('{8} {9}', '{9} {8}')));
  // The delay makes the three conversions overlap, as each button is clicked without waiting for
  // the one before. No result may push out another, so all three have to be in the final text.
  simulator.pc.faults.set('serial.delay', { value: 1000 });
  for (const card of await page.locator('.save-inv-card').all())
    await card.getByRole('button', { name: 'Reorder here' }).click();
  expect(await savedText(page)).toBe(saveOf(...levels));
});

test('an item that is being encoded is waited for, and what was changed meanwhile can follow', async ({
  page,
}) => {
  const send = await withItems(page, SOUND);
  await send(0, 'Edit in Trueforge');
  let release = () => {};
  // The executor runs at once, so release is the real function before anyone can call it. The
  // route below has no limit: every request waits for this one promise, and passes freely once it
  // has been resolved.
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route('**/api.php', async (route) => {
    await released;
    await route.continue();
  });
  const level = page.locator('#outputLevel');
  const overwrite = page.locator('#overwriteSourceBtn');
  await level.fill('33');
  await overwrite.click();
  // Overwrite was pressed at level 33. A change made while that is being encoded belongs to the
  // next write and must not slip into this one.
  await level.fill('34');
  await toTab(page, 'Save Editor');
  // Not awaited yet, because the read is meant to start while the overwrite is still held. The
  // empty evaluate is a round trip to the page, which gives the read time to get going before the
  // release.
  const saved = savedText(page);
  await page.evaluate(() => undefined);
  release();
  expect(await saved).toBe(saveOf(SOUND.replace('30|', '33|')));

  await toTab(page, 'Vuzed Item Builder');
  await overwrite.click();
  await expect(overwrite).toBeHidden();
  await toTab(page, 'Save Editor');
  expect(await savedText(page)).toBe(saveOf(SOUND.replace('30|', '34|')));
});

test('a code written into the Modded builder keeps its head, and its parts outlast the next pick', async ({
  page,
}) => {
  await openBuilder(page, 'Modded Item Builder');
  const output = page.locator('#mi_finalOutputString');
  await parse(page, FIRST);
  // {9999} is put behind {6}. After the first row, {6}, is removed, the line starts with {8} and
  // {9999} has moved to the end, while every entry of the head is still there.
  await output.fill(ODD.replace('{6}', '{6} {9999}'));
  await expect(page.getByLabel('Buyback (10, 1)')).toBeChecked();
  await output.blur();
  await page.locator('#item-editor-tab').getByRole('button', { name: 'Remove row' }).first().click();
  await expect(output).toHaveValue(
    /^18, 0, 1, 50\| 9, 1\| 10, 1\| 2, 1067, 7\| 11, 5\|\| \{8\}.* \{9999\}\|$/,
  );

  // A changed field reaches each of several codes. A line without parts keeps the rest for the next part.
  await output.fill(`${ODD}\n${FIRST}`);
  await page.locator('#mi_outputLevel').fill('33');
  await expect(output).toHaveValue(`${ODD}\n${FIRST}`.replaceAll(' 50|', ' 33|'));
  // The pattern is greedy and runs from the first opening brace to the last closing one, so it
  // takes out all parts and leaves the head. The body picked next must then come out behind that
  // same head.
  await output.fill(ODD.replace(/{.*}/, ''));
  await output.blur();
  await expect(page.locator('#item-editor-tab .mi-slot-picked-line')).toHaveCount(0);
  await page.locator('[data-mi-dep-filter="body"] .mi-slot-cand-dropdown-trigger:visible').click();
  await page.keyboard.press('Enter');
  await page.keyboard.press('Enter');
  await expect(output).toHaveValue(ODD.replace(/{.*}/, '{8}'));
});
