import type { MissionManifest } from '../../gamedata/manifests/manifest_missions';
import { copyYaml, isRecord, type YamlRecord } from '../../yaml/yaml_document';
import { ensureRecord, listAt, recordAt, setAt, textAt } from '../../yaml/yaml_paths';
import { SET_PREFIX } from './set_keys';

/** Where a save keeps its mission sets. */
export const LOCAL_SETS = ['missions', 'local_sets'];

/** Mission sets as a finished game writes them, by their keys. */
export type MissionTemplates = Readonly<YamlRecord>;

/** What missions are completed from. */
export interface MissionSources {
  /** With a stub for each set that only the game data know; null when there is no set at all. */
  readonly templates: MissionTemplates | null;
  readonly manifest: MissionManifest | null;
}

/** Whether a status is one of the game's several words for "done". */
export const isCompleted = (status = '') => /completed/i.test(status);

/** The keys of the templates that are mission sets. */
export function templateMissionsetKeys(templates: MissionTemplates | null): string[] {
  return Object.keys(templates ?? {}).filter((key) => key.startsWith(SET_PREFIX));
}

/** The sets that were made from the game data. They know nothing of a mission but its name. */
const stubs = new WeakSet<object>();

/** The templates, and a completed set without objectives for each one that only the game data know. */
export function augmentMissionTemplatesWithRavorStubs(
  templates: MissionTemplates | null,
  manifest: MissionManifest | null,
): MissionTemplates | null {
  const all = { ...templates };
  for (const [key, set] of Object.entries(manifest ?? {})) {
    const missions = Object.keys(set.missions).map((name) => [name, { status: 'completed' }]);
    if (!key.startsWith(SET_PREFIX) || !missions.length || all[key]) continue;
    const stub = { status: 'completed', missions: Object.fromEntries(missions) };
    stubs.add(stub);
    all[key] = stub;
  }
  return templateMissionsetKeys(all).length ? all : null;
}

/**
 * Each of these templates takes the place of the save's set whole. A stub spares the missions that the player has
 * completed: it would only take their end states away.
 */
export function mergeMissionsetsByKeyList(
  save: YamlRecord,
  keys: readonly string[],
  templates: MissionTemplates | null,
): void {
  for (const key of keys) {
    const set = recordAt(templates, [key]);
    if (!set) continue;
    const missions = [...LOCAL_SETS, key, 'missions'];
    const own = stubs.has(set) ? recordAt(save, missions) : undefined;
    setAt(save, [...LOCAL_SETS, key], copyYaml(set));
    for (const [name, mission] of Object.entries(own ?? {}))
      if (isCompleted(textAt(mission, ['status']))) setAt(save, [...missions, name], mission);
  }
}

/** Merges the templates whose keys begin so, and answers those keys. */
export function mergeMissionsetsWithPrefix(
  save: YamlRecord,
  prefix: string,
  templates: MissionTemplates | null,
): string[] {
  const keys = templateMissionsetKeys(templates).filter((key) => key.startsWith(prefix));
  mergeMissionsetsByKeyList(save, keys, templates);
  return keys;
}

/** Gives every completed mission of the save the end states that the game remembers of it. */
export function applyRavorRememberedFinalsToLocalSets(
  save: YamlRecord,
  manifest: MissionManifest | null,
): void {
  for (const [setKey, { missions }] of Object.entries(manifest ?? {})) {
    for (const [key, { rememberedFinals = {} }] of Object.entries(missions)) {
      const mission = recordAt(save, [...LOCAL_SETS, setKey, 'missions', key]);
      if (!mission || !Object.keys(rememberedFinals).length) continue;
      if (!isCompleted(textAt(mission, ['status']))) continue;
      if (!isRecord(mission.final)) mission.final = {};
      for (const [name, value] of Object.entries(rememberedFinals)) setAt(mission, ['final', name], value);
      mission.ui_flags = 1;
    }
  }
}

const COWBELL_OPENWORLD = ['stats', 'cowbell_openworld'];
const COWBELL_SPEAKEASY_PORTAL_STATS = {
  speakeasyportal_1: 1,
  speakeasyportal_4: 1,
  speakeasyportal_5: 1,
  speakeasyportal_6: 1,
};
const COWBELL_SPEAKEASY_DOOR_STATS = { speakeasydoor_1: 1, speakeasydoor_2: 1, speakeasydoor_3: 1 };
const COWBELL_SEEN_REGION_SPEAKEASY = 'Cowbell_Speakeasy';
const SEEN_REGIONS = ['gbx_discovery_pc', 'pins_state', 'metrics', 'hasseenregionlist'];

/** Whether sets with these keys go together with Cowbell's open world. */
export const mergedSetKeysTouchCowbellOpenworld = (keys: readonly string[]) =>
  keys.some((key) => /cowbell|banjo/i.test(key));

/** Opens the portals and doors that Cowbell's missions open. */
export function applyCowbellSpeakeasyPortalOpenworldStats(save: YamlRecord): void {
  const below = (...path: string[]) => ensureRecord(save, [...COWBELL_OPENWORLD, ...path]);
  Object.assign(below('cowbell_activities', 'speakeasyportals'), COWBELL_SPEAKEASY_PORTAL_STATS);
  Object.assign(below('cowbell_misc', 'speakeasydoors'), COWBELL_SPEAKEASY_DOOR_STATS);
  setAt(save, ['stats', 'regions', 'cowbell_speakeasy', 'discovered'], 1);
  const seen = listAt(save, SEEN_REGIONS) ?? [];
  if (!seen.includes(COWBELL_SEEN_REGION_SPEAKEASY)) seen.push(COWBELL_SEEN_REGION_SPEAKEASY);
  setAt(save, SEEN_REGIONS, seen);
}
