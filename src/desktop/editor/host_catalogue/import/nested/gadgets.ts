/** Gadgets are the items other than weapons and class mods. Each kind has a subsection of the export. */
import { fieldsOf } from '../../../../../shared/loose_data';
import type { ClassicCatalogue, Section } from '../../catalogue';
import { grenadeTypeIds, SHARED_TYPE } from '../../type_ids';
import { firstMember, type ImportRun, openType, sectionsOf } from '../filing';
import { extractEnhancementSections, extractShieldSections } from './gadget_sections';
import { walkGadgetSections } from './gadget_walk';
import { extractGadgetUniversalSection, importOrdnanceGrenades } from './grenades';
import { importOrdnanceHeavyWeapons } from './heavy_weapons';
import { registerSections, type Walk } from './register';
import { collectSectionParts, extractSectionParts } from './shared_sections';
import { typeIdOf } from './type_id_search';

interface Kind {
  /** The key of its subsection, as exports spell it. */
  name: string;
  category: string;
  /** The types under which its makers may list firmware. */
  firmwareTypes: readonly number[];
  /** Files the sections that stand beside the makers. */
  shared?: (catalogue: ClassicCatalogue, subsection: Section, name: string) => void;
}

const { repkit, heavyWeapon, grenade } = SHARED_TYPE;

const KINDS: readonly Kind[] = [
  { name: 'enhancements', category: 'Enhancements', firmwareTypes: [], shared: extractEnhancementSections },
  { name: 'shields', category: 'Shields', firmwareTypes: [], shared: extractShieldSections },
  { name: 'repkits', category: 'Repkits', firmwareTypes: [repkit] },
  {
    name: 'ordonances',
    category: 'Ordonances',
    firmwareTypes: [grenade, heavyWeapon],
    shared: extractGadgetUniversalSection,
  },
  { name: 'grenades', category: 'Grenades', firmwareTypes: [grenade], shared: extractGadgetUniversalSection },
];

/** Files the gadgets of every kind. */
export function importGadgets(run: ImportRun, data: Section): void {
  for (const kind of KINDS) {
    const subsection = fieldsOf(fieldsOf(data.gadgets)[kind.name]);
    const { manufacturers, grenades, heavy_weapons } = subsection;
    if (kind.name === 'ordonances' && !manufacturers && (grenades || heavy_weapons)) {
      importOrdnanceGrenades(run, grenades);
      importOrdnanceHeavyWeapons(run, heavy_weapons);
      continue;
    }
    // Without a map of makers every member is taken for one, also the sections of shared parts.
    for (const [manufacturer, maker] of sectionsOf(manufacturers || subsection)) {
      const typeId = typeIdOf(maker);
      if (!typeId) continue;
      const labels = { category: kind.name, context: manufacturer, manufacturer, weaponType: kind.name };
      const walk = { catalogue: run, typeId, labels };
      importMaker(walk, kind, maker);
      importFirmware(walk, kind, maker, firmwareTypeOf(kind, subsection, maker));
      importKeyedFirmware(walk, kind, maker);
    }
    kind.shared?.(run, subsection, kind.name);
  }
}

function importMaker(walk: Walk, { name, category }: Kind, maker: Section): void {
  const { catalogue, typeId: id, labels } = walk;
  const type = openType(catalogue, {
    id,
    name: name.slice(0, -1),
    category,
    manufacturer: labels.manufacturer,
  });
  if (grenadeTypeIds.has(id)) type.category = 'Grenades';
  registerSections(walk, maker.Rarities, { keepSpawnCodes: true });
  walkGadgetSections(walk, maker.part_types);
  // A part that stands in both places is to be found as a rarity.
  registerSections(walk, maker.Rarities);
}

/** The type that a maker's own firmware section belongs to; 0 when the section is not read. */
function firmwareTypeOf(kind: Kind, subsection: Section, maker: Section): number {
  if (kind.name !== 'ordonances' || maker.type_id) return kind.firmwareTypes[0] ?? 0;
  return subsection.heavy_weapons ? typeIdOf(maker) : 0;
}

function importFirmware(walk: Walk, kind: Kind, maker: Section, id: number): void {
  const section = firstMember(maker, 'Firmware', 'firmware');
  if (!section || !id) return;
  const { manufacturer = '' } = walk.labels;
  const type = openType(walk.catalogue, { id, name: 'Firmware', category: kind.category, manufacturer });
  if (id === repkit || id === heavyWeapon || id === grenade) type.manufacturer = 'Universal';
  fileFirmware(walk, id, section, `${kind.name}.${manufacturer}`);
}

const USUAL_MEMBERS = ['Firmware', 'firmware', 'part_types', 'Rarities', 'type_id'];

/** Firmware may also stand in any further member of a maker that carries a shared type. */
function importKeyedFirmware(walk: Walk, kind: Kind, maker: Section): void {
  for (const [key, member] of sectionsOf(maker)) {
    const typeId = kind.firmwareTypes.find((type) => type === member.type_id);
    const section = fieldsOf(fieldsOf(member.part_types).Firmware);
    if (!typeId || USUAL_MEMBERS.includes(key) || !Array.isArray(section.parts)) continue;
    fileFirmware(walk, typeId, section, `${kind.name}.${key}`);
  }
}

function fileFirmware({ catalogue, labels }: Walk, typeId: number, section: unknown, above: string): void {
  const row = { typeId, labels, partType: 'Firmware', path: `${above}.Firmware`, test: 'firmware' } as const;
  extractSectionParts(catalogue, collectSectionParts(section), row, section);
}
