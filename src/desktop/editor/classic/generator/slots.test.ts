import { describe, expect, it } from 'vitest';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { formatPart, parsePart } from '../../serial/item_line';
import { smallPart as part, smallCatalogue } from '../fixtures/small_catalogue';
import { addPartFromCategory, safeAddPart } from './adding';
import { categorizePart, sortCandidates } from './candidates';
import { candidatesOf, getPartId, partOf, type RandomPart, startGeneration } from './generation';
import { partMatchesCategory } from './matching';
import type { Category } from './slot_categories';

/** An item of type 10, whose every draw takes the first candidate. */
function itemOf(category: string, ...parts: ClassicPartRecord[]) {
  const item = startGeneration(smallCatalogue({ 10: category }, parts), 10, () => 0);
  sortCandidates(item);
  return item;
}

it.each<[string, ClassicPartRecord, Category[]]>([
  ['Weapon', part('10:1', 'Foregrip'), ['foregrip']],
  ['Weapon', part('10:1', 'Underbarrel'), ['underbarrel']],
  ['Weapon', part('10:1', 'Scope Accessory'), ['scopeAccessory']],
  ['Weapon', part('10:1', 'Legendary Perk', { name: 'Epic aim' }), ['rarity', 'manufacturerPerk']],
  ['Shield', part('10:1', 'Shield'), ['shield', 'baseBody', 'legendaryPart']],
  ['Shield', part('246:1', 'Perk', { path: 'gadgets.shields.Perk' }), ['shield']],
  ['Shield', part('246:1', 'Perk', { spawnCode: 'delay_secondary' }), ['secondaryPerks246']],
  ['Grenades', part('10:1', 'Base'), ['base']],
  ['Rep Kit', part('10:1', 'Base'), ['baseBody']],
  ['Gadget', part('10:1', 'Base'), ['body']],
  ['Gadget', part('10:1', 'Base Body'), []],
  ['Class Mod', part('234:1', 'Perk', { spawnCode: 'stat_skill_damage' }), ['skills']],
  ['Class Mod', part('234:1', 'Perk', { spawnCode: 'ClassMod.statspecial' }), ['statspecial_234']],
  ['Class Mod', part('10:1', 'Other', { path: 'Rarity', name: 'Rare' }), ['rarity']],
  ['Enhancement', part('247:78', 'Other', { name: 'Legendary' }), ['baseBody247']],
  ['Enhancement', part('247:78', 'Main Body'), ['body']],
  ['Enhancement', part('247:91', 'Other', { path: 'Stats2' }), ['stat2_247']],
  ['Enhancement', part('247:91', 'Other', { spawnCode: 'status' }), []],
])('sorts a candidate of a %s (%#)', (category, record, slots) => {
  expect(categorizePart(itemOf(category), record)).toEqual(slots);
});

it.each<[Category, ClassicPartRecord, boolean]>([
  ['grip', part('10:1', 'Foregrip'), true],
  ['barrel', part('10:1', 'Underbarrel'), true],
  ['skills', part('10:1', 'Skill'), false],
  ['skills', part('255:1', 'Skill'), true],
  ['skills', part('257:1', 'Skill'), false],
  ['firmware247', part('247:1', '', { spawnCode: 'firmware' }), false],
  ['firmware246', part('246:1', '', { spawnCode: 'firmware' }), true],
  ['firmware243', part('243:113'), true],
  ['parts243', part('243:36'), false],
  ['size243', part('243:1', '', { string: 'payload' }), true],
  ['parts243', part('243:1', '', { string: 'payload' }), true],
  ['stat_247', part('247:1', '', { path: 'stats2' }), true],
  ['stat234', part('234:1', 'Perk', { spawnCode: 'stat2_regen' }), false],
  ['secondaryPerks246', part('246:1', 'Perk'), false],
  ['baseBody', part('247:78'), true],
  ['baseBody', part('247:75', 'Shield'), false],
])('tells whether a part fills %s (%#)', (slot, record, fills) => {
  const item = itemOf('Shield');
  expect(partMatchesCategory(item, partOf(item, record)!, record, slot)).toBe(fills);
});

it.each([
  [{ fullId: '13:73' }, { typeId: 13, partId: '73' }],
  [{ fullId: '13:73:9' }, { typeId: 10, partId: '13:73:9' }],
  [{ id: '13:73:9' }, { typeId: 13, partId: '73' }],
  [{}, undefined],
])('reads the id of %o', (ids, expected) => {
  expect(getPartId(itemOf('Weapon'), part('', '', ids))).toEqual(expected);
});

describe('adding', () => {
  const PARTS = [
    part('244:1', 'Firmware'),
    part('243:2', 'Firmware'),
    part('245:9'),
    part('245:10'),
    part('7:0'),
  ];

  it.each([
    ['Weapon', ['244:1', '245:9', '245:9'], '{245:9}'],
    ['Heavy Weapon', ['244:1', '243:2'], '{244:1}'],
    ['Weapon', ['245:[10 0 9]', '245:[10 9]', '245:[9 11]'], '{245:[9 10]}'],
    ['Weapon', ['9', '0', '7:0', '245:11', 'x'], '{9} {7:0}'],
  ])('a %s that is offered %j takes %s', (category, offers, taken) => {
    const item = itemOf(category, ...PARTS);
    for (const offer of offers) safeAddPart(item, parsePart(offer) as RandomPart);
    expect(item.randomParts.map(formatPart).join(' ')).toBe(taken);
  });

  it('draws again after an unusable candidate, which a shared slot loses for good', () => {
    const usable = part('244:1');
    const item = itemOf('Heavy Weapon', part('', '', { typeId: 244 }), part('244:x'), usable);
    expect(addPartFromCategory(item, 'firmware244')).toBe(true);
    expect(candidatesOf(item, 'firmware244')).toEqual([usable]);
  });

  it("finds a shield's body by its spawn code when nothing else tells it", () => {
    const item = itemOf('Shield', part('10:4', 'Grip', { spawnCode: 'BOR_Shield.part' }));
    addPartFromCategory(item, 'baseBody');
    expect(item.randomParts).toEqual([{ type: 'simple', value: 4 }]);
  });
});
