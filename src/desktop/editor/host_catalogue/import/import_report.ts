/*
 * Reports to the run's log how complete a nested import came out. It lists the types found, warns
 * of expected ids that the map lacks, then goes through the export's weapon sections again for
 * type ids that never reached the map. The result is only meaningful once all types are filed.
 */
import { type Section, sortedTypes } from '../catalogue';
import type { ImportRun } from './filing';
import { weaponTypesOf } from './nested/weapons';

const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, at) => first + at);

/** The item types of a complete export. */
const expectedTypeIds = () =>
  [
    range(2, 27),
    [254, 255, 256, 259, 261],
    range(263, 275),
    range(277, 279),
    range(281, 287),
    range(289, 293),
    [296, 298, 299, 300, 303, 306, 310, 311, 312, 321],
  ].flat();

/** Tells the console which types a nested export gave, and which it should have given. */
export function reportCompleteness({ typeIdMap, partsMap, log }: ImportRun, data: Section): void {
  log.info(
    `Loaded ${typeIdMap.size} type IDs and ${partsMap.size} parts`,
    sortedTypes(typeIdMap.values()).map(({ id, name, category }) => `${id}: ${name} (${category})`),
  );
  const missing = expectedTypeIds().filter((id) => !typeIdMap.has(id));
  if (missing.length) {
    log.warn('Missing Type IDs:', missing);
    log.warn('Missing count:', missing.length);
  }
  log.info('Checking data structure for type IDs...');
  for (const { manufacturer, name, section } of weaponTypesOf(data)) {
    // Keys of the map are numbers, so an id written as text is converted before the lookup.
    if (section.type_id && !typeIdMap.has(Number(section.type_id))) {
      log.warn(`Found unextracted type_id ${section.type_id} in ${manufacturer} ${name}`);
    }
  }
}
