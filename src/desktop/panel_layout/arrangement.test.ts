/*
 * Checks how panels are placed, fitted, stacked, moved, layered and restored on the grid of 48
 * columns. Most tests build an `Arrangement` from small shapes or a stored record, act on it, and
 * compare its `picture`. That text is sorted, so the order of the tiles in their array does not
 * matter, and it goes through `boxOf`, so a collapsed tile reads as 4 rows whatever its open
 * height. Layers are not part of it and are checked through `z`.
 */
import { expect, it } from 'vitest';
import { Arrangement, boxOf, type Tile } from './arrangement';
import { resolveStackTarget } from './geometry';
import { collectState, readSavedLayout } from './saved_layout';

/**
 * Half the width: 24 columns by 20 rows, at least 8 rows, unless the id has a size or place of its
 * own. `ABC` therefore starts with a at 0 0, b at 24 0 and c at 0 20.
 */
const shapes = (...ids: string[]) => ids.map((id) => ({ id, span: 6, tall: false }));
const ABC = shapes('a', 'b', 'c');
const record = (items: unknown[], more = {}) => ({
  version: 2,
  gridColumns: 48,
  cellHeight: 18,
  items,
  ...more,
});
const item = (id: string, x: number, y: number, w: number, h: number) => ({ type: 'panel', id, x, y, w, h });

/** Each tile as "panels x y w h". */
const picture = (arrangement?: Arrangement) =>
  arrangement?.tiles.map((tile) => [tile.panels.join('+'), ...Object.values(boxOf(tile))].join(' ')).sort();

it('gives tuned places first, and the first free ones to the rest', () => {
  // The lobby is listed first but has no tuned corner, so it is placed last. Its 24 columns do not
  // fit beside Essentials, and the first free corner is below it, at row 20.
  const boosting = new Arrangement(shapes('afk-lobby', 'boost-essentials', 'boost-target'));
  expect(picture(boosting)).toEqual([
    'afk-lobby 0 20 24 56',
    'boost-essentials 0 0 32 20',
    'boost-target 32 0 16 32',
  ]);
});

it('fits the tiles to their content without holes or overlaps, also after a restart', () => {
  const spans = { a: 8, b: 4, c: 4, d: 4, e: 4, f: 12 };
  const all = Object.entries(spans).map(([id, span]) => ({ id, span, tall: false }));
  const needs: Record<string, number> = { a: 10, b: 50, c: 13, d: 15, e: 20, f: 30 };
  const arrangement = readSavedLayout('x', all, collectState(new Arrangement(all)))!;
  // An arrangement that is built from tiles starts with this flag off, so reading must bring it
  // back for an untouched layout.
  expect(arrangement.fitsContent).toBe(true);
  // The second pass starts from the stretched tiles and must change nothing. At first c, d and e
  // share a row and get 20 rows, the most that one of them needs. Then e drops below b to row 50
  // and ends at 70, where f starts, so c and d stretch from row 10 to 70.
  for (const _ of ['once', 'again']) {
    arrangement.fit((id) => needs[id]!);
    expect(picture(arrangement)).toEqual([
      'a 0 0 32 10',
      'b 32 0 16 50',
      'c 0 10 16 60',
      'd 16 10 16 60',
      'e 32 50 16 20',
      'f 0 70 48 30',
    ]);
  }
});

it('dissolves a stack when one panel is left, and brings a hidden one back on its own', () => {
  const arrangement = new Arrangement(ABC);
  arrangement.stackOnto(arrangement.tileOf('a')!, arrangement.tileOf('b')!);
  // Stacking does not compact, so c stays at row 20 until `hide` closes the gaps.
  expect(picture(arrangement)).toEqual(['b+a 24 0 24 20', 'c 0 20 24 20']);
  arrangement.hide('a');
  expect(picture(arrangement)).toEqual(['b 0 0 24 20', 'c 24 0 24 20']);
  arrangement.reveal('a');
  expect(picture(arrangement)).toEqual(['a 0 20 24 20', 'b 0 0 24 20', 'c 24 0 24 20']);
});

it('keeps a tile on the grid and readable, however far the keys push it', () => {
  const arrangement = new Arrangement(shapes('a'));
  const [tile] = arrangement.tiles as [Tile];
  arrangement.nudge(tile, { x: 99, y: -99 });
  // The tile already touches the right edge at 24 + 24 = 48, so it cannot widen, and its height
  // stops at the least 8 rows.
  arrangement.nudge(tile, { w: 99, h: -99 });
  expect(picture(arrangement)).toEqual(['a 24 0 24 8']);
  arrangement.nudge(tile, { w: -99 });
  arrangement.toggleCollapsed('a');
  // While collapsed a tile only moves: x goes to 0, but the added width and height are ignored.
  arrangement.nudge(tile, { x: -99, w: 1, h: 1 });
  arrangement.toggleCollapsed('a');
  expect(picture(arrangement)).toEqual(['a 0 0 12 8']);
});

