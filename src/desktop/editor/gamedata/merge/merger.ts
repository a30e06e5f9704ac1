import { nextTurn } from '../../../../shared/time';
import { inTurns, type Steps } from '../../../../shared/turns';
import { inventoryTexts } from '../load/inventory_text';
import { type Reader, SharedReading, startReader } from '../load/table_readers';
import type { Manifests } from '../manifests/manifests';
import type { GameDataRecord } from '../record';
import { readExportedInventory } from './exported_inventory';
import { type Inventory, InventoryExtraction } from './inventory_extraction';
import { buildRecord, type InventoryFile, mergeInventories } from './merge';
import type { FileBytes, InventoryPiece, MergedTables } from './merge_session';
import { isRecord } from './tables';

export interface LoadedData {
  readonly record: GameDataRecord;
  readonly manifests: Manifests;
}

type PlacedInventory = InventoryFile & { readonly place: number };

/**
 * Reads and merges game-data files. Inventories are by far the largest and end up on the page as a whole,
 * so the page reads them itself, in short turns; meanwhile workers read and merge everything else.
 */
export class Merger {
  #merged: readonly PlacedInventory[] = [];
  #waiting: PlacedInventory[] = [];
  #tables: Promise<MergedTables> | undefined;
  #line: Promise<unknown> = Promise.resolve();

  constructor(private readonly reader: Reader) {}

  /** Reads a file for the next merge; rejects with what is wrong with it. */
  async read(file: FileBytes): Promise<void> {
    const inventory = new PiecedInventory();
    const texts = inventoryTexts(new Uint8Array(file.bytes));
    const first = texts.next();
    if (first.done) await this.reader.read(file, (piece) => inventory.add(piece));
    else await this.#inLine(inventory.addTexts(first.value, texts));
    const { name, place } = file;
    this.#waiting.push(...inventory.finished().map((some) => ({ name, place, inventory: some })));
  }

  /** The page reads one inventory after another: side by side, their turns would add up to long pauses. */
  #inLine(reading: Steps): Promise<void> {
    const read = this.#line.then(nextTurn).then(() => inTurns(reading));
    this.#line = read.catch(() => {});
    return read;
  }

  /** Says that no more files come before the next merge: what the worker has can be merged while the page reads on. */
  prepare(): void {
    this.#tables = this.reader.merge();
    // The merge itself reports it.
    this.#tables.catch(() => {});
  }

  /** Merges everything read so far; a failure drops what came since the last merge. */
  async merge(): Promise<LoadedData> {
    try {
      const inventories = [...this.#merged, ...this.#waiting].sort((a, b) => a.place - b.place);
      this.#tables ??= this.reader.merge();
      const inventory = await inTurns(mergeInventories(inventories));
      const { tables, manifests } = await this.#tables;
      const record = await inTurns(buildRecord(inventory, tables));
      this.#merged = inventories;
      this.reader.keep();
      return { record, manifests };
    } finally {
      this.forget();
    }
  }

  /** Drops what was read since the last merge. */
  forget(): void {
    this.#waiting = [];
    this.#tables = undefined;
    this.reader.forget();
  }

  /** Frees the memory that the files take. */
  close(): void {
    this.reader.close();
  }
}

class PiecedInventory {
  readonly #exported: Inventory[] = [];
  #extraction: InventoryExtraction | undefined;

  add(piece: InventoryPiece): void {
    if ('exported' in piece) {
      this.#exported.push(readExportedInventory(JSON.parse(piece.exported)));
      return;
    }
    this.#extraction ??= new InventoryExtraction();
    for (const entry of JSON.parse(piece.entries)) if (isRecord(entry)) this.#extraction.add(entry);
  }

  *addTexts(first: string, others: Iterable<string>): Steps {
    this.add({ entries: first });
    for (const entries of others) {
      this.add({ entries });
      yield;
    }
  }

  finished(): Inventory[] {
    return this.#extraction ? [this.#extraction.inventory()] : this.#exported;
  }
}

/** A merger for any files, or for the whole set of the game's files, whose tables two workers share. */
export async function startMerger(isWholeSet = false): Promise<Merger> {
  if (!isWholeSet) return new Merger(await startReader());
  const [values, others] = await Promise.all([startReader(), startReader()]);
  return new Merger(new SharedReading(values, others));
}
