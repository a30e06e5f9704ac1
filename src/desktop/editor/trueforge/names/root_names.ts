import type { RootDefinition } from '../../gamedata/record';
import { MANUFACTURER_CODES } from '../roots/classify';
import { capitalisedWords } from './part_names';

/** A text without the serial that some game files put before it. */
export const withoutRavorPrefix = (text: string) =>
  text.replace(/^RavorSerialized,\s*[\da-f]{32},\s*/i, '').trim();

/** How users read an item type: by its base name. */
export function rootNameOf({ itembasename, key }: Pick<RootDefinition, 'itembasename' | 'key'>): string {
  const name = itembasename || key;
  return withoutRavorPrefix(name) || name;
}

const WEAPON_TYPES: ReadonlyMap<string, string> = new Map([
  ['sr', 'Sniper Rifle'],
  ['sg', 'Shotgun'],
  ['ps', 'Pistol'],
  ['sm', 'SMG'],
  ['smg', 'SMG'],
  ['ar', 'Assault Rifle'],
]);

/** An item type in words, made from its key: "Vladof Sniper Rifle" of `vla_sr`. */
export function getFriendlyName(rootKey: string): string {
  if (!rootKey) return 'Unknown Item';
  const [maker = '', type, ...rest] = rootKey.split('_');
  if (type === undefined) return capitalisedWords(rootKey);
  const makerName = MANUFACTURER_CODES.get(maker.toLowerCase()) ?? maker.toUpperCase();
  if (type.toLowerCase() === 'hw' || /heavy_weapon_gadget/i.test(rootKey)) return `${makerName} Heavy Weapon`;
  const weapon = WEAPON_TYPES.get(type.toLowerCase());
  return `${makerName} ${weapon ? [weapon, ...rest].join(' ') : capitalisedWords([type, ...rest].join(' '))}`;
}