it('still raises a tile when the layers have run out', () => {
  const arrangement = new Arrangement(ABC);
  // Layers climb from 11 and reach 900 at the 890th press. The next press numbers the tiles anew
  // as 10, 11 and 12, with the raised one on top.
  for (let press = 0; press < 1000; press++) {
    const tile = arrangement.tiles[press % 3]!;
    arrangement.raise(tile);
    expect(arrangement.frontToBack()[0]).toBe(tile);
    expect(tile.z).toBeLessThanOrEqual(900);
  }
});

// The target spans columns 0 to 20, and its middle zone reaches 4.5 columns to either side of
// column 10. By cover alone, 8 of 20 columns (0.4) is too little and 10 of 20 (0.5) is enough, as
// the limit is 0.45.
it.each<[why: string, draggedX: number, pointerX: number, target: number]>([
  ['the pointer in its middle', 18, 10, 0],
  ['the pointer at its edge, and little covered', 12, 18, -1],
  ['the pointer elsewhere, but half of it covered', 10, 25, 0],
])('stacks onto a tile with %s', (_why, x, pointerX, target) => {
  const size = { y: 0, w: 20, h: 20 };
  expect(resolveStackTarget({ x, ...size }, [{ x: 0, ...size }], { x: pointerX, y: 10 })).toBe(target);
});

// A refusal is `undefined`, not an empty arrangement. A record without items is refused here, yet
// one that lists every panel as hidden is read in the next test.
it.each<[why: string, tab: string, stored: unknown]>([
  ['no record', 'x', [1]],
  ['a version as text', 'x', record([item('a', 0, 0, 12, 8)], { version: '2' })],
  ['no items', 'x', record([], { panelIds: 'a' })],
  ['a newer revision', 'x', record([item('a', 0, 0, 12, 8)], { revision: 13 })],
  ['a revision too old for its tab', 'combat-vehicle', record([item('a', 0, 0, 12, 8)], { revision: 5 })],
  ['none of the panels', 'x', record([item('gone', 0, 0, 12, 8)])],
])('refuses a stored layout with %s', (_why, tab, stored) => {
  expect(readSavedLayout(tab, ABC, stored)).toBeUndefined();
});

// Without `gridColumns` the numbers are coarse and grow fourfold: 3 2 4 5 becomes 12 8 16 20. In
// the stack b stays although it is listed as hidden, while c, with a tile of its own, goes.
// Damaged numbers are brought into range: width 4 becomes 12, so x 99 ends at 48 - 12 = 36, and
// the second a is dropped.
it.each<[why: string, stored: object, tiles: string[]]>([
  ['the coarse grid', { version: 2, items: [item('a', 3, 2, 4, 5)], hidden: ['b', 'c'] }, ['a 12 8 16 20']],
  [
    'a panel it does not know',
    record([item('b', 0, 0, 48, 10)], { hidden: ['c'] }),
    ['a 0 10 24 20', 'b 0 0 48 10'],
  ],
  [
    'a low stack that holds a hidden panel',
    record([{ type: 'stack', tabs: ['a', 'gone', 'b'], h: 10 }, item('c', 0, 0, 12, 8)], {
      hidden: ['b', 'c'],
    }),
    ['a+b 0 0 24 10'],
  ],
  [
    'a panel that was collapsed when only its title was measured',
    record([{ ...item('a', 0, 0, 12, 4), collapsed: true }], { hidden: ['b', 'c'] }),
    ['a 0 0 12 4'],
  ],
  [
    'damaged items',
    record([null, item('a', 99, -5, 4, 1e9), item('a', 0, 0, 12, 8)], { hidden: ['b', 'c'] }),
    ['a 36 0 12 2000'],
  ],
  ['every panel hidden', record([], { hidden: ['a', 'b', 'c'] }), []],
])('reads a layout with %s, and stores it without loss', (_why, stored, tiles) => {
  const read = readSavedLayout('x', ABC, stored)!;
  expect(picture(read)).toEqual(tiles);
  // The trip through JSON shows that the state survives being stored as text.
  expect(picture(readSavedLayout('x', ABC, JSON.parse(JSON.stringify(collectState(read)))))).toEqual(tiles);
});

// Only the stored width differs. 32 is the tuned width of Essentials, so all tiles take their
// tuned places and its height goes from 28 to 20. With 30 it keeps its box, and the new panels go
// below it.
it.each<[why: string, essentialsWidth: number, tiles: string[]]>([
  [
    'an untouched page takes the new tiles',
    32,
    ['boost-debug 32 48 16 22', 'boost-essentials 0 0 32 20', 'boost-farm 16 20 16 12'],
  ],
  [
    'a changed page keeps its own',
    30,
    ['boost-debug 0 56 16 22', 'boost-essentials 0 0 30 28', 'boost-farm 16 28 16 12'],
  ],
])('adds the panels split off Essentials: %s', (_why, width, tiles) => {
  const stored = record([item('boost-essentials', 0, 0, width, 28), item('boost-target', 32, 0, 16, 20)]);
  expect(
    picture(readSavedLayout('boosting', shapes('boost-essentials', 'boost-farm', 'boost-debug'), stored)),
  ).toEqual(tiles);
});
