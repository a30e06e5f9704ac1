/** Turns a mixed list into one of a kind. Every entry keeps its place; one that fails becomes a line that begins with "#". */
import { fieldsOf } from '../../../../shared/loose_data';
import { braskApiBase, braskApiFallback } from '../addresses';
import { looksLikeSerial } from '../pasted_items';
import {
  askService,
  BULK_TIMEOUT,
  isRefusal,
  resolveSerialResult,
  resultsOf,
  serializeMany,
  UNAUTHORIZED,
} from '../service';

const errorLine = (place: number, message: string, cause = '') =>
  `#${place + 1} ERROR: ${message}${cause && ` (${cause})`}`;

/** The entries as item-code lines. */
export async function decodeEntries(entries: readonly string[]): Promise<string[]> {
  const serials = entries.filter(looksLikeSerial);
  const { results, cause } = serials.length ? await askForLines(serials) : { results: {}, cause: '' };
  return entries.map((entry, place) => {
    if (!looksLikeSerial(entry)) return entry;
    const { success, deserialized, error } = fieldsOf(resolveSerialResult(results, entry));
    if (success && deserialized) return String(deserialized);
    return error ? errorLine(place, String(error)) : errorLine(place, 'Serial not found in response', cause);
  });
}

async function askForLines(serials: readonly string[]) {
  const [first, fallback] = [braskApiBase(), braskApiFallback()];
  // Services on the web refuse pages that were opened from a file.
  const skipsFirst = globalThis.location?.protocol === 'file:' && /^https?:/i.test(first);
  let cause = '';
  if (!skipsFirst) {
    const reply = await askService(first, { serials }, BULK_TIMEOUT);
    const results = (reply.ok && resultsOf(reply.body)) || {};
    if (!reply.ok)
      cause = isRefusal(reply.status) ? `API responded with ${reply.status}: ${reply.text}` : reply.message;
    if (Object.keys(results).length || first === fallback) return { results, cause };
  }
  const reply = await askService(fallback, { serials }, BULK_TIMEOUT);
  if (reply.ok) return { results: resultsOf(reply.body) ?? {}, cause: '' };
  if (reply.status === UNAUTHORIZED) {
    cause =
      'API requires authentication. Please use a local server or ensure API credentials are configured.';
  } else if (isRefusal(reply.status)) cause = `Fallback API responded with ${reply.status}: ${reply.text}`;
  return { results: {}, cause: cause || `Both APIs failed. Last error: ${reply.message}` };
}

/** The entries as serials. */
export async function encodeEntries(entries: readonly string[]): Promise<string[]> {
  const lines = entries.filter((entry) => !looksLikeSerial(entry));
  if (!lines.length) return [...entries];
  const reply = await serializeMany(lines);
  const [serials, cause] = reply.ok ? [reply.serials.values(), ''] : [null, reply.message];
  return entries.map((entry, place) =>
    looksLikeSerial(entry) ? entry : serials?.next().value || errorLine(place, 'Serialization failed', cause),
  );
}
