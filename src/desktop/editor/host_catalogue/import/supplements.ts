/** Supplements list parts that occur in item codes and that the export does not know. */
import { fieldsOf, listOf } from '../../../../shared/loose_data';
import type { ClassicPartRecord, Section } from '../catalogue';
import { firstText, numberIn } from '../records';
import { filePart, type ImportRun, openType } from './filing';

/** The tables by the names under which a page may hold them, in the order in which they count. */
const TABLES = {
  QELT_LOCAL_GAME_PART_SUPPLEMENT: 'installed game data',
  QELT_RYX_FAMILY_PART_SUPPLEMENT: 'Ryx family data',
  QELT_OBSERVED_MODDED_PART_SUPPLEMENT: 'observed modded catalog',
};

/**
 * The values are unknown because the page supplies them; each is read through listOf and fieldsOf
 * before use.
 */
export type Supplements = { [name in keyof typeof TABLES]?: unknown };

/** Adds the parts that the catalogue lacks and answers their number. No key is taken from another part. */
export function mergeQeltPartSupplements(run: ImportRun, supplements: Supplements): number {
  // Tables are merged in order, so when two of them list the same `fullId`, the earlier one
  // supplies the record and the later entry is not counted.
  let total = 0;
  for (const [name, label] of Object.entries(TABLES)) {
    let added = 0;
    for (const entry of listOf(supplements[name as keyof Supplements]))
      if (addPart(run, fieldsOf(entry))) added++;
    if (added) run.log.info(`QELT: added ${added} ${label} parts to Dorv editor browser`);
    total += added;
  }
  return total;
}

function addPart(run: ImportRun, entry: Section): boolean {
  const fullId = firstText(entry.fullId);
  const [typeId, number] = [numberIn(entry.typeId), numberIn(entry.partId)];
  // Only NaN is refused, so 0 is a valid type or part number. Nothing is opened or filed before
  // this check, and a refused entry leaves no trace.
  if (!fullId || run.partsMap.has(fullId) || Number.isNaN(typeId) || Number.isNaN(number)) return false;
  completeType(run, typeId, entry);
  const record = supplementRecord(entry, typeId, number);
  // A Map tells "7" from 7, so the part number is offered both as text and as a number. Bare
  // numbers are shared between types: if another part already holds "7", this one can still be
  // reached by its `fullId`, which the check above found free.
  const keys = [fullId, record.id, number, record.spawnCode, record.sourceName];
  filePart(
    run,
    record,
    keys.filter((key) => !run.partsMap.has(key)),
  );
  return true;
}

/**
 * Empty text, 0 and false become null too, not just missing values.
 */
const textOrNull = (value: unknown) => firstText(value) || null;

/** Of a known type only placeholders are replaced. */
function completeType(run: ImportRun, id: number, entry: Section): void {
  const name = firstText(entry.typeLabel, `Type ${id}`);
  const category = firstText(entry.category, 'Part');
  const manufacturer = textOrNull(entry.manufacturer);
  const type = openType(run, { id, name, category, manufacturer, context: textOrNull(entry.context) });
  // Without a label of its own, an entry changes nothing on a type that exists already, even if it
  // names a category or a maker.
  if (!entry.typeLabel) return;
  // A type called "Type 300" takes the label, while one with a real name keeps it. "Part" is
  // likewise the default category, so it gives way to a given one.
  if (!type.name || type.name === `Type ${id}`) type.name = name;
  if (entry.category && (!type.category || type.category === 'Part')) type.category = category;
  if (manufacturer) type.manufacturer ||= manufacturer;
}

function supplementRecord(entry: Section, typeId: number, number: number) {
  // `spawnCode` and `sourceName` stand in for each other, with `fullId` and the name as last
  // resort, so neither ends up empty.
  const { fullId, spawnCode, sourceName, source } = entry;
  const name = firstText(entry.name, fullId);
  const partType = firstText(entry.partType, entry.typeLabel, `Type ${typeId}`);
  const examples = listOf(entry.examples).join('; ');
  // Empty pieces drop out before joining: a description "Fast" with examples a and b but no source
  // gives "Fast | Examples: a; b".
  const stats = [entry.description, examples && `Examples: ${examples}`, source && `Source: ${source}`];
  return {
    id: String(number),
    fullId: String(fullId),
    typeId,
    name,
    displayName: name,
    string: name,
    spawnCode: firstText(spawnCode, sourceName, fullId),
    sourceName: firstText(sourceName, spawnCode, name),
    stats: stats.filter(Boolean).join(' | '),
    description: firstText(entry.description),
    partType,
    originalPartType: partType,
    category: firstText(entry.category, 'Part'),
    manufacturer: textOrNull(entry.manufacturer),
    itemType: textOrNull(entry.itemType),
    rarity: null,
    path: firstText(source, 'Ryx/custom modded catalog'),
    slotKey: textOrNull(entry.slotKey),
    searchAliases: listOf(entry.searchAliases).map(String),
    serialIndex: number,
    rootSerialIndex: typeId,
  } satisfies ClassicPartRecord;
}
