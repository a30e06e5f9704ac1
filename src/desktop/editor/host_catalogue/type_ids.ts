/** Types that are no items: they hold the parts which all items of a kind share. */
export const SHARED_TYPE = {
  elements: 1,
  classMod: 234,
  armorShield: 237,
  repkit: 243,
  heavyWeapon: 244,
  grenade: 245,
  shield: 246,
  enhancement: 247,
  energyShield: 248,
} as const;

/** The three types whose parts shields share. */
export const SHIELD_PART_TYPES: readonly number[] = [
  SHARED_TYPE.shield,
  SHARED_TYPE.armorShield,
  SHARED_TYPE.energyShield,
];

/** The number of the Skillcraft firmware by type. Exports often fail to file it as firmware. */
export const SKILLCRAFT: Readonly<Record<number, number>> = {
  [SHARED_TYPE.enhancement]: 248,
  [SHARED_TYPE.classMod]: 103,
  [SHARED_TYPE.repkit]: 113,
  [SHARED_TYPE.grenade]: 88,
  [SHARED_TYPE.heavyWeapon]: 88,
};

/** The makers' grenades. */
export const grenadeTypeIds: ReadonlySet<number> = new Set([263, 267, 270, 272, 278, 291, 298, 311]);

/** The makers' repair kits. */
export const repkitTypeIds: ReadonlySet<number> = new Set([261, 265, 266, 269, 274, 277, 285, 290]);

/** The makers' shields. */
export const shieldTypeIds: ReadonlySet<number> = new Set([279, 283, 287, 293, 300, 306, 312, 321]);

const ENHANCEMENT_TYPE_IDS: ReadonlySet<unknown> = new Set([
  247, 264, 268, 271, 281, 284, 286, 292, 296, 299, 303, 310,
]);

/** Whether a type is an enhancement, or the shared parts of enhancements. */
export function isEnhancementTypeId(typeId: unknown): boolean {
  return ENHANCEMENT_TYPE_IDS.has(typeId);
}

/** The numbers of the enhancements' base bodies, from legendary to common. */
export const BASE_BODIES: readonly number[] = [76, 77, 78, 79, 80];

/** The numbers of an enhancement's manufacturer perks. */
export const PERK_NUMBERS: readonly number[] = [1, 2, 3, 9];

/** The class mods that the game began with. The later ones have ids far off. */
export const isFirstClassMod = (typeId: number) => typeId >= 254 && typeId <= 259;

const SUBSTAT_RANGES = [
  { partType: 'Perk', from: 1, to: 68 },
  { partType: 'Firmware', from: 74, to: 94 },
  { partType: 'Perk', from: 95, to: 102 },
] as const;

/** What a shared part of class mods is by its number, for those that no export lists. */
export const substatTypeOf = (number: number) =>
  SUBSTAT_RANGES.find(({ from, to }) => number >= from && number <= to)?.partType;

/** The character of each class mod. */
export const CLASS_MOD_NAMES: Readonly<Record<number, string>> = {
  254: 'Vex',
  255: 'Amon',
  256: 'Rafa',
  257: 'Rafa',
  258: 'Harlowe',
  259: 'Harlowe',
  402: 'Loveless',
  404: 'C4SH',
};

/** A character as players know her; the export calls Vex by her class. */
export function characterName(key: string): string {
  return key.toLowerCase() === 'siren' ? 'Vex' : key;
}
