/**
 * What kind of item is being edited. The panel, the checklist and the two searches for candidates each go by
 * signs of their own, and may disagree about an odd type.
 */
import { lowerText } from '../../../shared/text';
import { type Kind, type KindFlags, sharedTypesOf } from '../classic/item_kinds';
import type { ClassicItem } from '../host_catalogue/lookup';
import { isFirstClassMod, SHARED_TYPE, SHIELD_PART_TYPES } from '../host_catalogue/type_ids';

/** In the order in which they win when several hold. */
const KIND_WORDS = {
  isHeavyWeapon: /heavy/,
  isRepkit: /rep ?kit/,
  isGrenade: /grenade|ordnance/,
  isClassMod: /class mod/,
  isShield: /shield/,
  isEnhancement: /enhancement/,
};

/** The other types on which an item draws. Weapons borrow from each other. */
export function borrowedTypes(kinds: KindFlags, ofWeapons: readonly number[]): readonly number[] {
  return kinds.isWeapon ? ofWeapons : sharedTypesOf(kinds);
}

/** Only what is nothing else can be a weapon. */
function orWeapon(kinds: KindFlags, soundsLikeOne: boolean): KindFlags {
  return { ...kinds, isWeapon: soundsLikeOne && !firstKind(kinds) };
}

function kindsOfText(text: string, weaponWords: RegExp): KindFlags {
  const lower = lowerText(text);
  const kinds = Object.entries(KIND_WORDS).map(([kind, words]) => [kind, words.test(lower)]);
  return orWeapon(Object.fromEntries(kinds), weaponWords.test(lower));
}

/** The kind whose requirements count. */
export function firstKind(kinds: KindFlags): Kind | undefined {
  return (Object.keys(kinds) as Kind[]).find((kind) => kinds[kind]);
}

/** The panel goes by the type's category. */
export const kindOfCategory = (category: string) => firstKind(kindsOfText(category, /weapon/));

/** The checklist goes by what the type selector shows. */
export const kindsOfOption = (text: string) => kindsOfText(text, /weapon|pistol|shotgun|smg|rifle/);

function typeTexts({ catalogue, typeId }: ClassicItem) {
  const type = catalogue.typeIdMap.get(typeId);
  const [category, name] = [lowerText(type?.category), lowerText(type?.name)];
  const isShield =
    SHIELD_PART_TYPES.includes(typeId) || [category, name].some((text) => text.includes('shield'));
  return { category, name, isShield };
}

/** Candidates from related types go by the type's id and record. */
export function lockedKinds(item: ClassicItem): KindFlags {
  const { catalogue, typeId } = item;
  const { category, name, isShield } = typeTexts(item);
  const kinds = {
    isEnhancement:
      typeId === SHARED_TYPE.enhancement ||
      KIND_WORDS.isEnhancement.test(`${category} ${name}`) ||
      catalogue.partsByTypeId.get(typeId)?.some(({ path }) => path?.includes('gadgets.enhancements')),
    isRepkit: typeId === SHARED_TYPE.repkit || category.includes('repkit'),
    isGrenade: typeId === SHARED_TYPE.grenade || KIND_WORDS.isGrenade.test(category),
    isClassMod: isFirstClassMod(typeId),
    isHeavyWeapon: typeId === SHARED_TYPE.heavyWeapon || KIND_WORDS.isHeavyWeapon.test(category),
    isShield,
  };
  return orWeapon(kinds, category.includes('weapon'));
}

/** Whether the catalogue calls a type an enhancement. */
export function isListedAsEnhancement({ typeIdMap }: ClassicItem['catalogue'], typeId: number): boolean {
  const type = typeIdMap.get(typeId);
  return type?.category === 'Enhancements' || KIND_WORDS.isEnhancement.test(lowerText(type?.name));
}

/** Candidates from all types go by the type's record too, and take the checklist's word for a repkit. */
export function unlockedKinds(item: ClassicItem, { isRepkit }: KindFlags): KindFlags {
  const { category, name, isShield } = typeTexts(item);
  return {
    isEnhancement: isListedAsEnhancement(item.catalogue, item.typeId),
    isGrenade: item.typeId === SHARED_TYPE.grenade || KIND_WORDS.isGrenade.test(`${category} ${name}`),
    isWeapon: category === 'weapon',
    isShield,
    isRepkit,
  };
}
