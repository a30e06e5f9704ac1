import type { BoostScope } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { errorText } from '../../shared/text';
import { stayConnected } from '../connection/gateway';
import { refreshStatus } from '../connection/refresh';
import { currentTarget } from '../connection/targets';
import { logActivity } from '../frame/activity';
import { state } from '../state';
import { actionOf, isQuickControl, type LiveControl, type Order, type Outcome } from './commands';
import { lastStatus } from './last_status';
import { findNow, sendToPlayer } from './receiver';
import { showProgress } from './result_line';
import { type RunTally, SCOPED, scopeTargets, tallyLines } from './scope_model';
import { sendCommand, Unanswered } from './send';

/** Whether the boost scope decides whom a control's command reaches. */
export const followsScope = (control: LiveControl) =>
  !isQuickControl(control) && SCOPED.has(actionOf(control));

const chosenScope = () => byId<HTMLSelectElement>('boostScope').value as BoostScope;

/** The players whom the boost scope reaches, as far as the last report of the game tells. */
export const reachedPlayers = (scope = chosenScope()) =>
  scopeTargets(scope, {
    players: state.players,
    host: lastStatus().host_player_index,
    target: currentTarget(),
  });

/** Runs a boost for every player whom the boost scope reaches. */
export async function runParityScopedAction(order: Order): Promise<Outcome> {
  const [scope, check] = [chosenScope(), stayConnected()];
  // Somebody may have come since the last report.
  if (scope !== 'selected') await refreshStatus();
  const targets = reachedPlayers(scope);
  if (!targets.some(Boolean)) return { ok: false, queued: false, message: 'Select a current player first.' };
  const tally: RunTally = { served: [], waiting: [], open: [], skipped: [...targets] };
  const several = targets.length > 1;
  try {
    const last = await serveEach(order, tally, check);
    await refreshStatus();
    const queued = tally.waiting.length > 0;
    if (!several) return { ok: true, queued, message: last };
    const lines = queued ? tallyLines(tally) : [`${targets.length}/${targets.length} · ${last}`];
    return { ok: true, queued, message: lines.join('\n') };
  } catch (error) {
    if (error instanceof Unanswered) tally.open = tally.skipped.splice(0, 1);
    const message = [errorText(error), ...(several ? tallyLines(tally) : [])].join('\n');
    logActivity(message);
    return { ok: false, queued: false, message };
  }
}

/**
 * Serves one player after another and answers the game's last word. Rejects at the first failure, and when `check`
 * throws: the phone has been connected to another PC.
 */
async function serveEach(order: Order, tally: RunTally, check: () => void): Promise<string> {
  const { action, control } = order;
  const payload = order.payload();
  const party = state.players;
  const targets = [...tally.skipped];
  let last = '';
  for (const [at, target] of targets.entries()) {
    const count = `${at + 1}/${targets.length}`;
    check();
    if (targets.length > 1) showProgress(control, count);
    const find = () => findNow(target, party, check);
    const target_player = await find();
    const { ok, queued, message } = await sendToPlayer(target_player, find, (player) =>
      sendCommand(action, { ...payload, target_player: player }, `${action} failed for ${player}`),
    );
    if (!ok) throw new Error(message);
    tally.skipped.shift();
    tally[queued ? 'waiting' : 'served'].push(target_player);
    logActivity(`${action}: ${target_player} ${queued ? 'queued' : 'completed'} (${count}).`);
    last = message;
  }
  return last;
}
