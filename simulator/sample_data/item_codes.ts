import { encodeSerial } from '../services/serial_format';
import { ITEM_TYPES } from './game_data/item_types';
import { sampleParts } from './item_parts';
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

/** Kinds and manufacturers of the game's files, as players call them. */
const TYPES: Record<string, string> = {
  ps: 'Pistol',
  sm: 'SMG',
  ar: 'Assault Rifle',
  sg: 'Shotgun',
  sr: 'Sniper',
  shield: 'Shield',
  repkit: 'Repkit',
  grenade_gadget: 'Grenade',
  hw: 'Heavy Weapon',
  enhancement: 'Enhancement',
};
const MAKERS: Record<string, string> = {
  atl: 'Atlas',
  bor: 'Ripper',
  cov: 'CoV',
  dad: 'Daedalus',
  hyp: 'Hyperion',
  jak: 'Jakobs',
  mal: 'Maliwan',
  ord: 'Order',
  ted: 'Tediore',
  tor: 'Torgue',
  vla: 'Vladof',
};
const CLASSES: [id: number, name: string][] = [
  [254, 'Siren'],
  [255, 'Paladin'],
  [256, 'Exo Soldier'],
  [259, 'Gravitar'],
  [402, 'Loveless'],
  [404, 'C4SH'],
];

const CLASS_IDS = CLASSES.map(([id]) => id);

/** What the first number of an item-code line says. */
const KINDS = new Map<number, Kind>([
  ...ITEM_TYPES.map(({ id, kind, maker }): [number, Kind] => [
    id,
    { type: TYPES[kind]!, manufacturer: MAKERS[maker]!, characterClass: '' },
  ]),
  ...CLASSES.map(([id, characterClass]): [number, Kind] => [
    id,
    { type: 'Class Mod', manufacturer: '', characterClass },
  ]),
]);

const GRADES = ['Common', 'Uncommon', 'Rare', 'Epic', 'Legendary', 'Pearlescent'];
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
  const id = Number.parseInt(line, 10);
  const kind = KINDS.get(id);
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

/** An item of any kind, and with these parts besides its own; its serial can be read by the simulator's services. */
export function sampleItem(random: Random, further = ''): SampleItem {
  // Class mods come thrice as often, for there are few of them among the many kinds.
  const id = random.pick([...KINDS.keys(), ...CLASS_IDS, ...CLASS_IDS]);
  const start = `${id}, 0, 1, ${random.pick([1, 12, 30, 50, 50, 60, 70])}| 2, ${random.whole(1, 9999)}||`;
  const description = describeItem(start)!;
  const parts = sampleParts(random, id, GRADES.indexOf(description.rarity) + 1).map((part) => `{${part}}`);
  const line = `${start} ${[...parts, further].join(' ').trim()}|`;
  return { ...description, line, serial: encodeSerial(line) };
}
