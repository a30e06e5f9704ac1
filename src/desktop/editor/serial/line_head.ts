// What stands in a line before its parts: `18, 0, 1, 50| 9, 1| 2, 1067, 7| 11, 5||`. Only what a change names is
// written anew; second seeds and segments that nobody here knows stay.
import { BUYBACK, FIRMWARE_LOCK, seedSegmentAt } from './line_segments';

interface HeadChanges {
  readonly level?: string | undefined;
  readonly seed?: string | undefined;
  readonly firmwareLock?: boolean | undefined;
  readonly buyback?: boolean | undefined;
}

/** The fourth field of a header, whose first may be a key in quotes. */
const LEVEL = /^(\s*(?:"[^"]*"|[^,"]*)(?:,[^,]*){2},\s*)[^,\s]+/;
/** The seed behind the 2 that the game writes before it, or alone. */
const SEED = /^(\s*2\s*,\s*|\D*)\d+/;

/** A line's text up to its parts with other values in it. */
export function changedHead(head: string, changes: HeadChanges): string {
  const { level, seed, firmwareLock, buyback } = changes;
  const [header = '', ...segments] = head.split('|');
  if (seed !== undefined) setSeed(segments, seed);
  if (firmwareLock !== undefined) setFlag(segments, FIRMWARE_LOCK, firmwareLock && ' 9, 1', 0);
  if (buyback !== undefined) {
    const behindLock = segments.findIndex((segment) => FIRMWARE_LOCK.test(segment)) + 1;
    setFlag(segments, BUYBACK, buyback && ' 10, 1', behindLock);
  }
  return [level === undefined ? header : header.replace(LEVEL, `$1${level}`), ...segments].join('|');
}

function setSeed(segments: string[], seed: string): void {
  const at = seedSegmentAt(segments);
  if (at >= 0) segments[at] = segments[at]!.replace(SEED, `$1${seed}`);
  else {
    const end = segments.findIndex((segment) => !segment.trim());
    segments.splice(end < 0 ? segments.length : end, 0, ` 2, ${seed}`);
  }
}

function setFlag(segments: string[], flag: RegExp, added: string | false, at: number): void {
  const place = segments.findIndex((segment) => flag.test(segment));
  if (place >= 0) segments.splice(place, 1);
  if (added) segments.splice(place < 0 ? at : place, 0, added);
}
