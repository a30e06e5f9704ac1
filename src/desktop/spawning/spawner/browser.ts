/*
 * Shows the actor catalogue as a searchable, paged list with category buttons, side lists of
 * bosses and favourites, and a strip of favourites that spawn at a press. The state holds the
 * category, page, filtered actors, marks and selected actor; handlers change it and then call
 * renderDevActors, which filters again and redraws the lists, summaries and details. The selected
 * actor is the one that the details and the favourite buttons work on, while the marks are a set
 * of keys beside it. Favourites arrive through the store's show callback. wireActorBrowser has to
 * run before anything is drawn.
 */
import { numberText } from '../../../i18n/number_text';
import { announceSoon } from '../../../shared/dom/announce';
import { byId, fieldText, make } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { pageFields } from '../../../shared/dom/form_fields';
import { reconcile } from '../../../shared/dom/list';
import { listSelectionGesture } from '../../../shared/dom/list_selection';
import { createPager, pageOf } from '../../../shared/dom/pager';
import { markPressed, onPress } from '../../../shared/dom/press';
import { type LineKind, setLine, setText } from '../../../shared/dom/status_text';
import { groupBy } from '../../../shared/group_by';
import { fieldsOf } from '../../../shared/loose_data';
import { showResult } from '../../shell/activity';
import { summary } from '../../shell/summary';
import { uncover } from '../../shell/tabs';
import { state } from '../../state';
import { type Actor, ALL, BOSS, CHARACTERS, FAVORITES, OBJECTS } from '../actors/actor_index';
import { devMyFavoriteLabelInfo, devNormalizeSearch, devQuickPickLabelInfo } from '../actors/actor_labels';
import { knownActors, whenCatalogLoaded } from '../actors/actor_store';
import { type ActorList, drawActorList, type RowActions } from './actor_rows';
import { createActorFavorites } from './favorites';
import { devSpawnerLayoutMode, whenLayoutChanged } from './layout_modes';
import { runDevSpawnerAction } from './run';
import { renderDevActorDetails, renderSpawnTarget, selectedActor, useDevActor } from './selected_actor';

const PAGE_SIZE = 36;
/**
 * The strip takes the first twelve keys of the favourites file, whatever the search says.
 */
const STRIP_CHIPS = 12;

/**
 * Other categories get a general sentence, made with their button.
 */
const CATEGORY_HINTS = new Map([
  [BOSS, 'Filter the same actor list to packaged boss character picks.'],
  [FAVORITES, 'Show only your saved My Favorites in the actor list.'],
  [ALL, 'Search across every actor in the source catalog.'],
]);

/**
 * Has no value until wireActorBrowser sets it, and renderDevActors calls it on each drawing.
 */
let showPager: ReturnType<typeof createPager>;
/** The catalogue has been shown. One that is refreshed leaves the user's category and choice as they are. */
let isCatalogShown = false;
/** Why the favourites are not the stored ones. It stands in place of their summary until they are. */
let favoritesFailure = '';

/**
 * The file goes into the state before the drawing, because the strip reads it from there. A file
 * that arrives also ends an earlier failure.
 */
const favorites = createActorFavorites({
  show(file) {
    state.devSpawnerMyFavorites = file;
    favoritesFailure = '';
    renderDevCategories();
    renderDevActors();
  },
  say(text: string, kind: LineKind) {
    // Only a bad outcome is kept. Other messages stand in the line just until the favourites are
    // next drawn, when their summary replaces them.
    favoritesFailure = kind === 'bad' ? text : '';
    setLine(byId('devMyFavoriteSummary'), text, kind);
    // The line lies in a fold.
    if (byId('tab-dev-spawner').classList.contains('active')) showResult(text, kind);
  },
});

/** Reads the user's favourite actors. */
export const loadDevSpawnerFavorites = () => favorites.load();

/**
 * The main list and both side lists share these actions, so a press means the same in each of
 * them.
 */
