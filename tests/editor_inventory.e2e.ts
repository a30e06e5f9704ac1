/*
 * Drives the save editor in a browser and checks what reaches the saved text as well as what the
 * page shows. The tests load a sample save, act on item cards, the builders, the bulk tools or the
 * YAML text, and read the result back through savedText or a downloaded file. Expected results are
 * built beside the actions, by changing a parsed copy of the sample or by encoding the same item
 * line. Cards are found by slot number, and a write renumbers the slots from 0 without gaps, so an
 * item can have a lower number after a step than before it. Some tests delay, hold or fail the
 * serial service to fix the order in which its answers and the user's actions meet.
 */
import { readFileSync } from 'node:fs';
import type { Locator, Page } from '@playwright/test';
import { JUDGED_ITEMS } from '../simulator/sample_data/judged_items';
import { REFUSED_SERIAL, SAMPLE_STEAM_ID, sampleSave } from '../simulator/sample_data/saves';
import { decryptSave } from '../simulator/services/save_format';
import { decodeSerial, encodeSerial } from '../simulator/services/serial_format';
import { parseYaml } from '../src/desktop/editor/yaml/yaml_document';
import { barriers } from './barriers';
import {
  type Editor,
  expectWholeInGerman,
  openSample,
  press,
  savedText,
  showEditor,
} from './editor_save_page';
import { expect, test } from './fixtures';

type Item = { serial: string; state_flags?: number; in_machine?: boolean };

/**
 * Covers just the parts of a save that the tests change or read. An equipped slot holds a list of
 * items or null, hence the non-null marks where a test relies on one being filled.
 */
interface Save {
  state: {
    inventory: {
      items: { backpack: Record<string, Item> };
      equipped_inventory: { equipped: Record<string, Item[] | null> };
    };
  };
  lostloot: { items: Item[]; slots: number };
}

/**
 * These are items in their readable form, as the Deserialized field shows them. encodeSerial turns
 * such a line into the serial that a save stores.
 */
const PAPER_TIGER = JUDGED_ITEMS[0]!.line;
const GRENADE = JUDGED_ITEMS[7]!.line;

/**
 * The locator is looked up anew at each use, so after a renumbering the same call can find a
 * different item.
 */
const card = (editor: Editor, slot: number) => editor.locator(`.backpack-slot-item[data-slot="${slot}"]`);
const verdict = (item: Locator) => item.locator('.save-inv-validity-indicator');
/**
 * The array is new but its items are the objects inside the save. Changing an item therefore
 * changes the save too, while adding or removing array entries does not.
 */
const carried = (save: Save) => Object.values(save.state.inventory.items.backpack);

async function showBackpack(page: Page): Promise<void> {
  await page.goto('/desktop/editor/index.html');
  await openSample(page);
  await press(page, 'Backpack Items');
}

/** Gives the backpack of a parsed save these items, numbered from 0. */
function setBackpack(save: Save, items: readonly Item[]): void {
  save.state.inventory.items.backpack = Object.fromEntries(items.map((item, at) => [`slot_${at}`, item]));
}

