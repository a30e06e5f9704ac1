/** The walk through the sections of one maker's enhancement, shield, repkit or grenade. */
import type { ClassicPartRecord } from '../../catalogue';
import { afterColon, numberIn, typePrefix } from '../../records';
import { BASE_BODIES, SHARED_TYPE } from '../../type_ids';
import { sectionsOf } from '../filing';
import { MAIN_BODY_KEYS } from './gadget_sections';
import { grenadeSlot } from './grenades';
import { below, isRarityKey, recordsOf, registerParts, registerRecord, type Walk } from './register';

const REPKIT_SLOTS = ['Resistance', 'Immunity', 'Splat', 'Nova', 'Size', 'Elemental', 'Augment', 'Base'];

/** Files a map of sections and those nested in them. */
export function walkGadgetSections(walk: Walk, map: unknown, above = ''): void {
  for (const [key, section] of sectionsOf(map)) {
    const path = below(above, key);
    for (const record of recordsOf(walk, section, key)) {
      record.partType = slotOf(walk, record, key);
      if (isSharedBody(record)) record.typeId = SHARED_TYPE.enhancement;
      registerRecord(walk.catalogue, record, { path, keepSpawnCodes: true }, true);
    }
    if (isRarityKey(key)) {
      registerParts(walk, section.Rarity, 'Rarity');
      // Filed once more, now without a path: look-ups find these records, and the type's list holds both.
      registerParts(walk, section, key);
    }
    walkGadgetSections(walk, section.part_types, path);
  }
}

/** The usual spelling of a section's key, where it is known. */
function slotOf({ typeId, labels }: Walk, { fullId }: ClassicPartRecord, key: string): string {
  const isOf = (type: number) => typeId === type || fullId.startsWith(`${type}:`);
  if (MAIN_BODY_KEYS.includes(key)) return 'Main Body';
  if (key === 'shield')
    return typeId === SHARED_TYPE.repkit || labels.category === 'repkits' ? 'Shield' : key;
  const slot = isOf(SHARED_TYPE.repkit) && REPKIT_SLOTS.find((name) => name.toLowerCase() === key);
  return slot || (isOf(SHARED_TYPE.grenade) ? grenadeSlot(key) : key);
}

/** Base bodies belong to all enhancements, under whichever maker they are listed. */
function isSharedBody({ partType, fullId }: ClassicPartRecord): boolean {
  const isBaseBody = BASE_BODIES.includes(numberIn(afterColon(fullId)));
  return partType === 'Main Body' && (isBaseBody || typePrefix(fullId) === undefined);
}
