/** The game's own tables for rolling an item, and the picks that go by them. The generator makes its own picks. */
import { leadingNumber } from '../../../../../shared/text';
import { getRandomItem, type RandomSource } from '../random';
import { exclusionTags } from './exclusion_tags';
import { gadgetRows } from './gadget_rows';
import { once } from './once';
import type { Weights } from './part_weights';
import type { Compositions } from './slot_rule';
import { weaponRows } from './weapon_rows';

/** The slots of every known composition. Keys and names match only in their own letter case. */
export const partSelectionData = once((): Compositions => ({ ...weaponRows(), ...gadgetRows() }));

/** A part's name, or a record that holds it. */
type PartChoice = string | { part?: string; name?: string };

type Chosen = PartChoice | null | undefined;

const nameOf = (choice: Chosen) => (typeof choice === 'string' ? choice : choice?.part || choice?.name || '');

/** Whether the parts that are chosen rule out another. Only its own tags count, and they match inside words. */
export function isPartExcluded(
  partName: string,
  selectedParts: readonly Chosen[] | Record<string, Chosen> | Map<unknown, Chosen>,
): boolean {
  if (!Object.hasOwn(exclusionTags(), partName)) return false;
  const chosen = selectedParts instanceof Map ? [...selectedParts.values()] : Object.values(selectedParts);
  const names = chosen.map((choice) => nameOf(choice).toLowerCase());
  return exclusionTags()[partName]!.some((tag) => names.some((name) => name.includes(tag)));
}

/** One of the parts; null without any. A part weighs 1 unless its weight has a constant. */
export function weightedRandomSelect<T extends PartChoice>(
  parts: readonly T[] | null | undefined,
  weights?: Weights | null,
  random: RandomSource = Math.random,
): T | null {
  if (!parts?.length) return null;
  const shares = parts.map((part) => leadingNumber(weights?.[nameOf(part)]?.constant ?? 1, Number.NaN));
  const sum = shares.reduce((total, share) => total + share, 0);
  if (!weights || sum === 0) return getRandomItem(parts, random)!;
  let left = random() * sum;
  for (const [at, part] of parts.entries()) {
    left -= shares[at]!;
    if (left <= 0) return part;
  }
  return parts.at(-1)!;
}
