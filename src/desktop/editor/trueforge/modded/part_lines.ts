import { groupBy } from '../../../../shared/group_by';
import { clamp, leadingInt } from '../../../../shared/text';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { getPartSelectionOrderFromRoot } from '../roots/slot_order';
import { parsePassivePointsTierKey } from '../rules/passive_tiers';
import { mergeConsecutiveRootPairTokensToArrayTokens } from '../text/pair_tokens';
import { tokenOfPartKey } from '../text/part_tokens';
import { makeMiCrossPartRef, parseMiCrossPartRef } from './part_refs';

/**
 * One picked row of the Modded builder. Lists of lines are replaced, never changed, and tidying one never
 * changes which parts the item has.
 */
export interface MiPartLine {
  /** The slot that shows the line, or one of the two tables below. */
  readonly tableName: string;
  /** A part's key, or a reference of `part_refs.ts`. */
  readonly partKey: string;
  /** How many parts it stands for. The first tier of a passive skill counts on: 7 is tiers 1, 2, 3, 4, 5, 5, 5. */
  readonly qty: number;
  /** On a first tier: the line stands for copies of that tier instead. */
  readonly repeats?: true;
  /** How the code that it came from names the part, where the builder would do it otherwise. It stays so. */
  readonly token?: string;
  /** Where the part stood in the code that it came from. */
  readonly _miOrder?: number;
}

/** The table of parts for which the item has no slot. */
export const MI_CROSS_TABLE = '_mi_cross_manufacturer';
/** The table of tokens that the game data do not hold. */
export const MI_DOES_NOT_EXIST_TABLE = '_mi_does_not_exist';

export const MAX_QUANTITY = 99;
const LAST_TIER = 5;

/** A quantity as it was typed, brought to 1..99. */
export const quantityOf = (value: unknown) => clamp(leadingInt(value, 1), 1, MAX_QUANTITY);

/** For the line of a first tier, the key of any tier of its chain; null for others. */
function chainOf({ partKey, token }: MiPartLine): ((tier: number) => string) | null {
  const reference = parseMiCrossPartRef(partKey);
  const first = parsePassivePointsTierKey(reference?.partKey ?? partKey);
  if (first?.tier !== 1 || token) return null;
  return (tier) => {
    const tierKey = `${first.chainBase}_tier_${Math.min(tier, LAST_TIER)}`;
    return reference ? makeMiCrossPartRef(reference.sourceRootKey, tierKey) : tierKey;
  };
}

/** The keys of the parts that a line stands for. */
function expandModdedMiLineToPartKeys(line: MiPartLine): string[] {
  const chain = line.repeats ? null : chainOf(line);
  return Array.from({ length: quantityOf(line.qty) }, (_, step) => chain?.(step + 1) ?? line.partKey);
}

/** What a line puts into the item-code line, token by token; parts that the data lack put nothing. */
export function tokensOfLine(data: GameDataRecord, root: RootDefinition, line: MiPartLine): string[] {
  return expandModdedMiLineToPartKeys(line).flatMap(
    (key) => line.token ?? (tokenOfPartKey(data, root, key) || []),
  );
}

/** The tokens of a line as the item-code line writes them. */
export function formatModdedBreakdownTokensForLine(
  data: GameDataRecord,
  root: RootDefinition,
  line: MiPartLine,
): string {
  return mergeConsecutiveRootPairTokensToArrayTokens(tokensOfLine(data, root, line)).join(' ');
}

/** The lines in the order in which they are written: that of the code they came from, later ones after them. */
export function inEmitOrder(lines: readonly MiPartLine[]): MiPartLine[] {
  const place = ({ _miOrder }: MiPartLine) => _miOrder ?? Number.MAX_SAFE_INTEGER;
  return lines.toSorted((a, b) => place(a) - place(b));
}

/** The lines after the user has changed any of them: from then on the slots decide the order. */
export const withoutEmitOrder = (lines: readonly MiPartLine[]): MiPartLine[] =>
  lines.map(({ _miOrder, ...line }) => line);

