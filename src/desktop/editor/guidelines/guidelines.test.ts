// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import { showMessage } from '../../../shared/dom/dialogs';
import { all, byId } from '../../../shared/dom/elements';
import { enter, openClassicForm } from '../classic/fixtures/form';
import { seededRandom } from '../classic/fixtures/seeded_random';
import { classicLine } from '../classic/form/classic_line';
import { getOutputCode } from '../classic/form/fields';
import { loadExample } from '../classic/form/read_line';
import { generateCode } from '../classic/form/write_line';
import { generateItem } from '../classic/generator/generate';
import { classicCatalogue } from '../host_catalogue/catalogue';
import { nestedExport, SAMPLE_EXPORTS, SAMPLE_TYPES } from '../host_catalogue/fixtures/sample_export';
import { addPartFromGuidelineDropdown, getAvailablePartsForCategory } from './panel/form_item';
import { updateGuidelines } from './panel/panel';
import { updateGuidelinesChecklist } from './panel/refresh';
import { wireGuidelines } from './start';

vi.setConfig({ testTimeout: 30_000 });
// The line is all that matters here, not its serial.
vi.mock('../classic/form/serialize_queue');
vi.mock('../../../shared/dom/dialogs');

function openForm(data = nestedExport()): void {
  openClassicForm(data);
  wireGuidelines();
}

async function read(line: string): Promise<void> {
  await loadExample(line);
  vi.advanceTimersByTime(100);
}

async function open(typeId: number, tokens: string): Promise<void> {
  openForm();
  await read(`${typeId}, 0, 1, 50|| ${tokens}|`);
}

const card = (slot: string) => all(`[data-checklist="${slot}"]`)[0]!.closest<HTMLElement>('.guideline-item')!;
const texts = (selector: string, slot: string) =>
  all(selector, card(slot)).map(({ textContent }) => textContent);
const press = (selector: string, slot: string) => all(selector, card(slot))[0]!.click();
const metSlots = () => all('[data-checklist].met').map(({ dataset }) => dataset.checklist);
const tokens = () => /\|\| (.*)\|/.exec(getOutputCode())?.[1];

function pick(slot: string, ...names: string[]): void {
  press('.multi-select-button', slot);
  for (const name of names) {
    const row = all('.multi-select-dropdown label', card(slot)).find((row) => row.textContent.includes(name));
    row!.querySelector('input')!.click();
  }
}

type Requirements = [kind: keyof typeof SAMPLE_TYPES, slots: string];

const BODY_AND_BARREL = 'body bodyAccessories barrel barrelAccessories';

describe.each(Object.entries(SAMPLE_EXPORTS))('over the %s export', (layout, exported) => {
  test.each<Requirements>([
    ['maliwanSmg', `${BODY_AND_BARREL} magazine scope scopeAccessory grip foregrip underbarrel statModifier`],
    // The generator draws no perks whose texts say "shield".
    ['shield', 'baseBody armor237'],
    ['grenade', 'body firmware245'],
    ['repkit', 'baseBody firmware243'],
    ['enhancement', 'baseBody247 stat_247 stat2_247 stat3_247 firmware247'],
    ['classMod', 'body skills stat234 stat2_234 statspecial_234 firmware234'],
    // The flattened layout does not tell what a heavy weapon is.
    ...(layout === 'nested' ? [['heavyWeapon', `${BODY_AND_BARREL} firmware244`] as Requirements] : []),
  ])('a generated %s meets its requirements', async (kind, slots) => {
    openForm(exported());
    for (const seed of [1, 2, 3]) {
      const item = generateItem(classicCatalogue, SAMPLE_TYPES[kind], {}, seededRandom(seed));
      await read(classicLine({ ...item, catalogue: classicCatalogue }, item));
      const met = metSlots();
      expect(
        ['manufacturer', 'level', 'rarity', ...slots.split(' ')].filter((slot) => !met.includes(slot)),
      ).toEqual([]);
    }
  });
});

