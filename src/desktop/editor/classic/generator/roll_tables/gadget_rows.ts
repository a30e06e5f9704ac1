/** The compositions of everything that is no weapon. Names are spelled as the game spells them, slips included. */
import {
  attribute,
  byRarity,
  CLOSED,
  type Compositions,
  constant,
  names,
  optional,
  type PartSelectionEntry,
  RARITIES,
  slot,
  standIns,
  withChance,
} from './slot_rule';

const MAKERS = ['ATL', 'BOR', 'COV', 'DAD', 'HYP', 'JAK', 'MAL', 'ORD', 'TED', 'TOR', 'VLA'];
const BODIES = names('Part_Body_', '01_Common 02_Uncommon 03_Rare 04_Epic 05_Legendary');

const closed = (...slots: string[]) => Object.fromEntries(slots.map((name) => [name, CLOSED]));

const firmwareOf = (grade: number) =>
  withChance(optional(), attribute(`firmware_weight_0${grade + 1}_${RARITIES[grade]}`));

const enhancementGrades = () =>
  BODIES.map((body, grade) => ({
    body: optional(body),
    ...(RARITIES[grade] === 'legendary' && { core_augment: slot(2, 2) }),
    firmware: firmwareOf(grade),
  }));

const enhancements = (): Compositions => ({
  ...Object.assign({}, ...MAKERS.map((maker) => byRarity(`${maker}_Enhancement`, enhancementGrades()))),
  VLA_Enhancement_rare: {
    body: optional('Part_Body_04_Epic'),
    firmware: firmwareOf(RARITIES.indexOf('rare')),
  },
});

const uniqueAugment = (name: string) => ({ primary_augment: optional(`part_augment_unique_${name}`) });

const repairKits = (): Compositions => ({
  BOR_REPAIR_KIT_legendary: {
    ...uniqueAugment('augmenter'),
    secondary_augment: optional(
      ...names('part_aug_ele_splat_', 'fire shock corrosive cryo radiation'),
      ...names('part_aug_ele_nova_', 'Fire Shock Corrosive Cryo Radiaion'),
      ...names('part_aug_ele_immunity_', 'fire shock corrosive cryo radiation'),
      'part_aug_d_Lifesteal_sec',
      'part_aug_D_Dmg_Reduction_On_Use_sec',
      ...names('part_aug_u_', 'move_speed askill_cooldown gadget_cooldown AllDmg', '_on_use_sec'),
      ...names('part_aug_o_', 'melee_boost fire_rate reload_speed elemental_dmg SplashDmg', '_on_use_sec'),
    ),
  },
  dad_repair_kit_legendary: uniqueAugment('pacemaker'),
  ...byRarity('mal_repair_kit', [
    {},
    { curative: slot(2, 2) },
    { curative: slot(2, 2) },
    { curative: slot(3, 3) },
    uniqueAugment('BloodAnalyzer'),
  ]),
  ted_repair_kit_legendary: uniqueAugment('KillSpring'),
  tor_repair_kit_legendary: uniqueAugment('ShinyWarPaint'),
  vla_repair_kit_legendary: uniqueAugment('AdrenalinePump'),
});

const terminals = (): Compositions => ({
  DAD_TERMINAL_COMBAT_legendary: { active_augment: optional('part_hot_off_the_press') },
  JAK_TERMINAL_COMBAT_legendary: { active_augment: optional('part_me_layhem') },
  MAL_TERMINAL_HEALING_legendary: { active_augment: optional('part_active_shield_stabilizer') },
  ORD_TERMINAL_HEALING_legendary: {
    active_augment: withChance(optional('part_active_bogo', 'part_active_healer_on_the_go')),
  },
  TED_TERMINAL_BARRIER_legendary: { active_augment: optional('part_active_sit_rep') },
  TOR_TERMINAL_COMBAT_legendary: { active_augment: optional('part_nova_bomb_active') },
});

const PLAIN_GRENADE = closed('Payload', 'payload_augment', 'stat_augment');

const orderShieldPerks = (suffix: string) =>
  optional(
    ...names('part_eng_', 'vagabond berserker trigger_happy fleeting brimming amp', suffix),
    ...names('part_unv_', 'utility pinpoint spike resistant absorb adaptive capacity reflect', suffix),
  );

