/*
 * Works out what the Missions panel allows and says, without touching the page or the game: the
 * functions derive their results from a MissionFacts snapshot passed in. Two functions give the
 * results, keyed by control id: disabledControls tells what is unusable and controlTexts supplies
 * the wording. Both rest on the same predicates, objectiveActive, replayActive, isResetting and
 * placementRecovery, so a change to one of these moves buttons and texts together. An open
 * coordinated objective takes precedence over a mission run, and an action under way overrides
 * what the last known replay job says.
 */
import { HALTED, isIn, isOpen, isRunning, UNFINISHED } from '../long_job';
import { type ReplayStatus, replayNeedsAttention, statusText } from '../save_replay/replay_status';
import {
  MAP_SCOPES,
  type MissionJob,
  type MissionPreview,
  type ObjectivePreview,
  onlyUnavailableLeft,
  type ReplayPreview,
  type ReplayStartPoint,
  runnableEntries,
  soleEntry,
  whyUnavailable,
} from './records';

/** The kinds of job that the Missions panel drives. */
export type Operation = 'mission' | 'objective' | 'practice';

/** All that decides what can be done in the Missions panel. */
export interface MissionFacts {
  job?: MissionJob;
  objective?: MissionJob;
  practice?: MissionJob;
  preview?: MissionPreview;
  objectivePreview?: ObjectivePreview;
  practicePreview?: ReplayPreview;
  /** The game may tell something else now than what was read. */
  outdated?: boolean;
  /** The kind of job that an action of the user is at work on; the panel is busy meanwhile. */
  activeOperation?: Operation;
  refreshing?: boolean;
  scope?: string;
  /**
   * Without it the start, recover and close buttons stay disabled; resuming and stopping don't ask
   * for it.
   */
  consent?: boolean;
  /**
   * Lets missionRunBtn work on a selection for which isResetting is true; otherwise it changes
   * nothing here.
   */
  includeCompleted?: boolean;
  /**
   * missionObjectiveBtn needs this as well as an objectivePreview that is ok.
   */
  objectiveToken?: string;
  startPoint?: ReplayStartPoint;
  /** Replays are set up in the save; `saveWaits` while the PC can't take a request for that. */
  inSave?: boolean;
  saveWaits?: boolean;
  /**
   * While active, this bars the start buttons even when `inSave` is off, whereas `saveWaits`
   * counts only with `inSave` on.
   */
  saveStatus?: ReplayStatus;
}

/** Whether an objective job holds the panel until it is finished or closed. */
export const objectiveActive = ({ objective }: MissionFacts) =>
  Boolean(objective?.coordinated) && isOpen(objective);

/** Whether the setup of a live replay holds the panel. */
export const replayActive = ({ activeOperation, practice }: MissionFacts) =>
  activeOperation ? activeOperation === 'practice' : isIn(practice, UNFINISHED);

/** Whether a run would take back what the host has completed. */
export const isResetting = ({ preview }: MissionFacts) =>
  runnableEntries(preview).some((entry) => entry.resets_host_completion);

/** The job halted while it was moving players, who may be unable to move now. */
const placementRecovery = ({ job }: MissionFacts) =>
  Boolean(job?.completion_context?.placement) && isIn(job, ['uncertain', 'stopped']);

/**
 * Tells whether Resume has something to go on with. A job in any state but stopped is judged by
 * isRunning alone; the phase matters for stopped jobs only.
 */
function canResume(job: MissionJob | undefined): boolean {
  if (!job || !isIn(job, ['stopped'])) return isRunning(job);
  const { phase, dynamic, operation_scope = 'missions' } = job;
  // A job stopped in `prepare` can go on only if it is dynamic. So { state: 'stopped', phase:
  // 'prepare' } gives false, while the same job with phase 'complete' passes this step.
  const midway = phase === 'accept' || phase === 'complete' || (Boolean(dynamic) && phase === 'prepare');
  // A job without an operation_scope counts as 'missions'. Resume is also withheld when
  // onlyUnavailableLeft says that the rest can't be worked on.
  return midway && operation_scope === 'missions' && !onlyUnavailableLeft(job);
}

/** The controls that choose what to work on. */
const CHOOSERS = [
  'missionDlcBtn',
  'missionPreviewBtn',
  'missionScope',
  'missionNames',
  'missionNameSearch',
  'missionStateFilter',
  'missionTypeFilter',
  'missionSort',
  'missionClearSelectionBtn',
  'missionObjectiveSelect',
];

