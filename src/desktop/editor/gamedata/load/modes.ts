import { all } from '../../../../shared/dom/elements';
import { markPressed } from '../../../../shared/dom/press';
import { writeStoredText } from '../../../../shared/platform/storage';
import { wireDataStatusIndicatorAdvancedUnlock } from '../../shell/data_status';
import { elementsOfBuilders } from '../builders';

/** Simple mode guides through building an item; advanced mode also shows the game data and where they come from. */
type ApplicationMode = 'simple' | 'advanced';

let mode: ApplicationMode = 'simple';
let isUnlocked = false;
const listeners = new Set<(mode: ApplicationMode) => void>();

export const applicationMode = () => mode;

/** Calls the listener whenever a mode was chosen, even the same again. */
export function onApplicationMode(listener: (mode: ApplicationMode) => void): void {
  listeners.add(listener);
}

/** Puts both builders into a mode. Advanced mode must have been unlocked since the page was opened. */
export function setApplicationMode(wanted: ApplicationMode): void {
  mode = isUnlocked ? wanted : 'simple';
  writeStoredText('applicationMode', mode);
  writeStoredText('rootDefinitionsViewMode', mode);
  for (const app of all('.vuzed-inline-app')) {
    app.classList.toggle('simple-mode', mode === 'simple');
    app.classList.toggle('advanced-mode', mode === 'advanced');
  }
  for (const [id, itsMode] of Object.entries({ simpleModeBtn: 'simple', advancedModeBtn: 'advanced' })) {
    for (const button of elementsOfBuilders(id)) {
      const isChosen = mode === itsMode;
      button.classList.toggle('active', isChosen);
      markPressed(button, isChosen, 'primary');
    }
  }
  for (const toggles of all('.mode-selector-toggles')) toggles.hidden = !isUnlocked;
  for (const listener of listeners) listener(mode);
}

/** Starts in simple mode; five clicks on the header's data status unlock the advanced one. */
export function initializeApplicationMode(): void {
  for (const button of elementsOfBuilders('simpleModeBtn'))
    button.addEventListener('click', () => setApplicationMode('simple'));
  for (const button of elementsOfBuilders('advancedModeBtn'))
    button.addEventListener('click', () => setApplicationMode('advanced'));
  wireDataStatusIndicatorAdvancedUnlock(() => {
    isUnlocked = true;
    setApplicationMode('advanced');
    // The first thing to do there is to load files.
    elementsOfBuilders('fileInput')[0]?.click();
  });
  setApplicationMode('simple');
}
