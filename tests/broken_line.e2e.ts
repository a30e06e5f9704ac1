import type { FrameLocator, Locator, Page } from '@playwright/test';
import { delay } from '../src/shared/time';
import { tap, tapNext } from './buttons';
import { expect, test } from './fixtures';
import { connect, expectMessage, goTo, pairByRelay } from './phone_page';
import { withTourSeen } from './returning_user';

/** For how many seconds the line is gone. Longer ones take minutes: BREAKS=1,3,10 npx playwright test broken_line */
const BREAKS = (process.env.BREAKS ?? '0.3').split(',').map(Number);

/** The buttons that open the places of a page, and the place that is open. */
interface Layout {
  places: string;
  open: string;
}

// The activity log holds what has happened on the page, and so the break too.
const TOOLS: Layout = {
  places: '.tab-bar [data-tab]:not([data-tab="activity"])',
  open: '.tab-panel.active',
};
const EDITOR: Layout = { places: '[role="tab"]', open: '.tab-content.active' };
const PHONE: Layout = { places: '[data-nav]', open: '[data-screen].active' };

const JOURNEYS: [name: string, address: string, layout: Layout, pair?: typeof connect][] = [
  ['the Windows app', '/desktop/renderer.html?host=pc&nosplash=1&workspace=classic', TOOLS],
  ['the editor', '/desktop/editor/index.html', EDITOR],
  ['a phone in the PC’s network', '/?host=phone', PHONE, connect],
  ['a phone elsewhere', '/?host=phone', PHONE, pairByRelay],
];

/** What the controls of a place hold and whether they work, and the pictures that have come. */
const detailsOf = (place: Element) => [
  ...[...place.querySelectorAll<HTMLInputElement>('button, input, select, textarea')].map(
    ({ id, textContent, value, checked, disabled }) =>
      [id.replace(/^named-.*/, '') || textContent?.trim(), value, checked, disabled].join(' '),
  ),
  ...[...place.querySelectorAll('img')].map(({ naturalWidth }) => `picture ${naturalWidth > 0}`),
];

/** All that a place shows, line by line and without times. */
async function contentOf(place: Locator): Promise<string[]> {
  const [text, details] = await Promise.all([place.innerText(), place.evaluate(detailsOf)]);
  return [...text.replace(/\d+:\d\d(:\d\d)?/g, '').split('\n'), ...details];
}

/** Answers a function that does something while the page's line is gone. Its own files come with the app. */
async function lineOf(page: Page, seconds: number) {
  let isGone = false;
  await page.route(
    () => isGone,
    (route) =>
      ['fetch', 'image'].includes(route.request().resourceType()) ? route.abort() : route.continue(),
  );
  return async <Result>(work: () => Promise<Result>) => {
    isGone = true;
    const [result] = await Promise.all([work(), delay(seconds * 1000)]);
    isGone = false;
    return result;
  };
}

async function openTools(page: Page): Promise<FrameLocator> {
  await goTo(page, 'Home');
  await tap(page, 'Open all Windows tools');
  return page.frameLocator('#desktopToolsFrame');
}

test.use({ hasTouch: true });

for (const seconds of BREAKS)
  for (const [name, address, layout, pair] of JOURNEYS)
    test(`${name}: what a break of ${seconds} s has missed comes by itself`, async ({
      browser,
      baseURL,
      storageState,
      page,
      simulator,
    }) => {
      test.setTimeout(180_000 + seconds * 60_000);
      const other = await browser.newPage({ baseURL, storageState, hasTouch: true });
      await withTourSeen(other.context());
      const whileGone = await lineOf(page, seconds);

      /** Each place shows in the end what it does where the line has held. */
      async function openAll({ places, open }: Layout, whole: Page | FrameLocator, broken: typeof whole) {
        await whole.locator(places).nth(3).waitFor({ state: 'attached' });
        const count = await whole.locator(places).count();
        for (let index = 0; index < count; index++) {
          const show = (view: typeof whole) => view.locator(places).nth(index).dispatchEvent('click');
          const content = (view: typeof whole) => contentOf(view.locator(open).first());
          await show(whole);
          await whileGone(() => show(broken));
          await expect(async () => expect(await content(broken)).toEqual(await content(whole))).toPass({
            timeout: 60_000,
          });
        }
      }

      if (pair)
        for (const phone of [other, page]) {
          await phone.goto(address);
          await pair(phone, simulator);
        }
      await other.goto(address);
      await whileGone(() => page.goto(address));
      await openAll(layout, other, page);
      if (pair) await openAll(TOOLS, await openTools(other), await whileGone(() => openTools(page)));
      await other.close();
    });

test('a question that stands open outlives a break, and its answer counts', async ({ page, simulator }) => {
  const { faults, game } = simulator.pc;
  await page.goto('/');
  await connect(page, simulator);
  await goTo(page, 'Lobby');
  await page.getByText('Boosts and loot settings').tap();
  await tapNext(page.locator('[data-afk="loot"]'));
  await page.locator('#afkMode').selectOption('all');
  await page.locator('#afkPool').fill('@Ugr1\n'.repeat(71));
  await tap(page, 'Start AFK Lobby');
  await expect(page.getByRole('dialog')).toContainText('Password');
  for (const fault of ['gateway.off', 'game.off']) faults.set(fault, {});
  await delay(7000);
  faults.clear();
  await expect(page.locator('#connectionBadge')).toHaveText('ONLINE');
  await page.getByLabel('Password', { exact: true }).fill(game.password);
  await tap(page, 'Unlock');
  await expect(page.locator('#afkMobileStop')).toBeEnabled();
});

test('what was pressed before a phone fell asleep is not sent when it wakes', async ({ page, simulator }) => {
  // The clock goes on in its sleep, the timers don't.
  await page.addInitScript(() => {
    const { now } = Date;
    Date.now = () => now() + Number(sessionStorage.getItem('slept'));
  });
  await page.goto('/?host=phone');
  await pairByRelay(page);

  async function sleepAfter(press: () => Promise<void>) {
    let wake = () => {};
    const awake = new Promise<void>((resolve) => {
      wake = resolve;
    });
    const asked = page.waitForRequest('**/relay/**');
    await page.route('**/relay/**', async (route) => {
      await awake;
      await route.continue();
    });
    await press();
    await asked;
    await page.evaluate(() =>
      sessionStorage.setItem('slept', `${Number(sessionStorage.getItem('slept')) + 100_000}`),
    );
    wake();
  }

  await goTo(page, 'Boost');
  await sleepAfter(() => tap(page, 'Give Currency'));
  await expectMessage(page, 'nothing was sent');
  const tools = await openTools(page);
  await expect(tools.locator('#bridgeSummary')).toContainText('Players: 4');
  await tools.locator('#appFinderInput').fill('Currency & Vault Keys');
  await tools.getByRole('listbox').getByText('Currency & Vault Keys').first().tap();
  await sleepAfter(() => tools.getByRole('button', { name: 'Max Cash', exact: true }).tap());
  await expect(tools.locator('#latestActivity')).toContainText('Nothing was sent');
  expect(simulator.pc.log.actions.filter(({ action }) => action.includes('currency'))).toEqual([]);
});
