/*
 * Turns the mission, challenge and challenge-list tables into lookups keyed by name. Files are
 * read in the order given, and what a later one says is laid over what is already known, so an
 * add-on can restate part of a mission without losing the rest. Missions are grouped under their
 * mission set, whose dependencies come from a second pass over the set definitions. Challenges
 * merge in a similar way, but keep the highest goal seen. The challenge lists depend on file names
 * as well as contents.
 */
import { leadingNumber, textOf } from '../../../../shared/text';
import { isFileOfKey } from '../load/file_set';
import type { GameFile } from '../merge/merge';
import { definitions, isRecord, isText, listOf, member, referredName, tableEntries } from '../merge/tables';
import type { Raw } from '../record';
import { remembered } from '../remembered';

const DETAILS = ['missiontype', 'worldregion', 'missiondifficulty', 'platformactivityid'] as const;

interface MissionManifestMeta {
  readonly title?: string;
  readonly missiontype?: string;
  readonly worldregion?: string;
  readonly missiondifficulty?: string;
  readonly platformactivityid?: string;
  /** What a completed mission leaves behind in a save. */
  readonly rememberedFinals?: Readonly<Record<string, 'completed'>>;
}

interface MissionSetManifestNode {
  readonly missions: Readonly<Record<string, MissionManifestMeta>>;
  /** The sets that must be completed first. */
  readonly dependencies: readonly string[];
}

export type MissionManifest = Readonly<Record<string, MissionSetManifestNode>>;

/**
 * The mutable form of a set while it is gathered, since its missions and its dependencies come
 * from different tables.
 */
interface GrowingSet {
  missions: Record<string, MissionManifestMeta>;
  dependencies: string[];
}

/** The game's missions by mission set, keyed as saves key them; null when no file holds any. */
export function collectMissions(files: readonly unknown[]): MissionManifest | null {
  const sets = new Map<string, GrowingSet>();
  // Gives the one object kept for a set and makes it at first need; the callers write into it, so
  // it must be the same object each time.
  const setAt = (key: string) => remembered(sets, key, () => ({ missions: {}, dependencies: [] }));
  for (const entry of files.flatMap((file) => tableEntries(file, 'mission'))) {
    for (const [name, mission] of Object.entries(entry)) {
      // `__dep_entries` stands beside the missions in an entry but holds their dependency groups,
      // so it is not taken for a mission.
      const set = name !== '__dep_entries' && isRecord(mission) && setKeyOf(mission.missionset);
      if (!set) continue;
      const { missions } = setAt(set);
      // The earlier description goes in as the base, so a later file overrides only what it
      // states.
      missions[name] = describe(mission, entry, missions[name]);
    }
  }
  for (const [name, set] of files.flatMap((file) => definitions(file, 'missionset'))) {
    // The list is replaced, not joined: the last definition of a set decides its dependencies. A
    // set without missions gets a node here too.
    if (name.startsWith('missionset_')) setAt(name).dependencies = completedSets(set.generateddependencies);
  }
  return sets.size ? Object.fromEntries(sets) : null;
}

/**
 * The key of the mission set that a reference names, or an empty text if it names none.
 * `MissionSet_Main` becomes `missionset_main`, while a name that already starts in lower case is
 * kept as it is.
 */
function setKeyOf(reference: unknown): string {
  const name = referredName(reference, 'missionset');
  if (name.startsWith('missionset_')) return name;
  return name.startsWith('MissionSet_') ? name.toLowerCase() : '';
}

function describe(mission: Raw, entry: Raw, earlier: MissionManifestMeta = {}): MissionManifestMeta {
  const title = missionTitle(member(mission.ux_display, 'text'));
  // A mission's own groups take precedence; those of the whole entry serve only when it has no
  // list.
  const own = Array.isArray(mission.__dep_entries) ? mission.__dep_entries : entry.__dep_entries;
  const finals = rememberedFinals(listOf(own));
  // The order of the spreads matters: earlier values first, then what this file states. An empty
  // title or a missing detail adds nothing, so the earlier one survives, and remembered finals are
  // joined, not replaced.
  return {
    ...earlier,
    ...(title && { title }),
    ...Object.fromEntries(
      DETAILS.filter((name) => mission[name] != null).map((name) => [name, String(mission[name])]),
    ),
    ...(Object.keys(finals).length > 0 && { rememberedFinals: { ...earlier.rememberedFinals, ...finals } }),
  };
}

function missionTitle(text: unknown): string {
  const whole = textOf(text);
  // Drops the serialization prefix and its 32 hex digits, so that `RavorSerialized, <32 digits>,
  // Beach` gives `Beach`. If nothing would remain, the whole text is kept.
  return whole.replace(/^RavorSerialized,\s*[0-9a-f]{32},\s*/i, '').trim() || whole;
}

/**
 * Fields that say where a group belongs; the first other field of a group is its objective.
 */
const PLACE_FIELDS = new Set(['depTableName', 'depTableId', 'depIndex']);

