/*
 * Covers the item editor in three settings: as a frame in the desktop's tab with a live card
 * beside it, as a page of its own with the delivery panel, and in shell mode. A code is built or
 * typed in one of the editor's tabs, and the tests then check what the surroundings make of it:
 * the card, the question before a restart, or the order sent to the game. The page has to follow
 * the tab in sight, so switching tabs, pausing and late answers are provoked on purpose.
 * Deliveries are checked in the simulator's backpacks or in the body of the request.
 */
import { decodeSerial } from '../simulator/services/serial_format';
import { barriers } from './barriers';
import { click } from './buttons';
import { cutOffLabels } from './cut_off';
import { openBuilder, openRoot, part } from './editor_builder_page';
import { expect, test } from './fixtures';
import { showIn } from './in_language';

/**
 * The part picked under the tor_shield root wherever a test needs a finished item. The item built
 * with it is called Glass House on its card.
 */
const COMPOSITION = 'comp_05_legendary_glasshouse';

test('an item built in the editor’s tab shows its card beside it', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1&workspace=classic');
  await page.locator('.tab-bar [data-tab="dorv-editor"]').click();
  const editor = page.frameLocator('#editorFrame');
  const status = page.locator('#editorLiveCardStatus');
  const picture = page.locator('#editorLiveCard img');
  // Used twice, before and after the frame is reloaded, so it begins by waiting for the editor's
  // data: the root and part buttons depend on them.
  const build = async () => {
    await expect(editor.locator('#dataStatusIndicator')).toHaveClass(/success/);
    await editor.getByRole('tab', { name: 'Vuzed Item Builder' }).click();
    await editor.locator('#rootsContent').getByRole('button', { name: 'Shields' }).first().click();
    await editor.locator('#rootsContent [data-root-key="tor_shield"] .root-header-clickable').click();
    await editor.locator(`#rootsContent .dep-item[data-part-key="${COMPOSITION}"]`).click();
    await expect(status).toHaveText('Current editor item');
    await expect(picture).toBeVisible();
  };
  // A ratio of 1 asks for the whole frame to be inside the window, so the card beside it must not
  // push the editor out of view.
  await expect(page.locator('#editorFrame')).toBeInViewport({ ratio: 1 });
  await build();
  await expect(picture).toHaveAttribute('alt', 'Glass House');
  expect(await barriers(page, '.editor-live-card')).toEqual([]);

  await page.getByLabel('Update as I edit').uncheck();
  // With updating off, a changed level makes the card out of date. It must be hidden rather than
  // go on showing the item at its former level.
  await editor.locator('#outputLevel').fill('33');
  await expect(editor.locator('#finalOutputBase85')).toHaveValue(/^@U/);
  await expect(status).toHaveText('Preview paused. Click Refresh card.');
  await expect(picture).toBeHidden();
  await page.getByLabel('Update as I edit').check();
  await expect(picture).toBeVisible();

  await click(page, 'Reload');
  // Reloading the frame throws the built item away, so the page asks first, and afterwards the
  // card goes back to its empty text.
  await click(page, 'Discard changes');
  await expect(status).toHaveText('Build or select an item to see its card.');
  await build();
  // The Save Editor tab shows no built item, so the card may not keep the one from the builder.
  await editor.getByRole('tab', { name: 'Save Editor' }).click();
  await expect(picture).toBeHidden();
});

test('a restart that fails leaves the editor its item', async ({ page, simulator: { pc } }) => {
  pc.faults.set('update.available', {});
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1&workspace=classic');
  await page.locator('#startupUpdateDownloadBtn').click();
  await page.locator('.tab-bar [data-tab="dorv-editor"]').click();
  const editor = page.frameLocator('#editorFrame');
  const code = editor.locator('#mi_finalOutputString');
  await editor.getByRole('tab', { name: 'Modded Item Builder' }).click();
  await code.fill('18, 0, 1, 50| 2, 77|| {6} {8}|');
  // Set before the restart is asked for, so that the installation fails after the user has already
  // agreed to give up the changes.
  pc.faults.set('host.installDownloadedUpdate.refuse', {});
  await page.evaluate("switchTab('updates')");
  await click(page, 'Restart and Install');
  const question = page.getByRole('dialog');
  await expect(question).toContainText('Your changes in the editor are not written yet.');
  await question.getByRole('button', { name: 'Restart and Install' }).click();
  await expect(page.locator('#updateSummary.bad')).toBeVisible();
  // Agreeing to the restart must not empty the editor beforehand, since the page lives on when the
  // installation is refused.
  await expect(code).toHaveValue(/^18,/);
});

