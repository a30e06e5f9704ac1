/*
 * Drives the desktop page, the editor and the phone page in a browser with touch, mouse and
 * keyboard, and checks what a user sees, where the focus goes and which commands reach the
 * simulated PC. Each test opens its page itself and starts from a PC that the fixtures have just
 * reset, so none builds on another. Where nothing must be sent, the test reads the simulator's
 * action log; where the game must be slow or gone, it sets a fault there. Positions for raw taps
 * and clicks are measured in the viewport, so scrolling has to come before measuring.
 */
import type { Page } from '@playwright/test';
import { click } from './buttons';
import { expect, test } from './fixtures';
import { goTo } from './phone_page';

/**
 * The query is already begun here, so a test can append more to it, as the classic layout does
 * with &workspace=classic.
 */
const DESKTOP = '/desktop/renderer.html?host=pc&nosplash=1';

/** Moves a finger over the page from the middle of an element, as the browser itself gets it. */
async function drag(
  page: Page,
  selector: string,
  [right, down]: [right: number, down: number],
): Promise<void> {
  const target = page.locator(selector);
  // Instant scrolling matters: the box is measured right after it, and a smooth scroll would still
  // be moving the element away from the measured place.
  await target.evaluate((element) => element.scrollIntoView({ block: 'center', behavior: 'instant' }));
  const { x, y, width, height } = (await target.boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  // The share tells how much of the way is done. For [10, -200] a share of 0.2 lies 2 pixels right
  // of the middle and 40 above it, and a share of 1 is the end.
  const at = (share: number) => [{ x: x + width / 2 + right * share, y: y + height / 2 + down * share }];
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', at(0));
  // A way of [0, 0] sends no move at all, so the same function also makes a plain tap. Otherwise
  // five steps let the browser see a direction, and decide between scrolling and sliding, before
  // the finger lifts.
  if (right || down) for (const share of [0.2, 0.4, 0.6, 0.8, 1]) await touch('touchMove', at(share));
  // The list holds the fingers still on the glass, so it is empty when the only one lifts.
  await touch('touchEnd', []);
  await finger.detach();
}

test.describe('by finger', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });

  test('a slider follows a finger along its own direction or a tap, and stays when the page is scrolled', async ({
    page,
  }) => {
    await page.goto(DESKTOP);
    await page.evaluate("QeltWorkspace.open('boosting', 'afk')");
    const slider = '#afkLobbyPanel [type=range] >> nth=0';
    const level = page.getByRole('spinbutton', { name: 'Target character level' });
    const top = async () => (await page.locator(slider).boundingBox())!.y;
    await expect(level).toHaveValue('70');
    // Mostly upwards with a slight drift of 10 pixels to the right, as a thumb does it. This has
    // to scroll the page and leave the slider alone.
    await drag(page, slider, [10, -200]);
    // Centred in a viewport 844 high, the slider has its middle near 422. Falling below 380
    // therefore shows that the page really scrolled, and that the unchanged value further down
    // means something.
    await expect.poll(top).toBeLessThan(380);
    // A tap on a page that still moves only halts it.
    await expect(async () => {
      // Two readings 200 ms apart must agree. As long as they differ, toPass runs the block again,
      // so the tap below waits for the end of the scrolling.
      const before = await top();
      await page.waitForTimeout(200);
      expect(await top()).toBe(before);
    }).toPass();
    await expect(page.locator(slider)).toHaveValue('70');
    await expect(level).toHaveValue('70');
    await drag(page, slider, [0, 0]);
    // The finger lands on the middle of the track, so the value jumps from 70 to about the middle
    // of the range. A few neighbouring values are accepted.
    await expect(level).toHaveValue(/^3[4-7]$/);
    // 400 pixels are more than the whole viewport is wide, so the finger ends beyond the left end
    // of the track and the value must stop at the lowest level.
    await drag(page, slider, [-400, 0]);
    await expect(level).toHaveValue('1');
  });

  test('quick taps on neighbours all count, and two on the same spot count once', async ({ page }) => {
    await page.goto('/');
    await goTo(page, 'Codes');
    const rows = page.locator('.code-row label');
    await rows.nth(3).scrollIntoViewIfNeeded();
    // All four places are taken before the first tap. The rectangles go through toJSON because
    // their numbers are getters, which would be lost on the way out of the page.
    const places = await rows.evaluateAll((labels) =>
      labels.slice(0, 4).map((label) => label.getBoundingClientRect().toJSON() as DOMRect),
    );
    // Fingers wander: these come in pairs, close to the border between two rows.
    for (const [at, { x, top, bottom }] of places.entries())
      await page.touchscreen.tap(x + 60, at % 2 ? top + 6 : bottom - 6);
    // Rows 0 and 1 were tapped 6 pixels either side of their border, and so were rows 2 and 3. A
    // guard against double taps that looked only at time and distance would swallow the second of
    // each pair.
    await expect(page.locator('#selectionSummary')).toContainText('4 selected');
    const { x, y } = places[3]!;
    // Both taps hit the fourth row, 12 pixels apart. The first takes it out of the selection; if
    // the second counted too, it would be back and the summary would say 4 again.
    for (const shift of [0, 12]) await page.touchscreen.tap(x + 160 + shift, y + 10);
    await expect(page.locator('#selectionSummary')).toContainText('3 selected');
  });
});

