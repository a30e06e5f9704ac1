/**
 * The points that a class mod gives its skills. They come in two forms: a skill's tiers, of which the highest
 * counts, and a stack, which is one part several times.
 */

import { tierId } from '../../classic/parts/part_edits';
import { lastNumberOf } from '../../classic/record_words';
import { type ClassicCatalogue, type ClassicPartRecord, findPart } from '../../host_catalogue/catalogue';
import type { ClassicItem } from '../../host_catalogue/lookup';
import { typePrefix } from '../../host_catalogue/records';
import { isFirstClassMod } from '../../host_catalogue/type_ids';
import type { ItemCodePart } from '../../serial/item_line';
import {
  isSamePart,
  type NumberedPart,
  type PartNumber,
  partFor,
  withoutPartAt,
} from '../editing/part_changes';
import {
  hasTypedSkills,
  MAX_POINTS,
  skillNameOf,
  TYPED_SKILL_TYPES,
  tierOf,
  withoutTier,
} from './skill_records';

interface Stack extends PartNumber {
  count: number;
}

/** One skill of the item. */
export interface HeldSkill {
  name: string;
  typeId: number;
  points: number;
  stacks: Stack[];
}

interface Tally extends Omit<HeldSkill, 'points'> {
  tiers: { tier: number; value: number }[];
}

const referenceOf = ({ typeId, value }: PartNumber) => `${typeId}:${value}`;

const byReference = ({ partsMap }: ClassicCatalogue, part: PartNumber) => partsMap.get(referenceOf(part));

const byNumber = ({ partsMap }: ClassicCatalogue, { value }: PartNumber) =>
  partsMap.get(value) ?? partsMap.get(String(value));

const recordOf = (catalogue: ClassicCatalogue, part: PartNumber) =>
  byReference(catalogue, part) ?? byNumber(catalogue, part);

const ofOtherClass = (catalogue: ClassicCatalogue, { value }: PartNumber) =>
  TYPED_SKILL_TYPES.map((typeId) => byReference(catalogue, { typeId, value })).find(Boolean);

const isSkillPart = (record?: ClassicPartRecord) =>
  record?.partType.toLowerCase() === 'skill' || Boolean(record?.skillName?.trim());

const numberOf = (item: ClassicItem, part: NumberedPart): PartNumber => ({ typeId: item.typeId, ...part });

/** The item's skills by name. `listed` are the parts that the checklist takes for skills, those in arrays too. */
export function heldSkills(item: ClassicItem, listed: readonly NumberedPart[]): HeldSkill[] {
  const tallies = new Map<string, Tally>();
  for (const stack of stacksOf(item, listed)) {
    const record = stackRecord(item, stack);
    const name = record && skillNameOf(record);
    if (!name) {
      console.warn(`[SKILLS] The catalogue names no skill for ${referenceOf(stack)}.`);
      continue;
    }
    const tally = tallies.get(name) ?? { name, typeId: stack.typeId, stacks: [], tiers: [] };
    tallies.set(name, tally);
    tally.stacks.push(stack);
    if (stack.count > 1) countStack(item.catalogue, tally, stack);
    else countTier(tally, tierOf(record) ?? 1, stack.value);
  }
  return [...tallies.values()]
    .map(({ tiers, ...skill }) => {
      const counts = [
        tiers.length,
        ...tiers.map(({ tier }) => tier),
        ...skill.stacks.map(({ count }) => count),
      ];
      return { ...skill, points: Math.max(...counts) };
    })
    .sort((a, b) => a.name.localeCompare(b.name, undefined, { sensitivity: 'base' }));
}

function stacksOf(item: ClassicItem, listed: readonly NumberedPart[]): Iterable<Stack> {
  const stacks = new Map<string, Stack>();
  for (const part of item.parts.flatMap((part) => asSkill(item, part) || [])) {
    const key = referenceOf(part);
    stacks.set(key, { ...part, count: (stacks.get(key)?.count ?? 0) + 1 });
  }
  for (const part of listed.map((part) => numberOf(item, part))) {
    const isSkill = isFirstClassMod(part.typeId) || isSkillPart(recordOf(item.catalogue, part));
    if (isSkill && !stacks.has(referenceOf(part))) stacks.set(referenceOf(part), { ...part, count: 1 });
  }
  return stacks.values();
}

