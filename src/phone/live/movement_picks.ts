import { TIME_LIMITS } from '../../bridges/game_contract';
import { showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { all, byId } from '../../shared/dom/elements';
import { markPressed } from '../../shared/dom/press';
import { errorText } from '../../shared/text';
import { refreshStatus } from '../connection/refresh';
import { watchPc } from '../connection/same_pc';
import { enableOnlyWith, setLiveEnabled } from '../frame/live_controls';
import { state } from '../state';
import { labelOf, type Order, orderOf } from './commands';
import { sayMovement } from './movement';
import { inTurn } from './press_queue';
import { onLivePress, runCommand, runOnce } from './runner';

/** Two taps on one button within this time pick it, in milliseconds. */
const DOUBLE_TAP = 320;

const pickButtons = () => all('[data-movement-pick]');

/** The four teleport buttons have one action, and a slot each. */
const movementPickKey = ({ dataset }: HTMLElement) => `${dataset.action}|${dataset.slot ?? ''}`;

/** Lets the user pick movement commands and run them together. Comes before the buttons get their commands. */
export function wireMovementPicks(): void {
  for (const button of pickButtons()) {
    button.addEventListener('contextmenu', (event) => {
      event.preventDefault();
      togglePick(button);
    });
    watchDoubleTap(button);
  }
  byId('selectAllMovement').addEventListener('click', () => {
    for (const button of pickButtons()) state.movementPicks.add(movementPickKey(button));
    refreshMovementPicks();
    sayMovement(`${state.movementPicks.size} movement action(s) selected. Tap Run Selected Actions.`);
  });
  onLivePress(byId('runSelectedMovement'), runSelected);
  enableOnlyWith('runSelectedMovement', () => state.movementPicks.size > 0);
  refreshMovementPicks();
}

/**
 * The first tap runs the command, and the second half of a double click never arrives as one of its own, so the taps are
 * counted by the pointer.
 */
function watchDoubleTap(button: HTMLElement): void {
  let last = Number.NEGATIVE_INFINITY;
  let second = false;
  button.addEventListener('pointerup', ({ timeStamp, button: pressed }) => {
    if (pressed !== 0) return;
    second = timeStamp - last < DOUBLE_TAP;
    last = timeStamp;
    if (!second) return;
    togglePick(button);
    const count = state.movementPicks.size;
    sayMovement(`${count} movement action(s) selected. Tap Run Selected, or single-tap to fire one.`);
  });
  button.addEventListener('click', (event) => {
    // From the keyboard, a click comes without a pointer.
    if (second && event.detail) event.stopImmediatePropagation();
  });
}

function togglePick(button: HTMLElement): void {
  const key = movementPickKey(button);
  if (!state.movementPicks.delete(key)) state.movementPicks.add(key);
  refreshMovementPicks();
}

/** Marks the picked buttons. */
function refreshMovementPicks(): void {
  for (const button of pickButtons()) {
    const picked = state.movementPicks.has(movementPickKey(button));
    markPressed(button, picked, 'picked');
  }
  setLiveEnabled();
}

/**
 * Runs the picked commands in page order, each after the one before it. What the game refuses keeps no other back;
 * only a game that is gone does, or a phone that has gone to another or slept.
 */
async function runSelected(): Promise<void> {
  const picked = pickButtons().filter((button) => state.movementPicks.has(movementPickKey(button)));
  const about = labelOf(byId('runSelectedMovement'));
  withdrawMessage(about);
  if (!picked.length) return showMessage('Double-tap actions to select them, then Run Selected.', about);
  const orders = picked.map(orderOf);
  await runOnce(orders, () => runOrders(orders, about));
}

async function runOrders(orders: readonly Order[], about: string): Promise<void> {
  const actions = orders.map(({ action }) => action);
  const failures = await inTurn(actions, () => runEach(orders)).catch((error) => [errorText(error)]);
  if (!failures.length) return;
  sayMovement(failures.join('\n'), 'bad');
  showMessage(failures.join('\n'), about);
}

/** Answers what went wrong, one line for each command. */
async function runEach(orders: readonly Order[]): Promise<string[]> {
  const failures: string[] = [];
  const isSamePc = watchPc();
  const label = ({ control }: Order) => labelOf(control);
  for (const [at, order] of orders.entries()) {
    // A phone that sleeps hears the answer when it wakes. By then, nobody expects the others to be run.
    const end = Date.now() + TIME_LIMITS.maxAll;
    const { ok, message } = await runCommand(order);
    if (!ok) failures.push(`${label(order)}: ${message}`);
    const answers = ok || (await refreshStatus());
    if (answers && isSamePc() && Date.now() < end) continue;
    const unsent = orders.slice(at + 1).map(label);
    if (unsent.length) failures.push(`Not sent: ${unsent.join(', ')}`);
    break;
  }
  return failures;
}
