import { callHost, type HostReply, wasSilent } from '../../bridges/desktop_contract';
import type { GameStatus } from '../../bridges/game_contract';
import { all, byId } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { readMissing } from '../../shared/read_until_there';
import { sameData } from '../../shared/records';
import { textOf } from '../../shared/text';
import { nextTurn } from '../../shared/time';
import { commandsAnswered } from '../shell/actions';
import { latestResult, report, withdrawResult } from '../shell/activity';
import { setOutput } from '../shell/form';
import { whenTabShown } from '../shell/tabs';
import { state } from '../state';
import { pollDelay } from './poll_coordinator';

type BridgeReply = HostReply<'bridgeRequest'>;

/** How a status was read: quietly by the page itself, or because the user asked for it. */
export interface Reading {
  quiet: boolean;
  /** It was asked for before the game had selected the last player it was told to, and may name the one before. */
  predatesNaming?: boolean;
}

/** A part of the page that follows the game. */
export interface StatusConsumer {
  /** What the console calls it when it fails. */
  name: string;
  /** What it shows of the status. It is called only when this changed; without it, on every reading. */
  watches?: (status: GameStatus) => unknown;
  /** Whether it has to be called even so, as when the reply to a command has drawn over the status. */
  outdated?: (status: GameStatus) => boolean;
  /** Draws the status. The loop waits for a promise before it reads again. */
  apply: (status: GameStatus, reading: Reading) => unknown;
  /** Says that the game is off; called once each time it goes off. */
  offline?: (message: string) => void;
}

/** Work that needs a reading of its own after each reading of the loop, while it runs. */
export interface ProgressSubscriber {
  name: string;
  wanted: (status: GameStatus) => boolean;
  refresh: () => unknown;
}

let consumers: readonly StatusConsumer[] = [];
let subscribers: readonly ProgressSubscriber[] = [];
/** What each consumer was last called with. */
let shown = new Map<StatusConsumer, unknown>();
/** Why the game is off, as the page was last told; empty while it is on. */
let offlineReason = '';
let bridgeStatusPollTimer: ReturnType<typeof setTimeout> | undefined;

/** Sets who follows the game, in the order in which they are told. */
export function followStatus(
  parts: readonly StatusConsumer[],
  progress: readonly ProgressSubscriber[] = [],
): void {
  consumers = parts;
  subscribers = progress;
  shown = new Map();
  offlineReason = '';
}

let readingsAsked = 0;
/** Of the readings that were answered, the one asked for last. */
let newest: { number: number; reply: BridgeReply } | undefined;

/** Reads the game's status and shows it everywhere. Never rejects. */
export async function bridgeStatus({ quiet = false }: Partial<Reading> = {}): Promise<BridgeReply> {
  if (!quiet) setSummary('Checking game connection...', 'warning');
  const { selectionSettled, selectionsAsked } = state;
  const { number, answer } = await askForStatus();
  // A slow reading, or its running out of time, must not undo what a later one has shown.
  if (!newest || newest.number < number) newest = { number, reply: answer };
  else if (quiet) return newest.reply;
  const { reply } = newest;
  const predatesNaming = !selectionSettled || selectionsAsked !== state.selectionsAsked;
  // Writing out megabytes takes a turn of its own.
  const written = quiet || nextTurn().then(() => setOutput(byId('statusOutput'), reply));
  await Promise.all([applyBridgeStatusResult(reply, { quiet, predatesNaming }), written]);
  return reply;
}

/** Asks for the status, and anew when a command was answered meanwhile: the page shows already what came of that. */
async function askForStatus(): Promise<{ number: number; answer: BridgeReply }> {
  const before = commandsAnswered();
  const ask = async () => ({
    number: ++readingsAsked,
    answer: await callHost('bridgeRequest', { method: 'GET', path: '/status' }),
  });
  const first = await ask();
  return before === commandsAnswered() ? first : ask();
}

/** Why the game can't be reached: while `appSilent`, and else. */
export const APP_SILENT = 'The desktop app does not answer.';
export const GAME_OFF = 'The game is not connected: launch Borderlands 4 with Qeltmod loaded.';

const statusOf = (reply: BridgeReply): GameStatus => reply.data ?? {};

/** Shows a status reply everywhere. Resolves when the last consumer is done with it. */
async function applyBridgeStatusResult(reply: BridgeReply, reading: Reading): Promise<void> {
  const status = statusOf(reply);
  const silent = wasSilent(reply);
  // One lost answer is ordinary on a phone's way here. The next reading tells more.
  const mayBeLost = silent && !state.appSilent && state.bridgeOnline && reading.quiet;
  if (state.appSilent && !silent) readMissing();
  state.appSilent = silent;
  if (mayBeLost) return;
  if (!reply.ok || status.ok !== true) return goOffline(reasonOf(reply), reading);
  offlineReason = '';
  // What was refused for that can be tried again.
  if ([APP_SILENT, GAME_OFF].some((away) => latestResult().startsWith(away))) withdrawResult(latestResult());
  state.bridgeOnline = true;
  state.snapshotReady = status.snapshot_ready !== false;
  state.bridgeDiagnostics = status.diagnostics ?? {};
  const work = consumers
    .filter((consumer) => changed(consumer, status))
    .map((consumer) => guarded(consumer.name, () => consumer.apply(status, reading)));
  const count = Array.isArray(status.players) ? status.players.length : 0;
  const selected = textOf(status.selected_player) || 'none';
  const summary = `Game connected | Players: ${count} | Selected: ${selected} | Waiting: ${status.queue || 0}`;
  showConnection(summary, 'ok', reading);
  await Promise.all(work);
}

