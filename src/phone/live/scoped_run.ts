import { showMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { followPlayer } from '../../shared/players';
import { errorText } from '../../shared/text';
import { type GameStatusSnapshot, gatewayFetch } from '../connection/gateway';
import { refreshStatus } from '../connection/refresh';
import { currentTarget } from '../connection/targets';
import { logActivity } from '../frame/activity';
import { state } from '../state';
import { actionOf, buildActionPayload, isQuickControl, type LiveControl } from './commands';
import { lastStatus } from './last_status';
import { showProgress, showResult } from './result_line';
import { type BoostScope, SCOPED, scopeTargets } from './scope_model';
import { sendCommand, whileBusy } from './send';

/**
 * Runs a boost for every player whom the boost scope reaches. Answers false when the command is none
 * of these, so that it goes its ordinary way.
 */
export async function runParityScopedAction(control: LiveControl): Promise<boolean> {
  const action = actionOf(control);
  if (isQuickControl(control) || !SCOPED.has(action)) return false;
  const targets = scopeTargets(byId<HTMLSelectElement>('boostScope').value as BoostScope, {
    players: state.players,
    host: lastStatus().host_player_index,
    target: currentTarget(),
  });
  const problem = targets.some(Boolean)
    ? await whileBusy(() => runForEach(action, control, targets))
    : 'Select a current player first.';
  if (problem) {
    showResult(problem, 'bad');
    await showMessage(problem);
  }
  return true;
}

/** Serves one player after another and stops at the first failure, which it answers. */
async function runForEach(action: string, control: LiveControl, targets: string[]): Promise<string> {
  const party = state.players;
  try {
    const payload = buildActionPayload(action, control);
    for (const [at, target] of targets.entries()) {
      const count = `${at + 1}/${targets.length}`;
      if (targets.length > 1) showProgress(control, count);
      const target_player = await findNow(target, party);
      const { ok, queued, message } = await sendCommand(
        action,
        { ...payload, target_player },
        `${action} failed for ${target_player}`,
      );
      if (!ok) throw new Error(message);
      logActivity(`${action}: ${target_player} ${queued ? 'queued' : 'completed'} (${count}).`);
      showResult(targets.length > 1 ? `${count} · ${message}` : message, queued ? 'warning' : 'ok');
    }
    await refreshStatus();
    return '';
  } catch (error) {
    const message = errorText(error);
    logActivity(message);
    return message;
  }
}

async function findNow(target: string, party: typeof state.players): Promise<string> {
  const { ok, data } = await gatewayFetch<GameStatusSnapshot>('/status', { timeoutMs: 10_000 });
  if (!ok) throw new Error('Cannot refresh the party.');
  const present = followPlayer(target, party, data.players ?? []);
  if (!present) throw new Error(`${target} left the party; stopped.`);
  return present;
}
