import type { YamlRecord } from '../../yaml/yaml_document';
import { listAt, namesOf, recordAt, setAt } from '../../yaml/yaml_paths';
import { LOCAL, type ProfileData, SHARED } from '../profile_data';

// Cosmetics and what challenges unlock for the account: ids such as "Unlockable_Heads.Cap", listed in sections.
// Where a profile keeps them is not known for sure, so only what the opened file itself shows is followed.

export interface UnlockSection {
  readonly key: string;
  readonly entries: readonly string[];
}

/** An id that can be unlocked. A challenge's names its section; a cosmetic's is found by its prefix. */
export interface Unlock {
  readonly id: string;
  readonly sectionKey?: string;
}

/** The region buckets of challenge unlocks in their order, each with the words that name it in an id. */
const REGION_BUCKETS = [
  { label: 'Dominion', words: ['city'] },
  { label: 'The Fadefields', words: ['gra', 'grasslands'] },
  { label: 'Carcadia Burn', words: ['sha', 'shattered', 'shatteredlands'] },
  { label: 'Terminus Range', words: ['mtn', 'mountains'] },
  { label: 'Other / unknown region', words: [] },
];

const FAMILIES = new Map([
  ['sharedprogress', /^sharedprogress_/],
  ['echo', /echo_/],
  ['vault', /vault_/],
]);

/** Whether a section holds what challenges unlock, and not cosmetics. */
export const isAccountChallengeUnlockSectionKey = (key: string) => /^sharedprogress_|_challenges$/i.test(key);

/** Whether a section is of a family of the filter; any is of "all". */
export const isOfFamily = (sectionKey: string, family: string) =>
  FAMILIES.get(family)?.test(sectionKey.toLowerCase()) ?? true;

/** The profile's unlockables, where at least one section has a list of entries. */
export function findUnlockables(profile: Readonly<ProfileData>): YamlRecord | undefined {
  return [LOCAL, SHARED]
    .map((place) => recordAt(profile, [...place, 'unlockables']))
    .find((found) => found && sectionsOf(found).length > 0);
}

/** The sections that have a list of entries. */
export function sectionsOf(unlockables: YamlRecord): UnlockSection[] {
  return namesOf(unlockables).flatMap((key) => {
    const entries = listAt(unlockables, [key, 'entries'])?.filter((entry) => typeof entry === 'string');
    return entries ? [{ key, entries }] : [];
  });
}

/** Those of the offered ids that the profile lacks in any letter case, each once. */
export function stillLocked(unlockables: YamlRecord, offered: readonly Unlock[]): Unlock[] {
  const seen = new Set(
    sectionsOf(unlockables).flatMap(({ entries }) => entries.map((id) => id.toLowerCase())),
  );
  return offered.filter(
    ({ id }) => id.includes('.') && !seen.has(id.toLowerCase()) && seen.add(id.toLowerCase()),
  );
}

const prefixOf = (id: string) => id.split('.')[0]!.toLowerCase();

/** The section of the cosmetics with a prefix; nothing where the file gives no hint of it. */
function cosmeticSectionFor(sections: readonly UnlockSection[], prefix: string): string | undefined {
  const found =
    sections.find(({ entries }) => entries.some((id) => prefixOf(id) === prefix)) ??
    sections.find(({ key }) => key.toLowerCase() === prefix);
  if (found) return found.key;
  const cosmetic = sections.filter(({ entries }) => entries.some((id) => /^unlockable_/i.test(id)));
  const areNamedByPrefix = cosmetic.every(({ key, entries }) => entries.every((id) => prefixOf(id) === key));
  return cosmetic.length && areNamedByPrefix ? prefix : undefined;
}

/** Appends the ids that are missing. One without a sure place is skipped. */
export function addUnlocks(
  unlockables: YamlRecord,
  offered: readonly Unlock[],
): { added: number; skipped: number } {
  const sections = sectionsOf(unlockables);
  const places = new Map<string, string | undefined>();
  const locked = stillLocked(unlockables, offered);
  let added = 0;
  for (const { id, sectionKey } of locked) {
    const prefix = prefixOf(id);
    if (!sectionKey && !places.has(prefix)) places.set(prefix, cosmeticSectionFor(sections, prefix));
    const entries = entriesFor(unlockables, sectionKey ?? places.get(prefix));
    entries?.push(id);
    if (entries) added++;
  }
  return { added, skipped: locked.length - added };
}

/** A section's list, made when the section is missing. A section of another shape is left alone. */
function entriesFor(unlockables: YamlRecord, key: string | undefined): unknown[] | undefined {
  if (!key) return undefined;
  const spelled = Object.keys(unlockables).find((name) => name.toLowerCase() === key.toLowerCase());
  if (!spelled) setAt(unlockables, [key], { entries: [] });
  return listAt(unlockables, [spelled ?? key, 'entries']);
}

/** A section's entries as they are listed: those of challenges by region, any others under no heading. */
export function bucketsOf({ key, entries }: UnlockSection): { label: string; ids: readonly string[] }[] {
  if (!key.endsWith('_challenges')) return [{ label: '', ids: entries }];
  const bucketOf = (id: string) =>
    id
      .toLowerCase()
      .split(/[^a-z]+/)
      .map((word) => REGION_BUCKETS.find(({ words }) => words.includes(word)))
      .find(Boolean) ?? REGION_BUCKETS.at(-1);
  return REGION_BUCKETS.map((bucket) => ({
    label: bucket.label,
    ids: entries.filter((id) => bucketOf(id) === bucket),
  })).filter(({ ids }) => ids.length);
}
