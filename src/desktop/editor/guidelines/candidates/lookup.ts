/** Which parts a slot offers for adding. */

import type { KindFlags } from '../../classic/item_kinds';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import type { ClassicItem } from '../../host_catalogue/lookup';
import { SHARED_TYPE } from '../../host_catalogue/type_ids';
import type { ItemCodePart } from '../../serial/item_line';
import { withoutRepeats } from '../rules/part_facts';
import type { Buckets } from '../rules/rule_chain';
import { groupSkills, type SkillGroupInfo } from '../skills/skill_groups';
import type { Bucket } from '../slots';
import { correctedBucket } from './corrections';
import { buildPartsByCategory } from './locked_rules';
import { sortCatalogue } from './unlocked_rules';

export type Candidate = ClassicPartRecord | SkillGroupInfo;

/** The candidates of a slot, none of them twice. */
export type CandidateLookup = (slot: Bucket) => Candidate[];

/** The lookup for an item as it stands. The parts are sorted once, however many slots are asked for. */
export function candidateLookup(item: ClassicItem, kinds: KindFlags, unlocked: boolean): CandidateLookup {
  if (!item.typeId) return () => [];
  return unlocked
    ? unlockedLookup(item, sortCatalogue(item, kinds))
    : lockedLookup(item, kinds, buildPartsByCategory(item));
}

/** Offers the parts of the item's own and related types, and skills as a whole. */
function lockedLookup(item: ClassicItem, kinds: KindFlags, sorted: Buckets): CandidateLookup {
  return (slot) => {
    const buckets = slot === 'baseBody247' ? buildPartsByCategory(item, [SHARED_TYPE.enhancement]) : sorted;
    const records = correctedBucket(slot, { ...item, kinds, buckets }).map(({ record }) => record);
    return slot === 'skills' ? groupSkills(item, records) : records;
  };
}

/** Offers the parts of all types, except those that the item names with their type. */
function unlockedLookup(item: ClassicItem, buckets: Buckets): CandidateLookup {
  const held = new Set(item.parts.flatMap(keysOfPart));
  return (slot) =>
    withoutRepeats(buckets.get(slot) ?? [])
      .map(({ record }) => record)
      .filter((record) => !held.has(keyOfRecord(record)));
}

function keysOfPart(part: ItemCodePart): string[] {
  if (part.type === 'array') return part.values.map((value) => `${part.typeId}:${value}`);
  if (part.type === 'typed') return [`${part.typeId}:${part.value}`];
  return part.type === 'simple' ? [String(part.value)] : [];
}

function keyOfRecord({ fullId, typeId, id }: ClassicPartRecord): string {
  if (fullId.includes(':')) return fullId;
  return typeId > 0 ? `${typeId}:${id}` : id;
}
