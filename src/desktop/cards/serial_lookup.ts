import { delay } from '../../shared/time';

/** Look-ups within this many milliseconds share one request. */
const WINDOW = 20;
const MOST_KEPT = 4000;

/** What was found, by serial; nothing when the request failed. */
type Findings<Found> = ReadonlyMap<string, Found> | undefined;

/**
 * Looks things up one serial at a time with few requests: cards that ask at the same moment share one, and
 * answers are kept, also "not known". A failed request is forgotten, so that the next card asks again.
 */
export function createSerialLookup<Found>(ask: (serials: string[]) => Promise<Findings<Found>>) {
  const kept = new Map<string, Promise<Found | undefined>>();
  let batch: { serials: string[]; findings: Promise<Findings<Found>> } | undefined;

  function openBatch() {
    const serials: string[] = [];
    const findings = delay(WINDOW).then(() => {
      batch = undefined;
      return ask(serials);
    });
    return { serials, findings };
  }

  function find(serial: string): Promise<Found | undefined> {
    const known = kept.get(serial);
    if (known) return known;
    batch ??= openBatch();
    batch.serials.push(serial);
    const found = batch.findings.then((findings) => {
      if (!findings) kept.delete(serial);
      return findings?.get(serial);
    });
    kept.set(serial, found);
    if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!);
    return found;
  }

  return { find, clear: () => kept.clear() };
}
