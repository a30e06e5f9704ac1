import { barriers } from './barriers';
import { tap, tapNext } from './buttons';
import { expect, test } from './fixtures';
import { connect, goTo } from './phone_page';

test.use({ viewport: { width: 360, height: 780 }, hasTouch: true, isMobile: true });

test('a lobby is set up offline, started with the password, watched and stopped', async ({
  page,
  simulator,
}) => {
  const { game } = simulator.pc;
  const status = page.locator('#afkMobileStatus');
  await page.goto('/');
  await goTo(page, 'Lobby');
  await expect(page.locator('#afkMobileStart')).toBeDisabled();
  await page.getByText('Boosts and loot settings').tap();
  // The page scrolls, and brings the next box under the finger.
  for (const boost of ['level', 'loot', 'auto_kick']) await tapNext(page.locator(`[data-afk="${boost}"]`));
  await page.locator('#afkMode').selectOption('all');
  await page.locator('#afkPool').fill('@Ugr1\n'.repeat(71));
  await page.reload();

  await connect(page, simulator);
  await goTo(page, 'Lobby');
  await page.getByText('Boosts and loot settings').tap();
  await page.locator('#afkKickDelay').fill('2.5');
  await tap(page, 'Start AFK Lobby');
  await expect(page.getByRole('alert')).toContainText('must be a whole number from 0 to 1,440.');
  await page.locator('#afkKickDelay').tap();
  await page.locator('#afkKickDelay').fill('2');
  await tap(page, 'Start AFK Lobby');
  await expect(page.getByRole('dialog')).toContainText('Password');
  await page.getByLabel('Password', { exact: true }).fill(game.password);
  await tap(page, 'Unlock');
  await expect(page.locator('#afkMobileStop')).toBeEnabled();
  await expect(page.locator('#afkPool')).toBeDisabled();
  expect(await page.evaluate("localStorage['qelt.mobile.afk.v1']")).not.toContain('password');

  game.clock.skip(10_000);
  await tap(page, 'Open SHiFT');
  await expect(page.locator('#afkShiftLine')).toHaveText('SHiFT connected · accepter running');
  await expect(page.locator('#afkLog')).toContainText('Loot: OK');
  expect(game.players[1]!.level).toBe(70);
  expect(await barriers(page)).toEqual([]);
  await page.route('**/action', (route) => route.abort('connectionreset'), { times: 1 });
  await tap(page, 'Close SHiFT');
  await expect(page.locator('#liveResult')).toContainText('The command may still arrive');
  await tap(page, 'Stop AFK Lobby');
  await expect(status).toHaveText('AFK lobby is off.');
});

test('codes that are ticked in the catalogue join the loot behind what was typed', async ({ page }) => {
  await page.goto('/');
  const { entries } = await (await page.request.get('/Qeltmod_ryx_codes.json')).json();
  const { name, serial } = entries[0];
  await goTo(page, 'Codes');
  await page.getByLabel('Search codes').fill(`${name} ${serial.slice(-12)}`);
  await page.getByRole('checkbox', { name: `Select ${name}` }).check();
  await goTo(page, 'Lobby');
  await page.getByText('Boosts and loot settings').tap();
  await page.locator('#afkGuaranteed').fill('@Ugr1');
  await tap(page, 'Bookmarks → guaranteed');
  await expect(page.locator('#afkAddStatus')).toHaveText('Select items in Bookmarks first.');
  await tap(page, 'Catalog selection → guaranteed');
  await expect(page.locator('#afkGuaranteed')).toHaveValue(`@Ugr1\n${serial}`);
  await expect(page.locator('[data-afk="loot"]')).toBeChecked();
});

test('a lobby that was started on the PC starts again as it was, and the phone’s own settings are kept', async ({
  page,
  simulator,
}) => {
  const { game, faults, log } = simulator.pc;
  const pool = page.locator('#afkPool');
  const status = page.locator('#afkMobileStatus');
  await page.goto('/');
  await goTo(page, 'Lobby');
  await page.getByText('Boosts and loot settings').tap();
  await pool.fill('@Umine');
  const settings = { level: true, level_amount: 50, kick_exempt_names: 'Rook', codes: '@Utheirs' };
  await game.act('afk_lobby_start', settings);
  await connect(page, simulator);
  await goTo(page, 'Lobby');
  await expect(pool).toHaveValue('@Utheirs');
  // The game is done before the phone looks: the lobby's word comes all the same.
  faults.set('game.afk_lobby_stop.queued', { value: 1, times: 1 });
  await tap(page, 'Stop AFK Lobby');
  await expect(status).toHaveText('AFK lobby is off.');

  await page.reload();
  await goTo(page, 'Lobby');
  await expect(page.getByText('Starts with the settings of the last lobby')).toBeVisible();
  await tap(page, 'Start AFK Lobby');
  await expect(status).toHaveText('Waiting for guests.');
  expect(log.actions.at(-1)?.payload).toMatchObject({ ...settings, auto_accept: false });
  await tap(page, 'Stop AFK Lobby');
  await page.getByText('Boosts and loot settings').tap();
  await expect(pool).toBeDisabled();
  await tap(page, 'Use this phone’s settings');
  await expect(pool).toHaveValue('@Umine');

  // It may differ only in what the phone has no field for.
  await tap(page, 'Start AFK Lobby');
  await tap(page, 'Stop AFK Lobby');
  await expect(status).toHaveText('AFK lobby is off.');
  const own = log.actions.find(({ payload }) => payload.codes === '@Umine')?.payload;
  await game.act('afk_lobby_start', { ...own, vault_levels: true });
  await tap(page, 'Stop AFK Lobby');
  await tap(page, 'Start AFK Lobby');
  await expect(status).toHaveText('Waiting for guests.');
  expect(log.actions.at(-1)?.payload).toEqual({ ...own, vault_levels: true });
});

