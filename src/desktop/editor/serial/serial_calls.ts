/** How the validators have serials decoded: one request to the converter, and its own words for what went wrong. */
import { addressOf } from '../../../shared/addresses';
import { fieldsOf } from '../../../shared/loose_data';
import { isRecord, isText } from '../gamedata/merge/tables';
import { askService, BULK_TIMEOUT, isRefusal, resolveSerialResult, UNAUTHORIZED, withAt } from './service';

const SHORTEST_SERIAL = 10;

/** Whether a text is a serial rather than an item-code line. Blanks and line breaks in it don't count. */
export function isBase85Format(text: string): boolean {
  const serial = text.replace(/\s/g, '');
  const isLine = serial.includes('|') && /\{\d/.test(text);
  return serial.length >= SHORTEST_SERIAL && /^@[!-~]+$/.test(serial) && !isLine;
}

/** The beginning of a serial, or behind the parts of an item or on a line of its own that of an item-code line. */
const FURTHER_ITEM = /\s@Ug|(?:\n|\|\|.*?[\s|])\s*(?:\d+|"[^"|]+")(?:\s*,\s*\d+){3}\s*\|/s;

/** Whether an answer of `pastedItem` holds more than one item. In other texts, a name before a serial would count too. */
export const holdsSeveralItems = (text: string) => FURTHER_ITEM.test(text.trim());

/** A serial's item-code line, or why there is none. */
export type Decoded = { ok: true; line: string } | { ok: false; message: string };

const failure = (message: string): Decoded => ({ ok: false, message });

/** Decodes one serial. */
export async function decodeOneSerial(serial: string): Promise<Decoded> {
  const reply = await askService(addressOf('converter'), { serial_b85: serial }, BULK_TIMEOUT);
  if (!reply.ok) return failure(isRefusal(reply.status) ? `API error: ${reply.status}` : reply.message);
  const { error, deserialized } = fieldsOf(reply.body);
  if (error) return failure(String(error));
  if (isText(deserialized) && deserialized.trim()) return { ok: true, line: deserialized.trim() };
  return failure(`No deserialized result from API. API returned: ${JSON.stringify(reply.body)}`);
}

/** Decodes many serials in one request. Answers for each in their order, also when the request fails. */
export async function vuzedBulkDeserializeSerials(given: readonly string[]): Promise<Decoded[]> {
  if (!given.length) return [];
  const allFail = (message: string) => given.map(() => failure(message));
  if (given.some((serial) => !serial.trim())) return allFail('One or more serials were empty or invalid.');
  const serials = given.map((serial) => withAt(serial.trim()));
  const reply = await askService(addressOf('converter'), { serials }, BULK_TIMEOUT);
  if (!reply.ok) {
    const { status, text, message } = reply;
    if (status === UNAUTHORIZED)
      return allFail('API requires authentication. Use a web server instead of file://.');
    if (isRefusal(status)) return allFail(`API responded with ${status}: ${text}`);
    return allFail(`Bulk deserialization failed: ${message || 'Unknown error'}`);
  }
  if (reply.body === null) return allFail('API returned no data.');
  const answerTo = answersIn(reply.body);
  return serials.map((serial, place) => decodedOf(answerTo(serial, place)));
}

/** Services answer with a list, a record by place, or a record by serial; bare, or under `results`. */
function answersIn(body: unknown): (serial: string, place: number) => unknown {
  const { results } = fieldsOf(body);
  const answers = results && typeof results === 'object' ? results : body;
  if (Array.isArray(answers)) return (_, place) => answers[place];
  if (!isRecord(answers)) return () => undefined;
  if (isRecord(answers.index_0)) return (_, place) => answers[`index_${place}`];
  return (serial) => resolveSerialResult(answers, serial);
}

function decodedOf(answer: unknown): Decoded {
  if (answer === undefined || answer === null) return failure('Serial not found in response');
  const { deserialized, success, error } = isRecord(answer)
    ? answer
    : { deserialized: answer, success: true, error: null };
  const line = isText(deserialized) && success !== false ? deserialized.trim() : '';
  return line ? { ok: true, line } : failure(error ? String(error) : 'No result from API');
}
