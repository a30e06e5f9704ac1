/*
 * End-to-end tests work the phone-sized page against a simulated PC and then compare what the page
 * shows with what that PC holds or has logged. A test seeds the simulator or the browser's
 * storage, opens the page, and usually goes through `connect`, which ends by clearing the PC's
 * log, so later counts start from there. `simulator.pc` is the state both sides share: `faults`
 * delays, queues or refuses chosen commands, and `game` is changed directly to play an edit made
 * on the PC. The order of steps matters because many checks are about replies and edits that
 * overlap.
 */
import type { Page } from '@playwright/test';
import type { Simulator } from '../simulator/simulator';
import { slotAt } from '../src/shared/game/quick_menu';
import { barriers } from './barriers';
import { button, tapNext } from './buttons';
import { expect, test } from './fixtures';
import { connect, goTo } from './phone_page';

test.use({ viewport: { width: 360, height: 780 }, hasTouch: true, isMobile: true });

/**
 * The locator is evaluated anew at each use, so `nth(1)` taken from a stored `rows(...)` finds the
 * second button of the list as it is drawn at that moment.
 */
const rows = (page: Page, id: string) => page.locator(`#${id} button`);
const lastSent = ({ pc }: Simulator) => pc.log.actions.at(-1);
/**
 * Writes a slot of the first page in the game itself, without passing through the phone. Slots
 * count from 0 here and from 1 in the page's texts: slot 3 is reported as "page 1, slot 4".
 */
const assign = ({ pc }: Simulator, slot: number, action: string, more = {}) =>
  pc.game.act('quick_menu_assign_slot', { page: 0, slot, action, ...more });

test('places and pools are chosen offline, and used once there is a game', async ({ page, simulator }) => {
  // The words are typed on the keyboard and not filled into a field, so this works only if the tap
  // leaves the focus in the search box.
  const find = async (words: string) => {
    await page.getByLabel('Find a screen or setting').tap();
    await page.keyboard.type(words);
    await page.keyboard.press('Enter');
  };
  await page.goto('/');
  await find('pools');
  await page.getByLabel('Item pool category').selectOption('Pearl');
  await rows(page, 'poolRows').first().tap();
  await page.locator('#poolCount').fill('25');
  // The pool and the count are set before any connection exists, and the button has to wait for
  // one. The page is not reloaded afterwards, so the spawn near the end of the test must still use
  // Pearl and 25.
  await expect(button(page, 'Spawn Selected Pool')).toBeDisabled();
  await find('map travel');
  await page.getByLabel('Search maps').fill('tuba');
  await rows(page, 'travelMapRows').first().tap();
  await button(page, 'Boss Fight Exit · Tuba_P').tap();

  await connect(page, simulator);
  await goTo(page, 'Travel');
  await page.locator('#travelTarget').selectOption('1 | Ana');
  await button(page, 'Travel to Station').tap();
  // The tap returns before the game has travelled, so the simulator's map is polled and not read
  // once.
  await expect.poll(() => simulator.pc.game.map).toBe('Tuba_P');
  const positions = page.locator('#xyzBookmarkList');
  await expect(positions).toHaveValue('');
  await page.getByLabel('Bookmark name').fill('Boss door');
  await button(page, 'Save Here').tap();
  await expect(positions).toHaveValue('Boss door');
  // The next status, here the one after a new target, leaves the result standing.
  await page.locator('#travelTarget').selectOption('3 | Rook');
  await expect(page.locator('#mobileReadbackStatus')).toContainText('Rook');
  await expect(page.locator('#xyzBookmarkStatus')).toContainText('Boss door');
  await page.locator('#travelTarget').selectOption('1 | Ana');
  // The refusal stays in force until `faults.clear()`. A refresh that fails must leave the list
  // already shown, so "Boss door" is still expected after the dialog is closed.
  simulator.pc.faults.set('game.location_bookmark_list.refuse', { value: 'Still loading.' });
  await button(page, 'Refresh List').tap();
  await button(page, 'OK').tap();
  await expect(positions).toHaveValue('Boss door');
  simulator.pc.faults.clear();
  await page.getByLabel('Bookmark name').fill('Camp');
  await button(page, 'Save Here').tap();
  await expect(page.getByRole('dialog')).toContainText('A saved position is named “Camp” already.');
  await button(page, 'Cancel').tap();
  // Cancelling at the name that is already taken must send nothing. The one logged save is that of
  // "Boss door".
  expect(simulator.pc.log.actions.filter(({ action }) => action === 'location_bookmark_save')).toHaveLength(
    1,
  );
  expect(await barriers(page, '.screen.active')).toEqual([]);

  await goTo(page, 'Pools');
  await button(page, 'Spawn Selected Pool').tap();
  await expect(page.locator('#liveResult')).toHaveText(/^25 × .*pearl.* dropped near Ana\.$/i);
  expect(await barriers(page, '.screen.active')).toEqual([]);
});

