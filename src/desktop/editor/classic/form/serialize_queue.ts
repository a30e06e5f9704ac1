/** Every edit in the form asks for a serial. The requests go out one by one, to stay under the service's rate limit. */
import { delay } from '../../../../shared/time';
import { getLocalApiUrl } from '../../serial/addresses';
import { isRefusal, requestSerial } from '../../serial/service';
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
    // The form may have been emptied meanwhile, and what stands here is offered for delivery.
    if (outputLine()) setBox('serializedOutput', serial ?? SERIALIZE_FAILED);
    request.resolve(serial);
  }
  serializeQueue.serializeCodeProcessing = false;
}

async function encodeWithRetries(line: string): Promise<string | null> {
  for (let left = ATTEMPTS - 1, backOff = FIRST_BACK_OFF; ; left--, backOff *= 2) {
    serializeQueue.serializeCodeLastRequest = Date.now();
    const outcome = await requestSerial(getLocalApiUrl(), line, {
      unreadable: 'Invalid response format from API',
    });
    if (outcome.ok) return outcome.serial;
    if (!left || isFinal(outcome.status)) {
      console.error('Error serializing code:', outcome.message);
      return null;
    }
    console.warn(`Serialization failed, retrying in ${backOff}ms... (${left} retries left)`);
    await delay(backOff);
  }
}

/** Whether asking again is pointless. */
const isFinal = (status: number) =>
  isRefusal(status) && status !== TOO_MANY_REQUESTS && status < SERVER_ERROR;
