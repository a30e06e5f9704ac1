/**
 * An item may have the parts of its own type and some of the generic types' parts. A part of any other type makes
 * it modded.
 */
import { partNumber } from '../../gamedata/index';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import { ruleFamilyOf } from '../roots/families';
import { ELEMENT_SLOTS, PEARL_SLOTS } from '../roots/slot_order';
import { ownerNumberOf } from '../rules/part_lookup';

/** The item types whose parts an item may have. */
interface PartOrigins {
  /** The numbers of those whose parts may fill any slot, the item's own first. */
  readonly numbers: ReadonlySet<number>;
  /** For parts that a line names without their type: the key of the root that has them. */
  hasKey(rootKey: string): boolean;
  /** For parts that a line names with the number of their type. */
  hasNumber(number: number, partType: string): boolean;
}

const GENERIC =
  /^(?:weapon|shield|enhancement|classmod|grenade|grenade_gadget|heavy_weapon|heavy_weapon_gadget|repair_kit)(?:_|$)/;
const GENERIC_NUMBERED = /^(?:turret_gadget|terminal_gadget)(?:_|$)/;
const TAKES_GENERIC = /_hw$|enhancement|classmod|repair_kit|repkit|grenade_gadget|heavy_weapon_gadget/;
const SHIELD_TYPE = /^shield$|energy_shield|armor_shield/;

/** The numbers of the generic types from which class mods and enhancements take their perks and firmware. */
const GEAR_NUMBERS = [234, 237, 243, 244, 245, 246, 247, 248];
const HEAVY_WEAPON_GADGET = 244;
const SLOTS_FROM_WEAPONS = [...ELEMENT_SLOTS, ...PEARL_SLOTS];
const WEAPON_EXTRAS = ['firmware', 'endgame'];

const known = new WeakMap<GameDataRecord, Map<string, PartOrigins>>();

export function partOriginsOf(data: GameDataRecord, root: RootDefinition): PartOrigins {
  const ofData = remembered(known, data, () => new Map<string, PartOrigins>());
  return remembered(ofData, root.key, () => findPartOrigins(data, root));
}

/** Whether the validator passes a part on an item for where it comes from. */
function hasRightOrigin(data: GameDataRecord, root: RootDefinition, entry: DepEntry): boolean {
  if (entry.rootKey === root.key) return true;
  const owner = ownerNumberOf(data, entry);
  const origins = partOriginsOf(data, root);
  return owner && partNumber(entry) !== null
    ? origins.hasNumber(owner, normalizeDepTableName(entry.depTableName))
    : origins.hasKey(entry.rootKey);
}

/** What stands beside a part that is offered although the validator fails it. */
export const MODDING_WARNING = '⚠ Belongs to the generic weapon: an item with it counts as modded.';

/** The generic weapon's firmware and endgame parts are offered to every weapon, but are of the wrong root there. */
export function isOfferedWithWarning(data: GameDataRecord, root: RootDefinition, entry: DepEntry): boolean {
  const isExtra =
    entry.rootKey === 'weapon' && WEAPON_EXTRAS.includes(normalizeDepTableName(entry.depTableName));
  return isExtra && ruleFamilyOf(root) === 'weapon' && !hasRightOrigin(data, root, entry);
}

/** Whether a part is offered for an item, as far as its origin goes, be it with a warning. */
export function isOffered(data: GameDataRecord, root: RootDefinition, entry: DepEntry): boolean {
  return hasRightOrigin(data, root, entry) || isOfferedWithWarning(data, root, entry);
}

/** The fallback check lets turrets and terminals take generic parts too, and gives heavy weapons' firmware to those alone. */
export function findPartOrigins(data: GameDataRecord, root: RootDefinition, isFallback = false): PartOrigins {
  const key = root.key.toLowerCase();
  const takesGeneric = TAKES_GENERIC.test(key);
  const takesByNumber = takesGeneric || (isFallback && /turret_gadget|terminal_gadget/.test(key));
  const isShield = key.includes('shield');
  const isGear = /classmod|enhancement/.test(key);
  const isHeavy = /_hw$|heavy_weapon/.test(key);

  const numbers = new Set([
    ...(root.serialIndex ? [root.serialIndex] : []),
    ...(isGear ? GEAR_NUMBERS : []),
    ...(isHeavy ? [HEAVY_WEAPON_GADGET] : []),
  ]);
  const weapons = new Set<number>();
  for (const other of data.rootDefinitions) {
    if (!other.serialIndex) continue;
    const name = other.key.toLowerCase();
    const isShared =
      (takesByNumber && (GENERIC.test(name) || GENERIC_NUMBERED.test(name))) ||
      (isShield && SHIELD_TYPE.test(name)) ||
      (isHeavy && name.includes('heavy_weapon'));
    if (isShared) numbers.add(other.serialIndex);
    if (/^weapon(?:_|$)/.test(name)) weapons.add(other.serialIndex);
  }
  return {
    numbers,
    hasKey: (rootKey) =>
      (takesGeneric && GENERIC.test(rootKey)) ||
      (isShield && SHIELD_TYPE.test(rootKey.toLowerCase())) ||
      (isHeavy && /^heavy_weapon(?:_gadget)?$/i.test(rootKey)),
    hasNumber: (number, partType) =>
      numbers.has(number) ||
      (!isFallback && partType === 'firmware' && number === HEAVY_WEAPON_GADGET) ||
      (SLOTS_FROM_WEAPONS.includes(partType) && weapons.has(number)),
  };
}
