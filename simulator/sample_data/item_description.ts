import { entriesOf, indexOf, partNumber } from '../../src/desktop/editor/gamedata/index';
import type { DepEntry, RootDefinition } from '../../src/desktop/editor/gamedata/record';
import { type ItemCodePart, parseItemLine } from '../../src/desktop/editor/serial/item_line';
import { capitalisedWords } from '../../src/desktop/editor/trueforge/names/part_names';
import { resolveInvCompDisplaySuffix } from '../../src/desktop/editor/trueforge/names/unique_names';
import { lowerTags } from '../../src/desktop/editor/trueforge/rules/tags';
import { ITEM_TYPES } from './game_data/item_types';
import { sampleRecord } from './game_data/record_fixture';

/** What an item-code line tells of its item in this game. */
export interface ItemDescription {
  name: string;
  type: string;
  manufacturer: string;
  /** The class of a class mod. */
  characterClass: string;
  rarity: string;
  level: number;
  /** Empty for an item without an elemental part. */
  element: string;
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

/** The item types that are class mods. */
export const CLASS_IDS = CLASSES.map(([id]) => id);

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

/** The item types that the game can describe. */
export const ITEM_IDS = [...KINDS.keys()];

/** In the order of the numbers in compositions' keys: `comp_01_common`. */
const RARITIES = ['Common', 'Uncommon', 'Rare', 'Epic', 'Legendary', 'Pearlescent'];

const PREFIXES = (
  'Ashen Bitter Borrowed Brass Clever Crooked Distant Faithful Gentle Golden Hollow Humming Idle Jagged Lucky ' +
  'Midnight Patient Quiet Reckless Restless Salted Second Silver Stubborn Sudden Tangled Velvet Wandering Wry'
).split(' ');

/**
 * Reads an item-code line as this game would, from the data that the editor has too; nothing for a kind of item
 * that it does not know. Throws for a line that is none.
 */
export function describeItem(line: string): ItemDescription | undefined {
  const { type, level, parts: written } = parseItemLine(line);
  const index = indexOf(sampleRecord());
  const root = type.startsWith('"') ? index.root(type.slice(1, -1)) : index.rootByNumber(Number(type));
  const kind = KINDS.get(root?.serialIndex ?? 0);
  if (!root || !kind) return undefined;
  const parts = written.flatMap((part) => entriesNamed(part, root)).filter((part) => part !== undefined);
  const composition = parts.find(({ depTableName }) => depTableName === 'inv_comp');
  const grade = Number(/comp_0(\d)/.exec(composition?.key ?? '')?.[1] ?? 1);
  const unique = composition && resolveInvCompDisplaySuffix(sampleRecord(), root, composition);
  return {
    ...kind,
    name: unique || plainName(root, parts),
    rarity: RARITIES[grade - 1]!,
    level,
    element: elementOf(parts),
  };
}

function entriesNamed(part: ItemCodePart, root: RootDefinition): (DepEntry | undefined)[] {
  if (part.type === 'string') return [entriesOf(root).entry(part.value.split('.').at(-1)!)];
  const owner = part.type === 'simple' ? root : indexOf(sampleRecord()).rootByNumber(part.typeId);
  const numbers = part.type === 'array' ? part.values : [part.value];
  return numbers.map((number) => owner && entriesOf(owner).byNumber(number));
}

/** An item that is no unique one has the name of its type, after a word that its parts choose. */
function plainName(root: RootDefinition, parts: readonly DepEntry[]): string {
  const sum = parts.reduce((total, part) => total + (partNumber(part) ?? 0), root.serialIndex ?? 0);
  return `${PREFIXES[sum % PREFIXES.length]} ${sampleRecord().invNamePartDisplayNames.get(`np_${root.key}_base`)}`;
}

/** An elemental part adds the tag "element", and then which one it is. */
function elementOf(parts: readonly DepEntry[]): string {
  const tags = parts.map(({ addtags }) => lowerTags(addtags)).find(([first]) => first === 'element');
  return capitalisedWords(tags?.[1] ?? '');
}
