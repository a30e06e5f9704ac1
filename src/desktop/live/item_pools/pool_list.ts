import { byId } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { fillSelect, listBoxFilling } from '../../../shared/dom/select';
import { setLine } from '../../../shared/dom/status_text';
import {
  findItemPools,
  ITEM_POOLS_FILE,
  itemPoolCategories,
  itemPoolLabel,
  readItemPools,
} from '../../../shared/game/item_pools';
import { errorText } from '../../../shared/text';
import { nextTurn } from '../../../shared/time';
import { atOnce, inTurns, type Steps } from '../../../shared/turns';
import { getValue } from '../../shell/form';
import { loadResourceJson } from '../../shell/resources';
import { state } from '../../state';

/** The game takes no more pools in one run. */
const MOST_AT_ONCE = 200;

const list = () => byId<HTMLSelectElement>('itempoolList');

/** The pools that the user has chosen by hand. While a search hides them, the first one of the list is selected. */
let chosen: ReadonlySet<string> = new Set();

/** The ids of the selected pools. */
export const selectedItemPoolNames = () => [...state.selectedItemPools];

/** The ids of the listed pools, as many as one run takes. */
export const filteredItemPoolNames = () =>
  state.filteredItemPools
    .map(({ itempool }) => itempool)
    .filter(Boolean)
    .slice(0, MOST_AT_ONCE);

/** Reads the item pools and lists them. Answers whether that worked. */
export async function loadItemPools(): Promise<boolean> {
  try {
    state.itemPools = readItemPools(await loadResourceJson(ITEM_POOLS_FILE));
    // All at once would be felt at the page's start.
    await nextTurn();
    populateItemPoolCategories();
    await inTurns(newDrawing());
    return true;
  } catch (error) {
    setLine(byId('itempoolSummary'), `Item pools failed to load: ${errorText(error)}`, 'bad');
    return false;
  }
}

function populateItemPoolCategories(): void {
  const choices = itemPoolCategories(state.itemPools).map((category) => ({
    value: category,
    label: category,
  }));
  fillSelect(byId('itempoolCategory'), choices);
}

let drawing: Steps | undefined;

/** A search may come while the whole list is still being filled, and takes its place. */
function newDrawing(): Steps {
  drawing?.return();
  drawing = drawItemPools();
  return drawing;
}

const renderItemPools = () => atOnce(newDrawing());

function* drawItemPools(): Steps {
  const [search, category] = [getValue('itempoolSearch'), getValue('itempoolCategory')];
  state.filteredItemPools = findItemPools(state.itemPools, { search, category, page: 'desktop' });
  yield* listBoxFilling(
    list(),
    state.filteredItemPools.map((pool) => ({
      value: pool.itempool,
      label: `${itemPoolLabel(pool)} | ${pool.itempool}`,
    })),
  );
  const options = [...list().options];
  if (options.some(({ value }) => chosen.has(value)))
    for (const option of options) option.selected = chosen.has(option.value);
  else if (list().selectedIndex < 0) list().selectedIndex = 0;
  updateSelectedItemPoolsFromList();
}

function updateSelectedItemPoolsFromList(): void {
  state.selectedItemPools = new Set([...list().selectedOptions].map(({ value }) => value).filter(Boolean));
  updateItemPoolSummary();
}

function updateItemPoolSummary(): void {
  const names = selectedItemPoolNames();
  const which = names.length > 1 ? `${names.length} selected` : (names[0] ?? 'none');
  const shown = state.filteredItemPools.length;
  const text = `${shown} shown / ${state.itemPools.length} saved | selected: ${which}`;
  setLine(byId('itempoolSummary'), text, shown ? 'ok' : 'warning');
}

/** Binds the list of item pools and its filters. */
export function wireItemPoolList(): void {
  listen('input', { itempoolSearch: renderItemPools });
  listen('change', {
    itempoolCategory: renderItemPools,
    itempoolList() {
      updateSelectedItemPoolsFromList();
      chosen = state.selectedItemPools;
    },
  });
}
