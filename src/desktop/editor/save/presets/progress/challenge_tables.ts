/** The goals of the game's challenges, by the counters that a save keeps of them. */
import { allAt, type Counters } from './counters';

/** The missions of each rank of the Ultimate Vault Hunter Mode, by their letters. */
const UVH_MISSIONS = ['abc', 'abcd', 'abcd', 'abcd', 'abc', 'abc'];

/** The counters of the first so many ranks: all their missions, then their final challenges. */
export function uvhChallenges(ranks = UVH_MISSIONS.length): Counters {
  const reached = UVH_MISSIONS.slice(0, ranks);
  return allAt(1, [
    ...reached.flatMap((letters, at) => [...letters].map((letter) => `mission_uvh_${at + 1}${letter}`)),
    ...reached.map((_, at) => `uvh_${at + 1}_finalchallenge`),
  ]);
}

/** Where each class keeps its counters, its skill trees, and the level that it must reach. */
export const CLASS_CHALLENGES = [
  ['stats.challenge.siren_', ['death', 'demonology', 'duplicate'], 50],
  ['stats.challenge.exo_', ['autolock', 'buster', 'heavyarms'], 50],
  ['stats.challenge.gravitar_', ['exodus', 'stasis', 'terminal'], 50],
  ['stats.challenge.paladin_', ['cybernetics', 'vengeance', 'weaponmaster'], 50],
  ['stats.cowbell_challenges.characters.robodealer_', ['cleromancy', 'crossfire', 'sleightofhand'], 50],
  ['stats.harmonica_challenges.dlc2_characters.corpohacker_', ['contagion', 'manifestation', 'vpn'], 60],
] as const;

/** These count among the achievements. */
export const WORLD: Counters = {
  '10_worldevents_colosseum': 1,
  '11_worldevents_airship': 1,
  '12_worldevents_meteor': 1,
  '24_missions_side': 98,
};

export const COMBAT: Counters = {
  general_kill_enemies: 8000,
  general_kill_badass: 500,
  general_kill_crit: 2000,
  repkit_uses: 500,
  general_kill_melee: 2000,
  general_kill_groundpound: 200,
  general_kill_sliding: 1500,
  general_kill_dashing: 1000,
  general_kill_airborne: 1000,
  repkit_lifesteal: 900000,
  revivepartner: 200,
  secondwind: 200,
  secondwindbadassboss: 60,
};

export const ENEMIES: Counters = {
  killenemyarmy_bandits: 5000,
  killenemytype_psycho: 1500,
  killenemytype_guntoter: 1250,
  killenemytype_splice: 750,
  killenemytype_meathead: 300,
  killenemytype_phalanx: 250,
  killenemyarmy_creatures: 4500,
  killenemytype_cat: 1500,
  killenemytype_bat: 500,
  killenemytype_beast: 750,
  killenemytype_creep: 750,
  killenemytype_pangolin: 750,
  killenemytype_thresher: 750,
  killenemyarmy_order: 4000,
  killenemytype_grunt: 1500,
  killenemytype_soldier: 1500,
  killenemytype_striker: 1500,
  killenemytype_drone: 350,
  killenemytype_leader: 750,
  killenemytype_brute: 600,
  general_kill_corrupted: 200,
};

export const LOOT: Counters = {
  loot_anylootable: 2500,
  loot_redchest: 250,
  getcash: 3000000,
  geteridium: 10000,
  loot_whites: 200,
  loot_greens: 200,
  loot_blues: 150,
  loot_purples: 75,
  loot_legendaries: 25,
  loot_weapons: 500,
  loot_gadgets: 200,
  loot_shields: 200,
  loot_repkits: 200,
  loot_classmods: 200,
  loot_enhancements: 200,
};

export const ECONOMY: Counters = {
  economy_maxheld_cash: 1,
  economy_maxheld_morecash: 1,
  economy_upgrade_inventory: 1,
  economy_upgrade_inventory_all: 1,
  economy_sellloot: 500,
  economy_firmware_set: 1,
};

export const ELEMENTAL: Counters = {
  kill_elemental_fire: 2500,
  kill_elemental_shock: 2000,
  kill_elemental_corrosive: 1600,
  kill_elemental_radiation: 2500,
  kill_elemental_cryo: 1000,
  kill_2_status: 5,
};

export const WEAPON: Counters = {
  pistol_kill: 2000,
  pistol_kill_secondwind: 75,
  pistol_hit_crit: 5000,
  pistol_kill_crit: 750,
  pistol_kill_scoped: 750,
  pistol_kill_gliding: 400,
  smg_kill: 2000,
  smg_kill_secondwind: 75,
  smg_hit_crit: 10000,
  smg_kill_crit: 1000,
  smg_kill_dashing: 1500,
  smg_kill_sliding: 750,
  assault_kill: 2500,
  assault_kill_secondwind: 75,
  assault_hit_crit: 7500,
  assault_kill_crit: 1000,
  assault_kill_scoped: 1500,
  assault_kill_crouched: 500,
  shotgun_kill: 2000,
  shotgun_kill_secondwind: 75,
  shotgun_hit_crit: 5000,
  shotgun_kill_crit: 750,
  shotgun_kill_sliding: 1000,
  shotgun_kill_dashing: 1000,
  shotgun_kill_close: 1500,
  shotgun_kill_distant: 600,
  shotgun_bigshot: 1,
  sniper_kill: 2000,
  sniper_kill_secondwind: 75,
  sniper_hit_crit: 4500,
  sniper_kill_crit: 750,
  sniper_kill_distant: 1000,
  sniper_kill_oneshot: 150,
  sniper_kill_unaware: 300,
  sniper_kill_unscoped: 200,
  sniper_bigshot: 1,
};

