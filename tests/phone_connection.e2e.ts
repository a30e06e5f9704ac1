import type { Page } from '@playwright/test';
import { HAS_OWN_ADDRESSES, ownAddress } from '../simulator/own_address';
import { startSimulator } from '../simulator/simulator';
import { barriers } from './barriers';
import { cutOffLabels } from './cut_off';
import { expect, test } from './fixtures';
import { showIn } from './in_language';

test.use({ viewport: { width: 390, height: 844 } });

const title = (page: Page) => page.locator('#homeStatusTitle');
const badge = (page: Page) => page.locator('#connectionBadge');
const outcome = (page: Page) => page.locator('#connectionStatus');
const bar = (page: Page) => page.getByRole('navigation', { name: 'Screens' }).getByRole('button');
const show = (page: Page, screen: string) => bar(page).filter({ hasText: screen }).click();

/** Answers the message that the page shows, and closes it. */
async function readMessage(page: Page): Promise<string> {
  const dialog = page.getByRole('dialog');
  const message = await dialog.getByRole('paragraph').innerText();
  await dialog.getByRole('button').click();
  return message;
}

/** Fills in what the PC shows, and connects. */
async function pair(page: Page, address: string, code: string): Promise<void> {
  await page.getByLabel('PC name').fill('Gaming PC');
  await page.getByLabel('PC address').fill(address);
  await page.getByLabel('Desktop pairing code').fill(code);
  await page.getByRole('button', { name: 'Connect / Test' }).click();
}

/** Lets the time pass until the phone has read the game's status again. */
async function nextStatus(page: Page): Promise<void> {
  const status = page.waitForResponse(/\/status$/);
  await page.clock.runFor(5000);
  await (await status).finished();
}

test('a phone pairs by hand, waits for the game by itself, and comes back to the PC with one tap', async ({
  page,
  simulator: { pc },
}) => {
  await page.clock.install();
  await page.goto('/');
  await expect(title(page)).toHaveText('Game not paired');

  await page.getByRole('button', { name: 'Set up connection' }).click();
  await pair(page, `${pc.host}:49775`, '000000');
  expect(await readMessage(page)).toContain('Enter the PC address without its port.');
  expect(pc.log.entries).toEqual([]);

  await pair(page, pc.host, '000000');
  expect(await readMessage(page)).toContain('Invalid pairing code.');
  // The gateway misses a ping. That the game's own door does not know this phone is not the cause.
  pc.faults.set('gateway.off', {});
  await pair(page, pc.host, pc.pairing.code);
  expect(await readMessage(page)).toContain('Could not reach the game on this Wi‑Fi.');
  pc.faults.clear();
  await pair(page, pc.host, pc.pairing.code);
  await expect(outcome(page)).toHaveText(
    `Connected to game at ${pc.host}:49775 (4 player(s)). Desktop app optional.`,
  );
  await page.getByLabel('Live port').fill('497755');
  await page.getByRole('button', { name: 'Save Setup' }).click();
  await expect(outcome(page)).toHaveText('Live port must be a number from 1 to 65535.');
  expect(await page.evaluate(() => localStorage.getItem('qelt.mobile.connection.v1'))).toContain('"49775"');
  await show(page, 'Boost');
  const target = page.getByLabel('Target player');
  await expect(target.getByRole('option')).toHaveText([
    'Choose player',
    ...pc.game.party.map(({ index, name }) => `${index} | ${name}`),
  ]);
  await target.selectOption('1|Ana');
  await page.clock.runFor(200);
  await expect.poll(() => pc.game.selected?.name).toBe('Ana');
  // The first report may have been on its way before.
  for (let report = 0; report < 2; report++) await nextStatus(page);
  // Somebody picks another player on the PC: the list follows, though the user has just used it. One report alone
  // could come from the middle of a boost.
  pc.game.selected = pc.game.party[3];
  await expect(async () => {
    await nextStatus(page);
    await expect(target).toHaveValue('3|Rook', { timeout: 1000 });
  }).toPass();

  await show(page, 'Home');
  pc.faults.set('game.off', {});
  await page.clock.runFor(5000);
  await expect(title(page)).toHaveText('Gateway online — start Borderlands 4');
  await expect(badge(page)).toHaveText('ONLINE');
  pc.faults.clear();
  await page.clock.runFor(5000);
  await expect(title(page)).toHaveText('Connected to game');

  const breakLine = async () => {
    pc.faults.set('game.off', {});
    pc.faults.set('gateway.off', {});
    await page.clock.runFor(5000);
    await expect(title(page)).toHaveText('Saved — tap Connect');
  };
  await breakLine();
  const lost = page.getByText('Lost connection. Tap Connect / Test to retry.');
  await expect(lost.filter({ visible: true })).toHaveCount(1);
  pc.faults.clear();
  await page.clock.runFor(5000);
  await expect(title(page)).toHaveText('Connected to game');

  await breakLine();
  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  expect(await readMessage(page)).toContain('Could not reach the game on this Wi‑Fi.');

  pc.faults.clear();
  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  await expect(title(page)).toHaveText('Connected to game');
  await expect(page.locator('#targetSummary')).toHaveText('3 | Rook');
  await show(page, 'Boost');
  await expect(target).toBeEnabled();
});

