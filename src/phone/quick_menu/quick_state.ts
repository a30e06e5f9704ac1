import type { PastCommand } from '../../bridges/game_contract';
import type { QuickMenuSnapshot } from '../../shared/game/quick_menu';
import { readQuickLayout } from './quick_layout';

/** The phone's copy of the quick menu, the game's own, and where the user is in it. */
export const quickState = {
  quick: readQuickLayout(),
  quickSnapshot: undefined as QuickMenuSnapshot | undefined,
  activeQuickPage: 0,
  quickSelectedSlot: 0,
  /** A tap chooses a slot instead of firing it. */
  quickEdit: false,
  quickLastCommand: undefined as PastCommand | undefined,
};
