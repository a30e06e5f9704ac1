/*
 * Reads the game's status and shows its last command, its last drop and the player lock, then lets
 * the user pin that command to the selected slot, repeat the drop or switch the lock. A successful
 * reading passes through showLastCommand, which also keeps the command in the shared state, where
 * the pin handler picks it up. Each handler rereads the status around its action: pinning and
 * switching need fresh data first, and repeating and switching refresh the panel afterwards.
 * Changes to the menu itself go through editQuickMenu.
 */
import { callHost } from '../../bridges/desktop_contract';
import { type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import { pinProblem } from '../../shared/game/quick_menu';
import { pinOf, slotEdit } from '../../shared/game/quick_menu_edits';
import { textOf } from '../../shared/text';
import { replyLine } from '../live/panel_action';
import { bridgeAction, runAction } from '../shell/actions';
import { appendActivity } from '../shell/activity';
import { outcomeOf } from '../shell/replies';
import { state } from '../state';
import { editQuickMenu, selectedSlotPlace, setQuickMenuStatus, showEditReply, tell } from './held_menu';
import { formatQuickMenuCommandLine, lockLine } from './menu_texts';

const STATUS_LIMIT = 8000;

/** Shows the game's last command and drop, and whether drops are tied to a player. */
export function showLastCommand({
  last_command: command,
  last_drop: drop,
  drop_player_lock: lock,
}: GameStatus): void {
  // Kept even when the status names no command, so that a later pin is refused instead of taking
  // an older command.
  state.quickMenuLastCommand = command;
  const line = byId('quickMenuLastCommand');
  if (command?.action) setLine(line, `Last command: ${formatQuickMenuCommandLine(command)}`, 'ok');
  else setLine(line, 'Last command: none yet — run an QELT action first.', 'warning');
  const dropped = drop?.action ? `Last drop: ${formatQuickMenuCommandLine(drop)}` : 'Last drop: none yet.';
  setLine(byId('quickMenuLastDrop'), dropped);
  setLine(byId('quickMenuLockStatus'), lockLine(lock));
}

/** Asks the game for its last command. Answers its status; nothing when it could not be read. */
export async function refreshQuickMenuPinPanel({ quiet = false } = {}): Promise<GameStatus | undefined> {
  const reply = await callHost('bridgeRequest', { method: 'GET', path: '/status', timeoutMs: STATUS_LIMIT });
  const status = reply.data as GameStatus | undefined;
  // Only an explicit false in the status counts as a refusal; a status without an ok field is
  // accepted.
  if (reply.ok && status && status.ok !== false) {
    showLastCommand(status);
    return status;
  }
  // A request that was never answered gets a prefix, to tell it from a reply in which the game or
  // the bridge gives its own reason.
  const threw = !reply.ok && reply.failure === 'unanswered';
  const reason = textOf(status?.message) || textOf(reply.message) || 'Could not refresh last command.';
  if (!quiet) tell(threw ? `Last-command refresh failed: ${reason}` : reason, 'warning');
  return undefined;
}

async function pinLastCommandToSelectedSlot(): Promise<void> {
  // Taken before the first wait, so that selecting another slot meanwhile doesn't move the pin.
  const place = selectedSlotPlace();
  // The result is ignored on purpose: when this reading fails, the command from the last good one
  // is still in the state and gets pinned.
  await refreshQuickMenuPinPanel({ quiet: true });
  const command = state.quickMenuLastCommand ?? {};
  const { action } = command;
  if (!action) return tell('No last command to pin. Run an QELT action first.', 'warning');
  const problem = pinProblem(state.quickMenuSnapshot, action);
  if (problem) return tell(problem, 'warning');
  const { name, label, values } = pinOf(state.quickMenuSnapshot, command);
  // Places count from 0 and texts from 1, so page 0, slot 2 is announced as page 1, slot 3.
  const [page, slot] = [place.page + 1, place.slot + 1];
  const reply = await editQuickMenu(
    slotEdit(place, action, label, values),
    `Pinning ${name} to page ${page}, slot ${slot}...`,
  );
  if (!reply) return;
  const pinned = outcomeOf(reply) === 'ok';
  showEditReply(reply, pinned ? [`Pinned ${name} to page ${page}, slot ${slot}.`, 'ok'] : replyLine(reply));
  if (pinned) appendActivity(`Quick Menu: pinned last command ${action}.`);
}

/**
 * With nobody selected the field is left out altogether, not sent empty.
 */
const namedTarget = () => (state.selectedTarget ? { target_player: state.selectedTarget } : {});

async function repeatLastDropFromQuickMenu(): Promise<void> {
  setQuickMenuStatus('Repeating last drop...');
  showEditReply(await runAction('repeat_last_drop', namedTarget(), byId('quickMenuEditorOutput')));
  await refreshQuickMenuPinPanel({ quiet: true });
}

async function toggleQuickMenuDropLock(): Promise<void> {
  // Read before the wait below, so the lock goes to the player who was selected at the press.
  const target = namedTarget();
  // Without a reading nobody knows which way to switch.
  const status = await refreshQuickMenuPinPanel();
  if (!status) return;
  // Anything but a clear true counts as off, so a status that doesn't mention the lock leads to
  // switching it on.
  const enabled = status.drop_player_lock?.enabled !== true;
  showEditReply(await bridgeAction('set_drop_player_lock', { enabled, ...target }, TIME_LIMITS.quick));
  await refreshQuickMenuPinPanel({ quiet: true });
}

/** Binds the panel that pins and repeats what the game did last. */
export function wireLastCommand(): void {
  onPress(byId('quickMenuPinLastBtn'), pinLastCommandToSelectedSlot);
  onPress(byId('quickMenuRepeatDropBtn'), repeatLastDropFromQuickMenu);
  onPress(byId('quickMenuLockToggleBtn'), toggleQuickMenuDropLock);
  onPress(byId('quickMenuRefreshPinBtn'), () => refreshQuickMenuPinPanel());
}
