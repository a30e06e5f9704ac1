/** Gameplay toggles that the farming lab switches on and off. */
const FARMING_FEATURES = [
  'infinite_ammo',
  'no_reload',
  'instant_reload',
  'no_recoil',
  'super_accuracy',
  'rapid_fire',
  'critical_hits',
  'god_mode',
  'skill_cooldown',
  'skill_duration',
  'grenade_cooldown',
  'glide_duration',
  'vendor_refresh',
  'legendary_roll',
] as const;

export type FarmingFeature = (typeof FARMING_FEATURES)[number];

const STEP_JOB_KINDS = ['mission', 'mission_objective', 'mission_practice', 'full_progress'] as const;
const STEP_JOB_VERBS = ['status', 'step', 'cancel', 'resume', 'recover', 'close'] as const;

/** Long work that a page drives forward, one step a request. */
export type StepJobKind = (typeof STEP_JOB_KINDS)[number];

/** What can be asked of every such job once it has started. */
export type StepJobVerb = (typeof STEP_JOB_VERBS)[number];

/** The commands that run UVH up to a tier, the lowest first. */
export const UVH_TIER_ACTIONS = ([1, 2, 3, 4, 5, 6, 7] as const).map(
  (tier) => `uvh_boost_tier_${tier}` as const,
);

/**
 * Whom a command reaches. The pages read from it how to send one:
 *
 * - `boost`: one player, whom it names in `target_player`. The boost scope sends it to several, one after another.
 * - `named`: one player, whom it names too, whatever the boost scope.
 * - `selected`: one player, but whomever the game selects at that moment, so the game has to select him first.
 * - `lobby`: nobody in particular, but the host, everybody, or whom its own fields say.
 *
 * The phone sends those with a question mark also while nobody is chosen there.
 */
type Reach = 'boost' | 'named' | 'named?' | 'selected' | 'selected?' | 'lobby';

const forLobby = <Id extends string>(ids: readonly Id[]) =>
  Object.fromEntries(ids.map((id) => [id, 'lobby'])) as Record<Id, 'lobby'>;