test('two quick clicks across the border of two favourites travel nowhere', async ({ page, simulator }) => {
  await page.goto(DESKTOP);
  await page.evaluate("QeltWorkspace.open('map-travel', 'travel')");
  for (const kind of ['Map', 'Station']) await click(page, `Add ${kind} to Favorites`);
  const [upper, lower] = [0, 1].map((at) => page.locator('#travelFavoriteRows button').nth(at));
  // Scrolling comes before both boxes are read, since a later scroll would make the upper one's
  // numbers stale.
  await lower!.scrollIntoViewIfNeeded();
  const [above, below] = [(await upper!.boundingBox())!, (await lower!.boundingBox())!];
  const x = above.x + 40;
  // The first click lands 2 pixels above the lower edge of the upper favourite, the next 2 pixels
  // below the upper edge of the lower one. The browser counts them as one double click although
  // they hit different buttons.
  await page.mouse.click(x, above.y + above.height - 2);
  await page.mouse.move(x, below.y + 2);
  // As browsers count it.
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  // The second click did arrive and chose the lower favourite. Without this check, the empty list
  // of travel commands below could also come from clicks that missed.
  await expect(lower!).toHaveAttribute('aria-pressed', 'true');
  expect(simulator.pc.log.actions.map(({ action }) => action).filter((name) => /travel/.test(name))).toEqual(
    [],
  );
});

test('the finder leads beside a button that acts at once', async ({ page, simulator }) => {
  await page.goto(DESKTOP);
  await expect(page.locator('#gameStateLine.ok')).toBeVisible();
  // Cleared only once the game is connected, so that what the log holds at the end stems from the
  // keys pressed here.
  simulator.pc.log.clear();
  await page.keyboard.press('Control+K');
  await page.keyboard.type('empty backpack');
  // The second Enter follows after 120 ms, when the finder may already have led to the button. It
  // must not press what it finds there.
  for (let time = 0; time < 2; time++) {
    await page.keyboard.press('Enter');
    await page.waitForTimeout(120);
  }
  await expect(page.getByRole('button', { name: 'Empty Backpack', exact: true })).toBeInViewport();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(simulator.pc.log.actions.filter(({ action }) => /empty/.test(action))).toEqual([]);
});

test('a password that is asked for late gets nothing that was typed for the finder', async ({
  page,
  simulator,
}) => {
  const { faults } = simulator.pc;
  await page.goto(DESKTOP);
  await page.evaluate("QeltWorkspace.open('combat-vehicle', 'chaos')");
  await page.getByRole('combobox', { name: 'Party action target' }).selectOption('1 | Ana');
  faults.set('game.delay', { value: 1500 });
  await click(page, 'Empty Backpack');
  const finder = page.locator('#appFinderInput');
  await finder.focus();
  // 23 characters at 150 ms each take about 3.5 seconds, longer than the delay of 1.5 seconds, so
  // the question for the password can appear in the middle of the typing.
  await page.keyboard.type('max cash and more of it', { delay: 150 });
  const password = page.getByLabel('Action password');
  await expect(password).toBeVisible();
  await expect(password).toHaveValue('');
  await expect(password).not.toBeFocused();
});