const identityOf = ({ tableName, partKey, token }: MiPartLine) => [tableName, partKey, token].join('\n');

/** The list with a pick at its end; a pick of the last line's part raises that line's quantity. */
export function miAppendLineEntryConsecutive(lines: readonly MiPartLine[], pick: MiPartLine): MiPartLine[] {
  const last = lines.at(-1);
  const qty = quantityOf(pick.qty);
  if (!last || identityOf(last) !== identityOf(pick)) return [...lines, { ...pick, qty }];
  return lines.with(-1, { ...last, qty: quantityOf(last.qty + qty) });
}

const walksTiers = (line: MiPartLine) => line.qty > 1 && !line.repeats && chainOf(line) !== null;

/** Joins equal neighbours where one line can stand for both; what exceeds the highest quantity stays a line. */
export function mergeConsecutiveMiPartLines(lines: readonly MiPartLine[]): MiPartLine[] {
  const merged: MiPartLine[] = [];
  for (const line of lines) {
    const last = merged.at(-1);
    const isEqual = last && identityOf(last) === identityOf(line);
    if (!isEqual || last.qty === MAX_QUANTITY || walksTiers(last) || walksTiers(line)) {
      merged.push(line);
      continue;
    }
    const sum = last.qty + line.qty;
    const copies = chainOf(line) && ({ repeats: true } as const);
    merged[merged.length - 1] = { ...last, ...copies, qty: Math.min(sum, MAX_QUANTITY) };
    if (sum > MAX_QUANTITY) merged.push({ ...line, ...copies, qty: sum - MAX_QUANTITY });
  }
  return merged;
}

/** Moves every line next to the first of its kind: A, B, A becomes A, A, B. */
const coalesceMiModdedLinesByFirstAppearance = (lines: readonly MiPartLine[]) =>
  [...groupBy(lines, identityOf).values()].flat();

/** Makes one line of each run of single passive parts that counts up the tiers of one chain. */
function collapsePassivePointsTierRunsForMiLines(lines: readonly MiPartLine[]): MiPartLine[] {
  const isStep = (line: MiPartLine | undefined, key: string) =>
    line?.partKey === key &&
    line.qty === 1 &&
    !line.token &&
    normalizeDepTableName(line.tableName) === 'passive_points';
  const collapsed: MiPartLine[] = [];
  for (let at = 0; at < lines.length; ) {
    const first = lines[at]!;
    const chain = chainOf(first);
    let steps = 0;
    while (chain && steps < MAX_QUANTITY && isStep(lines[at + steps], chain(steps + 1))) steps++;
    collapsed.push(steps ? { ...first, qty: steps } : first);
    at += steps || 1;
  }
  return collapsed;
}

/** The lines in the order of the root's slots, then those without a slot, then unknown tokens. */
function reorderMiPartLinesForCompactDom(
  data: GameDataRecord,
  root: RootDefinition,
  lines: readonly MiPartLine[],
): MiPartLine[] {
  const bySlot = groupBy(lines, ({ tableName }) => normalizeDepTableName(tableName));
  const order = [...getPartSelectionOrderFromRoot(root, data), MI_CROSS_TABLE, MI_DOES_NOT_EXIST_TABLE];
  return [...new Set([...order, ...bySlot.keys()])].flatMap((slot) => bySlot.get(slot) ?? []);
}

/** Brings lines that stand for one token each into the shape in which the slots show them. */
export function normalizeDecodedLines(
  data: GameDataRecord,
  root: RootDefinition,
  lines: readonly MiPartLine[],
): MiPartLine[] {
  const gathered = coalesceMiModdedLinesByFirstAppearance(collapsePassivePointsTierRunsForMiLines(lines));
  return reorderMiPartLinesForCompactDom(data, root, mergeConsecutiveMiPartLines(gathered));
}
