/** The working state of one random item, and the questions that all steps ask of it. */

import type { ClassicCatalogue, ClassicPartRecord } from '../../host_catalogue/catalogue';
import { numberIn } from '../../host_catalogue/records';
import { isFirstClassMod, SHARED_TYPE } from '../../host_catalogue/type_ids';
import type { ItemCodePart } from '../../serial/item_line';
import type { KindFlags } from '../item_kinds';
import type { RandomSource } from './random';
import type { Category } from './slot_categories';

/** A part with one number. */
export type SinglePart = Extract<ItemCodePart, { type: 'simple' | 'typed' }>;

/** The generator gives no parts by key. */
export type RandomPart = Exclude<ItemCodePart, { type: 'string' }>;

/** One item in the making. */
interface RandomItemGenerationState extends Required<KindFlags> {
  readonly catalogue: ClassicCatalogue;
  readonly random: RandomSource;
  readonly typeId: number;
  /** The candidates of each slot. Those of shared slots shrink as candidates are refused. */
  readonly partsByCategory: Map<Category, ClassicPartRecord[]>;
  randomParts: RandomPart[];
}

/** The name by which the steps know their state. */
export type Generation = RandomItemGenerationState;

/** The state before any candidate is sorted. */
export function startGeneration(
  catalogue: ClassicCatalogue,
  typeId: number,
  random: RandomSource,
): Generation {
  const category = catalogue.typeIdMap.get(typeId)?.category.toLowerCase() ?? '';
  const isHeavyWeapon = category.includes('heavy');
  return {
    catalogue,
    random,
    typeId,
    isHeavyWeapon,
    isWeapon: category.includes('weapon') && !isHeavyWeapon,
    isShield: category.includes('shield'),
    isGrenade: category.includes('grenade'),
    isClassMod: category.includes('class mod') || isFirstClassMod(typeId),
    isEnhancement: category.includes('enhancement'),
    isRepkit: /rep ?kit/.test(category),
    partsByCategory: new Map(),
    randomParts: [],
  };
}

/** Whether the item is a weapon of any weight. */
export const isAnyWeapon = (item: Generation) => item.isWeapon || item.isHeavyWeapon;

/** The catalogue's records of a type, by default the item's own. */
export function recordsOfType(item: Generation, typeId = item.typeId): readonly ClassicPartRecord[] {
  return item.catalogue.partsByTypeId.get(typeId) ?? [];
}

/** The candidates of a slot: the list itself, not a copy. */
export function candidatesOf(item: Generation, category: Category): ClassicPartRecord[] {
  return item.partsByCategory.get(category) ?? [];
}

/** A record's type; one without is the item's. */
export const typeOf = (item: Generation, record: ClassicPartRecord) => record.typeId || item.typeId;

/** Whether a record is of the item's own type. */
export const isOwn = (item: Generation, record: ClassicPartRecord) => typeOf(item, record) === item.typeId;

/** The enhancements' shared bodies are named after rarities, but are none. */
export function isSharedEnhancementPart(item: Generation, record: ClassicPartRecord): boolean {
  return item.isEnhancement && typeOf(item, record) === SHARED_TYPE.enhancement;
}

/** Whether a record could be the rarity of this very type. */
export function mayBeOwnRarity(item: Generation, record: ClassicPartRecord): boolean {
  return isOwn(item, record) && !isSharedEnhancementPart(item, record);
}

/** The record that the catalogue lists under a type and a number. */
export function listedRecord(item: Generation, typeId: number, value: number): ClassicPartRecord | undefined {
  return item.catalogue.partsMap.get(`${typeId}:${value}`);
}

/** A part's record. That of a simple part may be another type's, found by the bare number. */
export function recordOf(item: Generation, part: RandomPart): ClassicPartRecord | undefined {
  if (part.type === 'array') return undefined;
  if (part.type === 'typed') return listedRecord(item, part.typeId, part.value);
  return listedRecord(item, item.typeId, part.value) ?? item.catalogue.partsMap.get(part.value);
}

/** A part of the item with its record. */
export interface HeldPart {
  part: SinglePart;
  record: ClassicPartRecord;
}

/** The item's single parts that have a record, in their order. */
export function heldParts(item: Generation): HeldPart[] {
  return item.randomParts.flatMap((part) => {
    const record = recordOf(item, part);
    return record && part.type !== 'array' ? [{ part, record }] : [];
  });
}

/** The held parts of the item's own type. */
export function ownParts(item: Generation): HeldPart[] {
  return heldParts(item).filter(({ part, record }) =>
    part.type === 'typed' ? part.typeId === item.typeId : isOwn(item, record),
  );
}

/** The held parts that name another type. */
export function partsFromType(item: Generation, typeId: number): HeldPart[] {
  return heldParts(item).filter(({ part }) => part.type === 'typed' && part.typeId === typeId);
}

/** The type and part by which an item-code line names a record. */
export function getPartId(
  item: Generation,
  record: ClassicPartRecord | undefined,
): { typeId: number; partId: string } | undefined {
  const id = record?.fullId || record?.id;
  if (!id) return undefined;
  const [type, partId, ...more] = id.split(':');
  const namesNoType = partId === undefined || (more.length > 0 && id === record.fullId);
  return namesNoType ? { typeId: item.typeId, partId: id } : { typeId: numberIn(type), partId };
}

/** A record as a part of this item; none when it has no number, or is not of the type that was asked for. */
export function partOf(
  item: Generation,
  record: ClassicPartRecord | undefined,
  wantedType?: number,
): SinglePart | undefined {
  const id = getPartId(item, record);
  const value = numberIn(id?.partId);
  if (!id || Number.isNaN(value) || (wantedType !== undefined && id.typeId !== wantedType)) return undefined;
  return id.typeId === item.typeId ? { type: 'simple', value } : { type: 'typed', typeId: id.typeId, value };
}
