import type { Page } from '@playwright/test';
import { encodeSerial } from '../simulator/services/serial_format';
import type { Simulator } from '../simulator/simulator';
import { delay } from '../src/shared/time';
import { button, tapNext } from './buttons';
import { expect, test } from './fixtures';
import { connect, expectMessage, goTo } from './phone_page';

test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });

test.beforeEach(async ({ page }) => {
  await page.goto('/');
});

/** The line that tells what a command did. */
const result = (page: Page) => page.locator('#liveResult');
const cash = ({ pc }: Simulator) => pc.game.players.map(({ currencies }) => currencies.Cash);
const sent = ({ pc }: Simulator) => pc.log.actions.map(({ action }) => action);

test('cash for one player shows in the live values, the log and the game', async ({ page, simulator }) => {
  // A phone whose store is full still does what it is told.
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('The store is full.', 'QuotaExceededError');
    };
    // The game's regular reports never come: what shows was asked for.
    Object.assign(window, { setInterval: () => 0 });
  });
  await connect(page, simulator);
  await goTo(page, 'Boost');
  await page.getByLabel('Target player').selectOption('1 | Ana');
  await expect(page.locator('#mobileReadbackStatus')).toContainText('Ana · ');
  // What a screen reader says anew has no clock in it.
  await expect(page.locator('#mobileReadbackStatus').getByRole('status')).toHaveText('Ana');
  await page.getByLabel('Amount').fill('5oo');
  await button(page, 'Give Currency').press('Enter');
  await expect(page.getByRole('alert')).toHaveText(/^Amount must be a whole number from 0 to /);
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.getByLabel('Amount').fill('500');
  // All events bear the same time, so the second half of a double click may come after the answer on any machine.
  await page.evaluate(() => Object.defineProperty(Event.prototype, 'timeStamp', { value: 0 }));
  await button(page, 'Give Currency').click();
  await expect(result(page)).toHaveText('Ana received 500 cash.');
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  await expect(page.locator('#mobileReadback')).toContainText('Cash43,000');
  await goTo(page, 'Home');
  await expect(page.locator('#recentResult')).toHaveText('give_currency: 1|Ana completed (1/1).');
  expect(cash(simulator)).toEqual([62_500, 43_000, 15_000, 87_500]);
});

test('a boost reaches everybody of its scope, and never a namesake of who left', async ({
  page,
  simulator,
}) => {
  const { faults } = simulator.pc;
  faults.set('party.namesakes', {});
  await connect(page, simulator);
  await goTo(page, 'Boost');
  await page.getByLabel('Boost scope').selectOption('Other players');
  await expect(page.locator('.status-strip')).toContainText('Target 0 | Nova Other players');
  await button(page, 'MAX CASH').tap();
  await expect(result(page)).toHaveText('3/3 · Rook has the maximum cash.');
  expect(cash(simulator)).toEqual([62_500, 2_147_483_647, 2_147_483_647, 2_147_483_647]);

  await page.getByLabel('Target player').selectOption('1 | Ana');
  await page.getByLabel('Boost scope').selectOption('Named player');
  // No report may tell the phone before the tap.
  let release = () => {};
  const tapped = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(/\/status(\?|$)/, (route) => tapped.then(() => route.continue()));
  faults.set('party.left', { value: 1 });
  simulator.pc.log.clear();
  await button(page, 'MAX ERIDIUM').tap();
  release();
  await expectMessage(page, '1|Ana left the party; stopped.');
  expect(sent(simulator)).not.toContain('max_eridium');
  // The next report of the game knows only the other Ana.
  await expect(page.getByLabel('Target player')).toHaveValue('');
  await button(page, 'MAX ERIDIUM').tap();
  await expectMessage(page, 'Select a current player first.');
});

