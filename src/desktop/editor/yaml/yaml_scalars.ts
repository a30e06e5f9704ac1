// What an unquoted text stands for, and how a value is spelled so that every reader takes it for the same.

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

/** What an unquoted text stands for. One that only looks like a number too large for any, as ids do, is a text. */
export function plainValue(text: string): unknown {
  if (WORDS.has(text)) return WORDS.get(text);
  if (WHOLE_NUMBER.test(text)) return Number.isSafeInteger(Number(text)) ? Number(text) : BigInt(text);
  return NUMBER.test(text) && Number.isFinite(Number(text)) ? Number(text) : text;
}

/** The usual spelling of a scalar, further lines indented; nothing for a value that has no place in a save. */
export function scalarText(value: unknown, indent: string): string | undefined {
  if (typeof value === 'string') return value.includes('\n') ? manyLines(value, indent) : textScalar(value);
  const writable =
    value === null || typeof value === 'boolean' || typeof value === 'bigint' || Number.isFinite(value);
  return writable ? String(value) : undefined;
}

/** Texts that every reader of YAML takes for a text without quotes, if they are none of the words below. */
const PLAIN = /^[\p{L}_](?: ?[\p{L}\d_./+=()-])*$/u;
const NO_TEXT = /^(?:y|n|yes|no|on|off|true|false|null)$/i;
/** Signs that only stand in double quotes. */
const SPECIAL = /[\p{Cc}\p{Cs}\u2028\u2029\ufeff\ufffe\uffff]/u;

/** A text on one line, in quotes where it needs them. */
export function textScalar(text: string): string {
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
