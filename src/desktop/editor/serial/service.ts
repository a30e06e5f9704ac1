import { addressOf, noSuchService, serviceIsDown } from '../../../shared/addresses';
import { fieldsOf } from '../../../shared/loose_data';
import { bodyText } from '../../../shared/platform/response_body';
import { errorText } from '../../../shared/text';
import { afterPause } from '../../../shared/time';
import { isRecord, isText } from '../gamedata/merge/tables';
import { braskApiBase, braskApiFallback } from './addresses';

/** What came of one request. `status` is 0 when no reply of a service came; `text` is the body of a refusal. */
export type ServiceReply =
  { ok: true; body: unknown } | { ok: false; message: string; status: number; text: string };

const NO_SUCH_ROUTE = [404, 405, 501];
const LONGEST_QUOTE = 200;
const MARKUP = /^\s*<[!?a-z]/i;

/**
 * Posts a JSON body and reads the JSON reply. The time-out (ms) is for the reply to begin, and then for each of its
 * pieces: a long reply on a slow line counts as long as it comes. On a phone the PC asks the service in the page's
 * place, and the time-out is the PC's.
 * Callers choose addresses, order of attempts and texts, and may read the reply in a way of their own.
 */
export async function askService(
  address: string,
  body: unknown,
  timeout: number,
  read: (reply: string) => unknown = JSON.parse,
): Promise<ServiceReply> {
  const abort = new AbortController();
  const silence = afterPause(timeout, () => abort.abort(new Error('The service did not answer in time.')));
  silence.schedule();
  try {
    const response = await fetch(address, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      signal: abort.signal,
    });
    return understand(address, response, await bodyText(response, silence.schedule), read);
  } catch (error) {
    // A request that reaches nobody fails with a TypeError.
    const message = error instanceof TypeError ? noSuchService(address) : errorText(error);
    return { ok: false, message, status: 0, text: '' };
  } finally {
    silence.cancel();
    // Chromium keeps a request whose body was read in pieces open until its signal ends.
    abort.abort();
  }
}

function understand(
  address: string,
  { ok, status, headers }: Response,
  text: string,
  read: (reply: string) => unknown,
): ServiceReply {
  const isPage = MARKUP.test(text);
  if (NO_SUCH_ROUTE.includes(status) || (ok && isPage)) throw new Error(noSuchService(address));
  if (!ok) {
    const told = isPage ? serviceIsDown(address) : text.slice(0, LONGEST_QUOTE);
    return { ok, message: `HTTP error! status: ${status}`, status, text: told };
  }
  try {
    return { ok, body: read(text) };
  } catch {
    const type = headers.get('Content-Type') ?? 'unknown';
    const shown = text.slice(0, LONGEST_QUOTE);
    const message = `Invalid response format. Expected JSON but got: ${type}. Response: ${shown}`;
    return { ok: false, message, status, text: '' };
  }
}

/** Whether a request failed by its status, and not for want of a reply or of a readable one. */
export const isRefusal = (status: number) => status >= 300;

/** What a service says about one serial. */
interface SerialEntry {
  success?: boolean;
  deserialized?: string;
  error?: string;
}

/** A decoded serial: its item-code line, and the entry as the service sent it. */
interface SerialServiceResult {
  success: true;
  deserialized: string;
  itemData: SerialEntry;
}

interface BulkDecodeResult {
  /** By serial, with its "@". */
  results: Record<string, SerialServiceResult>;
  /** The serials nobody could decode, in the order asked for. */
  missing: string[];
  /** Whether any address answered at all, and whether one spoke of the serials, if only to refuse them. */
  reached: boolean;
  understood: boolean;
}

const DECODE_ONE_TIMEOUT = 10_000;
/** The time-out for encoding one item. */
export const ENCODE_ONE_TIMEOUT = 30_000;
/** The time-out for a list that a user pasted. */
export const BULK_TIMEOUT = 60_000;

/** The status of a service that wants credentials. */
export const UNAUTHORIZED = 401;

/** The time-out for decoding a list: 10 s and 1 ms for each serial, 5 minutes at most. */
const decodeManyTimeout = (count: number) => Math.min(300_000, 10_000 + count);

/** A serial with its leading "@". */
export const withAt = (serial: string) => (serial.startsWith('@') ? serial : `@${serial}`);

/** What a map keyed by serial holds for one of them, whether its keys have the leading "@" or not. */
export function resolveSerialResult<T>(
  map: Record<string, T> | undefined | null,
  serial: string,
): T | undefined {
  if (!map) return undefined;
  const key = [serial, withAt(serial), withAt(serial).slice(1)].find((key) => Object.hasOwn(map, key));
  return key === undefined ? undefined : map[key];
}

function isDeserializeSuccess(entry: SerialEntry | undefined): entry is SerialEntry {
  return Boolean(entry) && (entry!.success ?? Boolean(entry!.deserialized));
}

/** Decodes many serials: all in one request, what is left over in a second one to the other address. */
export async function deserializeSerialsBulk(serials: readonly string[]): Promise<BulkDecodeResult> {
  const results: BulkDecodeResult['results'] = {};
  let missing = serials.map(withAt);
  let reached = false;
  let understood = false;
  const ask = async (name: string, address: string, body: unknown) => {
    const reply = await askService(address, body, decodeManyTimeout(missing.length));
    reached ||= reply.ok || reply.status > 0;
    if (!reply.ok) console.warn(`${name} bulk deserialize failed:`, reply.message);
    const map = reply.ok ? resultsOf(reply.body) : undefined;
    for (const serial of missing) {
      const entry = resolveSerialResult(map, serial);
      understood ||= entry !== undefined;
      const result = toResult(entry);
      if (result) results[serial] = result;
    }
    missing = missing.filter((serial) => !results[serial]);
  };
  // The primary service refuses pages that were opened from a file.
  if (missing.length && globalThis.location?.protocol !== 'file:')
    await ask('Primary', `${addressOf('deserializer')}/deserialize_bulk`, missing);
  if (missing.length) await ask('Fallback', addressOf('converter'), { serials: missing });
  return { results, missing, reached, understood };
}

