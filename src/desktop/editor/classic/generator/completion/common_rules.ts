/** What the completion of several kinds of item has in common. */
import type { ClassicPartRecord } from '../../../host_catalogue/catalogue';
import { has, isFiledAsFirmware, rarityTest, textsOf, type WordTest } from '../../record_words';
import { addAnyOf, addFromCandidates, addRecord, localRarityParts } from '../adding';
import { type Generation, type HeldPart, isAnyWeapon, partsFromType, recordsOfType } from '../generation';
import type { Category } from '../slot_categories';

/** A rarity also by a section named "Rarity". */
export const isInRaritySection = rarityTest(/rarity/);

/** A rarity also by a section named "Rarity" or "Rarities". */
export const isInAnyRaritySection = rarityTest(/rarity|rarities/);

/** A skill may have a rarity's word in its name. */
export const isSkillPart: WordTest = ({ type, path }) => has(/skill/, type, path);

/** Whether any of the parts passes a test. */
export const holds = (parts: readonly HeldPart[], test: WordTest) =>
  parts.some(({ record }) => test(textsOf(record)));

/** Offers the first rarity that the item's type lists; where it lists none, any own candidate. */
export function addFirstRarity(
  item: Generation,
  isRarity: (record: ClassicPartRecord) => boolean,
  wantedType?: number,
): void {
  const first = recordsOfType(item).find(isRarity);
  if (first) addRecord(item, first, wantedType);
  else addAnyOf(item, localRarityParts(item), wantedType);
}

/** Sees to one firmware and one other part of a shared type. */
export function addSharedParts(item: Generation, typeId: number, firmware: Category, others: Category): void {
  const lacks = (test: WordTest) => !holds(partsFromType(item, typeId), test);
  if (!isAnyWeapon(item) && lacks(isFiledAsFirmware)) addFromCandidates(item, firmware);
  if (lacks((texts) => !isFiledAsFirmware(texts))) addFromCandidates(item, others);
}
