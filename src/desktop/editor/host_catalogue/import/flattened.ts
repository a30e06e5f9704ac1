/** The flattened export lists every part once, with the locations at which it stands in the game's data. */
import { listOf } from '../../../../shared/loose_data';
import type { ClassicTypeRecord, Section } from '../catalogue';
import { describeLocation } from '../locations';
import { extractPartInfo, typePrefix } from '../records';
import { CLASS_MOD_NAMES } from '../type_ids';
import { countParts, filePart, type ImportRun, openType, sectionsOf } from './filing';

type Place = ReturnType<typeof describeLocation>;

const GADGET_CATEGORIES = ['Grenades', 'Ordnance', 'Repkit', 'Shield', 'Enhancements'];

/** Fills a catalogue from a flattened export. Of two parts with the same key the later one holds it. */
export function buildFromPartsById(run: ImportRun, data: Section): void {
  for (const [, entry] of sectionsOf(data.parts_by_id)) {
    const typeId = typePrefix(entry.id);
    // An id that yields no type, such as "abc:5" or a bare "17", is skipped before it can open
    // one.
    if (typeId === undefined) continue;
    // Only the first location counts. An entry without one, or whose first is no text, goes on
    // with an empty path and can still be filed.
    const [location] = listOf(entry.locations);
    const path = typeof location === 'string' ? location : '';
    const place = describeLocation(path, typeId);
    const known = run.typeIdMap.get(typeId);
    // Changes the record that the map already holds, since openType would keep the name given by
    // the first part.
    if (known) Object.assign(known, betterNames(known, place));
    else openType(run, newType(typeId, place));
    const record = extractPartInfo(entry, typeId, place);
    if (record) filePart(run, { ...record, path });
  }
  run.log.info(
    `processGameData (flattened): Loaded ${countParts(run)} parts in ${run.typeIdMap.size} type IDs`,
  );
}

function classMod(character: string) {
  return {
    name: `${character} Class Mod`,
    category: 'Class Mod',
    manufacturer: character,
    context: character,
  };
}

/** The type as its first part describes it. */
function newType(id: number, place: Place): ClassicTypeRecord {
  const { category, manufacturer } = place;
  // The table wins over the location, so 257 becomes Rafa's class mod even with an empty path. An
  // empty or false result leads on to the general naming.
  const character = CLASS_MOD_NAMES[id] ?? (category === 'Class Mod' && manufacturer);
  if (character) return { id, ...classMod(character) };
  return { id, name: typeName(id, place), category, manufacturer: manufacturer || null, context: null };
}

function typeName(id: number, { category, manufacturer, weaponType }: Place): string {
  if (category === 'Enhancements' && manufacturer) return `${manufacturer} Enhancement`;
  if (GADGET_CATEGORIES.includes(category)) return category;
  if (weaponType) return weaponType;
  return manufacturer && category === 'Weapon' ? `${manufacturer} Weapon` : `Type ${id}`;
}

/** What a later part knows better of its type. */
function betterNames(type: ClassicTypeRecord, place: Place): Partial<ClassicTypeRecord> {
  const { category, manufacturer, weaponType } = place;
  // Has to match the fallback in typeName letter for letter, or a placeholder name would never be
  // replaced.
  const isUnnamed = type.name === `Type ${type.id}`;
  if (CLASS_MOD_NAMES[type.id]) return {};
  if (category === 'Class Mod' && manufacturer && (isUnnamed || !type.manufacturer))
    return classMod(manufacturer);
  // A type first met at "gadgets.other" is "Type 9" of category Gadget, and a later part under
  // repkits turns both name and category into Repkit. From then on this rule no longer applies to
  // it.
  if (GADGET_CATEGORIES.includes(category) && type.category === 'Gadget') return { name: category, category };
  if (weaponType && isUnnamed) return { name: weaponType, manufacturer: manufacturer || type.manufacturer };
  if (category === 'Enhancements' && manufacturer && (isUnnamed || type.name === 'Enhancements')) {
    return { name: `${manufacturer} Enhancement`, manufacturer };
  }
  return {};
}
