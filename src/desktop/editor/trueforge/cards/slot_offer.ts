/**
 * One slot of a card: of all parts that could fill it, those that the composition and the picks allow are offered.
 * The others are hidden, each with its reason.
 */
import type { DepEntry } from '../../gamedata/record';
import { isClosed } from '../rules/allowed_parts';
import type { CompRules, CountRule } from '../rules/model';
import { findPartDepEntryForRootContext } from '../rules/part_lookup';
import { exclusionConflicts, isPartValid, missingDependencies } from '../rules/part_test';
import { isNextTier, PASSIVES } from '../rules/passive_tiers';
import { getForwardScopedCompRulesForSlot } from '../rules/scoped_rules';
import { builderCountOf } from '../rules/slot_counts';
import { isInferredRequiredSlot } from '../rules/slot_options';
import { isOffered } from '../validator/part_origins';
import { isOfOtherCharacter } from './passives';
import type { SlotModel } from './slot_model';

/** A part that its tags or its origin keep out of its slot. */
export interface HiddenPart {
  readonly part: DepEntry;
  readonly missingTags: readonly string[];
  readonly excludedBy: readonly string[];
  /** Whether it belongs to an item type whose parts this item can't have. */
  readonly isForeign: boolean;
}

export interface SlotOffer {
  readonly table: string;
  /** The rules that the picks up to this slot make. */
  readonly rules: CompRules | null;
  readonly count: CountRule | undefined;
  /** How many parts the table has before the rules sort them out; null where they sort out none. */
  readonly filteredFrom: number | null;
  /** The parts that the rules allow, and those that are picked all the same. */
  readonly kept: readonly DepEntry[];
  /** The same; in the simple view only the picked ones once the slot is full. */
  readonly shown: readonly DepEntry[];
  readonly hidden: readonly HiddenPart[];
  /** Whether the composition closes the slot. */
  readonly isDisabled: boolean;
}

/** Sorts out the parts of one table. */
export function slotOffer(model: SlotModel, table: string): SlotOffer {
  const { data, root, picks, isSimple } = model;
  const parts = model.tables.get(table) ?? [];
  const isComposition = table === 'inv_comp';
  const rules = model.rules && getForwardScopedCompRulesForSlot(model, table, model.rules);
  const count = isComposition ? undefined : builderCountOf(data, root, model.rules, table);
  const isPicked = ({ key }: DepEntry) => picks.includes(key);
  const isFiltered = rules !== null && !isComposition;
  const { kept, hidden } = isFiltered ? sortOut(model, parts, table, rules) : { kept: parts, hidden: [] };
  const room = count?.max ?? 1;
  const picked = new Set(parts.filter(isPicked).map(({ key }) => key));
  const isFull = isSimple && room > 0 && picked.size >= room;
  return {
    table,
    rules,
    count,
    filteredFrom: isFiltered ? parts.length : null,
    kept,
    shown: isFull ? kept.filter(isPicked) : kept,
    hidden,
    isDisabled: isClosed(count),
  };
}

function sortOut(
  { data, root, picks }: SlotModel,
  parts: readonly DepEntry[],
  table: string,
  rules: CompRules,
) {
  const kept: DepEntry[] = [];
  const hidden: HiddenPart[] = [];
  const pickedParts = picks.flatMap((key) => findPartDepEntryForRootContext(data, root, key) ?? []);
  for (const part of parts) {
    const isPicked = picks.includes(part.key);
    if (!isPicked && table === PASSIVES && isOfOtherCharacter(data, root, part)) continue;
    const isForeign = !isOffered(data, root, part);
    // A picked part stays even when it no longer fits, so that it can be taken back.
    if (isPicked || (!isForeign && isPartValid(part, rules, table) && isNextTier(pickedParts, part, root))) {
      kept.push(part);
      continue;
    }
    const missingTags = missingDependencies(part, rules.tagPool);
    const excludedBy = exclusionConflicts(part, rules.tagPool, true);
    if (missingTags.length || excludedBy.length || isForeign)
      hidden.push({ part, missingTags, excludedBy, isForeign });
  }
  return { kept, hidden };
}

/** How many parts the slot takes, as its header says it. */
export function countText({ count, kept, table }: Pick<SlotOffer, 'count' | 'kept' | 'table'>): string {
  if (!count) return '[Count: Unknown (assumed 1-1)]';
  const { min, max, displayMin, displayMax } = count;
  const range = (from: number, to: number) => `[Count: ${from === to ? from : `${from}-${to}`}]`;
  if (displayMin !== null && displayMax !== null) return range(displayMin, displayMax);
  if (displayMin !== null) return `[Count: min ${displayMin} (assumed ${min}-${max})]`;
  if (displayMax !== null) return `[Count: max ${displayMax} (assumed ${min}-${max})]`;
  return isInferredRequiredSlot(count, kept.length, table)
    ? '[Count: 1 (inferred from available parts)]'
    : range(min, max);
}

/** How many parts are hidden, and for which reasons. */
export function hiddenLabel(hidden: readonly HiddenPart[]): string {
  if (hidden.every(({ isForeign }) => isForeign))
    return `${hidden.length} part(s) hidden - From another item type`;
  const lacks = hidden.some(({ missingTags }) => missingTags.length);
  const isExcluded = hidden.some(({ excludedBy }) => excludedBy.length);
  if (!isExcluded) return `${hidden.length} part(s) hidden - Missing dependency tags`;
  return lacks
    ? `${hidden.length} part(s) hidden - Missing dependency tags or excluded`
    : `${hidden.length} part(s) hidden - Excluded by selected parts`;
}
