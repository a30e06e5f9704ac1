/*
 * Presses the boosting controls of the desktop page and compares what the page reports with what
 * has changed for the players in a simulated game. A test opens the page, notes cash, levels or
 * item counts by seat, chooses whom to reach, acts, and then compares seat by seat, so a boost
 * that hits the wrong player shows as well as one that is missing. Faults make the game refuse,
 * delay or lose an answer at a chosen command, which opens the moments in which a target could be
 * mixed up. The simulator is set back before each test, since the faults set here are not taken
 * back by the tests themselves.
 */
import type { Page } from '@playwright/test';
import type { Game } from '../simulator/game/game';
import { encodeSerial } from '../simulator/services/serial_format';
import { button, click } from './buttons';
import { expect, test } from './fixtures';
import { showIn } from './in_language';

const result = (page: Page) => page.locator('#boostOutput');
/**
 * A new array of plain numbers in party order, with the host Nova at seat 0. Being a copy, it
 * keeps the old amounts when the game goes on. itemsOf works alike.
 */
const cashOf = (game: Game) => game.party.map(({ currencies }) => currencies.Cash);
const itemsOf = (game: Game) => game.party.map(({ backpack }) => backpack.length);

/**
 * Waits until the page knows all four players; before that, a choice or a run over the party could
 * miss somebody.
 */
async function openClassic(page: Page): Promise<void> {
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1&workspace=classic');
  await expect(page.locator('#bridgeSummary')).toContainText('Players: 4');
}

/**
 * The group is clicked only if its entry is out of sight, as a click on an open group could fold
 * it. The check answers at once, without waiting. Inside, "button" is the sidebar's entry and
 * hides the imported helper of that name.
 */
async function openPage(page: Page, group: string, name: string): Promise<void> {
  const sidebar = page.getByRole('navigation', { name: 'Main workspaces' });
  const button = sidebar.getByRole('button', { name, exact: true });
  if (!(await button.isVisible())) await sidebar.getByText(group, { exact: true }).click();
  await button.click();
}

// Faults go before the restart, so that the new game doesn't begin under one left from the last
// test. The restart also brings levels, cash and backpacks back to their start.
test.beforeEach(({ simulator: { pc } }) => {
  pc.faults.clear();
  pc.log.clear();
  pc.restartGame();
});

test('a boost goes through all players, past one who fails, until somebody else is named', async ({
  page,
  simulator: { pc },
}) => {
  await openClassic(page);
  const before = cashOf(pc.game);
  // Refuses one command only. The run begins with the host, so Nova is the one who fails and the
  // three after her must still be served.
  pc.faults.set('game.max_currency.refuse', { value: 'The purse is stuck.', times: 1 });
  await page.getByRole('group', { name: 'Boost scope' }).getByText('All Players').click();
  await click(page, 'Max Cash');
  await expect(result(page)).toContainText('max_currency finished for All players: 3 ok, 1 failed.');
  await expect(result(page)).toContainText('0 | Nova: FAILED — The purse is stuck.');
  expect(cashOf(pc.game)).toEqual([before[0], 2_147_483_647, 2_147_483_647, 2_147_483_647]);

  // Slows each answer, so that the choice of another player falls into the middle of the run. The
  // wait for "Sending" makes sure that the run has begun by then.
  pc.faults.set('game.give_currency.delay', { value: 700 });
  await click(page, 'Give Currency');
  await expect(result(page)).toContainText('Sending Give Currency');
  await page.locator('#targetSelect').selectOption('3 | Rook');
  await expect(result(page)).toContainText('give_currency cancelled for All players');
  await expect(page.locator('#targetSummary')).toContainText('Boost scope: Named player | 3 | Rook');
});

