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
import {
  entriesOf,
  isNested,
  isWholeNumberName,
  type Member,
  memberOf,
  namesInOrder,
  type Origin,
  originOf,
  origins,
  PLAIN_ORIGIN,
  setMember,
  type YamlRecord,
} from './yaml_origins';
import { plainValue, scalarText, textScalar } from './yaml_scalars';

// Reads and writes saves and profiles. Callers get plain records and lists, change them, and write the whole
// document. Whatever nobody changed keeps its spelling (`1.0`, `007`, quotes), its type tags and its order,
// also when its list is sorted or its record is moved or copied with `copyYaml`. A record or list that is
// built anew (spread, filter) inherits from the one that was read under the same name. A single scalar that goes
// into another record needs `copyInto`.
//
// The layout is always the same, and whoever reads single lines relies on it: two blanks a level, dashes in the
// column of their key, one value a line. Comments are not kept.

export type { YamlRecord };

/** Why a text is not read although nothing is wrong with it. */
export const USES_ALIASES =
  'The file is valid, but it uses YAML aliases: *name repeats what stands at &name. ' +
  'Write that out in the YAML text first, and delete both marks.';

export interface ReadOptions {
  /** Whether texts in quotes stay in them where they need none. JSON puts all texts and names in quotes. */
  keepsQuotes?: boolean;
}

/**
 * Reads a document. A whole number that no number holds exactly comes as a bigint.
 * Throws for text that is no YAML.
 */
