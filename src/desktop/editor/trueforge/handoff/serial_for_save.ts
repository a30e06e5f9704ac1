import { addressOf } from '../../../../shared/addresses';
import { fieldsOf } from '../../../../shared/loose_data';
import { delay } from '../../../../shared/time';
import { isBase85Format } from '../../serial/serial_calls';
import { askService, ENCODE_ONE_TIMEOUT } from '../../serial/service';

type Encoded = { ok: true; serial: string } | { ok: false; message: string; isBusy?: boolean };

/** The waits before the second and the third attempt. */
const WAITS = [1000, 2000];
const BUSY_STATUSES = [429, 500, 502, 503];

/** The serial to write into a save: the one that is known for the line, else the service's, asked again while it is busy. */
export async function resolveSerialB85ForBackpack(line: string, known?: string | null): Promise<Encoded> {
  if (known && isBase85Format(known)) return { ok: true, serial: known.trim() };
  if (!line.trim()) return { ok: false, message: 'No deserialized serial to serialize.' };
  let answer = await encode(line.trim());
  for (const wait of WAITS) {
    if (answer.ok || !answer.isBusy) break;
    await delay(wait);
    answer = await encode(line.trim());
  }
  return answer;
}

async function encode(line: string): Promise<Encoded> {
  const reply = await askService(addressOf('converter'), { deserialized: line }, ENCODE_ONE_TIMEOUT);
  if (!reply.ok)
    return { ok: false, message: refusalOf(reply), isBusy: BUSY_STATUSES.includes(reply.status) };
  const { error, serial_b85: serial } = fieldsOf(reply.body);
  if (!error && typeof serial === 'string' && serial.trim()) return { ok: true, serial: serial.trim() };
  return { ok: false, message: String(error || 'No serial_b85 in response') };
}

function refusalOf({ status, message }: { status: number; message: string }): string {
  if (!status || status === 429 || status >= 500) return message;
  return status < 300 ? 'Invalid response format from serialize API' : `Serialize API error: ${status}`;
}
