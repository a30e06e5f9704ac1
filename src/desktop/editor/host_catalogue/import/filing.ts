/** What every step of an import does: reading the export's loose records, and filing types and parts. */
import { fieldsOf } from '../../../../shared/loose_data';
import { isRecord } from '../../gamedata/merge/tables';
import type { ClassicCatalogue, ClassicPartRecord, ClassicTypeRecord, PartKey, Section } from '../catalogue';
import { afterColon, numberIn } from '../records';

export type ImportLog = Pick<Console, 'info' | 'warn'>;

/** A catalogue in the making, and where its import reports to. */
export interface ImportRun extends ClassicCatalogue {
  log: ImportLog;
}

/** The members of a record, or of a list by position. */
export function membersOf(map: unknown): [key: string, value: unknown][] {
  return typeof map === 'object' && map !== null ? Object.entries(map) : [];
}

/** The members that are records. */
export function sectionsOf(map: unknown): [key: string, section: Section][] {
  return membersOf(map).filter((member): member is [string, Section] => isRecord(member[1]));
}

/** A member that exports spell in several ways. */
export function firstMember(holder: unknown, ...keys: readonly string[]): unknown {
  return keys.map((key) => fieldsOf(holder)[key]).find(Boolean);
}

/** The list of a type's parts, which is made when it is missing. */
export function listOfType({ partsByTypeId }: ClassicCatalogue, typeId: number): ClassicPartRecord[] {
  const list = partsByTypeId.get(typeId) ?? [];
  partsByTypeId.set(typeId, list);
  return list;
}

/** Opens a type with its list and answers its record. Whoever comes first names it. */
export function openType(catalogue: ClassicCatalogue, type: ClassicTypeRecord): ClassicTypeRecord {
  const record = catalogue.typeIdMap.get(type.id) ?? { ...type };
  catalogue.typeIdMap.set(type.id, record);
  listOfType(catalogue, type.id);
  return record;
}

/** The record of a type that belongs to no maker and no character. */
export function sharedType(id: number, name: string, category: string): ClassicTypeRecord {
  return { id, name, category, context: null, manufacturer: null };
}

/** A part number as text and, when it is one, as number. */
export function numberKeys(text = ''): PartKey[] {
  return Number.isNaN(numberIn(text)) ? [text] : [text, numberIn(text)];
}

/** The keys of a part, with all of its codes or with some. */
export function keysOf(record: ClassicPartRecord, codes = [record.spawnCode, record.string]): PartKey[] {
  return [record.fullId, record.id, ...codes, ...numberKeys(afterColon(record.fullId))];
}

/** Lets keys lead to a part, whatever they led to before. */
export function storeKeys(catalogue: ClassicCatalogue, record: ClassicPartRecord, keys: PartKey[]): void {
  for (const key of keys) if (key !== '') catalogue.partsMap.set(key, record);
}

/** Files a part under its keys and at the end of its type's list. */
export function filePart(
  catalogue: ClassicCatalogue,
  record: ClassicPartRecord,
  keys = keysOf(record),
): void {
  storeKeys(catalogue, record, keys);
  listOfType(catalogue, record.typeId).push(record);
}

/** How many parts the lists hold, repeats included. */
export function countParts({ partsByTypeId }: ClassicCatalogue): number {
  return [...partsByTypeId.values()].reduce((sum, list) => sum + list.length, 0);
}
