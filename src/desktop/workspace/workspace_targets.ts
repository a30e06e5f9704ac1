/*
 * Puts player pickers into the panels of the task layout and keeps them in step with the choice
 * the page already holds. wireTargetPickers first folds the game's own buttons and then places the
 * pickers, since some of them belong inside those folds. A user's choice goes through choose to
 * the scope functions or to one of the page's own selects, and show then reads the result back.
 * The choice itself lives in the shared state and in those selects, from which syncTargets refills
 * the pickers.
 */
import { originalText } from '../../i18n/page_translator';
import { all, byId, make } from '../../shared/dom/elements';
import { type Choice, fillSelect } from '../../shared/dom/select';
import { playerChoices } from '../players/players_panel';
import { chooseNamedBoostTarget, setBoostTargetScope, setPublicBoostScope } from '../players/scopes';
import { state } from '../state';
import { bridgeStatus } from '../status/status_loop';
import { workspace } from './workspace';
import { fold } from './workspace_arrange';

/** Whom a picker chooses for: the boost scope, the party-action scope, or another list of the page by its id. */
type Source = 'public' | 'party' | 'targetSelect' | 'boostSpawnAnchor' | 'movementScope';

/**
 * The other sources are ids of select elements on the page, which byId looks up directly.
 */
const isScope = (source: Source) => source === 'public' || source === 'party';

interface Picker {
  select: HTMLSelectElement;
  source: Source;
}

const panel = (id: string) => `[data-qelt-panel="${id}"]`;
const shortcutsOf = (id: string) => `${panel(id)} .gameplay-advanced`;

/** The game's own commands for one player, which pay no heed to the boost scope. */
const GAME_SHORTCUTS: Readonly<Record<string, readonly string[]>> = {
  'boost-levels': ['devperk_0'],
  'boost-currency': ['devperk_1', 'devperk_2'],
  'boost-unlocks': ['devperk_4'],
  'boost-drops': ['devperk_7'],
};

/**
 * Order counts where two rows share a place, because addPicker puts a later picker before the
 * earlier one: "Named spawn player" ends up in front of "Spawn near". A place that is not on the
 * page is skipped.
 */
const PLACES: readonly (readonly [where: string, title: string, source: Source])[] = [
  ...['boost-levels', 'boost-currency', 'boost-unlocks', 'boost-inventory', 'boost-max-all'].map(
    (id) => [panel(id), 'Apply to', 'public'] as const,
  ),
  ...Object.keys(GAME_SHORTCUTS).map(
    (id) => [shortcutsOf(id), 'Named player (remote targeting requires host)', 'targetSelect'] as const,
  ),
  [panel('boost-drops'), 'Shinies: Deliver to (backpack drops stay local)', 'public'],
  [panel('streamer-chaos'), 'Party action target', 'party'],
  ...['move-presets', 'move-speed', 'move-jump', 'move-infjump', 'move-wall', 'move-flight'].map(
    (id) => [panel(id), 'Movement applies to', 'movementScope'] as const,
  ),
  [panel('move-teleport'), 'Selected player for teleport', 'targetSelect'],
  [panel('boost-late-join'), 'Named player (experimental; see limits below)', 'targetSelect'],
  [panel('boost-uvh'), 'Mayhem player (UVH still applies to the lobby)', 'targetSelect'],
  [panel('boost-ground-loot'), 'Named player (when Named Player mode is selected)', 'targetSelect'],
  [panel('boost-debug'), 'Player for Pull Cam to Target', 'targetSelect'],
  [panel('travel-reveal'), 'Clear Fog applies to', 'public'],
  [shortcutsOf('boost-weapon-tests'), 'Named player for game toggle (host only)', 'targetSelect'],
  [shortcutsOf('combat-skill-tests'), 'Named player for game toggle (host only)', 'targetSelect'],
  ['.dev-spawner-controls', 'Named spawn player', 'targetSelect'],
  ['.item-pool-page > .card', 'Spawn near', 'boostSpawnAnchor'],
  ['.item-pool-page > .card', 'Named spawn player', 'targetSelect'],
];

const NOTES: Readonly<Record<string, string>> = {
  'move-world': 'World time is a session setting. These controls do not use a named-player selector.',
  'move-interaction': 'Local interaction toggles; no recipient selection is used.',
  'boost-farm': 'Chests and Black Market spawns are host-only. Vendor refresh affects the session.',
  'boost-rarity': 'Loot weights and drop-rate controls affect the session, not a selected recipient.',
  'boost-combat-xp': 'The Combat XP toggle does not use the selected-player target.',
  'boost-challenges': 'Challenge completion applies to live players in the lobby.',
  'boost-uvh':
    'Mayhem rank targets one player and enables lobby access. UVH progression applies to live players in the lobby.',
};

/**
 * Filled by addPicker and not emptied, so wireTargetPickers is to run once; a second run would add
 * another set of folds, pickers and listeners.
 */
const pickers: Picker[] = [];

/**
 * Puts the choice of players beside the controls that use it: in the task layout the panel "Players & Targets"
 * has a page of its own. The pickers hold nothing; each shows and changes what the page's own controls choose.
 */
