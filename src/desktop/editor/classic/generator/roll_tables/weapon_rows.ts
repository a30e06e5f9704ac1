/**
 * The compositions of weapons. Slots, bounds, the length of each list and the legendary barrels are the game's.
 * So are all names of Vladof's rows, `BOR_SM_legendary`, `JAK_PS_common` and `TOR_HW_legendary`;
 * the other rows are filled with parts that fit the slot.
 */
import {
  byRarity,
  CLOSED,
  type Compositions,
  constant,
  NO_TABLE,
  names,
  optional,
  type PartSelectionEntry,
  type PartSlotRule,
  slot,
  withChance,
} from './slot_rule';

const oneOf = (prefix: string) => (stems: string) => optional(...names(prefix, stems));
const barrels = oneOf('part_barrel_');
const uniqueBarrels = oneOf('part_unique_barrel_');
const magazines = oneOf('part_mag_');
const scopes = oneOf('part_scope_');
const scopeAccessories = oneOf('part_scope_acc_');
const grips = oneOf('part_grip_');
const foregrips = oneOf('part_foregrip_');
const underbarrels = oneOf('part_underbarrel_');
const bodyMagazines = oneOf('part_body_mag_');
const bodyParts = (stems: string) => names('part_body_', stems);
const barrelParts = (stems: string) => names('part_barrel_', stems);

const BODY = optional('part_body');
const FIRE = optional('part_fire');
const SECOND_ELEMENT = optional('part_secondary_elem_fire_shock');
const FOUR_MAGAZINES = magazines('01 02 03_tor 04_cov');
const EIGHT_FOREGRIPS = optional(
  ...names('part_foregrip_', '01 02 03'),
  ...names('part_underbarrel_', '01_beam 02_gauss 04_atlas 05_ammoswitcher 06_malswitch'),
);
const PLAIN_HOLD = { grip: grips('01'), foregrip: foregrips('01') };

const withZeroChances = (entry: PartSelectionEntry): PartSelectionEntry =>
  Object.fromEntries(Object.entries(entry).map(([name, rule]) => [name, withChance(rule)]));

const RARELY = { ...constant(0.25), ...NO_TABLE };
const OFTEN = { ...constant(0.75), ...NO_TABLE };

/** Vladof's weapons gain underbarrel accessories with their rarity; `most` caps that for a kind. */
function vladof(root: string, most: number, common: PartSlotRule = CLOSED, legendary = {}): Compositions {
  const upTo = (count: number) => slot(0, Math.min(count, most));
  return byRarity(root, [
    { underbarrel_acc: common },
    { underbarrel_acc: withChance(upTo(1), RARELY) },
    { underbarrel_acc: upTo(2) },
    { underbarrel_acc: withChance(upTo(3), OFTEN) },
    { underbarrel_acc: withChance(upTo(3), constant(0.75)), ...legendary },
  ]);
}

