import { byId } from '../../../../shared/dom/elements';
import { focusOn } from '../../../../shared/dom/focus';
import { letSettle, onPress } from '../../../../shared/dom/press';
import { setText } from '../../../../shared/dom/status_text';
import { showNotification } from '../../shell/notifications';
import { elementsOfBuilders } from '../builders';
import { gameData, onGameData } from '../game_data';

/** Says at the head of every tab that game data are missing, beside the buttons that help. */
export function showMissingData(): HTMLElement {
  const notice = byId('missingData');
  setText(
    byId('missingDataText'),
    gameData()
      ? 'Some game data have not loaded. Lists are short, and some items stay unchecked.'
      : 'The game data have not loaded. Items can be neither built nor checked.',
  );
  reveal(notice, true);
  return notice;
}

function reveal(notice: HTMLElement, isShown: boolean): void {
  if (notice.hidden !== isShown) return;
  const hadFocus = notice.contains(document.activeElement);
  notice.hidden = !isShown;
  letSettle(notice.parentElement!);
  const tab = document.querySelector<HTMLElement>('.tab-content.active');
  if (hadFocus && tab) focusOn(tab);
}

/** Lets the user try again, or choose the files himself. */
export function wireMissingNotice(load: () => Promise<boolean>): void {
  onPress(byId('missingDataRetryBtn'), async () => {
    if (await load()) return;
    showNotification(
      'The game data still do not load. Check the connection, or choose their files.',
      'error',
    );
  });
  byId('missingDataFilesBtn').addEventListener('click', () => elementsOfBuilders('fileInput')[0]?.click());
  onGameData(({ missingFiles }) => {
    const notice = byId('missingData');
    if (!missingFiles?.length) reveal(notice, false);
    else if (!notice.hidden) showMissingData();
  });
}
