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
} from '../../shared/game/wave_plan';
import { whenShown } from '../frame/screens';
import { after } from '../operations';
import { state } from '../state';
import { HOARD_MAX_FAVORITES, readHoard } from './hoard_record';
import { showHoardStatus, wireHoardRun } from './hoard_run';
import { changeHoard, renderHoardActors, renderHoardPlan, wireHoardActors } from './hoard_view';

const HOARD_MAX_WAVES = 24;

/** Loads the plan, shows it and binds its screen. Editing needs no connection. */
export function initHoard(): void {
  const plan = Object.assign(state.hoard, readHoard());
  wireHoardActors();
  wireHoardRun();
  renderHoardPlan();
  whenShown('hoard', renderHoardPlan);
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
  const id = `fav_${Date.now()}`;
  const name = fieldText('hoardFavoriteName') || `Plan ${new Date().toLocaleString()}`;
  const stored = changeHoard(() => {
    const saved = { id, name, waves: filledWaves(plan.waves) };
    plan.favorites = [saved, ...plan.favorites].slice(0, HOARD_MAX_FAVORITES);
  });
  byId<HTMLSelectElement>('hoardFavoriteSelect').value = id;
  if (stored) showHoardStatus(`Saved “${name}” on this phone.`, 'ok');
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
  byId<HTMLInputElement>('hoardFavoriteName').value = chosen.name;
  if (changeHoard(() => Object.assign(state.hoard, planOf(chosen.waves))))
    showHoardStatus(`Loaded “${chosen.name}”.`, 'ok');
}

function deletePlan(): void {
  const chosen = chosenPlan();
  if (!chosen) return;
  changeHoard(() => {
    state.hoard.favorites = state.hoard.favorites.filter((plan) => plan !== chosen);
  });
}
