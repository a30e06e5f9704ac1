/*
 * Supplies the cards of two task tours as plain data: one for hosting an AFK lobby, the other for
 * filling and using the Quick Menu. Both move between tabs, so runs of cards on one tab come from
 * stepsOn and single cards elsewhere from step, spread into one flat array in the order in which
 * the user does the work. Calling them changes nothing in the lobby or the menu; the array only
 * describes what to show and where.
 */
import { panel, step, stepsOn, type WalkthroughStep } from './step';

/** Setting up and running the AFK lobby. */
export function afkTour(): WalkthroughStep[] {
  // The boosting rows are split in two because the catalog card between them stands on bl4-codes,
  // and stepsOn gives one tab to all its rows. The spreads matter: without them a whole group
  // would sit at one index, where drawCard expects a single step. Two rows, one step and nine rows
  // make 12 cards, so the catalog card has index 2 and reads 3 / 12. Each target here is an id and
  // gets no tab prefix, yet the tab must still be right, because the spotlight watches that tab's
  // element for changes in size.
  return [
    ...stepsOn('boosting', [
      [
        '#afkLobbyPanel',
        'Host an AFK lobby',
        'The AFK lobby boosts each guest who joins while you are away. Load your character, make your lobby joinable, and keep the game and this app running.',
      ],
      [
        '#afkLobbyPanel',
        'Choose the boosts',
        'Tick what every joining guest receives, and set the amounts. Currency and keys are added on every join; levels are targets, and higher ones are kept.',
      ],
    ]),
    step(
      'bl4-codes',
      '#bl4AddToAfkBtn',
      'Add loot from the catalog',
      'Filter the catalog and tick the items you want to hand out. This button adds them to the loot pool of the lobby; nothing is sent to anyone yet.',
    ),
    ...stepsOn('boosting', [
      [
        '#afkBookmarks',
        'Add loot from Saved Items',
        'Choose a folder, select items in this list and press Add selected to loot. A whole folder can be added in one go with the buttons below.',
      ],
      [
        '#afkGuaranteedCodes',
        'Guaranteed items',
        'Every guest receives these, whatever their class. They count toward the size of the delivery; repeat a line for extra copies.',
      ],
      [
        '#afkCodes',
        'The loot pool',
        'The rest of each delivery comes from this list, one item code per line. You can paste and edit here, and the list is saved on this PC.',
      ],
      [
        '#afkLootMode',
        'How much loot per guest',
        'Send the whole pool, or a random draw of the size you choose. Class mods in the pool only go to guests who play that character.',
      ],
      [
        '#afkAutoAccept',
        'Accept friend requests',
        'With this on, friend requests are accepted for you, so that new guests can join. Review and save your protected list in SHiFT first.',
      ],
      [
        '#afkAutoKick',
        'Make room for the next guest',
        'Auto-kick is optional. It removes a guest once their boosts are done, which frees the place for someone who is waiting.',
      ],
      [
        '#afkStart',
        'Start and watch',
        'Start AFK Lobby serves everyone who joins, and those already there. Boosts begin once a guest has been loaded for 20 seconds; their progress shows below.',
      ],
      [
        '#afkStop',
        'Stop to make changes',
        'A running lobby keeps the choices it was started with. Stop it, change boosts or loot, and start it again to use the new ones.',
      ],
      [
        '#afkCloseShift',
        'Return to play',
        'The SHiFT menu takes over the controls of the game while it is open. When you are back, stop the lobby and press this button to get them back.',
      ],
    ]),
  ];
}

/** Filling the in-game Quick Menu. */
export function quickMenuTour(): WalkthroughStep[] {
  // The pinning card lists its selectors by preference, and the first that finds something visible
  // is lit. The + QM buttons stand there only while the game is connected, so without it the
  // Essentials panel takes their place, and after that the target panel. Each of the three gets
  // the boosting prefix, which keeps a button on another tab from matching. The first and last
  // cards share '.section-heading', and both mean the heading on quick-menu. Four rows and four
  // single steps make eight cards, the last of which offers Finish.
  return [
    ...stepsOn('quick-menu', [
      [
        '.section-heading',
        'The in-game Quick Menu',
        'Press F7 in the game to open a dock with your favorite actions, and F7 again to close it. It saves you switching to this app in the middle of play.',
      ],
      [
        '#quickMenuStatus',
        'Keys and dock controls',
        'In the dock, choose a page and click a slot to run its action. This line tells you whether the app has read the layout of the dock from your game.',
      ],
      [
        panel('qm-slots'),
        'Pages and slots',
        'The menu has five pages of 21 slots. Select a slot, choose its command, give it a label if you like, and press Save Slot.',
      ],
      [
        '#quickMenuRefreshBtn',
        'You edit the live menu',
        'The layout is kept by the game, so it must be running while you edit. Refresh From Game shows changes that were made in the dock itself.',
      ],
    ]),
    step(
      'boosting',
      ['.qm-add-button', panel('boost-essentials'), panel('boost-target')],
      'Pin actions with + QM',
      'While the game is connected, a + QM button stands beside each action that can be pinned. It puts that action into a slot, with the values you have set.',
    ),
    step(
      'quick-menu',
      panel('qm-modules'),
      'Optional modules',
      'The dock can show extra controls beside its slots, such as the rarity sliders. Turn on those that you want to have at hand in the game.',
    ),
    step(
      'map-travel',
      panel('travel-main'),
      'Travel closes the menu',
      'A journey closes the Quick Menu before the new map loads. That is on purpose: press F7 again once you have arrived.',
    ),
    step(
      'quick-menu',
      '.section-heading',
      'Set up here, use it there',
      'Use this app to search, choose values and arrange your slots. Use the dock for the things that you do again and again while you play.',
    ),
  ];
}
