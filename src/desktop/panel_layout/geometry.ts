import { clamp } from '../../shared/text';

/** Panels are authored on a coarse grid, and moved on one that is four times as fine. */
export const LEGACY_COLS = 12;
export const LEGACY_CELL_HEIGHT = 72;
const GRID_SCALE = 4;
export const COLS = LEGACY_COLS * GRID_SCALE;
export const CELL_HEIGHT = LEGACY_CELL_HEIGHT / GRID_SCALE;
export const MIN_PANEL_COLS = 12;
export const COLLAPSED_ROWS = 4;

/** The middle of a tile in which a drop stacks, and the overlap that stacks wherever the pointer is. */
const STACK_ZONE = 0.45;

/** A place on the grid, in columns and rows. */
export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** What a panel's markup says of its size: its width in twelfths, and whether it wants to be tall. */
export interface PanelShape {
  id: string;
  span: number;
  tall: boolean;
}

/** Where a panel stands until the user moves it. Without a corner it takes the first free place. */
interface Placement extends Partial<Box> {
  w: number;
  h: number;
  minH: number;
}

/** Height and least height in coarse rows, and who has them. */
const HEIGHTS: readonly (readonly [h: number, minH: number, ...ids: string[]])[] = [
  [3, 2, 'boost-ground-loot', 'boost-farm', 'boost-combat-xp', 'boost-result', 'dev-result', 'move-result'],
  [4, 3, 'dev-browser'],
  [5, 3, 'boost-target', 'boost-rarity', 'boost-serial', 'boost-inventory'],
  [5, 4, 'boost-essentials'],
  [6, 4, 'dev-spawn', 'dev-setup', 'dev-barrel', 'boost-debug'],
  [6, 5, 'boost-uvh'],
  [8, 5, 'dev-boss', 'dev-favorites', 'boost-challenges', 'boost-cheats', 'dev-target', 'streamer-chaos'],
  [9, 5, 'serial-bookmarks', 'travel-main'],
  [10, 5, 'dev-details', 'qm-slots'],
  [10, 6, 'dev-actors', 'combat-tuning', 'vehicle-tuning'],
  [8, 2, 'boost-weapon-tests', 'combat-skill-tests'],
  [10, 3, 'boost-missions'],
  [14, 3, 'afk-lobby'],
];

/** Half-width panels that have no neighbour, and would leave a hole beside them. */
const WIDENED = ['boost-weapon-tests', 'combat-skill-tests'];

/** Boosting has two columns, so that the long list of players can grow beside the boosts. */
export const BOOSTING_DEFAULT_TILES: ReadonlyMap<string, Box> = new Map([
  ['boost-essentials', { x: 0, y: 0, w: 32, h: 20 }],
  ['boost-target', { x: 32, y: 0, w: 16, h: 32 }],
  ['boost-ground-loot', { x: 0, y: 20, w: 16, h: 12 }],
  ['boost-farm', { x: 16, y: 20, w: 16, h: 12 }],
  ['boost-uvh', { x: 0, y: 32, w: 32, h: 16 }],
  ['boost-combat-xp', { x: 32, y: 32, w: 16, h: 16 }],
  ['boost-challenges', { x: 0, y: 48, w: 32, h: 22 }],
  ['boost-debug', { x: 32, y: 48, w: 16, h: 22 }],
  ['boost-inventory', { x: 32, y: 70, w: 16, h: 16 }],
  ['boost-cheats', { x: 0, y: 70, w: 32, h: 22 }],
  ['boost-serial', { x: 32, y: 86, w: 16, h: 28 }],
  ['boost-rarity', { x: 0, y: 92, w: 32, h: 22 }],
  ['boost-result', { x: 0, y: 114, w: 48, h: 12 }],
]);

/** Top left corners on the coarse grid. */
const CORNERS: Readonly<Record<string, readonly [x: number, y: number]>> = {
  'dev-spawn': [0, 0],
  'dev-setup': [4, 0],
  'dev-barrel': [8, 0],
  'dev-browser': [0, 6],
  'dev-boss': [0, 10],
  'dev-favorites': [6, 10],
  'dev-actors': [0, 18],
  'dev-details': [8, 18],
  'dev-result': [0, 28],
  'dev-target': [0, 0],
  'streamer-chaos': [6, 0],
  'combat-tuning': [0, 8],
  'vehicle-tuning': [6, 8],
};

/** A panel's size before any tuning. */
function defaultSize({ id, span, tall }: PanelShape): Placement {
  const width = WIDENED.includes(id) ? LEGACY_COLS : clamp(span || LEGACY_COLS / 2, 3, LEGACY_COLS);
  const byWidth: [number, number] = width === LEGACY_COLS ? [tall ? 8 : 4, 3] : [5, width <= 4 ? 3 : 2];
  const [h, minH] = HEIGHTS.find((row) => row.includes(id)) ?? byWidth;
  return { w: width * GRID_SCALE, h: h * GRID_SCALE, minH: minH * GRID_SCALE };
}

/** A panel's size and, where one is tuned for it, its place. */
export function defaultPlacement(panel: PanelShape): Placement {
  const size = defaultSize(panel);
  const tile = BOOSTING_DEFAULT_TILES.get(panel.id);
  if (tile) return { ...tile, minH: Math.min(size.minH, tile.h) };
  const corner = CORNERS[panel.id];
  return corner ? { ...size, x: corner[0] * GRID_SCALE, y: corner[1] * GRID_SCALE } : size;
}

/** The part that two boxes have in common. */
export function intersect(a: Box, b: Box): Box {
  const [x, y] = [Math.max(a.x, b.x), Math.max(a.y, b.y)];
  return {
    x,
    y,
    w: Math.max(0, Math.min(a.x + a.w, b.x + b.w) - x),
    h: Math.max(0, Math.min(a.y + a.h, b.y + b.h) - y),
  };
}

/** The area that two boxes share. */
export function overlap(a: Box, b: Box): number {
  const { w, h } = intersect(a, b);
  return w * h;
}

/** The first corner, in reading order, at which a box of this size covers none of the others. */
export function firstFree(taken: readonly Box[], { w, h }: Pick<Box, 'w' | 'h'>): Pick<Box, 'x' | 'y'> {
  // Such a corner lies at the grid's edge or at another box's.
  const edges = (ends: number[]) => [0, ...ends].sort((a, b) => a - b);
  const columns = edges(taken.map((box) => box.x + box.w)).filter((x) => x + w <= COLS);
  return edges(taken.map((box) => box.y + box.h))
    .flatMap((y) => columns.map((x) => ({ x, y })))
    .find((corner) => taken.every((box) => !overlap(box, { ...corner, w, h })))!;
}

/**
 * Which of the others, listed from front to back, a dragged box would be stacked onto: the one whose middle is
 * under the pointer, else the one that it covers most. -1 for none.
 */
export function resolveStackTarget(
  dragged: Box,
  others: readonly Box[],
  pointer: Pick<Box, 'x' | 'y'>,
): number {
  const within = ({ x, y, w, h }: Box, zone: number) =>
    Math.abs(pointer.x - x - w / 2) <= (w * zone) / 2 && Math.abs(pointer.y - y - h / 2) <= (h * zone) / 2;
  const under = others.find((box) => within(box, 1));
  if (under && within(under, STACK_ZONE)) return others.indexOf(under);
  const shares = others.map((box) => overlap(dragged, box) / Math.min(dragged.w * dragged.h, box.w * box.h));
  const most = Math.max(...shares);
  return most >= STACK_ZONE ? shares.indexOf(most) : -1;
}
