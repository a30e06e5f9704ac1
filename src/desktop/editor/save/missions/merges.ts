import type { MissionManifest } from '../../gamedata/manifests/manifest_missions';
import { copyYaml, isRecord, type YamlRecord } from '../../yaml/yaml_document';
import { ensureRecord, listAt, recordAt, setAt, textAt } from '../../yaml/yaml_paths';
import { raise } from '../presets/progress/counters';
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

/** The keys of the templates that are mission sets, of one kind or all. */
export function templateMissionsetKeys(templates: MissionTemplates | null, prefix = SET_PREFIX): string[] {
  return Object.keys(templates ?? {}).filter((key) => key.startsWith(prefix));
}

/** The templates, and a completed set without objectives for each one that only the game data know. */
export function augmentMissionTemplatesWithRavorStubs(
  templates: MissionTemplates | null,
  manifest: MissionManifest | null,
): MissionTemplates | null {
  const all = { ...templates };
  for (const [key, set] of Object.entries(manifest ?? {})) {
    const missions = Object.keys(set.missions).map((name) => [name, { status: 'completed' }]);
    if (!key.startsWith(SET_PREFIX) || !missions.length || all[key]) continue;
    all[key] = { status: 'completed', missions: Object.fromEntries(missions) };
  }
  return templateMissionsetKeys(all).length ? all : null;
}

const isDone = (node: unknown) => isCompleted(textAt(node, ['status']));

/** Whether a mission has come to its end in the game: that leaves end states behind, and nothing under way. */
function hasEnded(mission: unknown): boolean {
  const finals = recordAt(mission, ['final']);
  const objectives = Object.values(recordAt(mission, ['objectives']) ?? {});
  const parts = [...Object.values(finals ?? {}), ...objectives.map((each) => textAt(each, ['status']))];
  return finals !== undefined && !parts.includes('Active');
}

/**
 * Completes mission sets from their templates. What the player has completed stays as the game wrote it, and a mission
 * that the template does not know goes on.
 */
export function mergeMissionsetsByKeyList(
  save: YamlRecord,
  keys: readonly string[],
  { templates, manifest }: MissionSources,
): void {
  for (const key of keys) {
    const template = recordAt(templates, [key]);
    if (!template) continue;
    const known = recordAt(template, ['missions']) ?? {};
    const own = recordAt(save, [...LOCAL_SETS, key]);
    const missions = recordAt(own, ['missions']) ?? {};
    const remembered = manifest?.[key]?.missions ?? {};
    // What is completed but has not ended was completed here, by hand or before the game data were loaded.
    for (const [name, mission] of Object.entries(missions))
      if (!hasEnded(mission)) withEndStates(mission, remembered[name]);
    const open = Object.keys(known).filter((name) => !isDone(missions[name]));
    const kept = Object.entries(missions).filter(([name]) => !open.includes(name));
    const ownStays = isDone(own) || kept.some(([, mission]) => !isDone(mission));
    // Missions that were completed one by one leave their set under way.
    if (own && !open.length && (ownStays || !textAt(own, ['status']))) continue;
    const set = own && ownStays ? own : copyYaml(template);
    for (const [name, mission] of kept) setAt(set, ['missions', name], mission);
    for (const name of open)
      setAt(set, ['missions', name], withEndStates(copyYaml(known[name]), remembered[name]));
    setAt(save, [...LOCAL_SETS, key], set);
  }
}

/** A completed mission with the end states that the game remembers of it. */
function withEndStates(
  mission: unknown,
  { rememberedFinals = {} }: MissionManifest[string]['missions'][string] = {},
): unknown {
  if (!isRecord(mission) || !isDone(mission) || !Object.keys(rememberedFinals).length) return mission;
  if (!isRecord(mission.final)) mission.final = {};
  for (const [name, value] of Object.entries(rememberedFinals)) setAt(mission, ['final', name], value);
  mission.ui_flags ||= 1;
  return mission;
}

/** The counters of the portals and doors that Cowbell's missions open. */
const COWBELL_SPEAKEASY_STATS = {
  cowbell_openworld: {
    cowbell_activities: {
      speakeasyportals: {
        speakeasyportal_1: 1,
        speakeasyportal_4: 1,
        speakeasyportal_5: 1,
        speakeasyportal_6: 1,
      },
    },
    cowbell_misc: { speakeasydoors: { speakeasydoor_1: 1, speakeasydoor_2: 1, speakeasydoor_3: 1 } },
  },
  regions: { cowbell_speakeasy: { discovered: 1 } },
};
const COWBELL_SEEN_REGION_SPEAKEASY = 'Cowbell_Speakeasy';
/** Another list than the one that the map presets fill, which stands in `gbx_discovery_pc.metrics`. */
const SEEN_REGIONS = ['gbx_discovery_pc', 'pins_state', 'metrics', 'hasseenregionlist'];

/** Whether sets with these keys go together with Cowbell's open world. */
export const mergedSetKeysTouchCowbellOpenworld = (keys: readonly string[]) =>
  keys.some((key) => /cowbell|banjo/i.test(key));

/** Opens the portals and doors that Cowbell's missions open. */
export function applyCowbellSpeakeasyPortalOpenworldStats(save: YamlRecord): void {
  raise(ensureRecord(save, ['stats']), COWBELL_SPEAKEASY_STATS);
  const seen = listAt(save, SEEN_REGIONS) ?? [];
  if (!seen.includes(COWBELL_SEEN_REGION_SPEAKEASY)) seen.push(COWBELL_SEEN_REGION_SPEAKEASY);
  setAt(save, SEEN_REGIONS, seen);
}