const ROW_ACTIONS: RowActions = {
  spawn: spawnDevActor,
  // The actor is looked up at the press, not when the row was made. Rows are kept between
  // drawings, and an old copy could add a favourite that should now be removed.
  star(key) {
    useDevActor(key);
    const actor = knownActors().actor(key);
    return actor.favorite ? favorites.remove(actor) : favorites.add(actor);
  },
  edit(key) {
    useDevActor(key);
    renderDevActors();
    // The field is uncovered before it gets the focus, since an element that is not displayed
    // cannot take it.
    uncover(byId('devMyFavoriteLabel'));
    byId('devMyFavoriteLabel').focus();
  },
  pick(key, click) {
    const {
      devSpawnerSelectedActors: marks,
      devSpawnerSelectionAnchor: from,
      devActorMultiSelect: many,
    } = state;
    // The order covers the whole filtered list, not just the page on show.
    const order = state.devSpawnerFilteredActors.map((actor) => actor.key);
    const { selected, anchor } = listSelectionGesture(marks, order, key, from, click, many);
    // The actor is selected before the marks are set, because mark redraws the rows and the
    // details with it.
    useDevActor(key);
    mark(selected, anchor);
  },
};

/**
 * The action is handed its name and no key, so the actor has to be selected first. The favourites
 * are redrawn because their summary tells whether the selected actor is saved.
 */
function spawnDevActor(key: string): Promise<void> {
  useDevActor(key);
  renderDevMyFavorites();
  return runDevSpawnerAction('dev_spawner_spawnai');
}

/**
 * Replaces the marks as a whole; a key given twice counts once. Without an anchor given, the
 * former one stays.
 */
function mark(keys: Iterable<string>, anchor = state.devSpawnerSelectionAnchor): void {
  state.devSpawnerSelectedActors = new Set(keys);
  state.devSpawnerSelectionAnchor = anchor;
  renderDevActors();
}

/** Binds the lists of actors and the controls of the favourites. */
export function wireActorBrowser(): void {
  showPager = createPager(byId('devPrevActorPageBtn'), byId('devNextActorPageBtn'), turnTo);
  whenCatalogLoaded(populateDevSpawnerCatalog);
  // A change of layout needs a redraw, since the side lists are drawn in the docked layout only.
  // Before there is a catalogue, nothing is drawn.
  whenLayoutChanged(() => state.devSpawnerCatalog && renderDevActors());
  listen('input', { devActorSearch: filterAnew, devAiName: renderSpawnTarget });
  listen('change', {
    devActorMultiSelectToggle() {
      state.devActorMultiSelect = pageFields.ticked('devActorMultiSelectToggle');
    },
  });
  listen('click', {
    // Adds the page to the marks already set: with 5 marked, 2 of them on a full page of 36, there
    // are 39 afterwards.
    devActorSelectAllBtn: () =>
      mark([...state.devSpawnerSelectedActors, ...shownPage().pageItems.map(({ key }) => key)]),
    devActorClearSelectionBtn: () => mark([], ''),
    devShowIoCategoryBtn() {
      // Setting the value from code fires no input event; showCategory does the new filtering.
      byId<HTMLInputElement>('devActorSearch').value = '';
      showCategory(OBJECTS);
    },
  });
  // Finds the selected actor at the time of the press. With none selected the press does nothing.
  const onSelected = (id: string, work: (actor: Actor) => unknown) =>
    onPress(byId(id), () => {
      const actor = selectedActor();
      return actor && work(actor);
    });
  // The methods can be handed over bare, as they do not use "this".
  onSelected('devMyFavoriteAddBtn', favorites.add);
  onSelected('devMyFavoriteRemoveBtn', favorites.remove);
  onSelected('devMyFavoriteSaveBtn', (actor) =>
    favorites.edit(actor, fieldText('devMyFavoriteLabel'), fieldText('devMyFavoriteNote')),
  );
  renderDevActorDetails();
}

