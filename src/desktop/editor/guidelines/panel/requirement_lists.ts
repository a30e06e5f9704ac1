/** What each kind of item is made of, in the order of its cards. In the texts, *stars* mark what is bold. */
import type { Kind } from '../../classic/item_kinds';
import type { Slot } from '../slots';

/** The plain controls that some cards show until their first refresh. */
export interface StaticPicker {
  /** What a screen reader calls the list and the quantity. */
  labels?: readonly [selector: string, quantity?: string];
  selectorOnly?: boolean;
}

export type Card = readonly [slot: Slot, label: string, more?: { picker?: StaticPicker; note?: string }];

export interface RequirementList {
  title: string;
  /** On the title's line. */
  subtitle?: string;
  paragraph?: string;
  rules?: readonly string[];
  /** After those of manufacturer and level. */
  cards: readonly Card[];
  note?: string;
}

/** The cards that are shown only while the item has the part that switches them on. */
export const SWITCHED_CARDS: Readonly<
  Partial<Record<Slot, { id: string; switchedBy: 'hasDaedalusAmmoSwitch' | 'hasMaliwanElementSwitch' }>>
> = {
  daedalusAmmo: { id: 'daedalusAmmoGuideline', switchedBy: 'hasDaedalusAmmoSwitch' },
  maliwanLicensedUnderbarrel: {
    id: 'maliwanLicensedUnderbarrelGuideline',
    switchedBy: 'hasMaliwanElementSwitch',
  },
};

const RARITY_NOTE =
  '*Note:* For ALL Items EXCEPT Enhancement & Class Mod, RARITY is either one of the 4 base rarities OR the Unique Legendary Rarity.';
const FOREGRIP_NOTE =
  '*Note:* Foregrips are INCOMPATIBLE with Daedalus Ammo Switcher. Adding a foregrip anywhere will remove the ability to switch to the other Ammo Type.';

const RARITY: Card = ['rarity', 'Rarity'];
const ELEMENT: Card = ['element', 'Element (TypeID 1)'];
const BODY: Card = ['body', 'Body'];
const BODY_AND_BARREL: readonly Card[] = [
  BODY,
  ['bodyAccessories', 'Body Accessories'],
  ['barrel', 'Barrel'],
  ['barrelAccessories', 'Barrel Accessories'],
];

function repkitCard(slot: Slot, label: string, name = label, selector = `${name} Part Selector`): Card {
  return [slot, label, { picker: { labels: [selector, `Quantity for ${name}`] } }];
}

function selectorCard(slot: Slot, label: string, selector = `${label} Part Selector`): Card {
  return [slot, label, { picker: { labels: [selector], selectorOnly: true } }];
}

