import {
  type ActionData,
  type ActionId,
  type ActionReply,
  TIME_LIMITS,
} from '../../../bridges/game_contract';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { type LineKind, setLine, setText } from '../../../shared/dom/status_text';
import { emptyWaveNumbers, selectedHoardWave, wavesPayload } from '../../../shared/game/wave_plan';
import { sameData } from '../../../shared/records';
import { textOf } from '../../../shared/text';
import { bridgeAction, runAction } from '../../shell/actions';
import { latestResult, showResult, withdrawResult } from '../../shell/activity';
import { actionSucceeded, outcomeOf, resultMessage, unwrapActionData } from '../../shell/replies';
import { whenTabShown } from '../../shell/tabs';
import { state } from '../../state';
import { scheduleNextBridgeStatusPoll } from '../../status/status_loop';
import {
  formatHoardHarvestStatus,
  type HarvestedPoint,
  normalizeHoardHarvestedPoints,
  saveHoardPlanToStorage,
} from './hoard_storage';
import { checkWaveOptions, takeWaveOptions } from './wave_options';

const LIMITS = {
  hoard_set_plan: TIME_LIMITS.quick,
  hoard_harvest: 20_000,
  hoard_start: 45_000,
  hoard_stop: TIME_LIMITS.quick,
  hoard_clear: TIME_LIMITS.usual,
  hoard_status: 10_000,
} satisfies Partial<Record<ActionId, number>>;

/**
 * What the game said last. It repeats itself every few seconds, and only news may replace a message that the user is
 * reading, or an arena that was chosen and not yet sent. The first arena that it names is no news: the user may have
 * chosen another before the page was loaded anew.
 */
const reported = { status: '', arena: '', points: [] as HarvestedPoint[] };
/** Counts the commands that have ended. A reading that was asked for before one is out of date. */
let generation = 0;
/** What the status bar says of the last command. */
let told = '';
/** Counts the orders to stop. A start whose plan is still on its way ends with the next one. */
let halts = 0;

function showStatus(text: string, kind?: LineKind): void {
  byId('hoardStatusLine').ariaLive = 'polite';
  setLine(byId('hoardStatusLine'), text, kind);
}

/** Shows how a command goes. The status bar says that too, and screen readers need to hear it only once. */
function showProgress(text: string, kind?: LineKind): void {
  byId('hoardStatusLine').ariaLive = 'off';
  setLine(byId('hoardStatusLine'), text, kind);
}

/** Says what came of a press in the run card and, as that may be scrolled away, in the status bar. */
export function tell(text: string, kind: LineKind): void {
  showStatus(text, kind);
  showResult(text, kind);
}

/** Says that the PC refused to keep a change. */
export const tellNotStored = () =>
  tell('Not stored on this PC. The change lasts until the app closes.', 'bad');

/** Stores the plan. When that fails it lives on in the page, and the user is told. */
export function storePlan(): void {
  if (!saveHoardPlanToStorage(state.hoardPlan)) tellNotStored();
}

/** Takes over what was typed into the options: whoever runs or keeps a plan means it as he sees it. */
export function settleOptions(): void {
  checkWaveOptions();
  takeWaveOptions(selectedHoardWave(state.hoardPlan));
  storePlan();
}

/** Binds the arena and the buttons that run the plan. */
export function wireHoardRun(): void {
  showArena();
  byId('hoardArenaSelect').addEventListener('change', () => {
    state.hoardPlan.arena = byId<HTMLSelectElement>('hoardArenaSelect').value;
    storePlan();
  });
  onPress(byId('hoardHarvestBtn'), harvest);
  onPress(byId('hoardStartBtn'), start);
  onPress(byId('hoardStopBtn'), () => halt('hoard_stop'));
  // It asks for no clean-up of loot: hiding loot while a wave is cleared has crashed the game.
  onPress(byId('hoardClearBtn'), () => halt('hoard_clear'));
  whenTabShown({ name: 'hoard status', run: syncHoardStatusPoll });
}

/** Shows where the waves come; without harvested points, what the game said of them. */
export function showArena(withoutPoints?: string): void {
  const plan = state.hoardPlan;
  const select = byId<HTMLSelectElement>('hoardArenaSelect');
  if (![...select.options].some(({ value }) => value === plan.arena)) plan.arena = 'here';
  select.value = plan.arena;
  setText(byId('hoardHarvestStatus'), formatHoardHarvestStatus(plan.points, withoutPoints));
}

