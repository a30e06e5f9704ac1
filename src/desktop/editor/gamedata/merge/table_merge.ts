import { mergeDatatables } from '../lookup/datatables';
import { readItemPools } from '../lookup/item_pools';
import { multiplierStruct, parseMultiplierStruct } from '../lookup/multipliers';
import type { GameDataRecord, MultiplierStruct, Raw, SkillNode, UiStat } from '../record';
import type { GameFile } from './merge';
import { collectSkilltreeNodeAliases, mergeSkillNodes } from './skill_trees';
import { mergeUiStats } from './stat_texts';
import { definitions, hasTable, isRecord, isText, tableEntries } from './tables';

/** What the record holds besides the item roots and their parts. */
export type SideTables = Omit<GameDataRecord, 'rootDefinitions' | 'subItemsByTable' | 'statistics'>;

/** Merges all files but raw inventories, in the order given. They stay as they are and can be merged again. */
export function mergeTables(files: readonly GameFile[]): SideTables {
  const merge = new TableMerge();
  for (const file of files) merge.add(file);
  return merge.result(collectSkilltreeNodeAliases(files.map(({ data }) => data)));
}

class TableMerge {
  readonly #structs = new Map<string, MultiplierStruct>();
  readonly #compositions = new Map<string, unknown>();
  #compositionTotals = { total_compositions: 0, total_inv_types: 0 };
  readonly #pools = new Map<string, Set<string>>();
  readonly #partNames = new Map<string, string>();
  readonly #attributes = new Map<string, Raw>();
  readonly #stats = new Map<string, Raw>();
  readonly #uiStats = new Map<string, UiStat>();
  readonly #skillNodes = new Map<string, SkillNode>();
  readonly #tooltips = new Map<string, Raw>();
  readonly #datatables = new Map<string, Map<string, Map<string, number>>>();

  /** The tables that fill the record, in the order in which a file is tested for them. */
  readonly #tables: Readonly<Record<string, (file: Raw) => void>> = {
    inv_stat: (file) => putDefinitions(this.#stats, file, 'inv_stat'),
    ui_stat: (file) => mergeUiStats(this.#uiStats, file),
    skilltrees_data: (file) => mergeSkillNodes(this.#skillNodes, file),
    uitooltipdata: (file) => putDefinitions(this.#tooltips, file, 'uitooltipdata'),
    inv_name_part: (file) => putPartNames(this.#partNames, file),
  };

  add({ name, data }: GameFile): void {
    const struct = parseMultiplierStruct(data);
    if (struct) {
      this.#structs.set(...struct);
      return;
    }
    if (!isRecord(data) || !this.#take(data)) warnOfUnknown(name, data);
  }

  /** Takes what the file is for; answers whether anything was known. */
  #take(file: Raw): boolean {
    if (file.compositions && 'total_compositions' in file) {
      this.#addSummary(file);
      return true;
    }
    for (const table of ['itempoollist', 'itempool'] as const) {
      if (this.#addPools(readItemPools(file, table))) return true;
    }
    const holdsValues = hasTable(file, 'gbx_ue_data_table') || hasTable(file, 'attribute');
    if (holdsValues) {
      mergeDatatables(this.#datatables, file);
      putAttributes(this.#attributes, file);
      return true;
    }
    for (const [table, merge] of Object.entries(this.#tables)) {
      if (!hasTable(file, table)) continue;
      merge(file);
      return true;
    }
    if (MANIFEST_TABLES.some((table) => hasTable(file, table))) return true;
    if (file.metadata) this.#addStructs(file.multiplierStructs);
    return Boolean(file.rootDefinitions);
  }

  #addSummary(file: Raw): void {
    this.#compositionTotals = {
      total_compositions: Number(file.total_compositions) || 0,
      total_inv_types: Number(file.total_inv_types) || 0,
    };
    for (const [key, composition] of Object.entries(file.compositions as object))
      this.#compositions.set(key, composition);
  }

  #addPools(pools: Map<string, Set<string>>): boolean {
    for (const [composition, names] of pools) {
      const known = this.#pools.get(composition);
      if (known) for (const name of names) known.add(name);
      else this.#pools.set(composition, names);
    }
    return pools.size > 0;
  }

  #addStructs(structs: unknown): void {
    for (const [name, struct] of Object.entries(structs ?? {})) {
      if (isRecord(struct) && isRecord(struct.rawDefaultProperties))
        this.#structs.set(name, multiplierStruct(struct.rawDefaultProperties));
    }
  }

  result(skilltreeNodeAliases: Map<string, string[]>): SideTables {
    return {
      multiplierStructs: this.#structs,
      compositionSummary: this.#compositions.size
        ? { ...this.#compositionTotals, compositions: this.#compositions }
        : null,
      itemPoolIndex: this.#pools,
      invNamePartDisplayNames: this.#partNames,
      attributeByKey: this.#attributes,
      invStatByKey: this.#stats,
      uiStatByKey: this.#uiStats,
      skilltreesNodeByGraphAndName: this.#skillNodes,
      skilltreeNodeAliases,
      uitooltipByKey: this.#tooltips,
      datatableValues: this.#datatables,
    };
  }
}

/** Tables of which the record takes nothing; some feed the manifests. */
const MANIFEST_TABLES = [
  'inv_custom',
  'unlockable',
  'challenge_list',
  'challenge',
  'gbx_discovery_location_meta_data',
  'progress_graph_group',
  'progress_graph',
  'mission',
  'missionset',
  'GbxActorPart',
];

function putDefinitions(map: Map<string, Raw>, file: Raw, table: string): void {
  for (const [name, definition] of definitions(file, table)) map.set(name.toLowerCase(), definition);
}

/** Attributes may be lists too; such a one is known by name, and has none of the fields that a record has. */
function putAttributes(map: Map<string, Raw>, file: Raw): void {
  for (const [name, value] of tableEntries(file, 'attribute').flatMap((entry) => Object.entries(entry))) {
    if (typeof value === 'object' && value !== null) map.set(name.toLowerCase(), value as Raw);
  }
}

/** Names read "table, key, name"; the name itself holds no comma. */
function putPartNames(names: Map<string, string>, file: Raw): void {
  for (const [key, { inv_name_part, partname }] of definitions(file, 'inv_name_part')) {
    if (!isText(partname)) continue;
    const name = partname.slice(partname.lastIndexOf(',') + 1).trim();
    if (name) names.set((isText(inv_name_part) ? inv_name_part : key).toLowerCase(), name);
  }
}

function warnOfUnknown(fileName: string, data: unknown): void {
  const record: Raw = isRecord(data) ? data : {};
  console.warn(`Unknown JSON structure in ${fileName}. Skipping.`, {
    hasMetadata: 'metadata' in record,
    hasRootDefinitions: 'rootDefinitions' in record,
    hasInv: 'inv' in record,
    hasInvRecords: hasTable(data, 'inv'),
    topLevelKeys: Object.keys(record).slice(0, 10),
  });
}