test('nothing moves under the hand while a boost goes on for so long that the values grow old', async ({
  page,
  simulator,
}) => {
  await page.setViewportSize({ width: 360, height: 780 });
  await connect(page, simulator);
  await goTo(page, 'Boost');
  await page.getByLabel('Target player').selectOption('1 | Ana');
  await expect(page.locator('#mobileReadback')).toContainText('Cash42,500');
  await page.getByText('Vault-card ranks').tap();
  await page.getByLabel('Boost scope').selectOption('All players');
  simulator.pc.faults.set('game.max_all.delay', { value: 4000, times: 1 });
  await button(page, 'MAX ALL').tap();
  const place = await button(page, 'MAX SDU').boundingBox();
  await page.evaluate(() => {
    const now = Date.now.bind(Date);
    Date.now = () => now() + 15_000;
  });
  await expect(page.locator('#mobileReadbackStatus')).toContainText('Waiting for a current reading');
  await expect(page.locator('#mobileReadback')).toContainText('CashEridium');
  expect(await button(page, 'MAX SDU').boundingBox()).toEqual(place);
  // What is still under way would reach the next test's game.
  await expect(result(page)).toHaveClass('ok');
});

test('plain buttons and quick slots reach the player in the header, whomever the game selects', async ({
  page,
  simulator,
}) => {
  const { game, faults } = simulator.pc;
  const rook = game.party[3];
  for (const [slot, action] of ['devperk_2', 'open_bank'].entries())
    await game.act('quick_menu_assign_slot', { page: 0, slot, action });
  await connect(page, simulator);
  await goTo(page, 'Boost');
  await page.getByLabel('Target player').selectOption('2 | Zoë K');
  await expect(page.locator('#mobileReadbackStatus')).toContainText('Zoë K · ');
  game.selected = rook;
  await button(page, 'Give 1M Cash').tap();
  await expect(result(page)).toHaveText('Zoë K received 1,000,000 cash.');
  await goTo(page, 'QM');
  // Ana leaves, and Zoë takes her seat.
  await expect.poll(() => game.selected).toBe(rook);
  faults.set('party.left', { value: 1 });
  await button(page, 'Give 100k Eridium').tap();
  await expect(result(page)).toHaveText('Zoë K received 100,000 eridium.');
  // The desktop tools may need the selection meanwhile.
  await expect.poll(() => game.selected).toBe(rook);
  simulator.pc.log.clear();
  await button(page, 'Open Bank').tap();
  await expect.poll(() => sent(simulator)).toEqual(['open_bank']);
});

test('a chosen player stays chosen through a restart of the game and an absence, and nobody gets what is his', async ({
  page,
  simulator,
}) => {
  const { faults } = simulator.pc;
  const target = page.locator('#qmTarget');
  const kick = page.locator('#quickGrid button').first();
  await connect(page, simulator);
  await goTo(page, 'QM');
  await target.selectOption('1 | Ana');
  await expect.poll(() => simulator.pc.game.selected?.name).toBe('Ana');
  faults.set('game.off', {});
  await expect(target).toHaveText('No players loaded');
  simulator.pc.restartGame();
  const { game } = simulator.pc;
  const [, ana, , rook] = game.players;
  await game.act('quick_menu_assign_slot', { page: 0, slot: 0, action: 'kick_player' });
  const journey = { action: 'travel_to_map', command_payload: { travel_map: 'Tuba_P' } };
  await game.act('quick_menu_assign_slot', { page: 0, slot: 1, ...journey });
  faults.clear();
  await expect(target).toHaveValue('1|Ana');

  const items = () => [ana, rook].map((player) => player!.backpack.length);
  const [ofAna, ofRook] = items();
  const gift = { serial_text: encodeSerial('8, 0, 1, 20| 2, 7|| {5}|'), target_player: '3|Rook' };
  await game.act('give_serial_selected', gift);
  await button(page, 'Repeat Last Drop').tap();
  await expect(result(page)).toContainText('on their way to Ana.');
  game.clock.skip(60_000);
  game.status();
  expect(items()).toEqual([ofAna! + 1, ofRook! + 1]);

  await game.act('set_target_player', { target_player: '1|Ana' });
  await expect(page.locator('#mobileReadbackStatus')).toContainText('Ana');
  // The game selects somebody else when Ana leaves.
  await game.act('set_target_player', { target_player: '3|Rook' });
  game.seat(ana!, false);
  await kick.tap();
  await expectMessage(page, 'player');
  await expect(target).toHaveValue('');
  await kick.tap();
  await expectMessage(page, 'Select a target player first');
  expect(rook!.present).toBe(true);
  // The others travel on without her, and what was dropped for all of them is dropped again.
  await game.act('drop_all_shinies', {});
  await button(page, 'Repeat Last Drop').tap();
  await expect(result(page)).toHaveText('All shinies dropped.');
  await page.locator('#quickGrid button').nth(1).tap();
  await expect.poll(() => game.map).toBe('Tuba_P');
  game.seat(ana!, true);
  await expect(target).toHaveValue('3|Ana');
});

