import { leadingInt } from '../../../../shared/text';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import { isRecord } from '../../gamedata/merge/tables';
import { remembered } from '../../gamedata/remembered';
import { type Composition, compositionFact } from './composition';
import type { CountRule } from './model';

/** What a composition says about one slot. */
export interface SlotRule {
  /** The slot's name as written. */
  readonly name: string;
  readonly slot: string;
  readonly parts: readonly string[];
  /** The count as every rule may give it. */
  readonly count: WrittenCount;
  /** The same with the older spellings, which only an item's own rules may use. Here even null counts as written. */
  readonly ownCount: WrittenCount;
}

interface WrittenCount {
  readonly min: number | null;
  readonly max: number | null;
  /** Whether a bound is written at all, readable or not. */
  readonly hasMin: boolean;
  readonly hasMax: boolean;
}

const read = new WeakMap<object, readonly SlotRule[]>();

/** The slot rules of a composition, in its order; null when it states none, which an empty list does not mean. */
export function slotRulesOf(composition: Composition | undefined): readonly SlotRule[] | null {
  const ruleSet = composition && compositionFact(composition, 'parttypeselectionrules');
  const pairs = isRecord(ruleSet) ? ruleSet.pairs : null;
  if (typeof pairs !== 'object' || pairs === null) return null;
  return remembered(read, pairs, () => Object.values(pairs).flatMap(readPair));
}

function readPair(pair: unknown): SlotRule[] {
  if (!isRecord(pair) || !pair.key) return [];
  const name = String(pair.key);
  const value = isRecord(pair.value) ? pair.value : {};
  const counts = isRecord(value.partcount) ? value.partcount : {};
  const min = wholeNumber(counts.min);
  const max = wholeNumber(counts.max);
  return [
    {
      name,
      slot: slotKeyOf(name),
      parts: Array.isArray(value.parts) ? [...new Set(value.parts.map(partKey).filter(Boolean))] : [],
      count: { min, max, hasMin: isWritten(counts.min), hasMax: isWritten(counts.max) },
      ownCount: {
        min: min ?? wholeNumber(value.minparts ?? value.minParts),
        max: max ?? wholeNumber(value.maxparts ?? value.maxParts),
        hasMin: 'min' in counts || 'minparts' in value || 'minParts' in value,
        hasMax: 'max' in counts || 'maxparts' in value || 'maxParts' in value,
      },
    },
  ];
}

function partKey(reference: unknown): string {
  return String((isRecord(reference) ? reference.part || reference.key : reference) || '');
}

const isWritten = (bound: unknown) => bound !== undefined && bound !== null;

function wholeNumber(value: unknown): number | null {
  const number = leadingInt(value, Number.NaN);
  return Number.isNaN(number) ? null : number;
}

/** The key under which a slot's constraint stands; a name made of blanks stands for itself. */
export function slotKeyOf(name: string): string {
  const slot = normalizeDepTableName(name);
  return slot === 'unknown' ? name.toLowerCase() : slot;
}

/**
 * The count rule for bounds as written. A bound that is missing becomes 1, save that nothing written at all
 * leaves the minimum to the caller. So a lone minimum of 2 gives 2..1, which no item can meet.
 */
export function countRule(written: WrittenCount, countSource: string, minWhenSilent: 0 | 1): CountRule {
  const { min, max, hasMin, hasMax } = written;
  return {
    min: min ?? (max === null ? minWhenSilent : 1),
    max: max ?? 1,
    displayMin: min,
    displayMax: max,
    isExplicit: hasMin || hasMax,
    hasExplicitMin: hasMin,
    hasExplicitMax: hasMax,
    countSource,
  };
}

const SILENT: WrittenCount = { min: null, max: null, hasMin: false, hasMax: false };

/** The count rule of a slot for which the data write no count. */
export function impliedCount(min: 0 | 1, countSource: string): CountRule {
  return countRule(SILENT, countSource, min);
}

/** The count of the two pearl slots, which a pearlescent item needs come what may. */
export const PEARL_COUNT: CountRule = {
  min: 1,
  max: 1,
  displayMin: 1,
  displayMax: 1,
  isExplicit: false,
  hasExplicitMin: true,
  hasExplicitMax: false,
  countSource: 'pearlescent_implied_1_1',
};

/** Whether a count is that one, or a copy of it. */
export const isPearlCount = (count: CountRule | null | undefined) =>
  count?.countSource === PEARL_COUNT.countSource;

/** The count that a generic or inherited rule gives its slot. */
export function inheritedCount(rule: SlotRule, countSource: string): CountRule {
  const needed = rule.parts.length > 0 && rule.slot !== 'firmware';
  return countRule(rule.count, countSource, needed ? 1 : 0);
}
