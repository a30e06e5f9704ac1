/** A location is a dotted path into an export, such as "characters.Amon.class_mods.Body.parts[0]". */
import { fieldsOf } from '../../../shared/loose_data';
import { normalizePartId, type PartLabels } from './records';
import { CLASS_MOD_NAMES, characterName } from './type_ids';

/** The value at a location; null when there is none. Digits only ever pick from a list. */
export function resolvePath(path: string, data: unknown): unknown {
  if (!path || !data) return null;
  let value: unknown = data;
  for (const piece of path
    .replace(/\[(\d+)\]/g, '.$1')
    .split('.')
    .filter(Boolean)) {
    if (/^\d+$/.test(piece)) value = Array.isArray(value) ? value[Number(piece)] : null;
    else value = Object.hasOwn(fieldsOf(value), piece) ? fieldsOf(value)[piece] : null;
  }
  return value ?? null;
}

/** The entry of a part and its location, found through the export's own index. */
export function getPartFromIndex(
  typeId: number,
  partId: number | string,
  idIndex: unknown,
  gameData: unknown,
): { part: unknown; path: string } | null {
  const { path } = fieldsOf(fieldsOf(idIndex)[normalizePartId(partId, typeId) ?? '']);
  if (typeof path !== 'string') return null;
  const part = resolvePath(path, gameData);
  return part ? { part, path } : null;
}

/** What a location tells of the part that stands there. */
export function describeLocation(location: string, typeId: number): PartLabels & { category: string } {
  const read = (pattern: RegExp) => pattern.exec(location)?.[1];
  const partType = read(/\.part_types\.(.+?)\.parts/) ?? 'Part';
  if (location.startsWith('weapons.manufacturers.')) {
    const weaponType = read(/weapon_types\.(.+?)\.part_types/);
    const manufacturer = read(/^weapons\.manufacturers\.([^.]+)/);
    return { partType, category: 'Weapon', manufacturer, weaponType, context: weaponType };
  }
  if (location.startsWith('characters.')) {
    return {
      partType: read(/class_mods\.(.+?)\.parts/) ?? partType,
      category: 'Class Mod',
      manufacturer: CLASS_MOD_NAMES[typeId] ?? characterName(read(/^characters\.([^.]+)\./) ?? ''),
    };
  }
  if (!location.startsWith('gadgets.')) return { partType, category: 'Weapon' };
  const category = gadgetCategory(read(/^gadgets\.([^.]+)\./)?.toLowerCase() ?? '', location);
  const maker = read(/^gadgets\.enhancements\.([^.]+)\./);
  return { partType, category, manufacturer: maker === 'Universal' ? undefined : maker };
}

function gadgetCategory(folder: string, location: string): string {
  if (/ordo?nance/.test(folder)) return location.includes('grenades') ? 'Grenades' : 'Ordnance';
  if (folder.includes('repkit')) return 'Repkit';
  if (folder.includes('shield')) return 'Shield';
  return folder.includes('enhancement') ? 'Enhancements' : 'Gadget';
}