test('a run of the Windows tools goes on out of sight, and each side knows who is there after a change', async ({
  page,
  simulator,
}) => {
  const { game } = simulator.pc;
  const launched = () => sent(simulator).filter((action) => action === 'chaos_launch').length;
  await connect(page, simulator);
  await goTo(page, 'Home');
  await button(page, 'Open all Windows tools').tap();
  const tools = page.frameLocator('#desktopToolsFrame');
  await expect(tools.locator('#bridgeSummary')).toContainText('Players: 4');
  // The game leaves each choice of player to its next tick.
  simulator.pc.faults.set('game.set_target_player.queued', { value: 500 });
  await tools.locator('#devTargetAllBtn').dispatchEvent('click');
  await tools.locator('[data-action="chaos_launch"]').dispatchEvent('click');
  await button(page, '‹ Phone controls').tap();
  await expect.poll(launched).toBe(4);

  await button(page, 'Open all Windows tools').tap();
  game.seat(game.players[2]!, false);
  await button(page, '‹ Phone controls').tap();
  await goTo(page, 'Boost');
  await page.getByLabel('Boost scope').selectOption('All players');
  await button(page, 'MAX CASH').tap();
  await expect(result(page)).toHaveText('3/3 · Rook has the maximum cash.');
});

test('only confirmed serials are sent, and only to somebody who is there', async ({ page, simulator }) => {
  const serial = encodeSerial('8, 0, 1, 20| 2, 7|| {5}|');
  const field = page.getByLabel('Serials', { exact: true });
  await connect(page, simulator);
  await goTo(page, 'Boost');
  await field.fill(serial.replace('@U', '@U '));
  await button(page, 'Validate').tap();
  await expect(page.getByText('Serial text contains an invalid value.')).toBeVisible();
  await button(page, 'Confirm').tap();
  await expectMessage(page, 'Validate the @U serials first.');
  await button(page, 'Named Player').tap();
  await expectMessage(page, 'Validate and Confirm the @U serials before sending.');
  expect(sent(simulator)).toEqual([]);

  await field.fill(serial);
  await button(page, 'Confirm').tap();
  await page.getByLabel('Copies').locator('visible=true').fill('2');
  await button(page, 'Named Player').tap();
  await expect(result(page)).toHaveText('2 item(s) on their way to Nova.');
  expect(sent(simulator)).toEqual(['give_serial_selected']);

  simulator.pc.faults.set('party.empty', {});
  await expect(page.getByLabel('Target player')).toHaveText('No players loaded');
  simulator.pc.log.clear();
  const refused = encodeSerial('8, 0, 1, 30| 2, 7|| {5}|');
  await field.fill(refused);
  await button(page, 'Confirm').tap();
  await button(page, 'Named Player').tap();
  await expectMessage(
    page,
    'Select a target player first. Tap Connect while in-game to load the party list.',
  );
  await button(page, 'MAX ALL').tap();
  await expectMessage(page, 'Select a current player first.');
  expect(sent(simulator)).toEqual([]);

  // What was refused is still to be sent, and stays beside what comes from another screen.
  simulator.pc.faults.clear();
  await expect(page.getByLabel('Target player')).toHaveValue('0|Nova');
  await goTo(page, 'Inv');
  await button(page, 'Backpack Only').tap();
  await page.locator('#invRows button').first().tap();
  await button(page, 'Use in Boost Sender').tap();
  await expect(field).toHaveValue(`${refused}\n${simulator.pc.game.host!.backpack[0]!.serial}`);
});

