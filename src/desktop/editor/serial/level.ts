import { bitsToSerial, serialToBits } from './base85';

/** The highest item level. */
export const ITEM_MAX_LEVEL = 70;

/** Stands right before the level in a serial's bit stream. */
export const LEVEL_PREFIX = '0110000000011001000001100';
/** Marks a serial without a level; the level field belongs 12 bits after its start. */
export const MISSING_LEVEL_PATTERN = '0110000000011000100001';

const FIELD_OFFSET = 12;

/** Reads the level: chunks of 4 bits, lowest first, each followed by a bit that says whether another follows. */
export function parseVarintChunks(bits: string): { value: number; start: number; end: number } {
  const prefix = bits.indexOf(LEVEL_PREFIX);
  if (prefix < 0) throw new Error('The serial has no level.');
  const start = prefix + LEVEL_PREFIX.length;
  let value = 0;
  let weight = 1;
  for (let at = start; at + 5 <= bits.length; at += 5) {
    for (let bit = 0; bit < 4; bit++, weight *= 2) if (bits[at + bit] === '1') value += weight;
    if (bits[at + 4] === '0') return { value, start, end: at + 5 };
  }
  throw new Error('The level is cut off.');
}

/** The level of the item in a serial; nothing when it holds none that can be read. */
export function levelOfSerial(serial: string): number | undefined {
  try {
    return parseVarintChunks(serialToBits(serial)).value;
  } catch {
    return undefined;
  }
}

export function encodeVarintChunks(level: number): string {
  let bits = '';
  let rest = level;
  do {
    for (let bit = 0; bit < 4; bit++, rest = Math.floor(rest / 2)) bits += rest % 2;
    bits += rest > 0 ? '1' : '0';
  } while (rest > 0);
  return bits;
}

/** What stands between the two halves of the missing-level pattern once a serial has a level. */
export function levelField(level: number): string {
  return `${LEVEL_PREFIX.slice(FIELD_OFFSET)}${encodeVarintChunks(level)}00`;
}

/** The serial with another item level, or the same text when that cannot be done safely. */
export function updateSerialLevel(serial: string, level: number): string {
  if (!Number.isSafeInteger(level) || level < 0) return serial;
  try {
    const bits = serialToBits(serial);
    const [changed, limit] = rewriteLevel(bits, level) ?? insertLevel(bits, level) ?? [];
    if (changed === undefined || limit === undefined) return serial;
    const result = bitsToSerial(changed);
    return Math.abs(result.length - serial.length) > limit ? serial : result;
  } catch {
    return serial;
  }
}

/** Whether two serials are those of one item at different levels. A level of more bits may leave more zeros at the end. */
export function differInLevelOnly(serial: string, other: string): boolean {
  const bitsAtLevel1 = (each: string) => serialToBits(updateSerialLevel(each, 1)).replace(/0+$/, '');
  try {
    return bitsAtLevel1(serial) === bitsAtLevel1(other);
  } catch {
    return false;
  }
}

/** The new bits, and by how many characters the text may grow or shrink. */
type Rewritten = [bits: string, limit: number];

function rewriteLevel(bits: string, level: number): Rewritten | undefined {
  try {
    const { start, end } = parseVarintChunks(bits);
    return [bits.slice(0, start) + encodeVarintChunks(level) + bits.slice(end), 3];
  } catch {
    return undefined;
  }
}

function insertLevel(bits: string, level: number): Rewritten | undefined {
  const pattern = bits.indexOf(MISSING_LEVEL_PATTERN);
  if (pattern < 0) return undefined;
  const at = pattern + FIELD_OFFSET;
  return [bits.slice(0, at) + levelField(level) + bits.slice(at), 7];
}
