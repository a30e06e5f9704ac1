import type { ActionId, Payload } from '../../../bridges/game_contract';
import { byId } from '../../../shared/dom/elements';
import { delay } from '../../../shared/time';
import { state } from '../../state';
import { type Doubt, isChecked } from '../job_panel';
import { isIn, isRunning, UNFINISHED } from '../long_job';
import { startSaveReplay } from '../save_replay/save_replay';
import { isResetting, type Operation, objectiveActive, replayActive } from './controls';
import { missionsNow, objectiveNow } from './meant_work';
import { act, missionFacts, panel, replaySelection, report, say, tracks, update } from './panel';
import { runnableEntries, runScope } from './records';
import { refreshQuietly } from './refresh';

const { mission, objective, practice } = tracks;

/** An objective job that finishes by itself is looked at so often, so many milliseconds apart. */
const WATCHES = 20;
const WATCH_PAUSE = 250;

const CHECK_JOB = 'Check job status.';
const CHECK_OBJECTIVE = 'Check objective status.';

const consent = () => ({ acknowledge_shared_progress: isChecked('missionSharedAck') });

/** Who accepts the missions. */
const target = () =>
  state.selectedTarget
    ? { target_scope: 'selected', target_player: state.selectedTarget }
    : { target_scope: 'local' };

/** The work of each button that starts, drives or ends a job. */
export const JOB_BUTTONS: Record<string, () => Promise<unknown>> = {
  missionRunBtn: completeMissions,
  missionReopenBtn: () =>
    reopen(async () => (await missionsNow())?.missions?.map(({ name }) => name), 'Reopen result unconfirmed'),
  missionRestartLastBtn: () =>
    reopen(async () => [objective.job?.mission], 'Result unconfirmed').then(forgetObjective),
  missionResetAllBtn: () =>
    startMissions(
      async () => ({ scope: 'all', mode: 'reset_completed', reset_completed: true }),
      ['Result unconfirmed', CHECK_JOB],
    ).then(forgetObjective),
  missionResumeBtn: () => (objectiveActive(missionFacts()) ? continueObjective() : continueMissions()),
  missionRecoverBtn: () => recover('continue'),
  missionCloseBtn: () => recover('close'),
  missionCancelBtn: stopCurrent,
  missionObjectiveBtn: () =>
    startObjective('mission_objective_complete', objectiveNow, [
      'Objective result unconfirmed',
      CHECK_OBJECTIVE,
    ]),
  missionReplayObjectiveBtn: () =>
    startObjective('mission_objective_replay', async () => ({}), [
      'Replay result unconfirmed',
      'Check last objective before trying another action.',
    ]),
  missionPracticeBtn: replay,
  missionPracticeStop: () => stop('practice'),
  missionStatusBtn: () => showStatus('mission'),
  missionObjectiveStatusBtn: () => showStatus('objective'),
  missionPracticeStatus: () => showStatus('practice'),
};

/** What the actions that are at work are about: a run, and the stop that ends it or another job. */
const atWork: Operation[] = [];

/**
 * Holds the panel while an action works on a job. Whatever came of it, what was read of the missions is out of date
 * then, and no button works without it.
 */
async function operate(kind: Operation, doubt: Doubt, work: () => Promise<void>): Promise<void> {
  atWork.push(kind);
  panel.activeOperation = kind;
  tracks[kind].stopped = false;
  update();
  await act(work, doubt);
  atWork.splice(atWork.indexOf(kind), 1);
  panel.activeOperation = atWork.at(-1);
  if (panel.activeOperation) return;
  if (isRunning(tracks[kind].job)) update();
  else await refreshQuietly();
}

/** While an action works, its own replies alone tell where a job stands. */
async function showStatus(kind: Operation): Promise<void> {
  const reply = await tracks[kind].latest();
  if (!panel.activeOperation) tracks[kind].accept(reply);
  report(reply);
}

/** Starts a run over missions. What it is to do may have to be read first; nothing starts without that. */
function startMissions(order: () => Promise<Payload | undefined>, doubt: Doubt): Promise<void> {
  const common = { ...target(), ...consent() };
  return operate('mission', doubt, async () => {
    if (await mission.start('mission_start', order, common)) await mission.advance();
  });
}

