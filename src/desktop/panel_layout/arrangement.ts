import { clamp } from '../../shared/text';
import {
  type Box,
  COLLAPSED_ROWS,
  COLS,
  defaultPlacement,
  firstFree,
  MIN_PANEL_COLS,
  overlap,
  type PanelShape,
} from './geometry';

/** Tiles lie in these layers, below the page's menus and dialogs. */
export const Z_BASE = 10;
export const Z_MAX = 900;
export const MIN_STACK_ROWS = 16;

/** How far beside its stack a popped panel lands, in columns. */
const POP_OFFSET = 4;

/** One box on the grid. With several panels it is a stack, which shows one of them. `h` is its open height. */
export interface Tile extends Box {
  panels: string[];
  active: string;
  collapsed: boolean;
  z?: number;
}

/** The room that a tile takes now. */
export function boxOf({ x, y, w, h, collapsed }: Tile): Box {
  return { x, y, w, h: collapsed ? COLLAPSED_ROWS : h };
}

/** Top to bottom, then left to right. */
export function inReadingOrder(tiles: readonly Tile[]): Tile[] {
  return [...tiles].sort((a, b) => a.y - b.y || a.x - b.x);
}

/** Where the panels of one tab stand. Each is either in exactly one tile or hidden. */
export class Arrangement {
  /** Until the user moves or resizes a tile, the tiles are as high as what they hold. */
  fitsContent: boolean;

  /** Panels that are neither placed nor hidden get their default place. */
  constructor(
    readonly shapes: readonly PanelShape[],
    public tiles: Tile[] = [],
    public hidden: string[] = [],
  ) {
    this.fitsContent = tiles.length === 0;
    const missing = shapes.filter(({ id }) => !this.tileOf(id) && !hidden.includes(id));
    // Those with a place of their own come first, else the others would take it.
    const roams = (shape: PanelShape) => Number(defaultPlacement(shape).x === undefined);
    for (const shape of missing.sort((a, b) => roams(a) - roams(b))) this.place(shape);
  }

  tileOf(id: string): Tile | undefined {
    return this.tiles.find(({ panels }) => panels.includes(id));
  }

  /** How low the user may make a tile. */
  leastHeight({ panels, active }: Tile): number {
    return panels.length > 1 ? MIN_STACK_ROWS : defaultPlacement(this.shapeOf(active)!).minH;
  }

  /** Closes gaps and clears overlaps, keeping the order as far as the sizes allow. */
  compact(): void {
    const taken: Box[] = [];
    for (const tile of inReadingOrder(this.tiles)) {
      Object.assign(tile, firstFree(taken, boxOf(tile)));
      taken.push(boxOf(tile));
    }
  }

  /** Makes each tile as high as its panel needs, and lets it reach the one below. Equals in a row stay equal. */
  fit(neededRows: (id: string) => number): void {
    const tiles = inReadingOrder(this.tiles);
    const bottomOf = (some: Tile[]) => Math.max(0, ...some.map(boxOf).map(({ y, h }) => y + h));
    const inColumnsOf = ({ x, w }: Tile, some: Tile[]) =>
      some.filter((other) => other.x < x + w && x < other.x + other.w);
    for (const tile of tiles) {
      const row = tiles.filter(({ y, w }) => y === tile.y && w === tile.w);
      tile.h = Math.max(this.leastHeight(tile), ...row.map(({ active }) => neededRows(active)));
    }
    tiles.forEach((tile, index) => {
      tile.y = bottomOf(inColumnsOf(tile, tiles.slice(0, index)));
    });
    tiles.forEach((tile, index) => {
      const tops = inColumnsOf(tile, tiles.slice(index + 1)).map(({ y }) => y);
      const end = tops.length > 0 ? Math.min(...tops) : bottomOf(tiles.filter(({ y }) => y === tile.y));
      if (!tile.collapsed) tile.h = end - tile.y;
    });
  }

  hide(id: string): void {
    if (!this.tileOf(id)) return;
    this.takeOut(id);
    this.hidden.push(id);
    this.compact();
  }

