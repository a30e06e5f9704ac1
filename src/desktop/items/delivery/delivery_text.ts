import { isSerial } from '../../../shared/serial_text';
import { clamp, textOf } from '../../../shared/text';

/** What is wrong with a text that should be one item serial; empty when nothing is. */
export function serialValidationMessage(serial: unknown): string {
  const text = textOf(serial);
  if (!text) return 'No @U serial is confirmed.';
  if (/[\r\n]/.test(text)) return 'Use exactly one serial, not multiple lines.';
  return isSerial(text) ? '' : 'Serial must be exactly one @U Base85 value.';
}

/** The items of a pasted text, one a row: a line, or each of several serials that share a line. */
function serialDeliveryRows(text: string): string[] {
  return text
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean)
    .flatMap((line) => {
      // A readable item-code line has bars, and blanks of its own.
      if (line.includes('|')) return [line];
      const parts = line.split(/\s+/);
      return parts.every((part) => /^`?@U/.test(part)) ? parts : [line];
    });
}

interface Delivery {
  text: string;
  copies: number;
  /** Different items among those that were pasted. */
  uniqueCount: number;
  totalCount: number;
}

export const MOST_COPIES = 50;

/** Repeats each item of a text. A single copy leaves the text as it was typed. */
export function expandSerialTextCopies(text: string, wanted: unknown): Delivery {
  const copies = clamp(Math.trunc(Number(wanted) || 1), 1, MOST_COPIES);
  const rows = serialDeliveryRows(text);
  const repeated = copies > 1 && rows.length > 0;
  return {
    text: repeated ? rows.flatMap((row) => Array<string>(copies).fill(row)).join('\n') : text,
    copies,
    uniqueCount: new Set(rows).size,
    totalCount: rows.length * copies,
  };
}

/** The first lines of a list of failures, and how many more there are. */
export function firstLines(lines: readonly string[], most: number): string[] {
  return lines.length > most ? [...lines.slice(0, most), `...and ${lines.length - most} more.`] : [...lines];
}
