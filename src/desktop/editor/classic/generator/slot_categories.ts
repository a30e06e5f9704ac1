/** A category is a slot as the generator knows it. A number in its name is the shared type that fills it. */

import { SHARED_TYPE } from '../../host_catalogue/type_ids';
import type { REPKIT_SLOTS } from '../repkit_parts';

/** The slots of a weapon, in the order in which they are filled. */
export const WEAPON_SLOTS = [
  'body',
  'bodyAccessory',
  'barrel',
  'barrelAccessory',
  'magazine',
  'scope',
  'scopeAccessory',
  'grip',
  'foregrip',
  'underbarrel',
  'statModifier',
] as const;

const { classMod, repkit, heavyWeapon, grenade, shield, enhancement, armorShield, energyShield } =
  SHARED_TYPE;

/** The slots that take parts of any type, each with the types in which a search for it looks. */
const CROSS_TYPE_CATEGORIES = {
  primaryPerks246: [shield],
  secondaryPerks246: [shield],
  firmware246: [shield],
  armor237: [armorShield],
  energy248: [energyShield],
  stat234: [classMod],
  stat2_234: [classMod],
  statspecial_234: [classMod],
  firmware234: [classMod],
  firmware243: [repkit],
  parts243: [repkit],
  firmware245: [grenade],
  parts245: [grenade],
  firmware247: [enhancement],
  stat_247: [enhancement],
  stat2_247: [enhancement],
  stat3_247: [enhancement],
  baseBody247: [enhancement],
  firmware244: [heavyWeapon],
  skills: [254, 255],
};

export type Category =
  | (typeof WEAPON_SLOTS)[number]
  | (typeof REPKIT_SLOTS)[number]
  | keyof typeof CROSS_TYPE_CATEGORIES
  | 'rarity'
  | 'manufacturerPerk'
  | 'shield'
  | 'baseBody'
  | 'legendaryPart'
  | 'legendaryPerks'
  | 'base'
  | 'payload'
  | 'augment'
  | 'core';

/** A table with rows for some categories. */
export type ByCategory<Row> = Readonly<Partial<Record<Category, Row>>>;

/** The other types that serve a slot; none for a slot that takes only the item's own parts. */
export function crossTypesOf(category: Category): readonly number[] | undefined {
  return (CROSS_TYPE_CATEGORIES as ByCategory<number[]>)[category];
}