export const WEAPON_ROWS: Compositions = {
  BOR_SG_legendary: {
    body_acc: slot(3, 4),
    barrel: uniqueBarrels('02_convergence'),
    scope_acc: slot(2, 2),
    magazine: magazines('01 02 03_tor'),
    firmware: optional(),
    endgame: optional(),
  },
  BOR_SM_legendary: {
    body_acc: slot(3, 3, bodyParts('d c b')),
    barrel_acc: slot(3, 3, barrelParts('01_b 01_d 01_c')),
    scope_acc: slot(2, 2),
    magazine_borg: slot(2, 2),
    firmware: optional(),
    endgame: optional(),
    barrel: barrels('01_hellfire'),
    body_ele: FIRE,
  },
  DAD_AR_legendary: {
    foregrip: foregrips('01 02 03'),
    barrel: barrels('unique_om 02_star_helix'),
    magazine: magazines('01 02 03_tor 04_cov 05_borg'),
  },
  DAD_AR_common: withZeroChances({
    body: BODY,
    barrel: barrels('01 02'),
    magazine: magazines('01 02'),
    scope: scopes('ironsight 01_lens_01'),
    grip: grips('01 02'),
    foregrip: foregrips('01 02'),
    body_mag: bodyMagazines('ar'),
    body_acc: optional(...bodyParts('a b')),
    barrel_acc: barrels('01_a 01_b'),
    scope_acc: scopeAccessories('S01_L01_a S01_L01_b'),
  }),
  DAD_PS_common: {
    barrel: barrels('01'),
    magazine: magazines('01'),
    body_acc: CLOSED,
    barrel_acc: CLOSED,
    scope: scopes('ironsight'),
    ...PLAIN_HOLD,
    body_mag: bodyMagazines('ps'),
  },
  DAD_SM_legendary: {
    body_acc: slot(3, 3, bodyParts('a b c d')),
    barrel_acc: slot(2, 3, barrelParts('01_a 01_b 01_c 01_d licensed_ted licensed_ted_shooting')),
    scope_acc: slot(2, 2),
    firmware: optional(),
    body_ele: FIRE,
    barrel: withChance(barrels('01_Bloodstarved 01_Luty')),
    magazine: FOUR_MAGAZINES,
    grip: grips('01 02 04_hyp'),
    foregrip: EIGHT_FOREGRIPS,
    scope: scopes('01_lens_01'),
    body_mag: bodyMagazines('ar ps sg sr'),
  },
  JAK_AR_common: {
    body: BODY,
    body_acc: optional('part_body_a'),
    barrel: barrels('01'),
    barrel_acc: slot(3, 3, barrelParts('01_a 01_b 01_c')),
    magazine: magazines('01'),
    scope: scopes('01_lens_01'),
    ...PLAIN_HOLD,
    scope_acc: scopeAccessories('S01_L01_a'),
  },
  JAK_PS_legendary: {
    body_acc: slot(3, 4),
    barrel_acc: slot(3, 4),
    scope_acc: slot(2, 2),
    firmware: optional(),
    endgame: optional(),
    barrel: barrels('01_seventh_Sense'),
    magazine: FOUR_MAGAZINES,
  },
  JAK_PS_common: {
    body_acc: slot(3, 3, bodyParts('a')),
    barrel: barrels('01'),
    barrel_acc: slot(4, 4, barrelParts('01_b')),
    magazine: magazines('02'),
    scope: scopes('ironsight'),
    grip: grips('01'),
    foregrip: underbarrels('01_microrocket'),
    scope_acc: scopeAccessories('S01_L01_a'),
  },
  MAL_SG_legendary: {
    barrel: barrels('01_Kaleidosplode 01_Kickballer'),
    barrel_acc: barrels('01_a 01_b 01_c 01_d'),
    magazine: FOUR_MAGAZINES,
    grip: grips('01 02 04_hyp'),
    foregrip: EIGHT_FOREGRIPS,
    body_ele: FIRE,
  },
  MAL_SM_common: {
    body: BODY,
    body_acc: slot(4, 4, bodyParts('a b c d')),
    magazine: magazines('01'),
    secondary_ele: SECOND_ELEMENT,
    scope: scopes('ironsight'),
    scope_acc: slot(0, 0, ['part_scope_acc_S01_L01_a']),
    ...PLAIN_HOLD,
    barrel: barrels('01'),
    barrel_acc: slot(3, 3, barrelParts('01_a 01_b 01_c')),
    body_ele: FIRE,
  },
  MAL_SR_legendary: {
    body_acc: slot(3, 4),
    barrel_acc: slot(3, 4),
    scope_acc: slot(2, 2),
    firmware: optional(),
    magazine: FOUR_MAGAZINES,
    barrel: barrels('01_complex_root 02_katagawa'),
    endgame: optional(),
    body_ele: FIRE,
    secondary_ele: SECOND_ELEMENT,
    foregrip: foregrips('01 02 03'),
  },
  ORD_PS_legendary: {
    barrel: barrels('NoisyCricket'),
    grip: grips('01 02'),
    magazine: magazines('02'),
    foregrip: CLOSED,
    barrel_acc: barrels(
      '01_a 01_b 01_c 01_d licensed_hyp licensed_jak licensed_ted licensed_ted_combo licensed_ted_mirv',
    ),
  },
  ORD_PS_common: {
    body: BODY,
    body_acc: slot(2, 2, bodyParts('a b')),
    barrel: barrels('01'),
    barrel_acc: slot(3, 3, barrelParts('01_a 01_b licensed_hyp')),
    magazine: magazines('02'),
    magazine_acc: CLOSED,
    scope: scopes('ironsight'),
    scope_acc: CLOSED,
    ...PLAIN_HOLD,
    hyperion_secondary_acc: optional('part_shield_default'),
  },
  TED_AR_common: {
    body: BODY,
    body_acc: slot(3, 3, bodyParts('a b c')),
    barrel: barrels('01'),
    barrel_acc: slot(3, 3, barrelParts('01_a 01_b 01_c')),
    tediore_acc: barrels('licensed_ted_shooting'),
    magazine: magazines('01'),
    scope: scopes('01_lens_01'),
    scope_acc: scopeAccessories('S01_L01_a'),
    ...PLAIN_HOLD,
  },
  TED_SG_legendary: {
    body_acc: slot(3, 4),
    barrel_acc: slot(4, 4, barrelParts('01_a 01_b 01_c')),
    scope_acc: slot(2, 2),
    barrel: barrels('01_anarchy'),
    magazine: FOUR_MAGAZINES,
    scope: scopes('ironsight 01_lens_01'),
  },
  TOR_HW_legendary: {
    barrel: uniqueBarrels('02_ravenfire 01_sidewinder'),
    barrel_acc: slot(0, 0, barrelParts('02_b 02_c')),
    body_acc: slot(3, 3, bodyParts('a b c')),
    firmware: optional('part_firmware_god_killer'),
  },
  ...vladof('VLA_AR', 3, withChance(CLOSED, OFTEN)),
  VLA_HW_rare: { barrel_licensed: withChance(optional()) },
  VLA_HW_epic: { barrel_licensed: withChance(slot(2, 2)) },
  VLA_HW_legendary: {
    barrel_licensed: withChance(slot(2, 2)),
    barrel: withChance(uniqueBarrels('01_atlinggun')),
    barrel_acc: CLOSED,
  },
  ...vladof('VLA_SM', 1),
  ...vladof('VLA_SR', 3, CLOSED, {
    barrel: barrels('CrowdSourced'),
    magazine: magazines('01 02 04_cov 05_borg'),
    underbarrel: underbarrels('06_malswitch 05_ammoswitcher 02_rocket 01_shotgun 03_bipod'),
  }),
  TED_PS_legendary: {
    barrel: barrels('02_ATLien 02_RubysGrasp 01_Sideshow'),
    barrel_acc: barrels('licensed_multi'),
    tediore_acc: optional('part_multi_ted_combo_ATLien', 'part_multi_ted_mirv'),
    tediore_secondary_acc: optional('part_multi_ted_replicator', 'part_multi_ted_shooting'),
    grip: grips('01 02 03 04_hyp 05a_ted_legs 05b_ted_homing 05c_ted_jav'),
    body_acc: CLOSED,
    magazine: magazines('02'),
    foregrip: foregrips('01'),
  },
};