/** Which controls can't be used now, by their ids. */
export function disabledControls(facts: MissionFacts): Record<string, unknown> {
  // The objective and mission variants return the same four ids (resume, recover, close, cancel),
  // so exactly one of them must be spread in. Values are truthy or falsy rather than strict
  // booleans, since an operation name or undefined may pass through.
  return {
    ...Object.fromEntries(CHOOSERS.map((id) => [id, facts.activeOperation])),
    ...disabledStarts(facts),
    ...(objectiveActive(facts) ? disabledForObjective(facts) : disabledForMission(facts)),
    ...disabledReplay(facts),
  };
}

/** One job at a time, and none without the user's consent. */
function disabledStarts(facts: MissionFacts) {
  const { preview, objective, refreshing, scope } = facts;
  // A job of any of the three kinds holds the start buttons, which keeps a second one from being
  // started beside it.
  const held = facts.activeOperation || objectiveActive(facts) || replayActive(facts) || isRunning(facts.job);
  const barred = held || facts.saveStatus?.active || !facts.consent;
  const count = runnableEntries(preview).length;
  // A missing max_batch counts as 0, so nothing is eligible until a preview supplies a limit. With
  // max_batch 5, a count of 1 to 5 can run, but 0 or 6 can't.
  const eligible = count > 0 && count <= (preview?.max_batch ?? 0);
  // Reopening needs a sole entry. With none, the state becomes '', which isn't in the list, and
  // the button stays disabled.
  const played = ['completed', 'active', 'accepted'].includes(soleEntry(preview)?.state ?? '');
  return {
    missionRunBtn: barred || refreshing || !eligible || (isResetting(facts) && !facts.includeCompleted),
    missionReopenBtn: barred || refreshing || !played || !(scope === 'named' || scope === 'current'),
    missionObjectiveBtn: barred || refreshing || !facts.objectivePreview?.ok || !facts.objectiveToken,
    missionRestartLastBtn: barred || !objective?.restart_supported,
    missionReplayObjectiveBtn: barred || !objective?.replay_supported,
    missionResetAllBtn: barred,
  };
}

/**
 * Stop ignores `busy` on purpose of use: it has to work while an action is under way. An
 * interrupted objective can be closed, given consent, but not recovered or stopped.
 */
function disabledForObjective({ objective, activeOperation: busy, consent }: MissionFacts) {
  const interrupted = isIn(objective, ['interrupted']);
  return {
    missionResumeBtn: busy || !isRunning(objective),
    missionRecoverBtn: busy || interrupted || !consent,
    missionCloseBtn: busy || !consent,
    missionCancelBtn: interrupted,
  };
}

function disabledForMission(facts: MissionFacts) {
  const { job, activeOperation: busy, consent } = facts;
  // Closing and recovering share this condition; an interrupted job passes for closing only. A job
  // already closed gets neither.
  const recoverable = !busy && consent && isIn(job, HALTED) && !job?.closed;
  // Decides whether Stop has a target when no action is under way. Halted player placement counts
  // too, because Stop then serves to restore movement, as stopText says.
  const isHeld = replayActive(facts)
    ? isIn(facts.practice, UNFINISHED)
    : isRunning(job) || placementRecovery(facts);
  // While busy, Stop is enabled whatever the jobs say, so an action can be stopped before its job
  // exists.
  return {
    missionResumeBtn: busy || !canResume(job),
    missionRecoverBtn: !recoverable || isIn(job, ['interrupted']),
    missionCloseBtn: !recoverable,
    missionCancelBtn: !busy && !isHeld,
  };
}

function disabledReplay(facts: MissionFacts) {
  const { practice, practicePreview, startPoint, inSave = false } = facts;
  const saveBusy = inSave && (facts.saveWaits || facts.saveStatus?.active);
  const waits = facts.activeOperation || facts.refreshing || saveBusy;
  // A running mission blocks a replay unless the replay itself is what holds the panel.
  const otherJob = objectiveActive(facts) || (isRunning(facts.job) && !replayActive(facts));
  // A live setup that is already running can continue without a start point. Otherwise a point
  // must be chosen for which whyUnavailable gives no reason; a save-backed replay can't skip that.
  const ready = (!inSave && isRunning(practice)) || (startPoint && !whyUnavailable(startPoint, inSave));
  // missionPracticeStop leaves out `waits`, so an unfinished setup can be stopped while other work
  // goes on.
  return {
    missionPracticeBtn: waits || otherJob || !facts.consent || !ready,
    missionPracticeStop: !isIn(practice, UNFINISHED),
    missionPracticeSelect:
      waits || !practicePreview?.choices?.some((point) => !whyUnavailable(point, inSave)),
  };
}

