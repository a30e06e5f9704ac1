/** How the fallback check reads a line: it goes on without an item type, and tells broken tokens from unknown parts. */
import { entriesOf, indexOf, partNumber } from '../../../gamedata/index';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../../gamedata/record';
import { computeValidatorPartDisplaySerial } from '../../names/validated_part_name';
import { type LineHead, readLine, rootOfLine } from '../read_line';
import { ownPart, resolveParts } from '../resolve_parts';
import type { PartInCheck } from '../validated_part';

/** A part with its place as the fallback names it: "4" for the fourth token, "4[0]" for the first of its list. */
export type LegacyValidatedPart = PartInCheck & { readonly position: string };

export interface FallbackLine {
  readonly head: LineHead;
  readonly root: RootDefinition | undefined;
  /** In the order of the line. */
  readonly parts: readonly LegacyValidatedPart[];
  /** What is wrong with the tokens that stand for no part. */
  readonly errors: readonly string[];
}

const QUOTED_INPUT = 100;
const EXPECTED = 'Invalid serial format. Expected: rootSerial, 0, 1, level| seed|| {serials}|';

/** Takes a line apart. Throws with a message for the user when it has not the form of an item. */
export function readFallbackLine(data: GameDataRecord, line: string): FallbackLine {
  const got = `\nGot: ${line.length > QUOTED_INPUT ? `${line.slice(0, QUOTED_INPUT)}...` : line}`;
  const read = readLine(line, {
    tooShort: EXPECTED + got,
    noParts: `${EXPECTED} (optional flags like 9, 1| allowed before seed).${got}`,
  });
  if (typeof read === 'string') throw new Error(read);
  const root = rootOfLine(data, read.head);
  const own = (number: number) => root && (tablePart(data, root, number) ?? ownPart(data, root, number));
  const parts: LegacyValidatedPart[] = [];
  const errors: string[] = [];
  for (const part of resolveParts(data, read.partList, own).sort((a, b) => a.index - b.index)) {
    const token = part.patternTokenIndex + 1;
    const isListed = !part.isQuotedKeyPart && /\[.*\]/.test(part.rawPatternText);
    const error = part.found || part.isQuotedKeyPart || isListed ? null : tokenError(data, part);
    if (error) errors.push(`Part ${token}: ${error}`);
    else {
      parts.push({
        ...part,
        position: isListed ? `${token}[${part.withinArrayIndex ?? 0}]` : String(token),
        displaySerial: computeValidatorPartDisplaySerial(data, part),
      });
    }
  }
  return { head: read.head, root, parts, errors };
}

const UNLISTED = {
  depTableId: null,
  basetags: [],
  parttypeselectionrules: null,
  basecomposition: null,
  rarity: null,
  bexcludefromglobalpool: null,
  bexcludefromglobalpooloverride: null,
  criterionmethod: null,
};

/** A part of an item type that only the dependency tables list. */
function tablePart(data: GameDataRecord, root: RootDefinition, number: number) {
  if (entriesOf(root).byNumber(number)) return undefined;
  for (const [table, { items }] of data.subItemsByTable) {
    const item = items.find((other) => other.rootKey === root.key && partNumber(other) === number);
    if (!item) continue;
    const entry: DepEntry = { ...UNLISTED, ...item, depTableName: item.depTableName || table };
    return { root, entry };
  }
  return undefined;
}

/** Why a token in braces stands for no part; null when it is a plain number that the data lack. */
function tokenError(data: GameDataRecord, { rawPatternText, serial }: PartInCheck): string | null {
  const body = rawPatternText.slice(1, -1);
  if (!body.includes(':')) return typeof serial === 'number' ? null : `Invalid serial number "${body}"`;
  const [type = Number.NaN, number] = body.split(':').map((text) => Number.parseInt(text, 10));
  const root = Number.isNaN(type) ? undefined : indexOf(data).rootByNumber(type);
  if (!root) return `Invalid base comp format {${type}:${number}} - root serial ${type} does not exist`;
  return root.depEntries.length
    ? `Invalid base comp format {${type}:${number}} - root serial ${type} does not have subserial ${number}`
    : `Invalid base comp format {${type}:${number}} - root serial ${type} has no sub-items`;
}
