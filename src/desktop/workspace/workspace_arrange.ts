import { all, byId, make } from '../../shared/dom/elements';
import { groups, placeUnlisted, type Route, SHARED_PANELS } from './workspace_routes';

/**
 * Moves the page's controls to the tasks they belong to. Nothing is copied and no id changes, so whatever is bound
 * afterwards works wherever a control stands. Throws when the page lacks one, so that none is lost unnoticed.
 */
export function arrangeControls(layoutButton: HTMLElement): void {
  splitCharacterPanels();
  arrangeHeader(layoutButton);
  byId('tab-mobile-gateway').append(byId('boostMobileNotice'));
  find('.updates-page').append(byId('boostUpdateNotice'));
  arrangeEnemyActions();
  arrangeDrops();
  arrangeMovement();
  makeHome();
  arrangeTravel();
  arrangeQuickMenu();
  addShortcuts();
}

/** A button that opens a page of the task layout. */
export function routeButton(label: string, tab: string, section = '', className = ''): HTMLButtonElement {
  return make('button', {
    type: 'button',
    class: className,
    text: label,
    data: { workspaceTab: tab, workspaceSection: section },
  });
}

/** A collapsible part with a heading. */
export function fold(heading: string, className: string, ...content: Node[]): HTMLDetailsElement {
  return make('details', { class: className }, make('summary', { text: heading }), ...content);
}

function find(selector: string, root: ParentNode = document): HTMLElement {
  const found = root.querySelector<HTMLElement>(selector);
  if (!found) throw new Error(`The page has no "${selector}".`);
  return found;
}

const panelOf = (id: string) => find(`[data-qelt-panel="${id}"]`);
/** Another panel may have a button of its own for the same action. */
const actionButton = (action: string) =>
  find(
    `:is([data-qelt-panel="boost-essentials"], [data-qelt-panel="boost-cheats"]) [data-action="${action}"]`,
  );
const note = (text: string) => make('p', { class: 'muted-line', text });

function addPanel(id: string, title: string, { tab = 'boosting', text = '' } = {}): HTMLElement {
  const data = { qeltPanel: id, qeltTitle: title };
  const panel = make('section', { class: 'panel', data }, make('h3', { text: title }), text && note(text));
  byId(`tab-${tab}`).append(panel);
  return panel;
}

function retitle(panel: HTMLElement, title: string, heading = title): void {
  panel.dataset.qeltTitle = title;
  find('h2, h3, h4', panel).textContent = heading;
}

function splitCharacterPanels(): void {
  const levels = addPanel('boost-levels', 'Levels & XP');
  const currency = addPanel('boost-currency', 'Currency');
  const unlocks = addPanel('boost-unlocks', 'Unlocks');
  levels.append(find('.knob-group:has(#xpTrack)'));
  currency.append(find('.knob-group:has(#currencyKind)'));
  moveActions(levels, ['devperk_0', 'max_player_level', 'max_spec_level']);
  moveActions(currency, ['devperk_1', 'devperk_2', 'max_currency', 'max_eridium']);
  moveActions(unlocks, ['max_sdu']);
  gridIn(unlocks).append(actionButton('devperk_4'));
  retitle(panelOf('boost-result'), 'Last Action Result');
  levels.append(fold('Reset skill tree (host only)', 'panel-fold', actionButton('reset_skills')));
  const maxAll = addPanel('boost-max-all', 'Combined Character Boost', {
    text: 'Use individual level, currency and unlock controls for smaller changes. Max All uses the selected boost scope.',
  });
  maxAll.append(actionButton('max_all'));
}

function gridIn(panel: HTMLElement): HTMLElement {
  const grid =
    panel.querySelector<HTMLElement>(':scope > .button-grid') ?? make('div', { class: 'button-grid' });
  panel.append(grid);
  return grid;
}

function moveActions(panel: HTMLElement, actions: readonly string[]): void {
  const grid = gridIn(panel);
  for (const action of actions) {
    const button = find(`[data-qelt-panel="boost-cheats"] .button-grid [data-action="${action}"]`);
    const isThere = panel.querySelector(`[data-action="${action}"]`) !== null;
    button.classList.toggle('workspace-redundant', isThere);
    grid.append(button);
  }
}

