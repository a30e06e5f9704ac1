import { all, byId } from '../../../../shared/dom/elements';
import { markPressed } from '../../../../shared/dom/press';
import { gameData, onGameData } from '../../gamedata/game_data';
import { applicationMode, onApplicationMode } from '../../gamedata/load/modes';
import { builderEl, type TrueforgeInstance, trueforgeInstances } from '../instances';

type InnerTab = 'roots' | 'tables' | 'search' | 'multipliers';

const tabButtons = ({ tabId }: TrueforgeInstance) => all('[data-inner-tab]', byId(tabId));

/** Shows one of a builder's four views of the game data. */
export function switchVuzedTab(instance: TrueforgeInstance, tab: InnerTab): void {
  for (const button of tabButtons(instance)) {
    const name = button.dataset.innerTab;
    markPressed(button, name === tab);
    builderEl(instance, `${name}Content`).classList.toggle('hidden', name !== tab);
  }
}

export function wireInnerTabs(): void {
  for (const instance of trueforgeInstances) {
    for (const button of tabButtons(instance))
      button.addEventListener('click', () => switchVuzedTab(instance, button.dataset.innerTab as InnerTab));
  }
  onGameData(showHelp);
  onApplicationMode((mode) => {
    showHelp();
    // Simple mode has no tab bar by which to get back.
    if (mode === 'simple') for (const instance of trueforgeInstances) switchVuzedTab(instance, 'roots');
  });
}

function showHelp(): void {
  byId('simpleModeHelp').hidden = applicationMode() !== 'simple' || !gameData()?.rootDefinitions.length;
}
