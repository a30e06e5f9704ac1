import {
  type ActionData,
  type ActionId,
  type ActionReply,
  type BulkJob,
  type GameStatus,
  type Payload,
  TIME_LIMITS,
} from '../../../bridges/game_contract';
import { confirmAction } from '../../../shared/dom/dialogs';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { fillListBox } from '../../../shared/dom/select';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { textOf, wholeTextNumber } from '../../../shared/text';
import { afterPause } from '../../../shared/time';
import { untilWorkedOff } from '../../players/game_queue';
import { bridgeAction, runAction } from '../../shell/actions';
import { showResult } from '../../shell/activity';
import { getValue } from '../../shell/form';
import { actionSucceeded, resultMessage, unwrapActionData } from '../../shell/replies';
import { state } from '../../state';
import { claimUnderWay, updateChallengeBulkProgress } from '../../status/bulk_progress';
import { startChallengeStatusPoll, stopChallengeStatusPoll } from '../../status/progress_watches';
import { replyLine } from '../panel_action';

/** How long the filter has to rest before the list is read, in milliseconds. */
const TYPING_PAUSE = 200;

const QUESTIONS = {
  all: 'Complete every non-UVHM challenge for live players?\n\nThis writes save progress and cannot be undone. Backup first. Host / solo only.',
  category: 'Permanently complete this challenge category for live players? Backup your save first.',
  many: 'Permanently complete the selected challenges? Backup your save first.',
  one: 'Permanently complete the selected challenge? Backup your save first.',
};

const list = () => byId<HTMLSelectElement>('challengeListSelect');
const EVERYTHING = 'All non-UVHM';
const category = () => getValue('challengeCategorySelect') || EVERYTHING;
const say = (text: string, kind: LineKind) => setLine(byId('challengeStatus'), text, kind);
const send = (action: ActionId, payload: Payload, timeoutMs: number, label?: string) =>
  runAction(action, payload, byId('challengeOutput'), timeoutMs, { label });

let listGeneration = 0;
/** The status line tells of a run. Only somebody who filters the list has done with that. */
let tellsOfRun = false;

function tellOfRun(text: string, kind: LineKind): void {
  tellsOfRun = true;
  say(text, kind);
}

/** A paused game has queued the question for the list, and will never answer it. */
let isListQueued = false;

/** Whether the list has to be asked for again, because the game goes on. */
export const missesChallengeList = ({ queue }: GameStatus) => isListQueued && !queue;

/**
 * Lists the challenges that the filter lets through. Nobody pressed for it, so the status bar isn't told. Answers false
 * when there is no list, and none will come.
 */
export async function refreshChallengeCatalogList(): Promise<boolean> {
  const generation = ++listGeneration;
  isListQueued = false;
  const filter = { category: category(), search: getValue('challengeSearchInput') };
  const reply = await bridgeAction('challenge_catalog_list', filter, TIME_LIMITS.toggle);
  if (generation !== listGeneration) return true;
  const data = unwrapActionData(reply);
  isListQueued = data.queued === true;
  const count = updateChallengeListFromResult(data);
  if (count === undefined || data.needs_confirm) say(resultMessage(reply), 'warning');
  else if (!state.challengeStatusWatch && !tellsOfRun)
    say(`${count} challenge(s) listed.`, count > 0 ? 'ok' : 'warning');
  return count !== undefined || isListQueued;
}

/** Draws the challenges of a reply and answers how many there are; a reply without any list changes nothing. */
function updateChallengeListFromResult({ entries, count }: ActionData): number | undefined {
  if (!Array.isArray(entries)) return undefined;
  const choices = (entries as { id?: string; amount?: number }[]).map(({ id, amount }) => ({
    value: textOf(id),
    label: Number(amount) > 1 ? `${textOf(id)}  (x${amount})` : textOf(id),
  }));
  fillListBox(
    list(),
    choices.filter(({ value }) => value),
  );
  return wholeTextNumber(count, entries.length);
}

