import { textOf } from '../../../../../shared/text';
import type { MissionManifest } from '../../../gamedata/manifests/manifest_missions';
import { listAt, recordAt, valueAt } from '../../../yaml/yaml_paths';
import { type MissionTemplates, templateMissionsetKeys } from '../merges';

/** What is known of a mission apart from any save. */
interface KnownMission {
  readonly title: string;
  readonly objectives: readonly string[];
}

interface KnownSet {
  readonly title: string;
  readonly missions: ReadonlyMap<string, KnownMission>;
  /** The sets that must be completed first. */
  readonly dependencies: readonly string[];
}

/** The game's mission sets by their keys; empty when neither templates nor game data are there. */
export type EditorManifest = ReadonlyMap<string, KnownSet>;

const keysAt = (node: unknown, name: string) => Object.keys(recordAt(node, [name]) ?? {});

const manifestTitleFromNode = (node: unknown) =>
  textOf(valueAt(node, ['title'])) || textOf(valueAt(node, ['display_name']));

/** The templates with the game data's titles and dependencies laid over them. */
export function mergeRavorMissionManifestIntoLegacy(
  templates: MissionTemplates | null,
  game: MissionManifest | null,
): EditorManifest {
  const keys = new Set([...templateMissionsetKeys(templates), ...Object.keys(game ?? {})]);
  return new Map([...keys].map((key) => [key, knownSet(templates?.[key], game?.[key])]));
}

function knownSet(template: unknown, game: MissionManifest[string] | undefined): KnownSet {
  const missions = new Map<string, KnownMission>();
  for (const key of [...keysAt(template, 'missions'), ...keysAt(game, 'missions')]) {
    const node = valueAt(template, ['missions', key]);
    const title = textOf(game?.missions[key]?.title) || manifestTitleFromNode(node);
    missions.set(key, { title, objectives: keysAt(node, 'objectives').sort() });
  }
  const dependencies = game?.dependencies.length
    ? game.dependencies
    : (listAt(template, ['dependencies']) ?? []).map(String);
  return { title: manifestTitleFromNode(template), missions, dependencies };
}

/** A title by which players know a set: that of its first mission that has one. */
export function manifestFirstMissionTitleInSet(manifest: EditorManifest, setKey: string): string {
  const missions = manifest.get(setKey)?.missions ?? new Map<string, KnownMission>();
  const titles = [...missions.keys()].sort().map((key) => missions.get(key)!.title);
  return titles.find(Boolean) ?? '';
}
