import { filledWaves, type HoardWave, planOf, type WavePlan } from '../../../shared/game/wave_plan';
import { fieldsOf, listOf } from '../../../shared/loose_data';
import { readStoredText, readStoredWork, writeStored } from '../../../shared/platform/storage';
import { lowerText, oneLine, textOf } from '../../../shared/text';

const HOARD_PLAN_KEY = 'qelt.hoardBuilder.plan.v2';
const HOARD_PLAN_KEY_LEGACY = 'qelt.hoardBuilder.plan.v1';
const HOARD_FAVORITES_KEY = 'qelt.hoardBuilder.favorites.v1';
const HOARD_MAX_FAVORITES = 40;
const MOST_POINTS = 8;
const SHOWN_POINTS = 4;
const LONGEST_NAME = 64;

/** A spawn pad of the map that the game has found ("harvested") for the waves to come from. */
export interface HarvestedPoint {
  x: number;
  y: number;
  z: number;
}

/** The waves, and where they come. */
export interface HoardPlan extends WavePlan {
  /** "here", or the travel station to go to first. */
  arena: string;
  points: HarvestedPoint[];
}

/** A named copy of one wave or of a whole plan. */
export interface HoardFavorite {
  id: string;
  name: string;
  kind: 'wave' | 'plan';
  waves: HoardWave[];
  saved_at: string;
}

/** The sound ones of these points. */
export function normalizeHoardHarvestedPoints(points: unknown): HarvestedPoint[] {
  return listOf(points)
    .map(fieldsOf)
    .map(({ x, y, z }) => ({ x: Number(x), y: Number(y), z: Number(z) }))
    .filter((point) => Object.values(point).every(Number.isFinite))
    .slice(0, MOST_POINTS);
}

/** Tells of the harvested points; without any, what the game said. */
export function formatHoardHarvestStatus(points: readonly HarvestedPoint[], message = ''): string {
  if (!points.length)
    return message || 'No harvested pads yet — Harvest here, or Start will harvest after the cell is ready.';
  const shown = points
    .slice(0, SHOWN_POINTS)
    .map(({ x, y, z }) => `(${[x, y, z].map(Math.round).join(', ')})`);
  const more = points.length - shown.length;
  return `${points.length} harvested pad(s): ${shown.join(' · ')}${more ? ` +${more} more` : ''}`;
}

/** The stored plan. One under the older key moves to the present one when it is next saved. */
export function loadHoardPlanFromStorage(): HoardPlan {
  const stored = fieldsOf(
    readStoredWork(readStoredText(HOARD_PLAN_KEY) ? HOARD_PLAN_KEY : HOARD_PLAN_KEY_LEGACY),
  );
  return {
    ...planOf(stored.waves, stored.selected_index),
    arena: textOf(stored.arena_station) || 'here',
    points: normalizeHoardHarvestedPoints(stored.harvested_points),
  };
}

/** Stores the plan, and answers whether that worked. */
export function saveHoardPlanToStorage({ selectedIndex, waves, arena, points }: HoardPlan): boolean {
  const plan = {
    version: 2,
    selected_index: selectedIndex,
    waves,
    arena_station: arena,
    harvested_points: points,
  };
  return writeStored(HOARD_PLAN_KEY, plan);
}

/** A favourite's name as it is kept. */
export const normalizeHoardFavoriteName = (name: unknown) => oneLine(textOf(name)).slice(0, LONGEST_NAME);

const newId = () => `fav_${Date.now()}_${Math.random().toString(36).slice(2, 8)}`;

/** The stored favourites that have a name and an enemy. */
export function loadHoardFavoritesFromStorage(): HoardFavorite[] {
  return listOf(fieldsOf(readStoredWork(HOARD_FAVORITES_KEY)).favorites)
    .map(fieldsOf)
    .map((stored): HoardFavorite => {
      const waves = filledWaves(stored.waves);
      return {
        id: textOf(stored.id) || newId(),
        name: normalizeHoardFavoriteName(stored.name),
        kind: waves.length > 1 ? 'plan' : 'wave',
        waves,
        saved_at: textOf(stored.saved_at),
      };
    })
    .filter(({ name, waves }) => name && waves.length)
    .slice(0, HOARD_MAX_FAVORITES);
}

/** Stores the favourites, and answers whether that worked. */
export function saveHoardFavoritesToStorage(favorites: readonly HoardFavorite[]): boolean {
  return writeStored(HOARD_FAVORITES_KEY, { version: 1, favorites });
}

/** The list with a favourite in it: in the place of its namesake, else at the front. */
export function upsertHoardFavorite(
  favorites: readonly HoardFavorite[],
  { name, kind, waves }: Pick<HoardFavorite, 'name' | 'kind' | 'waves'>,
): { favorites: HoardFavorite[]; id: string; replaced: boolean } {
  const old = favorites.find((favorite) => lowerText(favorite.name) === lowerText(name));
  const saved = { id: old?.id ?? newId(), name, kind, waves, saved_at: new Date().toISOString() };
  const list = old
    ? favorites.map((favorite) => (favorite === old ? saved : favorite))
    : [saved, ...favorites];
  return { favorites: list.slice(0, HOARD_MAX_FAVORITES), id: saved.id, replaced: Boolean(old) };
}