function arrangeHeader(layoutButton: HTMLElement): void {
  const body = make('div', { class: 'workspace-app-menu-body' });
  body.append(
    find('.app-header .language'),
    byId('walkthroughHeaderBtn'),
    byId('developerPortalHeaderBtn'),
    byId('updateBtn'),
    byId('viewMenu'),
    layoutButton,
  );
  find('.header-main-actions').append(fold('App', 'workspace-app-menu', body));
  find('.support-links').append(byId('developmentSupportBtn'));
  find('p', byId('boostMobileNotice')).textContent =
    'Install the phone app with Install QR, then use the pairing controls on this page to connect it.';
}

function arrangeEnemyActions(): void {
  const panel = panelOf('boost-cheats');
  retitle(panel, 'Enemy Actions');
  panel.append(
    note(
      'Kill All Enemies is separate from cleaning up spawned actors. For spawn cleanup or wave controls, open the tools below.',
    ),
    make(
      'div',
      { class: 'button-row' },
      routeButton('Spawn & clean up actors', 'dev-spawner'),
      routeButton('Plan & run waves', 'hoard-builder'),
    ),
  );
}

function arrangeDrops(): void {
  const panel = addPanel('boost-drops', 'Backpack & Shiny Drops', {
    text: 'Drop My Backpack affects your own character. Shinies: Deliver uses Players & Targets above; Shinies: Drop creates ground loot.',
  });
  gridIn(panel).append(
    actionButton('chaos_drop_backpack'),
    actionButton('drop_all_shinies'),
    byId('shinyDeliverBtn'),
    actionButton('devperk_7'),
  );
}

function arrangeMovement(): void {
  const camera = panelOf('boost-debug');
  camera.append(
    byId('thirdPersonToggleBtn'),
    note(
      'Third Person is client-local. Disable the standalone Third Person zip while using this toggle. Its hotkey is set in rez2’s Mods keybind UI.',
    ),
  );
  const tab = 'player-movement';
  const interaction = addPanel('move-interaction', 'Instant Interactions', { tab });
  gridIn(interaction).append(byId('instantDropsToggleBtn'), byId('instantHoldsToggleBtn'));
  interaction.append(
    note(
      'Set Instant Drops and Instant Holds hotkeys in rez2’s Mods keybind UI. Use + QM to pin them to F7.',
    ),
    byId('liveModsStatus'),
  );
  addPanel('move-target', 'Movement Target', { tab }).append(find('.field:has(#movementScope)'));
  byId('movementOutput').before(byId('movementStatus'));
  const world = panelOf('move-world');
  addPanel('move-flight', 'Flight & Noclip', { tab }).append(find('.flight-controls'));
  find('[data-qelt-panel="move-glide"] .button-row').append(
    ...all('[data-qelt-panel="move-world"] [data-movement-action^="movement_super_dash"]'),
  );
  retitle(world, 'World Time & Targeting');
}

const SHORTCUTS_PER_GROUP = 3;

function makeHome(): void {
  const home = panelOf('boost-essentials');
  const button = ({ label, tab, section }: Route) => routeButton(label, tab, section);
  home.replaceChildren(
    make('h3', { text: 'What would you like to do?' }),
    note(
      'Choose a task below, or search for any control with Ctrl+K. Each tool keeps its own targeting and results beside its controls.',
    ),
    make(
      'div',
      { class: 'workspace-home-grid' },
      ...groups.map(({ name, routes }) => {
        const more = routes.slice(SHORTCUTS_PER_GROUP).map(button);
        return make(
          'section',
          { class: 'workspace-home-card' },
          make('h4', { text: name }),
          ...routes.slice(0, SHORTCUTS_PER_GROUP).map(button),
          more.length > 0 && fold(`More tools (${more.length})`, 'panel-fold', ...more),
        );
      }),
    ),
  );
  home.dataset.qeltTitle = 'Home';
}

function arrangeTravel(): void {
  const buttons = all(
    '[data-qelt-panel="travel-main"] :is([data-action^="party_reveal"], [data-action^="fog_of_war"])',
  );
  const panel = addPanel('travel-reveal', 'Map Reveal & Fog', {
    tab: 'map-travel',
    text: 'Party Reveal uncovers guest maps. Host Clear Fog fills this machine’s tiles. Hide Fog changes only this client’s overlay.',
  });
  gridIn(panel).append(...buttons);
  find('p', panelOf('travel-main')).textContent =
    'Choose a map, then a station on that map. Travel favorites stay below; saved in-map positions and map reveal have their own pages.';
}

function arrangeQuickMenu(): void {
  const tab = byId('tab-quick-menu');
  tab.append(...['qm-slots', 'qm-slot-editor', 'qm-pin', 'qm-modules'].map(panelOf));
  find('.section-heading p', tab).textContent =
    'Choose one of five pages, select a slot, then edit its command. Each page has 21 slots.';
}

