import { expect, test } from 'vitest';
import { smallPart as part, smallCatalogue } from '../../classic/fixtures/small_catalogue';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import type { ItemCodePart } from '../../serial/item_line';
import { kindsOfOption } from '../item_kind';
import type { SkillGroupInfo } from '../skills/skill_groups';
import type { Bucket } from '../slots';
import { candidateLookup } from './lookup';

const CATEGORIES: Record<number, string> = {
  3: 'Weapon',
  13: 'Weapon',
  255: 'Class Mod',
  263: 'Grenades',
  268: 'Enhancements',
  277: 'Repkit',
  282: 'Heavy Weapons',
  300: 'Shield',
};

const SLOTS = (
  'rarity element body baseBody bodyAccessories barrel barrelAccessories magazine underbarrel licensedParts ' +
  'daedalusAmmo maliwanLicensedUnderbarrel statModifier firmware243 size243 elementalNovas243 parts243 ' +
  'firmware244 firmware245 parts245 payload245 stats245 augment245 firmware234 statspecial_234 stat234 ' +
  'firmware246 resistance246 primaryPerks246 secondaryPerks246 armor237 baseBody247 firmware247 legendaryPerks'
).split(' ') as Bucket[];

const coded = (fullId: string, spawnCode: string, partType = '') => part(fullId, partType, { spawnCode });

function lookup(typeId: number, records: ClassicPartRecord[], unlocked = false, parts: ItemCodePart[] = []) {
  const catalogue = smallCatalogue(CATEGORIES, records);
  catalogue.typeIdMap.get(3)!.manufacturer = 'Jakobs';
  return candidateLookup({ catalogue, typeId, parts }, kindsOfOption(CATEGORIES[typeId] ?? ''), unlocked);
}

const ids = (candidates: unknown[]) =>
  (candidates as ClassicPartRecord[]).map(({ fullId }) => fullId).join(' ');

test.each<[number, ClassicPartRecord, locked: string, unlocked: string]>([
  [3, part('13:1', 'Magazine'), '', 'magazine'],
  [3, coded('3:1', 'part_barrel', 'Underbarrel'), 'underbarrel', 'underbarrel'],
  [3, coded('3:1', 'JAK_PS.part_barrel_01_a'), 'barrelAccessories', 'barrelAccessories'],
  [3, coded('3:1', 'JAK_PS.part_barrel_01_ab'), 'barrel', 'barrel'],
  [3, coded('3:1', 'JAK_PS.part_barrel_licensed'), 'licensedParts', 'licensedParts'],
  [3, coded('3:1', 'JAK_PS.part_body_1_a'), 'bodyAccessories', 'bodyAccessories'],
  [3, coded('3:1', 'JAK_PS.part_body_3'), '', ''],
  [3, part('255:1', 'Body'), '', ''],
  [3, coded('13:62', 'part_secondary_ammo_sg'), '', 'daedalusAmmo'],
  [13, coded('13:62', 'part_secondary_ammo_sg'), 'daedalusAmmo', 'daedalusAmmo'],
  [3, part('1:51', 'stat modifier'), 'statModifier', 'element'],
  [
    3,
    part('1:20', '', { path: 'elements.licensed_underbarrel' }),
    'element maliwanLicensedUnderbarrel',
    'underbarrel licensedParts',
  ],
  [3, part('247:78', 'Firmware'), 'baseBody247', 'baseBody247'],
  [282, part('244:1', 'Barrel'), 'barrel', 'barrel'],
  [282, part('244:88'), 'firmware244', 'firmware244'],
  [263, part('245:1', 'Comp'), 'rarity', 'payload245'],
  [263, part('263:1', 'Base'), 'body baseBody', 'body'],
  [263, part('3:1', 'Body'), '', ''],
  [263, part('245:75'), 'stats245', 'payload245'],
  [263, part('245:26'), 'parts245', 'parts245'],
  [263, part('245:40', 'Augment'), 'augment245', 'augment245'],
  [263, coded('245:5', 'part_skillcraft'), 'firmware245', 'firmware245'],
  [277, part('277:8', 'Augment'), 'baseBody', 'baseBody'],
  [277, part('277:7', 'Base'), 'baseBody', 'baseBody'],
  [300, part('277:7', 'Base'), '', ''],
  [277, coded('243:5', 'part_payload', 'payload'), 'size243', 'size243'],
  [277, part('243:38'), 'elementalNovas243', 'elementalNovas243'],
  [277, part('243:5', 'Augment'), 'parts243', ''],
  [300, coded('300:1', 'JAK_PS.part_body_a', 'Shield'), 'baseBody', 'baseBody'],
  [300, coded('246:5', 'firmware.part_fire'), 'firmware246 resistance246', 'firmware246'],
  [300, part('246:23'), 'resistance246', 'resistance246'],
  [300, part('246:27'), 'primaryPerks246', 'primaryPerks246'],
  [268, coded('268:3', 'part_core'), 'legendaryPerks', 'legendaryPerks'],
  [268, coded('268:4', 'part_core'), '', ''],
  [268, part('237:1'), '', ''],
  [268, part('247:248'), 'firmware247', 'firmware247'],
  [255, part('234:103'), 'firmware234', 'firmware234'],
  [255, coded('234:1', 'statspecial_stat2_'), 'statspecial_234', 'statspecial_234'],
  [255, part('255:1', '', { name: 'Focus (Tier 2)', rarity: '2' }), '', ''],
  [0, part('1:10'), '', ''],
])(
  'case %#: where type %i is offered a part, without and with the master unlock',
  (typeId, record, ...expected) => {
    const offeredIn = (unlocked: boolean) => {
      const candidatesOf = lookup(typeId, [record], unlocked);
      return SLOTS.filter((slot) => candidatesOf(slot).length).join(' ');
    };
    expect([offeredIn(false), offeredIn(true)]).toEqual(expected);
  },
);

