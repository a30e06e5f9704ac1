import type { AfkLobbyStatus } from '../../shared/game/afk_lobby';

/** The AFK lobby as the page knows it. */
export const afkState = {
  /** What the game last reported; undefined while it has reported none. */
  afkLobby: undefined as AfkLobbyStatus | undefined,
  /** A command to the lobby is under way. */
  afkBusy: false,
  /** Why the last command failed. It stays in sight until the next one. */
  afkError: '',
  /** What the lobby said when a command was queued or lost. Its next word replaces the error, which is over then. */
  afkHeard: undefined as string | undefined,
  /** What the game says of a command that waits until it has time. */
  afkWaits: '',
};
