import {
  type ActionId,
  type ActionReply,
  type BoostScope,
  type Payload,
  REACHES_TARGET,
  TIME_LIMITS,
} from '../../bridges/game_contract';
import { CHANGED } from '../../bridges/selection_wait';
import { presentValue } from '../../shared/chosen_player';
import { byId } from '../../shared/dom/elements';
import { setLine } from '../../shared/dom/status_text';
import { type Player, playerLabel, playerValue, resolveTargetValue } from '../../shared/players';
import { errorText } from '../../shared/text';
import { delay } from '../../shared/time';
import { untilWorkedOff } from '../players/game_queue';
import { borrowSelection, findReceiver, type Receiver, readParty } from '../players/game_selection';
import { playersForBoostScope } from '../players/scopes';
import { playersOfScope, scopeLabel } from '../players/scopes_model';
import {
  type Confirmation,
  gameAway,
  namedBoostTargetProblem,
  namedPlayerProblem,
  selectReceiver,
} from '../players/targets';
import { humanActionLabel, runAction } from '../shell/actions';
import { appendActivity, keepInSight, report, showResult } from '../shell/activity';
import { setOutput } from '../shell/form';
import { endsWithPage } from '../shell/page_losses';
import { actionSucceeded, resultMessage, unwrapActionData } from '../shell/replies';
import { state } from '../state';
import { bridgeStatus } from '../status/status_loop';

/** How a run ended; the counts are there when it went over several players. */
export interface RunReply extends ActionReply {
  okCount?: number;
  failCount?: number;
}

