/** Which slots each kind of item fills, and the steps that fill them. */

import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { SHARED_TYPE } from '../../host_catalogue/type_ids';
import type { Kind } from '../item_kinds';
import { isRarityLike, textsOf } from '../record_words';
import { REPKIT_SLOTS } from '../repkit_parts';
import { addFromCandidates, addPartFromCategory, addRecord } from './adding';
import { categoryHasParts } from './candidates';
import {
  type Generation,
  getPartId,
  heldParts,
  isSharedEnhancementPart,
  partsFromType,
  recordsOfType,
} from './generation';
import { type Category, WEAPON_SLOTS } from './slot_categories';

const OPTIONAL_CHANCE = 0.7;

interface SlotPlan {
  required: readonly Category[];
  optional: readonly Category[];
}

/** The first kind that holds decides. Every plan begins with the rarity. */
const SLOT_PLANS: readonly [kind: Kind, required: readonly Category[], optional: Category[]][] = [
  ['isWeapon', WEAPON_SLOTS, ['manufacturerPerk']],
  ['isHeavyWeapon', ['body', 'bodyAccessory', 'barrel', 'barrelAccessory', 'firmware244'], []],
  ['isShield', ['baseBody', 'primaryPerks246', 'secondaryPerks246', 'firmware246'], ['legendaryPart']],
  ['isGrenade', ['body', 'parts245', 'firmware245'], ['payload', 'augment']],
  ['isClassMod', ['body', 'skills', 'stat234', 'stat2_234', 'statspecial_234', 'firmware234'], []],
  ['isEnhancement', ['baseBody', 'legendaryPerks', 'stat_247', 'stat2_247', 'stat3_247', 'firmware247'], []],
  ['isRepkit', ['baseBody', ...REPKIT_SLOTS, 'parts243', 'firmware243'], ['legendaryPart']],
];

/** What an item of no known kind may have. */
const ANY_SLOT: readonly Category[] = [
  ...WEAPON_SLOTS,
  ...(['manufacturerPerk', 'shield', 'base', 'payload', 'augment', 'core'] as const),
  ...(['skills', 'stat234', 'stat2_234', 'statspecial_234', 'firmware234'] as const),
  ...(['firmware247', 'stat_247', 'stat2_247', 'stat3_247'] as const),
  ...(['baseBody', 'legendaryPart', 'firmware243', 'parts243'] as const),
];

/** The item's slots. A required one needs candidates; for a known kind's optional one the catalogue is searched. */
export function chooseCategoryLists(item: Generation): SlotPlan {
  const withParts = (slots: readonly Category[]) => slots.filter((slot) => categoryHasParts(item, slot));
  const [, required = [], optional = withParts(ANY_SLOT)] = SLOT_PLANS.find(([kind]) => item[kind]) ?? [];
  return { required: withParts(['rarity', ...required]), optional };
}

/** Fills the slots that the item must have. */
export function addRequiredParts(item: Generation, slots: readonly Category[]): void {
  const missing = slots.filter((slot) => !addPartFromCategory(item, slot, { required: true }));
  if (missing.length > slots.length / 2) {
    console.warn(`[QELT] random item: type ${item.typeId} lacks most of its parts:`, missing.join(', '));
  }
}

/** An item that has no rarity yet gets the first that its type lists. */
export function ensureRarityPart(item: Generation): void {
  const isRarity = (record: ClassicPartRecord) =>
    isRarityLike(textsOf(record)) && !isSharedEnhancementPart(item, record);
  if (heldParts(item).some(({ record }) => isRarity(record))) return;
  const first = recordsOfType(item).find(isRarity);
  const isSharedBody = item.isEnhancement && getPartId(item, first)?.typeId === SHARED_TYPE.enhancement;
  if (!first) addFromCandidates(item, 'rarity', { required: true });
  else if (!isSharedBody) addRecord(item, first);
}

/** Gives each of the slots its own chance. */
export function addOptionalParts(item: Generation, slots: readonly Category[]): void {
  for (const slot of slots) if (item.random() < OPTIONAL_CHANCE) addPartFromCategory(item, slot);
}

/** A shield is one of the two, and armor where the catalogue has any. */
export function ensureShieldArmorOrEnergy(item: Generation): void {
  if ([SHARED_TYPE.armorShield, SHARED_TYPE.energyShield].some((type) => partsFromType(item, type).length))
    return;
  if (!addPartFromCategory(item, 'armor237', { required: true })) {
    addPartFromCategory(item, 'energy248', { required: true });
  }
}

/** A heavy weapon's second chance of a firmware. */
export function ensureHeavyWeaponFirmware(item: Generation): void {
  if (partsFromType(item, SHARED_TYPE.heavyWeapon).length === 0) addFromCandidates(item, 'firmware244');
}
