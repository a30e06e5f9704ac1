import { groupBy } from '../../../../shared/group_by';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { inEmitOrder, type MiPartLine, tokensOfLine } from '../modded/part_lines';
import { getPartSelectionOrderFromRoot } from '../roots/slots';
import {
  mergeConsecutiveRootPairTokensToArrayTokens,
  normalizeConsecutiveRootPairTokensInModdedHumanLine,
} from './pair_tokens';
import { resolvePartEntryForSerialOutput, tokenOfPartKey } from './part_tokens';
import { type Skin, splitSkinTail, withSkin } from './skin_tail';

/** What a builder's fields say about its items, apart from their parts. */
export interface ItemFields {
  /** As typed, even outside the range that the game uses. */
  readonly level: string;
  readonly seed: string;
  readonly firmwareLock: boolean;
  readonly buyback: boolean;
  readonly skin: Skin;
}

/** Things that are named by a table, in the order of a root's slots; other tables follow by name. */
export function inSlotOrder<T>(
  data: GameDataRecord,
  root: RootDefinition,
  byTable: Iterable<readonly [string, T]>,
): (readonly [string, T])[] {
  const order = getPartSelectionOrderFromRoot(root, data);
  const place = (table: string) => order.indexOf(normalizeDepTableName(table)) + 1 || Infinity;
  return [...byTable].sort(([a], [b]) =>
    place(a) === Infinity && place(b) === Infinity ? a.localeCompare(b) : place(a) - place(b),
  );
}

/** Picked keys slot by slot, and within a slot as they were picked. */
export function picksByTable(data: GameDataRecord, root: RootDefinition, keys: Iterable<string>) {
  const tableOf = (key: string) =>
    resolvePartEntryForSerialOutput(data, root, key)?.depTableName || 'Unknown';
  return inSlotOrder(data, root, groupBy([...keys], tableOf));
}

/** The tokens of picked keys in the order of the line; parts that the data lack have none. */
export function tokensOfPicks(data: GameDataRecord, root: RootDefinition, keys: Iterable<string>): string[] {
  return picksByTable(data, root, keys)
    .flatMap(([, inTable]) => inTable)
    .flatMap((key) => tokenOfPartKey(data, root, key) || []);
}

/** What is picked on one root: keys, or in the Modded builder possibly part lines, which then count instead. */
interface RootPicks {
  readonly keys: Iterable<string>;
  readonly lines?: readonly MiPartLine[] | undefined;
  readonly isModded: boolean;
}

/** The item-code line of what is picked on a root; empty when the root has no number or no part is known. */
export function builtLine(
  data: GameDataRecord,
  root: RootDefinition,
  { keys, lines, isModded }: RootPicks,
  fields: ItemFields,
): string {
  const tokens = lines
    ? inEmitOrder(lines).flatMap((line) => tokensOfLine(data, root, line))
    : tokensOfPicks(data, root, keys);
  if (!tokens.length || !Number.isFinite(root.serialIndex)) return '';
  const list = isModded ? mergeConsecutiveRootPairTokensToArrayTokens(tokens) : tokens;
  return lineOf(String(root.serialIndex), list.join(' '), fields);
}

function lineOf(type: string, partList: string, fields: ItemFields): string {
  const { level, seed, firmwareLock, buyback, skin } = fields;
  const segments = [firmwareLock && '9, 1', buyback && '10, 1', `2, ${seed}`].filter(Boolean);
  return withSkin(`${type}, 0, 1, ${level}| ${segments.join('| ')}|| ${partList}|`, skin);
}

const HEADER = /^"?(\d+)"?\s*,\s*0\s*,\s*1\s*,\s*\d+$/;
/** Parts by number, or by key alone. A quoted word with a comma belongs to the head or the skin. */
const PARTS = /\{|^"[^,]*$/;

/** Pasted lines with level, flags, seed and skin of the fields. A line that can't be read only takes the skin. */
export function mergeModdedDecodedViewUiIntoHumanSerialText(text: string, fields: ItemFields): string {
  return text
    .split(/\r?\n/)
    .map((line) => (line.includes('|') ? withFields(line.trim(), fields) : line))
    .join('\n');
}

function withFields(line: string, fields: ItemFields): string {
  const pieces = splitSkinTail(line)
    .item.split('|')
    .map((piece) => piece.trim())
    .filter(Boolean);
  const type = HEADER.exec(pieces[0] ?? '')?.[1];
  const partsAt = pieces.findIndex((piece) => PARTS.test(piece));
  return normalizeConsecutiveRootPairTokensInModdedHumanLine(
    type && partsAt > 0 ? lineOf(type, pieces.slice(partsAt).join('|'), fields) : withSkin(line, fields.skin),
  );
}
