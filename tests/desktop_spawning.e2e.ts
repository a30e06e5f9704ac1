/*
 * Checks the two tabs of the desktop page that bring actors into the game, one for single spawns
 * and one for plans of several waves. A test works the page like a user and then looks at the
 * newest matching command in the log of the simulated game, so it compares what was typed with
 * what was really sent. Faults make the game or the storage of the PC fail at a chosen moment.
 * Opening a tab loads the whole page anew, so a second call in the same test also shows what
 * outlasts a restart.
 */
import type { Page } from '@playwright/test';
import type { Simulator } from '../simulator/simulator';
import { delay } from '../src/shared/time';
import { barriers } from './barriers';
import { expect, test } from './fixtures';

/**
 * Limited to the tab on show, because other tabs may have buttons of the same name. Dialogs are
 * reached by their role instead.
 */
const click = (page: Page, name: string) =>
  page.locator('.tab-panel.active').getByRole('button', { name, exact: true }).first().click();
/**
 * Looks from the newest entry backwards and gives undefined if no such command was sent, which is
 * how a test proves that a cancelled action stayed on the page.
 */
const lastSent = ({ pc }: Simulator, id: string) =>
  pc.log.actions.findLast(({ action }) => action === id)?.payload;
const row = (page: Page, key: string) => page.locator(`#devActorRows .dev-actor-row:has([title="${key}"])`);

async function open(page: Page, tab: string, layout = ''): Promise<void> {
  await page.goto(`/desktop/renderer.html?host=pc&nosplash=1&workspace=${layout}`);
  // Passed as text because switchTab is a global of the page and unknown to the types here.
  await page.evaluate(`switchTab('${tab}')`);
}

