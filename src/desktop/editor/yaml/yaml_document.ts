import {
  EVENT_ID,
  type Event,
  getScalarValue,
  type MappingEvent,
  parseEvents,
  SCALAR_STYLE,
  type ScalarEvent,
  type SequenceEvent,
} from 'js-yaml';

// Reads and writes saves and profiles. Callers get plain records and lists, change them, and write the whole
// document. The layout is always the same, and whoever reads single lines relies on it: two blanks a level,
// dashes in the column of their key, one value a line. Comments are not kept.

/**
 * What is particular about a record or list in the text it was read from. Most have nothing particular,
 * which keeps reading fast.
 */
interface Origin {
  /** Its type tag with a blank before it. Tags mean nothing to the editor, but the game wants them back. */
  tag: string;
  /** All names in their order, when some look like numbers: JavaScript would put those first. */
  names?: string[];
  /** By name or position, the members that this file would write in another way. */
  members: Map<string | number, Member>;
}

interface Member {
  value: unknown;
  /** Its type tag with a blank before it. A new value keeps it. */
  tag: string;
  /** The spelling of its name. */
  key?: string | undefined;
  /** The spelling of a scalar. */
  text?: string | undefined;
}

const origins = new WeakMap<object, Origin>();

/**
 * Reads a document. A whole number that no number holds exactly comes as a bigint.
 * Throws for text that is no YAML.
 */
export function parseYaml(text: string): unknown {
  const events = eventsOf(text);
  let at = 1;

  function read(event: Event): unknown {
    if (event.type === EVENT_ID.MAPPING) return readRecord(event);
    if (event.type === EVENT_ID.SEQUENCE) return readList(event);
    if (event.type !== EVENT_ID.SCALAR) throw new Error('References to other places are not supported.');
    const value = getScalarValue(text, event);
    return event.style === SCALAR_STYLE.PLAIN ? plainValue(value) : value;
  }

  function readRecord(start: MappingEvent): Record<string, unknown> {
    const record: Record<string, unknown> = {};
    const origin: Origin = { tag: tagOf(start), members: new Map() };
    const names: string[] = [];
    for (let key = events[at++]!; key.type !== EVENT_ID.POP; key = events[at++]!) {
      if (key.type !== EVENT_ID.SCALAR || key.tagStart >= 0)
        throw new Error('Lists, records and tagged texts cannot be names.');
      const name = getScalarValue(text, key);
      if (Object.hasOwn(record, name)) throw new Error(`"${name}" stands twice in the same record.`);
      names.push(name);
      const event = events[at++]!;
      const value = read(event);
      // Assigning this name would change the record's prototype.
      if (name === '__proto__')
        Object.defineProperty(record, name, { value, configurable: true, enumerable: true, writable: true });
      else record[name] = value;
      remember(origin, name, value, event, spelling(key, name) || undefined);
    }
    if (names.some((name) => /^\d/.test(name))) origin.names = names;
    if (origin.tag || origin.names || origin.members.size) origins.set(record, origin);
    return record;
  }

  function readList(start: SequenceEvent): unknown[] {
    const list: unknown[] = [];
    const origin: Origin = { tag: tagOf(start), members: new Map() };
    for (let event = events[at++]!; event.type !== EVENT_ID.POP; event = events[at++]!) {
      const value = read(event);
      remember(origin, list.length, value, event);
      list.push(value);
    }
    if (origin.tag || origin.members.size) origins.set(list, origin);
    return list;
  }

  function remember(origin: Origin, name: string | number, value: unknown, event: Event, key?: string): void {
    const tag = 'tagStart' in event ? tagOf(event) : '';
    const text = event.type === EVENT_ID.SCALAR ? spelling(event, value) : undefined;
    if (tag || key !== undefined || text !== undefined || origins.has(Object(value)))
      origin.members.set(name, { value, tag, key, text });
  }

  function tagOf({ tagStart, tagEnd }: { tagStart: number; tagEnd: number }): string {
    return tagStart < 0 ? '' : ` ${text.slice(tagStart, tagEnd)}`;
  }

  /** How a scalar is spelled, if this file would spell it in another way. */
  function spelling(event: ScalarEvent, value: unknown): string | undefined {
    const quote = event.style === SCALAR_STYLE.PLAIN ? 0 : 1;
    const written = event.valueStart < 0 ? '' : text.slice(event.valueStart - quote, event.valueEnd + quote);
    const oneLine = event.style < SCALAR_STYLE.LITERAL_BLOCK && !written.includes('\n');
    return oneLine && written !== scalarText(value, '') ? written : undefined;
  }

  const first = events[at++];
  if (!first || first.type === EVENT_ID.POP) return null;
  const document = read(first);
  if (events.length > at + 1) throw new Error('The text holds more than one document.');
  return document;
}

/** The parser's events. Type tags in brackets that YAML does not allow are hidden from it, in their full length. */
function eventsOf(text: string): Event[] {
  try {
    return parseEvents(text, {});
  } catch (error) {
    const masked = text.replace(/!<[^>\n]*>/g, (tag) => `!${'x'.repeat(tag.length - 1)}`);
    if (masked === text) throw error;
    return parseEvents(masked, {});
  }
}

