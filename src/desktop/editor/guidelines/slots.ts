/** A slot is one requirement of an item that parts can meet. A number in its name is the shared type that fills it. */
export type Slot =
  | 'rarity'
  | 'element'
  | 'body'
  | 'baseBody'
  | 'legendaryPart'
  // Weapons
  | 'bodyAccessories'
  | 'barrel'
  | 'barrelAccessories'
  | 'magazine'
  | 'scope'
  | 'scopeAccessory'
  | 'grip'
  | 'foregrip'
  | 'underbarrel'
  | 'daedalusAmmo'
  | 'maliwanLicensedUnderbarrel'
  | 'licensedParts'
  | 'statModifier'
  | 'firmware244'
  // Repkits
  | 'elementalResistances243'
  | 'elementalImmunities243'
  | 'elementalSplats243'
  | 'elementalNovas243'
  | 'size243'
  | 'elemental243'
  | 'parts243'
  | 'firmware243'
  // Ordnance
  | 'parts245'
  | 'payload245'
  | 'stats245'
  | 'augment245'
  | 'firmware245'
  // Class mods
  | 'skills'
  | 'stat234'
  | 'stat2_234'
  | 'statspecial_234'
  | 'firmware234'
  // Shields
  | 'resistance246'
  | 'primaryPerks246'
  | 'secondaryPerks246'
  | 'armor237'
  | 'energy248'
  | 'firmware246'
  // Enhancements
  | 'baseBody247'
  | 'legendaryPerks'
  | 'stat_247'
  | 'stat2_247'
  | 'stat3_247'
  | 'firmware247';

/** What parts are sorted into: the slots, and some groups of candidates that have no card. */
export type Bucket = Slot | 'shield' | 'base' | 'payload' | 'augment' | 'core' | 'perks246';
