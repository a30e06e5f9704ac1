import { withTimeLimit } from '../../../shared/time';
import { completePart } from './inventory_extraction';
import type { Manifests } from './manifests';
import { finishRecord } from './merge';
import { type FileBytes, type MergedFiles, MergeSession } from './merge_session';
import type { Answer, Order, Rest } from './merge_worker';
import MergeWorker from './merge_worker?worker&inline';
import type { DepEntry, GameDataRecord } from './record';

export interface LoadedData {
  readonly record: GameDataRecord;
  readonly manifests: Manifests;
}

/** Reads and merges game-data files. */
export interface Merger {
  /** Reads a file for the next merge; rejects with what is wrong with it. */
  read(file: FileBytes): Promise<void>;
  /** Merges everything read so far; a failure drops what came since the last merge. */
  merge(): Promise<LoadedData>;
  /** Drops what was read since the last merge. */
  forget(): void;
  /** Frees the memory that the files take. */
  close(): void;
}

const START_LIMIT = 10_000;

/** A merger in a worker, or on the page's own thread where workers don't start. */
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
    return new WorkerMerger(started);
  } catch {
    worker?.terminate();
    return new PageMerger();
  }
}

class PageMerger implements Merger {
  readonly #session = new MergeSession();

  async read(file: FileBytes): Promise<void> {
    this.#session.read(file);
  }

  async merge(): Promise<LoadedData> {
    const merged = this.#session.merge();
    return finished(merged, merged.parts.map(completePart));
  }

  forget(): void {
    this.#session.forget();
  }

  close(): void {}
}

interface Waiting {
  resolve(data?: LoadedData): void;
  reject(error: Error): void;
  readonly parts: DepEntry[];
  readonly maps: Record<string, Map<string, unknown>>;
  rest?: Rest;
}

class WorkerMerger implements Merger {
  readonly #waiting = new Map<number, Waiting>();
  #orders = 0;

  constructor(private readonly worker: Worker) {
    worker.onmessage = ({ data }: MessageEvent<Answer>) => this.#receive(data);
    worker.onerror = () => this.#fail(new Error('The game data could not be read.'));
  }

  async read(file: FileBytes): Promise<void> {
    await this.#order((id) => ({ id, file }), [file.bytes]);
  }

  async merge(): Promise<LoadedData> {
    return (await this.#order((id) => ({ id, merge: true })))!;
  }

  forget(): void {
    this.worker.postMessage({ forget: true } satisfies Order);
  }

  close(): void {
    this.worker.terminate();
    this.#fail(new Error('The loading was stopped.'));
  }

  #order(order: (id: number) => Order, transfer: Transferable[] = []): Promise<LoadedData | undefined> {
    const id = ++this.#orders;
    return new Promise((resolve, reject) => {
      this.#waiting.set(id, { resolve, reject, parts: [], maps: {} });
      this.worker.postMessage(order(id), transfer);
    });
  }

  #receive(answer: Answer): void {
    const waiting = 'id' in answer && this.#waiting.get(answer.id);
    if (!waiting) return;
    if ('parts' in answer) {
      for (const part of JSON.parse(answer.parts)) waiting.parts.push(completePart(part));
    } else if ('map' in answer) {
      waiting.maps[answer.map] ??= new Map();
      for (const [key, value] of answer.entries) waiting.maps[answer.map]!.set(key, value);
    } else if ('rest' in answer) {
      waiting.rest = answer.rest;
    } else {
      this.#waiting.delete(answer.id);
      if (answer.error === undefined) waiting.resolve(waiting.rest && assembled(waiting, waiting.rest));
      else waiting.reject(new Error(answer.error));
    }
  }

  #fail(error: Error): void {
    for (const { reject } of this.#waiting.values()) reject(error);
    this.#waiting.clear();
  }
}

function assembled({ parts, maps }: Waiting, rest: Rest): LoadedData {
  return finished({ ...rest, maps: { ...rest.maps, ...maps } }, parts);
}

function finished(merged: Omit<MergedFiles, 'parts'>, parts: readonly DepEntry[]): LoadedData {
  return { record: finishRecord(merged, parts), manifests: merged.manifests };
}
