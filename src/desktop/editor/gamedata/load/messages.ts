import { all, make } from '../../../../shared/dom/elements';
import { type LineKind, setLine } from '../../../../shared/dom/status_text';
import { showNotification } from '../../shell/notifications';
import { elementsOfBuilders } from '../builders';
import { gameData } from '../game_data';

/** Shows what went wrong in the error boxes of both item builders. */
export function showError(message: string): void {
  for (const box of elementsOfBuilders('errorMessage')) {
    setLine(box, message, 'bad');
    box.hidden = false;
  }
}

const FAILURE_TIME = 8000;

/** Tells why a load failed. Whoever picked the files learns it also on the tabs without such a box. */
export function showFailedLoad(message: string, isPicked: boolean): void {
  showError(message);
  showLoadingBlock(message, 'bad');
  const isInSight = elementsOfBuilders('errorMessage').some((box) => box.checkVisibility());
  if (isPicked && !isInSight) showNotification(message, 'error', { durationMs: FAILURE_TIME });
}

export function hideError(): void {
  for (const box of elementsOfBuilders('errorMessage')) box.hidden = true;
}

/** Tells where both builders list their items why there are none yet. Items that are listed stay below it. */
export function showLoadingBlock(message: string, kind?: LineKind): void {
  removeLoadingBlock();
  for (const area of elementsOfBuilders('rootsContent')) {
    const block = make('p', { class: 'builder-empty loading-block' });
    setLine(block, message, kind);
    if (gameData()) area.prepend(block);
    else area.replaceChildren(block);
  }
}

export function removeLoadingBlock(): void {
  for (const block of all('.loading-block')) block.remove();
}
