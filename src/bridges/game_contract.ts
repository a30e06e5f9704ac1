import type { AfkLobbyStatus } from '../shared/game/afk_lobby';
import type { Player } from '../shared/players';
import { textOf, withFullStop } from '../shared/text';
import type { ActionId } from './game_actions';

export type { ActionId, FarmingFeature, LobbyAction, StepJobKind, StepJobVerb } from './game_actions';
export { actionsFor, REACHES_TARGET, UVH_TIER_ACTIONS } from './game_actions';

/** What goes with a command; each has fields of its own. */
export type Payload = Record<string, unknown>;

/** Whom a command reaches: the host, the named player, everybody, or everybody but the host. */
export type BoostScope = 'local' | 'selected' | 'all' | 'nonhost';

/** Near whom item pools and the Dev Spawner put things. */
export type SpawnAnchor = 'local' | 'selected' | 'party' | 'npc_nearest';

/** How long the pages wait for the game, in milliseconds. */
export const TIME_LIMITS = {
  /** The game only takes the order for a delivery and works on it later. */
  delivery: 2500,
  /** A phone's question that costs the game nothing. A line that stays silent for longer is dead. */
  phoneQuestion: 8000,
  /** A busy game may take long; the controls of the named player must not wait for it. */
  naming: 10_000,
  quick: 15_000,
  toggle: 20_000,
  usual: 30_000,
  /** A phone's command may have to cross the relay. */
  phone: 45_000,
  /** Reading or deleting hundreds of items. */
  inventory: 60_000,
  maxAll: 180_000,
} as const;

/** The body of `POST /action`. */
export interface ActionRequest {
  action: ActionId;
  payload: Payload;
  /** How long the game may take, in whole seconds. */
  timeout: number;
}

/** Whether an HTTP status says that somebody on the way gave up waiting for the game. */
export const gaveUpWaiting = (status: number | undefined) => status === 408 || status === 504;

/** What the game may answer without a word on the command itself: what was asked for, or how things are now. */
const RECORDS = new Set(
  `inventory read_serials entries bookmarks location_bookmarks catalog presets missions packs available_content
  layout revision selected_player applied deleted_backpack spawn_anchor infinite_jump debug_cam drop_rate fog_of_war
  cxp instant_drops instant_holds third_person afk_lobby ok_count steps_total
  running alive wave_total`.split(/\s+/),
);
/** Questions, and steps of long work that a page drives by their answers. An empty answer leaves them open. */
const NEEDS_ANSWER = /^(read|mission|full_progress|afk_config)_|_(list|catalog|status|info|preview|harvest)$/;

/**
 * Whether the body of a reply with a good status is the game's. It need not say that the command was carried out: then
 * the status says so. A hotel's sign-in page or another program on the port also answers with status 200.
 */
export function isGameReply(body: unknown, action: ActionId): body is ActionData {
  if (body === null || typeof body !== 'object' || Array.isArray(body)) return false;
  const { ok, queued, message } = body as ActionData;
  if (typeof ok === 'boolean' || queued === true || typeof message === 'string') return true;
  const names = Object.keys(body);
  return names.length ? names.some((name) => RECORDS.has(name)) : !NEEDS_ANSWER.test(action);
}

/** What users read when nobody knows what became of a command. Such a command is never sent again unasked. */
export function unansweredMessage(reason: unknown): string {
  const known = textOf(reason) || 'The game did not answer.';
  return `${withFullStop(known)} The command may still arrive: check the game before you send it again.`;
}

/** What the running game reports of itself every few seconds. It may leave out any field, and send more. */
export interface GameStatus {
  ok?: boolean;
  message?: string;
  started?: unknown;
  name?: string;
  /** The game takes commands that come by way of the relay. */
  remote_commands_supported?: boolean;
  /** Only `false` counts: the game is still loading. */
  snapshot_ready?: boolean;
  game_parameters?: GameParameters;
  diagnostics?: {
    qelt_mod_version?: string;
    morvath_available?: boolean;
    overlay_ui_available?: boolean;
    gamesdk_version?: string;
    pygamesdk_version?: string;
  };
  players?: Player[];
  host_player_index?: number | string | null;
  /** The named player: the one whom the game's own commands address. */
  selected_player?: string;
  selected_player_index?: number | string | null;
  /** Commands that wait for the game's next tick. */
  queue?: number;
  player_readback?: PlayerReadback;
  serial_delivery?: SerialDelivery;
  challenge_bulk?: BulkJob;
  itempool_bulk?: BulkJob;
  afk_lobby?: AfkLobbyStatus;
  rarity_weights?: Record<string, number>;
  rarity_revision?: number;
  drop_rate?: { active?: boolean; conflict?: unknown; last_error?: string };
  farming_lab?: FarmingLabStatus;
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
  drop_player_lock?: { enabled?: boolean; name?: string; index?: number | null };
}

export type LevelCap =
  'player_level_cap' | 'item_level_cap' | 'specialization_level_cap' | 'vault_card_level_cap';

/** The highest levels in the running game. */
export type GameParameters = Partial<Record<LevelCap, number>>;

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

/** The gameplay toggles, by their ids. */
export interface FarmingLabStatus {
  features?: Record<string, FarmingState>;
  /** Whether a toggle tells how it stands for each player. */
  player_targeting?: boolean;
}

/** How a gameplay toggle stands in the lobby or, among its `targets`, for one player. */
export interface FarmingState {
  enabled?: boolean;
  /** The name of the toggle, or of the player. */
  label?: string;
  index?: number | string | null;
  targets?: FarmingState[];
  actual_locked?: boolean;
  actual_invulnerable?: boolean;
  native?: { owned?: boolean; active?: boolean };
  error?: string;
  scope?: string;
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

/** A command as the game remembers it, to be repeated or pinned. */
export interface PastCommand {
  action?: string;
  label?: string;
  payload?: Payload;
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
  /** The user stopped it. */
  cancelled?: boolean;
}
