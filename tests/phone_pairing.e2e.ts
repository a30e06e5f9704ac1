import type { Page } from '@playwright/test';
import { hostOf } from '../simulator/host/desktop_app';
import { qrImage } from '../simulator/qr_code';
import { barriers } from './barriers';
import { button, tapNext } from './buttons';
import { expect, test } from './fixtures';
import { photographOf, pointCameraAt } from './phone_camera';
import { connect, goTo, pairByRelay } from './phone_page';

test.use({ viewport: { width: 360, height: 740 }, hasTouch: true });

const outcome = (page: Page) => page.locator('#connectionStatus');

/** A picture of one of the codes on the simulator's start page. */
async function photograph(page: Page, name: string): Promise<string> {
  // This leaves the app for the simulator's page, so the picture has to be taken before the app is
  // opened for the scan.
  await page.goto('/simulator/');
  await page.getByText('Codes for pairing').click();
  return photographOf(page.getByAltText(`QR code: ${name}`));
}

/** Starts a scan with a camera that sees a picture. */
async function scan(page: Page, picture: string, filter = 'none'): Promise<void> {
  // The camera gets its picture before the scan is started, and on the page that is already
  // loaded, so `scan` has to follow `page.goto`.
  await pointCameraAt(page, picture, filter);
  await goTo(page, 'Home');
  await button(page, 'Set up connection').click();
  await button(page, 'Scan QR to pair').click();
}

const cameraIsOn = (page: Page) => page.evaluate('camera.active');

// The game's code is shown with its colours inverted, so the scanner has to read light on dark as
// well. The port tells which of the two codes was used.
for (const [name, port, filter] of [
  ['The game', 49774, 'invert(1)'],
  ['Desktop gateway', 49775, 'none'],
] as const) {
  test(`the camera pairs the phone by the code of: ${name}`, async ({ page, simulator: { pc } }) => {
    const picture = await photograph(page, name);
    await page.goto('/');
    await scan(page, picture, filter);
    await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}:${port}`);
    await expect(outcome(page)).toBeInViewport();
    expect(await cameraIsOn(page)).toBe(false);
    // No second scan follows the reload, so the phone must connect from what it kept of the first
    // pairing.
    await page.reload();
    await expect(page.locator('#homeStatusTitle')).toHaveText('Connected to game');
  });
}

test('the code on the desktop’s pairing page starts the gateway and pairs the phone', async ({
  page,
  simulator: { pc },
}) => {
  pc.faults.set('gateway.off', {});
  await page.setViewportSize({ width: 1024, height: 700 });
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1&workspace=classic');
  await button(page, 'Gateway').click();
  await expect(page.locator('#mobileGatewayCode')).toHaveText(pc.pairing.code);
  // The old code is kept to wait for the new one. A picture taken too early would still show the
  // code that has just been replaced.
  const old = pc.pairing.code;
  await button(page, 'New Pairing Code').click();
  await expect(page.locator('#mobileGatewayCode')).not.toHaveText(old);
  expect(await barriers(page)).toEqual([]);
  const picture = await photographOf(page.getByAltText('Scan with Varnokit Mobile to pair'));

  await page.setViewportSize({ width: 360, height: 740 });
  await page.goto('/');
  await scan(page, picture);
  await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}:49775`);
});

test('a code with a bad host is named while the camera goes on, and nothing is sent', async ({
  page,
  simulator: { pc },
}) => {
  await page.goto('/');
  // The pairing code is right and only the host is wrong: "/?" after the port makes it more than
  // an address. The refusal can thus come from the host alone.
  await scan(page, qrImage(JSON.stringify({ v: 1, hosts: [`${pc.host}:49775/?`], code: pc.pairing.code })));
  await expect(page.locator('#qrScanStatus')).toHaveText('Pairing QR has an invalid PC address.');
  expect(await barriers(page, '#qrScanOverlay')).toEqual([]);
  expect(await cameraIsOn(page)).toBe(true);
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await expect(outcome(page)).toHaveText('QR scan cancelled.');
  expect(await cameraIsOn(page)).toBe(false);
  expect(pc.log.entries).toEqual([]);
});

