/*
 * Checks how panels and main tabs of the desktop page are arranged, stored and fitted to window,
 * language and text size. Tests act with the real pointer through `drag` and read a tile's place
 * from its `gs-` attributes, in grid units and not pixels. `expectPlace` polls those values
 * because tiles may still be settling. A reload in the middle of a test shows what was stored.
 * Steps build on each other: places expected late in a test are worked out from heights measured
 * early, so moving a step changes the numbers after it.
 */
import type { Locator, Page } from '@playwright/test';
import { barriers } from './barriers';
import { cutOffLabels } from './cut_off';
import { expect, test } from './fixtures';
import { showIn } from './in_language';

const DESKTOP = '/desktop/renderer.html?host=pc&nosplash=1';
const LAYOUT_TABS = [
  'boosting',
  'quick-menu',
  'serial-tools',
  'map-travel',
  'player-movement',
  'combat-vehicle',
];
/**
 * Must match the key under which the page stores the wide boosting layout. With another key, the
 * newer-build test would find the default and its own text untouched, whatever the page does.
 */
const BOOSTING_KEY = 'qelt.panelLayout.v2.boosting.wide';

// The column and row numbers below hold for this window size. Reduced motion keeps animations from
// blurring the places that are measured.
test.use({ viewport: { width: 1920, height: 1080 }, contextOptions: { reducedMotion: 'reduce' } });

const panel = (page: Page, id: string) => page.locator(`[data-qelt-panel="${id}"]`);
/**
 * Finds the tile by the panel inside it. Stacked panels share a tile, so their ids give the same
 * place.
 */
const tile = (page: Page, id: string) => page.locator('[data-qelt-item]', { has: panel(page, id) });
const title = (page: Page, id: string) => panel(page, id).locator('.qelt-panel-title');
/**
 * Without `exact`, "Locked" would also match "Unlocked", since Playwright compares names by
 * substring and ignores case.
 */
const tool = (page: Page, name: string) =>
  page.locator('.tab-panel.active .qelt-layout-toolbar').getByRole('button', { name, exact: true }).last();
const viewMenu = (page: Page) => page.locator('#viewMenu > summary');
const showTab = (page: Page, tab: string) => page.evaluate(`switchTab('${tab}')`);

/** A tile's column, row, width and height. */
const placeOf = (page: Page, id: string) =>
  tile(page, id).evaluate((item) =>
    ['x', 'y', 'w', 'h'].map((name) => Number(item.getAttribute(`gs-${name}`))),
  );
/**
 * Polls, because a tile reaches its place some time after the action that moves it.
 */
const expectPlace = (page: Page, id: string, place: number[]) =>
  expect.poll(() => placeOf(page, id)).toEqual(place);

/** The shown panels whose content doesn't fit their tile. */
const scrolling = (page: Page) =>
  page
    .locator('.qelt-panel-body')
    .evaluateAll((bodies) =>
      bodies
        .filter((body) => body.scrollHeight > body.clientHeight)
        .map((body) => body.parentElement!.dataset.qeltPanel),
    );

async function open(page: Page): Promise<void> {
  await page.goto(`${DESKTOP}&workspace=classic`);
  // The pins and the player's numbers are the last to change the height of the first tiles.
  await page.locator('#playerReadbackValues dd').first().waitFor();
  await panel(page, 'boost-essentials').locator('.qm-add-button').first().waitFor();
  await viewMenu(page).click();
  // The button's name contains its state, so this works while the toolbar is still off. Later
  // loads in a test therefore use `page.reload()` and rely on the setting being kept.
  await page.getByRole('button', { name: 'Layout toolbar: Off' }).click();
  await viewMenu(page).click();
}

/**
 * Gives viewport coordinates, which hold just until something scrolls or moves. An element that
 * isn't visible has no box, and the call fails.
 */
async function middleOf(element: Locator): Promise<[number, number]> {
  const { x, y, width, height } = (await element.boundingBox())!;
  return [x + width / 2, y + height / 2];
}

