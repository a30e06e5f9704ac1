import { confirmAction, showMessage } from '../../shared/dom/dialogs';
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
  replacePlanQuestion,
} from '../../shared/game/wave_plan';
import { whenShown } from '../frame/screens';
import { after } from '../operations';
import { state } from '../state';
import { HOARD_MAX_FAVORITES, readHoard, whenHoardChanges } from './hoard_record';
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
  });
  onPress(byId('hoardFavoriteSave'), savePlan);
  onPress(byId('hoardFavoriteLoad'), loadPlan);
  onPress(byId('hoardFavoriteDelete'), deletePlan);
}

function addWave(wave: HoardWave, at?: number): void {
  if (state.hoard.waves.length < HOARD_MAX_WAVES) insertWave(state.hoard, wave, at);
  else showHoardStatus('Max 24 waves on the phone editor.', 'warning');
}

function savePlan(): void {
  const plan = state.hoard;
  if (!filledWaves(plan.waves).length) {
    showMessage('Add at least one enemy before saving a plan.');
    return;
  }
  // What stands in the wave's settings belongs to the plan.
  checkWaveNumbers();
  changeHoard();
  if (plan.favorites.length >= HOARD_MAX_FAVORITES) {
    showMessage(`This phone keeps ${HOARD_MAX_FAVORITES} plans. Delete one before saving another.`);
    return;
  }
  const name = fieldText('hoardFavoriteName') || `Plan ${new Date().toLocaleString()}`;
  const saved = { id: `fav_${Date.now()}`, name, waves: filledWaves(plan.waves) };
  const stored = changeSavedPlans((plans) => [saved, ...plans]);
  byId<HTMLSelectElement>('hoardFavoriteSelect').value = saved.id;
  if (stored) showHoardStatus(`Saved “${name}” on this phone.`, 'ok');
}

/** The saved plan that is chosen in the list. Without one the user is told. */
function chosenPlan() {
  const chosen = state.hoard.favorites.find(({ id }) => id === fieldText('hoardFavoriteSelect'));
  if (!chosen) showMessage('Pick a saved plan first.');
  return chosen;
}

async function loadPlan(): Promise<void> {
  const chosen = chosenPlan();
  if (!chosen) return;
  const message = replacePlanQuestion(state.hoard.waves, state.hoard.favorites);
  if (message && !(await confirmAction({ message, action: 'Replace', danger: true }))) return;
  byId<HTMLInputElement>('hoardFavoriteName').value = chosen.name;
  if (changeHoard(() => Object.assign(state.hoard, planOf(chosen.waves))))
    showHoardStatus(`Loaded “${chosen.name}”.`, 'ok');
}

function deletePlan(): void {
  const chosen = chosenPlan();
  if (!chosen) return;
  if (changeSavedPlans((plans) => plans.filter(({ id }) => id !== chosen.id)))
    showHoardStatus(`Deleted “${chosen.name}”.`, 'ok');
}
