import { publish } from '../../../shared/publish';
import { gameData, loadedFileNames } from './game_data';
import { loadMissingData, scheduleTrueforgeRavorAutoLoad } from './load/auto_load';
import { wireDataControls } from './load/data_controls';
import { wireMissingNotice } from './load/missing_notice';
import { initializeApplicationMode } from './load/modes';
import { ensurePack4RavorLoaded, isPack4Loaded } from './load/pack4';

/** Loads the game data as soon as the page is there, and lets the user load others. */
export function wireGameData(): Promise<void> {
  publish({ getTrueforgeDatasetStatus, ensurePack4RavorLoaded });
  wireDataControls();
  wireMissingNotice(loadMissingData);
  initializeApplicationMode();
  return scheduleTrueforgeRavorAutoLoad();
}

/** What hosts are told about the loaded data. */
function getTrueforgeDatasetStatus() {
  const data = gameData();
  return {
    loaded: data !== null,
    fileCount: loadedFileNames().length,
    roots: data?.statistics.totalRootDefinitions ?? null,
    pack4RavorLoaded: isPack4Loaded(),
  };
}
