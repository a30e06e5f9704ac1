/** The compositions of weapons. Where the names of a slot's parts are not known, stand-ins keep its length. */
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
  standIns,
  withChance,
} from './slot_rule';

const oneOf = (prefix: string) => (stems: string) => optional(...names(prefix, stems));
const barrels = oneOf('part_barrel_');
const uniqueBarrels = oneOf('part_unique_barrel_');
const underbarrels = oneOf('part_underbarrel_');

const bodyParts = (stems: string) => names('part_body_', stems);
const barrelParts = (stems: string) => names('part_barrel_', stems);

/** At most one of so many parts. */
const among = (length: number, ...known: string[]) => optional(...standIns(length, known));
const magazines = (length: number) => among(length, 'part_mag_01');

const ONE = among(1);
const TWO = among(2);
const THREE_OF_THREE = slot(3, 3, standIns(3));
const EIGHT_FOREGRIPS = among(8, ...names('part_underbarrel_', '05_ammoswitcher 06_malswitch'));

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

/** By maker, kind and rarity. */
export const weaponRows = (): Compositions => ({
  BOR_SG_legendary: {
    body_acc: slot(3, 4),
    barrel: uniqueBarrels('02_convergence'),
    scope_acc: slot(2, 2),
    magazine: magazines(3),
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
    body_ele: optional('part_fire'),
  },
  DAD_AR_legendary: {
    foregrip: among(3),
    barrel: barrels('unique_om 02_star_helix'),
    magazine: magazines(5),
  },
  DAD_AR_common: withZeroChances({
    body: ONE,
    barrel: TWO,
    magazine: magazines(2),
    scope: TWO,
    grip: TWO,
    foregrip: TWO,
    body_mag: ONE,
    body_acc: TWO,
    barrel_acc: TWO,
    scope_acc: TWO,
  }),
  DAD_PS_common: {
    barrel: ONE,
    magazine: magazines(1),
    body_acc: CLOSED,
    barrel_acc: CLOSED,
    scope: ONE,
    grip: ONE,
    foregrip: ONE,
    body_mag: ONE,
  },
  DAD_SM_legendary: {
    body_acc: slot(3, 3, standIns(4)),
    barrel_acc: slot(2, 3, standIns(6, barrelParts('licensed_ted licensed_ted_shooting'))),
    scope_acc: slot(2, 2),
    firmware: optional(),
    body_ele: ONE,
    barrel: withChance(barrels('01_Bloodstarved 01_Luty')),
    magazine: magazines(4),
    grip: among(3),
    foregrip: EIGHT_FOREGRIPS,
    scope: ONE,
    body_mag: among(4),
  },
  JAK_AR_common: {
    body: ONE,
    body_acc: ONE,
    barrel: ONE,
    barrel_acc: THREE_OF_THREE,
    magazine: magazines(1),
    scope: ONE,
    grip: ONE,
    foregrip: ONE,
    scope_acc: ONE,
  },
  JAK_PS_legendary: {
    body_acc: slot(3, 4),
    barrel_acc: slot(3, 4),
    scope_acc: slot(2, 2),
    firmware: optional(),
    endgame: optional(),
    barrel: barrels('01_seventh_Sense'),
    magazine: magazines(4),
  },
  JAK_PS_common: {
    body_acc: slot(3, 3, bodyParts('a')),
    barrel: barrels('01'),
    barrel_acc: slot(4, 4, barrelParts('01_b')),
    magazine: optional('part_mag_02'),
    scope: optional('part_scope_ironsight'),
    grip: optional('part_grip_01'),
    foregrip: underbarrels('01_microrocket'),
    scope_acc: optional('part_scope_acc_S01_L01_a'),
  },
  MAL_SG_legendary: {
    barrel: barrels('01_Kaleidosplode 01_Kickballer'),
    barrel_acc: among(4),
    magazine: magazines(4),
    grip: among(3),
    foregrip: EIGHT_FOREGRIPS,
    body_ele: ONE,
  },
  MAL_SM_common: {
    body: ONE,
    body_acc: slot(4, 4, standIns(4)),
    magazine: magazines(1),
    secondary_ele: ONE,
    scope: ONE,
    scope_acc: slot(0, 0, standIns(1)),
    grip: ONE,
    foregrip: ONE,
    barrel: ONE,
    barrel_acc: THREE_OF_THREE,
    body_ele: ONE,
  },
  MAL_SR_legendary: {
    body_acc: slot(3, 4),
    barrel_acc: slot(3, 4),
    scope_acc: slot(2, 2),
    firmware: optional(),
    magazine: magazines(4),
    barrel: barrels('01_complex_root 02_katagawa'),
    endgame: optional(),
    body_ele: ONE,
    secondary_ele: ONE,
    foregrip: among(3),
  },
  ORD_PS_legendary: {
    barrel: barrels('NoisyCricket'),
    grip: TWO,
    magazine: ONE,
    foregrip: CLOSED,
    barrel_acc: among(9),
  },
  ORD_PS_common: {
    body: ONE,
    body_acc: slot(2, 2, standIns(2)),
    barrel: ONE,
    barrel_acc: THREE_OF_THREE,
    magazine: magazines(1),
    magazine_acc: CLOSED,
    scope: ONE,
    scope_acc: CLOSED,
    grip: ONE,
    foregrip: ONE,
    hyperion_secondary_acc: optional('part_shield_default'),
  },
  TED_AR_common: {
    body: ONE,
    body_acc: THREE_OF_THREE,
    barrel: ONE,
    barrel_acc: THREE_OF_THREE,
    tediore_acc: barrels('licensed_ted_shooting'),
    magazine: magazines(1),
    scope: ONE,
    scope_acc: ONE,
    grip: ONE,
    foregrip: ONE,
  },
  TED_SG_legendary: {
    body_acc: slot(3, 4),
    barrel_acc: slot(4, 4, standIns(3)),
    scope_acc: slot(2, 2),
    barrel: barrels('01_anarchy'),
    magazine: magazines(4),
    scope: TWO,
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
    magazine: optional(...names('part_mag_', '01 02 04_cov 05_borg')),
    underbarrel: underbarrels('06_malswitch 05_ammoswitcher 02_rocket 01_shotgun 03_bipod'),
  }),
  TED_PS_legendary: {
    barrel: barrels('02_ATLien 02_RubysGrasp 01_Sideshow'),
    barrel_acc: ONE,
    tediore_acc: TWO,
    tediore_secondary_acc: TWO,
    grip: among(7, 'part_grip_04_hyp'),
    body_acc: CLOSED,
    magazine: ONE,
    foregrip: ONE,
  },
});
