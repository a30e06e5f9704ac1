/** Which requirements one part of the item meets. It may meet several: every chain has its say. */

import type { KindFlags } from '../../classic/item_kinds';
import {
  has,
  isBetween,
  isSecondPerk,
  isSecondStat,
  isShieldBody,
  isSpecialPerk,
  isThirdStat,
} from '../../classic/record_words';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { madeRecord } from '../../host_catalogue/records';
import {
  BASE_BODIES,
  grenadeTypeIds,
  isEnhancementTypeId,
  PERK_NUMBERS,
  SHARED_TYPE,
  substatTypeOf,
} from '../../host_catalogue/type_ids';
import { formatPart, type ItemCodePart } from '../../serial/item_line';
import { factsOf, type PartFacts } from '../rules/part_facts';
import { type Chain, firstOf, otherwise, type Rule, sortPart, type Test } from '../rules/rule_chain';
import { grenadeSlot, isResistance, REPKIT_SLOT, SHIELD_PERK } from '../rules/shared_parts';
import { hasBoth, hasWithout, isDaedalusAmmo, isLicensed } from '../rules/signs';
import { hasTypedSkills } from '../skills/skill_records';
import type { Bucket } from '../slots';

/** An array is classified value by value. */
export type SinglePart = Exclude<ItemCodePart, { type: 'array' }>;

/** What is known about the item so far. */
export interface Checklist {
  kinds: KindFlags;
  currentTypeId: number;
  hasDaedalusAmmoSwitch: boolean;
  hasMaliwanElementSwitch: boolean;
  /** By slot the parts that meet it, as a line writes them, in the order of the item. */
  checklistStatus: Map<Bucket, Set<string>>;
}

interface Context extends Checklist {
  isSimple: boolean;
  /** The type that a typed part names; NaN for any other. */
  table: number;
  value: number;
  hasRecord: boolean;
  isListedUnder(slot: Bucket): boolean;
}

const BODY_ACCESSORY_TYPE = 4;
const NO_RECORD = madeRecord({});

const inTable =
  (typeId: number): Test<Context> =>
  (_, { table }) =>
    table === typeId;

const headings = ({ type, name, path }: PartFacts) => [type, name, path];
const texts = (part: PartFacts) => [...headings(part), part.stats, part.effects];

const isHeadedFirmware = (part: PartFacts) => has(/firmware/, ...headings(part));
const saysFirmware = (part: PartFacts) => isHeadedFirmware(part) || has(/firmware/, part.code);

const isMaliwanUnderbarrel = ({ code, path, category }: PartFacts) =>
  has(/part_secondary_elem/, code) || has(/licensed_underbarrel/, path) || has(/maliwan licensed/, category);

const isLicensedOnWeapon: Test<Context> = (part, { kinds }) =>
  kinds.isWeapon && isLicensed(part) && !isMaliwanUnderbarrel(part);

const IF_ENHANCEMENT_FIRMWARE: Rule = [isHeadedFirmware, 'firmware247'];
const IF_ENHANCEMENT_BODY: Rule = [
  (p) => has(/body/, p.type, p.name) || has(/main body/, p.path),
  'baseBody',
];
const IF_ENHANCEMENT_STAT: Rule = [
  (p) => has(/stat/, p.type, p.name) || has(/stats/, p.path),
  firstOf([isThirdStat, 'stat3_247'], [isSecondStat, 'stat2_247'], [otherwise, 'stat_247']),
];

/** A part that sounds like a body and like a stat counts as both. */
const ENHANCEMENT_SLOTS = [
  firstOf<Context>(
    [(_, { value }) => BASE_BODIES.includes(value), 'baseBody247'],
    IF_ENHANCEMENT_FIRMWARE,
    IF_ENHANCEMENT_STAT,
  ),
  firstOf(IF_ENHANCEMENT_FIRMWARE, IF_ENHANCEMENT_BODY, IF_ENHANCEMENT_STAT),
];

