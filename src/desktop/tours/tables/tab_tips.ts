/*
 * Builds the short tours of the tabs as plain lists of steps: selectors to light, a title and a
 * body. tabTours calls the builder of every tab at once and hands the layout flag only to those
 * whose words or targets depend on it. A builder uses stepsOn for rows that share one tab, and
 * step where a single step is made or chosen by itself. tourTables then adds the log line to each
 * result. The selectors are looked up in the page only when a step is prepared or lit, so an
 * element renamed there needs its selector changed here too.
 */
import { panel, step, stepsOn, TOOLBAR, type WalkthroughStep } from './step';
import { mayhemStep } from './workspace_tours';

/** A tab's short tour, and what the chooser and the progress line call it. */
interface TabTour {
  /**
   * Leaves out the word "tips", since it stands on a button among the other choices.
   */
  choice: string;
  /**
   * Not used for the `started` line: tourTables builds that from the key of the entry, as in "Tab
   * walkthrough: map-travel".
   */
  label: string;
  /**
   * Made anew on each call of tabTours. Tour copy from the PC never reaches these steps, because
   * applyTutorialCopy looks its ids up among the full tours only; a patch under 'boosting' finds
   * no steps and is skipped.
   */
  steps: WalkthroughStep[];
}

/** The tips of each tab, in the chooser's order. Some read differently in the task layout. */
export function tabTours(taskLayout: boolean): Record<string, TabTour> {
  // The keys are tab ids, and tourTables carries them over as the keys of its `tabs`.
  // Object.entries keeps text keys in the order they are written, so moving an entry here moves
  // its place in the chooser. A key made only of digits would break that, because such keys are
  // listed first.
  return {
    boosting: { choice: 'Boosting', label: 'Boosting tips', steps: boostingTips(taskLayout) },
    'serial-tools': { choice: 'Serial Tools', label: 'Serial Tools tips', steps: serialTips(taskLayout) },
    inventory: { choice: 'Inventory', label: 'Inventory tips', steps: inventoryTips() },
    'bl4-codes': { choice: 'BL4 Codes', label: 'BL4 Codes tips', steps: catalogueTips() },
    'dorv-editor': { choice: 'Dorv Editor', label: 'Dorv Editor tips', steps: editorTips() },
    'item-pool': { choice: 'Item Pool', label: 'Item Pool tips', steps: itemPoolTips() },
    'dev-spawner': { choice: 'Dev Spawner', label: 'Dev Spawner tips', steps: spawnerTips(taskLayout) },
    'hoard-builder': { choice: 'Hoard Builder', label: 'Hoard Builder tips', steps: hoardTips() },
    'map-travel': { choice: 'Map Travel', label: 'Map Travel tips', steps: travelTips() },
    'player-movement': {
      choice: 'Player Movement',
      label: 'Player Movement tips',
      steps: movementTips(taskLayout),
    },
    activity: { choice: 'Activity Log', label: 'Activity Log tips', steps: activityTips(taskLayout) },
    'mobile-gateway': { choice: 'Mobile Gateway', label: 'Mobile Gateway tips', steps: pairingTips() },
    report: { choice: 'Report', label: 'Report tips', steps: reportTips() },
    updates: { choice: 'Updates', label: 'Updates tips', steps: updateTips(taskLayout) },
  };
}

/** The task layout has nothing to arrange; there the last tip is about getting around. */
function layoutTip(tab: string, taskLayout: boolean): WalkthroughStep {
  // Either branch gives exactly one step on the tab that was passed in, so the callers can append
  // it without counting. The toolbar of the classic layout may be switched off by the user;
  // prepareWalkthroughTarget shows it again when the target lies inside it.
  return taskLayout
    ? step(
        tab,
        '> .workspace-heading',
        'Find related tools',
        'Related pages stand beside this one in the sidebar, and Ctrl+K finds any control. Back returns to where you were. Text size and spacing are under App → View.',
      )
    : step(
        tab,
        TOOLBAR,
        'Arrange this tab',
        'Drag panels by their titles, resize them by their edges, or hide those you never use. The Panels menu brings them back, and Reset layout restores the default.',
      );
}

/**
 * Gives fourteen steps in either layout, because each choice below swaps one step or one text for
 * another and never drops one. Both versions of a step light the same panel, apart from the layout
 * tip at the end; what changes is the wording, since the task layout spreads the panels over
 * pages.
 */
