/*
 * Drives the missions and full game panels of the desktop page in a browser, against a simulated
 * game that the tests can slow down, stop or make fail. Tests set faults on the simulator, press
 * buttons as a user would, and then compare the text on the page with what the game logged. Most
 * begin with openMissions, which speeds up the game's clock and waits until the current mission
 * has been read. Faults given a number of times wear off by themselves; the others last until they
 * are cleared, so the order of setting, pressing and clearing decides what is tested.
 */
import type { Page } from '@playwright/test';
import { replayFrom } from '../simulator/game/actions/missions';
import type { Simulator } from '../simulator/simulator';
import { barriers } from './barriers';
import { expect, test } from './fixtures';

const PANEL = '[data-qelt-panel="boost-missions"]';
/**
 * The exact name matters, because Playwright otherwise accepts any button whose name contains the
 * words, in either case.
 */
const button = (page: Page, name: string) => page.locator(PANEL).getByRole('button', { name, exact: true });
const output = (page: Page) => page.locator('#missionOutput');
/**
 * Counts by the name of the action in the simulator's log. Tests use it to prove that something
 * was sent once or not at all, which the page's text alone can't show.
 */
const count = ({ pc }: Simulator, wanted: string) =>
  pc.log.actions.filter(({ action }) => action === wanted).length;

/**
 * Leaves the page with the first mission read and the box for shared progress ticked. A reload
 * unticks that box, so a test that reloads has to tick it again.
 */
async function openMissions(page: Page, { pc }: Simulator): Promise<void> {
  pc.game.clock.speed = 20;
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1&missionsReview=1');
  await expect(page.locator('#missionPreviewList')).toHaveText('Shatteredlands 1: active');
  await page.getByLabel('Allow changes to shared lobby progress').check();
}

test('a run survives lost replies, can be stopped, and does no step twice', async ({ page, simulator }) => {
  const { faults } = simulator.pc;
  await openMissions(page, simulator);
  await page.getByLabel('Work on').selectOption('story');
  faults.set('game.mission_start.lost-reply', { times: 1 });
  await button(page, 'Complete missions').click();
  // Waits until the run is under way in spite of the lost reply to its start. The next fault is
  // meant for the steps alone.
  await expect(button(page, 'Stop run')).toBeEnabled();

  // Without a number of times the fault holds for all steps until the clear below, so the page
  // can't get past it by asking once more.
  faults.set('game.mission_step.lost-reply', {});
  await button(page, 'Continue run').click();
  await expect(output(page)).toContainText("keeping this run's progress");
  await button(page, 'Stop run').click();
  // Has to come before the wait for the players' return: that return takes steps as well, and
  // their replies would go on being lost.
  faults.clear();
  await expect(output(page)).toContainText('Everybody is back in place.');
  expect(await barriers(page, PANEL)).toEqual([]);

  // One lost reply in the continued run. If the page answered it with a fresh step, the count at
  // the end would be 18 and not 17.
  faults.set('game.mission_step.lost-reply', { times: 1 });
  await button(page, 'Continue run').click();
  await expect(output(page)).toContainText('15 / 15 missions verified');
  await expect(page.locator('#latestActivity')).toContainText('15 / 15 missions verified');
  // Two more steps brought the players back after the stop.
  expect([count(simulator, 'mission_start'), count(simulator, 'mission_step')]).toEqual([1, 17]);
  // Reads the missions from the game once more, so the list shows the game's own state and not
  // just what the run reported.
  await button(page, 'Refresh from game').click();
  await expect(page.locator('#missionPreviewList')).toContainText('Cityepilogue: completed');
});

