/** The perks and firmware that all class mods share. Exports hold them at the top, or with each character. */
import { fieldsOf } from '../../../../../shared/loose_data';
import type { ClassicCatalogue, ClassicPartRecord, Section } from '../../catalogue';
import { extractPartInfo, firstText } from '../../records';
import { SHARED_TYPE } from '../../type_ids';
import { filePart, firstMember, type ImportRun, keysOf, listOfType, openType, sharedType } from '../filing';
import { partsOf } from './register';
import { skillcraftCode } from './shared_sections';

const TYPE = SHARED_TYPE.classMod;
const PREFIX = `${TYPE}:`;
/**
 * Numbering starts here for firmware whose entries carry no number: a firmware at index 3 becomes
 * 77, while a perk at index 3 becomes 4.
 */
const FIRST_FIRMWARE = 74;
const SKILLCRAFT_FIRMWARE = 103;

/** Opens the type of the shared parts. */
export function openSubstatType(catalogue: ClassicCatalogue): void {
  openType(catalogue, sharedType(TYPE, 'Class Mod Substats', 'Class Mod'));
}

/**
 * A missing id reads as empty text and a bare number has no prefix, so both answer false without
 * throwing.
 */
const hasPrefix = (entry: unknown) => firstText(fieldsOf(entry).id).startsWith(PREFIX);
/**
 * The comparison is strict: a `type_id` held as the text "234" does not count.
 */
const isTyped = (section: unknown) => fieldsOf(section).type_id === TYPE;

/**
 * The type is set again after extraction because extractPartInfo prefers the type in front of an
 * id. An entry whose id is null or undefined yields null, and the callers then file nothing.
 */
function substatRecord(
  entry: unknown,
  partType: string,
  path: string,
  context = '',
): ClassicPartRecord | null {
  const record = extractPartInfo(entry, TYPE, { partType, category: 'Class Mod', context });
  return record && { ...record, typeId: TYPE, path };
}

/** Files the export's own sections of perks and of firmware. */
export function importSubstatSections(run: ImportRun, data: Section): void {
  const firmware = (holder: unknown) => firstMember(holder, 'Firmware', 'firmware');
  importSection(run, firstMember(data, 'Perk', 'perk'), 'Perk');
  // The firmware inside `class_mods` is read only when the lookup at the top gives null or
  // undefined.
  importSection(run, firmware(data) ?? firmware(data.class_mods), 'Firmware');
  reportSubstats(run);
}

function importSection(run: ImportRun, section: unknown, partType: 'Perk' | 'Firmware'): void {
  const entries = partsOf(section);
  // The type is opened only after this check, so a section without a parts list, or without any
  // sign of class mods, leaves the catalogue untouched and logs no count.
  if (!Array.isArray(fieldsOf(section).parts) || !(isTyped(section) || entries.some(hasPrefix))) return;
  openSubstatType(run);
  const isFirmware = partType === 'Firmware';
  entries.forEach((value, at) => {
    // A skipped entry still uses up its index, so the entries after it keep the numbers of their
    // places.
    if (!value) return;
    let entry = fieldsOf(value);
    if (!hasPrefix(entry)) {
      // The spread makes a copy, so the export itself keeps its entry as it was. In a section
      // without the type, only a Skillcraft firmware may pass without the prefix.
      if (isTyped(section)) entry = { ...entry, id: PREFIX + numberOf(entry, at, isFirmware) };
      else if (!(isFirmware && skillcraftCode(entry))) return;
    }
    const record = substatRecord(entry, partType, partType);
    if (record) filePart(run, record);
  });
  // Every record of this kind under the type is counted, including those filed before this
  // section.
  const count = countOf(listOfType(run, TYPE), partType);
  run.log.info(`  ✓ Extracted ${count} ${partType} parts for typeId 234 (expected: ${entries.length})`);
  if (count === entries.length) return;
  run.log.warn(
    `  ⚠️ WARNING: Extracted ${count} ${partType} parts but JSON has ${entries.length} parts. Some parts may be missing!`,
  );
}

/** An entry without an id takes the number in its code, else the one that its place suggests. */
function numberOf(entry: Section, at: number, isFirmware: boolean): string {
  // Only null and undefined count as no id here, so an id of 0 is kept as "0".
  const given = String(entry.id ?? '');
  if (given) return given;
  const skillcraft = isFirmware && skillcraftCode(entry);
  // The first run of digits in the code wins. Without digits, Skillcraft gets its fixed number and
  // other entries are numbered by their index.
  const digits = /\d+/.exec(skillcraft || firstText(entry.spawn_code))?.[0];
  return digits ?? String(skillcraft ? SKILLCRAFT_FIRMWARE : at + (isFirmware ? FIRST_FIRMWARE : 1));
}

const countOf = (records: ClassicPartRecord[], partType: string) =>
  records.filter((record) => record.partType === partType).length;

function reportSubstats({ partsByTypeId, log }: ImportRun): void {
  const records = partsByTypeId.get(TYPE);
  if (!records) {
    log.warn('[WARNING] typeId 234 not found in partsByTypeId! Extraction may have failed.');
    return;
  }
  log.info(`[SUMMARY] Total typeId 234 parts extracted: ${records.length}`);
  const counts = `[SUMMARY] - Perk: ${countOf(records, 'Perk')}, Firmware: ${countOf(records, 'Firmware')}`;
  if (records.length)
    log.info(
      counts,
      records.slice(0, 5).map(({ fullId }) => fullId),
    );
  else log.warn('[WARNING] typeId 234 parts array is empty! Parts may not have been extracted.');
}

/** Whether anything marks a section, or one of its parts, as shared by class mods. */
export function holdsSubstats(section: Section): boolean {
  // The test runs over the parts, so a section that has the type but no parts answers false.
  return partsOf(section).some((entry) => isTyped(section) || isTyped(entry) || hasPrefix(entry));
}

interface SubstatStep {
  partType: string;
  path: string;
  context?: string;
  /** Which of a part's codes lead to it. */
  codes?: readonly ('spawnCode' | 'string')[];
}

/** Files the shared parts that stand in a section of a character. */
export function importCharacterSubstats(
  catalogue: ClassicCatalogue,
  section: unknown,
  { partType, path, context, codes = [] }: SubstatStep,
): void {
  if (!Array.isArray(fieldsOf(section).parts)) return;
  // The type is opened even if none of the entries below turns out to belong to it.
  openSubstatType(catalogue);
  for (const entry of partsOf(section).map(fieldsOf)) {
    const id = firstText(entry.id);
    // An id that already names another type, such as "247:5", is refused even in a section of this
    // type. A bare id needs the type on its entry or on the section.
    if (!hasPrefix(entry) && !((isTyped(entry) || isTyped(section)) && !id.includes(':'))) continue;
    // Digits alone get the prefix, so 5 gives a record whose `id` is "234:5" and not just its
    // `fullId`. Other ids stay as they are, and extraction puts the type in front of `fullId`
    // only.
    const record = substatRecord(
      /^\d+$/.test(id) ? { ...entry, id: PREFIX + id } : entry,
      partType,
      path,
      context,
    );
    if (record)
      filePart(
        catalogue,
        record,
        keysOf(
          record,
          codes.map((code) => record[code]),
        ),
      );
  }
}
