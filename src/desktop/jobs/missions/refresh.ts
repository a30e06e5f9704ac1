import type { ActionId, Payload } from '../../../bridges/game_contract';
import { byId, fieldText } from '../../../shared/dom/elements';
import { fillSelect } from '../../../shared/dom/select';
import { setText } from '../../../shared/dom/status_text';
import { errorText } from '../../../shared/text';
import { findFullProgressRun } from '../full_progress/full_progress';
import { askGame, recordKind } from '../job_panel';
import { GONE, isIn } from '../long_job';
import { selectedNames, showCatalogue } from './name_list';
import {
  forgetAction,
  panel,
  renderPracticeChoices,
  sayRead,
  showUnavailable,
  tracks,
  update,
} from './panel';
import {
  type MissionJob,
  type MissionPreview,
  type ObjectivePreview,
  type ReplayPreview,
  soleEntry,
} from './records';
import { jobReport, previewList, previewSummary } from './reports';

/** Ends a refresh that a newer one has overtaken. */
class Overtaken extends Error {}

/** Reads something for one refresh. */
type Read = <Reply>(action: ActionId, payload: Payload) => Promise<Reply>;

const OBJECTIVE_NOTE = 'Active objectives appear automatically. The final objective can finish its mission.';

let version = 0;

/** What the user chose last in the two lists that a reading empties, and of which mission. */
const chosen = { objective: { of: '', value: '' }, point: { of: '', value: '' } };

/** Notes the choices before the lists are emptied. After a reading that has failed they are still empty. */
function noteChoices(): void {
  const [objective, point] = ['missionObjectiveSelect', 'missionPracticeSelect'].map(fieldText);
  if (objective) chosen.objective = { of: soleEntry(panel.preview)?.name ?? '', value: objective };
  if (point) chosen.point = { of: panel.practicePreview?.mission ?? '', value: point };
}

const showList = (text: string) => setText(byId('missionPreviewList'), text);

/** Reads where the three jobs stand, and answers whether one has changed its state. Rejects when nobody tells. */
export async function syncStatuses(): Promise<boolean> {
  const all = Object.values(tracks);
  const states = () => all.map(({ job }) => `${job?.id}:${job?.state}`).join();
  const held = all.map(({ job }) => job);
  const replies = await Promise.all(
    all.map((track) => track.status(({ message = '' }) => sayRead(message, 'warning'))),
  );
  // An action of the user knows better, also one that is over already.
  if (panel.activeOperation || all.some(({ job }, at) => job !== held[at])) return false;
  const before = states();
  for (const [at, track] of all.entries()) track.accept(replies[at]!);
  update();
  return states() !== before;
}

/** Reads anew what the chosen missions allow, for a user who wants to see that. */
export function refresh(): Promise<void> {
  forgetAction();
  return refreshQuietly();
}

/**
 * Reads the missions anew, though nobody has asked for it: what came of the last action stays in the output. Only the
 * newest refresh touches the panel.
 */
export async function refreshQuietly(): Promise<void> {
  const own = ++version;
  const isNewest = () => own === version;
  const newest = async <Reply>(work: Promise<Reply>) => {
    const reply = await work;
    if (!isNewest()) throw new Overtaken();
    return reply;
  };
  noteChoices();
  Object.assign(panel, {
    refreshing: true,
    outdated: false,
    preview: undefined,
    objectivePreview: undefined,
    practicePreview: undefined,
  });
  listObjectives();
  setText(byId('missionObjectiveNote'), OBJECTIVE_NOTE);
  renderPracticeChoices();
  update();
  try {
    await newest(Promise.all([syncStatuses(), findFullProgressRun()]));
    const wait = (message: string) => sayRead(message, 'warning');
    await readPreviews((action, payload) => newest(askGame(action, payload, wait, isNewest)));
    const { of, value } = chosen.point;
    renderPracticeChoices(panel.practicePreview?.mission === of ? value : '');
    const lost = Object.values(tracks).find(({ job }) => isIn(job, [GONE]));
    if (lost?.job) tell(lost.job);
  } catch (error) {
    if (!isNewest()) return;
    sayRead(`Could not connect to the mission action: ${errorText(error)}`, 'bad');
    panel.outdated = true;
  }
  panel.refreshing = false;
  update();
}

/** What the user has chosen to work on. */
export const chosenWork = () => ({ scope: fieldText('missionScope'), missions: selectedNames() });

/** The same for the questions about one mission, which take names only with the scope that needs them. */
export function chosenMission(): Payload {
  const { scope, missions } = chosenWork();
  return scope === 'named' ? { scope, missions } : { scope };
}

async function readPreviews(read: Read): Promise<void> {
  const scope = fieldText('missionScope');
  const named = scope === 'named';
  if (named && !(await readCatalogue(read))) return;
  const preview = await read<MissionPreview>('mission_preview', chosenWork());
  if (!preview.ok) return showRefusal(preview);
  panel.preview = preview;
  showUnavailable(preview.missions);
  showList(previewList(preview));
  sayRead(previewSummary(preview));
  const mission = soleEntry(preview);
  if (mission?.state === 'active' && ['named', 'current', 'bounty'].includes(scope))
    showObjectives(await read('mission_objective_preview', chosenMission()));
  if (mission && (named || scope === 'current'))
    panel.practicePreview = await read<ReplayPreview>('mission_practice_preview', chosenMission());
}

/** Lists all missions to choose from, and answers whether some are chosen. */
async function readCatalogue(read: Read): Promise<boolean> {
  const catalogue = await read<MissionPreview>('mission_preview', { scope: 'all' });
  if (!catalogue.ok) {
    showRefusal(catalogue);
    return false;
  }
  showCatalogue(catalogue.missions ?? []);
  if (selectedNames().length) return true;
  sayRead('Choose missions. Available actions update automatically.');
  showList('No missions selected.');
  return false;
}

const tell = (record: MissionJob) => sayRead(jobReport(record), recordKind(record));

function showRefusal(reply: MissionPreview): void {
  showList(reply.message || 'Mission preview unavailable.');
  showUnavailable([]);
  tell(reply);
}

function showObjectives(preview: ObjectivePreview): void {
  panel.objectivePreview = preview;
  listObjectives();
  setText(byId('missionObjectiveNote'), preview.message || 'No active objective found.');
}

/** Offers the objectives that were read, and selects the one that was chosen if it is still open. */
function listObjectives(): void {
  const { ok, objectives = [] } = panel.objectivePreview ?? {};
  const { of, value } = chosen.objective;
  const choices = objectives.map(({ token, title }) => ({ value: token, label: title, data: true }));
  const wanted = soleEntry(panel.preview)?.name === of ? value : '';
  fillSelect(byId('missionObjectiveSelect'), ok ? choices : [], wanted);
}
