/** The map of a character: fog, discovered places and safehouses, each with its reset. */
import { ensureList, ensureRecord, setAt, valueAt } from '../../../yaml/yaml_paths';
import { LOCAL_SETS, mergeMissionsetsByKeyList } from '../../missions/merges';
import { done } from '../outcomes';
import { DISCOVERY_COUNTERS } from '../progress/achievements';
import { updateStatsCounters } from '../progress/counters';
import { updateSDUPoints } from '../progress/storage';
import type { CharacterSaveData, SaveEdit } from '../save_document';
import { FOG_LEVELS, readDiscoveryBlob, revealedFogRow, writeDiscoveryBlob } from './map_formats';
import { completedSafehouseSets, SAFEHOUSE_MARKERS, SEEN_REGIONS, SEEN_WORLDS } from './world_tables';

const FOG = ['gbx_discovery_pc', 'foddatas'];
const WORLDS = ['gbx_discovery_pc', 'metrics', 'hasseenworldlist'];
const REGIONS = ['gbx_discovery_pc', 'metrics', 'hasseenregionlist'];
const MARKERS = ['gbx_discovery_pg', 'dlblob'];
const ACHIEVEMENTS = ['stats', 'achievements'];

function addMissing(list: unknown[], names: readonly string[]): unknown[] {
  list.push(...names.filter((name) => !list.includes(name)));
  return list;
}

function changeMarkers(save: CharacterSaveData, change: (markers: string[]) => Iterable<string>): void {
  const blob = valueAt(save, MARKERS) || '';
  if (typeof blob !== 'string') throw new Error(`"${MARKERS.join('.')}" holds something unexpected.`);
  setAt(save, MARKERS, writeDiscoveryBlob(change(readDiscoveryBlob(blob))));
}

/** Reveals the base game's maps and marks their worlds and regions as seen. */
export const clearMapFog: SaveEdit = (save) => {
  const rows = ensureList(save, FOG);
  for (const level of FOG_LEVELS) {
    const at = rows.findIndex((row) => valueAt(row, ['levelname']) === level);
    rows[at < 0 ? rows.length : at] = revealedFogRow(level);
  }
  addMissing(ensureList(save, WORLDS), SEEN_WORLDS);
  addMissing(ensureList(save, REGIONS), SEEN_REGIONS).sort((a, b) =>
    String(a).toLowerCase().localeCompare(String(b).toLowerCase()),
  );
  return done('Clearing map fog of war...', '✅ Map fog cleared for all areas!', 'foddatas');
};

/** Brings the fog back on every map, the add-ons' too. */
export const resetMapFog: SaveEdit = (save) => {
  for (const path of [FOG, WORLDS, REGIONS]) setAt(save, path, []);
  return done('Resetting map fog...', '✅ Map fog reset!', 'foddatas', 'gbx_discovery_pc');
};

/** Sets the achievements' counts of discovered places; no marker is added. */
export const discoverAllLocations: SaveEdit = (save) => {
  ensureRecord(save, ['gbx_discovery_pg']);
  updateStatsCounters(save, DISCOVERY_COUNTERS, 'achievements');
  return done(
    'Discovering all locations...',
    '✅ All locations discovered! This counts for the achievements only; no map marker was added.',
    'gbx_discovery_pg',
    'discovery_grasslands',
  );
};

/** Removes these counts and every marker. */
export const resetAllLocations: SaveEdit = (save) => {
  setAt(save, MARKERS, '');
  const achievements = ensureRecord(save, ACHIEVEMENTS);
  for (const name of Object.keys(DISCOVERY_COUNTERS)) delete achievements[name];
  return done('Resetting all locations...', '✅ All locations reset!', 'gbx_discovery_pg', 'dlblob');
};

/** Completes safehouses and silos, with their markers and the storage points that they earn. */
export const completeAllSafehouseMissions: SaveEdit = (save) => {
  const templates = completedSafehouseSets();
  mergeMissionsetsByKeyList(save, Object.keys(templates), { templates, manifest: null });
  changeMarkers(save, (markers) => new Set([...markers, ...SAFEHOUSE_MARKERS]));
  updateSDUPoints(save);
  return done(
    'Completing all safehouse missions...',
    '✅ All safehouse and silo missions completed! Fast travel destinations unlocked!',
    'missionset_zoneactivity_safehouse',
    'missions',
  );
};

/** Removes their missions and markers; the points stay. */
export const resetSafehouses: SaveEdit = (save) => {
  changeMarkers(save, (markers) => markers.filter((marker) => !SAFEHOUSE_MARKERS.includes(marker)));
  const sets = ensureRecord(save, LOCAL_SETS);
  for (const key of Object.keys(sets))
    if (/^missionset_zoneactivity_(safehouse|silo)/.test(key)) delete sets[key];
  return done('Resetting safehouses...', '✅ Safehouses reset!', 'safehouse', 'missionset_zoneactivity');
};
