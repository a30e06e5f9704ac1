import { isRecord, type YamlRecord } from '../../../yaml/yaml_document';
import { ensureList, ensureRecord, setAt, valueAt } from '../../../yaml/yaml_paths';
import type { CharacterSaveData } from '../save_document';
import { raise } from './counters';

const GRAPHS = ['progression', 'graphs'];

/** The save's progress graphs, one for each tree in which points are spent. */
export const graphsOf = (save: CharacterSaveData) => ensureList(save, GRAPHS);

/** The save's points to spend, by their kind. */
export const pointPoolsOf = (save: CharacterSaveData) => ensureRecord(save, ['progression', 'point_pools']);

/** A test for the graph of this name. */
export const isGraph = (name: string) => (graph: unknown) => valueAt(graph, ['name']) === name;

/** Has at least so many points spent in a graph's nodes. Those that only the save knows stay. */
export function spendInGraph(
  graph: YamlRecord,
  nodes: readonly { name: string; points_spent: number }[],
): void {
  const own = ensureList(graph, ['nodes']);
  for (const { name, points_spent } of nodes) {
    const node = own.filter(isRecord).find((each) => each.name === name);
    if (node) raise(node, { points_spent });
    else own.push({ name, points_spent });
  }
}

/** Removes every graph of this name. */
export function removeGraphs(save: CharacterSaveData, name: string): void {
  setAt(
    save,
    GRAPHS,
    graphsOf(save).filter((graph) => !isGraph(name)(graph)),
  );
}
