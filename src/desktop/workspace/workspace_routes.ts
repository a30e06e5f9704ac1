/** A page of the task layout: one section of a tab, or the whole tab. */
export interface Route {
  label: string;
  tab: string;
  /**
   * Left out, the route stands for the section its tab opens with, or for the whole tab where that
   * has no sections; findRoute resolves it through sectionOf.
   */
  section?: string;
}

interface RouteGroup {
  name: string;
  routes: readonly Route[];
}

/** A subset of a tab's panels that is shown together. Without a list it shows all of them. */
interface Section {
  id: string;
  title: string;
  /**
   * placeUnlisted inserts panels here at run time, so the list has to stay a mutable array.
   */
  panels?: string[];
}

const route = (label: string, tab: string, section?: string): Route => ({ label, tab, section });

/**
 * Order counts, because findRoute returns the first match. A section id that its tab lacks raises
 * no error: sectionOf falls back to the opening section, so the entry would stand for that page.
 */
export const groups: readonly RouteGroup[] = [
  {
    name: 'Party & AFK',
    routes: [
      route('Players & Targets', 'boosting', 'players'),
      route('AFK Lobby', 'boosting', 'afk'),
      route('Party & Chaos', 'combat-vehicle', 'chaos'),
    ],
  },
  {
    name: 'Character & Progression',
    routes: [
      route('Missions & Replay', 'boosting', 'missions'),
      route('Levels, XP & Skills', 'boosting', 'levels'),
      route('Currency & Vault Keys', 'boosting', 'currency'),
      route('Unlocks & Capacity', 'boosting', 'capacity'),
      route('Mayhem, UVH & Challenges', 'boosting', 'challenges'),
      route('Experimental Character Tools', 'boosting', 'experimental'),
    ],
  },
  {
    name: 'Items & Loot',
    routes: [
      route('Inventory & Bank', 'inventory'),
      route('Item Catalog', 'bl4-codes'),
      route('Saved Items & Community', 'serial-tools', 'saved'),
      route('Give Items by Serial', 'boosting', 'rewards'),
      route('Dorv Editor', 'dorv-editor'),
      route('Serial Converter', 'serial-tools', 'convert'),
      route('Item Validation', 'serial-tools', 'validate'),
      route('Ground Loot & Backpack Drops', 'boosting', 'loot'),
      route('Chests & Vendors', 'boosting', 'vendors'),
      route('Drop Rates & Rarity', 'boosting', 'rarity'),
      route('Random Loot Pools', 'item-pool'),
    ],
  },
  {
    name: 'Combat & Survival',
    routes: [
      route('Weapons & Ammo', 'boosting', 'combat'),
      route('God Mode & Action Skills', 'combat-vehicle', 'combat'),
      route('Damage & Repair Kits', 'combat-vehicle', 'tuning'),
    ],
  },
  {
    name: 'Movement & World',
    routes: [
      route('Movement & Flight', 'player-movement', 'movement'),
      route('Player Teleport', 'player-movement', 'teleport'),
      route('Map Travel & Favorites', 'map-travel', 'travel'),
      route('Saved Locations', 'map-travel', 'locations'),
      route('Map Reveal & Fog', 'map-travel', 'reveal'),
      route('Camera & Third Person', 'boosting', 'camera'),
      route('World & Interaction', 'player-movement', 'world'),
    ],
  },
  {
    name: 'Spawning & Encounters',
    routes: [
      route('Spawn Enemies & Objects', 'dev-spawner'),
      route('Hoard Builder', 'hoard-builder'),
      route('Vehicles', 'combat-vehicle', 'vehicles'),
      route('Enemy Actions', 'boosting', 'enemies'),
    ],
  },
  {
    name: 'App & Tools',
    routes: [
      route('In-game F7 Menu', 'quick-menu'),
      route('Mobile Pairing', 'mobile-gateway'),
      route('Updates & Backups', 'updates'),
      route('Activity & Connection', 'activity'),
      route('Help & Report an Issue', 'report'),
      route('Credits', 'credits'),
    ],
  },
];

