import { isRecord, isText, member, tableEntries } from '../merge/tables';
import { remembered } from '../remembered';

type PoolTable = 'itempoollist' | 'itempool';

/** The member that holds what a pool can drop. */
const CONTENTS = { itempoollist: 'itempools', itempool: 'items' } as const;

/** The compositions that a pool file can drop, each with the names of its pools. */
export function readItemPools(file: unknown, table: PoolTable): Map<string, Set<string>> {
  const pools = new Map<string, Set<string>>();
  for (const entry of tableEntries(file, table)) {
    for (const [name, definition] of Object.entries(entry)) {
      if (name === '__op' || !isRecord(definition)) continue;
      const pool = definition.value ?? definition;
      const poolName = String(member(member(pool, table), 'value') || name);
      for (const handle of handlesIn(member(member(pool, CONTENTS[table]), 'value') ?? pool)) {
        const composition = compositionOfHandle(handle);
        if (composition) remembered(pools, composition, () => new Set()).add(poolName);
      }
    }
  }
  return pools;
}

/** `weapon_ar.comp_05_legendary_x` for a handle that names `inv'Weapon_AR.Comp_05_Legendary_X'`. */
function compositionOfHandle(handle: string): string | null {
  const [, root = '', part = ''] = /inv'([^'.]+)\.([^']+)'/i.exec(handle) ?? [];
  const composition = part.trim().toLowerCase();
  return composition.startsWith('comp_') ? `${root.trim().toLowerCase()}.${composition}` : null;
}

/** All texts under members named "handle", however deep. */
function handlesIn(node: unknown): string[] {
  if (Array.isArray(node)) return node.flatMap(handlesIn);
  if (!isRecord(node)) return [];
  return Object.entries(node).flatMap(([name, value]) => {
    if (name !== 'handle') return handlesIn(value);
    const text = isRecord(value) ? value.value : value;
    return isText(text) ? [text] : [];
  });
}
