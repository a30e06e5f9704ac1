/*
 * Tests how manufacturer, rarity, unique part and part slots are found for a decoded item line.
 * Some cases use a catalogue built from the sample export, others an empty one or a tiny hand-made
 * export, so that a single lookup rule decides the answer.
 */
import { expect, test } from 'vitest';
import { emptyCatalogue, type Section } from '../../../host_catalogue/catalogue';
import { catalogueOf, nestedExport } from '../../../host_catalogue/fixtures/sample_export';
import { getOrderedPartTypeKeys, getPartFromGameData, searchItemsForRarity } from './export_lookup';
import { getItemInfoFromDecoded } from './item_info';
import { getFirstBarrelPartDisplay } from './unique_part';

const catalogue = catalogueOf(nestedExport());
/**
 * Only type and parts vary: `line(3, '{4}')` gives "3, 0, 1, 50| 2, 1|| {4}|".
 */
const line = (type: number, parts: string) => `${type}, 0, 1, 50| 2, 1|| ${parts}|`;
const exporting = (gameData: Section, globalIdIndex: Section = {}) => ({
  ...emptyCatalogue(),
  gameData,
  globalIdIndex,
});

test.each([
  [13, '{98} {59} {5}', 'Daedalus', 'Epic', 'DAD_AR.part_barrel_01 (Barrel 01)'],
  [300, '{6} {1}', 'Ripper', 'Uncommon', 'BOR_Shield.part_body_energy (Sparky)'],
  [277, '{5} {7} {8}', 'Torgue', 'Legendary', 'TOR_RepairKit.part_augment_unique_warpaint (War Paint)'],
  [263, '{7} {1}', 'Maliwan', 'Rare', 'MAL_Grenade.part_mal (Disc)'],
  [268, '{4} {2} {247:76}', 'Jakobs', 'Legendary', 'JAK_Enhancement.part_core_02 (Piercer)'],
  [255, '{9} {2}', 'Class Mods', 'Legendary', '.part_body_02 (Keeper)'],
])('the catalogue alone tells of type %i with %s', (type, parts, manufacturer, rarity, uniquePart) => {
  expect(getItemInfoFromDecoded(catalogue, line(type, parts))).toMatchObject({ manufacturer, rarity });
  expect(getFirstBarrelPartDisplay(null, catalogue, line(type, parts))).toContain(uniquePart);
});

// The last row has a blank before its first comma and expects no rarity.
test.each([
  [line(3, '{4} {247:5}'), 'Legendary'],
  [line(3, '{45} {247:7} {5} {8}'), 'Uncommon'],
  [line(3, '{3} {45}'), null],
  ['3 , 0, 1, 50|| {8}|', null],
])('without a catalogue the rarity of %s is guessed as %s', (text, rarity) => {
  expect(getItemInfoFromDecoded(emptyCatalogue(), text).rarity).toBe(rarity);
});

test('of the entries of a part, one with a code beats the indexed one, and type and number come last', () => {
  const parts = [{ id: '285:7' }, { id: '285:7', string: 'coded' }, { item_type_id: '285', item_id: '08' }];
  // The index points 285:7 to `parts[0]`, yet `parts[1]` wins because it has a `string`. 285:8
  // matches `parts[2]` by type and number, where "08" counts as 8. 285:9 is known only to the
  // index, and 286:8 to nothing.
  const source = exporting({ parts }, { '285:7': { path: 'parts[0]' }, '285:9': { path: 'parts[0]' } });
  const found = ['285:7', '285:8', '285:9', '286:8'].map((id) => getPartFromGameData(source, id));
  expect(found).toEqual([parts[1], parts[2], parts[0], null]);
});

test('a table of items is asked by key first, then by the parts of the line', () => {
  // 3:7 has its own key, so "Rare" wins although {539} fits the other entry. 3:8 has none, so
  // {539} finds 999:539 in spite of its other type, and "EPIC" comes back as "Epic". With "[1]"
  // behind it the part no longer matches.
  const items = { other: { id: '999:539', rarity: 'EPIC' }, '3:7': { rarity: 'rare' } };
  expect(searchItemsForRarity({ items }, 3, 7, '{539}')).toBe('Rare');
  expect(searchItemsForRarity({ items }, 3, 8, '{539}')).toBe('Epic');
  expect(searchItemsForRarity({ items }, 3, 8, '{539}[1]')).toBeNull();
});

test('a weapon type lists only the slots of its gun parts', () => {
  // The joined text pins the order of the slots as well as their names.
  expect(getOrderedPartTypeKeys(catalogue, 3).join()).toBe(
    'Barrel,Barrel Accessory,Magazine,Grip,Foregrip,Underbarrel',
  );
});