const section = (id: string, title: string, ...panels: string[]): Section => ({ id, title, panels });
/**
 * One object shared by the tabs that list it. With no panel list, showsPanel accepts whatever
 * panel it is given, while sectionWith and placeUnlisted pass it over. It has to stay behind the
 * other sections, since a tab opens with its first one.
 */
const everything: Section = { id: 'all', title: 'All Controls' };

/** The first section of a tab is the one it opens with. */
export const sections: Readonly<Record<string, readonly Section[]>> = {
  boosting: [
    section('overview', 'Home', 'boost-essentials'),
    section('players', 'Players & Targets', 'boost-target'),
    section('afk', 'AFK Lobby', 'afk-lobby'),
    section('levels', 'Levels, XP & Skills', 'boost-levels', 'boost-combat-xp', 'boost-max-all'),
    section('currency', 'Currency', 'boost-currency'),
    section('capacity', 'Unlocks & Capacity', 'boost-unlocks', 'boost-inventory'),
    section('missions', 'Missions & Replay', 'boost-missions'),
    section('challenges', 'Mayhem, UVH & Challenges', 'boost-uvh', 'boost-challenges'),
    section('rewards', 'Give Items', 'boost-serial'),
    section('loot', 'Ground Loot & Backpack Drops', 'boost-drops', 'boost-ground-loot'),
    section('vendors', 'Chests & Vendors', 'boost-farm'),
    section('rarity', 'Rarity', 'boost-rarity'),
    section('camera', 'Camera', 'boost-debug'),
    section('combat', 'Weapons & Ammo', 'boost-weapon-tests'),
    section('enemies', 'Enemy Actions', 'boost-cheats'),
    section('experimental', 'Experimental', 'boost-late-join'),
    everything,
  ],
  'serial-tools': [
    section('saved', 'Saved Items', 'serial-bookmarks'),
    section('convert', 'Serial Converter', 'serial-tools-main'),
    section('validate', 'Validate Items', 'serial-validator'),
    everything,
  ],
  'player-movement': [
    section(
      'movement',
      'Movement & Flight',
      'move-presets',
      'move-speed',
      'move-jump',
      'move-infjump',
      'move-wall',
      'move-glide',
      'move-flight',
    ),
    section('world', 'World & Interaction', 'move-world', 'move-interaction'),
    section('teleport', 'Player Teleport', 'move-teleport'),
    everything,
  ],
  'map-travel': [
    section('travel', 'Map Travel & Favorites', 'travel-main', 'travel-favorites'),
    section('locations', 'Saved Locations', 'travel-xyz'),
    section('reveal', 'Map Reveal & Fog', 'travel-reveal'),
    everything,
  ],
  'combat-vehicle': [
    section('chaos', 'Party & Chaos', 'dev-target', 'streamer-chaos'),
    section('combat', 'God Mode & Action Skills', 'combat-skill-tests'),
    section('tuning', 'Damage & Repair Kits', 'combat-tuning'),
    section('vehicles', 'Vehicles', 'vehicle-tuning'),
    everything,
  ],
};

const PAGE_TITLES: Readonly<Record<string, string>> = {
  boosting: 'Boosting',
  'dev-spawner': 'Spawn enemies & objects',
  'serial-tools': 'Items & serials',
  'player-movement': 'Movement & world',
  'combat-vehicle': 'Party & gameplay',
  'quick-menu': 'In-game F7 menu',
  'map-travel': 'Map travel',
};

/** A tab's section by its id, else the one it opens with; none for a tab without sections. */
export function sectionOf(tab: string, id?: string): Section | undefined {
  // A missing and an unknown id both end at the first section: sectionOf('serial-tools', 'old')
  // gives "Saved Items".
  return sections[tab]?.find((each) => each.id === id) ?? sections[tab]?.[0];
}

/** The section that holds a panel of a tab. */
export function sectionWith(tab: string, panel: HTMLElement): Section | undefined {
  return sections[tab]?.find(({ panels }) => panels?.includes(panel.dataset.qeltPanel ?? ''));
}

