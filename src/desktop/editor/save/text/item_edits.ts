/** Changes to the items of a save or profile, as splices of its text: lines that an edit does not name stay as they are. */

import type { Splice } from '../../yaml/splices';
import { type Block, childOf, childrenOf, topBlock } from './blocks';
import {
  isMarkedAsWorn,
  LOST_LOOT_LIST,
  lostLootEntries,
  type SaveInventoryItem,
  type SaveOutline,
  type SlotLocation,
  slotsOf,
} from './outline';
import { indented, insertBelow, insertLines, removeBlock, replaceValue, setMember } from './splices';

/** An item that is to be added. Without state flags it counts as unseen. */
interface NewItem {
  readonly serial: string;
  readonly stateFlags?: string;
}

/** Where a section is made when the file has none. */
const SECTION_PATHS: Record<SlotLocation, readonly string[]> = {
  backpack: ['state', 'inventory', 'items', 'backpack'],
  bank: ['domains', 'local', 'shared', 'inventory', 'items', 'bank'],
};

/** The last three keys of such a path may be missing; without those before them the file is of another kind. */
const KEYS_TO_MAKE = 3;

const quoted = (serial: string) => `'${serial.replaceAll("'", "''")}'`;

/** Whether a text can stand in a save as an item's serial. */
export const isSaveSerial = (text: string) => /^@Ug[\w`+/=!$%&*@()[\]{}~^<>?#;-]{3,}$/.test(text);

/** Gives one item another serial; its copy is left alone. */
export function setOwnSerial({ text }: SaveOutline, item: SaveInventoryItem, serial: string): Splice[] {
  return serial === item.serial ? [] : setMember(text, item.block, 'serial', quoted(serial));
}

/** Gives an item and its copy another serial. */
export function setSerial(outline: SaveOutline, item: SaveInventoryItem, serial: string): Splice[] {
  return [item, ...(item.copy ? [item.copy] : [])].flatMap((each) => setOwnSerial(outline, each, serial));
}

/** Sets the state flags of one item; the empty text stands for unseen. */
export function setOwnStateFlags({ text }: SaveOutline, item: SaveInventoryItem, value: string): Splice[] {
  return setMember(text, item.block, 'state_flags', value || null);
}

/** Sets the state flags of an item and of its copy, which in the backpack must be marked as worn for that. */
export function setStateFlags(outline: SaveOutline, item: SaveInventoryItem, value: string): Splice[] {
  const { copy } = item;
  const copies = copy && (copy.location === 'equipped' || isMarkedAsWorn(copy)) ? [copy] : [];
  return [item, ...copies].flatMap((each) => setOwnStateFlags(outline, each, value));
}

/** Says whether an item of the lost loot lies in the machine. */
export function setInMachine({ text }: SaveOutline, item: SaveInventoryItem, inMachine: boolean): Splice[] {
  return setMember(text, item.block, 'in_machine', String(inMachine));
}

/** Takes an item out; its copy stays. An equipped slot stays too, empty. */
export function removeItem(
  { text, sections }: SaveOutline,
  { location, block }: SaveInventoryItem,
): Splice[] {
  if (location === 'equipped' && block.key)
    return [replaceValue(block, '{}'), { from: block.bodyStart, to: block.end, insert: '' }];
  const removal = removeBlock(text, block);
  return location === 'lost_loot' ? countLostLoot(text, sections.lost_loot!, removal, -1) : removal;
}

/** Numbers the backpack's slots from 0 without gaps, in the order of their old numbers. Only keys change. */
export function reindexBackpackSlots({ text, sections }: SaveOutline): Splice[] {
  return slotsOf(text, sections.backpack)
    .sort((a, b) => a.slot - b.slot)
    .flatMap(({ block }, slot) => {
      const key = `slot_${slot}`;
      return block.key === key ? [] : { from: block.head, to: text.indexOf(':', block.head), insert: key };
    });
}

/** The number that the next new slot gets: gaps are not filled. */
function nextSlotNumber({ text, sections }: SaveOutline, location: SlotLocation): number {
  return slotsOf(text, sections[location]).reduce((next, { slot }) => Math.max(next, slot + 1), 0);
}

/** Adds one slot for each item. Nothing when the text has no place for them. */
export function addSlots(
  outline: SaveOutline,
  location: SlotLocation,
  items: readonly NewItem[],
): Splice[] | undefined {
  if (items.length === 0) return [];
  const { text } = outline;
  const first = nextSlotNumber(outline, location);
  const lines = items.flatMap(({ serial, stateFlags }, at) => [
    `slot_${first + at}:`,
    `  serial: ${quoted(serial)}`,
    ...(stateFlags ? [`  state_flags: ${stateFlags}`] : []),
  ]);
  const section = outline.sections[location];
  if (!section) return addSection(text, SECTION_PATHS[location], lines);
  return insertBelow(text, section, lines, childOf(text, section, /^unknown_items/i));
}

/** Adds an item to the lost loot, lying in the machine. Nothing when the text has no place for it. */
export function addLostLoot({ text, sections }: SaveOutline, serial: string): Splice[] | undefined {
  const entry = [`- serial: ${quoted(serial)}`, '  in_machine: true'];
  const section = sections.lost_loot;
  if (!section) return addLostLootSection(text, ['items:', ...entry, 'slots: 1']);
  const list = childOf(text, section, LOST_LOOT_LIST);
  const count = childOf(text, section, /^slots$/);
  if (!list && !count) return insertBelow(text, section, ['items:', ...entry, 'slots: 1']);
  const insertion = list
    ? insertBelow(text, list, entry)
    : insertBelow(text, section, ['items:', ...entry], count);
  return insertion && countLostLoot(text, section, insertion, 1);
}

/** An edit of the lost loot list together with the count that the save keeps of it. */
function countLostLoot(text: string, section: Block, edit: Splice[], change: number): Splice[] {
  const count = lostLootEntries(text, section).length + change;
  return [...edit, ...setMember(text, section, 'slots', String(count))];
}

/** Lost loot stands beside the character's state. */
function addLostLootSection(text: string, lines: readonly string[]): Splice[] | undefined {
  const state = topBlock(text, 'state');
  return state && [insertLines(text, state.end, ['lostloot:', ...indented(2, lines)])];
}

/** Makes the keys of a path that the text lacks, with these lines below the last one. */
function addSection(text: string, path: readonly string[], lines: readonly string[]): Splice[] | undefined {
  let parent = topBlock(text, path[0]!);
  let depth = 1;
  for (; parent && depth < path.length; depth++) {
    const child: Block | undefined = childrenOf(text, parent).find(({ key }) => key === path[depth]);
    if (!child) break;
    parent = child;
  }
  const missing = path.slice(depth);
  if (!parent || missing.length > KEYS_TO_MAKE) return undefined;
  return insertBelow(
    text,
    parent,
    missing.reduceRight((below, key) => [`${key}:`, ...indented(2, below)], lines),
  );
}