test('a refused start and a closed run leave the buttons usable, and no old word of a run outlives it', async ({
  page,
  simulator,
}) => {
  const { pc } = simulator;
  await openMissions(page, simulator);
  // The value is the reason the game gives. It has to reach the user word for word, and the button
  // must be usable again afterwards.
  pc.faults.set('game.mission_start.refuse', { value: 'The host is in a menu.', times: 1 });
  await button(page, 'Complete missions').click();
  await expect(output(page)).toContainText('The host is in a menu.');
  await expect(button(page, 'Complete missions')).toBeEnabled();

  await page.getByLabel('Work on').selectOption('story');
  // Slows the steps down so that the page can be reloaded in the middle of a run.
  pc.faults.set('game.mission_step.delay', { value: 300 });
  await button(page, 'Complete missions').click();
  // Matches 2 to 9 of 15. The word boundary keeps "12 / 15" from matching by its last digit, so
  // the run still has several missions to go.
  await expect(output(page)).toContainText(/\b[2-9] \/ 15/);
  // Must be registered before the reload. Playwright dismisses a dialog nobody listens for, and a
  // dismissed question about leaving would keep the old page.
  page.on('dialog', (question) => question.accept());
  await page.reload();
  const notice = page.locator('#keptNotices span');
  await expect(notice).toContainText('It can be continued under Missions.');
  // The rest of the run goes at full speed again; the delay was needed just to catch it halfway.
  pc.faults.clear();
  await page.getByLabel('Allow changes to shared lobby progress').check();
  await button(page, 'Continue run').click();
  await expect(output(page)).toContainText('15 / 15 missions verified');
  // The locator is looked up anew at each use, so this sees the notice go once the continued run
  // has ended.
  await expect(notice).toHaveCount(0);

  // Tomorrow's game is at another mission.
  await page.getByLabel('Work on').selectOption('current');
  pc.faults.set('game.off', {});
  // The page has to notice the break before the game returns. Otherwise the restart could pass
  // unseen and nothing would be read again.
  await expect(page.locator('#gameStateLine')).toHaveClass(/bad/);
  pc.restartGame();
  pc.faults.clear();
  // What the user asks for while the missions are read stays.
  await page.getByText('Run details and recovery').click();
  // Set before the page is connected again, so that the reading which follows the connection is
  // still open when the DLC button is pressed.
  pc.faults.set('game.mission_preview.delay', { value: 2000 });
  await expect(page.locator('#gameStateLine')).toHaveClass(/ok/);
  await button(page, 'Check lobby DLC access').click();
  // Waits for the late missions first. Only then does the next line prove that their arrival did
  // not wipe out the answer about the DLC.
  await expect(page.locator('#missionPreviewList')).toHaveText('Shatteredlands 1: active');
  await expect(output(page)).toContainText('all players have access');
});

test('an objective is completed, and a mission replayed live and through the save', async ({
  page,
  simulator,
}) => {
  await openMissions(page, simulator);
  await button(page, 'Complete objective').click();
  await expect(page.locator('#missionObjectiveNote')).toContainText('2 objective(s) left');

  await button(page, 'Mission replay').click();
  await page.locator('#missionNames').selectOption('Mission_Main_Beach');
  await expect(page.locator('#missionPracticeUnavailableSummary')).toHaveText(
    '1 unavailable starting points',
  );
  // With the game's clock standing still the replay can't finish, so the lock stays long enough to
  // be looked at and stopped.
  simulator.pc.game.clock.speed = 0;
  await button(page, 'Start save-backed replay').click();
  await expect(page.locator('#missionReplayLock')).toBeVisible();
  await expect(page.locator('#missionResetAllBtn')).toBeDisabled();
  expect(await barriers(page, PANEL)).toEqual([]);
  await page.locator('#missionReplayLockStop').click();
  await expect(page.locator('#missionReplayLock')).toBeHidden();

  // The clock has to run again, or the live replay below would never reach its mission.
  simulator.pc.game.clock.speed = 20;
  await page.getByText('Advanced loading options').click();
  await page.getByLabel('Replay method').selectOption('live');
  await button(page, 'Replay mission').click();
  await expect(page.locator('#missionPreviewList')).toHaveText('Beach: active');
});

