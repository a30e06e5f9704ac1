import { fieldsOf, listOf } from '../../shared/loose_data';
import { clamp, textOf } from '../../shared/text';
import { Arrangement, boxOf, MIN_STACK_ROWS, type Tile, Z_BASE, Z_MAX } from './arrangement';
import {
  BOOSTING_DEFAULT_TILES,
  type Box,
  CELL_HEIGHT,
  COLLAPSED_ROWS,
  COLS,
  defaultPlacement,
  LEGACY_CELL_HEIGHT,
  LEGACY_COLS,
  MIN_PANEL_COLS,
  type PanelShape,
} from './geometry';

const VERSION = 2;
/** Raised only when stored tiles can no longer be carried over. */
const LAYOUT_REVISION = 12;
const TAB_LAYOUT_MIN_REVISION: Readonly<Record<string, number>> = { 'combat-vehicle': 6 };

/** No arrangement reaches further down; a damaged number must not make the page endless. */
const LAST_ROW = 2000;
const STACK_SIZE = { w: 24, h: 24, minH: MIN_STACK_ROWS };

/** Panels that were once part of Essentials, which was then at least this high. */
const BOOSTING_SPLIT_PANEL_IDS = [
  'boost-ground-loot',
  'boost-farm',
  'boost-uvh',
  'boost-combat-xp',
  'boost-debug',
];
const UNSPLIT_ROWS = 28;

type Fields = Record<string, unknown>;

/** A tile as it is stored. `h` is the height shown; a collapsed one keeps its open height in `fullH`. */
type SavedItem = Box & { z?: number; fullH?: number } & (
    | { type: 'panel'; id: string; collapsed: boolean }
    | { type: 'stack'; tabs: string[]; active: string }
  );

/** The stored form of an arrangement. */
export interface SavedPanelLayout {
  version: number;
  revision: number;
  gridColumns: number;
  cellHeight: number;
  panelIds: string;
  items: SavedItem[];
  hidden: string[];
  fitsContent: boolean;
}

/** Makes the record to store. */
export function collectState({ shapes, tiles, hidden, fitsContent }: Arrangement): SavedPanelLayout {
  const items = tiles.map((tile): SavedItem => {
    const { panels, active, collapsed, z } = tile;
    const place = { ...boxOf(tile), z, fullH: collapsed ? tile.h : undefined };
    return panels.length > 1
      ? { type: 'stack', tabs: panels, active, ...place }
      : { type: 'panel', id: active, collapsed, ...place };
  });
  const panelIds = shapes
    .map(({ id }) => id)
    .sort()
    .join();
  return {
    version: VERSION,
    revision: LAYOUT_REVISION,
    gridColumns: COLS,
    cellHeight: CELL_HEIGHT,
    panelIds,
    items,
    hidden,
    fitsContent,
  };
}

/** The arrangement that a stored record describes; none when this build can't use it for this tab. */
export function readSavedLayout(
  tab: string,
  shapes: readonly PanelShape[],
  stored: unknown,
): Arrangement | undefined {
  const record = fieldsOf(stored);
  const items = migrateSavedGridResolution(record);
  const hiddenIds = listOf(record.hidden);
  const known = [...textOf(record.panelIds).split(','), ...items.flatMap(idsOf), ...hiddenIds];
  const revision = Number(record.revision) || 0;
  const usable =
    record.version === VERSION &&
    revision <= LAYOUT_REVISION &&
    revision >= (TAB_LAYOUT_MIN_REVISION[tab] ?? 0) &&
    // With every panel hidden there are no tiles, and that is an arrangement too.
    (items.length > 0 || shapes.every(({ id }) => hiddenIds.includes(id))) &&
    shapes.some(({ id }) => known.includes(id));
  if (!usable) return undefined;
  if (tab === 'boosting') migrateBoostingSavedLayout(items, known);

  const unplaced = new Map(shapes.map((shape) => [shape.id, shape]));
  const tiles: Tile[] = [];
  for (const item of items) {
    if (item.type === 'panel' && hiddenIds.includes(item.id)) continue;
    const panels = [...new Set(idsOf(item))].flatMap((id) => unplaced.get(id) ?? []);
    for (const { id } of panels) unplaced.delete(id);
    if (panels.length > 0) tiles.push(readTile(item, panels));
  }
  const hidden = [...unplaced.keys()].filter((id) => hiddenIds.includes(id));
  const arrangement = new Arrangement(shapes, tiles, hidden);
  arrangement.fitsContent = record.fitsContent === true;
  return arrangement;
}