test('a run over the party is not cut off unasked, and the next start tells whom it missed', async ({
  page,
  simulator: { pc },
}) => {
  await openClassic(page);
  await page.getByRole('group', { name: 'Boost scope' }).getByText('All Players').click();
  // Keeps the first player's command open long enough for the layout to be changed while nobody
  // has been served yet.
  pc.faults.set('game.max_currency.delay', { value: 2000 });
  await click(page, 'Max Cash');
  await click(page, 'New layout');
  await expect(page.getByRole('dialog')).toContainText(
    'Max Cash has not reached these players yet: 0 | Nova',
  );
  // Staying lets the run go on: Nova's answer arrives, so the later notice has a shorter list.
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await expect(result(page)).toContainText('0 | Nova: Nova has the maximum cash.');

  await click(page, 'New layout');
  await click(page, 'Reload anyway');
  // How far the run has come by then depends on timing, so only the last player is certain to be
  // named as missed.
  await expect(page.locator('#keptNotices span')).toHaveText(
    /^Cut off when the page was left: Max Cash has not reached these players yet: .*3 \| Rook\.$/,
  );
  await showIn(page, 'de');
  await expect(page.locator('#keptNotices span')).toHaveText(/^Beim Verlassen der Seite abgebrochen: /);
});

test('whom a control reaches is chosen beside it', async ({ page, simulator: { pc } }) => {
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await openPage(page, 'Character & Progression', 'Levels, XP & Skills');
  // More than one control on the page has this name; a choice made in the first must show in the
  // last as well.
  const applyTo = page.getByRole('combobox', { name: 'Apply to' });
  const levels = () => pc.game.party.map(({ level }) => level);
  const before = levels();
  await applyTo.first().selectOption('1 | Ana');
  await expect(applyTo.last()).toHaveValue('player:1|Ana');
  await click(page, 'Max Character Level');
  await expect(result(page)).toHaveText('Ana has the maximum level.');
  // Only seat 1 may change: the host before it and the two players after it keep their levels.
  expect(levels()).toEqual([before[0], 70, ...before.slice(2)]);

  await applyTo.last().selectOption('Other Players');
  await click(page, 'Max All');
  await expect(page.locator('#latestActivity')).toContainText('Max All finished for Other players: 3 ok');
  // "Other Players" leaves out the host, so three succeed, and Ana, already at 70, stays there.
  expect(levels()).toEqual([before[0], 70, 70, 70]);
});

test('the player who is shown is hit, once, whomever a phone has named', async ({
  page,
  simulator: { pc },
}) => {
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await openPage(page, 'Character & Progression', 'Levels, XP & Skills');
  const applyTo = page.getByRole('combobox', { name: 'Apply to' }).first();
  // Sends the choice to the game past the page. Players are written "3|Rook" here, while the
  // page's options read "3 | Rook".
  const phoneNames = (target_player: string) => pc.game.act('set_target_player', { target_player });
  await applyTo.focus();
  await applyTo.selectOption('1 | Ana');
  // The control opens again when the game has taken the choice. Without this wait, the phone's
  // choice could be overtaken by Ana's.
  await expect(applyTo).toBeEnabled();
  await phoneNames('3|Rook');
  await expect(applyTo).toHaveValue('player:3|Rook');

  // The page has not heard of the next one when the button is pressed.
  const before = pc.game.party.map(({ level }) => level);
  await page.getByLabel('Target Level').fill('5');
  // No wait follows on purpose: the page still shows Rook while the game already has Ana selected.
  await phoneNames('1|Ana');
  await click(page, 'Set Level');
  await expect(page.locator('#latestActivity.ok')).toContainText('Set Level: ');
  // Seat 3 gets level 5 because Rook was on show at the click. Ana at seat 1 is among the first
  // three, who must be unchanged.
  expect(pc.game.party.map(({ level }) => level)).toEqual([...before.slice(0, 3), 5]);
});

