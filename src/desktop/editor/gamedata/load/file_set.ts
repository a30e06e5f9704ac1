import type { GameDataRecord } from '../record';

/**
 * The game-data files: one per table of the game and content chunk (0 the base game, 4 and 6 the add-ons).
 * A file is asked for by its key, the table name in lower case and the chunk.
 */
export interface GameDataFile {
  readonly key: string;
  readonly fileName: string;
}

const CAPITALISED: Record<string, string> = {
  itempoollist: 'ItemPoolList',
  resident: 'Resident',
  gbxactorpart: 'GbxActorPart',
  mission: 'Mission',
};

/** The file name that belongs to a key: "Ravor-Data-ItemPoolList4.json" for "itempoollist4". */
export function fileNameOfKey(key: string): string {
  const [, table = key, chunk = ''] = /^(.*?)(\d*)$/.exec(key) ?? [];
  return `Ravor-Data-${CAPITALISED[table] ?? table}${chunk}.json`;
}

/** "inv 0 4" stands for the keys "inv0" and "inv4". */
function files(...tables: string[]): GameDataFile[] {
  return tables.flatMap((row) => {
    const [table, ...chunks] = row.split(' ');
    return (chunks.length ? chunks : ['']).map((chunk) => {
      const key = `${table}${chunk}`;
      return { key, fileName: fileNameOfKey(key) };
    });
  });
}

/** The tables that stand in the same order in both lists below. */
const COMMON_TABLES = [
  'attribute 0 4 6',
  'gbx_ue_data_table 0 4 6',
  'itempool 0 4 6',
  'itempoollist 0 4 6',
  'skilltrees_data 0 4 6',
  'uitooltipdata 0 4 6',
  'resident 0 4 6',
  'gbxactorpart 0 4 6',
  'challenge 0 4 6',
];

/** The files the editor loads, in the order in which it asks for them and merges equals. */
export const LOAD_LIST: readonly GameDataFile[] = files(
  'inv 0 4 6',
  'inv_name_part 0 4 6',
  'inv_stat 0 4',
  'inv_custom 0 4',
  'ui_stat 0 4 6',
  ...COMMON_TABLES,
  'challenge_list 4 6',
  'gbx_discovery_location_meta_data 4 6',
  'mission 0 4 6',
  'missionset 0 4 6',
  'game_region 0 4 6',
  'progress_graph_group 0 4',
  'progress_graph 0 4 6',
);

/** The files a game-data proxy hands out, in the order in which its error replies list them. */
export const PROXY_FILES: readonly GameDataFile[] = files(
  'inv 0 4',
  'inv',
  'inv 6',
  'inv_custom 0 4',
  'inv_name_part 0 4 6',
  'inv_stat 0 4',
  'ui_stat 0 4 6',
  'ui_challenge_list 0',
  ...COMMON_TABLES,
  'challenge_list 0 4 6',
  'mission 0 4 6',
  'missionset 0 4 6',
  'gbx_discovery_location_meta_data 4 6',
  'game_region 0 4 6',
  'progress_graph_group 0 4',
  'progress_graph 0 4 6',
  'progress_graph_group 6',
);

/** The add-on files that carry, among other things, the class mods of item types 402 and 404. */
export const PACK4_FILES: readonly GameDataFile[] = files(
  'inv 4',
  'inv_name_part 4',
  'inv_stat 4',
  'ui_stat 4',
  'attribute 4',
  'gbx_ue_data_table 4',
  'itempool 4',
  'itempoollist 4',
  'skilltrees_data 4',
  'uitooltipdata 4',
);

/** Files that merge before all others, lower numbers first. "inv4" stands in two lines, of which the later counts. */
const PRIORITIES = new Map<string, number>(
  (
    [
      [25, PACK4_FILES.map(({ key }) => key)],
      [10, ['inv0']],
      [20, ['inv4', 'inv4-core']],
      [21, ['inv4-dlc']],
      [26, ['inv_custom0']],
      [27, ['inv_custom4']],
      [30, ['inv6']],
      [40, ['inv']],
      [45, ['progress_graph_group0']],
      [46, ['progress_graph_group4']],
      [50, ['progress_graph0']],
      [51, ['progress_graph4']],
      [52, ['progress_graph6']],
      [53, ['mission0']],
      [54, ['mission4']],
      [55, ['mission6']],
      [56, ['missionset0']],
      [57, ['missionset4']],
      [58, ['missionset6']],
      [59, ['challenge0']],
      [60, ['challenge4']],
      [61, ['challenge6']],
      [62, ['challenge_list4']],
      [63, ['challenge_list6']],
    ] as const
  ).flatMap(([priority, keys]) => keys.map((key) => [`ravor-data-${key}.json`, priority] as const)),
);

const LAST = 100;

/** When a file merges, by its name or path; lower numbers first. */
export function getRavorMergeOrderPriority(name: string): number {
  return PRIORITIES.get(lastSegment(name)) ?? LAST;
}

/** Whether a file of the set holds values or texts for what other files define. */
export const isSupplement = (name: string) =>
  /-(gbx_ue_data_table|attribute|ui_stat|skilltrees_data|uitooltipdata)\d\.json$/.test(name);

/**
 * A file's place in the merge: by priority, then as listed. With the whole file set, the add-ons' values
 * and texts overrule the base game's; files picked by hand go by priority alone.
 */
export function mergePlace(name: string, position: number, wholeSet: boolean): number {
  if (!wholeSet) return getRavorMergeOrderPriority(name) * SPAN + position;
  const listed = LOAD_LIST.findIndex(({ key }) => isFileOfKey(name, key));
  const priority = isSupplement(name) ? LAST : getRavorMergeOrderPriority(name);
  return priority * SPAN + (listed < 0 ? LOAD_LIST.length : listed);
}

/** More than there will ever be files. */
const SPAN = 10_000;

/** Whether a file of the set holds data tables or attributes. */
export const isValueFile = (name: string) => /-(gbx_ue_data_table|attribute)\d\.json$/.test(name);

/** Whether files of a table, such as `itempool`, have not come yet. Then nothing is said of what they may hold. */
export const lacksTable = ({ missingFiles = [] }: Pick<GameDataRecord, 'missingFiles'>, table: string) =>
  missingFiles.some((name) => isOfTable(name, table));

/** Whether a name or path is that of a table's file, of whatever chunk. */
export const isOfTable = (name: string, table: string) =>
  lastSegment(name).replace(/\d*\.json$/, '') === `ravor-data-${table}`;

/** Whether a name or path is that of the table file with this key. */
export function isFileOfKey(name: string, key: string): boolean {
  return lastSegment(name) === fileNameOfKey(key).toLowerCase();
}

function lastSegment(name: string): string {
  return name.slice(name.lastIndexOf('/') + 1).toLowerCase();
}