interface RunOptions {
  /** What is sent. A function is called for each player, right after he has been found; it may throw. */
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
/** How long a run waits for a busy game, in milliseconds. */
const LONGEST_WAIT = 30_000;

/** Says why nothing was sent. With the game out of reach, that comes first. */
export function refuse(problem: string, output: Element | null) {
  const away = gameAway();
  const message = state.bridgeOnline || problem === away ? problem : `${away} ${problem}`;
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
  return runForNamed(orderOf(action, options));
}

/** Runs a command for the named player, or for the host while the lists show nobody. */
export function runForNamedOrHost(action: ActionId, payload: Payload = {}): Promise<RunReply> {
  const order = orderOf(action, { payload });
  if (presentValue(state.named.chosen)) return runForNamed(order);
  return state.players.length ? runForHost(order) : runAction(action, payload);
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
  if (scope === 'selected') return runForNamed(order);
  return scope === 'local' ? runForHost(order) : borrowFor(order, () => runForPlayers(scope, order));
}

/** Runs a command for this player, whoever is the named one. `party` is the one in which the player was chosen. */
export const runForPlayer = (
  player: string,
  action: ActionId,
  { party, ...options }: RunOptions & Pick<Confirmation, 'party'> = {},
) => serveOne(orderOf(action, options), finder(action, player, { party }));

async function runForNamed(order: Order): Promise<RunReply> {
  const [player, party] = [state.selectedTarget, state.players];
  const find = finder(order.action, player);
  const byName = REACHES_TARGET.has(order.action);
  const problem = byName ? namedPlayerProblem() : await namedBoostTargetProblem();
  if (problem) {
    setLine(byId('devTargetSummary'), problem, 'warning');
    return refuse(problem, order.output);
  }
  const isMeant = () => byName || resolveTargetValue(player, state.players, party) === state.selectedTarget;
  return serveOne(order, async () => (isMeant() ? find() : { ok: false, message: CHANGED }));
}

async function runForHost(order: Order): Promise<RunReply> {
  const [host] = playersForBoostScope('local');
  if (!host) return refuse('No party players found. Refresh Status while in a session.', order.output);
  const find = finder(order.action, playerValue(host));
  return serveOne(order, async () => {
    const receiver = await find();
    return receiver.ok
      ? receiver
      : { ok: false, message: `Could not resolve local host player. ${receiver.message}` };
  });
}

/** Finds the player just before the command, and again after every further wait, for the payload or a password. */
type Find = () => Promise<Receiver>;

/** Does the work of a command. Unless that names its player, the game selects others than the named one meanwhile. */
const borrowFor = <Result>({ action }: Order, work: () => Promise<Result>) =>
  REACHES_TARGET.has(action) ? work() : borrowSelection(work);

/**
 * How a command finds a player of the party as it is now. One that the game carries out for whom it names needs no
 * more than his present value; for any other the game must select him.
 */
function finder(
  action: ActionId,
  player: string,
  { party = state.players, fromScopedRun }: Confirmation = {},
): Find {
  return REACHES_TARGET.has(action)
    ? () => findReceiver(player, party)
    : () => selectReceiver(player, { party, fromScopedRun });
}

function serveOne(order: Order, find: Find): Promise<RunReply> {
  return borrowFor(order, async () => {
    const receiver = await find();
    return receiver.ok ? act(receiver.player, order, find) : refuse(receiver.message, order.output);
  });
}

/** Runs the command for a player who has just been found. */
async function act(player: string, order: Order, find: Find): Promise<ActionReply> {
  const { action, payload, output, timeoutMs } = order;
  try {
    if (typeof payload === 'function') {
      const prepared = await payload(player);
      const receiver = await find();
      if (!receiver.ok) return refuse(receiver.message, output);
      return await act(receiver.player, { ...order, payload: prepared }, find);
    }
  } catch (error) {
    return refuse(errorText(error), output);
  }
  const named = REACHES_TARGET.has(action) || 'target_player' in payload;
  const naming = (target_player: string): Payload => (named ? { target_player } : {});
  const recheck = async () => {
    const receiver = await find();
    return receiver.ok ? { ok: true as const, payload: naming(receiver.player) } : receiver;
  };
  return runAction(action, { ...payload, ...naming(player) }, output, timeoutMs, { recheck });
}

/** A run over several players. */
interface Run {
  party: readonly Player[];
  /** Whether nothing has ended it yet. */
  current: () => boolean;
}

/** What became of each player of a run, so far. */
interface Tally {
  log: string[];
  served: string[];
  /** Those whose command waits in the game. */
  waiting: string[];
  failed: string[];
  /** Those whose command got no answer: the game may have carried it out. */
  open: string[];
  /** The user cancelled the question for the password, or the game keeps a command that might hit the next player. */
  declined: boolean;
}

async function runForPlayers(scope: 'all' | 'nonhost', order: Order): Promise<RunReply> {
  const run = ++state.scopedRunId;
  // Whoever names another player ends this run, and so does the next run.
  const current = () => state.scopedRunId === run;
  state.scopedRunActive = true;
  const now = await readParty();
  const players = now.ok ? playersOfScope(scope, { ...now, named: '' }) : [];
  if (!now.ok || !players.length) {
    if (current()) state.scopedRunActive = false;
    return now.ok ? refuseEmptyScope(scope, order.output) : refuse(now.message, order.output);
  }

  const log = [`Running ${order.action} for ${scopeLabel(scope)} (${players.length})...`];
  const tally: Tally = { log, served: [], waiting: [], failed: [], open: [], declined: false };
  const show = () => setOutput(order.output, log.join('\n'));
  appendActivity(log[0]!);
  const reached = () => tally.served.length + tally.waiting.length + tally.failed.length + tally.open.length;
  const unreached = () => players.slice(reached()).map(playerLabel);
  const progress = () =>
    `${humanActionLabel(order.action)} has not reached these players yet: ${unreached().join(', ')}.`;
  await endsWithPage(progress, async () => {
    for (const [at, player] of players.entries()) {
      if (!current() || tally.declined) break;
      log.push(`(${at + 1}/${players.length}) ${playerLabel(player)}...`);
      show();
      const sent = await serve(player, order, tally, { party: now.players, current });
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
async function serve(player: Player, order: Order, tally: Tally, run: Run): Promise<boolean> {
  const label = playerLabel(player);
  const search = finder(order.action, playerValue(player), { party: run.party, fromScopedRun: true });
  const find: Find = async () => {
    const receiver = await search();
    return run.current() ? receiver : { ok: false, message: CHANGED };
  };
  const fail = (problem: string) => {
    tally.failed.push(label);
    tally.log.push(`${label}: ${problem}`);
    appendActivity(`${label}: ${problem}`);
  };
  const receiver = await find();
  if (!run.current()) return false;
  if (!receiver.ok) {
    fail(`could not set target — ${receiver.message}`);
    return false;
  }
  const reply = await act(receiver.player, order, find);
  if (reply.cancelled) {
    tally.declined = true;
    return false;
  }
  if (actionSucceeded(reply) || reply.unanswered) {
    tally.log.push(`${label}: ${resultMessage(reply)}`);
    const queued = unwrapActionData(reply).queued === true;
    // It hits whomever the game selects when it has time for it: nobody else before that.
    const hitsSelected = queued && !REACHES_TARGET.has(order.action);
    const end = Date.now() + LONGEST_WAIT;
    const isOver = !hitsSelected || (await untilWorkedOff(() => run.current() && Date.now() < end));
    // What became of a command that had to wait, the game does not tell.
    const isOpen = reply.unanswered || (hitsSelected && isOver);
    tally[isOpen ? 'open' : queued ? 'waiting' : 'served'].push(label);
    tally.declined = !isOver;
  } else fail(`FAILED — ${resultMessage(reply)}`);
  return true;
}

/** How a command for several players ended. */
export const finishedFor = (name: string, who: string, okCount: number, failCount: number) =>
  `${name} finished for ${who}: ${okCount} ok, ${failCount} failed.`;

/** Ends the log of a run, and says in the status bar whom it did not reach. */
function summarize(action: ActionId, who: string, tally: Tally, skipped: string[]): RunReply {
  const { log, served, waiting, failed, open } = tally;
  const cancelled = skipped.length > 0;
  const ending = (name: string) => {
    const counts = `${served.length} ok, ${failed.length} failed`;
    if (cancelled) return `${name} cancelled for ${who} after ${counts}.`;
    if (waiting.length) return `${name} is not finished for ${who}: ${counts}.`;
    return finishedFor(name, who, served.length, failed.length);
  };
  const missed = [
    failed.length ? `Failed: ${failed.join(', ')}.` : '',
    waiting.length ? `Still queued for: ${waiting.join(', ')}.` : '',
    open.length ? `Not confirmed for: ${open.join(', ')}.` : '',
    skipped.length ? `Skipped: ${skipped.join(', ')}.` : '',
  ].filter(Boolean);
  const message = ending(action);
  log.push(message, ...missed);
  appendActivity([message, ...missed].join(' '));
  const result = [ending(humanActionLabel(action)), ...missed].join(' ');
  const unsure = cancelled || waiting.length || open.length;
  showResult(result, unsure ? 'warning' : failed.length ? 'bad' : 'ok');
  // The command that cancelled this run is about to show a result of its own.
  if (cancelled && !tally.declined) keepInSight(result);
  const ok = !cancelled && !failed.length && !open.length;
  // What waits or is not confirmed is neither done nor failed.
  const data = { queued: waiting.length > 0 };
  const counts = { okCount: served.length, failCount: failed.length };
  return { ok, message, data, ...counts, cancelled, unanswered: open.length > 0 };
}