function completeMissions(): Promise<void> {
  // The box is in sight only where it applies. Ticked for other missions, it is not meant for these.
  const again = isChecked('missionResetCompleted') && isResetting(panel);
  const order = async () => {
    const preview = await missionsNow();
    return (
      preview && {
        scope: runScope(preview),
        missions: runnableEntries(preview).map(({ name }) => name),
        reset_completed: again && isResetting({ preview }),
      }
    );
  };
  return startMissions(order, ['Result not confirmed', 'Check job status before retrying.']);
}

function reopen(named: () => Promise<readonly unknown[] | undefined>, what: string): Promise<void> {
  const order = async () => {
    const missions = await named();
    return missions && { scope: 'named', mode: 'reopen', missions, reset_completed: true };
  };
  return startMissions(order, [what, CHECK_JOB]);
}

function forgetObjective(): void {
  objective.job = undefined;
  update();
}

function continueMissions(): Promise<void> {
  return operate('mission', ['Result not confirmed', CHECK_JOB], async () => {
    const status = await mission.status();
    if (!mission.isOwn(status))
      return say('Could not recover this batch status; try again when connected.', 'warning');
    mission.take(status);
    if (status.state === 'stopped' && !mission.stopped) mission.take(await mission.send('resume'));
    await mission.advance();
  });
}

function recover(mode: 'continue' | 'close'): Promise<void> {
  if (objectiveActive(missionFacts()))
    return operate('objective', ['Objective recovery not confirmed', CHECK_OBJECTIVE], async () => {
      objective.take(await objective.send('recover', { mode, ...consent() }));
      if (mode === 'continue') await settleObjective();
    });
  const order = { mode, ...consent(), ...target() };
  return operate('mission', ['Recovery not confirmed', CHECK_JOB], async () => {
    const reply = await mission.send('recover', order);
    if (reply.ok !== true) return report(reply);
    mission.take(reply);
    if (mode === 'continue') await mission.advance();
  });
}

function startObjective(
  action: ActionId,
  order: () => Promise<Payload | undefined>,
  doubt: Doubt,
): Promise<void> {
  const agreed = consent();
  return operate('objective', doubt, async () => {
    if (await objective.start(action, order, agreed)) await settleObjective();
  });
}

function continueObjective(): Promise<void> {
  return operate('objective', ['Objective result unconfirmed', CHECK_OBJECTIVE], async () => {
    const status = await objective.status();
    objective.take(status);
    if (objective.isOwn(status)) await settleObjective();
  });
}

/** Sees the objective job to its end. */
async function settleObjective(): Promise<void> {
  if (objective.job?.coordinated) return objective.advance();
  for (let read = 0; read < WATCHES && isIn(objective.job, ['running', 'uncertain']); read++) {
    await delay(WATCH_PAUSE);
    const status = await objective.status();
    if (!objective.isOwn(status)) return report(status);
    objective.take(status);
  }
}

function replay(): Promise<void> {
  const facts = missionFacts();
  if (facts.inSave) return startSaveReplay(replaySelection(facts));
  const chosen = { preview_id: facts.practicePreview?.preview_id, checkpoint: facts.startPoint?.index };
  const agreed = consent();
  const order = async () => {
    const status = await practice.status();
    if (!isIn(status, UNFINISHED)) return chosen;
    // The game holds a setup, which goes on.
    practice.take(status);
    return undefined;
  };
  return operate(
    'practice',
    ['Replay setup result unconfirmed', 'Read status before repeating it.'],
    async () => {
      await practice.start('mission_practice_start', order, agreed);
      await practice.advance();
    },
  );
}

/** What a stop means just now, when it isn't confirmed. */
const UNSTOPPED: Record<Operation, Doubt> = {
  mission: ['Cancellation not confirmed', CHECK_JOB],
  objective: ['Objective stop not confirmed', CHECK_OBJECTIVE],
  practice: ['Replay stop not confirmed', 'Check replay status.'],
};

async function stop(kind: Operation): Promise<void> {
  await operate(kind, UNSTOPPED[kind], () => tracks[kind].stop());
  // The button that lets go of the missions lies in there.
  if (objectiveActive(missionFacts())) byId('missionCloseBtn').closest('details')!.open = true;
}

function stopCurrent(): Promise<void> {
  const facts = missionFacts();
  if (facts.activeOperation) return stop(facts.activeOperation);
  if (objectiveActive(facts)) return stop('objective');
  return stop(replayActive(facts) ? 'practice' : 'mission');
}
