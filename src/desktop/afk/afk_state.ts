import type { AfkLobbyStatus } from '../../shared/game/afk_lobby';

/** The AFK lobby as the page knows it. */
export const afkState = {
  /** What the game last reported; undefined while it has reported none. */
  afkLobby: undefined as AfkLobbyStatus | undefined,
  /** A command to the lobby is under way. */
  afkBusy: false,
  /** Why the last command failed. It stays in sight until the next one. */
  afkError: '',
};
