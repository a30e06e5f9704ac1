import { createBrowserStore } from '../../shared/browser_store';
import { filledWaves, followWaves, type HoardWave, planOf, type WavePlan } from '../../shared/game/wave_plan';
import { fieldsOf, listOf } from '../../shared/loose_data';
import { textOf } from '../../shared/text';

const KEY = 'qelt.mobile.hoard.v1';
export const HOARD_MAX_FAVORITES = 20;

export interface SavedPlan {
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

function recordIn(value: unknown): HoardRecord {
  const stored = fieldsOf(value);
  const favorites = listOf(stored.favorites)
    .map(fieldsOf)
    .map(({ id, name, waves }, at) => ({
      id: textOf(id) || `fav_${Date.now() - at}`,
      name: textOf(name) || 'Untitled',
      waves: filledWaves(waves),
    }))
    .filter(({ waves }) => waves.length);
  return { ...planOf(stored.waves, stored.selectedIndex), favorites };
}

const store = createBrowserStore<HoardRecord>({ key: KEY, read: recordIn });
/** The record as this tab last read or wrote it. */
let known: HoardRecord | undefined;

/** A copy of the stored plans, as far as they are sound. */
export function readHoard(): HoardRecord {
  known = store.current();
  return structuredClone(known);
}

export const savedPlans = () => store.current().favorites;

/** Brings the screen's plans in line with what another tab has stored; answers whether there was such a thing. */
export function followHoard(shown: HoardRecord): boolean {
  if (store.current() === known) return false;
  const { waves, favorites } = readHoard();
  followWaves(shown, waves);
  shown.favorites = favorites;
  return true;
}

export const whenHoardChanges = (act: () => void) => store.follow(act);

/** Stores what `edit` makes of the stored plans, and answers whether that worked. */
export function persistHoard(edit: (record: HoardRecord) => HoardRecord): boolean {
  const stored = store.change(edit);
  known = store.current();
  return stored;
}
