/**
 * Items for sample saves: every kind of gear, every class mod, and the oddities that a save can hold.
 * The parts are those of the generated game data.
 */
export const ITEM_LINES = {
  shotgun: '8, 0, 1, 50| 2, 306|| {5} {8:3} {234:[31 3]}|',
  pistol: '3, 0, 1, 50| 2, 2024|| {1} {8} {14} {20}|',
  smg: '7, 0, 1, 30| 2, 77|| {2} {9} {15}|',
  assaultRifle: '12, 0, 1, 50| 2, 4000|| {3} {11} {17} {25}|',
  sniper: '23, 0, 1, 60| 2, 555|| {4} {12} {18}|',
  heavyWeapon: '285, 0, 1, 50| 2, 812|| {1} {6} {9}|',
  grenade: '269, 0, 1, 50| 2, 3101|| {2} {7} {245:[24 70]}|',
  shield: '277, 0, 1, 50| 2, 68|| {3} {5} {246:[21 53]}|',
  repairKit: '261, 0, 1, 50| 2, 907|| {1} {4} {243:[11 98]}|',
  enhancement: '293, 0, 1, 50| 2, 1290|| {2} {247:[44 76]}|',
  siren: '254, 0, 1, 50| 2, 11|| {7} {12} {21}|',
  paladin: '255, 0, 1, 50| 2, 12|| {7} {12} {21}|',
  exoSoldier: '256, 0, 1, 50| 2, 13|| {7} {12} {21}|',
  gravitar: '259, 0, 1, 50| 2, 14|| {7} {12} {21}|',
  loveless: '402, 0, 1, 50| 2, 15|| {7} {12} {21}|',
  cash: '404, 0, 1, 50| 2, 16|| {7} {12} {21}|',
  withSkin: '8, 0, 1, 50| 2, 306|| {5} {8:3}| "c", "Cosmetics_Weapon_Mat43_Snowfall"|',
  withNumberedSkin: '3, 0, 1, 50| 2, 2024|| {1} {8} {14}| "c", 70|',
  withFlag: '8, 0, 1, 50| 9, 1| 2, 306|| {5} {8:3}|',
  withoutLevel: '8, 0, 1, 0| 2, 306|| {5} {8:3}|',
} as const;

/** Looks like a serial; no service can read it. */
export const REFUSED_SERIAL = '@Ugr$damaged~serial{0000}';
