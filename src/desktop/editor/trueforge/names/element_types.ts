import { isRecord, isText } from '../../gamedata/merge/tables';
import type { Raw } from '../../gamedata/record';
import { ELEMENT_SLOTS } from '../roots/slot_order';
import type { LinePart } from '../rules/line_part';
import { lowerTags } from '../rules/tags';
import { aspectsOf } from './part_names';

/** The elements in which items deal damage, in the order in which they are listed. */
export const VALIDATION_ELEMENT_ORDER = ['normal', 'fire', 'cryo', 'shock', 'corrosive', 'radiation'];

const DAMAGE_COLORS: ReadonlyMap<string, string> = new Map([
  ['fire', '#e87830'],
  ['shock', '#60a8ff'],
  ['cryo', '#70d8e8'],
  ['corrosive', '#90d030'],
  ['radiation', '#b8c830'],
  ['normal', '#a8a8a8'],
]);

/** The colour in which the game writes a damage type. */
export const getDamageTypeColor = (name: string) => DAMAGE_COLORS.get(name.toLowerCase()) ?? 'var(--muted)';

/** The elements that a part gives its item; only parts of the element slots give any. */
export function getElementalDamageTypesForValidationPart(
  part: Pick<LinePart, 'partType' | 'partKey' | 'foundPart'>,
): string[] {
  if (!ELEMENT_SLOTS.includes(part.partType)) return [];
  const { foundPart, partKey } = part;
  const types = foundPart ? aspectsOf(foundPart).flatMap(damageTypesOf) : [];
  // Tags and keys name elements as whole words: `radiation_secondary`, not `firework`.
  const words = [...lowerTags(foundPart?.addtags), partKey?.toLowerCase() ?? ''].flatMap((text) =>
    text.split('_'),
  );
  return VALIDATION_ELEMENT_ORDER.filter((element) => types.includes(element) || words.includes(element));
}

function damageTypesOf({ damagetype, behavior }: Raw): string[] {
  return [damagetype, isRecord(behavior) ? behavior.damagetype : null]
    .filter(isText)
    .map((type) => (/'([^']*)'/.exec(type)?.[1] ?? type).trim().toLowerCase());
}