function boostingTips(taskLayout: boolean): WalkthroughStep[] {
  // Takes the bare panel id and makes the selector itself. Single steps are needed here instead of
  // the rows of stepsOn, because the list also holds finished steps from mayhemStep and layoutTip.
  const tip = (id: string, title: string, body: string) => step('boosting', panel(id), title, body);
  // The fifth place shows how the layouts differ. With taskLayout true it is the step from
  // mayhemStep, which covers Mayhem unlocks as well and names the section 'challenges'. With false
  // it is a tip on the tiers alone. Both point at the panel 'boost-uvh'. The challenges tip after
  // it mentions the shared page only in the task layout, so the two texts should be changed
  // together.
  return [
    tip(
      'boost-target',
      'Who receives a boost',
      'Check the connection here, then choose Local, All Players, Other Players or a Named Player. A few actions, such as Reset Skill Tree, are always for the host alone.',
    ),
    taskLayout
      ? tip(
          'boost-essentials',
          'Home and the task pages',
          'Home is a directory of tasks. Each boost has a page of its own, with the choice of players and the result right beside its buttons.',
        )
      : tip(
          'boost-essentials',
          'Essentials',
          'The most used boosts and toggles in one place. Max All follows the chosen scope, while Drop My Backpack only ever empties your own backpack.',
        ),
    tip(
      'boost-ground-loot',
      'Ground loot',
      taskLayout
        ? 'This page gathers ground loot and backpack drops. The players you choose here say around whom loot is pulled, hidden or deleted; Drop My Backpack is always your own.'
        : 'Choose around whom, and how far, loot is collected. Pull drops it at your feet, Hide moves it off the map, and Delete destroys it for good.',
    ),
    tip(
      'boost-farm',
      'Chests and vendors',
      'Spawn, open and close the golden chest, or call up the black market and clear its cooldown. You must be the host to spawn them.',
    ),
    taskLayout
      ? mayhemStep()
      : tip(
          'boost-uvh',
          'UVH tiers',
          'UVH N sends tiers 1 through N for the lobby, one after another. Cancel pauses the run, and Resume goes on with the same players.',
        ),
    tip(
      'boost-challenges',
      'Challenges',
      taskLayout
        ? 'Mayhem, UVH and challenges share this page. Complete selected challenges, a category or all that are not UVH. The progress is permanent, so back up your save first.'
        : 'Complete selected challenges, a category or all that are not UVH. The progress is permanent, so back up your save first.',
    ),
    tip(
      'boost-rarity',
      'Rarity drop weights',
      '100% is the normal rate of a rarity, and 0% removes it from drops. Moving a slider or loading a preset changes nothing until you press Apply.',
    ),
    tip(
      'boost-cheats',
      'Combat and character actions',
      'Kill All Enemies clears the fight around you. Experience, levels, cash and Eridium can be given in exact amounts or raised to their maximum.',
    ),
    tip(
      'boost-combat-xp',
      'Combat XP',
      'Set a multiplier and switch it on, and fights give that much more experience. It stays on until you switch it off again.',
    ),
    tip(
      'boost-inventory',
      'Backpack and bank size',
      'Enter the sizes and apply them to the chosen players or the whole party. The automatic option keeps applying them while players load in.',
    ),
    tip(
      'boost-serial',
      'Give items by serial',
      'Paste one or more item codes and choose who receives them. They go straight to the backpack; keep guests connected until the delivery has finished.',
    ),
    tip(
      'boost-debug',
      'Debug camera',
      'Fly a free camera through the map, and teleport your character to it. If the toggle ever leaves you stuck, press Disable Debug Cam.',
    ),
    tip(
      'boost-late-join',
      'Late-join character',
      'These experimental tools open screens that the game normally opens itself, such as the character picker. They act on the host. Save your game first.',
    ),
    layoutTip('boosting', taskLayout),
  ];
}

/**
 * Only the closing tip depends on the layout; the four before it read the same in both.
 */
