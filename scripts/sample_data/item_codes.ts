import { encodeSerial } from '../../simulator/services/serial_format';
import type { Random } from './random';

/** What an item-code line tells of its item in this game. */
export interface ItemDescription {
  name: string;
  type: string;
  manufacturer: string;
  /** The class of a class mod. */
  characterClass: string;
  rarity: string;
  level: number;
}

export interface SampleItem extends ItemDescription {
  line: string;
  serial: string;
}

type Kind = Pick<ItemDescription, 'type' | 'manufacturer' | 'characterClass'>;

const GEAR_MAKERS = 'Daedalus Jakobs Maliwan Order Ripper Tediore Torgue Vladof';

/** The first number of an item-code line names its kind; each of these groups counts on from its own number. */
const GROUPS: [first: number, type: string, manufacturers: string][] = [
  [2, 'Pistol', 'Daedalus Jakobs Order Tediore Torgue'],
  [7, 'SMG', 'Daedalus Maliwan Ripper Vladof'],
  [11, 'Assault Rifle', 'Daedalus Jakobs Order Vladof Tediore Torgue'],
  [17, 'Shotgun', 'Daedalus Jakobs Maliwan Ripper Tediore Torgue'],
  [23, 'Sniper', 'Jakobs Maliwan Order Ripper Vladof'],
  [243, 'Grenade', 'Tediore'],
  [246, 'Shield', 'Order'],
  [247, 'Enhancement', 'Atlas'],
  [261, 'Repkit', GEAR_MAKERS],
  [269, 'Grenade', GEAR_MAKERS],
  [277, 'Shield', GEAR_MAKERS],
  [285, 'Heavy Weapon', 'Maliwan Ripper Torgue Vladof'],
  [293, 'Enhancement', `Atlas CoV Hyperion ${GEAR_MAKERS}`],
];
const CLASSES: [id: number, name: string][] = [
  [254, 'Siren'],
  [255, 'Paladin'],
  [256, 'Exo Soldier'],
  [259, 'Gravitar'],
  [402, 'Loveless'],
  [404, 'C4SH'],
];
const KINDS = new Map<number, Kind>([
  ...GROUPS.flatMap(([first, type, manufacturers]) =>
    manufacturers
      .split(' ')
      .map((manufacturer, at): [number, Kind] => [first + at, { type, manufacturer, characterClass: '' }]),
  ),
  ...CLASSES.map(([id, characterClass]): [number, Kind] => [
    id,
    { type: 'Class Mod', manufacturer: '', characterClass },
  ]),
]);

const RARITIES = ['Common', 'Uncommon', 'Rare', 'Epic', 'Epic', 'Legendary', 'Legendary', 'Pearlescent'];
const FIRST_WORDS =
  'Ashen Bitter Borrowed Brass Clever Crooked Distant Electric Faithful Gentle Golden Hollow Humming Idle Jagged ' +
  'Lucky Midnight Patient Quiet Reckless Restless Salted Second Silver Stubborn Sudden Tangled Velvet Wandering';
const SECOND_WORDS =
  'Anchor Argument Bargain Beacon Bell Compass Cricket Dagger Echo Ember Falcon Harvest Hornet Lantern Ledger ' +
  'Locket Magpie Mirror Needle Orchard Parade Promise Quarry Riddle Sermon Sparrow Thimble Thunder Whistle Wrench';
const FIRST = FIRST_WORDS.split(' ');
const SECOND = SECOND_WORDS.split(' ');

/** Reads an item-code line as this game would; nothing for a kind of item that it does not know. */
export function describeItem(line: string): ItemDescription | undefined {
  const kind = KINDS.get(Number.parseInt(line, 10));
  if (!kind) return undefined;
  const [, level = '0', , seed = '0'] =
    /^[^,]*,[^,]*,[^,]*,\s*(\d+)\s*\|(\s*\d+\s*,\s*(\d+))?/.exec(line) ?? [];
  const number = Number(seed);
  return {
    ...kind,
    name: `${FIRST[number % FIRST.length]} ${SECOND[number % SECOND.length]}`,
    rarity: RARITIES[number % RARITIES.length]!,
    level: Number(level),
  };
}

/** An item of any kind; its serial can be read by the simulator's services. */
export function sampleItem(random: Random): SampleItem {
  const id = random.pick([...KINDS.keys()]);
  const level = random.pick([1, 12, 30, 50, 50, 60, 70]);
  const parts = Array.from({ length: random.whole(5, 11) }, () => `{${random.whole(1, 95)}}`);
  if (random.chance(0.3))
    parts.push(`{${random.pick([234, 246, 247])}:[${random.whole(1, 50)} ${random.whole(51, 99)}]}`);
  const line = `${id}, 0, 1, ${level}| 2, ${random.whole(1, 9999)}|| ${parts.join(' ')}|`;
  return { ...describeItem(line)!, line, serial: encodeSerial(line) };
}
