/*
 * Supplies the cards of two tours as plain data: a walk across the app's tabs that ends in the
 * chooser, and a closer look at arranging panels on the boosting tab. Both functions build a new
 * array on each call and touch neither the page nor the game. The order of the entries is the
 * order of the cards, since drawCard picks a step by its index and takes the progress text and the
 * Finish label from the array's length. Nothing ties the control names in the texts to the
 * controls themselves, so a renamed button needs its text changed here too.
 */
import { panel, step, stepsOn, TOOLBAR, type WalkthroughStep } from './step';

/** The app tour of the classic layout. */
export function classicMainTour(): WalkthroughStep[] {
  // A selector without a leading # gets its step's tab put before it: '.activity-page' on activity
  // becomes '#tab-activity .activity-page', so the tab must be the one that holds the target. The
  // extras steer the card: sdk, on the welcome and Updates steps, makes drawCard ask the host
  // about the install, and revealPanels brings out Essentials beside the lit target panel. The
  // chooser has to stay last. Its empty list leaves nothing to light, and its type disables Next,
  // so a step placed after it could not be reached with that button.
  return [
    step(
      'boosting',
      '#statusBtn',
      'Welcome to Varnokit',
      'Varnokit boosts your lobby, hands out items and edits saves for Borderlands 4.\n\nThe catalog, Serial Tools and the editor work without the game. Everything else needs the game running with the SDK mod installed.\n\nPress Status at any time to check the connection.',
      {
        sdk: true,
        links: [
          { label: 'Download latest release (app + .sdkmod)', address: 'download' },
          { label: 'Open Updates tab (install SDK mod)', action: 'updates-tab' },
        ],
      },
    ),
    step(
      'boosting',
      '#bridgeSummary',
      'Your connection to the game',
      'The app talks to the mod in your game through a bridge. This line tells you whether it answers. If it does not, start the game, load a character and press Status.',
    ),
    step(
      'boosting',
      panel('boost-target'),
      'Boosting',
      'First choose who a boost is for: Local, All Players, Other Players or a Named Player. Then press a button in Essentials or in one of the panels below.',
      { revealPanels: ['boost-essentials'] },
    ),
    step(
      'serial-tools',
      panel('serial-tools-main'),
      'Serial Tools',
      'Every item has a code, its serial. Convert one to readable parts and back here, check it in the Validator, and keep the good ones as bookmarks.',
    ),
    step(
      'hoard-builder',
      '.hoard-builder-page',
      'Hoard Builder',
      'Plan waves of enemies and run them in your game. Each cleared wave starts the next, and Emergency Clear removes everything that was spawned.',
    ),
    step(
      'map-travel',
      panel('travel-main'),
      'Map Travel',
      'Choose a map, then a station on it, and travel there. Places you visit often can be kept as favorites, and positions within a map as bookmarks.',
    ),
    step(
      'player-movement',
      panel('move-presets'),
      'Player Movement',
      'Set speed, jumps, gravity and gliding, or start from a preset. The game only changes when you press Apply Now, and Reset Defaults takes it all back.',
    ),
    step(
      'quick-menu',
      '.section-heading',
      'The in-game Quick Menu',
      'Press F7 in the game for a menu of your favorite actions. This tab edits it, and the + QM buttons on the other tabs add actions to it.',
    ),
    step(
      'updates',
      '.updates-page',
      'Updates',
      'The app, the mod in your game and the catalog data are updated here, each on its own. This is also where you install the mod for the first time.',
      { sdk: true },
    ),
    step(
      'activity',
      '.activity-page',
      'Activity Log',
      'Everything you sent to the game is listed here with its answer. Look here first when a button seems to have done nothing.',
    ),
    step(
      'boosting',
      TOOLBAR,
      'Arrange it your way',
      'Panels can be moved, resized, stacked and hidden. This toolbar holds the tools for that; View → Layout toolbar turns it on and off.',
    ),
    step(
      'boosting',
      [],
      'Where to next?',
      'That was the overview. Pick a walkthrough for a closer look; each one brings you back here.\n\nThe Walkthroughs button in the header opens this list again.',
      { type: 'choices' },
    ),
  ];
}

/** How the classic layout's panels are arranged. */
export function classicLayoutTour(): WalkthroughStep[] {
  // One stepsOn call is enough because each row stands on boosting; a row for another tab would
  // need a step of its own. Other tabs have a toolbar of the same class, and the prefix picks the
  // right one: TOOLBAR becomes '#tab-boosting .qelt-layout-toolbar', while '#viewMenu' keeps its
  // form and is not tied to the tab. Rows that share TOOLBAR light the same place, and just the
  // text changes. The last of the seven rows has index 6, so its card reads 7 / 7 and offers
  // Finish.
  return stepsOn('boosting', [
    [
      TOOLBAR,
      'The layout toolbar',
      'Each tab with panels has this toolbar. Fixed shows them as a plain page, Panels lets you arrange them. Your arrangement is kept for each tab, and apart for wide and narrow windows.',
    ],
    [
      panel('boost-target'),
      'Move and resize',
      'Drag a panel by its title, and resize it by its right or bottom edge. Panels may overlap: the one you click comes to the front.',
    ],
    [
      TOOLBAR,
      'Stack panels',
      'Drop a panel on the center of another, and the two share one place with a tab for each. A dashed outline shows when the drop would stack.',
    ],
    [
      TOOLBAR,
      'Take a stack apart',
      'Drag a tab out of its stack to give that panel its own place again. The ⧉ button does the same for the panel that is showing.',
    ],
    [
      '.qelt-layout-toolbar-actions',
      'Tidy up, reset and lock',
      'Compact closes gaps and clears overlaps. Reset layout brings back the default. Set Arrange to Locked when you are happy, so that nothing moves by accident.',
    ],
    [
      '.qelt-panels-menu',
      'Bring hidden panels back',
      'The ✕ on a panel only hides it. Tick it in the Panels menu, or under View → Panels, and it returns with everything you had entered.',
    ],
    [
      '#viewMenu',
      'The View menu',
      'Change the text size and spacing here, choose which main tabs you see and in which order, or replay a walkthrough whenever you like.',
    ],
  ]);
}
