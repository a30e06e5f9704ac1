// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { connectSlowGame } from '../../../../tests/slow_game';
import { NOBODY_NAMED } from '../../../shared/chosen_player';
import { byId } from '../../../shared/dom/elements';
import { state } from '../../state';
import { JOB_BUTTONS } from './jobs';
import { panel, tracks, update } from './panel';

const BEACH = { name: 'beach', title: 'Beach', state: 'active' };
/**
 * The phase 'complete' is one that canResume accepts for a stopped job.
 */
const job = (id: string, state: string) => ({ id, ok: true, state, phase: 'complete' });
const previewOf = (mission: object) => ({ ok: true, max_batch: 5, scope: 'named', missions: [mission] });

beforeEach(showDesktopPage);

it('can still stop a run after another kind of job was stopped beside it', async () => {
  const commands = connectSlowGame();
  tracks.mission.accept(job('m', 'stopped'));
  tracks.practice.accept(job('p', 'running'));
  // Not awaited: the press settles only after the test has answered the commands that it leads to.
  void JOB_BUTTONS.missionResumeBtn!();
  await commands[0]!.answer(job('m', 'running'));
  // Two actions now overlap, so `atWork` holds 'mission' and then 'practice'. Once the stop is
  // through, 'practice' is removed and activeOperation falls back to 'mission', which keeps Stop
  // enabled.
  void JOB_BUTTONS.missionPracticeStop!();
  // Found by its action, since the advancing run may have sent commands in between.
  const stop = commands.find(({ action }) => action === 'mission_practice_cancel');
  await stop!.answer(job('p', 'cancelled'));
  update();
  expect(byId('missionCancelBtn')).toMatchObject({ disabled: false, textContent: 'Stop run' });
  // The next test has a run of its own.
  tracks.mission.accept(job('m', 'finished'));
  await tracks.mission.advance();
});

it('does not go on with a run that was stopped before the game told where it stands', async () => {
  const commands = connectSlowGame();
  const cleanup = { ...job('m', 'running'), completion_context: { placement: { stop_state: 'restoring' } } };
  tracks.mission.accept(job('m', 'running'));
  void JOB_BUTTONS.missionResumeBtn!();
  void JOB_BUTTONS.missionCancelBtn!();
  // The status read by the resume stays unanswered while the stop runs its course.
  const [status, cancel] = commands;
  await cancel!.answer(cleanup);
  await commands[2]!.answer(cleanup);
  await vi.waitFor(() => expect(commands[3]?.action).toBe('mission_step'));
  await commands[3]!.answer(job('m', 'stopped'));
  // Answered last: a state of 'stopped' would lead continueMissions to send a resume, were it not
  // for its check of `mission.stopped`.
  await status!.answer(job('m', 'stopped'));
  expect(commands.map(({ action }) => action)).not.toContain('mission_resume');
});

// Both presses come before any reply. Since operate sets activeOperation at once, stopCurrent
// finds 'practice' there although no replay job is known yet.
it('stops a replay that has yet to begin', async () => {
  const commands = connectSlowGame();
  byId<HTMLSelectElement>('missionReplayMethod').value = 'live';
  void JOB_BUTTONS.missionPracticeBtn!();
  void JOB_BUTTONS.missionCancelBtn!();
  // An idle status would otherwise let replay() go on to start the chosen point.
  await commands[0]!.answer({ ok: true, state: 'idle' });
  expect(byId('missionOutput').textContent).toBe('Stopped. Nothing is running now.');
});

it('does not reset a mission that was completed meanwhile for a box that is out of sight', async () => {
  const commands = connectSlowGame();
  // The shown mission lacks resets_host_completion, so completeMissions settles `again` as false
  // at the press, despite the ticked box.
  Object.assign(panel, { preview: previewOf(BEACH) });
  byId<HTMLInputElement>('missionResetCompleted').checked = true;
  void JOB_BUTTONS.missionRunBtn!();
  // The name is still 'beach', so missionsNow asks no question. The fresh preview does call for a
  // reset, yet false && true keeps reset_completed false.
  await commands[0]!.answer(previewOf({ ...BEACH, state: 'completed', resets_host_completion: true }));
  expect(commands[1]).toMatchObject({ action: 'mission_start', payload: { reset_completed: false } });
});

it.each([
  ['missionResetAllBtn', 'mission_start'],
  ['missionRecoverBtn', 'mission_recover'],
])('has the host accept the missions while the named player is away (%s)', (button, action) => {
  const commands = connectSlowGame();
  // An open coordinated objective would make recover() address that job instead of the missions.
  tracks.objective.job = undefined;
  state.named = { ...NOBODY_NAMED, chosen: { value: '1|Ana', party: [], away: true } };
  void JOB_BUTTONS[button]!();
  return vi.waitFor(() => expect(commands[0]).toMatchObject({ action, payload: { target_scope: 'local' } }));
});

it('completes an objective of the mission that was shown at the press, whatever is chosen meanwhile', async () => {
  const commands = connectSlowGame();
  void JOB_BUTTONS.missionObjectiveBtn!();
  // Changed after the press but before the first reply. objectiveNow calls chosenMission() ahead
  // of its first await, so the second command still carries 'current'.
  byId<HTMLSelectElement>('missionScope').value = 'bounty';
  await commands[0]!.answer(previewOf(BEACH));
  expect(commands[1]).toMatchObject({ action: 'mission_objective_preview', payload: { scope: 'current' } });
});
