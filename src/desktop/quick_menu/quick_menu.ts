import type { GameStatus } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { whenTabShown } from '../shell/tabs';
import { state } from '../state';
import type { Reading } from '../status/status_loop';
import { followMenuRevision, loadQuickMenuLayout, menuEdits } from './held_menu';
import { refreshQuickMenuPinPanel, showLastCommand, wireLastCommand } from './last_command';
import { wireMenuModules } from './modules';
import { wireSlotEditor } from './slot_editor';

/** Keeps the editor up with the game at each reading of its status, while the editor is shown. */
export async function refreshQuickMenuFromStatus(status: GameStatus, { quiet }: Reading): Promise<void> {
  if (!byId('tab-quick-menu').classList.contains('active')) return;
  showLastCommand(status);
  await (quiet ? followMenuRevision() : loadQuickMenuLayout());
}

/**
 * The first load opens the page that the game shows; later ones leave the user where they were. Answers false when it
 * is worth another try. Once a game is back, its menu is read anyway.
 */
async function showEditor(): Promise<boolean> {
  menuEdits.forgetClick();
  const known = state.quickMenuSnapshot !== undefined;
  const [menu] = await Promise.all([
    loadQuickMenuLayout({ quiet: known, preserveSelection: known }),
    refreshQuickMenuPinPanel({ quiet: true }),
  ]);
  return menu !== undefined || !state.bridgeOnline;
}

/** Binds the editor of the menu inside the game. */
export function wireQuickMenu(): void {
  wireSlotEditor();
  wireMenuModules();
  wireLastCommand();
  onPress(byId('quickMenuRefreshBtn'), () =>
    Promise.all([loadQuickMenuLayout(), refreshQuickMenuPinPanel({ quiet: true })]),
  );
  whenTabShown({ name: 'quick menu', tabs: ['quick-menu'], run: showEditor });
}