/** Drags with the pointer: onto an element, or by a number of pixels. */
async function drag(page: Page, handle: Locator, to: Locator | [number, number]): Promise<void> {
  // Hovering scrolls the handle into view. It has to come before measuring, or the coordinates
  // would belong to the old scroll position.
  await handle.hover();
  const [x, y] = await middleOf(handle);
  const end: [number, number] = Array.isArray(to) ? [x + to[0], y + to[1]] : await middleOf(to);
  await page.mouse.down();
  // A drag begins only after the first few pixels.
  await page.mouse.move(x + 4, y);
  // Intermediate steps give the page a trail of move events to follow, as a hand would, instead of
  // one jump.
  await page.mouse.move(...end, { steps: 12 });
  await page.mouse.up();
}

test('panels are resized, moved, stacked, hidden and locked, stay so, and are reset', async ({ page }) => {
  await open(page);
  // 60 px to the left takes two columns off the default width of 32.
  await drag(page, tile(page, 'boost-essentials').locator('.ui-resizable-e'), [-60, 0]);
  await expect(tile(page, 'boost-essentials')).toHaveAttribute('gs-w', '30');
  // From the first move on, the tiles keep the heights that their content gave them.
  const [top = 0, side = 0, loot = 0] = await Promise.all(
    ['boost-essentials', 'boost-target', 'boost-ground-loot'].map(async (id) => (await placeOf(page, id))[3]),
  );
  // 36 px makes two rows, so a row is 18 px high.
  await drag(page, tile(page, 'boost-essentials').locator('.ui-resizable-s'), [0, 36]);
  await expectPlace(page, 'boost-essentials', [0, 0, 30, top + 2]);
  // 54 px up is three rows, from row `top` to `top - 3`. Essentials now ends at `top + 2`, so the
  // two tiles overlap by five rows, and neither may push the other away.
  await drag(page, title(page, 'boost-ground-loot'), [0, -54]);
  await expectPlace(page, 'boost-ground-loot', [0, top - 3, 16, loot]);
  await expectPlace(page, 'boost-essentials', [0, 0, 30, top + 2]);

  // Dropping a panel on another one stacks them. The dropped one becomes the active tab, which is
  // why the target is hidden.
  await drag(page, title(page, 'boost-farm'), tile(page, 'boost-target'));
  await expect(page.locator('.qelt-stack-tab')).toHaveText(['Players & Targets', 'Chests & Vendors']);
  await expect(panel(page, 'boost-target')).toBeHidden();
  await panel(page, 'boost-essentials').getByRole('button', { name: 'Collapse or expand' }).click();
  await expectPlace(page, 'boost-essentials', [0, 0, 30, 4]);
  await tool(page, 'Locked').click();
  expect(await barriers(page)).toEqual([]);

  await page.reload();
  // The layout was locked before the reload, so this drag must change nothing.
  await drag(page, title(page, 'boost-ground-loot'), [0, -90]);
  await expectPlace(page, 'boost-ground-loot', [0, top - 3, 16, loot]);
  // Farm reports the place of the stack it is in, which is that of the target panel.
  await expectPlace(page, 'boost-farm', [32, 0, 16, side]);
  await expectPlace(page, 'boost-essentials', [0, 0, 30, 4]);
  // Collapsing still works under the lock, and opening again gives back the height set by hand,
  // not the default one.
  await panel(page, 'boost-essentials').getByRole('button', { name: 'Collapse or expand' }).click();
  await expectPlace(page, 'boost-essentials', [0, 0, 30, top + 2]);

  await tool(page, 'Unlocked').click();
  await drag(page, tile(page, 'boost-essentials').locator('.ui-resizable-e'), [-60, 0]);
  await expectPlace(page, 'boost-essentials', [0, 0, 28, top + 2]);
  await page.locator('.qelt-stack-pop').click();
  await expect(page.locator('.qelt-stack')).toHaveCount(0);
  // The popped panel gets a tile of its own at the right edge: 36 + 12 fills the 48 columns.
  await expectPlace(page, 'boost-farm', [36, 0, 12, side]);

  await panel(page, 'boost-farm').getByRole('button', { name: 'Hide panel' }).click();
  await expect(page.locator('#qeltLayoutToast')).toContainText('Panel hidden');
  await tool(page, 'Fixed').click();
  await expect(page.locator('.qelt-static-root > .panel:visible')).toHaveCount(17);
  // Going to the fixed view and back must not bring the hidden panel back.
  await tool(page, 'Panels').click();
  await expect(panel(page, 'boost-farm')).toBeHidden();

  await tool(page, 'Reset layout').click();
  // After the reset, farm stands beside ground loot again, in the row below essentials.
  await expectPlace(page, 'boost-farm', [16, top, 16, loot]);
  await expectPlace(page, 'boost-essentials', [0, 0, 32, top]);
});

