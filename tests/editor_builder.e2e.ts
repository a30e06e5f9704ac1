/*
 * Runs the two item builders in a browser against the simulator: parts are picked or pasted, and
 * the code line and the serial that come out are compared. Serials read from the page are decoded
 * with the simulator's own decodeSerial, so the two output fields are checked against each other
 * and not only against fixed text. The serial comes from a converter that the page asks by
 * request, so it can lag behind the line, and the tests wait for it before reading. Two helpers
 * carry the Modded builder's test into the save editor, where the added item is looked up in the
 * decrypted text.
 */
import { writeFileSync } from 'node:fs';
import type { Page, Route } from '@playwright/test';
import { SAMPLE_STEAM_ID, SAVE_SIZES, sampleSave } from '../simulator/sample_data/saves';
import { encryptSave } from '../simulator/services/save_format';
import { decodeSerial } from '../simulator/services/serial_format';
import { barriers } from './barriers';
import { cutOffInGerman, openBuilder, openRoot, part } from './editor_builder_page';
import { savedText } from './editor_save_page';
import { expect, test } from './fixtures';

/**
 * inputValue reads what stands in the field at that moment, so the wait for the prefix comes
 * first; without it an empty field could be returned while the converter is still at work. A
 * serial left over from an earlier line has the same prefix, and this wait does not tell the two
 * apart.
 */
async function serialIn(page: Page, id: string): Promise<string> {
  await expect(page.locator(id)).toHaveValue(/^@Ug/);
  return page.locator(id).inputValue();
}

/**
 * The sample is encrypted with the very ID that is typed into the field, and the ID is filled in
 * before the file is chosen. The two have to stay the same if the sample is changed.
 */
async function openSave(page: Page): Promise<void> {
  await page.getByRole('tab', { name: 'Save Editor' }).click();
  await page.getByLabel('Steam ID or Epic ID').fill(SAMPLE_STEAM_ID);
  const buffer = encryptSave(sampleSave(SAVE_SIZES.small), SAMPLE_STEAM_ID);
  await page
    .getByLabel('Select .sav')
    .setInputFiles({ name: '1.sav', mimeType: 'application/octet-stream', buffer });
}

/**
 * Waiting for char_name makes sure that decrypted text stands in the editor before savedText reads
 * it. The page is left on the Save Editor tab.
 */
async function saveText(page: Page): Promise<string> {
  await page.getByRole('tab', { name: 'Save Editor' }).click();
  await expect(page.getByRole('textbox', { name: 'Decrypted YAML' })).toContainText('char_name');
  return savedText(page);
}

// Each row gives the kind for the title, the viewport width, the root, the composition that is
// picked first and the sections that lead to the root. With "as const" each row stays a tuple of
// literals, so the sections can be spread into openRoot without losing their types.
for (const [kind, width, rootKey, composition, sections] of [
  ['weapon', 1440, 'jak_sg', 'comp_05_legendary_papertiger', ['Weapons', 'Shotgun']],
  ['shield', 1024, 'tor_shield', 'comp_05_legendary_glasshouse', ['Shields']],
  ['class mod', 390, 'classmod_dark_siren', 'comp_05_legendary_tuba', ['ClassMods']],
] as const) {
  test(`a legendary ${kind} is built by filling what is still needed, at ${width} px`, async ({ page }) => {
    await page.setViewportSize({ width, height: 900 });
    await openBuilder(page, 'Vuzed Item Builder');
    const card = await openRoot(page, rootKey, ...sections);
    await part(card, composition).click();
    const summary = page.locator('#selectedPartsOutput').getByText('Required slots satisfied:');
    // Given a string, toHaveClass compares the whole class attribute, so "warning" has to be gone
    // by the time "ok" is expected below.
    await expect(summary).toHaveClass('warning');

    // The locator is evaluated anew at each use, so a pick that changes which tables are needed is
    // taken into account on the next pass. The loop ends when no needed table has an unselected
    // part left to click. If the picks never got there, the test would run into its timeout.
    const needed = card.locator('.dep-table.is-needed .dep-item.selectable:not(.selected)');
    while (await needed.count()) await needed.first().click();
    await expect(summary).toHaveClass('ok');
    const serial = await serialIn(page, '#finalOutputBase85');
    await expect(page.locator('#finalOutputString')).toHaveValue(decodeSerial(serial));
    expect(await barriers(page, '#trueforge-tab .builder-side')).toEqual([]);

    await page.locator('.selected-parts').getByRole('button', { name: 'Validate' }).click();
    await expect(page.locator('#serialValidationResult')).toContainText('Pass');
    // The item is in no save, so clearing it raises a question that has to be answered before the
    // output empties. The copy that Validate made is not touched by this, and the push below
    // depends on it.
    await page.locator('.selected-parts').getByRole('button', { name: 'Clear' }).click();
    await page.getByRole('button', { name: 'Discard changes' }).click();
    await expect(page.locator('#finalOutputBase85')).toHaveValue('');
    await expect(card.locator('.dep-item.selected')).toHaveCount(0);

    // The builder is empty by now, so the serial can only be the same again if the validator's
    // copy kept the whole item.
    await page.locator('#serialValidationResult').getByRole('button', { name: 'Push to builder' }).click();
    await expect(page.locator('#finalOutputBase85')).toHaveValue(serial);
  });
}

