import type { LongJobRecord } from '../long_job';

interface Reply {
  ok?: boolean;
  message?: string;
}

/** A mission as the game lists it. */
export interface MissionEntry {
  name: string;
  title: string;
  state?: string | null;
  category?: string;
  blocked_reason?: string;
  /** Repeatable or unused: left out when a whole category is completed. */
  excluded?: boolean;
  resets_host_completion?: boolean;
}

/** What a run would work on. */
export interface MissionPreview extends Reply {
  missions?: MissionEntry[];
  selection_scope?: string;
  scope?: string;
  max_batch?: number;
  excluded_total?: number;
}

/** The open objectives of one mission. */
export interface ObjectivePreview extends Reply {
  preview_id?: string;
  objectives?: { token: string; title: string }[];
}

/** A point of a mission from which it can be played again. */
export interface ReplayStartPoint {
  index: number;
  title: string;
  beginning?: boolean;
  anchor?: { map?: string; objective?: string; recorded?: boolean };
  /** Why the running game can't be set to it. */
  blocked_reason?: string;
  save_backed_supported?: boolean;
  save_backed_reason?: string;
}

/** Where one mission can be played again from. */
export interface ReplayPreview extends Reply {
  preview_id?: string;
  mission?: string;
  choices?: ReplayStartPoint[];
}

/** A job over missions, over one objective, or that sets up a replay. Each fills its own fields. */
export interface MissionJob extends LongJobRecord {
  pending?: MissionEntry[];
  excluded?: unknown[];
  deferred?: { title: string; reason?: string; blocking_players?: string[] }[];
  remaining_completed?: { title: string }[];
  verified_count?: number;
  unit?: string;
  phase?: string;
  dynamic?: boolean;
  operation_scope?: string;
  /** An objective job that is stepped; any other finishes by itself and is only watched. */
  coordinated?: boolean;
  restart_supported?: boolean;
  replay_supported?: boolean;
  mission?: string;
}

/** The game lists these two, but may be unable to make playable missions of them. */
const KNOWN_UNAVAILABLE = ['Mission_Micro_BackMcCrackyPt2', 'Mission_Micro_BackMcCrackyPt3'];
const CATEGORY_SCOPES = ['story', 'sides', 'dlc', 'all'];
/** Scopes that change the map, not missions. */
export const MAP_SCOPES = ['map_locations', 'travel_stations', 'travel_requirements'];

/** Parts the entries that are known to be unavailable from all others. */
export function splitCoverage(rows: readonly MissionEntry[] = []) {
  const isKnown = ({ name, state }: MissionEntry) =>
    state === 'unavailable' && KNOWN_UNAVAILABLE.includes(name);
  return { unavailable: rows.filter(isKnown), remaining: rows.filter((row) => !isKnown(row)) };
}

/** Whether all that a job has left can't be done anyway. */
export function onlyUnavailableLeft(job: MissionJob | undefined): boolean {
  const { unavailable, remaining } = splitCoverage(job?.pending);
  return unavailable.length > 0 && remaining.length === 0;
}

/** Whether a preview covers a whole kind of missions. */
export const isCategory = ({ selection_scope = '' }: MissionPreview) =>
  CATEGORY_SCOPES.includes(selection_scope);

/** The entries that a run takes. In a category these include blocked ones, which earlier missions may unlock. */
export function runnableEntries(preview: MissionPreview | undefined): MissionEntry[] {
  if (!preview?.ok) return [];
  return (preview.missions ?? []).filter(
    (entry) => !(isCategory(preview) ? entry.excluded : entry.blocked_reason),
  );
}

/** The one entry of a preview that has just one. */
export const soleEntry = (preview: MissionPreview | undefined) =>
  preview?.missions?.length === 1 ? preview.missions[0] : undefined;

/** The scope under which the game runs what it previewed. */
export function runScope(preview: MissionPreview): string {
  const { selection_scope = '', scope = '' } = preview;
  if (selection_scope === 'bounty' || isCategory(preview)) return selection_scope;
  return MAP_SCOPES.includes(scope) ? scope : 'named';
}

/** Why a replay can't begin at this point by this method; empty when it can. */
export function whyUnavailable(point: ReplayStartPoint, inSave: boolean): string {
  if (!inSave) return point.blocked_reason ?? '';
  return (
    point.save_backed_reason ||
    (point.save_backed_supported ? '' : 'No reviewed save-backed setup for this section')
  );
}
