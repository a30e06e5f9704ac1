import type { FavoriteActors } from '../../bridges/desktop_contract';
import { planOf } from '../../shared/game/wave_plan';
import type { Actor, DevSpawnerCatalog } from './actors/actor_index';
import type { HoardPlan } from './hoard/hoard_storage';

/** The actor spawner and the hoard builder. */
export const spawningState = {
  devSpawnerCatalog: undefined as DevSpawnerCatalog | undefined,
  devSpawnerMyFavorites: { version: 1, favorites: {} } as FavoriteActors,
  devActiveCategory: 'All',
  devActorPage: 1,
  devSpawnerFilteredActors: [] as Actor[],
  /** The key of the actor that commands, details and the favourite controls are about. */
  devSpawnerSelectedActor: '',
  /** The keys that are marked in the list. No command reads them. */
  devSpawnerSelectedActors: new Set<string>(),
  devSpawnerSelectionAnchor: '',
  devActorMultiSelect: false,
  devSpawnerWarningAccepted: false,

  hoardPlan: { ...planOf(), arena: 'here', points: [] } as HoardPlan,
  /** The hoard's status is read along with the game's. */
  hoardStatusWatch: false,
  hoardFilteredActors: [] as Actor[],
  /** In the order in which they were picked. */
  hoardSelectedActors: new Set<string>(),
  hoardSelectionAnchor: '',
  hoardMultiSelect: false,
  hoardShowAllActors: false,
};
