/*
 * Turns an exported file back into the `Inventory` shape that raw tables give, so that both kinds
 * can go through the same merge. Table counts and ids are collected first, since the listed items
 * then take over those entries and may need their ids. Roots and parts are brought to the expected
 * types on the way, with gaps in a part filled by `readPart` from its `item`.
 */
import type { DepEntry, Raw } from '../record';
import {
  type ExtractedRoot,
  type Inventory,
  type InventoryTable,
  readPart,
  text,
} from './inventory_extraction';
import { isRecord, listOf, member } from './tables';

/**
 * Reads the inventory of a file that the builder exported, or of one that was organised the same way.
 * Multipliers are left out: every merge works them out anew.
 */
export function readExportedInventory(file: Raw): Inventory {
  const tables = new Map<string, InventoryTable>();
  const statistics = [
    file.dependencyTables,
    file.dependencyTablesObj,
    member(file.statistics, 'dependencyTables'),
  ];
  for (const [name, table] of statistics.flatMap((list) => (isRecord(list) ? Object.entries(list) : []))) {
    // An entry is either a bare number or an object with `count`; whatever gives no number counts
    // as 0.
    const count = Number(isRecord(table) ? table.count : table) || 0;
    const known = tables.get(name);
    const id = known?.id ?? (member(table, 'id') as InventoryTable['id']) ?? null;
    // The lists may repeat a table, so the largest count wins instead of the sum: 40 and 25 give
    // 40.
    tables.set(name, { id, items: [], count: Math.max(count, known?.count ?? 0) });
  }
  for (const [name, table] of Object.entries(file.subItemsByTable ?? {})) {
    const id = (member(table, 'depTableId') as InventoryTable['id']) ?? tables.get(name)?.id ?? null;
    // Listed items replace the entry together with its count, even if the list is empty.
    tables.set(name, { id, items: listOf(member(table, 'items')).filter(isRecord).map(exportedPart) });
  }
  return { roots: listOf(file.rootDefinitions).filter(isRecord).map(readRoot), tables };
}

/**
 * The spread carries the root's other fields over; those named after it are converted, so an
 * `itembasename` that is an object becomes null.
 */
function readRoot(root: Raw): ExtractedRoot {
  return {
    ...(root as unknown as ExtractedRoot),
    key: String(root.key),
    inv: text(root.inv),
    itembasename: text(root.itembasename),
    basetype: text(root.basetype),
    manufacturer: text(root.manufacturer),
    serialIndex: root.serialIndex == null ? null : Number(root.serialIndex),
    depEntries: listOf(root.depEntries).filter(isRecord).map(exportedPart),
  };
}

/** What the file leaves out stands in the part's definition. */
function exportedPart({ multiplierLinks, multipliers, ...part }: Raw): DepEntry {
  const root = {
    key: String(part.rootKey ?? ''),
    serialIndex: (part.rootSerialIndex as number | null) ?? null,
  };
  const item = isRecord(part.item) ? part.item : null;
  const complete = readPart(root, part, String(part.key ?? part.inv ?? ''), item ?? {}, false);
  // Fields written in the file win over those worked out from `item`. The last three come after
  // the spread so that it cannot undo them: a part with only `inv: 'part_a'` still gets the key
  // `part_a`.
  return { ...complete, ...(part as Partial<DepEntry>), key: complete.key, rootKey: root.key, item };
}
