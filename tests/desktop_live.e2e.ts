/*
 * Tests the live tools of the desktop page, from movement and loot to challenges and item pools,
 * by using them and then looking into the simulated game. Most tests begin with open, which loads
 * the page, waits for the four players and goes to a tool through the finder. Two things are
 * compared again and again: what the page says, and what the game's players, status or log really
 * hold. Faults, restarts and a slowed clock stand between the two, to see that the page neither
 * sends twice nor loses what the user typed.
 */
import type { Page } from '@playwright/test';
import { combatOf } from '../simulator/game/actions/combat';
import { groundLoot } from '../simulator/game/actions/ground_loot';
import { movementOf } from '../simulator/game/actions/movement';
import { button, click } from './buttons';
import { expect, test } from './fixtures';

/**
 * Several tools can use the same label, so hidden fields are left out. The right page has to be
 * open before a field is looked up.
 */
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true }).filter({ visible: true });
const picker = (page: Page, name: string) => page.getByRole('combobox', { name }).first();

/**
 * Goes to a tool as a user would: Enter takes the first result, so the words must be clear enough
 * to bring the wanted one to the top.
 */
async function find(page: Page, words: string): Promise<void> {
  await page.locator('#appFinderInput').fill(words);
  await page.keyboard.press('Enter');
}

async function open(page: Page, words: string, layout = 'workspace'): Promise<void> {
  await page.goto(`/desktop/renderer.html?host=pc&nosplash=1&workspace=${layout}`);
  // Waits for the whole party, since the pickers used afterwards offer players by name.
  await expect(page.locator('#gameStateLine')).toContainText('Players: 4');
  await find(page, words);
}

test('movement reaches the chosen players, and a saved preset is applied after a restart', async ({
  page,
  simulator: { pc },
}) => {
  // Read from the game and not from the page. A player whose speed was never set gives undefined,
  // which keeps "untouched" apart from "set to the default".
  const walking = () => pc.game.party.map((player) => movementOf(player).settings.movement_walk_speed);
  await open(page, 'Movement & Flight');
  await picker(page, 'Movement applies to').selectOption('Others (not me)');
  await field(page, 'Walk / Ground Speed').fill('900');
  await click(page, 'Apply Now');
  await expect(page.locator('#movementStatus')).toContainText('applied for Ana, Zoë K, Rook.');
  expect(walking()).toEqual([undefined, 900, 900, 900]);

  // The button shows the state of the players it applies to: On for the others, and Off as soon as
  // the host alone is chosen, who didn't get it.
  const jump = page.locator('#infiniteJumpToggleBtn');
  await jump.click();
  await expect(jump).toHaveText('Infinite Jump: On');
  await picker(page, 'Movement applies to').selectOption('Local only');
  await expect(jump).toHaveText('Infinite Jump: Off');

  // Ticking the box is what saves the preset here, with speed 900 and the host as its target. No
  // save button is pressed.
  await field(page, 'Apply saved preset when the game connects').check();
  await expect(page.locator('#movementSavedSummary')).toContainText('Auto apply is enabled.');
  // Nobody moves otherwise before the next connection.
  await page.locator('#statusBtn').click();
  await expect(page.locator('#latestActivity')).toContainText('Game connected');
  // The same numbers as before: had the preset been applied at once, the host would stand at 900
  // too.
  expect(walking()).toEqual([undefined, 900, 900, 900]);

  const line = page.locator('#movementSavedSummary');
  const box = field(page, 'Apply saved preset when the game connects');
  // Typed but not saved. Unticking and ticking the box must not take it into the preset, which is
  // why the host gets 900 and not 700 after the restart.
  await field(page, 'Walk / Ground Speed').fill('700');
  await box.uncheck();
  await expect(line).toHaveText('Auto apply is disabled. The saved movement preset stays.');
  await box.check();
  await expect(line).toContainText('Auto apply is enabled.');
  // A new game has no speeds set, so whatever is found afterwards can only come from the saved
  // preset.
  pc.restartGame();
  await page.reload();
  await expect(line).toContainText('Applied the saved movement preset');
  // It was saved for the host alone.
  expect(walking()).toEqual([900, undefined, undefined, undefined]);
  await expect(page.locator('[data-qelt-panel="move-speed"] .workspace-inline-target select')).toHaveValue(
    'local',
  );

  // This time the game goes away while the page stays open. The page has to see the break first,
  // and then must not send the preset a second time.
  pc.faults.set('game.off', {});
  await expect(page.locator('#gameStateLine')).toHaveClass(/bad/);
  pc.restartGame();
  pc.faults.clear();
  await expect(line).toContainText('was not sent again');
});

