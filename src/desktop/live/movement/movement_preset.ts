import { callHost, type HostReply } from '../../../bridges/desktop_contract';
import { byId } from '../../../shared/dom/elements';
import { setLine } from '../../../shared/dom/status_text';
import { isUnknown } from '../../../shared/outcome';
import { latestResult, withdrawResult } from '../../shell/activity';
import { actionSucceeded, outcomeOf, resultMessage } from '../../shell/replies';
import { state } from '../../state';
import { keepPreset, presetOf } from '../kept_preset';
import { runMovementAction } from './movement';
import { applyMovementPresetToControls, movementFields, readMovementForm } from './movement_form';
import { movementPreset, presetPayload } from './movement_model';

const withContent = <Reply extends HostReply<'loadMovementSettings' | 'saveMovementSettings'>>(
  reply: Reply,
) => {
  const { preset, autoApplyOnStart } = (!isUnknown(reply) && reply.data) || {};
  return [reply, { preset: presetOf(preset), atStart: autoApplyOnStart === true }] as const;
};

const kept = keepPreset({
  ids: {
    line: 'movementSavedSummary',
    save: 'movementSavePresetBtn',
    load: 'movementLoadSavedBtn',
    atStart: 'movementAutoApplySaved',
  },
  texts: {
    unavailable: 'Movement preset storage is unavailable in this shell.',
    loadFailed: 'Movement preset load failed.',
    saveFailed: 'Movement preset save failed.',
    saved: 'Saved current movement values as the movement preset.',
    savedAndTicked: 'Movement preset saved. Auto apply is enabled.',
    savedAndUnticked: 'Movement preset saved. Auto apply is disabled.',
    ticked: 'Auto apply is enabled. It sends the saved movement preset.',
    unticked: 'Auto apply is disabled. The saved movement preset stays.',
    nothingToLoad: 'No saved movement preset to load.',
    loaded: 'Loaded saved movement preset into the visible fields.',
  },
  fields: movementFields,
  read: () => movementPreset(readMovementForm()),
  fill: applyMovementPresetToControls,
  loadFile: () => callHost('loadMovementSettings').then(withContent),
  saveFile: ({ preset, atStart }) =>
    callHost('saveMovementSettings', { version: 1, preset, autoApplyOnStart: atStart }).then(withContent),
});

let loaded = false;
/** This connection has had its chance. What is switched on later, here or in another window, waits for the next one. */
let decided = false;
/** What the status bar says of the preset that was applied. */
let told = '';

/** Binds the controls of the saved movement preset. */
export const wireMovementPreset = () => kept.wire();

/** The game is off, so the next connection is a new one. */
export function endMovementConnection(): void {
  decided = false;
}

/** Puts the saved preset into the fields. Answers whether the PC could read it. */
export async function loadMovementSettings(): Promise<boolean> {
  const saved = await kept.load();
  if (!saved) return false;
  loaded = true;
  if (!saved.preset) {
    kept.say('No saved movement preset yet.', 'warning');
    return true;
  }
  kept.fillUnedited(saved.preset);
  kept.say(
    saved.atStart ? 'Saved movement preset loaded. Auto apply is enabled.' : 'Saved movement preset loaded.',
    'ok',
  );
  // The game may have answered before the PC did.
  await autoApplySavedMovementPresetIfNeeded();
  return true;
}

/** Applies the saved preset as soon as the game is ready for it, once in the life of the page. */
export async function autoApplySavedMovementPresetIfNeeded(): Promise<void> {
  if (!loaded || !state.snapshotReady || decided) return;
  decided = true;
  if (!kept.forStart()) return;
  // Another window may have saved another one, or switched this off, since the page started.
  await kept.load();
  const preset = kept.forStart();
  if (!preset || !state.snapshotReady) return;
  if (state.movementAutoAppliedThisSession) {
    withdrawResult(told);
    setLine(byId('movementStatus'), '');
    return kept.say(
      'The game has connected again. The saved movement preset was not sent again: press Apply Now for that.',
      'warning',
    );
  }
  state.movementAutoAppliedThisSession = true;
  kept.fillUnedited(preset);
  const sent = runMovementAction('movement_apply_all', presetPayload(preset));
  setLine(byId('movementStatus'), 'Applying the saved movement preset...', 'warning');
  const reply = await sent;
  told = latestResult();
  if (outcomeOf(reply) === 'ok')
    kept.say('Applied the saved movement preset after the game connected.', 'ok');
  else if (actionSucceeded(reply)) kept.say(resultMessage(reply), 'warning');
  else kept.say('Could not apply the saved movement preset. Check the movement result.', 'warning');
}
