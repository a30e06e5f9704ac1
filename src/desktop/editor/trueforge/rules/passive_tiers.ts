/**
 * The passive skills of class mods come in chains of tiers: `passive_glow_tier_2` counts only after
 * `passive_glow_tier_1`. A mod's body may bring the first tiers of a chain itself.
 */
import type { DepEntry, RootDefinition } from '../../gamedata/record';
import type { LinePart } from './line_part';
import { lowerTags } from './tags';

export const PASSIVES = 'passive_points';

/** What the tiers need to know of a part. */
type TieredPart = Pick<LinePart, 'found' | 'foundPart' | 'partKey' | 'partType'>;

interface PassiveTier {
  readonly chainKey: string;
  readonly tier: number;
}

/** A tier as its tag writes it. */
const tierTag = ({ chainKey, tier }: PassiveTier) => `${chainKey}_tier_${tier}`;

/** Reads a tag such as `glow_tier_2`. */
function parseClassModTierToken(token: string): PassiveTier | null {
  const match = /^(\w+)_tier_([1-5])$/.exec(token.trim().toLowerCase());
  return match ? { chainKey: match[1]!, tier: Number(match[2]) } : null;
}

const tiersIn = (tags: readonly string[]) => tags.map(parseClassModTierToken).filter((tier) => tier !== null);

/** The chain and tier in a passive part's key: `passive_blue_1_1` and 3 for `passive_blue_1_1_tier_3`. */
export function parsePassivePointsTierKey(key: string): { chainBase: string; tier: number } | null {
  const match = /^(.*)_tier_([1-5])$/i.exec(key);
  return match ? { chainBase: match[1]!, tier: Number(match[2]) } : null;
}

/** The chain and tier of a passive part: by its key, else by its tags. */
export function getClassModPassiveTierMeta(part: TieredPart): PassiveTier | null {
  if (!part.foundPart || part.partType !== PASSIVES) return null;
  const ofKey = parsePassivePointsTierKey(part.partKey || part.foundPart.key);
  const chainKey = ofKey?.chainBase.replace(/^passive_/i, '').toLowerCase();
  if (ofKey && chainKey) return { chainKey, tier: ofKey.tier };
  const { addtags, dependencytags } = part.foundPart;
  return tiersIn(lowerTags(addtags))[0] ?? tiersIn(lowerTags(dependencytags))[0] ?? null;
}

export interface TierOrderIssue {
  /** The tag of the tier that should have come. */
  readonly expectedTag: string;
  readonly observedTag: string;
  readonly message: string;
}

/** The passive parts of a class mod that come before the tiers below them. */
export function detectClassModPassiveTierOrderIssues<P extends TieredPart>(
  parts: readonly P[],
  root: RootDefinition,
): Map<P, TierOrderIssue> {
  const issues = new Map<P, TierOrderIssue>();
  if (!root.key.toLowerCase().includes('classmod')) return issues;
  const nextTiers = new Map<string, number>();
  const broughtTiers = new Set<string>();
  const firstTier = (chainKey: string) => {
    let tier = 1;
    while (broughtTiers.has(tierTag({ chainKey, tier }))) tier++;
    return tier;
  };
  for (const part of parts) {
    if (!part.found || !part.foundPart) continue;
    if (part.partType !== PASSIVES) {
      for (const tier of tiersIn(lowerTags(part.foundPart.addtags))) broughtTiers.add(tierTag(tier));
      continue;
    }
    const observed = getClassModPassiveTierMeta(part);
    if (!observed) continue;
    const { chainKey } = observed;
    const tier = nextTiers.get(chainKey) ?? firstTier(chainKey);
    if (observed.tier === tier) {
      nextTiers.set(chainKey, tier + 1);
      continue;
    }
    const [expectedTag, observedTag] = [tierTag({ chainKey, tier }), tierTag(observed)];
    const message =
      observed.tier < tier
        ? `Repeated passive tier: the item already has ${observedTag}`
        : `Out-of-order passive tier selection: expected ${expectedTag} before ${observedTag}`;
    issues.set(part, { expectedTag, observedTag, message });
  }
  return issues;
}

/**
 * Whether a passive may come next to the parts that an item has. Whatever brings tiers besides the passives counts as
 * standing before them, as it does in the line.
 */
export function isNextTier(present: readonly DepEntry[], entry: DepEntry, root: RootDefinition): boolean {
  if (entry.depTableName !== PASSIVES) return true;
  const isPassive = ({ depTableName }: DepEntry) => depTableName === PASSIVES;
  const parts = [...present.filter((part) => !isPassive(part)), ...present.filter(isPassive), entry].map(
    (part) => ({ found: true, foundPart: part, partKey: part.key, partType: part.depTableName }),
  );
  return !detectClassModPassiveTierOrderIssues(parts, root).has(parts.at(-1)!);
}
