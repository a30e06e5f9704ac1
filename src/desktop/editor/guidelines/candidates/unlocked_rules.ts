/** Sorts the whole catalogue for the master unlock. The item's kind only guards a few of the rules. */
import { lowerText } from '../../../../shared/text';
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
} from '../../classic/record_words';
import type { ClassicCatalogue } from '../../host_catalogue/catalogue';
import type { ClassicItem } from '../../host_catalogue/lookup';
import {
  CLASS_MOD_NAMES,
  grenadeTypeIds,
  isFirstClassMod,
  PERK_NUMBERS,
  repkitTypeIds,
  SHARED_TYPE,
  shieldTypeIds,
} from '../../host_catalogue/type_ids';
import { isListedAsEnhancement, unlockedKinds } from '../item_kind';
import { allParts, type PartFacts } from '../rules/part_facts';
import {
  type Buckets,
  type Chain,
  firstOf,
  NOWHERE,
  otherwise,
  sortParts,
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
  catalogue: ClassicCatalogue;
  classModTypes: ReadonlySet<number>;
  /** The types that the catalogue calls grenades. */
  listedGrenades: ReadonlySet<number>;
}

const { elements, classMod, repkit, heavyWeapon, grenade, shield, enhancement } = SHARED_TYPE;
const { ofType } = signs;

const isCompRarityPart = (p: PartFacts) => signs.hasRaritySigns(p) || has(/comp_/, p.text);

const isShieldPart: Test<Context> = ({ typeId }, { isShield }) => isShield && shieldTypeIds.has(typeId);

const matchesShieldBody = (p: PartFacts) =>
  !isCompRarityPart(p) &&
  (isShieldBody(p) || has(/part_unique/, p.code) || (Number.isNaN(p.record.typeId) && !has(/comp/, p.type)));

const isBaseBody = (p: PartFacts) =>
  signs.isMainBody(p) ||
  has(/body_0/, p.path) ||
  has(/part_body_0[1-5]/, p.code) ||
  (isPlainBody(p) && has(/legendary|epic|rare|common/, p.name));

const ENHANCEMENT_SLOT = firstOf(
  [isBaseBody, 'baseBody247'],
  [isEnhancementFirmware, 'firmware247'],
  [isEnhancementStat, ENHANCEMENT_STAT],
);

/** Grenades and weapons take no class mod's body, and grenades no weapon's. */
const BODY_SLOT = firstOf<Context>(
  [
    (p) => has(/barrel|scope|magazine|grip/, p.type) || has(/part_(barrel|scope|magazine|grip)/, p.code),
    NOWHERE,
  ],
  [(p, item) => (item.isGrenade || item.isWeapon) && item.classModTypes.has(p.typeId), NOWHERE],
  [
    (p, item) => item.isGrenade && lowerText(item.catalogue.typeIdMap.get(p.typeId)?.category) === 'weapon',
    NOWHERE,
  ],
  [otherwise, 'body'],
);

const FIRST_CHAIN: Chain<Context> = [
  [signs.isUnderbarrel, 'underbarrel', 'ends'],
  [ofType(enhancement), ENHANCEMENT_SLOT],
  [ofType(elements), ['element', (p) => signs.isSecondElement(p) && 'maliwanLicensedUnderbarrel']],
  [signs.isDaedalusAmmo, 'daedalusAmmo', 'ends'],
  [(p) => signs.isBodyAccessory(p, /shield\.part_body/), 'bodyAccessories', 'ends'],
  [isShieldPart, (p) => matchesShieldBody(p) && SHIELD_BODY],
  [isPlainBody, BODY_SLOT, 'ends if filed'],
  [signs.isBarrelAccessory, 'barrelAccessories', 'ends'],
  [signs.isBarrel, 'barrel', 'ends'],
  [(p) => has(/magazine/, p.type), 'magazine', 'ends'],
  [isMainPart(/scope/), 'scope', 'ends'],
  [signs.isScopeAccessory, 'scopeAccessory', 'ends'],
  [isGrip, 'grip', 'ends'],
  [signs.isForegrip, 'foregrip', 'ends'],
  [isStatModifier, 'statModifier', 'ends'],
];

const isGrenadeBase = (p: PartFacts) =>
  signs.isBase(p) || has(signs.GRENADE_BASE, p.code) || has(/grenade_gadget\.part_/, p.code);

