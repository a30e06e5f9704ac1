/**
 * A composition states in rules which parts a slot takes and how many. Many state nothing and rely on the
 * composition that they are based on, on another root: a maker's shotgun on the generic weapon, a unique
 * shield on its shield type and through that on the generic shield.
 */
import { entriesOf, indexOf } from '../../gamedata/index';
import type { RootDefinition } from '../../gamedata/record';
import { familyOfRoot, familyOfType } from '../roots/families';
import { baseOf, baseReferenceOf, type Composition, compositionFact, compositionOn } from './composition';
import { type Item, isRepairKit } from './item';
import { type SlotRule, slotRulesOf } from './slot_rule';

type RuleSet = readonly SlotRule[];

export interface RuleSets {
  /** What the generic root states for the same composition. */
  readonly generic: RuleSet;
  /** What the composition takes over from the one that it is based on. */
  readonly inherited: RuleSet;
  /** What holds in the end: the composition's own rules over the inherited ones. */
  readonly effective: RuleSet;
}

/** Finds the rules that apply to an item. */
export function ruleSetsOf(item: Item): RuleSets {
  const { composition, root, genericRoot, family } = item;
  const own = slotRulesOf(composition);
  const generic = genericRules(item);
  const current =
    own ??
    findPartTypeSelectionRules(item, composition.key, family) ??
    findPartTypeSelectionRules(item, composition.key) ??
    generic;
  const inherited = inheritedRules(item) ?? (genericRoot === root ? current : null);
  const mayOverride = own !== null || !compositionFact(composition, 'basecomposition');
  return {
    generic: generic ?? [],
    inherited: inherited ?? [],
    effective:
      (inherited && current && mayOverride ? merged(inherited, current) : (inherited ?? current)) ?? [],
  };
}

/** Rules of the second set take the place of those for the same slot name in the first. */
function merged(first: RuleSet, second: RuleSet): RuleSet {
  return [...new Map([...first, ...second].map((rule) => [rule.name, rule])).values()];
}

const rulesOn = (root: RootDefinition | null | undefined, key: string) =>
  slotRulesOf(compositionOn(root, key));

function genericRules(item: Item): RuleSet | null {
  const { composition, base, root, genericRoot } = item;
  const sameKey = rulesOn(genericRoot, composition.key);
  if (sameKey || !genericRoot || genericRoot === root || !base || !isRepairKit(item)) return sameKey;
  // Repair kits write their generic compositions' keys in several ways; the grade's number is common to all.
  const grade = /\d+/.exec(base.compKey)?.[0];
  const compositions = entriesOf(genericRoot).slots.get('inv_comp') ?? [];
  return slotRulesOf(
    compositionOn(genericRoot, base.compKey) ??
      compositions.find(({ key }) => grade && key.includes(`_comp_${grade}`)) ??
      compositions[0],
  );
}

function inheritedRules(item: Item): RuleSet | null {
  const { data, composition, base, rootKey, genericRoot, family } = item;
  if (!base) return null;
  const { compKey, rootKey: baseRoot } = base;
  const index = indexOf(data);
  const fromHeavyWeapons = () =>
    baseRoot === 'heavy_weapon_gadget' ? rulesOn(index.root(baseRoot), compKey) : null;
  if (compKey === composition.key) return rootKey === baseRoot ? null : fromHeavyWeapons();

  const upTheChain = () =>
    findPartTypeSelectionRules(item, compKey, baseRoot || family, new Set([composition.key]));
  const isElsewhere = baseRoot && (baseRoot !== rootKey || (baseRoot !== 'weapon' && index.root('weapon')));
  if (!isElsewhere) return upTheChain();

  const between = compositionOn(index.root(baseRoot), compKey);
  if (baseRoot === 'energy_shield' || baseRoot === 'armor_shield') {
    const shield = fullReference(between, 'shield');
    return (shield ? rulesOn(genericRoot, shield) : null) ?? upTheChain() ?? rulesOn(genericRoot, compKey);
  }
  const weapon = baseRoot !== 'weapon' && fullReference(between, 'weapon');
  const weaponRules = weapon ? rulesOn(index.root('weapon'), weapon) : null;
  if (weaponRules) return merged(weaponRules, slotRulesOf(between) ?? []);
  return fromHeavyWeapons() ?? rulesOn(genericRoot, compKey) ?? upTheChain();
}

/** The key of the composition on the given root that a composition is based on. */
function fullReference(composition: Composition | undefined, rootKey: string): string | null {
  const base = composition && baseOf(composition);
  return base?.rootKey === rootKey ? base.compKey : null;
}

/**
 * The first rules stated by a composition or by those that it is based on, one after another.
 * Roots of the family of `preferredRoot`, a root key or item type, are searched first.
 */
function findPartTypeSelectionRules(
  item: Item,
  compKey: string,
  preferredRoot = '',
  visited = new Set<string>(),
): RuleSet | null {
  visited.add(compKey);
  const composition = findUnder(item, compKey, preferredRoot);
  if (!composition) return null;
  const rules = slotRulesOf(composition);
  const reference = baseReferenceOf(composition);
  if (rules || !reference) return rules;
  const base = baseOf(composition, { loose: true });
  if (!base) {
    console.warn(
      `[basecomposition] Could not parse basecomposition string: "${reference}" (compKey: ${compKey})`,
    );
    return null;
  }
  if (base.compKey === compKey) return null;
  if (visited.has(base.compKey)) {
    console.warn(
      `[basecomposition] Circular reference detected for compKey: ${base.compKey} (from basecomposition: ${reference}, resolving: ${compKey})`,
    );
    return null;
  }
  return findPartTypeSelectionRules(item, base.compKey, base.rootKey || familyOfType(preferredRoot), visited);
}

function findUnder(item: Item, compKey: string, preferredRoot: string): Composition | undefined {
  const { data, root, genericRoot } = item;
  const wanted = preferredRoot.trim().toLowerCase();
  const family = familyOfType(wanted);
  const isWanted = (candidate: RootDefinition) =>
    !wanted || candidate.key.toLowerCase() === wanted || familyOfRoot(candidate) === family;
  const others = genericRoot !== root ? genericRoot : null;
  const genericKey = others?.key.toLowerCase();
  const isVariantOfGeneric = (key: string) =>
    genericKey !== undefined && key !== genericKey && key.includes(genericKey);

  const first = wanted ? data.rootDefinitions.find(isWanted) : undefined;
  const known =
    compositionOn(first, compKey) ?? compositionOn(others, compKey) ?? compositionOn(root, compKey);
  if (known) return known;
  for (const candidate of data.rootDefinitions) {
    if (!isWanted(candidate) || isVariantOfGeneric(candidate.key.toLowerCase())) continue;
    const found = compositionOn(candidate, compKey);
    if (found) return found;
  }
  return indexOf(data).tableComposition(compKey);
}