test('a tab pulled out of its stack follows the pointer; the finder and the menu bring panels back', async ({
  page,
}) => {
  await open(page);
  await drag(page, title(page, 'boost-farm'), tile(page, 'boost-target'));
  // Pulls the active tab out of one stack and drops it on another tile. Exactly two tabs may
  // remain, so the old stack has to dissolve.
  await drag(page, page.locator('.qelt-stack-tab.active'), tile(page, 'boost-essentials'));
  await expect(page.locator('.qelt-stack-tab')).toHaveText(['Essentials', 'Chests & Vendors']);

  await page.locator('#tab-boosting .qelt-panels-menu > summary').click();
  const box = page.locator('#tab-boosting .qelt-panels-menu').getByLabel('Debug Camera');
  await box.uncheck();
  await expect(panel(page, 'boost-debug')).toBeHidden();
  await page.locator('#appFinderInput').fill('Debug Camera');
  await page.keyboard.press('Enter');
  await expect(panel(page, 'boost-debug')).toBeInViewport();
  await expect(page.getByRole('group', { name: 'Debug Camera', exact: true })).toBeFocused();
  // The finder has to undo the hiding in the menu as well, not merely show the panel.
  await expect(box).toBeChecked();

  // A collapsed panel that is opened again lies over those that have moved up.
  const target = panel(page, 'boost-target');
  await target.getByRole('button', { name: 'Collapse or expand' }).click();
  await tool(page, 'Compact').click();
  await target.getByRole('button', { name: 'Collapse or expand' }).click();
  await page.locator('#appFinderInput').fill('Ground Loot');
  await page.keyboard.press('Enter');
  // A trial click does all the checks of a click without clicking. It fails if another panel
  // covers the title.
  await title(page, 'boost-ground-loot').click({ trial: true });

  await page.locator('#appFinderInput').fill('Paste a shared folder link');
  await page.keyboard.press('Enter');
  await expect(page.getByLabel('Paste a shared folder link or ID')).toBeInViewport();
  await page.locator('#appFinderInput').fill('no such thing');
  await expect(page.locator('#appFinderResults')).toHaveText('Nothing was found.');
});

// `language` is split off so that the rest can be passed on as the viewport size.
for (const { language, ...viewport } of [
  { width: 1024, height: 700, language: 'de' },
  { width: 1920, height: 1080, language: 'en' },
] as const)
  test(`no panels overlap or scroll by default: ${viewport.width} px, ${language}`, async ({ page }) => {
    await page.setViewportSize(viewport);
    await open(page);
    await showTab(page, 'dev-spawner');
    // The spawner needs its docked mode to have panels that can be measured like those of the
    // other tabs.
    await page.locator('[data-dev-layout-mode="docked"]').click();
    await showIn(page, language);
    for (const tab of [...LAYOUT_TABS, 'dev-spawner']) {
      await showTab(page, tab);
      await expect(page.locator(`#tab-${tab} [data-qelt-panel]`).first()).toBeVisible();
      const overlapping = () =>
        page.locator(`#tab-${tab} [data-qelt-panel]`).evaluateAll((panels) => {
          const boxes = panels.map((each) => each.getBoundingClientRect());
          // Strict comparisons let neighbours touch: a panel ending at 100 px and one starting at
          // 100 px don't overlap.
          const meet = (a: DOMRect, b: DOMRect) =>
            a !== b && a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
          // Panels without height count as failures too, as they could otherwise pass by not being
          // laid out. Two panels that overlap each other add 2.
          return boxes.filter((a) => !a.height || boxes.some((b) => meet(a, b))).length;
        });
      await expect.poll(overlapping, tab).toBe(0);
      await expect.poll(() => scrolling(page), tab).toEqual([]);
      // Soft, so that one run reports the cut-off labels of every tab instead of stopping at the
      // first.
      expect.soft(await cutOffLabels(page, `#tab-${tab}`)).toEqual([]);
    }
    await page.locator('#tab-dev-spawner button[data-qelt-layout-mode="fixed"]').click();
    await expect(page.locator('[data-dev-shell="fixed"] #devSpawnerSpawnAiBtn')).toBeVisible();
    await expect(page.locator('#tab-dev-spawner .qelt-layout-root')).toHaveCount(0);
  });

