import { type FileBytes, type InventoryPiece, type MergedTables, MergeSession } from './merge_session';

/** What the page asks of the worker. Every order with a number is answered by that number. */
export type Order = { id: number; file: FileBytes } | { id: number; merge: true } | { keep: boolean };

/** A piece of an inventory or of the merged tables, or the end of an order. */
export type Answer =
  | { ready: true }
  | { id: number; piece: InventoryPiece }
  | { id: number; map: string; entries: readonly (readonly [string, unknown])[] }
  | { id: number; rest: MergedTables }
  | { id: number; error?: string };

/** Small enough that the page takes a slice of a map in a few milliseconds. */
const ENTRIES = 300;

const session = new MergeSession();
const answer = (message: Answer) => self.postMessage(message);

self.onmessage = ({ data: order }: MessageEvent<Order>) => {
  if ('keep' in order) {
    if (order.keep) session.keep();
    else session.forget();
    return;
  }
  const { id } = order;
  try {
    if ('file' in order) {
      for (const piece of session.read(order.file)) answer({ id, piece });
    } else {
      send(id, session.merge());
    }
    answer({ id });
  } catch (error) {
    answer({ id, error: error instanceof Error ? error.message : String(error) });
  }
};

/** Sends the entries of the large maps ahead, then what is left. */
function send(id: number, merged: MergedTables): void {
  const tables: Record<string, unknown> = { ...merged.tables };
  for (const [map, content] of Object.entries(tables)) {
    if (!(content instanceof Map)) continue;
    const entries = [...content];
    for (let i = 0; i < entries.length; i += ENTRIES)
      answer({ id, map, entries: entries.slice(i, i + ENTRIES) });
    tables[map] = new Map();
  }
  answer({ id, rest: { ...merged, tables: tables as unknown as MergedTables['tables'] } });
}

answer({ ready: true });