test('a command whose outcome is open is neither called done nor sent again', async ({ page, simulator }) => {
  const { faults } = simulator.pc;
  await connect(page, simulator);
  await goTo(page, 'Boost');
  faults.set('gateway.off', {});
  await button(page, 'Drop All Shinies').tap();
  await expect(page.getByRole('dialog')).not.toContainText('may still arrive');
  await expectMessage(page, 'Could not reach the game on this Wi‑Fi.');
  faults.clear();
  // The game does its work, and then the connection breaks.
  await page.route('**/action', async (route) => {
    await route.fetch();
    await route.abort('connectionreset');
  });
  await button(page, 'Drop All Shinies').tap();
  await expectMessage(page, 'The command may still arrive: check the game before you send it again.');
  await page.unroute('**/action');
  faults.set('game.give_currency.queued', { times: 1 });
  await button(page, 'Give Currency').tap();
  await expect(result(page)).toHaveText('Queued until the game has time.');
  await expect(page.locator('#recentResult')).toHaveText('give_currency: 0|Nova queued (1/1).');
  expect(sent(simulator)).toEqual(['drop_all_shinies', 'give_currency']);
});

test('movement commands are picked with a double tap and run together', async ({ page, simulator }) => {
  await goTo(page, 'Move');
  await page.getByLabel('Walk Speed').fill('900');
  await button(page, 'Save Preset').tap();
  await expect(result(page)).toContainText('Preset saved locally.');
  await page.reload();
  await connect(page, simulator);
  await goTo(page, 'Move');
  await button(page, 'Apply to Target').tap();
  await expect(result(page)).toHaveText('Movement settings are applied for Nova.');
  expect(simulator.pc.log.actions.at(-1)?.payload).toMatchObject({
    movement_walk_speed: 900,
    target_player: '0|Nova',
  });

  // The game is slow: the second tap comes while the first one's command still runs.
  simulator.pc.faults.set('game.movement_teleport_to_slot.delay', { value: 600, times: 1 });
  await button(page, 'To P3').dblclick();
  await expect(page.getByText('1 movement action(s) selected.')).toBeVisible();
  await expect(result(page)).toHaveText('Nova moved to Zoë K.');
  // What a long press does.
  await button(page, 'Moon').click({ button: 'right' });
  simulator.pc.log.clear();
  simulator.pc.faults.set('game.movement_preset_moon.refuse', { value: 'Not on this map.' });
  await button(page, 'Run Selected Actions').tap();
  await expectMessage(page, 'Moon: Not on this map.');
  await expect(result(page)).toHaveText('Nova moved to Zoë K.');
  expect(sent(simulator)).toEqual(['movement_preset_moon', 'movement_teleport_to_slot']);
});

test('whoever is chosen and whatever is typed meanwhile, a press means what stood there', async ({
  page,
  simulator,
}) => {
  const { faults, log } = simulator.pc;
  const target = page.locator('#movementTarget');
  await connect(page, simulator);
  await goTo(page, 'Move');
  await target.selectOption('1 | Ana');
  for (const name of ['Moon', 'Selected ON', 'To P3']) await button(page, name).click({ button: 'right' });
  faults.set('game.movement_preset_moon.delay', { value: 600 });
  await button(page, 'Run Selected Actions').tap();
  await target.selectOption('3 | Rook');
  await tapNext(button(page, 'Run Selected Actions'));
  await expect(result(page)).toHaveText('Rook moved to Zoë K.');
  const moves = log.actions.filter(({ action }) => action === 'movement_teleport_to_slot');
  expect(moves.map(({ payload }) => payload.target_player)).toEqual(['1|Ana', '3|Rook']);
  await expect(target).toHaveValue('3|Rook');

  await goTo(page, 'Travel');
  const name = page.getByLabel('Bookmark name');
  await name.fill('Farm');
  faults.set('game.location_bookmark_list.delay', { value: 600 });
  await button(page, 'Save Here').tap();
  await name.fill('Camp');
  await expect(result(page)).toHaveText('Saved “Farm”.');
  expect(log.actions.at(-1)?.payload).toEqual({ bookmark_name: 'Farm' });
  await button(page, 'Save Here').tap();
  await expect(page.getByRole('dialog')).toContainText('Camp');
});