// The sample is changed in the parsed copy step by step as the page is operated, and the two are
// compared once at the end. A step added on one side needs its counterpart on the other.
test('items are changed on their cards, and the reopened save holds exactly that', async ({ page }) => {
  test.slow();
  await showEditor(page);
  const editor = page.frameLocator('#editorFrame');
  await editor.getByLabel('Select .sav').click();
  await press(page.getByRole('dialog', { name: 'Open a save' }), '1.sav');
  const expected = parseYaml(sampleSave()) as Save;
  const items = carried(expected);
  const worn = expected.state.inventory.equipped_inventory.equipped;

  await press(editor, 'Backpack Items');
  await expect(card(editor, 0)).toContainText(/Paper Tiger.*Valid.*Lv 50 · Jakobs Shotgun · Legendary/);
  await press(card(editor, 1), '▼ Details');
  await card(editor, 1).getByLabel('State Flags').selectOption('17');
  await card(editor, 1).getByLabel('Serial', { exact: true }).fill(encodeSerial(GRENADE));
  await expect(card(editor, 1)).toContainText('Tediore Grenade');
  // The edit on backpack card 1 must also reach the equipped copy of that item, so both objects
  // get the same serial and flags.
  for (const item of [items[1]!, worn.slot_1![0]!])
    Object.assign(item, { serial: encodeSerial(GRENADE), state_flags: 17 });

  // Card 17 matches items[17] only because the edit of card 1 has already closed the gaps in the
  // sample's numbering. Before a first write, card numbers and array positions can differ.
  await press(card(editor, 17), 'Reorder here');
  await expect(verdict(card(editor, 17))).toHaveText('Valid');
  // The reordered item is expected to be the Paper Tiger line with 1068 in place of 1067 and one
  // more section at its end.
  items[17]!.serial = encodeSerial(`${PAPER_TIGER.replace('1067', '1068')} "c", 70|`);

  // The sample holds this serial twice, so a search for it leaves two cards. The copy is then
  // removed and the original at slot 0 stays.
  await editor.locator('#backpack-search-input').fill(items[0]!.serial);
  await expect(editor.locator('.backpack-slot-item')).toHaveCount(2);
  await press(card(editor, JUDGED_ITEMS.length), 'Remove');
  // This shortens only the local array. The parsed save gets the new list further down, when
  // setBackpack numbers it afresh.
  items.splice(JUDGED_ITEMS.length, 1);

  await press(editor, 'Bulk Item Adder');
  await editor.locator('#quantity-adder-serial-input').fill(GRENADE);
  await editor.getByRole('spinbutton', { name: 'Quantity:' }).fill('50');
  await editor.getByLabel('State Flag:').selectOption('9');
  await press(editor, '🔢 Add Items to Backpack');
  // One of the 60 sample items is gone, which leaves slots 0 to 58. Slot 59 is thus the first of
  // the fifty new items, and the page must have scrolled to it.
  await expect(card(editor, 59)).toBeInViewport();
  // Without the g flag the pattern breaks the text once, after its first 72 characters. The adder
  // has to drop the title in front and join the two pieces of the serial.
  const mailed = `Paper Tiger: ${items[0]!.serial}`.replace(/.{72}/, '$&\n');
  const cutOff = items[0]!.serial.slice(0, 43);
  // Of these entries, the broken-up serial, the readable line and the refused serial are added,
  // the note is passed over, and the cut-off serial is the one failure. That gives 59 + 50 + 3 =
  // 112 items, the last in slot 111.
  await editor
    .getByLabel('Item Serials')
    .fill(`${mailed}\n// a note\n${PAPER_TIGER}\n${cutOff}\n${REFUSED_SERIAL}`);
  await press(editor, '📦 Add Items to Backpack');
  await expect(editor.locator('#save-bulk-status')).toHaveText(
    '✅ Successfully added 3 items to backpack (1 failed) (1 slots may have invalid/unsupported serials). Backpack shows 112 items.',
  );
  await expect(verdict(card(editor, 111))).toHaveText('No decode');
  // The fifty entries are one shared object. That is enough for a comparison by value, but
  // changing one of them would change them all.
  const fifty = Array(50).fill({ serial: encodeSerial(GRENADE), state_flags: 9 });
  const { serial } = items[0]!;
  // Both plain entries have the same serial, because the readable Paper Tiger line must encode to
  // exactly what the mailed one held. Neither gets state flags, as none were chosen for this
  // adder.
  setBackpack(expected, [...items, ...fifty, { serial }, { serial }, { serial: REFUSED_SERIAL }]);

  await press(editor, 'Lost Loot Items');
  await editor.locator('#add-to-lost-loot-serial-input').fill(GRENADE);
  await press(editor, 'Add to Lost Loot');
  const twin = editor.locator('.lost-loot-slot-item[data-index="24"]');
  await press(twin, '▼ Details');
  await twin.getByLabel('In Machine').uncheck();
  expected.lostloot.items[24]!.in_machine = false;
  // push returns the new length, so slots is expected to equal the number of lost loot items after
  // the addition.
  expected.lostloot.slots = expected.lostloot.items.push({ serial: encodeSerial(GRENADE), in_machine: true });

  await press(editor, 'Equipped Items Slot Editor');
  await press(editor.locator('.equipped-slot-panel[data-slot="slot_5[0]"]'), 'Clear');
  await press(editor.getByRole('dialog'), 'Clear');
  await expect(editor.locator('#equipped-slots-status')).toHaveText('✅ Cleared slot_5[0]');
  // Clearing takes the first item out of the slot's list. The slot itself stays in the save with
  // whatever the list still holds.
  worn.slot_5!.shift();

  await press(editor, 'Overwrite Existing Save');
  await press(editor.getByRole('dialog'), 'Overwrite');
  await expect(editor.locator('#save-encrypt-status')).toContainText('✅ Overwrote');
  // The button belongs to the page around the frame. After the reload the editor has to get the
  // save back from what was written, so nothing kept in the old page can make the comparison pass.
  await page.getByRole('button', { name: 'Reload', exact: true }).click();
  await press(editor, 'Reopen last save');
  await expect(editor.locator('#backpack-items-count')).toHaveText('(112 items)');
  expect(parseYaml(await savedText(page, editor))).toEqual(expected);
});

