import { leadingInt } from '../../../../shared/text';
import { normalizeNumericPartSerial } from '../../serial/item_line';
import {
  parseRavorSeedSegment,
  splitSerialHeaderSeedAndList,
  stripCosmeticSelectionSegments,
} from '../../serial/line_segments';
import type { LineHead } from '../text/rebuilt_line';

/** An item-code line taken apart, its parts still as text. */
export interface ReadLine {
  readonly head: LineHead;
  /** The parts as written, without the skin. */
  readonly partList: string;
  /** The segments that pick the item's skin, in the form that every reader understands; mostly empty. */
  readonly skin: string;
}

const HEADER =
  'Invalid header format. Expected: rootSerial, 0, 1, level (rootSerial can be number or quoted string)';
const NO_PARTS =
  'Invalid serial format: no part list found. Expected ...| seed|| {parts}| (optional flags like 9, 1| allowed before seed).';
const FORM = ' Decoded format should be: root, 0, 1, level| seed|| {parts}|';

/** Reads a line as far as its form goes; a text instead says what is wrong with it. */
export function readLine(line: string): ReadLine | string {
  const segments = line.split('|').filter((segment) => segment.trim());
  if (segments.length < 2) return `Invalid serial format.${line.includes('|') ? '' : FORM}`;
  const [root, , , level] = headerFields(segments[0]!);
  if (root === undefined || level === undefined) return HEADER;
  const { seedPart, serialListStr, rawPipeBeforePartList } = splitSerialHeaderSeedAndList(segments);
  if (!serialListStr) return NO_PARTS;
  const rootSerial = normalizeNumericPartSerial(root);
  return {
    head: {
      rootSerial,
      rootSerialKey: rootSerial === null ? root : null,
      level: leadingInt(level, Number.NaN),
      ...parseRavorSeedSegment(seedPart),
      rawPipeBeforePartList,
    },
    partList: stripCosmeticSelectionSegments(serialListStr),
    skin: skinOf(serialListStr),
  };
}

/** The fields of `"JAK_SG", 0, 1, 50`: one in quotes may hold commas, and empty ones do not count. */
const headerFields = (header: string) =>
  [...header.matchAll(/"([^"]*)"|([^\s,][^,]*)/g)].map(([, quoted, plain]) => quoted ?? plain!.trim());

function skinOf(partList: string): string {
  return partList
    .split('|')
    .filter((segment) => segment.trim() && !stripCosmeticSelectionSegments(segment))
    .map((segment) => ` ${segment.trim().replace(/^["']?c["']?\s*,?\s*/i, '"c", ')}|`)
    .join('');
}