function rememberedFinals(groups: readonly unknown[]): Record<string, 'completed'> {
  const finals: Record<string, 'completed'> = {};
  for (const group of groups) {
    if (!isRecord(group) || group.depTableName !== 'objective') continue;
    const [stem, objective] = Object.entries(group).find(([name]) => !PLACE_FIELDS.has(name)) ?? [];
    if (!stem || !isRecord(objective)) continue;
    // The flag may stand on the group or on the objective, and only the text `true` counts.
    const remembered = [group, objective].some(
      ({ brememberendstateinalias, brememberendstateforever }) =>
        brememberendstateinalias === 'true' || brememberendstateforever === 'true',
    );
    if (!remembered) continue;
    const { bcustomrememberendstatefactname, rememberendstatealiasname: alias } = objective;
    const custom = bcustomrememberendstatefactname === 'true' && isText(alias);
    // With a custom fact name the alias is used in lower case; otherwise the objective `obj_done`
    // is remembered as `obj_done_endstate`.
    finals[custom ? alias.toLowerCase() : `${stem}_endstate`] = 'completed';
  }
  return finals;
}

/** The sets that a tree of conditions names as completed, in the order in which they stand there. */
function completedSets(node: unknown, found: string[] = []): string[] {
  if (typeof node !== 'object' || node === null) return found;
  const completed = member(node, 'completed');
  // The text must contain a quoted mission set reference, as conditions can name other things as
  // completed.
  const set = isText(completed) && completed.includes("missionset'") ? setKeyOf(completed) : '';
  if (set && !found.includes(set)) found.push(set);
  // Every level adds to the same `found` list, which keeps the order of the walk and lets a set
  // named twice count once.
  for (const child of Object.values(node)) completedSets(child, found);
  return found;
}

export interface ChallengeDefEntry {
  readonly challenge: string;
  /** The stat that the challenge counts. */
  readonly associatedstat: string;
  readonly challengetype: string;
  /** What the stat must reach; null when no tier says so. */
  readonly goalValue: number | null;
}

/** All challenges by name; null when no file holds any. */
export function collectChallenges(
  files: readonly unknown[],
): Readonly<Record<string, ChallengeDefEntry>> | null {
  const challenges = new Map<string, ChallengeDefEntry>();
  for (const [, row] of files.flatMap((file) => definitions(file, 'challenge'))) {
    const challenge = String(row.challenge ?? '');
    if (!challenge) continue;
    const known = challenges.get(challenge);
    // The goal known so far competes with this row's, so a later file can raise a goal but not
    // lower it. Nulls are removed first, because `Math.max` would count them as 0.
    const goals = [goalOf(row.challengetiers), known?.goalValue ?? null].filter((goal) => goal !== null);
    const entry = {
      challenge,
      associatedstat: textOf(row.associatedstat) || (known?.associatedstat ?? ''),
      challengetype: String(row.challengetype ?? '') || (known?.challengetype ?? ''),
      goalValue: goals.length ? Math.max(...goals) : null,
    };
    challenges.set(challenge, entry);
    for (const alias of aliasesOf(challenge)) {
      // Only a free name is filled, so an alias does not overwrite a challenge that has its own
      // row. `Challenge_Clot_05` is its own first alias and stays as just set; `challenge_clot_5`
      // is added.
      if (!challenges.has(alias)) challenges.set(alias, { ...entry, challenge: alias });
    }
  }
  // Compares by character code, not by locale, so capitals come before small letters.
  return challenges.size ? Object.fromEntries([...challenges].sort(([a], [b]) => (a < b ? -1 : 1))) : null;
}

/**
 * The highest goal among the tiers, at least 0, or null when no tier has a readable number.
 * Unreadable goals are filtered out, since a single NaN would turn the maximum into NaN.
 */
function goalOf(tiers: unknown): number | null {
  const goals = listOf(tiers)
    .map((tier) => leadingNumber(member(tier, 'goalvalue'), Number.NaN))
    .filter((goal) => !Number.isNaN(goal));
  return goals.length ? Math.max(0, ...goals) : null;
}

/** Saves write the numbered clot challenges in two ways. */
export function aliasesOf(challenge: string): string[] {
  const digits = /^challenge_clot_(\d+)$/i.exec(challenge)?.[1];
  if (!digits) return [];
  // Going through a number drops leading zeros, so `05` and `5` both give `Challenge_Clot_05` and
  // `challenge_clot_5`.
  const number = String(Number(digits));
  return [`Challenge_Clot_${number.padStart(2, '0')}`, `challenge_clot_${number}`];
}

const PRESET_LISTS = ['challenge_list4', 'challenge_list6'];
const ACHIEVEMENT_LISTS = ['challengelist_achievements_cowbell', 'challengelist_achievements_cello'];

interface ChallengeLists {
  readonly completion: readonly string[];
  readonly achievements: readonly string[];
}

/** The challenges that the add-ons list for completion, and those among them that count as achievements. */
export function collectChallengeLists(files: readonly GameFile[]): ChallengeLists {
  const lists = files
    .filter(({ name }) => PRESET_LISTS.some((key) => isFileOfKey(name, key)))
    .flatMap(({ data }) => definitions(data, 'challenge_list'));
  // Lists may share challenges, so ids are made unique; texts that name no challenge come out
  // empty and are dropped.
  const idsIn = (rows: typeof lists) =>
    [
      ...new Set(
        rows.flatMap(([, row]) => listOf(row.challenges).map((text) => referredName(text, 'challenge'))),
      ),
    ]
      .filter(Boolean)
      .sort();
  // Both lists are drawn from the same rows, so each achievement is also in the completion list.
  return {
    completion: idsIn(lists),
    achievements: idsIn(lists.filter(([name]) => ACHIEVEMENT_LISTS.includes(name))),
  };
}
