/** Finds the catalogue's record for a part of an item. */
import { lowerText } from '../../../shared/text';
import type { ItemCodePart } from '../serial/item_line';
import { type ClassicCatalogue, type ClassicPartRecord, findPart } from './catalogue';
import { describeLocation, getPartFromIndex } from './locations';
import { afterColon, extractPartInfo, madeRecord } from './records';
import { isEnhancementTypeId, PERK_NUMBERS } from './type_ids';

/** An item with the catalogue in which its parts are looked up. */
export interface ClassicItem {
  /**
   * Lookups can write to it: a part found through the export's index is added to its `partsMap`.
   */
  catalogue: ClassicCatalogue;
  /** 0 while no type is chosen. */
  typeId: number;
  parts: readonly ItemCodePart[];
}

const ENHANCEMENT_RARITIES: Readonly<Record<number, string>> = {
  4: 'Common',
  5: 'Uncommon',
  6: 'Rare',
  7: 'Epic',
  8: 'Legendary',
};

/** The record of a part. Its position counts only on an enhancement, whose first simple part is its rarity. */
export function getPartInfo(item: ClassicItem, part: ItemCodePart, index?: number): ClassicPartRecord | null {
  const { catalogue, typeId } = item;
  const isEnhancement = isEnhancementTypeId(typeId);
  switch (part.type) {
    case 'simple':
      // With no type chosen, the bare number is searched across all types and the first match is
      // taken.
      if (!typeId) return partOfAnyType(catalogue, String(part.value));
      // On an enhancement of type 268, `{7} {6}` gives the rarity Epic for 7, while 6 is no longer
      // the first simple part and is looked up like any other.
      return (
        (isEnhancement && enhancementRarity(item, part, index)) || partOfType(catalogue, typeId, part.value)
      );
    case 'typed':
      // Perk numbers count only under the item's own type; the same number under another type,
      // such as 247, is an ordinary part.
      return isEnhancement && part.typeId === typeId && PERK_NUMBERS.includes(part.value)
        ? manufacturerPerk(catalogue, typeId, part.value)
        : partOfType(catalogue, part.typeId, part.value);
    case 'array':
      return madeRecord({
        name: `Type ${part.typeId} Array`,
        stats: `Array with ${part.values.length} values`,
        effects: part.values.join(', '),
      });
    case 'string':
      return part.value ? partOfKey(catalogue, part.value) : null;
    default:
      return null;
  }
}

/** The record of a numbered part of a type. */
function partOfType(catalogue: ClassicCatalogue, typeId: number, value: number): ClassicPartRecord | null {
  const [number, fullId] = [String(value), `${typeId}:${value}`];
  // Bare numbers are shared between types, so a hit counts only if its record has the wanted type;
  // otherwise the next key is tried.
  for (const key of [fullId, number, value]) {
    const record = catalogue.partsMap.get(key);
    if (record?.typeId === typeId) return record;
  }
  const names = (id: string) => id.startsWith(`${typeId}:`) && afterColon(id) === number;
  const isWanted = (record: ClassicPartRecord) =>
    names(record.fullId) || names(record.id) || (record.id === number && record.typeId === typeId);
  // The index is asked before the type's own list is scanned, and what it finds is filed in
  // `partsMap`.
  return (
    partFromIndex(catalogue, typeId, value) ?? catalogue.partsByTypeId.get(typeId)?.find(isWanted) ?? null
  );
}

/** A part that the import passed over and the export's index knows. It is filed for the next time. */
function partFromIndex(catalogue: ClassicCatalogue, typeId: number, value: number): ClassicPartRecord | null {
  const found = getPartFromIndex(typeId, value, catalogue.globalIdIndex, catalogue.gameData);
  const record = found && extractPartInfo(found.part, typeId, describeLocation(found.path, typeId));
  if (!record) return null;
  // Extraction sets no path, so the location is added here.
  record.path = found.path;
  // The bare number is overwritten even if another type's part held it, so partOfAnyType answers
  // this record for it from now on.
  for (const key of [`${typeId}:${value}`, String(value), record.spawnCode]) {
    if (key) catalogue.partsMap.set(key, record);
  }
  return record;
}

function partOfAnyType(catalogue: ClassicCatalogue, number: string): ClassicPartRecord | null {
  const hasNumber = ({ id, fullId }: ClassicPartRecord) => id === number || afterColon(fullId) === number;
  return catalogue.partsMap.get(number) ?? findPart(catalogue, hasNumber) ?? null;
}

function partOfKey(catalogue: ClassicCatalogue, key: string): ClassicPartRecord | null {
  // The whole catalogue is searched by `spawnCode` before `string` is considered, so a match on
  // the spawn code wins wherever it stands.
  return (
    findPart(catalogue, ({ spawnCode }) => spawnCode === key) ??
    findPart(catalogue, ({ string }) => string === key) ??
    null
  );
}

function enhancementRarity(
  { parts, typeId }: ClassicItem,
  part: ItemCodePart & { type: 'simple' },
  index = parts.indexOf(part),
): ClassicPartRecord | null {
  const rarity = ENHANCEMENT_RARITIES[part.value];
  const first = parts.find((other) => other.type === 'simple');
  // A part that is not among the item's own objects has index -1. It then counts as first if its
  // value equals that of the first simple part.
  const isFirst = index < 0 ? first?.value === part.value : first && parts.indexOf(first) === index;
  if (!rarity || !isFirst) return null;
  const name = `Enhancement Rarity: ${rarity}`;
  return madeRecord({ ...idsOf(typeId, part.value), name, partType: 'Rarity', type: 'Rarity Level', rarity });
}

function manufacturerPerk(catalogue: ClassicCatalogue, typeId: number, value: number): ClassicPartRecord {
  const partType = 'Manufacturer Perk';
  const record = partOfType(catalogue, typeId, value);
  // A catalogued record is used only if its text marks it as a core part; otherwise a record is
  // made up, so this never answers null. Where the part type is missing it is set on a copy, which
  // leaves the catalogue's record unchanged.
  if (record && [record.string, record.name].some((text) => text.includes('part_core'))) {
    return record.partType ? record : { ...record, partType };
  }
  return madeRecord({
    ...idsOf(typeId, value),
    name: `Manufacturer Perk: ${value}`,
    partType,
    type: partType,
  });
}

const idsOf = (typeId: number, value: number) => ({
  id: String(value),
  fullId: `${typeId}:${value}`,
  typeId,
});

/** Whether a part is the item's rarity or composition, which a line lists first. */
export function isRarityPart(item: ClassicItem, part: ItemCodePart | undefined): boolean {
  // No index is passed, so on an enhancement the part's position is found by looking for this very
  // object in `item.parts`. Arrays and strings are never a rarity.
  const record = (part?.type === 'simple' || part?.type === 'typed') && getPartInfo(item, part);
  if (!record) return false;
  // Texts are lowered first, so the patterns must be written in lower case.
  const has = (words: RegExp, ...texts: unknown[]) => texts.some((text) => words.test(lowerText(text)));
  const { partType, originalPartType, name, spawnCode, string, path } = record;
  // A shield's body is ruled out first, whatever its name or codes say about a rarity or
  // composition.
  const isBody =
    has(/^shield$/, partType, originalPartType) || has(/part_body/, spawnCode) || has(/shield/, path);
  // A "Compensator" is no composition, and a new rarity must not displace it.
  const isNamedSo = has(/rarity|comp/, partType) || has(/rarity|comp(osition|(?![a-z]))/, name);
  return !isBody && (isNamedSo || has(/comp_|rarity/, spawnCode, string));
}
