/** The routine for the sections whose parts all gadgets of a kind share: they go under the section's type. */
import { fieldsOf } from '../../../../../shared/loose_data';
import type { ClassicCatalogue, Section } from '../../catalogue';
import { extractPartInfo, firstText, type PartLabels } from '../../records';
import { filePart, keysOf, listOfType, membersOf, sectionsOf } from '../filing';
import { partsOf } from './register';

export interface SectionRow {
  typeId: number;
  partType: string;
  path: string;
  labels: PartLabels;
  /**
   * Which entries are kept; all without a test. "numbered": those with the type in their id or with a plain number.
   * "standard": also named ones, when entry or section carry the type. "firmware": also the skillcraft firmware.
   */
  test?: 'numbered' | 'standard' | 'firmware';
  /** An id without a type stays as it is. */
  keepBareId?: boolean;
  withoutStringKey?: boolean;
}

/** The entries of a section, in whichever of its four shapes it comes. */
export function collectSectionParts(section: unknown): readonly unknown[] {
  const { parts, part_types } = fieldsOf(section);
  if (Array.isArray(parts)) return parts;
  if (part_types) return sectionsOf(part_types).flatMap(([, child]) => partsOf(child));
  return membersOf(section)
    .filter(([key]) => /^\d+$/.test(key))
    .sort(([a], [b]) => Number(a) - Number(b))
    .map(([, entry]) => entry);
}

/** The code of the skillcraft firmware, which exports list without an id; empty for any other entry. */
export function skillcraftCode(entry: Section): string {
  const code = firstText(entry.spawn_code, entry.spawnCode, entry.string).toLowerCase();
  return code.includes('part_firmware_skillcraft') ? code : '';
}

/** Files entries as a row says. `owner` is the section whose `type_id` counts beside that of the entry. */
export function extractSectionParts(
  catalogue: ClassicCatalogue,
  entries: readonly unknown[],
  row: SectionRow,
  owner?: unknown,
): void {
  const { typeId, partType, path } = row;
  listOfType(catalogue, typeId);
  for (const entry of entries) {
    const kept = row.test ? keptEntry(fieldsOf(entry), row, fieldsOf(owner)) : entry;
    const record = extractPartInfo(kept, typeId, { ...row.labels, partType });
    if (!record) continue;
    Object.assign(record, { typeId, path });
    if (record.id && !row.keepBareId) record.id = record.fullId;
    filePart(catalogue, record, keysOf(record, row.withoutStringKey ? [record.spawnCode] : undefined));
  }
}

/** The entry with the id under which it is filed; null when it does not belong to the section's type. */
function keptEntry(entry: Section, { typeId, test }: SectionRow, owner: Section): Section | null {
  const id = firstText(entry.id);
  if (id.startsWith(`${typeId}:`)) return entry;
  if (/^\d+$/.test(id)) return { ...entry, id: `${typeId}:${id}` };
  if (test === 'numbered') return null;
  if (entry.type_id === typeId || owner.type_id === typeId) return id.includes(':') ? null : entry;
  const code = test === 'firmware' && skillcraftCode(entry);
  if (!code) return null;
  const number = /\d+/.exec(code)?.[0] ?? code.replaceAll('.', '_').replace(/[^a-z0-9_]/g, '');
  return { ...entry, id: `${typeId}:${number}` };
}
