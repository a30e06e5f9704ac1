import { leadingInt } from '../../../shared/text';
import { parseSerialPatternSpans } from './item_line';

// Reading and editing a line segment by segment, for lines that users typed: whatever an edit does not name
// stays as it was written.

const COSMETIC = /^["']?c["']?\s*,/i;
const COSMETIC_WITHOUT_COMMA = /^"c"\s*(?:"(?:\\.|[^"\\])*"|\d+)$/i;

export const FIRMWARE_LOCK = /^\s*9\s*,\s*1\s*$/;
export const BUYBACK = /^\s*10\s*,\s*1\s*$/;

const isNoFlag = (segment: string) => !FIRMWARE_LOCK.test(segment) && !BUYBACK.test(segment);

/**
 * Which of the segments between header and part list holds the seed: the one that begins with the game's 2, else the
 * last that is no flag. -1 without one.
 */
export function seedSegmentAt(segments: readonly string[]): number {
  const marked = segments.findIndex((segment) => /^\s*2\s*,\s*\d/.test(segment));
  return marked < 0 ? segments.findLastIndex((segment) => segment.trim() && isNoFlag(segment)) : marked;
}

const filledSegments = (text: string) =>
  text
    .split('|')
    .map((segment) => segment.trim())
    .filter(Boolean);

/** A part list without its skin. The validator counts parts in this text. */
export function stripCosmeticSelectionSegments(list: unknown): string {
  if (typeof list !== 'string') return '';
  const isCosmetic = (segment: string) => COSMETIC.test(segment) || COSMETIC_WITHOUT_COMMA.test(segment);
  return filledSegments(list)
    .filter((segment) => !isCosmetic(segment))
    .join('|');
}

interface SplitLine {
  /** The segment with the seed. */
  seedPart: string | null;
  /** The part list with its skin. */
  serialListStr: string;
  /** Everything between header and part list, as it was written. */
  rawPipeBeforePartList: string | null;
}

/** Splits the segments of a line that are not blank, header first. */
export function splitSerialHeaderSeedAndList(segments: readonly string[]): SplitLine {
  const at = segments.findIndex((segment) => segment.includes('{'));
  if (at < 0) return { seedPart: null, serialListStr: '', rawPipeBeforePartList: null };
  const between = segments.slice(1, at);
  return {
    seedPart: between[seedSegmentAt(between)]?.trim() ?? null,
    serialListStr: segments.slice(at).join('|').trim(),
    rawPipeBeforePartList: at > 1 ? segments.slice(1, at).join('|') : null,
  };
}

interface SeedSegmentValues {
  seed: number | null;
  seed2: number | null;
}

/** The seeds of "2, 306", "2, 306, 7", "306" or "5, 9". */
export function parseRavorSeedSegment(segment: string | null | undefined): SeedSegmentValues {
  const pieces = (segment ?? '').split(',').map((piece) => leadingInt(piece, Number.NaN));
  const numbers = pieces.filter((number) => !Number.isNaN(number));
  // The game writes a 2 before its seed.
  if (numbers.length > 1 && numbers[0] === 2) numbers.shift();
  return { seed: numbers[0] ?? null, seed2: numbers[1] ?? null };
}

interface ModdedSerialFlags {
  firmwareLock: boolean;
  buyback: boolean;
}

/** The flags between a line's header and its part list. */
export function parseModdedFirmwareBuybackFlagsFromDeserialized(line: string): ModdedSerialFlags {
  const [, ...flags] = line.slice(0, partListStart(line)).split('|');
  return {
    firmwareLock: flags.some((flag) => FIRMWARE_LOCK.test(flag)),
    buyback: flags.some((flag) => BUYBACK.test(flag)),
  };
}

/** One segment with single blanks between its parts; what stood between them goes. A skin stays as it is. */
function normalizeSegmentBraceTokenSpacing(segment: string): string {
  if (COSMETIC.test(segment.trim())) return segment.trimEnd();
  const spans = parseSerialPatternSpans(segment);
  if (!spans.length) return segment.trim();
  const lead = segment.slice(0, spans[0]!.start);
  const trail = segment.slice(spans.at(-1)!.end);
  return (
    (lead && !lead.trim() ? ' ' : lead) +
    spans.map((span) => span.text).join(' ') +
    (trail.trim() ? trail : '')
  );
}