test('the delivery panel sends the built item to the chosen player, and stays where it is put', async ({
  page,
  simulator: { pc },
}) => {
  const status = page.locator('#qelt-delivery-status');
  await openBuilder(page, 'Vuzed Item Builder');
  await part(await openRoot(page, 'tor_shield', 'Shields'), COMPOSITION).click();
  await page.locator('#outputLevel').fill('33');
  await expect(page.locator('#finalOutputBase85')).toHaveValue(/^@U/);
  // The built code is kept in decoded form, and the delivered serials are decoded as well, so the
  // comparison is about the item's contents and level.
  const line = decodeSerial(await page.locator('#finalOutputBase85').inputValue());
  await click(page, 'Expand');
  await expect(page.locator('#qelt-serial-count')).toHaveText('1 detected serial');
  // A status that was read before the choice, and arrives after it, does not take it back.
  await expect(page.locator('#qelt-target-select')).toBeEnabled();
  await page.route(
    '**/qelt/status',
    async (route) => {
      // The real status is fetched first, when Ana is not chosen yet, and handed to the page after
      // she is. That puts the two in the order which the test needs, without relying on luck.
      const response = await route.fetch();
      await page.locator('#qelt-target-select').selectOption('1 | Ana');
      await expect(status).toContainText('Ana');
      await route.fulfill({ response });
    },
    { times: 1 },
  );
  // The wait is set up before the click, or the request could finish before anyone listens.
  const read = page.waitForEvent('requestfinished', (request) => request.url().endsWith('/qelt/status'));
  await click(page, 'Status');
  await read;
  expect(pc.game.selected?.name).toBe('Ana');
  await page.locator('#qelt-serial-copies').fill('3');
  expect(await barriers(page, '#qelt-delivery-panel')).toEqual([]);
  // Holds the backpack's own array, so items that the game adds to it later are seen through this
  // name. Those from the index "before" onwards are the new ones.
  const { backpack } = pc.game.party[1]!;
  const before = backpack.length;
  await click(page, 'Send to Player');
  await expect(page.getByRole('dialog')).toContainText(
    'Send this generated item (3 copies) to selected player?',
  );
  await click(page, 'Send');
  await expect(page.locator('#qelt-serial-count')).toHaveText('0 detected serials');
  // The game's own clock is moved on and its status asked for, so that the test need not sit
  // through the delivery in real time.
  pc.game.clock.skip(60_000);
  pc.game.status();
  expect(backpack.slice(before).map(({ serial }) => decodeSerial(serial))).toEqual([line, line, line]);

  pc.faults.set('game.off', {});
  await click(page, 'Status');
  await expect(status).toHaveText('The game is not running.');
  await expect(page.getByRole('button', { name: 'Send to Player' })).toBeDisabled();

  // The panel is dragged by its title into the corner and the page reloaded. Finding it at 0, 0
  // shows that the place was stored.
  await page.locator('#qelt-delivery-title').hover();
  await page.mouse.down();
  await page.mouse.move(0, 0);
  await page.mouse.up();
  await page.reload();
  expect(await page.locator('#qelt-delivery-panel').boundingBox()).toMatchObject({ x: 0, y: 0, width: 360 });

  // Minimized and put back, it rests on the window's edge, and the page ends above it.
  await click(page, 'Minimize');
  await page.locator('#qelt-delivery-title').hover();
  await page.mouse.down();
  // One pixel above the window's lower end is the last row that the pointer can reach, so the drop
  // counts as putting the panel back on the edge.
  await page.mouse.move(400, page.viewportSize()!.height - 1);
  await page.mouse.up();
  await page.reload();
  // A static position means that the panel takes part in the page's flow again and does not lie
  // over the content.
  await expect(page.locator('#qelt-delivery-panel')).toHaveCSS('position', 'static');

  await page.setViewportSize({ width: 360, height: 740 });
  await click(page, 'Expand');
  await click(page, 'Tabs');
  await showIn(page, 'de');
  expect(await cutOffLabels(page, '#lowerEdge')).toEqual([]);
  expect(await barriers(page, '#lowerEdge')).toEqual([]);
});