const CLASS_MOD_SLOT = firstOf<Context>(
  [
    (_, { hasRecord }) => !hasRecord,
    firstOf(
      [(_, { value }) => substatTypeOf(value) === 'Firmware', 'firmware234'],
      [(_, { value }) => substatTypeOf(value) === 'Perk', 'stat234'],
    ),
  ],
  [saysFirmware, 'firmware234'],
  [
    (p) => has(/perk/, ...headings(p)) || has(/stat/, p.code),
    firstOf([isSpecialPerk, 'statspecial_234'], [isSecondPerk, 'stat2_234'], [otherwise, 'stat234']),
  ],
);

const SHIELD_SLOT = firstOf<Context>(
  [isHeadedFirmware, 'firmware246'],
  [(p, { value }) => isResistance({ number: value, code: p.code }), 'resistance246'],
  [(p) => has(/resist/, p.name, p.type), 'resistance246'],
  [(p) => has(/perk/, ...headings(p)), SHIELD_PERK],
);

/** What the type in front of a typed part says, with or without a record. */
const BY_TABLE: readonly Chain<Context>[] = [
  [
    [inTable(BODY_ACCESSORY_TYPE), 'bodyAccessories'],
    [inTable(SHARED_TYPE.elements), 'element'],
    [inTable(SHARED_TYPE.heavyWeapon), 'firmware244'],
    [inTable(SHARED_TYPE.repkit), REPKIT_SLOT],
    [inTable(SHARED_TYPE.grenade), grenadeSlot({ isFirmware: saysFirmware })],
    [inTable(SHARED_TYPE.enhancement), ENHANCEMENT_SLOTS],
    [inTable(SHARED_TYPE.classMod), CLASS_MOD_SLOT],
    [inTable(SHARED_TYPE.shield), SHIELD_SLOT],
    [inTable(SHARED_TYPE.armorShield), 'armor237'],
    [inTable(SHARED_TYPE.energyShield), 'energy248'],
    [(_, { table }) => hasTypedSkills(table), 'skills'],
  ],
  [[isLicensedOnWeapon, (_, { table }) => table !== SHARED_TYPE.elements && 'licensedParts']],
];

/** The spawn codes are those of the bodies that switch a Daedalus weapon's ammo. */
const isBodyAccessory: Test = (p) =>
  p.typeId === BODY_ACCESSORY_TYPE ||
  hasBoth(/part_body_/, /part_body_mag|dad_|daedalus/, p.code) ||
  (p.type === 'manufacturer part' && hasBoth(/part_body_/, /mag_|ammo/, p.code)) ||
  hasBoth(/body/, /accessory/, ...texts(p));

const namesBarrel = (code: string, ...others: string[]) =>
  has(/part_barrel/, code) || hasWithout(/barrel/, /underbarrel|accessory/, ...others);

const isUnderbarrel = ({ type, code, stats, effects }: PartFacts) =>
  type !== 'barrel' &&
  !namesBarrel(code, stats, effects) &&
  (has(/underbarrel/, stats, effects) ||
    has(/part_underbarrel/, code) ||
    has(/^underbarrel( accessory)?$/, type));

const isSwitchedAmmo: Test<Context> = (part, { hasRecord, value, hasDaedalusAmmoSwitch }) =>
  hasRecord ? isDaedalusAmmo(part) : hasDaedalusAmmoSwitch && isBetween(value, 62, 65);

const isManufacturerPerk: Test<Context> = ({ type }, { currentTypeId, isSimple, table, value }) =>
  isEnhancementTypeId(currentTypeId) &&
  (type === 'manufacturer perk' || ((isSimple || table === currentTypeId) && PERK_NUMBERS.includes(value)));

const isSkill: Test<Context> = ({ type, name, path, record }, { isSimple, isListedUnder }) => {
  const sort = record.type?.toLowerCase() ?? '';
  const isSomethingElse =
    isListedUnder('body') ||
    hasWithout(/body/, /accessory|skill/, path) ||
    hasWithout(/body/, /accessory/, sort) ||
    has(/body|perk|rarity/, type, name) ||
    type === 'comp' ||
    has(/common|rare|epic|legendary/, name);
  return (
    isSimple &&
    !isSomethingElse &&
    (Boolean(record.skillName?.trim()) || type === 'skill' || has(/skill/, sort))
  );
};