test('over the relay nothing can be read, and no changed or foreign reply is taken', async ({
  page,
  simulator: { pc },
}) => {
  const picture = await photograph(page, 'Remote link');
  await page.goto('/');
  let wire = '';
  let tamper = false;
  // The route is set before the scan, so the pairing itself is recorded too. Each reply is noted
  // as it came, before any change is made to it.
  await page.route('**/relay/**', async (route) => {
    const response = await route.fetch();
    const json = await response.json();
    wire += route.request().url() + route.request().postData() + JSON.stringify(json);
    // Swapping the first character always gives a different text of the same length: "Abc" becomes
    // "Bbc", and "xbc" becomes "Abc".
    if (tamper) json.data = (json.data.startsWith('A') ? 'B' : 'A') + json.data.slice(1);
    await route.fulfill({ response, json });
  });
  await scan(page, picture);
  await expect(outcome(page)).toContainText('Remote controls connected.');
  await expect(page.locator('[data-screen="afk"]')).toBeVisible();
  await goTo(page, 'Boost');
  await button(page, 'MAX CASH').click();
  await expect(page.locator('#liveResult')).toHaveText('Nova has the maximum cash.');
  const { key, token } = pc.pairing.relay;
  for (const secret of ['/action', '/status', 'max_currency', '0|Nova', key, token])
    expect(wire).not.toContain(secret);
  // Neither value may be in `localStorage`, although the reload below still reaches the relay
  // without a new scan.
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toMatch(new RegExp(`${key}|${token}`));

  tamper = true;
  await page.reload();
  await expect(outcome(page)).toHaveText('Invalid encrypted reply — reconnecting automatically.');
  // The replies must be intact again before the next fault is set, or the earlier message would
  // hide the one about a reply to another request.
  tamper = false;
  pc.faults.set('relay.other-reply', {});
  await button(page, 'Connect').click();
  await expect(outcome(page)).toHaveText('Reply does not match this request — reconnecting automatically.');
  // The app keeps reconnecting, so a handler may still be running when the test ends. Its error
  // must not fail the test.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('the app’s scanner pairs through the relay, which comes back by itself until the user disconnects', async ({
  page,
  simulator: { pc },
}) => {
  const choose = async (code: string) => {
    await button(page, 'Scan QR to pair').click();
    await button(page, code).click();
  };
  const badge = page.locator('#connectionBadge');
  // The clock is installed before the page loads, so that the app's timers run on it and `runFor`
  // can fire them without real waiting.
  await page.clock.install();
  await page.goto('/?host=phone');
  await button(page, 'Set up connection').click();
  await choose('Install page of the phone app');
  await expect(page.getByRole('dialog')).toContainText('That is the Install QR.');
  await button(page, 'OK').click();
  await choose('Remote link, in the desktop app');
  await expect(badge).toHaveText('ONLINE');

  pc.faults.set('relay.status', {});
  await page.clock.runFor(5000);
  await expect(outcome(page)).toContainText('reconnecting automatically.');
  pc.faults.clear();
  await page.clock.runFor(5000);
  await expect(badge).toHaveText('ONLINE');

  await goTo(page, 'More');
  await button(page, 'Disconnect').click();
  pc.log.clear();
  // The event and 11 seconds of timers give a reconnection every chance to start. The log was
  // cleared after disconnecting, so a single relay request would show up in the last check.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await page.clock.runFor(11_000);
  await choose('Mobile gateway, in the desktop app');
  await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}:49775`);
  expect(pc.log.entries.filter(({ path }) => path.startsWith('/relay'))).toEqual([]);
});

test('a list that is too long for one reply comes over the relay in parts, and once', async ({
  page,
  simulator: { pc },
}) => {
  // The serials alone come to more than 6000 × 300 = 1.8 million characters, which forces the list
  // into several replies.
  const bookmarks = Array.from({ length: 6000 }, (_, at) => ({
    id: `item ${at}`,
    name: `Item ${at}`,
    serial: `@Ug${'x'.repeat(300)}${at}`,
  }));
  await hostOf(pc).call('saveSerialBookmarks', [{ version: 1, bookmarks, folders: [] }]);
  await page.goto('/?host=phone');
  await pairByRelay(page);
  await expect(page.locator('#bookmarkStatus')).toHaveText(/^Pulled 6,?000 serial/);
  pc.log.clear();
  for (const screen of ['Home', 'Boost', 'Marks']) await goTo(page, screen);
  await expect(page.locator('#bookmarkSelectionSummary')).toContainText('6000 shown');
  // Opening three screens may cause a few relay requests, but fewer than four, so the long list is
  // not fetched again for them.
  expect(pc.log.entries.filter(({ path }) => path.startsWith('/relay')).length).toBeLessThan(4);
});

test('an item deleted on the PC leaves a phone that was paired at home over the relay, too, and at home again', async ({
  page,
  simulator,
}) => {
  const { pc } = simulator;
  const saveItems = (...names: string[]) => {
    const bookmarks = names.map((name) => ({ id: name, name, serial: `@Ug${name}` }));
    return hostOf(pc).call('saveSerialBookmarks', [{ version: 1, bookmarks, folders: [] }]);
  };
  const items = page.locator('.bookmark-row');
  await saveItems('One', 'Two', 'Three');
  await page.goto('/?host=phone');
  await connect(page, simulator);
  await expect(items).toHaveCount(3);
  for (const [way, ...left] of [
    ['Remote link, in the desktop app', 'One', 'Two'],
    ['Mobile gateway, in the desktop app', 'One'],
  ] as const) {
    // The item is deleted before the phone pairs again. First "Three" goes and the relay is used,
    // then "Two" goes and the gateway is used; the phone must not bring back its own copies.
    await saveItems(...left);
    await goTo(page, 'More');
    for (const name of ['Scan QR to pair', way]) await tapNext(button(page, name));
    await expect(items).toHaveText(left.map((name) => `${name} · Default`));
  }
});

test('a relay that takes nothing else still runs the AFK lobby', async ({ page, simulator: { pc } }) => {
  pc.faults.set('relay.afk-only', {});
  const picture = await photograph(page, 'Remote link');
  await page.goto('/');
  await scan(page, picture);
  await expect(page.locator('#afkMobileStart')).toBeEnabled();
  // The relay refuses everything but the lobby, so no control marked `data-live` may be enabled
  // while the lobby's start button is.
  await expect(page.locator('[data-live]:enabled')).toHaveCount(0);
  await page.locator('#afkMobileStart').click();
  await expect(page.locator('#afkMobileStop')).toBeEnabled();
  expect(pc.game.status().afk_lobby?.enabled).toBe(true);
});
