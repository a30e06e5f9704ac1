import { all, make } from '../../../../shared/dom/elements';
import { drawInSlices } from '../../../../shared/dom/slices';
import { gameData, onGameData } from '../../gamedata/game_data';
import { hideError, showError } from '../../gamedata/load/messages';
import { onApplicationMode } from '../../gamedata/load/modes';
import { neededGameData } from '../../gamedata/load/needed_data';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { openRootCard, rootCard } from '../cards/root_card';
import { builderEl, type TrueforgeInstance } from '../instances';
import { clearTypeFilter } from '../roots/type_filter';
import { switchVuzedTab } from './inner_tabs';

const searchBox = (instance: TrueforgeInstance) => builderEl<HTMLInputElement>(instance, 'searchInput');

/** The term whose results a builder shows. */
const searched = new Map<TrueforgeInstance, string>();

/** Binds the search for roots by key, inventory name or number. */
export function wireRootSearch(instance: TrueforgeInstance): void {
  builderEl(instance, 'rootSearchForm').addEventListener('submit', (event) => {
    event.preventDefault();
    void searchRoot(instance);
  });
  builderEl(instance, 'clearSearchBtn').addEventListener('click', () => clearSearch(instance));
  onGameData(() => renewResults(instance));
  onApplicationMode(() => renewResults(instance));
}

/** Cards keep the game data and the mode with which they were made. Those that are open stay so. */
function renewResults(instance: TrueforgeInstance): void {
  const [term, data] = [searched.get(instance), gameData()];
  const open = all('.root-item.expanded', builderEl(instance, 'searchContent'));
  if (term && data)
    showResults(
      instance,
      data,
      term,
      open.map(({ dataset }) => dataset.rootKey ?? ''),
    );
}

async function searchRoot(instance: TrueforgeInstance): Promise<void> {
  const term = searchBox(instance).value.trim().toLowerCase();
  if (!term) {
    showError('Please enter a search term');
    return;
  }
  const data = await neededGameData();
  searched.set(instance, term);
  showResults(instance, data, term);
  hideError();
  switchVuzedTab(instance, 'search');
  builderEl(instance, 'searchContent').scrollIntoView({ block: 'nearest' });
}

function showResults(
  instance: TrueforgeInstance,
  data: GameDataRecord,
  term: string,
  openKeys: readonly string[] = [],
): void {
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
  void drawInSlices(cards, roots, (root) => {
    const card = rootCard(instance, data, root);
    if (openKeys.includes(root.key)) openRootCard(card);
    return card;
  });
}

function clearSearch(instance: TrueforgeInstance): void {
  searchBox(instance).value = '';
  clearTypeFilter(instance);
}
