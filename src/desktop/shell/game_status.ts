import type { HostReply } from '../../bridges/desktop_contract';
import type { Player } from '../../shared/players';

/** What the running game reports of itself every few seconds. It may leave out any field, and send more. */
export interface GameStatus {
  ok?: boolean;
  message?: string;
  /** Only `false` counts: the game is still loading. */
  snapshot_ready?: boolean;
  game_parameters?: Partial<Record<LevelCap, number>>;
  diagnostics?: { qelt_mod_version?: string };
  players?: Player[];
  host_player_index?: number | string | null;
  /** The named player: the one whom the game's own commands address. */
  selected_player?: string;
  selected_player_index?: number | null;
  /** Commands that wait for the game's next tick. */
  queue?: number;
  player_readback?: PlayerReadback;
  serial_delivery?: SerialDelivery;
  challenge_bulk?: BulkJob;
  itempool_bulk?: BulkJob;
  afk_lobby?: { enabled?: boolean; message?: string; config?: unknown } & Record<string, unknown>;
  rarity_weights?: Record<string, number>;
  rarity_revision?: number;
  drop_rate?: { active?: boolean; conflict?: unknown; last_error?: string };
  farming_lab?: { features?: Record<string, Record<string, unknown>>; player_targeting?: boolean };
  cxp?: { enabled?: boolean; multiplier?: number };
  instant_drops?: { enabled?: boolean };
  instant_holds?: { enabled?: boolean };
  third_person?: { enabled?: boolean; hooks?: boolean };
  fog_of_war?: { enabled?: boolean; materials?: number };
  debug_cam?: { speed?: number; distance?: number };
  spawn_anchor?: string;
  deleted_backpack?: {
    player_count?: number;
    item_count?: number;
    players?: { name?: string; index?: number; count?: number }[];
  };
  mvr_autoclear?: { armed?: boolean; seconds_remaining?: number };
  infinite_jump?: { enabled_local?: boolean; count?: number };
  location_bookmarks?: { name: string; x: number; y: number; z: number }[];
  vehicle_catalog?: {
    id: string;
    label?: string;
    category?: string;
    unlock?: string;
    verified?: boolean;
    unreleased?: boolean;
  }[];
  vehicle_presets?: string[];
  last_command?: PastCommand;
  last_drop?: PastCommand;
  drop_player_lock?: { enabled?: boolean; name?: string; index?: number };
}

export type LevelCap =
  'player_level_cap' | 'item_level_cap' | 'specialization_level_cap' | 'vault_card_level_cap';

/** What the game last read of the named player. */
export interface PlayerReadback {
  available?: boolean;
  name?: string;
  /** Seconds since 1970. */
  sampled_at?: number;
  level?: number;
  specialization?: number;
  currencies?: Record<string, number>;
  vault_cards?: { card: number; rank?: number; active?: boolean }[];
}

/** How far the items are that the game hands out. */
export interface SerialDelivery {
  active?: boolean;
  complete?: boolean;
  current?: number;
  delivered?: number;
  total?: number;
  failed?: number;
  message?: string;
  status?: string;
  last_message?: string;
  last_error?: string;
  players?: unknown[];
  stage?: string;
  percent?: number;
  fraction?: number;
  label?: string;
  method?: string;
  total_chunks?: number;
  current_chunk?: number;
  index?: number;
  total_serials?: number;
  current_chunk_serials?: number;
  target_label?: string;
  scope?: string;
  next_delay_seconds?: number;
  wait_remaining?: number;
}

/** A job of many steps that the game works through. */
export interface BulkJob {
  active?: boolean;
  message?: string;
  steps_total?: number;
  total?: number;
  steps_done?: number;
  steps_remaining?: number;
  percent?: number;
  ok_count?: number;
  failed_count?: number;
  players?: number;
}

interface PastCommand {
  action?: string;
  label?: string;
  payload?: Record<string, unknown>;
}

/** What the game answers to a command; each command adds fields of its own. */
export interface ActionData {
  ok?: boolean;
  message?: string;
  /** The command waits for the game's next tick. */
  queued?: boolean;
  password_required?: boolean;
  password_kind?: string;
  backpack_target?: string;
  [field: string]: unknown;
}

/** How a command ended: the host's word, and in `data` the game's own. */
export interface ActionReply {
  ok: boolean;
  message?: string;
  status?: number;
  data?: ActionData;
  /** Nobody answered. The command may have been carried out, or may still be. */
  unanswered?: boolean;
}

export type BridgeReply = HostReply<'bridgeRequest'>;