test('tiles grow and move up without a surprise under the pointer', async ({ page }) => {
  await open(page);
  const button = panel(page, 'boost-late-join').locator('.qelt-panel-hide');
  await button.hover();
  const [before, [, row = 0]] = [await middleOf(button), await placeOf(page, 'boost-late-join')];
  // Opens the fold by script, because a click would move the pointer off the button whose position
  // is being watched.
  await page.locator('#afkLootDetails').evaluate((fold) => fold.toggleAttribute('open'));
  await expect(tile(page, 'boost-late-join')).not.toHaveAttribute('gs-y', String(row));
  await expect.poll(() => scrolling(page)).toEqual([]);
  // The tile has changed its row, yet the button must still be at the same point of the window, so
  // scrolling has to make up for the growth.
  expect(await middleOf(button)).toEqual(before);

  // The first click hides the panel and others move up. The second must not hide the one that
  // lands under the pointer.
  await panel(page, 'boost-combat-xp').locator('.qelt-panel-hide').dblclick();
  await expect(page.locator('.qelt-panel-hidden')).toHaveCount(1);

  // What the finder leads to stays in sight, though its panel opens a view and grows.
  await page.locator('#appFinderInput').fill('Reset all missions for replay');
  await page.keyboard.press('Enter');
  await expect(page.locator('#missionResetAllBtn')).toBeInViewport();

  // On the long way there, the game's answers still fill other panels.
  await page.locator('.tab-shell').evaluate((shell) => shell.scrollTo(0, 0));
  await page.locator('#appFinderInput').fill('Reset all missions for replay');
  await page.keyboard.press('Enter');
  // Makes another panel grow while the page is still on its way to the target, which has to end up
  // in view all the same.
  await panel(page, 'boost-weapon-tests')
    .locator('.qelt-panel-body')
    .evaluate((body) => body.append(document.createElement('textarea')));
  await expect(page.locator('#missionResetAllBtn')).toBeInViewport();
});

test('a wide window that is made narrow leaves the arrangement of narrow ones alone', async ({ page }) => {
  const narrow = { width: 1100, height: 800 };
  const hide = (id: string) => panel(page, id).getByRole('button', { name: 'Hide panel' }).click();
  await page.setViewportSize(narrow);
  await open(page);
  await hide('boost-farm');
  await page.setViewportSize({ width: 1600, height: 900 });
  // Loads the page at the wide size. Narrowing the window afterwards doesn't switch arrangements,
  // so hiding debug below belongs to the wide one.
  await page.reload();
  await page.setViewportSize(narrow);
  await hide('boost-debug');
  await page.reload();
  // Loaded narrow again, the page shows the narrow arrangement: farm is hidden from the first
  // step, and debug was never hidden here.
  await expect(panel(page, 'boost-farm')).toBeHidden();
  await expect(panel(page, 'boost-debug')).toBeVisible();
});

