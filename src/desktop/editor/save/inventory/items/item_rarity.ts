import type { ValidatedPart } from '../../../trueforge/validator/validated_part';
import { inferRarityFromInvCompKey, normalizeGameRarityRaw, rarest } from './rarity_tiers';

function tierOfPart({ found, isQuotedKeyPart, partKey, foundPart }: ValidatedPart): string | undefined {
  if (!partKey || !(found || isQuotedKeyPart)) return undefined;
  return (
    normalizeGameRarityRaw(foundPart?.rarity) ??
    normalizeGameRarityRaw(partKey) ??
    inferRarityFromInvCompKey(partKey) ??
    (/comp_06/i.test(partKey) ? 'pearlescent' : undefined)
  );
}

/** The rarity of an item: that of its rarest part. The guess counts only when its composition is not known. */
export function rarityOfItem(parts: readonly ValidatedPart[], guess: string | null): string | null {
  const hasComposition = parts.some((part) => part.partType === 'inv_comp' && tierOfPart(part));
  const base = hasComposition ? null : guess;
  return rarest([base ?? '', ...parts.map(tierOfPart)]) ?? base;
}