function serialTips(taskLayout: boolean): WalkthroughStep[] {
  // stepsOn already returns finished steps, so they are spread into the list and the layout tip is
  // added behind them, five in all. The tip on delivery points at one button by its id instead of
  // a whole panel, because it explains that action and not the list around it.
  return [
    ...stepsOn('serial-tools', [
      [
        panel('serial-tools-main'),
        'Convert and decode',
        'Paste an @U serial or its readable form and press Convert. You get both forms and a list of the parts, without the game running.',
      ],
      [
        panel('serial-bookmarks'),
        'Keep your items',
        'Save serials under a name and sort them into folders. They stay on this PC, ready to be sent to a player or added to the AFK lobby.',
      ],
      [
        panel('serial-validator'),
        'Validate before you send',
        'Check one serial or a whole pasted list. A code that was cut off or mistyped shows up here instead of failing in the game.',
      ],
      [
        '#bookmarkQmSelectedBtn',
        'Deliver or pin',
        'Select saved items, choose the player and press Send selected items. To send the same items from inside the game, pin them to the Quick Menu here.',
      ],
    ]),
    layoutTip('serial-tools', taskLayout),
  ];
}

/**
 * Five steps, of which the third and fourth explain controls inside the detail pane. That pane is
 * hidden until an item is selected, so the tour has to open it by itself for a user who has
 * clicked nothing yet.
 */
function inventoryTips(): WalkthroughStep[] {
  // One object serves both rows, as it is only a flag to be read. Without it
  // prepareWalkthroughTarget would ask for the pane to be closed, and the two targets inside it
  // would stay invisible and unlit.
  const inDetail = { revealInvDetail: true };
  // Keep the two rows with the flag next to each other. On steps one and two previewItemDetail
  // returns early, as nothing is wanted and nothing is being previewed. Step three opens the pane,
  // step four keeps it open, and step five, which has no flag, closes it again. If the user had
  // selected an item before, the pane is left alone throughout.
  return stepsOn('inventory', [
    [
      '#invRefreshBtn',
      'Read a player’s bags',
      'Pick a party player and press Refresh Inventory while you are in the game. Reading other players works best when you are the host.',
    ],
    [
      '.inv-toolbar',
      'Browse and filter',
      'Sort the backpack, show one kind of item, or search and filter by rarity, element and maker. Select Multiple lets you pick several items with plain clicks.',
    ],
    [
      '#invDetail .inv-give-row',
      'Give copies of an item',
      'Clicking an item opens this pane. Choose a player, the number of copies and, if you like, another level. The original stays where it is.',
      inDetail,
    ],
    [
      '#invDetail .button-row.wrap',
      'Take it elsewhere',
      'Copy the serial of the selected item, or open it in Serial Tools, in Give Items by Serial or in the editor to work on it there.',
      inDetail,
    ],
    [
      '.inv-root',
      'Mind the capacity',
      'Gifts need room. Before you send a large delivery, raise the backpack size of the receiving player under Backpack & Bank Capacity.',
    ],
  ]);
}

/**
 * Reads the same in both layouts and therefore takes no flag. The rows follow the work itself:
 * find an item, check it, deliver it, share it.
 */
function catalogueTips(): WalkthroughStep[] {
  // Each row is a target, a title and a body, in that order, and stepsOn supplies the tab. The
  // last tip speaks of pinning as well, but the button it lights is the one for submitting a code.
  return stepsOn('bl4-codes', [
    [
      '.bl4-catalog-canvas',
      'Browse the catalog',
      'Search ready-made items, and filter them by type, rarity, maker or level. After its first load the catalog works offline and without the game.',
    ],
    [
      '#bl4ValidateBtn',
      'Select and inspect',
      'Click a card to see its serial and parts, or tick several to collect them. Validate Selected Code checks the open item before you hand it out.',
    ],
    [
      '.bl4-delivery-side',
      'Deliver items',
      'Delivery sends the ticked cards, or the open one when none is ticked. Set the level and the number of copies, then choose who receives them.',
    ],
    [
      '#bl4SubmitRyxBtn',
      'Pin and share',
      'Items you send often can be pinned to the in-game Quick Menu. Built something good yourself? Submit its code here, so that others can find it.',
    ],
  ]);
}

/**
 * The two steps stand on different tabs, which is why they are made with step and not as rows of
 * one stepsOn call. Going from the first to the second means that the credits must be shown before
 * the target is prepared.
 */