test('what a short break missed at the start comes by itself, and leaves alone what was typed', async ({
  page,
  simulator: { pc },
}) => {
  await open(page, 'Walk / Ground Speed');
  await field(page, 'Walk / Ground Speed').fill('900');
  await field(page, 'Speed Scale').fill('2');
  await click(page, 'Save Preset');
  await expect(page.locator('#movementSavedSummary')).toHaveClass(/ok/);

  // Each of these calls fails twice and then works. The page is loaded only once after this, so it
  // has to repeat them by itself.
  for (const method of ['readResourceJson', 'loadTravelFavorites', 'loadMovementSettings', 'getVersionInfo'])
    pc.faults.set(`host.${method}.reject`, { times: 2 });
  await open(page, 'Walk / Ground Speed');
  // Typed while the saved preset may still be on its way. When it comes, it fills in 900 for the
  // field left alone, but must not put 2 over the 3.
  await field(page, 'Speed Scale').fill('3');
  await expect(field(page, 'Walk / Ground Speed')).toHaveValue('900');
  await expect(field(page, 'Speed Scale')).toHaveValue('3');
  await expect(page.locator('#versionSummaryText')).toContainText('App 3');
  await expect(page.locator('#itempoolSummary')).toContainText('saved | selected');

  await find(page, 'Travel to Selected Map');
  const maps = page.locator('#travelMapList');
  // Passes through a misspelt word and back to the full list, and the chosen map must still be
  // Tuba_P.
  for (const words of ['tuba', 'tubba', '']) await field(page, 'Search Maps').fill(words);
  await expect(maps).toHaveValue('Tuba_P');
  await maps.selectOption({ index: 3 });
  const chosen = await maps.inputValue();
  await field(page, 'Search Maps').fill('no such map');
  await expect(maps.locator('option')).toHaveCount(0);
  // No map is in view, so the press has to be refused. The earlier choice is remembered for the
  // list but must not be travelled to unseen.
  await click(page, 'Travel to Selected Map');
  await expect(page.locator('#travelOutput')).toHaveText('Select a map first.');
  await field(page, 'Search Maps').fill('');
  await expect(maps).toHaveValue(chosen);
});

test('a preset is not saved over a file that could not be read', async ({ page, simulator: { pc } }) => {
  await open(page, 'Walk / Ground Speed');
  await field(page, 'Walk / Ground Speed').fill('900');
  await click(page, 'Save Preset');
  await expect(page.locator('#movementSavedSummary')).toHaveClass(/ok/);

  // Holds until the clear, so the page knows the reason for the failure but not what the file
  // contains.
  pc.faults.set('host.loadMovementSettings.refuse', { value: 'The file is locked.' });
  await open(page, 'Walk / Ground Speed');
  await field(page, 'Walk / Ground Speed').fill('800');
  await click(page, 'Save Preset');
  // The class is part of the locator, so the text and the marking as bad must be there together.
  await expect(page.locator('#movementSavedSummary.bad')).toHaveText('The file is locked.');
  pc.faults.clear();
  // Nothing is pressed between the clear and this line: the page reads the file again by itself.
  await expect(page.locator('#movementSavedSummary.ok')).toBeVisible();
  await expect(field(page, 'Walk / Ground Speed')).toHaveValue('800');
  // The proof that the refused press wrote nothing: the file still gives 900, although 800 stood
  // in the field.
  await click(page, 'Load Saved');
  await expect(field(page, 'Walk / Ground Speed')).toHaveValue('900');
});

