import { addressOf } from '../../../../../shared/addresses';
import { fieldsOf } from '../../../../../shared/loose_data';
import { delay } from '../../../../../shared/time';
import { isSaveSerial } from '../../../save/text/item_edits';
import { askService, ENCODE_ONE_TIMEOUT } from '../../../serial/service';

const AT_ONCE = 50;
const PAUSE_BETWEEN_SLICES = 30;

const ask = (body: unknown) => askService(addressOf('converter'), body, ENCODE_ONE_TIMEOUT);

const isSerial = (answer: unknown): answer is string =>
  typeof answer === 'string' && answer.startsWith('@Ug') && isSaveSerial(answer);

/** The serials of those lines that the service could encode, in their order. `onAnswered` counts the lines. */
export async function encodeBatch(
  lines: readonly string[],
  onAnswered: (count: number) => void,
): Promise<string[]> {
  const reply = await ask({ deserialized_strings: lines });
  if (reply.ok && Array.isArray(reply.body)) return reply.body.slice(0, lines.length).filter(isSerial);
  console.warn('[QELT] random items are encoded one by one:', reply.ok ? 'no list came back' : reply.message);
  const answers: unknown[] = [];
  let answered = 0;
  for (let start = 0; start < lines.length; start += AT_ONCE) {
    if (start > 0) await delay(PAUSE_BETWEEN_SLICES);
    const requests = lines
      .slice(start, start + AT_ONCE)
      .map((line, at) => encodeOne(line, start + at + 1).finally(() => onAnswered(++answered)));
    answers.push(...(await Promise.all(requests)));
  }
  return answers.filter(isSerial);
}

async function encodeOne(line: string, position: number): Promise<unknown> {
  const reply = await ask({ deserialized: line });
  const { error, serial_b85 } = reply.ok ? fieldsOf(reply.body) : { error: reply.message, serial_b85: '' };
  if (serial_b85 && !error) return serial_b85;
  console.warn(`[QELT] random item ${position} was not encoded:`, error);
  return undefined;
}