export function parseYaml(text: string, { keepsQuotes = true }: ReadOptions = {}): unknown {
  const events = eventsOf(text);
  let at = 1;

  function read(event: Event): unknown {
    if (event.type === EVENT_ID.MAPPING) return readRecord(event);
    if (event.type === EVENT_ID.SEQUENCE) return readList(event);
    if (event.type !== EVENT_ID.SCALAR) throw new Error(USES_ALIASES);
    const value = getScalarValue(text, event);
    return event.style === SCALAR_STYLE.PLAIN ? plainValue(value) : value;
  }

  function readRecord(start: MappingEvent): YamlRecord {
    const record: YamlRecord = {};
    const names: string[] = [];
    let members: Map<string, Member> | undefined;
    for (let key = events[at++]!; key.type !== EVENT_ID.POP; key = events[at++]!) {
      if (key.type !== EVENT_ID.SCALAR || key.tagStart >= 0)
        throw new Error('Lists, records and tagged texts cannot be names.');
      const name = getScalarValue(text, key);
      if (Object.hasOwn(record, name)) throw new Error(`"${name}" stands twice in the same record.`);
      names.push(name);
      const event = events[at++]!;
      const value = read(event);
      setMember(record, name, value);
      const member = particulars(value, event, spelling(key, name) || undefined);
      if (!member) continue;
      members ??= new Map();
      members.set(name, member);
    }
    const tag = tagOf(start);
    const particular = tag || members || names.some(isWholeNumberName);
    origins.set(record, particular ? { tag, names: new Set(names), members } : PLAIN_ORIGIN);
    return record;
  }

  function readList(start: SequenceEvent): unknown[] {
    const list: unknown[] = [];
    const spelled = new Map<number, Member>();
    for (let event = events[at++]!; event.type !== EVENT_ID.POP; event = events[at++]!) {
      const value = read(event);
      const member = isNested(value) ? undefined : particulars(value, event);
      if (member) spelled.set(list.length, member);
      list.push(value);
    }
    const tag = tagOf(start);
    const entries = spelled.size ? list.map((value, at) => spelled.get(at) ?? { value, tag: '' }) : undefined;
    origins.set(list, tag || entries ? { tag, entries } : PLAIN_ORIGIN);
    return list;
  }

  /** How a member was written, if the writer would not write it so by itself. */
  function particulars(value: unknown, event: Event, key?: string): Member | undefined {
    const tag = 'tagStart' in event ? tagOf(event) : '';
    const text = event.type === EVENT_ID.SCALAR ? spelling(event, value) : undefined;
    const holdsSome = isNested(value) && origins.get(value) !== PLAIN_ORIGIN;
    return tag || key !== undefined || text !== undefined || holdsSome
      ? { value, tag, key, text }
      : undefined;
  }

  function tagOf({ tagStart, tagEnd }: { tagStart: number; tagEnd: number }): string {
    return tagStart < 0 ? '' : ` ${text.slice(tagStart, tagEnd)}`;
  }

  /** How a scalar is spelled, if the writer would spell it in another way. */
  function spelling(event: ScalarEvent, value: unknown): string | undefined {
    const quote = event.style === SCALAR_STYLE.PLAIN ? 0 : 1;
    if (quote && !keepsQuotes) return undefined;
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
export function eventsOf(text: string): Event[] {
  try {
    return parseEvents(text, {});
  } catch (error) {
    const masked = text.replace(/!<[^>\n]*>/g, (tag) => `!${'x'.repeat(tag.length - 1)}`);
    if (masked === text) throw error;
    return parseEvents(masked, {});
  }
}

/** Whether a value is a record: no list, and nothing like a map or a date, whose content would get lost. */
export function isRecord(value: unknown): value is YamlRecord {
  return isNested(value) && [Object.prototype, null].includes(Object.getPrototypeOf(value));
}

/** A deep copy that is written just like the original. Other ways of copying lose tags and spellings. */
export function copyYaml<T>(value: T): T {
  return copyOf(value, undefined) as T;
}

function copyOf(value: unknown, place: Member | undefined): unknown {
  if (!Array.isArray(value) && !isRecord(value)) return value;
  const origin = originOf(value, place);
  if (!Array.isArray(value)) return copyRecord(value, origin);
  const copy = value.map(copyYaml);
  if (origin) origins.set(copy, origin);
  return copy;
}

function copyRecord(record: YamlRecord, origin: Origin | undefined): YamlRecord {
  const copy: YamlRecord = {};
  const members = origin?.members && new Map(origin.members);
  for (const name of Object.keys(record)) {
    if (record[name] === undefined) continue;
    const member = members?.get(name);
    const value = copyOf(record[name], member);
    setMember(copy, name, value);
    // What takes this place later inherits from the copy, which may change by then.
    if (member && isNested(value)) members?.set(name, { ...member, value });
  }
  if (origin) origins.set(copy, members ? { ...origin, members } : origin);
  return copy;
}

/**
 * Writes a document. Members of a record that are undefined are left out.
 * Throws for a value that no save can hold, such as the result of a failed calculation.
 */
export function writeYaml(value: unknown): string {
  return `${following(value, 'the document', '', undefined, true).slice(1)}\n`;
}

/**
 * What follows a name or a dash, from its first blank or line break on. The lines below are indented by
 * `indent`; after a dash the first one stands on the same line.
 */
function following(
  value: unknown,
  name: string,
  indent: string,
  was: Member | undefined,
  afterDash: boolean,
): string {
  if (!Array.isArray(value) && !isRecord(value)) {
    const text = (was && Object.is(was.value, value) ? was.text : undefined) ?? scalarText(value, indent);
    if (text === undefined) throw new Error(`The value of "${name}" cannot be written: ${String(value)}`);
    return (was?.tag ?? '') + (text && ` ${text}`);
  }
  const origin = originOf(value, was);
  const lines = Array.isArray(value)
    ? listLines(value, name, indent, origin)
    : recordLines(value, indent, origin);
  const tag = origin?.tag ?? '';
  if (!lines.length) return `${tag} ${Array.isArray(value) ? '[]' : '{}'}`;
  return (afterDash && !tag ? ' ' : `${tag}\n${indent}`) + lines.join(`\n${indent}`);
}

function listLines(list: unknown[], name: string, indent: string, origin: Origin | undefined): string[] {
  const entries = entriesOf(list, origin);
  // Unlike `map`, this visits the holes of a list, which are refused.
  return Array.from(list, (value, at) => `-${following(value, name, `${indent}  `, entries[at], true)}`);
}

function recordLines(record: YamlRecord, indent: string, origin: Origin | undefined): string[] {
  const lines: string[] = [];
  for (const name of namesInOrder(record, origin)) {
    const value = record[name];
    if (value === undefined) continue;
    const was = memberOf(record, name, origin);
    // Dashes stand in the column of their key.
    const inner = Array.isArray(value) ? indent : `${indent}  `;
    lines.push(`${was?.key ?? nameText(name, origin)}:${following(value, name, inner, was, false)}`);
  }
  return lines;
}

/** A new name among numbers is a number too. */
function nameText(name: string, origin: Origin | undefined): string {
  if (!origin?.members || !isWholeNumberName(name) || origin.names?.has(name)) return textScalar(name);
  const amongNumbers = [...origin.members.values()].some(({ key = '' }) => isWholeNumberName(key));
  return amongNumbers ? name : textScalar(name);
}
