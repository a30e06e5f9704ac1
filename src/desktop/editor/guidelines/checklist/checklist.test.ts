import { expect, test } from 'vitest';
import { smallPart as part, smallCatalogue } from '../../classic/fixtures/small_catalogue';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { parseItemLine } from '../../serial/item_line';
import { kindsOfOption } from '../item_kind';
import { checklistOf } from './checklist';

const TYPE_IDS = { pistol: 3, shield: 300, grenade: 263, repkit: 277, enhancement: 268, 'class mod': 255 };
type Kind = keyof typeof TYPE_IDS;

function check(kind: Kind, tokens: string, records: ClassicPartRecord[] = []) {
  const { parts } = parseItemLine(`1, 0, 1, 50|| ${tokens}|`);
  return checklistOf(
    { catalogue: smallCatalogue({}, records), typeId: TYPE_IDS[kind], parts },
    kindsOfOption(kind),
  );
}

const slotsMet = (...item: Parameters<typeof check>) =>
  [...check(...item).checklistStatus.keys()].sort().join(' ');

test.each<[Kind, string, string]>([
  ['enhancement', '{247:78}', 'baseBody247'],
  ['enhancement', '{9}', 'legendaryPerks'],
  ['class mod', '{234:80}', 'firmware234'],
  ['class mod', '{234:100}', 'stat234'],
  ['class mod', '{234:70}', ''],
  ['repkit', '{243:34}', 'parts243'],
  ['grenade', '{245:26}', 'payload245'],
  ['shield', '{246:22} {237:1} {248:1}', 'armor237 energy248 resistance246'],
  ['shield', '{14:1} {53} {62}', ''],
  ['pistol', '{62}', ''],
  ['pistol', '{62} {53}', 'daedalusAmmo'],
  [
    'pistol',
    '{14:1} {17:1} {23:1} {4:1} {6:1} {7:1}',
    'barrel barrelAccessories body bodyAccessories rarity',
  ],
  ['pistol', '{14:[1 2]} "JAK_PS.part_barrel"', ''],
])('without records, a %s with %s meets "%s"', (kind, tokens, slots) => {
  expect(slotsMet(kind, tokens)).toBe(slots);
});

test.each<[Kind, ClassicPartRecord, string]>([
  ['enhancement', part('247:78', 'Main Body'), 'baseBody baseBody247 body'],
  ['enhancement', part('247:12', 'Stats', { spawnCode: 'stat2_aim' }), 'stat2_247'],
  ['enhancement', part('247:12', 'Firmware', { name: 'Static' }), 'firmware247'],
  ['repkit', part('243:5', 'firmware'), 'parts243'],
  ['repkit', part('243:113'), 'firmware243'],
  ['repkit', part('243:34'), 'elementalSplats243'],
  ['repkit', part('277:8', 'Augment'), 'baseBody'],
  ['grenade', part('245:26', 'Payload'), 'parts245'],
  ['grenade', part('245:40', 'STATS'), 'stats245'],
  ['grenade', part('245:88'), 'payload245'],
  ['grenade', part('263:1', 'Base'), 'body'],
  ['shield', part('300:1', 'Base'), 'baseBody'],
  ['shield', part('300:1', 'Body', { spawnCode: 'part_body_energy' }), 'baseBody legendaryPart'],
  ['shield', part('246:22', 'Firmware'), 'firmware246'],
  ['shield', part('246:30', 'Perk', { name: 'Secondary delay' }), 'secondaryPerks246'],
  ['pistol', part('3:1', 'Underbarrel Accessory'), 'barrelAccessories underbarrel'],
  ['pistol', part('3:1', 'Foregrip'), 'foregrip'],
  ['pistol', part('3:1', '', { spawnCode: 'DAD_AR.part_body_b' }), 'bodyAccessories'],
  ['pistol', part('13:1', 'Manufacturer Part'), 'licensedParts'],
  ['pistol', part('13:1', 'Manufacturer Part', { spawnCode: 'part_secondary_elem' }), ''],
  ['pistol', part('1:1', 'Manufacturer Part'), 'element'],
  ['class mod', part('254:1', 'Body'), 'baseBody body skills'],
  ['class mod', part('255:1', '', { skillName: 'Focus' }), 'skills'],
  ['class mod', part('255:1', '', { skillName: 'Focus', name: 'Epic Focus' }), ''],
  ['class mod', part('234:3', 'Perk', { spawnCode: 'ClassMod.statspecial_aim' }), 'statspecial_234'],
])('case %#: a part of a %s meets what its record says', (kind, record, slots) => {
  const token = `{${record.typeId === TYPE_IDS[kind] ? record.fullId.split(':')[1] : record.fullId}}`;
  expect(slotsMet(kind, token, [record])).toBe(slots);
});

test('an array is listed value by value, and nothing twice', () => {
  const { checklistStatus } = check('pistol', '{1:7} {1:[5 7]} {1:5}');
  expect([...checklistStatus.get('element')!]).toEqual(['{1:7}', '{1:5}']);
});

test('the element switch counts wherever it stands, and a simple 60 only by its record', () => {
  const element = part('1:20', '', { spawnCode: 'part_secondary_elem_fire' });
  const named = part('3:60', '', { name: 'Element Switch' });
  expect(slotsMet('pistol', '{1:20} {13:60}', [element])).toBe('element maliwanLicensedUnderbarrel');
  expect(slotsMet('pistol', '{60} {1:20}', [element, named])).toBe('element maliwanLicensedUnderbarrel');
  expect(slotsMet('pistol', '{60} {1:20}', [element, part('3:60')])).toBe('element');
  expect(slotsMet('shield', '{1:20} {13:60}', [element])).toBe('element');
});