test('an actor is found and spawned near the shown player, and the log decides what is said', async ({
  page,
  simulator,
}) => {
  const { pc } = simulator;
  const line = page.locator('#devSpawnerWarning');
  await open(page, 'dev-spawner');
  await page.getByLabel('Search actors').fill('targetdummy');
  await row(page, 'Char_TargetDummy').getByRole('button', { name: 'Spawn' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await expect(line).toHaveText('Dev Spawner action cancelled.');
  expect(lastSent(simulator, 'dev_spawner_spawnai')).toBeUndefined();

  // More than the page lets through: the command below carries 12, not 40.
  await page.locator('#devActorCount').fill('40');
  await page.locator('#devSpawnAnchor').selectOption('selected');
  await page.locator('.dev-spawner-controls').getByLabel('Named spawn player').selectOption({ index: 3 });
  await click(page, 'Spawn Selected');
  await page.getByRole('dialog').getByRole('button', { name: 'Continue' }).click();
  await expect(line).toHaveText('TLH reported a spawned actor.');
  const sent = lastSent(simulator, 'dev_spawner_spawnai');
  expect(sent).toMatchObject({ dev_ai_name: 'Char_TargetDummy', dev_ai_count: 12, anchor: 'selected' });
  // The fourth entry of the list stands for player 2. The game is told the target by a command of
  // its own, besides the spawn.
  expect(lastSent(simulator, 'set_target_player')?.target_player).toMatch(/^2\|/);
  expect(await barriers(page, '#tab-dev-spawner')).toEqual([]);

  // Three outcomes that must not be mixed up: a spawn that the log confirms, a refusal whose
  // reason is shown word for word, and a command that was received without any actor appearing.
  pc.faults.set('game.dev_spawner_spawnai.refuse', { value: 'Not here.', times: 1 });
  await click(page, 'Spawn Selected');
  await expect(line).toHaveText('Not here.');
  pc.faults.set('spawner.none', { times: 1 });
  await click(page, 'Spawn Selected');
  await expect(line).toHaveText('TLH received the command, but no actor spawned.');
  await click(page, 'Clear Spawned Actors');
  // The twelve come from the first spawn. The refused and the fruitless attempt add nothing to the
  // count.
  await expect(line).toHaveText('12 actor(s) removed.');
});

test('favourites are never saved over a file that failed to load, and follow into the panels', async ({
  page,
  simulator: { pc },
}) => {
  const summary = page.locator('#devMyFavoriteSummary');
  const star = async (key: string) => {
    // The list scrolls one star to where the other was, and nobody finds it there as quickly as a double click.
    await delay(550);
    await row(page, key).locator('.dev-actor-star').click();
  };
  await open(page, 'dev-spawner', 'classic');
  await star('AI_Bandit');
  await expect(summary).toHaveText('Added Bandit to My Favorites.');

  pc.faults.set('host.loadDevSpawnerFavorites.refuse', {});
  await open(page, 'dev-spawner', 'classic');
  // This star is set while the list could not be loaded. Saving it would replace the stored file
  // by a list without Bandit, so the page has to report the failure instead.
  await star('char_ai');
  await expect(page.locator('#latestActivity')).toContainText('My Favorites failed to load');
  pc.faults.clear();
  await star('Char_Cat_Badass');
  // Bandit from before the failure is back, and the actor starred during it is missing. The next
  // star thus loaded the file first and added to it.
  await expect(page.locator('#devFavoriteStrip button')).toHaveText(['Bandit', 'Cat Badass']);

  await expect(page.locator('#devMyFavoriteRows')).toBeEmpty();
  await click(page, 'Panels');
  await expect(page.locator('#devMyFavoriteRows .dev-actor-row')).toHaveCount(2);
  await page.getByRole('button', { name: /^Interactive Objects \(/ }).click();
  await page.locator('#devMyFavoriteRows').getByRole('button', { name: 'Edit' }).first().click();
  // No click into the note comes before this, so Edit itself has to put the focus there.
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type(' Old   friend ');
  await click(page, 'Save Label/Note');
  await expect(summary).toHaveText('Updated Bandit in My Favorites.');
  await open(page, 'dev-spawner', 'classic');
  // The note is stored with its outer spaces gone and the inner run shrunk to one. The panel also
  // shows without another press on Panels, so that choice has outlasted the reload.
  await expect(page.locator('#devMyFavoriteRows')).toContainText('Old friend | AI_Bandit');
  await expect(page.getByRole('button', { name: 'Remove Selected' })).toBeVisible();
});

test('a wave plan keeps each wave its options, survives a restart and runs', async ({ page, simulator }) => {
  const { pc } = simulator;
  const line = page.locator('#hoardStatusLine');
  await open(page, 'hoard-builder');
  await page.locator('#hoardWaveCount').fill('25');
  // The first click of the two takes it out of the selection again.
  await page.getByRole('checkbox', { name: 'Select Multiple' }).check();
  await page.getByRole('option', { name: 'AI_Bandit' }).click();
  await page.getByRole('option', { name: 'AI_Bandit' }).dblclick({ delay: 300 });
  await page.getByRole('checkbox', { name: 'Select Multiple' }).uncheck();
  await click(page, '+ Add Wave');
  await click(page, '▶ Start Hoard');
  await expect(line).toHaveText('Wave 2 needs at least one actor before Start.');
  // Shift extends the choice from AI_Bandit to the third actor. Three times 25 would be 75, but
  // the plan sent below has 25, 25 and 10, so a wave stops at 60.
  await page
    .locator('#hoardActorList [role=option]')
    .nth(2)
    .click({ modifiers: ['Shift'] });
  await click(page, 'Add Selected');
  await page.getByText('Advanced wave options').click();
  await page.getByLabel('Spawn distance').fill('2000');
  await click(page, 'Apply to Selected Wave');
  await page.getByLabel('Save as').fill('Raid');
  for (const _ of ['new', 'again']) await click(page, 'Save Full Plan');
  await expect(line).toContainText('Updated favorite “Raid”');
  // This selects the first wave, whose own distance then stands in the field.
  await click(page, 'Fewer');
  // Applies what the field holds to the first wave. If the field still showed the 2000 of the
  // second, that would now be written here, but the plan below expects 900.
  await click(page, 'Apply to Selected Wave');
  // The plan may be another one by now, and its name still the last one's.
  await click(page, 'Save Full Plan');
  await page.getByRole('button', { name: 'Replace', exact: true }).click();
  await page.getByLabel('Arena').selectOption({ index: 1 });
  await click(page, 'Harvest Spawn Points');
  await expect(page.locator('#hoardHarvestStatus')).toContainText('+2 more');
  expect(await barriers(page, '#tab-hoard-builder')).toEqual([]);

  pc.restartGame();
  // Old readings are dropped, so the two awaited next come from the restarted game. It knows
  // nothing of the harvested points, and its answers must not wipe them from the page.
  pc.log.clear();
  const readings = () => pc.log.actions.filter(({ action }) => action === 'hoard_status').length;
  await expect.poll(readings).toBeGreaterThan(1);
  await expect(page.locator('#hoardHarvestStatus')).toContainText('+2 more');
  await open(page, 'hoard-builder');
  await expect(line).toHaveText('No hoard runs.');
  // One press on Fewer left 24 of 25 in the first wave, and with the 60 of the second that makes
  // 84.
  await expect(page.getByLabel('Saved favorites')).toHaveText('Raid · 2 wave(s) · 84 enemies');
  await click(page, '▶ Start Hoard');
  await expect(line).toContainText('Wave 1 of 2');
  // No favourite was loaded after the page was opened again, so the arena, the points and the
  // waves come from the plan that the page itself kept.
  expect(lastSent(simulator, 'hoard_set_plan')).toMatchObject({
    arena_station: 'World_P.FT_GRA_BeachTower',
    harvested_points: { length: 6 },
    waves: [
      { distance: 900, entries: [{ actor_id: 'AI_Bandit', count: 24 }] },
      { distance: 2000, entries: [{ count: 25 }, { count: 25 }, { count: 10 }] },
    ],
  });
  // Moves the clock of the game on, so the waves end without the test waiting for them.
  pc.game.clock.skip(120_000);
  await expect(line).toHaveText('All waves are defeated.');
  await expect(page.locator('#latestActivity')).toBeEmpty();

  await page.getByLabel('Save as').fill('Spare');
  await click(page, 'Save Selected Wave');
  // The first click deletes Spare. The second must not hit the favourite that takes its place in
  // the list.
  await page.locator('#hoardFavoriteDeleteBtn').dblclick();
  await expect(page.getByLabel('Saved favorites')).toHaveText('Raid · 2 wave(s) · 84 enemies');

  // Differs from the saved name in its capital letter alone and still counts as the same name, so
  // the page asks.
  await page.getByLabel('Save as').fill('raid');
  await click(page, 'Save Selected Wave');
  await page
    .getByRole('dialog', { name: /named “Raid” already/ })
    .getByRole('button', { name: 'Cancel' })
    .click();
  await page.getByLabel('Save as').fill('');
  for (const _ of ['first', 'second']) await click(page, 'Save Selected Wave');
  // The newest comes first, and the second save gets a number instead of replacing the one before.
  await expect(page.locator('#hoardFavoriteSelect option')).toHaveText([
    /^Wave 1 \(2\) /,
    /^Wave 1 /,
    /^Raid · 2 /,
  ]);

  // Every later write to the browser's storage fails from here on. The void matters: Playwright
  // calls a function that such a text evaluates to, and the assignment would otherwise yield one.
  await page.evaluate("void (Storage.prototype.setItem = () => { throw new Error('The storage is full.') })");
  await click(page, 'Load (Replaces Plan)');
  await expect(line).toContainText('Not stored on this PC.');
});

test('the typed actor is spawned and pinned, and new data files leave the choice as it is', async ({
  page,
  simulator,
}) => {
  const [actor, line] = [page.locator('#devAiName'), page.locator('#devSpawnerWarning')];
  const category = page.getByRole('button', { name: /^Interactive Objects \(/ });
  await open(page, 'dev-spawner', 'classic');
  await category.click();
  await page.getByLabel('Search actors').fill('barrel');
  await page.locator('#devActorRows .dev-actor-label').last().click();
  const chosen = await actor.inputValue();
  await expect(line).toContainText(chosen);
  // Clicked by script, which works wherever the button is and leaves the open tab alone.
  await page.evaluate("document.getElementById('refreshDataCatalogsBtn').click()");
  await expect(line).toContainText('Loaded SDK Debug Menu source catalog');
  await expect(category).toHaveAttribute('aria-pressed', 'true');
  await expect(actor).toHaveValue(chosen);

  // A name that was typed rather than picked from the list. Both the spawn and the pinned command
  // have to carry it, each in a field of its own.
  await actor.fill('Char_Typed');
  await expect(page.locator('#devSpawnTarget')).toContainText('Char_Typed');
  await page.getByText('Advanced Spawner Actions').click();
  await click(page, 'Spawn Template');
  await page.getByRole('dialog').getByRole('button', { name: 'Continue' }).click();
  await expect.poll(() => lastSent(simulator, 'dev_spawner_spawn')?.dev_actor_name).toBe('Char_Typed');
  await page.locator('#devSpawnerSpawnAiBtn + .qm-add-button').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Add to Quick Menu' }).click();
  await expect
    .poll(() => lastSent(simulator, 'quick_menu_assign_slot'))
    .toMatchObject({ command_payload: { dev_ai_name: 'Char_Typed' } });
});

test('a note that is typed while its star is being saved stays', async ({ page, simulator }) => {
  const note = page.locator('#devMyFavoriteNote');
  await open(page, 'dev-spawner');
  await page.locator('#devActorRows .dev-actor-label').first().click();
  await page.getByText('Favorite label / note').click();
  // Without a number of times the delay stays, so the star and the later note are both saved
  // slowly.
  simulator.pc.faults.set('host.saveDevSpawnerFavorites.delay', { value: 1500 });
  await click(page, '★ Favorite');
  await note.fill('Good for');
  await expect(page.locator('#devMyFavoriteSummary')).toContainText('to My Favorites.');
  await expect(note).toHaveValue('Good for');
  // Goes on typing with no new click. The answer to the star must therefore have left the focus,
  // the caret and the text alone, or the note would not read "Good for training".
  await page.keyboard.type(' training');
  await click(page, 'Save Label/Note');
  await expect(page.locator('#devMyFavoriteSummary')).toContainText('Updated');
  await expect(page.locator('#devActorRows')).toContainText('Good for training');
});

test('a plan that is saved nowhere is not replaced unasked, and counts as it was typed', async ({
  page,
  simulator,
}) => {
  const waves = page.locator('#hoardWaveList .hoard-wave');
  await open(page, 'hoard-builder');
  await page.getByRole('option', { name: 'AI_Bandit' }).click();
  await click(page, 'Add Selected');
  await page.getByLabel('Save as').fill('One');
  await click(page, 'Save Selected Wave');
  // The actor stays chosen in the list, so each new wave gets it with one press. Only the first
  // wave has been saved by now, under the name One.
  for (let wave = 2; wave <= 5; wave++) {
    await click(page, '+ Add Wave');
    await click(page, 'Add Selected');
  }
  await page.getByText('Advanced wave options').click();
  await page.getByLabel('Spawn distance').fill('2000');
  await click(page, 'Load (Replaces Plan)');
  await expect(page.getByRole('dialog')).toContainText('not among your saved plans');
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await expect(waves).toHaveCount(5);

  await page.getByLabel('Save as').fill('Five');
  await click(page, 'Save Full Plan');
  // Typed after the plan was saved and never applied by a button. Start has to include it, but for
  // the selected fifth wave only, while the other four keep the usual values.
  await page.getByLabel('Enemies per burst').fill('5');
  await click(page, '▶ Start Hoard');
  await expect(page.locator('#hoardStatusLine')).toContainText('Wave 1 of 5');
  const usual = { distance: 900, burst: 2 };
  expect(lastSent(simulator, 'hoard_set_plan')).toMatchObject({
    waves: [usual, usual, usual, usual, { distance: 2000, burst: 5 }],
  });

  // Brings the plan back to what was saved as Five, including the 2000 that had been typed by
  // then. Loading therefore replaces it without a question, and no dialog is answered below.
  await page.getByLabel('Enemies per burst').fill('2');
  await page.getByLabel('Saved favorites').selectOption({ label: 'One · 1 wave(s) · 1 enemies' });
  await click(page, 'Load (Replaces Plan)');
  await expect(waves).toHaveCount(1);
});