function editorTips(): WalkthroughStep[] {
  // The key 'dorv-editor' in tabTours therefore names the tour, not the tab of every step in it.
  // The link of the second step holds the name 'editorSupport' and no URL, so a renamed address
  // entry has to be renamed here as well.
  return [
    step(
      'dorv-editor',
      '#loadEditorBtn',
      'The save and item editor',
      'The editor opens in this tab. Build items from their parts, or change a save or profile. Its delivery controls send a finished item to your game.',
    ),
    step(
      'credits',
      '#dorvaneKofiBtn',
      'Thank its author',
      'The editor is the work of Dorvane. The credits name everyone whose work is in this app, and this button leads to the page where you can support the editor.',
      { links: [{ label: 'Support Dorvane on Ko-fi', address: 'editorSupport' }] },
    ),
  ];
}

/**
 * Four steps with the same words in both layouts; the list and its settings share one page, so no
 * tip about arranging panels follows.
 */
function itemPoolTips(): WalkthroughStep[] {
  // The pinning tip has two targets in order of preference. The + QM button is lit when it is
  // visible; otherwise the spawn button stands in, so that the tip still points at something. In
  // the reverse order the spawn button would win whenever it is visible, and + QM would hardly be
  // lit.
  return stepsOn('item-pool', [
    [
      '#itempoolSearch',
      'Find a pool',
      'An item pool is a list that the game draws random loot from. Search by name or narrow the list by category, then select one or more rows.',
    ],
    [
      '#spawnItempoolBtn',
      'Spawn the loot',
      'Set the level and quantity and press this button. The loot drops near whoever is chosen under Spawn near in Players & Targets.',
    ],
    [
      ['.qm-add-button', '#spawnItempoolBtn'],
      'Pin a pool',
      'While the game is connected, + QM puts the selected pool into the in-game Quick Menu, together with its level and quantity.',
    ],
    [
      '.item-pool-page',
      'Everything on one page',
      'The list and its settings always stay together on this page. Spawn All Filtered works through every pool shown, until you press Cancel Bulk Spawn.',
    ],
  ]);
}

/** The second target of each tip is for the spawner as panels. */
function spawnerTips(taskLayout: boolean): WalkthroughStep[] {
  // resolveWalkthroughTarget takes the first target that is visible, so a pair works in either
  // form of the spawner without asking which one is shown. The settings tip and the setup tip
  // share '.dev-spawner-controls' as first target: on the fixed page both light the same area,
  // while as panels they light 'dev-spawn' and 'dev-setup'. The ending is chosen here because the
  // classic layout explains the spawner's own switch instead of the general toolbar; layoutTip is
  // therefore only called with true.
  return [
    ...stepsOn('dev-spawner', [
      [
        ['.dev-spawner-primary', panel('dev-actors')],
        'Pick and spawn',
        'Search for an enemy, a character or an object, select it and spawn it. With Select Multiple you can spawn several kinds at once.',
      ],
      [
        ['.dev-spawner-controls', panel('dev-spawn')],
        'Spawn settings',
        'Choose how many appear, where, how large and whom they attack. Begin with a few: large numbers can slow the game down.',
      ],
      [
        ['.dev-status-strip', panel('dev-favorites')],
        'Status and favorites',
        'The outcome of your last spawn and your starred actors are kept in sight. After heavy spawning, press Clear Spawned Actors.',
      ],
      [
        ['.dev-spawner-controls', panel('dev-setup')],
        'Setup and advanced tools',
        'Setup / Inspect checks the spawner when nothing appears. Barrel Logo and the advanced actions are there for when you want to experiment.',
      ],
    ]),
    taskLayout
      ? layoutTip('dev-spawner', true)
      : step(
          'dev-spawner',
          '.dev-layout-toggle',
          'Fixed page or panels',
          'Fixed keeps the spawner on one compact page. Panels shows the same controls as panels that you can move, resize and stack.',
        ),
  ];
}

/**
 * Follows a plan from its first wave to the emergency stop. The last tip has to keep Stop and
 * Emergency Clear apart, since only the second removes enemies.
 */
