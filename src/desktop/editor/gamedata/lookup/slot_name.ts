import { listOf } from '../merge/tables';
import type { RootDefinition } from '../record';

const COMPOSITION_NAMES = new Set(['invcomp', 'inv_comp', 'invcomponent', 'inv_component']);
const FOLDED_NAMES = ['firmware', 'perk', 'body_ele', 'secondary_ele'];

/** The slot key of a dependency table's name: part types, tables and slots are compared by it. */
export function normalizeDepTableName(tableName: unknown): string {
  const name = String(tableName || '')
    .trim()
    .toLowerCase();
  if (!name) return 'unknown';
  if (COMPOSITION_NAMES.has(name)) return 'inv_comp';
  return FOLDED_NAMES.find((folded) => name.includes(folded)) ?? name;
}

/** A root's own slot names, as the game data write them. */
export function partTypesOf({
  parttypes,
  data,
}: Partial<Pick<RootDefinition, 'parttypes' | 'data'>>): readonly string[] {
  return Array.isArray(parttypes) ? parttypes : (listOf(data?.parttypes) as readonly string[]);
}
