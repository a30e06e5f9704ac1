import { serviceIsDown } from '../../../../../shared/addresses';
import { getLocalApiUrl } from '../../../serial/addresses';
import { looksLikeSerial } from '../../../serial/pasted_items';
import { requestSerials, serializeDeserialized } from '../../../serial/service';
import { isSaveSerial } from '../../text/item_edits';
import { NO_SERIAL } from '../handoff/builder_items';

const AT_ONCE = 25;

/** 15 s and 50 ms for each line, two minutes at most. */
const timeoutFor = (count: number) => Math.min(120_000, 15_000 + 50 * count);

type Report = (text: string, share: number) => void;

/** The serial of one pasted item, which is a serial already or an item-code line. */
export async function serialOfPasted(text: string) {
  const reply = looksLikeSerial(text)
    ? ({ ok: true, serial: text } as const)
    : await serializeDeserialized(text);
  if (!reply.ok) return { ok: false, message: `Error serializing: ${reply.message}` } as const;
  return isSaveSerial(reply.serial) ? reply : ({ ok: false, message: NO_SERIAL } as const);
}

/** What came of encoding a list. */
export interface EncodedLines {
  /** In the order of the lines. A line that is not encoded has an empty one, or none. */
  serials: string[];
  /** Why the service took no list, when that is the service's fault. */
  cause?: string;
}

/** The serials of item-code lines. */
export async function encodeLines(lines: readonly string[], report: Report): Promise<EncodedLines> {
  if (lines.length === 0) return { serials: [] };
  report(`Serializing ${lines.length} decoded item${lines.length > 1 ? 's' : ''} in bulk...`, 0);
  const address = getLocalApiUrl();
  const reply = await requestSerials(address, lines, timeoutFor(lines.length));
  if (reply.serials) return { serials: reply.serials };
  if (!reply.ok && reply.status >= 500) return { serials: [], cause: serviceIsDown(address) };
  // A service that refuses the list would refuse its lines too.
  if (!reply.ok && reply.status >= 400) return { serials: [] };
  console.warn(
    'Bulk serialize failed, falling back to batched requests:',
    reply.ok ? reply.body : reply.message,
  );
  const serials = await encodeInBatches(lines, report);
  return { serials, cause: !reply.ok && reply.status === 0 ? reply.message : undefined };
}

/** Gives up after a batch of which nothing came back: with a service that hangs each takes a minute. */
async function encodeInBatches(lines: readonly string[], report: Report): Promise<string[]> {
  const serials: string[] = [];
  for (let start = 0; start < lines.length; start += AT_ONCE) {
    const batch = lines.slice(start, start + AT_ONCE);
    report(`Serializing ${start + batch.length} of ${lines.length}...`, start / lines.length);
    const replies = await Promise.all(batch.map((line) => serializeDeserialized(line)));
    if (replies.every(({ ok }) => !ok)) break;
    serials.push(...replies.map((reply) => (reply.ok ? reply.serial : '')));
  }
  return serials;
}
