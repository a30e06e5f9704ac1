/** The item-code lines of the serials in saves and profiles. A serial always means the same, so each is asked for once. */
import { deserializeSerialHelper, deserializeSerialsBulk } from '../../../serial/service';
import { showVuzedActivityPill } from '../../../shell/activity_pill';

/** Empty for a serial that the service did not decode. */
const lines = new Map<string, string>();

/** The serials that were last asked for while the service did not work. */
const unanswered = new Set<string>();

/** With a service that hangs, each single attempt takes most of a minute. */
const SINGLE_FAILURES_IN_A_ROW = 3;

/** Larger saves go in larger requests: from so many serials on, so many in each. */
const CHUNK_SIZES = [
  [10_001, 5000],
  [5001, 2500],
  [1001, 1000],
  [0, 500],
] as const;

/** The line of a serial: empty when it could not be decoded, nothing while it has not been asked for. */
export const lineOf = (serial: string): string | undefined => lines.get(serial);

/** Whether a serial lacks its line although the service has never refused it. */
export const awaitsAnswer = (serial: string) =>
  !lines.has(serial) || (lines.get(serial) === '' && unanswered.has(serial));

/** Keeps an answer of the service. */
export function rememberLine(serial: string, line: string): void {
  lines.set(serial, line.trim());
}

/** Lets the serials that failed be asked for again. */
export function forgetFailures(): void {
  for (const [serial, line] of lines) if (!line) lines.delete(serial);
}

/** The beginning of a serial, enough to see that the work goes on. */
export const serialHint = (serial: string) => (serial.length <= 28 ? serial : `${serial.slice(0, 16)}…`);

export interface DecodeOutcome {
  /** How many of the serials the service did not decode this time. */
  failed: number;
  /** Whether that is because it does not work, rather than because it refuses them. */
  isServiceDown: boolean;
}

/**
 * Asks the service for these serials. What it does not decode keeps the line it had, or counts as failed.
 * `goOn` hears how many are done after each request, and ends the work by answering false.
 */
export async function decodeSerials(
  serials: readonly string[],
  goOn: (done: number) => boolean,
): Promise<DecodeOutcome> {
  const size = CHUNK_SIZES.find(([from]) => serials.length >= from)![1];
  const total = Math.ceil(serials.length / size);
  let failed = 0;
  for (let current = 1; current <= total; current++) {
    const start = (current - 1) * size;
    const chunk = serials.slice(start, start + size);
    showVuzedActivityPill({ phase: 'API decode', current, total, hint: serialHint(chunk[0]!) });
    const { results, missing, reached, understood } = await deserializeSerialsBulk(chunk);
    for (const [serial, { deserialized }] of Object.entries(results)) rememberLine(serial, deserialized);
    const left = reached ? await decodeOneByOne(missing) : missing;
    const isServiceDown = !understood && left.length === chunk.length;
    const givenUp = isServiceDown ? serials.slice(start) : left;
    for (const serial of givenUp) giveUp(serial, isServiceDown);
    failed += givenUp.length;
    if (!goOn(start + chunk.length) || isServiceDown) return { failed, isServiceDown };
  }
  return { failed, isServiceDown: false };
}

function giveUp(serial: string, isServiceDown: boolean): void {
  if (!lines.has(serial)) lines.set(serial, '');
  if (isServiceDown) unanswered.add(serial);
  else unanswered.delete(serial);
}

/** Answers the serials that this does not decode either. */
async function decodeOneByOne(serials: readonly string[]): Promise<string[]> {
  const left: string[] = [];
  let failures = 0;
  for (const [at, serial] of serials.entries()) {
    if (failures === SINGLE_FAILURES_IN_A_ROW) return [...left, ...serials.slice(at)];
    const hint = serialHint(serial);
    showVuzedActivityPill({ phase: 'API fallback', current: at + 1, total: serials.length, hint });
    const reply = await deserializeSerialHelper(serial);
    failures = reply.ok ? 0 : failures + 1;
    if (reply.ok) rememberLine(serial, reply.deserialized);
    else left.push(serial);
  }
  return left;
}
