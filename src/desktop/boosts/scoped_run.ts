import {
  type ActionId,
  type ActionReply,
  type BoostScope,
  type Payload,
  TIME_LIMITS,
} from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { setLine } from '../../shared/dom/status_text';
import { type Player, playerLabel, playerValue } from '../../shared/players';
import { errorText } from '../../shared/text';
import { delay } from '../../shared/time';
import { borrowSelection } from '../players/game_selection';
import { playersForBoostScope } from '../players/scopes';
import { scopeLabel } from '../players/scopes_model';
import { CHANGED, confirmPlayer, GAME_OFF, namedBoostTargetProblem } from '../players/targets';
import { humanActionLabel, runAction } from '../shell/actions';
import { appendActivity, keepInSight, report, showResult } from '../shell/activity';
import { setOutput } from '../shell/form';
import { endsWithPage } from '../shell/page_losses';
import { actionSucceeded, outcomeOf, resolveActionPayload, resultMessage } from '../shell/replies';
import { state } from '../state';
import { bridgeStatus } from '../status/status_loop';

/** How a run ended; the counts are there when it went over several players. */
export interface RunReply extends ActionReply {
  okCount?: number;
  failCount?: number;
}

interface RunOptions {
  /** What is sent. A function is called for each player, once the game has selected them; it may throw. */
  payload?: Payload | ((player: string) => Payload | Promise<Payload>);
  output?: Element | null;
  timeoutMs?: number;
}

interface Order extends Required<RunOptions> {
  action: ActionId;
}

function orderOf(action: ActionId, options: RunOptions): Order {
  const { payload = {}, output = byId('boostOutput'), timeoutMs = TIME_LIMITS.usual } = options;
  return { action, payload, output, timeoutMs };
}

/** The game needs a moment between two players, in milliseconds. */
const PAUSE = 350;

