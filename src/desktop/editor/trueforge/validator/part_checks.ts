/** Checks that need no rules of the composition: which parts stand together, and from which item types they come. */
import { groupBy } from '../../../../shared/group_by';
import { fail, type Inspection, report } from './inspection';
import { partOriginsOf } from './part_origins';

/** Every item has a composition. Answers whether this one does. */
export function checkComposition(inspection: Inspection): boolean {
  if (inspection.parts.some(({ partType }) => partType === 'inv_comp')) return true;
  report(inspection, 'no composition', 'Missing component (inv_comp) - all items require a component');
  return false;
}

/** No part stands in an item twice. */
export function checkDuplicates(inspection: Inspection): void {
  const byPart = groupBy(inspection.parts, ({ partType, partKey }) => `${partType}\n${partKey}`);
  for (const parts of byPart.values()) {
    const [{ partKey, partType }, count] = [parts[0]!, parts.length];
    if (!partKey || count < 2) continue;
    report(
      inspection,
      'duplicate',
      `Duplicate part "${partKey}" in ${partType}: found ${count} times (only 1 allowed)`,
    );
    for (const part of parts) {
      fail(
        part,
        `Duplicate part: "${partKey}" appears ${count} times in ${partType} (duplicates not allowed)`,
      );
    }
  }
}

/** An item has one composition, and one firmware at most. */
export function checkSingleSlots(inspection: Inspection): void {
  const of = (slot: string) => inspection.parts.filter(({ partType }) => partType === slot);
  const firmware = of('firmware');
  if (firmware.length > 1) {
    const count = firmware.length;
    report(
      inspection,
      'several firmware',
      `Multiple firmware parts: found ${count} firmware parts (maximum 1 allowed)`,
    );
    for (const part of firmware)
      fail(part, `Multiple firmware parts selected: found ${count} firmware parts (maximum 1 allowed)`);
  }
  const compositions = of('inv_comp');
  if (compositions.length > 1) {
    const text = `Multiple components (inv_comp): found ${compositions.length} (exactly 1 allowed - comp is Min1 Max1)`;
    report(inspection, 'several compositions', text);
    for (const part of compositions) fail(part, text);
  }
}

/** Parts belong to the item's own type or to one that shares its parts. `expected` says more about those that name another. */
export function checkOrigins(
  inspection: Inspection,
  origins = partOriginsOf(inspection.data, inspection.root),
  expected = '',
): void {
  const { root, parts } = inspection;
  for (const part of parts) {
    const { partType, partKey, rootSerial, foundInRoot } = part;
    if (partType === 'inv_comp') continue;
    if (rootSerial === null) {
      if (foundInRoot === root.key || origins.hasKey(foundInRoot ?? '')) continue;
      part.isValid = false;
      const text = `Part "${partKey}" comes from wrong root "${foundInRoot}" (expected "${root.key}")`;
      report(inspection, 'foreign part', text);
    } else if (!origins.hasNumber(rootSerial, partType)) {
      part.isValid = false;
      part.rootMatches = false;
      report(
        inspection,
        'foreign part',
        `Part "${partKey}" uses root serial ${rootSerial} (wrong root${expected}): it belongs to another type of item`,
      );
    }
  }
}