/** Every command that the game takes, and whom it reaches. The simulated game answers just these. */
export const GAME_ACTIONS = {
  // The party
  set_target_player: 'lobby',
  refresh_players: 'lobby',
  kick_player: 'selected?',
  // Levels, money and room
  max_currency: 'boost',
  max_eridium: 'boost',
  max_player_level: 'boost',
  max_spec_level: 'boost',
  max_sdu: 'boost',
  max_all: 'boost',
  give_currency: 'boost',
  set_level: 'boost',
  set_backpack_bank_selected: 'boost',
  set_backpack_bank_all: 'lobby',
  auto_inventory_sizes: 'lobby',
  devperk_0: 'selected',
  devperk_1: 'selected',
  devperk_2: 'selected',
  devperk_3: 'lobby',
  devperk_4: 'boost',
  devperk_5: 'selected',
  devperk_6: 'selected',
  devperk_7: 'selected',
  // Items by serial
  give_serial_local: 'lobby',
  give_serial_selected: 'named',
  give_serial_all: 'lobby',
  give_serial_nonhost: 'lobby',
  repeat_last_drop: 'named?',
  set_drop_player_lock: 'lobby',
  // What players carry
  read_inventory: 'named',
  read_equipped_serials: 'named',
  read_backpack_serials: 'named',
  chaos_drop_backpack: 'lobby',
  chaos_drop_backpack_targeted: 'selected?',
  chaos_empty_backpack: 'selected?',
  chaos_undo_empty_backpack: 'selected?',
  chaos_clear_empty_backpack_memory: 'lobby',
  // Effects that stay on, and the host's view
  cxp_toggle: 'lobby',
  instant_drops_toggle: 'lobby',
  instant_holds_toggle: 'lobby',
  third_person_toggle: 'lobby',
  fog_of_war_toggle: 'lobby',
  fog_of_war_on: 'lobby',
  fog_of_war_off: 'lobby',
  fog_of_war_clear: 'selected?',
  toggle_debug_cam: 'lobby',
  disable_debug_cam: 'lobby',
  debug_cam_set_speed: 'lobby',
  debug_cam_set_distance: 'lobby',
  debug_cam_copy_location: 'lobby',
  teleport_debug_cam: 'lobby',
  debug_cam_to_target: 'selected?',
  dev_spawner_set_anchor: 'lobby',
  // Chests, vendors, pranks and difficulty
  open_golden_chest: 'lobby',
  close_golden_chest: 'lobby',
  spawn_golden_chest: 'lobby',
  open_bank: 'lobby',
  open_firmware_transfer: 'lobby',
  rewards_open_everyone: 'lobby',
  reset_skills: 'lobby',
  reset_gravity_default: 'lobby',
  party_reveal_start: 'lobby',
  party_reveal_abort: 'lobby',
  load_character_late_join: 'selected?',
  select_character_late_join: 'selected?',
  clear_external_log: 'lobby',
  chaos_launch: 'selected?',
  chaos_kill: 'selected?',
  chaos_ffyl: 'selected?',
  chaos_invert_look: 'selected?',
  chaos_lock_look: 'selected?',
  chaos_lock_move: 'selected?',
  chaos_lock_both: 'selected?',
  chaos_unlock: 'selected?',
  shiny_selected: 'boost',
  shiny_all: 'lobby',
  shiny_nonhost: 'lobby',
  spawn_black_market: 'lobby',
  black_market_status: 'lobby',
  black_market_clear_cooldown: 'lobby',
  mayhem_boost: 'selected?',
  uvh_boost_all: 'lobby',
  uvh_boost_status: 'lobby',
  uvh_boost_cancel: 'lobby',
  uvh_boost_resume: 'lobby',
  ...forLobby(UVH_TIER_ACTIONS),
  // Loot
  rarity_reset: 'lobby',
  rarity_only_legendary: 'lobby',
  rarity_only_pearlescent: 'lobby',
  rarity_apply: 'lobby',
  drop_rate_on: 'lobby',
  drop_rate_off: 'lobby',
  spawn_itempool: 'named?',
  drop_all_shinies: 'lobby',
  movement_pull_ground_loot: 'lobby',
  movement_hide_ground_loot: 'lobby',
  movement_delete_ground_items: 'lobby',
  // Gameplay toggles
  farming_lab: 'lobby',
  farming_all_off: 'lobby',
  ...forLobby(
    FARMING_FEATURES.flatMap((feature) => [`farming_${feature}_on`, `farming_${feature}_off`] as const),
  ),
  // Movement. Where the desktop tools send a scope along, that decides.
  movement_apply_all: 'named',
  movement_reset_all: 'selected?',
  movement_preset_fast: 'selected?',
  movement_preset_veryfast: 'selected?',
  movement_preset_moon: 'selected?',
  movement_preset_wallwalk: 'selected?',
  movement_preset_fastglide: 'selected?',
  movement_players_only: 'lobby',
  movement_toggle_no_target: 'lobby',
  movement_toggle_noclip: 'lobby',
  movement_toggle_force_fly: 'lobby',
  movement_super_dash_toggle: 'lobby',
  movement_kestu_super_dash_toggle: 'lobby',
  movement_zero_vault: 'lobby',
  movement_super_dash: 'lobby',
  movement_kestu_super_dash: 'lobby',
  movement_apply_fly_speed: 'lobby',
  movement_set_time: 'lobby',
  movement_reset_time: 'lobby',
  movement_infinite_jump_toggle: 'lobby',
  movement_infinite_jump_all_on: 'lobby',
  movement_infinite_jump_all_off: 'lobby',
  movement_infinite_jump_selected_on: 'named',
  movement_infinite_jump_selected_off: 'named',
  movement_infinite_jump_toggle_selected: 'named',
  movement_teleport_to_slot: 'named',
  movement_teleport_selected_to_me: 'selected?',
  movement_teleport_me_to_selected: 'selected?',
  movement_teleport_all_to_me: 'lobby',
  // Places
  location_bookmark_list: 'lobby',
  location_bookmark_save: 'lobby',
  location_bookmark_go: 'lobby',
  location_bookmark_delete: 'lobby',
  travel_to_map: 'named?',
  travel_to_station: 'named?',
  // Combat and vehicles
  combat_tuning_apply: 'lobby',
  combat_tuning_reapply: 'lobby',
  combat_tuning_reset: 'lobby',
  vehicle_catalog: 'lobby',
  vehicle_preset_apply: 'lobby',
  vehicle_spawn: 'lobby',
  // Long runs over challenges and item pools
  challenge_catalog_list: 'lobby',
  complete_challenges: 'lobby',
  complete_challenges_all: 'lobby',
  complete_challenges_status: 'lobby',
  complete_challenges_cancel: 'lobby',
  spawn_itempool_all: 'lobby',
  spawn_itempool_cancel: 'lobby',
  // Spawned actors
  dev_spawner_spawnai: 'lobby',
  dev_spawner_spawn: 'lobby',
  dev_spawner_lostloot: 'lobby',
  dev_spawner_barrel_logo: 'lobby',
  dev_spawner_targets: 'lobby',
  dev_spawner_probeai: 'lobby',
  dev_spawner_cache: 'lobby',
  dev_spawner_cache_status: 'lobby',
  dev_spawner_spawnerdiag: 'lobby',
  dev_spawner_activate_last: 'lobby',
  dev_spawner_scriptdump: 'lobby',
  dev_spawner_logo_options: 'lobby',
  dev_spawner_anchor_info: 'lobby',
  dev_spawner_status: 'lobby',
  dev_spawner_set_aggro: 'lobby',
  dev_spawner_reaggro: 'lobby',
  dev_spawner_clear: 'lobby',
  // Waves of enemies
  hoard_set_plan: 'lobby',
  hoard_harvest: 'lobby',
  hoard_start: 'lobby',
  hoard_stop: 'lobby',
  hoard_clear: 'lobby',
  hoard_status: 'lobby',
  // Missions
  mission_preview: 'lobby',
  mission_start: 'lobby',
  mission_dlc_status: 'lobby',
  mission_objective_preview: 'lobby',
  mission_objective_complete: 'lobby',
  mission_objective_replay: 'lobby',
  mission_practice_preview: 'lobby',
  mission_practice_start: 'lobby',
  full_progress_preview: 'lobby',
  full_progress_start: 'lobby',
  // Only switches the skipping of dialogue, whatever its name.
  quick_menu_action: 'lobby',
  ...forLobby(STEP_JOB_KINDS.flatMap((kind) => STEP_JOB_VERBS.map((verb) => `${kind}_${verb}` as const))),
  // The AFK lobby
  afk_lobby_start: 'lobby',
  afk_config_upload: 'lobby',
  afk_lobby_start_uploaded: 'lobby',
  afk_lobby_stop: 'lobby',
  shift_overlay_control: 'lobby',
  // The menu inside the game
  quick_menu_assign_slot: 'lobby',
  quick_menu_clear_page: 'lobby',
  quick_menu_set_layout: 'lobby',
} as const satisfies Record<string, Reach>;

export type ActionId = keyof typeof GAME_ACTIONS;

/** A command that is meant for no particular player. */
export type LobbyAction = {
  [Id in ActionId]: (typeof GAME_ACTIONS)[Id] extends 'lobby' ? Id : never;
}[ActionId];

/** The commands that reach somebody in one of these ways. */
export const actionsFor = (...ways: Reach[]): ReadonlySet<ActionId> =>
  new Set((Object.keys(GAME_ACTIONS) as ActionId[]).filter((action) => ways.includes(GAME_ACTIONS[action])));

/**
 * Commands that reach the player whom they name, whoever the game selects by then. Others may carry a name too, but are
 * sent only while the game selects that player.
 */
export const REACHES_TARGET = actionsFor('boost', 'named', 'named?');
