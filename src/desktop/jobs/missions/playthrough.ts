/** The campaigns by their keys, in the order in which they begin. */
export const CAMPAIGNS = {
  story: 'Story',
  cowbell: 'Vault of the Damned',
  harmonica: 'FL4K and the Last Resort',
  mandolin: 'A Zane To Kill For',
} as const;

type Campaign = keyof typeof CAMPAIGNS;

/** The main missions in the order in which they are played. The game's names mix their cases just so. */
const ORDER: readonly [name: string, campaign: Campaign, route?: 'parallel'][] = [
  ['Mission_Main_PrisonPrologue', 'story'],
  ['Mission_Main_Beach', 'story'],
  ['Mission_Main_Grasslands1', 'story'],
  ['Mission_Main_Grasslands2', 'story'],
  ['mission_main_grasslands2b', 'story', 'parallel'],
  ['Mission_Main_Mountains1', 'story', 'parallel'],
  ['Mission_Main_Shatteredlands1', 'story', 'parallel'],
  ['mission_main_cowbell0', 'cowbell'],
  ['Mission_Main_Harmonica0', 'harmonica'],
  ['Mission_Main_Grasslands3', 'story', 'parallel'],
  ['Mission_Main_Mountains2', 'story', 'parallel'],
  ['mission_main_shatteredlands1b', 'story', 'parallel'],
  ['mission_main_harmonica1', 'harmonica'],
  ['Mission_DLC_Mandolin', 'mandolin'],
  ['mission_main_cowbell1', 'cowbell'],
  ['Mission_Main_Mountains2b', 'story', 'parallel'],
  ['Mission_Main_Shatteredlands2', 'story', 'parallel'],
  ['Mission_Main_Cowbell2', 'cowbell'],
  ['Mission_Main_Harmonica2', 'harmonica'],
  ['Mission_Main_Mountains3', 'story', 'parallel'],
  ['Mission_Main_Shatteredlands3', 'story', 'parallel'],
  ['Mission_Main_Cowbell3', 'cowbell'],
  ['Mission_main_Harmonica2B', 'harmonica'],
  ['Mission_Main_SearchForLilith', 'story'],
  ['Mission_Main_Cowbell4', 'cowbell'],
  ['Mission_Main_Harmonica3', 'harmonica', 'parallel'],
  ['Mission_Main_Harmonica3_Hotel', 'harmonica', 'parallel'],
  ['Mission_Main_Harmonica3_Lava', 'harmonica', 'parallel'],
  ['Mission_Main_Harmonica3_Logistics', 'harmonica', 'parallel'],
  ['Mission_Main_Harmonica3_Spa', 'harmonica', 'parallel'],
  ['Mission_Main_Harmonica3_Theatre', 'harmonica', 'parallel'],
  ['Mission_Main_Elpis', 'story'],
  ['Mission_Main_Harmonica4', 'harmonica', 'parallel'],
  ['Mission_Main_Cowbell5', 'cowbell'],
  ['Mission_Main_City1', 'story'],
  ['mission_main_city1_b', 'story'],
  ['Mission_Main_City2', 'story'],
  ['Mission_Main_City3', 'story'],
  ['mission_main_cityepilogue', 'story'],
];

/** Where a main mission stands in the game. */
interface PlaythroughEntry {
  /** Its place among all main missions, from 0. */
  rank: number;
  /** Its campaign and its number there: "Story 01". */
  label: string;
  /** It lies on one of several routes that can be played in any order. */
  parallel: boolean;
  campaign: Campaign;
}

/** The main missions by the game's names for them. */
export const QeltMissionPlaythrough: ReadonlyMap<string, PlaythroughEntry> = new Map(
  ORDER.map(([name, campaign, route], rank) => {
    const number = ORDER.slice(0, rank + 1).filter((row) => row[1] === campaign).length;
    const label = `${CAMPAIGNS[campaign]} ${String(number).padStart(2, '0')}`;
    return [name, { rank, label, parallel: route === 'parallel', campaign }];
  }),
);
