/*
 * Checks the rules of the item-code catalogue through the one object that gathers them, so a
 * renamed or dropped member fails here too. Tables of small rows cover filtering and searching,
 * and the remaining cases cover votes, pages, sections, pack detection and the submission form.
 * The rows hold only the fields that a case needs, since a catalogue row may lack any of them.
 */
import { expect, it } from 'vitest';
import { QeltRyxCodesForm as rules } from './catalogue';
import type { CatalogueRow } from './catalogue_row';
import { QeltRyxDlcContract } from './content_packs';

const paladin = { type: 'Paladin', category: 'Class Mods' };
const packs = { dlc: 'Gilded Glory', content: 'Harmonica' };

// The item type filter reads no category here, so a Shield in category Order fails for "Order".
// The manufacturer filter minds the letter case of the wanted name, but not of the row's category:
// "order" fails, while a row with "ORDER" passes.
it.each<[keyof typeof filters, CatalogueRow, wanted: string, boolean]>([
  ['type', paladin, 'Amon', true],
  ['type', { character_class: 'amon' }, 'Amon', true],
  ['type', { character_class: 'amon' }, 'class mod', true],
  ['type', paladin, 'Vex', false],
  ['type', { type: 'Sniper Rifle' }, 'Sniper', true],
  ['type', { type: 'Shield', category: 'Order' }, 'Order', false],
  ['type', {}, 'All', true],
  ['rarity', { rarity: 'Pearl' }, 'Pearlescent', true],
  ['rarity', {}, 'Common', false],
  ['manufacturer', paladin, 'Classmod', true],
  ['manufacturer', { manufacturer: 'Order' }, 'order', false],
  ['manufacturer', { category: 'ORDER' }, 'Order', true],
  ['dlc', { dlc: 'Bounty Pack 2' }, 'Stone Demon', true],
  ['dlc', { content: ['Stone Demon'] }, 'Bounty Pack 2', true],
  ['dlc', packs, 'Mixed DLC', true],
  ['dlc', packs, '__any_dlc__', true],
  ['dlc', packs, 'Harmonica', true],
  ['dlc', packs, 'Base Game', false],
  ['dlc', {}, 'Base Game', true],
  ['dlc', {}, '__any_dlc__', false],
])('filters by %s: %j, %s: %s', (filter, row, wanted, matches) => {
  expect(filters[filter](row, wanted)).toBe(matches);
});
/**
 * Declared below the table that uses it: the table needs only its type, and the test bodies run
 * after the whole module has been evaluated.
 */
const filters = {
  type: rules.matchesItemTypeFilter,
  rarity: rules.matchesRarityFilter,
  manufacturer: rules.matchesManufacturerFilter,
  dlc: rules.matchesDlcFilter,
};

// The spellings differ in letter case and outer spaces and come from two places in the row. The
// first one found is kept.
it('counts a pack once, however it is written', () => {
  const row = { dlc: ['Story Pack 1', 'story pack 1'], catalog_parameters: { content: ' Story Pack 1 ' } };
  expect(rules.rowDlcPacks(row)).toEqual(['Story Pack 1']);
});

// A blank query lets everything through, whereas one of punctuation alone, such as "!!", finds
// nothing.
it.each<[string, CatalogueRow, boolean]>([
  ['harlowe', { type: 'Gravitar' }, true],
  ['assaultrifle order', { type: 'Assault Rifle', manufacturer: 'Order' }, true],
  ['robodealer', { type: 'C4SH' }, true],
  ['vexation', { type: 'Siren' }, true],
  ['class  cash', { category: 'class mod', character_class: 'C4SH' }, true],
  ['ABC/d', { serial: '@UgabC/D' }, true],
  ['order shield', { type: 'Shield', manufacturer: 'Jakobs' }, false],
  ['!!', { name: 'Plain' }, false],
  [' ', {}, true],
])('searches "%s" in %j: %s', (query, row, matches) => {
  expect(rules.matchesSearchQuery(row, query)).toBe(matches);
  // The direct match above runs on the unprepared row. The query's own test must give the same
  // answer once the row has been prepared.
  rules.prepareSearch([row]);
  expect(rules.searchTest(query)(row)).toBe(matches);
});

it('sorts by votes, then by name, and cuts pages', () => {
  const row = (name: string, votes: unknown) => ({ name, catalog_parameters: { votes } });
  // "none" is no number and counts as 0, and the text "4" counts as 4. So "a" and "b" tie at 0 and
  // their names decide.
  const rows = [row('b', 0), row('a', 'none'), row('three', 3), row('four', '4')];
  expect(rules.sortItemsByVotes(rows).map(({ name }) => name)).toEqual(['four', 'three', 'a', 'b']);

  // At 25 rows a page, 51 rows make 3 pages. Page 9 is brought back to page 3, which starts at 50
  // and holds one row.
  const many = Array.from({ length: 51 }, (_, at) => at);
  expect(rules.catalogPageSlice(many, 9)).toEqual({
    pageItems: [50],
    total: 51,
    totalPages: 3,
    page: 3,
    start: 50,
  });
  // An empty list still has one page, and page 0 is raised to 1.
  expect(rules.catalogPageSlice([], 0)).toEqual({
    pageItems: [],
    total: 0,
    totalPages: 1,
    page: 1,
    start: 0,
  });
});

