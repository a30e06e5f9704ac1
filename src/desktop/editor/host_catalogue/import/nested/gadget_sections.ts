/** The sections of shared parts that stand beside the makers of enhancements and of shields. */
import { fieldsOf, listOf } from '../../../../../shared/loose_data';
import type { ClassicCatalogue, Section } from '../../catalogue';
import { SHARED_TYPE } from '../../type_ids';
import { firstMember, openType, sectionsOf, sharedType } from '../filing';
import { collectSectionParts, extractSectionParts, type SectionRow } from './shared_sections';

/** A section by the ways in which exports spell it. The first is its part type. */
interface NamedSection extends Omit<SectionRow, 'partType'> {
  keys: readonly [string, ...string[]];
  /** What the section calls its type, if nothing has named it before. */
  typeName?: string;
  collect?: (section: unknown) => readonly unknown[];
}

function importSection(catalogue: ClassicCatalogue, subsection: Section, named: NamedSection): void {
  const { keys, typeId, typeName, labels, collect = collectSectionParts } = named;
  const section = firstMember(subsection, ...keys);
  if (!section) return;
  if (typeName) openType(catalogue, sharedType(typeId, typeName, labels.category ?? ''));
  extractSectionParts(catalogue, collect(section), { ...named, partType: keys[0] }, section);
}

const STATS_KEYS = ['Stats', 'stats'] as const;
const FIRMWARE_KEYS = ['Firmware', 'firmware'] as const;
export const MAIN_BODY_KEYS: NamedSection['keys'] = ['Main Body', 'main body', 'MainBody'];

const ofEnhancements = (owner: string) => ({
  typeId: SHARED_TYPE.enhancement,
  labels: { category: 'Enhancement', context: owner, manufacturer: owner, weaponType: 'enhancements' },
});

/** Files the stats, base bodies and firmware that all enhancements share. */
export function extractEnhancementSections(catalogue: ClassicCatalogue, subsection: Section): void {
  const universal = { ...ofEnhancements('Universal'), test: 'standard' } as const;
  importSection(catalogue, subsection, {
    ...universal,
    keys: STATS_KEYS,
    path: 'enhancements.Stats',
    typeName: 'Enhancement Substats',
  });
  importSection(catalogue, subsection, {
    ...universal,
    keys: MAIN_BODY_KEYS,
    path: 'enhancements.Main Body',
  });
  for (const [key, member] of sectionsOf(subsection)) {
    const isRead = [...STATS_KEYS, ...MAIN_BODY_KEYS].includes(key);
    if (!isRead && member.type_id === SHARED_TYPE.enhancement) importMarkedMember(catalogue, key, member);
  }
  importSection(catalogue, subsection, {
    typeId: SHARED_TYPE.enhancement,
    labels: { category: 'Enhancement' },
    test: 'firmware',
    keys: FIRMWARE_KEYS,
    path: 'gadgets.enhancements.Firmware',
  });
}

/** Of a member that carries the shared type only base bodies and firmware are read, "Main Body" first. */
function importMarkedMember(catalogue: ClassicCatalogue, owner: string, member: Section): void {
  const sections = fieldsOf(member.part_types);
  for (const key of new Set(['Main Body', ...Object.keys(sections)])) {
    const { parts } = fieldsOf(sections[key]);
    const isFirmware = FIRMWARE_KEYS.some((spelling) => spelling === key);
    if (!Array.isArray(parts) || !(isFirmware || MAIN_BODY_KEYS.includes(key))) continue;
    const row = isFirmware
      ? ({ partType: 'Firmware', test: 'firmware', path: `enhancements.${owner}.Firmware` } as const)
      : ({ partType: 'Main Body', test: 'numbered', path: `enhancements.${owner}.${key}` } as const);
    extractSectionParts(catalogue, parts, { ...ofEnhancements(owner), ...row }, sections[key]);
  }
}

const { shield, armorShield, energyShield } = SHARED_TYPE;

const SHIELD_SECTIONS: readonly Omit<NamedSection, 'path' | 'labels'>[] = [
  { keys: ['Perk', 'perk'], typeId: shield, test: 'standard', typeName: 'Shield Perks' },
  { keys: FIRMWARE_KEYS, typeId: shield, test: 'firmware', typeName: 'Shield Firmware' },
  { keys: ['Resistance', 'resistance'], typeId: shield, collect: listOf, withoutStringKey: false },
  {
    keys: ['Armor Shield', 'armor shield', 'armorShield'],
    typeId: armorShield,
    test: 'standard',
    typeName: 'Armor Shield',
  },
  {
    keys: ['Energy Shield', 'energy shield', 'energyShield'],
    typeId: energyShield,
    test: 'standard',
    typeName: 'Energy Shield',
  },
];

/** Files the parts that fit any shield. */
export function extractShieldSections(catalogue: ClassicCatalogue, subsection: Section): void {
  const usual = { labels: { category: 'Shield' }, keepBareId: true, withoutStringKey: true };
  for (const named of SHIELD_SECTIONS) {
    importSection(catalogue, subsection, { ...usual, ...named, path: `gadgets.shields.${named.keys[0]}` });
  }
}
