/** What the user can do to the part lines of an item. Each edit answers a new list. */
import { groupBy } from '../../../../shared/group_by';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { inSlotOrder } from '../text/built_line';
import {
  MI_CROSS_TABLE,
  MI_DOES_NOT_EXIST_TABLE,
  type MiPartLine,
  mergeConsecutiveMiPartLines,
  miAppendLineEntryConsecutive,
  quantityOf,
  withoutEmitOrder,
} from './part_lines';

export type Lines = readonly MiPartLine[];
export type LineEdit = (lines: Lines) => Lines;

export const COMPOSITION = 'inv_comp';
export const MI_MODDED_MAX_PICKED_LINES = 2048;

/** The tables that are no slots of the game, in the order in which they follow those. */
export const PSEUDO_TABLES = [MI_CROSS_TABLE, MI_DOES_NOT_EXIST_TABLE];

/** The key of the slot that shows a line. */
export const slotOf = ({ tableName }: MiPartLine) => normalizeDepTableName(tableName);

/** Takes all lines out of a slot. */
export const clearSlot =
  (slot: string): LineEdit =>
  (lines) =>
    lines.filter((line) => slotOf(line) !== slot);

/** Adds parts at the end of a slot, as far as it has room. A composition takes the place of the old one. */
export const addParts =
  (slot: string, partKeys: readonly string[], qty: number): LineEdit =>
  (lines) => {
    const others = clearSlot(slot)(lines);
    if (slot === COMPOSITION) return [...others, { tableName: slot, partKey: partKeys[0]!, qty: 1 }];
    let own = lines.filter((line) => slotOf(line) === slot);
    const tableName = own.at(-1)?.tableName ?? slot;
    for (const partKey of partKeys) {
      const added = miAppendLineEntryConsecutive(own, { tableName, partKey, qty });
      if (added.length > Math.max(own.length, MI_MODDED_MAX_PICKED_LINES)) break;
      own = added;
    }
    return [...others, ...own];
  };

/** Takes one line out. */
export const removeLine =
  (line: MiPartLine): LineEdit =>
  (lines) =>
    lines.filter((other) => other !== line);

const quantityIn = (slot: string, wanted: unknown) => (slot === COMPOSITION ? 1 : quantityOf(wanted));

/** Gives a line the quantity that was typed. */
export const setQuantity =
  (line: MiPartLine, typed: string): LineEdit =>
  (lines) =>
    lines.map((other) => (other === line ? { ...line, qty: quantityIn(slotOf(line), typed) } : other));

/** Puts a line before or after another one, and so into that one's slot. */
export const moveLine =
  (line: MiPartLine, target: MiPartLine, isBefore: boolean): LineEdit =>
  (lines) => {
    if (line === target) return lines;
    const rest = removeLine(line)(lines);
    const moved = { ...line, tableName: target.tableName, qty: quantityIn(slotOf(target), line.qty) };
    return rest.toSpliced(rest.indexOf(target) + (isBefore ? 0 : 1), 0, moved);
  };

/** Slot keys in the order of their cards. */
export function inCardOrder(data: GameDataRecord, root: RootDefinition, slots: Iterable<string>): string[] {
  const keyed = [...new Set(slots)].map((slot) => [slot, slot] as const);
  return inSlotOrder(data, root, keyed)
    .map(([slot]) => slot)
    .sort((a, b) => PSEUDO_TABLES.indexOf(a) - PSEUDO_TABLES.indexOf(b));
}

/** The lines after an edit. From the first edit on, the item is written in the order in which the cards show it. */
export function edited(data: GameDataRecord, root: RootDefinition, lines: Lines, edit: LineEdit): Lines {
  const bySlot = groupBy(withoutEmitOrder(edit(lines)), slotOf);
  const ordered = inCardOrder(data, root, bySlot.keys()).flatMap((slot) => bySlot.get(slot)!);
  return mergeConsecutiveMiPartLines(ordered);
}
