/** Sorts the parts that an item can have without the master unlock: its own type's and those its kind shares. */

import type { KindFlags } from '../../classic/item_kinds';
import {
  has,
  isAugment,
  isEnhancementStat,
  isFiledAs,
  isGrip,
  isMainPart,
  isPlainBody,
  isShieldBody,
  isStatModifier,
  lastNumberOf,
  numberUnder,
} from '../../classic/record_words';
import type { ClassicItem } from '../../host_catalogue/lookup';
import {
  BASE_BODIES,
  grenadeTypeIds,
  isFirstClassMod,
  PERK_NUMBERS,
  SHARED_TYPE,
  shieldTypeIds,
} from '../../host_catalogue/type_ids';
import { borrowedTypes, lockedKinds } from '../item_kind';
import { type PartFacts, partsOfType, withMissing } from '../rules/part_facts';
import {
  type Buckets,
  type Chain,
  firstOf,
  NOWHERE,
  sortParts,
  type Target,
  type Test,
} from '../rules/rule_chain';
import {
  CLASS_MOD_SLOT,
  ENHANCEMENT_STAT,
  grenadeSlot,
  HEAVY_WEAPON_SLOT,
  isEnhancementFirmware,
  REPKIT_SLOT,
  SHIELD_BODY,
  SHIELD_SLOT,
} from '../rules/shared_parts';
import * as signs from '../rules/signs';

interface Context extends KindFlags {
  currentTypeId: number;
}

/** Body accessories, barrel accessories, and the two types with licensed parts. */
const WEAPON_LENDERS = [4, 17, 9, 13];

const { elements, classMod, repkit, heavyWeapon, grenade, shield, enhancement } = SHARED_TYPE;
const { ofType } = signs;

const isOwn: Test<Context> = ({ typeId }, { currentTypeId }) => typeId === currentTypeId;

const ifOwn =
  (target: Target<Context>): Target<Context> =>
  (part, item) =>
    isOwn(part, item) && target;

const isGrenadePart: Test<Context> = (part, item) =>
  item.isGrenade && (isOwn(part, item) || part.typeId === grenade);

const isGrenadeRarity = (p: PartFacts) =>
  signs.isFiledAsRarity(p) || has(/rarity/, p.code) || has(signs.GRADE, p.type);

/** The parts that need no further look. */
const OWN_KIND: Chain<Context> = [
  [(p, item) => isGrenadePart(p, item) && isGrenadeRarity(p), 'rarity', 'ends'],
  [(p, item) => isGrenadePart(p, item) && signs.isBaseFor(p, item), ['base', 'baseBody', 'body'], 'ends'],
  [(p, item) => item.isEnhancement && isOwn(p, item) && signs.isFiledAsRarity(p), 'rarity', 'ends'],
  [(p, { isShield }) => isShield && p.typeId === shield, SHIELD_SLOT, 'ends'],
  [(p, { isShield }) => isShield && p.typeId === SHARED_TYPE.armorShield, 'armor237', 'ends'],
  [(p, { isShield }) => isShield && p.typeId === SHARED_TYPE.energyShield, 'energy248', 'ends'],
];

const isOwnShieldPart: Test<Context> = (part, item) => item.isShield && isOwn(part, item);

const isRarity: Test<Context> = (p, item) =>
  signs.isComposition(p) ||
  has(/rarity/, p.path, p.name, p.code) ||
  has(/comp_/, p.text) ||
  (item.isEnhancement && isOwn(p, item) && has(signs.GRADE, p.type));

const isPerk = (p: PartFacts) => signs.isCore(p) && PERK_NUMBERS.includes(numberUnder(p.typeId, p.record));

const WEAPON_CHAIN: Chain<Context> = [
  [signs.isUnderbarrel, ifOwn('underbarrel')],
  [(p) => signs.isBodyAccessory(p, /bor_shield\.part_body/), ifOwn('bodyAccessories')],
  [isPlainBody, ifOwn('body')],
  [signs.isBarrelAccessory, ifOwn('barrelAccessories'), 'ends'],
  [signs.isBarrel, (_, { isWeapon }) => (isWeapon ? ifOwn('barrel') : 'barrel')],
  [(p) => has(/magazine/, p.type), ifOwn('magazine')],
  [isMainPart(/scope/), ifOwn('scope')],
  [signs.isScopeAccessory, ifOwn('scopeAccessory')],
  [isGrip, ifOwn('grip')],
  [signs.isForegrip, ifOwn('foregrip')],
  [isStatModifier, ifOwn('statModifier')],
  [(p, item) => isOwnShieldPart(p, item) && isShieldBody(p), SHIELD_BODY],
  [isRarity, (p, item) => (isOwn(p, item) || isGrenadePart(p, item)) && 'rarity'],
  [(p, item) => item.isEnhancement && isOwn(p, item), (p) => isPerk(p) && 'legendaryPerks'],
  [(p, item) => isOwnShieldPart(p, item) && shieldTypeIds.has(p.typeId), NOWHERE],
  [
    signs.isBaseFor,
    (p, item) => item.isRepkit && !item.isGrenade && !grenadeTypeIds.has(p.typeId) && ifOwn('baseBody'),
  ],
];

