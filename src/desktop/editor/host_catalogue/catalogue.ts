/** The classic editor's part catalogue: item types and their parts, as a game-data export lists them. */

/** One item type. */
export interface ClassicTypeRecord {
  id: number;
  name: string;
  category: string;
  manufacturer?: string | null;
  /** The character of a class mod. */
  context?: string | null;
  /** The sections of the export that lead to the type, joined by " > ". */
  fullPath?: string;
}

/** One tier of a skill; `id` is its part number, at times with the type in front. */
interface SkillTier {
  id?: string | number;
  branch?: string;
}

/** One part. Which of the optional fields it has depends on where it came from. */
export interface ClassicPartRecord {
  /** As the export wrote it: "73", "13:73", or the name of a skill. */
  id: string;
  /** Type and part, as in "13:73". */
  fullId: string;
  typeId: number;
  name: string;
  spawnCode: string;
  string: string;
  stats: string;
  description: string;
  /** The slot, as the export's section is called. */
  partType: string;
  category: string;
  /** Where the part stands in the export. */
  path?: string;
  manufacturer?: string | null;
  rarity?: string | null;
  effects?: string;
  context?: string;
  weaponType?: string;
  legendaryName?: string;
  perkName?: string;
  type?: string;
  compNumericId?: number | null;
  legendaryComp?: string;
  modelName?: string;

  // Skills and their tiers.
  skillName?: string;
  treeName?: string;
  limiter?: string;
  colors?: string;
  /** Of the skill itself: its tiers by keys such as "tier_1". */
  skillIds?: Record<string, SkillTier | undefined>;
  tier?: string;
  branch?: string;

  // Parts of the supplement tables.
  displayName?: string;
  sourceName?: string;
  originalPartType?: string;
  itemType?: string | null;
  slotKey?: string | null;
  searchAliases?: string[];
  serialIndex?: number;
  rootSerialIndex?: number;
}

/** A record of the export, of which nothing is known yet. */
export type Section = Record<string, unknown>;

/** The text "73" and the number 73 are two keys. */
export type PartKey = string | number;

export interface ClassicCatalogue {
  readonly typeIdMap: Map<number, ClassicTypeRecord>;
  /** Each part under several keys. Bare part numbers are shared by all types: check the type of what they give. */
  readonly partsMap: Map<PartKey, ClassicPartRecord>;
  /** In the order of the import. A part that the export holds in two places stands here twice. */
  readonly partsByTypeId: Map<number, ClassicPartRecord[]>;
  /** The export that the maps were made from. */
  gameData: Section | null;
  /** The export's own index from full ids to places in it. */
  globalIdIndex: Section | null;
}

/** The type of a part that has none. It equals no type id, and still serves as the key of a list. */
export const NO_TYPE = Number.NaN;

export function emptyCatalogue(): ClassicCatalogue {
  return {
    typeIdMap: new Map(),
    partsMap: new Map(),
    partsByTypeId: new Map(),
    gameData: null,
    globalIdIndex: null,
  };
}

/** The page's catalogue. It is empty until `processGameData` has run. */
export const classicCatalogue = emptyCatalogue();

const listeners = new Set<() => void>();

/** Calls the listener whenever the page's catalogue gets other contents. */
export const onClassicCatalogue = (listener: () => void) => void listeners.add(listener);

/** Gives the page's catalogue other contents. Its maps stay the same objects, since others hold them. */
export function fillClassicCatalogue(source: ClassicCatalogue): void {
  refill(classicCatalogue.typeIdMap, source.typeIdMap);
  refill(classicCatalogue.partsMap, source.partsMap);
  refill(classicCatalogue.partsByTypeId, source.partsByTypeId);
  classicCatalogue.gameData = source.gameData;
  classicCatalogue.globalIdIndex = source.globalIdIndex;
  for (const listener of listeners) listener();
}

function refill<K, V>(target: Map<K, V>, source: Map<K, V>): void {
  target.clear();
  for (const [key, value] of source) target.set(key, value);
}

/** The first record that passes a test, in the order of the keys. */
export function findPart(
  catalogue: ClassicCatalogue,
  test: (record: ClassicPartRecord) => boolean,
): ClassicPartRecord | undefined {
  for (const record of catalogue.partsMap.values()) if (test(record)) return record;
  return undefined;
}

/** The item types by rising id. */
export function sortedTypes(types: Iterable<ClassicTypeRecord>): ClassicTypeRecord[] {
  return [...types].sort((a, b) => a.id - b.id);
}
