/** The counters below a save's `stats`, and where the game data's names for them lead. Counters are only ever raised. */
import { isRecord, type YamlRecord } from '../../../yaml/yaml_document';
import { ensureRecord, numberAt, recordAt, setAt, valueAt } from '../../../yaml/yaml_paths';
import type { CharacterSaveData } from '../save_document';

/** Targets by counter; a record stands for a group of counters. */
export interface Counters {
  readonly [name: string]: number | Counters;
}

/** The same target for each of these counters. */
export const allAt = (target: number, names: readonly string[]): Record<string, number> =>
  Object.fromEntries(names.map((name) => [name, target]));

/**
 * Raises numbers of a record to their targets. Higher ones, what is no number and all others stay. A group is passed over
 * where the save holds a value in its place.
 */
export function raise(stored: YamlRecord, targets: Counters): void {
  for (const [name, target] of Object.entries(targets)) {
    if (typeof target !== 'number') {
      if (!stored[name] || isRecord(stored[name])) raise(ensureRecord(stored, [name]), target);
    } else if (stored[name] === undefined || target > Number(stored[name])) stored[name] = target;
  }
}

/** Raises the counters of one group of stats. */
export function updateStatsCounters(
  save: CharacterSaveData,
  counters: Counters,
  category = 'challenge',
): void {
  raise(ensureRecord(save, ['stats', category]), counters);
}

/** The record at a path; whatever else stands there or on the way is replaced. */
function forceRecord(root: YamlRecord, path: readonly string[]): YamlRecord {
  return path.reduce((node, name) => {
    if (!recordAt(node, [name])) setAt(node, [name], {});
    return recordAt(node, [name])!;
  }, root);
}

/** Raises the counter at a path. What is no number is replaced. */
function setDeepStatPathParts(stats: YamlRecord, path: readonly string[], value: number): void {
  const group = forceRecord(stats, path.slice(0, -1));
  const stored = numberAt(group, path.slice(-1));
  if (stored === undefined || stored < value) setAt(group, path.slice(-1), value);
}

const BASE_MISC = ['openworld', 'misc'];

/** Where a save keeps the open world's miscellaneous counters: in the Cowbell add-on's node, once it has one. */
function miscPath(stats: YamlRecord): readonly string[] {
  const key = ['OpenWorld', 'openworld'].find((name) => recordAt(stats, ['cowbell_openworld', name]));
  return key ? ['cowbell_openworld', key, 'Misc'] : BASE_MISC;
}

/** Raises a counter by its name in the game data, such as `Stats.OpenWorld.Misc.tipjar`. */
export function setDeepStatOnStatsRoot(stats: YamlRecord, stat: string, value: number): void {
  const path = stat
    .trim()
    .replace(/^stats\./i, '')
    .split('.')
    .filter(Boolean);
  const isMisc = path.length > 2 && BASE_MISC.every((name, at) => path[at]!.toLowerCase() === name);
  if (!isMisc) {
    if (path.length) setDeepStatPathParts(stats, path, value);
    return;
  }
  const home = miscPath(stats);
  const names = path.slice(2);
  // What the base game has counted moves along.
  const counted = numberAt(stats, [...BASE_MISC, ...names]) ?? 0;
  setDeepStatPathParts(stats, [...home, ...names], Math.max(value, counted));
  if (home !== BASE_MISC) stripOpenworldMiscLeaves(stats, names);
}

function stripOpenworldMiscLeaves(stats: YamlRecord, names: readonly string[]): void {
  const misc = recordAt(stats, BASE_MISC);
  if (!misc) return;
  for (const name of names) delete misc[name];
  if (!Object.keys(misc).length) delete recordAt(stats, ['openworld'])!.misc;
}

/** The game knows no `stats.OpenWorld`. Its miscellaneous counters go where they belong, and the rest goes away. */
export function pruneErroneousStatsOpenWorld(stats: YamlRecord): void {
  if (stats.OpenWorld === undefined || stats.OpenWorld === null) return;
  const stray = valueAt(stats, ['OpenWorld', 'Misc']) || valueAt(stats, ['OpenWorld', 'misc']);
  if (stray && typeof stray === 'object') {
    const misc = forceRecord(stats, miscPath(stats));
    for (const [name, value] of Object.entries(stray))
      if (Number.isFinite(value)) setDeepStatPathParts(misc, [name], value);
  }
  delete stats.OpenWorld;
}
