import { isTyping } from '../../../../shared/dom/focus';
import { delay, nextTurn } from '../../../../shared/time';
import { gameData, onGameData } from '../../gamedata/game_data';
import { applicationMode, onApplicationMode } from '../../gamedata/load/modes';
import { redrawRootCards } from '../cards/root_card';
import { displayDependencyTables } from '../dependency_tables/tables';
import { builderEl, onPicksChanged, trueforgeInstances } from '../instances';
import { displayRootDefinitions, renewRootDefinitions } from './browser';
import { updateStats } from './statistics';
import { populateTypeFilter } from './type_filter';

/** Lets both builders' views of the game data follow the data, the mode and the picks. */
export function wireRoots(): void {
  for (const instance of trueforgeInstances) {
    displayRootDefinitions(instance);
    builderEl(instance, 'typeFilter').addEventListener('change', () => displayRootDefinitions(instance));
    onGameData(async (data) => {
      populateTypeFilter(instance, data);
      // Files that come late don't take away the field of a card in which somebody types.
      const cards = builderEl(instance, 'rootsContent');
      while (isTyping() && cards.contains(document.activeElement)) await delay(1000);
      if (data !== gameData()) return;
      renewRootDefinitions(instance);
      // Nothing builds on these two, so they need not lengthen the turn in which the whole page takes the data.
      void nextTurn().then(() => {
        updateStats(instance, data);
        displayDependencyTables(builderEl(instance, 'tablesContent'), data);
      });
    });
  }
  let drawnMode = applicationMode();
  onApplicationMode((mode) => {
    if (mode === drawnMode) return;
    drawnMode = mode;
    for (const instance of trueforgeInstances) displayRootDefinitions(instance);
  });
  onPicksChanged(redrawRootCards);
}
