// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { all, byId } from '../../../../shared/dom/elements';
import { nestedExport } from '../../host_catalogue/fixtures/sample_export';
import { madeRecord } from '../../host_catalogue/records';
import { showNewPartBrowser } from '../browser/part_browser';
import { enter, openClassicForm } from '../fixtures/form';
import { boxText, getOutputCode } from '../form/fields';
import { loadExample } from '../form/read_line';
import { addConfiguredPart } from './part_builder';
import { displayName } from './part_facts';
import { setViewMode } from './part_list';

// Hundreds of rows take a while in the stand-in for a browser.
vi.setConfig({ testTimeout: 30_000 });

async function open(typeId: number, tokens: string, data = nestedExport()): Promise<void> {
  openClassicForm(data);
  await loadExample(`${typeId}, 0, 1, 50|| ${tokens}|`);
}

const tokens = () => getOutputCode().split('||')[1]?.slice(1, -1);
const card = (index: number) => all(`[data-part-index="${index}"]`)[0]!;
const texts = (selector: string) => all(selector).map(({ textContent }) => textContent);
const rows = () => texts('.part-option-name b');

function press(text: string, place: ParentNode = document): void {
  all('button', place)
    .find(({ textContent }) => textContent?.includes(text))!
    .click();
}

test('parts are counted and grouped by their form, and keep their positions', async () => {
  await open(3, '{1:12} {99} {1:13} "a" "b"');
  expect(boxText('partsSummary')).toBe(
    '5 parts total (1 Local Manufacturer, 2 Manufacturer#:Part#, 2 Strings)',
  );
  expect(all('.part-item').map(({ dataset }) => dataset.partIndex)).toEqual(['1', '0', '2', '3', '4']);
  expect(card(1).dataset.rarity).toBe('Legendary');
  press('Strings');
  expect(all('.part-group > div').map(({ hidden }) => hidden)).toEqual([true, true, false]);
  setViewMode('compact');
  expect(all('.part-item.compact').map(({ dataset }) => dataset.partIndex)).toEqual([
    '0',
    '1',
    '2',
    '3',
    '4',
  ]);
});

test("a card's controls change the line", async () => {
  await open(3, '{5} {1:12} {7}');
  enter('part-0-value-input', '6');
  enter(all('select', card(1))[0]!, 'array');
  expect(card(1).textContent).toContain('Type 0 Array1 value0');
  enter(all('select', card(1))[1]!, '1');
  enter('part-1-array-input', ' 10  x 11');
  press('🗑️', card(2));
  expect(tokens()).toBe('{6} {1:[10 11]}');
});

test('the values of an array are named from the catalogue, the export, or their number', async () => {
  const characters = {
    Amon: { class_mods: { substats: { perk: { parts: [{ id: 50, model_name: '<b>Raw' }] } } } },
  };
  await open(3, '{234:[1 50 80 70]}', { ...nestedExport(), characters });
  expect(texts('.array-value')).toEqual([
    '{234:1}Name: MeleeType: PerkStats: Stats of Melee',
    '{234:50}Name: <b>RawType: PerkPath: Substats.Perk',
    '{234:80}Name: Firmware Stat 80Type: FirmwareStats: Class Mod Firmware Stat',
    '{234:70}No matching part found',
  ]);
});

test.each([
  ['Torgue', 'A big drum', 'drum Magazine'],
  ['Ripper', 'Fast', 'Belt Magazine'],
  ['Jakobs', 'A big drum', 'Mag 01'],
])('a magazine of %s with the stats "%s" is called %s', (manufacturer, stats, name) => {
  const record = madeRecord({
    name: 'Mag 01',
    partType: 'Magazine',
    effects: 'Belt fed',
    manufacturer,
    stats,
  });
  expect(displayName(record)).toBe(name);
});

test("a card's browser combines its three filters, and a pick changes the part", async () => {
  await open(3, '{21:1}');
  press('Browse Parts');
  enter('part-browser-search-0', ' MALIWAN rrel 02');
  expect(rows()).toEqual(['Barrel 02', 'Barrel Accessory 02', 'Underbarrel 02']);
  press('Underbarrel', all('.part-type-filter')[0]);
  expect(rows()).toEqual(['Underbarrel 02']);
  press('Purple');
  expect(texts('.parts-list')).toEqual([
    'No parts found for Type ID 21. Try a different Type ID or search term.',
  ]);
  enter('part-browser-search-0', '');
  press('All', all('.part-type-filter')[0]);
  expect(rows()).toEqual(['Epic']);
  all('.part-option')[0]!.click();
  expect([tokens(), all('.part-browser.active')]).toEqual(['{21:98}', []]);
});

test('without a type only rarities are offered, and one browser is open at a time', async () => {
  await open(999, '{1}');
  showNewPartBrowser();
  expect(new Set(rows())).toEqual(new Set(['Common', 'Uncommon', 'Rare', 'Epic', 'Legendary']));
  press('🔍 Browse', card(0));
  expect(all('.part-browser.active').map(({ id }) => id)).toEqual(['partBrowser0']);
  press('🔍 Browse', card(0));
  expect(rows()).toEqual([]);
});

test('a skill that is picked for the builder adds one part for each point', async () => {
  await open(255, '{1}');
  showNewPartBrowser();
  press('Bulwark');
  expect([byId('newPartValueRow').hidden, byId('newPartSkillPointsRow').hidden]).toEqual([true, false]);
  enter('newPartSkillPoints', '2');
  expect(boxText('newPartPreview')).toBe('Will add: {25} {26} (Bulwark, Tier 2)');
  addConfiguredPart();
  addConfiguredPart();
  expect([tokens(), byId('newPartValueRow').hidden]).toEqual(['{1} {25} {26}', false]);
});

test("the builder's browser follows its type, also once a filter is pressed", async () => {
  await open(3, '');
  enter('newPartType', 'typed');
  showNewPartBrowser();
  enter('newPartTypeId', '237');
  press('All');
  expect(rows()).toEqual(['Plated', 'Hardened']);
  press('Hardened');
  addConfiguredPart();
  enter('newPartType', 'array');
  enter('newPartArrayValues', '1 1');
  addConfiguredPart();
  expect(tokens()).toBe('{237:2} {237:[1 1]}');
});

test("the builder's browser offers no parts that would mean others by now", async () => {
  await open(3, '');
  enter('newPartType', 'typed');
  enter('newPartTypeId', '237');
  showNewPartBrowser();
  enter('newPartType', 'simple');
  expect(rows()).toContain('Barrel 01');
  await loadExample('255, 0, 1, 50|| |');
  press('Bulwark');
  await loadExample('254, 0, 1, 50|| |');
  expect([rows().includes('Haunt'), boxText('newPartPreview')]).toEqual([true, '']);
});
