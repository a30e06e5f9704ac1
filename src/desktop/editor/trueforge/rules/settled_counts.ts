import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import { countRuleOf, isClosed } from './allowed_parts';
import type { Item } from './item';
import type { CompRules, CountRule } from './model';
import type { TestedRules } from './part_test';
import { allowsZeroOptionMinBypass, hasQualifiedOption, isKnownByNameOnly } from './slot_options';
import { isPearlCount, PEARL_COUNT } from './slot_rule';

/** Gives pearlescent items their two pearl slots. */
export function pearlCounts(_: Item, { partCounts, tagPool }: TestedRules) {
  if (!tagPool.has('pearlescent')) return {};
  return { partCounts: new Map([...partCounts, ['pearl_elem', PEARL_COUNT], ['pearl_stat', PEARL_COUNT]]) };
}

/**
 * Settles how many parts the slots take against the parts that there are for them: a slot that may take
 * a part and has one to take needs it, and a slot that needs a part but has none may stay empty.
 */
export function settledCounts(item: Item, rules: TestedRules) {
  const partCounts = new Map<string, CountRule>();
  for (const [name, count] of rules.partCounts) partCounts.set(name, settled(item, rules, name, count));
  return { partCounts };
}

function settled({ data, root }: Item, rules: TestedRules, name: string, count: CountRule): CountRule {
  const slot = normalizeDepTableName(name);
  const { min, max, countSource, hasExplicitMin } = count;
  if (slot === 'unknown' || slot === 'inv_comp' || isClosed(count) || isPearlCount(count)) return count;
  if (slot === 'firmware') return { ...count, min: 0, max: Math.max(1, max), hasExplicitMin: false };
  if (min > 0) {
    if (hasQualifiedOption(data, root, rules, name)) return count;
    return { ...count, min: 0, max: Math.max(1, max), countSource: `${countSource}_zero_qualified_relaxed` };
  }
  const mayBeNeeded =
    max === 1 && !hasExplicitMin && !allowsZeroOptionMinBypass(slot) && !isKnownByNameOnly(countSource);
  if (!mayBeNeeded || !hasQualifiedOption(data, root, rules, name)) return count;
  return { ...count, min: 1, countSource: `${countSource}_tagpool_qualified_1_1` };
}

/** The slots that need a part, with the parts of which they must take one. */
export function forcedParts(_: Item, rules: TestedRules): Pick<CompRules, 'forcedParts'> {
  const { slotConstraints, allowedParts } = rules;
  const restricted = slotConstraints.size
    ? [...slotConstraints.values()].map(
        (constraint) => [constraint.slotName, constraint.allowedParts] as const,
      )
    : [...allowedParts];
  return {
    forcedParts: new Map(restricted.filter(([slotName]) => (countRuleOf(rules, slotName)?.min ?? 0) > 0)),
  };
}