test('a stopped run through the whole game is replaced by a new one', async ({ page, simulator }) => {
  const { faults, game } = simulator.pc;
  // Started and cancelled in the game itself, before the page is opened. The page therefore has to
  // find the stopped work by asking, not by remembering.
  const { id } = await game.act('full_progress_start', { acknowledge_shared_progress: true });
  await game.act('full_progress_cancel', { job_id: id });
  await openMissions(page, simulator);
  await button(page, 'Full game').click();
  await expect(page.locator('#fullProgressContinue')).toHaveText('Repair and continue');
  await page.locator('#fullProgressAck').check();
  // The lobby is checked while this fault is on and the run is started after it is cleared. Rook
  // is thus somebody the check did not list, and the page has to ask about him.
  faults.set('party.left', { value: 3 });
  await button(page, 'Check lobby').click();
  await expect(page.locator('#fullProgressOutput')).toContainText('Players: Nova, Ana');
  // The run stays barred while stopped work exists, until the user ticks that it may be replaced.
  await expect(button(page, 'Run full game progress')).toBeDisabled();
  await page.locator('#fullProgressReplaceWork').check();
  faults.clear();
  await button(page, 'Run full game progress').click();
  const question = page.getByRole('dialog');
  await expect(question).toContainText('New in the lobby: Rook.');
  await question.getByRole('button', { name: 'Go on' }).click();
  await expect(page.locator('#fullProgressOutput')).toContainText('Save and quit normally');
  // The old work is closed exactly once before the new run takes its place.
  expect(count(simulator, 'full_progress_close')).toBe(1);
  expect(game.party.map(({ level }) => level)).toEqual([70, 70, 70, 70]);
});

test('an objective is stopped and repaired, and a bookmark leads back after everything was reset', async ({
  page,
  simulator,
}) => {
  const { faults } = simulator.pc;
  await openMissions(page, simulator);
  // Every step of the objective fails until the clear, so the page keeps trying and there is
  // something to stop.
  faults.set('game.mission_objective_step.error', {});
  await button(page, 'Complete objective').click();
  await expect(output(page)).toContainText("keeping this run's progress");
  // Both the stop and the question about its outcome fail. The page can't know whether the game
  // has stopped, and must say so instead of claiming it.
  for (const verb of ['cancel', 'status']) faults.set(`game.mission_objective_${verb}.error`, {});
  await button(page, 'Stop objective setup').click();
  await expect(output(page)).toContainText('Check objective status.');
  faults.clear();
  // The same button has to work a second time, since the first press was never confirmed.
  await button(page, 'Stop objective setup').click();
  await expect(output(page)).toContainText('Everybody is back in place.');
  await expect(button(page, 'Close stopped run')).toBeVisible();
  await button(page, 'Repair and continue').click();
  await expect(page.locator('#missionObjectiveNote')).toContainText('2 objective(s) left');

  await button(page, 'Mission replay').click();
  // Saves two bookmarks. The newest one becomes the selected one, so "Load selected state" further
  // down takes "Foreman" without choosing it.
  for (const name of ['Earlier', 'Foreman']) {
    await page.locator('#missionBookmarkName').fill(name);
    await button(page, 'Save current mission state').click();
    // Also makes the loop wait until the save is done. Typing the next name earlier could mix up
    // the two bookmarks.
    await expect(page.locator('#missionBookmarkSelect option:checked')).toHaveText(new RegExp(`^${name} — `));
  }
  await page.getByText('Advanced live replay tools').click();
  await page.getByText('Start the campaign again').click();
  await button(page, 'Reset all missions for replay').click();
  await expect(output(page)).toContainText('All steps are done.');
  // Shows that the reset really moved the game to another mission. Without it, the return to
  // Shatteredlands 1 below would prove nothing.
  await expect(page.locator('#missionNames')).toContainText('Guns Blazing — In progress');

  await button(page, 'Load selected state').click();
  await expect(page.locator('#missionSaveReplayOutput')).toContainText('The mission is ready.');
  await expect(page.locator('#missionNames')).toContainText('Shatteredlands 1 — In progress');
  await page.locator('#missionNames').selectOption('Mission_Main_Beach');
  await button(page, 'Reopen selected mission').click();
  await expect(page.locator('#missionNames')).toContainText('Beach — In progress');
});

