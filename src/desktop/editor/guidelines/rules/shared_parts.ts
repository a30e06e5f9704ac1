/** Into which slot a part of one of the shared types goes. */

import {
  has,
  isAugment,
  isBetween,
  isFiledAs,
  isFiledAsFirmware,
  isFirstStat,
  isPrimary,
  isSecondary,
  isSecondStat,
  isThirdStat,
} from '../../classic/record_words';
import { fillsRepkitSlot, REPKIT_SLOTS } from '../../classic/repkit_parts';
import { SHARED_TYPE, SKILLCRAFT } from '../../host_catalogue/type_ids';
import type { PartFacts } from './part_facts';
import { firstOf, otherwise, type Target, type Test } from './rule_chain';

/** Firmware by its texts, Skillcraft included. */
export const isNamedFirmware = (part: PartFacts) =>
  isFiledAsFirmware(part) || has(/skillcraft/, part.code, part.name);

/** The test for the firmware of a type. */
export const isFirmwareOf = (typeId: number) => (part: PartFacts) =>
  isNamedFirmware(part) || part.number === SKILLCRAFT[typeId];

/** The slot of a repkit's part. */
export const REPKIT_SLOT = firstOf(
  [(part) => part.record.partType === 'Firmware', 'firmware243'],
  [isFirmwareOf(SHARED_TYPE.repkit), 'firmware243'],
  ...REPKIT_SLOTS.map((slot) => [fillsRepkitSlot(slot), slot] as const),
  [otherwise, 'parts243'],
);

const isElementalStatus: Test = ({ type, name, path, code, number }) =>
  type === 'status' || has(/status/, name, path, code) || isBetween(number, 24, 28);

/** The slot of a grenade's part. */
export function grenadeSlot({
  isFirmware = isFirmwareOf(SHARED_TYPE.grenade),
  statsByNumber = false,
} = {}): Target {
  return firstOf(
    [isFirmware, 'firmware245'],
    [isAugment, 'augment245'],
    [isElementalStatus, 'parts245'],
    [(part) => isFiledAs('stats')(part) || has(/part_stat_/, part.code), 'stats245'],
    [({ number }) => statsByNumber && isBetween(number, 70, 81), 'stats245'],
    [otherwise, 'payload245'],
  );
}

/** Heavy weapons share nothing but firmware. */
export const HEAVY_WEAPON_SLOT = firstOf([isFirmwareOf(SHARED_TYPE.heavyWeapon), 'firmware244']);

/** The slot of a class mod's perk. */
export const CLASS_MOD_SLOT = firstOf(
  [isFirmwareOf(SHARED_TYPE.classMod), 'firmware234'],
  [({ code }) => has(/statspecial_/, code), 'statspecial_234'],
  [({ code }) => has(/stat2_/, code), 'stat2_234'],
  [otherwise, 'stat234'],
);

/** A shield's elemental resistance, or the part that stands for none. */
export const isResistance = ({ number, code }: Pick<PartFacts, 'number' | 'code'>) =>
  isBetween(number, 21, 26) || has(/part_(corrosive|cryo|fire|radiation|shock)/, code);

/** Which of its two strengths a shield's perk has. */
export const SHIELD_PERK = firstOf(
  [isPrimary, 'primaryPerks246'],
  [isSecondary, 'secondaryPerks246'],
  [otherwise, 'primaryPerks246'],
);

/** The slot of a part that all shields share. */
export const SHIELD_SLOT = firstOf(
  [isFiledAsFirmware, 'firmware246'],
  [isResistance, 'resistance246'],
  [otherwise, SHIELD_PERK],
);

/** A shield's body is its legendary part too. */
export const SHIELD_BODY: Target = ['shield', 'baseBody', 'legendaryPart'];

/** An enhancement's firmware. */
export const isEnhancementFirmware = (part: PartFacts) =>
  isFirmwareOf(SHARED_TYPE.enhancement)(part) || has(/firmware/, part.type);

/** Which of its three stats an enhancement's part is. */
export const ENHANCEMENT_STAT = firstOf(
  [isThirdStat, 'stat3_247'],
  [isSecondStat, 'stat2_247'],
  [isFirstStat, 'stat_247'],
);