  /** Brings a hidden panel back as a tile of its own; at its default place the others make room. */
  show(id: string): void {
    const shape = this.shapeOf(id);
    if (!shape || this.tileOf(id)) return;
    this.hidden = this.hidden.filter((other) => other !== id);
    const { x, y, w, h } = defaultPlacement(shape);
    if (x === undefined || y === undefined) this.place(shape);
    else this.tiles.unshift(single(id, { x, y, w, h }));
    this.compact();
  }

  /** Makes a panel visible, whether it is hidden, collapsed or behind another. */
  reveal(id: string): void {
    this.show(id);
    const tile = this.tileOf(id);
    if (!tile) return;
    tile.active = id;
    tile.collapsed = false;
    this.raise(tile);
  }

  toggleCollapsed(id: string): void {
    const tile = this.tileOf(id);
    if (!tile) return;
    tile.collapsed = !tile.collapsed;
    // Others may have moved up into its room.
    if (!tile.collapsed) this.raise(tile);
  }

  /** Moves a tile or changes its size by so many columns and rows, as far as the grid and its content allow. */
  nudge(tile: Tile, { x = 0, y = 0, w = 0, h = 0 }: Partial<Box>): void {
    this.fitsContent = false;
    this.raise(tile);
    tile.x = clamp(tile.x + x, 0, COLS - tile.w);
    tile.y = Math.max(0, tile.y + y);
    if (tile.collapsed) return;
    tile.w = clamp(tile.w + w, MIN_PANEL_COLS, COLS - tile.x);
    tile.h = Math.max(tile.h + h, Math.min(tile.h, this.leastHeight(tile)));
  }

  /** Lays a tile over all others. */
  raise(tile: Tile): void {
    const top = Math.max(Z_BASE, ...this.tiles.map((other) => (other === tile ? 0 : (other.z ?? 0))));
    if (top < Z_MAX) {
      tile.z = top + 1;
      return;
    }
    // The layers have run out: number them anew.
    [
      ...this.frontToBack()
        .filter((other) => other !== tile)
        .reverse(),
      tile,
    ].forEach((each, layer) => {
      each.z = Z_BASE + layer;
    });
  }

  frontToBack(): Tile[] {
    return [...this.tiles].sort((a, b) => (b.z ?? 0) - (a.z ?? 0));
  }

  /** Moves all panels of a tile into another, which keeps its place and shows the newcomer. */
  stackOnto(source: Tile, target: Tile): void {
    target.panels.push(...source.panels);
    target.active = source.active;
    target.collapsed = false;
    this.tiles = this.tiles.filter((tile) => tile !== source);
  }

  /** Takes a panel out of its stack, into a tile of the same size: at a corner, else beside the stack. */
  detach(id: string, corner?: Pick<Box, 'x' | 'y'>): Tile | undefined {
    const stack = this.tileOf(id);
    if (!stack || stack.panels.length < 2) return undefined;
    this.takeOut(id);
    const { x, y } = corner ?? { x: stack.x + POP_OFFSET, y: stack.y };
    const left = clamp(x, 0, COLS - MIN_PANEL_COLS);
    const tile = single(id, { x: left, y: Math.max(0, y), w: Math.min(stack.w, COLS - left), h: stack.h });
    this.tiles.push(tile);
    this.raise(tile);
    return tile;
  }

  private shapeOf(id: string): PanelShape | undefined {
    return this.shapes.find((shape) => shape.id === id);
  }

  private place(shape: PanelShape): void {
    const { x = 0, y = 0, w, h } = defaultPlacement(shape);
    const taken = this.tiles.map(boxOf);
    const free = taken.every((box) => !overlap(box, { x, y, w, h }));
    this.tiles.push(single(shape.id, { w, h, ...(free ? { x, y } : firstFree(taken, { w, h })) }));
  }

  private takeOut(id: string): void {
    const tile = this.tileOf(id)!;
    tile.panels = tile.panels.filter((other) => other !== id);
    if (tile.panels[0]) tile.active = tile.panels[0];
    else this.tiles = this.tiles.filter((other) => other !== tile);
  }
}

function single(id: string, box: Box): Tile {
  return { ...box, panels: [id], active: id, collapsed: false };
}