/** The tiers of skills carry their number where other parts have their rarity. */
const isTierSkillPart: Test<Context> = ({ name, type, path, code, typeId }, { classModTypes }) =>
  has(/\(tier|tier |tier\s+\d/, name) ||
  ((has(/skill/, path, code, type) || has(/tier/, type)) &&
    (classModTypes.has(typeId) || !(has(/rarity/, path) || has(/comp_/, code))));

const RARITY_SLOT = firstOf<Context>(
  [(p) => signs.hasWithout(/barrel|body|scope|magazine|grip/, /rarity/, p.type), NOWHERE],
  [(p) => has(/part_(barrel|body_|scope|magazine)/, p.code), NOWHERE],
  [isTierSkillPart, NOWHERE],
  [otherwise, 'rarity'],
);

const isManufacturerPerk: Test<Context> = (p, { catalogue }) =>
  PERK_NUMBERS.includes(p.number) && signs.isCore(p) && isListedAsEnhancement(catalogue, p.typeId);

const BASE_SLOT = firstOf<Context>(
  [(_, { isGrenade }) => isGrenade, (p) => grenadeTypeIds.has(p.typeId) && ['base', 'body']],
  [
    ({ typeId }, { isRepkit }) => grenadeTypeIds.has(typeId) || (!isRepkit && repkitTypeIds.has(typeId)),
    NOWHERE,
  ],
  [otherwise, ['base', 'baseBody']],
);

const isRepkitBody: Test<Context> = ({ typeId }, { isRepkit, currentTypeId }) =>
  isRepkit && (repkitTypeIds.has(typeId) || typeId === currentTypeId);

const SECOND_CHAIN: Chain<Context> = [
  [ofType(grenade), grenadeSlot()],
  [
    (p, item) => item.isGrenade && item.listedGrenades.has(p.typeId),
    (p) => isGrenadeBase(p) && ['base', 'body'],
  ],
  [(p) => isCompRarityPart(p) || has(signs.GRADE, p.type) || has(/rarity/, p.name), RARITY_SLOT],
  [(_, { isEnhancement }) => isEnhancement, (p, item) => isManufacturerPerk(p, item) && 'legendaryPerks'],
  [(p, item) => isShieldPart(p, item) && has(/part_body/, p.code), SHIELD_BODY],
  [ofType(shield), [SHIELD_SLOT, 'shield']],
  [ofType(SHARED_TYPE.armorShield), ['armor237', 'shield']],
  [ofType(SHARED_TYPE.energyShield), ['energy248', 'shield']],
  [(p) => isFiledAs('shield')(p) || has(/shield/, p.code), 'shield'],
  [signs.isBaseFor, BASE_SLOT],
  [(p) => isFiledAs('payload')(p) && p.typeId !== repkit, 'payload'],
  [isAugment, (p, item) => (isRepkitBody(p, item) ? 'baseBody' : 'augment')],
  [ofType(classMod), CLASS_MOD_SLOT],
  [
    (p) => has(/skill/, p.type, p.code) || (isFirstClassMod(p.typeId) && !has(/^(body|rarity)$/, p.type)),
    (p) => !has(/body/, p.type, p.path, p.code) && 'skills',
  ],
  [isFiledAs('core'), 'core'],
  [ofType(repkit), REPKIT_SLOT],
  [ofType(heavyWeapon), HEAVY_WEAPON_SLOT],
];

const CHAINS: readonly Chain<Context>[] = [
  [[(p, { isWeapon }) => isWeapon && signs.isLicensed(p), 'licensedParts']],
  FIRST_CHAIN,
  SECOND_CHAIN,
];

/** All parts of the catalogue by bucket. One without a type counts as the item's own. */
export function sortCatalogue(item: ClassicItem, kinds: KindFlags): Buckets {
  const { catalogue, typeId } = item;
  const typesCalled = (words: RegExp) =>
    [...catalogue.typeIdMap].filter(([, { category }]) => words.test(category)).map(([id]) => id);
  const classModTypes = new Set([
    ...Object.keys(CLASS_MOD_NAMES).map(Number),
    ...typesCalled(/^\s*class[\s_-]*mods?\s*$/i),
  ]);
  const listedGrenades = new Set(typesCalled(/grenade|ordnance/i).filter((id) => !classModTypes.has(id)));
  const parts = allParts(catalogue).map((part) => (part.typeId ? part : { ...part, typeId }));
  const context = { currentTypeId: typeId, catalogue, classModTypes, listedGrenades };
  return sortParts(CHAINS, parts, { ...unlockedKinds(item, kinds), ...context });
}
