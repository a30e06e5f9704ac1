/** Where the items of a save or a profile stand in its text. Everything that reads or changes items starts here. */
import { groupBy } from '../../../../shared/group_by';
import { type Block, childOf, childrenOf, findBlocks, unquoted, writtenValue } from './blocks';

export type ItemLocation = 'backpack' | 'equipped' | 'lost_loot' | 'bank';

/** The places whose items lie in numbered slots, one each. */
export type SlotLocation = 'backpack' | 'bank';

/** One item in one place. Equal serials are common, so only its place tells an item from another. */
export interface SaveInventoryItem {
  readonly location: ItemLocation;
  /** The number of its slot; in lost loot its position, from 0. */
  readonly slot: number;
  /** Its slot's key as written, with its position where the slot holds several: `slot_6[1]`. Empty in lost loot. */
  readonly key: string;
  /** With its leading "@". */
  readonly serial: string;
  readonly flags: string | null;
  readonly state_flags: string | null;
  readonly in_machine: boolean;
  /** Its slot or list entry. */
  readonly block: Block;
  /** A worn item stands in the backpack too: each of the two is the other's copy. */
  copy?: SaveInventoryItem;
}

export interface SaveOutline {
  readonly text: string;
  readonly sections: Readonly<Record<ItemLocation, Block | undefined>>;
  /** In the order of the text. */
  readonly items: readonly SaveInventoryItem[];
}

const SLOT_KEY = /^slot[_ ]*(\d+)$/i;
const SERIAL = /^@?Ug\S{3,}$/;

/** Serials below these keys are no inventory. */
export const NO_INVENTORY = /reward|unknown_items/i;

/** The key of lost loot's list. */
export const LOST_LOOT_LIST = /^items?$/;

let latest: SaveOutline | undefined;

/** The outline of a text; asking again for the same text costs nothing. */
export function readSaveOutline(text: string): SaveOutline {
  if (latest?.text === text) return latest;
  const sections = {
    backpack: findSection(text, 'backpack', 'items'),
    equipped: findSection(text, 'equipped', 'equipped_inventory'),
    lost_loot: findSection(text, 'lost[_ ]?loot'),
    bank: findSection(text, 'bank', 'items'),
  };
  const items = [
    ...slotItems(text, sections.backpack, 'backpack'),
    ...equippedItems(text, sections.equipped),
    ...lostLootItems(text, sections.lost_loot),
    ...slotItems(text, sections.bank, 'bank'),
  ].sort((a, b) => a.block.start - b.block.start);
  linkCopies(items);
  latest = { text, sections, items };
  return latest;
}

/** The slots of a section with their numbers, also those that hold no item. */
export function slotsOf(text: string, section: Block | undefined): { block: Block; slot: number }[] {
  return (section ? childrenOf(text, section) : []).flatMap((block) => {
    const digits = SLOT_KEY.exec(block.key)?.[1];
    return digits === undefined ? [] : { block, slot: Number(digits) };
  });
}

/** The entries of the lost loot list, also those that hold no item. */
export function lostLootEntries(text: string, section: Block | undefined): Block[] {
  const list = section && childOf(text, section, LOST_LOOT_LIST);
  return list ? childrenOf(text, list).filter(({ key }) => !key) : [];
}

/** Whether the game marks a backpack item as one that is worn. */
export const isMarkedAsWorn = ({ flags }: SaveInventoryItem) => flags === '0' || flags === '1';

/** A key of this name counts as the section unless it holds a plain value, as a counter of that name does. */
function findSection(text: string, key: string, parent?: string): Block | undefined {
  for (const { block, above } of findBlocks(text, key)) {
    if (parent && above.length > 0 && above[0] !== parent && above[0] !== 'inventory') continue;
    if (above.some((name) => NO_INVENTORY.test(name))) continue;
    if (/^([{[~]|null$|$)/.test(writtenValue(text, block))) return block;
  }
  return undefined;
}

function slotItems(text: string, section: Block | undefined, location: SlotLocation): SaveInventoryItem[] {
  return slotsOf(text, section).flatMap(({ block, slot }) =>
    readItem(text, block, location, slot, block.key),
  );
}

/** An equipped slot holds a list of items, or the keys of a single one. */
function equippedItems(text: string, section: Block | undefined): SaveInventoryItem[] {
  return slotsOf(text, section).flatMap(({ block, slot }) => {
    const entries = childrenOf(text, block).filter(({ key }) => !key);
    const items = (entries.length > 0 ? entries : [block]).flatMap((entry) =>
      readItem(text, entry, 'equipped', slot, block.key),
    );
    return items.length > 1 ? items.map((item, at) => ({ ...item, key: `${item.key}[${at}]` })) : items;
  });
}

function lostLootItems(text: string, section: Block | undefined): SaveInventoryItem[] {
  return lostLootEntries(text, section)
    .flatMap((entry) => readItem(text, entry, 'lost_loot', 0, ''))
    .map((item, slot) => ({ ...item, slot }));
}

/** The item of a slot or entry; none when it holds no serial. */
function readItem(
  text: string,
  block: Block,
  location: ItemLocation,
  slot: number,
  key: string,
): SaveInventoryItem[] {
  const members = childrenOf(text, block);
  const valueOfKey = (name: string) => {
    const member = members.find((child) => child.key === name);
    return (member && unquoted(writtenValue(text, member))) || null;
  };
  const serial = valueOfKey('serial') ?? '';
  if (!SERIAL.test(serial)) return [];
  return [
    {
      location,
      slot,
      key,
      serial: serial.startsWith('@') ? serial : `@${serial}`,
      flags: valueOfKey('flags'),
      state_flags: valueOfKey('state_flags'),
      in_machine: /^(true|1)$/i.test(valueOfKey('in_machine') ?? ''),
      block,
    },
  ];
}

/** Of several equal items in the backpack, the worn one is the first that is marked so, else the first. */
function linkCopies(items: readonly SaveInventoryItem[]): void {
  const worn = items.filter(({ location }) => location === 'equipped');
  const serials = new Set(worn.map(({ serial }) => serial));
  const carried = groupBy(
    items.filter(({ location, serial }) => location === 'backpack' && serials.has(serial)),
    ({ serial }) => serial,
  );
  for (const item of worn) {
    const free = carried.get(item.serial)?.filter(({ copy }) => !copy) ?? [];
    const copy = free.find(isMarkedAsWorn) ?? free[0];
    if (!copy) continue;
    item.copy = copy;
    copy.copy = item;
  }
}