// A builder has to remember which item it was given and not merely a slot number, since the item
// moves while the builder is open.
test('an item goes to either builder and comes back to its own slot, wherever that has moved', async ({
  page,
}) => {
  await showBackpack(page);
  await expect(verdict(card(page, 12))).toHaveText('Valid');
  const before = carried(parseYaml(sampleSave()) as Save);
  await press(card(page, 12), 'Edit in Trueforge');
  const strict = page.locator('#trueforge-tab');
  await expect(strict.getByRole('button', { name: /^ATL Enhancement/, expanded: true })).toBeFocused();
  await expect(page.locator('#finalOutputString')).toHaveValue(/^264, 0, 1, 50\|/);
  await page.getByRole('tab', { name: 'Save Editor' }).click();
  // Slot 11 is the tenth item and slot 12 the eleventh, because two lower numbers are unused.
  // Removing slot 11 also closes those gaps, so the item sent from slot 12 is now in slot 9.
  await press(card(page, 11), 'Remove');
  await expect(page.getByText('Removed: Torgue Repkit')).toBeVisible();
  const next = page.getByRole('group', { name: /^Slot 9 Duct Tape / });
  // The button that was pressed goes away with its card, so the focus must land on the card that
  // follows.
  await expect(next).toBeFocused();
  await page.getByRole('tab', { name: 'Vuzed Item Builder' }).click();
  await strict.getByLabel('Level').first().fill('33');
  await strict.getByRole('button', { name: 'Validate', exact: true }).first().click();
  await press(strict, 'Overwrite Slot 9');
  await expect(page.getByText('Item overwritten in slot 9')).toBeVisible();
  await expect(strict.getByRole('group', { name: 'This item and your save' })).toBeFocused();
  await expect(page.locator('#vuzedValidatorOverwriteBtn')).toBeHidden();

  await page.getByRole('tab', { name: 'Save Editor' }).click();
  await press(card(page, 1), 'Edit in Trueforge');
  // Nothing was edited here. The final comparison expects this item unchanged, so a trip through
  // the builder must give back the same serial.
  await press(strict, 'Overwrite Slot 1');
  await expect(page.getByText('Item overwritten in slot 1')).toBeVisible();

  await page.getByRole('tab', { name: 'Save Editor' }).click();
  await press(card(page, 0), 'Edit in Modded builder');
  await expect(page.locator('#mi_finalOutputString')).toHaveValue(PAPER_TIGER);
  const modded = PAPER_TIGER.replace('{65}', '{65} {3:20}');
  await page.locator('#mi_finalOutputString').fill(modded);
  // One press has to update the equipped item and its copy in the backpack. Both are checked below
  // against the same serial.
  await press(page, 'Update Equipped Slot');
  await expect(page.getByText('Updated equipped slot: slot_0')).toBeVisible();

  await page.getByRole('tab', { name: 'Save Editor' }).click();
  const save = parseYaml(await savedText(page)) as Save;
  // Positions 9 and 10 were slots 11 and 12. The first was removed and the second got level 33, so
  // one item replaces the two and keeps its other fields. The arguments are worked out before
  // splice runs, so before[10] is still the old item.
  before.splice(9, 2, {
    ...before[10]!,
    serial: encodeSerial(JUDGED_ITEMS[10]!.line.replace(' 50|', ' 33|')),
  });
  before[0]!.serial = encodeSerial(modded);
  expect(carried(save)).toEqual(before);
  expect(save.state.inventory.equipped_inventory.equipped.slot_0![0]!.serial).toBe(encodeSerial(modded));

  await press(card(page, 1), 'Edit in Modded builder');
  await expect(page.locator('#mi_overwriteSourceBtn')).toBeVisible();
  // Opening a save again cuts the link between the builder and its source item. Otherwise the
  // button could write into a slot of a save that is no longer the one it came from.
  await openSample(page);
  await expect(page.locator('#mi_overwriteSourceBtn')).toBeHidden();
});

