/** Gathers the parts that an item could have and sorts them into slots. */
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { BASE_BODIES, SHARED_TYPE } from '../../host_catalogue/type_ids';
import { type Kind, sharedTypesOf } from '../item_kinds';
import {
  has,
  isAccessory,
  isAugment,
  isEnhancementStat,
  isFiledAs,
  isFiledAsFirmware,
  isFirmware,
  isFirstStat,
  isGrip,
  isMainPart,
  isNamedRarity,
  isPlainBody,
  isPrimary,
  isSecondary,
  isSecondPerk,
  isSecondStat,
  isShieldBody,
  isSpecialPerk,
  isStatModifier,
  isThirdStat,
  lastNumberOf,
  type RecordTexts,
  textsOf,
} from '../record_words';
import { candidatesOf, type Generation, isOwn, mayBeOwnRarity, recordsOfType, typeOf } from './generation';
import { type Category, crossTypesOf } from './slot_categories';

interface Candidate extends RecordTexts {
  item: Generation;
  record: ClassicPartRecord;
}

type Test = (candidate: Candidate) => boolean;

/** Of a chain of rules the first whose test holds decides: by its slots, or by a chain of its own. */
type Rule = { when: Test; into: readonly Category[] } | { when: Test; chain: readonly Rule[] };

const rule = (when: Test, ...into: Category[]): Rule => ({ when, into });
const otherwise = (...into: Category[]) => rule(() => true, ...into);
const forType = (typeId: number, ...chain: Rule[]): Rule => ({
  when: ({ record }) => record.typeId === typeId,
  chain,
});

const isOwnOf = (kind: Kind, { item, record }: Candidate) => item[kind] && record.typeId === item.typeId;

const isSkill: Test = (part) =>
  part.type === 'skill' ||
  has(/skill/, part.code) ||
  (isOwnOf('isClassMod', part) && !has(/^(body|rarity)$/, part.type) && !has(/body|rarity/, part.path));

const isBaseBody: Test = (part) =>
  BASE_BODIES.includes(lastNumberOf(part.record.id || part.record.fullId)) ||
  ((has(/main body/, part.type) || isMainPart(/body/)(part)) &&
    has(/legendary|epic|rare|common/, part.name)) ||
  has(/main body|body_0/, part.path) ||
  has(/part_body_0[1-5]/, part.code);

const BASE_RULES = [
  rule(({ item }) => item.isGrenade, 'base'),
  rule(({ item }) => item.isRepkit, 'baseBody'),
  otherwise('body'),
];

const STAT_RULES = [
  rule(isThirdStat, 'stat3_247'),
  rule(isSecondStat, 'stat2_247'),
  rule(isFirstStat, 'stat_247'),
];

/** The words of weapons come first, on every kind of item. */
const SORTING: readonly Rule[] = [
  rule(isPlainBody, 'body'),
  rule(isAccessory(/body/), 'bodyAccessory'),
  rule(({ type }) => has(/underbarrel/, type), 'underbarrel'),
  rule(isMainPart(/barrel/), 'barrel'),
  rule(isAccessory(/barrel/), 'barrelAccessory'),
  rule(({ type }) => has(/magazine/, type), 'magazine'),
  rule(isMainPart(/scope/), 'scope'),
  rule(isAccessory(/scope/), 'scopeAccessory'),
  rule(isGrip, 'grip'),
  rule(({ type }) => has(/foregrip/, type), 'foregrip'),
  rule(isStatModifier, 'statModifier'),
  rule((part) => isOwnOf('isShield', part) && isShieldBody(part), 'shield', 'baseBody', 'legendaryPart'),
  rule((part) => isFiledAs('shield')(part) || has(/shield/, part.code), 'shield'),
  { when: ({ type, path }) => has(/^base$/, type, path), chain: BASE_RULES },
  rule(isFiledAs('payload'), 'payload'),
  rule(isAugment, 'augment'),
  rule((part) => isOwnOf('isClassMod', part) && isFiledAs('body')(part), 'body'),
  rule(isSkill, 'skills'),
  forType(
    SHARED_TYPE.classMod,
    rule(isFiledAsFirmware, 'firmware234'),
    rule(isSpecialPerk, 'statspecial_234'),
    rule(isSecondPerk, 'stat2_234'),
    otherwise('stat234'),
  ),
  rule(isFiledAs('core'), 'core'),
  forType(SHARED_TYPE.enhancement, rule(isBaseBody, 'baseBody247'), rule(isFirmware, 'firmware247'), {
    when: isEnhancementStat,
    chain: STAT_RULES,
  }),
  forType(SHARED_TYPE.repkit, rule(isFiledAsFirmware, 'firmware243'), otherwise('parts243')),
  forType(SHARED_TYPE.grenade, rule(isFiledAsFirmware, 'firmware245'), otherwise('parts245')),
  forType(SHARED_TYPE.heavyWeapon, otherwise('firmware244')),
  forType(
    SHARED_TYPE.shield,
    rule(isFirmware, 'firmware246'),
    rule(isPrimary, 'primaryPerks246'),
    rule(isSecondary, 'secondaryPerks246'),
    otherwise('primaryPerks246'),
  ),
  forType(SHARED_TYPE.armorShield, otherwise('armor237')),
  forType(SHARED_TYPE.energyShield, otherwise('energy248')),
];

function follow(chain: readonly Rule[], candidate: Candidate): readonly Category[] {
  const found = chain.find(({ when }) => when(candidate));
  if (!found) return [];
  return 'into' in found ? found.into : follow(found.chain, candidate);
}

/** The slots for which a record is a candidate. Rarities and perks are that besides their other slot. */
export function categorizePart(item: Generation, record: ClassicPartRecord): Category[] {
  const candidate = { ...textsOf(record), item, record };
  const categories = [...follow(SORTING, candidate)];
  if (isNamedRarity(candidate) && (!item.isEnhancement || mayBeOwnRarity(item, record)))
    categories.push('rarity');
  if (has(/^manufacturer perk$|legendary perk/, candidate.type)) categories.push('manufacturerPerk');
  return categories;
}

/** Sorts the item's own parts, and those that its kind shares, into their slots; each part once. */
export function sortCandidates(item: Generation): void {
  const seen = new Set<string>();
  for (const record of [item.typeId, ...sharedTypesOf(item)].flatMap((typeId) =>
    recordsOfType(item, typeId),
  )) {
    const key = `${typeOf(item, record)}:${record.id || record.fullId}`;
    if (seen.has(key)) continue;
    seen.add(key);
    for (const category of categorizePart(item, record)) {
      const list = candidatesOf(item, category);
      list.push(record);
      item.partsByCategory.set(category, list);
    }
  }
}

/** Whether a slot has a candidate that it would take. */
export function categoryHasParts(item: Generation, category: Category): boolean {
  return candidatesOf(item, category).some((record) => crossTypesOf(category) || isOwn(item, record));
}
