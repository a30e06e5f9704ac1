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

/** The game's own cheats, by their number. */
const DEV_PERKS = [0, 1, 2, 3, 4, 5, 6, 7] as const;

/** Every command that the game takes. The simulated game answers just these. */
export const ACTION_IDS = [
  // The party
  'set_target_player',
  'refresh_players',
  'kick_player',
  // Levels, money and room
  'max_currency',
  'max_eridium',
  'max_player_level',
  'max_spec_level',
  'max_sdu',
  'max_all',
  'give_currency',
  'set_level',
  'set_backpack_bank_selected',
  'set_backpack_bank_all',
  'auto_inventory_sizes',
  ...DEV_PERKS.map((perk) => `devperk_${perk}` as const),
  // Items by serial
  'give_serial_local',
  'give_serial_selected',
  'give_serial_all',
  'give_serial_nonhost',
  'repeat_last_drop',
  'set_drop_player_lock',
  // What players carry
  'read_inventory',
  'read_equipped_serials',
  'read_backpack_serials',
  'chaos_drop_backpack',
  'chaos_drop_backpack_targeted',
  'chaos_empty_backpack',
  'chaos_undo_empty_backpack',
  'chaos_clear_empty_backpack_memory',
  // Effects that stay on, and the host's view
  'cxp_toggle',
  'instant_drops_toggle',
  'instant_holds_toggle',
  'third_person_toggle',
  'fog_of_war_toggle',
  'fog_of_war_on',
  'fog_of_war_off',
  'fog_of_war_clear',
  'toggle_debug_cam',
  'disable_debug_cam',
  'debug_cam_set_speed',
  'debug_cam_set_distance',
  'debug_cam_copy_location',
  'teleport_debug_cam',
  'debug_cam_to_target',
  'dev_spawner_set_anchor',
  // Chests, vendors, pranks and difficulty
  'open_golden_chest',
  'close_golden_chest',
  'spawn_golden_chest',
  'open_bank',
  'open_firmware_transfer',
  'rewards_open_everyone',
  'reset_skills',
  'reset_gravity_default',
  'party_reveal_start',
  'party_reveal_abort',
  'load_character_late_join',
  'select_character_late_join',
  'clear_external_log',
  'chaos_launch',
  'chaos_kill',
  'chaos_ffyl',
  'chaos_invert_look',
  'chaos_lock_look',
  'chaos_lock_move',
  'chaos_lock_both',
  'chaos_unlock',
  'shiny_selected',
  'shiny_all',
  'shiny_nonhost',
  'spawn_black_market',
  'black_market_status',
  'black_market_clear_cooldown',
  'mayhem_boost',
  'uvh_boost_all',
  'uvh_boost_status',
  'uvh_boost_cancel',
  'uvh_boost_resume',
  ...UVH_TIER_ACTIONS,
  // Loot
  'rarity_reset',
  'rarity_only_legendary',
  'rarity_only_pearlescent',
  'rarity_apply',
  'drop_rate_on',
  'drop_rate_off',
  'spawn_itempool',
  'drop_all_shinies',
  'movement_pull_ground_loot',
  'movement_hide_ground_loot',
  'movement_delete_ground_items',
  // Gameplay toggles
  'farming_lab',
  'farming_all_off',
  ...FARMING_FEATURES.flatMap((feature) => [`farming_${feature}_on`, `farming_${feature}_off`] as const),
  // Movement
  'movement_apply_all',
  'movement_reset_all',
  'movement_preset_fast',
  'movement_preset_veryfast',
  'movement_preset_moon',
  'movement_preset_wallwalk',
  'movement_preset_fastglide',
  'movement_players_only',
  'movement_toggle_no_target',
  'movement_toggle_noclip',
  'movement_toggle_force_fly',
  'movement_super_dash_toggle',
  'movement_kestu_super_dash_toggle',
  'movement_zero_vault',
  'movement_super_dash',
  'movement_kestu_super_dash',
  'movement_apply_fly_speed',
  'movement_set_time',
  'movement_reset_time',
  'movement_infinite_jump_toggle',
  'movement_infinite_jump_all_on',
  'movement_infinite_jump_all_off',
  'movement_infinite_jump_selected_on',
  'movement_infinite_jump_selected_off',
  'movement_infinite_jump_toggle_selected',
  'movement_teleport_to_slot',
  'movement_teleport_selected_to_me',
  'movement_teleport_me_to_selected',
  'movement_teleport_all_to_me',
  // Places
  'location_bookmark_list',
  'location_bookmark_save',
  'location_bookmark_go',
  'location_bookmark_delete',
  'travel_to_map',
  'travel_to_station',
  // Combat and vehicles
  'combat_tuning_apply',
  'combat_tuning_reapply',
  'combat_tuning_reset',
  'vehicle_catalog',
  'vehicle_preset_apply',
  'vehicle_spawn',
  // Long runs over challenges and item pools
  'challenge_catalog_list',
  'complete_challenges',
  'complete_challenges_all',
  'complete_challenges_status',
  'complete_challenges_cancel',
  'spawn_itempool_all',
  'spawn_itempool_cancel',
  // Spawned actors
  'dev_spawner_spawnai',
  'dev_spawner_spawn',
  'dev_spawner_lostloot',
  'dev_spawner_barrel_logo',
  'dev_spawner_targets',
  'dev_spawner_probeai',
  'dev_spawner_cache',
  'dev_spawner_cache_status',
  'dev_spawner_spawnerdiag',
  'dev_spawner_activate_last',
  'dev_spawner_scriptdump',
  'dev_spawner_logo_options',
  'dev_spawner_anchor_info',
  'dev_spawner_status',
  'dev_spawner_set_aggro',
  'dev_spawner_reaggro',
  'dev_spawner_clear',
  // Waves of enemies
  'hoard_set_plan',
  'hoard_harvest',
  'hoard_start',
  'hoard_stop',
  'hoard_clear',
  'hoard_status',
  // Missions
  'mission_preview',
  'mission_start',
  'mission_dlc_status',
  'mission_objective_preview',
  'mission_objective_complete',
  'mission_objective_replay',
  'mission_practice_preview',
  'mission_practice_start',
  'full_progress_preview',
  'full_progress_start',
  'quick_menu_action',
  ...STEP_JOB_KINDS.flatMap((kind) => STEP_JOB_VERBS.map((verb) => `${kind}_${verb}` as const)),
  // The AFK lobby
  'afk_lobby_start',
  'afk_config_upload',
  'afk_lobby_start_uploaded',
  'afk_lobby_stop',
  'shift_overlay_control',
  // The menu inside the game
  'quick_menu_assign_slot',
  'quick_menu_clear_page',
  'quick_menu_set_layout',
] as const;

export type ActionId = (typeof ACTION_IDS)[number];

/** Commands for one player that the pages send with his name, in `target_player`. */
export const PLAYER_ACTIONS = [
  'max_all',
  'max_currency',
  'max_eridium',
  'max_player_level',
  'max_spec_level',
  'max_sdu',
  'give_currency',
  'set_level',
  'set_backpack_bank_selected',
  'shiny_selected',
  'give_serial_selected',
  'movement_apply_all',
  'movement_infinite_jump_selected_on',
  'movement_infinite_jump_selected_off',
  'movement_infinite_jump_toggle_selected',
  'movement_teleport_to_slot',
  'read_inventory',
  'read_equipped_serials',
  'read_backpack_serials',
] as const satisfies readonly ActionId[];

/**
 * Commands that reach the player whom their `target_player` names, whoever the game selects by then. Others may carry
 * the field too, but the game may go by its selection: they are sent only while it selects the player they are for.
 */
export const REACHES_TARGET: ReadonlySet<ActionId> = new Set<ActionId>([
  ...PLAYER_ACTIONS,
  'devperk_4',
  'travel_to_map',
  'travel_to_station',
  'spawn_itempool',
]);
