import { entriesOf, indexOf } from '../../gamedata/index';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../gamedata/record';
import { getBaseGenericRootForPartLookup } from '../roots/families';

/** A part as seen from a root: its own entry, else the generic root's, else the first of any root. */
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
