/**
 * What there is to choose from for a slot. Whether an item needs a part depends on it: a slot for which the game has
 * nothing to offer may stay empty.
 */
import { distinctIgnoringCase } from '../../../../shared/text';
import { entriesOf, indexOf } from '../../gamedata/index';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import { ruleFamilyOf } from '../roots/families';
import { countRuleOf, getAllowedPartsForTable, isClosed, slotValue } from './allowed_parts';
import type { CountRule, SlotRules } from './model';
import { isPartValid, type TestedRules } from './part_test';
import { isPearlCount } from './slot_rule';

const hasOptions = (slot: string) => slot !== 'unknown' && slot !== 'inv_comp';

/** How many parts a slot may choose from, their tags aside. */
function getAvailableOptionCountForSlot(
  root: RootDefinition,
  rules: SlotRules | null,
  slotName: string,
): number {
  const slot = normalizeDepTableName(slotName);
  if (!hasOptions(slot)) return 0;
  return getAllowedPartsForTable(rules, slotName)?.size ?? entriesOf(root).slots.get(slot)?.length ?? 0;
}

/** The parts that a slot may take while the given tags are in play. */
export function getDependencyQualifiedDepEntriesForSlot(
  data: GameDataRecord,
  root: RootDefinition,
  rules: SlotRules,
  slotName: string,
  tagPool: ReadonlySet<string>,
): DepEntry[] {
  const scoped = { ...rules, tagPool };
  const options = candidates(data, root, rules, slotName);
  const lacksPearls = !options.length && isPearlCount(countRuleOf(rules, slotName));
  return (lacksPearls ? genericWeaponParts(data, slotName) : options).filter((entry) =>
    isPartValid(entry, scoped, slotName),
  );
}

/**
 * What to offer for a weapon's slot that has no parts of its own and that no rule fills from the generic weapon, as
 * with Torgue's and Daedalus's elements. The slot may take these parts, but never needs one because of them.
 */
export function getUnlistedWeaponParts(
  data: GameDataRecord,
  root: RootDefinition,
  rules: TestedRules,
  slotName: string,
): DepEntry[] {
  if (ruleFamilyOf(root) !== 'weapon' || candidates(data, root, rules, slotName).length) return [];
  return genericWeaponParts(data, slotName).filter((entry) => isPartValid(entry, rules, slotName));
}

function genericWeaponParts(data: GameDataRecord, slotName: string): readonly DepEntry[] {
  const weapon = indexOf(data).root('weapon');
  return (weapon && entriesOf(weapon).slots.get(normalizeDepTableName(slotName))) ?? [];
}

/** Whether a slot has any part to take under the rules' own tags. */
export function hasQualifiedOption(
  data: GameDataRecord,
  root: RootDefinition,
  rules: TestedRules,
  slotName: string,
): boolean {
  return candidates(data, root, rules, slotName).some((entry) => isPartValid(entry, rules, slotName));
}

/** Families whose roots list too little themselves: their generic root has the rest. */
const SPARSE_FAMILIES = ['classmod', 'enhancement'];

/** All rules of one composition share their constraints, and with them the parts that its slots choose from. */
const candidatesOf = new WeakMap<SlotRules['slotConstraints'], Map<string, readonly DepEntry[]>>();

function candidates(
  data: GameDataRecord,
  root: RootDefinition,
  rules: SlotRules,
  slotName: string,
): readonly DepEntry[] {
  const bySlot = remembered(
    candidatesOf,
    rules.slotConstraints,
    () => new Map<string, readonly DepEntry[]>(),
  );
  return remembered(bySlot, slotName, () => findCandidates(data, root, rules, slotName));
}

function findCandidates(
  data: GameDataRecord,
  root: RootDefinition,
  rules: SlotRules,
  slotName: string,
): readonly DepEntry[] {
  const slot = normalizeDepTableName(slotName);
  if (!hasOptions(slot)) return [];
  const index = indexOf(data);
  const found = new Map<string, DepEntry>();
  for (const entry of entriesOf(root).slots.get(slot) ?? []) {
    if (entry.key) found.set(entry.key.toLowerCase(), entry);
  }
  for (const allowed of getAllowedPartsForTable(rules, slotName) ?? []) {
    const key = allowed.toLowerCase();
    const entry = found.has(key) ? undefined : index.entry(key, slot)?.entry;
    if (entry) found.set(key, entry);
  }
  if (found.size) return [...found.values()];
  const family = SPARSE_FAMILIES.find((key) => root.key.toLowerCase().includes(key));
  const generic = family && index.root(family);
  return (generic && entriesOf(generic).slots.get(slot)) || [];
}

