/** Makes part records from the entries of an export, and reads their ids. */
import { fieldsOf } from '../../../shared/loose_data';
import { leadingInt } from '../../../shared/text';
import { type ClassicPartRecord, NO_TYPE } from './catalogue';

/** What the place of a part in the export says about it. */
export interface PartLabels {
  partType?: string;
  category?: string;
  context?: string;
  manufacturer?: string;
  weaponType?: string;
}

/** The first of some values that says anything, as text. Null, false, 0 and the empty text say nothing. */
export function firstText(...values: unknown[]): string {
  return String(values.find(Boolean) ?? '');
}

/** The whole number with which a text begins; NaN without one. */
export const numberIn = (text: unknown) => leadingInt(text, Number.NaN);

/** The type in front of an id such as "13:73". */
export function typePrefix(id: unknown): number | undefined {
  const [type, part] = String(id).split(':');
  return part === undefined || Number.isNaN(numberIn(type)) ? undefined : numberIn(type);
}

/** What stands behind the first colon of an id, up to a second one. */
export const afterColon = (id: string): string | undefined => id.split(':')[1];

/** A record's part number as text; for a skill, its name. */
export function partNumberText({ fullId, id }: ClassicPartRecord): string {
  return afterColon(fullId) ?? afterColon(id) ?? id;
}

/** A part id with its type in front. */
export function normalizePartId(partId: unknown, typeId?: number): string | null {
  if (partId === null || partId === undefined) return null;
  const text = String(partId);
  return typeId && !text.includes(':') ? `${typeId}:${text}` : text;
}

/** The record of an entry that was found under a type; none for an entry without an id. */
export function extractPartInfo(
  entry: unknown,
  typeId: number,
  labels: PartLabels = {},
): ClassicPartRecord | null {
  const part = fieldsOf(entry);
  const fullId = normalizePartId(part.id, typeId);
  if (fullId === null) return null;
  const id = String(part.id);
  return {
    id,
    fullId,
    typeId: typePrefix(id) ?? typeId,
    name: firstText(part.name, part.model_name, part.spawn_code, part.legendary_name, part.rarity, id),
    spawnCode: firstText(part.spawn_code, part.code, part.string),
    stats: firstText(part.stats),
    effects: firstText(part.effects),
    description: firstText(part.description),
    partType: labels.partType ?? '',
    category: labels.category ?? '',
    context: labels.context ?? '',
    manufacturer: labels.manufacturer ?? '',
    weaponType: labels.weaponType ?? '',
    legendaryName: firstText(part.legendary_name),
    perkName: firstText(part.perk_name),
    rarity: firstText(part.rarity),
    string: firstText(part.string, part.spawn_code),
    type: firstText(part.type),
    compNumericId: leadingInt(part.comp_numeric_id) || null,
    legendaryComp: firstText(part.legendary_comp),
    modelName: firstText(part.model_name),
  };
}

/** A record for something that the catalogue does not hold. */
export function madeRecord(fields: Partial<ClassicPartRecord>): ClassicPartRecord {
  const texts = { id: '', fullId: '', name: '', spawnCode: '', string: '', stats: '', description: '' };
  return { ...texts, typeId: NO_TYPE, partType: '', category: '', ...fields };
}

/** Whether a record is a skill whose tiers can be chosen. */
export function hasSkillTiers(record: ClassicPartRecord | null): boolean {
  return Object.keys(record?.skillIds ?? {}).length > 0;
}
