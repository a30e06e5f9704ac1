/*
 * Lets the user find an actor by category, search text and page. The catalogue is read into
 * `state.dev.categories`; filtering derives `filtered` from it, and drawing cuts one page out of
 * that. Each change of category or search therefore runs from filtering through page 1 to the
 * redraw, while a tap on an actor only redraws.
 */
import { numberText } from '../../i18n/number_text';
import { byId, fieldText } from '../../shared/dom/elements';
import { createPager, pageOf } from '../../shared/dom/pager';
import { fillSelect } from '../../shared/dom/select';
import { setLine } from '../../shared/dom/status_text';
import { fieldsOf, listOf } from '../../shared/loose_data';
import { errorText } from '../../shared/text';
import { readBundledJson } from '../codes/bundled_files';
import { operations } from '../operations';
import { state } from '../state';
import { drawActorButtons, matchingActors } from './actor_list';

const PAGE_SIZE = 80;
let showPager: ReturnType<typeof createPager>;

/** Binds the search, the categories and the pages of the actor browser. */
export function wireActorBrowser(): void {
  byId('devActorSearch').addEventListener('input', filterDevActors);
  byId('devActorCategory').addEventListener('change', filterDevActors);
  // Must run before the catalogue is loaded, because loading ends in a redraw, which calls
  // `showPager`.
  showPager = createPager(byId('devPrevPage'), byId('devNextPage'), turnTo);
}

/** Reads the actor catalogue anew. When that fails, it answers false, and the browser keeps what it has. */
export async function loadDevCatalog(): Promise<boolean> {
  try {
    const file = fieldsOf(await readBundledJson('dev_spawner_catalog.json'));
    // `All` exists even when the file lacks it, so the picker has a category to fall back on. The
    // file's own `All` replaces the empty one.
    const lists = { All: [], ...fieldsOf(file.categories) };
    // A category that is not an array gets the names of `All`. Repeated names are dropped and the
    // first position counts: a, b, a becomes a, b.
    const namesOf = (list: unknown) => [
      ...new Set(listOf(Array.isArray(list) ? list : lists.All).map(String)),
    ];
    // Replaced in one step after the whole file was read, so a failed reading leaves the former
    // categories usable.
    state.dev.categories = new Map(Object.entries(lists).map(([name, list]) => [name, namesOf(list)]));
  } catch (error) {
    setLine(byId('devActorSummary'), `Actor catalog unavailable: ${errorText(error)}`, 'bad');
    return false;
  }
  fillCategories();
  filterDevActors();
  operations.actorsLoaded();
  return true;
}

function fillCategories(): void {
  const { categories } = state.dev;
  const picker = byId<HTMLSelectElement>('devActorCategory');
  const choices = [...categories]
    .sort(([a], [b]) => a.localeCompare(b))
    .map(([name, { length }]) =>
      name === 'All'
        ? { value: name, label: `All (${length})` }
        : { value: name, label: `${name} (${length})`, ui: true },
    );
  // A reload keeps the user's category if it still exists.
  fillSelect(picker, choices, categories.has(picker.value) ? picker.value : 'All');
}

function filterDevActors(): void {
  const names = state.dev.categories.get(byId<HTMLSelectElement>('devActorCategory').value) ?? [];
  state.dev.filtered = matchingActors(names, fieldText('devActorSearch'));
  // The former page may lie beyond the end of the new, shorter result.
  turnTo(1);
}

function turnTo(page: number): void {
  state.dev.page = page;
  // Before the rows change, when it costs no layout.
  byId('devActorRows').scrollTop = 0;
  renderDevActors();
}

function renderDevActors(): void {
  const shown = pageOf(state.dev.filtered, state.dev.page, PAGE_SIZE);
  drawActorButtons('devActorRows', shown.pageItems, { tap: selectActor, selected: state.dev.selected });
  showPager(shown);
  const summary = `${numberText(shown.total)} actors · page ${shown.page}/${shown.totalPages}`;
  setLine(byId('devActorSummary'), summary);
}

function selectActor(name: string): void {
  state.dev.selected = name;
  // The field is filled too, because commands take the name in it before the tapped one. Redrawing
  // without `turnTo` moves the mark and leaves the list scrolled where it was.
  byId<HTMLInputElement>('devAiName').value = name;
  renderDevActors();
}
