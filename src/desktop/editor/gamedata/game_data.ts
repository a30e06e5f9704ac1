import { type Manifests, publishManifests } from './manifests/manifests';
import type { LoadedData } from './merge/merger';
import type { GameDataRecord } from './record';

type Listener = (data: GameDataRecord) => void;

let record: GameDataRecord | null = null;
let offered: Manifests | null = null;
let fileNames: readonly string[] = [];
const listeners = new Set<Listener>();

/** The game data that the page works with now; null until some are loaded. */
export const gameData = (): GameDataRecord | null => record;

/** The lists of skins, missions and the like that came with them. */
export const gameManifests = (): Manifests | null => offered;

/** The names of the files that they came from. */
export const loadedFileNames = (): readonly string[] => fileNames;

/** Calls the listener with every new record, and with the present one if there is any. Answers how to stop. */
export function onGameData(listener: Listener): () => void {
  listeners.add(listener);
  if (record) listener(record);
  return () => listeners.delete(listener);
}

/** Puts new game data in the place of the old ones and tells everybody who works with them. */
export function replaceGameData({ record: data, manifests }: LoadedData, names: readonly string[]): void {
  record = data;
  offered = manifests;
  fileNames = names;
  publishManifests(manifests);
  for (const listener of listeners) {
    try {
      listener(data);
    } catch (error) {
      console.warn('[QELT] game data', error);
    }
  }
}
