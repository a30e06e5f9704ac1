/** The ways by which a part gets onto a random item. */

import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { SHARED_TYPE, SHIELD_PART_TYPES } from '../../host_catalogue/type_ids';
import { formatPart } from '../../serial/item_line';
import { byWords, has, isFiledAs, isFirmware, textsOf } from '../record_words';
import {
  candidatesOf,
  type Generation,
  getPartId,
  heldParts,
  isOwn,
  listedRecord,
  mayBeOwnRarity,
  partOf,
  type RandomPart,
  recordOf,
  recordsOfType,
  type SinglePart,
} from './generation';
import { partMatchesCategory } from './matching';
import { getRandomItem } from './random';
import { type Category, crossTypesOf } from './slot_categories';

const MOST_ATTEMPTS = 10;
const SHORTEST_ARRAY = 2;

/** The shields' slots whose search takes a record of the shared type for a part that names this type. */
const SEARCHED_AS_TYPED: readonly Category[] = ['firmware246', 'armor237', 'energy248'];

const ascending = (values: readonly number[]) => values.toSorted((a, b) => a - b);

const keyOf = (part: RandomPart) =>
  formatPart(part.type === 'array' ? { ...part, values: ascending(part.values) } : part);

function partAlreadyExists(item: Generation, part: RandomPart): boolean {
  const key = keyOf(part);
  return item.randomParts.some((other) => other.type === part.type && keyOf(other) === key);
}

/** A weapon takes no firmware; every other item, a heavy weapon too, takes one. */
function takesFirmware(item: Generation): boolean {
  return !item.isWeapon && !heldParts(item).some(({ record }) => isFirmware(textsOf(record)));
}

/** The part as it may go onto the item: an array without the values that the catalogue lacks. */
function admitted(item: Generation, part: RandomPart): RandomPart | undefined {
  if (part.type === 'array') {
    const values = ascending(part.values.filter((value) => listedRecord(item, part.typeId, value)));
    return values.length >= SHORTEST_ARRAY ? { ...part, values } : undefined;
  }
  // Some other type's part 0 does not make a part 0 of this one.
  const isBareZero = part.type === 'simple' && !part.value && !listedRecord(item, item.typeId, 0);
  const record = recordOf(item, part);
  if (!record || isBareZero) return undefined;
  return isFirmware(textsOf(record)) && !takesFirmware(item) ? undefined : part;
}

/** Adds a part unless the item has it, the catalogue lacks it, or it is a firmware too many. */
export function safeAddPart(item: Generation, part: RandomPart | undefined): boolean {
  const accepted = part && !partAlreadyExists(item, part) && admitted(item, part);
  if (accepted) item.randomParts.push(accepted);
  return Boolean(accepted);
}

/** Offers a record, which may have to be of a certain type. */
export function addRecord(
  item: Generation,
  record: ClassicPartRecord | undefined,
  wantedType?: number,
): boolean {
  return safeAddPart(item, partOf(item, record, wantedType));
}

/** Offers one of some records, drawn at random. There is no second draw. */
export function addAnyOf(
  item: Generation,
  records: readonly ClassicPartRecord[],
  wantedType?: number,
): boolean {
  return addRecord(item, getRandomItem(records, item.random), wantedType);
}

/** The candidates for the rarity that are of the item's own type. */
export function localRarityParts(item: Generation): ClassicPartRecord[] {
  return candidatesOf(item, 'rarity').filter((record) => mayBeOwnRarity(item, record));
}

function singlePartsOf(part: RandomPart): SinglePart[] {
  if (part.type !== 'array') return [part];
  return part.values.map((value) => ({ type: 'typed', typeId: part.typeId, value }));
}

function isFilled(item: Generation, category: Category): boolean {
  return item.randomParts
    .flatMap(singlePartsOf)
    .some((part) => partMatchesCategory(item, part, recordOf(item, part), category));
}

/** The records that would fill a slot for which the sorting found none. */
function searchCatalogue(item: Generation, category: Category): ClassicPartRecord[] {
  const records = [item.typeId, ...(crossTypesOf(category) ?? [])].flatMap((type) =>
    recordsOfType(item, type),
  );
  return records.filter((record) => {
    const { typeId } = record;
    const isTyped = SEARCHED_AS_TYPED.includes(category) && SHIELD_PART_TYPES.includes(typeId);
    const value = Number.NaN;
    const part: SinglePart = isTyped ? { type: 'typed', typeId, value } : { type: 'simple', value };
    return partMatchesCategory(item, part, record, category);
  });
}

/** Where a slot's candidates come from: the first source that has any. */
function sourcesOf(item: Generation, category: Category): (() => ClassicPartRecord[])[] {
  const sorted = () => candidatesOf(item, category);
  const searched = () => searchCatalogue(item, category);
  if (!item.isShield || category !== 'baseBody') return [sorted, searched];
  return [
    sorted,
    () => candidatesOf(item, 'shield').filter((record) => isOwn(item, record)),
    () => recordsOfType(item).filter(byWords(isFiledAs('shield'))),
    searched,
    () => recordsOfType(item).filter(byWords(({ code }) => has(/shield/, code))),
  ];
}

function findCandidates(item: Generation, category: Category): ClassicPartRecord[] {
  for (const source of sourcesOf(item, category)) {
    const records = source();
    if (records.length === 0) continue;
    if (crossTypesOf(category)) return records;
    return records.filter((record) => (category === 'rarity' ? mayBeOwnRarity : isOwn)(item, record));
  }
  return [];
}

/** Draws until a candidate is accepted. The refused ones leave the list. */
function addFirstAccepted(item: Generation, category: Category, candidates: ClassicPartRecord[]): boolean {
  for (let attempt = 0; attempt < MOST_ATTEMPTS && candidates.length; attempt++) {
    const record = getRandomItem(candidates, item.random)!;
    const isSharedBody = item.isEnhancement && getPartId(item, record)?.typeId === SHARED_TYPE.enhancement;
    if (category === 'rarity' && isSharedBody) return addAnyOf(item, localRarityParts(item), item.typeId);
    if (addRecord(item, record)) return true;
    candidates.splice(candidates.indexOf(record), 1);
  }
  return false;
}

/** Fills a slot at random. Answers whether it is filled now, also by a part that was there before. */
export function addPartFromCategory(
  item: Generation,
  category: Category,
  { required = false } = {},
): boolean {
  if (isFilled(item, category)) return true;
  const candidates = findCandidates(item, category);
  const problem = candidates.length ? 'refused every part for' : 'has no parts for';
  if (addFirstAccepted(item, category, candidates)) return true;
  if (required) console.warn(`[QELT] random item: type ${item.typeId} ${problem} ${category}`);
  return false;
}

/** Fills a slot only from its sorted candidates; without any the catalogue is not searched. */
export function addFromCandidates(
  item: Generation,
  category: Category,
  options?: { required: boolean },
): void {
  if (candidatesOf(item, category).length) addPartFromCategory(item, category, options);
}
