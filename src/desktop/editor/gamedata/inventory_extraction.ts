import { leadingInt } from '../../../shared/text';
import type { DepEntry, Raw, RawTag, RootDefinition, SerialIndexRecord } from './record';
import { isRecord, listOf, member, tableEntries } from './tables';

/** What one inventory file brings: item roots with their parts, and the same parts by dependency table. */
export interface Inventory {
  readonly roots: readonly ExtractedRoot[];
  readonly tables: ReadonlyMap<string, InventoryTable>;
}

/** A root before the merge notes the files that it came from. */
export type ExtractedRoot = Omit<RootDefinition, 'sourceFile' | 'sourceFiles' | 'depEntries'> & {
  readonly depEntries: readonly ExtractedPart[];
};

export interface InventoryTable {
  readonly id: number | string | null;
  readonly items: readonly ExtractedPart[];
  /** The number of items that an exported file gives for a table without listing them. */
  readonly count?: number;
}

type PlaceField =
  'rootKey' | 'rootSerialIndex' | 'depTableName' | 'depTableId' | 'depIndex' | 'key' | 'serialIndex' | 'item';

/**
 * A part as a file brings it. What it doesn't say itself stands in its definition, and `completePart`
 * reads it from there: there are tens of thousands of parts, and this half of them is quick to hand over.
 */
export type ExtractedPart = Pick<DepEntry, PlaceField> & Partial<DepEntry>;

type Writable<T> = { -readonly [K in keyof T]: T[K] };
type GrowingRoot = Writable<ExtractedRoot> & { depEntries: ExtractedPart[] };

const DEPENDENCIES = '__dep_entries';

/** Reads the item roots and parts out of a raw inventory table. */
export function extractFromOriginalFormat(file: unknown): Inventory {
  const roots = new Map<string, GrowingRoot>();
  const tables = new Map<string, { id: number | string | null; items: ExtractedPart[] }>();

  const addParts = (root: GrowingRoot, groups: unknown, continued: boolean) => {
    for (const group of listOf(groups)) {
      if (!isRecord(group)) continue;
      for (const key of Object.keys(group)) {
        const definition = group[key];
        if (!isRecord(definition)) continue;
        const part = readPart(root, group, key, definition, continued);
        root.depEntries.push(part);
        const table = tables.get(part.depTableName);
        if (table) table.items.push(part);
        else tables.set(part.depTableName, { id: part.depTableId, items: [part] });
      }
    }
  };

  for (const entry of tableEntries(file, 'inv')) {
    const groups = entry[DEPENDENCIES];
    const own = Object.entries(entry).findLast(([key, value]) => key !== DEPENDENCIES && isRoot(value));
    if (own) {
      const fields = readRoot(own[0], own[1] as Raw);
      const known = roots.get(fields.key);
      const root = known ? Object.assign(known, fields) : { ...fields, depEntries: [] };
      roots.set(fields.key, root);
      addParts(root, groups, false);
      continue;
    }
    // Without a root of its own, an entry goes on listing the parts of a root that it names.
    for (const [key, value] of Object.entries(entry)) {
      if (key === DEPENDENCIES) continue;
      if (!roots.has(key) && !value && Array.isArray(groups)) roots.set(key, placeholder(key));
      const root = roots.get(key);
      if (root) addParts(root, groups, true);
    }
  }
  return { roots: [...roots.values()], tables };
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

const TAG_LISTS = ['addtags', 'dependencytags', 'exclusiontags'] as const;

function readPart(
  root: ExtractedRoot,
  group: Raw,
  key: string,
  item: Raw,
  continued: boolean,
): ExtractedPart {
  const raw = item.serialindex;
  const index = isRecord(raw) ? raw.index : continued ? null : raw || null;
  const part: Writable<ExtractedPart> = {
    rootKey: root.key,
    rootSerialIndex: root.serialIndex,
    depTableName: text(group.depTableName) ?? '',
    depTableId: (group.depTableId as DepEntry['depTableId']) ?? null,
    depIndex: (group.depIndex as DepEntry['depIndex']) ?? null,
    key,
    // Continued lists keep the number as it is written.
    serialIndex: continued ? ((index as DepEntry['serialIndex']) ?? null) : wholeNumber(index),
    item,
  };
  // The group's own list, even an empty one, holds for all its parts.
  for (const name of TAG_LISTS) {
    if (Array.isArray(group[name])) part[name] = group[name] as RawTag[];
  }
  return part;
}

/** A part with all its fields. */
export function completePart(part: ExtractedPart): DepEntry {
  const item = part.item ?? {};
  const serialindex = (item.serialindex as DepEntry['serialindex']) ?? null;
  const record = isRecord(serialindex) ? (serialindex as SerialIndexRecord) : undefined;
  return {
    serialindex,
    _category: record?._category,
    _scope: record?._scope,
    addtags: listOf(item.addtags) as RawTag[],
    dependencytags: listOf(item.dependencytags) as RawTag[],
    exclusiontags: listOf(item.exclusiontags) as RawTag[],
    basetags: listOf(item.basetags) as RawTag[],
    parttypeselectionrules: (item.parttypeselectionrules as Raw | undefined) ?? null,
    aspects: listOf(item.aspects),
    basecomposition: text(item.basecomposition),
    rarity: text(item.rarity),
    bexcludefromglobalpooloverride: item.bexcludefromglobalpooloverride ?? null,
    bexcludefromglobalpool: item.bexcludefromglobalpool ?? null,
    criterionmethod: item.criterionmethod ?? null,
    debugdisplaydescription:
      item.debugdisplaydescription == null ? undefined : String(item.debugdisplaydescription),
    ...part,
  };
}

function wholeNumber(index: unknown): number | null {
  if (typeof index === 'number') return index;
  const number = leadingInt(index, Number.NaN);
  return Number.isNaN(number) ? null : number;
}

function text(value: unknown): string | null {
  return typeof value === 'string' ? value : null;
}