test('a part that a later pick makes fail is named until it is taken back', async ({ page }) => {
  await openBuilder(page, 'Vuzed Item Builder');
  const card = await openRoot(page, 'jak_sg', 'Weapons', 'Shotgun');
  // The order counts: the underbarrel goes in before the foregrip, and is reported as not fitting
  // only after the later picks.
  for (const key of ['comp_04_epic', 'part_fire', 'part_underbarrel_01_beam', 'part_foregrip_03'])
    await part(card, key).click();
  // A double click must count as one pick. Were its second click taken by itself, it would undo
  // the first, just as the single click on the selected underbarrel does at the end of this test.
  await part(card, 'part_body_a').dblclick();
  await expect(part(card, 'part_body_a')).toHaveAttribute('aria-pressed', 'true');
  const progress = card.locator('.still-needed');
  await expect(progress).toContainText(/Does not fit:\s*Underbarrel/);
  await expect(part(card, 'part_underbarrel_01_beam')).toContainText('Excludes tags in pool: long_foregrip');
  await part(card, 'part_underbarrel_01_beam').click();
  await expect(progress).not.toContainText('Does not fit:');
});

test('a refused pick says why, and the serial shown is always that of the line shown', async ({ page }) => {
  // The handler only stores each request and answers none, so the page is left waiting with
  // several conversions open at once.
  const asked: Route[] = [];
  await page.route('**/brask/api.php', (route) => void asked.push(route));
  await openBuilder(page, 'Vuzed Item Builder');
  const card = await openRoot(page, 'jak_sg', 'Weapons', 'Shotgun');
  await part(card, 'comp_05_legendary_papertiger').click();
  const barrel = card.locator('.dep-item[data-table-name="barrel"]').first();
  await barrel.click();
  await barrel.click();
  await expect(page.getByRole('dialog')).toContainText('this slot is forced by component selection rules.');
  await page.getByRole('button', { name: 'OK' }).click();

  await page.locator('#outputLevel').fill('33');
  const copy = page.locator('#finalOutputDetails [data-builder-action="copySerial"]');
  // Copy is pressed while no answer has come yet. Its label may change to "Copied!" only after the
  // serial has arrived, which the last line of the test checks.
  await copy.click();
  await expect.poll(() => asked.length).toBe(3);
  // The newest request is answered first and the oldest last. A page that simply took the latest
  // arrival would end with the serial of an earlier line, without level 33. The fetch in between
  // goes to a path that the held route does not match, so it gets through.
  for (const route of asked.toReversed()) {
    await route.fulfill({ response: await route.fetch() });
    // Once a later request has come and gone, the page has read this answer.
    await page.evaluate(async () => (await fetch('/simulator/')).text());
  }
  expect(decodeSerial(await serialIn(page, '#finalOutputBase85'))).toMatch(/^18, 0, 1, 33\|/);
  // It has waited for the serial.
  await expect(copy).toHaveText('Copied!');
});