/** What the words of a part's record say. */
const BY_WORDS: readonly Chain<Context>[] = [
  [
    [
      (p) => p.type === 'base' || has(/base/, p.path),
      (_, { currentTypeId }) => (grenadeTypeIds.has(currentTypeId) ? 'body' : 'baseBody'),
    ],
  ],
  [
    [
      (p) => has(/^augment$/, p.type, p.path),
      (_, { kinds }) => (kinds.isRepkit ? 'baseBody' : 'legendaryPart'),
    ],
  ],
  [
    [
      (p, { kinds, table, currentTypeId }) =>
        kinds.isShield && (p.typeId || table) === currentTypeId && isShieldBody(p),
      ['baseBody', 'legendaryPart'],
    ],
    [(p) => hasWithout(/body/, /accessory|base/, ...texts(p)), ['body', 'baseBody']],
  ],
  [[isBodyAccessory, 'bodyAccessories']],
  [[isUnderbarrel, 'underbarrel']],
  [[isSwitchedAmmo, 'daedalusAmmo']],
  [[(p, item) => item.hasMaliwanElementSwitch && isMaliwanUnderbarrel(p), 'maliwanLicensedUnderbarrel']],
  [[isLicensedOnWeapon, (p, { table }) => (p.typeId || table) !== SHARED_TYPE.elements && 'licensedParts']],
  [
    [(p) => hasBoth(/barrel/, /accessory/, ...texts(p)), 'barrelAccessories'],
    [(p) => !isUnderbarrel(p) && namesBarrel(p.code, ...texts(p)), 'barrel'],
  ],
  [
    [(p) => has(/magazine/, p.stats, p.effects), 'magazine'],
    [(p) => hasWithout(/magazine/, /accessory/, ...headings(p)), 'magazine'],
  ],
  [[(p) => hasWithout(/scope/, /accessory/, ...texts(p)), 'scope']],
  [[(p) => hasBoth(/scope/, /accessory/, ...texts(p)), 'scopeAccessory']],
  [
    [(p) => has(/foregrip/, p.code, ...texts(p)), 'foregrip'],
    [(p) => has(/grip/, p.code, ...texts(p)), 'grip'],
  ],
  [[(p) => hasBoth(/stat/, /modifier/, ...texts(p)), 'statModifier']],
  [[(p) => has(/comp/, p.type) || has(/rarity|rarities/, ...headings(p)), 'rarity']],
  [
    [isManufacturerPerk, 'legendaryPerks'],
    [(p) => has(/legendary/, p.type, p.name), 'legendaryPart'],
  ],
  [[isSkill, 'skills']],
];

/** Lists a part under a slot, once. */
export function listUnder({ checklistStatus }: Checklist, slot: Bucket, part: SinglePart): void {
  checklistStatus.set(slot, (checklistStatus.get(slot) ?? new Set<string>()).add(formatPart(part)));
}

/** Lists a part under every slot that it meets. */
export function processPartForChecklist(
  checklist: Checklist,
  part: SinglePart,
  record: ClassicPartRecord | undefined,
): void {
  const context: Context = {
    ...checklist,
    isSimple: part.type === 'simple',
    table: part.type === 'typed' ? part.typeId : Number.NaN,
    value: part.type === 'string' ? Number.NaN : part.value,
    hasRecord: Boolean(record),
    isListedUnder: (slot) => checklist.checklistStatus.get(slot)?.has(formatPart(part)) ?? false,
  };
  const chains = [
    ...(part.type === 'typed' ? BY_TABLE : []),
    ...(record || context.isSimple ? BY_WORDS : []),
  ];
  sortPart(chains, factsOf(record ?? NO_RECORD), context, (slot) => listUnder(checklist, slot, part));
}