test('the arrow keys lead through the enemies of a hoard, however many there are', async ({ page }) => {
  await page.goto(DESKTOP);
  await page.evaluate("switchTab('hoard-builder')");
  const list = page.getByRole('listbox', { name: 'Actor picker' });
  // Locators are looked up anew at each use, so this one follows the selection as the keys move
  // it.
  const chosen = list.getByRole('option', { selected: true });
  await expect(list.getByRole('option').first()).toBeVisible();
  await page.locator('#hoardShowAllActors').focus();
  await page.keyboard.press('Tab');
  await page.keyboard.press('End');
  await page.keyboard.press('Space');
  await expect(list).toBeFocused();
  await expect(chosen).toBeInViewport();
  // The focus stays on the list itself, and the attribute names the current option. That id is all
  // a screen reader has to go by.
  await expect(list).toHaveAttribute('aria-activedescendant', (await chosen.getAttribute('id'))!);
  await page.keyboard.press('Shift+ArrowUp');
  await expect(page.locator('#hoardSelectedCount')).toHaveText('2 selected');
  await page.keyboard.press('Tab');
  await expect(page.getByRole('checkbox', { name: 'Select Multiple' })).toBeFocused();
});

test('panels of the classic layout are moved and resized by their grips, unless they are locked', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1920, height: 1080 });
  await page.goto(`${DESKTOP}&workspace=classic`);
  const grip = page.getByRole('button', { name: 'Drag to move Ground Loot' });
  // Gives column, row, width and height in units of the grid, not in pixels.
  const place = () =>
    page
      .locator('[data-qelt-item]', { has: grip })
      .evaluate((tile) => ['x', 'y', 'w', 'h'].map((name) => Number(tile.getAttribute(`gs-${name}`))));
  // The pins and the player's numbers are the last to change the height of the first tiles.
  await page.locator('#playerReadbackValues dd').first().waitFor();
  await page.locator('[data-qelt-panel="boost-essentials"] .qm-add-button').first().waitFor();
  await grip.focus();
  await page.keyboard.press('ArrowLeft');
  // Row and height are read only after the first ArrowLeft, as the base for what follows. Column
  // and width are skipped, because the expectations name them outright.
  const [, top = 0, , height = 0] = await place();
  for (const key of ['ArrowRight', 'ArrowUp', 'ArrowUp', 'Shift+ArrowRight', 'Shift+ArrowDown'])
    await page.keyboard.press(key);
  await expect(page.getByText('Arrow keys move this panel. With Shift they resize it.')).toBeVisible();
  await page.reload();
  await grip.focus();
  // Read after a reload, so the layout must have been stored. From column 0 one step right gives
  // 1, two steps up give top - 2, and the Shift keys add one to the width and one to the height.
  expect(await place()).toEqual([1, top - 2, 17, height + 1]);
  await page.locator('[data-qelt-layout-lock="locked"]').first().dispatchEvent('click');
  await page.keyboard.press('ArrowRight');
  expect(await place()).toEqual([1, top - 2, 17, height + 1]);
});

test('whoever presses a button that hides goes on with the next one', async ({ page }) => {
  await page.goto(DESKTOP);
  await page.evaluate("switchTab('dev-spawner')");
  await page.getByRole('button', { name: 'Hoard Builder', exact: true }).last().press('Enter');
  await expect(page.getByRole('heading', { name: 'Hoard Builder', exact: true, level: 2 })).toBeFocused();
  await page.getByRole('button', { name: 'Got it' }).press('Enter');
  await expect(page.getByRole('button', { name: 'Wave 1' }).first()).toBeFocused();
});

test('screen readers hear what a search has left, and when the game stops', async ({ page, simulator }) => {
  // The live region sits directly under the body; the child selector keeps other live regions
  // deeper in the page out of the match.
  const news = page.locator('body > .visually-hidden[aria-live]');
  const search = async (id: string, words: string, heard: string | RegExp) => {
    await page.locator(id).pressSequentially(words);
    await expect(news).toHaveText(heard);
  };
  await page.goto(DESKTOP);
  await expect(news).toContainText('Game connected');
  await search('#appFinderInput', 'no such thing', 'Nothing was found.');
  // With no hits there is no option left to point to, and a leftover id would name something that
  // is gone.
  await expect(page.locator('#appFinderInput')).not.toHaveAttribute('aria-activedescendant');
  await page.evaluate("switchTab('bl4-codes')");
  await search('#bl4SearchInput', 'no such item', /^List: 0 codes · 0 match filters/);
  await page.evaluate("switchTab('serial-tools')");
  await search('#bookmarkSearch', 'no such item', /^0 shown/);
  await page.evaluate("switchTab('dev-spawner')");
  await search('#devActorSearch', 'no such actor', /^0 of 0 shown/);
  await page.evaluate("switchTab('hoard-builder')");
  await search('#hoardActorSearch', 'no such actor', /^0 matching/);
  simulator.pc.faults.set('game.off', {});
  await expect(news).toHaveText('The game is not running.');
});

