import { indexOf } from '../../gamedata/index';
import type { GameDataRecord } from '../../gamedata/record';
import { normalizeNumericPartSerial } from '../../serial/item_line';
import {
  parseRavorSeedSegment,
  partListStart,
  splitSerialHeaderSeedAndList,
  stripCosmeticSelectionSegments,
} from '../../serial/line_segments';

/** What a line says before its parts. */
export interface LineHead {
  /** The item type as the line named it: by key, else by number. */
  readonly rootSerialKey: string | null;
  readonly rootSerial: number | null;
  readonly level: number;
  readonly seed: number | null;
  readonly seed2: number | null;
  /** All of it as written, flags too, up to the last bar. */
  readonly text: string;
}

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
const FORM = ' Decoded format should be: root, 0, 1, level| seed|| {parts}|';

/** What to say of a line with nothing but a header, and of one without parts. */
const complaintsAbout = (line: string) => ({
  tooShort: `Invalid serial format.${line.includes('|') ? '' : FORM}`,
  noParts:
    'Invalid serial format: no part list found. Expected ...| seed|| {parts}| (optional flags like 9, 1| allowed before seed).',
});

/** Reads a line as far as its form goes; a text instead says what is wrong with it. */
export function readLine(line: string, complaints = complaintsAbout(line)): ReadLine | string {
  const segments = line.split('|').filter((segment) => segment.trim());
  if (segments.length < 2) return complaints.tooShort;
  const [root, , , level] = headerFields(segments[0]!);
  if (root === undefined || level === undefined) return HEADER;
  const { seedPart, serialListStr } = splitSerialHeaderSeedAndList(segments);
  if (!serialListStr) return complaints.noParts;
  const rootSerial = normalizeNumericPartSerial(root);
  return {
    head: {
      rootSerial,
      rootSerialKey: rootSerial === null ? root : null,
      level: normalizeNumericPartSerial(level) ?? Number.NaN,
      ...parseRavorSeedSegment(seedPart),
      text: line.slice(0, partListStart(line)).trim(),
    },
    partList: stripCosmeticSelectionSegments(serialListStr),
    skin: skinOf(serialListStr),
  };
}

/** The item type that a line names. */
export const rootOfLine = (data: GameDataRecord, { rootSerial, rootSerialKey }: LineHead) =>
  rootSerial === null ? indexOf(data).root(rootSerialKey ?? '') : indexOf(data).rootByNumber(rootSerial);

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