export const EQUIPMENT: Counters = {
  killenemy_grenade: 1000,
  killenemy_grenade_multikill: 300,
  killenemy_grenade_mirv: 400,
  killenemy_grenade_artillery: 450,
  killenemy_grenade_lingering: 300,
  killenemy_grenade_singularity: 500,
  killenemy_grenade_amp: 300,
  shield_take_damage: 2000000,
  shield_kills: 750,
  shield_pickup_boosters: 1000,
  shield_pickup_shards: 1000,
  shield_kills_nova: 200,
  shield_kills_reflect: 200,
  shield_absorb_ammo: 5000,
  shield_kills_amp: 500,
  killenemy_heavy_vladof: 250,
  killenemy_heavy_vladof_multikill: 100,
  killenemy_heavy_maliwan: 350,
  killenemy_heavy_maliwan_bigshot: 1,
  killenemy_heavy_torgue: 300,
  killenemy_heavy_torgue_directhit: 100,
  killenemy_heavy_borg: 400,
  killenemy_heavy_borg_multikill: 100,
  repkit_healself: 400000,
  repkit_kills: 250,
  repkit_healothers: 400000,
};

export const MANUFACTURER: Counters = {
  manufacturer_jakobs_kills: 2000,
  manufacturer_jakobs_underbarrel_kills: 175,
  manufacturer_jakobs_ricochetkills: 150,
  manufacturer_jakobs_oneshot: 500,
  manufacturer_jakobs_quickdraw: 350,
  manufacturer_jakobs_grenadecrits: 400,
  manufacturer_daedalus_kills: 2000,
  manufacturer_daedalus_underbarrel_kills: 150,
  manufacturer_daedalus_multiloader_pistol: 500,
  manufacturer_daedalus_multiloader_smg: 750,
  manufacturer_daedalus_multiloader_assault: 600,
  manufacturer_daedalus_multiloader_shotgun: 400,
  manufacturer_daedalus_multiloader_sniper: 400,
  manufacturer_vladof_kills: 2000,
  manufacturer_vladof_extrabarrel: 750,
  manufacturer_vladof_explosive_underbarrel: 175,
  manufacturer_vladof_bipod: 750,
  manufacturer_vladof_shotgun_underbarrel: 150,
  manufacturer_maliwan_kills: 2000,
  manufacturer_maliwan_underbarrel_kills: 175,
  manufacturer_maliwan_status_fire: 750,
  manufacturer_maliwan_status_shock: 750,
  manufacturer_maliwan_status_corrosive: 400,
  manufacturer_maliwan_status_radiation: 400,
  manufacturer_maliwan_status_cryo: 750,
  manufacturer_tediore_kills: 1500,
  manufacturer_tediore_underbarrel_kills: 150,
  manufacturer_tediore_emptyreload_kills: 750,
  manufacturer_tediore_fullreload_kills: 600,
  manufacturer_tediore_comboreload_kills: 200,
  manufacturer_tediore_turret_kills: 500,
  manufacturer_torgue_kills: 1300,
  manufacturer_torgue_underbarrel_kills: 125,
  manufacturer_torgue_splash_kills: 600,
  manufacturer_torgue_sticky_kills: 750,
  manufacturer_torgue_impact_kills: 750,
  manufacturer_torgue_grenade_kills: 400,
  manufacturer_borg_kills: 1300,
  manufacturer_borg_underbarrel_kills: 125,
  manufacturer_borg_criticalhits: 1500,
  manufacturer_borg_multikills: 450,
  manufacturer_order_kills: 1500,
  manufacturer_order_underbarrel_kills: 125,
  manufacturer_order_halfcharge_kills: 600,
  manufacturer_order_fullcharge_kills: 750,
  manufacturer_order_oneshot_kills: 500,
  manufacturer_order_killorder: 750,
};

export const LICENSED_PARTS: Counters = {
  spareparts_atlas_tracker_pucks: 350,
  spareparts_atlas_tracker_grenades: 600,
  spareparts_cov_overheated: 250,
  spareparts_cov_not_overheated: 600,
  spareparts_hyperion_amp_shield: 150,
  spareparts_hyperion_absorb_ammo: 3000,
  spareparts_hyperion_reflect_shield: 100,
};

const SHINY_GEAR = `
  anarchy asher atlien ballista beegun bloodstarved bod bonnieclyde boomslang bugbear bully chuck
  coldshoulder commbd complex_root convergence crowdsourced dividedfocus dualdamage finnty fisheye gmr
  goalkeeper goldengod goremaster heartgun heavyturret hellfire hellwalker kaleidosplode kaoson katagawa
  kickballer kingsgambit leadballoon linebacker lucian lumberjack luty noisycricket ohmigot om onslaught
  phantom_flame plasmacoil potatothrower prince queensrest quickdraw rainbowvomit rangefinder roach
  rocketreload rowan rubysgrasp seventh_sense sideshow slugger star_helix stopgap stray sweet_embrace
  symmetry tkswave truck vamoose wf wombocombo zipgun`;

/** The gear that has been found with its Phosphene skin. */
export const PHOSPHENE: Counters = {
  base: allAt(
    1,
    SHINY_GEAR.trim()
      .split(/\s+/)
      .map((gear) => `shiny_${gear}`),
  ),
};
