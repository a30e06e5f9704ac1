import { groupBy } from '../../../../../shared/group_by';
import type { MissionManifest } from '../../../gamedata/manifests/manifest_missions';
import { AREAS, BOUNTY_PACK_5, COWBELL, GROUPS, missionSetGroupAndLocation, PROVIDENCE } from '../set_keys';
import type { EditorManifest } from './editor_manifest';
import {
  classifySaveMissionStatus,
  type ParsedMissionSet,
  type StatusClass,
  type StatusEntry,
} from './mission_text';

export interface TreeMission extends StatusEntry {
  readonly id: string;
  readonly statusClass: StatusClass;
  readonly title: string;
}

/** A set of the save with its place in the tree. */
export interface TreeSet extends ParsedMissionSet {
  readonly id: string;
  readonly groupName: string;
  readonly groupId: string;
  readonly location: string;
  readonly locationId: string;
  readonly missions: readonly TreeMission[];
  /** Whether a mission of it is not completed: its branches are open at first. */
  readonly isUnfinished: boolean;
}

/** A group or a location with all its sets. */
export interface Branch {
  readonly id: string;
  readonly name: string;
  readonly sets: readonly TreeSet[];
}

const AREA_ORDER = [...AREAS, 'Other'];
const DLC_ORDER = [PROVIDENCE, BOUNTY_PACK_5, COWBELL, ...AREA_ORDER.filter((area) => area !== 'Elpis')];
const NEEDS_ATTENTION: readonly StatusClass[] = ['in_progress', 'blocked', 'dormant'];

/** A text as part of an element id. */
export const idOf = (text: string) => text.replace(/[^A-Za-z0-9-]/g, '-');
const slug = (name: string) => name.replace(/\s+/g, '-').toLowerCase();

/** Entries by their keys' character codes. */
export const sortedByKey = <T extends { key: string }>(entries: readonly T[]) =>
  [...entries].sort((a, b) => (a.key < b.key ? -1 : 1));

/** Files a set of the save. */
export function treeSet(
  set: ParsedMissionSet,
  manifest: EditorManifest,
  game: MissionManifest | null,
): TreeSet {
  const { groupName, location } = missionSetGroupAndLocation(set.key, game);
  const groupId = `mission-group-${slug(groupName)}`;
  const missions = set.missions.map((mission) => ({
    ...mission,
    id: idOf(`mission-${set.key}-${mission.key}`),
    statusClass: classifySaveMissionStatus(mission.status),
    title: manifest.get(set.key)?.missions.get(mission.key)?.title ?? '',
  }));
  return {
    ...set,
    id: idOf(`missionset-${set.key}`),
    groupName,
    groupId,
    location,
    locationId: `${groupId}-loc-${slug(location)}`,
    missions,
    isUnfinished: missions.some(({ statusClass }) => statusClass !== 'completed'),
  };
}

/** The groups that hold sets, in their fixed order. */
export function groupsOf(sets: readonly TreeSet[]): Branch[] {
  const groups = groupBy(sets, ({ groupName }) => groupName);
  return Object.values(GROUPS).flatMap((name) => {
    const own = groups.get(name);
    return own ? [{ id: own[0]!.groupId, name, sets: own }] : [];
  });
}

/** A group's locations: the usual ones first, any others by name. */
export function locationsOf({ name, sets }: Branch): Branch[] {
  const locations = groupBy(sets, ({ location }) => location);
  const usual = name === GROUPS.zoneactivity ? [] : name === GROUPS.dlc ? DLC_ORDER : AREA_ORDER;
  return [...new Set([...usual, ...[...locations.keys()].sort()])].flatMap((location) => {
    const own = locations.get(location);
    return own ? [{ id: own[0]!.locationId, name: location, sets: own }] : [];
  });
}

/** How far the save has come, whatever the filter shows. */
export function progressOf(sets: readonly TreeSet[]) {
  const counts: Record<StatusClass, number> = {
    in_progress: 0,
    blocked: 0,
    dormant: 0,
    completed: 0,
    other: 0,
  };
  const attention: { set: TreeSet; mission: TreeMission }[] = [];
  for (const set of sets) {
    for (const mission of set.missions) {
      counts[mission.statusClass]++;
      if (NEEDS_ATTENTION.includes(mission.statusClass)) attention.push({ set, mission });
    }
  }
  return { counts, attention };
}

/** The game's missions that the save does not know. */
export function manifestOnly(sets: readonly TreeSet[], manifest: EditorManifest) {
  const inSave = new Map(sets.map(({ key, missions }) => [key, missions]));
  return [...manifest].flatMap(([setKey, { missions }]) =>
    [...missions]
      .filter(([key]) => !inSave.get(setKey)?.some((mission) => mission.key === key))
      .map(([key, { title }]) => ({ setKey, key, title })),
  );
}
