import type { Page } from '@playwright/test';
import { tourTables } from '../src/desktop/tours/tables/tours';
import { barriers } from './barriers';
import { expect, test } from './fixtures';

const DESKTOP = '/desktop/renderer.html?host=pc';

test.use({ contextOptions: { reducedMotion: 'reduce' } });

const card = (page: Page) => page.locator('#walkthroughCard');
const press = (page: Page, name: string) => card(page).getByRole('button', { name, exact: true }).click();
const progress = (page: Page) => page.locator('#walkthroughProgress');

/** Runs in the page: what is wrong with the step that is shown; nothing once it has settled well. */
function faultOfStep(targets: string[]): string {
  const boxOf = (id: string) => document.getElementById(id)!.getBoundingClientRect();
  const [card, frame] = [boxOf('walkthroughCard'), boxOf('walkthroughSpotlight')];
  const target = targets
    .map((selector) => document.querySelector(selector))
    .find((each) => each?.checkVisibility());
  if (!target) return 'no target';
  if (frame.width < 24 || frame.height < 24) return 'nothing lit';
  if (!document.elementsFromPoint(frame.x + frame.width / 2, frame.y + frame.height / 2).includes(target))
    return 'something else lit';
  if (card.left < 0 || card.top < 0 || card.right > innerWidth || card.bottom > innerHeight)
    return 'card off the screen';
  const apart =
    card.right <= frame.left + 1 ||
    frame.right <= card.left + 1 ||
    card.bottom <= frame.top + 1 ||
    frame.bottom <= card.top + 1;
  return apart ? '' : 'card over the light';
}

/** Runs in the page: what the user has entered on the tabs. */
function entries(): string[] {
  const fields = document.querySelectorAll<HTMLInputElement>('.panel :is(input, textarea)[id]');
  return [...fields].map(({ id, value, checked }) => `${id} ${value} ${checked}`).sort();
}

for (const layout of ['workspace', 'classic'])
  for (const viewport of [
    { width: 1024, height: 700 },
    { width: 1920, height: 1080 },
  ])
    test(`every step lights its target: ${layout}, ${viewport.width} px`, async ({
      page,
      simulator: { pc },
    }) => {
      test.slow();
      await page.setViewportSize(viewport);
      await page.goto(`${DESKTOP}&nosplash=1&workspace=${layout}`);
      await expect(page.locator('#challengeStatus')).toContainText('listed');
      const before = await page.evaluate(entries);
      const { named, tabs } = tourTables(layout === 'workspace');
      const click = (selector: string) => page.locator(selector).dispatchEvent('click');
      await click('#walkthroughReplayBtn');
      for (const { label, choice, steps } of [...Object.values(named), ...Object.values(tabs)]) {
        if (steps !== named.main.steps) await press(page, choice);
        for (const { title, targets, type } of steps) {
          await expect(page.locator('#walkthroughTitle')).toHaveText(title);
          if (type === 'choices') continue;
          await expect
            .configure({ soft: true })
            .poll(() => page.evaluate(faultOfStep, targets), {
              message: `${label}: ${title}`,
              intervals: [30],
            })
            .toBe('');
          await click('#walkthroughNextBtn');
        }
      }
      await press(page, "I'm done");
      await expect(card(page)).toBeHidden();
      await expect(page.locator('#invDetail')).toHaveClass(/hidden/);
      expect(await page.evaluate(entries)).toEqual(expect.arrayContaining(before));
      expect(pc.log.actions.filter(({ action }) => !/_(list|status|preview)$/.test(action))).toEqual([]);
    });

test('a tour finds a panel that was hidden, and a tab’s button starts its tips', async ({ page }) => {
  await page.goto(`${DESKTOP}&nosplash=1&workspace=classic`);
  const target = page.locator('[data-qelt-panel="boost-target"]');
  await target.getByRole('button', { name: 'Hide panel' }).click();
  await page.locator('#viewMenu > summary').click();
  await page.getByRole('button', { name: 'Layout walkthrough' }).click();
  await press(page, 'Next');
  await expect(target).toBeInViewport();
  await target.getByRole('combobox').first().focus();
  await page.keyboard.press('Escape');
  await expect(card(page)).toBeHidden();
  await page.locator('#tab-boosting .qelt-layout-walkthrough').click();
  await expect(progress(page)).toHaveText('Boosting tips · 1 / 14');
  await press(page, 'Skip');
  for (const [tab, label] of [
    ['hoard-builder', 'Hoard Builder'],
    ['dev-spawner', 'Dev Spawner'],
  ]) {
    await page.locator(`[data-tab="${tab}"]`).click();
    await page.getByRole('button', { name: 'Walkthrough', exact: true }).click();
    await expect(progress(page)).toHaveText(`${label} tips · 1 / 5`);
    await press(page, 'Skip');
  }
});

test.describe('the first start', () => {
  test.use({ firstStart: true });

  test('offers the tour after the welcome, and at every start until it is turned off', async ({
    page,
    simulator: { pc },
  }) => {
    await page.goto(`${DESKTOP}&workspace=classic`);
    await page.getByLabel("Don't show this next time").check();
    await page.locator('#bootWelcomeCloseBtn').click();
    await card(page).waitFor();
    await expect(progress(page)).toHaveText('App tour · 1 / 12');
    await expect(page.locator('#walkthroughSdkNote')).toHaveText(
      'Required: rez2-mod-manager v0.3. SDK mod detected.',
    );
    expect(await barriers(page, '#walkthroughModal')).toEqual([]);
    await press(page, 'Skip');

    await page.reload();
    await page.locator('#walkthroughDontShow').check();
    await press(page, 'Skip');
    const stored = () => page.evaluate('qelt.loadWalkthroughSettings()');
    await expect.poll(stored).toMatchObject({ data: { dismissed: true, dontShowAgain: true } });

    // The PC remembers it. The announcement has its turn only when no tour is due.
    await page.evaluate(() => localStorage.clear());
    await page.goto(`${DESKTOP}&nosplash=1`);
    await page.getByRole('dialog').filter({ hasText: 'Mobile Controller' }).waitFor();
    await expect(card(page)).toBeHidden();

    // Nor does it forget that when somebody opens a tour himself before the page has asked.
    await page.evaluate(() => localStorage.clear());
    pc.faults.set('host.loadWalkthroughSettings.delay', { value: 1000 });
    await page.reload();
    await page.locator('#walkthroughReplayBtn').dispatchEvent('click');
    await press(page, 'Skip');
    expect(await stored()).toMatchObject({ data: { dontShowAgain: true } });
  });

  test('what opens by itself leaves alone whoever has gone to work', async ({ page, simulator: { pc } }) => {
    pc.faults.set('mods.no-loader', {});
    pc.faults.set('host.loadWalkthroughSettings.delay', { value: 2000 });
    await page.goto(`${DESKTOP}&nosplash=1`);
    const search = page.locator('#appFinderInput');
    await search.click();
    await search.pressSequentially('infinite jump', { delay: 300 });
    await expect(search).toBeFocused();
    await search.press('Enter');
    await expect(page.locator('#tab-player-movement')).toBeVisible();
    await expect(page.locator('.app-header')).toBeInViewport({ ratio: 1 });
    const notice = page.locator('#startupRez2Modal');
    await notice.waitFor();
    await page.keyboard.press('Space');
    await page.keyboard.press('Enter');
    await expect(notice).toBeVisible();
    await expect(card(page)).toBeHidden();
  });
});
