/** Every edit in the form asks for a serial. The requests go out one by one, to stay under the service's rate limit. */
import { fieldsOf } from '../../../../shared/loose_data';
import { delay } from '../../../../shared/time';
import { getLocalApiUrl } from '../../serial/addresses';
import { askService, ENCODE_ONE_TIMEOUT, isRefusal } from '../../serial/service';
import { NO_SERIAL_YET, outputLine, setBox } from './fields';

export const SERIALIZE_FAILED = 'Error serializing code';

const ATTEMPTS = 3;
const FIRST_BACK_OFF = 1000;
const TOO_MANY_REQUESTS = 429;
const SERVER_ERROR = 500;

interface Request {
  line: string;
  resolve(serial: string | null): void;
}

/** Hosts read these to learn whether the serial on the page is up to date. */
export const serializeQueue = {
  serializeCodeQueue: [] as Request[],
  serializeCodeProcessing: false,
  /** When the last attempt began. */
  serializeCodeLastRequest: 0,
  serializeCodeMinDelay: 500,
};

/** Has the line in the output box encoded and shows its serial. Answers null when there is none. */
export async function serializeCode(): Promise<string | null> {
  const line = outputLine();
  if (!line) {
    setBox('serializedOutput', NO_SERIAL_YET);
    return null;
  }
  return new Promise((resolve) => {
    serializeQueue.serializeCodeQueue.push({ line, resolve });
    void processSerializeCodeQueue();
  });
}

/** Sends the waiting requests in their order, unless that is being done already. */
export async function processSerializeCodeQueue(): Promise<void> {
  if (serializeQueue.serializeCodeProcessing) return;
  serializeQueue.serializeCodeProcessing = true;
  const waiting = serializeQueue.serializeCodeQueue;
  for (let request = waiting.shift(); request; request = waiting.shift()) {
    const rest = serializeQueue.serializeCodeLastRequest + serializeQueue.serializeCodeMinDelay - Date.now();
    if (rest > 0) await delay(rest);
    const serial = await encodeWithRetries(request.line);
    setBox('serializedOutput', serial ?? SERIALIZE_FAILED);
    request.resolve(serial);
  }
  serializeQueue.serializeCodeProcessing = false;
}

async function encodeWithRetries(line: string): Promise<string | null> {
  for (let left = ATTEMPTS - 1, backOff = FIRST_BACK_OFF; ; left--, backOff *= 2) {
    serializeQueue.serializeCodeLastRequest = Date.now();
    const outcome = await encode(line);
    if (typeof outcome === 'string') return outcome;
    if (!left || outcome.final) {
      console.error('Error serializing code:', outcome.message);
      return null;
    }
    console.warn(`Serialization failed, retrying in ${backOff}ms... (${left} retries left)`);
    await delay(backOff);
  }
}

/** The serial, or why there is none and whether asking again is pointless. */
async function encode(line: string): Promise<string | { message: string; final?: boolean }> {
  const reply = await askService(getLocalApiUrl(), { deserialized: line }, ENCODE_ONE_TIMEOUT);
  if (reply.ok) {
    const { error, serial_b85 } = fieldsOf(reply.body);
    if (!error && typeof serial_b85 === 'string' && serial_b85) return serial_b85;
    return { message: String(error || 'No serial_b85 in response') };
  }
  const { status, message } = reply;
  if (isRefusal(status)) return { message, final: status !== TOO_MANY_REQUESTS && status < SERVER_ERROR };
  return { message: status ? 'Invalid response format from API' : message };
}
