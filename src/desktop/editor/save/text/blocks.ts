/**
 * Finds keys and list entries in YAML text by their indentation, without parsing it: that is quick in a text of
 * megabytes, and still works while somebody types in another place of it.
 */
import { tryParse } from '../../yaml/kept_parse';

/** A key or a list entry with all the lines below it. Places are offsets into the text. */
export interface Block {
  /** Empty for a list entry. */
  readonly key: string;
  /** Where its first line begins. The first key of a list entry shares that line with the dash. */
  readonly start: number;
  /** Where its key or dash stands. */
  readonly head: number;
  /** Where the value on its first line stands, without type tag and comment; an empty stretch when it has none. */
  readonly valueStart: number;
  readonly valueEnd: number;
  /** Where its second line begins. */
  readonly bodyStart: number;
  /** Where the line after its last one begins. */
  readonly end: number;
}

const BLANK = 32;
const QUOTE = /["']/;
const KEY = /('[^'\n]*'|"[^"\n]*"|[^\s#'"[{][^:\n]*?) *:(?=\s|$)/y;
const DASH = /-(?=\s|$)/y;
const TYPE_TAG = /(?: +!\S*)?(?: +(?=[^\s#]))?/y;
const VALUE = /'(?:[^'\n]|'')*'|"(?:[^"\\\n]|\\.)*"|[^\s#](?:\S| +(?=[^\s#]))*/y;

/** How far a block's key or dash is indented. */
export const columnOf = ({ start, head }: Block) => head - start;

/** The value on a block's first line as it is written. */
export const writtenValue = (text: string, block: Block) => text.slice(block.valueStart, block.valueEnd);

/** What a written value says: quotes are no part of it, nor is what double quotes have to escape. */
export function unquoted(value: string): string {
  if (value[0] === "'") return value.slice(1, -1).replaceAll("''", "'");
  if (value[0] !== '"') return value;
  if (!value.includes('\\')) return value.slice(1, -1);
  const read = tryParse(value);
  return read.ok ? String(read.document) : value;
}

/** The keys or list entries directly below a block. */
export function childrenOf(text: string, parent: Block): Block[] {
  const children: Block[] = [];
  const first = parent.key ? undefined : blockAt(text, parent.start, parent.valueStart);
  if (first) children.push(first);
  // What follows a value is more of that value, however much it looks like keys.
  else if (parent.valueEnd > parent.valueStart) return children;
  let start = first?.end ?? parent.bodyStart;
  while (start < parent.end) {
    const child = blockAt(text, start, skipBlanks(text, start));
    if (child) children.push(child);
    start = child?.end ?? nextLine(text, start);
  }
  return children;
}

/** The first key of this name directly below a block. */
export function childOf(text: string, parent: Block, key: RegExp): Block | undefined {
  return childrenOf(text, parent).find((child) => key.test(child.key));
}

/** The key that has a block below it and nothing else. */
export function soleHolderOf(text: string, block: Block): Block | undefined {
  let { start } = block;
  let head: number;
  do {
    if (start === 0) return undefined;
    start = start < 2 ? 0 : text.lastIndexOf('\n', start - 2) + 1;
    head = skipBlanks(text, start);
  } while (isEmptyLine(text, head) || text[head] === '#');
  const line = blockAt(text, start, head);
  // The first key of a list entry shares its line with the dash.
  const holder = line && !line.key ? blockAt(text, start, line.valueStart) : line;
  const [first, second] = holder?.key ? childrenOf(text, holder) : [];
  return first?.head === block.head && !second ? holder : undefined;
}

/** Every block in the text whose key fits a pattern in any case, with the keys above it, the nearest first. */
export function* findBlocks(text: string, pattern: string): Generator<{ block: Block; above: string[] }> {
  for (const { index } of text.matchAll(new RegExp(`(?:${pattern})["']? *:`, 'gi'))) {
    const head = QUOTE.test(text[index - 1] ?? '') ? index - 1 : index;
    const start = text.lastIndexOf('\n', head) + 1;
    const block = skipBlanks(text, start) === head ? blockAt(text, start, head) : undefined;
    const above = block && keysAbove(text, block);
    if (above) yield { block, above };
  }
}

/** A key of the first level. */
export function topBlock(text: string, key: string): Block | undefined {
  for (const { block } of findBlocks(text, key)) if (block.head === block.start) return block;
  return undefined;
}

/** Nothing for what only looks like a key, being a line of a longer text. */
function keysAbove(text: string, block: Block): string[] | undefined {
  const keys: string[] = [];
  let column = columnOf(block);
  for (let start = block.start; column > 0 && start > 0; ) {
    start = start < 2 ? 0 : text.lastIndexOf('\n', start - 2) + 1;
    const head = skipBlanks(text, start);
    if (head - start >= column || isEmptyLine(text, head) || text[head] === '#') continue;
    const line = lineAt(text, head);
    if (line?.key && line.valueEnd > line.valueStart) return undefined;
    if (line?.key) keys.push(line.key);
    // A list may stand in the column of its key.
    column = head - start + (line?.key ? 0 : 1);
  }
  return keys;
}

function blockAt(text: string, start: number, head: number): Block | undefined {
  const line = lineAt(text, head);
  if (!line) return undefined;
  const { key, valueStart, valueEnd } = line;
  const bodyStart = nextLine(text, head);
  const end = endOf(text, bodyStart, head - start, key !== '');
  return { key, start, head, valueStart, valueEnd, bodyStart, end };
}

function lineAt(text: string, head: number): Pick<Block, 'key' | 'valueStart' | 'valueEnd'> | undefined {
  const dash = matchAt(DASH, text, head);
  const lead = dash ?? matchAt(KEY, text, head);
  if (!lead) return undefined;
  const key = dash ? '' : lead[1]!.replace(/^(['"])(.+)\1$/, '$2');
  const valueStart = skip(TYPE_TAG, text, head + lead[0].length);
  return { key, valueStart, valueEnd: skip(VALUE, text, valueStart) };
}

/** Blank lines and outer comments end no block, and belong to it only when more of it follows. */
function endOf(text: string, bodyStart: number, column: number, isKey: boolean): number {
  let end = bodyStart;
  for (let start = bodyStart; start < text.length; ) {
    const head = skipBlanks(text, start);
    const next = nextLine(text, head);
    if (!isEmptyLine(text, head)) {
      const indent = head - start;
      if (indent > column || (isKey && indent === column && matchAt(DASH, text, head))) end = next;
      else if (text[head] !== '#') break;
    }
    start = next;
  }
  return end;
}

function matchAt(pattern: RegExp, text: string, at: number): RegExpExecArray | null {
  pattern.lastIndex = at;
  return pattern.exec(text);
}

/** The place after what fits a pattern at this one; the same place when nothing does. */
function skip(pattern: RegExp, text: string, at: number): number {
  pattern.lastIndex = at;
  return pattern.test(text) ? pattern.lastIndex : at;
}

function skipBlanks(text: string, from: number): number {
  let at = from;
  while (text.charCodeAt(at) === BLANK) at++;
  return at;
}

const isEmptyLine = (text: string, head: number) =>
  head >= text.length || text[head] === '\n' || text[head] === '\r';

const nextLine = (text: string, at: number) => text.indexOf('\n', at) + 1 || text.length;
