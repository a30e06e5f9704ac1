/** Into which slot a part of one of the shared types goes. */

import {
  has,
  isAugment,
  isFiledAs,
  isFiledAsFirmware,
  isPrimary,
  isSecondary,
  isSecondStat,
  isThirdStat,
} from '../../classic/catalogue/record_words';
import { SHARED_TYPE } from '../../classic/catalogue/type_ids';
import type { PartFacts } from './part_facts';
import { firstOf, otherwise, type Target, type Test } from './rule_chain';
import { isBetween } from './signs';

/** The number of the Skillcraft firmware by type. Exports often fail to file it as firmware. */
export const SKILLCRAFT: Readonly<Record<number, number>> = {
  [SHARED_TYPE.enhancement]: 248,
  [SHARED_TYPE.classMod]: 103,
  [SHARED_TYPE.repkit]: 113,
  [SHARED_TYPE.grenade]: 88,
  [SHARED_TYPE.heavyWeapon]: 88,
};

/** Firmware by its texts, Skillcraft included. */
export const isNamedFirmware = (part: PartFacts) =>
  isFiledAsFirmware(part) || has(/skillcraft/, part.code, part.name);

/** The test for the firmware of a type. */
export const isFirmwareOf = (typeId: number) => (part: PartFacts) =>
  isNamedFirmware(part) || part.number === SKILLCRAFT[typeId];

const repkitPart =
  (partType: string, words: RegExp, first = 1, last = 0): Test =>
  ({ record, code, number }) =>
    record.partType === partType || has(words, code) || isBetween(number, first, last);

/** The slot of a repkit's part. */
export const REPKIT_SLOT = firstOf(
  [(part) => part.record.partType === 'Firmware', 'firmware243'],
  [isFirmwareOf(SHARED_TYPE.repkit), 'firmware243'],
  [repkitPart('Resistance', /resist/), 'elementalResistances243'],
  [repkitPart('Immunity', /immunity/), 'elementalImmunities243'],
  [repkitPart('Splat', /splat/, 32, 36), 'elementalSplats243'],
  [repkitPart('Nova', /nova/, 37, 41), 'elementalNovas243'],
  [repkitPart('Size', /payload/, 103, 106), 'size243'],
  [({ text }) => has(/payload/, text), 'size243'],
  [repkitPart('Elemental', /part_element/, 98, 102), 'elemental243'],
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

/** Any of an enhancement's stats. */
export const isEnhancementStat = ({ type, path, code }: PartFacts) =>
  has(/stats/, path) || has(/stat/, type, code);

/** Which of its three stats it is. */
export const ENHANCEMENT_STAT = firstOf(
  [isThirdStat, 'stat3_247'],
  [isSecondStat, 'stat2_247'],
  [({ code, path, type }) => has(/stat_/, code) || has(/stat/, path, type), 'stat_247'],
);