test('a layout of a newer build gives the default, and is left alone', async ({ page }) => {
  const newer = JSON.stringify({ version: 2, revision: 13, items: [{ type: 'panel', id: 'boost-target' }] });
  // Storage belongs to an origin, so the page has to be open before the layout can be written.
  // `open` then loads it anew.
  await page.goto(DESKTOP);
  await page.evaluate(([key, text]) => localStorage.setItem(key!, text!), [BOOSTING_KEY, newer]);
  await open(page);
  await expect(tile(page, 'boost-target')).toHaveAttribute('gs-x', '32');
  await page.reload();
  // Compares the stored text itself, so even rewriting the same layout in another form would fail.
  expect(await page.evaluate((key) => localStorage.getItem(key), BOOSTING_KEY)).toBe(newer);
});

test('main tabs are moved, hidden and unlocked, and stay so', async ({ page }) => {
  await open(page);
  const buttons = page.locator('.tab-bar button:visible');
  await expect(buttons).toHaveCount(12);
  await page.locator('[data-tab="map-travel"]').dragTo(page.locator('[data-tab="boosting"]'));
  // Makes Inventory the active tab before it is hidden. The page then has to go to another one,
  // here Map Travel, which was dragged to the front.
  await page.locator('[data-tab="inventory"]').click();
  await viewMenu(page).click({ modifiers: ['Shift'] });
  const menu = page.locator('#viewMenu');
  await menu.getByLabel('Inventory').uncheck();
  await expect(page.locator('#tab-map-travel')).toBeVisible();
  // Uses `click`, since `uncheck` would itself fail when the box refuses to change. Boosting has
  // to stay checked.
  await menu.getByLabel('Boosting', { exact: true }).click();
  await expect(menu.getByLabel('Boosting', { exact: true })).toBeChecked();
  await menu.getByLabel('Dev Tools (WIP)').check();
  await menu.locator('[data-tab-id="serial-tools"]').getByTitle('Move tab left').click();
  expect(await barriers(page, '#viewMenu')).toEqual([]);
  await page.reload();
  // Checks the order with an array of partial texts; other tabs may stand between or after them.
  await expect(buttons).toContainText(['Map Travel', 'Boosting', 'Serial Tools', 'Quick Menu', 'Dev Tools']);
  await expect(page.locator('[data-tab="inventory"]')).toBeHidden();
});

for (const layout of ['workspace', 'classic'])
  test(`the largest and the smallest text fit every tab of the ${layout} layout`, async ({ page }) => {
    await page.setViewportSize({ width: 1024, height: 700 });
    await page.goto(`${DESKTOP}&workspace=${layout}`);
    // In the workspace layout the view menu sits inside the app menu, which has to be opened
    // first.
    if (layout === 'workspace') await page.locator('.workspace-app-menu > summary').click();
    await viewMenu(page).click();
    const tabs = await page
      .locator('.tab-bar [data-tab]')
      .evaluateAll((all) => all.map((each) => each.dataset.tab!));
    // Each row sets a limit and then presses the button that would go beyond it. The size must
    // stay put: 15 px × 1.4 = 21 px, and 15 px × 0.85 = 12.75 px.
    for (const [percent, further, size] of [
      ['140', 'A+', '21px'],
      ['85', 'A−', '12.75px'],
    ] as const) {
      await page.getByLabel('Text size percent').fill(percent);
      await page.getByRole('button', { name: further }).click();
      await expect(page.locator('.tab-shell')).toHaveCSS('font-size', size);
      for (const tab of tabs.filter((each) => each !== 'dorv-editor')) {
        await showTab(page, tab);
        // Looks for content wider than its area and names the panel it is in, or `page` for the
        // shell, so that a failure tells where to look.
        const tooWide = await page
          .locator('.tab-shell, .qelt-panel-body')
          .evaluateAll((areas) =>
            areas
              .filter((area) => area.scrollWidth > area.clientWidth)
              .map((area) => area.parentElement?.dataset.qeltPanel ?? 'page'),
          );
        expect.soft(tooWide, `${tab} at ${percent} %`).toEqual([]);
      }
    }
  });
