import { collectManifests, type Manifests } from '../manifests/manifests';
import type { Raw } from '../record';
import type { GameFile } from './merge';
import { mergeTables, type SideTables } from './table_merge';
import { inventoryEntries, isRecord, listOf, member } from './tables';

/** A file to read and keep for the next merge. */
export interface FileBytes {
  readonly name: string;
  readonly bytes: ArrayBuffer;
  /** Files merge in the order of their places. */
  readonly place: number;
  /** Online sources may wrap a file into a reply of their own, or answer with an error. */
  readonly online: boolean;
}

/** A piece of an inventory as JSON text: some entries of a raw table, or an exported file that holds a part of the whole. */
export type InventoryPiece = { readonly entries: string } | { readonly exported: string };

export interface MergedTables {
  readonly tables: SideTables;
  readonly manifests: Manifests;
}

type PlacedFile = GameFile & { readonly place: number };

/**
 * Reads files as they arrive and merges their tables, again and again as more of them come. Runs in the worker.
 * Inventories only pass through, in pieces that the page can take up quickly.
 */
export class MergeSession {
  #kept: readonly PlacedFile[] = [];
  #waiting: PlacedFile[] = [];

  /** Reads a file for the next merge and hands on its inventory; throws what is wrong with it. */
  *read({ name, bytes, place, online }: FileBytes): Generator<InventoryPiece> {
    const content: unknown = JSON.parse(new TextDecoder().decode(bytes));
    const data = online ? unwrapped(content) : content;
    if (isRecord(member(data, 'inv'))) {
      for (const some of slices(inventoryEntries(data), 10)) yield { entries: JSON.stringify(some) };
    } else if (isRecord(data) && data.rootDefinitions) {
      const { metadata, multiplierStructs } = data;
      this.#waiting.push({ name, place, data: { metadata, multiplierStructs, rootDefinitions: [] } });
      for (const some of exportedPieces(data)) yield { exported: JSON.stringify(some) };
    } else {
      this.#waiting.push({ name, place, data });
    }
  }

  /** Merges the kept files and those read since. */
  merge(): MergedTables {
    const files = [...this.#kept, ...this.#waiting].sort((a, b) => a.place - b.place);
    return { tables: mergeTables(files), manifests: collectManifests(files) };
  }

  /** Keeps the files read so far for later merges. */
  keep(): void {
    this.#kept = [...this.#kept, ...this.#waiting];
    this.#waiting = [];
  }

  /** Drops the files that are not kept. */
  forget(): void {
    this.#waiting = [];
  }
}

function unwrapped(reply: unknown): unknown {
  if (!isRecord(reply)) return reply;
  if (reply.error) throw new Error(String(reply.error));
  const wrapper = ['data', 'content', 'json'].find((name) => name in reply);
  return wrapper ? reply[wrapper] : reply;
}

/** Cuts an exported inventory into several that say the same. */
function* exportedPieces(file: Raw): Generator<Raw> {
  const { dependencyTables, dependencyTablesObj, statistics } = file;
  yield { dependencyTables, dependencyTablesObj, statistics };
  for (const rootDefinitions of slices(listOf(file.rootDefinitions), 10)) yield { rootDefinitions };
  for (const [name, table] of Object.entries(file.subItemsByTable ?? {})) {
    const depTableId = member(table, 'depTableId');
    for (const items of slices(listOf(member(table, 'items')), 500))
      yield { subItemsByTable: { [name]: { depTableId, items } } };
  }
}

function* slices<T>(list: readonly T[], length: number): Generator<T[]> {
  for (let at = 0; at < list.length; at += length) yield list.slice(at, at + length);
}