test('adding and removing changes the line and the ticks', async () => {
  await open(3, '{95}');
  expect(metSlots()).toEqual(['manufacturer', 'level', 'rarity']);
  expect(texts('.guideline-head', 'manufacturer')).toEqual(['✓Manufacturer: Jakobs | Type: Pistol']);
  expect(texts('.multi-select-button:disabled', 'scope')).toEqual(['No parts available for this category']);

  pick('barrel', 'Barrel 02');
  enter('quantity-barrel', '2');
  byId('add-btn-barrel').click();
  expect([tokens(), byId('outputStatus').textContent]).toEqual([
    '{95} {6} {6}',
    '✅ Added 2 parts: Barrel 02',
  ]);
  expect(texts('.part-chip > span', 'barrel')).toEqual(['{6}']);
  byId('descriptiveIdsGuidelines').click();
  expect(texts('.part-chip > span', 'barrel')).toEqual(['{6} - Barrel 02']);

  for (const slot of ['barrel', 'barrel', 'rarity']) press('.part-chip button', slot);
  expect(getOutputCode()).not.toContain('{');
  expect(metSlots()).toEqual(['manufacturer', 'level']);
});

test('a caller can ask for candidates and add one, but twice only on purpose', async () => {
  await open(21, '{95}');
  expect(getAvailablePartsForCategory('bodyAccessory')).toEqual(
    getAvailablePartsForCategory('bodyAccessories'),
  );
  expect(getAvailablePartsForCategory('bodyAccessory')).not.toEqual([]);
  const added = [false, false, true].map((again) =>
    addPartFromGuidelineDropdown('element', { id: '1:12', fullId: '1:12' }, again),
  );
  generateCode();
  expect([added, tokens()]).toEqual([[true, false, true], '{95} {1:[12 12]}']);
  expect(showMessage).toHaveBeenCalledExactlyOnceWith('This part is already added!');
});

test('what is picked outlasts the master unlock, until "Select All" drops it', async () => {
  await open(3, '{95}');
  byId('masterUnlockGuidelines').click();
  pick('magazine', '21:9');
  expect(byId<HTMLInputElement>('select-all-magazine').indeterminate).toBe(true);
  byId('masterUnlockGuidelines').click();
  expect(texts('.selected-chip > span', 'magazine')).toEqual(['21:9 - Magazine 01 [Maliwan SMG]']);

  pick('magazine', 'Select All');
  press('.selected-chip-remove', 'magazine');
  expect(texts('.multi-select-button.open', 'magazine')).toEqual(['1 part selected']);
  byId('quantity-magazine').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  expect(tokens()).toBe('{95} {10}');
});

test('skills are added up to their own limit, and changed point by point', async () => {
  await open(254, '{5}');
  pick('skills', 'Haunt (Max 5)', 'Kindred (Max 3)');
  enter('quantity-skills', '4');
  expect(byId('quantity-skills').title).toBe(
    'Select number of skill points (1-5). Max for selected skills: 3',
  );
  byId('add-btn-skills').click();
  press('[title="Add 1 point"]', 'skills');
  all('[title="Remove 1 point"]')[1]!.click();
  expect(texts('.part-chip > span', 'skills')).toEqual(['Haunt (5 points)', 'Kindred (2 points)']);
  expect(tokens()).toBe('{5} {20} {21} {22} {23} {25} {26} {24}');
});

test('a switch part shows its card, a new part has its badge, and an unknown category hides the panel', async () => {
  await open(3, '{13:60} {1:62}');
  expect(['daedalusAmmo', 'maliwanLicensedUnderbarrel'].map((slot) => card(slot).hidden)).toEqual([
    true,
    false,
  ]);
  expect(texts('.part-chip', 'element')).toEqual(['NEW! {1:62}✕']);
  updateGuidelines('Gadget');
  expect(byId('itemGuidelines').hidden).toBe(true);
});

test("in a page's own markup a column is served as a card, and a row only names its parts", async () => {
  await open(3, '{95} {5} {6}');
  byId('guidelinesContent').innerHTML = `
    <div id="column" style="flex-direction: column"><span data-checklist="rarity"></span></div>
    <div id="row" style="display: flex"><span data-checklist="barrel"></span></div>`;
  updateGuidelinesChecklist();
  updateGuidelinesChecklist();
  expect(all('#column .part-chip, #column .multi-select-button')).toHaveLength(2);
  expect(byId('row').textContent).toBe('✓{5}, {6}');
});

test('until the first refresh the master unlock fills the plain lists, for the type that is chosen now', async () => {
  await open(3, '{95}');
  await loadExample('277, 0, 1, 50|| {1}|');
  updateGuidelines('Repkit');
  byId('masterUnlockGuidelines').click();
  expect(texts('option', 'size243').map((text) => text.split(' [')[0])).toEqual([
    'Select a part to add...',
    '243:104 - Large',
    '243:103 - Small',
  ]);
  expect(texts('select:disabled', 'elemental243')).toEqual(['No parts available for this category']);
});