test('codes that were typed on the phone outlast every lobby of the PC, and go only after a question', async ({
  page,
  simulator,
}) => {
  const { game } = simulator.pc;
  const pool = page.locator('#afkPool');
  const status = page.locator('#afkMobileStatus');
  const stop = async () => {
    await tapNext(page.locator('#afkMobileStop'));
    await expect(status).toHaveText('AFK lobby is off.');
  };
  const playOnPc = async (codes: string) => {
    await game.act('afk_lobby_start', { codes });
    await expect(pool).toHaveValue(codes);
    await stop();
    await expect(pool).toBeDisabled();
  };
  await page.goto('/');
  await connect(page, simulator);
  await goTo(page, 'Lobby');
  await page.getByText('Boosts and loot settings').tap();
  await pool.fill('@Uold');
  await playOnPc('@Uone');
  await tap(page, 'Use this phone’s settings');
  await pool.fill('@Uold\n@Unew');
  await tap(page, 'Start AFK Lobby');
  await stop();
  await playOnPc('@Utwo');
  await tap(page, 'Change these settings');
  await tap(page, 'Cancel');
  await tap(page, 'Use this phone’s settings');
  await expect(pool).toHaveValue('@Uold\n@Unew');

  await playOnPc('@Uthree');
  await tap(page, 'Change these settings');
  await tap(page, 'Replace');
  await expect(pool).toBeEnabled();
  await expect(pool).toHaveValue('@Uthree');
});

test('lists that an older version kept apart are all there after an update', async ({ page, simulator }) => {
  const pool = page.locator('#afkPool');
  await page.goto('/');
  await page.evaluate(() => {
    const edited = { settings: { loot: true, serials: ['@Uone', '@Uboth'] }, edited: true };
    localStorage.setItem('qelt.mobile.afk.v1', JSON.stringify({ codes: '@Uboth\n@Uown' }));
    localStorage.setItem('qelt.mobile.afk.borrowed.v1', JSON.stringify(edited));
  });
  await page.reload();
  await simulator.pc.game.act('afk_lobby_start', { codes: '@Utheirs' });
  await connect(page, simulator);
  await goTo(page, 'Lobby');
  await expect(pool).toHaveValue('@Utheirs');
  await tap(page, 'Stop AFK Lobby');
  await tap(page, 'Use this phone’s settings');
  await expect(pool).toHaveValue('@Uone\n@Uboth\n@Uown');
  await expect(page.locator('[data-afk="loot"]')).toBeChecked();
});

test('a changed card is all that is sent, whatever else the last lobby had', async ({ page, simulator }) => {
  const { faults, game, log } = simulator.pc;
  await page.goto('/');
  await connect(page, simulator);
  await goTo(page, 'Lobby');
  await page.getByText('Boosts and loot settings').tap();
  const hidden = { level_amount: 20, cash_amount: 1000, mayhem: true, god_mode: true };
  await game.act('afk_lobby_start', { sdu: true, ...hidden });
  await expect(page.getByRole('checkbox', { name: 'SDUs' })).toBeChecked();
  await tap(page, 'Stop AFK Lobby');
  for (const name of ['Max level', 'Max cash']) await page.getByRole('checkbox', { name }).check();
  // A paused game starts it later. It isn't started twice, and can be stopped already.
  faults.set('game.afk_lobby_start.queued', { value: 3000, times: 1 });
  await tap(page, 'Start AFK Lobby');
  await expect(page.locator('#afkMobileStatus')).toContainText('Command queued on PC.');
  await expect(page.locator('#afkMobileStop')).toBeEnabled();
  await expect(page.locator('#afkMobileStart')).toBeDisabled();
  await expect(page.locator('#afkMobileStatus')).toHaveText('Waiting for guests.');
  const { payload } = log.actions.at(-1)!;
  expect(payload).toMatchObject({ level: true, cash: true, sdu: true });
  for (const name of Object.keys(hidden)) expect(payload).not.toHaveProperty(name);
});
