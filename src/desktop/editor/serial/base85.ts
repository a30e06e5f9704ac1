const CUSTOM_B85_ALPHABET =
  '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz!#$%&()*+-;<=>?@^_`{|}~';

const VALUES = new Map([...CUSTOM_B85_ALPHABET].map((character, value) => [character, value]));
const HIGHEST = 84;

/**
 * The bytes of a serial. Throws for text that no encoder writes, so that nobody edits
 * a damaged serial as if it were sound.
 */
export function customBase85Decode(serial: string): Uint8Array {
  const text = serial.replace(/^@U/, '').replaceAll('/', '|');
  const rest = text.length % 5;
  if (rest === 1) throw new Error('The serial is cut off.');
  const bytes = new Uint8Array(Math.floor(text.length / 5) * 4 + Math.max(0, rest - 1));
  let written = 0;
  for (let start = 0; start < text.length; start += 5) {
    let group = 0;
    for (let at = start; at < start + 5; at++) {
      const value = at < text.length ? VALUES.get(text[at]!) : HIGHEST;
      if (value === undefined) throw new Error(`"${text[at]}" does not belong in a serial.`);
      group = group * 85 + value;
    }
    if (group > 0xffffffff) throw new Error('The serial is damaged.');
    for (let shift = 24; shift >= 0 && written < bytes.length; shift -= 8)
      bytes[written++] = (group >>> shift) & 255;
  }
  return bytes;
}

/** Base85 text without the prefix "@U"; a serial writes "/" for its "|". */
export function bytesToCustomB85(bytes: Uint8Array): string {
  let text = '';
  for (let start = 0; start < bytes.length; start += 4) {
    let group = 0;
    for (let at = start; at < start + 4; at++) group = group * 256 + (bytes[at] ?? 0);
    let characters = '';
    for (let place = 0; place < 5; place++) {
      characters = CUSTOM_B85_ALPHABET[group % 85] + characters;
      group = Math.floor(group / 85);
    }
    text += characters.slice(0, Math.min(4, bytes.length - start) + 1);
  }
  return text;
}

/** Whether a serial may be complete. Most that are cut off end in signs that no encoder writes. */
export function isWhole(serial: string): boolean {
  try {
    return `@U${bytesToCustomB85(customBase85Decode(serial)).replaceAll('|', '/')}` === serial;
  } catch {
    return false;
  }
}

function reverseBitsInByte(byte: number): number {
  let reversed = 0;
  for (let bit = 0; bit < 8; bit++) reversed |= ((byte >> bit) & 1) << (7 - bit);
  return reversed;
}

const BITS = Array.from({ length: 256 }, (_, byte) => reverseBitsInByte(byte).toString(2).padStart(8, '0'));

/** The bit stream of a serial as a text of "0" and "1": each byte gives its lowest bit first. */
export function serialToBits(serial: string): string {
  let bits = '';
  for (const byte of customBase85Decode(serial)) bits += BITS[byte];
  return bits;
}

/** Bytes that hold the bits highest first; zero bits fill up the last one. */
function bitsToBytes(bits: string): Uint8Array {
  const bytes = new Uint8Array(Math.ceil(bits.length / 8));
  for (let at = 0; at < bytes.length; at++)
    bytes[at] = Number.parseInt(bits.slice(at * 8, at * 8 + 8).padEnd(8, '0'), 2);
  return bytes;
}

/** The serial of a bit stream. */
export function bitsToSerial(bits: string): string {
  return `@U${bytesToCustomB85(bitsToBytes(bits).map(reverseBitsInByte)).replaceAll('|', '/')}`;
}
