import type { GameStatus, Payload } from '../../bridges/game_contract';

/** Where the user is in the game's menu. The menu itself is `quickMenuSnapshot`, which the shell reads too. */
export const quickMenuState = {
  quickMenuPage: 0,
  quickMenuSelectedSlot: 0,
  quickMenuLastCommand: undefined as GameStatus['last_command'],
  /** The pin that waits in the dialog, with the values that the controls had when it was opened. */
  quickMenuPendingAdd: undefined as { action: string; commandPayload: Payload } | undefined,
};