test('an item of one player is bookmarked and given to another', async ({ page, simulator }) => {
  // The holes skip seats 0 and 2: `receiver` is party member 1 (Ana) and `owner` is member 3
  // (Rook). Both are picked before anyone leaves, because Rook's seat number changes during the
  // test.
  const [, receiver, , owner] = simulator.pc.game.party;
  await page.goto('/');
  await connect(page, simulator);
  await goTo(page, 'Inv');
  await page.locator('#invTarget').selectOption('3 | Rook');
  await expect(page.locator('#mobileReadbackStatus')).toContainText('Rook');
  // Zoë leaves, and Rook takes her seat.
  simulator.pc.faults.set('party.left', { value: 2 });
  await button(page, 'Backpack Only').tap();
  // The target was chosen as "3 | Rook", but he sits on seat 2 by now. Expecting the length of his
  // own backpack shows that the request follows the player and not the old number.
  await expect(rows(page, 'invRows')).toHaveCount(owner!.backpack.length);
  await rows(page, 'invRows').nth(1).tap();
  await expect(rows(page, 'invRows').nth(1)).toContainText('✓ [BP]');
  await button(page, 'Bookmark').tap();
  await expect(page.locator('#bookmarkSerial')).toHaveValue(owner!.backpack[1]!.serial);
  expect(await barriers(page, '.screen.active')).toEqual([]);

  // What was asked for last stays, though a fuller backpack is read longer.
  simulator.pc.faults.set('game.read_backpack_serials.delay', { value: 1500, times: 1 });
  await page.locator('#invTarget').selectOption('1 | Ana');
  // The wait has to be set up before the tap, or a reply could pass unnoticed. The pattern picks
  // out the backpack request for Ana by its body, since Rook's goes out shortly after it.
  const late = page.waitForResponse((reply) => /backpack.*1\|Ana/.test(reply.request().postData() ?? ''));
  await button(page, 'Backpack Only').tap();
  await page.locator('#invTarget').selectOption('2 | Rook');
  await tapNext(button(page, 'Backpack Only'));
  await expect(page.locator('#invOwner')).toHaveText('Items of 2 | Rook');
  await rows(page, 'invRows').nth(1).tap();
  // Ana's delayed reply has to be in before the test goes on. If it replaced the list, the row
  // marked just above would no longer be Rook's item, and the serial compared at the end would
  // differ.
  await late;

  await page.locator('#invTarget').selectOption('1 | Ana');
  await page.locator('#invSendSelected').tap();
  await expect(page.locator('#liveResult')).toHaveClass('ok');
  const delivery = simulator.pc.log.actions.find(({ action }) => action === 'give_serial_selected');
  // The item comes from the list of Rook, while the target is the one selected last. Changing the
  // target must therefore leave the marked row alone.
  expect(delivery?.payload).toMatchObject({
    serial_text: owner!.backpack[1]!.serial,
    target_player: `1|${receiver!.name}`,
  });
});

