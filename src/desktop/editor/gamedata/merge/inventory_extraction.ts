import { leadingInt } from '../../../../shared/text';
import type { DepEntry, Raw, RawTag, RootDefinition, SerialIndexRecord } from '../record';
import { isRecord, listOf, member, tableEntries } from './tables';

/** What one inventory file brings: item roots with their parts, and the same parts by dependency table. */
export interface Inventory {
  readonly roots: readonly ExtractedRoot[];
  readonly tables: ReadonlyMap<string, InventoryTable>;
}

/** A root before the merge notes the files that it came from. */
export type ExtractedRoot = Omit<RootDefinition, 'sourceFile' | 'sourceFiles'>;

export interface InventoryTable {
  readonly id: number | string | null;
  readonly items: readonly DepEntry[];
  /** The number of items that an exported file gives for a table without listing them. */
  readonly count?: number;
}

type Writable<T> = { -readonly [K in keyof T]: T[K] };
type GrowingRoot = Writable<ExtractedRoot> & { depEntries: DepEntry[] };

const DEPENDENCIES = '__dep_entries';

/** Reads the item roots and parts out of a raw inventory table. */
export function extractFromOriginalFormat(file: unknown): Inventory {
  const extraction = new InventoryExtraction();
  for (const entry of tableEntries(file, 'inv')) extraction.add(entry);
  return extraction.inventory();
}

/** The same entry by entry, in file order. */
export class InventoryExtraction {
  readonly #roots = new Map<string, GrowingRoot>();
  readonly #tables = new Map<string, { id: number | string | null; items: DepEntry[] }>();

  inventory(): Inventory {
    return { roots: [...this.#roots.values()], tables: this.#tables };
  }

  add(entry: Raw): void {
    const groups = entry[DEPENDENCIES];
    const own = Object.entries(entry).findLast(([key, value]) => key !== DEPENDENCIES && isRoot(value));
    if (own) {
      const fields = readRoot(own[0], own[1] as Raw);
      const known = this.#roots.get(fields.key);
      const root = known ? Object.assign(known, fields) : { ...fields, depEntries: [] };
      this.#roots.set(fields.key, root);
      this.#addParts(root, groups, false);
      return;
    }
    // Without a root of its own, an entry goes on listing the parts of a root that it names.
    for (const [key, value] of Object.entries(entry)) {
      if (key === DEPENDENCIES) continue;
      if (!this.#roots.has(key) && value == null && Array.isArray(groups))
        this.#roots.set(key, placeholder(key));
      const root = this.#roots.get(key);
      if (root) this.#addParts(root, groups, true);
    }
  }

  #addParts(root: GrowingRoot, groups: unknown, continued: boolean): void {
    for (const group of listOf(groups)) {
      if (!isRecord(group)) continue;
      for (const key in group) {
        const definition = group[key];
        if (!isRecord(definition)) continue;
        const part = readPart(root, group, key, definition, continued);
        root.depEntries.push(part);
        const table = this.#tables.get(part.depTableName);
        if (table) table.items.push(part);
        else this.#tables.set(part.depTableName, { id: part.depTableId, items: [part] });
      }
    }
  }
}

function isRoot(value: unknown): boolean {
  return member(member(value, 'serialindex'), '_scope') === 'Root';
}

function readRoot(key: string, data: Raw): Omit<ExtractedRoot, 'depEntries'> {
  const index = member(data.serialindex, 'index');
  return {
    key,
    serialIndex: typeof index === 'number' ? index : index == null ? null : leadingInt(index, Number.NaN),
    inv: text(data.inv),
    itembasename: text(data.itembasename),
    basetype: text(data.basetype),
    manufacturer: text(data.manufacturer),
    parttypes: Array.isArray(data.parttypes) ? data.parttypes : null,
    data,
  };
}

/** A root of which only the parts are known so far. */
function placeholder(key: string): GrowingRoot {
  return {
    key,
    serialIndex: null,
    inv: null,
    itembasename: key,
    basetype: null,
    manufacturer: null,
    depEntries: [],
  };
}

/** A part out of its group. There are tens of thousands: one plain literal makes them fastest. */
export function readPart(
  root: Pick<ExtractedRoot, 'key' | 'serialIndex'>,
  group: Raw,
  key: string,
  item: Raw,
  continued: boolean,
): DepEntry {
  const raw = item.serialindex;
  const record = isRecord(raw) ? (raw as SerialIndexRecord) : undefined;
  const { debugdisplaydescription: description } = item;
  return {
    rootKey: root.key,
    rootSerialIndex: root.serialIndex,
    depTableName: text(group.depTableName) ?? '',
    depTableId: (group.depTableId as DepEntry['depTableId']) ?? null,
    depIndex: (group.depIndex as DepEntry['depIndex']) ?? null,
    key,
    // Continued lists keep the number as it is written.
    serialIndex: continued ? (record?.index ?? null) : wholeNumber(record ? record.index : raw || null),
    serialindex: continued ? null : ((raw as DepEntry['serialindex']) ?? null),
    _category: record?._category,
    _scope: record?._scope,
    // The group's own list, even an empty one, holds for all its parts.
    addtags: tags(group.addtags, item.addtags),
    dependencytags: tags(group.dependencytags, item.dependencytags),
    exclusiontags: tags(group.exclusiontags, item.exclusiontags),
    basetags: listOf(item.basetags) as RawTag[],
    parttypeselectionrules: (item.parttypeselectionrules as Raw | undefined) ?? null,
    aspects: listOf(item.aspects),
    basecomposition: text(item.basecomposition),
    rarity: text(item.rarity),
    bexcludefromglobalpooloverride: item.bexcludefromglobalpooloverride ?? null,
    bexcludefromglobalpool: item.bexcludefromglobalpool ?? null,
    criterionmethod: item.criterionmethod ?? null,
    debugdisplaydescription: description == null ? undefined : String(description),
    item,
  };
}

const tags = (common: unknown, own: unknown) => listOf(Array.isArray(common) ? common : own) as RawTag[];

function wholeNumber(index: unknown): number | null {
  if (typeof index === 'number') return index;
  const number = Number.parseInt(String(index), 10);
  return Number.isNaN(number) ? null : number;
}

/** A field that is meant to be a text; null when a file has anything else there. */
export function text(value: unknown): string | null {
  return typeof value === 'string' ? value : null;
}
