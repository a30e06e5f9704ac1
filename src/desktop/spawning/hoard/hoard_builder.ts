import { all, byId } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { readStoredText, writeStoredText } from '../../../shared/platform/storage';
import { publish } from '../../../shared/publish';
import { switchTab, whenTabShown } from '../../shell/tabs';
import { state } from '../../state';
import { loadDevSpawnerCatalog } from '../actors/actor_store';
import { QeltEnemyActorFilter } from '../actors/enemy_filter';
import { renderHoardActorSearch, wireEnemyPicker } from './enemy_picker';
import { wireHoardFavorites } from './hoard_favorites';
import { wireHoardRun } from './hoard_run';
import { loadHoardPlanFromStorage } from './hoard_storage';
import { renderHoardWaveList, wireWaveList } from './wave_list';

const HOARD_GUIDE_DISMISSED_KEY = 'qelt.hoardBuilder.guideDismissed.v1';

/** Loads the plan of waves and binds the tab that builds and runs it. */
export function wireHoardBuilder(): void {
  publish({ QeltEnemyActorFilter });
  state.hoardPlan = loadHoardPlanFromStorage();
  wireWaveList();
  wireEnemyPicker();
  wireHoardFavorites();
  wireHoardRun();
  byId('hoardFirstRunGuide').hidden = readStoredText(HOARD_GUIDE_DISMISSED_KEY) === '1';
  listen('click', {
    hoardGuideDismissBtn() {
      writeStoredText(HOARD_GUIDE_DISMISSED_KEY, '1');
      byId('hoardFirstRunGuide').hidden = true;
    },
  });
  for (const button of all('#devSpawnerHoardBuilderBtn, [data-hoard-builder-open]'))
    button.addEventListener('click', () => switchTab('hoard-builder'));
  whenTabShown({ name: 'hoard actors', tabs: ['hoard-builder'], run: showActors });
}

async function showActors(): Promise<boolean> {
  const areThere = await loadDevSpawnerCatalog();
  renderHoardActorSearch();
  renderHoardWaveList();
  return areThere;
}
