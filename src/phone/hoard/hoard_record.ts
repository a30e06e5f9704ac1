import { filledWaves, type HoardWave, planOf, type WavePlan } from '../../shared/game/wave_plan';
import { fieldsOf, listOf } from '../../shared/loose_data';
import { readStoredWork, writeStored } from '../../shared/platform/storage';
import { textOf } from '../../shared/text';

const KEY = 'qelt.mobile.hoard.v1';
export const HOARD_MAX_FAVORITES = 20;

interface SavedPlan {
  id: string;
  name: string;
  waves: HoardWave[];
}

/** What the phone keeps of the hoard builder: the plan that is being edited, and saved ones, the newest first. */
interface HoardRecord extends WavePlan {
  favorites: SavedPlan[];
}

/** The hoard builder's screen. Its search is not stored. */
export const hoardState = {
  ...planOf(),
  favorites: [] as SavedPlan[],
  /** The phone's storage has taken the last change. */
  stored: true,
  actorQuery: '',
  actorPage: 1,
  showAllActors: false,
};

/** The stored plans, as far as they are sound. */
export function readHoard(): HoardRecord {
  const stored = fieldsOf(readStoredWork(KEY));
  const favorites = listOf(stored.favorites)
    .map(fieldsOf)
    .map(({ id, name, waves }, at) => ({
      id: textOf(id) || `fav_${Date.now() - at}`,
      name: textOf(name) || 'Untitled',
      waves: filledWaves(waves),
    }))
    .filter(({ waves }) => waves.length);
  return {
    ...planOf(stored.waves, stored.selectedIndex),
    favorites: favorites.slice(0, HOARD_MAX_FAVORITES),
  };
}

/** Stores the plans, and answers whether that worked. */
export function persistHoard({ waves, selectedIndex, favorites }: HoardRecord): boolean {
  return writeStored(KEY, { waves, selectedIndex, favorites });
}
