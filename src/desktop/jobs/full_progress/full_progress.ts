import { confirmAction } from '../../../shared/dom/dialogs';
import { byId } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { errorText } from '../../../shared/text';
import { untilWorkedOff } from '../../players/game_queue';
import {
  askGame,
  bindButtons,
  bridgeCall,
  type Doubt,
  isChecked,
  jobOutput,
  recordKind,
  setDisabled,
} from '../job_panel';
import { GONE, HALTED, isIn, isOpen, JobTrack, UNFINISHED } from '../long_job';
import { replayLocked } from '../save_replay/replay_status';
import { disabledButtons, type FullProgressRecord, fullProgressReport } from './full_progress_model';

const CONSENT = { acknowledge_shared_progress: true };
const MENDABLE = ['stopped', 'uncertain'];

const run = new JobTrack<FullProgressRecord>('full_progress', bridgeCall, report, untilWorkedOff);
const { say, act } = jobOutput('fullProgressOutput');
let preview: FullProgressRecord | undefined;
/** How many actions are at work: a run, and the stop that ends it. */
let busy = 0;

/** Binds the "Full game" view. */
export function wireFullProgress(): void {
  byId('fullProgressPanel').addEventListener('change', updateFullProgress);
  bindButtons(
    {
      fullProgressPreview: checkLobby,
      fullProgressStart: () => whileBusy(start, ['Result unknown', 'Check status before retrying.']),
      fullProgressContinue: () =>
        whileBusy(continueRun, ['Result unknown', 'Check status before continuing.']),
      fullProgressStop: () => whileBusy(() => run.stop(), ['Stop not confirmed', 'Check status.']),
      fullProgressStatus: async () => showReply(await run.latest()),
      fullProgressClose: close,
    },
    (error) => report({ message: errorText(error) }),
  );
  updateFullProgress();
}

/** Shows a run that the game holds from before the page was opened. Rejects when the game does not tell. */
export async function findFullProgressRun(): Promise<void> {
  const status = await run.status(() => {});
  if (!busy && !run.job && run.accept(status) && run.job) report(status);
}

/** Enables what can be done now. */
export function updateFullProgress(): void {
  const [consent, replace] = [isChecked('fullProgressAck'), isChecked('fullProgressReplaceWork')];
  const locked = replayLocked();
  setDisabled(disabledButtons({ job: run.job, preview, busy: busy > 0, consent, replace, locked }));
  setText(byId('fullProgressContinue'), isIn(run.job, MENDABLE) ? 'Repair and continue' : 'Continue run');
}

function report(record: FullProgressRecord): void {
  say(fullProgressReport(record), recordKind(record));
  updateFullProgress();
}

/** While a run is stepped, its own replies alone tell where it stands. */
function showReply(reply: FullProgressRecord): void {
  if (busy) report(reply);
  else run.take(reply);
}

async function checkLobby(): Promise<FullProgressRecord> {
  preview = undefined;
  updateFullProgress();
  preview = await askGame<FullProgressRecord>('full_progress_preview', {}, (message) =>
    report({ ok: true, message }),
  );
  report(preview);
  return preview;
}

async function whileBusy(work: () => Promise<void>, doubt: Doubt): Promise<void> {
  busy++;
  run.stopped = false;
  updateFullProgress();
  await act(work, doubt);
  busy--;
  // Players may have come or gone: each run begins with a fresh look at the lobby.
  preview = undefined;
  updateFullProgress();
}

async function start(): Promise<void> {
  const shown = preview?.players ?? [];
  const replace = isChecked('fullProgressReplaceWork');
  const order = async () => {
    const refusal = (replace && isIn(run.job, HALTED) && (await closeHalted())) || (await lobbyRefusal());
    if (refusal) report({ ...refusal, ok: false });
    return !refusal && (await isMeantForAll(shown)) ? { replace_other_progress: replace } : undefined;
  };
  if (await run.start('full_progress_start', order, CONSENT)) await run.advance();
}

/** Checks the lobby anew, and answers why no run may start in it. */
async function lobbyRefusal(): Promise<FullProgressRecord | undefined> {
  const lobby = await checkLobby();
  if (lobby.ok && lobby.allowed) return undefined;
  return { ...lobby, message: lobby.reason || 'Lobby verification failed. No new run was started.' };
}

/** A run can't be taken back. Whoever has joined since the user saw the lobby gets it only when he agrees. */
async function isMeantForAll(shown: readonly string[]): Promise<boolean> {
  const joined = (preview?.players ?? []).filter((player) => !shown.includes(player));
  if (!joined.length) return true;
  const message = `New in the lobby: ${joined.join(', ')}. Run the full game for them too?`;
  return confirmAction({ message, action: 'Go on' });
}

/** Closes the halted run, unless the new one was called off. Answers the first thing that the game did not confirm. */
async function closeHalted(): Promise<FullProgressRecord | undefined> {
  const before = await run.status();
  if (before.state === GONE || run.stopped) return undefined;
  if (!(run.isOwn(before) && run.accept(before) && isIn(before, HALTED)))
    return {
      ...before,
      message: 'The previous run could not be verified as stopped. No new run was started.',
    };
  const closed = await run.send('close', CONSENT);
  if (closed.ok !== true)
    return {
      ...closed,
      message: closed.message || 'The previous run could not be safely closed. No new run was started.',
    };
  const after = await run.status();
  if (!run.accept(after) || isOpen(run.job))
    return { ...after, message: 'The previous run has not been confirmed closed. No new run was started.' };
  return undefined;
}

async function continueRun(): Promise<void> {
  const status = await run.status();
  if (!run.isOwn(status))
    return report({
      message:
        "Waiting for this run's verified status. Progress is retained; try Continue run when connected.",
    });
  run.take(status);
  if (!isIn(status, UNFINISHED)) return;
  if (isIn(status, MENDABLE) && !run.stopped) {
    const resumed = await run.send('resume', CONSENT);
    if (resumed.ok !== true) return report(resumed);
    run.take(resumed);
  }
  await run.advance();
}

async function close(): Promise<void> {
  const reply = await run.send('close', { acknowledge_shared_progress: isChecked('fullProgressAck') });
  if (run.accept(reply)) preview = undefined;
  report(reply);
}
