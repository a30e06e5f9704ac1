import { type FileBytes, type InventoryPiece, type MergedTables, MergeSession } from './merge_session';

/** What the page asks of the worker. */
export type Order =
  | { id: number; file: FileBytes }
  | { id: number; merge: true }
  /** For more of what an earlier order brings. */
  | { more: number }
  | { keep: boolean };

/** An order is answered in parts, a few ahead of those that the page has taken up, and then by its number alone. */
export type Answer = { ready: true } | { id: number; part: Part } | { id: number; error?: string };

export type Part =
  | { piece: InventoryPiece }
  | { map: string; entries: readonly (readonly [string, unknown])[] }
  | { rest: MergedTables };

/** The page takes up this many entries of a map in a few milliseconds; data tables weigh more than others. */
const ENTRIES = 1500;
const TABLES = 300;
const AHEAD = 2;

const session = new MergeSession();
const running = new Map<number, Iterator<Part>>();
const answer = (message: Answer) => self.postMessage(message);

self.onmessage = ({ data: order }: MessageEvent<Order>) => {
  if ('keep' in order) {
    if (order.keep) session.keep();
    else session.forget();
  } else if ('more' in order) {
    goOn(order.more);
  } else {
    running.set(order.id, 'file' in order ? pieces(order.file) : merged());
    for (let part = 0; part < AHEAD; part++) goOn(order.id);
  }
};

function goOn(id: number): void {
  const parts = running.get(id);
  if (!parts) return;
  try {
    const next = parts.next();
    if (!next.done) {
      answer({ id, part: next.value });
      return;
    }
    answer({ id });
  } catch (error) {
    answer({ id, error: error instanceof Error ? error.message : String(error) });
  }
  running.delete(id);
}

function* pieces(file: FileBytes): Generator<Part> {
  for (const piece of session.read(file)) yield { piece };
}

/** The entries of the large maps first, then what is left. */
function* merged(): Generator<Part> {
  const { tables, manifests } = session.merge();
  const rest: Record<string, unknown> = { ...tables };
  for (const [map, content] of Object.entries(tables)) {
    if (!(content instanceof Map)) continue;
    rest[map] = new Map();
    const entries = [...content];
    const length = map === 'datatableValues' ? TABLES : ENTRIES;
    for (let at = 0; at < entries.length; at += length)
      yield { map, entries: entries.slice(at, at + length) };
  }
  yield { rest: { tables: rest as unknown as MergedTables['tables'], manifests } };
}

answer({ ready: true });