test('a player whom the game does not take leaves the one before unharmed', async ({
  page,
  simulator: { pc },
}) => {
  const levels = () => pc.game.party.map(({ level }) => level);
  const before = levels();
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await openPage(page, 'Character & Progression', 'Levels, XP & Skills');
  const applyTo = page.getByRole('combobox', { name: 'Apply to' }).first();
  await applyTo.selectOption('3 | Rook');
  // Rook has to be selected in the game first, for he is the one whom a later command would hit by
  // mistake.
  await expect(page.locator('#gameStateLine')).toContainText('Selected: Rook');
  pc.faults.set('game.set_target_player.refuse', { value: 'Ana is loading.', times: 1 });
  await applyTo.selectOption('1 | Ana');
  await expect(page.locator('#latestActivity')).toContainText('Ana is loading.');
  // A refresh must not make the refused choice look confirmed; Set Level still has to be turned
  // down after it.
  await page.getByRole('button', { name: 'Refresh players' }).first().click();
  await expect(page.locator('#latestActivity')).toContainText('Game connected');
  await page.getByLabel('Target Level').fill('5');
  await click(page, 'Set Level');
  await expect(page.locator('#latestActivity')).toContainText('The game has not confirmed the named player.');
  expect(levels()).toEqual(before);

  // The refusal was good for one time, so the same choice now succeeds and the level goes to Ana,
  // with Rook still untouched.
  await applyTo.selectOption('1 | Ana');
  await click(page, 'Set Level');
  // No message is awaited before this, so the levels are polled until the command has arrived.
  await expect.poll(levels).toEqual([before[0], 5, ...before.slice(2)]);
});

test('two windows boost the party at once, and gifts reach whom they were for, whoever is picked meanwhile', async ({
  context,
  simulator: { pc },
}) => {
  const [one, two] = await Promise.all([context.newPage(), context.newPage()]);
  const windows = [one, two] as const;
  for (const window of windows) await openClassic(window);
  const before = cashOf(pc.game);
  for (const [at, window] of windows.entries()) {
    await window.getByRole('group', { name: 'Boost scope' }).getByText('All Players').click();
    // The first window gives 1 and the second 10. Each player must gain exactly 11: a lost gift
    // would leave 1 or 10, a doubled one 12 or 21.
    await window.locator('#currencyAmount').fill(String(10 ** at));
  }
  await Promise.all(windows.map((window) => click(window, 'Give Currency')));
  for (const window of windows) await expect(result(window)).toContainText('4 ok, 0 failed');
  expect(cashOf(pc.game)).toEqual(before.map((cash) => cash! + 11));
  // Either may be about to kill the player whom it has the game select.
  expect(pc.log.actions.map(({ action }) => action)).not.toContain('set_target_player');

  const items = itemsOf(pc.game);
  await one.locator('#targetSelect').selectOption('1 | Ana');
  await one.getByLabel('Serial Input').fill(encodeSerial('3, 0, 1, 50| 2, 1|| {1} {2}|'));
  // Holds the item back while the other window picks Rook, so the gift is still under way when the
  // game's selection changes.
  pc.faults.set('game.give_serial_selected.delay', { value: 1500 });
  await one.locator('[data-boost-serial-mode="selected"]').click();
  await two.locator('#targetSelect').selectOption('3 | Rook');
  await expect(result(one)).toContainText('1 item(s) on their way to Ana.');
  // The one item lands at seat 1 with Ana, although Rook has been selected since.
  await expect.poll(() => itemsOf(pc.game)).toEqual(items.map((count, seat) => count + (seat === 1 ? 1 : 0)));
  // Both windows and the game go on with whom a person has picked last.
  for (const window of windows) await expect(window.locator('#targetSelect')).toHaveValue('3|Rook');
});

