import type { ActionId, Payload } from '../../../bridges/game_contract';
import { delay } from '../../../shared/time';
import { state } from '../../state';
import { failureText, isChecked } from '../job_panel';
import { isCleaningUp, isIn, isRunning, UNFINISHED } from '../long_job';
import { startSaveReplay } from '../save_replay/save_replay';
import { type Operation, objectiveActive, replayActive } from './controls';
import { missionFacts, panel, replaySelection, report, say, tracks, update } from './panel';
import { runnableEntries, runScope } from './records';
import { refreshQuietly } from './refresh';

const { mission, objective, practice } = tracks;

/** An objective job that finishes by itself is looked at so often, so many milliseconds apart. */
const WATCHES = 20;
const WATCH_PAUSE = 250;

/** What the user reads when an action's outcome is unknown: what stands before the reason, and what after it. */
type Doubt = readonly [what: string, advice: string];

const CHECK_JOB = 'Check job status.';
const CHECK_OBJECTIVE = 'Check objective status.';
const UNCANCELLED: Doubt = ['Cancellation not confirmed', CHECK_JOB];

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
    reopen(
      panel.preview?.missions?.map(({ name }) => name),
      'Reopen result unconfirmed',
    ),
  missionRestartLastBtn: () => reopen([objective.job?.mission], 'Result unconfirmed').then(forgetObjective),
  missionResetAllBtn: () =>
    startMissions({ scope: 'all', mode: 'reset_completed', reset_completed: true }, [
      'Result unconfirmed',
      CHECK_JOB,
    ]).then(forgetObjective),
  missionResumeBtn: () => (objectiveActive(missionFacts()) ? continueObjective() : continueMissions()),
  missionRecoverBtn: () => recover('continue'),
  missionCloseBtn: () => recover('close'),
  missionCancelBtn: stop,
  missionObjectiveBtn: () =>
    startObjective(
      'mission_objective_complete',
      { preview_id: panel.objectivePreview?.preview_id, objective_token: missionFacts().objectiveToken },
      ['Objective result unconfirmed', CHECK_OBJECTIVE],
    ),
  missionReplayObjectiveBtn: () =>
    startObjective('mission_objective_replay', {}, [
      'Replay result unconfirmed',
      'Check last objective before trying another action.',
    ]),
  missionPracticeBtn: replay,
  missionPracticeStop: stopPractice,
  missionStatusBtn: () => showStatus('mission'),
  missionObjectiveStatusBtn: () => showStatus('objective'),
  missionPracticeStatus: () => showStatus('practice'),
};

async function attempt([what, advice]: Doubt, work: () => Promise<void>): Promise<void> {
  update();
  await work().catch((error) => say(`${what}: ${failureText(error)}. ${advice}`, 'warning'));
}

/**
 * Holds the panel while an action works on a job. Whatever came of it, what was read of the missions is out of date
 * then, and no button works without it.
 */
async function operate(kind: Operation, doubt: Doubt, work: () => Promise<void>): Promise<void> {
  panel.activeOperation = kind;
  tracks[kind].stopped = false;
  await attempt(doubt, work);
  panel.activeOperation = undefined;
  if (isRunning(tracks[kind].job)) update();
  else await refreshQuietly();
}

/** While an action works, its own replies alone tell where a job stands. */
async function showStatus(kind: Operation): Promise<void> {
  const reply = await tracks[kind].latest();
  if (!panel.activeOperation) tracks[kind].accept(reply);
  report(reply);
}

function startMissions(order: Payload, doubt: Doubt): Promise<void> {
  const payload = { ...order, ...target(), ...consent() };
  return operate('mission', doubt, async () => {
    if (await mission.start('mission_start', payload)) await mission.advance();
  });
}

function completeMissions(): Promise<void> {
  const { preview = {} } = panel;
  const missions = runnableEntries(preview).map(({ name }) => name);
  const reset_completed = isChecked('missionResetCompleted');
  return startMissions({ scope: runScope(preview), missions, reset_completed }, [
    'Result not confirmed',
    'Check job status before retrying.',
  ]);
}

function reopen(missions: unknown, what: string): Promise<void> {
  return startMissions({ scope: 'named', mode: 'reopen', missions, reset_completed: true }, [
    what,
    CHECK_JOB,
  ]);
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
    if (status.state === 'stopped') mission.take(await mission.send('resume'));
    await mission.advance();
  });
}

function recover(mode: 'continue' | 'close'): Promise<void> {
  if (objectiveActive(missionFacts()))
    return operate('objective', ['Objective recovery not confirmed', CHECK_OBJECTIVE], async () => {
      objective.take(await objective.send('recover', { mode, ...consent() }));
      if (mode === 'continue') await settleObjective();
    });
  return operate('mission', ['Recovery not confirmed', CHECK_JOB], async () => {
    const reply = await mission.send('recover', { mode, ...consent(), ...target() });
    if (reply.ok !== true) return report(reply);
    mission.take(reply);
    if (mode === 'continue') await mission.advance();
  });
}

function startObjective(action: ActionId, order: Payload, doubt: Doubt): Promise<void> {
  return operate('objective', doubt, async () => {
    if (await objective.start(action, { ...order, ...consent() })) await settleObjective();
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
  const order = {
    preview_id: facts.practicePreview?.preview_id,
    checkpoint: facts.startPoint?.index,
    ...consent(),
  };
  return operate(
    'practice',
    ['Replay setup result unconfirmed', 'Read status before repeating it.'],
    async () => {
      const status = await practice.status();
      if (isIn(status, UNFINISHED)) practice.take(status);
      else if (!(await practice.start('mission_practice_start', order))) return;
      await practice.advance();
    },
  );
}

async function stopPractice(): Promise<void> {
  practice.stopped = true;
  practice.take(await practice.send('cancel'));
}

async function stop(): Promise<void> {
  const facts = missionFacts();
  if (!objectiveActive(facts) && replayActive(facts)) return stopPractice();
  panel.cancelling = true;
  if (objectiveActive(facts)) await attempt(['Objective stop not confirmed', CHECK_OBJECTIVE], stopObjective);
  else if (facts.activeOperation) await attempt(UNCANCELLED, stopMissions);
  else await operate('mission', UNCANCELLED, stopMissions);
  panel.cancelling = false;
  update();
}

async function stopObjective(): Promise<void> {
  objective.stopped = true;
  let reply = await objective.send('cancel');
  if (!objective.isOwn(reply)) reply = await objective.status();
  if (!objective.isOwn(reply))
    throw new Error("This objective's stop could not be confirmed. Its recovery record is retained.");
  await objective.settled();
  objective.take(reply);
  if (!isCleaningUp(reply)) return;
  objective.stopped = false;
  await objective.advance();
}

/** A job that moved players goes on after its stop until they are back. */
async function stopMissions(): Promise<void> {
  const reply = await mission.send('cancel');
  if (!mission.isOwn(reply)) return report(reply);
  mission.take(reply);
  mission.stopped = !isRunning(reply);
  if (!isCleaningUp(reply)) return;
  await mission.settled();
  const status = await mission.status();
  if (!mission.isOwn(status)) throw new Error('Cleanup job identity changed');
  mission.take(status);
  if (isCleaningUp(status)) await operate('mission', UNCANCELLED, () => mission.advance());
}
