/**
 * Holds the table of places in the app that can be searched for, and the search over it. Each
 * entry pairs the words that find it with where it leads: a screen, and optionally a panel or a
 * control there. `findRows` only picks entries; showing them and going there is left to its
 * caller.
 */
export interface FinderRow {
  title: string;
  hint: string;
  /** Further words that find this row. */
  aliases: string;
  /**
   * The name given to `showScreen`. It is searched too, so "more" finds the rows of that screen.
   */
  screen: string;
  /** A control to show on the screen. */
  focus?: string;
  /** A panel to open on the screen. */
  panel?: string;
}

/**
 * `place` is spread last and may be left out; such a row leads just to its screen.
 */
const row = (
  screen: string,
  title: string,
  hint: string,
  aliases: string,
  place: Pick<FinderRow, 'focus' | 'panel'> = {},
): FinderRow => ({ title, hint, aliases, screen, ...place });

/** What the app finder finds, in the order it is shown. */
export const APP_FINDER: readonly FinderRow[] = [
  row(
    'afk',
    'AFK Lobby',
    'Automatic boosts and guest results',
    'afk lobby random guaranteed loot kick accept',
  ),
  row('home', 'Home', 'Status and pairing', 'status pair qr connect'),
  row('boost', 'Boost', 'Max, UVH, serials, rarity', 'max all cash uvh serial rarity'),
  row('boost', 'Instant Drops', 'Boost live toggle', 'instant drops loot', {
    focus: 'instantDropsToggleBtn',
  }),
  row('boost', 'Instant Holds', 'Boost live toggle', 'instant holds interact', {
    focus: 'instantHoldsToggleBtn',
  }),
  row('boost', 'Third Person', 'Client-local camera', 'tpc third person camera', {
    focus: 'thirdPersonToggleBtn',
  }),
  row('boost', 'Combat XP', 'CXP multiplier', 'cxp xp multiplier combat', { focus: 'cxpToggleBtn' }),
  row('quick', 'Quick Menu', 'F7 slots and editor', 'qm f7 slots editor pin'),
  row('codes', 'BL4 Codes', 'Catalog delivery', 'codes lootlemon vuzed modded'),
  row('inventory', 'Inventory', 'Equipped and backpack', 'backpack equipped serials'),
  row('bookmarks', 'Serial Bookmarks', 'Saved @U serials', 'bookmarks saved serials marks'),
  row('travel', 'Map Travel', 'Maps and stations', 'maps stations teleport world'),
  row('travel', 'XYZ Location Bookmarks', 'Save / go coords', 'xyz coords location bookmark farm spot', {
    focus: 'xyzBookmarkPanel',
  }),
  row('movement', 'Movement', 'Speed, jump, fly, loot', 'speed jump fly noclip dash'),
  row('pools', 'Item Pools', 'Spawn from pool', 'itempool spawn pool'),
  row('hoard', 'Hoard Builder', 'Enemy waves', 'hoard waves enemies spawn raid'),
  row('spawn', 'Dev Spawner', 'VEZ actors', 'spawn vez barrel logo actors'),
  row('more', 'Connection Settings', 'Pair QR / Wi-Fi', 'pair qr wifi port gateway connection', {
    panel: 'connectionPanel',
  }),
  row('more', 'Activity Log', 'Recent actions', 'log history activity', { panel: 'activityPanel' }),
  row('more', 'About', 'Version and updates', 'about version update', { panel: 'aboutPanel' }),
];

/** The rows that a search finds, at most twelve; in English and as `translate` shows them. */
export function findRows(query: string, translate: (text: string) => string): FinderRow[] {
  const wanted = query.trim().toLowerCase();
  // Every text includes the empty string, so without this a blank query would match the whole
  // table.
  if (!wanted) return [];
  // The query is looked for as one piece in the joined text, not word by word: "pair qr" finds
  // Home and Connection Settings, while "qr pair" finds neither in English. It may begin or end
  // inside a word, and may run from one field into the next.
  const matches = ({ title, hint, aliases, screen }: FinderRow) =>
    [title, hint, aliases, screen, translate(title), translate(hint)]
      .join(' ')
      .toLowerCase()
      .includes(wanted);
  // Matches are not ranked. They keep the order of the table, which decides what is cut off after
  // twelve and which row comes first.
  return APP_FINDER.filter(matches).slice(0, 12);
}