test('whom the user named stays named through a boost for all, and is nobody once a namesake moves up', async ({
  page,
  simulator: { pc },
}) => {
  // Puts a second Ana at seat 2, so that a name alone no longer tells who is meant.
  pc.faults.set('party.namesakes', {});
  await openClassic(page);
  const named = page.locator('#targetSelect');
  await named.selectOption('1 | Ana');
  const scope = page.getByRole('group', { name: 'Boost scope' });
  await scope.getByText('All Players').click();
  await click(page, 'Max Cash');
  await expect(result(page)).toContainText('4 ok, 0 failed');
  const boosting = page.getByRole('region', { name: 'Boosting', exact: true });
  await expect(boosting.getByText('Removes: 1 | Ana')).toBeVisible();
  // Polled, as the selection in the game may follow the page's choice a little later. Comparing
  // the player object itself tells the two Anas apart.
  await expect.poll(() => pc.game.selected).toBe(pc.game.players[1]);
  await expect(named).toHaveValue('1|Ana');

  // The Ana at seat 1 leaves and the other moves up, so "1 | Ana" reads the same but is somebody
  // else. The choice must therefore become empty, not stay by its label.
  pc.faults.set('party.left', { value: 1 });
  await expect(named.getByRole('option')).toHaveText(['Choose player', '0 | Nova', '1 | Ana', '2 | Rook']);
  await expect(named).toHaveValue('');
  // With nobody named the command is turned down in the page, and the second Ana is not kicked in
  // place of the first.
  await click(page, 'Kick Player');
  await expect(result(page)).toHaveText('Choose a named player before sending to Named Player.');
});

// Registers one test for each form of answer, so a failure names the form that isn't understood.
for (const form of ['game.terse', 'game.other-names'])
  test(`a player can be named and boosted in a game that answers in another form (${form})`, async ({
    page,
    simulator: { pc },
  }) => {
    pc.faults.set(form, {});
    await openClassic(page);
    await page.locator('#targetSelect').selectOption('2 | Zoë K');
    await click(page, 'Max Cash');
    await expect.poll(() => cashOf(pc.game)[2]).toBe(2_147_483_647);
    await expect(page.locator('#latestActivity')).toHaveClass(/ok/);
    // Exactly one player at the maximum shows that the boost went to the named one and not to the
    // party.
    expect(cashOf(pc.game).filter((cash) => cash === 2_147_483_647)).toHaveLength(1);
  });

test('a double click gives once, and cancelling the password ends a party run', async ({
  page,
  simulator: { pc },
}) => {
  await openClassic(page);
  const before = cashOf(pc.game);
  await page.getByRole('group', { name: 'Boost scope' }).getByText('All Players').click();
  await page.locator('#currencyAmount').fill('250');
  // Two clicks in quick succession must count as one: each player gains 250, not 500.
  await page.locator('#giveCurrencyBtn').dblclick();
  await expect(result(page)).toContainText('4 ok');
  expect(cashOf(pc.game)).toEqual(before.map((cash) => cash! + 250));

  // The event is dispatched straight to the element, because an ordinary click would wait for the
  // control to be visible.
  await page.locator('[data-dev-scope="nonhost"]').dispatchEvent('click');
  await page.locator('[data-action="chaos_drop_backpack_targeted"]').dispatchEvent('click');
  // Declining the password ends the run for everyone still to come, so the warning lists Ana
  // through to Rook as skipped.
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await expect(page.locator('#latestActivity.warning')).toContainText(/Skipped: 1 \| Ana, .*Rook/);
});

