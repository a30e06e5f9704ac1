import { fieldsOf } from '../../../../../shared/loose_data';
import type { ClassicCatalogue, Section } from '../../catalogue';
import { SHARED_TYPE } from '../../type_ids';
import { listOfType, openType, sectionsOf } from '../filing';
import { below, partsOf, registerParts, registerSections, type Walk } from './register';
import { extractSectionParts } from './shared_sections';
import { typeIdOf } from './type_id_search';

/** Files the grenades that stand among the ordnance. */
export function importOrdnanceGrenades(catalogue: ClassicCatalogue, grenades: unknown): void {
  for (const [manufacturer, maker] of sectionsOf(fieldsOf(grenades).manufacturers)) {
    const typeId = typeIdOf(maker);
    if (!typeId) continue;
    openType(catalogue, { id: typeId, name: 'Ordnance', category: 'Grenades', manufacturer });
    const labels = { category: 'Grenades', context: manufacturer, manufacturer, weaponType: 'grenades' };
    const walk = { catalogue, typeId, labels };
    registerSections(walk, maker.Rarities, { textOnly: true });
    if (!maker.part_types) continue;
    walkSections(walk, maker.part_types);
    // A part that stands in both places is to be found as a rarity.
    registerSections(walk, maker.Rarities, { textOnly: true });
  }
}

function walkSections(walk: Walk, map: unknown): void {
  for (const [key, section] of sectionsOf(map)) {
    registerParts(walk, section, key);
    walkSections(walk, section.part_types);
    registerSections(walk, section.Rarities);
  }
}

const SLOT_SPELLINGS = new Map([
  ['payload', 'Payload'],
  ['augment', 'Augment'],
  ['stats', 'Stats'],
  ['Stat', 'Stats'],
  ['firmware', 'Firmware'],
]);

/** The part type of a section of the parts that grenades share. */
export const grenadeSlot = (key: string) => SLOT_SPELLINGS.get(key) ?? key;

/** Files the parts that all grenades share. */
export function extractGadgetUniversalSection(
  catalogue: ClassicCatalogue,
  subsection: Section,
  subsectionName: string,
): void {
  const typeId = SHARED_TYPE.grenade;
  const universal = fieldsOf(subsection.Universal);
  if (universal.type_id !== typeId || !universal.part_types) return;
  listOfType(catalogue, typeId);
  const labels = {
    category: subsectionName,
    context: 'Universal',
    manufacturer: 'Universal',
    weaponType: subsectionName,
  };
  const extractFromUniversal = (map: unknown, above: string) => {
    for (const [key, section] of sectionsOf(map)) {
      const path = below(above, key);
      extractSectionParts(catalogue, partsOf(section), { typeId, labels, partType: grenadeSlot(key), path });
      extractFromUniversal(section.part_types, path);
    }
  };
  extractFromUniversal(universal.part_types, 'Universal');
}
