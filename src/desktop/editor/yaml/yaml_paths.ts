import { copyYaml, isRecord } from './yaml_document';
import {
  entriesOf,
  isNested,
  type Member,
  memberOf,
  namesInOrder,
  type Origin,
  originOf,
  origins,
  setMember,
  type YamlRecord,
} from './yaml_origins';

// Ways into a parsed document. Names come from files, so a step only ever takes a record's own members:
// "constructor" and "__proto__" are names like any other.

/** The names of records and positions in lists that lead to a value. */
export type YamlPath = readonly (string | number)[];

/** The value at a path; undefined where the way ends early. */
export function valueAt(root: unknown, path: YamlPath): unknown {
  let value = root;
  for (const step of path) {
    const leadsOn = Array.isArray(value) ? typeof step === 'number' : isRecord(value);
    if (!leadsOn || !Object.hasOwn(value as object, step)) return undefined;
    value = (value as YamlRecord)[step];
  }
  return value;
}

/** The record at a path, if there is one. */
export function recordAt(root: unknown, path: YamlPath): YamlRecord | undefined {
  const value = valueAt(root, path);
  return isRecord(value) ? value : undefined;
}

/** The list at a path, if there is one. */
export function listAt(root: unknown, path: YamlPath): unknown[] | undefined {
  const value = valueAt(root, path);
  return Array.isArray(value) ? value : undefined;
}

/**
 * The number at a path, if there is one; a quoted number is a text. Above 2^53 it is the nearest number:
 * good for comparing and showing, not for writing back.
 */
export function numberAt(root: unknown, path: YamlPath): number | undefined {
  const value = valueAt(root, path);
  if (typeof value === 'bigint') return Number(value);
  return typeof value === 'number' && Number.isFinite(value) ? value : undefined;
}

/** The scalar at a path as text. An id of digits only comes as it was written, with its leading zeros. */
export function textAt(root: unknown, path: YamlPath): string | undefined {
  const value = valueAt(root, path);
  if (value === undefined || value === null || isNested(value)) return undefined;
  if (typeof value === 'string') return value;
  const { member } = trace(root, path);
  return (member && Object.is(member.value, value) ? member.text : undefined) ?? String(value);
}

/** A record's names in the order of its text; `Object.keys` puts whole numbers first. */
export function namesOf(record: YamlRecord): string[] {
  return namesInOrder(record, origins.get(record));
}

/**
 * The record at a path; records that are missing or empty values (null, false, 0, '') on the way are made.
 * Throws where the document holds something else, which would get lost.
 */
export function ensureRecord(root: YamlRecord, path: YamlPath): YamlRecord {
  return ensure(root, path, isRecord, {});
}

/** The list at a path, made like the record of `ensureRecord`. */
export function ensureList(root: YamlRecord, path: YamlPath): unknown[] {
  return ensure(root, path, Array.isArray, []);
}

function ensure<T>(root: YamlRecord, path: YamlPath, fits: (value: unknown) => value is T, empty: T): T {
  const value = valueAt(root, path) || empty;
  if (!fits(value)) throw new Error(`"${path.join('.')}" holds something unexpected.`);
  if (value === empty) setAt(root, path, empty);
  return value;
}

/** Sets the value at a path, whatever stood there. The way is made as by `ensureRecord`. */
export function setAt(root: YamlRecord, path: YamlPath, value: unknown): void {
  const last = path.at(-1)!;
  const way = path.slice(0, -1);
  const list = typeof last === 'number' ? listAt(root, way) : undefined;
  if (list) list[last as number] = value;
  else setMember(ensureRecord(root, way), String(last), value);
}

/**
 * Sets a record's member at a path to a copy of a value of the same or another document.
 * Unlike an assignment, this takes a scalar's spelling and tag along.
 */
export function copyInto(target: YamlRecord, to: YamlPath, source: unknown, from: YamlPath): void {
  const { origin: copied, member } = trace(source, from);
  const original = valueAt(source, from);
  // A record that was built anew is written in the spellings of its place, which its copy can't find by itself.
  if (copied) origins.set(original as object, copied);
  const value = copyYaml(original);
  const name = String(to.at(-1));
  const record = ensureRecord(target, to.slice(0, -1));
  const { origin } = trace(target, to.slice(0, -1));
  const members = new Map(origin?.members);
  const text = Object.is(member?.value, value) ? member?.text : undefined;
  members.set(name, { value, tag: member?.tag ?? '', key: members.get(name)?.key, text });
  origins.set(record, { tag: '', ...origin, members });
  setMember(record, name, value);
}

/** How the value at a path was written, found the way the writer finds it. */
function trace(root: unknown, path: YamlPath): { origin: Origin | undefined; member: Member | undefined } {
  let value = root;
  let origin = isNested(root) ? origins.get(root) : undefined;
  let member: Member | undefined;
  for (const step of path) {
    if (Array.isArray(value)) member = entriesOf(value, origin)[Number(step)];
    else member = isRecord(value) ? memberOf(value, String(step), origin) : undefined;
    value = valueAt(value, [step]);
    origin = isNested(value) ? originOf(value, member) : undefined;
  }
  return { origin, member };
}
