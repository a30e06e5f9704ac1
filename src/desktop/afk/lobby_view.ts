import type { GameStatus } from '../../bridges/game_contract';
import { t } from '../../i18n/runtime';
import { byId, make } from '../../shared/dom/elements';
import { reconcile } from '../../shared/dom/list';
import { setLine, setText } from '../../shared/dom/status_text';
import { type AfkGuest, type AfkLobbyStatus, joinCounts } from '../../shared/game/afk_lobby';
import { state } from '../state';
import {
  backgroundText,
  guestProgress,
  historyText,
  modeText,
  pilotText,
  queueText,
  servedGuests,
  shiftText,
} from './lobby_texts';
import { followLobby } from './settings';

const NOT_CONNECTED = 'AFK lobby is not connected. Install the bundled game files and restart Borderlands 4.';

const LINES: Record<string, (lobby: AfkLobbyStatus) => string> = {
  afkShiftStatus: shiftText,
  afkBackgroundStatus: backgroundText,
  afkGuestMode: modeText,
  afkGuestPilot: pilotText,
  afkQueue: queueText,
  afkJoinCounts: (lobby) => joinCounts(lobby, t),
  afkLog: historyText,
};

/** Shows the lobby as the game reports it. */
export function qeltAfkRender(status?: GameStatus): void {
  state.afkLobby = status?.afk_lobby ?? undefined;
  const { afkLobby: lobby, afkHeard: heard } = state;
  if (lobby && heard !== undefined && heard !== lobby.message)
    Object.assign(state, { afkError: '', afkHeard: undefined });
  drawLobby();
}

/** Draws the panel from what the page knows. */
export function drawLobby(): void {
  const { afkLobby: known, afkBusy: busy, afkError: error, afkWaits: waits } = state;
  const lobby = known ?? {};
  const running = Boolean(lobby.enabled);
  followLobby();
  byId('afkStart').toggleAttribute('disabled', busy || running || !known);
  byId('afkTestHost').toggleAttribute('disabled', busy || running || !lobby.host_test_supported);
  byId('afkStop').toggleAttribute('disabled', busy || !(running || lobby.god_mode_restore_pending));
  if (error) setLine(byId('afkStatus'), error, 'bad');
  else if (waits) setLine(byId('afkStatus'), waits, 'warning');
  else if (known) setLine(byId('afkStatus'), lobby.message ?? '', running ? 'ok' : undefined);
  else setLine(byId('afkStatus'), NOT_CONNECTED, 'warning');
  for (const [id, text] of Object.entries(LINES)) setText(byId(id), text(lobby));
  // The game writes the log. What stands there before is an interface text.
  byId('afkLog').toggleAttribute('data-i18n-ui', !lobby.history?.length);
  reconcile(byId('afkGuests'), servedGuests(lobby), {
    key: ({ name }) => String(name),
    create: guestRow,
    update: drawGuest,
  });
}

function guestRow({ name }: AfkGuest): HTMLElement {
  const bar = make('progress', { 'aria-label': `${name}: item additions submitted` });
  return make('div', { class: 'afk-guest' }, make('strong'), bar, make('p', { class: 'muted-line' }));
}

function drawGuest(row: HTMLElement, guest: AfkGuest): void {
  const { label, total, sent, detail } = guestProgress(guest);
  setText(row.querySelector('strong'), label);
  setText(row.querySelector('p'), total > 0 ? detail : '');
  Object.assign(row.querySelector('progress')!, { hidden: total <= 0, max: total || 1, value: sent });
}