test('teleports, loot and saved positions move what their labels say', async ({
  page,
  simulator: { pc },
}) => {
  // The gap skips the third player. The variables point at the game's own players, so later
  // changes of position can be read from them.
  const [nova, ana, , rook] = pc.game.party;
  await open(page, 'Player Teleport');
  await picker(page, 'Selected player for teleport').selectOption('1 | Ana');
  // Waits until the choice has reached the game. Otherwise it could arrive after the next line and
  // undo it.
  await expect(page.locator('#gameStateLine')).toContainText('Selected: Ana');
  // A phone names somebody else.
  pc.game.selected = nova;
  await click(page, 'To P4');
  // Ana moves although the game has Nova selected by now, so what counts is the player shown on
  // this page.
  await expect(page.locator('#movementStatus')).toHaveText('Ana moved to Rook.');
  expect(ana!.position).toEqual(rook!.position);

  await find(page, 'Delete Ground Items');
  await field(page, 'Distance from chosen players').fill('100');
  await click(page, 'Delete Ground Items');
  await expect(page.locator('#boostOutput')).toHaveText('4 item(s) were deleted.');
  // 24 items lay on the ground: 4 within the distance are gone and 20 farther away are left.
  expect(groundLoot(pc.game)).toHaveLength(20);

  await open(page, 'Saved Locations');
  await expect(page.locator('#lootPullRadiusValue')).toHaveText('100 m');
  // With nothing selected, the press must not fall back on the first entry in the list.
  await click(page, 'Delete Selected');
  await expect(page.locator('#locationBookmarkSummary')).toHaveText('Select a bookmark first.');
  // Uneven numbers, to see them rounded in the list: 10.6 becomes 11 and -3.2 becomes -3.
  nova!.position = { x: 10.6, y: -3.2, z: 100 };
  // Another entry is selected first, so the check below can tell whether saving moves the
  // selection to the new one.
  await field(page, 'Saved positions').selectOption('Vault door');
  await field(page, 'Bookmark name').fill('farm');
  await click(page, 'Save Here');
  await expect(field(page, 'Saved positions')).toContainText('farm  (11, -3, 100)');
  // "Delete Selected" is right below.
  await expect(field(page, 'Saved positions')).toHaveValue('farm');
  await field(page, 'Saved positions').selectOption('Camp');
  await click(page, 'Go Selected');
  // The game moves the player some time after the click, so the position is asked for until it
  // fits.
  await expect.poll(() => nova!.position).toEqual({ x: 1200, y: -800, z: 96 });
});

test('the sliders follow the game, but not over a restored preset or a refusal', async ({
  page,
  simulator: { pc },
}) => {
  const common = page.locator('#rarityCommonValue');
  await open(page, 'Drop Rates & Rarity');
  await field(page, 'Common Weight').fill('40');
  await page.locator('#rarityRememberPreset').check();
  await expect(page.locator('#rarityStatus')).toContainText('Rarity preset saved.');
  // Loading the page anew shows that the 40 comes from the saved preset and not from the field
  // that was just filled.
  await open(page, 'Drop Rates & Rarity');
  await click(page, '100% Drop Rate On');
  await expect(page.locator('#dropRateStatus')).toHaveText('100% Drop Rate: ON');
  await expect(common).toHaveText('40%');
  // The game still has its own weight of 1, that is 100%, while the slider shows the restored 40%.
  // The two agree only after "Apply", when 40% becomes 0.4.
  expect(pc.game.status().rarity_weights?.common).toBe(1);
  await click(page, 'Apply');
  await expect.poll(() => pc.game.status().rarity_weights?.common).toBe(0.4);

  // A paused game has the old weights for as long as its pause.
  pc.faults.set('game.rarity_apply.queued', { value: 5000, times: 1 });
  await field(page, 'Common Weight').fill('70');
  await click(page, 'Apply');
  await expect(page.locator('#rarityStatus')).toContainText('Queued');
  // The button has to be free again although the order is still waiting in the game.
  await expect(button(page, 'Apply')).not.toHaveAttribute('aria-busy');
  // Read once, without the patience of toHaveText. A slider that jumps back to 40% and recovers
  // later would pass there, but not here.
  expect(await common.textContent()).toBe('70%');
  await expect(page.locator('#rarityStatus')).toContainText('Synced');
  expect(pc.game.status().rarity_weights?.common).toBe(0.7);

  pc.faults.set('game.rarity_reset.refuse', { value: 'Host only.' });
  await click(page, 'Reset All');
  // The reset was refused, so the slider has to keep the value the game still has.
  await expect(common).toHaveText('70%');
  await expect(page.locator('#rarityStatus')).toHaveText('Host only.');
  // Changed in the game itself, past the page. With nothing unsent left, the slider now has to
  // follow.
  await pc.game.act('rarity_only_legendary', {});
  await page.locator('#statusBtn').click();
  await expect(common).toHaveText('0%');
});