test('slots fire with their own values, and edits leave alone what was changed in the game', async ({
  page,
  simulator,
}) => {
  const slots = rows(page, 'quickGrid');
  // The stored target is Rook, yet Ana is selected on the phone when the slot is tapped, and "Ana
  // received 7 eridium." is expected. The amount comes from the slot and the player from the
  // selection.
  await assign(simulator, 3, 'give_currency', {
    command_payload: { currency_kind: 'eridium', amount: 7, target_player: '3|Rook' },
  });
  await assign(simulator, 4, 'kick_player');
  await simulator.pc.game.act('hoard_set_plan', { waves: [{ actor_id: 'AI_Bandit', count: 3 }] });
  await assign(simulator, 8, 'hoard_start');
  await assign(simulator, 7, 'movement_infinite_jump_selected_on', {
    command_payload: { target_player: '3|Rook', infinite_jump_target: '3|Rook' },
  });
  await page.goto('/');
  await connect(page, simulator);
  await goTo(page, 'QM');
  await page.locator('#qmTarget').selectOption('1 | Ana');
  await expect(slots.nth(3)).toHaveText('Give Currency');
  await slots.nth(3).tap();
  await expect(page.locator('#liveResult')).toHaveText('Ana received 7 eridium.');
  await slots.nth(7).tap();
  await expect(page.locator('#liveResult')).toHaveText('Infinite jump on for Ana.');
  // The game's own plan: the phone has none.
  await slots.nth(8).tap();
  await expect(page.locator('#liveResult')).toContainText('Wave 1 of 1');

  // The game has missed a choice, and a slot's command takes whom the game names.
  await page.route('**/action', (route) => route.abort(), { times: 1 });
  // Only one request is aborted. Waiting for its failure before the slot is tapped keeps that
  // abort from hitting the slot's command instead of the choice of player.
  const missed = page.waitForEvent('requestfailed');
  await page.locator('#qmTarget').selectOption('3 | Rook');
  await missed;
  await slots.nth(4).tap();
  await expect(page.locator('#liveResult')).toContainText('Rook');

  await slots.nth(5).tap();
  // A ratio of 1 demands that the whole button is on the 360 by 780 screen once the editor is
  // open, without scrolling.
  await expect(button(page, 'Save Slot')).toBeInViewport({ ratio: 1 });
  await page.getByLabel('Custom label').fill('Vault');
  await page.getByLabel('Search commands').fill('open bank');
  // The slot changes in the game while its editor is open on the phone. Saving must notice this
  // and name the game's "Max All" in a dialog before anything is replaced.
  await assign(simulator, 5, 'max_all');
  await button(page, 'Save Slot').tap();
  await expect(page.getByRole('dialog')).toContainText('Max All');
  await button(page, 'Replace').tap();
  await expect(slots.nth(5)).toHaveText('Vault');
  await button(page, 'Pin Last Command').tap();
  await expect(page.getByRole('dialog')).toContainText('Vault');
  await button(page, 'Cancel').tap();
  await expect(slots.nth(5)).toHaveText('Vault');
  // A slot that is only renamed keeps its command and values, and one that has to wait is followed up.
  await slots.nth(3).tap();
  await page.getByLabel('Custom label').fill('Seven');
  simulator.pc.faults.set('game.quick_menu_assign_slot.queued', { times: 1, value: 100 });
  await button(page, 'Save Slot').tap();
  await expect(page.locator('#quickSyncStatus')).toHaveText('Saved page 1, slot 4.');
  // Only the label was edited, so the command sent must still carry the currency action with its
  // amount of 7.
  expect(lastSent(simulator)?.payload).toMatchObject({
    action: 'give_currency',
    command_payload: { amount: 7 },
  });
  // The phone has not been told of this slot when the layout is changed next. Its edit must take
  // in slot 6 as the game has it, not write back an empty one.
  await assign(simulator, 6, 'max_sdu');
  await page.getByLabel('Show rarity sliders on F7').tap();
  await expect(page.locator('#quickSyncStatus')).toHaveText('Rarity sliders equipped on F7.');
  await expect(slots.nth(6)).not.toHaveClass(/empty/);
  expect(await barriers(page, '.screen.active')).toEqual([]);

  await button(page, 'Clear Page').tap();
  // The page's own button has the same name, so the one that confirms is looked up inside the
  // dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Clear Page' }).tap();
  await expect(page.locator('#quickGrid .empty')).toHaveCount(21);
  expect(lastSent(simulator)).toMatchObject({ action: 'quick_menu_clear_page', payload: { page: 0 } });
});

test('a pin names no guest, and no edit undoes one that a paused game has only taken down', async ({
  page,
  simulator,
}) => {
  const { faults, game } = simulator.pc;
  // Reads the slot from the game's menu and not from the page, so a label that only the phone
  // shows cannot satisfy these checks.
  const held = (slot: number) => slotAt(game.quickMenu(), { page: 0, slot });
  const slots = rows(page, 'quickGrid');
  await page.goto('/');
  await connect(page, simulator);
  await goTo(page, 'Boost');
  await page.getByLabel('Target player').selectOption('1 | Ana');
  await button(page, 'MAX CASH').tap();
  await expect(page.locator('#liveResult')).toHaveText('Ana has the maximum cash.');
  await goTo(page, 'QM');
  await slots.nth(5).tap();
  await expect(page.locator('#quickLastCommand')).toHaveText('Last command: Max Cash');
  await button(page, 'Pin Last Command').tap();
  await expect(slots.nth(5)).toHaveText('Max Cash');
  expect(held(5)).toMatchObject({ action: 'max_currency', label_mode: 'basic', payload: {} });
  // The command was run for Ana, but the pin must drop her, so that the slot later applies to
  // whoever is selected then.
  expect(held(5)?.payload).not.toHaveProperty('target_player');

  // Both kinds of edit are answered as queued, with no limit on how often. The layout is then
  // changed while the slot's save is still waiting, and the later edit must not carry the older
  // state of slot 6.
  for (const action of ['assign_slot', 'set_layout'])
    faults.set(`game.quick_menu_${action}.queued`, { value: 3000 });
  await slots.nth(6).tap();
  await page.getByLabel('Search commands').fill('open bank');
  await button(page, 'Save Slot').tap();
  await expect(page.locator('#quickSyncStatus')).toContainText('Command queued on PC.');
  await page.getByLabel('Show rarity sliders on F7').tap();
  await expect(page.locator('#quickSyncStatus')).toHaveText('Rarity sliders equipped on F7.');
  // This is read once without polling, so it has to come after the status that reports the sliders
  // as equipped.
  expect(held(6)?.action).toBe('open_bank');
  await expect(slots.nth(6)).toHaveText('Open Bank');
});