test('only the master unlock leaves out what the item has, and not its simple parts', () => {
  const barrels = ['3:1', '13:1', '13:2', '13:3', '13:3'].map((id) => part(id, 'Barrel'));
  const held: ItemCodePart[] = [
    { type: 'simple', value: 1 },
    { type: 'typed', typeId: 13, value: 1 },
    { type: 'array', typeId: 13, values: [2] },
  ];
  expect(ids(lookup(3, barrels, true, held)('barrel'))).toBe('3:1 13:3');
  expect(ids(lookup(13, barrels, false, held)('barrel'))).toBe('13:1 13:2 13:3');
});

test("a weapon is offered its own licensed parts and those lent to its maker's weapons", () => {
  const records = [
    coded('13:1', 'JAK_PS.part_barrel_licensed_ted'),
    coded('13:2', 'DAD_PS.part_barrel_licensed_jak'),
    coded('10:1', 'JAK_SG.part_barrel_licensed_ted'),
    coded('3:1', 'Weapon.part_licensed'),
  ];
  expect(ids(lookup(3, records)('licensedParts'))).toBe('3:1 13:1');
  expect(ids(lookup(13, records)('licensedParts'))).toBe('13:1 13:2 10:1 3:1');
});

test("an enhancement's empty stat slot offers all stats", () => {
  const candidatesOf = lookup(268, [coded('247:1', 'stat_a', 'Stats'), coded('247:2', 'stat2_b', 'Stats')]);
  expect([ids(candidatesOf('stat2_247')), ids(candidatesOf('stat3_247'))]).toEqual(['247:2', '247:1 247:2']);
});

test('skills are offered whole, by their own record or by their tiers; without any, some perks stand in', () => {
  const skills = (...records: ClassicPartRecord[]) =>
    (lookup(255, records)('skills') as SkillGroupInfo[]).map(
      ({ name, limiter, tiers }) => `${name}/${limiter}: ${tiers.map(({ fullId }) => fullId)}`,
    );
  const skillIds = { tier_2: { id: '254:21' }, tier_1: { id: 20 }, dlc: { id: 1 } };
  expect(
    skills(
      part('255:20', 'Skill', { name: 'Focus (Tier 1)' }),
      part('255:Focus', 'Skill', { skillName: 'Focus', skillIds, limiter: '3' }),
      part('255:21', 'Skill', { name: 'Focus (Tier 2)' }),
      part('255:31', 'Skill', { name: 'Tree - Anvil (Tier 2)' }),
      part('255:30', 'Skill', { name: 'Tree - Anvil (Tier 1)' }),
    ),
  ).toEqual(['Anvil/5: 255:30,255:31', 'Focus/3: 255:20,255:21']);
  expect(skills(part('234:5', '', { name: 'Aim' }), part('234:6', '', { name: 'Melee' }))).toEqual([
    'Melee/5: 234:6',
  ]);
});
