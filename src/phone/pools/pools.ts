import type { Payload } from '../../bridges/game_contract';
import { byId, fieldText } from '../../shared/dom/elements';
import { listen } from '../../shared/dom/events';
import { setLine } from '../../shared/dom/status_text';
import {
  findItemPools,
  ITEM_POOLS_FILE,
  type ItemPool,
  itemPoolId,
  readItemPools,
} from '../../shared/game/item_pools';
import { errorText, leadingInt } from '../../shared/text';
import { readBundledJson } from '../codes/bundled_files';
import { currentTarget } from '../connection/targets';
import { choiceList } from '../frame/choice_list';
import { enableOnlyWith, setLiveEnabled } from '../frame/live_controls';
import { addCommands } from '../live/commands';
import { state } from '../state';

const nameOf = (pool: ItemPool) => pool.display_name || itemPoolId(pool);
const chosenId = () => (state.pools.selected ? itemPoolId(state.pools.selected) : '');

const list = choiceList<ItemPool>('poolRows', {
  label: (pool) => [nameOf(pool), pool.category].filter(Boolean).join(' · '),
  isSelected: (pool) => chosenId() !== '' && itemPoolId(pool) === chosenId(),
  tap(pool) {
    state.pools.selected = pool;
    setLiveEnabled();
    setLine(byId('poolStatus'), `Selected: ${nameOf(pool)}`);
  },
});

/** Binds the screen of item pools. */
export function wirePools(): void {
  addCommands(['spawn_itempool'], { payload: spawnPayload });
  enableOnlyWith('poolSpawn', () => chosenId() !== '');
  listen('input', { poolSearch: renderPools });
  listen('change', { poolCategory: renderPools });
}

/** Reads the item pools anew, and answers whether that worked. The chosen one stays chosen. */
export async function loadPoolCatalog(): Promise<boolean> {
  try {
    state.pools.rows = readItemPools(await readBundledJson(ITEM_POOLS_FILE));
    setLine(byId('poolStatus'), `${state.pools.rows.length} item pools loaded`);
    renderPools();
    return true;
  } catch (error) {
    setLine(byId('poolStatus'), `Item pools unavailable: ${errorText(error)}`, 'bad');
    void list.draw([], 'Item pool catalog failed to load.');
    return false;
  }
}

function renderPools(): void {
  const filter = {
    search: fieldText('poolSearch'),
    category: fieldText('poolCategory'),
    page: 'phone',
  } as const;
  const found = findItemPools(state.pools.rows, filter);
  void list.draw(found, found.length ? '' : 'No item pools match.');
}

function spawnPayload(): Payload {
  if (!chosenId()) throw new Error('Select an item pool first.');
  return {
    itempool_name: chosenId(),
    level: leadingInt(fieldText('poolLevel'), 70),
    count: leadingInt(fieldText('poolCount'), 1),
    target_player: currentTarget(),
  };
}