async function send(action: keyof typeof LIMITS, payload = {}): Promise<ActionReply> {
  const reply = await runAction(action, payload, byId('hoardOutput'), LIMITS[action]);
  generation++;
  return reply;
}

async function pushHoardPlanToBridge(): Promise<boolean> {
  const { arena, points, waves } = state.hoardPlan;
  const reply = await send('hoard_set_plan', {
    arena_station: arena,
    harvested_points: points,
    waves: wavesPayload(waves),
  });
  if (!actionSucceeded(reply)) showProgress(resultMessage(reply), outcomeOf(reply));
  return actionSucceeded(reply);
}

async function command(action: keyof typeof LIMITS): Promise<ActionReply> {
  const reply = await send(action);
  const data = unwrapActionData(reply);
  if (action === 'hoard_start' && actionSucceeded(reply)) {
    state.hoardRunning = true;
    // A short run may be over by the next reading, which then has the very words of the last run's end.
    reported.status = '';
  }
  applyHoardStatusPayload(data);
  if (outcomeOf(reply) === 'ok') showProgress(...describeStatus(data));
  else showProgress(resultMessage(reply), outcomeOf(reply));
  told = latestResult();
  syncHoardStatusPoll();
  return reply;
}

async function harvest(): Promise<void> {
  settleOptions();
  if (!(await pushHoardPlanToBridge())) return;
  const reply = await command('hoard_harvest');
  const points = unwrapActionData(reply).harvested_points;
  if (Array.isArray(points)) state.hoardPlan.points = normalizeHoardHarvestedPoints(points);
  showArena(resultMessage(reply));
  storePlan();
}

async function start(): Promise<void> {
  settleOptions();
  const [empty] = emptyWaveNumbers(state.hoardPlan.waves);
  if (empty) return tell(`Wave ${empty} needs at least one actor before Start.`, 'warning');
  showProgress('Pushing plan…', 'warning');
  const before = halts;
  if ((await pushHoardPlanToBridge()) && halts === before) await command('hoard_start');
}

function halt(action: 'hoard_stop' | 'hoard_clear'): Promise<ActionReply> {
  halts++;
  return command(action);
}

function describeStatus({ message, running, complete }: ActionData): [text: string, kind?: LineKind] {
  const text = textOf(message) || (complete ? 'Complete' : 'Idle');
  return [text, running ? 'warning' : complete ? 'ok' : undefined];
}

function applyHoardStatusPayload(data: ActionData): void {
  // A reading that failed does not say that the enemies have stopped coming.
  if (data.running !== undefined) state.hoardRunning = Boolean(data.running);
  const arena = textOf(data.arena_station) || reported.arena;
  const points = Array.isArray(data.harvested_points)
    ? normalizeHoardHarvestedPoints(data.harvested_points)
    : reported.points;
  const changed = {
    arena: reported.arena !== '' && arena !== reported.arena,
    points: !sameData(points, reported.points),
  };
  Object.assign(reported, { arena, points });
  // A game that was restarted has no plan. The one on the page outlives that.
  if (arena === 'here' && !points.length) return;
  if (changed.arena) state.hoardPlan.arena = arena;
  if (changed.points) state.hoardPlan.points = points;
  if (changed.arena || changed.points) showArena();
}

/** Asks the game how its hoard goes, without a line in the log. */
export async function refreshHoardStatus(): Promise<void> {
  const asked = generation;
  const reply = await bridgeAction('hoard_status', {}, LIMITS.hoard_status);
  const data = unwrapActionData(reply);
  // Whether the game is off, the next reading of its status tells. A paused one is asked again when it goes on.
  if (asked !== generation || reply.unanswered || data.queued) return;
  applyHoardStatusPayload(data);
  const [status, kind] = describeStatus(data);
  if (status !== reported.status) {
    showStatus(status, kind);
    if (!told.endsWith(status)) withdrawResult(told);
  }
  reported.status = status;
  state.hoardStatusWatch = isWatched();
}

const isWatched = () => state.hoardRunning || byId('tab-hoard-builder').classList.contains('active');

function syncHoardStatusPoll(): void {
  state.hoardStatusWatch = isWatched();
  if (state.hoardStatusWatch) scheduleNextBridgeStatusPoll(0);
}