test('on a phone an item is repaired in its popup, half a serial is not written, and typing shows', async ({
  page,
}) => {
  await page.setViewportSize({ width: 390, height: 800 });
  await showBackpack(page);
  // Capitals and the doubled space must not matter: the two words are matched separately from case
  // and spacing.
  await page.locator('#backpack-search-input').fill('TIGER  jakobs');
  const broken = card(page, 24);
  await expect(verdict(broken)).toHaveText('Invalid');
  await verdict(broken).click();
  const popup = page.getByRole('dialog', { name: 'Validator details' });
  await popup.getByRole('button', { name: 'Remove' }).last().click();
  // The repair is a write, so it closes the two gaps below and the card moves from slot 24 to 22.
  await expect(verdict(card(page, 22))).toHaveText('Valid');
  await expect(popup).not.toContainText('{999}');
  await page.keyboard.press('Escape');

  await press(card(page, 22), '▼ Details');
  const serial = card(page, 22).getByLabel('Serial', { exact: true });
  const repaired = await serial.inputValue();
  expect(decodeSerial(repaired)).toBe(PAPER_TIGER.replace('1067', '1071'));
  // Twelve characters are only the start of a serial. The field is marked invalid, and the saved
  // text must keep the last complete serial.
  await serial.fill(repaired.slice(0, 12));
  await expect(serial).toHaveAttribute('aria-invalid', 'true');
  expect(await savedText(page)).toContain(repaired);
  expect(await barriers(page, '#save-editor-tab')).toEqual([]);
  // A scroll width equal to the viewport's 390 pixels means that nothing makes the page scroll
  // sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390);

  // The click puts the cursor in the text, and the search then selects the key slot_0:. Closing
  // the search keeps the selection, so the inserted text replaces it.
  await page.getByRole('textbox', { name: 'Decrypted YAML' }).getByText('class:').click();
  await page.keyboard.press('Control+f');
  await page.keyboard.type('slot_0:');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await page.keyboard.insertText('slot_99:');
  // Slot 99 is the highest of 60 items and is renumbered to 59. The undo that follows takes back
  // only this renumbering, so the typed 99 is there again.
  await expect(card(page, 59)).toContainText('Equipped Weapon Slot 1');
  await page.keyboard.press('Control+z');
  await expect(card(page, 99)).toContainText('Equipped Weapon Slot 1');

  // Where the first click was, a second one at once would be a double click.
  await page.getByRole('button', { name: 'Mass edit tools' }).press('Enter');
  await press(page, 'Set All Items to Character Level');
  // The pattern asks for a number that does not start with 0, so a run that updated nothing would
  // fail here.
  await expect(page.locator('#quick-remove-status')).toHaveText(
    /^✅ Updated [1-9]\d* item serials to level 50!$/,
  );
  // The search for tigers would still hide the pistol in slot 1.
  await page.locator('#backpack-search-input').fill('');
  await expect(card(page, 1)).toContainText(/Torgue Pistol.*Lv 50/);

  await press(page, 'Mission State Editor');
  await press(page.locator('.mission-row'), 'Details');
  await expectWholeInGerman(page, '#save-editor-tab');
});

