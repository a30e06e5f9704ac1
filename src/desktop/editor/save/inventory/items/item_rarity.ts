import { lowerText } from '../../../../../shared/text';
import { rarityColors } from '../../../serial/rarity';
import type { ValidatedPart } from '../../../trueforge/validator/validated_part';

/** The rarities from the least rare on; a rank is a place in this list, counted from 1. */
const TIERS = Object.keys(rarityColors);
const PEARLESCENT = TIERS.length;
const TIER_WORD = new RegExp(`\\b(${TIERS.join('|')})\\b`, 'i');

/** The part numbers 4 to 8 stand for the ranks 1 to 5. */
const PART_NUMBER_OFFSET = 3;

/** The rank that a text of the game data names; 0 for none. */
function normalizeGameRarityRaw(raw: unknown): number {
  const text = lowerText(raw).replaceAll("'", '');
  if (/pearlescent|rarity06/.test(text)) return PEARLESCENT;
  const word = TIER_WORD.exec(text)?.[1];
  return TIERS.findIndex((tier) => tier.toLowerCase() === word) + 1;
}

/** The rank in a key such as `comp_05_legendary`. */
const inferRarityFromInvCompKey = (key: string) => Number(/^comp_0([1-6])/i.exec(key)?.[1] ?? 0);

function rankOfPart({ found, isQuotedKeyPart, partKey, foundPart }: ValidatedPart): number {
  if (!partKey || !(found || isQuotedKeyPart)) return 0;
  return (
    normalizeGameRarityRaw(foundPart?.rarity) ||
    normalizeGameRarityRaw(partKey) ||
    inferRarityFromInvCompKey(partKey) ||
    (/comp_06/i.test(partKey) ? PEARLESCENT : 0)
  );
}

/** A guess from the numbers alone, which any other part of such a number misleads. */
function getRarityFromDecoded(line: string): number {
  const typed = /\{247:([1-6])\}/.exec(line)?.[1];
  const simple = /\{([4-8])\}/.exec(line)?.[1];
  if (typed) return Number(typed);
  return simple ? Number(simple) - PART_NUMBER_OFFSET : 0;
}

/** The rarity of an item: that of its rarest part. Its line's numbers count only when its composition is not known. */
export function rarityOfItem(line: string, parts: readonly ValidatedPart[]): string | null {
  const hasComposition = parts.some((part) => part.partType === 'inv_comp' && rankOfPart(part) > 0);
  const base = hasComposition ? 0 : getRarityFromDecoded(line);
  return TIERS[parts.reduce((best, part) => Math.max(best, rankOfPart(part)), base) - 1] ?? null;
}
