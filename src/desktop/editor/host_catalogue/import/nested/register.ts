/** The rule by which the walks through an item type's sections file the parts that they meet. */
import { fieldsOf, listOf } from '../../../../../shared/loose_data';
import { type ClassicCatalogue, type ClassicPartRecord, NO_TYPE } from '../../catalogue';
import { extractPartInfo, type PartLabels, typePrefix } from '../../records';
import { filePart, numberKeys, sectionsOf } from '../filing';

/** A walk through the sections of one item type. */
export interface Walk {
  catalogue: ClassicCatalogue;
  /** The type of the parts whose ids name none; 0 while it is unknown. */
  typeId: number;
  labels: PartLabels;
}

/** Where the walks differ. */
interface Form {
  path?: string;
  /** The part number is a key as text, but not as number. */
  textOnly?: boolean;
  keepSpawnCodes?: boolean;
}

/** The entries of a section's own list. */
export const partsOf = (section: unknown) => listOf(fieldsOf(section).parts);

/** Whether a section holds the rarities of its type. */
export const isRarityKey = (key: string) => key === 'Rarities' || key === 'Rarity';

/** The records of a section's own list. Each has the type that its id names, whichever section it stands in. */
export function recordsOf({ typeId, labels }: Walk, section: unknown, partType: string): ClassicPartRecord[] {
  const ofSection = { ...labels, partType };
  return partsOf(section).flatMap((entry) => extractPartInfo(entry, typeId || NO_TYPE, ofSection) ?? []);
}

/** Files the parts of a section's own list. */
export function registerParts(walk: Walk, section: unknown, partType: string, form: Form = {}): void {
  for (const record of recordsOf(walk, section, partType)) registerRecord(walk.catalogue, record, form);
}

/** Files one part. Its number is a key only when its id begins with a type, unless `numbered` says otherwise. */
export function registerRecord(
  catalogue: ClassicCatalogue,
  record: ClassicPartRecord,
  { path, textOnly, keepSpawnCodes }: Form = {},
  numbered = typePrefix(record.fullId) !== undefined,
): void {
  if (path !== undefined) record.path = path;
  const earlier = keepSpawnCodes && catalogue.partsMap.get(record.fullId);
  if (earlier && !record.spawnCode && !record.string) {
    record.spawnCode = earlier.spawnCode;
    record.string = earlier.string || earlier.spawnCode;
  }
  const number = numbered ? record.fullId.slice(record.fullId.indexOf(':') + 1) : '';
  const shortKeys = textOnly ? [number] : numberKeys(number);
  filePart(catalogue, record, [...shortKeys, record.fullId, record.id, record.spawnCode, record.string]);
}

/** Files the lists of a map of sections and of the maps nested in them, each under its own key as part type. */
export function registerSections(walk: Walk, map: unknown, form?: Form): void {
  for (const [key, section] of sectionsOf(map)) {
    registerParts(walk, section, key, form);
    registerSections(walk, section.part_types, form);
  }
}

/** A path with one more key. */
export const below = (path: string, key: string, separator = '.') =>
  path ? `${path}${separator}${key}` : key;
