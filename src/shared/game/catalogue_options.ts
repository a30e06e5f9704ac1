/** Choices of the item-code catalogue, spelled as the outside catalogue spells them. */

const GEAR = ['Repkit', 'Grenade', 'Shield', 'Enhancement'];

/** The item types that the catalogue takes for each manufacturer of a submission. */
export const RYX_MANUFACTURER_TYPES: Readonly<Record<string, readonly string[]>> = {
  Atlas: ['Enhancement'],
  CoV: ['Enhancement'],
  Daedalus: ['Assault Rifle', 'Pistol', 'Shotgun', 'SMG', ...GEAR],
  Hyperion: ['Enhancement'],
  Jakobs: ['Assault Rifle', 'Pistol', 'Shotgun', 'Sniper', ...GEAR],
  Maliwan: ['Shotgun', 'SMG', 'Sniper', 'Heavy Weapon', ...GEAR],
  Order: ['Assault Rifle', 'Pistol', 'Sniper', ...GEAR],
  Ripper: ['Shotgun', 'SMG', 'Sniper', 'Heavy Weapon', ...GEAR],
  Tediore: ['Assault Rifle', 'Pistol', 'Shotgun', ...GEAR],
  Torgue: ['Assault Rifle', 'Pistol', 'Shotgun', 'Heavy Weapon', ...GEAR],
  Vladof: ['Assault Rifle', 'SMG', 'Sniper', 'Heavy Weapon', ...GEAR],
  Classmod: ['Siren', 'Exo Soldier', 'Gravitar', 'Paladin', 'C4SH', 'Loveless'],
  Unknown: ['AI'],
};

/**
 * Keeps the order in which the manufacturers are written above, so a new entry there also becomes
 * a choice here.
 */
export const RYX_SUBMIT_MANUFACTURERS: readonly string[] = Object.keys(RYX_MANUFACTURER_TYPES);

/**
 * Row matching builds its table of known manufacturers from this list and adds the two names left
 * out here itself.
 */
export const RYX_SEARCH_MANUFACTURERS: readonly string[] = RYX_SUBMIT_MANUFACTURERS.filter(
  (name) => name !== 'Classmod' && name !== 'Unknown',
);

/**
 * Class mods are offered by hero, not by class: the type filter turns "Vex" into Siren, while
 * "Classmod" stands for all classes. A new hero needs an entry in the table of classes as well, or
 * the filter would compare the name with the row's type alone.
 */
export const RYX_SEARCH_TYPE_OPTIONS: readonly string[] = [
  'Assault Rifle',
  'Pistol',
  'Shotgun',
  'SMG',
  'Sniper',
  'Heavy Weapon',
  'Repkit',
  'Grenade',
  'Shield',
  'Enhancement',
  'Classmod',
  'Amon',
  'Harlowe',
  'Vex',
  'Rafa',
  'C4SH',
  'Loveless',
];

/**
 * The names that searching and submitting share. The highest rarity is spelled differently in
 * each, so it is added separately below.
 */
const RARITIES = ['Common', 'Uncommon', 'Rare', 'Epic', 'Legendary'];
export const RYX_SEARCH_RARITIES: readonly string[] = [...RARITIES, 'Pearlescent'];
export const RYX_SUBMIT_RARITIES: readonly string[] = [...RARITIES, 'Pearl'];

/**
 * "Base Game" and "Mixed DLC" must keep this spelling, because the pack label and filter compare
 * with those exact texts. "Stone Demon" and "Bounty Pack 2" are separate choices here, yet the
 * filter treats them as one pack.
 */
export const RYX_DLC_OPTIONS: readonly string[] = [
  'Base Game',
  'Stone Demon',
  'Vault of the Damned',
  'Bounty Pack 2',
  'Bounty Pack 3',
  'Bounty Pack 4',
  'Gilded Glory',
  'Story Pack 1',
  'Harmonica',
  'Non-obtainable',
  'Mixed DLC',
];

/** The filter value for items of any pack but the base game. */
export const ANY_DLC = '__any_dlc__';

/**
 * Puts "Any DLC" right after "Base Game", which turns the 11 choices into 12. Its value differs
 * from its label, so these choices are objects and not plain texts.
 */
export const RYX_DLC_SEARCH_OPTIONS: readonly { value: string; label: string }[] = RYX_DLC_OPTIONS.flatMap(
  (name) => [
    { value: name, label: name },
    ...(name === 'Base Game' ? [{ value: ANY_DLC, label: 'Any DLC' }] : []),
  ],
);

/** What the outside catalogue's own site offers and these tools do not. */
export const RYX_UNSUPPORTED_FIELDS: readonly string[] = [
  'Instant publishing for trusted partners',
  "The owner's 24-hour edit link panel",
  'The automatic chat server prompt',
  "The developers' review pages",
  "The site's own serial reader",
];

/**
 * Rows on a page when the caller gives no size above 0.
 */
export const CATALOG_PAGE_SIZE = 25;
