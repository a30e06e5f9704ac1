/** What the selectors offer: makers, the item types of a maker, and the types whose parts can be added. */
import type { Choice } from '../../../../shared/dom/select';
import { groupBy } from '../../../../shared/group_by';
import { lowerText } from '../../../../shared/text';
import { type ClassicCatalogue, type ClassicTypeRecord, sortedTypes } from '../../host_catalogue/catalogue';
import { SHARED_TYPE } from '../../host_catalogue/type_ids';

const CLASS_MODS = 'Class Mods';
const CHARACTERS = ['rafa', 'amon', 'harlowe', 'vex', 'siren', 'c4sh', 'loveless'];
const NEW_BADGE = '  NEW!';

/** A weapon type that exports also list among the enhancements. */
export const STRAY_TYPE = 6;

const PART_SOURCES = new Map<number, string>([
  [SHARED_TYPE.elements, 'Weapon Elements'],
  [SHARED_TYPE.classMod, 'Class Mod Substats'],
  [SHARED_TYPE.armorShield, 'Shield Armor (Shield Part)'],
  [SHARED_TYPE.shield, 'Shield Perks/Firmware (Shield Part)'],
  [SHARED_TYPE.enhancement, 'Enhancement Substats'],
  [SHARED_TYPE.energyShield, 'Shield Energy (Shield Part)'],
]);

/** These are part sources only where the export says so. */
const UNIVERSAL_SOURCES = new Map<number, string>([
  [SHARED_TYPE.repkit, 'Repkit Substats'],
  [SHARED_TYPE.grenade, 'Grenade Substats'],
]);

/** The entry of the manufacturer selector under which a type is offered. */
export function groupOfType({ manufacturer, category }: ClassicTypeRecord): string {
  const isClassMod =
    lowerText(category).includes('class mod') || CHARACTERS.includes(lowerText(manufacturer));
  return !manufacturer || isClassMod ? CLASS_MODS : manufacturer;
}

/** The types that are items, by their group. */
export function groupTypes({ typeIdMap }: ClassicCatalogue): Map<string, ClassicTypeRecord[]> {
  const isItem = ({ id, manufacturer }: ClassicTypeRecord) =>
    !PART_SOURCES.has(id) && manufacturer !== 'Universal';
  return groupBy([...typeIdMap.values()].filter(isItem), groupOfType);
}

/** The makers, marked where one of their types has new parts. */
export function manufacturerChoices(
  groups: ReadonlyMap<string, ClassicTypeRecord[]>,
  typeIdsWithNewParts: ReadonlySet<number>,
): Choice[] {
  const choices = [...groups.keys()].sort().map((name) => {
    const isNew = groups.get(name)?.some(({ id }) => typeIdsWithNewParts.has(id));
    return { value: name, label: name + (isNew ? NEW_BADGE : ''), data: true };
  });
  return [{ value: '', label: 'Select Manufacturer...' }, ...choices];
}

/** Types by rising id, each as "13 - its name". */
export function typeChoices(
  types: Iterable<ClassicTypeRecord>,
  nameOf: (type: ClassicTypeRecord) => string,
): Choice[] {
  return sortedTypes(types).map((type) => ({
    value: String(type.id),
    label: `${type.id} - ${nameOf(type)}`,
    data: true,
  }));
}

/** The item types of one group. */
export function itemTypeChoices(
  group: string,
  types: readonly ClassicTypeRecord[],
  typeIdsWithNewParts: ReadonlySet<number>,
): Choice[] {
  if (!group) return [{ value: '', label: 'Select Manufacturer first...' }];
  const offered = types.filter(({ id }) => id !== STRAY_TYPE || !/enhancement/i.test(group));
  const nameOf = ({ id, name }: ClassicTypeRecord) =>
    (name.toLowerCase() === 'grenade' ? 'Ordnance' : name) + (typeIdsWithNewParts.has(id) ? NEW_BADGE : '');
  return [{ value: '', label: 'Select Type ID...' }, ...typeChoices(offered, nameOf)];
}

/** The item's own type, for a list that lacks it. */
export function unlistedTypeChoice(typeId: number): Choice {
  return { value: String(typeId), label: `${typeId} - (Current Selection)` };
}

/** A type's name behind that of its maker. */
export function fullTypeName({ manufacturer, name }: ClassicTypeRecord): string {
  return manufacturer ? `${manufacturer} ${name}` : name;
}

/** Every type, for the part builder. */
export function partSourceChoices({ typeIdMap }: ClassicCatalogue): Choice[] {
  return [{ value: '0', label: 'All Parts' }, ...typeChoices(typeIdMap.values(), partSourceName)];
}

function partSourceName(type: ClassicTypeRecord): string {
  if (type.id === SHARED_TYPE.heavyWeapon) return 'Heavy Weapon Substats';
  const isUniversal = type.manufacturer === 'Universal' || type.name === 'Firmware';
  return PART_SOURCES.get(type.id) || (isUniversal && UNIVERSAL_SOURCES.get(type.id)) || fullTypeName(type);
}
