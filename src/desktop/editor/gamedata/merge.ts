/*
 * Sorts parsed game-data files by merge place and joins them into one record. Inventories go one
 * after another into a single `InventoryMerge`, which collects roots and tables across files,
 * while `mergeTables` joins the other tables. `buildRecord` reads the merge out only when the last
 * inventory is in, adds multipliers to the parts and counts the totals. It works as a generator
 * with pauses, and `mergeMultipleFiles` runs it to its end in one go.
 */
import { readExportedInventory } from './exported_inventory';
import { mergePlace } from './file_set';
import { extractFromOriginalFormat, type Inventory } from './inventory_extraction';
import { InventoryMerge } from './inventory_merge';
import { withMultipliers } from './multipliers';
import type { DependencyTable, GameDataRecord, RootDefinition, TableItem } from './record';
import { atOnce, type Steps } from './steps';
import { mergeTables, type SideTables } from './table_merge';
import { hasTable, isRecord } from './tables';

/** A parsed game-data file. */
export interface GameFile {
  readonly name: string;
  readonly data: unknown;
}

/** What a file brings to the item roots. */
export interface InventoryFile {
  readonly name: string;
  readonly inventory: Inventory;
}

/** Merges any files, in any order, into a record. */
export function mergeMultipleFiles(files: readonly GameFile[]): GameDataRecord {
  // `map` makes a new array first, so the sort leaves the caller's list in its order.
  const ordered = files
    .map((file, position) => ({ file, place: mergePlace(file.name, position, false) }))
    .sort((a, b) => a.place - b.place)
    .map(({ file }) => file);
  const inventories = ordered.flatMap(({ name, data }) => {
    const inventory = inventoryOf(data);
    return inventory ? [{ name, inventory }] : [];
  });
  // An exported file passes this filter as well: it gives its roots above and its other tables
  // here.
  const others = ordered.filter(({ data }) => !hasTable(data, 'inv'));
  return atOnce(buildRecord(inventories, mergeTables(others)));
}

/** The inventory in a file, if it holds one. */
function inventoryOf(data: unknown): Inventory | undefined {
  if (hasTable(data, 'inv')) return extractFromOriginalFormat(data);
  return isRecord(data) && data.rootDefinitions ? readExportedInventory(data) : undefined;
}

/** Builds a record from inventories in merge order and the merged other tables. All of them stay as they are. */
export function* buildRecord(
  inventories: readonly InventoryFile[],
  tables: SideTables,
): Steps<GameDataRecord> {
  const merge = new InventoryMerge();
  // Order decides the outcome: a root keeps the fields of the first file that brings it, and later
  // files only fill gaps.
  for (const { name, inventory } of inventories) yield* merge.add(inventory, name);
  const { multiplierStructs } = tables;
  // Without multiplier structs the lists go on uncopied; otherwise `map` builds new ones and
  // leaves those of the merge alone.
  const complete = <T extends TableItem>(parts: readonly T[]) =>
    multiplierStructs.size ? parts.map((part) => withMultipliers(part, multiplierStructs)) : parts;
  const rootDefinitions: RootDefinition[] = [];
  for (const root of merge.roots()) {
    rootDefinitions.push({ ...root, depEntries: complete(root.depEntries) });
    yield;
  }
  const subItemsByTable = new Map<string, DependencyTable>();
  for (const [name, table] of merge.tables()) {
    subItemsByTable.set(name, { ...table, items: complete(table.items) });
    yield;
  }
  return {
    ...tables,
    rootDefinitions,
    subItemsByTable,
    statistics: {
      totalRootDefinitions: rootDefinitions.length,
      totalSubItems: rootDefinitions.reduce((sum, { depEntries }) => sum + depEntries.length, 0),
      dependencyTables: merge.tableStatistics(),
      multiplierStructs: multiplierStructs.size,
    },
  };
}
