/** Which slot cards an item has in the Modded builder, and what each says. */
import { groupBy } from '../../../../../shared/group_by';
import { normalizeDepTableName } from '../../../gamedata/lookup/slot_name';
import type { DepEntry } from '../../../gamedata/record';
import type { SlotModel } from '../../cards/slot_model';
import { builderCountOf } from '../../rules/slot_counts';
import { resolveRequiredMinForSlot } from '../../rules/slot_options';
import { supplementalPart } from '../catalogue/supplemental';
import { inCardOrder, type Lines, PSEUDO_TABLES, slotOf } from '../line_edits';
import { MI_CROSS_TABLE } from '../part_lines';
import { parseMiMissingPartRef } from '../part_refs';
import { isAdvancedSlot } from '../view_filters';

export interface SlotPlan {
  readonly slot: string;
  readonly lines: Lines;
  /** How many parts the game wants there. The builder only marks it. */
  readonly requiredMin: number;
  readonly status: 'ok' | 'missing' | 'neutral';
  /** Whether the user added the slot to the item. */
  readonly isExtra: boolean;
}

/** The parts for a slot that stand on the item's root and on the generic roots behind it. */
export const partsOfSlot = ({ tables }: SlotModel, slot: string): DepEntry[] =>
  [...tables].flatMap(([table, parts]) => (normalizeDepTableName(table) === slot ? parts : []));

/** The cards in order: the root's slots, added ones and any other that holds a line, then the two tables that are no slots. */
export function planSlots(model: SlotModel, lines: Lines, extras: readonly string[]): SlotPlan[] {
  const { data, root, rules, order, isSimple } = model;
  const bySlot = groupBy(lines, slotOf);
  const requiredIn = (slot: string) =>
    resolveRequiredMinForSlot(builderCountOf(data, root, rules, slot), root, rules, slot, {
      availableOptions: partsOfSlot(model, slot).length,
    });
  return inCardOrder(data, root, [...order, ...extras, ...bySlot.keys(), MI_CROSS_TABLE])
    .filter(
      (slot) => PSEUDO_TABLES.includes(slot) || bySlot.has(slot) || !(isSimple && isAdvancedSlot(root, slot)),
    )
    .map((slot) => {
      const own = bySlot.get(slot) ?? [];
      const requiredMin = order.includes(slot) ? requiredIn(slot) : 0;
      const isFilled = own.some(({ partKey }) => {
        const token = parseMiMissingPartRef(partKey)?.rawToken;
        return token === undefined || supplementalPart(data, token);
      });
      const status = isFilled ? 'ok' : requiredMin && !own.length ? 'missing' : 'neutral';
      return { slot, lines: own, requiredMin, status, isExtra: extras.includes(slot) };
    });
}
