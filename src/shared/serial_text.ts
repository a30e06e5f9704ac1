import { textOf } from './text';

/** The 85 signs an item serial is written with. */
const SERIAL_SIGNS = '0-9A-Za-z!#$%&()*+\\-;<=>?@^_`{/}~';

const FULL_SERIAL = new RegExp(`^@U[${SERIAL_SIGNS}]+$`);

/** Whether a text is one item serial and nothing else, blanks around it apart. */
export function isSerial(value: unknown): boolean {
  return FULL_SERIAL.test(textOf(value));
}

/** Whether a text may be an item code: "@U" and then printable signs without blanks. The game decides whether it is. */
export function validSerial(value: unknown): boolean {
  return /^@U[!-~]+$/.test(textOf(value));
}

/** All item serials in a text, in order. */
export function findSerials(text: string): string[] {
  return text.match(new RegExp(`@U[${SERIAL_SIGNS}]+`, 'g')) ?? [];
}

/** A text with something else in the place of each item serial. */
export function replaceSerials(text: string, replacement: string): string {
  return text.replace(new RegExp(`@U[${SERIAL_SIGNS}]+`, 'g'), replacement);
}

/** The different item serials in a text, in the order in which they first appear. */
export function serialsFromText(text: string): string[] {
  return [...new Set(findSerials(text))];
}

/** Longer serials can be kept, but neither sent nor shown as a card. */
export const LONGEST_SERIAL = 8192;

/** No whole item fits into fewer signs. */
export const SHORTEST_SERIAL = 20;
