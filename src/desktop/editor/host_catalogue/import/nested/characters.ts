/*
 * Files the shared perks and firmware, the class mod parts and the skills found under an export's
 * characters. For each character the substat sections come first, then the walk through the part
 * types, then the skills. Skills are filed last, and filePart lets them take over keys that
 * earlier parts held. Each skill gives one record of its own, from which the records of its tiers
 * are copied.
 */
import { fieldsOf } from '../../../../../shared/loose_data';
import { leadingInt } from '../../../../../shared/text';
import { isRecord } from '../../../gamedata/merge/tables';
import type { ClassicCatalogue, ClassicPartRecord, Section } from '../../catalogue';
import { firstText } from '../../records';
import { characterName } from '../../type_ids';
import { filePart, firstMember, membersOf, numberKeys, openType, sectionsOf } from '../filing';
import { extractFromPartTypes } from './part_type_walk';
import { partsOf } from './register';
import { holdsSubstats, importCharacterSubstats } from './substats';

const SUBSTAT_KINDS = ['Perk', 'Firmware'];

/** The four places in a character's class mods where the shared perks and firmware may stand. */
export function substatSectionsOf(classMods: unknown) {
  const holders = [
    { holder: firstMember(classMods, 'Substats', 'substats'), above: 'Substats.' },
    { holder: classMods, above: '' },
  ];
  // Sections under Substats come before those directly in the class mods, and Perk before Firmware
  // in both. A place that holds nothing still yields an entry, with an undefined section.
  return holders.flatMap(({ holder, above }) =>
    SUBSTAT_KINDS.map((partType) => {
      const section = firstMember(holder, partType, partType.toLowerCase());
      return { section, partType, path: above + partType };
    }),
  );
}

/** Files the class mods of every character: shared parts, own parts, skills. */
export function importCharacters(catalogue: ClassicCatalogue, data: Section): void {
  for (const [key, character] of sectionsOf(data.characters)) {
    if (character.class_mods) importClassMods(catalogue, key, fieldsOf(character.class_mods));
    else if (SUBSTAT_KINDS.includes(key)) importSubstatHolder(catalogue, key, character);
  }
}

function importClassMods(catalogue: ClassicCatalogue, context: string, classMods: Section): void {
  for (const { section, partType, path } of substatSectionsOf(classMods)) {
    // A path equal to the part type means that the section stands directly in the class mods. Its
    // parts get no code keys, while those under Substats get both.
    const codes = path === partType ? [] : (['spawnCode', 'string'] as const);
    importCharacterSubstats(catalogue, section, { partType, path, context, codes });
  }
  extractFromPartTypes(catalogue, classMods.part_types || classMods, context);
  // The skills may stand beside the part types, among them, or there under another name containing
  // "skill", such as SkillTree. The first match wins.
  const skills =
    firstMember(classMods, 'Skills', 'skills') ??
    firstMember(classMods.part_types, 'Skills', 'skills') ??
    membersOf(classMods.part_types).find(([key]) => /skill/i.test(key))?.[1];
  importSkills(catalogue, context, fieldsOf(skills));
}

/** Some exports list the shared parts as if "Perk" and "Firmware" were characters. */
function importSubstatHolder(catalogue: ClassicCatalogue, partType: string, holder: Section): void {
  importCharacterSubstats(catalogue, holder, { partType, path: partType, codes: ['spawnCode'] });
  extractFromPartTypes(catalogue, holder.part_types, partType);
  for (const [key, section] of sectionsOf(holder)) {
    // The part types were handed to the walk just above and must not be read again as a plain
    // section.
    if (key === 'part_types' || !holdsSubstats(section)) continue;
    importCharacterSubstats(catalogue, section, { partType, path: `${partType}.${key}` });
  }
}

/** A skill is filed under its name, and each of its tiers under the number that item codes carry. */
function importSkills(catalogue: ClassicCatalogue, character: string, section: Section): void {
  const typeId = leadingInt(section.type_id);
  if (!typeId) return;
  const owner = characterName(character);
  const names = { name: `${owner} Class Mod`, manufacturer: owner, context: owner };
  // openType keeps the names of a type that is already there, so they are written over it here.
  // Its category stays.
  Object.assign(openType(catalogue, { id: typeId, category: 'Class Mod', ...names }), names);
  for (const entry of partsOf(section).filter(isRecord)) {
    const skill = skillRecord(entry, typeId, character);
    const skillIds = fieldsOf(entry.skill_ids) as ClassicPartRecord['skillIds'];
    filePart(catalogue, { ...skill, skillIds }, [skill.fullId, skill.id]);
    // With tier_1 at id 27, a dlc entry and an empty tier_2, only 255:27 is filed.
    for (const [key, tier] of sectionsOf(skillIds)) {
      if (key === 'dlc' || !tier.id) continue;
      // Copied from the skill without skillIds, so a tier does not carry the table of its
      // siblings.
      const record = tierRecord(skill, key, tier);
      filePart(catalogue, record, [record.id, record.fullId, ...numberKeys(record.id)]);
    }
  }
}

function skillRecord(skill: Section, typeId: number, character: string): ClassicPartRecord {
  const id = firstText(skill.skill_name, skill.id);
  const skillName = firstText(skill.skill_name);
  const description = firstText(skill.description);
  const colors = firstText(skill.colors);
  const treeName = firstText(skill.tree_name);
  return {
    id,
    fullId: `${typeId}:${id}`,
    typeId,
    name: firstText(skill.name, skillName, 'Unknown Skill'),
    spawnCode: firstText(skill.branch),
    stats: description,
    effects: colors,
    partType: 'Skill',
    category: 'Class Mod',
    context: character,
    manufacturer: character,
    weaponType: treeName,
    legendaryName: '',
    rarity: '',
    perkName: skillName,
    string: skillName,
    skillName,
    type: 'skill',
    treeName,
    description,
    limiter: firstText(skill.limiter),
    colors,
  };
}

function tierRecord(skill: ClassicPartRecord, key: string, tier: Section): ClassicPartRecord {
  const branch = firstText(tier.branch);
  // For "tier_1" of Focus the name becomes "Focus (Tier 1)" and the rarity "1", while tier keeps
  // the key as it stands.
  return {
    ...skill,
    id: String(tier.id),
    fullId: `${skill.typeId}:${tier.id}`,
    name: `${skill.name} (${key.replace('tier_', 'Tier ')})`,
    spawnCode: branch,
    branch,
    rarity: key.replace('tier_', ''),
    tier: key,
  };
}