/** A part list with the blanks of every segment put right. */
function normalizePipeJoinedPartListBraceSpacing(list: string): string {
  return list.split('|').map(normalizeSegmentBraceTokenSpacing).join('|');
}

/** Where the part list begins: behind the last bar before the first brace; without one, behind the double bar. */
export function partListStart(line: string): number {
  const brace = line.indexOf('{');
  if (brace >= 0) return line.lastIndexOf('|', brace) + 1;
  return line.includes('||') ? line.indexOf('||') + 2 : line.length;
}

/** A line with single blanks between its parts; everything before the part list stays as it was. */
export function normalizeDeserializedSerialInterPartSpacing(line: string): string {
  const start = partListStart(line);
  return line.slice(0, start) + normalizePipeJoinedPartListBraceSpacing(line.slice(start));
}

/** Where the validator found a part. */
interface PartPlace {
  /** The part's place among the parts of the list without its skin. */
  patternTokenIndex?: number | null | undefined;
  /** Its place in the list of numbers between brackets. */
  withinArrayIndex?: number | null | undefined;
  isArrayBlock?: boolean | undefined;
  isQuotedKeyPart?: boolean | undefined;
}

/** Where a part's token stands in a line; nothing when it is not there, or goes across a bar. */
function spanOf(line: string, { patternTokenIndex }: PartPlace) {
  const start = partListStart(line);
  const withoutSkins = line
    .slice(start)
    .split('|')
    .map((segment) => (stripCosmeticSelectionSegments(segment) ? segment : ' '.repeat(segment.length)))
    .join('|');
  const span = parseSerialPatternSpans(withoutSkins)[patternTokenIndex ?? -1];
  if (!span || span.text.includes('|')) return null;
  return { before: line.slice(0, start + span.start), token: span.text, after: line.slice(start + span.end) };
}

const placeInList = (place: PartPlace) =>
  place.isArrayBlock && !place.isQuotedKeyPart ? (place.withinArrayIndex ?? null) : null;

/** The line without one part, or null when the part is not there. */
export function removeOneValidatorPartFromDeserializedSerial(line: string, place: PartPlace): string | null {
  const span = spanOf(line, place);
  if (!span) return null;
  const { before, token, after } = span;
  const inList = placeInList(place);
  const left = inList === null ? '' : withoutListEntry(token, inList);
  if (left) return before + left + after;
  // A segment that held nothing else goes too; an empty one would end the list of parts.
  if (before.trimEnd().endsWith('|') && after.trimStart().startsWith('|'))
    return before.trimEnd() + after.trimStart().slice(1);
  return /^\s*[{"]/.test(after) ? before + after.trimStart() : before.trimEnd() + after;
}

/**
 * The line with one more token behind a part, or without a place before all parts. A bracket list that goes on
 * behind that part is cut in two. Null when the part is not there.
 */
export function insertPartToken(line: string, added: string, behind: PartPlace | null): string | null {
  const span = spanOf(line, behind ?? { patternTokenIndex: 0 });
  if (!span) return null;
  const { before, token, after } = span;
  if (!behind) return `${before}${added} ${token}${after}`;
  const { head, entries, places } = listOf(token);
  const inList = placeInList(behind);
  const cut = inList === null ? undefined : places[inList + 1];
  if (cut === undefined) return `${before}${token} ${added}${after}`;
  return `${before}${listToken(head, entries.slice(0, cut))} ${added} ${listToken(head, entries.slice(cut))}${after}`;
}

/** A part like {12:[4 5]} taken apart; `places` are those of the entries that are numbers. */
function listOf(part: string) {
  const [, head = '', list = ''] = /^\{([^[]+?:)?\s*\[([^\]]*)\]\s*\}$/.exec(part) ?? [];
  const entries = list.split(/[\s,]+/).filter(Boolean);
  return { head, entries, places: entries.flatMap((entry, at) => (/^[+-]?\d/.test(entry) ? [at] : [])) };
}

const listToken = (head: string, entries: readonly string[]) =>
  entries.length ? `{${head}[${entries.join(' ')}]}` : '';

/** Such a part without one of its numbers, or nothing when none would be left. */
function withoutListEntry(part: string, index: number): string {
  const { head, entries, places } = listOf(part);
  const place = places[index];
  if (place === undefined) return entries.length ? part : '';
  return listToken(head, entries.toSpliced(place, 1));
}
