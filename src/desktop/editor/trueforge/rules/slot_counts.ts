/**
 * How many parts each slot of an item takes. The numbers stand in several places, from the generic root to the
 * composition itself; every step reads one of them, and a later step wins.
 */
import { partTypesOf } from '../../gamedata/lookup/slot_name';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { genericRootForCounts } from '../roots/families';
import { GRENADE_SLOTS, REPAIR_KIT_SLOTS } from '../roots/slot_order';
import { countRuleOf } from './allowed_parts';
import { compositionOn } from './composition';
import { type Item, isGrenade, isRepairKit } from './item';
import type { CompRules, CountRule, SlotRules } from './model';
import type { RuleSets } from './rule_sets';
import { countRule, impliedCount, inheritedCount, type SlotRule, slotRulesOf } from './slot_rule';

type Counts = Pick<SlotRules, 'partCounts'>;

/** Later counts take the place of earlier ones for the same name. */
const withCounts = ({ partCounts }: Counts, counts: Iterable<readonly [string, CountRule]>): Counts => ({
  partCounts: new Map([...partCounts, ...counts]),
});

const withOptionalSlots = (found: Counts, names: readonly string[], source: string): Counts =>
  withCounts(
    found,
    names
      .filter((name) => name && !found.partCounts.has(name))
      .map((name) => [name, impliedCount(0, source)]),
  );

/** The counts that the composition inherits. */
export function inheritedCounts(_: Item, { inherited }: RuleSets, found: Counts): Counts {
  return withCounts(
    found,
    inherited.map((rule) => [rule.name, inheritedCount(rule, 'basecomposition')]),
  );
}

/** The counts of the generic root's composition of the same key. */
export function genericCounts(item: Item, { generic }: RuleSets, found: Counts): Counts {
  const isHeavyWeapon = item.base?.rootKey?.includes('heavy_weapon_gadget');
  const rules = generic.filter(({ slot }) => !isHeavyWeapon || !/^(?:body|barrel)_acc$/.test(slot));
  return withCounts(
    found,
    rules.map((rule) => [rule.slot, inheritedCount(rule, 'base_generic')]),
  );
}

/** Slots that no rule counts take a part or none. */
export function uncountedSlots(item: Item, _: RuleSets, found: Counts): Counts {
  const { root, genericRoot } = item;
  const partTypes = [...partTypesOf(root), ...(genericRoot ? partTypesOf(genericRoot) : [])];
  let counts = withOptionalSlots(found, partTypes, 'parttypes_fallback');
  if (isRepairKit(item)) counts = withOptionalSlots(counts, REPAIR_KIT_SLOTS, 'repkit_parttypes_fallback');
  if (isGrenade(item)) counts = withOptionalSlots(counts, GRENADE_SLOTS, 'grenade_gadget_slots_fallback');
  return counts;
}

/** The counts of the rules that hold in the end. */
export function effectiveCounts(item: Item, { effective }: RuleSets, found: Counts): Counts {
  return withCounts(
    found,
    effective.flatMap((rule) => {
      const count = effectiveCount(item, rule);
      return count ? [[rule.slot, count] as const] : [];
    }),
  );
}

function effectiveCount(item: Item, rule: SlotRule): CountRule | null {
  const { ownCount, parts, slot } = rule;
  if (ownCount.hasMin || ownCount.hasMax) {
    const isOptional = isGrenade(item) && (slot === 'element' || slot === 'payload');
    return countRule(ownCount, 'manufacturer_explicit', isOptional ? 0 : 1);
  }
  if (parts.length) return impliedCount(1, 'current_comp_parts_implied_1_1');
  if (slot === 'element' && namesBareElement(item)) {
    return impliedCount(1, 'grenade_manufacturer_element_stub_implied_1_1');
  }
  return null;
}

/**
 * Whether a maker's grenade itself names an element slot without saying more. It then takes an element,
 * even where the generic grenade closes the slot.
 */
function namesBareElement(item: Item): boolean {
  const { composition, root, genericRoot, family } = item;
  if (!isGrenade(item) || family !== 'grenade_gadget' || !genericRoot || genericRoot === root) return false;
  return !!slotRulesOf(composition)?.some(
    ({ slot, parts, ownCount }) =>
      slot === 'element' && !parts.length && !ownCount.hasMin && !ownCount.hasMax,
  );
}

/** The composition of this key on a generic root; without the last words of the key, when need be. */
export function resolveBaseCompRulesEntryOnGenericRoot(genericRoot: RootDefinition | null, compKey: string) {
  const pieces = compKey.split('_');
  for (let tries = 0; tries < 10; tries++) {
    const found = compositionOn(genericRoot, pieces.join('_'));
    if (found) return found;
    if (pieces.length < 4 || pieces[0]?.toLowerCase() !== 'comp') return null;
    pieces.pop();
  }
  return null;
}

/** How many parts the slots of the generic root take for a composition, by slot name as written. */
function getBaseGenericRootPartCounts(
  data: GameDataRecord,
  root: RootDefinition,
  compKey: string,
): Map<string, CountRule> {
  const counts = new Map<string, CountRule>();
  const composition =
    compKey && resolveBaseCompRulesEntryOnGenericRoot(genericRootForCounts(data, root), compKey);
  for (const { name, count } of (composition && slotRulesOf(composition)) || []) {
    if (!counts.has(name)) counts.set(name, countRule(count, 'base_generic', 0));
  }
  return counts;
}

/** How many parts a slot takes in a builder: by the item's rules, else by the generic root's. Nothing without rules. */
export function builderCountOf(
  data: GameDataRecord,
  root: RootDefinition,
  rules: CompRules | null,
  slotName: string,
): CountRule | undefined {
  if (!rules) return undefined;
  return (
    countRuleOf(rules, slotName) ?? getBaseGenericRootPartCounts(data, root, rules.compKey).get(slotName)
  );
}