function hoardTips(): WalkthroughStep[] {
  // Some targets are classes and not ids. The lookup takes the first match in the page, so if
  // several elements carry '.hoard-fold', it is the first of them that the tip on favorites
  // lights.
  return stepsOn('hoard-builder', [
    [
      '#hoardWaveList',
      'Build your waves',
      'A plan is a list of waves, run from top to bottom. Add a wave, select it to edit it, and change the order with Earlier and Later.',
    ],
    [
      '#hoardActorPicker',
      'Add enemies',
      'Search the catalog, select enemies and set how many. Add Selected puts them into the selected wave, and Add as New Wave starts another.',
    ],
    [
      '.hoard-run-card',
      'Run the plan',
      'Choose your arena and start the plan while you are in the game. When a wave has been cleared, the next one follows by itself.',
    ],
    [
      '.hoard-fold',
      'Save favorites',
      'Keep a good wave or the whole plan under a name. You can load it again later, and use it as the start of a new fight.',
    ],
    [
      '#hoardClearBtn',
      'Stop safely',
      'Stop only pauses the run and leaves the enemies standing. If a fight gets out of hand, Emergency Clear removes what was spawned.',
    ],
  ]);
}

/**
 * Six steps, from choosing a map to reading the game's answer. Stations come after maps because
 * the second list depends on the map selected in the first.
 */
function travelTips(): WalkthroughStep[] {
  // Three ways of naming a target are mixed here: panels by their id, single elements by theirs,
  // and the reveal button by its `data-action`. The last one ties the tip to the name of the
  // action, so renaming 'party_reveal_start' needs a change here too. A target that is not found
  // raises no error; the step just has nothing to light.
  return stepsOn('map-travel', [
    [
      panel('travel-main'),
      'Maps, then stations',
      'Select a map first, and the second list shows its travel stations. Show all travel stations lets you search across every map instead.',
    ],
    [
      '#travelStationBtn',
      'Travel there',
      'This button takes you to the selected station. Travel to Selected Map goes to the map without choosing a station on it.',
    ],
    [
      '[data-action="party_reveal_start"]',
      'Reveal the map',
      'Party Reveal uncovers the maps of your guests. Host Clear Fog does it for this machine, and Hide Fog only hides the overlay for you.',
    ],
    [
      panel('travel-favorites'),
      'Travel favorites',
      'Maps and stations that you add to your favorites share this list. Give them a label or a note, and go there with Travel Favorite.',
    ],
    [
      panel('travel-xyz'),
      'Location bookmarks',
      'Save Here remembers exactly where you stand, and Go Selected teleports you back. These positions work within a map, not between maps.',
    ],
    [
      '#travelOutput',
      'Travel and the Quick Menu',
      'The answer of the game to a journey appears here. If the Quick Menu is open in the game, it closes first; press F7 again when you have arrived.',
    ],
  ]);
}

/**
 * Five tips on panels and the layout tip behind them. Applying comes first, because the values
 * described in the next tips do nothing in the game until Apply Now is pressed.
 */
function movementTips(taskLayout: boolean): WalkthroughStep[] {
  // A tip may speak of more than the panel it lights: the one on 'move-speed' also covers Jump /
  // Gravity, and the one on 'move-world' covers Wall / Step and Glide / Dash / Vault. If one of
  // those is renamed or moved, look for its title in the texts, as no selector will show the
  // change.
  return [
    ...stepsOn('player-movement', [
      [
        panel('move-presets'),
        'Choose, then apply',
        'The values on this page reach the game when you press Apply Now, for the players chosen under Apply Movement to. Save Preset keeps them for next time.',
      ],
      [
        panel('move-speed'),
        'Speed, jump and gravity',
        'Set how fast you walk here, and how high you jump and how hard you fall under Jump / Gravity. Reset Defaults brings back the normal values.',
      ],
      [
        panel('move-infjump'),
        'Infinite jump',
        'Switch this on to jump again and again in mid-air. It applies to the same players as the other movement settings, and can be pinned to F7.',
      ],
      [
        panel('move-world'),
        'Walls, gliding and the world',
        'Slow down or speed up time, or have enemies ignore you. Wall / Step and Glide / Dash / Vault change what you can climb and how far you fly.',
      ],
      [
        panel('move-teleport'),
        'Party teleports',
        'Bring the members of your party together. Check who the named player is before you press, because the teleport happens at once.',
      ],
    ]),
    layoutTip('player-movement', taskLayout),
  ];
}

/**
 * The flag changes only the body of the first tip, which names the way through the menu in the
 * task layout. No layout tip is added.
 */
