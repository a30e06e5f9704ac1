import type { ActionData } from '../../bridges/game_contract';
import { searchIn } from '../../shared/game/data_rows';
import { fieldsOf, listOf } from '../../shared/loose_data';
import { textOf } from '../../shared/text';

/** An item as the game reports it. */
type Entry = Record<string, unknown>;

/** What a player wears and carries. */
export interface Belongings {
  equipped: Entry[];
  backpack: Entry[];
}

/** An item as the list shows it. Rows with one id are selected together. */
export interface InventoryRow {
  id: string;
  bucket: keyof Belongings;
  label: string;
  serial: string;
}

/** The last reading, and what is chosen of it. */
export const inventoryState = {
  /** The player who was read, as people read it. */
  owner: '',
  rows: [] as InventoryRow[],
  /** The row that was tapped last, also when that tap took it out of the selection. */
  selected: undefined as InventoryRow | undefined,
  selectedIds: new Set<string>(),
};

const invEntryLabel = ({ summary, label, name, slot_name }: Entry) =>
  [summary, label, name, slot_name].map(textOf).find(Boolean) ?? 'Item';

/** The rows of a reading: what is worn, then the backpack. */
export function invAllRows(belongings: Belongings): InventoryRow[] {
  return (['equipped', 'backpack'] as const).flatMap((bucket) =>
    belongings[bucket].map((entry) => {
      const [label, serial] = [invEntryLabel(entry), textOf(entry.serial)];
      return { id: serial || `${bucket}:${label}`, bucket, label, serial };
    }),
  );
}

export const findInventoryRows = searchIn<InventoryRow>('label', 'serial', 'bucket');

const entriesIn = (list: unknown) => listOf(list).map(fieldsOf);

/** The items in a reply to `read_equipped_serials` or `read_backpack_serials`. */
export const serialEntries = (data: ActionData) => entriesIn(fieldsOf(data.read_serials).entries);

const LAST_WORN_SLOT = 64;

function isWorn({ origin, slot }: Entry): boolean {
  const number = Number(slot);
  return ['equipped', 'active_weapon'].includes(textOf(origin)) || (number >= 0 && number <= LAST_WORN_SLOT);
}

/** The items of a reply: its two lists, else the given ones, else its one list of everything, split. */
export function belongingsIn(data: ActionData, fallback: Partial<Belongings> = {}): Belongings {
  const inventory = fieldsOf(data.inventory);
  const listFor = (bucket: keyof Belongings) =>
    Array.isArray(inventory[bucket]) ? entriesIn(inventory[bucket]) : (fallback[bucket] ?? []);
  const lists = { equipped: listFor('equipped'), backpack: listFor('backpack') };
  if (lists.equipped.length || lists.backpack.length) return lists;
  const entries = serialEntries(data);
  const equipped = entries.filter(isWorn);
  const wornSerials = new Set(equipped.map(({ serial }) => textOf(serial)).filter(Boolean));
  return {
    equipped,
    backpack: entries.filter((entry) => !isWorn(entry) && !wornSerials.has(textOf(entry.serial))),
  };
}