/** The sidebar's entry for a page, with the group that holds it. */
export function findRoute(tab: string, sectionId: string): { group?: RouteGroup; route?: Route } {
  for (const group of groups) {
    // Compares resolved ids, not the route's own field. The tab 'inventory' has no sections, so
    // its route resolves to '' and is found with an empty sectionId.
    const found = group.routes.find(
      (each) => each.tab === tab && (sectionOf(tab, each.section)?.id ?? '') === sectionId,
    );
    if (found) return { group, route: found };
  }
  return {};
}

/**
 * The sidebar's label goes first. The page 'overview' of 'boosting' has no route and takes its
 * section's title, "Home"; a tab that is known nowhere gives its own id.
 */
export function pageTitle(tab: string, sectionId: string): string {
  return (
    findRoute(tab, sectionId).route?.label ?? sectionOf(tab, sectionId)?.title ?? PAGE_TITLES[tab] ?? tab
  );
}

/** Panels that accompany others, and take the full width. */
export const SHARED_PANELS: readonly string[] = [
  'boost-target',
  'boost-result',
  'move-result',
  'move-target',
];

/** Puts each panel of a tab that no section lists beside the one before it in the markup. */
export function placeUnlisted(tab: string, panels: readonly string[]): void {
  const sectionsOfTab = sections[tab] ?? [];
  const listOf = (id = '') => sectionsOfTab.find((each) => each.panels?.includes(id))?.panels;
  // Unlisted panels at the very start of the markup have none before them, so they go behind the
  // first panel of the opening section.
  let before = sectionsOfTab[0]?.panels?.[0];
  // For the panels boost-levels, x and y, with x and y unlisted, x goes in behind boost-levels and
  // then y behind x, so the markup's order is kept. A second run finds both listed and inserts
  // nothing.
  for (const id of panels) {
    if (!listOf(id)) {
      // Skipping leaves `before` as it was, so the next unlisted panel still joins the last one
      // that has a list. 'boost-target' does not get here, since the section 'players' lists it.
      if (SHARED_PANELS.includes(id)) continue;
      const list = listOf(before);
      // The list was found because it holds `before`, so indexOf cannot give -1. This changes the
      // shared `sections`, which is how sectionWith learns of the panel.
      list?.splice(list.indexOf(before!) + 1, 0, id);
    }
    before = id;
  }
}

/** Whether a section shows a panel. */
export function showsPanel({ id, panels }: Section, panel: string): boolean {
  // 'move-result' passes in whatever section is asked about. 'move-target' has no such rule and
  // placeUnlisted lists it nowhere, so it needs a section without a list.
  if (!panels || panels.includes(panel) || panel === 'move-result') return true;
  return panel === 'boost-result' && id !== 'overview' && id !== 'afk';
}

const HISTORY_LIMIT = 60;

/** The pages seen before the current one, for the Back button. */
export class RouteHistory {
  /**
   * Empty until the first visit, which therefore puts nothing on the Back list.
   */
  private current = '';
  private readonly past: string[] = [];

  /** Notes the page that is shown now. Showing the same page again changes nothing. */
  visit(tab: string, sectionId: string): void {
    // back() splits this at the colon, so neither id may contain one. A tab without sections gives
    // 'inventory:', which splits into 'inventory' and ''.
    const next = `${tab}:${sectionId}`;
    if (next === this.current) return;
    if (this.current) this.past.push(this.current);
    // The current page is not counted here. The 61st entry pushes out the oldest.
    if (this.past.length > HISTORY_LIMIT) this.past.shift();
    this.current = next;
  }

  /** Goes back one page, and answers it. */
  back(): { tab: string; section: string } | undefined {
    const last = this.past.pop();
    if (!last) return undefined;
    // The answered page becomes current at once, so visiting it when it is shown changes nothing.
    // After visits to A and B, back() answers A and leaves the list empty; without this line,
    // visiting A would add B to it, and Back would swing between the two.
    this.current = last;
    const [tab = '', sectionId = ''] = last.split(':');
    return { tab, section: sectionId };
  }

  get length(): number {
    return this.past.length;
  }
}
