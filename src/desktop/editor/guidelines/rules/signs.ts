/** The signs by which more than one table of rules knows a part. */

import type { KindFlags } from '../../classic/item_kinds';
import { has } from '../../classic/record_words';
import { BASE_BODIES } from '../../host_catalogue/type_ids';
import type { PartFacts } from './part_facts';

type Sign = (part: PartFacts) => boolean;

/** Whether one and the same text holds both words. */
export const hasBoth = (first: RegExp, second: RegExp, ...texts: string[]) =>
  texts.some((text) => first.test(text) && second.test(text));

/** Whether any of the texts holds the words, but not the unwanted ones. */
export const hasWithout = (words: RegExp, unwanted: RegExp, ...texts: string[]) =>
  texts.some((text) => words.test(text) && !unwanted.test(text));

/** The test for the parts of one type. */
export const ofType =
  (typeId: number): Sign =>
  (part) =>
    part.typeId === typeId;

/** A part type that is just a grade of rarity. */
export const GRADE = /^(legendary|epic|rare|uncommon|common)$/;

/** The spawn codes of a grenade's base. */
export const GRENADE_BASE = /part_ord|ord_grenade/;

/** A licensed part by anything but its spawn code. */
export const isFiledAsLicensed: Sign = ({ type, path, name, record }) =>
  has(/licensed/, path, name) || type === 'manufacturer part' || has(/Manufacturer Part/, record.path ?? '');

/** A part that one maker builds into the weapons of another. */
export const isLicensed: Sign = (part) => has(/licensed/, part.code) || isFiledAsLicensed(part);

/** The ammo to which a Daedalus weapon can switch. */
export const isDaedalusAmmo: Sign = ({ code }) => has(/part_secondary_ammo_(sg|smg|ar|ps)/, code);

/** The element to which a Maliwan weapon can switch. Exports spell the category in two ways. */
export const isSecondElement: Sign = ({ code, category }) =>
  has(/part_secondary_elem/, code) || has(/maliwan licen[sc]ed/, category);

/** The same for a weapon of another maker with Maliwan's underbarrel. */
export const isLicensedElement: Sign = (part) =>
  isSecondElement(part) ||
  has(/part_licensed_underbarrel/, part.code) ||
  has(/licensed_underbarrel/, part.path);

/** An underbarrel, or an accessory of one. */
export const isUnderbarrel: Sign = ({ type, path, code }) => has(/underbarrel/, type, path, code);

/** A foregrip, wherever the export has filed it. */
export const isForegrip: Sign = ({ type, path, code }) => has(/foregrip/, type, path, code);

/** Bodies are numbered 1 to 5; any other "part_body_" is an accessory, except on the given shields. */
export function isBodyAccessory({ type, path, code }: PartFacts, shieldBody: RegExp): boolean {
  if (hasBoth(/body/, /accessory/, type, path)) return true;
  return (
    hasWithout(/part_body_/, /part_body_(0[1-5]|[1-5]\b)/, code) &&
    type !== 'shield' &&
    !has(shieldBody, code)
  );
}

/** A barrel's accessories carry its number and a letter. */
export const isBarrelAccessory: Sign = ({ type, path, code }) =>
  hasBoth(/barrel/, /accessory/, type, path, code) || has(/part_barrel_\d+_[a-z]\b/, code);

/** Ask for accessories and underbarrels first. */
export const isBarrel: Sign = (part) =>
  has(/barrel/, part.type) || (has(/barrel/, part.code) && !isLicensed(part));

/** A scope's accessory by its part type or its section. */
export const isScopeAccessory: Sign = ({ type, path }) => hasBoth(/scope/, /accessory/, type, path);

/** A gadget's base: what a body is to a weapon. */
export const isBase: Sign = ({ type, path }) => type === 'base' || path === 'base';

/** The same; on a grenade the spawn code tells it too. */
export const isBaseFor = (part: PartFacts, { isGrenade }: KindFlags) =>
  isBase(part) || (isGrenade && has(GRENADE_BASE, part.code));

/** A composition, which is how the game files a rarity, by the part type or the spawn code. */
export const isComposition: Sign = ({ type, code }) => has(/rarity|^comp$/, type) || has(/comp_/, code);

/** A composition, a part with a grade, or one from a section of rarities. */
export const isFiledAsRarity: Sign = (part) =>
  isComposition(part) || has(/rarities/, part.path) || Boolean(part.record.rarity);

/** The same, or the word in its path or spawn code. */
export const hasRaritySigns: Sign = (part) => isFiledAsRarity(part) || has(/rarity/, part.path, part.code);

/** A manufacturer perk of an enhancement, by its texts. */
export const isCore: Sign = ({ code, name, text }) => has(/part_core/, code, name, text);

/** An enhancement's base body by its number, or by the section that it stands in. */
export const isMainBody: Sign = ({ number, type, path }) =>
  BASE_BODIES.includes(number) || type === 'main body' || has(/main body/, path);