test('after “Stop” the page takes no further step, though the request is lost', async ({
  page,
  simulator,
}) => {
  const { faults } = simulator.pc;
  await openMissions(page, simulator);
  await page.getByLabel('Work on').selectOption('story');
  faults.set('game.mission_step.delay', { value: 400 });
  await button(page, 'Complete missions').click();
  await expect(output(page)).toContainText(/\b[2-9] \/ 15/);
  // Lasts until the clear, so no repeat of the cancel gets through either. The page has to stop
  // stepping of its own accord.
  faults.set('game.mission_cancel.error', {});
  await button(page, 'Stop run').click();
  await expect(output(page)).toContainText('Cancellation not confirmed');
  // One step may have been on its way.
  expect(count(simulator, 'mission_step')).toBeLessThan(12);
  faults.clear();
  await button(page, 'Stop run').click();
  await expect(output(page)).toContainText('Everybody is back in place.');

  await button(page, 'Full game').click();
  await page.locator('#fullProgressAck').check();
  await button(page, 'Check lobby').click();
  faults.set('game.full_progress_step.delay', { value: 400 });
  await button(page, 'Run full game progress').click();
  await expect(page.locator('#fullProgressOutput')).toContainText(/\b[1-5] \/ 8/);
  // Fails once only. Here a single press is enough, because the page gets its cancel through after
  // the first failure.
  faults.set('game.full_progress_cancel.error', { times: 1 });
  await button(page, 'Stop remaining work').click();
  await expect(page.locator('#fullProgressOutput')).toContainText('Stopped. Changes already made are kept.');
  // The full run has 8 steps, so fewer than 8 shows that it was cut short.
  expect(count(simulator, 'full_progress_step')).toBeLessThan(8);
});

test('what the host tracks by now is completed only when the user agrees', async ({ page, simulator }) => {
  const { game } = simulator.pc;
  const question = page.getByRole('dialog');
  /** The host plays on, and tracks this mission. */
  const track = (mission: string) => replayFrom(game, { mission, checkpoint: 0 });
  await openMissions(page, simulator);
  await button(page, 'Refresh from game').click();
  await expect(button(page, 'Complete missions')).toBeEnabled();
  // Changes the game behind the page's back: the page still shows the mission it read before, and
  // the press below is made on that old knowledge.
  track('Mission_Main_Beach');
  await button(page, 'Complete missions').click();
  await expect(question).toContainText('The game has this here now: Beach.');
  await question.getByRole('button', { name: 'Cancel' }).click();
  // Declining still brings the list up to date, so the next press would be made with the right
  // mission in view.
  await expect(page.locator('#missionPreviewList')).toHaveText('Beach: active');
  expect(count(simulator, 'mission_start')).toBe(0);

  // Another change, since the page knows about Beach by now and would have no reason to ask again.
  track('Mission_Main_Grasslands1');
  await button(page, 'Complete objective').click();
  await question.getByRole('button', { name: 'Go on' }).click();
  await expect(page.locator('#missionObjectiveNote')).toHaveText('Grasslands 1: 2 objective(s) left.');
});

