/*
 * Checks how the editor looks and what floats over it: themes and particles, backgrounds unlocked
 * in the credits, the pinned seed, the tab switcher and the colours of the save's text. The tests
 * act through clicks, keys and touches, and poll where the page needs time to follow. What has to
 * outlast a restart is proved by reloading within the same test. The nested groups add up their
 * settings: reduced motion holds for the whole outer group, the first start is added inside it,
 * and a touch screen of phone size inside that.
 */
import type { Page } from '@playwright/test';
import { barriers } from './barriers';
import { button } from './buttons';
import { cutOffLabels } from './cut_off';
import { openBuilder } from './editor_builder_page';
import { openSample, savedText } from './editor_save_page';
import { expect, test } from './fixtures';
import { showIn, translated } from './in_language';

const EDITOR = '/desktop/editor/index.html';

/**
 * Paused animations stay in the browser's list, so they are filtered out. A result of 0 therefore
 * means that nothing moves, whether the particles were paused or removed.
 */
const moving = (page: Page) =>
  page.evaluate(() => document.getAnimations().filter(({ playState }) => playState === 'running').length);

test('a theme survives a restart, and its particles rest while typing, unseen and with reduced motion', async ({
  page,
}) => {
  await page.goto(EDITOR);
  await button(page, 'Tabs').click();
  await page.getByLabel('Theme', { exact: true }).selectOption('theme-hellforge');
  await page.reload();
  await expect(page.locator('body')).toHaveClass(/theme-hellforge/);
  await expect.poll(() => moving(page)).toBeGreaterThan(100);
  await page.locator('#save-steamid').focus();
  await expect.poll(() => moving(page)).toBe(0);
  await page.locator('#save-steamid').blur();
  await expect.poll(() => moving(page)).toBeGreaterThan(100);
  // The page stays visible to the browser, so `hidden` is overridden on the document itself.
  // Redefining it fires nothing, hence the event sent by hand. The reload further down brings a
  // new document without the override.
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await expect.poll(() => moving(page)).toBe(0);
  await page.reload();
  await expect.poll(() => moving(page)).toBeGreaterThan(100);
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await expect.poll(() => moving(page)).toBe(0);
  expect(await barriers(page)).toEqual([]);

  // German labels on a narrow screen put the most strain on the layout here. The first option is
  // awaited in German before anything is measured, and Escape closes what one opener showed before
  // the next is clicked.
  await page.setViewportSize({ width: 360, height: 740 });
  await showIn(page, 'de');
  await expect(page.locator('#themeSelector option').first()).toHaveText('⚙️ Standard');
  for (const opener of ['#floating-tab-signature-more', '#showCreditsBtn']) {
    await page.locator(opener).click();
    await translated(page, 'de');
    expect(await cutOffLabels(page)).toEqual([]);
    await page.keyboard.press('Escape');
  }
});

