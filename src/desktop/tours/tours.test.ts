/*
 * Checks where the card of a step lands around its target, and that tour copy from the PC changes
 * texts only when it fits the layout and revision.
 */
import { expect, it } from 'vitest';
import { placeCard } from './placement';
import { applyTutorialCopy, tourTables } from './tables/tours';

it.each<[where: string, target: number[], card: number[], frame: number[]]>([
  ['below a target at the top', [100, 50, 200, 40], [100, 106], [92, 42, 216, 56]],
  ['above a target at the bottom', [100, 640, 200, 40], [100, 424], [92, 632, 216, 56]],
  ['beside a tall target', [20, 20, 200, 660], [236, 20], [12, 12, 216, 676]],
  [
    'in the corner of a huge target, of which the top is lit',
    [20, 20, 960, 660],
    [584, 484],
    [12, 12, 976, 464],
  ],
])('puts the card %s', (_where, [x = 0, y = 0, w = 0, h = 0], card, frame) => {
  // The window is 1000 by 700 and the card 400 by 200. Below the first target that gives y = 50 +
  // 40 + 16 = 106.
  const placed = placeCard({ x, y, w, h }, { w: 400, h: 200 }, { w: 1000, h: 700 });
  expect([placed.card.x, placed.card.y]).toEqual(card);
  expect(Object.values(placed.frame)).toEqual(frame);
});

it.each<[why: string, copy: object, count: number]>([
  ['for this layout', {}, 1],
  ['for the other layout', { layout: 'classic' }, 0],
  ['of another revision', { layout_revision: '2' }, 0],
])('takes only the texts of tour copy %s', (_why, copy, count) => {
  // Only the title at index '1' counts: the body is blank, targets are ignored, and 1.5 and -1
  // match no step.
  const patches = [
    { index: '1', title: 'New', body: ' ', targets: ['#elsewhere'] },
    { index: 1.5, title: 'No' },
    { index: -1, title: 'No' },
  ];
  // Two separate builds, so changing one leaves the other as it was.
  const [tables, expected] = [tourTables(true), tourTables(true)];
  const tours = { 'workspace-main': patches, boosting: patches };
  expect(applyTutorialCopy(tables, { layout_revision: 2, layout: 'workspace', tours, ...copy })).toBe(count);
  if (count) expected.named.main.steps[1]!.title = 'New';
  expect(tables).toEqual(expected);
});