test('a run over the party names who was served, who waits and who got nothing', async ({
  page,
  simulator,
}) => {
  const { faults } = simulator.pc;
  await connect(page, simulator);
  await goTo(page, 'Boost');
  await page.getByLabel('Boost scope').selectOption('All players');
  faults.set('game.max_currency.queued', { times: 1 });
  await button(page, 'MAX CASH').tap();
  await expect(result(page)).toHaveText('Done for: 1|Ana, 2|Zoë K, 3|Rook Still queued for: 0|Nova');
  await expect(result(page)).toHaveClass('warning');

  // Zoë leaves while the first player is served.
  await page.route('**/action', (route) => {
    faults.set('party.left', { value: 2 });
    return route.continue();
  });
  await button(page, 'MAX SDU').tap();
  await expectMessage(page, 'Done for: 0|Nova, 1|Ana Not done for: 2|Zoë K, 3|Rook');

  await button(page, 'Load challenges').tap();
  const challenges = page.locator('#challengeList option');
  await expect(challenges).not.toHaveCount(0);
  faults.set('game.challenge_catalog_list.queued', {});
  await button(page, 'Load challenges').click();
  await expect(result(page)).toHaveText('Queued until the game has time.');
  await expect(result(page)).toHaveClass('warning');
  await expect(challenges).not.toHaveCount(0);
});

test('a boost for several is not sent to the party of a while ago, nor by a phone that has slept', async ({
  page,
  simulator,
}) => {
  await connect(page, simulator);
  await goTo(page, 'Boost');
  await page.getByLabel('Boost scope').selectOption('All players');
  await page.route('**/status', (route) => route.abort());
  await button(page, 'MAX CASH').tap();
  await expectMessage(page, 'Could not reach the game');
  expect(sent(simulator)).toEqual([]);
  await page.unroute('**/status');

  await page.route('**/action', async (route) => {
    await page.evaluate(() => {
      const wakesAt = Date.now() + 300_000;
      Date.now = () => wakesAt;
    });
    await route.continue();
  });
  await button(page, 'MAX CASH').tap();
  await expectMessage(page, 'The phone was asleep');
  expect(sent(simulator)).toEqual(['max_currency']);

  await goTo(page, 'Move');
  for (const name of ['Selected ON', 'To P3']) await button(page, name).click({ button: 'right' });
  simulator.pc.log.clear();
  await button(page, 'Run Selected Actions').tap();
  await expectMessage(page, 'Not sent: To P3');
  expect(sent(simulator)).toEqual(['movement_infinite_jump_selected_on']);
});

test('a lost game is told on the screen in use, and ends a batch at its first command', async ({
  page,
  simulator,
}) => {
  await connect(page, simulator);
  await goTo(page, 'Move');
  await button(page, 'Select All').tap();
  simulator.pc.faults.set('game.off', {});
  await button(page, 'Run Selected Actions').tap();
  await expectMessage(page, 'The game is not running');
  await expect(page.locator('#linkNotice')).toHaveText('The game is not running, or still loading.');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await goTo(page, 'Boost');
  await button(page, 'MAX ALL').tap();
  await expectMessage(page, 'The game is not running, or still loading.');
});