/** An enhancement's part whose id has no number may have a base body's in its spawn code. */
function enhancementNumber({ record }: PartFacts): number {
  const numbers = [record.id, record.fullId].map(lastNumberOf);
  const isBody = /Body_0?[1-5]/.test(record.spawnCode || record.string);
  return numbers.find((number) => !Number.isNaN(number)) ?? (isBody ? BASE_BODIES[0]! : Number.NaN);
}

const ENHANCEMENT_SLOT = firstOf<Context>(
  [(p) => BASE_BODIES.includes(enhancementNumber(p)) || has(/main body/, p.type), 'baseBody247'],
  [(p) => isEnhancementFirmware({ ...p, number: enhancementNumber(p) }), 'firmware247'],
  [isEnhancementStat, ENHANCEMENT_STAT],
  [(p) => has(/enhancements\.mainbody/, p.path) || has(/part_body_0?[1-5]/, p.code), 'baseBody247'],
  [(p, { isEnhancement }) => isEnhancement && has(/body|enhancements/, p.path), 'baseBody247'],
);

const soundsLikeSkill: Test<Context> = ({ type, code, typeId }, { isClassMod }) =>
  has(/skill/, type, code) || (isClassMod && isFirstClassMod(typeId) && !has(/^(body|rarity)$/, type));

const isSkill = (p: PartFacts) =>
  isFirstClassMod(p.typeId) && !has(/body/, p.type, p.path, p.code) && !signs.hasRaritySigns(p);

const GADGET_CHAIN: Chain<Context> = [
  [(p, { isWeapon }) => isWeapon && signs.isLicensed(p), 'licensedParts'],
  [
    (p) => (isFiledAs('payload')(p) || has(/payload/, p.code)) && p.typeId !== repkit,
    [(p) => p.typeId === grenade && 'payload245', ifOwn('payload')],
  ],
  [
    isAugment,
    [
      (p) => p.typeId === grenade && 'augment245',
      ifOwn((_, { isRepkit }) => (isRepkit ? 'baseBody' : 'augment')),
    ],
  ],
  [ofType(classMod), CLASS_MOD_SLOT],
  [soundsLikeSkill, (p) => isSkill(p) && 'skills'],
  [isFiledAs('core'), ifOwn('core')],
  [
    (p) => p.typeId === enhancement && (p.type === 'main body' || has(/main body/, p.path)),
    'baseBody247',
    'ends',
  ],
  [ofType(enhancement), ENHANCEMENT_SLOT],
  [ofType(repkit), REPKIT_SLOT],
  [ofType(grenade), grenadeSlot({ statsByNumber: true })],
  [isOwnShieldPart, (p) => isShieldBody(p) && SHIELD_BODY],
  [ofType(heavyWeapon), HEAVY_WEAPON_SLOT],
  [ofType(elements), ['element', (p) => signs.isLicensedElement(p) && 'maliwanLicensedUnderbarrel']],
];

const CHAINS: readonly Chain<Context>[] = [
  OWN_KIND,
  WEAPON_CHAIN,
  GADGET_CHAIN,
  [[signs.isDaedalusAmmo, 'daedalusAmmo']],
];

/** Gathers the item's own parts, those of some further types, and those its kind borrows, and sorts them. */
export function buildPartsByCategory(item: ClassicItem, furtherTypes: readonly number[] = []): Buckets {
  const { catalogue, typeId } = item;
  const kinds = lockedKinds(item);
  const crossTypeIds = [...furtherTypes, ...borrowedTypes(kinds, WEAPON_LENDERS), elements];
  const borrowed = crossTypeIds.flatMap((other) => partsOfType(catalogue, other));
  const parts = withMissing(partsOfType(catalogue, typeId), borrowed);
  return sortParts(CHAINS, parts, { ...kinds, currentTypeId: typeId });
}
