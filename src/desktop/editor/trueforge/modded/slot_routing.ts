import { entriesOf } from '../../gamedata/index';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { DepEntry, RootDefinition } from '../../gamedata/record';
import { PEARL_SLOTS } from '../roots/slot_order';
import { getAllowedPartsForTable } from '../rules/allowed_parts';
import type { CompRules } from '../rules/model';
import { MI_CROSS_TABLE } from './part_lines';

const STAT_SLOTS = ['stat_group1', 'stat_group2', 'stat_group3'];

/** The keys of the slots that an item has: those of its root's parts, and those that its rules count. */
function getModdedNativeSlotNormSet(root: RootDefinition, rules: CompRules | null): Set<string> {
  const counted = [...(rules?.partCounts.keys() ?? [])].map(normalizeDepTableName);
  const slots = new Set(['inv_comp', ...entriesOf(root).slots.keys(), ...counted]);
  slots.delete('unknown');
  return slots;
}

/**
 * The table under which the Modded builder lists a part: one of the item's own slots wherever it has one of that
 * kind, whichever root the part is from; else the table of parts without a slot.
 */
export function moddedTableNameNativeOrCross(
  root: RootDefinition,
  rules: CompRules | null,
  { key, depTableName }: Pick<DepEntry, 'key' | 'depTableName'>,
): string {
  const native = getModdedNativeSlotNormSet(root, rules);
  const own = normalizeDepTableName(depTableName);
  // The pearl slots stand in for each other.
  const slot =
    [own, ...(PEARL_SLOTS.includes(own) ? PEARL_SLOTS : [])].find((name) => native.has(name)) ??
    (rules && statSlotOf(key.toLowerCase(), rules, native));
  return slot ? (entriesOf(root).slots.get(slot)?.[0]?.depTableName ?? slot) : MI_CROSS_TABLE;
}

/** Class mods take their stats by the rules' lists, or by how the key begins. */
function statSlotOf(key: string, rules: CompRules, native: ReadonlySet<string>): string | undefined {
  const listsIt = (slot: string) =>
    [...(getAllowedPartsForTable(rules, slot) ?? [])].some((allowed) => allowed.toLowerCase() === key);
  const byPrefix = key.startsWith('stat2_')
    ? ['stat_group2', 'stat_group1']
    : key.startsWith('stat_')
      ? ['stat_group1']
      : [];
  return STAT_SLOTS.find(listsIt) ?? byPrefix.find((slot) => native.has(slot));
}
