/*
 * Gathers roots and dependency tables from one inventory after another and hands out the joined
 * result. Each root key has a `MergingRoot` and each table name a `MergingTable`, and the two
 * follow different rules: a root may swap or refuse an entry, while a table takes each new place
 * of a part. `add` must run to its end for each file, in merge order, before the results are read,
 * because they share their lists with the merge.
 */
import { groupBy } from '../../../../shared/group_by';
import type { Steps } from '../../../../shared/turns';
import { partTypesOf } from '../lookup/slot_name';
import type { DepEntry, DependencyTable, RootDefinition, TableStatistics } from '../record';
import { remembered } from '../remembered';
import type { ExtractedRoot, Inventory } from './inventory_extraction';

export interface MergedInventory {
  readonly roots: readonly RootDefinition[];
  readonly tables: ReadonlyMap<string, DependencyTable>;
  readonly tableStatistics: ReadonlyMap<string, TableStatistics>;
}

/**
 * Joins the inventories of several files. The first file that brings a root or part keeps it;
 * later ones add parts and fill what is missing. The inventories stay as they are.
 */
export class InventoryMerge {
  readonly #roots = new Map<string, MergingRoot>();
  readonly #tables = new Map<string, MergingTable>();

  /**
   * May be called several times with one file name, for instance for pieces of a file; the name is
   * then noted once per root.
   */
  *add(inventory: Inventory, fileName: string): Steps {
    for (const root of inventory.roots) {
      const known = this.#roots.get(root.key);
      if (known) known.add(root, fileName);
      else this.#roots.set(root.key, new MergingRoot(root, fileName));
      yield;
    }
    for (const [name, { id, items, count = 0 }] of inventory.tables) {
      const table = remembered(this.#tables, name, () => new MergingTable(id));
      // Counts from several files add up, 40 and 25 to 65, but they matter only while the table
      // has no items.
      table.listedCount += count;
      for (const [at, item] of items.entries()) {
        table.add(item);
        // Long tables pause after the items at 499, 999 and so on, that is after each 500.
        if (at % 500 === 499) yield;
      }
      yield;
    }
  }

  roots(): RootDefinition[] {
    return [...this.#roots.values()].map((root) => root.definition());
  }

  /**
   * Tables known only by a count are left out here, though `tableStatistics` still reports them.
   */
  tables(): Map<string, DependencyTable> {
    return new Map(
      [...this.#tables]
        .filter(([, { items }]) => items.length)
        .map(([name, { id, items }]) => [name, { depTableId: id, items }]),
    );
  }

  /**
   * Real items come before listed counts: no items and a listed 12 give 12, three items and a
   * listed 12 give 3.
   */
  tableStatistics(): Map<string, TableStatistics> {
    return new Map(
      [...this.#tables].map(([name, { id, items, listedCount }]) => [
        name,
        { id, count: items.length || listedCount },
      ]),
    );
  }
}

class MergingTable {
  readonly items: DepEntry[] = [];
  /** The number that exported files give for a table whose items they do not list. */
  listedCount = 0;
  /** The places at which a root's parts stand in the table, by root and part. */
  readonly #known = new Map<string, Map<string, unknown[]>>();

  constructor(readonly id: number | string | null) {}

  add(item: DepEntry): void {
    const { rootKey, key, depIndex } = item;
    const parts = remembered(this.#known, rootKey, () => new Map<string, unknown[]>());
    const places = parts.get(key);
    // The comparison is strict, so two parts without a `depIndex`, both null, are one, but 1 and
    // '1' are two places.
    if (places?.includes(depIndex)) return;
    if (places) places.push(depIndex);
    else parts.set(key, [depIndex]);
    this.items.push(item);
  }
}

class MergingRoot {
  #root: ExtractedRoot;
  readonly #files: string[];
  readonly #entries: DepEntry[];
  /** Positions of the entries by part and table; built when a second file brings the root. */
  #positions: Map<string, number[]> | undefined;

  constructor(root: ExtractedRoot, fileName: string) {
    this.#root = root;
    this.#files = [fileName];
    // The copy lets later files change the list without touching the inventory. Repeated parts
    // within this first file are all kept.
    this.#entries = [...root.depEntries];
  }

  definition(): RootDefinition {
    return {
      ...this.#root,
      depEntries: this.#entries,
      sourceFile: this.#files[0]!,
      sourceFiles: this.#files,
    };
  }

  add(root: ExtractedRoot, fileName: string): void {
    const known = this.#root;
    const parttypes = partTypesOf(root);
    // A new object replaces the old one, since the first still belongs to the inventory. Part
    // types are taken over only if the root has none, and then go into `data` too, so that both
    // places agree.
    this.#root = {
      ...known,
      serialIndex: known.serialIndex ?? root.serialIndex,
      ...(known.serialindex?.index == null && root.serialindex && { serialindex: root.serialindex }),
      ...(parttypes.length > 0 &&
        partTypesOf(known).length === 0 && {
          parttypes,
          ...(known.data && { data: { ...known.data, parttypes } }),
        }),
    };
    for (const entry of root.depEntries) this.#addEntry(entry);
    if (!this.#files.includes(fileName)) this.#files.push(fileName);
  }

  /**
   * Looks for a known entry with the same `depIndex`, else takes the first with the same key and
   * table. At the same `depIndex`, only a missing number is filled in. At another one, an entry
   * with a number replaces one without; if both or neither have a number, the new one is added;
   * and if only the known one has a number, the new one is dropped. For example, with 12 known at
   * place 5, an entry without a number at place 8 is left out.
   */
  #addEntry(entry: DepEntry): void {
    const positions = this.#positionsOf(entry);
    const same = positions.find((position) => this.#entries[position]!.depIndex === entry.depIndex);
    const position = same ?? positions[0];
    const known = position === undefined ? undefined : this.#entries[position];
    if (position === undefined || !known) {
      this.#append(entry, positions);
    } else if (same !== undefined) {
      if (known.serialIndex === null && entry.serialIndex !== null) {
        this.#entries[position] = {
          ...known,
          serialIndex: entry.serialIndex,
          serialindex: entry.serialindex ?? known.serialindex,
        };
      }
    } else if (known.serialIndex === null && entry.serialIndex !== null) {
      // The whole entry changes, `depIndex` and tags included. Its key and table are the same, so
      // the index of positions still holds.
      this.#entries[position] = entry;
    } else if (known.serialIndex === null || entry.serialIndex !== null) {
      this.#append(entry, positions);
    }
  }

  /**
   * `positions` has to be the list held in the index, and the push has to come before the entry is
   * added: the length at that moment is the position it will get.
   */
  #append(entry: DepEntry, positions: number[]): void {
    positions.push(this.#entries.length);
    this.#entries.push(entry);
  }

  #positionsOf(entry: DepEntry): number[] {
    // Built once from the first file's entries; from then on `#append` keeps it up to date.
    this.#positions ??= groupBy(this.#entries.keys(), (position) => partIdentity(this.#entries[position]!));
    return remembered(this.#positions, partIdentity(entry), () => []);
  }
}

/**
 * The table is part of the identity, so a part of the same key in `barrel` and in `scope` makes
 * two entries.
 */
function partIdentity(entry: DepEntry): string {
  return `${entry.key}\n${entry.depTableName}`;
}
