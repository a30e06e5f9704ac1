import type { MultiplierBucket, TableItem } from '../../gamedata/record';

export const MULTIPLIER_BUCKETS: readonly MultiplierBucket[] = ['Value', 'Scale', 'Add'];

/** What the parts of an item make of one stat together. */
export interface CombinedStat {
  readonly total: number;
  /** How many values went into it. */
  readonly sources: number;
}

/** Bucket → stat → the product of its scales, or the sum of its other values. Empty buckets are left out. */
export function combineBuildMultipliers(
  parts: readonly Pick<TableItem, 'multipliers'>[],
): Map<MultiplierBucket, Map<string, CombinedStat>> {
  const buckets = new Map<MultiplierBucket, Map<string, CombinedStat>>();
  for (const bucket of MULTIPLIER_BUCKETS) {
    const isScale = bucket === 'Scale';
    const neutral = isScale ? 1 : 0;
    const stats = new Map<string, CombinedStat>();
    for (const [stat, contributions] of parts.flatMap(({ multipliers }) => [
      ...(multipliers?.[bucket] ?? []),
    ])) {
      let { total, sources } = stats.get(stat) ?? { total: neutral, sources: 0 };
      for (const { value } of contributions) {
        // A scale of 0 is one that the data leave unset.
        const number = Number(value) || neutral;
        total = isScale ? total * number : total + number;
        sources++;
      }
      stats.set(stat, { total, sources });
    }
    if (stats.size) buckets.set(bucket, stats);
  }
  return buckets;
}
