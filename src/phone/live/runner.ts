import type { ActionId } from '../../bridges/game_contract';
import { showMessage } from '../../shared/dom/dialogs';
import { all } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { resolveTargetValue } from '../../shared/players';
import { errorText } from '../../shared/text';
import { GAME_AWAY } from '../connection/connection_texts';
import { stayConnected } from '../connection/gateway';
import { refreshStatus } from '../connection/refresh';
import { currentTarget, pinTarget, pushSelectedTarget } from '../connection/targets';
import { logActivity } from '../frame/activity';
import { state } from '../state';
import {
  actionOf,
  buttonHasDataAttr,
  featureOf,
  isQuickControl,
  type LiveControl,
  type Order,
  type Outcome,
  orderOf,
} from './commands';
import { followGameQueue } from './game_queue';
import { findNow, sendToPlayer } from './receiver';
import { kindOf, showProgress, showResult, wireResultLine } from './result_line';
import { NEEDS_TARGET, PLAYER_SCOPED, REACHES_SELECTED, TELLS_TARGET } from './scope_model';
import { followsScope, runParityScopedAction } from './scoped_run';
import { sendCommand, whileBusy } from './send';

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
  for (const button of all('[data-live]')) onPress(button, () => runLiveAction(button));
}

/**
 * Runs the command of a button or a quick-menu slot, says what came of it, and answers whether
 * the PC took it. One command runs at a time; a tap meanwhile is dropped.
 */
export async function runLiveAction(control: LiveControl): Promise<boolean> {
  const obstacle = obstacleTo(control);
  if (obstacle) showMessage(obstacle);
  if (obstacle || state.busy) return false;
  const order = orderOf(control);
  const { connection } = state;
  const refused = (await featureOf(order.action).confirm?.(order)) === false;
  if (refused || state.busy || connection !== state.connection) return false;
  const outcome = await runCommand(order);
  if (!outcome.ok) showMessage(outcome.message);
  return outcome.ok;
}

/** Runs a command that nothing stands in the way of, and shows what came of it without waiting for the user. */
export async function runCommand(order: Order): Promise<Outcome> {
  showProgress(order.control);
  const outcome = await whileBusy(() =>
    followsScope(order.control) ? runParityScopedAction(order) : run(order),
  );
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
  const { connection } = state;
  let outcome: Outcome;
  try {
    outcome = await send(order);
    logActivity(`${action}: ${outcome.message}`);
  } catch (error) {
    outcome = { ok: false, queued: false, message: errorText(error) };
    logActivity(`${action} failed: ${outcome.message}`);
  }
  // The screens show another PC by now.
  if (connection !== state.connection) return outcome;
  const changed = PLAYER_SCOPED.has(action) || CHANGES_STATUS.includes(action);
  if (outcome.ok && changed) await refreshStatus();
  featureOf(action).after?.(outcome, order);
  return outcome;
}

async function send(order: Order): Promise<Outcome> {
  const { action, control } = order;
  const check = stayConnected();
  const { players } = state;
  // In a run of several commands, he may have changed seats since the press.
  const target = resolveTargetValue(order.target, players, order.party);
  const scoped = PLAYER_SCOPED.has(action);
  if (!target && NEEDS_TARGET.has(action))
    throw new Error('Select a target player first. Tap Connect while in-game to load the party list.');
  // What is wrong on the phone shows here, before anything is sent.
  const payload = { ...order.payload() };
  await featureOf(action).before?.();
  check();
  const player = await tellReceiver(order, target);
  if (scoped) payload.target_player = player;
  check();
  if (!player || (isQuickControl(control) && !scoped)) return sendCommand(action, payload);
  const find = () => findNow(target, players, check);
  return sendToPlayer(player, find, (receiver) => {
    // He may sit elsewhere by now. Movement commands name him twice, and the game goes by the second field.
    for (const name of ['target_player', 'infinite_jump_target'])
      if (name in payload) payload[name] = receiver;
    return sendCommand(action, payload);
  });
}

/** Has the game select the player of a command that concerns one, and answers his present value; else the empty text. */
async function tellReceiver({ action, control }: Order, target: string): Promise<string> {
  const scoped = PLAYER_SCOPED.has(action);
  // Once the user has chosen somebody else, the game stays with that choice: the command names its own player.
  if (scoped && target !== currentTarget()) return target;
  // A slot may hold any command, also one that goes by the game's selection.
  const mustReach = scoped || (target !== '' && (REACHES_SELECTED.has(action) || isQuickControl(control)));
  if (mustReach) return pinTarget(target, { wait: !scoped });
  return TELLS_TARGET.has(action) ? pushSelectedTarget() : '';
}
