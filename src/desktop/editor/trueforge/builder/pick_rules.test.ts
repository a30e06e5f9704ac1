import { expect, test } from 'vitest';
import { sampleData as data, sampleRoot } from '../rules/fixture';
import { refusalOfPick, toggled } from './pick_rules';

const BOOM = 'comp_05_legendary_boom';

test.each([
  [
    'part_body',
    'part_body_b',
    'body',
    'Cannot select more than 1 part(s) in body. (Maximum count: 1 - assumed from base composition rules)',
  ],
  [
    'comp_01_common part_barrel_01 part_barrel_01_a part_barrel_01_b',
    'part_barrel_02_a',
    'barrel_acc',
    'Cannot select more than 2 part(s) in barrel_acc. Maximum count reached.',
  ],
  [
    BOOM,
    'part_barrel_01',
    'barrel',
    'Cannot select "part_barrel_01" in barrel: this part is not allowed by the selected component rules.',
  ],
  [
    `${BOOM} part_barrel_boom`,
    'part_barrel_boom',
    'barrel',
    'Cannot deselect "part_barrel_boom" from barrel: this slot is forced by component selection rules.',
  ],
  [
    `${BOOM} part_body_b`,
    'part_barrel_01_a',
    'barrel_acc',
    'Cannot select "part_barrel_01_a": tag "licensed" exceeds maximum 1 (found 2).',
  ],
  [`${BOOM} part_body_b part_barrel_01_a`, 'part_mag_01', 'magazine', null],
  [`${BOOM} part_body_b`, 'part_body_b', 'body', null],
  [BOOM, 'comp_01_common', 'inv_comp', null],
])('with %s, a click on %s', (keys, partKey, slot, refusal) => {
  const picked = new Set(keys.split(' '));
  expect(refusalOfPick({ data, root: sampleRoot('jak_sg'), picked, partKey, slot })).toBe(refusal);
});

test('a composition replaces the one before, and the parts stay', () => {
  expect([...toggled(new Set([BOOM, 'part_body']), 'comp_01_common')]).toEqual([
    'part_body',
    'comp_01_common',
  ]);
});
