/** Which records the part browser lists. */
import { lowerText } from '../../../../shared/text';
import type { ClassicCatalogue, ClassicPartRecord } from '../../host_catalogue/catalogue';
import type { ClassicItem } from '../../host_catalogue/lookup';
import { afterColon, numberIn } from '../../host_catalogue/records';
import { isEnhancementTypeId, SHARED_TYPE } from '../../host_catalogue/type_ids';
import { detectRarity } from '../../serial/rarity';
import { STRAY_TYPE } from '../form/type_choices';

/** The position that stands for the part builder. */
export const BUILDER = -1;
export const ALL = 'all';

const ROWS = 100;
const ROWS_OF_ALL_TYPES = 500;

/** What a browser was opened for. */
export interface Browsing {
  /** The form of the part: only "simple" and "typed" ones can be browsed for. */
  form: string;
  typeId: number | null;
  /** The position of the part, or `BUILDER`. */
  index: number | null;
}

export interface Filters {
  search: string;
  rarity: string;
  partType: string;
}

/** The records to show, in the catalogue's order. */
export function listedParts(item: ClassicItem, browsing: Browsing, filters: Filters): ClassicPartRecord[] {
  const { search, rarity, partType } = filters;
  const isOff = (filter: string) => !filter || filter === ALL;
  const words = lowerText(search).split(/\s+/);
  const limit = browsing.form === 'typed' && !browsing.typeId ? ROWS_OF_ALL_TYPES : ROWS;
  const listed = new Map<string, ClassicPartRecord>();
  for (const record of sourceList(item, browsing)) {
    if (!isOff(rarity) && detectRarity(record) !== rarity) continue;
    if (!isOff(partType) && record.partType !== partType) continue;
    if (search && !words.every((word) => searchText(record).includes(word))) continue;
    const key = `${record.typeId}:${record.id}:${record.fullId}`;
    if (!listed.has(key)) listed.set(key, record);
    if (listed.size === limit) break;
  }
  return [...listed.values()];
}

/** The part types that a browser's filter offers. `builderTypeId` is what the builder's own list shows. */
export function partTypesOf(item: ClassicItem, browsing: Browsing, builderTypeId: number): string[] {
  const { form, index } = browsing;
  const typeId = (index === BUILDER && builderTypeId) || targetType(item, browsing);
  let records: readonly ClassicPartRecord[] = [];
  if (form === 'simple') records = ownParts(item);
  else if (form === 'typed' && (typeId || index === BUILDER)) records = partsOfType(item.catalogue, typeId);
  return [...new Set(records.map(({ partType }) => partType))].filter((partType) => partType.trim()).sort();
}

/** What an empty list says. */
export function emptyMessage(item: ClassicItem, { form, typeId }: Browsing): string {
  if (form !== 'typed') return 'No parts found. Try a different search term.';
  const type = typeId || item.typeId;
  return type
    ? `No parts found for Type ID ${type}. Try a different Type ID or search term.`
    : 'No parts found. Try a different search term or select a specific Type ID to filter.';
}

function sourceList(item: ClassicItem, browsing: Browsing): readonly ClassicPartRecord[] {
  if (browsing.form === 'simple') {
    const isOwn = (record: ClassicPartRecord) => item.typeId && record.typeId === item.typeId;
    return ownParts(item).filter((record) =>
      isOwn(record) ? isUsable(record) : isForeignRarity(record, item),
    );
  }
  if (browsing.form !== 'typed') return [];
  return partsOfType(item.catalogue, targetType(item, browsing)).filter(hasNumberOrName);
}

/** The type whose parts a typed part may take; 0 for all. */
function targetType({ parts, typeId: itemTypeId }: ClassicItem, { index, typeId }: Browsing): number {
  if (index === BUILDER) return typeId || 0;
  const part = index === null ? undefined : parts[index];
  return (part && 'typeId' in part && part.typeId) || typeId || itemTypeId;
}

function ownParts({ catalogue, typeId }: ClassicItem): readonly ClassicPartRecord[] {
  return (typeId && catalogue.partsByTypeId.get(typeId)) || [...new Set(catalogue.partsMap.values())];
}

function partsOfType({ partsByTypeId, partsMap }: ClassicCatalogue, typeId: number): ClassicPartRecord[] {
  if (!typeId) return [...partsByTypeId.values()].flat();
  if (typeId === SHARED_TYPE.elements && !partsByTypeId.has(typeId)) {
    const known = [...new Set(partsMap.values())];
    const typed = known.filter((record) => record.typeId === typeId);
    const elements = typed.length ? typed : known.filter(({ fullId }) => fullId.startsWith(`${typeId}:`));
    if (elements.length) partsByTypeId.set(typeId, elements);
  }
  return partsByTypeId.get(typeId) ?? [];
}

/** The number in an id of exactly two pieces that begins with a type, or with any when none is given. */
function numberBehind(id: string, typeId?: number): number | undefined {
  const pieces = id.split(':');
  const fits = pieces.length === 2 && (typeId === undefined || numberIn(pieces[0]) === typeId);
  return fits ? numberIn(pieces[1]) : undefined;
}

/** A line has no place for a part number 0. Named records, such as skills, bring their numbers later. */
function isUsable({ id, fullId, typeId }: ClassicPartRecord): boolean {
  const isBare = id !== '' && !id.includes(':');
  if (isBare && Number.isNaN(numberIn(id))) return true;
  let number = numberBehind(fullId, typeId);
  if (number === undefined || Number.isNaN(number)) {
    number = isBare ? numberIn(id) : (numberBehind(id, typeId) ?? number);
  }
  return number === undefined || Boolean(number);
}

function hasNumberOrName({ id, fullId }: ClassicPartRecord): boolean {
  const text = id || fullId;
  return Number.isNaN(numberIn(text)) || Boolean(numberIn(afterColon(text) ?? text));
}

/** Of other types a simple part may only take a composition or rarity. */
function isForeignRarity(record: ClassicPartRecord, item: ClassicItem): boolean {
  const { id, fullId, typeId, partType, name, spawnCode, string } = record;
  const isRarity = /comp|rarity/i.test(`${partType} ${name}`) || /comp/i.test(`${spawnCode} ${string}`);
  const fits = typeId !== STRAY_TYPE && (!isEnhancementTypeId(item.typeId) || isEnhancementTypeId(typeId));
  const number = fullId.includes(':') ? numberBehind(fullId) : !id.includes(':') && numberIn(id);
  return isRarity && fits && Boolean(number);
}

const SEARCHED = [
  'name',
  'string',
  'spawnCode',
  'stats',
  'effects',
  'id',
  'fullId',
  'partType',
  'manufacturer',
  'weaponType',
  'legendaryName',
  'perkName',
  'rarity',
  'skillName',
  'treeName',
  'description',
  'colors',
  'compNumericId',
  'legendaryComp',
  'modelName',
  'category',
  'context',
  'type',
] as const;

const searchTexts = new WeakMap<ClassicPartRecord, string>();

/** A word holds no blank, so it never matches across two fields. */
function searchText(record: ClassicPartRecord): string {
  let text = searchTexts.get(record);
  if (text === undefined) {
    text = lowerText(SEARCHED.map((name) => record[name] ?? '').join(' '));
    searchTexts.set(record, text);
  }
  return text;
}
