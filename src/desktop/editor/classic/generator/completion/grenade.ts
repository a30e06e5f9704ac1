import { SHARED_TYPE } from '../../../host_catalogue/type_ids';
import { byWords, isFiledAs } from '../../record_words';
import { addFromCandidates, addRecord } from '../adding';
import { type Generation, heldParts, ownParts, recordsOfType } from '../generation';
import { addFirstRarity, addSharedParts, holds, isInAnyRaritySection } from './common_rules';

const isBase = isFiledAs('base');

/** Gives a grenade what it lacks of rarity, base, firmware and shared part. */
export function applyGrenadeRules(item: Generation): void {
  if (!holds(ownParts(item), isInAnyRaritySection)) addFirstRarity(item, byWords(isInAnyRaritySection));
  if (!hasBase(item)) addFromCandidates(item, 'base', { required: true });
  if (!hasBase(item)) addRecord(item, recordsOfType(item).find(byWords(isBase)));
  addSharedParts(item, SHARED_TYPE.grenade, 'firmware245', 'parts245');
}

function hasBase(item: Generation): boolean {
  const parts = heldParts(item).filter(({ part }) => part.type === 'simple' || part.typeId === item.typeId);
  return holds(parts, isBase);
}