// Once its code is replaced, the item no longer matches the search. Its card must stay all the
// same, or the field would vanish while it is being typed in.
test('whoever types over a code that a search has found keeps its card, and a refused code waits for him', async ({
  page,
}) => {
  await showBackpack(page);
  await page.locator('#backpack-search-input').fill('tiger');
  const item = card(page, 0);
  await expect(card(page, 1)).toBeHidden();
  await press(item, '▼ Details');
  const [line, serial] = [item.getByLabel('Deserialized'), item.getByLabel('Serial', { exact: true })];
  await line.fill(GRENADE.replace(' 50|', ' 41|'));
  await expect(item).toContainText('Tediore Grenade');
  await expect(line).toBeFocused();
  // Enter writes, and presses nothing else.
  await serial.fill(encodeSerial(GRENADE));
  await serial.press('Enter');
  await serial.press('Enter');
  // The count is still that of the sample, so the two Enter presses neither added nor removed an
  // item.
  await expect(page.locator('#backpack-items-count')).toHaveText('(60 items)');
  await expect(serial).toBeFocused();

  await page.locator('#backpack-search-input').fill('');
  await serial.fill('@Ughalf');
  await press(page.locator('#backpack-pagination'), 'Next ▶');
  // The card is out of view now, so the refused entry has to be remembered apart from what is
  // displayed. It stays out of the saved text and is back in the field when the page is turned
  // back.
  await expect(item).toBeHidden();
  expect(await savedText(page)).not.toContain('@Ughalf');
  await expect(page.locator('#save-encrypt-status')).toContainText('An entry that was refused');
  await press(page.locator('#backpack-pagination'), '◀ Previous');
  await expect(serial).toHaveValue('@Ughalf');
  await expect(item).toContainText('This serial could not be decoded.');
});

test('a serial that was just pasted is in the download, and items without a card can be seen', async ({
  page,
}) => {
  await page.goto('/desktop/editor/index.html');
  // The stash is appended as a further top-level key, which works because the sample text ends
  // with a line break.
  await openSample(page, `${sampleSave()}stash:\n- serial: '${encodeSerial(GRENADE)}'\n`);
  await press(page, 'Other Items');
  await expect(page.locator('.save-other-loc-section')).toHaveText(
    /^📍 Bank \(1 item\)Serial:@Ug.*291, 0, 1/,
  );
  expect(await barriers(page, '#save-decoded-items-content')).toEqual([]);

  await press(page, 'Backpack Items');
  await press(card(page, 12), '▼ Details');
  const typed = encodeSerial(JUDGED_ITEMS[4]!.line);
  const download = page.locator('#download-yaml-btn');
  // The promise settles when the download button is clicked. It is not awaited here, since that
  // would wait for a click that comes only later.
  const pressed = download.evaluate(
    (button) => new Promise((done) => button.addEventListener('click', () => done(true))),
  );
  // Requests to the serial service are held until that click, so the download is asked for before
  // the pasted serial can have been answered.
  await page.route('**/brask/**', (route) => pressed.then(() => route.fallback()));
  // A mail has broken it over several lines.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.evaluate((text) => navigator.clipboard.writeText(text), typed.replace(/.{72}/g, '$&\n'));
  const serial = card(page, 12).getByLabel('Serial', { exact: true });
  // With the old serial selected, the paste replaces it. Real key presses are used because fill
  // would set the value without a paste event.
  await serial.selectText();
  await serial.press('ControlOrMeta+v');
  expect(await savedText(page)).toContain(typed);
});