test('an amount is what a person reads, and what is no number is not sent', async ({
  page,
  simulator: { pc },
}) => {
  await openClassic(page);
  await showIn(page, 'de');
  const [host] = cashOf(pc.game);
  const [amount, give] = [page.locator('#currencyAmount'), page.locator('#giveCurrencyBtn')];
  // Found by the upper limit as it is written in German, with dots between the groups.
  const refusal = page.getByRole('alert').filter({ hasText: '2.147.483.647' });
  // Plain conversion in JavaScript would take the empty text as 0 and "0x10" as 16, so both have
  // to be refused as text before they become numbers.
  for (const typed of ['abc', '', '0x10']) {
    await amount.fill(typed);
    await give.click();
    await expect(refusal).toBeVisible();
    await expect(amount).toBeFocused();
  }
  // Dots group the digits in German, so this is one million; the field then shows the bare number
  // that is sent.
  await amount.fill('1.000.000');
  await give.click();
  await expect(refusal).toBeHidden();
  await expect(amount).toHaveValue('1000000');
  await expect(page.locator('#latestActivity.ok')).toContainText('1,000,000');

  // The browser needs this permission before the page may write to the clipboard.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.evaluate('navigator.clipboard.writeText("2 500")');
  // Selects the old amount, so that pasting replaces it instead of adding to it. The arrow key
  // then raises the pasted 2500 to 2501.
  await amount.press('ControlOrMeta+a');
  await amount.press('ControlOrMeta+v');
  await amount.press('ArrowUp');
  await give.click();
  await expect(page.locator('#latestActivity.ok')).toContainText('2,501');
  // 1,000,000 and 2,501 make 1,002,501. A refused entry that was sent after all would show up in
  // this sum.
  expect(cashOf(pc.game)[0]).toBe(host! + 1_002_501);
});

test('two codes with forty copies each ask for the password once and show progress to the end', async ({
  page,
  simulator: { pc },
}) => {
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await openPage(page, 'Items & Loot', 'Give Items by Serial');
  // The seeds give two different serials. With 40 copies of each, a player gets 80 items, which is
  // over the 70 that need no password.
  const codes = [1, 2].map((seed) => encodeSerial(`3, 0, 1, 50| 2, ${seed}|| {1} {2}|`));
  await page.getByLabel('Serial Input').fill(codes.join('\n'));
  await page.getByRole('spinbutton', { name: 'Copies' }).fill('40');
  const before = itemsOf(pc.game);
  await page
    .getByRole('group', { name: 'Send to' })
    .getByRole('button', { name: 'Other Players', exact: true })
    .click();

  const question = page.getByRole('dialog', { name: 'Unlock more than 70 items' });
  // Noted before the delivery begins, to compare with the place of the field once the progress is
  // shown.
  const place = await page.getByLabel('Serial Input').boundingBox();
  await question.getByLabel('Action password').fill(pc.game.password);
  await question.getByRole('button', { name: 'Authorize delivery' }).click();
  const progress = page.getByRole('region', { name: 'Serial Delivery' });
  // Items go out in steps of 16, and which step is seen depends on timing. The full 80 is left
  // out, so the progress has to be caught while it is still sending.
  await expect(progress).toContainText(/Rook: (16|32|48|64)\/80 — Sending/);
  // The progress must not push the field away from under a person who is typing or clicking.
  expect(await page.getByLabel('Serial Input').boundingBox()).toEqual(place);
  await expect(progress).toBeHidden();
  // Seat 0, the host, counts as false and expects nothing; the three others expect 80 each.
  expect(itemsOf(pc.game)).toEqual(before.map((count, seat) => count + (seat ? 80 : 0)));

  // An answer that comes too late says nothing about the items.
  pc.faults.set('game.give_serial_local.lost-reply', { times: 1 });
  // Two codes at one copy each stay below the limit, so no password dialog comes before this
  // delivery.
  await page.getByRole('spinbutton', { name: 'Copies' }).fill('1');
  await page.getByRole('button', { name: 'Local', exact: true }).click();
  await expect(result(page)).toContainText('The command may still arrive');
});

