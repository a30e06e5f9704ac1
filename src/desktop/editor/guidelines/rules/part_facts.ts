/** What the rules ask about a part. Each refresh asks thousands of times, so it is worked out once per record. */
import { lowerText } from '../../../../shared/text';
import { lastNumberOf, type RecordTexts, textsOf } from '../../classic/record_words';
import type { ClassicCatalogue, ClassicPartRecord } from '../../host_catalogue/catalogue';

/** The texts are in lower case. */
export interface PartFacts extends RecordTexts {
  record: ClassicPartRecord;
  category: string;
  stats: string;
  effects: string;
  /** 0 for a part without a type. */
  typeId: number;
  /** NaN for a part without a number, such as a skill. */
  number: number;
  fullId: string;
}

const known = new WeakMap<ClassicPartRecord, PartFacts>();

/** The facts of a record. */
export function factsOf(record: ClassicPartRecord): PartFacts {
  const facts = known.get(record) ?? {
    ...textsOf(record),
    record,
    category: lowerText(record.category),
    stats: lowerText(record.stats),
    effects: lowerText(record.effects),
    typeId: record.typeId || 0,
    number: lastNumberOf(record.id || record.fullId),
    fullId: record.fullId || record.id,
  };
  known.set(record, facts);
  return facts;
}

/** The parts that are filed under a type, in their order. */
export function partsOfType(catalogue: ClassicCatalogue, typeId: number): PartFacts[] {
  return catalogue.partsByTypeId.get(typeId)?.map(factsOf) ?? [];
}

/** The parts of all types. */
export function allParts(catalogue: ClassicCatalogue): PartFacts[] {
  return [...catalogue.partsByTypeId.values()].flat().map(factsOf);
}

/** The first part of each full id. Parts without one all stay. */
export function withoutRepeats(parts: readonly PartFacts[]): PartFacts[] {
  const seen = new Set<string>();
  return parts.filter(({ fullId }) => !fullId || (!seen.has(fullId) && seen.add(fullId)));
}

/** A list, followed by those of some further parts whose full id it lacks. */
export function withMissing(parts: readonly PartFacts[], further: readonly PartFacts[]): PartFacts[] {
  const held = new Set(parts.map(({ fullId }) => fullId));
  return [...parts, ...withoutRepeats(further).filter(({ fullId }) => fullId && !held.has(fullId))];
}