const makersGadgets = (): Compositions => ({
  borg_grenade_gadget_common: PLAIN_GRENADE,
  borg_grenade_gadget_legendary: { payload: withChance(optional('part_payload_unique_buoy')) },
  jak_grenade_gadget_legendary: {
    payload: withChance(optional('part_spinning_blade')),
    payload_augment: withChance(optional('part_07_damage_amp_02_suppressor')),
    stat_augment: optional('part_stat_05_jak_oversized'),
  },
  mal_grenade_gadget_common: PLAIN_GRENADE,
  mal_shield_legendary: {
    unique: optional('part_unique_supernova'),
    primary_augment: optional(
      ...names('part_eng_', 'vagabond berserker siphon fleeting brimming amp', '_primary'),
      ...names('part_eng_', 'recharge_rate recharge_delay trigger_happy', '_primary'),
    ),
    secondary_augment: CLOSED,
  },
  ord_shield_legendary: {
    unique: optional('part_unique_cindershelly'),
    primary_augment: orderShieldPerks('_primary'),
    secondary_augment: orderShieldPerks('_secondary'),
  },
  ord_turret_gadget_legendary: { turret_weapon: optional('part_unique_beam_anchor') },
});

const EXTRAS = { firmware: optional(), endgame: optional() };

const grenadeGrades = () =>
  [
    closed('Element', 'Payload', 'payload_augment', 'stat_augment'),
    closed('payload', 'payload_augment'),
    closed('payload_augment'),
    {},
    {},
  ].map((slots, grade) => ({ ...slots, firmware: firmwareOf(grade) }));

const genericGadgets = (): Compositions => ({
  ...byRarity('grenade_gadget', grenadeGrades()),
  ...byRarity('Terminal_Gadget', [
    { ...closed('primary_augment', 'secondary_augment', 'active_augment'), ...EXTRAS, enemy_augment: CLOSED },
    { ...closed('primary_augment', 'secondary_augment', 'enemy_augment', 'active_augment'), ...EXTRAS },
    { ...closed('secondary_augment', 'active_augment'), ...EXTRAS },
    { enemy_augment: slot(2, 2), active_augment: CLOSED, ...EXTRAS },
    { enemy_augment: optional(), active_augment: optional(), ...EXTRAS },
  ]),
  ...byRarity('turret_gadget', [
    { ...closed('Element', 'primary_augment', 'secondary_augment'), ...EXTRAS },
    { ...closed('primary_augment', 'secondary_augment'), ...EXTRAS },
    { secondary_augment: CLOSED, ...EXTRAS },
    EXTRAS,
    EXTRAS,
  ]),
});

function turretWeapon(pierce: string, underbarrel?: string, chance = {}): PartSelectionEntry {
  return {
    secondary_augment: withChance(optional(pierce), { ...constant(0), ...attribute('gadget_turret_pierce') }),
    underbarrel: withChance(
      underbarrel ? optional(`Part_TurretWeapon_${underbarrel}_Underbarrel`) : optional(),
      {
        ...chance,
        ...attribute('gadget_turret_second_barrel'),
      },
    ),
  };
}

const turretWeapons = (): Compositions => ({
  turret_weapon_basic_common: turretWeapon('turret_weapon_augment_basic_pierce'),
  turret_weapon_beam_common: turretWeapon('Part_TurretWeapon_Beam_Pierce', 'Beam'),
  turret_weapon_chaingun_common: turretWeapon('Part_TurretWeapon_Chaingun_Pierce', 'Chaingun'),
  turret_weapon_longrifle_common: turretWeapon('Part_TurretWeapon_LongRifle_Pierce', 'Longrifle'),
  turret_weapon_rocketlauncher_common: turretWeapon('Part_TurretWeapon_RL_Pierce', 'RL', constant(0)),
  turret_weapon_shotgun_common: turretWeapon('Part_TurretWeapon_Shotgun_Pierce', 'SG'),
});

const CLASS_MOD = {
  class_mod_body: optional(...names('leg_body_', '01 02 03 04 05 06')),
  stat_group1: optional(...standIns(6, [], 'stat_')),
};

const classMods = (): Compositions => ({
  classmod_dark_siren_legendary: { ...CLASS_MOD, passive_points: slot(6, 6) },
  classmod_exo_soldier_legendary: CLASS_MOD,
  classmod_gravitar_legendary: CLASS_MOD,
  classmod_paladin_legendary: CLASS_MOD,
});

/** By maker or kind, and rarity. */
export const gadgetRows = (): Compositions => ({
  ...enhancements(),
  ...repairKits(),
  ...terminals(),
  ...makersGadgets(),
  ...genericGadgets(),
  ...turretWeapons(),
  ...classMods(),
});
