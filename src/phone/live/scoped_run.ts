import { followPlayer } from '../../shared/chosen_player';
import { MaybeDone } from '../../shared/outcome';
import type { Player } from '../../shared/players';
import { errorText } from '../../shared/text';
import { refreshStatus } from '../connection/refresh';
import { stayConnected } from '../connection/same_pc';
import { logActivity } from '../frame/activity';
import { state } from '../state';
import { actionOf, isQuickControl, type LiveControl, type Order, type Outcome } from './commands';
import { findNow, readParty } from './receiver';
import { showProgress } from './result_line';
import { type RunTally, SCOPED, scopeTargets, tallyLines } from './scope_model';
import { sendCommand, timeLimitOf } from './send';

/** Whether the boost scope decides whom a control's command reaches. */
export const followsScope = (control: LiveControl) =>
  !isQuickControl(control) && SCOPED.has(actionOf(control));

/** Runs a boost for every player whom the boost scope reached at the press. */
export async function runParityScopedAction(order: Order): Promise<Outcome> {
  const tally: RunTally = { served: [], waiting: [], open: [], skipped: [] };
  let several = false;
  try {
    const check = stayConnected();
    const { players, targets } = await receiversOf(order, check);
    if (!targets.some(Boolean))
      return { ok: false, queued: false, message: 'Select a current player first.' };
    tally.skipped.push(...targets);
    several = targets.length > 1;
    const last = await serveEach(order, tally, players, check);
    void refreshStatus();
    const queued = tally.waiting.length > 0;
    if (!several) return { ok: true, queued, message: last };
    const lines = queued ? tallyLines(tally) : [`${targets.length}/${targets.length} · ${last}`];
    return { ok: true, queued, message: lines.join('\n') };
  } catch (error) {
    if (error instanceof MaybeDone) tally.open = tally.skipped.splice(0, 1);
    const message = [errorText(error), ...(several ? tallyLines(tally) : [])].join('\n');
    logActivity(message);
    return { ok: false, queued: false, message };
  }
}

/** Whom a boost is for, and in which party. Somebody may have come since the last report, so a scope is read anew. */
async function receiversOf({ scope, receiver }: Order, check: () => void) {
  if (scope === 'selected') {
    const { value, party, away } = followPlayer(receiver, state.players);
    return { players: party, targets: away ? [] : [value] };
  }
  const { players, host_player_index: host } = await readParty(check);
  return { players, targets: scopeTargets(scope, players, host) };
}

/**
 * Serves one player after another and answers the game's last word. Rejects at the first failure, and when `check`
 * throws: the phone has been connected to another PC.
 */
async function serveEach(
  order: Order,
  tally: RunTally,
  party: readonly Player[],
  check: () => void,
): Promise<string> {
  const { action, control, payload } = order;
  const targets = [...tally.skipped];
  let last = '';
  let due = Number.POSITIVE_INFINITY;
  for (const [at, target] of targets.entries()) {
    const count = `${at + 1}/${targets.length}`;
    check();
    // A phone that sleeps hears the answer when it wakes. By then, nobody expects the others to be served.
    if (Date.now() > due) throw new Error('The phone was asleep for a while, so this has ended.');
    if (targets.length > 1) showProgress(control, count);
    const target_player = await findNow(target, party, check);
    due = Date.now() + timeLimitOf(action);
    const failure = `${action} failed for ${target_player}`;
    const { ok, queued, message } = await sendCommand(action, { ...payload, target_player }, failure);
    if (!ok) throw new Error(message);
    tally.skipped.shift();
    tally[queued ? 'waiting' : 'served'].push(target_player);
    logActivity(`${action}: ${target_player} ${queued ? 'queued' : 'completed'} (${count}).`);
    last = message;
  }
  return last;
}