function activityTips(taskLayout: boolean): WalkthroughStep[] {
  // The cards are told apart by position alone. `:first-child` and `:last-child` count all
  // siblings, so an element placed before the first card or after the last would leave the
  // selector without a match, and a new card at either end would be lit in place of the old one.
  return stepsOn('activity', [
    [
      '.activity-card:first-child',
      'The activity log',
      taskLayout
        ? 'App & Tools → Activity & Connection lists what you sent to the game and what it answered. Clear Local Log empties the list and changes nothing in the game.'
        : 'This lists what you sent to the game and what it answered. Clear Local Log empties the list and changes nothing in the game.',
    ],
    [
      '.activity-card:last-child',
      'Connection details',
      'This is the status exactly as the game reported it. You will rarely need it, but it helps when someone looks into a problem with you.',
    ],
    [
      '#refreshActivityBtn',
      'When to look here',
      'If a button seems to have done nothing, refresh the status and read the latest lines. They usually say what the game was missing.',
    ],
  ]);
}

/**
 * Three steps that keep the two QR codes apart: the first is about pairing, and the last says
 * which code does what.
 */
function pairingTips(): WalkthroughStep[] {
  // If the QR code is not visible, the first tip falls back to '.mobile-gateway-fixed'. That is
  // also the only target of the last tip, so in this case both light the same element.
  return stepsOn('mobile-gateway', [
    [
      ['.mobile-gateway-qr', '.mobile-gateway-fixed'],
      'Scan to pair',
      'On your phone, open Varnokit Mobile → More → Connection Settings and scan this code. The phone and this PC must be on the same Wi‑Fi.',
    ],
    [
      '.mobile-gateway-meta-block',
      'Address and pairing code',
      'If scanning fails, type in the address, the port and the code. Keep the code to yourself; New Pairing Code replaces it when it has got out.',
    ],
    [
      '.mobile-gateway-fixed',
      'Two different QR codes',
      'The install QR leads to the download of the phone app. The pairing QR on this page connects the installed app, and is scanned from inside it.',
    ],
  ]);
}

/**
 * Same words in both layouts. The order matters to the reader: the preview is explained before the
 * button that opens the draft, so that the text can be checked first.
 */
function reportTips(): WalkthroughStep[] {
  // The preview can be folded away. prepareWalkthroughTarget brings each target to light before it
  // is used, so the row needs no option of its own for that.
  return stepsOn('report', [
    [
      '.report-form',
      'Say what happened',
      'Choose a bug or a feature request and give it a short title. For a bug, the steps that lead to it are the most useful thing you can write.',
    ],
    [
      '.report-preview-fold',
      'Check what is shared',
      'The report can include redacted details of the app and the game connection. The preview shows the whole text before anything leaves this PC.',
    ],
    [
      '#reportGithubBtn',
      'Submit the report',
      'This opens a draft on GitHub, where you can attach screenshots before you submit it. You can also copy the report or save it as a file.',
    ],
  ]);
}

/**
 * The flag changes one body only. The targets are the same in both layouts, and no layout tip
 * follows.
 */
function updateTips(taskLayout: boolean): WalkthroughStep[] {
  // The fourth entry of a row holds the options of the step, as in the inventory tips; here only
  // the first row has one. `:nth-child(2)` relies on the mod being the second lane, between the
  // app and the catalog data. If the lanes are reordered, the tip on the mod would light another
  // lane while its text stays the same.
  return stepsOn('updates', [
    [
      '.update-lane-grid',
      'Three things to update',
      taskLayout
        ? 'App & Tools → Updates & Backups looks after the desktop app, the mod in your game and the catalog data. Check for All Updates asks about all three.'
        : 'The desktop app, the mod in your game and the catalog data are updated separately. Check for All Updates asks about all three.',
      { sdk: true },
    ],
    [
      '#updateDownloadBtn',
      'Update the app',
      'When a new version is out, download it here and choose Restart and Install. The installer and a portable ZIP are there as other ways.',
    ],
    [
      '.update-lane:nth-child(2)',
      'Install the game mod',
      'Detect or browse to the sdk_mods folder, install the SDK manager, then press Install / Update SDK Mod. Restart the game so that it loads the mod.',
    ],
    [
      '.updates-local-data',
      'Cache and saved settings',
      'Downloaded catalogs are only a cache, and can be fetched again at any time. Your saved items and settings are your own work: back those up.',
    ],
  ]);
}
