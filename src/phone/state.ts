import type { GameParameters } from '../bridges/game_contract';
import { type NamedPlayer, NOBODY_NAMED } from '../shared/chosen_player';
import type { CodeCatalogRow } from '../shared/game/catalogue_rows';
import type { Player } from '../shared/players';
import type { MobileConnection } from './connection/record';
import { hoardState } from './hoard/hoard_record';
import { inventoryState } from './inventory/inventory_model';
import { poolsState } from './pools/pools_state';
import { quickState } from './quick_menu/quick_state';
import { devState } from './spawn/spawn_state';
import { travelState } from './travel/travel_model';

/** A serial kept on the phone, or its copy of one of the PC's Saved Items. */
export interface SerialBookmark {
  id: string;
  name: string;
  group: string;
  serial: string;
  created_at: string;
  updated_at: string;
  metadata: Record<string, unknown>;
}

export interface ActivityEntry {
  at: string;
  message: string;
}

/** The link to the PC. */
interface ConnectionState {
  connection: MobileConnection;
  /** The game, the desktop gateway or the relay answers. */
  online: boolean;
  /** The game itself reports its status. */
  bridgeOnline: boolean;
  /** The relay's desktop end takes commands beyond the AFK lobby. */
  remoteCommandsSupported: boolean;
  gameParameters: GameParameters;
  players: Player[];
}

/** Whom player commands address. */
interface TargetState {
  named: NamedPlayer;
  /** The chosen player's value, such as "2|Ana", as lists show it. Without a party, it is whom the phone remembers. */
  readonly selectedTarget: string;
  /** Counts the user's picks, so that older answers of the game do not undo one. */
  targetEpoch: number;
}

/** Commands to the running game. */
interface LiveState {
  /** The Windows tools are in sight. They read the game's status themselves, so the poll waits. */
  toolsOpen: boolean;
  /** A command runs, and the status poll waits. */
  busy: boolean;
  movementPicks: Set<string>;
  inventory: typeof inventoryState;
  travel: typeof travelState;
  pools: typeof poolsState;
  dev: typeof devState;
  hoard: typeof hoardState;
}

interface CodesState {
  codes: CodeCatalogRow[];
  filteredCodes: CodeCatalogRow[];
  selectedCodes: Set<string>;
  codePage: number;
  bookmarks: SerialBookmark[];
  selectedBookmarks: Set<string>;
}

/** What the page knows. Each feature writes its own fields only. */
export interface PhoneState extends ConnectionState, TargetState, LiveState, CodesState {
  activity: ActivityEntry[];
}

export const state: PhoneState & typeof quickState = {
  connection: {},
  online: false,
  bridgeOnline: false,
  remoteCommandsSupported: false,
  gameParameters: {},
  players: [],
  named: NOBODY_NAMED,
  get selectedTarget() {
    const { value, away } = this.named.chosen;
    return away && this.players.length ? '' : value;
  },
  targetEpoch: 0,
  toolsOpen: false,
  busy: false,
  movementPicks: new Set(),
  ...quickState,
  inventory: inventoryState,
  travel: travelState,
  pools: poolsState,
  dev: devState,
  hoard: hoardState,
  codes: [],
  filteredCodes: [],
  selectedCodes: new Set(),
  codePage: 0,
  bookmarks: [],
  selectedBookmarks: new Set(),
  activity: [],
};
