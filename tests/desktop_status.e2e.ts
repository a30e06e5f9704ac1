import type { Page } from '@playwright/test';
import { sampleItem } from '../simulator/sample_data/item_codes';
import { Random } from '../simulator/sample_data/random';
import { button, click } from './buttons';
import { expect, test } from './fixtures';

test.use({ viewport: { width: 1280, height: 800 } });

test.beforeEach(async ({ page, simulator }) => {
  simulator.pc.faults.clear();
  simulator.pc.restartGame();
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await expect(gameState(page)).toHaveText('Game connected | Players: 4 | Selected: Nova | Waiting: 0');
  // What the page asks for by itself is not counted.
  await expect(page.locator('#challengeStatus')).toContainText('listed');
  simulator.pc.log.clear();
});

const gameState = (page: Page) => page.locator('#gameStateLine');
const latest = (page: Page) => page.locator('#latestActivity');

/** Shows a page of the task layout. */
async function open(page: Page, name: string): Promise<void> {
  await page.keyboard.press('Control+k');
  await page.keyboard.type(name);
  await page.keyboard.press('Enter');
  await expect(page.locator('.tab-panel.active > .workspace-heading h2')).toHaveText(name);
}

test('a game that goes away is no longer called connected', async ({ page, simulator }) => {
  await page.getByRole('button', { name: 'Status', exact: true }).click();
  await expect(page.locator('#latestActivity')).toContainText('Game connected');
  simulator.pc.faults.set('game.off', {});
  await expect(page.locator('#latestActivity')).toBeEmpty();
});

test('the log opens at its latest line, or where somebody was reading', async ({ page }) => {
  const log = page.locator('#activityOutput');
  const top = () => log.evaluate((box) => box.scrollTop);
  const isAtEnd = () => log.evaluate((box) => box.scrollHeight - box.clientHeight - box.scrollTop < 4);
  const fill = async () => {
    for (let time = 0; time < 30; time++) await page.locator('#statusBtn').dispatchEvent('click');
    await expect.poll(() => log.evaluate((box) => box.textContent.split('\n').length)).toBeGreaterThan(29);
  };
  await fill();
  await latest(page).click();
  await expect.poll(top).toBeGreaterThan(0);
  expect(await isAtEnd()).toBe(true);

  await log.evaluate((box) => box.scrollTo(0, 50));
  await open(page, 'Give Items by Serial');
  await open(page, 'Activity & Connection');
  expect(await top()).toBe(50);
  await latest(page).click();
  await expect.poll(isAtEnd).toBe(true);

  await log.evaluate((box) => box.scrollTo(0, 0));
  await click(page, 'Clear Local Log');
  await fill();
  await expect.poll(top).toBeGreaterThan(0);
});

test('a delivery that ends with the game is not left standing as accepted', async ({ page, simulator }) => {
  await open(page, 'Give Items by Serial');
  await page.locator('#boostSerialText').fill(sampleItem(new Random(1)).serial);
  await page.locator('#boostSerialCopies').fill('50');
  await page.locator('[data-boost-serial-mode="local"]').click();
  await expect(page.locator('#boostOutput')).toContainText('Delivery accepted: 50 item(s)');
  await expect(page.locator('#qeltBulkMeta')).toContainText('batch 2/4');
  simulator.pc.faults.set('game.off', {});
  for (const line of [latest(page), page.locator('#boostOutput')])
    await expect(line).toContainText(/^Item delivery cut off: .* Last known: Nova (16|32|48) of 50\./);
});

test('whoever uses a control while the game is off is told so, on every page', async ({
  page,
  simulator,
}) => {
  simulator.pc.faults.set('game.off', {});
  await page.getByRole('button', { name: 'Status', exact: true }).click();
  await expect(gameState(page)).toHaveText('The game is not running.');
  for (const [task, control] of [
    ['Players & Targets', 'Kick Player'],
    ['Levels, XP & Skills', 'Max All'],
    ['Party & Chaos', 'Launch'],
    ['World & Interaction', 'Instant Drops: Off'],
    ['Map Reveal & Fog', 'Host Clear Fog'],
  ] as const) {
    await open(page, task);
    await click(page, control);
    await expect(latest(page)).toHaveText(/not (running|connected)/);
    await page.evaluate(() => document.getElementById('latestActivity')!.replaceChildren());
  }
  expect(simulator.pc.log.actions).toEqual([]);
  simulator.pc.faults.clear();
  await expect(gameState(page)).toHaveClass(/ok/);
});

test('of two players with one name the chosen one is kicked', async ({ page, simulator }) => {
  simulator.pc.faults.set('party.namesakes', {});
  await open(page, 'Players & Targets');
  const list = page.locator('#targetSelect');
  await expect(list).toContainText('2 | Ana');
  await list.selectOption('2 | Ana');
  await expect(gameState(page)).toContainText('Selected: Ana');
  await page.getByRole('button', { name: 'Kick Player' }).click();
  await expect(latest(page)).toContainText('Ana was removed');
  await expect(list.getByRole('option')).toHaveText(['Choose player', '0 | Nova', '1 | Ana', '2 | Rook']);
});

test('a command without an answer is reported as such, and not repeated', async ({ page, simulator }) => {
  simulator.pc.faults.set('game.action.lost-reply', { times: 1 });
  await open(page, 'Give Items by Serial');
  await page.getByLabel('Serial Input').fill('@Ugb>1LfC<JDA_O=90(p!;GXu2r!~l&6^_Cz&oQWWP;}n2^@c{`');
  await click(page, 'All Players');
  await expect(page.locator('#boostOutput')).toContainText('The command may still arrive');
  expect(simulator.pc.log.actions.map(({ action }) => action)).toEqual(['give_serial_all']);
});

test('what the user types stays while the game reports something else', async ({ page, simulator }) => {
  await open(page, 'Levels, XP & Skills');
  const multiplier = page.getByRole('spinbutton', { name: 'Multiplier' });
  await multiplier.fill('25');
  await simulator.pc.game.act('cxp_toggle', { multiplier: 300 });
  await expect(button(page, 'Combat XP Multiplier: On')).toBeVisible();
  await expect(multiplier).toHaveValue('25');
  await multiplier.blur();
  await simulator.pc.game.act('cxp_toggle', { multiplier: 400 });
  await expect(multiplier).toHaveValue('400');
});