const WORDS = new Map<string, unknown>([
  ...['', '~', 'null', 'Null', 'NULL'].map((word) => [word, null] as const),
  ...['true', 'True', 'TRUE'].map((word) => [word, true] as const),
  ...['false', 'False', 'FALSE'].map((word) => [word, false] as const),
  ...['.nan', '.NaN', '.NAN'].map((word) => [word, Number.NaN] as const),
  ...['.inf', '.Inf', '.INF', '+.inf', '+.Inf', '+.INF'].map((word) => [word, Infinity] as const),
  ...['-.inf', '-.Inf', '-.INF'].map((word) => [word, -Infinity] as const),
]);
const WHOLE_NUMBER = /^(?:[-+]?\d+|0o[0-7]+|0x[\da-fA-F]+)$/;
const NUMBER = /^[-+]?(?:\.\d+|\d+(?:\.\d*)?)(?:[eE][-+]?\d+)?$/;

/** What an unquoted text stands for. */
function plainValue(text: string): unknown {
  if (WORDS.has(text)) return WORDS.get(text);
  if (WHOLE_NUMBER.test(text)) return Number.isSafeInteger(Number(text)) ? Number(text) : BigInt(text);
  return NUMBER.test(text) ? Number(text) : text;
}

/**
 * Writes a document. Whatever nobody changed keeps its spelling (`1.0`, `007`, quotes), its type tags and
 * its order. Members of a record that are undefined are left out.
 */
export function writeYaml(value: unknown): string {
  return `${following(value, '', undefined, true).slice(1)}\n`;
}

/**
 * What follows a name or a dash, from its first blank or line break on. The lines below are indented by
 * `indent`; after a dash the first one stands on the same line.
 */
function following(value: unknown, indent: string, was: Member | undefined, afterDash: boolean): string {
  if (typeof value !== 'object' || value === null) {
    const text = (was && Object.is(was.value, value) ? was.text : undefined) ?? scalarText(value, indent);
    return (was?.tag ?? '') + (text && ` ${text}`);
  }
  // A copy that took the place of what was read there is still spelled like it.
  const origin = origins.get(value) ?? origins.get(Object(was?.value));
  const lines = Array.isArray(value)
    ? listLines(value, indent, origin)
    : recordLines(value as Record<string, unknown>, indent, origin);
  const tag = origin?.tag ?? was?.tag ?? '';
  if (!lines.length) return `${tag} ${Array.isArray(value) ? '[]' : '{}'}`;
  return (afterDash && !tag ? ' ' : `${tag}\n${indent}`) + lines.join(`\n${indent}`);
}

function listLines(list: unknown[], indent: string, origin: Origin | undefined): string[] {
  return list.map((value, at) => {
    // Positions shift: what stands there now may be something else.
    const was = origin?.members.get(at);
    const known = was && Object.is(was.value, value) ? was : undefined;
    return `-${following(value, `${indent}  `, known, true)}`;
  });
}

function recordLines(record: Record<string, unknown>, indent: string, origin: Origin | undefined): string[] {
  const names = Object.keys(record);
  const lines: string[] = [];
  for (const name of origin?.names ? new Set([...origin.names, ...names]) : names) {
    const value = Object.hasOwn(record, name) ? record[name] : undefined;
    if (value === undefined) continue;
    const was = origin?.members.get(name);
    // Dashes stand in the column of their key.
    const inner = Array.isArray(value) ? indent : `${indent}  `;
    lines.push(`${was?.key ?? textScalar(name)}:${following(value, inner, was, false)}`);
  }
  return lines;
}

function scalarText(value: unknown, indent: string): string {
  if (typeof value === 'string') return value.includes('\n') ? manyLines(value, indent) : textScalar(value);
  if (typeof value !== 'number' || Number.isFinite(value)) return String(value ?? null);
  return Number.isNaN(value) ? '.nan' : value > 0 ? '.inf' : '-.inf';
}

/** Texts that every reader of YAML takes for a text without quotes, if they are none of the words below. */
const PLAIN = /^[\p{L}_](?: ?[\p{L}\d_./+=()-])*$/u;
const NO_TEXT = /^(?:y|n|yes|no|on|off|true|false|null)$/i;
/** Signs that only stand in double quotes. */
const SPECIAL = /[\p{Cc}\p{Cs}\u2028\u2029\ufeff\ufffe\uffff]/u;

function textScalar(text: string): string {
  if (PLAIN.test(text) && !NO_TEXT.test(text)) return text;
  return SPECIAL.test(text) ? doubleQuoted(text) : `'${text.replaceAll("'", "''")}'`;
}

function doubleQuoted(text: string): string {
  return JSON.stringify(text).replace(
    /[\x7f-\x9f\u2028\u2029\ufeff\ufffe\uffff]/g,
    (sign) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
}

/** A text of several lines as a block, unless that would change it. */
function manyLines(text: string, indent: string): string {
  if (!/^\S/.test(text) || SPECIAL.test(text.replaceAll('\n', ''))) return doubleQuoted(text);
  const end = text.endsWith('\n\n') ? '+' : text.endsWith('\n') ? '' : '-';
  const lines = text.replace(/\n$/, '').split('\n');
  return `|${end}${lines.map((line) => `\n${line && indent + line}`).join('')}`;
}
