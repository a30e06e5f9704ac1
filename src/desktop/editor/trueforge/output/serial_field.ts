import { addressOf } from '../../../../shared/addresses';
import { requestSerial } from '../../serial/service';
import { builderEl, SERIALIZING, type TrueforgeInstance } from '../instances';

interface Request {
  readonly text: string;
  serial?: string;
}

const WORDS = { refused: (status: number) => `API error: ${status}`, empty: 'No Base85 result from API' };

/** The request whose answer each builder's field shows or waits for. */
const requests = new Map<TrueforgeInstance, Request>();

/**
 * Shows the serial of an item-code text, or none for an empty one. One that is `known` need not be asked for: an item
 * keeps the serial with which it came. The same text is asked for only once, unless that failed, and an answer for an
 * older text is dropped.
 */
export async function serializeToBase85(
  instance: TrueforgeInstance,
  text: string,
  known?: string | null,
): Promise<void> {
  const shown = requests.get(instance);
  if (shown?.text === text && (!known || shown.serial === known)) return;
  const field = builderEl<HTMLTextAreaElement>(instance, 'finalOutputBase85');
  if (known) {
    requests.set(instance, { text, serial: known });
    field.value = known;
    field.classList.remove('bad');
    return;
  }
  const request: Request = { text };
  const isWanted = () => requests.get(instance) === request;
  requests.set(instance, request);
  field.value = text && SERIALIZING;
  field.classList.remove('bad');
  // One action may write the line several times; only what it leaves is sent.
  await Promise.resolve();
  if (!text || !isWanted()) return;
  const answer = await requestSerial(addressOf('converter'), text, WORDS);
  if (!isWanted()) return;
  if (answer.ok) request.serial = answer.serial;
  else requests.delete(instance);
  field.value = answer.ok ? answer.serial : `Error: ${answer.message}`;
  field.classList.toggle('bad', !answer.ok);
}

/** The serial that a builder shows, if it was made from exactly this text. */
export function serialShownFor(instance: TrueforgeInstance, text: string): string | undefined {
  const request = requests.get(instance);
  return request?.text === text ? request.serial : undefined;
}
