/*
 * Makes the two full tours of the task layout, in which a tab is split into sections that a step
 * can ask for. workspaceTours builds the steps common to both tours once and puts the same objects
 * into both lists, while mayhemStep makes a new step for each caller. tourTables takes the lists
 * when the task layout is on, and applyTutorialCopy may later overwrite titles and bodies in
 * place, finding each step by its index.
 */
import { panel, step, type WalkthroughStep } from './step';

/**
 * Home is the section 'overview' of the boosting tab and has no tab id of its own. Several targets
 * may be given; the first visible one is lit.
 */
const home = (target: string | string[], title: string, body: string) =>
  step('boosting', target, title, body, { section: 'overview' });
/**
 * Expects a panel id, not a selector. All five arguments are strings, so the compiler will not
 * notice two that are swapped.
 */
const page = (tab: string, section: string, id: string, title: string, body: string) =>
  step(tab, panel(id), title, body, { section });

/** In a narrow window the sidebar is behind this button. */
const DRAWER_BUTTON = '#workspaceMenuBtn';

/** The step on Mayhem and UVH, which the Boosting tips show too. */
export function mayhemStep(): WalkthroughStep {
  // Being a new object on each call, the step in the app tour can get its text replaced without
  // changing the one among the Boosting tips.
  return page(
    'boosting',
    'challenges',
    'boost-uvh',
    'Mayhem unlocks and UVH',
    'Unlock Mayhem raises the saved rank of a player and never lowers it. UVH sends its tiers one after another for the lobby; you can cancel a run and resume it.',
  );
}

/** The app tour and the navigation tour of the task layout. Three steps stand in both. */
export function workspaceTours(): { main: WalkthroughStep[]; layout: WalkthroughStep[] } {
  // Stands second in the app tour and first in the navigation tour. As both hold the same object,
  // a text replaced through one tour shows in the other too.
  const nav = home(
    '.workspace-home-grid',
    'Find your next task',
    'Home lists the tools by what you want to do. Choose one to open its page; More tools unfolds the rest of a group. The sidebar has the same groups on every page.',
  );
  // The picker inside the panel is the target, which `page` cannot express, so the selector is put
  // together here.
  const targets = step(
    'boosting',
    `${panel('boost-levels')} .workspace-inline-target`,
    'Choose who receives it',
    'Tools that act on players have a picker right beside their buttons. Look at it before you press: whoever it shows is who receives the boost.',
    { section: 'levels' },
  );
  const view = home(
    '#viewMenu',
    'Text size, language and appearance',
    'The App menu holds the language, and under View the text size, spacing and window opacity. Classic layout switches to tabs with panels that you arrange yourself.',
  );
  // Copy from the PC finds a step by its place: index 1 is `nav`, index 4 the Mayhem step.
  // Inserting or moving a step shifts those places, and LAYOUT_REVISION must then change so that
  // older copy is refused. The last step has no target and offers the choices instead.
  const main = [
    home(
      panel('boost-essentials'),
      'Welcome to Varnokit',
      'Varnokit boosts your lobby, hands out items and edits saves for Borderlands 4. The catalog, the serial tools and the editor work on their own; everything else needs the game running with the SDK mod. This tour sends nothing to your game.',
    ),
    nav,
    page(
      'boosting',
      'players',
      'boost-target',
      'Connection and players',
      'Once the game is connected, your party is listed here. Choose Local, All Players, Other Players or a Named Player for your boosts. Refresh Status reads the party again.',
    ),
    targets,
    mayhemStep(),
    page(
      'boosting',
      'afk',
      'afk-lobby',
      'Prepare before you go AFK',
      'The AFK lobby boosts every guest who joins while you are away. Choose the boosts and the loot first, then start it. It has a walkthrough of its own.',
    ),
    page(
      'serial-tools',
      'saved',
      'serial-bookmarks',
      'Items, saved gear and serials',
      'Keep item codes in folders and send them to any player. Items & Loot also has the Item Catalog, the inventories of your party, the converter and the editor.',
    ),
    page(
      'boosting',
      'combat',
      'boost-weapon-tests',
      'Weapons and survival',
      'Switch Infinite Ammo, No Reload and more for the player you choose. God mode, action skills and damage have their own pages under Combat & Survival.',
    ),
    page(
      'player-movement',
      'movement',
      'move-presets',
      'Movement, travel and shortcuts',
      'Pick a preset or set your own values, then press Apply Now. Travel and teleports are next door in Movement & World, and + QM puts an action into the F7 menu in the game.',
    ),
    step(
      'updates',
      '.updates-page',
      'Updates, backups and help',
      'Install the mod for your game here, and keep the app and its catalogs up to date. If something goes wrong, App & Tools → Help & Report an Issue writes the report with you.',
    ),
    view,
    step(
      'boosting',
      [],
      'Where to next?',
      'That was the overview. Pick a guide for a closer look; each one brings you back here. App → Walkthroughs opens this list again whenever you want it.',
      { section: 'overview', type: 'choices' },
    ),
  ];
  // The drawer button comes second in its pairs: a wide window lights the sidebar or Back, and a
  // narrow one, where they are hidden, lights the button.
  const layout = [
    nav,
    home(
      ['#workspaceNavigation', DRAWER_BUTTON],
      'Use the task sidebar',
      'Open a group to see its pages; the one you are on is marked. In a narrow window the sidebar waits behind the Navigation button in the header.',
    ),
    home(
      '#appFinderInput',
      'Search for any control',
      'Press Ctrl+K and type what you are looking for. A result opens the right page and marks the control; it never presses anything for you.',
    ),
    home(
      ['#workspaceBackBtn', DRAWER_BUTTON],
      'Go Home or go Back',
      'Back returns to the page you came from, and Home to the list of all tasks. What you have typed or chosen on a page is still there when you return.',
    ),
    targets,
    view,
    home(
      '#walkthroughHeaderBtn',
      'Replay a walkthrough',
      'App → Walkthroughs lists every guide, from the AFK lobby to the tips for a single tool. You can leave any of them at any step.',
    ),
  ];
  return { main, layout };
}
