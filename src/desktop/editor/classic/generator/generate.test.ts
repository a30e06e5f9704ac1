import { beforeAll, describe, expect, it, vi } from 'vitest';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { catalogueOf, SAMPLE_TYPES } from '../../host_catalogue/fixtures/sample_export';
import { formatPart } from '../../serial/item_line';
import { seededRandom } from '../fixtures/seeded_random';
import { smallPart as part, smallCatalogue } from '../fixtures/small_catalogue';
import { type GeneratorSettings, generateItem } from './generate';

const SAMPLE = catalogueOf();
const SEEDS = Array.from({ length: 20 }, (_, seed) => seed);

const sampleItems = (typeId: number, settings: GeneratorSettings = {}) =>
  SEEDS.map((seed) => generateItem(SAMPLE, typeId, settings, seededRandom(seed)));

beforeAll(() => {
  const quiet = vi.spyOn(console, 'warn').mockImplementation(() => {});
  return () => quiet.mockRestore();
});

it.each<[keyof typeof SAMPLE_TYPES, RegExp]>([
  [
    'pistol',
    /^Rarity,Body,Body Accessory,Barrel,Barrel Accessory,Magazine,Grip,Foregrip,Underbarrel,Stat Modifier$/,
  ],
  ['heavyWeapon', /^Rarity,Body,Body Accessory,Barrel,Barrel Accessory,244 Firmware$/],
  ['shield', /^Rarity,Shield,.*237 Armor Shield$/],
  ['grenade', /^Rarity,245 \w+,245 Firmware,Base$/],
  ['repkit', /^Rarity,Base,243 \w+,243 Firmware(,Augment)?$/],
  ['enhancement', /^Rarity,(247 Stats?,){3}247 Firmware,247 Main Body$/],
  ['classMod', /^Rarity,Body,Skills?,(234 Perk,){3}234 Firmware$/],
])('the sample %s has one part for each of its slots', (kind, slots) => {
  const typeId = SAMPLE_TYPES[kind];
  for (const { parts } of sampleItems(typeId)) {
    const names = parts.map((held) => {
      const [type, id] =
        held.type === 'simple'
          ? ['', `${typeId}:${held.value}`]
          : [held.typeId, formatPart(held).slice(1, -1)];
      return `${type} ${SAMPLE.partsMap.get(id)?.partType}`.trim();
    });
    expect(names.join()).toMatch(slots);
  }
});

const BODIES = [76, 77, 78, 79, 80].map((number) => part(`247:${number}`, 'Main Body'));
const bodiesBut = (number: number) => BODIES.filter(({ fullId }) => fullId !== `247:${number}`);

// Every draw takes the last candidate, and no optional slot is tried.
it.each<[string, string, ClassicPartRecord[], string]>([
  ['the body of its rarity', 'Enhancement', [part('10:7', 'Rarity'), ...BODIES], '{7} {247:78}'],
  [
    'the next body where that is missing',
    'Enhancement',
    [part('10:7', 'Rarity'), ...bodiesBut(78)],
    '{7} {247:76}',
  ],
  [
    'a body by the name of its rarity',
    'Enhancement',
    [part('10:2', '', { name: 'Uncommon' }), ...BODIES],
    '{2} {247:79}',
  ],
  [
    'a body by the code of its rarity',
    'Enhancement',
    [part('10:2', 'Comp', { spawnCode: 'comp_04' }), ...BODIES],
    '{2} {247:77}',
  ],
  [
    'back the body that passed for a rarity',
    'Enhancement',
    [
      part('10:9', 'Rarity'),
      part('247:76', '', { name: 'Legendary' }),
      part('247:80', '', { name: 'Common' }),
    ],
    '{9} {247:76}',
  ],
  [
    'a body that the rule of one firmware refuses',
    'Enhancement',
    [part('247:1', 'Firmware', { path: 'Firmware' }), part('247:77', 'Firmware')],
    '{247:1} {247:77}',
  ],
  [
    'a stat and Skillcraft, though no words tell them',
    'Enhancement',
    [part('247:248'), part('247:5')],
    '{247:5} {247:248}',
  ],
  [
    'its base, known only by the path',
    'Grenade',
    [part('10:1', 'Rarity'), part('10:2', '', { path: 'Bases' })],
    '{1} {2}',
  ],
  [
    'an augment when legendary',
    'Repkit',
    [part('10:1', 'Rarity'), part('10:5', 'Rarity'), part('10:8', 'Augment')],
    '{5} {8}',
  ],
  [
    'no augment below that',
    'Repkit',
    [part('10:5', 'Rarity'), part('10:1', 'Rarity'), part('10:8', 'Augment')],
    '{1}',
  ],
  [
    'a perk and a firmware that were sorted elsewhere',
    'Class Mod',
    [part('234:1', 'Perk', { path: 'augments' }), part('234:2', 'Augment', { name: 'Firmware' })],
    '{234:1} {234:2}',
  ],
  [
    'three skills known by their tier',
    'Class Mod',
    [1, 2, 3, 4].map((at) => part(`10:${at}`, 'Payload', { name: `Tier ${at}` })),
    '{4} {3} {2}',
  ],
  ['energy where there is no armor', 'Shield', [part('248:1')], '{248:1}'],
  ['armor where there are both', 'Shield', [part('248:1'), part('237:1')], '{237:1}'],
  [
    'its first rarity in front, and nothing else that sounds like one',
    'Weapon',
    [part('10:1', 'Body'), part('10:2', 'Barrel', { path: 'comp' }), part('10:3', 'Grip', { path: 'comp' })],
    '{2} {1}',
  ],
  ['nothing but a rarity', 'Gadget', [part('10:1', 'Body'), part('10:2', 'Rarity')], '{2}'],
])('gives %s (%s)', (_, category, records, expected) => {
  const { parts } = generateItem(smallCatalogue({ 10: category }, records), 10, {}, () => 0.999);
  expect(parts.map(formatPart).join(' ')).toBe(expected);
});

