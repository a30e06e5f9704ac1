/** The walk through a character's class mods, whose sections may be nested to any depth. */
import { isRecord } from '../../../gamedata/merge/tables';
import { type ClassicCatalogue, NO_TYPE, type Section } from '../../catalogue';
import { extractPartInfo, typePrefix } from '../../records';
import { SHARED_TYPE } from '../../type_ids';
import { listOfType, openType, sectionsOf, storeKeys } from '../filing';
import { below, partsOf } from './register';
import { openSubstatType } from './substats';

const MAX_ITERATIONS = 50_000;
const MAX_DEPTH = 20;
const SEPARATOR = ' > ';
const category = 'Class Mod';

/** A section with its place; `typeId` is that of the nearest section above it that names one. */
interface Place {
  section: Section;
  path: string;
  typeId: number;
  depth: number;
}

/** Files every part below a section, with its path as part type. Sub-sections are read from the last to the first. */
export function extractFromPartTypes(catalogue: ClassicCatalogue, root: unknown, context: string): void {
  if (!isRecord(root) && !Array.isArray(root)) return;
  const pending: Place[] = [{ section: root as Section, path: '', typeId: NO_TYPE, depth: 0 }];
  const visited = new Set<Section>();
  for (let steps = 0; steps < MAX_ITERATIONS; steps++) {
    const place = pending.pop();
    if (!place) return;
    const { section, path, depth } = place;
    if (visited.has(section)) continue;
    visited.add(section);
    if (depth > MAX_DEPTH) continue;
    if (typeof section.type_id === 'number') {
      place.typeId = section.type_id;
      nameType(catalogue, place, context);
    }
    for (const entry of partsOf(section)) fileEntry(catalogue, entry, place, context);
    for (const [key, child] of sectionsOf(section)) {
      if (key === 'type_id' || key === 'count') continue;
      pending.push({
        section: child,
        path: below(path, key, SEPARATOR),
        typeId: place.typeId,
        depth: depth + 1,
      });
    }
  }
  console.warn(`The class mods of ${context} reached the iteration limit; the rest of them is left out.`);
}

const lastKey = (path: string) => path.split(SEPARATOR).at(-1);

function nameType(catalogue: ClassicCatalogue, { typeId, path }: Place, context: string): void {
  // The shared parts stand under every character and belong to none of them.
  if (typeId === SHARED_TYPE.classMod) {
    openSubstatType(catalogue);
    return;
  }
  const name = context ? `${context} ${category}` : lastKey(path) || category;
  const type = openType(catalogue, { id: typeId, name, category, context, fullPath: path });
  if (context && type.context !== context) Object.assign(type, { name, context });
}

function fileEntry(
  catalogue: ClassicCatalogue,
  entry: unknown,
  { typeId, path }: Place,
  context: string,
): void {
  const record = extractPartInfo(entry, typeId, { partType: path, category, context });
  if (!record) return;
  storeKeys(catalogue, record, [record.fullId, record.id, record.spawnCode, record.string]);
  const prefix = typePrefix(record.fullId);
  const isForeign = prefix !== undefined && prefix !== typeId;
  if (isForeign) {
    const name = context ? `${context} ${lastKey(path) || 'Perk'}` : lastKey(path) || 'Part';
    openType(catalogue, { id: prefix, name, category, context, manufacturer: null });
    listOfType(catalogue, prefix).push(record);
  }
  if (typeId && !(isForeign && prefix)) listOfType(catalogue, typeId).push(record);
}
