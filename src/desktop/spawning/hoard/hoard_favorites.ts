import { confirmAction } from '../../../shared/dom/dialogs';
import { byId, fieldText } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { onPress } from '../../../shared/dom/press';
import { fillSelect } from '../../../shared/dom/select';
import { setLine } from '../../../shared/dom/status_text';
import {
  favoriteChoice,
  filledWaves,
  type HoardWave,
  planOf,
  replacePlanQuestion,
  selectedHoardWave,
  withFavorite,
} from '../../../shared/game/wave_plan';
import { sameData } from '../../../shared/records';
import { state } from '../../state';
import { settleOptions, tell, tellNotStored } from './hoard_run';
import {
  HOARD_MAX_FAVORITES,
  type HoardFavorite,
  hoardFavorites,
  makeHoardFavorite,
  namesakeOf,
  normalizeHoardFavoriteName,
} from './hoard_storage';
import { changePlan } from './wave_list';
import { takeWaveOptions } from './wave_options';

/** Loads the saved waves and plans, and binds their controls. */
export function wireHoardFavorites(): void {
  renderHoardFavorites();
  hoardFavorites.follow(() => renderHoardFavorites());
  listen('change', { hoardFavoriteSelect: showName });
  onPress(byId('hoardFavoriteLoadBtn'), loadSelectedHoardFavorite);
  onPress(byId('hoardFavoriteSavePlanBtn'), () => {
    settleOptions();
    return save(fieldText('hoardFavoriteName'), state.hoardPlan.waves, 'plan');
  });
  onPress(byId('hoardFavoriteSaveWaveBtn'), saveSelectedWave);
  onPress(byId('hoardFavoriteDeleteBtn'), deleteSelectedHoardFavorite);
}

function renderHoardFavorites(chosen?: string): void {
  const favorites = hoardFavorites.current();
  const none = [{ value: '', label: '(none saved)' }];
  fillSelect(byId('hoardFavoriteSelect'), favorites.length ? favorites.map(favoriteChoice) : none, chosen);
  const line = byId('hoardFavoriteSummary');
  if (favorites.length)
    setLine(line, `${favorites.length} favorite(s) saved · Load replaces the current plan`, 'ok');
  else setLine(line, 'No favorites yet · Save Full Plan or Save Selected Wave');
}

const selectedHoardFavorite = () =>
  hoardFavorites.current().find(({ id }) => id === fieldText('hoardFavoriteSelect'));

function showName(): void {
  byId<HTMLInputElement>('hoardFavoriteName').value = selectedHoardFavorite()?.name ?? '';
}

function keep(edit: (favorites: HoardFavorite[]) => HoardFavorite[], done: string, chosen?: string): void {
  const stored = hoardFavorites.change(edit);
  renderHoardFavorites(chosen);
  if (stored) tell(done, 'ok');
  else tellNotStored();
}

const mayReplace = ({ name }: HoardFavorite) =>
  confirmAction({
    message: `A favorite is named “${name}” already. Replace it?`,
    action: 'Replace',
    danger: true,
  });

async function save(typed: string, source: HoardWave[], kind: HoardFavorite['kind']): Promise<void> {
  const name = normalizeHoardFavoriteName(typed);
  const waves = filledWaves(source);
  const namesake = waves.length ? namesakeOf(name) : undefined;
  // Nothing is lost where the new waves begin with all the saved ones.
  const goesOn = sameData(waves.slice(0, namesake?.waves.length), namesake?.waves);
  if (namesake && !goesOn && !(await mayReplace(namesake))) return;
  const favorites = hoardFavorites.current();
  const saved = makeHoardFavorite({ name, kind, waves });
  const replaces = favorites.some(({ id }) => id === saved.id);
  if (!name) tell('Enter a favorite name first.', 'warning');
  else if (!waves.length) tell('Nothing to save — add actors first.', 'warning');
  else if (!replaces && favorites.length >= HOARD_MAX_FAVORITES)
    tell(`Not saved: there is room for ${HOARD_MAX_FAVORITES} favorites. Delete one first.`, 'warning');
  else {
    const done = `${replaces ? 'Updated' : 'Saved'} favorite “${name}” (${waves.length} wave(s)).`;
    keep((list) => withFavorite(list, saved), done, saved.id);
  }
}

/** A name for a wave that the user gave none: "Wave 2", or "Wave 2 (2)" when there is one. */
function ownName(): string {
  const name = `Wave ${state.hoardPlan.selectedIndex + 1}`;
  let free = name;
  for (let copy = 2; namesakeOf(free); copy++) free = `${name} (${copy})`;
  return free;
}

async function saveSelectedWave(): Promise<void> {
  settleOptions();
  const wave = selectedHoardWave(state.hoardPlan);
  if (wave.entries.length) await save(fieldText('hoardFavoriteName') || ownName(), [wave], 'wave');
  else tell('Selected wave is empty — add actors first.', 'warning');
}

async function loadSelectedHoardFavorite(): Promise<void> {
  const favorite = selectedHoardFavorite();
  if (!favorite) return tell('Pick a favorite in the selector first.', 'warning');
  // The plan may be the work of an evening, with what was typed last.
  takeWaveOptions(selectedHoardWave(state.hoardPlan));
  const message = replacePlanQuestion(state.hoardPlan.waves, hoardFavorites.current());
  if (message && !(await confirmAction({ message, action: 'Replace', danger: true }))) return;
  tell(`Loaded favorite “${favorite.name}”.`, 'ok');
  changePlan((plan) => Object.assign(plan, planOf(favorite.waves)));
  showName();
}

function deleteSelectedHoardFavorite(): void {
  const favorite = selectedHoardFavorite();
  if (favorite)
    keep(
      (favorites) => favorites.filter(({ id }) => id !== favorite.id),
      `Deleted favorite “${favorite.name}”.`,
    );
  else tell('Pick a favorite to delete.', 'warning');
}