/** Says why nothing was sent. With the game off, that comes first. */
export function refuse(problem: string, output: Element | null) {
  const message = state.bridgeOnline || problem === GAME_OFF ? problem : `${GAME_OFF} ${problem}`;
  setOutput(output, message);
  report(message, 'bad');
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

/** Runs a command for the named player who is shown at this moment, and for nobody else. */
export function runForNamedPlayer(action: ActionId, options: RunOptions = {}): Promise<RunReply> {
  return runForOne('selected', orderOf(action, options));
}

/** Runs a command for the named player, or for the host when the user has named nobody. */
export async function runForNamedOrHost(action: ActionId, options: RunOptions = {}): Promise<RunReply> {
  const order = orderOf(action, options);
  if (state.selectedTarget || state.unconfirmedTargetValue) return runForOne('selected', order);
  if (state.players.length) return runForOne('local', order);
  const payload = await resolveActionPayload(order.payload);
  return runAction(action, payload, order.output, order.timeoutMs);
}

/**
 * Runs a command for whom the boosting controls ("public") or the party actions ("dev") reach now,
 * one player after another.
 */
export async function runScopedPlayerAction(
  action: ActionId,
  { kind = 'public', ...options }: RunOptions & { kind?: 'public' | 'dev' } = {},
): Promise<RunReply> {
  const scope = kind === 'dev' ? state.boostTargetScope : state.publicBoostScope;
  const order = orderOf(action, options);
  return scope === 'all' || scope === 'nonhost'
    ? borrowSelection(() => runForPlayers(scope, order))
    : runForOne(scope, order);
}

async function runForOne(scope: 'local' | 'selected', order: Order): Promise<RunReply> {
  if (scope === 'selected') {
    const problem = await namedBoostTargetProblem();
    if (problem) {
      setLine(byId('devTargetSummary'), problem, 'warning');
      return refuse(problem, order.output);
    }
    const player = state.selectedTarget;
    return serveOne(player, order, async () =>
      state.selectedTarget === player ? confirmPlayer(player) : CHANGED,
    );
  }
  const [host] = playersForBoostScope('local');
  if (!host) return refuse('No party players found. Refresh Status while in a session.', order.output);
  return serveOne(playerValue(host), order, async () => {
    const problem = await confirmPlayer(playerValue(host));
    return problem && `Could not resolve local host player. ${problem}`;
  });
}

/** Runs a command for this player, whoever is the named one. */
export function runForPlayer(player: string, action: ActionId, options: RunOptions = {}): Promise<RunReply> {
  return serveOne(player, orderOf(action, options), () => confirmPlayer(player));
}

/**
 * Has the game select a player and sends the command. `confirm` answers why it must not go out, and is asked again
 * after every further wait, for the payload or a password.
 */
function serveOne(player: string, order: Order, confirm: () => Promise<string>): Promise<RunReply> {
  return borrowSelection(async () => {
    const problem = await confirm();
    return problem ? refuse(problem, order.output) : act(player, order, confirm);
  });
}

/** Runs the command for the player whom the game has just selected. */
async function act(player: string, order: Order, confirm: () => Promise<string>): Promise<ActionReply> {
  const { action, payload, output, timeoutMs } = order;
  if (typeof payload !== 'function')
    return runAction(action, payload, output, timeoutMs, { recheck: confirm });
  try {
    const prepared = await resolveActionPayload(payload, player);
    const problem = await confirm();
    return problem ? refuse(problem, output) : await act(player, { ...order, payload: prepared }, confirm);
  } catch (error) {
    return refuse(errorText(error), output);
  }
}

/** What became of each player of a run, so far. */
interface Tally {
  log: string[];
  served: string[];
  failed: string[];
  /** Those whose command got no answer: the game may have carried it out. */
  open: string[];
  /** Whether some command is queued. */
  queued: boolean;
  /** The user cancelled the question for the password. */
  declined: boolean;
}

async function runForPlayers(scope: 'all' | 'nonhost', order: Order): Promise<RunReply> {
  const players = playersForBoostScope(scope);
  if (!players.length) return refuseEmptyScope(scope, order.output);
  const run = ++state.scopedRunId;
  // Whoever names another player takes the game's commands away from this run.
  const current = () => state.scopedRunId === run;
  state.scopedRunActive = true;

  const log = [`Running ${order.action} for ${scopeLabel(scope)} (${players.length})...`];
  const tally: Tally = { log, served: [], failed: [], open: [], queued: false, declined: false };
  const show = () => setOutput(order.output, log.join('\n'));
  appendActivity(log[0]!);
  const unreached = () =>
    players.slice(tally.served.length + tally.failed.length + tally.open.length).map(playerLabel);
  const progress = () =>
    `${humanActionLabel(order.action)} has not reached these players yet: ${unreached().join(', ')}.`;
  await endsWithPage(progress, async () => {
    for (const [at, player] of players.entries()) {
      if (!current() || tally.declined) break;
      log.push(`(${at + 1}/${players.length}) ${playerLabel(player)}...`);
      show();
      const sent = await serve(player, order, tally, current);
      show();
      if (sent && current() && at < players.length - 1) await delay(PAUSE);
    }
  });

  const skipped = unreached();
  if (current()) state.scopedRunActive = false;
  else if (skipped.length) log.push('Cancelled — named player changed while scoped boost was running.');
  const reply = summarize(order.action, scopeLabel(scope), tally, skipped);
  show();
  if (current()) await bridgeStatus({ quiet: true });
  return reply;
}

/** Runs the command for one player of a run and notes what came of it. Answers whether the game got it. */
async function serve(player: Player, order: Order, tally: Tally, current: () => boolean): Promise<boolean> {
  const label = playerLabel(player);
  const confirm = async () =>
    current() ? confirmPlayer(playerValue(player), { fromScopedRun: true }) : CHANGED;
  const fail = (problem: string) => {
    tally.failed.push(label);
    tally.log.push(`${label}: ${problem}`);
    appendActivity(`${label}: ${problem}`);
  };
  const problem = await confirm();
  if (!current()) return false;
  if (problem) {
    fail(`could not set target — ${problem}`);
    return false;
  }
  const reply = await act(playerValue(player), order, confirm);
  if (reply.cancelled) {
    tally.declined = true;
    return false;
  }
  tally.queued ||= outcomeOf(reply) === 'warning' && !reply.unanswered;
  if (actionSucceeded(reply) || reply.unanswered) {
    tally[reply.unanswered ? 'open' : 'served'].push(label);
    tally.log.push(`${label}: ${resultMessage(reply)}`);
  } else fail(`FAILED — ${resultMessage(reply)}`);
  return true;
}

/** How a command for several players ended. */
export const finishedFor = (name: string, who: string, okCount: number, failCount: number) =>
  `${name} finished for ${who}: ${okCount} ok, ${failCount} failed.`;

/** Ends the log of a run, and says in the status bar whom it did not reach. */
function summarize(action: ActionId, who: string, tally: Tally, skipped: string[]): RunReply {
  const { log, served, failed, open, queued } = tally;
  const cancelled = skipped.length > 0;
  const ending = (name: string) =>
    cancelled
      ? `${name} cancelled for ${who} after ${served.length} ok, ${failed.length} failed.`
      : finishedFor(name, who, served.length, failed.length);
  const missed = [
    failed.length ? `Failed: ${failed.join(', ')}.` : '',
    open.length ? `Not confirmed for: ${open.join(', ')}.` : '',
    skipped.length ? `Skipped: ${skipped.join(', ')}.` : '',
  ].filter(Boolean);
  const message = ending(action);
  log.push(message, ...missed);
  appendActivity([message, ...missed].join(' '));
  const result = [ending(humanActionLabel(action)), ...missed].join(' ');
  showResult(result, cancelled || queued || open.length ? 'warning' : failed.length ? 'bad' : 'ok');
  // The command that cancelled this run is about to show a result of its own.
  if (cancelled && !tally.declined) keepInSight(result);
  const ok = !cancelled && !failed.length && !open.length;
  return { ok, message, okCount: served.length, failCount: failed.length, cancelled };
}
