/*
 * Connects the controls of the inventory tab to the shared state. Entering the tab redraws what is
 * already loaded, and picking a player only records the choice, so a reading starts with the
 * refresh button. The player who is viewed and the one who receives items are kept apart, in
 * state.invViewed and state.invGiveTarget.
 */
import { choosePlayer } from '../../../shared/chosen_player';
import { byId } from '../../../shared/dom/elements';
import { setLine, setText } from '../../../shared/dom/status_text';
import { labelOf } from '../../players/scopes_model';
import { setTarget } from '../../players/targets';
import { getValue } from '../../shell/form';
import { whenTabShown } from '../../shell/tabs';
import { state } from '../../state';
import { wireItemActions } from './inventory_actions';
import { invRenderAll, wireGrids } from './inventory_grids';
import { refreshInventory } from './inventory_reader';
import { wireSelection } from './inventory_selection';

const nothingLoaded = () => !state.invEquipped.length && !state.invBackpack.length;

function enterTab(): void {
  const hint =
    'Pick a party player, then Refresh Inventory while in-game (listen host recommended for other players).';
  // Once rows are loaded the hint stays away, so it does not replace what the last reading
  // reported.
  if (nothingLoaded()) setLine(byId('invStatus'), hint, 'warning');
  // Drawing is skipped while the tab is hidden, so the grids catch up here.
  invRenderAll();
}

/** Names the player to look at. Reading takes its time, so it waits for the button. */
function chooseViewedPlayer(): void {
  const value = getValue('invTargetSelect');
  state.invViewed = choosePlayer(value, state.players);
  void setTarget(value, { keepBoostScope: true });
  const reading = value ? `Reading: ${labelOf(value, state.players)} (press Refresh)` : 'Reading: none';
  // Loaded items still belong to the player read before, so the line keeps that name until a
  // refresh brings other rows.
  if (nothingLoaded()) setText(byId('invReading'), reading);
}

/** Binds the inventory tab. */
export function wireInventoryEvents(): void {
  whenTabShown({ name: 'inventory', tabs: ['inventory'], run: enterTab });
  byId('invRefreshBtn').addEventListener('click', refreshInventory);
  byId('invTargetSelect').addEventListener('change', chooseViewedPlayer);
  byId('invGiveTargetSelect').addEventListener('change', () => {
    state.invGiveTarget = choosePlayer(getValue('invGiveTargetSelect'), state.players);
  });
  wireGrids();
  wireSelection();
  wireItemActions();
}
