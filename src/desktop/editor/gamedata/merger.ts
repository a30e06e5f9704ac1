import { breather, withTimeLimit } from '../../../shared/time';
import { readExportedInventory } from './exported_inventory';
import { type Inventory, InventoryExtraction } from './inventory_extraction';
import { inventoryTexts } from './inventory_text';
import type { Manifests } from './manifests';
import { buildRecord, type InventoryFile } from './merge';
import { type FileBytes, type InventoryPiece, type MergedTables, MergeSession } from './merge_session';
import type { Answer, Order } from './merge_worker';
import MergeWorker from './merge_worker?worker&inline';
import type { GameDataRecord } from './record';
import { inTurns } from './steps';

export interface LoadedData {
  readonly record: GameDataRecord;
  readonly manifests: Manifests;
}

type Take = (piece: InventoryPiece) => void;

/** Whoever reads the files and merges their tables: a worker, or the page itself. */
interface Reader {
  read(file: FileBytes, take: Take): Promise<void>;
  /** Merges the files that it keeps and those read since. */
  merge(): Promise<MergedTables>;
  /** Keeps the files read so far for later merges. */
  keep(): void;
  /** Drops the files that it does not keep. */
  forget(): void;
  close(): void;
}

type PlacedInventory = InventoryFile & { readonly place: number };

/**
 * Reads and merges game-data files. Inventories are by far the largest and end up on the page as a whole,
 * so the page reads them itself, in short turns; meanwhile a worker reads and merges everything else.
 */
export class Merger {
  #merged: readonly PlacedInventory[] = [];
  #waiting: PlacedInventory[] = [];
  #tables: Promise<MergedTables> | undefined;
  readonly #breathe = breather();

  constructor(private readonly reader: Reader) {}

  /** Reads a file for the next merge; rejects with what is wrong with it. */
  async read(file: FileBytes): Promise<void> {
    const inventory = new PiecedInventory();
    const texts = inventoryTexts(new Uint8Array(file.bytes));
    let text = texts.next();
    if (text.done) await this.reader.read(file, (piece) => inventory.add(piece));
    for (; !text.done; text = texts.next()) {
      inventory.add({ entries: text.value });
      await this.#breathe();
    }
    const { name, place } = file;
    this.#waiting.push(...inventory.finished().map((some) => ({ name, place, inventory: some })));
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
      const { tables, manifests } = await (this.#tables ?? this.reader.merge());
      const record = await inTurns(buildRecord(inventories, tables));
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
    for (const entry of JSON.parse(piece.entries)) this.#extraction.add(entry);
  }

  finished(): Inventory[] {
    return this.#extraction ? [this.#extraction.inventory()] : this.#exported;
  }
}

const START_LIMIT = 10_000;

/** A merger with a worker, or on the page's own thread where workers don't start. */
export async function startMerger(): Promise<Merger> {
  let worker: Worker | undefined;
  try {
    const started = new MergeWorker();
    worker = started;
    const ready = new Promise<void>((resolve, reject) => {
      started.onmessage = () => resolve();
      started.onerror = () => reject(new Error('The worker does not start.'));
    });
    await withTimeLimit(ready, START_LIMIT, 'The worker does not start.');
    return new Merger(new WorkerReader(started));
  } catch {
    worker?.terminate();
    return new Merger(new PageReader());
  }
}

class PageReader implements Reader {
  readonly #session = new MergeSession();

  async read(file: FileBytes, take: Take): Promise<void> {
    const breathe = breather();
    for (const piece of this.#session.read(file)) {
      take(piece);
      await breathe();
    }
  }

  async merge(): Promise<MergedTables> {
    return this.#session.merge();
  }

  keep(): void {
    this.#session.keep();
  }

  forget(): void {
    this.#session.forget();
  }

  close(): void {}
}

interface Waiting {
  resolve(merged?: MergedTables): void;
  reject(error: Error): void;
  readonly take?: Take;
  readonly maps: Record<string, Map<string, unknown>>;
  rest?: MergedTables;
}

class WorkerReader implements Reader {
  readonly #waiting = new Map<number, Waiting>();
  #orders = 0;

  constructor(private readonly worker: Worker) {
    worker.onmessage = ({ data }: MessageEvent<Answer>) => this.#receive(data);
    worker.onerror = () => this.#fail(new Error('The game data could not be read.'));
  }

  async read(file: FileBytes, take: Take): Promise<void> {
    await this.#order((id) => ({ id, file }), [file.bytes], take);
  }

  async merge(): Promise<MergedTables> {
    return (await this.#order((id) => ({ id, merge: true })))!;
  }

  keep(): void {
    this.worker.postMessage({ keep: true } satisfies Order);
  }

  forget(): void {
    this.worker.postMessage({ keep: false } satisfies Order);
  }

  close(): void {
    this.worker.terminate();
    this.#fail(new Error('The loading was stopped.'));
  }

  #order(
    order: (id: number) => Order,
    transfer: Transferable[] = [],
    take?: Take,
  ): Promise<MergedTables | undefined> {
    const id = ++this.#orders;
    return new Promise((resolve, reject) => {
      this.#waiting.set(id, { resolve, reject, take, maps: {} });
      this.worker.postMessage(order(id), transfer);
    });
  }

  #receive(answer: Answer): void {
    const waiting = 'id' in answer && this.#waiting.get(answer.id);
    if (!waiting) return;
    if ('piece' in answer) {
      try {
        waiting.take?.(answer.piece);
      } catch (error) {
        this.#waiting.delete(answer.id);
        waiting.reject(error as Error);
      }
    } else if ('map' in answer) {
      waiting.maps[answer.map] ??= new Map();
      for (const [key, value] of answer.entries) waiting.maps[answer.map]!.set(key, value);
    } else if ('rest' in answer) {
      waiting.rest = { ...answer.rest, tables: { ...answer.rest.tables, ...waiting.maps } };
    } else {
      this.#waiting.delete(answer.id);
      if (answer.error === undefined) waiting.resolve(waiting.rest);
      else waiting.reject(new Error(answer.error));
    }
  }

  #fail(error: Error): void {
    for (const { reject } of this.#waiting.values()) reject(error);
    this.#waiting.clear();
  }
}
