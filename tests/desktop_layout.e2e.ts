/*
 * Checks how the desktop page is laid out and found: the welcome, the sidebar and its Back button,
 * the finder, the classic tabs, the German labels and the buttons. Most tests open the page
 * without the welcome, wait until it shows a good game state, and then walk through its tabs.
 * Several take their list of tabs, routes or buttons from the page or the app's own source, so a
 * new one is covered without being named here.
 */
import type { Page } from '@playwright/test';
import { groups } from '../src/desktop/workspace/workspace_routes';
import { barriers } from './barriers';
import { cutOffLabels } from './cut_off';
import { expect, test } from './fixtures';
import { openIn, translated } from './in_language';

/**
 * Has no "nosplash", so the welcome appears. Tests that don't want it add that themselves.
 */
const DESKTOP = '/desktop/renderer.html?host=pc';

test.use({ viewport: { width: 1280, height: 800 } });

// Gives the tests a simulator without faults, whatever was set before.
test.beforeEach(({ simulator }) => {
  simulator.pc.faults.clear();
});

/**
 * Looks only at a heading directly inside the active tab, so headings of hidden tabs or of single
 * panels don't count.
 */
const heading = (page: Page) => page.locator('.tab-panel.active > .workspace-heading h2');

test('the welcome leaves even when the PC never answers, and only once if wanted', async ({
  page,
  simulator,
}) => {
  // Stays on through the reload below. The choice to skip the welcome must therefore be kept
  // without an answer from the PC.
  simulator.pc.faults.set('host.hang', {});
  await page.goto(DESKTOP);
  await page.getByLabel("Don't show this next time").check();
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Players & Targets' }).first().click();
  await expect(heading(page)).toHaveText('Players & Targets');

  // Escape is not pressed this time: the sidebar has to be reachable without it.
  await page.reload();
  await page.getByRole('button', { name: 'AFK Lobby' }).first().click();
  await expect(heading(page)).toHaveText('AFK Lobby');
});

test('every task has its page, and Back leads through those seen', async ({ page }) => {
  await page.goto(`${DESKTOP}&nosplash=1`);
  const sidebar = page.getByRole('navigation', { name: 'Main workspaces' });
  await sidebar.getByText('Character & Progression').click();
  await sidebar.getByRole('button', { name: 'Levels, XP & Skills' }).click();
  const panels = page.locator('#tab-boosting .panel:visible');
  // The count is checked besides the titles, so a fifth panel that doesn't belong to this task
  // would fail the test.
  await expect(panels).toHaveCount(4);
  for (const title of ['Levels & XP', 'Combat XP', 'Combined Character Boost', 'Last Action Result'])
    await expect(panels.getByRole('heading', { name: title })).toBeVisible();

  await page.keyboard.press('Control+k');
  await page.keyboard.type('cash');
  // A control comes before the many pages that have to do with the word.
  await expect(page.getByRole('option').first()).toContainText('Cash added per join');
  // Selects the old word so that typing replaces it. Otherwise the finder would look for "cash"
  // and the new words together.
  await page.keyboard.press('Control+a');
  await page.keyboard.type('inventory & bank');
  await page.keyboard.press('Enter');
  await expect(heading(page)).toHaveText('Inventory & Bank');
  // The pages seen so far are Home, Levels and Inventory. Two steps back lead to Home, where the
  // button has nothing left and is disabled.
  const back = sidebar.getByRole('button', { name: 'Back to previous page' });
  await back.click();
  await expect(heading(page)).toHaveText('Levels, XP & Skills');
  await back.click();
  await expect(heading(page)).toHaveText('Home');
  await expect(back).toBeDisabled();
  // Given as text because switchTab is a global of the page that TypeScript doesn't know here. It
  // opens three tabs in a row, from Home.
  await page.evaluate("for (const tab of ['hoard-builder', 'quick-menu', 'map-travel']) switchTab(tab)");
  // Three quick clicks for three tabs. If one were swallowed, the page would end at the hoard
  // builder and not at Home.
  await back.click({ clickCount: 3 });
  await expect(heading(page)).toHaveText('Home');
  await expect(back).toBeDisabled();

  // In a narrow window the sidebar is a drawer.
  await page.setViewportSize({ width: 700, height: 800 });
  await page.getByRole('button', { name: 'Navigation', exact: true }).click();
  const drawer = page.getByRole('dialog', { name: 'Workspaces' });
  await drawer.getByText('App & Tools').click();
  await drawer.getByRole('button', { name: 'Credits' }).click();
  await expect(drawer).toBeHidden();
  await expect(heading(page)).toHaveText('Credits');
});

test('the classic layout shows the tabs, also one that has no button', async ({ page }) => {
  await page.goto(`${DESKTOP}&nosplash=1`);
  await page.getByText('App', { exact: true }).click();
  await page.getByRole('button', { name: 'Classic layout' }).click();
  const tabs = page.getByRole('navigation', { name: 'Main tabs' });
  await tabs.getByRole('button', { name: 'Map Travel' }).click();
  await expect(page.getByRole('heading', { name: 'Travel Favorites' })).toBeVisible();
  await tabs.getByRole('button', { name: 'Boosting' }).click();
  await page.getByRole('button', { name: 'God Mode & Skills' }).click();
  // Stricter than being visible: the page has to scroll to the section, not just have it somewhere
  // below.
  await expect(page.locator('.qelt-panel-title', { hasText: 'Survival & Action Skills' })).toBeInViewport();
  await expect(tabs.getByRole('button', { name: 'Dev Tools' })).toBeHidden();
});

