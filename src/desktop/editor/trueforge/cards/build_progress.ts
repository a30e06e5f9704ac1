/**
 * A card tells at any time what its item still lacks and which picks do not fit. It asks the validator's own checks,
 * so that a finished card and the validator never disagree.
 */
import { rankIn } from '../roots/slot_order';
import { tokensOfPicks } from '../text/built_line';
import { ownPart, resolveParts } from '../validator/resolve_parts';
import { runChecks } from '../validator/run_checks';
import type { PartInCheck } from '../validator/validated_part';
import type { SlotModel } from './slot_model';

/** What stands between an item and the validator's pass, by slot key and in the order of the slots. */
interface BuildProgress {
  /** How many parts a slot still lacks. */
  readonly needed: ReadonlyMap<string, number>;
  /** A slot's picked parts that fail, each by its key, and why. A pick can make one that was sound fail. */
  readonly misfits: ReadonlyMap<string, ReadonlyMap<string, string>>;
}

/** Holds the picks, as their line will list them, against the validator's own checks. The composition comes first. */
export function buildProgress({ data, root, heldPicks, rules, order }: SlotModel): BuildProgress {
  const misfits = new Map<string, Map<string, string>>();
  if (!rules) return { needed: new Map([['inv_comp', 1]]), misfits };
  const tokens = tokensOfPicks(data, root, heldPicks).join(' ');
  const parts = resolveParts(data, tokens, (number) => ownPart(data, root, number));
  const excess = new Map<PartInCheck, string>();
  const { missingRequiredSlots } = runChecks(data, root, parts, {
    onExcess: (part, issue) => excess.set(part, issue),
  });
  for (const part of parts) {
    const issue = part.isValid ? excess.get(part) : (part.validationIssue ?? 'Root serial mismatch');
    if (!issue || !part.partKey) continue;
    misfits.set(part.partType, (misfits.get(part.partType) ?? new Map()).set(part.partKey, issue));
  }
  const needed = missingRequiredSlots
    .map(({ normalizedSlot, missing }) => [normalizedSlot, missing] as const)
    .sort(([a], [b]) => rankIn(order, a) - rankIn(order, b));
  return { needed: new Map(needed), misfits };
}
