/**
 * Parts are sorted by chains of rules. In a chain only the first rule that holds acts, even when it files the
 * part nowhere. The part then goes on to the next chain, unless that rule ends its turn.
 */
import type { Bucket } from '../slots';
import type { PartFacts } from './part_facts';

/** A question about a part; `C` is what else the rules of a table know. */
export type Test<C = unknown> = (part: PartFacts, context: C) => boolean | undefined;

/** Where a rule files a part: one bucket, several, none, or whatever a function says. */
export type Target<C = unknown> =
  Bucket | false | undefined | readonly Target<C>[] | ((part: PartFacts, context: C) => Target<C>);

export type Rule<C = unknown> = readonly [when: Test<C>, into: Target<C>, then?: 'ends' | 'ends if filed'];

export type Chain<C = unknown> = readonly Rule<C>[];

/** The condition of a chain's last rule. */
export const otherwise = () => true;

/** The target of a rule that only keeps a part from the rules after it. */
export const NOWHERE = false;

/** A chain as a target: the part goes where its first rule that holds says. */
export function firstOf<C = unknown>(...chain: Chain<C>): Target<C> {
  return (part, context) => chain.find(([when]) => when(part, context))?.[1];
}

function bucketsOf<C>(target: Target<C>, part: PartFacts, context: C): Bucket[] {
  if (!target) return [];
  if (typeof target === 'string') return [target];
  if (typeof target === 'function') return bucketsOf(target(part, context), part, context);
  return target.flatMap((each) => bucketsOf(each, part, context));
}

/** Takes a part through the chains, and reports each bucket as soon as a rule has named it. */
export function sortPart<C>(
  chains: readonly Chain<C>[],
  part: PartFacts,
  context: C,
  file: (bucket: Bucket) => void,
): void {
  for (const chain of chains) {
    const [, into, then] = chain.find(([when]) => when(part, context)) ?? [];
    const buckets = bucketsOf(into, part, context);
    for (const bucket of buckets) file(bucket);
    if (then === 'ends' || (then === 'ends if filed' && buckets.length)) return;
  }
}

export type Buckets = ReadonlyMap<Bucket, readonly PartFacts[]>;

/** Sorts a list. Each bucket keeps the list's order, and may hold a part twice. */
export function sortParts<C>(chains: readonly Chain<C>[], parts: readonly PartFacts[], context: C): Buckets {
  const buckets = new Map<Bucket, PartFacts[]>();
  for (const part of parts) {
    sortPart(
      chains,
      part,
      context,
      (bucket) => buckets.get(bucket)?.push(part) ?? buckets.set(bucket, [part]),
    );
  }
  return buckets;
}
