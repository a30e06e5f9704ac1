import { setTimeout as wait } from 'node:timers/promises';
import type { Answer, Route } from '../http';
import type { Pc } from '../pc';
import { decodeSerial, encodeSerial } from './serial_format';

/** The three addresses of the serial service; the primary one only decodes. */
type SerialDoor = 'primary' | 'hosted' | 'pc';

type Entry = { deserialized: string } | { error: string };

/**
 * The serial service under all its addresses.
 *
 * Faults, for all addresses (`serial.status`) or one of them (`serial.primary.status`):
 * `delay` (value: ms), `silent`, `status` (value: HTTP status), `answer` (value: the whole reply), `not-json`, `error`
 * (value: message), `empty`, and for lists `bare-keys`, `index-keys`, `list`, `texts`, `map`, `half`, `short`, `blank`
 * and `unmarked` (no entry says whether it is a success).
 */
export function serialRoutes(pc: Pc): Route[] {
  return [
    ({ method, path, json }) => {
      const door = doorOf(path);
      return door && method === 'POST' ? answerSerials(pc, door, json()) : undefined;
    },
  ];
}

function doorOf(path: string): SerialDoor | undefined {
  if (/\/api\/v1\/deserialize(_bulk)?$/.test(path)) return 'primary';
  if (path === '/api.php') return 'pc';
  return path.endsWith('/brask/api.php') ? 'hosted' : undefined;
}

/** Answers one request body, which asks for one conversion or for a list of them. */
async function answerSerials(pc: Pc, door: SerialDoor, body: unknown): Promise<Answer> {
  const fault = (name: string) =>
    pc.faults.strike(`serial.${door}.${name}`) ?? pc.faults.strike(`serial.${name}`);
  const delay = fault('delay');
  if (delay) await wait(Number(delay.value ?? 3000));
  if (fault('silent')) await new Promise(() => {});
  const status = fault('status');
  if (status) return { status: Number(status.value ?? 503), body: 'The service is busy.' };
  const answer = fault('answer');
  if (answer) return { body: answer.value };
  if (fault('not-json')) return { body: '<html>Maintenance</html>' };
  if (fault('empty')) return { body: {} };
  const error = fault('error');
  if (error) return { body: { error: error.value ?? 'Something went wrong' } };

  const order = (Array.isArray(body) ? { serials: body } : body) as Record<string, unknown>;
  if (Array.isArray(order.serials)) return { body: decodeMany(order.serials.map(String), fault) };
  if (Array.isArray(order.deserialized_strings)) {
    const serials = order.deserialized_strings.map((line) => encode(String(line)).serial_b85 ?? '');
    if (fault('blank')) serials[0] = '';
    return { body: fault('short') ? serials.slice(1) : serials };
  }
  if (typeof order.serial_b85 === 'string') return { body: decode(order.serial_b85) };
  if (typeof order.deserialized === 'string') return { body: encode(order.deserialized) };
  return { status: 400, body: { error: 'Nothing to convert' } };
}

function decode(serial: string): Entry {
  try {
    return { deserialized: convertLines(serial, decodeSerial) };
  } catch (error) {
    return { error: (error as Error).message };
  }
}

function encode(line: string): { serial_b85?: string; error?: string } {
  try {
    return { serial_b85: convertLines(line, encodeSerial) };
  } catch (error) {
    return { error: (error as Error).message };
  }
}

/** Converts each line of a text: the builder sends the lines of several items at once. */
function convertLines(text: string, convert: (line: string) => string): string {
  const lines = text.split('\n').filter((line) => line.trim());
  if (!lines.length) throw new Error('Nothing to convert');
  return lines.map((line) => convert(line.trim())).join('\n');
}

function decodeMany(serials: string[], fault: (name: string) => unknown): unknown {
  const wanted = fault('half') ? serials.slice(0, Math.ceil(serials.length / 2)) : serials;
  const unmarked = fault('unmarked');
  const entries = wanted.map((serial) => {
    const entry = decode(serial);
    return [serial, unmarked ? entry : { success: 'deserialized' in entry, ...entry }] as const;
  });
  if (fault('list')) return entries.map(([, entry]) => entry);
  if (fault('texts'))
    return Object.fromEntries(
      entries.map(([key, entry]) => [key, 'deserialized' in entry ? entry.deserialized : '']),
    );
  if (fault('map')) return Object.fromEntries(entries);
  if (fault('index-keys'))
    return { results: Object.fromEntries(entries.map(([, entry], at) => [`index_${at}`, entry])) };
  if (fault('bare-keys'))
    return { results: Object.fromEntries(entries.map(([key, entry]) => [key.replace(/^@/, ''), entry])) };
  return { results: Object.fromEntries(entries) };
}