test('a number that is refused twice stays explained, and an older success goes', async ({ page }) => {
  await page.goto(DESKTOP);
  await page.evaluate("switchTab('player-movement')");
  const apply = page.getByRole('button', { name: 'Apply Now', exact: true });
  const result = page.locator('#latestActivity');
  await apply.click();
  await expect(result).toContainText('Movement settings are applied');
  // The value holds two letters o, not zeros, so it looks like a number but cannot be read as one.
  await page.getByRole('spinbutton', { name: 'Speed Scale' }).fill('5oo');
  // Both clicks are refused. The explanation must outlast the second refusal, and the message of
  // the earlier success must not stand beside it.
  await apply.dblclick();
  await expect(page.getByRole('alert')).toHaveText('Speed Scale must be a number from 0.05 to 25.');
  await expect(result).toBeEmpty();
});

test("the editor's tabs are one stop, and the arrow keys change them", async ({ page }) => {
  await page.goto('/desktop/editor/index.html');
  const tab = (name: string) => page.getByRole('tab', { name });
  await tab('Save Editor').focus();
  await page.keyboard.press('ArrowRight');
  await expect(tab('Profile Editor')).toBeFocused();
  await expect(page.locator('#profile-editor-tab')).toBeVisible();
  await page.keyboard.press('End');
  await expect(page.getByRole('tab', { selected: true })).toHaveText(/Modded Item Builder/);
  // One Tab has to leave the whole row of tabs, so that nothing inside the tablist holds the focus
  // any more.
  await page.keyboard.press('Tab');
  await expect(page.getByRole('tablist').locator(':focus')).toHaveCount(0);
});

test('what is chosen stands out in the colours that the user has set for all pages', async ({ page }) => {
  // With forced colours the browser replaces ordinary backgrounds by the user's own, so a choice
  // marked only by such a background would look like its neighbours.
  await page.emulateMedia({ forcedColors: 'active' });
  await page.goto(DESKTOP);
  await page.evaluate("switchTab('quick-menu')");
  const colour = (name: string) =>
    page
      .getByRole('group', { name: 'Quick Menu pages' })
      .getByRole('button', { name })
      .evaluate((button) => getComputedStyle(button).backgroundColor);
  expect(await colour('Page 1')).not.toBe(await colour('Page 2'));
});

test('the bars that stay in view on the phone never cover what has the focus', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 740 });
  await page.goto('/');
  await page.getByRole('navigation', { name: 'Screens' }).getByRole('button', { name: 'Codes' }).click();
  await page
    .getByRole('checkbox', { name: /^Select / })
    .first()
    .focus();
  const covered: string[] = [];
  for (let stop = 0; stop < 40; stop++) {
    // A handle keeps the element itself, so that after the Tab it can be compared by identity with
    // the newly focused one.
    const before = await page.evaluateHandle(() => document.activeElement);
    await page.keyboard.press('Tab');
    const name = await page.evaluate((last) => {
      const focused = document.activeElement!;
      if (focused === last || focused === document.body) return 'Tab led nowhere';
      const { left, top, width, height } = focused.getBoundingClientRect();
      // Asks what is drawn on top at the middle of the focused element. The answer may be a child
      // or a wrapper of it, so containment counts in both directions. Outside the viewport it is
      // null, which counts as not seen.
      const seen = document.elementFromPoint(left + width / 2, top + height / 2);
      const isSeen = seen?.contains(focused) || focused.contains(seen);
      return isSeen ? '' : `${focused.ariaLabel ?? focused.textContent} lies below ${seen?.textContent}`;
    }, before);
    // Gathered rather than thrown at once, so that a failure lists each covered stop of the 40.
    if (name) covered.push(name);
  }
  expect(covered).toEqual([]);
});
