/**
 * The game-data record: everything the editor knows about the game's items, merged from all loaded files.
 * Every merge builds a new record; nobody changes one that is in use.
 * Keys of the maps are in lower case unless the field says otherwise.
 */
export interface GameDataRecord {
  /** Item roots in order of first appearance. */
  readonly rootDefinitions: readonly RootDefinition[];
  readonly statistics: GameDataStatistics;
  /** Dependency tables by name as written, in order of first appearance. */
  readonly subItemsByTable: ReadonlyMap<string, DependencyTable>;
  /** By name as written, such as `Struct_Weapon_…`. */
  readonly multiplierStructs: ReadonlyMap<string, MultiplierStruct>;
  readonly compositionSummary: CompositionSummary | null;
  /** Composition (`root.comp_…`) → names of the loot pools that can drop it. */
  readonly itemPoolIndex: ReadonlyMap<string, ReadonlySet<string>>;
  /** Name part (`np_…`) → display name. */
  readonly invNamePartDisplayNames: ReadonlyMap<string, string>;
  readonly attributeByKey: ReadonlyMap<string, Raw>;
  readonly invStatByKey: ReadonlyMap<string, Raw>;
  readonly uiStatByKey: ReadonlyMap<string, UiStat>;
  /** Skill-tree nodes by node key (`graph|node`). */
  readonly skilltreesNodeByGraphAndName: ReadonlyMap<string, SkillNode>;
  /** Node key → the other nodes of the same graph that show the same skill. */
  readonly skilltreeNodeAliases: ReadonlyMap<string, readonly string[]>;
  readonly uitooltipByKey: ReadonlyMap<string, Raw>;
  /** Table name → row name (both as written) → column in lower case → number. */
  readonly datatableValues: DatatableValues;
  /** The names of the files that belong to the data and have not come yet. */
  readonly missingFiles?: readonly string[];
}

/** A record of a game file as it was parsed. */
export type Raw = Readonly<Record<string, unknown>>;

/** A tag as the game files write it: a text, or a record whose first value is the tag. */
export type RawTag = string | Raw;

/** An item type: a weapon kind of one manufacturer, a shield, a class mod … */
export interface RootDefinition {
  /** As written; compare ignoring case. */
  readonly key: string;
  /** The item type id in serials; none on roots known only from their parts, NaN when unreadable. */
  readonly serialIndex: number | null;
  readonly inv: string | null;
  readonly itembasename: string | null;
  readonly basetype: string | null;
  readonly manufacturer: string | null;
  /** Slot names in the item's own order. */
  readonly parttypes?: readonly string[] | null;
  /** The root's whole record; absent on roots known only from their parts. */
  readonly data?: Raw;
  /** The raw serial-index record, on roots of exported files only. */
  readonly serialindex?: SerialIndexRecord;
  readonly depEntries: readonly DepEntry[];
  readonly sourceFile: string;
  readonly sourceFiles: readonly string[];
}

export interface SerialIndexRecord {
  readonly index?: number | string | null;
  readonly _category?: string;
  readonly _scope?: string;
}

/** An element of a dependency table: a part or composition that may appear on a root. */
export interface TableItem {
  readonly rootKey: string;
  readonly rootSerialIndex: number | null;
  readonly depTableName: string;
  readonly depIndex: number | string | null;
  readonly key: string;
  /** The part number; some files store it as text. `partNumber` in `index.ts` reads it. */
  readonly serialIndex: number | string | null;
  readonly addtags: readonly RawTag[];
  readonly dependencytags: readonly RawTag[];
  readonly exclusiontags: readonly RawTag[];
  readonly aspects: readonly unknown[];
  /** The whole definition as the game file has it. */
  readonly item: Raw | null;
  readonly debugdisplaydescription?: string;
  readonly multiplierLinks?: readonly MultiplierLink[];
  readonly multipliers?: Multipliers;
}

/** A part or composition as its root lists it. */
export interface DepEntry extends TableItem {
  readonly depTableId: number | string | null;
  readonly serialindex?: SerialIndexRecord | number | string | null;
  readonly _category?: string;
  readonly _scope?: string;
  readonly basetags: readonly RawTag[];
  readonly parttypeselectionrules: Raw | null;
  /** `inv'root.comp_…'` */
  readonly basecomposition: string | null;
  readonly rarity: string | null;
  readonly bexcludefromglobalpooloverride: unknown;
  readonly bexcludefromglobalpool: unknown;
  readonly criterionmethod: unknown;
}

export interface DependencyTable {
  readonly depTableId: number | string | null;
  readonly items: readonly TableItem[];
}

interface GameDataStatistics {
  readonly totalRootDefinitions: number;
  readonly totalSubItems: number;
  readonly dependencyTables: ReadonlyMap<string, TableStatistics>;
  readonly multiplierStructs: number;
}

export interface TableStatistics {
  readonly id: number | string | null;
  readonly count: number;
}

export interface MultiplierStruct {
  readonly rawDefaultProperties: Raw;
  /** Stat key → value. */
  readonly normalized: ReadonlyMap<string, unknown>;
}

export interface MultiplierLink {
  readonly datatable: string;
  readonly rowname: string | null;
  readonly columnRaw: string | null;
  readonly statKey: string | null;
  readonly structCandidate: string | null;
}

/** How a part's contributions combine: `Scale` multiplies, `Add` and `Value` add. */
export type MultiplierBucket = 'Value' | 'Scale' | 'Add';

type Multipliers = {
  readonly [bucket in MultiplierBucket]?: ReadonlyMap<string, readonly MultiplierContribution[]>;
};

export interface MultiplierContribution {
  readonly struct: string;
  readonly value: unknown;
  readonly rowname: string | null;
}

interface CompositionSummary {
  readonly total_compositions: number;
  readonly total_inv_types: number;
  readonly compositions: ReadonlyMap<string, unknown>;
}

/** The texts of a stat line, one for each place where the game shows it. */
export interface UiStat {
  readonly descriptionText: string;
  readonly redtext: string;
  readonly primaryText: string;
  /** What fills the placeholders of `primaryText`. */
  readonly primaryArgSpecs?: ArgSpecs;
}

/** Placeholder → the attribute whose value fills it, and how it is written. */
export type ArgSpecs = ReadonlyMap<string, ArgSpec>;

export interface ArgSpec {
  readonly attributedef: string;
  readonly bdisplayaspercentage: boolean;
  readonly bdisplayplussign: boolean;
}

export interface SkillNode {
  readonly character?: string;
  readonly tooltipRef?: string;
  readonly iconAsset?: string;
}

export type DatatableRow = ReadonlyMap<string, number>;
type DatatableValues = ReadonlyMap<string, ReadonlyMap<string, DatatableRow>>;
