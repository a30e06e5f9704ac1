import { hostOffers } from '../../../bridges/desktop_contract';
import { byId, fieldText, make } from '../../../shared/dom/elements';
import { fillSelect } from '../../../shared/dom/select';
import { setText } from '../../../shared/dom/status_text';
import { untilWorkedOff } from '../../players/game_queue';
import { updateFullProgress } from '../full_progress/full_progress';
import { bridgeCall, isChecked, jobOutput, recordKind, setDisabled } from '../job_panel';
import { JobTrack } from '../long_job';
import { saveReplay } from '../save_replay/replay_status';
import { type ReplaySelection, saveMode, updateSaveReplay } from '../save_replay/save_replay';
import { controlTexts, disabledControls, isResetting, type MissionFacts } from './controls';
import { type MissionEntry, type MissionJob, splitCoverage, whyUnavailable } from './records';
import { jobReport } from './reports';

/** The three jobs of the Missions panel. */
export const tracks = {
  mission: new JobTrack<MissionJob>('mission', bridgeCall, report, untilWorkedOff),
  objective: new JobTrack<MissionJob>('mission_objective', bridgeCall, report, untilWorkedOff),
  practice: new JobTrack<MissionJob>('mission_practice', bridgeCall, report, untilWorkedOff),
};

/** What the panel has read from the game, and what it is at. */
export const panel: Pick<
  MissionFacts,
  'preview' | 'objectivePreview' | 'practicePreview' | 'outdated' | 'activeOperation' | 'refreshing'
> = { outdated: true };

/** The panel as it stands now. */
export function missionFacts(): MissionFacts {
  const chosenPoint = fieldText('missionPracticeSelect');
  return {
    ...panel,
    job: tracks.mission.job,
    objective: tracks.objective.job,
    practice: tracks.practice.job,
    scope: fieldText('missionScope'),
    consent: isChecked('missionSharedAck'),
    includeCompleted: isChecked('missionResetCompleted'),
    objectiveToken: byId<HTMLSelectElement>('missionObjectiveSelect').value,
    startPoint: panel.practicePreview?.choices?.find(({ index }) => String(index) === chosenPoint),
    inSave: saveMode(),
    saveWaits: saveReplay.pending > 0 || !hostOffers('saveReplay'),
    saveStatus: saveReplay.status,
  };
}

/** Where a replay would begin. */
export const replaySelection = ({ practicePreview, startPoint }: MissionFacts): ReplaySelection => ({
  mission: practicePreview?.mission,
  checkpoint: startPoint?.index,
});

/** Brings all controls of the panel in line with what can be done now. */
export function update(): void {
  const facts = missionFacts();
  setDisabled(disabledControls(facts));
  for (const [id, text] of Object.entries(controlTexts(facts))) setText(byId(id), text);
  byId('missionResetOption').hidden = !isResetting(facts);
  updateSaveReplay(replaySelection(facts));
  updateFullProgress();
}

export const { say, sayRead, forgetAction, act } = jobOutput('missionOutput');

/** Shows a job, or a refusal. */
export function report(record: MissionJob): void {
  showUnavailable(record.pending);
  say(jobReport(record), recordKind(record));
  update();
}

/** Lists those of the rows apart that the game is known to be unable to play. */
export function showUnavailable(rows: readonly MissionEntry[] | undefined): void {
  const { unavailable } = splitCoverage(rows);
  byId('missionUnavailable').hidden = !unavailable.length;
  setText(byId('missionUnavailableList'), unavailable.map(({ title }) => title).join('\n'));
}

/** Offers the starting points that the chosen method can reach, and says why the others can't be. */
export function renderPracticeChoices(wanted?: string): void {
  const points = (panel.practicePreview?.ok && panel.practicePreview.choices) || [];
  const why = (point: (typeof points)[number]) => whyUnavailable(point, saveMode());
  const choices = points
    .filter((point) => !why(point))
    .map(({ index, title, anchor }, at) => {
      const experimental = index > 0 || Boolean(anchor?.recorded);
      const label = `${at + 1}. ${title}${experimental ? ' — Experimental' : ''}`;
      return { value: String(index), label, experimental };
    });
  const none = {
    value: '',
    label: points.length ? 'No checkpoint locations available' : 'Choose one mission first',
  };
  const list = byId<HTMLSelectElement>('missionPracticeSelect');
  fillSelect(list, choices.length ? choices : [none], wanted);
  for (const [at, option] of [...list.options].entries())
    option.classList.toggle('mission-experimental', choices[at]?.experimental === true);
  const reasons = points
    .filter(why)
    .map((point) => make('li', { text: `${point.index + 1}. ${point.title}: ${why(point)}` }));
  byId('missionPracticeUnavailable').hidden = !reasons.length;
  setText(byId('missionPracticeUnavailableSummary'), `${reasons.length} unavailable starting points`);
  byId('missionPracticeUnavailableList').replaceChildren(...reasons);
}