test('what is sent is what the tab in sight shows, at its own level, or nothing', async ({
  page,
  simulator: { pc },
}) => {
  await openBuilder(page, 'Vuzed Item Builder');
  await part(await openRoot(page, 'tor_shield', 'Shields'), COMPOSITION).click();
  await expect(page.locator('#finalOutputBase85')).toHaveValue(/^@U/);
  await click(page, 'Expand');
  await page.locator('#qelt-target-select').selectOption('1 | Ana');
  const orders: string[] = [];
  // Collects the address of every request from here on. At the end exactly one of them may be a
  // delivery, which proves that the two refused attempts sent nothing.
  page.on('request', (request) => orders.push(request.url()));
  // Two letters o stand in place of zeros, so the level is no number and the send must stop with a
  // message.
  await page.locator('#outputLevel').fill('5oo');
  await click(page, 'Send to Player');
  await expect(page.getByText('Level must be a whole number')).toBeVisible();
  await click(page, 'Refresh Serial');
  await expect(page.locator('#qelt-serial-preview')).toContainText('Serial to Send confirmed');

  // Makes the serial service fail a single time, for the code typed below. The next request for
  // the same code can then succeed.
  pc.faults.set('serial.status', { times: 1 });
  await page.getByRole('tab', { name: 'Modded Item Builder' }).click();
  // The confirmation belonged to the builder's item, so it must lapse as soon as another tab is in
  // sight.
  await expect(page.locator('#qelt-serial-preview')).toContainText('No serial confirmed yet');
  await page.locator('#mi_finalOutputString').fill('18, 0, 1, 50| 2, 77|| {6} {8}|');
  await expect(page.locator('#mi_finalOutputBase85')).toHaveValue(/^Error/);
  await click(page, 'Send to Player');
  await expect(page.locator('#qelt-delivery-status')).toContainText(
    'No confirmed item serial is ready to send.',
  );
  // Whoever asks for a serial that the service has refused gets it now.
  await click(page, 'Refresh Serial');
  await expect(page.locator('#qelt-serial-preview')).toContainText('Serial to Send confirmed');

  await page.getByRole('tab', { name: 'Save Editor' }).click();
  await page.getByRole('button', { name: 'Bulk Serial Decoder & Encoder' }).click();
  // The fourth number is the item's level, 20 here. The order further down must carry this level
  // and not the unusable text left in the builder's level box.
  await page.locator('#bulk-serial-input').fill('18, 0, 1, 20| 2, 77|| {6} {8}|');
  await click(page, '⚙️ Serialize');
  await expect(page.locator('#bulk-serial-output')).toHaveValue(/^@U/);
  const order = page.waitForRequest('**/qelt/deliver');
  await click(page, 'Send to Player');
  expect((await order).postDataJSON()).toMatchObject({
    serial: await page.locator('#bulk-serial-output').inputValue(),
    level: 20,
  });
  expect(orders.filter((url) => url.endsWith('/qelt/deliver'))).toHaveLength(1);
});

test('in shell mode the editor has no chrome of its own, and the fragment picks its tab', async ({
  page,
}) => {
  await page.goto('/desktop/editor/index.html?qeltShell=1#trueforge-tab');
  await expect(page.locator('#trueforge-tab')).toBeVisible();
  // Counts visible elements, so the header, tabs and panel may exist in the page as long as they
  // are hidden.
  await expect(
    page.locator('.container > :is(header, .tabs), #qelt-delivery-panel').filter({ visible: true }),
  ).toHaveCount(0);
  // %2D is an encoded hyphen, so the fragment names the tab only after decoding. Assigning a
  // fragment does not reload the page, which means that the open editor has to notice the change
  // itself.
  await page.evaluate(() => location.assign('#item-editor%2Dtab'));
  await expect(page.locator('#item-editor-tab')).toBeVisible();
});
