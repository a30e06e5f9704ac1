import { named, passivePoint, statLines } from './effects';
import { statGroup } from './gear';
import type { ClassMod } from './item_types';
import { composition, GRADES, type Part, part, type SlotParts, series } from './parts';
import { CLASS_MOD_UNIQUES } from './uniques';

/** A skill is a chain of five parts, one for each point. */
export interface Skill {
  /** The name of its node in the tree's graph. */
  readonly node: string;
  readonly graph: string;
  readonly chain: string;
}

const TREES = ['blue', 'green', 'red'];
const ROWS = 4;
const COLUMNS = 3;

/** A character's skills: three trees of twelve. */
export function skillsOf({ trees }: ClassMod): Skill[] {
  return TREES.flatMap((colour) =>
    Array.from({ length: ROWS * COLUMNS }, (_, at) => {
      const place = `${Math.floor(at / COLUMNS) + 1}_${(at % COLUMNS) + 1}`;
      return {
        node: `Node_${place}`,
        graph: `${trees.replace(/_skill_trees$/, '')}_${colour}`,
        chain: `${colour}_${place}`,
      };
    }),
  );
}

/** What all class mods share. */
export function genericClassMod(): Record<string, SlotParts> {
  return {
    inv_comp: [
      200,
      ...GRADES.map((name, at) =>
        composition(`comp_${name}`, {
          rules:
            `class_mod_body 1..1, passive_points ${at > 1 ? '1' : '0'}..${at + 2}, stat_group1 1..2, ` +
            `stat_group2 0..${at > 1 ? 1 : 0}, stat_group3 0..${at > 3 ? 1 : 0}, special_passive 0..1, firmware 0..1`,
        }),
      ),
    ],
    stat_group1: [1, ...statGroup('stat_', ['weapon', 'skill', 'melee'])],
    stat_group2: [31, ...statGroup('stat2_', ['weapon', 'skill', 'melee'])],
    stat_group3: [61, ...statGroup('stat3_', ['weapon', 'skill'])],
    special_passive: [
      79,
      ...series('part_special', 'siren_song second_skin long_arm'),
      part('part_special_echo'),
    ],
    firmware: [
      84,
      ...series('part_firmware', 'skillcraft god_killer airstrike bruiser daybreak overclock lifeboat'),
    ],
  };
}

/** The compositions and parts of a character's class mods. */
export function classMod(mod: ClassMod): Record<string, SlotParts> {
  const skills = skillsOf(mod);
  const slugs = CLASS_MOD_UNIQUES.map((name) => name.toLowerCase());
  // The first tag is the same for all classes, the second one only for this.
  const tagsOf = (slug: string) => [`uni_classmod_leg_${slug}`, `${mod.key}_classmod_leg_${slug}`];
  return {
    passive_points: skills.flatMap(skillPoints),
    stat_group1: [181, ...statGroup('stat_', ['pet', 'action', 'kill'])],
    // The tree shows this skill by another node.
    special_passive: [part('part_special_capstone', passivePoint(skills[0]!.graph, 'Capstone'))],
    inv_comp: [
      211,
      ...GRADES.map((name) => composition(`comp_${name}`, { base: `classmod.comp_${name}` })),
      217,
      ...slugs.map((slug) =>
        composition(`comp_05_legendary_${slug}`, {
          base: 'classmod.comp_05_legendary',
          tags: tagsOf(slug).join(' '),
          excludedFromPool: true,
        }),
      ),
    ],
    class_mod_body: [
      ...series('leg_body', '01 02', named(`${mod.key}_base`)),
      ...slugs.map((slug, at) => {
        // A body may bring the first tier of a skill itself.
        const given = skills[at ? 0 : 34]!.chain;
        return part(
          `leg_body_${slug} +${given}_tier_1 ${tagsOf(slug)
            .map((tag) => `?${tag}`)
            .join(' ')}`,
          named(`${mod.key}_base`, `${mod.key}_${slug}`),
          statLines(`${slug}_text`, `${slug}_red`),
        );
      }),
    ],
  };
}

export const CLASS_MOD_SLOTS =
  'inv_comp class_mod_body passive_points stat_group1 stat_group2 stat_group3 special_passive firmware';

function skillPoints({ chain, graph, node }: Skill): Part[] {
  return [1, 2, 3, 4, 5].map((tier) =>
    part(
      `passive_${chain}_tier_${tier} +${chain}_tier_${tier}${tier > 1 ? ` ?${chain}_tier_${tier - 1}` : ''}`,
      passivePoint(graph, node),
    ),
  );
}
