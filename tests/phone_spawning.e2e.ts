import { barriers } from './barriers';
import { button, tap } from './buttons';
import { expect, test } from './fixtures';
import { showIn } from './in_language';
import { connect, expectMessage, goTo } from './phone_page';

test.use({ viewport: { width: 360, height: 780 }, hasTouch: true, isMobile: true });

test('a tapped actor is spawned once the risk is accepted', async ({ page, simulator }) => {
  await page.goto('/');
  await connect(page, simulator);
  await goTo(page, 'More');
  await tap(page, 'Dev Spawner');
  await expect(page.getByRole('button', { name: 'Spawn Selected Actor' })).toBeDisabled();
  await page.getByLabel('I understand the risk').check();
  await tap(page, 'Enable Dev Spawner This Session');
  await tap(page, 'Spawn Selected Actor');
  await expectMessage(page, 'Select an actor from the browser first.');
  await expect(page.locator('#devSpawnerOutput')).toHaveText('Select an actor from the browser first.');

  await tap(page, 'Next Page');
  await expect(page.locator('#devActorSummary')).toHaveText('260 actors · page 2/4');
  await page.locator('#devActorSearch').fill('dummy');
  await tap(page, 'Char_TargetDummy');
  await expect(button(page, 'Spawn Selected Actor')).toBeInViewport({ ratio: 1 });
  await page.locator('#devActorCount').fill('3');
  await page.locator('#devActorScale').fill('0,5');
  await page.locator('#devActorDistance').fill('1,200');
  await tap(page, 'Spawn Selected Actor');
  await expect(page.locator('#devSpawnerOutput')).toContainText(
    '"command": "TLH_spawnai Char_TargetDummy 3 ',
  );
  expect(simulator.pc.log.actions.at(-1)?.payload).toMatchObject({
    dev_ai_scale: 0.5,
    dev_ai_distance: 1200,
  });
  expect(await barriers(page, '[data-screen="spawn"]')).toEqual([]);

  await expect(page.locator('#devRiskStatus')).toContainText('Spawn actions are ready.');
  simulator.pc.faults.set('game.off', {});
  await goTo(page, 'QM');
  await expect(page.locator('#devRiskStatus')).toContainText('Connect to the game');
});

test('a plan made offline survives a restart, and starts only when the game has taken it', async ({
  page,
  simulator,
}) => {
  const { pc } = simulator;
  const openHoard = async () => {
    await goTo(page, 'More');
    await tap(page, 'Hoard Builder');
  };
  await page.goto('/');
  await openHoard();
  await page.getByLabel('Add count').fill('10');
  // Twice on one spot, although the wave above the list has grown in between.
  const actor = page.getByRole('button', { name: 'Char_Boss_VesperNine', exact: true });
  await actor.evaluate((button) => button.scrollIntoView({ block: 'center' }));
  const { x, y } = (await actor.boundingBox())!;
  for (let taps = 0; taps < 2; taps++) await page.touchscreen.tap(x + 40, y + 8);
  await expect(page.locator('#hoardStatus')).toHaveText('Wave 1 (20) · Char_Boss_VesperNine × 20');
  await page.getByText('Wave settings').tap();
  await page.locator('#hoardScale').fill('1,5');
  await page.locator('#hoardDistance').fill('');
  await page.evaluate(
    'window.store = Storage.prototype.setItem; Storage.prototype.setItem = () => { throw new Error("Full."); }; null',
  );
  await tap(page, '+ Wave');
  await expect(page.locator('#hoardPlanSummary')).toHaveText('2 wave(s) · 20 enemies · 1 empty');
  await page.evaluate('Storage.prototype.setItem = window.store; null');
  await page.getByText('Saved plans on this phone').tap();
  await page.locator('#hoardFavoriteName').fill('Raid');
  await tap(page, 'Save Plan');
  await expect(page.locator('#hoardPlanSummary')).toContainText('saved on this phone');
  expect(await barriers(page, '[data-screen="hoard"]')).toEqual([]);

  await page.reload();
  await connect(page, simulator);
  await openHoard();
  await tap(page, 'Start Hoard');
  await expectMessage(page, 'Wave 2 needs at least one actor.');
  await page.getByText('Saved plans on this phone').tap();
  await tap(page, 'Load');
  pc.faults.set('game.hoard_set_plan.refuse', { value: 'No room.', times: 1 });
  await tap(page, 'Start Hoard');
  await expectMessage(page, 'No room.');
  await page.getByText('Wave settings').tap();
  await page.locator('#hoardSpacing').fill('wide');
  await button(page, 'Start Hoard').press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Spacing must be a number from 1 to 5,000.');
  await page.locator('#hoardSpacing').fill('125');
  await tap(page, 'Start Hoard');
  await expect(page.locator('#hoardStatus')).toContainText('Wave 1 of 1');
  const sent = pc.log.actions.filter(({ action }) => action.startsWith('hoard_'));
  expect(sent.map(({ action }) => action)).toEqual(['hoard_set_plan', 'hoard_set_plan', 'hoard_start']);
  expect(sent[1]?.payload).toMatchObject({
    waves: [{ distance: 600, scale: 1.5, entries: [{ actor_id: 'Char_Boss_VesperNine', count: 20 }] }],
  });

  pc.faults.set('game.hoard_stop.queued', { value: 1, times: 1 });
  await tap(page, 'Stop Hoard');
  await expect(page.locator('#hoardStatus')).toHaveText('No hoard runs.');

  // A start that has to wait for its turn takes the plan of its press.
  pc.faults.set('game.hoard_status.delay', { value: 1500, times: 1 });
  await tap(page, 'Hoard Status');
  await tap(page, 'Start Hoard');
  await tap(page, '+ Wave');
  await expect(page.locator('#hoardPlanSummary')).toContainText('1 empty');
  await expect(page.locator('#hoardStatus')).toContainText('Wave 1 of 1');
  expect(pc.log.actions.at(-1)).toMatchObject({ action: 'hoard_start', payload: {} });

  await page.locator('#hoardFavoriteName').fill('Spare');
  await page.locator('#hoardFavoriteSave').dblclick();
  await expect(page.locator('#hoardFavoriteSelect option')).toHaveText([/^Spare/, /^Raid/]);
  await page.locator('#hoardFavoriteDelete').dblclick();
  await expect(page.locator('#hoardStatus')).toHaveText('Deleted “Spare”.');
  // Two plans without typed names are two plans.
  await page.locator('#hoardFavoriteName').fill('');
  for (let plans = 2; plans <= 3; plans++) {
    await button(page, 'Save Plan').press('Enter');
    await expect(page.locator('#hoardFavoriteSelect option')).toHaveCount(plans);
  }
  await showIn(page, 'de');
  await expect(page.locator('#hoardFavoriteSelect option').last()).toHaveText(/^Raid · .*Gegner/);
});
