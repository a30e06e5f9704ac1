import { type Skill, skillsOf } from './class_mods';
import { CLASS_MODS, type ClassMod } from './item_types';
import type { Definition } from './parts';
import { type Rows, translated } from './table';
import { argument } from './texts';

const FIRST = 'Ashen Borrowed Clever Distant Electric Gentle Hollow Idle Lucky Quiet Restless Sudden'.split(
  ' ',
);
const SECOND =
  'Anchor Bargain Compass Dagger Ember Falcon Harvest Lantern Mirror Parade Riddle Thunder'.split(' ');

const skillName = (character: number, at: number) =>
  `${FIRST[(at + character) % FIRST.length]} ${SECOND[(at * 5 + character) % SECOND.length]}`;

const tooltipKey = ({ graph, node }: Skill) => `tooltip_${graph}_${node.toLowerCase()}`;

/** The skill trees of some characters: where each skill stands, its tooltip and its icon. */
export function skillTrees(characters: readonly ClassMod[]): Rows {
  return Object.fromEntries(
    characters.map((character) => {
      const skills = skillsOf(character);
      const segments = [...new Set(skills.map(({ graph }) => graph))].map((graph) => ({
        progressgraph: `progress_graph'${graph}'`,
        tiers: [{ nodes: skills.filter((skill) => skill.graph === graph).map(treeNode) }],
      }));
      return [character.trees, { skilltrees: [{ segments }] }];
    }),
  );
}

const treeNode = (skill: Skill): Definition => ({
  name: skill.node,
  tooltip: `uitooltipdata'${tooltipKey(skill)}'`,
  icon: `Asset'/Game/UI/uiresources/skill_icons/passives/${skill.chain}.${skill.chain}'`,
});

/** What the tooltips of the skills say. */
export function skillTooltips(characters: readonly ClassMod[]): Rows {
  return Object.fromEntries(
    characters.flatMap((character) =>
      skillsOf(character).map((skill, at): [string, Definition] => {
        const name = skillName(CLASS_MODS.indexOf(character), at);
        return [
          tooltipKey(skill),
          {
            header: translated(name),
            body: translated(`${name} grows stronger, faster, and louder with every point.`),
            stats: [
              {
                structtype: 'AttributeDisplayValue',
                formattext: translated('Skill damage: {0}'),
                argsmap: { pairs: [{ key: '0', value: argument('Att_Skill_Damage', { percentage: true }) }] },
              },
              { structtype: 'StringDisplayValue', formattext: translated('Lasts 8 seconds.') },
            ],
          },
        ];
      }),
    ),
  );
}

/** The graphs behind the trees. The last skill of each is shown a second time, by a node without a tooltip. */
export function skillGraphs(characters: readonly ClassMod[]): Rows {
  const skills = characters.flatMap(skillsOf);
  return Object.fromEntries(
    [...new Set(skills.map(({ graph }) => graph))].map((graph) => {
      const nodes = skills.filter((skill) => skill.graph === graph);
      const keys = [...nodes.map(({ node }) => node), 'Capstone'];
      const pairs = keys.map((key, at) => {
        const { chain } = nodes[Math.min(at, nodes.length - 1)]!;
        return [`node_${at}`, { key, value: { itemdata: { skill: `skill'${chain}'` } } }];
      });
      return [graph, { progress_graph: graph, nodes: { pairs: Object.fromEntries(pairs) } }];
    }),
  );
}
