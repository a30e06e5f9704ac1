/*
 * Turns the weapon sections of an export into catalogue types and part records. The sections are
 * flattened into pairs of maker and weapon type; each pair with a type number opens its type, and
 * a recursive walk then hands every nested list to the register functions with the same labels.
 * The Daedalus ammunition is a separate step that reads nothing from the export and files a fixed
 * table under a type of its own.
 */
import { fieldsOf } from '../../../../../shared/loose_data';
import { leadingInt } from '../../../../../shared/text';
import { isRecord } from '../../../gamedata/merge/tables';
import type { Section } from '../../catalogue';
import { extractPartInfo } from '../../records';
import { filePart, type ImportRun, membersOf, openType, sectionsOf } from '../filing';
import { below, isRarityKey, registerParts, registerSections, type Walk } from './register';

/** The weapon types of an export, each with its maker. */
export function weaponTypesOf(data: Section) {
  return sectionsOf(fieldsOf(data.weapons).manufacturers).flatMap(([manufacturer, { weapon_types }]) =>
    sectionsOf(weapon_types).map(([name, section]) => ({ manufacturer, name, section })),
  );
}

/** Files the weapon types with their rarities and parts. */
export function importWeapons(run: ImportRun, data: Section): void {
  for (const { manufacturer, name, section } of weaponTypesOf(data)) {
    const typeId = leadingInt(section.type_id);
    // Without a usable number there is no type to file under, so the weapon type is passed over
    // with all its parts.
    if (!typeId) continue;
    const type = openType(run, { id: typeId, name, category: 'Weapon', manufacturer });
    // A type that was opened earlier without a maker takes both maker and name from here; one that
    // has a maker keeps its name.
    if (manufacturer && !type.manufacturer) Object.assign(type, { manufacturer, name });
    const labels = { category: 'Weapon', context: name, manufacturer, weaponType: name };
    const walk = { catalogue: run, typeId, labels };
    registerSections(walk, section.Rarities);
    walkSections(walk, section.part_types, '');
  }
}

/** Exports nest their lists in many ways. Every way is tried, so some lists are filed more than once. */
function walkSections(walk: Walk, map: unknown, above: string): void {
  for (const [key, value] of membersOf(map)) {
    const section = fieldsOf(value);
    const path = below(above, key);
    registerParts(walk, section, key, { path });
    // Under a rarity key the parts may sit in each child, in a `Rarity` member or in the section
    // itself, so all three are tried.
    if (isRarityKey(key)) {
      for (const [rarity, child] of childrenOf(value)) registerParts(walk, child, rarity);
      registerParts(walk, section.Rarity, 'Rarity');
      registerParts(walk, section, key);
    }
    // This walk goes through all members of a container, so its `Rarities` and `part_types` are
    // reached here as ordinary keys and again by the calls below.
    if (isContainer(section)) walkSections(walk, section, path);
    registerSections(walk, section.Rarities);
    walkSections(walk, section.part_types, path);
  }
}

/**
 * These two members are left out so that a section holding nothing else does not pass for a group.
 */
const childrenOf = (section: unknown) =>
  membersOf(section).filter(([key]) => key !== 'dlc' && key !== 'count');

/** Whether a section only groups other sections. */
function isContainer(section: Section): boolean {
  // A child like `{ count: 3 }` holds nothing, while `{ parts: [] }` does, since its `parts` key
  // counts. The section itself must have no `parts`, not even an empty list.
  const holdsAny = (child: unknown) => (isRecord(child) ? childrenOf(child) : membersOf(child)).length > 0;
  return !section.parts && childrenOf(section).some(([, child]) => holdsAny(child));
}

const AMMO_TYPE = 23;

const daedalusAmmoParts = [
  ['23:62', 'Daedalus SMG Ammo', 'BOR_SR.part_secondary_ammo_smg'],
  ['23:63', 'Daedalus Shotgun Ammo', 'BOR_SR.part_secondary_ammo_sg'],
  ['23:64', 'Daedalus AR Ammo', 'BOR_SR.part_secondary_ammo_ar'],
  ['23:65', 'Daedalus Pistol Ammo', 'BOR_SR.part_secondary_ammo_ps'],
];

/** Adds the second kinds of ammunition, which no export lists. */
export function addDaedalusAmmo(run: ImportRun): void {
  const ofDaedalus = { category: 'Weapon', manufacturer: 'Daedalus' };
  openType(run, { id: AMMO_TYPE, name: 'Daedalus Ammo', context: null, ...ofDaedalus });
  const labels = { partType: 'Daedalus Ammo', context: 'Daedalus', weaponType: 'weapon', ...ofDaedalus };
  for (const [id, name, spawn_code] of daedalusAmmoParts) {
    // The assertion holds because each row of the table has an id, and extraction gives null only
    // without one.
    const record = extractPartInfo({ id, name, stats: name, spawn_code }, AMMO_TYPE, labels)!;
    filePart(run, { ...record, path: 'weapon.daedalus_ammo' });
  }
  run.log.info(`  ✓ Added ${daedalusAmmoParts.length} Daedalus ammo parts (typeId 23)`);
}