// Makes one test for each layout, so that the same tools are proved to work in both.
for (const layout of ['workspace', 'classic'])
  test(`toggles, combat and capacity reach the players shown, in the ${layout} layout`, async ({
    page,
    simulator: { pc },
  }) => {
    const { party } = pc.game;
    const godMode = page.locator('#farmingLab_god_mode');
    await open(page, 'godmode', layout);
    // The finder accepts the name without its space, and also puts the focus on the control it
    // found.
    await expect(page.locator(':focus')).toContainText('Enable God Mode');
    const skills = page.locator('[data-qelt-panel="combat-skill-tests"]');
    await skills.getByLabel('Apply to:').selectOption('Named Player');
    await skills.getByLabel('Named player', { exact: true }).selectOption('3 | Rook');
    await expect(page.locator('#gameStateLine')).toContainText('Selected: Rook');
    await click(page, 'On Enable God Mode');
    await expect(godMode).toContainText('ON · Rook');
    await expect(page.locator('#latestActivity')).toContainText('Enable God Mode: ');
    await skills.getByLabel('Apply to:').selectOption('All Players');
    // The same switch seen for all players: Rook has it and three don't, so it reads OFF with 1 of
    // 4.
    await expect(godMode).toContainText('OFF · 1/4 ON');
    await click(page, 'Turn Off All Gameplay Toggles');
    await expect(godMode).toContainText('OFF · 0/4 ON');

    await find(page, 'Damage Dealt Multiplier');
    await field(page, 'Damage Dealt Multiplier').fill('5');
    await field(page, 'Apply Settings to').selectOption('Other Players');
    await click(page, 'Apply Settings');
    await expect(page.locator('#combatStatus')).toHaveClass(/ok/);
    // Nova is the host and comes first, so he keeps 1 while the other three get 5.
    expect(party.map((player) => combatOf(player).tuning.damage_dealt)).toEqual([1, 5, 5, 5]);
    await click(page, 'Apply Default Settings');
    await expect(field(page, 'Damage Dealt Multiplier')).toHaveValue('1');

    await find(page, 'Spawn catalog');
    await field(page, 'Spawn catalog').selectOption('Order hover (Hover) [Story] verified');
    await click(page, 'Spawn Selected Vehicle');
    await expect(page.locator('#vehicleStatus')).toHaveText('Order hover appeared for Nova.');

    await find(page, 'Bank Size');
    await field(page, 'Bank Size').fill('2000000');
    await page.locator('#autoInventorySizes').check();
    // The size asked for is above the limit, so all four end at 999,999 and not at 2,000,000.
    // Ticking the box is enough to send it.
    await expect.poll(() => party.map(({ bankSize }) => bankSize)).toEqual(Array(4).fill(999_999));
  });

test('challenges are completed only after a yes, and the panel follows the run to its end', async ({
  page,
  simulator: { pc },
}) => {
  const line = page.locator('#challengeStatus');
  await open(page, 'Complete Category');
  await field(page, 'Category').selectOption('Story challenge flags');
  await expect(line).toHaveText('4 challenge(s) listed.');
  // Takes two entries with one left out between them, which the run later has to report as 2 of 2.
  await page.locator('#challengeListSelect').selectOption([{ index: 0 }, { index: 2 }]);
  const question = page.getByRole('dialog', { name: 'Permanently complete the selected challenges?' });
  await click(page, 'Complete Selected');
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(line).toHaveText('Cancelled.');
  // A paused game takes the order later. Until then the run isn't over.
  pc.faults.set('game.complete_challenges.queued', { value: 3000, times: 1 });
  await click(page, 'Complete Selected');
  await question.getByRole('button', { name: 'Complete' }).click();
  await expect(line).toHaveText('Challenges: finished, 2 of 2.');
  await expect(page.locator('#latestActivity')).toHaveText('Challenges: finished, 2 of 2.');
});