function populateDevSpawnerCatalog(): void {
  const names = Object.keys(fieldsOf(state.devSpawnerCatalog?.categories));
  // Goes by the order of preference and not by that of the catalogue: CHARACTERS if it is there,
  // else ALL, else whatever name comes first. A catalogue without categories leaves the active one
  // as it is.
  const first = [CHARACTERS, ALL].find((name) => names.includes(name)) ?? names[0];
  if (!isCatalogShown && first) state.devActiveCategory = first;
  isCatalogShown = true;
  renderDevCategories();
  renderDevActors();
}

function showCategory(name: string): void {
  state.devActiveCategory = name;
  renderDevCategories();
  filterAnew();
}

/** Only another search or category takes the selection away, so that a row of the side lists can be selected. */
function filterAnew(): void {
  // Only the selected actor is given up here. Marks stay, so the number selected can include
  // actors that the new search hides.
  const key = state.devSpawnerSelectedActor;
  if (key && !found(state.devActiveCategory).some((actor) => actor.key === key)) useDevActor('');
  // Goes back to the first page, as the shorter list may not reach the former one. The summary is
  // announced after that, once it has its new text.
  turnTo(1);
  announceSoon(byId('devActorSummary'));
}

function turnTo(page: number): void {
  state.devActorPage = page;
  byId('devActorRows').scrollTop = 0;
  renderDevActors();
}

function renderDevCategories(): void {
  const index = knownActors();
  reconcile(byId('devActorCategoryButtons'), index.categoryNames, {
    key: (name) => name,
    create(name) {
      const title =
        CATEGORY_HINTS.get(name) ?? `Show ${name} actors only. Search will filter inside this category.`;
      const button = make('button', { type: 'button', title }, name, make('span'));
      button.addEventListener('click', () => showCategory(name));
      return button;
    },
    update(button, name) {
      // Counts all members of the category, regardless of the search.
      setText(button.lastElementChild, ` (${index.members(name).length})`);
      markPressed(button, name === state.devActiveCategory);
    },
  });
}

const searched = () => fieldText('devActorSearch');
/**
 * Empty when normalizing leaves nothing of the search, so that the summaries do not mention it.
 */
const searchNote = () => devNormalizeSearch(searched()) && `search: "${searched()}"`;
const membersOf = (category: string) => knownActors().members(category);
const found = (category: string) =>
  knownActors().matching(membersOf(category), devNormalizeSearch(searched()));
/**
 * Cuts the page out of the filtered actors in the state, so these must be set anew before it is
 * called.
 */
const shownPage = () => pageOf(state.devSpawnerFilteredActors, state.devActorPage, PAGE_SIZE);
const byCategory = (actors: Actor[]) => groupBy(actors, (actor) => actor.primaryCategory);
const counted = (group: string, count: number) => `${group} (${count})`;
/**
 * Falsy for an actor that is no favourite; its row then falls back to the display name.
 */
const favoriteLabel = (actor: Actor) =>
  actor.favorite && { ...devMyFavoriteLabelInfo(actor), note: actor.favorite.note };

function renderDevActors(): void {
  const category = state.devActiveCategory;
  // Comes first, because the page, the gestures on rows and the summary all rest on this list.
  state.devSpawnerFilteredActors = found(category);
  const shown = shownPage();
  const { pageItems, page, totalPages, total, start } = shown;
  // These three gather actors of several primary categories, so their page is split by those. Any
  // other category makes up a single group.
  const mixed = [ALL, BOSS, FAVORITES].includes(category);
  const list = {
    groups: mixed ? byCategory(pageItems) : new Map([[category, pageItems]]),
    heading: (group: string, count: number) => `${group} (${count} on this page)`,
    labelOf: category === BOSS ? devQuickPickLabelInfo : favoriteLabel,
    namesGroup: true,
    empty: whyEmpty(category),
  };
  drawActorList(byId('devActorRows'), list, ROW_ACTIONS);
  showPager(shown);
  const marked = `${numberText(state.devSpawnerSelectedActors.size)} selected`;
  // The start counts from 0: the second page of 100 actors starts at 36 and reads "37-72 of 100".
  const range = total ? `${start + 1}-${start + pageItems.length}` : '0';
  const counts = `${range} of ${total} shown / ${membersOf(category).length} in ${category}`;
  setText(byId('devActorSelectedCount'), marked);
  setLine(
    byId('devActorSummary'),
    summary(counts, searchNote(), marked, `page ${page}/${totalPages}`),
    total ? 'ok' : 'warning',
  );
  // The side lists follow the same search and show the same marks, so they are redrawn along with
  // the main one.
  renderDevMyFavorites();
  renderDevBossPicks();
  renderDevActorDetails();
}

