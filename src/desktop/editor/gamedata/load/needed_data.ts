import { byId } from '../../../../shared/dom/elements';
import { leadTo, watchHands } from '../../../../shared/dom/focus';
import { delay } from '../../../../shared/time';
import { showNotification } from '../../shell/notifications';
import { gameData, onGameData } from '../game_data';
import type { GameDataRecord } from '../record';
import { loadMissingData } from './auto_load';
import { showMissingData } from './missing_notice';

/** How long a break of the line may last before the user is asked for the files, in ms. */
const PATIENCE = 5000;

/**
 * The game data for what the user has asked for. Where they are not there yet he is told, and what he asked for is done
 * once they come; where they don't, he is led to the button by which he chooses their files, unless he has gone on.
 */
export async function neededGameData(): Promise<GameDataRecord> {
  const data = gameData();
  if (data) return data;
  const isWaiting = byId('missingData').hidden;
  if (isWaiting)
    showNotification('The game data are still loading. This is done as soon as they are there.', 'info');
  const isUntouched = watchHands();
  void loadMissingData()
    .then(() => delay(isWaiting ? PATIENCE : 0))
    .then(() => {
      if (gameData()) return;
      const notice = showMissingData();
      if (isUntouched()) leadTo(notice);
    });
  return new Promise((resolve) => {
    const stop = onGameData((loaded) => {
      stop();
      resolve(loaded);
    });
  });
}