test.describe('without motion', () => {
  // Set on the context, this holds from the first page load on, unlike `emulateMedia`, which
  // changes a page that is already open.
  test.use({ contextOptions: { reducedMotion: 'reduce' } });

  test('names in the credits bring out backgrounds and themes, and the heart locks them again', async ({
    page,
  }) => {
    // A dispatched click needs no visible target and is not caught by anything lying on top. That
    // is why the names can still be clicked after a reload, when the credits have not been opened
    // again.
    const clicks = async (id: string, times: number) => {
      for (let click = 0; click < times; click++) await page.locator(id).dispatchEvent('click');
    };
    const close = page.getByTitle('Click to disable secret background');
    await page.goto(EDITOR);
    await button(page, 'Credits').click();
    await expect(page.locator('#visitorFigures')).toContainText('unique visitors');
    expect(await barriers(page)).toEqual([]);

    // With the clock standing still, all clicks fall on the same moment however slowly the test
    // runs, so the time between them is decided by the test alone.
    await page.clock.setFixedTime(0);
    await clicks('#dorvane-name', 3);
    // `videoWidth` stays 0 until the browser has read the video's metadata, so this proves that a
    // playable file arrived and not merely that an element was added.
    await expect
      .poll(() => page.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth))
      .not.toBe(0);
    await clicks('#ombra-name', 3);
    // The backgrounds share the title of their close button, and the locator must match a single
    // element. This therefore also shows that the first background's button has given way to the
    // new one.
    await expect(close).toHaveId('ombra-close-btn');
    // Four more clicks make seven in all. They turn the background into the theme, and the close
    // button goes.
    await clicks('#ombra-name', 4);
    await expect(page.locator('body')).toHaveClass(/theme-ombra/);
    await expect(close).toHaveCount(0);
    await page.reload();

    await clicks('#fennick-name', 2);
    // Two clicks at 0 and one at 3001 ms must not count as three in a row. The list holds 11
    // themes: the usual ten and the one unlocked before the reload, with nothing added by this
    // name.
    await page.clock.setFixedTime(3001);
    await clicks('#fennick-name', 1);
    await expect(page.locator('#themeSelector option')).toHaveCount(11);
    await clicks('#tarn-name', 3);
    await page.reload();
    await expect(close).toHaveId('tarn-close-btn');
    await page.locator('#themeSelector').selectOption('theme-default');
    await clicks('#resetUnlocksHeart', 10);
    await button(page, 'Got it!').click();
    await expect(page.locator('#themeSelector option')).toHaveCount(10);
  });

  test('a pinned seed reaches the built item, also after clearing, and a parsed one if wanted', async ({
    page,
  }) => {
    const line = page.locator('#mi_finalOutputString');
    const parse = async () => {
      // The seed is the number after `2,` in the second section, so this code brings 77 along.
      await page.getByLabel('Paste Existing Item Code').fill('18, 0, 1, 50| 2, 77|| {1}|');
      await page.locator('#mi_parseSerialBtn').click();
    };
    await openBuilder(page, 'Modded Item Builder');
    await button(page, 'Tabs').click();
    await parse();
    await expect(page.locator('#mi_outputSeed')).toHaveValue('77');
    await page.getByLabel('Signature (Random Seed)').fill('1234');
    await page.keyboard.press('Enter');
    await expect(line).toHaveValue(/\| 2, 1234\|/);
    // 5000 is refused, and the field returns to the last accepted seed, 1234, instead of keeping a
    // number that the item does not carry.
    await page.getByLabel('Signature (Random Seed)').fill('5000');
    await page.keyboard.press('Enter');
    await expect(page.getByLabel('Signature (Random Seed)')).toHaveValue('1234');

    await button(page, 'Clear tab').click();
    await page.getByRole('dialog').getByRole('button', { name: 'Clear current tab' }).click();
    await expect(line).toHaveValue('');
    await expect(page.locator('#mi_outputSeed')).toHaveValue('1234');

    // Without the option, a parsed code keeps its own seed: 77 shows again although 1234 is
    // pinned. Choosing a manufacturer afterwards brings the pinned seed back.
    await parse();
    await expect(line).toHaveValue(/\| 2, 77\|/);
    await page.locator('#mi_simpleManufacturerSelect').selectOption('Torgue');
    await expect(page.locator('#mi_outputSeed')).toHaveValue('1234');

    await page.getByTitle('More: replace on parse').click();
    await page.getByLabel('Replace seed when parsing').check();
    await page.keyboard.press('Escape');
    // The same code is parsed once more with the option on, and its `2, 77` now comes out as `2,
    // 1234`.
    await parse();
    await expect(line).toHaveValue(/\| 2, 1234\|/);
  });

  test('the switcher is dragged without switching, keeps its place and the first tab, and warns of lost edits', async ({
    page,
  }) => {
    await page.goto(EDITOR);
    await button(page, 'Tabs').click();
    await openSample(page);
    // Typing adds a character to the loaded text, where `fill` would replace it. This one edit is
    // enough for the dialog to warn before clearing.
    await page.getByRole('textbox', { name: 'Decrypted YAML' }).pressSequentially('#');
    await button(page, 'Clear tab').click();
    await expect(page.getByRole('dialog')).toContainText('not written yet');
    await page.getByRole('dialog').getByRole('button', { name: 'Clear current tab' }).click();
    await expect(page.locator('#save-yaml-content')).toBeHidden();

    const panel = page.locator('#floating-tab-handle');
    // The drag starts on a tab's button, so the release must not count as a click on it: the save
    // editor stays active. The intermediate steps produce the mouse moves that tell a drag from a
    // click.
    await button(page, 'Profile Editor').hover();
    await page.mouse.down();
    await page.mouse.move(0, 0, { steps: 4 });
    await page.mouse.up();
    await expect(page.locator('.tab-content.active')).toHaveId('save-editor-tab');
    await button(page, 'Profile Editor').click();
    await button(page, 'Set').click();
    await page.reload();
    await expect(page.locator('.tab-content.active')).toHaveId('profile-editor-tab');
    // The pointer went to 0, 0, but the panel stops 8 pixels from both edges. Measuring after the
    // reload shows that the place was stored.
    expect(await panel.boundingBox()).toMatchObject({ x: 8, y: 8 });
  });

  test.describe('at the first start', () => {
    test.use({ firstStart: true });

    test("nothing floats over the builder's codes, nor over the last of the uniques that it offers", async ({
      page,
    }) => {
      await page.setViewportSize({ width: 1440, height: 900 });
      await openBuilder(page, 'Modded Item Builder');
      for (const id of ['#mi_finalOutputString', '#mi_finalOutputBase85']) {
        const { x, y, width, height } = (await page.locator(id).boundingBox())!;
        // The topmost element in the middle of the field has to be the field itself. If something
        // covers it, the failed comparison names the id of what does. `as const` keeps the pair a
        // tuple, which the spread into two parameters needs.
        const middle = [x + width / 2, y + height / 2] as const;
        expect(await page.evaluate((at) => `#${document.elementFromPoint(...at)?.id}`, middle)).toBe(id);
      }
      await page.getByRole('tab', { name: 'Vuzed Item Builder' }).click();
      await page.getByPlaceholder('Search uniques').filter({ visible: true }).click();
      const coverOfListEnd = () =>
        page.getByRole('listbox', { name: 'Unique items' }).evaluate((list) => {
          // The point lies 20 pixels in from the left and 10 above the lower edge, on the last
          // entries. A hit on the list or anything inside it gives `none`, otherwise the id of the
          // covering element.
          const { left, bottom } = list.getBoundingClientRect();
          const found = document.elementFromPoint(left + 20, bottom - 10);
          return list.contains(found) ? 'none' : found?.id;
        });
      await expect.poll(coverOfListEnd).toBe('none');
    });

    test.describe('on a phone', () => {
      test.use({ viewport: { width: 390, height: 800 }, hasTouch: true });

      test('the page ends above the switcher, also after a finger has moved it and put it back', async ({
        page,
      }) => {
        const box = async (part: string) => (await page.locator(part).boundingBox())!;
        // The scroll is repeated on every try, because the page's height may still change while
        // the panel settles. Both boxes are measured from the viewport, so they can be compared
        // directly; the extra pixel allows for rounding, and 390 is the width of the screen.
        const expectPageAbove = (part: string) =>
          expect(async () => {
            await page.evaluate(() => scrollTo(0, document.documentElement.scrollHeight));
            const [content, panel] = [await box('.container'), await box(part)];
            expect(content.y + content.height).toBeLessThanOrEqual(panel.y + 1);
            expect(panel.x + panel.width).toBeLessThanOrEqual(390);
          }).toPass();
        // Playwright's own touchscreen offers taps but no drags, so the touches are sent through
        // the DevTools protocol, which needs a Chromium browser.
        const screen = await page.context().newCDPSession(page);
        const dragTo = async (to: number) => {
          const { x, y } = await box('.floating-tab-handle-move-grip');
          // The finger lands 9 pixels inside the grip and moves straight up or down to the given
          // height. A `touchEnd` must carry no points. The list is copied when sent because `as
          // const` makes it read-only.
          for (const [type, touchPoints] of [
            ['touchStart', [{ x: x + 9, y: y + 9 }]],
            ['touchMove', [{ x: x + 9, y: to }]],
            ['touchEnd', []],
          ] as const)
            await screen.send('Input.dispatchTouchEvent', { type, touchPoints: [...touchPoints] });
        };
        await page.goto(EDITOR);
        await expectPageAbove('#qelt-delivery-panel');
        await button(page, 'Tabs').tap();
        await expectPageAbove('#floating-tab-handle');
        await dragTo(100);
        await expect.poll(async () => (await box('#floating-tab-handle')).y).toBeLessThan(100);
        // At 790 of 800 pixels the finger is back at the lower edge, where the page has to make
        // room for the panel again.
        await dragTo(790);
        await expectPageAbove('#floating-tab-handle');
      });
    });
  });
});

test("the save's text has guides, coloured brackets, and an overview that leads to its end", async ({
  page,
}) => {
  await page.goto(EDITOR);
  await openSample(page, `state:\n  a: [{b: ']'}]\n${'  # filler\n'.repeat(2000)}last:`);
  const line = page.locator('.cm-line').nth(1);
  // The second line nests `{` inside `[`, so the outer pair gets 0 and the inner pair 1. The `]`
  // in quotes is text: counted as a bracket, it would add a span and upset the pairing.
  await expect(line.locator('span')).toHaveClass(
    ['indent', 'name', 'bracket-0', 'bracket-1', 'bracket-1', 'bracket-0'].map((name) => `yaml-${name}`),
  );
  const overview = page.locator('.yaml-overview');
  // The long filler keeps the last line out of the DOM, as CodeMirror renders just the lines near
  // the view. The click close to the overview's lower edge has to scroll there before `last:` can
  // be found. The two spaces before `x` then come from the editor, not from the typing.
  await overview.click({ position: { x: 9, y: (await overview.boundingBox())!.height - 2 } });
  await page.locator('.cm-line', { hasText: 'last:' }).click();
  await page.keyboard.type('\nx');
  expect(await savedText(page)).toMatch(/last:\n {2}x$/);
});
