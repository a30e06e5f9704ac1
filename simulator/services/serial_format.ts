import { bitsToSerial, serialToBits } from '../../src/desktop/editor/serial/base85';
import {
  LEVEL_PREFIX,
  levelField,
  MISSING_LEVEL_PATTERN,
  parseVarintChunks,
} from '../../src/desktop/editor/serial/level';

// The simulator's own serials. Nobody outside reads them, but they begin like the game's and carry
// the level in the same place, so that everything that handles serials works on them.
//
//   START  type id  MISSING_LEVEL_PATTERN with the level field inside  rest of the line
//
// The type id is four groups of 4 bits, each followed by a 1, so that it never looks like a level field.

const START = '00100001';
const TYPE_LENGTH = 20;
const PATTERN_HEAD = 12;

/** Characters of 5 bits, by their code; any other is OTHER and its byte. */
const CHARACTERS = ' 0123456789{}[]:,|"';
const END = 30;
const OTHER = 31;

/** This type id says that the header's first three fields stand in the text: a quoted type key, for example. */
const FIELDS_IN_TEXT = 0xffff;

const HEADER = /^\s*((?:\d+|"[^"|]+")\s*,\s*\d+\s*,\s*\d+)\s*,\s*(\d+)\s*\|/;

/** The serial of an item-code line. Throws with the service's message for text that is no line. */
export function encodeSerial(line: string): string {
  const header = HEADER.exec(line);
  if (!header) throw new Error('Invalid item code');
  const fields = header[1]!;
  const level = Number(header[2]);
  const type = /^(\d+)\s*,\s*0\s*,\s*1$/.exec(fields)?.[1];
  const plain = type !== undefined && Number(type) < FIELDS_IN_TEXT;
  const rest = line.slice(header[0].length).trimEnd();
  return bitsToSerial(
    START +
      typeBits(plain ? Number(type) : FIELDS_IN_TEXT) +
      MISSING_LEVEL_PATTERN.slice(0, PATTERN_HEAD) +
      (level > 0 ? levelField(level) : '') +
      MISSING_LEVEL_PATTERN.slice(PATTERN_HEAD) +
      textBits(plain ? rest : `${fields}|${rest}`),
  );
}

/** The item-code line of a serial that `encodeSerial` made, also after its level was changed in place. */
export function decodeSerial(serial: string): string {
  const bits = serialToBits(serial);
  const type = readType(bits);
  const patternAt = START.length + TYPE_LENGTH;
  const hasLevel = bits.startsWith(LEVEL_PREFIX, patternAt);
  if (type === undefined || (!hasLevel && !bits.startsWith(MISSING_LEVEL_PATTERN, patternAt)))
    throw new Error('Unknown serial');
  const level = hasLevel ? parseVarintChunks(bits) : undefined;
  // The level field ends with two zeros, and the rest of the pattern follows.
  const restAt = level ? level.end + 2 : patternAt + PATTERN_HEAD;
  const text = readText(bits, restAt + MISSING_LEVEL_PATTERN.length - PATTERN_HEAD);
  const split = type === FIELDS_IN_TEXT ? text.indexOf('|') : -1;
  const fields = split < 0 ? `${type}, 0, 1` : text.slice(0, split);
  return `${fields}, ${level?.value ?? 0}|${text.slice(split + 1)}`;
}

function typeBits(type: number): string {
  const bits = type.toString(2).padStart(16, '0');
  return bits.replace(/..../g, '$&1');
}

function readType(bits: string): number | undefined {
  const field = bits.slice(START.length, START.length + TYPE_LENGTH);
  if (!bits.startsWith(START) || !/^([01]{4}1){4}$/.test(field)) return undefined;
  return Number.parseInt(field.replace(/(....)1/g, '$1'), 2);
}

function textBits(text: string): string {
  let bits = '';
  for (const byte of new TextEncoder().encode(text)) {
    const code = CHARACTERS.indexOf(String.fromCharCode(byte));
    bits += code < 0 ? OTHER.toString(2) + byte.toString(2).padStart(8, '0') : fiveBits(code);
  }
  return bits + fiveBits(END);
}

const fiveBits = (code: number) => code.toString(2).padStart(5, '0');

function readText(bits: string, start: number): string {
  const bytes: number[] = [];
  for (let at = start; at + 5 <= bits.length; ) {
    const code = Number.parseInt(bits.slice(at, at + 5), 2);
    at += 5;
    if (code === END) return new TextDecoder('utf-8', { fatal: true }).decode(Uint8Array.from(bytes));
    if (code === OTHER) {
      bytes.push(Number.parseInt(bits.slice(at, at + 8), 2));
      at += 8;
    } else if (code < CHARACTERS.length) bytes.push(CHARACTERS.charCodeAt(code));
    else break;
  }
  throw new Error('Damaged serial');
}