function asSkill({ catalogue, typeId }: ClassicItem, part: ItemCodePart): PartNumber | false {
  if (part.type === 'typed') return hasTypedSkills(part.typeId) && part;
  if (part.type !== 'simple') return false;
  const own = { typeId, value: part.value };
  const record = recordOf(catalogue, own);
  if (isFirstClassMod(typeId)) return (!record || isSkillPart(record)) && own;
  return isSkillPart(record) && { ...own, typeId: record?.typeId || typeId };
}

function stackRecord({ catalogue, typeId }: ClassicItem, stack: Stack): ClassicPartRecord | undefined {
  const record = stack.typeId === typeId ? recordOf(catalogue, stack) : byReference(catalogue, stack);
  return record ?? (hasTypedSkills(typeId) ? ofOtherClass(catalogue, stack) : undefined);
}

function countTier({ tiers }: Tally, tier: number, value: number): void {
  if (!tiers.some((other) => other.tier === tier && other.value === value)) tiers.push({ tier, value });
}

/** A stack stands for as many of the skill's first tiers. */
function countStack(catalogue: ClassicCatalogue, tally: Tally, stack: Stack): void {
  const skill = findPart(
    catalogue,
    ({ skillIds, skillName, name, typeId }) =>
      Boolean(skillIds) &&
      [skillName, withoutTier(name)].includes(tally.name) &&
      (!typeId || typeId === stack.typeId || hasTypedSkills(typeId)),
  );
  for (let tier = 1; tier <= Math.min(stack.count, MAX_POINTS); tier++) {
    const value = skill ? lastNumberOf(String(tierId(skill, tier))) : stack.value;
    const isCounted = skill && tally.tiers.some((other) => other.tier === tier);
    if (value && !isCounted) countTier(tally, tier, value);
  }
}

/** The item's parts with one of the skill's highest stack gone, else its highest tier. None when there is no such part. */
export function withPointLess(item: ClassicItem, skill: HeldSkill): ItemCodePart[] | undefined {
  const [highest] = [...skill.stacks].sort((a, b) => b.count - a.count);
  if (highest && highest.count > 1) {
    const one = partFor(item, highest);
    return withoutPartAt(
      item.parts,
      item.parts.findIndex((part) => isSamePart(part, one)),
    );
  }
  const tiers = item.parts.map((part) => tierInSkill(item, part, skill));
  const top = Math.max(0, ...tiers);
  return withoutPartAt(item.parts, tiers.indexOf(top));
}

/** -1 for a part that is none of the skill. */
function tierInSkill(item: ClassicItem, part: ItemCodePart, { name, stacks }: HeldSkill): number {
  if (part.type !== 'simple' && part.type !== 'typed') return -1;
  const number = numberOf(item, part);
  // Another type's part that the catalogue lacks only shares its number with a tier.
  if (part.type === 'typed' && !stacks.map(referenceOf).includes(referenceOf(number))) return -1;
  const record =
    recordOf(item.catalogue, number) ??
    (isFirstClassMod(item.typeId) && ofOtherClass(item.catalogue, number));
  return record && skillNameOf(record) === name ? (tierOf(record) ?? 1) : -1;
}

/** The item's parts with the skill's next tier. None when it has no further tier, or the item has that already. */
export function withPointMore(
  item: ClassicItem,
  { name, typeId, points }: HeldSkill,
): ItemCodePart[] | undefined {
  const isSkill = (record: ClassicPartRecord) => record.skillName === name && Boolean(record.skillIds);
  const skill =
    item.catalogue.partsByTypeId.get(typeId)?.find(isSkill) ??
    findPart(item.catalogue, (record) => isSkill(record) && (!record.typeId || record.typeId === typeId));
  const id = String(tierId(skill ?? null, points + 1));
  const next = partFor(item, { typeId: typePrefix(id) || typeId, value: lastNumberOf(id) });
  if (points >= MAX_POINTS || !next.value || item.parts.some((part) => isSamePart(part, next)))
    return undefined;
  return [...item.parts, next];
}
