/** Folds the skill parts of the catalogue into skills, which are offered with all their tiers. */
import { leadingInt } from '../../../../shared/text';
import { lastNumberOf } from '../../classic/record_words';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import type { ClassicItem } from '../../host_catalogue/lookup';
import { madeRecord, numberIn } from '../../host_catalogue/records';
import { MAX_POINTS, skillNameOf, tierOf } from './skill_records';

interface Tier {
  tier: number;
  partId: number;
  fullId: string;
  typeId: number;
  partInfo: ClassicPartRecord;
}

export interface SkillGroupInfo {
  name: string;
  /** From the lowest up. */
  tiers: Tier[];
  typeId: number;
  /** The most points that the skill takes. */
  limiter: number;
}

/** The skills by name. A skill's own record lists its tiers; only without one do the tiers' records count. */
export function groupSkills(item: ClassicItem, records: readonly ClassicPartRecord[]): SkillGroupInfo[] {
  const groups = new Map<string, SkillGroupInfo>();
  const complete = new Set<string>();
  for (const record of records) {
    const name = groupName(record);
    if (!name || (!record.skillIds && complete.has(name))) continue;
    const typeId = record.typeId || item.typeId;
    const group = groups.get(name) ?? { name, tiers: [], typeId, limiter: MAX_POINTS };
    groups.set(name, group);
    group.limiter = leadingInt(record.limiter, group.limiter);
    if (record.skillIds) {
      group.tiers = [...(complete.has(name) ? group.tiers : []), ...listedTiers(item, record, name)];
      complete.add(name);
    } else group.tiers.push(...ownTier(item, record, group.tiers.length + 1));
  }
  for (const { tiers } of groups.values()) tiers.sort((a, b) => a.tier - b.tier);
  return [...groups.values()].sort((a, b) => a.name.localeCompare(b.name));
}

/** A tier may be named like "Tree - Skill (Tier 2)". */
function groupName(record: ClassicPartRecord): string {
  if (record.skillIds && record.skillName) return record.skillName.trim();
  return skillNameOf(record)
    .replace(/^.*? - /, '')
    .trim();
}

function listedTiers(item: ClassicItem, skill: ClassicPartRecord, name: string): Tier[] {
  const { partsMap } = item.catalogue;
  const typeId = skill.typeId || item.typeId;
  return Object.entries(skill.skillIds ?? {}).flatMap(([key, entry]) => {
    if (key === 'dlc' || !entry?.id) return [];
    const partId = lastNumberOf(String(entry.id));
    if (!partId) return noTier(`${name}, ${key}`, entry.id);
    const tier = leadingInt(/tier_(\d+)/i.exec(key)?.[1], 1);
    const [id, fullId] = [String(partId), `${typeId}:${partId}`];
    const partInfo =
      partsMap.get(fullId) ??
      partsMap.get(partId) ??
      partsMap.get(id) ??
      madeRecord({ id, fullId, typeId, name: `${name} (Tier ${tier})`, branch: entry.branch ?? '' });
    return [{ tier, partId, fullId, typeId, partInfo }];
  });
}

function ownTier(item: ClassicItem, partInfo: ClassicPartRecord, nextTier: number): Tier[] {
  const partId = lastNumberOf(numberedId(item, partInfo));
  if (Number.isNaN(partId)) return noTier(partInfo.name, partInfo.fullId || partInfo.id);
  const typeId = partInfo.typeId || item.typeId;
  const fullId = partInfo.fullId || `${typeId}:${partId}`;
  return [{ tier: tierOf(partInfo) ?? nextTier, partId, fullId, typeId, partInfo }];
}

/** A record whose id is a word may have its number elsewhere, or share its key with one that has. */
function numberedId({ catalogue: { partsMap } }: ClassicItem, record: ClassicPartRecord): string {
  const idsOf = ({ id, fullId }: ClassicPartRecord) => [id, /:([^:]*)$/.exec(fullId)?.[1]];
  const twin = partsMap.get(record.id) ?? partsMap.get(record.fullId);
  const ids = [...idsOf(record), /\d+/.exec(record.spawnCode)?.[0], ...(twin ? idsOf(twin) : [])];
  return ids.find((id) => !Number.isNaN(numberIn(id))) ?? record.id;
}

function noTier(name: string, id: string | number): [] {
  console.warn(`[SKILLS] ${name}: "${id}" is no part number.`);
  return [];
}
