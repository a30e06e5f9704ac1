import { joinRecords } from '../../../src/shared/records';
import { afk } from './afk';
import { boosts } from './boosts';
import { bulk } from './bulk';
import { combat } from './combat';
import { deeds } from './deeds';
import { deliveries } from './deliveries';
import { farming } from './farming';
import { groundLootActions } from './ground_loot';
import { hoard } from './hoard';
import { inventory } from './inventory';
import { loot } from './loot';
import { missions } from './missions';
import { movement } from './movement';
import { party } from './party';
import { places } from './places';
import { quickMenu } from './quick_menu';
import { spawner } from './spawner';
import type { Action, Family } from './table';
import { toggles } from './toggles';

/** Everything the game can do, by family. A new family adds itself here. */
export const FAMILIES: readonly Family[] = [
  party,
  boosts,
  deliveries,
  inventory,
  toggles,
  deeds,
  loot,
  groundLootActions,
  farming,
  movement,
  places,
  combat,
  bulk,
  spawner,
  hoard,
  missions,
  afk,
  quickMenu,
];

/** Every action by its id. One that two families claim stops the start. */
export const ACTIONS = joinRecords({} as Record<string, Action>, ...FAMILIES.map(({ actions }) => actions));

/** What the in-game quick menu can hold, with its labels. */
export const MENU: Record<string, string> = Object.assign({}, ...FAMILIES.map(({ menu }) => menu));