function idsOf({ type, id, tabs }: Fields): string[] {
  if (type === 'stack') return listOf(tabs).map(textOf);
  return type === 'panel' ? [textOf(id)] : [];
}

function readTile(item: Fields, shapes: PanelShape[]): Tile {
  const panels = shapes.map(({ id }) => id);
  const usual = item.type === 'stack' ? STACK_SIZE : defaultPlacement(shapes[0]!);
  const whole = (value: unknown, fallback: number, min: number, max: number) =>
    clamp(Math.round(Number(value)) || fallback, min, max);
  const w = whole(item.w, usual.w, MIN_PANEL_COLS, COLS);
  return {
    panels,
    active: panels.find((id) => id === item.active) ?? panels[0]!,
    collapsed: item.collapsed === true,
    x: whole(item.x, 0, 0, COLS - w),
    y: whole(item.y, 0, 0, LAST_ROW),
    w,
    // Older records know of a collapsed panel only how high its title is.
    h: whole(item.fullH ?? item.h, usual.h, item.collapsed ? usual.minH : COLLAPSED_ROWS, LAST_ROW),
    z: item.z === undefined ? undefined : whole(item.z, Z_BASE, Z_BASE, Z_MAX),
  };
}

/** A record's items in today's units. One that names none comes from the coarse grid. */
function migrateSavedGridResolution({ items, gridColumns, cellHeight }: Fields): Fields[] {
  const across = COLS / Math.max(1, Number(gridColumns) || LEGACY_COLS);
  const down = Math.max(1, Number(cellHeight) || LEGACY_CELL_HEIGHT) / CELL_HEIGHT;
  const scaled = (value: unknown, factor: number) => Math.round((Number(value) || 0) * factor);
  return listOf(items)
    .map(fieldsOf)
    .map((item) => ({
      ...item,
      x: scaled(item.x, across),
      y: scaled(item.y, down),
      w: scaled(item.w, across),
      h: scaled(item.h, down),
    }));
}

/** Adds the panels split off Essentials: an untouched page takes today's tiles, else they go below the user's. */
function migrateBoostingSavedLayout(items: Fields[], known: readonly unknown[]): void {
  const missing = BOOSTING_SPLIT_PANEL_IDS.filter((id) => !known.includes(id));
  if (missing.length === 0) return;
  const stands = (id: string, x: number, w: number, leastH = 0) =>
    items.some(
      (item) => item.id === id && item.x === x && item.y === 0 && item.w === w && Number(item.h) >= leastH,
    );
  if (stands('boost-essentials', 0, 32, UNSPLIT_ROWS) && stands('boost-target', 32, 16)) {
    items.push(...missing.map((id) => ({ type: 'panel', id })));
    for (const item of items) Object.assign(item, BOOSTING_DEFAULT_TILES.get(textOf(item.id)));
    return;
  }
  const bottom = () => Math.max(0, ...items.map(({ y, h }) => Number(y) + Number(h)));
  let corner = { x: 0, y: bottom() };
  for (const id of missing) {
    const { w, h } = BOOSTING_DEFAULT_TILES.get(id)!;
    if (corner.x + w > COLS) corner = { x: 0, y: bottom() };
    items.push({ type: 'panel', id, ...corner, w, h });
    corner.x += w;
  }
}
