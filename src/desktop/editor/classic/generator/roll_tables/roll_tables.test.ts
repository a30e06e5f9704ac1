import { describe, expect, it } from 'vitest';
import { groupBy } from '../../../../../shared/group_by';
import { exclusionTags } from './exclusion_tags';
import { isPartExcluded, partSelectionData, weightedRandomSelect } from './part_selection_data';
import { partWeights } from './part_weights';

const [PART_SELECTION_DATA, EXCLUSION_TAGS, PART_WEIGHTS] = [
  partSelectionData(),
  exclusionTags(),
  partWeights(),
];

const countBy = <T>(items: T[], keyOf: (item: T) => unknown) =>
  Object.fromEntries([...groupBy(items, keyOf)].map(([key, group]) => [key, group.length]));

describe('the tables, which are written by rule, add up to what the game has', () => {
  it('compositions', () => {
    const slots = Object.values(PART_SELECTION_DATA).flatMap((entry) => Object.values(entry));
    const rarities = countBy(Object.keys(PART_SELECTION_DATA), (key) => key.split('_').at(-1));
    expect(rarities).toEqual({ common: 33, uncommon: 18, rare: 19, epic: 19, legendary: 50 });
    expect(countBy(slots, ({ min, max }) => `${min}-${max}`)).toEqual({
      ...{ '0-1': 296, '0-0': 43, '2-2': 24, '3-3': 11, '3-4': 6 },
      ...{ '0-3': 4, '4-4': 3, '0-2': 2, '2-3': 1, '6-6': 1 },
    });
    expect(countBy(slots, (slot) => Object.keys(slot.additionalpartchance ?? {}).join())).toEqual({
      '': 290,
      attribute: 65,
      constant: 22,
      'constant,attribute': 7,
      'constant,datatablevalue': 7,
    });
    expect(slots.flatMap(({ parts }) => [...new Set(parts)])).toHaveLength(434);
    expect(slots.filter(({ parts }) => parts.includes('part_mag_01'))).toHaveLength(14);
    expect(slots.filter(({ parts }) => parts.length === 0)).toHaveLength(177);
    expect(new Set(Object.values(PART_SELECTION_DATA).flatMap(Object.keys)).size).toBe(38);
    expect(PART_SELECTION_DATA.VLA_Enhancement_rare).toEqual({
      body: { parts: ['Part_Body_04_Epic'], min: 0, max: 1 },
      firmware: {
        parts: [],
        min: 0,
        max: 1,
        additionalpartchance: { attribute: "attribute'firmware_weight_03_rare'" },
      },
    });
  });

  it('tags and weights', () => {
    const tags = Object.values(EXCLUSION_TAGS);
    expect(countBy(tags, ({ length }) => length)).toEqual({ 1: 91, 2: 16, 3: 16, 4: 1, 5: 2, 6: 1 });
    expect(new Set(tags.flat()).size).toBe(68);
    expect(countBy(Object.values(PART_WEIGHTS), (weight) => Object.keys(weight).join())).toEqual({
      attribute: 525,
      'datatablevalue,attribute': 8,
      'constant,attribute': 6,
      'constant,datatablevalue,attribute': 1,
    });
    expect(PART_WEIGHTS.passive_green_mid_5_2_tier_3).toEqual({
      attribute: "attribute'weight_classmod_tier_03'",
    });
  });
});

it.each<[...Parameters<typeof isPartExcluded>, boolean]>([
  ['part_mag_02_B02', { underbarrel: 'part_underbarrel_01_beam' }, true],
  ['part_06_lingering_05_alchemic', new Map([['augment', 'part_aug_ele_nova_Cryo']]), true],
  ['part_barrel_01_a', [null, '', { part: '', name: 'part_barrel_licensed_jak' }], true],
  ['part_borg', ['part_normal'], true],
  ['part_normal', ['part_borg'], false],
  ['part_core_cov_ducttape', ['cov_low_heat'], false],
  ['constructor', ['part_borg'], false],
])('%s beside %o is excluded: %s', (name, chosen, excluded) => {
  expect(isPartExcluded(name, chosen)).toBe(excluded);
});

it('picks by weight, and gives a boundary to the earlier part', () => {
  const licensed = [{ part: 'part_barrel_licensed_ted' }, { name: 'part_barrel_licensed_hyp' }];
  expect(weightedRandomSelect(licensed, PART_WEIGHTS, () => 0.2)).toBe(licensed[0]);
  expect(weightedRandomSelect(licensed, PART_WEIGHTS, () => 0.21)).toBe(licensed[1]);
  const pick = (constant: string, at: number) =>
    weightedRandomSelect(['a', 'b'], { a: { constant }, b: { constant } }, () => at);
  expect([pick('1', 0.5), pick('0.000000', 0.5), pick('none', 0)]).toEqual(['a', 'b', 'b']);
  expect(weightedRandomSelect([], PART_WEIGHTS)).toBeNull();
});