it('puts everything that is not modded into the first section', () => {
  const rows = [{ listing: 'Lootlemon' }, { classification: 'MODDED' }, { listing: 'Vuzed' }, {}];
  expect(rules.listingCounts(rows)).toEqual({ vuzed: 3, modded: 1 });
});

it('knows the content packs by the parts of an item', () => {
  // Pins the size of the parts table, so this number changes along with the table.
  expect(Object.keys(QeltRyxDlcContract.parts)).toHaveLength(166);
  const parts = (line: string) => rules.detectDlc(line);
  // A bare part takes the item's leading number, which makes {78} into 6:78. {078} is the same
  // part and adds no second key.
  expect(parts(' #6, 0, 1, 50|| {78} {1} {078}|')).toEqual({
    dlc: 'Stone Demon',
    packs: ['Stone Demon'],
    keys: ['6:78', '6:1'],
    isDlc: true,
  });
  expect(parts('6, 0, 1, 50|| {78} {2:80}|').dlc).toBe('Mixed DLC');
  // A bracketed group gives one key for each part in it, under the number before the colon.
  expect(parts('9, 0, 1, 50|| {254:[539 540]}|')).toMatchObject({
    dlc: 'Story Pack 1',
    keys: ['254:539', '254:540'],
  });
  expect(parts('{78}')).toEqual({ dlc: 'Base Game', packs: [], keys: [], isDlc: false });
});

it('fills the submission form from an item card', () => {
  const card = {
    item_type: 'Class Mod',
    character_class: 'Amon',
    display_name: ' Guardian ',
    rarity: 'pearlescent',
    part_effects: [
      { name: '' },
      { name: 'Bulwark', effects: ['+5 % armor', 'Slower'] },
      { index: 7, name: 'Plate' },
    ],
    red_text: ['Stand.', 'slower'],
    description_lines: ['+5 % Armor', 'Heals'],
  };
  // The nameless part gets no line, and a part's own index is used where it has one. "slower" and
  // "+5 % Armor" repeat effects already noted, apart from letter case, so neither appears again.
  expect(rules.submitFieldsFromCard(card, { deserialized: '6, 0, 1, 50|| {78}|' })).toEqual({
    name: 'Guardian',
    category: 'Classmod',
    type: 'Paladin',
    rarity: 'Pearl',
    manufacturer: 'Classmod',
    notes: '{1} - Bulwark — +5 % armor; Slower\n{7} - Plate\nRed text: Stand.\nEffect: Heals',
    dlc: 'Stone Demon',
    customType: false,
  });
  // The types listed for CoV hold only Enhancement, so a Sniper is expected as a custom type.
  // Without a deserialized line the pack stays empty.
  expect(rules.submitFieldsFromCard({ type: 'Sniper Rifle', manufacturer: 'cov' })).toMatchObject({
    category: 'CoV',
    type: 'Sniper',
    dlc: '',
    customType: true,
  });
  // An empty name leaves a gap in the numbering, so Grip stays {3}.
  expect(rules.notesFromCard({ part_names: ['Barrel', '', 'Grip'] })).toBe('{1} - Barrel\n{3} - Grip');
  // AI is listed under Unknown alone, and that outweighs the manufacturer on the card.
  expect(rules.ryxCategoryFromCard({ type: 'AI', manufacturer: 'Order' })).toBe('Unknown');
});

it('gives other documents also what no page imports', () => {
  expect(rules.RYX_SUBMIT_MANUFACTURERS).toHaveLength(13);
  expect(rules.RYX_UNSUPPORTED_FIELDS).toHaveLength(5);
  expect(rules.rarityForSubmit(' pearlescent ')).toBe('Pearl');
  expect(rules.ryxTypeFromCard({ item_type: 'Class Mod', character_class: 'Amon' })).toBe('Paladin');
});

it('keeps what the user filled in, and never empties a field', () => {
  const fields = { name: 'Card name', rarity: 'Epic', type: '' };
  // Makes a new object for each call, so that the first call can't affect the second.
  const typed = () => ({ name: 'Mine', rarity: ' ', type: 'Shield' });
  expect(rules.applySubmitFields(typed(), fields)).toEqual({ name: 'Mine', rarity: 'Epic', type: 'Shield' });
  expect(rules.applySubmitFields(typed(), fields, { overwrite: true })).toEqual({
    name: 'Card name',
    rarity: 'Epic',
    type: 'Shield',
  });
});
