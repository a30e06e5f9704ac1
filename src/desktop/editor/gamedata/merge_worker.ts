import { type FileBytes, type MergedFiles, MergeSession } from './merge_session';

/** What the page asks of the worker. Every order with a number is answered by that number. */
export type Order = { id: number; file: FileBytes } | { id: number; merge: true } | { forget: true };

/** A piece of a merged record, or the end of an order. */
export type Answer =
  | { ready: true }
  | { id: number; parts: string }
  | { id: number; map: string; entries: readonly (readonly [string, unknown])[] }
  | { id: number; rest: Rest }
  | { id: number; error?: string };

/** What is left of a merged record when its parts and the entries of its maps have gone ahead. */
export type Rest = Omit<MergedFiles, 'parts'>;

/** Small enough that the page takes a slice in a few milliseconds. */
const PARTS = 700;
const ENTRIES = 2000;

const session = new MergeSession();
const answer = (message: Answer) => self.postMessage(message);

self.onmessage = ({ data: order }: MessageEvent<Order>) => {
  if ('forget' in order) {
    session.forget();
    return;
  }
  try {
    if ('file' in order) session.read(order.file);
    else send(order.id, session.merge());
    answer({ id: order.id });
  } catch (error) {
    answer({ id: order.id, error: error instanceof Error ? error.message : String(error) });
  }
};

function send(id: number, { parts, ...rest }: MergedFiles): void {
  // Parts go as text: for so many small records that is quicker than copying them.
  for (let i = 0; i < parts.length; i += PARTS)
    answer({ id, parts: JSON.stringify(parts.slice(i, i + PARTS)) });
  const maps: Record<string, unknown> = { ...rest.maps };
  for (const [map, content] of Object.entries(maps)) {
    if (!(content instanceof Map)) continue;
    const entries = [...content];
    for (let i = 0; i < entries.length; i += ENTRIES)
      answer({ id, map, entries: entries.slice(i, i + ENTRIES) });
    maps[map] = new Map();
  }
  answer({ id, rest: { ...rest, maps: maps as unknown as Rest['maps'] } });
}

answer({ ready: true });
