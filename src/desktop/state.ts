import { joinRecords } from '../shared/records';
import { afkState } from './afk/afk_state';
import { boostsState } from './boosts/boosts_state';
import { finderState } from './finder/finder_state';
import { catalogueState } from './items/catalogue/catalogue_state';
import { inventoryState } from './items/inventory/inventory_state';
import { savedState } from './items/saved/saved_state';
import { liveState } from './live/live_state';
import { playersState } from './players/players_state';
import { shellState } from './shell/state';
import { spawningState } from './spawning/spawning_state';
import { statusState } from './status/status_state';

/**
 * Everything that changes on the page, in one record that is made once and never replaced. Each feature brings
 * the first values of its slice and alone writes to it, here; everybody may read. Nothing of it is stored.
 */
export const state = joinRecords(
  shellState,
  // One slice a line.
  statusState,
  playersState,
  boostsState,
  afkState,
  liveState,
  finderState,
  inventoryState,
  spawningState,
  savedState,
  catalogueState,
);
