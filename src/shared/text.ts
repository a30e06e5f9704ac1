/** A value as trimmed text; nothing gives the empty text. */
export function textOf(value: unknown): string {
  return String(value ?? '').trim();
}

/** A value as text for comparisons in which letter case makes no difference. */
export function lowerText(value: unknown): string {
  return textOf(value).toLowerCase();
}

/** A text on one line, with single blanks. */
export const oneLine = (text: string) => text.replace(/\s+/g, ' ').trim();

/** A text, or where it is longer than `length`, its beginning with an ellipsis. */
export const shorten = (text: string, length: number) =>
  text.length > length ? `${text.slice(0, length - 3)}…` : text;

/** The order of texts in the user's alphabet, for `sort`. */
export const byText = (a: string, b: string) => a.localeCompare(b);

/** The leading whole number of a text: 12 for "12abc", 3 for "3.9"; the fallback when there is none. */
export function leadingInt(value: unknown, fallback = 0): number {
  const match = /^[+-]?\d+/.exec(textOf(value));
  return match ? Number(match[0]) : fallback;
}

/**
 * The digits of a whole number as people write and edit it. They part the thousands in any country's way, and a digit
 * more or less leaves the groups uneven. Nothing for what could be a fraction, as "1.5" and "0.125".
 */
export function wholeDigits(text: string): string | undefined {
  const isWhole = /^[-+]?(?=\D*\d)\d*(?:([.,'’\s])\d*(?:\1\d*)*)?$/.test(text);
  const isFraction = /^[-+]?(?:0*[.,]\d+|\d+[.,]\d\d?)$/.test(text);
  return isWhole && !isFraction ? text.replace(/[+.,'’\s]/g, '') : undefined;
}

/** That number: 1000000 for "1.000.000"; nothing for "1.5" or "12abc". */
export function readWhole(text: string): number | undefined {
  const digits = wholeDigits(text);
  return digits === undefined ? undefined : Number(digits);
}

/** The number that a user wrote with either decimal sign. Where a lone one may part thousands, "1.200" is 1200. */
export function readDecimal(text: string, mayPartThousands = false): number | undefined {
  const isPlain = /^[-+]?(\d+[.,]?\d*|[.,]\d+)$/.test(text);
  if (isPlain && !(mayPartThousands && /^[-+]?[1-9]\d{0,2}[.,]\d{3}$/.test(text)))
    return Number(text.replace(',', '.'));
  // Two kinds of signs, as in "1.234,5".
  const [, start = '', sign = '', fraction = ''] = /^(.+)([.,])(\d+)$/.exec(text) ?? [];
  const thousands = start.includes(sign) ? undefined : readWhole(start);
  return readWhole(text) ?? (thousands === undefined ? undefined : Number(`${thousands}.${fraction}`));
}

/** The leading decimal number of a text, fraction and exponent allowed: 2.5 for "2.5x". */
export function leadingNumber(value: unknown, fallback = 0): number {
  const match = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?/i.exec(textOf(value));
  return match ? Number(match[0]) : fallback;
}

/** The number that the whole text is, the fallback for anything else, also for blank text. */
export function wholeTextNumber(value: unknown, fallback = 0): number {
  const text = textOf(value);
  const number = text === '' ? Number.NaN : Number(text);
  return Number.isFinite(number) ? number : fallback;
}

export function clamp(value: number, min: number, max: number): number {
  return Math.min(max, Math.max(min, value));
}

/** A key for comparing names: lower case, every run of other signs one "_", none at the ends. */
export function compactKey(value: unknown): string {
  return lowerText(value)
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '');
}

/** The texts without empty ones and repeats; of those that differ only in case, the first stays. */
export function distinctIgnoringCase(texts: Iterable<string>): string[] {
  const first = new Map<string, string>();
  for (const text of texts) if (text && !first.has(text.toLowerCase())) first.set(text.toLowerCase(), text);
  return [...first.values()];
}

/** A value as a person reads it: text unchanged, anything else as indented JSON. */
export function pretty(value: unknown): string {
  return typeof value === 'string' ? value : (JSON.stringify(value, null, 2) ?? '');
}

/** The beginning of what `pretty` gives, or all of it. What lies behind is not written out first. */
export function prettyStart(value: unknown, length: number): string {
  // Each part has at least a line break and an indent beside itself, only the record has none.
  const least = 3;
  let written = -least;
  const upTo = (_: string, part: unknown) => {
    if (written > length || part === undefined) return undefined;
    written += typeof part === 'string' ? part.length + least : least;
    return part;
  };
  const text = typeof value === 'string' ? value : (JSON.stringify(value, upTo, 2) ?? '');
  return text.slice(0, length);
}

/** A text with the full stop that it may lack, so that another sentence can follow. */
export const withFullStop = (text: string) => (/[.!?…]$/.test(text) ? text : `${text}.`);

/** What went wrong, as a sentence for the user. */
export function errorText(error: unknown): string {
  return (error instanceof Error ? error.message : textOf(error)) || 'Unknown error.';
}