test('missions are read by themselves after a pause of the game and after a short break', async ({
  page,
  simulator,
}) => {
  const { faults, log } = simulator.pc;
  const list = page.locator('#missionPreviewList');
  await openMissions(page, simulator);
  // Nothing is pressed after this failure. The list further down can fill only if the page asks
  // again by itself.
  faults.set('game.mission_preview.error', { times: 1 });
  await page.getByLabel('Work on').selectOption('bounty');
  await expect(output(page)).toContainText('Could not connect to the mission action');
  await expect(list).toHaveText('Night Courier: active');

  // A queued answer is not an error: the page shows that it waits, and takes the missions when the
  // game gets to them.
  faults.set('game.mission_preview.queued', { times: 1, value: 40_000 });
  await page.getByLabel('Work on').selectOption('current');
  await expect(output(page)).toHaveText('Queued until the game has time.');
  await expect(list).toHaveText('Shatteredlands 1: active');

  // Ticked for one mission, this is not meant for a whole campaign.
  await page.getByLabel('Work on').selectOption('named');
  await page.locator('#missionNames').selectOption('Mission_Main_Beach');
  await page.getByLabel('Include completed missions again').check();
  await page.getByLabel('Work on').selectOption('story');
  await button(page, 'Complete missions').click();
  await expect(output(page)).toContainText('15 / 15 missions verified');
  const start = log.actions.find(({ action }) => action === 'mission_start');
  // The box was ticked while "named" was chosen, so the campaign must go out with false. Other
  // fields of the payload are not compared.
  expect(start?.payload).toMatchObject({ scope: 'story', reset_completed: false });
});

test('what is pressed in a pause goes on after it or can be called off, and a run is found in spite of it', async ({
  page,
  simulator,
}) => {
  const { faults, game } = simulator.pc;
  /** The game is paused, and goes on after some seconds. */
  const pause = (action: string) => faults.set(`game.${action}.queued`, { value: 60_000, times: 1 });
  const agreed = { acknowledge_shared_progress: true };
  const { missions } = await game.act('mission_preview', { scope: 'story' });
  const names = (missions as { name: string }[]).map(({ name }) => name);
  // Both runs are started in the game without the page, which has to discover them when it opens.
  await game.act('mission_start', { ...agreed, missions: names });
  await game.act('full_progress_start', agreed);
  // Each of the two questions about running work is disturbed once, one by a lost reply and one by
  // a pause, and the page must still find both runs.
  faults.set('game.mission_status.lost-reply', { times: 1 });
  pause('full_progress_status');
  await openMissions(page, simulator);
  // Playwright refuses to act on a name that fits several buttons, hence the first one.
  await expect(button(page, 'Continue run').first()).toBeEnabled();

  pause('mission_status');
  await button(page, 'Continue run').first().click();
  await expect(output(page)).toContainText('15 / 15 missions verified');

  await page.getByLabel('Work on').selectOption('bounty');
  await expect(page.locator('#missionPreviewList')).toHaveText('Night Courier: active');
  // The press waits for the missions to be read. Stopping during that wait has to call off the
  // start that would have followed.
  pause('mission_preview');
  await button(page, 'Complete bounty').click();
  await button(page, 'Stop run').click();
  await expect(output(page)).toHaveText('Stopped. Nothing is running now.');

  await button(page, 'Full game').click();
  // Stops the run found at the start, so that the later press is about replacing stopped work.
  await button(page, 'Stop remaining work').click();
  await page.locator('#fullProgressAck').check();
  await page.locator('#fullProgressReplaceWork').check();
  await button(page, 'Check lobby').click();
  // Set after the lobby check and before the press, so it is the run itself that meets the pause.
  pause('full_progress_status');
  await button(page, 'Run full game progress').click();
  await button(page, 'Stop remaining work').click();
  await expect(page.locator('#fullProgressOutput')).toHaveText('Stopped. Nothing is running now.');
  await expect(page.locator('#latestActivity')).toHaveText('Stopped. Nothing is running now.');
  // The runs begun with game.act at the top are not in this log. Zero therefore means that the
  // page sent no start and closed nothing.
  for (const action of ['mission_start', 'full_progress_close', 'full_progress_start'])
    expect(count(simulator, action)).toBe(0);
});
