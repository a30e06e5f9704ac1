import { groupBy } from '../../../../shared/group_by';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { inEmitOrder, type MiPartLine, tokensOfLine } from '../modded/part_lines';
import { getPartSelectionOrderFromRoot } from '../roots/slot_order';
import { changedLine, type GivenItem, type ItemFields } from './given_item';
import { mergeConsecutiveRootPairTokensToArrayTokens } from './pair_tokens';
import { resolvePartEntryForSerialOutput, tokenOfPartKey } from './part_tokens';
import { withSkin } from './skin_tail';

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

/** The parts of what is picked on a root, as the item-code line lists them. */
export function partListOf(
  data: GameDataRecord,
  root: RootDefinition,
  { keys, lines, isModded }: RootPicks,
): string {
  const tokens = lines
    ? inEmitOrder(lines).flatMap((line) => tokensOfLine(data, root, line))
    : tokensOfPicks(data, root, keys);
  return (isModded ? mergeConsecutiveRootPairTokensToArrayTokens(tokens) : tokens).join(' ');
}

/**
 * The item-code line of what is picked on a root; empty when the root has no number or no part is known. An item that
 * was given to the builder keeps all that was not changed.
 */
export function builtLine(
  data: GameDataRecord,
  root: RootDefinition,
  picks: RootPicks,
  fields: ItemFields,
  given: GivenItem | null = null,
): string {
  const partList = partListOf(data, root, picks);
  if (given?.picks?.rootKey === root.key) {
    const isSame = given.picks.held === (picks.lines ?? picks.keys) || given.picks.partList === partList;
    if (isSame || partList) return changedLine(given, fields, isSame ? undefined : partList);
  }
  if (!partList || !Number.isFinite(root.serialIndex)) return '';
  const { level, seed, firmwareLock, buyback, skin } = fields;
  const segments = [firmwareLock && '9, 1', buyback && '10, 1', `2, ${seed}`].filter(Boolean);
  return withSkin(`${root.serialIndex}, 0, 1, ${level}| ${segments.join('| ')}|| ${partList}|`, skin);
}
