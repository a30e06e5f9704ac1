/**
 * The game lists an item's parts slot by slot, and within a slot each part after those whose tags it needs.
 * Every sort here gives a new list; equals keep the order in which they came.
 */
import { groupBy } from '../../../../shared/group_by';
import type { RootDefinition } from '../../gamedata/record';
import { normalizeNumericPartSerial } from '../../serial/item_line';
import { buildCanonicalPartTypeMap } from '../roots/slot_order';
import type { LinePart } from './line_part';
import { getClassModPassiveTierMeta } from './passive_tiers';
import { lowerTags } from './tags';

/** Parts by slot, in the order in which the root names its slots; slots that it does not name come last. */
function sortPartsByCanonicalOrder<P extends LinePart>(parts: readonly P[], root: RootDefinition): P[] {
  const ranks = buildCanonicalPartTypeMap(root);
  const rankOf = (part: P) => ranks.get(part.partType) ?? ranks.size;
  return [...parts].sort((a, b) => rankOf(a) - rankOf(b));
}

/** The same, with the parts of every slot that the root names in the order of their tags, or tiers, too. */
export function sortPartsByCanonicalAndDependencyOrder<P extends LinePart>(
  parts: readonly P[],
  root: RootDefinition,
): P[] {
  const ranks = buildCanonicalPartTypeMap(root);
  const slots = groupBy(sortPartsByCanonicalOrder(parts, root), (part) => part.partType);
  return [...slots].flatMap(([slot, inSlot]) => {
    if (!ranks.has(slot)) return inSlot;
    if (slot === 'passive_points') return byTier(inSlot);
    const ordered = byDependency(inSlot);
    return ordered.every(({ isArrayBlock }) => isArrayBlock) ? ordered.sort(byNumber) : ordered;
  });
}

/** Puts parts that stand side by side and share a bracket list into the order of their tags. */
export function sortArrayBlockRunsByDependency<P extends LinePart>(parts: readonly P[]): P[] {
  return runsOf(parts, ({ arrayBlockKey }) => arrayBlockKey).flatMap(byDependency);
}

/** Cuts a list where the key changes; parts without a key stand alone. */
export function runsOf<P>(parts: readonly P[], keyOf: (part: P) => string | null): P[][] {
  const runs: P[][] = [];
  for (const part of parts) {
    const run = runs.at(-1);
    const key = keyOf(part);
    if (run && key !== null && keyOf(run[0]!) === key) run.push(part);
    else runs.push([part]);
  }
  return runs;
}

interface OrderViolation<P> {
  /** The slots of the parts as they stand, and as they should. */
  readonly observed: readonly string[];
  readonly expected: readonly string[];
  /** The parts in whose place one of another slot should stand. */
  readonly misplaced: readonly P[];
}

/** Whether the parts leave the order of the root's slots; null when they do not. */
export function detectCanonicalOrderViolation<P extends LinePart>(
  parts: readonly P[],
  root: RootDefinition,
): OrderViolation<P> | null {
  const found = parts.filter((part) => part.found);
  const observed = found.map((part) => part.partType);
  const expected = sortPartsByCanonicalOrder(found, root).map((part) => part.partType);
  const misplaced = found.filter((_, place) => observed[place] !== expected[place]);
  return misplaced.length ? { observed, expected, misplaced } : null;
}

const numberOf = (part: LinePart) => normalizeNumericPartSerial(part.serial);

/** By part number; parts without one stay where they are among their neighbours. */
function byNumber(a: LinePart, b: LinePart): number {
  const [first, second] = [numberOf(a), numberOf(b)];
  return first === null || second === null ? 0 : first - second;
}

function byTier<P extends LinePart>(parts: readonly P[]): P[] {
  const tiers = new Map(parts.map((part) => [part, getClassModPassiveTierMeta(part)]));
  return [...parts].sort((a, b) => {
    const [first, second] = [tiers.get(a), tiers.get(b)];
    if (!first || !second) return Number(!first) - Number(!second);
    return first.chainKey.localeCompare(second.chainKey) || first.tier - second.tier;
  });
}

/** Places one part after another: of those that need no part still to come, the one with the lowest number. */
function byDependency<P extends LinePart>(parts: readonly P[]): P[] {
  if (parts.length < 2) return [...parts];
  const addedBy = new Map<string, P[]>();
  for (const part of parts) {
    for (const tag of lowerTags(part.foundPart?.addtags))
      addedBy.set(tag, [...(addedBy.get(tag) ?? []), part]);
  }
  const waiting = new Map<P, Set<P>>();
  for (const part of parts) {
    const needed = new Set(
      lowerTags(part.foundPart?.dependencytags).flatMap((tag) => addedBy.get(tag) ?? []),
    );
    needed.delete(part);
    if (needed.size) waiting.set(part, needed);
  }
  let free = parts.filter((part) => !waiting.has(part));
  const ordered: P[] = [];
  while (free.length) {
    const next = numberOf(free[0]!) === null ? free[0]! : lowest(free);
    free.splice(free.indexOf(next), 1);
    ordered.push(next);
    const before = waiting.size;
    for (const [part, needed] of waiting) {
      if (needed.delete(next) && !needed.size) waiting.delete(part);
    }
    if (waiting.size < before) {
      const placed = new Set(ordered);
      free = parts.filter((part) => !placed.has(part) && !waiting.has(part));
    }
  }
  // What is left are parts that need each other.
  return [...ordered, ...[...waiting.keys()].sort(byNumber)];
}

const lowest = <P extends LinePart>(parts: readonly P[]): P =>
  parts.reduce((best, part) => ((numberOf(part) ?? Infinity) < (numberOf(best) ?? Infinity) ? part : best));
