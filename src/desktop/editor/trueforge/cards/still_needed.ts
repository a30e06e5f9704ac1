import { tokenOfPartKey } from '../text/part_tokens';
import { ownPart, resolveParts } from '../validator/resolve_parts';
import { runChecks } from '../validator/run_checks';
import type { SlotModel } from './slot_model';

/** Slot key → how many parts it still lacks, as the validator will count them. The composition comes first. */
export function stillNeeded({ data, root, picks, rules, order }: SlotModel): ReadonlyMap<string, number> {
  if (!rules) return new Map([['inv_comp', 1]]);
  const tokens = picks.map((key) => tokenOfPartKey(data, root, key)).join(' ');
  const parts = resolveParts(data, tokens, (number) => ownPart(data, root, number));
  const rank = (slot: string) => (order.includes(slot) ? order.indexOf(slot) : order.length);
  return new Map(
    runChecks(data, root, parts, {})
      .missingRequiredSlots.map(({ normalizedSlot, missing }) => [normalizedSlot, missing] as const)
      .sort(([a], [b]) => rank(a) - rank(b)),
  );
}