function whyEmpty(category: string): string {
  // A category that has members can only be empty because of the search; otherwise there was
  // nothing to find.
  if (membersOf(category).length)
    return `No actors match "${searched()}" in ${category}. Clear Search actors, try All, or search by display name, actor key, or category.`;
  return category === FAVORITES
    ? 'No My Favorites saved yet. Star a row to add one.'
    : 'This category has no actors in the local catalog.';
}

/** The bosses and the favourites have lists of their own only among the panels. */
function drawSideList(id: string, list: ActorList): void {
  if (devSpawnerLayoutMode() === 'docked') drawActorList(byId(id), list, ROW_ACTIONS);
}

function renderDevBossPicks(): void {
  // Filters the bosses by the search whatever category is active, and counts them without it, to
  // tell an empty search from an empty catalogue.
  const [picks, count] = [found(BOSS), membersOf(BOSS).length];
  const list = {
    groups: new Map([['Boss Characters', picks]]),
    heading: counted,
    // A boss keeps its quick pick label even as a favourite, and takes over only the note.
    labelOf: (actor: Actor) => ({ ...devQuickPickLabelInfo(actor), note: actor.favorite?.note }),
    empty: count
      ? `No active boss character picks match "${searched()}". Clear Search actors to see all active boss picks.`
      : 'No active boss character picks are packaged in the local catalog.',
  };
  drawSideList('devBossPickRows', list);
  const line = summary(`${picks.length} shown / ${count} active boss character picks`, searchNote());
  setLine(byId('devBossPickSummary'), line, picks.length ? 'ok' : 'warning');
}

function renderDevMyFavorites(): void {
  const [actors, count] = [found(FAVORITES), membersOf(FAVORITES).length];
  const empty = count
    ? `No My Favorites match "${searched()}". Clear Search actors to see all saved favorites.`
    : 'No My Favorites saved yet. Star a row or use ★ Favorite under selection.';
  const list = { groups: byCategory(actors), heading: counted, labelOf: favoriteLabel, empty };
  drawSideList('devMyFavoriteRows', list);
  // Drawn before the check for a failure, since the strip shows the failure itself when it has no
  // chips.
  renderDevFavoriteStrip();
  // Leaves the failure standing in the line, which the summary would overwrite.
  if (favoritesFailure) return;
  const actor = selectedActor();
  const saved = actor?.favorite ? 'selected actor is saved' : 'selected actor is not saved';
  const line = summary(`${actors.length} shown / ${count} My Favorites`, searchNote(), actor && saved);
  // The colour depends on whether any favourites are saved, not on whether the search finds one.
  setLine(byId('devMyFavoriteSummary'), line, count ? 'ok' : 'warning');
}

function renderDevFavoriteStrip(): void {
  const strip = byId('devFavoriteStrip');
  const keys = Object.keys(fieldsOf(state.devSpawnerMyFavorites.favorites)).slice(0, STRIP_CHIPS);
  reconcile(strip, keys, {
    key: (key) => key,
    create(key) {
      const chip = make('button', { type: 'button', title: `Spawn ${key}`, 'data-i18n-skip': 'content' });
      onPress(chip, () => spawnDevActor(key));
      return chip;
    },
    // Set on each drawing, because the label can be edited while the chip stays. An empty label
    // gives way to the key.
    update: (chip, key) => setText(chip, knownActors().actor(key).favorite?.label || key),
  });
  const empty =
    favoritesFailure || 'Favorite strip empty — star a row (★) or use ★ Favorite under selection.';
  if (!keys.length) strip.append(make('p', { class: 'muted-line', text: empty }));
}