test('the PC that was typed is the one that is reached, whatever another was paired with', async ({
  page,
  simulator: { pc },
}, info) => {
  test.skip(!HAS_OWN_ADDRESSES, 'The second PC needs an address of its own.');
  const other = await startSimulator({
    host: ownAddress(1),
    port: 5173,
    folder: info.outputPath('pc'),
    pages: (_request, response) => response.end(),
  });
  const tokens = { [pc.host]: new Set<string>(), [other.pc.host]: new Set<string>() };
  page.on('request', (request) => {
    const token = request.headers()['x-qelt-device'];
    if (token) tokens[new URL(request.url()).hostname]?.add(token);
  });
  try {
    await page.goto('/?host=phone');
    await page.getByRole('button', { name: 'Set up connection' }).click();
    await page.getByRole('button', { name: 'Scan QR to pair' }).click();
    await page.getByRole('button', { name: 'Phone pairing, in the game' }).click();
    await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}:49774`);

    // Neither the chosen player nor a boost that is under way goes over to the other PC.
    await show(page, 'Boost');
    await page.getByLabel('Target player').selectOption('1|Ana');
    await page.getByLabel('Boost scope').selectOption('all');
    pc.faults.set('game.max_currency.delay', { value: 1500 });
    await page.getByRole('button', { name: 'MAX CASH' }).click();
    await show(page, 'Home');
    await page.getByRole('button', { name: 'Set up connection' }).click();
    await pair(page, other.pc.host, other.pc.pairing.code);
    await expect(outcome(page)).toContainText(`Connected to game at ${other.pc.host}:49775`);
    expect(await readMessage(page)).toContain('Not done for: 1|Ana, 2|Zoë K, 3|Rook');
    expect(other.pc.log.actions).toEqual([]);
    pc.log.clear();
    expect(other.pc.log.entries.map(({ path }) => path)).not.toContain('/mobile/enroll');
    await show(page, 'Boost');
    await page.getByLabel('Boost scope').selectOption('selected');
    await page.getByRole('button', { name: 'MAX CASH' }).click();
    await expect(page.locator('#liveResult')).toHaveText('Nova has the maximum cash.');
    expect(other.pc.log.actions.map(({ action }) => action)).toContain('max_currency');

    // Another tab may be with another PC, whose menu is not this one's.
    await pc.game.act('quick_menu_assign_slot', { page: 0, slot: 0, action: 'open_bank' });
    const tab = await page.context().newPage();
    await tab.goto('/');
    await expect(title(tab)).toHaveText('Connected to game');
    await tab.getByRole('button', { name: 'Set up connection' }).click();
    const stored = page.evaluate(
      () =>
        new Promise<void>((done) => {
          addEventListener('storage', ({ key }) => key === 'qelt.mobile.quick.v1' && setTimeout(done));
        }),
    );
    await pair(tab, pc.host, pc.pairing.code);
    await expect(tab.locator('#quickGrid button').first()).toHaveText('Open Bank');
    await stored;
    await expect(page.locator('#quickGrid button').first()).toHaveText('Max All');
    await tab.close();
    pc.log.clear();

    // That the typed PC is off is no reason to go back to the other.
    other.pc.faults.set('game.off', {});
    other.pc.faults.set('gateway.off', {});
    await show(page, 'Home');
    await page.getByRole('button', { name: 'Connect', exact: true }).click();
    expect(await readMessage(page)).toContain('Could not reach the game on this Wi‑Fi.');
    expect(pc.log.entries.filter(({ door }) => door !== 'site')).toEqual([]);

    // Both still know the phone, each by a token that the other has never seen.
    await page.getByRole('button', { name: 'Set up connection' }).click();
    await page.getByLabel('Live port').fill('49774');
    await pair(page, pc.host, '');
    await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}:49774`);
    other.pc.faults.clear();
    await show(page, 'Home');
    await page.getByRole('button', { name: 'Set up connection' }).click();
    await pair(page, other.pc.host, '');
    await expect(outcome(page)).toContainText(`Connected to game at ${other.pc.host}:49775`);
    const [own, foreign] = Object.values(tokens).map((set) => [...set]);
    expect([own, foreign]).toEqual([[expect.any(String)], [expect.any(String)]]);
    expect(own).not.toEqual(foreign);
  } finally {
    other.close();
  }
});