/** What the controls say now, by their ids. */
export function controlTexts(facts: MissionFacts): Record<string, string> {
  return {
    missionRunBtn: runText(facts),
    missionCancelBtn: stopText(facts),
    missionPracticeBtn: replayText(facts),
    missionPracticeNote: facts.inSave ? saveReplayNote(facts) : liveReplayNote(facts),
    missionActionHint: hint(facts),
  };
}

function runText({ scope = '' }: MissionFacts): string {
  if (MAP_SCOPES.includes(scope)) return 'Apply map / travel changes';
  if (scope === 'bounty') return 'Complete bounty';
  return scope === 'challenge_credit' ? 'Repair mission credit' : 'Complete missions';
}

/**
 * With no action under way, this order matches the one in which stopCurrent picks its job, so the
 * label names what gets stopped. Keep the two in step.
 */
function stopText(facts: MissionFacts): string {
  if (objectiveActive(facts)) return 'Stop objective setup';
  if (replayActive(facts)) return 'Stop replay setup';
  return placementRecovery(facts) ? 'Restore player movement' : 'Stop run';
}

function replayText({ inSave, practice, startPoint }: MissionFacts): string {
  if (inSave) return 'Start save-backed replay';
  if (isRunning(practice)) return 'Continue replay setup';
  return startPoint?.beginning ? 'Replay mission' : 'Replay from selected objective';
}

/**
 * The chosen point wins over `refreshing`, so its note stays during a reread. An empty message
 * from a failed preview falls through to the general advice.
 */
function liveReplayNote({ startPoint, refreshing, practicePreview }: MissionFacts): string {
  if (startPoint) return startPointNote(startPoint);
  if (refreshing) return 'Reading checkpoint locations…';
  if (practicePreview?.ok)
    return 'No starting point is ready. Open unavailable starting points below for the reason.';
  return practicePreview?.message || 'Choose one mission to see its available starting points.';
}

/**
 * The recorded case comes first, because a point may have both a recorded anchor and `beginning`,
 * and the two notes differ.
 */
function startPointNote({ anchor, beginning }: ReplayStartPoint): string {
  if (anchor?.recorded)
    return `Recorded beginning: ${anchor.map}. Resets progress and reloads the area. Replay gameplay is still experimental; placement requires a loaded, walkable surface.`;
  // A beginning without a recorded anchor ends here, before the note for a plain anchor can claim
  // it.
  if (beginning)
    return 'Restart this mission at its normal opening. The whole lobby travels together; character rewards are retained.';
  if (anchor)
    return `Start: ${anchor.map}, where ${anchor.objective?.replaceAll('_', ' ')} finishes. Moves everyone together.`;
  return 'Replay activates this objective and prepares its mission area. Follow the mission waypoint when no precise jump location is available.';
}

/**
 * A setup that needs attention outranks the chosen point, since it has to be released before
 * another can start.
 */
function saveReplayNote({ saveStatus, startPoint, practicePreview }: MissionFacts): string {
  if (saveStatus && replayNeedsAttention(saveStatus))
    return `${statusText(saveStatus)} Use Stop setup below to release this run before starting another. Your backup is retained.`;
  if (startPoint)
    return 'Solo lobby only; visitors must leave before replay. Requires a second existing character. Reloads the selected mission and map, then uses its starting waypoint or native spawn station. Generated encounters remain experimental.';
  return practicePreview?.mission
    ? 'This starting point has no resolved native map/station or requires DLC access. You can also save a mission-state bookmark while playing a readable mission.'
    : 'Choose one mission above, then its beginning or a main objective. Replay requires a solo lobby and a second existing character.';
}

/**
 * The first match wins, so the order runs from passing states to lasting obstacles and ends with
 * general help.
 */
function hint(facts: MissionFacts): string {
  if (facts.refreshing) return 'Reading current mission progress…';
  if (facts.activeOperation) return 'Run in progress. You can stop remaining work below.';
  // Consent is required here because missionCloseBtn, which the text points to, is disabled
  // without it.
  if (facts.consent && objectiveActive(facts) && isIn(facts.objective, HALTED))
    return 'The stopped objective holds all missions. “Close stopped run” below lets go of them.';
  if (!facts.preview?.ok) return 'Choose a mission to see available actions.';
  if (!facts.consent) return 'Check Allow changes to shared lobby progress to enable actions.';
  // The same condition disables missionRunBtn in disabledStarts, so this explains the greyed
  // button.
  if (isResetting(facts) && !facts.includeCompleted)
    return 'This selection includes completed missions. Reopen one to play it again, or enable Include completed missions to complete them for guests.';
  return 'Complete objective advances only the selected step. Complete mission finishes it. Reopen makes it playable again.';
}
