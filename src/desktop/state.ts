import { joinRecords } from '../shared/records';
import { afkState } from './afk/afk_state';
import { boostsState } from './boosts/boosts_state';
import { catalogueState } from './items/catalogue/catalogue_state';
import { inventoryState } from './items/inventory/inventory_state';
import { savedState } from './items/saved/saved_state';
import { itemPoolsState } from './live/item_pools/item_pools_state';
import { liveState } from './live/live_state';
import { travelState } from './live/travel/travel_state';
import { maintenanceState } from './maintenance/maintenance_state';
import { playersState } from './players/players_state';
import { quickMenuState } from './quick_menu/quick_menu_state';
import { shellState } from './shell/state';
import { spawningState } from './spawning/spawning_state';
import { statusState } from './status/status_state';

/**
 * Everything that changes on the page, in one record that is made once and never replaced. Each feature brings the
 * first values of its slice. Nothing of it is stored.
 */
export const state = joinRecords(
  shellState,
  statusState,
  playersState,
  boostsState,
  afkState,
  liveState,
  itemPoolsState,
  travelState,
  quickMenuState,
  maintenanceState,
  inventoryState,
  spawningState,
  savedState,
  catalogueState,
);
