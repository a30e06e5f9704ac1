import type { Splice } from '../../yaml/splices';
import { type Block, childrenOf, columnOf, soleHolderOf, writtenValue } from './blocks';

/** What YAML writes for a record or list with nothing in it. */
export const EMPTY_VALUE = /^(\{ *\}|\[ *\]|null|~|)$/;

/** A record or list in brackets that begins on the line below its key. */
const BRACKETS_BELOW = /^(?:\s|#[^\n]*\n)*[[{]/;

/** Lines, indented by so many blanks. */
export const indented = (column: number, lines: readonly string[]) =>
  lines.map((line) => ' '.repeat(column) + line);

/** New lines at the beginning of a line, with the line ends that the text has. */
export function insertLines(text: string, at: number, lines: readonly string[]): Splice {
  const lineEnd = text[text.indexOf('\n') - 1] === '\r' ? '\r\n' : '\n';
  const joined = lines.join(lineEnd);
  return { from: at, to: at, insert: text[at - 1] === '\n' ? joined + lineEnd : lineEnd + joined };
}

/** Takes a block out. A key above that has nothing else below it gets an empty record or list, for it would be null. */
export function removeBlock(text: string, block: Block): Splice[] {
  // The first key of a list entry leaves its dash behind.
  if (text.slice(block.start, block.head).trim())
    return [{ from: block.head, to: block.valueEnd, insert: '' }];
  const holder = soleHolderOf(text, block);
  const emptied = holder ? [replaceValue(holder, block.key ? '{}' : '[]')] : [];
  return [...emptied, { from: block.start, to: block.end, insert: '' }];
}

/** Gives a key another value; its comment stays. */
export function replaceValue({ valueStart, valueEnd }: Block, value: string): Splice {
  return { from: valueStart, to: valueEnd, insert: valueStart === valueEnd ? ` ${value}` : value };
}

/** Sets a key of a record that has keys already; null takes the key out. */
export function setMember(text: string, record: Block, key: string, value: string | null): Splice[] {
  const members = childrenOf(text, record);
  const member = members.find((child) => child.key === key);
  if (member) return value === null ? removeBlock(text, member) : [replaceValue(member, value)];
  if (value === null) return [];
  return [insertLines(text, record.end, indented(columnOf(members[0]!), [`${key}: ${value}`]))];
}

/**
 * Puts lines below a key, in the column of what stands there: before one of its children, else last.
 * Nothing when the key holds what these lines cannot join: a value, brackets, a list for keys or keys for a list.
 */
export function insertBelow(
  text: string,
  parent: Block,
  lines: readonly string[],
  before?: Block,
): Splice[] | undefined {
  const value = writtenValue(text, parent);
  if (!EMPTY_VALUE.test(value) || BRACKETS_BELOW.test(text.slice(parent.bodyStart, parent.end)))
    return undefined;
  const [first] = childrenOf(text, parent);
  const isList = lines[0]?.startsWith('-') === true;
  if (first && isList !== (first.key === '')) return undefined;
  const usual = columnOf(parent) + (isList ? 0 : 2);
  const insertion = insertLines(
    text,
    before?.start ?? parent.end,
    indented(first ? columnOf(first) : usual, lines),
  );
  if (!value) return [insertion];
  const from = parent.head + text.slice(parent.head, parent.valueStart).trimEnd().length;
  return [{ from, to: parent.valueEnd, insert: '' }, insertion];
}
