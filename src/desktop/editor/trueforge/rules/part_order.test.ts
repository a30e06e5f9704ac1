import { expect, test } from 'vitest';
import { ownPart, resolveParts } from '../validator/resolve_parts';
import { gameDataOf } from './fixture';
import { sortArrayBlockRunsByDependency, sortPartsByCanonicalAndDependencyOrder } from './part_order';
import { parsePassivePointsTierKey } from './passive_tiers';

const data = gameDataOf({
  jak_sg: {
    number: 9,
    slots: 'body barrel',
    compositions: { comp_01_common: {} },
    parts: {
      body: ['needs_x ?x', 'gives_x +x', 'plain', 'cog_a +a ?b', 'cog_b +b ?a', 'last'],
      barrel: ['barrel'],
      loose: ['loose_a ?z', 'loose_b +z'],
    },
  },
});
const root = data.rootDefinitions[0]!;

test.each([
  [
    'slots follow each other, those that the root does not name last',
    '{9} {8} {7} {1}',
    'comp_01_common last barrel loose_a',
  ],
  [
    'a part comes after the one that it needs, others by number',
    '{7} {2} {4} {3}',
    'gives_x needs_x plain last',
  ],
  ['parts that need each other come last, by number', '{6} {5} {7}', 'last cog_a cog_b'],
  ['a part without a number keeps the lead', '"plain" {7} {3}', 'plain gives_x last'],
  ['and otherwise comes after those with one', '{7} "plain" {3}', 'gives_x last plain'],
  ['a bracket list keeps together', '{8} {9:[3 2 7]}', 'gives_x needs_x last barrel'],
])('%s', (_, list, expected) => {
  const parts = sortPartsByCanonicalAndDependencyOrder(
    resolveParts(data, list, (number) => ownPart(data, root, number)),
    root,
  );
  expect(
    sortArrayBlockRunsByDependency(parts)
      .map(({ partKey }) => partKey)
      .join(' '),
  ).toBe(expected);
});

test.each([
  ['Passive_Red_2_TIER_5', { chainBase: 'Passive_Red_2', tier: 5 }],
  ['a_tier_1_tier_2', { chainBase: 'a_tier_1', tier: 2 }],
  ['passive_red_2_tier_6', null],
])('reads the tier of %s', (key, tier) => expect(parsePassivePointsTierKey(key)).toEqual(tier));
