/** What a guest of the AFK lobby can get, in the order in which the pages offer it. */
export const AFK_BOOSTS = [
  'level',
  'spec',
  'sdu',
  'cash',
  'eridium',
  'keys',
  'vault_levels',
  'challenges',
  'uvhm',
  'mayhem',
  'cosmetics',
  'loot',
] as const;

export type AfkBoost = (typeof AFK_BOOSTS)[number];

const MOST_MONEY = 2_147_483_647;

/** The boosts that have an amount, from 1 to its maximum. */
export const AFK_AMOUNTS = [
  { boost: 'level', max: 70, label: 'Target character level' },
  { boost: 'spec', max: 701, label: 'Target specialization level' },
  { boost: 'cash', max: MOST_MONEY, label: 'Cash added per join' },
  { boost: 'eridium', max: MOST_MONEY, label: 'Eridium added per join' },
  { boost: 'keys', max: MOST_MONEY, label: 'Keys added per card (1–5) per join' },
  { boost: 'vault_levels', max: 9999, label: 'Target vault card level (cards 1–5)' },
  { boost: 'mayhem', max: 20, label: 'Target Mayhem rank' },
] as const;

/** So many items a guest gets without the password, and in a random delivery unless the user says otherwise. */
export const USUAL_DELIVERY = 70;

type Amounts = { [Boost in (typeof AFK_AMOUNTS)[number]['boost'] as `${Boost}_amount`]?: number | null };

/** The settings of a lobby. Desktop and phone each send their own choice of the fields. */
export type AfkLobbyConfig = { [Boost in AfkBoost]?: boolean } & Amounts & {
    god_mode?: boolean;
    auto_accept?: boolean;
    auto_kick?: boolean;
    kick_exempt_names?: string;
    /** Empty text while the phone's field is empty. */
    kick_delay_minutes?: number | '';
    cleanup_rewards?: boolean;
    loot_mode?: string;
    random_count?: number;
    serial_override_level?: boolean;
    serial_level?: number;
    /** One item code a line, exactly as typed: a repeated line is another copy. */
    guaranteed_codes?: string;
    codes?: string;
    /** An older form of the two lists. */
    guaranteed_serials?: string[];
    serials?: string[];
    /** Run once on the host instead of waiting for guests. */
    test_host?: boolean;
    /** Only in what a running lobby reports. */
    concurrent_guests?: boolean;
  };

/** What a newer game-side mod can do; an older one leaves the flag out. */
type AfkFeature =
  | `${'host_test' | 'god_mode' | 'boost_amounts' | 'cleanup_rewards' | 'guaranteed_loot' | 'random_count'}_supported`
  | `${'mayhem' | 'vault_card_levels' | 'kick_exempt_names' | 'item_level_override' | 'config_upload' | 'kick_delay'}_supported`
  | 'bulk_loot_password_required';

/** A guest whom the lobby serves now. */
export interface AfkGuest {
  name?: string;
  step?: string;
  delivery?: { players?: { total?: number; submitted?: number }[]; last_error?: string };
}

/** What one guest got. */
export interface AfkVisit {
  name?: string;
  message?: string;
  report_path?: string;
  report_error?: string;
  results?: { step?: string; ok?: boolean; message?: string; cleanup_skipped?: boolean }[];
}

/** What the game reports of its lobby. */
export interface AfkLobbyStatus extends Partial<Record<AfkFeature, boolean>> {
  enabled?: boolean;
  config?: AfkLobbyConfig;
  message?: string;
  god_mode_restore_pending?: boolean;
  loot_modes?: string[];
  shift_connected?: boolean;
  shift_running?: boolean;
  shift_background?: {
    state?: string;
    available?: boolean;
    command_error?: string;
    command_pending?: string;
    reason?: string;
  };
  /** A timed trial of serving several guests at once. */
  concurrency_pilot?: { phase?: string; remaining_seconds?: number };
  active_guests?: AfkGuest[];
  current?: AfkGuest | null;
  queued?: string[];
  session_joins?: number | null;
  lifetime_joins?: number | null;
  counter_error?: string;
  history?: AfkVisit[];
}

/** A list of item codes from whichever of its two forms a record has; undefined when it has neither. */
export function codeList(text: unknown, older: unknown): string | undefined {
  if (typeof text === 'string') return text;
  return Array.isArray(older) ? older.join('\n') : undefined;
}

/** A list of item codes with more at its end. Repeated codes stay. */
export function withCodes(list: string, codes: readonly string[]): string {
  return [list.trim(), ...codes].filter(Boolean).join('\n');
}

/** A reason not to start, and what the user is told. */
export type StartCheck = readonly [
  refused: (config: AfkLobbyConfig, lobby: AfkLobbyStatus) => unknown,
  message: string,
];

/** Why these settings can't start this game's lobby; empty when they can. */
export function firstRefusal(
  checks: readonly StartCheck[],
  config: AfkLobbyConfig,
  lobby: AfkLobbyStatus,
): string {
  return checks.find(([refused]) => refused(config, lobby))?.[1] ?? '';
}

/** Whether guests get a random part of the loot pool. */
export const drawsLoot = ({ loot, loot_mode }: AfkLobbyConfig) => loot === true && loot_mode === 'random70';

/** Whether the settings ask for a delivery size that this game can't keep to. */
export const lacksDeliverySize: StartCheck[0] = (config, lobby) =>
  drawsLoot(config) && config.random_count !== USUAL_DELIVERY && !lobby.random_count_supported;

/** Whether the game answered a command by asking for the password of large deliveries. */
export const wantsLootPassword = (reply: { password_required?: boolean; password_kind?: string }) =>
  reply.password_required === true && reply.password_kind === 'bulk_loot';

/** How many guests have joined, in the words of the page's language. */
export function joinCounts(
  lobby: AfkLobbyStatus,
  translate: (key: string, values?: Record<string, unknown>) => string,
): string {
  const { session_joins: session, lifetime_joins: lifetime, counter_error: error } = lobby;
  if (session === undefined || session === null) return 'Join counters require the updated SDK mod.';
  const counts = translate('counts', { session, lifetime: lifetime ?? translate('unavailable') });
  return error ? `${counts} · Lifetime count could not be saved: ${error}` : counts;
}