it.each([
  ['Heavy Weapon', 'vlad_hw.body', 'Vladof'],
  ['Heavy Weapon', 'VLADOF.body', ''],
  ['Weapon', 'VLAD_AR.body', ''],
  ['Class Mod', '', 'Class Mods'],
])('names the maker of a %s whose body is "%s"', (category, spawnCode, maker) => {
  const catalogue = smallCatalogue({ 10: category }, [part('10:1', 'Body', { spawnCode })]);
  expect(generateItem(catalogue, 10, {}, () => 0).manufacturer).toBe(maker);
});

it.each([
  ['70', '4096', 0, [70, 4096]],
  ['12.9', null, 0, [12, 1]],
  ['71', '4097', 0, [1, 1]],
  ['0', 'abc', 0.99999, [70, 4096]],
])('takes level "%s" and seed "%s", or draws them', (level, pinnedSeed, draw, expected) => {
  const item = generateItem(SAMPLE, SAMPLE_TYPES.pistol, { level, pinnedSeed }, () => draw);
  expect([item.level, item.seed]).toEqual(expected);
});

describe('the modification level', () => {
  const many = (typeId: number) => Array.from({ length: 1000 }, (_, at) => part(`${typeId}:${at + 1}`));
  const kin = smallCatalogue({ 10: 'Weapon', 11: 'Heavy Weapon', 1: 'Weapon' }, [
    part('10:1', 'Rarity'),
    ...many(11),
    ...many(1),
  ]);
  const extrasOf = (modLevel: number, random: () => number) =>
    generateItem(kin, 10, { modLevel }, random).parts.slice(1);

  it.each([
    [1, [1, 2], [0, 0]],
    [4, [11, 15], [1, 2]],
    [12, [0, 0], [0, 0]],
  ])('%i adds %j parts and %j arrays', (modLevel, parts, arrays) => {
    const items = SEEDS.map((seed) => extrasOf(modLevel, seededRandom(seed)));
    const rangeOf = (form: string) => {
      const counts = items.map((extras) => extras.filter(({ type }) => type === form).length);
      return [Math.min(...counts), Math.max(...counts)];
    };
    expect([rangeOf('typed'), rangeOf('array')]).toEqual([parts, arrays]);
  });

  it('draws from the kin seven times in ten; the elements are no kin of a weapon', () => {
    expect(extrasOf(1, () => 0.69)).toMatchObject([{ typeId: 11 }]);
    expect(extrasOf(1, () => 0.7)).toMatchObject([{ typeId: 1 }]);
  });

  it('adds only listed parts, each once, and no rarity, no second firmware and nothing of the siren', () => {
    for (const { typeId, parts } of sampleItems(SAMPLE_TYPES.classMod, { modLevel: 9 })) {
      const records = parts.map((held) => {
        const type = held.type === 'simple' ? typeId : held.typeId;
        const values = held.type === 'array' ? held.values : [held.value];
        expect(values).toEqual([...new Set(values)].sort((a, b) => a - b));
        return values.map((value) => SAMPLE.partsMap.get(`${type}:${value}`)!);
      });
      expect(new Set(parts.map(formatPart)).size).toBe(parts.length);
      expect(records.flat().filter((record) => record.typeId === SAMPLE_TYPES.sirenClassMod)).toEqual([]);
      expect(records.flat().filter(({ partType }) => partType === 'Rarity')).toEqual(records[0]);
      expect(records.filter(([first, second]) => !second && first!.partType === 'Firmware')).toHaveLength(1);
    }
  });
});