for (const layout of ['workspace', 'classic'])
  test(`every tab of the ${layout} layout is there for everybody`, async ({ page }) => {
    // Triples the time allowed, as all tabs are gone through in one test.
    test.slow();
    // A button that is changing its colour has too little contrast for a moment.
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await page.goto(`${DESKTOP}&nosplash=1&workspace=${layout}`);
    await expect(page.locator('#gameStateLine')).toHaveClass(/ok/);
    const tabs = await page
      .locator('.tab-bar [data-tab]')
      .evaluateAll((buttons) => buttons.map((button) => (button as HTMLElement).dataset.tab!));
    // A selector that found nothing would let the loop pass without a check. Whoever adds or
    // removes a tab has to change this number.
    expect(tabs).toHaveLength(17);
    for (const tab of tabs) {
      // This one holds the editor's whole page, which has a test of its own.
      if (tab === 'dorv-editor') continue;
      // Playwright sends the function to the page as text, so showAllOf can use its argument and
      // the page's globals but nothing from this module.
      await page.evaluate(showAllOf, tab);
      // The tab is passed as the message, so a failure says which one it was.
      expect(await barriers(page), tab).toEqual([]);
    }
  });

/** Runs in the page: shows everything that a tab has. */
function showAllOf(tab: string): void {
  const { switchTab, QeltWorkspace } = window as unknown as {
    switchTab(tab: string): void;
    QeltWorkspace: { enabled: boolean; open(tab: string, section: string): void };
  };
  // The workspace shows one section of a tab at a time, so it is asked for all of them. The
  // classic layout has no such sections to choose.
  if (QeltWorkspace.enabled) QeltWorkspace.open(tab, 'all');
  else switchTab(tab);
}

test('in German every page is found by its name, and fits a narrow window', async ({ page }) => {
  await page.setViewportSize({ width: 1024, height: 768 });
  await openIn(page, 'de', `${DESKTOP}&nosplash=1`);
  await expect(page.locator('#gameStateLine')).toHaveClass(/ok/);
  await page.locator('#appFinderInput').fill('Horden-Planer');
  expect(await barriers(page, '#appFinderResults')).toEqual([]);
  await page.keyboard.press('Enter');
  await expect(heading(page)).toHaveText('Horden-Planer');

  // Routes without a section get an empty one, as the text below would otherwise contain the word
  // "undefined".
  for (const { label, tab, section = '' } of groups.flatMap(({ routes }) => routes)) {
    if (tab === 'dorv-editor') continue;
    // Tab and section are put between single quotes, so neither may contain one. The folds are
    // opened because labels in a closed one have no size to measure.
    await page.evaluate(`QeltWorkspace.open('${tab}', '${section}');
      for (const fold of document.querySelectorAll('.tab-panel.active details')) fold.open = true`);
    await translated(page, 'de');
    // A soft check lets the loop go on, so one run names all pages with labels that are cut off.
    expect.soft(await cutOffLabels(page), label).toEqual([]);
  }
});

test('every button does something', async ({ page }) => {
  await page.goto(`${DESKTOP}&nosplash=1`);
  await expect(page.locator('#gameStateLine')).toHaveClass(/ok/);
  // Waits until the welcome is gone from the page, or its buttons would be collected too.
  await expect(page.locator('#qeltBootSplash')).toHaveCount(0);
  // Scripts in a page can't ask which listeners an element has. The developer tools can, which
  // ties this test to Chromium.
  const devtools = await page.context().newCDPSession(page);
  const evaluate = (expression: string) => devtools.send('Runtime.evaluate', { expression });
  // Routes and folders are followed in one place for all, and dialogs stay shut until their feature opens them.
  await evaluate(`window.buttons = [...document.querySelectorAll('button:enabled')]
    .filter((button) => !button.matches('[data-workspace-tab], [data-folder]') && !button.closest('.hidden, dialog:not([open])'))`);
  // The list is made once and kept on the window, so the numbers in the loop keep pointing at the
  // same buttons.
  const count = await page.evaluate(() => (window as unknown as { buttons: Element[] }).buttons.length);
  const idle: unknown[] = [];
  for (let at = 0; at < count; at++) {
    // Fetched through the same session, because the listeners are asked for by the object id that
    // it hands out.
    const { result } = await evaluate(`buttons[${at}]`);
    const { listeners } = await devtools.send('DOMDebugger.getEventListeners', {
      objectId: result.objectId!,
    });
    // Listeners on a parent are not reported. A button whose click is handled further up is
    // counted as idle unless the filter above leaves it out.
    if (!listeners.some(({ type }) => type === 'click')) idle.push(result.description);
  }
  // Makes sure that the loop had something to look at; with no buttons the list of idle ones would
  // be empty as well.
  expect(count).toBeGreaterThan(50);
  expect(idle).toEqual([]);
});