export function wireTargetPickers(): void {
  if (!workspace.enabled) return;
  for (const [id, actions] of Object.entries(GAME_SHORTCUTS)) {
    const home = find(panel(id));
    const buttons = actions.flatMap((action) => all(`[data-action="${action}"]`, home ?? undefined));
    // An element can stand in one place only, so the row takes the buttons out of where they were,
    // along with their listeners.
    const row = make('div', { class: 'button-row' }, ...buttons);
    home?.append(fold('Game shortcuts · one named player', 'gameplay-advanced panel-fold', row));
  }
  for (const [where, title, source] of PLACES) addPicker(find(where), title, source);
  // Runs after the pickers, and both go directly below the heading, so in 'boost-uvh' the note
  // lands above the picker.
  for (const [id, text] of Object.entries(NOTES))
    addBelowHeading(find(panel(id)), make('p', { class: 'muted-line workspace-scope-note', text }));
  addBelowHeading(find(panel('combat-tuning')), byId('combatScope').closest('.field')!);
  // The pickers make these ways to the players' page needless.
  const links = [
    '.tab-panel [data-workspace-section="players"]:not(.workspace-home-grid *)',
    '.gameplay-advanced [data-open-panel="boost-target"]',
  ];
  for (const link of all(links.join())) link.hidden = true;

  window.addEventListener('qelt-targets-changed', syncTargets);
  // The control that was changed has to do its own work first.
  document.addEventListener('change', () => setTimeout(syncTargets));
  // The pickers are created empty and need this first fill.
  syncTargets();
}

const find = (selector: string) => document.querySelector<HTMLElement>(selector);

function addBelowHeading(place: HTMLElement | null, node: HTMLElement): void {
  // Only a direct child counts, so the heading of a nested fold is not taken for the panel's own.
  const heading = place?.querySelector(':scope > :is(h3, summary)');
  if (heading) heading.after(node);
  else place?.prepend(node);
}

function addPicker(place: HTMLElement | null, title: string, source: Source): void {
  if (!place) return;
  const picker = { select: make('select'), source };
  picker.select.addEventListener('change', () => choose(picker));
  pickers.push(picker);
  const label = make('label', { class: 'field' }, make('span', { text: title }), picker.select);
  // Pickers for one place share a row and its refresh button. Looking at direct children keeps a
  // fold's row apart: 'boost-drops' has one below its heading and another in its shortcuts.
  const beside = place.querySelector(':scope > .workspace-inline-target');
  if (beside) {
    beside.prepend(label);
    return;
  }
  const refresh = make('button', { type: 'button', text: 'Refresh players' });
  refresh.addEventListener('click', () => bridgeStatus());
  addBelowHeading(place, make('div', { class: 'workspace-inline-target' }, label, refresh));
}

/** Carries out a choice as the control would that the picker stands for. */
async function choose({ select, source }: Picker): Promise<void> {
  // The first colon divides, so 'player:a:b' gives the kind 'player' and the target 'a:b'; the s
  // flag lets a name hold line breaks. The empty prompt matches nothing: for a scope source no
  // branch then runs, and show puts the real choice back.
  const [, kind, target = ''] = /^(scope|player):(.*)$/s.exec(select.value) ?? [];
  const inUse = select === document.activeElement;
  select.disabled = true;
  try {
    if (!isScope(source)) {
      const list = byId<HTMLSelectElement>(source);
      list.value = select.value;
      // Setting the value from code fires no event, so the select's own listeners would miss the
      // choice. It bubbles so that the listener on the document runs syncTargets too.
      list.dispatchEvent(new Event('change', { bubbles: true }));
    } else if (kind === 'player') await chooseNamedBoostTarget(target, source);
    else if (kind === 'scope') (source === 'public' ? setPublicBoostScope : setBoostTargetScope)(target);
  } finally {
    select.disabled = false;
    // Disabling it took the focus away.
    if (inUse && document.activeElement === document.body) select.focus();
    // Runs after a failure as well and shows what is chosen in fact, so a choice that did not take
    // effect does not stay on display.
    show({ select, source });
  }
}

/** Brings every picker in line with whom the page's controls reach now, also one that has the focus. */
function syncTargets(): void {
  for (const picker of pickers) show(picker);
}

function show({ select, source }: Picker): void {
  fillSelect(select, choicesOf(source), chosenIn(source));
}

function choicesOf(source: Source): Choice[] {
  if (source === 'targetSelect') return playerChoices();
  if (!isScope(source)) {
    const { options } = byId<HTMLSelectElement>(source);
    // The English wording is copied, because a translated label taken over here would pass for a
    // source text of its own.
    return [...options].map((option) => ({ value: option.value, label: originalText(option) }));
  }
  // Leaves out the first entry of playerChoices, as a scope picker brings its own prompt.
  const [, ...players] = playerChoices();
  return [
    { value: '', label: 'Choose a player' },
    ...(source === 'public' ? [{ value: 'scope:local', label: 'My Character' }] : []),
    { value: 'scope:all', label: 'All Players' },
    { value: 'scope:nonhost', label: 'Other Players' },
    ...players.map((player) => ({ ...player, value: `player:${player.value}` })),
  ];
}

function chosenIn(source: Source): string {
  if (source === 'targetSelect') return state.selectedTarget;
  if (!isScope(source)) return byId<HTMLSelectElement>(source).value;
  const scope = source === 'public' ? state.publicBoostScope : state.boostTargetScope;
  // These values have to match those of choicesOf exactly, or the select has no option to show as
  // chosen: the scope 'all' gives 'scope:all'.
  if (scope !== 'selected') return `scope:${scope}`;
  // With the target '7' this gives 'player:7'; with no target it gives '', which is the prompt
  // "Choose a player".
  return state.selectedTarget && `player:${state.selectedTarget}`;
}