test('a slot or a player that changes by itself takes no tap at that moment', async ({ page, simulator }) => {
  const { game, log } = simulator.pc;
  const slot = rows(page, 'quickGrid').first();
  await assign(simulator, 0, 'open_bank');
  await page.goto('/');
  await connect(page, simulator);
  await goTo(page, 'QM');
  await page.locator('#qmTarget').selectOption('1 | Ana');
  // The game must have received Ana before the test sets `game.selected` itself further down.
  // Otherwise her choice could arrive late and overwrite Rook.
  await expect.poll(() => game.selected?.name).toBe('Ana');
  await expect(slot).toHaveText('Open Bank');
  // The moment lasts for as long as the test needs.
  const browser = await page.context().newCDPSession(page);
  // Animations run a thousand times slower: one of 300 ms would take 300 seconds. This goes
  // through a DevTools session, which Playwright offers for Chromium browsers only.
  await browser.send('Animation.setPlaybackRate', { playbackRate: 0.001 });

  await assign(simulator, 0, 'kick_player');
  await button(page, 'Pull From Game').tap();
  await expect(slot).toHaveText('kick_player');
  // `force` skips Playwright's wait for an element that is still and can be hit. Without it the
  // tap would be held back until the animation ends, and the very moment under test would be
  // missed.
  await slot.tap({ force: true });
  game.selected = game.party[3];
  await expect(page.locator('#qmTarget')).toHaveValue('3|Rook');
  await slot.tap({ force: true });

  await browser.send('Animation.setPlaybackRate', { playbackRate: 1 });
  // At normal speed an ordinary tap waits until the slot accepts it. Exactly one kick in the log
  // shows that neither of the two forced taps got through.
  await slot.tap();
  await expect(page.locator('#liveResult')).toHaveText('Rook was removed from the party.');
  expect(log.actions.filter(({ action }) => action === 'kick_player')).toHaveLength(1);

  // Nobody takes the place of who leaves.
  await page.locator('#qmTarget').selectOption('1 | Ana');
  await browser.send('Animation.setPlaybackRate', { playbackRate: 0.001 });
  game.seat(game.players[1]!, false);
  await expect(page.locator('#qmTarget')).toHaveValue('');
  // There is no `force` here: the tap succeeds only if this button can be hit even while the
  // slowed animation runs.
  await button(page, 'Pull From Game').tap();
});

