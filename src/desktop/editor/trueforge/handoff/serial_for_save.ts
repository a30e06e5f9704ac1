import { addressOf } from '../../../../shared/addresses';
import { delay } from '../../../../shared/time';
import { isBase85Format } from '../../serial/serial_calls';
import { type Encoded, requestSerial } from '../../serial/service';

/** The waits before the second and the third attempt. */
const WAITS = [1000, 2000];
const BUSY_STATUSES = [429, 500, 502, 503];

const WORDS = {
  refused: (status: number) =>
    status === 429 || status >= 500 ? undefined : `Serialize API error: ${status}`,
  unreadable: 'Invalid response format from serialize API',
};

/** The serial to write into a save: the one that is known for the line, else the service's, asked again while it is busy. */
export async function resolveSerialB85ForBackpack(line: string, known?: string | null): Promise<Encoded> {
  if (known && isBase85Format(known)) return { ok: true, serial: known.trim() };
  if (!line.trim()) return { ok: false, message: 'No deserialized serial to serialize.', status: 0 };
  const encode = () => requestSerial(addressOf('converter'), line.trim(), WORDS);
  let answer = await encode();
  for (const wait of WAITS) {
    if (answer.ok || !BUSY_STATUSES.includes(answer.status)) break;
    await delay(wait);
    answer = await encode();
  }
  return answer;
}
