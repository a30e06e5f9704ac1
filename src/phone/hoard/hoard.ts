import { showMessage } from '../../shared/dom/dialogs';
import { byId, fieldText } from '../../shared/dom/elements';
import { listen } from '../../shared/dom/events';
import { onPress } from '../../shared/dom/press';
import {
  defaultHoardWave,
  filledWaves,
  type HoardWave,
  insertWave,
  moveSelectedWave,
  planOf,
  removeSelectedWave,
  withFavorite,
} from '../../shared/game/wave_plan';
import { whenShown } from '../frame/screens';
import { after } from '../operations';
import { state } from '../state';
import { HOARD_MAX_FAVORITES, readHoard, type SavedPlan, whenHoardChanges } from './hoard_record';
import { checkWaveNumbers, showHoardStatus, wireHoardRun } from './hoard_run';
import {
  changeHoard,
  changeSavedPlans,
  renderHoardActors,
  renderHoardPlan,
  showStoredHoard,
  wireHoardActors,
} from './hoard_view';

const HOARD_MAX_WAVES = 24;

/** Loads the plan, shows it and binds its screen. Editing needs no connection. */
export function initHoard(): void {
  const plan = Object.assign(state.hoard, readHoard());
  wireHoardActors();
  wireHoardRun();
  renderHoardPlan();
  whenShown('hoard', renderHoardPlan);
  whenHoardChanges(showStoredHoard);
  after('actorsLoaded', renderHoardActors);
  byId('hoardWaveSettings').addEventListener('change', () => changeHoard());
  listen('click', {
    hoardAddWave: () => changeHoard(() => addWave(defaultHoardWave())),
    hoardDuplicateWave: () => changeHoard((wave) => addWave(defaultHoardWave(wave), plan.selectedIndex + 1)),
    hoardMoveWaveEarlier: () => changeHoard(() => moveSelectedWave(plan, -1)),
    hoardMoveWaveLater: () => changeHoard(() => moveSelectedWave(plan, 1)),
    hoardRemoveWave: () => changeHoard(() => removeSelectedWave(plan, plan.selectedIndex - 1)),
    hoardFavoriteLoad: loadPlan,
  });
  onPress(byId('hoardFavoriteSave'), savePlan);
  onPress(byId('hoardFavoriteDelete'), deletePlan);
}

function addWave(wave: HoardWave, at?: number): void {
  if (state.hoard.waves.length < HOARD_MAX_WAVES) insertWave(state.hoard, wave, at);
  else showHoardStatus('Max 24 waves on the phone editor.', 'warning');
}

function savePlan(): void {
  const plan = state.hoard;
  if (!filledWaves(plan.waves).length) {
    void showMessage('Add at least one enemy before saving a plan.');
    return;
  }
  // What stands in the wave's settings belongs to the plan.
  checkWaveNumbers();
  changeHoard();
  const typed = fieldText('hoardFavoriteName');
  const open = plan.favorites.find(({ id, name }) => id === plan.openPlan && name === typed);
  if (!open && plan.favorites.length >= HOARD_MAX_FAVORITES) {
    void showMessage(`This phone keeps ${HOARD_MAX_FAVORITES} plans. Delete one before saving another.`);
    return;
  }
  const name = typed || `Plan ${new Date().toLocaleString()}`;
  const saved = { id: open?.id ?? `fav_${Date.now()}`, name, waves: filledWaves(plan.waves) };
  const stored = changeSavedPlans((plans) => withFavorite(plans, saved));
  showOpenPlan(saved);
  byId<HTMLSelectElement>('hoardFavoriteSelect').value = saved.id;
  if (stored) showHoardStatus(`Saved “${name}” on this phone.`, 'ok');
}

/** Names the plan that the next save replaces. */
function showOpenPlan({ id, name }: SavedPlan): void {
  state.hoard.openPlan = id;
  byId<HTMLInputElement>('hoardFavoriteName').value = name;
}

/** The saved plan that is chosen in the list. Without one the user is told. */
function chosenPlan() {
  const chosen = state.hoard.favorites.find(({ id }) => id === fieldText('hoardFavoriteSelect'));
  if (!chosen) void showMessage('Pick a saved plan first.');
  return chosen;
}

function loadPlan(): void {
  const chosen = chosenPlan();
  if (!chosen) return;
  showOpenPlan(chosen);
  if (changeHoard(() => Object.assign(state.hoard, planOf(chosen.waves))))
    showHoardStatus(`Loaded “${chosen.name}”.`, 'ok');
}

function deletePlan(): void {
  const chosen = chosenPlan();
  if (!chosen) return;
  changeSavedPlans((plans) => plans.filter(({ id }) => id !== chosen.id));
}