export const REQUIREMENT_LISTS: Readonly<Record<Kind, RequirementList>> = {
  isHeavyWeapon: {
    title: 'Heavy Weapons',
    subtitle: 'Similar to how weapons work. Barrels hold the Legendary perks for Heavy Weapons.',
    cards: [RARITY, ...BODY_AND_BARREL, ['firmware244', 'Firmware 244'], ELEMENT],
    note: RARITY_NOTE,
  },
  isRepkit: {
    title: 'Repkits',
    rules: [
      'All Repkits require the *Body - Legendary Perk*',
      'Repkits use Primary and Secondary Perks. When either is not present, MUST include Parts for the Missing Perks',
      '*Missing Primary:* USE Lookup 243, Parts 53, 55, OR 72',
      '*Missing Secondary:* USE Lookup 243, Parts 76, 78, OR 95',
    ],
    cards: [
      RARITY,
      ['baseBody', 'Body - Legendary Perk'],
      repkitCard('elementalResistances243', 'Elemental Resistances'),
      repkitCard('elementalImmunities243', 'Elemental Immunities'),
      repkitCard('elementalSplats243', 'Elemental Splats'),
      repkitCard('elementalNovas243', 'Elemental Novas'),
      repkitCard('size243', 'Size'),
      repkitCard('elemental243', 'Elemental Type (for splats and novas)', 'Elemental Type'),
      repkitCard('parts243', 'Parts 243', 'Parts 243', 'Parts 243 Selector'),
      ['firmware243', 'Firmware 243'],
      ELEMENT,
    ],
    note: RARITY_NOTE,
  },
  isGrenade: {
    title: 'Ordnance',
    rules: [
      'All Ordnance use EITHER the *Base Body* OR the *Legendary Body*',
      'Parts can be Elemental Status, Payload, Augment, Stats',
    ],
    cards: [
      RARITY,
      BODY,
      ['parts245', 'Elemental Status'],
      ['payload245', 'Payload 245', { picker: {} }],
      ['stats245', 'Stats 245', { picker: {} }],
      ['augment245', 'Augment 245', { picker: {} }],
      ['firmware245', 'Firmware 245'],
      ELEMENT,
    ],
    note: RARITY_NOTE,
  },
  isClassMod: {
    title: 'Class Mods',
    cards: [
      ['rarity', 'Rarity And Base Skin'],
      BODY,
      ['skills', 'Skills'],
      ['stat234', 'Stat 234'],
      ['stat2_234', 'Stat2 234'],
      ['statspecial_234', 'Statspecial 234'],
      ['firmware234', 'Firmware 234'],
      ELEMENT,
    ],
  },
  isShield: {
    title: 'Shields',
    rules: [
      `*Important:* For shields, the Base Body and the Legendary Part are the same thing: the main body parts of the shield's own Type ID (e.g. spawn codes like "bor_shield.part_body_energy_lightning", Type ID 300 for Ripper shields)`,
      'Perks are universal for all shield types, Parts are dependent on the shield type. Armor Shields get Armor Shield Parts, Energy Shields get Energy Shield Parts',
      'ALL Perks have 2 variations, a Primary and Secondary. Primary has higher values than Secondary. Can combine Primary AND Secondary for higher stats',
      'Perks can be Elemental Resist, Perks. When no Elemental Resist is used MUST USE Part 246:21',
    ],
    cards: [
      RARITY,
      ['baseBody', 'Base Body / Legendary Part'],
      ['resistance246', 'Resistance'],
      ['primaryPerks246', 'Primary Perks 246'],
      ['secondaryPerks246', 'Secondary Perks 246'],
      ['armor237', 'Armor 237'],
      ['energy248', 'Energy 248'],
      ['firmware246', 'Firmware 246'],
      ELEMENT,
    ],
    note: RARITY_NOTE,
  },
  isEnhancement: {
    title: 'Enhancements',
    rules: [
      'Enhancements use the base body that corresponds to the rarity of the Item, Lookup 247 Parts 76-80',
    ],
    cards: [
      RARITY,
      ['baseBody247', 'Base Body 247'],
      ['legendaryPerks', 'Manufacturer Perks'],
      ['stat_247', 'Stat 247'],
      ['stat2_247', 'Stat2 247'],
      ['stat3_247', 'Stat3 247'],
      ['firmware247', 'Firmware 247'],
      ELEMENT,
    ],
  },
  isWeapon: {
    title: 'Weapons',
    paragraph:
      'Standard weapon structure with Manufacturer, Level, Rarity, Body, Body Accessories, Barrel, Barrel Accessories, Magazine, Scope, Scope Accessory, Grip, Foregrip, Underbarrel, and Stat Modifier.',
    cards: [
      RARITY,
      ...BODY_AND_BARREL,
      ['magazine', 'Magazine'],
      ['scope', 'Scope'],
      ['scopeAccessory', 'Scope Accessory'],
      ['grip', 'Grip'],
      ['foregrip', 'Foregrip', { note: FOREGRIP_NOTE }],
      ['underbarrel', 'Underbarrel'],
      selectorCard('daedalusAmmo', 'Daedalus Ammo Type'),
      selectorCard('maliwanLicensedUnderbarrel', 'Maliwan Licensed Underbarrel'),
      selectorCard('licensedParts', 'Licensed Parts', 'Licensed Parts Selector'),
      ['statModifier', 'Stat Modifier (Pearlescent Stat Bonuses)'],
      ['element', 'Element (Pearlescent Element Overrides)'],
    ],
    note: RARITY_NOTE,
  },
};
