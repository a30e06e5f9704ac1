/** Heavy weapons stand at the top of an export, with or without a map of makers, or among its ordnance. */
import { fieldsOf } from '../../../../../shared/loose_data';
import type { ClassicCatalogue, Section } from '../../catalogue';
import { typePrefix } from '../../records';
import { type ImportRun, openType, sectionsOf } from '../filing';
import {
  isRarityKey,
  recordsOf,
  registerParts,
  registerRecord,
  registerSections,
  type Walk,
} from './register';
import { aggressiveSearch, deepSearch, typeIdOf } from './type_id_search';

const HEAVY = 'Heavy Weapon';

function openHeavyType(catalogue: ClassicCatalogue, id: number, manufacturer: string): void {
  openType(catalogue, { id, name: HEAVY, category: HEAVY, manufacturer });
}

function startWalk(run: ImportRun, manufacturer: string, typeId: number): Walk {
  if (typeId) openHeavyType(run, typeId, manufacturer);
  else run.log.warn(`No type id found for the heavy weapons of ${manufacturer}.`);
  const labels = { category: HEAVY, context: manufacturer, manufacturer, weaponType: HEAVY };
  return { catalogue: run, typeId, labels };
}

/** Files the heavy weapons at the top of an export. */
export function importHeavyWeapons(run: ImportRun, data: Section): void {
  const { manufacturers } = fieldsOf(data.heavy_weapons);
  for (const [name, maker] of sectionsOf(manufacturers || data.heavy_weapons)) {
    const walk = startWalk(run, name, typeIdOf(maker, manufacturers ? deepSearch : aggressiveSearch));
    if (manufacturers) {
      const learned = walkAndLearn(walk, maker.part_types);
      if (learned) openHeavyType(run, learned, name);
    } else if (walk.typeId) registerSections(walk, maker.part_types, { textOnly: true });
  }
}

/** Files parts also while their type is unknown. The first id that names one tells it; that type is the answer. */
function walkAndLearn(walk: Walk, map: unknown): number {
  let learned = walk.typeId;
  for (const [key, section] of sectionsOf(map)) {
    const rarities = isRarityKey(key) ? recordsOf(walk, section.Rarity, 'Rarity') : [];
    for (const record of [...rarities, ...recordsOf(walk, section, key)]) {
      learned ||= typePrefix(record.fullId) ?? 0;
      if (learned && !record.fullId.includes(':')) record.typeId = learned;
      registerRecord(walk.catalogue, record);
    }
    learned = walkAndLearn({ ...walk, typeId: learned }, section.part_types);
  }
  return learned;
}

/** Files the heavy weapons that stand among the ordnance. */
export function importOrdnanceHeavyWeapons(run: ImportRun, heavyWeapons: unknown): void {
  for (const [name, maker] of sectionsOf(fieldsOf(heavyWeapons).manufacturers || heavyWeapons)) {
    if (name === 'manufacturers') continue;
    const walk = startWalk(run, name, typeIdOf(maker));
    if (!walk.typeId) continue;
    walkSections(walk, maker.part_types);
    registerSections(walk, maker.Rarities);
  }
}

function walkSections(walk: Walk, map: unknown): void {
  for (const [key, section] of sectionsOf(map)) {
    if (isRarityKey(key)) {
      registerParts(walk, section.Rarity, 'Rarity');
      // These are filed again below: in the published lists each stands twice.
      registerParts(walk, section, key);
    }
    registerParts(walk, section, key);
    registerSections(walk, section.Rarities);
    walkSections(walk, section.part_types);
  }
}
