import { entriesOf, indexOf } from '../../gamedata/index';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import { getBaseGenericRootForPartLookup, statedTypeOf } from '../roots/families';
import { baseOf } from './composition';

const ancestors = new WeakMap<GameDataRecord, Map<RootDefinition, readonly RootDefinition[]>>();

/** The roots on which a root or its compositions are based, the nearest first: a shield's type, a heavy weapon's weapon. */
function ancestorsOf(data: GameDataRecord, root: RootDefinition): readonly RootDefinition[] {
  const known = remembered(ancestors, data, () => new Map<RootDefinition, readonly RootDefinition[]>());
  return remembered(known, root, () => {
    const found = new Set([root]);
    for (const heir of found) {
      const bases = (entriesOf(heir).slots.get('inv_comp') ?? []).map((entry) => baseOf(entry)?.rootKey);
      for (const key of [statedTypeOf(heir), ...bases]) {
        const base = key && indexOf(data).root(key);
        if (base) found.add(base);
      }
    }
    return [...found].slice(1);
  });
}

/**
 * A part as seen from a root: its own entry, else the generic root's, else that of a root on which it is based,
 * else the first of any root. Unrelated item types have parts of the same keys.
 */
export function findPartDepEntryForRootContext(
  data: GameDataRecord,
  root: RootDefinition,
  partKey: string,
  genericRoot: RootDefinition | null = getBaseGenericRootForPartLookup(data, root),
): DepEntry | null {
  if (!partKey) return null;
  return (
    entriesOf(root).entry(partKey) ??
    (genericRoot && entriesOf(genericRoot).entry(partKey)) ??
    ancestorsOf(data, root).flatMap((base) => entriesOf(base).entry(partKey) ?? [])[0] ??
    indexOf(data).entry(partKey)?.entry ??
    null
  );
}

/** The slot key of a part as seen from a root; null for unknown parts. */
export function resolvePartTableNameForRoot(
  data: GameDataRecord,
  root: RootDefinition,
  partKey: string,
): string | null {
  const entry = findPartDepEntryForRootContext(data, root, partKey);
  return entry?.depTableName ? normalizeDepTableName(entry.depTableName) : null;
}

/** The number of the root that lists a part; null when the data give none. */
export const ownerNumberOf = (data: GameDataRecord, entry: DepEntry) =>
  entry.rootSerialIndex ?? indexOf(data).root(entry.rootKey)?.serialIndex ?? null;