test('each of several quick presses is carried out, and means the place and the player of its moment', async ({
  page,
  simulator,
}) => {
  const { faults, game } = simulator.pc;
  await connect(page, simulator);
  await goTo(page, 'Travel');
  await page.getByLabel('Saved positions').selectOption({ value: 'Camp' });
  await page.getByLabel('Bookmark name').fill('Farm');
  const before = { ...game.host!.position };
  // On a slow line, the phone takes a while to see whether the name is free.
  faults.set('game.location_bookmark_list.delay', { value: 700 });
  await button(page, 'Save Here').tap();
  await button(page, 'Go Selected').tap();
  await expect(result(page)).toHaveText('Moved to “Camp”.');
  const saved = Object.fromEntries(game.status().location_bookmarks!.map((place) => [place.name, place]));
  expect(saved.Farm).toEqual({ name: 'Farm', ...before });
  expect(saved.Camp).toEqual({ name: 'Camp', ...game.host!.position });

  // One button, two players; and the last press of an impatient hand is none of its own.
  await goTo(page, 'Boost');
  faults.set('game.give_currency.delay', { value: 1500 });
  const target = page.getByLabel('Target player');
  for (const player of ['1 | Ana', '2 | Zoë K', '2 | Zoë K']) {
    await target.selectOption(player);
    await tapNext(button(page, 'Give Currency'));
  }
  await expect(result(page)).toHaveText('Zoë K received 1,000,000 cash.');
  const given = simulator.pc.log.actions.filter(({ action }) => action === 'give_currency');
  expect(given.map(({ payload }) => payload.target_player)).toEqual(['1|Ana', '2|Zoë K']);

  // Switched on, off and on again means on.
  await goTo(page, 'Move');
  simulator.pc.log.clear();
  faults.set('game.movement_infinite_jump_all_on.delay', { value: 2500, times: 1 });
  for (const name of ['All ON', 'All OFF', 'All ON']) await tapNext(button(page, name));
  const switched = ['on', 'off', 'on'].map((way) => `movement_infinite_jump_all_${way}`);
  await expect.poll(() => sent(simulator)).toEqual(switched);

  // So does a level that is corrected, and then the first one again.
  await goTo(page, 'Boost');
  faults.set('game.set_level.delay', { value: 2500, times: 1 });
  for (const level of ['50', '60', '50']) {
    await page.getByLabel('Level').first().fill(level);
    await tapNext(button(page, 'Set Level'));
  }
  const levels = () => simulator.pc.log.actions.flatMap(({ payload }) => payload.level ?? []);
  await expect.poll(levels).toEqual([50, 60, 50]);

  // A boost goes over the whole party for a while. What is meant for nobody in particular doesn't wait for it, nor does
  // a look into a backpack.
  await page.getByLabel('Boost scope').selectOption('All players');
  simulator.pc.log.clear();
  faults.set('game.max_currency.delay', { value: 1500 });
  for (const name of ['MAX CASH', 'MAX ERIDIUM', 'Drop All Shinies']) await tapNext(button(page, name));
  await goTo(page, 'Inv');
  await button(page, 'Refresh Inventory').tap();
  await expect(result(page)).toHaveText('4/4 · Rook has the maximum eridium.');
  const orders = sent(simulator);
  for (const order of ['drop_all_shinies', 'read_inventory']) {
    expect(orders).toContain(order);
    expect(orders.indexOf(order)).toBeLessThan(orders.lastIndexOf('max_currency'));
  }
  expect(orders.lastIndexOf('max_currency')).toBeLessThan(orders.indexOf('max_eridium'));
});

