import { maybeById } from '../../shared/dom/elements';
import { playerLabel, playerValue } from '../../shared/players';
import { errorText } from '../../shared/text';
import { delay } from '../../shared/time';
import { ensureLocalHostTarget, playersForBoostScope } from '../players/scopes';
import { type BoostScope, scopeLabel } from '../players/scopes_model';
import { ensureSelectedTarget, GAME_OFF, namedBoostTargetProblem, setTarget } from '../players/targets';
import { runAction } from '../shell/actions';
import { appendActivity } from '../shell/activity';
import { setOutput } from '../shell/form';
import type { ActionReply } from '../shell/game_status';
import { actionSucceeded, resolveActionPayload, resultMessage } from '../shell/replies';
import { state } from '../shell/state';
import { bridgeStatus } from '../status/status_loop';

type Payload = Record<string, unknown>;

/** How a run ended; the counts are there when it went over several players. */
export interface RunReply extends ActionReply {
  okCount?: number;
  failCount?: number;
  cancelled?: boolean;
}

interface PlayerAction {
  action: string;
  /** What is sent. A function is called for each player, once that player is the named one; it may throw. */
  payload: Payload | (() => Payload | Promise<Payload>);
  output: Element | null;
  timeoutMs: number;
}

/** The game needs a moment between two players, in milliseconds. */
const PAUSE = 350;

/** Says why nothing was sent. With the game off, that comes first. */
export function refuse(problem: string, output: Element | null) {
  const message = state.bridgeOnline || problem === GAME_OFF ? problem : `${GAME_OFF} ${problem}`;
  setOutput(output, message);
  appendActivity(message);
  return { ok: false, message };
}

const NOBODY: Record<BoostScope, string> = {
  local: 'No party players found. Refresh Status first.',
  all: 'No party players found. Refresh Status first.',
  nonhost: 'No non-host party players found. Refresh Status while others are loaded in.',
  selected: 'Choose a named player who is currently in the session.',
};

/** Says that a scope reaches nobody now. */
export const refuseEmptyScope = (scope: BoostScope, output: Element | null) => refuse(NOBODY[scope], output);

/**
 * Makes the player of the scope "Local" or "Named player" the one whom the game's commands address.
 * Answers a refusal when the game did not confirm that: nothing may be sent then.
 */
export async function aimAtOne(
  scope: 'local' | 'selected',
  output: Element | null,
): Promise<RunReply | undefined> {
  if (scope === 'local' && !state.players.length)
    return refuse('No party players found. Refresh Status while in a session.', output);
  const aimed = scope === 'local' ? ensureLocalHostTarget() : ensureSelectedTarget(output);
  if (await aimed) return undefined;
  return refuse(namedBoostTargetProblem() || 'No party player selected.', output);
}

/**
 * Runs a command for whom the boosting controls ("public") or the party actions ("dev") reach now,
 * one player after another.
 */
export async function runScopedPlayerAction(
  action: string,
  {
    payload = {},
    output = maybeById('boostOutput'),
    timeoutMs = 30_000,
    kind = 'public',
  }: Partial<Omit<PlayerAction, 'action'>> & { kind?: 'public' | 'dev' } = {},
): Promise<RunReply> {
  const scope = kind === 'dev' ? state.boostTargetScope : state.publicBoostScope;
  const order = { action, payload, output, timeoutMs };
  if (scope === 'all' || scope === 'nonhost') return runForPlayers(scope, order);
  const problem = await aimAtOne(scope, output);
  if (problem) return problem;
  const named = state.selectedTarget;
  return act(order, () => state.selectedTarget === named && !state.pendingTargetValue);
}

/** Runs the command for the player whom the game names, unless that changes while the payload is prepared. */
async function act(order: PlayerAction, stillMeant: () => boolean): Promise<ActionReply> {
  const { action, output, timeoutMs } = order;
  try {
    const payload = await resolveActionPayload(order.payload);
    if (!stillMeant()) return refuse('The named player changed meanwhile. Nothing was sent.', output);
    return await runAction(action, payload, output, timeoutMs);
  } catch (error) {
    return refuse(errorText(error), output);
  }
}

async function runForPlayers(scope: 'all' | 'nonhost', order: PlayerAction): Promise<RunReply> {
  const { action, output } = order;
  const players = playersForBoostScope(scope);
  if (!players.length) return refuseEmptyScope(scope, output);
  const run = ++state.scopedRunId;
  // Whoever names another player takes the game's commands away from this run.
  const current = () => state.scopedRunId === run;
  state.scopedRunActive = true;

  const who = scopeLabel(scope);
  const log = [`Running ${action} for ${who} (${players.length})...`];
  const show = () => setOutput(output, log.join('\n'));
  let [okCount, failCount] = [0, 0];
  const fail = (problem: string) => {
    failCount++;
    log.push(problem);
    // Not every page that starts a run shows the output.
    appendActivity(problem);
  };
  show();
  appendActivity(log[0]!);
  for (const [at, player] of players.entries()) {
    if (!current()) break;
    const label = playerLabel(player);
    log.push(`(${at + 1}/${players.length}) ${label}...`);
    show();
    const named = await setTarget(playerValue(player), {
      keepBoostScope: true,
      skipStatus: true,
      fromScopedRun: true,
    });
    if (!current()) break;
    if (named?.data?.ok !== true) {
      fail(`${label}: could not set target — ${named ? resultMessage(named) : 'no name and no slot'}`);
      continue;
    }
    const reply = await act(order, current);
    if (!current()) break;
    if (actionSucceeded(reply)) {
      okCount++;
      log.push(`${label}: ${resultMessage(reply)}`);
    } else fail(`${label}: FAILED — ${resultMessage(reply)}`);
    show();
    if (at < players.length - 1) await delay(PAUSE);
  }

  const cancelled = !current();
  if (cancelled) log.push('Cancelled — named player changed while scoped boost was running.');
  else state.scopedRunActive = false;
  const counts = `${okCount} ok, ${failCount} failed.`;
  const message = cancelled
    ? `${action} cancelled for ${who} after ${counts}`
    : `${action} finished for ${who}: ${counts}`;
  log.push(message);
  show();
  appendActivity(message);
  if (!cancelled) await bridgeStatus({ quiet: true });
  return { ok: !cancelled && failCount === 0 && okCount > 0, message, okCount, failCount, cancelled };
}
