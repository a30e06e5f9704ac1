import { addressOf } from '../../../../../shared/addresses';
import { delay } from '../../../../../shared/time';
import { isSaveSerial } from '../../../save/text/item_edits';
import { ENCODE_ONE_TIMEOUT, requestSerial, requestSerials } from '../../../serial/service';

const AT_ONCE = 50;
const PAUSE_BETWEEN_SLICES = 30;

const isSerial = (answer: unknown): answer is string =>
  typeof answer === 'string' && answer.startsWith('@Ug') && isSaveSerial(answer);

/** The serials of those lines that the service could encode, in their order. `onAnswered` counts the lines. */
export async function encodeBatch(
  lines: readonly string[],
  onAnswered: (count: number) => void,
): Promise<string[]> {
  const reply = await requestSerials(addressOf('converter'), lines, ENCODE_ONE_TIMEOUT);
  // These items have no places, so a list that is too short is still of use.
  if (reply.ok && Array.isArray(reply.body)) return reply.body.slice(0, lines.length).filter(isSerial);
  console.warn('[QELT] random items are encoded one by one:', reply.ok ? 'no list came back' : reply.message);
  const answers: string[] = [];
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

async function encodeOne(line: string, position: number): Promise<string> {
  const reply = await requestSerial(addressOf('converter'), line);
  if (reply.ok) return reply.serial;
  console.warn(`[QELT] random item ${position} was not encoded:`, reply.message);
  return '';
}
