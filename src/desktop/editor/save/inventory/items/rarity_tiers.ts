/** The six rarities, and how the game data spell them. A tier is a rarity's name in lower case. */
import { lowerText } from '../../../../../shared/text';
import { rarityColors } from '../../../serial/rarity';

/** From the least rare on. */
export const TIERS = Object.keys(rarityColors).map((name) => name.toLowerCase());

const TIER_WORD = new RegExp(`\\b(?:${TIERS.join('|')})\\b`);

/** A rarity as cards name it. */
export const rarityName = (rarity: string) => rarity.charAt(0).toUpperCase() + rarity.slice(1).toLowerCase();

/** The name of the rarest of some rarities; a word that is none of the six never counts. */
export function rarest(rarities: readonly (string | undefined)[]): string | undefined {
  const tiers = rarities.map((rarity) => lowerText(rarity).replace(/^pearl$/, 'pearlescent'));
  const best = TIERS.findLast((tier) => tiers.includes(tier));
  return best && rarityName(best);
}

/** The tier that a text of the game data names. */
export function normalizeGameRarityRaw(raw: unknown): string | undefined {
  const text = lowerText(raw).replaceAll("'", '');
  return /pearlescent|rarity06/.test(text) ? 'pearlescent' : TIER_WORD.exec(text)?.[0];
}

/** The tier in a key such as `comp_05_legendary`. */
export const inferRarityFromInvCompKey = (key: string) => TIERS[Number(/^comp_(\d\d)/i.exec(key)?.[1]) - 1];
