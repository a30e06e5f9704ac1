/*
 * Reads game-data files piece by piece and merges their tables, off the page's thread when a
 * worker starts and on it otherwise. The worker side numbers its read and merge orders and keeps
 * each one waiting until the final answer with that number; parts that arrive before then go to
 * the order's own callback. Reads come first, then a merge, with keep and forget deciding which
 * files later merges still see. Two readers can be joined so that value tables and all others are
 * handled side by side.
 */
import { breather, withTimeLimit } from '../../../../shared/time';
import { type FileBytes, type InventoryPiece, type MergedTables, MergeSession } from '../merge/merge_session';
import type { Answer, Order, Part } from '../merge/merge_worker';
import MergeWorker from '../merge/merge_worker?worker&inline';
import { isValueFile } from './file_set';

/**
 * Called with one piece at a time; nothing waits for what it returns, so it has to finish its work
 * at once.
 */
type Take = (piece: InventoryPiece) => void;

/** Whoever reads files and merges their tables. */
export interface Reader {
  /**
   * Settles after the last piece has been taken. The bytes may be transferred to a worker, so a
   * caller must not use them afterwards.
   */
  read(file: FileBytes, take: Take): Promise<void>;
  /** Merges the files that it keeps and those read since. */
  merge(): Promise<MergedTables>;
  /** Keeps the files read so far for later merges. */
  keep(): void;
  /** Drops the files that it does not keep. */
  forget(): void;
  close(): void;
}

const START_LIMIT = 10_000;

/** A reader in a worker, or on the page's own thread where workers don't start. */
export async function startReader(): Promise<Reader> {
  // Declared outside the try block so that the catch block can end a worker that was made but did
  // not report in time.
  let worker: Worker | undefined;
  try {
    const started = new MergeWorker();
    worker = started;
    // The first message, whatever it holds, counts as the sign that the worker runs. WorkerReader
    // replaces both handlers afterwards.
    const ready = new Promise<void>((resolve, reject) => {
      started.onmessage = () => resolve();
      started.onerror = () => reject(new Error('The worker does not start.'));
    });
    await withTimeLimit(ready, START_LIMIT, 'The worker does not start.');
    return new WorkerReader(started);
  } catch {
    worker?.terminate();
    return new PageReader();
  }
}

/** Two readers side by side: one for the tables of values, one for all others. */
export class SharedReading implements Reader {
  constructor(
    private readonly values: Reader,
    private readonly others: Reader,
  ) {}

  read(file: FileBytes, take: Take): Promise<void> {
    return (isValueFile(file.name) ? this.values : this.others).read(file, take);
  }

  /**
   * Only the two value tables are taken from the first reader; everything else in its result is
   * dropped and comes from the second.
   */
  async merge(): Promise<MergedTables> {
    const [values, others] = await Promise.all([this.values.merge(), this.others.merge()]);
    const { datatableValues, attributeByKey } = values.tables;
    return { ...others, tables: { ...others.tables, datatableValues, attributeByKey } };
  }

  keep(): void {
    this.values.keep();
    this.others.keep();
  }

  forget(): void {
    this.values.forget();
    this.others.forget();
  }

  close(): void {
    this.values.close();
    this.others.close();
  }
}

class PageReader implements Reader {
  readonly #session = new MergeSession();

  async read(file: FileBytes, take: Take): Promise<void> {
    const breathe = breather();
    // An error thrown by the callback ends the loop here, whereas the worker's reader lets the
    // order run to its end first.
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
  resolve(): void;
  reject(error: Error): void;
  readonly take: (part: Part) => void;
  /**
   * The first error that the callback threw, held until the order's final answer.
   */
  failure?: Error;
}

class WorkerReader implements Reader {
  readonly #waiting = new Map<number, Waiting>();
  #orders = 0;
  /** Set once the worker is gone, which answers no order any more. */
  #stopped: Error | undefined;

  constructor(private readonly worker: Worker) {
    worker.onmessage = ({ data }: MessageEvent<Answer>) => this.#receive(data);
    worker.onerror = () => this.#fail(new Error('The game data could not be read.'));
  }

  async read(file: FileBytes, take: Take): Promise<void> {
    // Listing the bytes as a transfer moves them to the worker without a copy and leaves the
    // caller's buffer detached.
    await this.#order(
      (id) => ({ id, file }),
      (part) => 'piece' in part && take(part.piece),
      [file.bytes],
    );
  }

  async merge(): Promise<MergedTables> {
    const maps: Record<string, Map<string, unknown>> = {};
    let rest: MergedTables | undefined;
    await this.#order(
      (id) => ({ id, merge: true }),
      (part) => {
        if ('rest' in part) rest = part.rest;
        if (!('map' in part)) return;
        // One table may come in several parts, which are gathered under its name; a later entry
        // with the same key replaces the earlier one.
        maps[part.map] ??= new Map();
        for (const [key, value] of part.entries) maps[part.map]!.set(key, value);
      },
    );
    // A part with the rest must have come before the final answer, or this throws. Gathered maps
    // replace tables of the same name in it.
    return { ...rest!, tables: { ...rest!.tables, ...maps } };
  }

  keep(): void {
    // Carries no number and gets no answer, so nothing waits for it; a merge ordered later still
    // reaches the worker after it.
    this.worker.postMessage({ keep: true } satisfies Order);
  }

  forget(): void {
    this.worker.postMessage({ keep: false } satisfies Order);
  }

  close(): void {
    this.worker.terminate();
    this.#stopped = new Error('The loading was stopped.');
    // A terminated worker sends nothing more, so orders still waiting would otherwise never
    // settle.
    this.#fail(this.#stopped);
  }

  #order(
    order: (id: number) => Order,
    take: (part: Part) => void,
    transfer: Transferable[] = [],
  ): Promise<void> {
    if (this.#stopped) return Promise.reject(this.#stopped);
    const id = ++this.#orders;
    return new Promise((resolve, reject) => {
      this.#waiting.set(id, { resolve, reject, take });
      this.worker.postMessage(order(id), transfer);
    });
  }

  #receive(answer: Answer): void {
    const waiting = 'id' in answer && this.#waiting.get(answer.id);
    if (!waiting) return;
    const { id } = answer;
    if ('part' in answer) {
      // Asks for the next part before this one is taken, so the worker can go on meanwhile. It is
      // sent even if taking fails, which lets the order reach its final answer.
      this.worker.postMessage({ more: id } satisfies Order);
      try {
        waiting.take(answer.part);
      } catch (error) {
        waiting.failure ??= error as Error;
      }
      return;
    }
    this.#waiting.delete(id);
    // An error from the callback takes precedence over one reported by the worker.
    const failure = waiting.failure ?? (answer.error !== undefined && new Error(answer.error));
    if (failure) waiting.reject(failure);
    else waiting.resolve();
  }

  #fail(error: Error): void {
    for (const { reject } of this.#waiting.values()) reject(error);
    this.#waiting.clear();
  }
}