test('a pairing of an earlier version is taken over, its secrets leave the open storage', async ({
  page,
  simulator: { pc },
}) => {
  const nonce = pc.pairing.nonce;
  await page.goto('/simulator/');
  const storage = () => page.evaluate(() => JSON.stringify(localStorage));
  await page.evaluate(
    (connection) => localStorage.setItem('qelt.mobile.connection.v1', JSON.stringify(connection)),
    { name: 'Old PC', address: pc.host, port: '49774', enrollNonce: nonce, hosts: [] },
  );
  // While the secrets can't be sealed they stay where they are.
  await page.addInitScript(() => {
    if (location.search === '?no-store')
      indexedDB.open = () => {
        throw new Error('The store is broken.');
      };
  });
  pc.faults.set('game.off', {});
  await page.goto('/?no-store');
  await expect(outcome(page)).toContainText('Could not reach the game');
  expect(await storage()).toContain(nonce);
  pc.faults.clear();
  pc.faults.set('game.strict-nonce', {});
  for (let visit = 1; visit <= 2; visit++) {
    await page.goto('/');
    await expect(title(page)).toHaveText('Connected to game');
    await expect(page.locator('#pcSummary')).toHaveText('Old PC');
    expect(await storage()).toContain(pc.host);
    expect(await storage()).not.toMatch(new RegExp(`${nonce}|[0-9a-f]{32}`));
  }
});

test('a browser that keeps nothing is told so, and everything else works', async ({
  page,
  simulator: { pc },
}) => {
  await page.addInitScript(() => {
    Object.defineProperty(Crypto.prototype, 'subtle', { value: undefined });
    Storage.prototype.setItem = () => {
      throw new DOMException('Full', 'QuotaExceededError');
    };
  });
  await page.goto('/');
  await page.getByRole('button', { name: 'Set up connection' }).click();
  await pair(page, pc.host, pc.pairing.code);
  await expect(outcome(page)).toContainText('Connected to game');
  await expect(page.getByText('The pairing is not saved on this phone')).toBeVisible();
  await page.getByRole('button', { name: 'Activity Log' }).click();
  await expect(page.locator('#activityRows li')).toContainText('Connected to game');
});

test('every screen opens from the bar, and the finder leads to screens, panels and switches', async ({
  page,
}) => {
  const problems: string[] = [];
  page.on('pageerror', ({ message }) => problems.push(message));
  page.on('console', (line) => line.type() === 'warning' && problems.push(line.text()));
  await page.goto('/');
  const screen = page.locator('[data-screen]:visible');
  await expect(bar(page)).toHaveCount(13);
  for (const button of await bar(page).all()) {
    await button.click();
    await expect(button).toHaveAttribute('aria-current', 'page');
    await expect(screen).toHaveCount(1);
    await expect(screen).toHaveAttribute('data-screen', (await button.getAttribute('data-nav'))!);
    const overflow = await page.evaluate(() => document.documentElement.scrollWidth - innerWidth);
    expect(overflow, 'no screen scrolls sideways').toBeLessThanOrEqual(0);
    expect(await barriers(page, 'main')).toEqual([]);
  }

  const finder = page.getByRole('combobox', { name: 'Find a screen or setting' });
  await finder.fill('wifi');
  await finder.press('Enter');
  await expect(page.getByText('GAME CONNECTION')).toBeInViewport();
  await finder.fill('drops');
  await page.getByRole('option', { name: 'Instant Drops' }).click();
  await expect(page.locator('#instantDropsToggleBtn')).toBeInViewport();
  await finder.fill('no such thing');
  await expect(page.getByRole('listbox', { name: 'Found screens and settings' })).toBeHidden();

  await show(page, 'More');
  const log = page.locator('#activityPanel');
  await page.getByRole('button', { name: 'Activity Log' }).click();
  await expect(log).toBeVisible();
  await page.getByRole('button', { name: 'Activity Log' }).click();
  await expect(log).toBeHidden();

  await page.setViewportSize({ width: 360, height: 780 });
  await page.evaluate("for (const fold of document.querySelectorAll('details')) fold.open = true");
  await showIn(page, 'de');
  for (const button of await page.locator('[data-nav]').all()) {
    await button.click();
    expect(await cutOffLabels(page)).toEqual([]);
  }

  await page.locator('[data-language-selector]').selectOption('es');
  await page.reload();
  await expect(title(page)).toHaveText('Juego sin emparejar');
  await page.getByLabel('Language / Idioma').selectOption('en');
  await expect(title(page)).toHaveText('Game not paired');
  expect(problems).toEqual([]);
});