test('a change that waits for the service is neither left out of the file nor lost to the next save', async ({
  page,
  simulator: { pc },
}) => {
  await showBackpack(page);
  // The file is encrypted for this ID, and decryptSave below needs the same one to read it.
  await page.locator('#save-steamid').fill(SAMPLE_STEAM_ID);
  // Without the file picker the save arrives as a browser download, which the test can catch.
  await page.evaluate(() => Object.assign(window, { showSaveFilePicker: undefined }));
  await expect(verdict(card(page, 12))).toHaveText('Valid');
  await press(card(page, 12), '▼ Details');
  // The search covers the whole page and not card 12, whose number changes with the first write.
  const line = page.getByRole('textbox', { name: 'Deserialized' });
  // The delay starts only after the sample has been judged, so it affects the edits below and not
  // the loading.
  pc.faults.set('serial.delay', { value: 1000 });

  await line.fill(GRENADE.replace(' 50|', ' 41|'));
  // The wait begins before the button is pressed, or a quick download could be missed.
  const download = page.waitForEvent('download');
  await press(page, 'Overwrite Existing Save');
  await press(page.getByRole('dialog'), 'Overwrite');
  const file = readFileSync(await (await download).path());
  expect(decryptSave(file, SAMPLE_STEAM_ID)).toContain(encodeSerial(GRENADE.replace(' 50|', ' 41|')));

  // The expected serial is made without the trailing word, so text after the item line must not
  // get into the code.
  await line.fill(`${GRENADE.replace(' 50|', ' 42|')} Hellwalker`);
  await line.blur();
  // Opening another save while the edit is still waiting brings up a question. After Cancel the
  // first save is still open and must contain the edit.
  await openSample(page, 'other: 1');
  await press(page.getByRole('dialog'), 'Cancel');
  expect(await savedText(page)).toContain(encodeSerial(GRENADE.replace(' 50|', ' 42|')));
});

test('the failure of one code is not taken for that of the next, which is added', async ({ page }) => {
  await showBackpack(page);
  const field = page.locator('#add-to-backpack-serial-input');
  const add = page.locator('#add-to-backpack-btn');
  let fail = () => {};
  // The promise runs its callback at once, so fail already holds the real resolve function when it
  // is called below.
  const failing = new Promise<void>((resolve) => {
    fail = resolve;
  });
  await page.route('**/brask/**', async (route) => {
    await failing;
    await route.fulfill({ status: 400, body: '{}' });
  });
  await field.fill(GRENADE);
  await add.click();
  // The field holds the second code before the first one fails. The notice must still quote the
  // grenade, whose request it was.
  await field.fill(PAPER_TIGER);
  await field.press('End');
  fail();
  const notice = page.getByRole('alert').filter({ hasText: 'Add to Backpack' });
  await expect(notice).toContainText(GRENADE.slice(0, 30));
  await page.unroute('**/brask/**');
  await add.click();
  // One more than the 60 of the sample: the Paper Tiger was added and the failed grenade was not.
  // The success also clears the old notice.
  await expect(page.locator('#backpack-items-count')).toHaveText('(61 items)');
  await expect(notice).toBeHidden();
});

test('one undo takes back a preset or a removal, and its card works at once', async ({ page }) => {
  await showBackpack(page);
  await expect(verdict(card(page, 12))).toHaveText('Valid');
  const before = await savedText(page);
  await press(page, 'Apply Presets');
  await press(page, 'Unlock All Specializations');
  // It has closed the gap between the slots, too.
  await expect(card(page, 2)).toBeVisible();
  // One undo has to take back the preset together with the renumbering it caused, down to the
  // exact text.
  await page.locator('.cm-content').press('Control+z');
  expect(await savedText(page)).toBe(before);
  await press(card(page, 5), 'Remove');
  await page.getByRole('textbox', { name: 'Decrypted YAML' }).click();
  await page.keyboard.press('Control+z');
  expect(await savedText(page)).toBe(before);
  // The same button is pressed again right after the undo, so the restored card must act on the
  // restored text.
  await press(card(page, 5), 'Remove');
  expect(await savedText(page)).not.toBe(before);
});

