import { once } from './once';
import { attribute, constant, type GameValueRecord, NO_TABLE, names } from './slot_rule';

/** Weights by part name. */
export type Weights = Readonly<Record<string, GameValueRecord>>;

const weight = (name: string, ...sources: GameValueRecord[]): GameValueRecord =>
  Object.assign({}, ...sources, attribute(`attr_weight_weapon_${name}`));

const weaponParts = (): Weights => ({
  part_barrel_licensed_hyp: weight('barrel_mod_hyp', NO_TABLE),
  part_barrel_licensed_jak: weight('barrel_mod_jak', NO_TABLE),
  part_barrel_licensed_ted: weight('barrel_mod_ted', constant(0.25), NO_TABLE),
  part_barrel_licensed_ted_combo: weight('barrel_mod_ted_combo', constant(0.25)),
  part_barrel_licensed_ted_mirv: weight('barrel_mod_ted_mirv', constant(0.25)),
  part_barrel_licensed_ted_shooting: weight('barrel_mod_ted_shooting', constant(0.25)),
  part_grip_04_hyp: weight('grip_hyp'),
  part_grip_05a_ted_legs: weight('grip_ted_legs'),
  part_grip_05b_ted_homing: weight('grip_ted_homing', NO_TABLE),
  part_grip_05c_ted_jav: weight('grip_ted_jav', NO_TABLE),
  part_mag_03_tor: weight('mag_tor', constant(0.4)),
  part_mag_04_cov: weight('mag_cov'),
  part_shield_ammo: weight('shield_absorb', NO_TABLE),
  part_shield_amp: weight('shield_amp', NO_TABLE),
  part_shield_default: weight('shield_default', NO_TABLE),
  part_shield_ricochet: weight('shield_reflect', NO_TABLE),
  part_underbarrel_01_beam: weight('underbarrel_default'),
  part_underbarrel_02_gauss: weight('underbarrel_default'),
  part_underbarrel_03_discharge: weight('underbarrel_default'),
  part_underbarrel_04_atlas: weight('underbarrel_atlas', constant(0.5)),
  part_underbarrel_04_atlas_ball: weight('underbarrel_atlas', constant(0.5)),
  part_underbarrel_05_ammoswitcher: weight('underbarrel_dad'),
  part_underbarrel_06_malswitch: weight('underbarrel_mal'),
  part_underbarrel_01_shrapnel: weight('underbarrel_default'),
  part_underbarrel_02_drunkrocket: weight('underbarrel_default'),
  part_underbarrel_03_gastrap: weight('underbarrel_default'),
  part_underbarrel_01_gravtrap: weight('underbarrel_default'),
  part_underbarrel_02_seeker: weight('underbarrel_default'),
  part_underbarrel_03_marked: weight('underbarrel_default'),
});

/** The places of a skill tree as row and column: its trunk, then its three branches. */
const skillPlaces = () => [
  ...names('', '1_1 1_2 1_3 1_4 1_5 2_1 2_3 2_5 3_1 3_2 3_3 3_4 3_5'),
  ...['left', 'mid', 'right'].flatMap((side) => names(`${side}_`, '4_1 4_3 5_1 5_2 5_3 6_1 6_3')),
];

const tierWeight = (tier: number) => attribute(`weight_classmod_tier_0${tier}`);

const skills = () =>
  ['blue', 'green', 'red'].flatMap((colour) =>
    skillPlaces().flatMap((place) =>
      [1, 2, 3, 4, 5].map((tier) => [`passive_${colour}_${place}_tier_${tier}`, tierWeight(tier)]),
    ),
  );

/** How likely the game rolls a part. */
export const partWeights = once(
  (): Weights => ({
    ...weaponParts(),
    ...Object.fromEntries(skills()),
    // So the game has it: beside the regular key, and of the fifth tier.
    passive_blue_2_3_tiers_1: tierWeight(5),
  }),
);
