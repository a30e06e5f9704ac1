import { all, byId, make } from '../../../../../shared/dom/elements';
import { onPress } from '../../../../../shared/dom/press';
import { changeSave, type SaveEdit } from '../../presets/save_document';
import * as bulk from '../bulk';
import { changeSaveWithTemplates } from '../complete_missions';
import type { MissionSources } from '../merges';
import { gameMissions } from '../templates';
import { confirmForOpenSave, showMissionStatus } from './mission_edits';

const ZONES = Object.entries({
  grasslands: 'Grasslands',
  mountains: 'Mountains',
  shatteredlands: 'Shatteredlands',
  city: 'City',
  elpis: 'Elpis',
  providence: 'Providence',
  bp5: 'Bounty Pack 5',
});

/** The presets' status line may be out of sight, so the outcome is told here too. Refusals are notifications. */
async function runAndTell(
  run: (observed: (edit: SaveEdit) => SaveEdit) => boolean | Promise<boolean | undefined>,
) {
  let success: string | undefined;
  let isSilent = false;
  const isDone = await run((edit) => (save) => {
    const outcome = edit(save);
    if (outcome.ok) success = outcome.successMessage;
    isSilent = !outcome.ok && !outcome.message;
    return outcome;
  });
  showMissionStatus(isDone ? (success ?? '') : isSilent ? 'The save holds no such mission sets.' : '', 5000);
}

function bulkButton(text: string, question: string, danger: boolean, run: Parameters<typeof runAndTell>[0]) {
  const button = make('button', { type: 'button', text, class: danger ? 'danger' : '' });
  onPress(button, async () => {
    if (await confirmForOpenSave(question, text, danger)) await runAndTell(run);
  });
  return button;
}

const completing = (text: string, question: string, editWith: (sources: MissionSources) => SaveEdit) =>
  bulkButton(text, question, false, (observed) =>
    changeSaveWithTemplates((sources) => observed(editWith(sources))),
  );

const resetting = (text: string, question: string, edit: () => SaveEdit) =>
  bulkButton(text, question, true, (observed) => changeSave(observed(edit()), '⚠️ YAML required.'));

/** As with the presets, none starts while something else works on the save: a late completion would undo a reset. */
export function lockBulkMissionButtons(isBusy: boolean): void {
  for (const button of all<HTMLButtonElement>('[id^="mission-bulk-"] button')) button.disabled = isBusy;
}

/** Fills the box "Bulk mission actions". */
export function wireBulkMissionButtons(): void {
  const completeAll = completing(
    'Complete all missions',
    'Complete ALL missions? This merges full template mission trees into your save, stages epilogue, and updates story globals. Use a backup if unsure.',
    bulk.completeAllMissions,
  );
  completeAll.classList.add('mission-complete-all');
  byId('mission-bulk-all').append(
    completeAll,
    resetting(
      'Reset all missions',
      'Reset ALL missions? This clears every entry under missions.local_sets. Story and mission progress will be gone until you restore a backup or re-merge templates.',
      () => bulk.resetAllMissions,
    ),
    completing(
      'Skip / complete Main',
      'Complete / skip main story? This merges missionset_main_* from templates, stages epilogue, and sets story completion values.',
      bulk.completeAllStoryMissions,
    ),
    completing(
      'Skip / complete DLC',
      'Complete / skip all DLC mission sets from templates, including Providence and Bounty Pack 5?',
      bulk.completeDlcMissionsBulk,
    ),
    completing(
      'Skip / complete Side',
      'Complete / skip all side mission sets (missionset_side_*) from templates?',
      bulk.completeSideMissionsBulk,
    ),
  );
  byId('mission-bulk-areas').append(...ZONES.map(completeZoneButton));
  byId('mission-bulk-resets').append(
    resetting(
      'Reset DLC',
      'Remove all DLC mission sets from this save, including Cowbell, Providence, and Bounty Pack 5?',
      () => bulk.resetDlcMissionsBulk(gameMissions()),
    ),
    resetting(
      'Reset Side',
      'Remove all side mission sets (missionset_side_*) from this save?',
      () => bulk.resetSideMissionsBulk,
    ),
    ...ZONES.map(resetZoneButton),
  );
}

const completeZoneButton = ([zone, name]: [string, string]) =>
  completing(
    `Complete ${name}`,
    `Complete / skip missions for zone "${zone}"? DLC zones include their main, side, micro, and activity mission sets.`,
    (sources) => bulk.completeZoneMissionsBulk(sources, zone),
  );

const PROLOGUE_GOES = '\n⚠ This also removes the prologue in the prison.';

const resetZoneButton = ([zone, name]: [string, string]) =>
  resetting(
    `Reset ${name}`,
    `Remove mission sets matching zone "${zone}" from this save? DLC zones include main, side, micro, and activity sets.` +
      (zone === 'city' ? PROLOGUE_GOES : ''),
    () => bulk.resetZoneMissionsBulk(gameMissions(), zone),
  );
