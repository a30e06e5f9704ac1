import { ensureList, ensureRecord, setAt, valueAt } from '../../../yaml/yaml_paths';
import type { CharacterSaveData } from '../save_document';

const GRAPHS = ['progression', 'graphs'];

/** The save's progress graphs, one for each tree in which points are spent. */
export const graphsOf = (save: CharacterSaveData) => ensureList(save, GRAPHS);

/** The save's points to spend, by their kind. */
export const pointPoolsOf = (save: CharacterSaveData) => ensureRecord(save, ['progression', 'point_pools']);

/** A test for the graph of this name. */
export const isGraph = (name: string) => (graph: unknown) => valueAt(graph, ['name']) === name;

/** Removes every graph of this name. */
export function removeGraphs(save: CharacterSaveData, name: string): void {
  setAt(
    save,
    GRAPHS,
    graphsOf(save).filter((graph) => !isGraph(name)(graph)),
  );
}
