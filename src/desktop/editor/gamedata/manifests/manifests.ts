import { publish } from '../../../../shared/publish';
import { lacksTable } from '../load/file_set';
import type { GameFile } from '../merge/merge';
import type { GameDataRecord } from '../record';
import { collectCosmetics, collectWeaponSkins } from './manifest_cosmetics';
import { collectChallengeLists, collectChallenges, collectMissions } from './manifest_missions';
import {
  collectChallengeUnlocks,
  collectDiscovery,
  collectGrants,
  collectSharedProgress,
  collectSharedProgression,
} from './manifest_progress';

/** What the save and profile editors offer out of the game data, under the names by which the page publishes it. */
export type Manifests = ReturnType<typeof collectManifests>;

/** Gathers all manifests; files come in merge order. */
export function collectManifests(files: readonly GameFile[]) {
  const contents = files.map(({ data }) => data);
  const grants = collectGrants(contents);
  const discovery = collectDiscovery(contents);
  const lists = collectChallengeLists(files);
  return {
    RAVOR_WEAPON_SKIN_OPTIONS: collectWeaponSkins(contents),
    RAVOR_ALL_COSMETICS: collectCosmetics(contents),
    RAVOR_ALL_SHARED_PROGRESS: collectSharedProgress(grants),
    RAVOR_ALL_CHALLENGE_UNLOCKABLES: collectChallengeUnlocks(grants),
    RAVOR_ALL_DISCOVERY_DLMD: discovery.entries.map(({ token }) => token),
    RAVOR_DISCOVERY_DLMD_ENTRIES: discovery.entries,
    RAVOR_DISCOVERY_DLMD_GROUPS: discovery.groups,
    RAVOR_DISCOVERY_WORLD_MAP_NAMES: discovery.worldMaps,
    RAVOR_PROGRESSION_SHARED_MANIFEST: collectSharedProgression(contents),
    RAVOR_MISSION_MANIFEST: collectMissions(contents),
    RAVOR_CHALLENGE_BY_NAME: collectChallenges(contents),
    RAVOR_CHALLENGE_LIST_COMPLETION_IDS: lists.completion,
    RAVOR_CHALLENGE_ACHIEVEMENT_LIST_IDS: lists.achievements,
  };
}

/**
 * The manifests without those that the editors take for whole, as long as one of their files is missing. The presets then
 * say that the add-ons' challenges are left out, and the profile's upgrades go by the editor's own list: with half a list
 * they would lose the tiers that it lacks.
 */
export function withoutPartialLists(
  manifests: Manifests,
  record: Pick<GameDataRecord, 'missingFiles'>,
): Manifests {
  const lacksChallenges = ['challenge', 'challenge_list'].some((table) => lacksTable(record, table));
  return {
    ...manifests,
    ...(lacksChallenges && {
      RAVOR_CHALLENGE_LIST_COMPLETION_IDS: [],
      RAVOR_CHALLENGE_ACHIEVEMENT_LIST_IDS: [],
    }),
    ...(lacksTable(record, 'progress_graph') && { RAVOR_PROGRESSION_SHARED_MANIFEST: null }),
  };
}

/** Publishes the manifests and announces them, each by its event. */
export function publishManifests(manifests: Manifests): void {
  publish(manifests);
  const announce = (name: string, detail: Record<string, number>) =>
    window.dispatchEvent(new CustomEvent(`ravor-${name}-updated`, { detail }));
  announce('cosmetics', { count: manifests.RAVOR_ALL_COSMETICS.length });
  announce('shared-progress', { count: manifests.RAVOR_ALL_SHARED_PROGRESS.length });
  announce('challenge-unlockables', { count: manifests.RAVOR_ALL_CHALLENGE_UNLOCKABLES.length });
  announce('discovery-dlmd', { count: manifests.RAVOR_ALL_DISCOVERY_DLMD.length });
  announce('discovery-worlds', { count: manifests.RAVOR_DISCOVERY_WORLD_MAP_NAMES.length });
  announce('progression-shared-manifest', {
    graphCount: manifests.RAVOR_PROGRESSION_SHARED_MANIFEST?.graphs.length ?? 0,
  });
  announce('mission-manifest', {
    missionsetCount: Object.keys(manifests.RAVOR_MISSION_MANIFEST ?? {}).length,
  });
}