test('a press on its way keeps its player and its name, and waits for no reading', async ({
  page,
  simulator,
}) => {
  const { faults, game } = simulator.pc;
  await game.act('quick_menu_assign_slot', { page: 0, slot: 0, action: 'kick_player' });
  await connect(page, simulator);
  await goTo(page, 'QM');
  await page.locator('#qmTarget').selectOption('1 | Ana');
  await page.route('**/action', async (route) => {
    const { action } = route.request().postDataJSON();
    if (action === 'kick_player') await delay(1500);
    // A full backpack takes its time.
    if (action !== 'read_inventory') await route.continue();
  });
  await page.locator('#quickGrid button').first().tap();
  // The game kicks whom it selects.
  await expect.poll(() => game.selected?.name).toBe('Ana');
  await page.locator('#qmTarget').selectOption('3 | Rook');
  await expect(result(page)).toHaveText('Ana was removed from the party.');
  await expect.poll(() => game.selected?.name).toBe('Rook');

  await goTo(page, 'Travel');
  await page.getByLabel('Saved positions').selectOption({ value: 'Camp' });
  faults.set('game.location_bookmark_go.delay', { value: 1000 });
  await button(page, 'Go Selected').tap();
  await button(page, 'Save Here').tap();
  await page.getByLabel('Bookmark name').fill('Farm');
  await expect(page.getByRole('dialog')).toContainText('A saved position is named “Camp” already.');
  await tapNext(button(page, 'Cancel'));
  // Whoever has chosen another position meanwhile keeps it.
  faults.set('game.location_bookmark_save.delay', { value: 1000, times: 1 });
  await page.getByLabel('Bookmark name').fill('Cave');
  await button(page, 'Save Here').tap();
  await page.getByLabel('Saved positions').selectOption({ value: 'Camp' });
  await expect(result(page)).toHaveText('Saved “Cave”.');
  await expect(page.locator('#xyzBookmarkStatus')).toHaveText('Saved “Cave”.');
  await expect(page.getByLabel('Saved positions')).toHaveValue('Camp');
  await page.getByLabel('Bookmark name').fill('Farm');

  await goTo(page, 'Inv');
  await button(page, 'Refresh Inventory').tap();
  await goTo(page, 'Travel');
  await button(page, 'Save Here').tap();
  await expect(result(page)).toHaveText('Saved “Farm”.');
  await expect(page.locator('#invStatus')).toHaveText('Reading inventory…');
});

test('a late refusal names its button, takes no key, and goes with the next try', async ({
  page,
  simulator,
}) => {
  const { faults } = simulator.pc;
  await connect(page, simulator);
  await goTo(page, 'Boost');
  const refusal = page.getByRole('alert').filter({ hasText: 'The player is still loading.' });
  const refuseIn = async (value: number) => {
    faults.set('game.max_sdu.delay', { value, times: 1 });
    faults.set('game.max_sdu.refuse', { value: 'The player is still loading.', times: 1 });
    await tapNext(button(page, 'MAX SDU'));
  };
  // Right after the next press, whose answer it is not.
  await refuseIn(800);
  await page.getByLabel('Amount').fill('500');
  await button(page, 'Give Currency').tap();
  await expect(result(page)).toHaveText('Nova received 500 cash.');
  await expect(refusal).toContainText('MAX SDU');
  await button(page, 'MAX SDU').tap();
  await expect(refusal).toHaveCount(0);
  await expect(result(page)).toContainText('storage deck upgrades');
  expect(cash(simulator)[0]).toBe(63_000);

  // Over a question it can be closed, and the question stays.
  await page.locator('#challengeCategory').fill('combat');
  await refuseIn(1500);
  await button(page, 'Complete category').tap();
  await tapNext(refusal.getByRole('button'));
  await expect(refusal).toHaveCount(0);
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).tap();

  // The game takes no category for all of them.
  await page.locator('#challengeCategory').fill('');
  await button(page, 'Complete category').tap();
  await expectMessage(page, 'Enter a category first.');
  expect(sent(simulator)).not.toContain('complete_challenges');
  // Nor does the answer pass for a late one after a category has been completed.
  await page.locator('#challengeCategory').fill('Combat');
  await button(page, 'Complete category').tap();
  await tapNext(page.getByRole('dialog').getByRole('button', { name: 'Complete' }));
  await expect.poll(() => sent(simulator)).toContain('complete_challenges');
  await page.locator('#challengeCategory').fill('');
  await button(page, 'Complete category').tap();
  await expect(page.getByRole('dialog')).toContainText('Enter a category first.');
});
