import { type ActionId, REACHES_TARGET } from '../../bridges/game_contract';
import { followPlayer, presentValue } from '../../shared/chosen_player';
import { showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { all, fieldText } from '../../shared/dom/elements';
import { checkingFields, FieldProblem } from '../../shared/dom/field_problem';
import { guardPress } from '../../shared/dom/press';
import { targetName } from '../../shared/players';
import { errorText } from '../../shared/text';
import { GAME_AWAY } from '../connection/connection_texts';
import { refreshStatus } from '../connection/refresh';
import { stayConnected, watchPc } from '../connection/same_pc';
import { showReportedSwitches } from '../connection/status';
import { pinTarget } from '../connection/targets';
import { logActivity } from '../frame/activity';
import { state } from '../state';
import {
  actionOf,
  buttonHasDataAttr,
  featureOf,
  isQuickControl,
  type LiveControl,
  labelOf,
  type Order,
  type Outcome,
  orderOf,
} from './commands';
import { followGameQueue } from './game_queue';
import { inTurn, oncePerWish, wirePressQueue } from './press_queue';
import { findNow } from './receiver';
import { kindOf, showProgress, showResult, wireResultLine } from './result_line';
import { needsPlayer, PLAYER_SCOPED } from './scope_model';
import { followsScope, runParityScopedAction } from './scoped_run';
import { sendCommand } from './send';

/** Commands after which the page shows at once what has changed in the game. */
const CHANGES_STATUS: readonly ActionId[] = [
  'refresh_players',
  'cxp_toggle',
  'instant_drops_toggle',
  'instant_holds_toggle',
  'third_person_toggle',
];

/** Lets every live button of the page run its command. Buttons added later bind themselves. */
export function wireLiveActions(): void {
  wireResultLine();
  followGameQueue();
  wirePressQueue();
  for (const button of all('[data-live]')) onLivePress(button, () => runLiveAction(button));
}

/**
 * Binds a button that gives commands. Unlike others it takes a further press while it is at work: by then, it may be
 * meant for another player, or with another amount.
 */
export function onLivePress(button: HTMLElement, run: () => unknown): void {
  button.addEventListener('click', () => {
    const isAtWork = button.hasAttribute('aria-busy');
    void (isAtWork ? checkingFields(button, run) : guardPress(button, run));
  });
}

/** Commands that switch something over, Infinite Ammo and Demigod among them. */
const TOGGLE = /toggle|^devperk_[56]$|^movement_players_only$/;

/** Does the work of a press that gives these commands, unless it only repeats one that is under way. */
export function runOnce(orders: readonly Order[], work: () => Promise<void>): Promise<void> {
  const wishes = orders.map(({ action, control, payload, receiver, scope }) => [
    action,
    payload,
    followsScope(control) && scope !== 'selected' ? scope : receiver.value,
  ]);
  const isToggle = orders.some(({ action }) => TOGGLE.test(action));
  return oncePerWish(wishes, work, isToggle);
}

/** What a message about a press is headed. One button may be at work for two players, and only one of them be refused. */
function headingOf(control: LiveControl): string {
  const { value } = state.named.chosen;
  const reachesSeveral = followsScope(control) && fieldText('boostScope') !== 'selected';
  const isForHim = value && !reachesSeveral && needsPlayer(actionOf(control), true);
  return isForHim ? `${labelOf(control)} · ${targetName(value)}` : labelOf(control);
}

/** Runs the command of a button or a quick-menu slot when its turn comes, and says what came of it. */
export async function runLiveAction(control: LiveControl): Promise<void> {
  const about = headingOf(control);
  withdrawMessage(about);
  const obstacle = obstacleTo(control);
  if (obstacle) return showMessage(obstacle, about);
  try {
    const order = orderOf(control);
    await runOnce([order], () => runInTurn(order, about));
  } catch (problem) {
    // That is told at the field.
    if (problem instanceof FieldProblem) throw problem;
    logActivity(`${actionOf(control)} failed: ${errorText(problem)}`);
    showMessage(errorText(problem), about);
  }
}

async function runInTurn(order: Order, about: string): Promise<void> {
  const { action } = order;
  const outcome = await inTurn([action], async (check) => {
    if ((await featureOf(action).confirm?.(order)) === false) return undefined;
    check();
    return runCommand(order);
  });
  if (outcome?.ok === false) showMessage(outcome.message, about);
}

/** Runs a command whose turn has come, and shows how it goes. */
export async function runCommand(order: Order): Promise<Outcome> {
  showProgress(order.control);
  const outcome = await (followsScope(order.control) ? runParityScopedAction(order) : run(order));
  showResult(outcome.message, kindOf(outcome));
  return outcome;
}

function obstacleTo(control: LiveControl): string {
  if (!actionOf(control)) return 'This control is not wired for live actions yet.';
  if (!state.online) return 'Connect first (More → Connection Settings).';
  if (!state.bridgeOnline) return GAME_AWAY;
  if (buttonHasDataAttr(control, 'data-dev-risk') && !state.dev.warningAccepted)
    return 'Enable Dev Spawner This Session first (Spawn tab).';
  return '';
}

async function run(order: Order): Promise<Outcome> {
  const { action } = order;
  const isSamePc = watchPc();
  let outcome: Outcome;
  try {
    outcome = await send(order);
    logActivity(`${action}: ${outcome.message}`);
  } catch (error) {
    outcome = { ok: false, queued: false, message: errorText(error) };
    logActivity(`${action} failed: ${outcome.message}`);
  }
  // The screens show another PC by now.
  if (!isSamePc()) return outcome;
  if (outcome.ok) showReportedSwitches(outcome.data);
  const changed = PLAYER_SCOPED.has(action) || CHANGES_STATUS.includes(action);
  // Whoever has pressed something else meanwhile need not wait for that.
  if (outcome.ok && changed) void refreshStatus();
  featureOf(action).after?.(outcome, order);
  return outcome;
}

async function send(order: Order): Promise<Outcome> {
  const { action, control } = order;
  const check = stayConnected();
  const { players } = state;
  // He may have changed seats since the press, or left.
  const receiver = followPlayer(order.receiver, players);
  const target = presentValue(receiver);
  if (!target && needsPlayer(action, receiver.away))
    throw new Error('Select a target player first. Tap Connect while in-game to load the party list.');
  const payload = { ...order.payload };
  await featureOf(action).before?.(payload);
  check();
  // Where a player may be left out, a slot of the quick menu is sent as it was stored.
  const names = isQuickControl(control) ? PLAYER_SCOPED : REACHES_TARGET;
  if (target && names.has(action)) {
    payload.target_player = await findNow(target, players, check);
    // Movement commands name him twice, and the game goes by the second field.
    if ('infinite_jump_target' in payload) payload.infinite_jump_target = payload.target_player;
  }
  // Only a command that goes by the game's selection moves it: another page may need it at this moment.
  else if (target && needsPlayer(action, true)) await pinTarget(target);
  check();
  return sendCommand(action, payload);
}
