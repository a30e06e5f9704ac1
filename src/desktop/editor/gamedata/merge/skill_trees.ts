import { textOf } from '../../../../shared/text';
import type { GameDataRecord, Raw, SkillNode } from '../record';
import { remembered } from '../remembered';
import { definitions, isRecord, isText, listOf, member } from './tables';

const CHARACTERS = new Map([
  ['dark_siren_skill_trees', 'Siren'],
  ['exo_skill_trees', 'Rafa'],
  ['gravitar_skill_trees', 'Harlowe'],
  ['paladin_skill_trees', 'Paladin'],
  ['corpohacker_skill_trees', 'Loveless'],
  ['robodealer_skill_trees', 'Robodealer'],
]);

/** The key of a skill node: its graph and its name, however the reference is written. */
function normalizeSkilltreeNodeKey(graphReference: unknown, nodeName: unknown): string {
  const graph = textOf(graphReference).replace(/^progress_graph'(.*)'$/i, '$1');
  return `${graph.toLowerCase()}|${textOf(nodeName).toLowerCase()}`;
}

/** Adds a file's skill nodes; later files replace what they name. */
export function mergeSkillNodes(nodes: Map<string, SkillNode>, file: unknown): void {
  for (const [tree, { skilltrees }] of definitions(file, 'skilltrees_data')) {
    const character = CHARACTERS.get(tree) ?? tree;
    for (const segment of listOf(skilltrees).flatMap((part) => listOf(member(part, 'segments')))) {
      for (const node of listOf(member(segment, 'tiers')).flatMap((tier) => listOf(member(tier, 'nodes')))) {
        if (!isRecord(node) || !node.name || !(isText(node.tooltip) || isText(node.icon))) continue;
        const key = normalizeSkilltreeNodeKey(member(segment, 'progressgraph'), node.name);
        nodes.set(key, {
          ...nodes.get(key),
          ...(character && { character }),
          ...(isText(node.tooltip) && { tooltipRef: node.tooltip }),
          ...(isText(node.icon) && { iconAsset: node.icon }),
        });
      }
    }
  }
}

type GraphNodes = Map<string, Raw>;

/** Skill node → the other nodes of its graph that show the same skill. Files come in merge order. */
export function collectSkilltreeNodeAliases(files: Iterable<unknown>): Map<string, string[]> {
  const graphs = new Map<string, GraphNodes>();
  for (const file of files) {
    for (const [name, definition] of definitions(file, 'progress_graph')) {
      const pairs = member(definition.nodes, 'pairs');
      if (!isRecord(pairs)) continue;
      const nodes = remembered(graphs, normalizeSkilltreeNodeKey(name, ''), (): GraphNodes => new Map());
      for (const [position, node] of Object.entries(pairs)) {
        if (isRecord(node)) nodes.set(position, overlaid(nodes.get(position), node));
        else nodes.delete(position);
      }
    }
  }
  const aliases = new Map<string, string[]>();
  for (const [graph, nodes] of graphs) {
    for (const keys of nodesBySkill(graph, nodes).values()) {
      if (keys.length < 2) continue;
      for (const key of keys)
        aliases.set(
          key,
          keys.filter((other) => other !== key),
        );
    }
  }
  return aliases;
}

/** A node as a later file changes it: member by member, also within its value and item data. */
function overlaid(earlier: Raw | undefined, later: Raw): Raw {
  if (!earlier) return later;
  const node: Record<string, unknown> = { ...earlier, ...later };
  if (isRecord(earlier.value) && isRecord(later.value)) {
    const value: Record<string, unknown> = { ...earlier.value, ...later.value };
    if (isRecord(earlier.value.itemdata) && isRecord(later.value.itemdata))
      value.itemdata = { ...earlier.value.itemdata, ...later.value.itemdata };
    node.value = value;
  }
  return node;
}

function nodesBySkill(graph: string, nodes: GraphNodes): Map<string, string[]> {
  const skills = new Map<string, string[]>();
  for (const { key, value } of nodes.values()) {
    const skill = member(member(value, 'itemdata'), 'skill');
    if (typeof key !== 'string' || typeof skill !== 'string') continue;
    const name = textOf(skill).toLowerCase();
    const nodeKey = `${graph}${textOf(key).toLowerCase()}`;
    const same = remembered(skills, name, () => []);
    if (!same.includes(nodeKey)) same.push(nodeKey);
  }
  return skills;
}

/** What is known about a skill node, or about another node that shows the same skill. */
export function getSkilltreeNodeInfo(
  data: Pick<GameDataRecord, 'skilltreesNodeByGraphAndName' | 'skilltreeNodeAliases'>,
  graphReference: unknown,
  nodeName: unknown,
): SkillNode | undefined {
  const key = normalizeSkilltreeNodeKey(graphReference, nodeName);
  for (const known of [key, ...(data.skilltreeNodeAliases.get(key) ?? [])]) {
    const node = data.skilltreesNodeByGraphAndName.get(known);
    if (node) return node;
  }
  return undefined;
}