test('a paused game is not asked again and again, and tells the rest when it goes on', async ({
  page,
  simulator: { pc },
}) => {
  const [line, bar] = [page.locator('#challengeStatus'), page.locator('#latestActivity')];
  const nearby = page.locator('#tab-item-pool').getByLabel('Spawn near');
  await open(page, 'Bank Size');
  await page.locator('#autoInventorySizes').check();
  await find(page, 'Complete Category');
  // This run has to be under way before the game is paused, because the panel is to pick it up
  // again afterwards.
  await click(page, 'Complete Non-UVH Challenges');
  await page.getByRole('dialog').getByRole('button', { name: 'Complete' }).click();
  await expect(line).toContainText('running');

  // Time in the game almost stands still, so the queued answers stay open until the clock is moved
  // on by hand.
  pc.game.clock.speed = 0.001;
  pc.faults.set('game.action.queued', { value: 15 });
  await field(page, 'Category').selectOption('Loot');
  await expect(line).toContainText('Queued');
  await find(page, 'Spawn Selected Item Pool');
  await nearby.selectOption('Nearest NPC');
  await expect(bar).toContainText('Queued');
  // Favorites can be saved while the game is paused. Their message is the latest news and must not
  // be pushed aside by old queued ones.
  await find(page, 'Add Map to Favorites');
  await click(page, 'Add Map to Favorites');
  await expect(bar).toHaveText('Added map favorite.');
  // A fixed wait, because the point is that nothing happens and there is no event to wait for.
  await page.waitForTimeout(8000);
  await expect(bar).toHaveText('Added map favorite.');
  await expect(nearby).toHaveValue('npc_nearest');
  // If the page had asked anew on each round, the game would have a long row of orders waiting by
  // now.
  expect(pc.game.waiting).toBeLessThan(5);

  pc.faults.clear();
  pc.game.clock.speed = 1;
  // Jumps past the pause at once. What was asked for before it, the run, the list for "Loot" and
  // the spawn place, then has to arrive.
  pc.game.clock.skip(60_000);
  await expect(line).toHaveText('Challenges: finished, 72 of 72.');
  await expect(page.locator('#challengeListSelect option')).toHaveCount(7);
  expect(pc.game.status().spawn_anchor).toBe('npc_nearest');
});

test('item pools land near the player of the press, until they are cancelled', async ({
  page,
  simulator: { pc },
}) => {
  const pools = page.locator('#tab-item-pool');
  // The player named in each spawn order, in the order sent. Other actions give an empty list and
  // so drop out.
  const receivers = () =>
    pc.log.actions.flatMap(({ action, payload }) =>
      action === 'spawn_itempool' ? [payload.target_player] : [],
    );
  await open(page, 'Spawn Selected Item Pool');
  await pools.getByLabel('Named spawn player').selectOption('1 | Ana');
  await pools.getByLabel('Spawn near').selectOption('selected');
  await page.locator('#itempoolList').selectOption([0, 1, 2, 3, 4, 5, 6, 7].map((index) => ({ index })));
  // Holds up the orders so that the player can be changed and the rest cancelled while the eight
  // are being sent.
  pc.faults.set('game.spawn_itempool.delay', { value: 400 });
  await click(page, 'Spawn Selected Item Pool(s)');
  // Changed in the middle of the sending. The orders that follow must still name Ana, who was
  // chosen when the button was pressed.
  await pools.getByLabel('Named spawn player').selectOption('3 | Rook');
  await expect.poll(() => receivers().length).toBeGreaterThan(2);
  await click(page, 'Cancel Bulk Spawn');
  await expect(page.locator('#latestActivity')).toContainText('The rest was not sent: It was cancelled.');
  expect(receivers().length).toBeLessThan(8);
  // As a set, however many got through before the cancel: one single receiver is allowed.
  expect(new Set(receivers())).toEqual(new Set(['1|Ana']));
});

test('one press does one thing, however long the key is held, and answers no question that opens under it', async ({
  page,
  simulator: { pc },
}) => {
  // Pressing a key down again without letting go makes Playwright send repeats, as a held key
  // does. The key is released once, at the end.
  const hold = async (key: string) => {
    for (let turn = 0; turn < 20; turn++) {
      await page.keyboard.down(key);
      await page.waitForTimeout(20);
    }
    await page.keyboard.up(key);
  };
  const question = page.getByRole('dialog', { name: /^Complete every non-UVHM challenge/ });
  const sent = () => pc.log.actions.map(({ action }) => action);
  await open(page, 'Give Currency');
  // Forgets what opening the page has sent, so that just the orders of this press are counted.
  pc.log.clear();
  await page.locator('#giveCurrencyBtn').focus();
  await hold('Enter');
  await expect(page.locator('#latestActivity')).toContainText('received 1,000,000 cash');
  expect(sent().filter((action) => action === 'give_currency')).toHaveLength(1);

  await find(page, 'Complete Category');
  pc.log.clear();
  const all = page.locator('#challengeCompleteAllBtn');
  await all.focus();
  // The first press opens the question while the key keeps repeating. The repeats must not press
  // the button in it.
  await hold('Enter');
  await expect(question).toBeVisible();
  await page.keyboard.press('Escape');
  // Wherever the second half of a double click falls, it meets the answer.
  await page.addStyleTag({ content: 'dialog [type=submit] { position: fixed; inset: 0 }' });
  // The submit button of the open question now covers the whole window, so the second click lands
  // on it. It must neither answer the question nor send the order.
  await all.dblclick();
  await expect(question).toBeVisible();
  expect(sent()).not.toContain('complete_challenges_all');
});
