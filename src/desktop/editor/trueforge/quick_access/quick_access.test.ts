import { expect, test } from 'vitest';
import { gameDataOf } from '../rules/fixture';
import { uniqueCatalogue } from './catalogue';
import { ALL, categoryChips, filterUniqueCompQuickAccess } from './filter';
import { dropDownPlace } from './placement';

const compositions = (...keys: string[]) => Object.fromEntries(keys.map((key) => [key, { rarity: '' }]));
const many = Array.from({ length: 81 }, (_, at) => `comp_05_legendary_ward_n${at}`);

const { entries, legendaryOptions } = uniqueCatalogue(
  gameDataOf({
    jak_sg: {
      number: 9,
      maker: 'JAK',
      compositions: compositions(
        'comp_05_legendary',
        'comp_06_pearlescent',
        'base_comp_06_x',
        'comp_05_legendary_hot_shot',
        'comp_06_pearl_queen',
      ),
    },
    ted_enhancement: {
      number: 10,
      compositions: compositions('comp_05_legendary_chip', 'comp_06_pearl_chip'),
    },
    vla_shield: { number: 11, compositions: compositions(...many) },
  }),
);

test('the catalogue holds the unique items, but no plain grade and no legendary enhancement', () => {
  expect(entries.filter(({ rootKey }) => rootKey !== 'vla_shield').map(({ value }) => value)).toEqual([
    'jak_sg.comp_05_legendary_hot_shot',
    'ted_enhancement.comp_06_pearl_chip',
    'jak_sg.comp_06_pearl_queen',
  ]);
  expect(legendaryOptions).toHaveLength(82);
  expect(legendaryOptions[0]?.label).toBe(
    '05 Legendary Hot Shot (Hot Shot) — jak_sg.comp_05_legendary_hot_shot',
  );
  expect(categoryChips(entries).map(({ text, count }) => `${text} ${count}`)).toEqual([
    'Shotgun 2',
    'Shield 81',
    'Enhancement 1',
  ]);
});

test.each([
  ['', ALL, ALL, 84, '84 uniques — type to filter'],
  [' WARD', ALL, ALL, 80, '80 of 81 matches — refine search to see more'],
  ['jakobs', 'pearlescent', ALL, 1, ''],
  ['pearl', ALL, 'Enhancement', 1, ''],
  ['shot hot shot hot', ALL, ALL, 0, ''],
])('"%s" among %s items of the kind %s finds %i', (text, tier, category, count, footer) => {
  const found = filterUniqueCompQuickAccess(entries, { text, tier, category });
  expect([found.items.length, found.footer]).toEqual([count, footer]);
});

test.each([
  [100, 20, { isAbove: false, edge: 144, left: 20, maxHeight: 544 }],
  [700, 200, { isAbove: true, edge: 696, left: 92, maxHeight: 544 }],
])('the list of a field at %i, %i stays on the screen', (top, left, place) => {
  expect(
    dropDownPlace({ top, bottom: top + 40, left, width: 300 }, { width: 400, height: 800 }),
  ).toMatchObject(place);
});
