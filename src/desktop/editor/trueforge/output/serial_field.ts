import { addressOf } from '../../../../shared/addresses';
import { requestSerial } from '../../serial/service';
import { builderEl, isShown, SERIALIZING, type TrueforgeInstance, trueforgeInstances } from '../instances';

interface Request {
  readonly text: string;
  serial?: string | undefined;
  hasFailed?: boolean;
  /** Ends when the field shows what came of it. */
  answered?: Promise<void>;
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
  if (shown?.text === text && !shown.hasFailed && (!known || shown.serial === known)) return shown.answered;
  const request: Request = { text, serial: known ?? undefined };
  requests.set(instance, request);
  show(instance, known || (text && SERIALIZING));
  if (text && !known) request.answered = ask(instance, request);
  return request.answered;
}

async function ask(instance: TrueforgeInstance, request: Request): Promise<void> {
  const isWanted = () => requests.get(instance) === request;
  // One action may write the line several times; only what it leaves is sent.
  await Promise.resolve();
  if (!isWanted()) return;
  const answer = await requestSerial(addressOf('converter'), request.text, WORDS);
  if (!isWanted()) return;
  request.hasFailed = !answer.ok;
  if (answer.ok) request.serial = answer.serial;
  show(instance, answer.ok ? answer.serial : `Error: ${answer.message}`, !answer.ok);
}

function show(instance: TrueforgeInstance, text: string, isError = false): void {
  const field = builderEl<HTMLTextAreaElement>(instance, 'finalOutputBase85');
  field.value = text;
  field.classList.toggle('bad', isError);
}

/**
 * The serial of a builder's present item, for whoever needs it now: after a failure the service is asked again. Empty
 * when that fails too, and when the item has changed meanwhile.
 */
export async function neededSerial(instance: TrueforgeInstance): Promise<string> {
  const request = requests.get(instance);
  if (!request) return '';
  await serializeToBase85(instance, request.text, request.serial);
  return serialShownFor(instance, request.text) ?? '';
}

/** Has the builder in sight show its serial, if the service gives it. */
export const renewShownSerial = () => Promise.all(trueforgeInstances.filter(isShown).map(neededSerial));

/** The serial that a builder shows, if it was made from exactly this text. */
export function serialShownFor(instance: TrueforgeInstance, text: string): string | undefined {
  const request = requests.get(instance);
  return request?.text === text ? request.serial : undefined;
}
