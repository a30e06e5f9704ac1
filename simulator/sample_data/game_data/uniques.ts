import type { GearKind } from './item_types';

/** A named item: a composition of its own, and one part that only it may have. */
export interface Unique {
  readonly name: string;
  /** The name as keys write it. */
  readonly slug: string;
  readonly description: string;
  readonly redText: string;
}

const list = (names: string) => names.split(', ');

/** One of each list for every weapon, in the order of the item types; the second ones have the second barrel. */
const WEAPONS = [
  list(
    'Slugger, Hot Shot, Aerodramatic, Assembler, Blackout, Discy Business, Enumeration, Extinction, Flash Fuel, ' +
      'Fourier, Light Gun, Manifest, Raiden, Silver Sliver, Triplicate, Long Goodbye, Paper Tiger, Last Orders, ' +
      'Night Bus, Tin Whistle, Cold Call, Fine Print, Rain Check, Half Measure, Second Opinion, Loose Change',
  ),
  list(
    'Accretion, Avarice, Burrow, Clarity, Cormano, Devourer, Draupner, Early Excess, Exhibition, Fish Ward, ' +
      'Hand Frag, Hard Dark, Hot Mod, Ishmael, Kaos, Outback, Petanque, Quattro, Sledge, Stealth, Testament, ' +
      'Open Question, Red Herring, Slow Burn, Wild Goose, Tall Story',
  ),
];

const GEAR: Readonly<Record<GearKind, string[]>> = {
  shield: list(
    'Over Swarm, Exfoliatrix, Wet Blanket, Safe House, Lightning, Thick Skin, Glass House, Storm Door',
  ),
  repkit: list('Blood Iron, Font, Hugger, Outburst, Vitae, House Call, Deep Breath, Second Wind'),
  grenade_gadget: list(
    'Pellet, Pressure Cooker, Buoy, Party Trick, Snow Day, Bad Penny, Jumping Bean, Hot Potato',
  ),
  hw: list('Cannon Brawl, Hippo Gun, Shoals, Loiter'),
  enhancement: list(
    'Duct Tape, Cold Open, Underdog, Hot Press, Spare Key, Tail Wind, Fair Share, Fresh Start, Old Trick, ' +
      'Short Fuse, Bullet Point',
  ),
};

/** Class mods of all characters share these. */
export const CLASS_MOD_UNIQUES = ['Harmonica', 'Tuba'];
const PEARLS = list('Sharkbait, Moonrise, Tidewater, Afterglow, Mother Lode, Undertow');

const unique = (name: string): Unique => ({
  name,
  slug: name.toLowerCase().replace(/[^a-z]/g, ''),
  description: `[secondary]${name}[/secondary] deals more damage for a short while after a kill.`,
  redText: `There is a story behind the ${name.toLowerCase()}. Nobody agrees on it.`,
});

/** The uniques of the item type that stands at this place among its kind; weapons count through all kinds. */
export const weaponUniques = (place: number) => WEAPONS.map((names) => unique(names[place]!));
export const gearUnique = (kind: GearKind, place: number) => unique(GEAR[kind][place]!);
/** Every fifth weapon has a pearlescent one too. */
export const pearl = (place: number) => (place % 5 === 0 ? unique(PEARLS[place / 5]!) : undefined);

export const UNIQUES: readonly Unique[] = [
  ...WEAPONS.flat(),
  ...Object.values(GEAR).flat(),
  ...CLASS_MOD_UNIQUES,
  ...PEARLS,
].map(unique);
