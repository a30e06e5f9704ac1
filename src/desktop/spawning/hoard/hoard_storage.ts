import { createBrowserStore } from '../../../shared/browser_store';
import {
  filledWaves,
  followWaves,
  type HoardWave,
  planOf,
  type WavePlan,
} from '../../../shared/game/wave_plan';
import { fieldsOf, listOf } from '../../../shared/loose_data';
import { readStoredWork } from '../../../shared/platform/storage';
import { lowerText, oneLine, textOf } from '../../../shared/text';

const HOARD_PLAN_KEY = 'qelt.hoardBuilder.plan.v2';
const HOARD_PLAN_KEY_LEGACY = 'qelt.hoardBuilder.plan.v1';
const HOARD_FAVORITES_KEY = 'qelt.hoardBuilder.favorites.v1';
export const HOARD_MAX_FAVORITES = 40;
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

function planIn(stored: unknown): HoardPlan {
  const { waves, selected_index, arena_station, harvested_points } = fieldsOf(stored);
  return {
    ...planOf(waves, selected_index),
    arena: textOf(arena_station) || 'here',
    points: normalizeHoardHarvestedPoints(harvested_points),
  };
}

const storedPlan = createBrowserStore<HoardPlan>({
  key: HOARD_PLAN_KEY,
  // A plan under the older key moves to the present one when it is next saved.
  read: (stored) => planIn(stored ?? readStoredWork(HOARD_PLAN_KEY_LEGACY)),
  write: ({ selectedIndex, waves, arena, points }) => ({
    version: 2,
    selected_index: selectedIndex,
    waves,
    arena_station: arena,
    harvested_points: points,
  }),
});

/** The stored plan as this window last read or wrote it. */
let known: HoardPlan | undefined;

/** A copy of the stored plan. */
export function loadHoardPlanFromStorage(): HoardPlan {
  known = storedPlan.current();
  return structuredClone(known);
}

/** Brings a plan in line with what another window has stored meanwhile; answers whether there was such a thing. */
export function followHoardPlan(plan: HoardPlan): boolean {
  if (storedPlan.current() === known) return false;
  const { waves, arena, points } = loadHoardPlanFromStorage();
  followWaves(plan, waves);
  Object.assign(plan, { arena, points });
  return true;
}

/** Stores the plan, and answers whether that worked. */
export function saveHoardPlanToStorage(plan: HoardPlan): boolean {
  const copy = structuredClone(plan);
  const written = storedPlan.change(() => copy);
  known = storedPlan.current();
  return written;
}

/** A favourite's name as it is kept. */
export const normalizeHoardFavoriteName = (name: unknown) => oneLine(textOf(name)).slice(0, LONGEST_NAME);

const newId = () => `fav_${Date.now()}_${Math.random().toString(36).slice(2, 8)}`;

/** The favourites in a stored record that have a name and an enemy. */
function favoritesIn(stored: unknown): HoardFavorite[] {
  return listOf(fieldsOf(stored).favorites)
    .map(fieldsOf)
    .map((favorite): HoardFavorite => {
      const waves = filledWaves(favorite.waves);
      return {
        id: textOf(favorite.id) || newId(),
        name: normalizeHoardFavoriteName(favorite.name),
        kind: waves.length > 1 ? 'plan' : 'wave',
        waves,
        saved_at: textOf(favorite.saved_at),
      };
    })
    .filter(({ name, waves }) => name && waves.length);
}

/** The favourites, which all windows share. */
export const hoardFavorites = createBrowserStore<HoardFavorite[]>({
  key: HOARD_FAVORITES_KEY,
  read: favoritesIn,
  write: (favorites) => ({ version: 1, favorites }),
});

/** Has something done whenever another window has stored a plan. */
export const whenHoardPlanChanges = (act: () => void) => storedPlan.follow(act);

/** The favourite that has a name already, in whatever letter case. */
export const namesakeOf = (name: string) =>
  hoardFavorites.current().find((favorite) => lowerText(favorite.name) === lowerText(name));

/** A favourite of these waves, with the id of its namesake if there is one. */
export function makeHoardFavorite({
  name,
  kind,
  waves,
}: Pick<HoardFavorite, 'name' | 'kind' | 'waves'>): HoardFavorite {
  return { id: namesakeOf(name)?.id ?? newId(), name, kind, waves, saved_at: new Date().toISOString() };
}
