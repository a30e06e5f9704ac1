/**
 * Whether a part that is on an item fills a slot. These rules are wider than those that sort the candidates:
 * a foregrip is sorted as one, and fills the slot of the grip as well.
 */
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { BASE_BODIES, PERK_NUMBERS, SHARED_TYPE, SKILLCRAFT } from '../../host_catalogue/type_ids';
import {
  has,
  isAccessory,
  isFiledAs,
  isFiledAsFirmware,
  isFirmware,
  isFirstStat,
  isMainPart,
  isPlainBody,
  isPrimary,
  isRarityLike,
  isSecondary,
  isSecondPerk,
  isSecondStat,
  isSpecialPerk,
  isStatModifier,
  isThirdStat,
  lastNumberOf,
  type RecordTexts,
  textsOf,
} from '../record_words';
import { fillsRepkitSlot, hasRepkitSign, REPKIT_SLOTS } from '../repkit_parts';
import { type Generation, type SinglePart, typeOf } from './generation';
import type { ByCategory, Category } from './slot_categories';

interface Subject extends RecordTexts {
  item: Generation;
  part: SinglePart;
  record: ClassicPartRecord;
}

type Test = (subject: Subject) => boolean;

const { classMod, repkit, heavyWeapon, grenade, shield, enhancement, armorShield, energyShield } =
  SHARED_TYPE;

const SKILL_TYPES = [254, 255, 256, 259];

const always: Test = () => true;
const numberOf = ({ record }: Subject) => lastNumberOf(record.id || record.fullId);
const isTyped = ({ part }: Subject, typeId: number) => part.type === 'typed' && part.typeId === typeId;
const isPerk: Test = ({ type, name }) => has(/perk/, type, name);
const saysFirmware: Test = ({ type, name, path }) => has(/firmware/, type, name, path);
const isAnyFirmware: Test = (subject) => saysFirmware(subject) || has(/firmware/, subject.code);

const isRepkitFirmware: Test = (subject) =>
  subject.record.partType === 'Firmware' ||
  isFiledAsFirmware(subject) ||
  has(/skillcraft/, subject.code, subject.name) ||
  (numberOf(subject) === SKILLCRAFT[repkit] && typeOf(subject.item, subject.record) === repkit);

const isOtherRepkitPart: Test = (subject) =>
  !isRepkitFirmware(subject) && !REPKIT_SLOTS.some((slot) => hasRepkitSign(slot, subject));

const isFirstPerk: Test = (subject) =>
  (has(/stat/, subject.code) || isPerk(subject)) && !isSecondPerk(subject) && !isSpecialPerk(subject);

const isNeitherBodyNorRarity: Test = ({ type, path, code, record }) =>
  !has(/body|rarity/, type, path, code) &&
  type !== 'comp' &&
  !has(/rarities/, path) &&
  !has(/comp_/, code) &&
  !record.rarity;

/** For parts that name one of the types. */
const TYPED_RULES: ByCategory<[typeIds: number[], test: Test]> = {
  firmware244: [[heavyWeapon], always],
  firmware243: [[repkit], isRepkitFirmware],
  firmware245: [[grenade], isAnyFirmware],
  firmware247: [[enhancement], saysFirmware],
  firmware234: [[classMod], isAnyFirmware],
  firmware246: [[shield], saysFirmware],
  ...Object.fromEntries(REPKIT_SLOTS.map((slot) => [slot, [[repkit], fillsRepkitSlot(slot)]])),
  parts243: [[repkit], isOtherRepkitPart],
  parts245: [[grenade], (subject) => !isAnyFirmware(subject)],
  stat3_247: [[enhancement], isThirdStat],
  stat2_247: [[enhancement], isSecondStat],
  stat_247: [[enhancement], (subject) => isFirstStat(subject) || has(/stat/, subject.name)],
  statspecial_234: [[classMod], isSpecialPerk],
  stat2_234: [[classMod], isSecondPerk],
  stat234: [[classMod], isFirstPerk],
  primaryPerks246: [[shield], (subject) => isPrimary(subject) || isPerk(subject)],
  secondaryPerks246: [[shield], isSecondary],
  armor237: [[armorShield], always],
  energy248: [[energyShield], always],
  skills: [SKILL_TYPES, isNeitherBodyNorRarity],
};

const isBody: Test = (subject) =>
  subject.item.isClassMod && subject.record.typeId === subject.item.typeId
    ? isFiledAs('body')(subject) && !has(/accessory|base/, subject.type)
    : isPlainBody(subject);

const isBaseBody: Test = (subject) => {
  const { item, part, type, name, path } = subject;
  if (isTyped(subject, enhancement)) {
    return BASE_BODIES.includes(part.value) || has(/body/, type, name) || has(/main body/, path);
  }
  return (item.isShield && isFiledAs('shield')(subject)) || isFiledAs('base')(subject);
};

const isShieldPerk: Test = (subject) => typeOf(subject.item, subject.record) === shield && isPerk(subject);

/** For every part that the typed rules did not accept. */
const GENERAL_RULES: ByCategory<Test> = {
  rarity: isRarityLike,
  body: isBody,
  bodyAccessory: isAccessory(/body/),
  barrel: isMainPart(/barrel/),
  barrelAccessory: isAccessory(/barrel/),
  magazine: ({ type }) => has(/magazine/, type),
  scope: isMainPart(/scope/),
  scopeAccessory: isAccessory(/scope/),
  grip: ({ type }) => has(/grip/, type),
  foregrip: ({ type }) => has(/foregrip/, type),
  underbarrel: ({ type }) => has(/underbarrel/, type),
  statModifier: isStatModifier,
  baseBody: isBaseBody,
  baseBody247: isBaseBody,
  base: isFiledAs('base'),
  legendaryPart: ({ type, path, name }) => has(/^augment$/, type, path) || has(/legendary/, type, name),
  legendaryPerks: ({ item, part, type }) =>
    (item.isEnhancement && PERK_NUMBERS.includes(part.value)) || has(/^(manufacturer perk|core)$/, type),
  shield: isFiledAs('shield'),
  core: isFiledAs('core'),
  payload: isFiledAs('payload'),
  augment: isFiledAs('augment'),
  primaryPerks246: (subject) => isShieldPerk(subject) && isPrimary(subject),
  secondaryPerks246: (subject) => isShieldPerk(subject) && isSecondary(subject),
  firmware246: (subject) =>
    subject.record.typeId === shield ? isFirmware(subject) : isTyped(subject, shield),
  armor237: ({ record }) => record.typeId === armorShield,
  energy248: ({ record }) => record.typeId === energyShield,
};

/** Whether a part fills a slot. One without a record fills none. */
export function partMatchesCategory(
  item: Generation,
  part: SinglePart,
  record: ClassicPartRecord | undefined,
  category: Category,
): boolean {
  if (!record) return false;
  const subject = { ...textsOf(record), item, part, record };
  const [typeIds = [], typedTest] = TYPED_RULES[category] ?? [];
  if (typeIds.some((typeId) => isTyped(subject, typeId)) && typedTest?.(subject)) return true;
  return GENERAL_RULES[category]?.(subject) ?? false;
}