/** Slots that never need more parts than there are for them. */
export const allowsZeroOptionMinBypass = (slot: string) =>
  slot.endsWith('_acc') || slot === 'barrel_licensed';

/**
 * Slots known only from a root's list of slots never need a part. Those known from the lists for all repair kits and
 * grenades may need one.
 */
export const isKnownByNameOnly = (countSource: string) => countSource.startsWith('parttypes_fallback');

/** Whether a slot needs a part although no rule gives it a minimum. */
export function isInferredRequiredSlot(
  count: CountRule | null | undefined,
  availableOptions: number,
  slotName = '',
): boolean {
  if (!count || normalizeDepTableName(slotName) === 'firmware') return false;
  return (
    !count.hasExplicitMin && !isClosed(count) && !isKnownByNameOnly(count.countSource) && availableOptions > 0
  );
}

/** How many parts a slot needs. Callers that know better how many options there are pass their number. */
export function resolveRequiredMinForSlot(
  count: CountRule | null | undefined,
  root: RootDefinition,
  rules: SlotRules | null,
  slotName: string,
  { availableOptions }: { readonly availableOptions?: number } = {},
): number {
  const slot = normalizeDepTableName(slotName);
  if (slot === 'firmware') return 0;
  const options = Math.max(0, availableOptions ?? getAvailableOptionCountForSlot(root, rules, slotName));
  if (!options) return count && isPearlCount(count) ? count.min : 0;
  // A slot without any count rule needs a part as soon as it has one to choose.
  const isInferred = !count || isInferredRequiredSlot(count, options);
  const required = count?.hasExplicitMin ? count.min : isInferred ? 1 : 0;
  return allowsZeroOptionMinBypass(slot) ? Math.min(required, options) : required;
}

export interface SlotConstraintDiagnostic {
  readonly slotName: string;
  readonly normalizedSlot: string;
  readonly source: string;
  readonly inherited: boolean;
  readonly allowedParts: readonly string[];
  readonly allRootParts: readonly string[];
  readonly excludedParts: readonly string[];
}

const diagnostics = new WeakMap<SlotRules['slotConstraints'], readonly SlotConstraintDiagnostic[]>();

/** For each restricted slot, which of the root's parts it takes and which not. */
export function buildSlotConstraintDiagnostics(
  root: RootDefinition,
  { slotConstraints }: Pick<SlotRules, 'slotConstraints'>,
): readonly SlotConstraintDiagnostic[] {
  return remembered(diagnostics, slotConstraints, () => diagnose(root, slotConstraints));
}

function diagnose(
  root: RootDefinition,
  slotConstraints: SlotRules['slotConstraints'],
): SlotConstraintDiagnostic[] {
  return [...slotConstraints.values()]
    .map(({ slotName, normalizedSlot, source, inherited, allowedParts }) => {
      const allowed = [...allowedParts].filter(Boolean);
      const entries = entriesOf(root).slots.get(normalizedSlot) ?? [];
      const ownParts = distinctIgnoringCase(
        entries.flatMap((entry) => [entry.key.trim(), slotValue(entry, entry.depTableName).trim()]),
      );
      const allRootParts = ownParts.length ? ownParts : distinctIgnoringCase(allowed);
      const isAllowed = new Set(allowed.map((key) => key.toLowerCase()));
      return {
        slotName,
        normalizedSlot,
        source,
        inherited,
        allowedParts: allowed,
        allRootParts,
        excludedParts: allRootParts.filter((key) => !isAllowed.has(key.toLowerCase())),
      };
    })
    .filter(({ allowedParts }) => allowedParts.length)
    .sort((a, b) => a.slotName.localeCompare(b.slotName));
}
