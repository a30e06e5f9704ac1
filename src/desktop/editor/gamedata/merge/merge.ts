/*
 * Builds the game-data record in two stages that can each run in steps. `mergeInventories` joins
 * inventories into roots, tables and statistics, and `buildRecord` combines these with the side
 * tables, adding multipliers to the parts. `mergeMultipleFiles` does both at once for parsed
 * files, after sorting them by merge place and reading each inventory in its own format. A caller
 * that has its inventories already can use the two generators directly.
 */
import { atOnce, type Steps } from '../../../../shared/turns';
import { mergePlace } from '../load/file_set';
import { withMultipliers } from '../lookup/multipliers';
import type { DependencyTable, GameDataRecord, RootDefinition, TableItem } from '../record';
import { readExportedInventory } from './exported_inventory';
import { extractFromOriginalFormat, type Inventory } from './inventory_extraction';
import { InventoryMerge, type MergedInventory } from './inventory_merge';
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
  // The position is passed along with the name, and the sort works on the new array from `map`, so
  // `files` itself is not reordered.
  const ordered = files
    .map((file, position) => ({ file, place: mergePlace(file.name, position, false) }))
    .sort((a, b) => a.place - b.place)
    .map(({ file }) => file);
  const inventories = ordered.flatMap(({ name, data }) => {
    const inventory = inventoryOf(data);
    return inventory ? [{ name, inventory }] : [];
  });
  // Only raw inventory files are held back; an exported one goes both ways, as it may carry other
  // tables beside its roots.
  const others = ordered.filter(({ data }) => !hasTable(data, 'inv'));
  return atOnce(buildRecord(atOnce(mergeInventories(inventories)), mergeTables(others)));
}

/** The inventory in a file, if it holds one. */
function inventoryOf(data: unknown): Inventory | undefined {
  // The raw table is tried first, so a file with both is read as raw only. An empty
  // `rootDefinitions` list still counts as an inventory, which lets a file bring nothing but
  // tables or counts.
  if (hasTable(data, 'inv')) return extractFromOriginalFormat(data);
  return isRecord(data) && data.rootDefinitions ? readExportedInventory(data) : undefined;
}

/** Merges inventories, given in merge order. They stay as they are. */
export function* mergeInventories(files: readonly InventoryFile[]): Steps<MergedInventory> {
  const merge = new InventoryMerge();
  for (const { name, inventory } of files) yield* merge.add(inventory, name);
  // Read only after the last file, because the lists handed out are the merge's own.
  return { roots: merge.roots(), tables: merge.tables(), tableStatistics: merge.tableStatistics() };
}

/** Builds a record from its merged inventory and the merged other tables. */
export function* buildRecord(
  { roots, tables, tableStatistics }: MergedInventory,
  sideTables: SideTables,
): Steps<GameDataRecord> {
  const { multiplierStructs } = sideTables;
  const rootDefinitions: RootDefinition[] = [];
  const subItemsByTable = new Map<string, DependencyTable>();
  // Serves root entries and table items alike. With no structs to apply it returns the very list
  // it was given.
  const complete = <T extends TableItem>(parts: readonly T[]) =>
    multiplierStructs.size ? parts.map((part) => withMultipliers(part, multiplierStructs)) : parts;
  for (const root of roots) {
    rootDefinitions.push({ ...root, depEntries: complete(root.depEntries) });
    yield;
  }
  for (const [name, table] of tables) {
    subItemsByTable.set(name, { ...table, items: complete(table.items) });
    yield;
  }
  // The side tables are spread first so that the fields set here prevail. `totalSubItems` sums the
  // entries of the roots and can differ from the tables: a root with 3 entries may have 4 items
  // there, when one entry replaced another that its table still lists.
  return {
    ...sideTables,
    rootDefinitions,
    subItemsByTable,
    statistics: {
      totalRootDefinitions: rootDefinitions.length,
      totalSubItems: rootDefinitions.reduce((sum, { depEntries }) => sum + depEntries.length, 0),
      dependencyTables: tableStatistics,
      multiplierStructs: multiplierStructs.size,
    },
  };
}