test('a refused slot is told at once, and holds up no other', async ({ page, simulator }) => {
  const { faults, game, log } = simulator.pc;
  const slots = rows(page, 'quickGrid');
  const notice = page.getByRole('alert');
  await page.goto('/');
  await connect(page, simulator);
  await goTo(page, 'QM');
  await slots.nth(5).tap();
  await page.getByLabel('Search commands').fill('open bank');
  // The first save is both held for 1.5 seconds and refused, so its refusal arrives while the next
  // slot is being edited.
  faults.set('game.quick_menu_assign_slot.delay', { value: 1500, times: 1 });
  faults.set('game.quick_menu_assign_slot.refuse', { value: 'The slot is locked.', times: 1 });
  await button(page, 'Save Slot').tap();
  await slots.nth(6).tap();
  const label = page.getByLabel('Custom label');
  await label.fill('Ba');
  await expect(notice).toContainText('Save Slot (page 1, slot 6)');
  await expect(notice).toContainText('The slot is locked.');
  // The keys go to whatever has the focus. "Ba" becomes "Bank" only if the notice neither took the
  // focus nor redrew the field.
  await page.keyboard.type('nk');
  await expect(label).toHaveValue('Bank');
  await page.getByLabel('Search commands').fill('open bank');
  await button(page, 'Save Slot').tap();
  await expect(slots.nth(6)).toHaveText('Bank');
  expect(slotAt(game.quickMenu(), { page: 0, slot: 6 })?.action).toBe('open_bank');
  // The refused save and the accepted one make two, so the refusal is not followed by another
  // attempt.
  expect(log.actions.filter(({ action }) => action === 'quick_menu_assign_slot')).toHaveLength(2);
  await expect(notice).toBeVisible();

  // The next slot is saved while the one before it is still on its way, and so is another choice for the same one.
  faults.set('game.quick_menu_assign_slot.delay', { value: 1500 });
  // Slot 8 goes from open bank to max sdu and back. All four saves must go out, which makes 2 + 4
  // = 6 in the log, and the last choice must win although the first had the same value.
  const choices = [
    [7, 'open bank'],
    [8, 'open bank'],
    [8, 'max sdu'],
    [8, 'open bank'],
  ] as const;
  for (const [slot, command] of choices) {
    await slots.nth(slot).tap();
    await page.getByLabel('Search commands').fill(command);
    await tapNext(button(page, 'Save Slot'));
  }
  const saved = () => log.actions.filter(({ action }) => action === 'quick_menu_assign_slot').length;
  await expect.poll(saved).toBe(2 + choices.length);
  for (const slot of [7, 8]) await expect(slots.nth(slot)).toHaveText('Open Bank');

  faults.set('game.quick_menu_set_layout.delay', { value: 1500 });
  const sliders = page.getByLabel('Show rarity sliders on F7');
  // The second tap comes while the first change is still delayed. The final status has to match
  // the second one, which takes the sliders off again.
  for (let taps = 0; taps < 2; taps++) await tapNext(sliders);
  await expect(page.locator('#quickSyncStatus')).toHaveText('Rarity sliders removed from F7.');
});

test('a menu that was changed on both sides loses no slot', async ({ page, simulator }) => {
  const slots = rows(page, 'quickGrid');
  const own = {
    commandId: 'set_level',
    label: 'Level 5',
    payload: { xp_track: 'player', level: 5 },
    renamed: true,
  };
  await page.addInitScript((slot) => {
    // An init script runs at every page load, so `??=` plants the unsent slot only where nothing
    // is stored and leaves alone what the app has saved since.
    localStorage['qelt.mobile.quick.v1'] ??= JSON.stringify({ dirty: true, pages: [{ slots: [slot] }] });
  }, own);
  await page.goto('/');
  await goTo(page, 'QM');
  await expect(slots.first()).toHaveText('Level 5');
  await connect(page, simulator);
  await goTo(page, 'QM');
  await button(page, 'Resolve Sync').tap();
  await button(page, 'Merge changes').tap();
  await button(page, 'Pull From Game').tap();
  await expect(slots.nth(2)).toHaveText('Level 70');

  // Saving the phone's slot is what brings it to the PC.
  await button(page, '5').tap();
  await expect(slots.first()).toHaveText('Level 5');
  const signIn = { contentType: 'text/html', body: '<h1>Welcome to the hotel</h1>' };
  // The sign-in page answers in place of the PC, which never gets this request. The reply is HTML
  // with a success status, so success alone must not count as confirmation.
  await page.route('**/action', (route) => route.fulfill(signIn), { times: 1 });
  // The game has other commands to carry out, so nobody knows whether this one is among them.
  simulator.pc.game.waiting++;
  await button(page, 'Save Slot').tap();
  // At once it is a dialog, later a notice.
  const message = page.locator('[data-about]');
  await expect(message).toContainText('Not confirmed');
  await tapNext(message.getByRole('button'));
  await expect(page.locator('#quickSyncStatus')).toContainText('pending upload to PC');
  await expect(slots.first()).toHaveText('Level 5');
  simulator.pc.game.waiting--;
  await button(page, 'Save Slot').tap();
  // The mark for unsent changes may go only once the PC has confirmed the second save. Waiting for
  // it also makes sure that `lastSent` reads that save.
  await expect
    .poll(() => page.evaluate("JSON.parse(localStorage['qelt.mobile.quick.v1']).dirty"))
    .toBe(false);
  expect(lastSent(simulator)?.payload).toMatchObject({
    page: 4,
    slot: 0,
    custom_label: 'Level 5',
    command_payload: own.payload,
  });
});