let reportedConnection = '';

/** A reading that was asked for is a result too, which stays only as long as it is true. */
function showConnection(text: string, kind: 'ok' | 'bad', { quiet }: Reading): void {
  setSummary(text, kind);
  if (!quiet) {
    reportedConnection = text;
    report(text, kind);
  } else if (text !== reportedConnection) withdrawResult(reportedConnection);
}

/** The first look at the game is logged like one that was asked for, but the status bar says it only once. */
export async function readFirstStatus(): Promise<void> {
  await bridgeStatus();
  withdrawResult(reportedConnection);
}

function reasonOf(reply: BridgeReply): string {
  if (!reply.ok && reply.failure === 'missing') return 'Bridge offline. Open this page in the Varnokit app.';
  return textOf(statusOf(reply).message) || reply.message || 'Bridge offline.';
}

function changed(consumer: StatusConsumer, status: GameStatus): boolean {
  if (!consumer.watches) return true;
  const now = consumer.watches(status);
  if (shown.has(consumer) && !consumer.outdated?.(status) && sameData(shown.get(consumer), now)) return false;
  shown.set(consumer, now);
  return true;
}

function goOffline(message: string, reading: Reading): void {
  state.bridgeOnline = false;
  state.snapshotReady = false;
  state.bridgeDiagnostics = {};
  showConnection(message, 'bad', reading);
  if (offlineReason === message) return;
  offlineReason = message;
  // Everybody has to be told everything again when the game is back.
  shown.clear();
  for (const { name, offline } of consumers) if (offline) guarded(name, () => offline(message));
}

/** One part that fails must not keep the others from following the game. */
async function guarded(name: string, work: () => unknown): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.warn('[QELT]', name, 'could not follow the game:', error);
  }
}

function setSummary(text: string, kind: LineKind): void {
  for (const id of ['gameStateLine', 'bridgeSummary', 'devBridgeSummary']) setLine(byId(id), text, kind);
}

/** Whether the game works on something that the user follows. */
function bridgeProgressIsActive(): boolean {
  return (
    state.serialDeliveryWatch ||
    state.challengeStatusWatch ||
    state.itempoolStatusWatch ||
    state.hoardRunning ||
    state.scopedRunActive ||
    // Somebody may have picked another player elsewhere, which only the next reading can settle.
    state.named.likely.value !== ''
  );
}

/** Plans the next reading, in place of one that is planned already. Without a delay it suits what goes on. */
export function scheduleNextBridgeStatusPoll(delay?: number): void {
  clearTimeout(bridgeStatusPollTimer);
  const usual = pollDelay({ hidden: document.hidden, active: bridgeProgressIsActive() });
  bridgeStatusPollTimer = setTimeout(runBridgeStatusPoll, delay ?? usual);
}

/** Starts reading the status again and again, for as long as the page is open. */
export function startBridgeStatusPolling(): void {
  document.addEventListener('visibilitychange', () =>
    scheduleNextBridgeStatusPoll(document.hidden ? undefined : 0),
  );
  scheduleNextBridgeStatusPoll(0);
}

async function runBridgeStatusPoll(): Promise<void> {
  if (state.bridgeStatusPollInFlight) return scheduleNextBridgeStatusPoll();
  state.bridgeStatusPollInFlight = true;
  try {
    const status = statusOf(await bridgeStatus({ quiet: true }));
    if (state.serialDeliveryWatch) watchDelivery(status);
    await runBridgeProgressSubscribers(status);
  } finally {
    state.bridgeStatusPollInFlight = false;
    scheduleNextBridgeStatusPoll();
  }
}

/** How often an ended delivery is looked at again while it still has something to say. */
const LAST_WORDS = 3;

function watchDelivery({ serial_delivery: delivery }: GameStatus): void {
  const { active, message, last_message, last_error } = delivery ?? {};
  const speaks = [message, last_message, last_error].some((text) => textOf(text) !== '');
  if (active) state.serialDeliveryIdlePolls = 0;
  else if (speaks && state.serialDeliveryIdlePolls < LAST_WORDS) state.serialDeliveryIdlePolls++;
  else {
    state.serialDeliveryWatch = false;
    state.serialDeliveryIdlePolls = 0;
  }
}

async function runBridgeProgressSubscribers(status: GameStatus): Promise<void> {
  if (document.hidden) return;
  for (const { name, wanted, refresh } of subscribers) if (wanted(status)) await guarded(name, refresh);
}

/** Tabs that show what the game reports. */
const LIVE_TABS = [
  'boosting',
  'combat-vehicle',
  'player-movement',
  'item-pool',
  'dev-spawner',
  'hoard-builder',
  'map-travel',
  'inventory',
];

/** Binds whatever asks for a fresh status. */
export function wireStatusButtons(): void {
  whenTabShown({ name: 'fresh status', tabs: LIVE_TABS, run: () => bridgeStatus({ quiet: true }) });
  const buttons = all('#statusBtn, #refreshActivityBtn, [data-qelt-bridge-refresh]');
  for (const button of buttons) button.addEventListener('click', () => bridgeStatus());
}
