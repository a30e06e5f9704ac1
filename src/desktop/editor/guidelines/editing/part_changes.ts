/** Adds parts to an item and takes them away. The item stays as it is; the answer is its new list of parts. */
import { leadingInt } from '../../../../shared/text';
import { lastNumberOf } from '../../classic/record_words';
import { type ClassicItem, isRarityPart } from '../../host_catalogue/lookup';
import { isEnhancementTypeId } from '../../host_catalogue/type_ids';
import { type ItemCodePart, parsePart } from '../../serial/item_line';
import type { Slot } from '../slots';
import type { OptionValue } from './offers';

export const MAX_QUANTITY = 100;

export type NumberedPart = Extract<ItemCodePart, { value: number }>;

/** Which part of which type. */
export interface PartNumber {
  typeId: number;
  value: number;
}

/** A part as the item writes it: its own type is left out. */
export function partFor(item: ClassicItem, { typeId, value }: PartNumber): NumberedPart {
  return typeId === item.typeId ? { type: 'simple', value } : { type: 'typed', typeId, value };
}

/** The part that a text of the checklist stands for, unless that is a key in quotes. */
export function numberedPartOf(text: string): NumberedPart | undefined {
  const part = text.startsWith('{') ? parsePart(text.slice(1, -1)) : undefined;
  return (part?.type === 'simple' || part?.type === 'typed') && !Number.isNaN(part.value) ? part : undefined;
}

/** Whether two parts are written alike. */
export function isSamePart(part: ItemCodePart, other: NumberedPart): boolean {
  if (other.type === 'simple') return part.type === 'simple' && part.value === other.value;
  return part.type === 'typed' && part.typeId === other.typeId && part.value === other.value;
}

/** A list without the entry at a position; none for -1. */
export function withoutPartAt<Part>(parts: readonly Part[], at: number): Part[] | undefined {
  return at < 0 ? undefined : parts.filter((_, index) => index !== at);
}

/** Takes one copy of a part away, out of an array first. None when the item has no such part. */
export function withoutPart(
  { parts, typeId }: ClassicItem,
  target: NumberedPart,
): ItemCodePart[] | undefined {
  const arrayType = target.type === 'typed' ? target.typeId : typeId;
  for (const [at, part] of parts.entries()) {
    if (part.type !== 'array' || part.typeId !== arrayType) continue;
    const values = withoutPartAt(part.values, part.values.indexOf(target.value));
    if (values)
      return [...parts.slice(0, at), ...(values.length ? [{ ...part, values }] : []), ...parts.slice(at + 1)];
  }
  return withoutPartAt(
    parts,
    parts.findIndex((part) => isSamePart(part, target)),
  );
}

interface Addition {
  parts: ItemCodePart[];
  /** What the item has gained, for the user; empty when it has gained nothing. */
  message: string;
  /** Why something was not added. */
  refusal?: string;
}

/** The item with one more part, or why it takes none. A part from the rarity's card displaces the old rarity. */
export function withPart(
  item: ClassicItem,
  slot: Slot,
  number: PartNumber,
  allowDuplicates: boolean,
): { parts: ItemCodePart[]; part: NumberedPart } | { refusal: string } {
  if (!item.typeId) return { refusal: 'Please select a Type ID first!' };
  if (!number.value) return { refusal: 'Failed to add part. Invalid part data.' };
  const part = partFor(item, number);
  const isRarity = slot === 'rarity';
  const others = item.parts.filter((other) => !(isRarity && isRarityPart(item, other)));
  if (!allowDuplicates && others.some((other) => isSamePart(other, part))) {
    return { refusal: 'This part is already added!' };
  }
  // An enhancement's first simple part is its rarity.
  return {
    part,
    parts: isRarity && isEnhancementTypeId(item.typeId) ? [part, ...others] : [...others, part],
  };
}

/** What a caller knows of a part. */
export interface PartData {
  id: string | number;
  typeId?: number;
  fullId?: string;
}

/** Type and number of a part. Without a type it has that of its record in the catalogue, else the item's. */
export function numberOfPart({ catalogue: { partsMap }, typeId }: ClassicItem, part: PartData): PartNumber {
  const record = partsMap.get(part.fullId || `${typeId}:${part.id}`) ?? partsMap.get(part.id);
  return { typeId: part.typeId || record?.typeId || typeId, value: lastNumberOf(String(part.id)) };
}

/** Adds each picked part as often as was typed; of a skill, as many tiers. */
export function withPicked(
  item: ClassicItem,
  slot: Slot,
  picked: readonly OptionValue[],
  typed: string,
): Addition {
  const quantity = leadingInt(typed) || 1;
  let parts = [...item.parts];
  let refusal = refusalOf(quantity);
  if (refusal) return { parts, message: '', refusal };
  const names = new Map<ItemCodePart, OptionValue>();
  for (const option of picked) {
    for (const number of numbersOf(item, option, quantity)) {
      const result = withPart({ ...item, parts }, slot, number, true);
      if ('refusal' in result) refusal = result.refusal;
      else {
        parts = result.parts;
        names.set(result.part, option);
      }
    }
  }
  // One rarity displaces another, so only what has stayed is reported.
  const added = [...names].filter(([part]) => parts.includes(part)).map(([, option]) => option);
  return { parts, message: added.length ? addedText(added) : '', refusal };
}

function refusalOf(quantity: number): string | undefined {
  if (quantity < 1) return 'Quantity must be at least 1';
  return quantity > MAX_QUANTITY ? 'Quantity cannot exceed 100' : undefined;
}

function numbersOf(item: ClassicItem, option: OptionValue, quantity: number): PartNumber[] {
  if (!('tiers' in option)) return Array(quantity).fill(numberOfPart(item, option));
  return option.tiers
    .slice(0, Math.min(quantity, option.limiter))
    .filter(({ partId }) => partId)
    .map(({ typeId, partId }) => ({ typeId, value: partId }));
}

function addedText(added: readonly OptionValue[]): string {
  const names = [...new Set(added)].map((option) => ('tiers' in option ? option.skillName : option.name));
  return `✅ Added ${added.length} ${added.length === 1 ? 'part' : 'parts'}: ${names.join(', ')}`;
}
