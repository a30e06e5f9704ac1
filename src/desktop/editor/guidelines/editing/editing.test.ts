import { expect, test } from 'vitest';
import { smallPart as part, smallCatalogue } from '../../classic/fixtures/small_catalogue';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { catalogueOf } from '../../host_catalogue/fixtures/sample_export';
import { formatPart, type ItemCodePart, parseItemLine } from '../../serial/item_line';
import { heldSkills, withPointLess, withPointMore } from '../skills/skill_points';
import type { Slot } from '../slots';
import { formatPartForDropdown, getRarityColor, offersOf } from './offers';
import { numberedPartOf, withoutPart, withPicked } from './part_changes';

const catalogue = catalogueOf();

const itemOf = (typeId: number, tokens: string) => ({
  catalogue,
  typeId,
  parts: parseItemLine(`1, 0, 1, 50|| ${tokens}|`).parts,
});

const written = (parts?: ItemCodePart[]) => parts?.map(formatPart).join(' ');

test.each([
  ['{1:5} {1:[4 5 5 6]}', '{1:5}', '{1:5} {1:[4 5 6]}'],
  ['{1:[5]} {2}', '{1:5}', '{2}'],
  ['{7} {3:[7 8]}', '{7}', '{7} {3:[8]}'],
  ['{7} {8} {7}', '{7}', '{8} {7}'],
  ['{3:7}', '{7}', undefined],
])('%s without %s is %s', (tokens, target, rest) => {
  expect(written(withoutPart(itemOf(3, tokens), numberedPartOf(target)!))).toBe(rest);
});

test.each<[number, string, Slot, string[], string, string, string]>([
  [3, '{1}', 'barrel', ['3:5', '13:5'], '2', '{1} {5} {5} {13:5} {13:5}', '✅ Added 4 parts: 3:5, 13:5'],
  [3, '{1}', 'barrel', ['3:5'], '0', '{1} {5}', '✅ Added 1 part: 3:5'],
  [3, '{1}', 'barrel', ['3:5'], '-2', '{1}', 'Quantity must be at least 1'],
  [3, '{1}', 'barrel', ['3:5'], '101', '{1}', 'Quantity cannot exceed 100'],
  [0, '{1}', 'barrel', ['3:5'], '1', '{1}', 'Please select a Type ID first!'],
  [3, '{95}', 'rarity', ['3:x'], '1', '{95}', 'Failed to add part. Invalid part data.'],
  [3, '{95} {1}', 'rarity', ['3:96', '3:97'], '3', '{1} {97}', '✅ Added 1 part: 3:97'],
  [268, '{4} {1}', 'rarity', ['268:8'], '1', '{8} {1}', '✅ Added 1 part: 268:8'],
])('type %i with %s is given the %s %j, %s times', (typeId, tokens, slot, ids, quantity, after, said) => {
  const item = itemOf(typeId, tokens);
  const records = ids.map((name) => part(name, '', { name }));
  const picked = offersOf(item, records).map(({ data }) => data);
  const { parts, message, refusal } = withPicked(
    item,
    slot,
    slot === 'rarity' ? picked : picked.reverse(),
    quantity,
  );
  expect([written(parts), refusal ?? message]).toEqual([after, said]);
});

// Of type 254, the tiers of Haunt are 20 to 24 and those of Kindred 25 to 27; of type 255, Focus has 20 to 24.
test.each([
  ['{20} {20} {20}', 'Haunt 3', '{20} {20}', '{20} {20} {20} {23}'],
  ['{20} {22} {21}', 'Haunt 3', '{20} {21}', '{20} {22} {21} {23}'],
  ['{1} {22}', 'Haunt 3', '{1}', '{1} {22} {23}'],
  ['{20} {20} {23}', 'Haunt 4', '{20} {23}', '{20} {20} {23} {24}'],
  ['{24}', 'Haunt 5', '', undefined],
  ['{27}', 'Kindred 3', '', undefined],
  ['{255:20}', 'Focus 1', '', '{255:20} {255:21}'],
])('the skill in %s is %s, and has a point less and more', (tokens, shown, less, more) => {
  const item = itemOf(254, tokens);
  const skills = heldSkills(item, []);
  expect(skills.map(({ name, points }) => `${name} ${points}`)).toEqual([shown]);
  expect([written(withPointLess(item, skills[0]!)), written(withPointMore(item, skills[0]!))]).toEqual([
    less,
    more,
  ]);
});

test('a new rarity leaves parts alone whose names merely begin like a composition', () => {
  const records = [
    part('3:1', 'Barrel Accessory', { name: 'Compensator' }),
    part('3:2', '', { name: 'Comp 01' }),
    part('3:3', 'Comp'),
  ];
  const item = { ...itemOf(3, '{2} {1}'), catalogue: smallCatalogue({}, records) };
  const picked = offersOf(item, records.slice(2)).map(({ data }) => data);
  expect(written(withPicked(item, 'rarity', picked, '1').parts)).toBe('{1} {3}');
});

test.each([
  [254, '{1} {234:2}', 'Haunt', '{234:2}'],
  [402, '{3}', 'Hack', ''],
])("on type %i, %s takes no other type's number for a skill's", (typeId, tokens, name, less) => {
  const records = [
    part('254:1', 'Skill', { name: 'Haunt (Tier 1)' }),
    part('254:2', 'Skill', { name: 'Haunt (Tier 2)' }),
    part('402:3', 'Skill', { name: 'Hack (Tier 1)' }),
    part('404:3', 'Skill', { name: 'Bluff (Tier 1)' }),
  ];
  const item = { ...itemOf(typeId, tokens), catalogue: smallCatalogue({}, records) };
  const skills = heldSkills(item, []);
  expect([skills.map(({ name }) => name), written(withPointLess(item, skills[0]!))]).toEqual([[name], less]);
});

test.each<[ClassicPartRecord, string]>([
  [
    part('3:007', '', { name: 'Long', manufacturer: 'Jakobs', weaponType: 'Pistol' }),
    '7 - Long [Jakobs Pistol]',
  ],
  [part('9:1', '', { weaponType: 'Pistol' }), '9:1 - Unknown'],
  [part('248:1', '', { name: 'a', modelName: 'Amp', stats: '+5' }), '248:1 - Amp - +5 [Energy Shield]'],
  [part('247:1', '', { name: 'a', stats: '+5' }), '247:1 - +5 [Universal enhancements]'],
  [
    part('245:1', 'Payload', { name: 'MIRV', description: 'Splits' }),
    '245:1 - MIRV - Splits [Grenade/Ordnance]',
  ],
  [part('245:1', 'Firmware', { name: 'Deadeye' }), '245:1 - Deadeye [Grenades]'],
])('label %#', (record, label) => {
  const item = { catalogue: smallCatalogue({ 3: 'Weapon', 245: 'Grenades' }, []), typeId: 3, parts: [] };
  expect(formatPartForDropdown(item, record)).toBe(label);
});

test('a pearlescent part comes before its rarity, and that before its name', () => {
  const records = [
    part('1:55', '', { rarity: 'Legendary' }),
    part('1:5', '', { rarity: 'Uncommon', name: 'Epic' }),
    part('1:5', '', { name: 'EPIC grip' }),
    part('1:50'),
  ];
  expect(records.map(getRarityColor)).toEqual(['#00E5FF', '#90EE90', '#DDA0DD', '#b0d4fa']);
});
