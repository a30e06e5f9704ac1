import { groupBy } from '../../../shared/group_by';
import { normalizeDepTableName } from './lookup/slot_name';
import type { DepEntry, GameDataRecord, RootDefinition, TableItem } from './record';
import { remembered } from './remembered';

/** Quick look-ups over one game-data record. Wherever several things share a key, the first in data order wins. */
interface GameIndex {
  /** By root key, ignoring case. */
  root(key: string): RootDefinition | undefined;
  /** By item type id. */
  rootByNumber(number: number): RootDefinition | undefined;
  /** The first root that lists a composition of exactly this key, and the composition. */
  composition(key: string): FoundEntry | undefined;
  /** The composition table's own item of exactly this key. */
  tableComposition(key: string): TableItem | undefined;
  /** The first entry of any root with this key, ignoring case, in any slot or in the given one. */
  entry(key: string, slot?: string): FoundEntry | undefined;
}

interface FoundEntry {
  readonly root: RootDefinition;
  readonly entry: DepEntry;
}

/** Look-ups over the entries of one root. Slots are slot keys, as `normalizeDepTableName` gives them. */
interface RootEntries {
  readonly slots: ReadonlyMap<string, readonly DepEntry[]>;
  /** By part key, ignoring case, in any slot or in the given one. */
  entry(key: string, slot?: string): DepEntry | undefined;
  /** By part number. */
  byNumber(number: number): DepEntry | undefined;
}

const indexes = new WeakMap<GameDataRecord, GameIndex>();
const rootEntries = new WeakMap<RootDefinition, RootEntries>();

/** The index of a record, built at the first call. */
export function indexOf(record: GameDataRecord): GameIndex {
  return remembered(indexes, record, () => buildIndex(record));
}

/** The look-ups over one root's entries, built at the first call; needs no record. */
export function entriesOf(root: RootDefinition): RootEntries {
  return remembered(rootEntries, root, () => indexEntries(root));
}

/** The number that stands for a part in a serial: its serial index, or the raw record's where that is 0 or missing. */
export function partNumber(entry: Pick<DepEntry, 'serialIndex' | 'serialindex'>): number | null {
  const raw = entry.serialindex;
  const fallback = raw !== null && typeof raw === 'object' ? raw.index : null;
  const number = Number.parseInt(String(entry.serialIndex || (fallback ?? entry.serialIndex)), 10);
  return Number.isNaN(number) ? null : number;
}

function buildIndex(record: GameDataRecord): GameIndex {
  const roots = new Map<string, RootDefinition>();
  const rootsByNumber = new Map<number, RootDefinition>();
  const compositions = new Map<string, FoundEntry>();
  const entries = new SlottedEntries<FoundEntry>();
  for (const root of record.rootDefinitions) {
    setFirst(roots, root.key.toLowerCase(), root);
    if (root.serialIndex !== null) setFirst(rootsByNumber, root.serialIndex, root);
    for (const entry of root.depEntries) {
      entries.add(entry, () => ({ root, entry }));
      if (entry.depTableName === 'inv_comp' && !compositions.has(entry.key))
        compositions.set(entry.key, { root, entry });
    }
  }
  const tableCompositions = new Map<string, TableItem>();
  for (const item of record.subItemsByTable.get('inv_comp')?.items ?? []) {
    setFirst(tableCompositions, item.key, item);
  }
  return {
    root: (key) => roots.get(key.toLowerCase()),
    rootByNumber: (number) => rootsByNumber.get(number),
    composition: (key) => compositions.get(key),
    tableComposition: (key) => tableCompositions.get(key),
    entry: (key, slot) => entries.find(key, slot),
  };
}

function indexEntries(root: RootDefinition): RootEntries {
  const entries = new SlottedEntries<DepEntry>();
  const byNumber = new Map<number, DepEntry>();
  for (const entry of root.depEntries) {
    entries.add(entry, () => entry);
    const number = partNumber(entry);
    if (number !== null) setFirst(byNumber, number, entry);
  }
  return {
    slots: groupBy(root.depEntries, ({ depTableName }) => normalizeDepTableName(depTableName)),
    entry: (key, slot) => entries.find(key, slot),
    byNumber: (number) => byNumber.get(number),
  };
}

/** The first entry of each key, ignoring case, in any slot and in each one. */
class SlottedEntries<T> {
  readonly #anywhere = new Map<string, T>();
  readonly #slots = new Map<string, Map<string, T>>();
  /** Tables by their name as written: there are few, and finding out their slot takes longer than all the rest. */
  readonly #tables = new Map<string, Map<string, T>>();

  add({ key: written, depTableName }: DepEntry, make: () => T): void {
    const key = written.toLowerCase();
    if (!this.#anywhere.has(key)) this.#anywhere.set(key, make());
    const table = this.#tables.get(depTableName) ?? this.#tableOf(depTableName);
    if (!table.has(key)) table.set(key, make());
  }

  find(key: string, slot?: string): T | undefined {
    const entries = slot === undefined ? this.#anywhere : this.#slots.get(slot);
    return entries?.get(key.toLowerCase());
  }

  #tableOf(name: string): Map<string, T> {
    const slot = normalizeDepTableName(name);
    const table = remembered(this.#slots, slot, () => new Map<string, T>());
    this.#tables.set(name, table);
    return table;
  }
}

function setFirst<K, V>(map: Map<K, V>, key: K, value: V): void {
  if (!map.has(key)) map.set(key, value);
}