test('the Modded builder keeps all of a pasted item and adds the changed one to the save', async ({
  page,
}) => {
  // These parts go beyond plain picks: a part number, 9999, that is also used elsewhere as an odd
  // one out, a group with a list, and a skin given as text. Parsing has to carry them over
  // unchanged.
  const parts = '{6} {9999} {1:[900 901]}| "c", "Skin_Of_Tomorrow"|';
  await openBuilder(page, 'Modded Item Builder');
  await page.getByLabel('Paste Existing Item Code').fill(`18, 0, 1, 50| 10, 1| 2, 77|| ${parts}`);
  await page.getByRole('button', { name: 'Parse Code' }).click();
  // Ticking the box puts "9, 1|" in front of the "10, 1|" that was pasted, and leaves the rest of
  // the line as it was.
  await page.getByLabel('Firmware lock (9, 1)').check();
  const line = `18, 0, 1, 50| 9, 1| 10, 1| 2, 77|| ${parts}`;
  await expect(page.locator('#mi_finalOutputString')).toHaveValue(line);
  // The two builders have separate outputs, so an item parsed in this one must not turn up in the
  // other.
  await expect(page.locator('#finalOutputString')).toHaveValue('');
  const serial = await serialIn(page, '#mi_finalOutputBase85');
  expect(decodeSerial(serial)).toBe(line);
  expect(await barriers(page, '#item-editor-tab')).toEqual([]);

  await expect(page.locator('#mi_addToBackpackBtn')).toHaveText('Load Save');
  await openSave(page);
  await page.getByRole('tab', { name: 'Modded Item Builder' }).click();
  // A quantity that was left empty in a closed list of parts is none of the item's.
  const barrels = page.locator('[data-mi-dep-filter="barrel"]:visible');
  await barrels.locator('.mi-slot-cand-dropdown-trigger').click();
  await barrels.getByLabel('Qty').fill('');
  await page.keyboard.press('Escape');
  await page.locator('#item-editor-tab').getByRole('button', { name: 'Add to Backpack' }).click();
  await expect(page.getByText('Added to backpack')).toBeVisible();

  // No question is answered here, unlike in the first test: the item has just been added to the
  // save, so clearing loses nothing.
  await page.getByRole('button', { name: 'Clear Builder' }).click();
  await expect(page.locator('#mi_finalOutputString')).toHaveValue('');
  await page.locator('#mi_finalOutputString').fill(serial);
  await page.getByRole('button', { name: 'Push to Modded Builder' }).click();
  await expect(page.locator('#mi_finalOutputString')).toHaveValue(line);
  expect(await saveText(page)).toContain(serial);
});

test('advanced mode searches roots, lists structs and exports data that load again', async ({ page }) => {
  await openBuilder(page, 'Vuzed Item Builder');
  const builder = page.locator('#trueforge-tab');
  const advanced = builder.getByRole('button', { name: 'Advanced Mode' });
  // waitForEvent sees only what happens after it is called, so each promise is made before the
  // click that sets off its event, and awaited later. The file chooser stays unanswered until the
  // exported file has been saved.
  const chooser = page.waitForEvent('filechooser');
  await page.locator('#dataStatusIndicator').click({ clickCount: 5 });
  const download = page.waitForEvent('download');
  await builder.getByRole('button', { name: 'Export Parsed Data' }).click();
  await expect(page.locator('#errorMessage')).toContainText('✅ Data exported successfully!');

  const struct = [
    {
      Type: 'UserDefinedStruct',
      Name: 'Struct_Weapon_SG_Underbarrel_Init',
      DefaultProperties: { Damage_Scale: 1.5 },
    },
  ];
  // outputPath gives a path in this test's own output folder, so tests that run side by side do
  // not write over each other's files.
  const [parsedFile, structFile] = [
    test.info().outputPath('parsed.json'),
    test.info().outputPath('struct.json'),
  ];
  await (await download).saveAs(parsedFile);
  writeFileSync(structFile, JSON.stringify(struct));
  await (await chooser).setFiles([parsedFile, structFile]);
  await expect(page.locator('#fileCount')).toHaveText('2');
  await advanced.click();
  await builder.getByRole('button', { name: 'Multiplier Structs' }).click();
  await builder.getByText('Struct_Weapon_SG').click();
  await expect(builder.getByRole('row', { name: 'Damage_Scale 1.5' })).toBeVisible();

  // The key is written in small letters elsewhere, so the single result also shows that the search
  // ignores case.
  await page.locator('#searchInput').fill('JAK_SG');
  await page.keyboard.press('Enter');
  const results = page.locator('#searchContent');
  await expect(results).toContainText('Found 1 result(s)');
  await results.locator('.root-header-clickable').click();
  await part(results, 'comp_01_common').click();
  await expect(page.locator('#currentBuildHumanSerial')).toHaveValue(/^18, .* \{1\}\|$/);
  // The typed line says level 1, yet the output below is expected at 70: only the parts {2} and
  // {71} are taken from it. Tab leaves the field, which makes the page take up the text.
  await page.locator('#currentBuildHumanSerial').fill('18, 0, 1, 1|| {2} {71}|');
  await page.keyboard.press('Tab');
  await expect(page.locator('#finalOutputString')).toHaveValue(/^18, 0, 1, 70.* \{2\} \{71\}\|$/);
  // The 1.5 written into the struct file comes back here as a value of the picked parts, so the
  // loaded struct has really been linked to them.
  await expect(page.locator('#selectedPartsOutput')).toContainText(
    /Scale \(Product\):\s*Damage_Scale: 1.5 \(1 source\)/,
  );
  expect(await barriers(page, '#trueforge-tab')).toEqual([]);
  expect(await cutOffInGerman(page)).toEqual([]);
});
