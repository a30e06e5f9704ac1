/**
 * Builds the mission list of a host midway through the story. Names from the space-separated lists
 * get their title from the name itself and their state from their position in the list, so moving
 * a name changes its state. A few activities and a bounty with fixed states close the list. Each
 * call creates new objects, so changing one result leaves the next untouched.
 */
export interface Mission {
  name: string;
  title: string;
  category: string;
  state: string;
  /** Finished by playing it again and again, so never completed automatically. */
  excluded?: boolean;
  blocked_reason?: string;
}

/** The campaigns' missions in the order in which they are played, by the content they belong to. */
const STORY =
  'Mission_Main_PrisonPrologue Mission_Main_Beach Mission_Main_Grasslands1 Mission_Main_Grasslands2 ' +
  'mission_main_grasslands2b Mission_Main_Mountains1 Mission_Main_Shatteredlands1 Mission_Main_Grasslands3 ' +
  'Mission_Main_Mountains2 mission_main_shatteredlands1b Mission_Main_Mountains2b Mission_Main_Shatteredlands2 ' +
  'Mission_Main_Mountains3 Mission_Main_Shatteredlands3 Mission_Main_SearchForLilith Mission_Main_Elpis ' +
  'Mission_Main_City1 mission_main_city1_b Mission_Main_City2 Mission_Main_City3 mission_main_cityepilogue';
/**
 * Every sixth name from the first is available and the others are locked, so the last one, at 17,
 * is locked as well as blocked.
 */
const ADDED =
  'mission_main_cowbell0 mission_main_cowbell1 Mission_Main_Cowbell2 Mission_Main_Cowbell3 Mission_Main_Cowbell4 ' +
  'Mission_Main_Cowbell5 Mission_Main_Harmonica0 mission_main_harmonica1 Mission_Main_Harmonica2 ' +
  'Mission_main_Harmonica2B Mission_Main_Harmonica3 Mission_Main_Harmonica3_Hotel Mission_Main_Harmonica3_Lava ' +
  'Mission_Main_Harmonica3_Logistics Mission_Main_Harmonica3_Spa Mission_Main_Harmonica3_Theatre ' +
  'Mission_Main_Harmonica4 Mission_DLC_Mandolin';
const SIDES =
  'A_Fair_Trade Bad_Signal Cold_Feet Dead_Letters Empty_Nest Fish_Out Ghost_Shift Hard_Bargain Ink_and_Iron';

/**
 * Dealt out to the side missions in turn; the seventh starts again at "completed".
 */
const STATES = ['completed', 'available', 'locked', 'accepted', 'failed', 'None'];

/** "Grasslands 2b" for "mission_main_grasslands2b". */
function titleOf(name: string): string {
  // The prefix goes first, while its underscores still stand. "Mission_Micro_BackMcCrackyPt1"
  // becomes "Back Mc Cracky Pt 1".
  const words = name
    .replace(/^mission_(main|side|dlc|micro|bounty)_/i, '')
    .replace(/_/g, ' ')
    .replace(/([a-z])([A-Z0-9])/g, '$1 $2');
  return words[0]!.toUpperCase() + words.slice(1);
}

/**
 * The extra fields are spread last, so a title given there replaces the derived one.
 */
const mission = (name: string, category: string, state: string, more: Partial<Mission> = {}): Mission => ({
  name,
  title: titleOf(name),
  category,
  state,
  ...more,
});

/** All missions as a host has them who is in the middle of the story. */
export function missionCatalogue(): Mission[] {
  // Positions 0 to 5 are completed, 6 is active, and the rest are locked.
  const played = 6;
  return [
    ...STORY.split(' ').map((name, at) =>
      mission(name, 'Story', at < played ? 'completed' : at === played ? 'active' : 'locked', {
        ...(at === 0 && { title: 'Guns Blazing' }),
      }),
    ),
    ...ADDED.split(' ').map((name, at) =>
      mission(name, 'DLC', at % 6 ? 'locked' : 'available', {
        ...(name === 'Mission_DLC_Mandolin' && { blocked_reason: 'Ana does not own this content' }),
      }),
    ),
    ...SIDES.split(' ').map((name, at) =>
      mission(`Mission_Side_${name}`, 'Side mission', STATES[at % STATES.length]!),
    ),
    mission('Mission_Micro_BackMcCrackyPt1', 'Activity', 'available', { excluded: true }),
    mission('Mission_Micro_BackMcCrackyPt2', 'Activity', 'unavailable'),
    mission('Mission_Micro_BackMcCrackyPt3', 'Activity', 'unavailable'),
    mission('Mission_Bounty_Night_Courier', 'Bounty', 'active'),
  ];
}