const scheduleChallengeCatalogRefresh = afterPause(TYPING_PAUSE, () => {
  tellsOfRun = false;
  return refreshChallengeCatalogList();
}).schedule;

/** Shows what a reply says of the run, and answers whether it goes on. A refusal leaves the progress bar alone. */
function showRun(reply: ActionReply): boolean {
  const run: BulkJob = unwrapActionData(reply);
  if (typeof run.active === 'boolean') updateChallengeBulkProgress(run);
  const [text, kind] = replyLine(reply);
  tellOfRun(text, run.active ? 'warning' : kind);
  if (run.active) claimUnderWay('challenge', tellOfRun);
  return run.active === true;
}

async function runChallengeCompleteAction(
  label: string,
  action: ActionId,
  payload: Payload,
  message: string,
): Promise<void> {
  if (!(await confirmAction({ message, action: 'Complete', danger: true, careful: true })))
    return say('Cancelled.', 'warning');
  say(`Sending ${label}…`, 'warning');
  const reply = await send(action, payload, TIME_LIMITS.usual, label);
  showRun(reply);
  if (!actionSucceeded(reply)) return;
  // Until a paused game has taken the order, its status knows of no run.
  void untilWorkedOff().then(startChallengeStatusPoll);
}

async function completeSelected(): Promise<void> {
  const ids = [...list().selectedOptions].map(({ value }) => value);
  if (!ids.length) return say('Select a challenge first.', 'warning');
  const payload = { challenge_id: ids[0], challenge_ids: ids };
  await runChallengeCompleteAction(
    'Complete Selected',
    'complete_challenges',
    payload,
    QUESTIONS[ids.length > 1 ? 'many' : 'one'],
  );
}

/** Asks how far the run is, and watches it for as long as it goes on. */
export async function refreshChallengeRunStatus({ quiet = false } = {}): Promise<void> {
  if (!quiet) say('Refreshing challenge status…', 'warning');
  const reply = await (quiet ? bridgeAction : send)('complete_challenges_status', {}, TIME_LIMITS.quick);
  // The user cancelled meanwhile, and has a newer answer.
  if (quiet && !state.challengeStatusWatch) return;
  const isQueued = unwrapActionData(reply).queued === true;
  // Whether the game is off, the next reading of its status tells. A paused one is asked again when it goes on.
  if (quiet && (reply.unanswered || isQueued)) return;
  if (showRun(reply) || isQueued) return watchRun();
  stopChallengeStatusPoll();
  // The status bar still tells of its beginning.
  if (quiet) showResult(...replyLine(reply));
}

function watchRun(): void {
  if (!state.challengeStatusWatch) startChallengeStatusPoll();
}

/** Watches a run that the game tells of, whoever started it. The watch ends once the panel has shown its end. */
export function watchReportedChallengeRun({ challenge_bulk: run }: GameStatus): void {
  if (run?.active) watchRun();
}

async function cancelRun(): Promise<void> {
  stopChallengeStatusPoll();
  showRun(await send('complete_challenges_cancel', {}, TIME_LIMITS.quick));
}

/** Binds the challenge panel. Its list is read whenever the game connects. */
export function wireChallenges(): void {
  byId('challengeCategorySelect').addEventListener('change', scheduleChallengeCatalogRefresh);
  byId('challengeSearchInput').addEventListener('input', scheduleChallengeCatalogRefresh);
  onPress(byId('challengeCompleteSelectedBtn'), completeSelected);
  onPress(byId('challengeCompleteCategoryBtn'), () =>
    runChallengeCompleteAction(
      'Complete Category',
      'complete_challenges',
      { category: category() },
      QUESTIONS[category() === EVERYTHING ? 'all' : 'category'],
    ),
  );
  onPress(byId('challengeCompleteAllBtn'), () =>
    runChallengeCompleteAction('Complete Non-UVH Challenges', 'complete_challenges_all', {}, QUESTIONS.all),
  );
  onPress(byId('challengeCancelBtn'), cancelRun);
  onPress(byId('challengeStatusBtn'), () => refreshChallengeRunStatus());
}
