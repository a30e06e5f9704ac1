import type { FavoriteActors, SavedItemsFile, TravelFavorites } from '../../src/bridges/desktop_contract';
import type { Host } from './desktop_app';
import type { Documents } from './documents';
import type { HostTable } from './table';

/** The documents that the PC keeps for its user, by the name of their file. */
export const DOCUMENTS = {
  bookmarks: 'Saved Items',
  inventory: 'Last inventory',
  actor_favorites: 'Favorite actors',
  travel_favorites: 'Travel favorites',
  movement: 'Movement preset',
  rarity: 'Rarity preset',
  walkthrough: 'Walkthrough',
  editor: 'Editor preferences',
  window: 'Window',
  failure_reports: 'Failure reports',
} as const;

/** The user's Saved Items; an empty list before the first one. */
export const savedItems = (documents: Documents) =>
  documents.read<SavedItemsFile>('bookmarks', { version: 1, bookmarks: [], folders: [] });

type DocumentMethod =
  | 'loadSerialBookmarks'
  | 'saveSerialBookmarks'
  | 'loadInventorySnapshot'
  | 'saveInventorySnapshot'
  | 'loadDevSpawnerFavorites'
  | 'saveDevSpawnerFavorites'
  | 'loadTravelFavorites'
  | 'saveTravelFavorites'
  | 'loadMovementSettings'
  | 'saveMovementSettings'
  | 'loadRaritySettings'
  | 'saveRaritySettings'
  | 'loadWalkthroughSettings'
  | 'saveWalkthroughSettings';

/** What the rarity sliders show until the user has saved a preset. */
const USUAL_RARITIES = { common: 100, uncommon: 100, rare: 100, epic: 100, legendary: 100, pearlescent: 100 };

/** Reads and replaces the user's documents. A damaged file or a wrong document is an error, nothing is written. */
export function documentMethods({ documents }: Host): Pick<HostTable, DocumentMethod> {
  const load = <T>(name: keyof typeof DOCUMENTS, empty: T) => ({
    ok: true,
    data: documents.read(name, empty),
  });
  const save = <T>(name: keyof typeof DOCUMENTS, document: T) => {
    documents.write(name, document);
    return { ok: true, data: document };
  };
  return {
    loadSerialBookmarks: () => ({ ok: true, data: savedItems(documents) }),
    saveSerialBookmarks(document) {
      if (!Array.isArray(document?.bookmarks) || !Array.isArray(document.folders))
        throw new Error('Saved Items were not saved: the list is missing.');
      return save('bookmarks', document);
    },
    loadInventorySnapshot: () => ({ ok: true, snapshot: documents.read('inventory', undefined) }),
    saveInventorySnapshot(snapshot) {
      documents.write('inventory', snapshot);
      return { ok: true };
    },
    loadDevSpawnerFavorites: () => load<FavoriteActors>('actor_favorites', { version: 1, favorites: {} }),
    saveDevSpawnerFavorites: (favorites) => save('actor_favorites', favorites),
    loadTravelFavorites: () => load<TravelFavorites>('travel_favorites', { version: 1, favorites: {} }),
    saveTravelFavorites: (favorites) => save('travel_favorites', favorites),
    loadMovementSettings: () => load('movement', { preset: {}, autoApplyOnStart: false }),
    saveMovementSettings: ({ preset, autoApplyOnStart }) => save('movement', { preset, autoApplyOnStart }),
    loadRaritySettings: () => load('rarity', { preset: USUAL_RARITIES, rememberOnStart: false }),
    saveRaritySettings({ preset, rememberOnStart }) {
      // The time tells the page at its next start that a preset was saved at all.
      documents.write('rarity', { preset, rememberOnStart, updated_at: new Date().toISOString() });
      return { ok: true, data: { preset, rememberOnStart } };
    },
    loadWalkthroughSettings: () => load('walkthrough', {}),
    saveWalkthroughSettings(settings) {
      documents.write('walkthrough', settings);
      return undefined;
    },
  };
}
