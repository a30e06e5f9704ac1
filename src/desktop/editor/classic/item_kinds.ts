/** The kinds of item, as far as generator and guidelines agree on them. */
import { SHARED_TYPE, SHIELD_PART_TYPES } from '../host_catalogue/type_ids';

export type Kind =
  'isWeapon' | 'isHeavyWeapon' | 'isShield' | 'isGrenade' | 'isClassMod' | 'isEnhancement' | 'isRepkit';

/** The kinds that an item passes for. The flags are independent: a category may name two kinds, or none. */
export type KindFlags = Readonly<Partial<Record<Kind, boolean>>>;

const SHARED_TYPES: readonly [Kind, readonly number[]][] = [
  ['isEnhancement', [SHARED_TYPE.enhancement]],
  ['isRepkit', [SHARED_TYPE.repkit]],
  ['isGrenade', [SHARED_TYPE.grenade]],
  ['isClassMod', [SHARED_TYPE.classMod]],
  ['isHeavyWeapon', [SHARED_TYPE.heavyWeapon]],
  ['isShield', SHIELD_PART_TYPES],
];

/** The shared types from which an item takes parts. Weapons have none. */
export function sharedTypesOf(kinds: KindFlags): number[] {
  return SHARED_TYPES.flatMap(([kind, types]) => (kinds[kind] ? types : []));
}
