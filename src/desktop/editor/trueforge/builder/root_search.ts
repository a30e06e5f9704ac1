import { make } from '../../../../shared/dom/elements';
import { drawInSlices } from '../../../../shared/dom/slices';
import { gameData } from '../../gamedata/game_data';
import { hideError, showError } from '../../gamedata/load/messages';
import type { RootDefinition } from '../../gamedata/record';
import { createRootItemHTML } from '../cards/root_card';
import { builderEl, type TrueforgeInstance } from '../instances';
import { switchVuzedTab } from './inner_tabs';

const searchBox = (instance: TrueforgeInstance) => builderEl<HTMLInputElement>(instance, 'searchInput');

/** Binds the search for roots by key, inventory name or number. */
export function wireRootSearch(instance: TrueforgeInstance): void {
  builderEl(instance, 'rootSearchForm').addEventListener('submit', (event) => {
    event.preventDefault();
    searchRoot(instance);
  });
  builderEl(instance, 'clearSearchBtn').addEventListener('click', () => clearSearch(instance));
}

function searchRoot(instance: TrueforgeInstance): void {
  const term = searchBox(instance).value.trim().toLowerCase();
  const data = gameData();
  if (!term || !data) {
    showError(term ? 'No data loaded' : 'Please enter a search term');
    return;
  }
  const matches = ({ key, inv, serialIndex }: RootDefinition) =>
    [key, inv].some((name) => name?.toLowerCase().includes(term)) || `${serialIndex ?? ''}` === term;
  const roots = data.rootDefinitions.filter(matches);
  const cards = make('div', { class: 'builder-stack' });
  builderEl(instance, 'searchContent').replaceChildren(
    roots.length
      ? make('p', { class: 'muted', role: 'status', text: `Found ${roots.length} result(s)` })
      : make('p', { class: 'builder-empty', role: 'status', text: 'No results found' }),
    cards,
  );
  void drawInSlices(cards, roots, (root) => createRootItemHTML(instance, data, root));
  hideError();
  switchVuzedTab(instance, 'search');
  builderEl(instance, 'searchContent').scrollIntoView({ block: 'nearest' });
}

function clearSearch(instance: TrueforgeInstance): void {
  searchBox(instance).value = '';
  const filter = builderEl<HTMLSelectElement>(instance, 'typeFilter');
  filter.value = '';
  filter.dispatchEvent(new Event('change'));
}