/** Decodes one serial, trying every address and route there is. */
export async function deserializeSerialHelper(
  given: string,
): Promise<({ ok: true } & SerialServiceResult) | { ok: false; message: string }> {
  const serial = withAt(given);
  const found = (await deserializeSerialsBulk([serial])).results[serial];
  if (found) return { ok: true, ...found };
  for (const [name, address] of [
    ['Primary', `${addressOf('deserializer')}/deserialize`],
    ['Fallback', addressOf('converter')],
  ] as const) {
    const reply = await askService(address, { serial_b85: serial }, DECODE_ONE_TIMEOUT);
    if (!reply.ok) {
      console.warn(`${name} single deserialize failed:`, reply.message, reply.text);
      continue;
    }
    const result = toResult(resolveSerialResult(resultsOf(reply.body), serial) ?? reply.body);
    if (result) return { ok: true, ...result };
  }
  return { ok: false, message: 'Deserialization failed' };
}

/** A line's serial, or why there is none. `status` is that of the reply, and 0 when none came. */
export type Encoded = { ok: true; serial: string } | { ok: false; message: string; status: number };

/** What a caller says of a failed encoding, where the general words are not its own. */
interface EncodingWords {
  refused?(status: number): string | undefined;
  unreadable?: string;
  /** For a reply with neither a serial nor a reason. */
  empty?: string;
}

const OK = 200;

/** Asks one address for the serial of an item-code line. */
export async function requestSerial(
  address: string,
  line: string,
  words: EncodingWords = {},
): Promise<Encoded> {
  const reply = await askService(address, { deserialized: line }, ENCODE_ONE_TIMEOUT);
  if (!reply.ok) {
    const { status, message } = reply;
    const own = isRefusal(status) ? words.refused?.(status) : status > 0 && words.unreadable;
    return { ok: false, message: own || message, status };
  }
  const { error, serial_b85 } = fieldsOf(reply.body);
  const serial = serialText(serial_b85);
  if (serial && !error) return { ok: true, serial };
  return { ok: false, message: String(error || words.empty || 'No serial_b85 in response'), status: OK };
}

/**
 * Asks one address for the serials of many lines; a line for which it has none gets an empty text. Serials are matched
 * to lines by their place, so a list of another length gives no `serials`: it would put items in wrong places.
 */
export async function requestSerials(
  address: string,
  lines: readonly string[],
  timeout: number,
): Promise<ServiceReply & { serials?: string[] }> {
  const reply = await askService(address, { deserialized_strings: lines }, timeout);
  if (!reply.ok || !Array.isArray(reply.body) || reply.body.length !== lines.length) return reply;
  return { ...reply, serials: reply.body.map(serialText) };
}

const serialText = (answer: unknown) => (isText(answer) ? answer.trim() : '');

/** Encodes an item-code line, at the second address when the first fails. */
export async function serializeDeserialized(
  line: string,
): Promise<{ ok: true; serial: string } | { ok: false; message: string }> {
  let message = '';
  for (const address of [braskApiBase(), braskApiFallback()]) {
    const reply = await requestSerial(address, line);
    if (reply.ok) return reply;
    message = reply.status ? 'Fallback API returned invalid response' : reply.message;
    console.warn('Serialize failed:', reply.message);
  }
  return { ok: false, message: `Both serialize APIs failed. Last error: ${message}` };
}

/** Encodes many lines in one request, at the second address when the first fails. */
export async function serializeMany(
  lines: readonly string[],
): Promise<{ ok: true; serials: string[] } | { ok: false; message: string }> {
  let message = '';
  for (const address of [braskApiBase(), braskApiFallback()]) {
    const reply = await requestSerials(address, lines.map(ensureTrailingPipe), BULK_TIMEOUT);
    if (reply.serials) return { ok: true, serials: reply.serials };
    message = whyNoSerials(reply, lines.length);
  }
  return { ok: false, message };
}

function whyNoSerials(reply: ServiceReply, count: number): string {
  if (reply.ok) {
    return Array.isArray(reply.body)
      ? `Got ${reply.body.length} serials for ${count} lines`
      : 'Fallback API returned invalid format (expected array)';
  }
  return isRefusal(reply.status)
    ? `Fallback API responded with ${reply.status}: ${reply.text}`
    : `Both APIs failed. Last error: ${reply.message}`;
}

/** An item-code line as the service wants it: trimmed and closed by a bar. */
export function ensureTrailingPipe(line: string): string {
  const text = line.trim();
  return !text || text.endsWith('|') ? text : `${text}|`;
}

/** The results map of a reply: its field `results`, or the reply itself. */
export function resultsOf(body: unknown): Record<string, unknown> | undefined {
  if (!isRecord(body)) return undefined;
  return isRecord(body.results) ? body.results : body;
}

function toResult(entry: unknown): SerialServiceResult | undefined {
  const itemData = isRecord(entry) ? (entry as SerialEntry) : undefined;
  if (!isDeserializeSuccess(itemData)) return undefined;
  return { success: true, deserialized: String(itemData.deserialized ?? ''), itemData };
}
