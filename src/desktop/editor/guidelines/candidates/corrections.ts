/** Where the rules are known to miss or misfile parts, a slot's candidates are put right from the catalogue. */

import type { KindFlags } from '../../classic/item_kinds';
import { has, isFiledAsFirmware, isStatModifier, lastNumberOf } from '../../classic/record_words';
import { REPKIT_SLOTS } from '../../classic/repkit_parts';
import type { ClassicItem } from '../../host_catalogue/lookup';
import { SHARED_TYPE, SKILLCRAFT } from '../../host_catalogue/type_ids';
import { type PartFacts, partsOfType, withMissing, withoutRepeats } from '../rules/part_facts';
import type { Buckets } from '../rules/rule_chain';
import { isFirmwareOf, isNamedFirmware, isResistance } from '../rules/shared_parts';
import { isFiledAsRarity, isLicensedElement, isMainBody } from '../rules/signs';
import type { Bucket } from '../slots';
import { licensedCandidates } from './licensed_parts';

/** The item, its kinds as the checklist sees them, and what the rules have sorted. */
interface Search extends ClassicItem {
  kinds: KindFlags;
  buckets: Buckets;
}

type Parts = readonly PartFacts[];
type Correction = (parts: Parts, search: Search) => Parts;
type Filter = (part: PartFacts) => boolean;

const { elements, classMod, repkit, heavyWeapon, grenade, shield, enhancement } = SHARED_TYPE;

/** The perks of class mods that stand in when a class has no skills in the catalogue. */
const CLASS_MOD_SKILL_PART_IDS = [6, 8, 11, 12, 15, 16, 29, 32, 33, 49, 52, 53, 97, 103].map(
  (number) => `${classMod}:${number}`,
);

/** Pearlescent stat bonuses: filed with the elements, but no elements. */
const PEARL_BONUSES = ['1:51', '1:52', '1:53', '1:54'];

const NAMED_REPKIT_SLOTS: readonly Bucket[] = ['firmware243', ...REPKIT_SLOTS];

const firstFilled = (...lists: Parts[]) => lists.find(({ length }) => length) ?? [];

/** The matching parts of a type take the list's place, if there are any. */
const replaceBy =
  (typeId: number, filter: Filter): Correction =>
  (parts, { catalogue }) =>
    firstFilled(partsOfType(catalogue, typeId).filter(filter), parts);

/** The matching parts of a type follow those that the list has. */
const completeBy =
  (typeId: number, filter: Filter): Correction =>
  (parts, { catalogue }) =>
    withMissing(parts, partsOfType(catalogue, typeId).filter(filter));

const ifEmpty =
  (kind: keyof KindFlags | 'any', correct: Correction): Correction =>
  (parts, search) =>
    parts.length || (kind !== 'any' && !search.kinds[kind]) ? parts : correct(parts, search);

const emptyEnhancementSlot = (filter: Filter) => ifEmpty('isEnhancement', replaceBy(enhancement, filter));

const completeFirmware = (typeId: number) =>
  completeBy(
    typeId,
    (part) =>
      isNamedFirmware(part) || (part.typeId === typeId && lastNumberOf(part.fullId) === SKILLCRAFT[typeId]),
  );

const ownRarities: Correction = (_, { catalogue, typeId }) =>
  partsOfType(catalogue, typeId).filter(isFiledAsRarity);

const perksAsSkills: Correction = (_, { catalogue }) => {
  const perks = partsOfType(catalogue, classMod);
  const skills = perks.filter(({ fullId }) => CLASS_MOD_SKILL_PART_IDS.includes(fullId));
  return firstFilled(skills, perks);
};

const remainingRepkitParts: Correction = (parts, search) => {
  const placed = NAMED_REPKIT_SLOTS.flatMap((slot) => search.buckets.get(slot) ?? []);
  const ids = new Set(placed.map(({ fullId }) => fullId));
  return completeBy(repkit, (part) => !ids.has(part.fullId) && !isFirmwareOf(repkit)(part))(parts, search);
};

const allElements: Correction = (parts, { catalogue }) => {
  const numberOf = ({ fullId }: PartFacts) => lastNumberOf(fullId) || 0;
  const sorted = [...parts].sort((a, b) => numberOf(a) - numberOf(b));
  return firstFilled(partsOfType(catalogue, elements), sorted).filter(
    ({ fullId }) => !PEARL_BONUSES.includes(fullId),
  );
};

const anyStat = emptyEnhancementSlot(({ path, type }) => has(/stat/, path, type));

const CORRECTIONS: Readonly<Partial<Record<Bucket, readonly Correction[]>>> = {
  rarity: [ifEmpty('isEnhancement', ownRarities)],
  baseBody247: [
    emptyEnhancementSlot((part) => isMainBody(part) || has(/main body/, part.type)),
    ifEmpty('any', replaceBy(enhancement, isMainBody)),
  ],
  stat_247: [anyStat],
  stat2_247: [anyStat],
  stat3_247: [anyStat],
  skills: [ifEmpty('isClassMod', perksAsSkills)],
  parts243: [remainingRepkitParts],
  firmware247: [emptyEnhancementSlot(isFiledAsFirmware), completeFirmware(enhancement)],
  firmware234: [completeFirmware(classMod)],
  firmware243: [completeFirmware(repkit)],
  firmware245: [completeFirmware(grenade)],
  firmware244: [completeFirmware(heavyWeapon)],
  resistance246: [replaceBy(shield, isResistance)],
  perks246: [replaceBy(shield, (part) => !isFiledAsFirmware(part) && !isResistance(part))],
  maliwanLicensedUnderbarrel: [replaceBy(elements, isLicensedElement)],
  licensedParts: [(parts, search) => (search.kinds.isWeapon ? licensedCandidates(search) : parts)],
  daedalusAmmo: [(parts, { typeId }) => parts.filter((part) => part.typeId === typeId)],
  statModifier: [completeBy(elements, isStatModifier)],
  element: [allElements],
};

/** The candidates of a slot, each once. */
export function correctedBucket(slot: Bucket, search: Search): PartFacts[] {
  const sorted = search.buckets.get(slot) ?? [];
  return withoutRepeats((CORRECTIONS[slot] ?? []).reduce((parts, correct) => correct(parts, search), sorted));
}