function addShortcuts(): void {
  for (const id of ['move-teleport', 'travel-reveal', 'boost-debug']) {
    const heading = find(`[data-qelt-panel="${id}"] > h3`);
    heading.after(routeButton('Choose named player / target', 'boosting', 'players', 'link'));
  }
  for (const place of ['.item-pool-page', '.dev-spawner-controls']) {
    find(place).prepend(routeButton('Choose players & spawn location', 'boosting', 'players', 'link'));
  }
  find('.inv-root').append(
    fold(
      'Related character tools',
      'panel-fold card',
      byId('invCharacterToolsBtn'),
      routeButton('Backpack & bank capacity', 'boosting', 'capacity'),
      routeButton('Drop my backpack / shinies', 'boosting', 'loot'),
    ),
  );
}

const WIDE_PANELS = [
  'boost-essentials',
  'afk-lobby',
  'boost-weapon-tests',
  'combat-skill-tests',
  'combat-tuning',
  'serial-bookmarks',
  'serial-tools-main',
  'serial-validator',
  'boost-serial',
  'boost-challenges',
  'boost-uvh',
  'travel-main',
  'travel-favorites',
  'travel-xyz',
  'move-presets',
];

/** Turns every tab into a page with a heading, and the dockable tabs into a grid of their panels. */
export function makePages(): void {
  for (const tab of all('.tab-panel')) {
    const heading = make(
      'header',
      { class: 'workspace-heading' },
      make('h2', { tabindex: '-1' }),
      make('p', { class: 'muted-line' }),
    );
    if (tab.hasAttribute('data-qelt-layout-tab')) gatherPanels(tab);
    tab.prepend(heading);
  }
  for (const id of WIDE_PANELS) panelOf(id).classList.add('workspace-wide');
}

function gatherPanels(tab: HTMLElement): void {
  tab.removeAttribute('data-qelt-layout-tab');
  const panels = all('.panel', tab);
  placeUnlisted(
    tab.id.replace('tab-', ''),
    panels.map(({ dataset }) => dataset.qeltPanel!),
  );
  for (const panel of panels) {
    panel.classList.toggle('workspace-shared', SHARED_PANELS.includes(panel.dataset.qeltPanel!));
  }
  tab.append(make('div', { class: 'workspace-panels', 'data-qelt-layout-root': true }, ...panels));
  tab.querySelector('.quick-menu-editor-shell:not(:has(button, input, select))')?.remove();
}

/** Names that differ between the layouts, and folds for what is long or seldom needed. */
export function relabelAndFold(): void {
  for (const button of all('[data-action="max_spec_level"]')) button.textContent = 'Max Specialization Level';
  for (const button of all('[data-action="max_player_level"]')) button.textContent = 'Max Character Level';
  retitle(panelOf('boost-target'), 'Players & Targets');
  const saved = panelOf('serial-bookmarks');
  retitle(saved, saved.dataset.qeltTitle!, 'Saved Items');
  const texts = {
    '#devSpawnerTitle': 'Spawn enemies & objects',
    '.tab-bar [data-tab="bl4-codes"]': 'Item Catalog',
    '.tab-bar [data-tab="dev-spawner"]': 'Spawn Enemies & Objects',
  };
  for (const [selector, text] of Object.entries(texts)) find(selector).textContent = text;
  byId('appFinderInput').setAttribute('placeholder', 'Find a feature… (Ctrl+K)');

  foldAway(byId('challengeOutput'), 'Challenge details & log', 'workspace-output-fold');
  foldAway(find('section:has(> #devActorCategoryButtons)'), 'Browse categories', 'workspace-category-fold');
  foldTargets('boost-target', 'Player details, spawn location & kick', 'targetSummary');
  foldTargets('dev-target', 'Choose party target', 'devTargetSummary').open = true;
}

function foldAway(node: HTMLElement, heading: string, className: string): void {
  const details = fold(heading, className);
  node.replaceWith(details);
  details.append(node);
}

function foldTargets(id: string, heading: string, summaryId: string): HTMLDetailsElement {
  const panel = panelOf(id);
  const inside = [...panel.children].filter((child) => !child.matches(`h3, #${summaryId}`));
  const details = fold(heading, 'workspace-scope', ...inside);
  panel.append(details);
  // The choice of players stays in sight.
  const choice = '[aria-label="Boost scope"], [for="targetSelect"], .control-row:has(#targetSelect)';
  if (id === 'boost-target') details.before(...all(choice, details));
  return details;
}
