/** The storage upgrades (SDU) and the points that pay for them. */
import { fullSduGraph, SDU_GRAPH } from '../../../gamedata/manifests/shared_graphs';
import { isRecord } from '../../../yaml/yaml_document';
import { numberAt, recordAt, textAt, valueAt } from '../../../yaml/yaml_paths';
import { LOCAL_SETS } from '../../missions/merges';
import { done, refused } from '../outcomes';
import type { CharacterSaveData, SaveEdit } from '../save_document';
import { graphsOf, isGraph, pointPoolsOf, removeGraphs, spendInGraph } from './graphs';

const POOL = 'echotokenprogresspoints';
/** The editor's word, and the game's own, which completions leave as it is. */
const FINISHED = /^completed(_postfinished)?$/i;
const ACTIVITIES = ['crawler', 'drillsite', 'mine', 'orderbunker', 'safehouse', 'silo'];
const POINTS_PER_ACTIVITY = 40;

/** The collectibles that earn points, and how many each of them. */
export const COLLECTIBLE_POINTS = {
  propaspeakers: 20,
  capsules: 15,
  evocariums: 15,
  augurshrines: 10,
  caches: 10,
  safes: 10,
  vaultsymbols: 5,
};

const pointsOf = (save: CharacterSaveData) => numberAt(save, ['progression', 'point_pools', POOL]) ?? 0;

function earnedPoints(save: CharacterSaveData): number {
  const completed = ACTIVITIES.flatMap((kind) =>
    Object.values(recordAt(save, [...LOCAL_SETS, `missionset_zoneactivity_${kind}`, 'missions']) ?? {}),
  ).filter((mission) => FINISHED.test(textAt(mission, ['status']) ?? ''));
  let total = completed.length * POINTS_PER_ACTIVITY;
  for (const [kind, points] of Object.entries(COLLECTIBLE_POINTS)) {
    const found = valueAt(save, ['stats', 'openworld', 'collectibles', kind]) ?? {};
    total += points * (typeof found === 'object' ? Object.keys(found).length : 1);
  }
  return total;
}

/** Raises the points to what activities and collectibles have earned; refuses silently when they are there already. */
export const updateSDUPoints: SaveEdit = (save) => {
  const [old, earned] = [pointsOf(save), earnedPoints(save)];
  if (earned <= old) return refused('');
  pointPoolsOf(save)[POOL] = earned;
  return done(
    `Updating SDU points from ${old} to ${earned}...`,
    `✅ SDU points updated from ${old} to ${earned}`,
    POOL,
  );
};

/** Buys every upgrade, with as many points as that takes. */
export const setMaxSDU: SaveEdit = (save) => {
  const graphs = graphsOf(save);
  const graph = fullSduGraph();
  const own = graphs.filter(isRecord).find(isGraph(SDU_GRAPH));
  if (own) spendInGraph(own, graph.nodes);
  else graphs.push(graph);
  const total = graph.nodes.reduce((sum, { points_spent }) => sum + points_spent, 0);
  if (pointsOf(save) < total) pointPoolsOf(save)[POOL] = total;
  return done(
    `Setting all SDU upgrades to max (${total} points)...`,
    `✅ All SDU upgrades set to max (${total} points)`,
    SDU_GRAPH,
  );
};

/** Takes all upgrades and all points away, also those that were earned. */
export const resetSDU: SaveEdit = (save) => {
  removeGraphs(save, SDU_GRAPH);
  pointPoolsOf(save)[POOL] = 0;
  return done('Resetting SDU upgrades...', '✅ SDU upgrades reset!', SDU_GRAPH, POOL);
};