test('a backpack is emptied and given back, never that of a namesake, nor one that can’t be read', async ({
  page,
  simulator: { pc },
}) => {
  // Seats 1 and 2 are both called Ana here. Only the one at seat 2 is chosen, so the other's count
  // shows whether the names were mixed up.
  pc.faults.set('party.namesakes', {});
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await openPage(page, 'Party & AFK', 'Party & Chaos');
  await page.getByRole('combobox', { name: 'Party action target' }).selectOption('2 | Ana');
  await expect(page.locator('#devTargetSummary')).toContainText('2 | Ana');
  const before = itemsOf(pc.game);

  // Both ways of reading a backpack fail once. Without a list of the items nothing could be given
  // back, so nothing may be deleted either.
  for (const read of ['inventory', 'backpack_serials'])
    pc.faults.set(`game.read_${read}.refuse`, { value: 'The player is loading.', times: 1 });
  await click(page, 'Empty Backpack');
  await expect(result(page)).toContainText('Nothing was deleted');
  await expect(result(page)).toContainText('The player is loading.');

  await click(page, 'Empty Backpack');
  await page.getByLabel('Action password').fill(pc.game.password);
  await page.keyboard.press('Enter');
  const memory = page.locator('#deletedBackpackStatus');
  await expect(memory).toContainText('from 1 player(s) — Ana (');
  // Only seat 2 is emptied; the Ana at seat 1 keeps what she had.
  expect(itemsOf(pc.game)).toEqual(before.map((count, seat) => (seat === 2 ? 0 : count)));
  await click(page, 'Undo Empty Backpack');
  // Awaited before the count, which is read only once: the memory is emptied when the items have
  // been given back.
  await expect(memory).toHaveText('Deleted backpack memory empty.');
  expect(itemsOf(pc.game)[2]).toBeGreaterThanOrEqual(before[2]!);
});

test('effects show as the game has them, and fields keep what was typed', async ({
  page,
  simulator: { pc },
}) => {
  await openClassic(page);
  await page.getByRole('spinbutton', { name: 'Multiplier' }).fill('500');
  // The name of such a button includes its state, so finding it as "Off" also checks that the
  // effect wasn't on before.
  await click(page, 'Instant Drops: Off');
  await click(page, 'Combat XP Multiplier: Off');
  const line = page.locator('#liveModsStatus');
  await expect(line).toContainText('Combat XP ON x500 | Drops ON | Holds OFF | Third Person OFF');
  await expect(button(page, 'Instant Drops: On')).toBeVisible();

  await page.getByRole('spinbutton', { name: 'Distance' }).fill('300');
  // Setting the speed redraws nothing that was typed: the distance of 300 is still there to be
  // applied, and the speed stays 5 after that.
  await click(page, '5x');
  await click(page, 'Apply Distance');
  await expect(result(page)).toContainText('"distance": 300');
  await expect(page.getByLabel('Speed', { exact: true })).toHaveValue('5');

  // Makes both ways of copying throw, so the page has none to fall back on. With void the
  // expression yields nothing, as a function can't be handed back to the test.
  await page.evaluate(
    'void (Clipboard.prototype.writeText = document.execCommand = () => { throw new Error() })',
  );
  await click(page, 'Copy Location');
  await expect(page.locator('#latestActivity')).toHaveText('The clipboard could not be written.');

  // Another run of the game starts without them.
  pc.restartGame();
  // The page is not reloaded: it has to notice the new game by itself and drop the state of the
  // old one.
  await expect(button(page, 'Instant Drops: Off')).toBeVisible();
});

test('with the game off, every control says so', async ({ page, simulator: { pc } }) => {
  await openClassic(page);
  pc.faults.set('game.off', {});
  // Lets the page learn that the game is gone before the controls are tried, so each of them meets
  // the same known state.
  await page.locator('#statusBtn').click();
  await expect(page.locator('#bridgeSummary')).toHaveText('The game is not running.');
  // Without some text the serial buttons could complain about the empty field instead of the game.
  await page.getByLabel('Serial Input').fill('@Uanything');
  const live = page.locator('#tab-boosting');
  const commands = live.locator('[data-action], [data-boost-serial-mode], [id$="ToggleBtn"], #setLevelBtn');
  for (const button of await commands.all()) {
    // Emptied before each control; otherwise the message of the one before would satisfy the check
    // for a control that says nothing.
    await result(page).evaluate((node) => node.replaceChildren());
    // Dispatched and not clicked, so that controls which are folded away or out of sight are tried
    // too.
    await button.dispatchEvent('click');
    await expect(result(page)).toContainText(/not running|not connected|offline/i);
  }
});
