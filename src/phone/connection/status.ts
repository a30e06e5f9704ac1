import type { ActionData, GameStatus } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { letSettle, markPressed } from '../../shared/dom/press';
import { setText } from '../../shared/dom/status_text';
import { targetName } from '../../shared/players';
import { operations } from '../operations';
import { state } from '../state';
import { sayReached } from './connection_view';
import { fillPlayerSelects, followTarget } from './targets';

/** Takes over what the game reports: whether it runs, the party, the target and its switches. */
export function applyStatus(status: GameStatus): void {
  const wasOnline = state.bridgeOnline;
  // A game that is off says nothing about what the desktop app can do.
  if (status.ok !== false) state.remoteCommandsSupported = status.remote_commands_supported === true;
  if (status.game_parameters) state.gameParameters = status.game_parameters;
  state.bridgeOnline = status.ok !== false && Boolean(status.started || status.players || status.name);
  state.players = Array.isArray(status.players) ? status.players : [];
  const before = targetName(state.named.chosen.value);
  if (state.players.length) followTarget(status);
  // Whoever taps a command at this moment means the player who stood there.
  if (before && before !== targetName(state.named.chosen.value)) letSettle(document.querySelector('main')!);
  applyLiveModsFromStatus(status);
  fillPlayerSelects();
  operations.updateConnectionChrome();
  if (state.bridgeOnline !== wasOnline) sayReached();
  if (state.bridgeOnline && !wasOnline) operations.gameCameOnline();
}

/** The game's switches, with the words of their button and of the summary: first when off, then when on. */
const TOGGLES = [
  {
    key: 'cxp',
    button: 'cxpToggleBtn',
    label: ['Combat XP: Off', 'Combat XP: On'],
    short: ['Combat XP OFF', 'Combat XP ON'],
  },
  {
    key: 'instant_drops',
    button: 'instantDropsToggleBtn',
    label: ['Instant Drops: Off', 'Instant Drops: On'],
    short: ['Drops OFF', 'Drops ON'],
  },
  {
    key: 'instant_holds',
    button: 'instantHoldsToggleBtn',
    label: ['Instant Holds: Off', 'Instant Holds: On'],
    short: ['Holds OFF', 'Holds ON'],
  },
  {
    key: 'third_person',
    button: 'thirdPersonToggleBtn',
    label: ['Third Person: Off', 'Third Person: On'],
    short: ['Third Person OFF', 'Third Person ON'],
  },
] as const;

/** What tells how the switches stand. */
let told: GameStatus = {};

/** Takes over what a command's reply reports, which is its own switch alone: the next reading may be seconds away. */
export const showReportedSwitches = (reply?: ActionData) => applyLiveModsFromStatus({ ...told, ...reply });

/** Shows which of the game's live switches are on. */
function applyLiveModsFromStatus(status: GameStatus): void {
  told = status;
  const summary: string[] = [];
  for (const { key, button, label, short } of TOGGLES) {
    const on = Boolean(status[key]?.enabled);
    if (status[key]) summary.push(short[on ? 1 : 0]);
    setText(byId(button), label[on ? 1 : 0]);
    markPressed(byId(button), on, 'live-toggle-on');
  }
  setText(
    byId('liveModsSummary'),
    summary.join(' · ') || 'Connect to see Instant Drops, Instant Holds, Third Person, and Combat XP.',
  );
  showMultiplier(status.cxp?.multiplier);
}

/** The field follows the game until the user types another number. The game's own is kept as the field's default. */
function showMultiplier(reported: number | null | undefined): void {
  const field = byId<HTMLInputElement>('cxpMultiplier');
  if (typeof reported !== 'number' || document.activeElement === field) return;
  const isTyped = field.value !== field.defaultValue;
  field.defaultValue = String(reported);
  if (!isTyped) field.value = field.defaultValue;
}
