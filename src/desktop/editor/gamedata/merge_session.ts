import { collectManifests, type Manifests } from './manifests';
import { type Chunk, chunkOf, type MergedData, mergeFromOrderedRavorChunks } from './merge';
import { isRecord } from './tables';

/** A file to read and keep for the next merge. */
export interface FileBytes {
  readonly name: string;
  readonly bytes: ArrayBuffer;
  /** Files merge in the order of their places. */
  readonly place: number;
  /** Online sources may wrap a file into a reply of their own, or answer with an error. */
  readonly online: boolean;
}

export type MergedFiles = MergedData & { readonly manifests: Manifests };

type PlacedChunk = Chunk & { readonly place: number };

/** Reads files as they arrive and merges them, again and again as more of them come. Runs in the worker. */
export class MergeSession {
  #merged: readonly PlacedChunk[] = [];
  #waiting: PlacedChunk[] = [];

  /** Reads a file for the next merge; throws what is wrong with it. */
  read({ name, bytes, place, online }: FileBytes): void {
    const content: unknown = JSON.parse(new TextDecoder().decode(bytes));
    this.#waiting.push({ ...chunkOf({ name, data: online ? unwrapped(content) : content }), place });
  }

  /** Drops the files read since the last merge. */
  forget(): void {
    this.#waiting = [];
  }

  /** Merges all files so far. If that fails, the new ones are dropped. */
  merge(): MergedFiles {
    const chunks = [...this.#merged, ...this.#waiting].sort((a, b) => a.place - b.place);
    this.#waiting = [];
    const merged = { ...mergeFromOrderedRavorChunks(chunks), manifests: collectManifests(chunks) };
    this.#merged = chunks;
    return merged;
  }
}

function unwrapped(reply: unknown): unknown {
  if (!isRecord(reply)) return reply;
  if (reply.error) throw new Error(String(reply.error));
  const wrapper = ['data', 'content', 'json'].find((name) => name in reply);
  return wrapper ? reply[wrapper] : reply;
}
