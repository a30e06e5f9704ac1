/** How the controls of the classic form turn what was typed or picked into parts. */
import { leadingInt } from '../../../../shared/text';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import {
  afterColon,
  hasSkillTiers,
  numberIn,
  partNumberText,
  typePrefix,
} from '../../host_catalogue/records';
import type { ItemCodePart } from '../../serial/item_line';

/** The four forms of a part, by the names under which the form offers them. */
export const PART_FORMS: Readonly<Record<ItemCodePart['type'], string>> = {
  simple: 'Local Manufacturer',
  typed: 'Manufacturer#:Part#',
  array: 'Manufacturer#:Array of Part#',
  string: 'String',
};

export type PartField = 'type' | 'typeId' | 'value' | 'arrayValues';

const numbersIn = (text: string) =>
  text
    .trim()
    .split(/\s+/)
    .map((piece) => leadingInt(piece));

function blankPart(type: string): ItemCodePart {
  if (type === 'array') return { type, typeId: 0, values: [0] };
  if (type === 'typed') return { type, typeId: 0, value: 0 };
  return type === 'string' ? { type, value: '' } : { type: 'simple', value: 0 };
}

/** A part with one field changed. A part of another form begins anew. */
export function editedPart(part: ItemCodePart, field: PartField, text: string): ItemCodePart {
  if (field === 'type') return blankPart(text);
  if (field === 'typeId') return 'typeId' in part ? { ...part, typeId: leadingInt(text) } : part;
  if (field === 'arrayValues') return part.type === 'array' ? { ...part, values: numbersIn(text) } : part;
  if (part.type === 'string') return { ...part, value: text };
  return part.type === 'array' ? part : { ...part, value: leadingInt(text) };
}

/** Type and number of a catalogue's part. The number is NaN for a skill, the type 0 when there is none. */
export function numbersOfRecord(record: ClassicPartRecord): { typeId: number; value: number } {
  const id = [record.fullId, record.id].find((text) => text.includes(':'));
  return { typeId: (id ? typePrefix(id) : record.typeId) || 0, value: numberIn(partNumberText(record)) };
}

/** A part of the list after a record was picked for it. */
export function pickedPart(part: ItemCodePart, record: ClassicPartRecord, itemTypeId: number): ItemCodePart {
  const { typeId, value } = numbersOfRecord(record);
  if (Number.isNaN(value)) return part;
  if (part.type === 'typed') return { type: 'typed', typeId: typeId || itemTypeId || part.typeId, value };
  return part.type === 'simple' ? { type: 'simple', value } : part;
}

/** What the part builder's fields hold. */
export interface PartDraft {
  form: string;
  typeId: number;
  value: string;
  arrayValues: string;
  skill: ClassicPartRecord | null;
  points: number;
}

/** The id of the tier that a skill has with so many points. */
export const tierId = (skill: ClassicPartRecord | null, points: number) =>
  skill?.skillIds?.[`tier_${points}`]?.id;

/** The parts that the builder would add: of a skill one for each point. A line leaves out 0, so that is no part. */
export function partsOfDraft(draft: PartDraft): ItemCodePart[] {
  const { form, typeId, skill, points } = draft;
  if (form === 'array') {
    const values = numbersIn(draft.arrayValues).filter(Boolean);
    return typeId && values.length ? [{ type: 'array', typeId, values }] : [];
  }
  const tiers = Math.min(points, Object.keys(skill?.skillIds ?? {}).length);
  const ids = hasSkillTiers(skill)
    ? Array.from({ length: tiers }, (_, at) => tierId(skill, at + 1))
    : [draft.value];
  return ids.flatMap((id): ItemCodePart[] => {
    const value = leadingInt(afterColon(String(id)) ?? id);
    const type = typePrefix(id) ?? typeId;
    if (value && form === 'simple') return [{ type: 'simple', value }];
    return value && type && form === 'typed' ? [{ type: 'typed', typeId: type, value }] : [];
  });
}
