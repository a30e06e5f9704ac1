import { afterColon, numberIn } from '../../../host_catalogue/records';
import { SHARED_TYPE } from '../../../host_catalogue/type_ids';
import { byWords, isAugment, isFiledAs, numberUnder } from '../../record_words';
import { safeAddPart } from '../adding';
import { type Generation, ownParts, recordsOfType } from '../generation';
import { getRandomItem } from '../random';
import { addSharedParts, holds, isInAnyRaritySection, isInRaritySection, isSkillPart } from './common_rules';

/** Gives a repkit what it lacks of firmware and shared part, and a legendary one its augment. */
export function applyRepkitRules(item: Generation): void {
  if (isLegendary(item) && !holds(ownParts(item), isFiledAs('augment'))) addAugment(item);
  addSharedParts(item, SHARED_TYPE.repkit, 'firmware243', 'parts243');
}

/** Of a repkit's rarities the one with the highest number is the legendary one. */
function isLegendary(item: Generation): boolean {
  const rarities = recordsOfType(item).filter(byWords(isInRaritySection));
  const highest = Math.max(0, ...rarities.map((record) => numberUnder(item.typeId, record) || 0));
  const parts = ownParts(item).filter(({ part }) => highest > 0 && part.value === highest);
  return holds(parts, (texts) => isInAnyRaritySection(texts) && !isSkillPart(texts));
}

/** The augment goes in as the item's own part, whichever type its id names. */
function addAugment(item: Generation): void {
  const augment = getRandomItem(recordsOfType(item).filter(byWords(isAugment)), item.random);
  if (augment) safeAddPart(item, { type: 'simple', value: numberIn(afterColon(augment.id) ?? augment.id) });
}
