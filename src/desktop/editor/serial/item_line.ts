import { leadingInt, oneLine, textOf } from '../../../shared/text';

// An item as a line of text, which users read, edit and exchange:
//
//   8, 0, 1, 50| 9, 1| 10, 1| 2, 306|| {5} {8:3} {234:[31 3]} "key"| "c", 70|
//
//   type, 0, 1, level | firmware lock | buyback flag | seed || parts | skin |
//
// Parts are {part of the item's own type}, {type:part}, {type:[part part …]} or a part's key in quotes.
// A type may stand as its key in quotes; flags, seed and skin may be missing.

/** One part of a line with its place in the text that was scanned. */
interface SerialPatternSpan {
  text: string;
  start: number;
  end: number;
}

/**
 * Finds the parts in any text: balanced braces, and quoted texts with backslash escapes. Everything else is
 * passed over, bars too, so a bare number is no part, and an unclosed brace or quote hides nothing after it.
 */
export function parseSerialPatternSpans(text: unknown): SerialPatternSpan[] {
  const spans: SerialPatternSpan[] = [];
  if (typeof text !== 'string') return spans;
  const opening = /[{"]/g;
  for (let match = opening.exec(text); match; match = opening.exec(text)) {
    const start = match.index;
    const end = match[0] === '{' ? endOfBraces(text, start) : endOfQuotes(text, start);
    if (end < 0) continue;
    spans.push({ text: text.slice(start, end), start, end });
    opening.lastIndex = end;
  }
  return spans;
}

/** The texts of `parseSerialPatternSpans`. */
export function parseSerialPatterns(text: unknown): string[] {
  return parseSerialPatternSpans(text).map((span) => span.text);
}

function endOfBraces(text: string, start: number): number {
  let depth = 0;
  for (let at = start; at < text.length; at++) {
    if (text[at] === '{') depth++;
    else if (text[at] === '}' && --depth === 0) return at + 1;
  }
  return -1;
}

function endOfQuotes(text: string, start: number): number {
  for (let at = start + 1; at < text.length; at++) {
    if (text[at] === '\\') at++;
    else if (text[at] === '"') return at + 1;
  }
  return -1;
}

/** A part as a record. A number that could not be read is NaN. */
export type ItemCodePart =
  | { type: 'simple'; value: number }
  | { type: 'typed'; typeId: number; value: number }
  | { type: 'array'; typeId: number; values: number[] }
  | { type: 'string'; value: string };

/** Reads what stands between the braces of a part. */
export function parsePart(body: string): ItemCodePart {
  const array = /^(\d+):\[(.+)\]$/.exec(body);
  if (array) {
    const values = array[2]!.trim().split(/\s+/);
    return {
      type: 'array',
      typeId: Number(array[1]),
      values: values.map((value) => leadingInt(value, Number.NaN)),
    };
  }
  const typed = /^(\d+):(\d+)$/.exec(body);
  if (typed) return { type: 'typed', typeId: Number(typed[1]), value: Number(typed[2]) };
  return { type: 'simple', value: leadingInt(body, Number.NaN) };
}

/** A part as it stands in a line. */
export function formatPart(part: ItemCodePart): string {
  switch (part.type) {
    case 'simple':
      return `{${part.value}}`;
    case 'typed':
      return `{${part.typeId}:${part.value}}`;
    case 'array':
      return `{${part.typeId}:[${part.values.join(' ')}]}`;
    case 'string':
      return `"${part.value}"`;
  }
}

/** The number with which a text begins, after "0x" in hex; null for keys in quotes and anything else without one. */
export function normalizeNumericPartSerial(serial: unknown): number | null {
  const text = textOf(serial);
  const number =
    typeof serial === 'number' ? serial : Number.parseInt(text, /^[+-]?0x/i.test(text) ? 16 : 10);
  return Number.isNaN(number) ? null : number;
}

/** A whole line as the classic editor holds it. The builders read theirs with `trueforge/validator/read_line.ts`. */
interface ItemLine {
  /** The type's number, or its key in quotes. */
  type: string;
  level: number;
  firmwareLock: boolean;
  buyback: boolean;
  seed?: number;
  parts: ItemCodePart[];
  /** The skin: its key, or its number. */
  cosmetic?: string | number;
}

/** Type, level, flags and seed, parts. Without flags and seed the level's own bar is the first of the two. */
const LINE = /^(\d+|"[^"]+"), *\d+, *\d+, *(\d+)\|(?:(.*?)\|)??\| *(.*)$/;
const COSMETIC_TAIL = /\| *"[^"]*", *(?:"([^"]*)"|(\d+))\| *$/;
const EXPECTED =
  'Expected format: "typeId, 0, 1, level| 2, seed|| {parts}|" or "typeId, 0, 1, level|| {parts}|"';

/** Reads a whole line, line breaks and runs of blanks allowed. Throws with a message for the user. */
export function parseItemLine(text: string): ItemLine {
  const line = oneLine(text);
  const tail = COSMETIC_TAIL.exec(line);
  const item = tail ? `${line.slice(0, tail.index)}|` : line;
  const match = LINE.exec(item);
  if (!match) {
    const missing = line.includes('||') ? '' : ': Missing "||" separator';
    throw new Error(`Invalid item code format${missing}. ${EXPECTED}`);
  }
  const [, type, level, area = '', list] = match;
  const pairs = [...area.matchAll(/(?:^|\|) *(\d+), *(\d+) *(?=\||$)/g)].map(([, name, value]) => [
    Number(name),
    Number(value),
  ]);
  const has = (wanted: number) => pairs.some(([name, value]) => name === wanted && value === 1);
  const seed = pairs.findLast(([name]) => name === 2)?.[1];
  const cosmetic = tail?.[1] ?? (tail?.[2] === undefined ? undefined : Number(tail[2]));
  return {
    type: type!,
    level: Number(level),
    firmwareLock: has(9),
    buyback: has(10),
    ...(seed !== undefined && { seed }),
    parts: parseSerialPatterns(list).flatMap(partOf),
    ...(cosmetic !== undefined && { cosmetic }),
  };
}

/** Brackets that are no list of another type's parts, and empty braces, say nothing. */
function partOf(token: string): ItemCodePart[] {
  const body = token.slice(1, -1);
  if (!body) return [];
  if (token.startsWith('"')) return [{ type: 'string', value: body }];
  const part = parsePart(body);
  return part.type !== 'array' && /\[.*\]/.test(body) ? [] : [part];
}

/** Level and seed may be the texts of a form's fields. */
type LineToWrite = Omit<ItemLine, 'level' | 'seed'> & { level: number | string; seed?: number | string };

/** Writes a whole line in the form that every reader understands. */
export function writeItemLine(line: LineToWrite): string {
  const { type, level, firmwareLock, buyback, seed, parts, cosmetic } = line;
  const flags = `${firmwareLock ? ' 9, 1|' : ''}${buyback ? ' 10, 1|' : ''}`;
  const head = `${type}, 0, 1, ${level}|${flags}${seed === undefined ? '' : ` 2, ${seed}|`}|`;
  return `${head} ${parts.map(formatPart).join(' ')}|${cosmetic === undefined ? '' : cosmeticTail(cosmetic)}`;
}

/** The end of a line that picks the item's skin. */
function cosmeticTail(cosmetic: string | number): string {
  return ` "c", ${JSON.stringify(cosmetic)}|`;
}

/**
 * Parts in the order and form in which a line lists them: without empty ones, those that `isFirst` names
 * ahead of the others, and equal parts of another type joined to one list at the place of the first.
 */
export function arrangeParts(
  parts: ItemCodePart[],
  isFirst: (part: ItemCodePart) => boolean,
): ItemCodePart[] {
  const kept = parts.map(withoutEmptyValues).filter((part) => part !== undefined);
  const ordered = [...kept.filter(isFirst), ...kept.filter((part) => !isFirst(part))];
  const joined = new Map<string, ItemCodePart>();
  ordered.forEach((part, at) => {
    const name = part.type === 'typed' ? formatPart(part) : String(at);
    const first = joined.get(name);
    if (part.type !== 'typed' || !first) joined.set(name, part);
    else if (first.type === 'array') first.values.push(part.value);
    else joined.set(name, { type: 'array', typeId: part.typeId, values: [part.value, part.value] });
  });
  return [...joined.values()];
}

function withoutEmptyValues(part: ItemCodePart): ItemCodePart | undefined {
  if (part.type === 'string') return part.value.trim() ? part : undefined;
  if (part.type !== 'array') return part.value ? part : undefined;
  const values = part.values.filter(Boolean);
  return values.length ? { ...part, values } : undefined;
}