test('what failed while the service was away neither stays undecoded nor replaces a newer item', async ({
  page,
  simulator: { pc },
}) => {
  // The fault is set before the page opens, so even the first decoding of the sample fails.
  pc.faults.set('serial.status', {});
  await showBackpack(page);
  const item = card(page, 1);
  await expect(verdict(item)).toHaveText('No decode');
  await press(item, '▼ Details');
  const line = item.getByLabel('Deserialized');
  await line.fill(GRENADE);
  await line.press('Enter');
  await expect(item).toContainText('Failed to serialize');
  await expect(line).toHaveValue(GRENADE);
  const serial = item.getByLabel('Serial', { exact: true });
  // This serial is correct, but with the service away it cannot be checked and is marked invalid.
  // It must not come back later and replace the newer item.
  await serial.fill(encodeSerial(GRENADE));
  await serial.blur();
  await expect(serial).toHaveAttribute('aria-invalid', 'true');

  pc.faults.clear();
  const newer = PAPER_TIGER.replace(' 50|', ' 41|');
  await line.fill(newer);
  await expect(serial).toHaveValue(encodeSerial(newer));
  // Card 0 was never touched. Its verdict shows that the failed decoding is made up for once the
  // service answers again.
  await expect(verdict(card(page, 0))).toHaveText('Valid');
  await expect(page.locator('#save-decode-failure')).toBeEmpty();
});

for (const fault of ['status', 'silent']) {
  test(`a service that fails (${fault}) is told of, locks nothing and is asked again`, async ({
    page,
    simulator,
  }) => {
    // The page's clock is replaced before the page loads, so that its timers run on it and can be
    // moved forward.
    await page.clock.install();
    // A hidden page gets no display frames.
    await page.addInitScript(() => Object.assign(window, { requestAnimationFrame: () => 0 }));
    simulator.pc.faults.set(`serial.${fault}`, {});
    await page.goto('/desktop/editor/index.html');
    await openSample(page);
    const first = verdict(card(page, 0));
    // A silent service is noticed only when time has passed, so each try moves the page's clock on
    // by 11 seconds once there is a card. The short timeout keeps the tries quick, as it runs on
    // real time.
    await expect(async () => {
      if ((await first.count()) > 0) await page.clock.fastForward(11_000);
      await expect(first).toHaveText('No decode', { timeout: 200 });
    }).toPass();
    await expect(page.locator('#save-decode-failure')).toContainText('The serial service does not answer');
    await expect(page.locator('#encrypt-save-btn')).toBeEnabled();

    simulator.pc.faults.clear();
    // The event is sent directly, because a normal click first waits for a stable position, which
    // Playwright measures over display frames.
    await page.locator('#decode-items-display-btn').dispatchEvent('click');
    // One serial still fails with the service back, yet the failure message below is empty: it
    // speaks of the service and not of a single bad code.
    await expect(page.locator('#save-decrypt-status')).toHaveText(
      '✅ Inventory decoded and bulk-validated. Decoded 95 item serials (58 unique) (1 failed).',
    );
    await expect(page.locator('#save-decode-failure')).toBeEmpty();
  });
}

test('a long text that changes out of view stays where it was, and one undo takes the change back', async ({
  page,
}) => {
  const text = sampleSave({ items: 900, missionSets: 0 });
  await page.goto('/desktop/editor/index.html');
  await openSample(page, text);
  await press(page, 'Backpack Items');
  await expect(verdict(card(page, 0))).toHaveText('Valid');
  // Halfway down, the click below puts the cursor among slots with three digits, far from the item
  // that is removed.
  await page.locator('.cm-scroller').evaluate((scroller) => {
    scroller.scrollTop = scroller.scrollHeight / 2;
  });
  await page
    .getByText(/slot_\d{3}:/)
    .first()
    .click();
  await card(page, 0).evaluate((first) => first.scrollIntoView());
  await expect(page.locator('.cm-editor')).not.toBeInViewport();
  await press(card(page, 0), 'Remove');
  await expect(page.locator('#backpack-items-count')).toHaveText('(899 items)');
  // Only lines near the visible part are drawn. A slot with three digits among them shows that the
  // text has not jumped back to its start.
  await expect(page.getByText(/slot_\d{3}:/).first()).toBeAttached();
  // Drawing all that has changed would take seconds with a few more items.
  expect(await page.locator('.cm-line').count()).toBeLessThan(300);
  await page.locator('.cm-content').press('Control+z');
  expect(await savedText(page)).toBe(text);
});
