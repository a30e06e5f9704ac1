import { groupBy } from '../../../shared/group_by';

// Plain records and lists cannot hold how they were written: `007` is 7, and a type tag is no member.
// That is kept beside them, here, for the reader, the writer and the copier.

/** How a scalar or the name of a member was written. */
export interface Member {
  value: unknown;
  /** Its type tag with a blank before it. Tags mean nothing to the editor, but the game wants them back. */
  tag: string;
  /** The spelling of its name. */
  key?: string | undefined;
  /** The spelling of a scalar. */
  text?: string | undefined;
}

/** What is particular about a record or list in the text it was read from. Never changed, so copies share it. */
export interface Origin {
  /** Its type tag with a blank before it. */
  readonly tag: string;
  /** Of a record: all names in their order. JavaScript would put whole numbers first. */
  readonly names?: ReadonlySet<string> | undefined;
  /** Of a record: the members that the writer would write in another way, or that hold such ones. */
  readonly members?: ReadonlyMap<string, Member> | undefined;
  /** Of a list: all its entries, when the writer would write one of the scalars in another way. */
  readonly entries?: readonly Member[] | undefined;
}

/** The origin of most records and lists: nothing is particular. */
export const PLAIN_ORIGIN: Origin = { tag: '' };

/** Has every record and list that was read or copied; one that the page made itself has none. */
export const origins = new WeakMap<object, Origin>();

export type YamlRecord = Record<string, unknown>;

/** Whether a value is a record or a list. */
export function isNested(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}

/** Sets a member; plain assignment of one particular name would change the record's prototype instead. */
export function setMember(record: YamlRecord, name: string, value: unknown): void {
  if (name !== '__proto__') record[name] = value;
  else Object.defineProperty(record, name, { value, configurable: true, enumerable: true, writable: true });
}

export const isWholeNumberName = (name: string) => /^(?:0|[1-9]\d*)$/.test(name);

/** A record's names as they are written: those that were read in their order, new ones behind them. */
export function namesInOrder(record: object, origin: Origin | undefined): string[] {
  const names = Object.keys(record);
  if (!origin || !isWholeNumberName(names[0] ?? '')) return names;
  const known = origin.names ?? names.filter((name) => !isWholeNumberName(name));
  return [...new Set([...known, ...names])].filter((name) => Object.hasOwn(record, name));
}

/** How a record's member was written: under its name, or under a name that its value has left. */
export function memberOf(record: YamlRecord, name: string, origin: Origin | undefined): Member | undefined {
  const members = origin?.members;
  const own = members?.get(name);
  if (own || !members || isNested(record[name])) return own;
  if (origin.names?.has(name)) return undefined;
  for (const [former, member] of members) {
    if (!Object.hasOwn(record, former) && Object.is(member.value, record[name]))
      return { ...member, key: undefined };
  }
  return undefined;
}

/**
 * How each entry of a list was written, wherever it stands now. Scalars are known by their value. Equal ones
 * that were spelled differently are told apart by their place: from both ends first, then in their order.
 */
export function entriesOf(list: readonly unknown[], origin: Origin | undefined): (Member | undefined)[] {
  const before = origin?.entries;
  if (!before) return [];
  const fits = (entry: Member, value: unknown) =>
    isNested(value) ? isNested(entry.value) : Object.is(entry.value, value);
  const shorter = Math.min(list.length, before.length);
  let head = 0;
  while (head < shorter && fits(before[head]!, list[head])) head++;
  let tail = 0;
  while (tail < shorter - head && fits(before.at(-1 - tail)!, list.at(-1 - tail))) tail++;

  const moved = groupBy(before.slice(head, before.length - tail), ({ value }) => value);
  return list.map((value, at) => {
    if (isNested(value)) return undefined;
    if (at < head) return before[at];
    if (at >= list.length - tail) return before.at(at - list.length);
    const equals = moved.get(value) ?? [];
    const found = equals.findIndex((entry) => fits(entry, value));
    return found < 0 ? undefined : equals.splice(found, 1)[0];
  });
}

/** What speaks for a record or list: its own origin, or for a new one that of the one whose place it took. */
export function originOf(value: object, place: Member | undefined): Origin | undefined {
  const own = origins.get(value);
  if (own || !place) return own;
  const former = isNested(place.value) ? origins.get(place.value) : undefined;
  return former ?? { tag: place.tag };
}
