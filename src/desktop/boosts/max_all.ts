import { type BoostScope, TIME_LIMITS } from '../../bridges/game_contract';
import { all, byId } from '../../shared/dom/elements';
import { type Player, playerLabel, resolveTargetValue } from '../../shared/players';
import { readParty } from '../players/game_selection';
import { playersOfScope, scopeLabel, slotOf } from '../players/scopes_model';
import { namedPlayerProblem } from '../players/targets';
import { runAction } from '../shell/actions';
import { appendActivity, showResult } from '../shell/activity';
import { setOutput } from '../shell/form';
import { actionSucceeded, resultMessage, unwrapActionData } from '../shell/replies';
import { state } from '../state';
import { bridgeStatus } from '../status/status_loop';
import { finishedFor, type RunReply, refuse, refuseEmptyScope } from './scoped_run';

/** The slots of these players, each once. A player without a slot can't be reached. */
function partyIndices(players: readonly Player[]): number[] {
  const slots = players.map(({ index }) => slotOf(index)).filter((slot) => slot !== null);
  return [...new Set(slots)];
}

/** How long the game may take for so many players, in milliseconds. */
const maxAllTimeout = (players: number) => Math.min(TIME_LIMITS.maxAll, 45_000 + 20_000 * players);

let running = false;

/** Brings everything of the players in the boost scope to its maximum, in one command. */
export async function runMaxAllScoped(): Promise<RunReply> {
  const output = byId('boostOutput');
  if (running) return { ok: false, message: 'Max All is already running.' };
  const scope = state.publicBoostScope;
  const problem = scope === 'selected' ? namedPlayerProblem() : '';
  if (problem) return refuse(problem, output);

  const run = ++state.scopedRunId;
  state.scopedRunActive = true;
  running = true;
  const buttons = all<HTMLButtonElement>('[data-action="max_all"]').filter(({ disabled }) => !disabled);
  for (const button of buttons) button.disabled = true;
  try {
    return await runBatch(scope, output);
  } finally {
    running = false;
    for (const button of buttons) button.disabled = false;
    if (state.scopedRunId === run) {
      state.scopedRunActive = false;
      void bridgeStatus({ quiet: true });
    }
  }
}

/** The game takes slots alone, so who holds them is read just before: whoever moved up must not be boosted instead. */
async function runBatch(scope: BoostScope, output: Element | null): Promise<RunReply> {
  const [chosen, before] = [state.selectedTarget, state.players];
  const now = await readParty();
  if (!now.ok) return refuse(now.message, output);
  const named = resolveTargetValue(chosen, now.players, before);
  if (scope === 'selected' && !named) return refuse(`${chosen} is no longer in the party.`, output);
  const players = playersOfScope(scope, { ...now, named });
  if (!players.length) return refuseEmptyScope(scope, output);
  const indices = partyIndices(players);
  if (!indices.length) return refuse('Could not resolve party indices for scoped Max All.', output);
  return sendBatch(scope === 'selected' ? playerLabel(players[0]!) : scopeLabel(scope), indices, output);
}

async function sendBatch(who: string, indices: number[], output: Element | null): Promise<RunReply> {
  appendActivity(`Running max_all for ${who} (${indices.length}) in one batch...`);
  const payload = { party_indices: indices };
  const reply = await runAction('max_all', payload, output, maxAllTimeout(indices.length));
  if (reply.unanswered) {
    const message = `Max All could not finish: ${resultMessage(reply)}`;
    setOutput(output, message);
    return { ...reply, message };
  }
  const { ok_count: okCount, fail_count: failCount } = unwrapActionData(reply);
  const ok = actionSucceeded(reply);
  if (typeof okCount !== 'number' || typeof failCount !== 'number')
    return { ...reply, ok, message: resultMessage(reply) };
  const message = finishedFor('max_all', who, okCount, failCount);
  appendActivity(message);
  showResult(finishedFor('Max All', who, okCount, failCount), ok && !failCount ? 'ok' : 'bad');
  return { ...reply, ok, message, okCount, failCount, cancelled: false };
}
