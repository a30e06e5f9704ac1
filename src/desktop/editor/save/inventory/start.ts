import { addressOf } from '../../../../shared/addresses';
import { all, byId } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { braskApiBase } from '../../serial/addresses';
import { askService } from '../../serial/service';
import type { SaveFollower } from '../file/save_events';
import { wireAdders } from './adding/adders';
import { wireOtherLocations } from './cards/other_locations';
import { wireInventoryDecoding } from './decoding';
import { updateAllSerialLevels } from './item_levels';
import { publishInventoryFunctions } from './page_functions';
import { saveInventory } from './save_inventory';
import { wireSaveLists } from './save_lists';

const PREWARM_DELAY = 2000;
const PREWARM_TIMEOUT = 5000;

/** Binds the item lists of the save tab and all that changes them. */
export function wireSaveInventory(): void {
  wireSaveLists();
  wireOtherLocations(saveInventory);
  wireInventoryDecoding();
  wireAdders();
  onPress(byId('set-all-levels-btn'), updateAllSerialLevels);
  publishInventoryFunctions();
  prewarmApiConnection();
}

/** A panel that needs a save shows only its `save-overlay` until one is open. */
export const saveOverlays: SaveFollower = {
  opened: () => showOverlays(false),
  cleared: () => showOverlays(true),
};

function showOverlays(isShown: boolean): void {
  for (const overlay of all('.save-overlay')) overlay.hidden = !isShown;
}

/** A serial service that the page's own host runs starts with its first request, which had better not be the user's. */
function prewarmApiConnection(): void {
  const address = braskApiBase();
  if (location.protocol === 'file:' || address === addressOf('converter') || /^https?:\/\//i.test(address))
    return;
  const body = { deserialized_strings: ['259, 0, 1, 50|'] };
  setTimeout(() => void askService(address, body, PREWARM_TIMEOUT), PREWARM_DELAY);
}
