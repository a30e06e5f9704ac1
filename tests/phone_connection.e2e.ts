/*
 * Drives the phone page in a real browser against simulated PCs and checks what the user sees,
 * what the PCs received and what the browser stored. The fixture hands a test its first PC; the
 * test makes trouble through that PC's faults, reads its log and pairing, and acts on the page
 * through the small helpers shared here. Tests that need further PCs start them at addresses of
 * their own and close them in a finally block. Two tests install a fake clock and move it by hand,
 * and the others wait in real time. Faults stay set until they are cleared, unless they carry a
 * number of times, so their order within a test matters.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { hostOf } from '../simulator/host/desktop_app';
import { HAS_OWN_ADDRESSES, ownAddress } from '../simulator/own_address';
import { BRIDGE_PORT, GATEWAY_PORT } from '../simulator/pairing';
import type { Pc } from '../simulator/pc';
import { Random } from '../simulator/sample_data/random';
import { startSimulator } from '../simulator/simulator';
import { delay } from '../src/shared/time';
import { barriers } from './barriers';
import { cutOffLabels } from './cut_off';
import { expect, test } from './fixtures';
import { showIn } from './in_language';

test.use({ viewport: { width: 390, height: 844 } });

const title = (page: Page) => page.locator('#homeStatusTitle');
const badge = (page: Page) => page.locator('#connectionBadge');
const outcome = (page: Page) => page.locator('#connectionStatus');
/**
 * The buttons are sought inside the navigation only, since other parts of a screen may carry the
 * same words. The filter in show matches part of the text, and the click fails if two buttons
 * match.
 */
const bar = (page: Page) => page.getByRole('navigation', { name: 'Screens' }).getByRole('button');
const show = (page: Page, screen: string) => bar(page).filter({ hasText: screen }).click();

/** Answers the message that the page shows, and closes it. */
async function readMessage(page: Page): Promise<string> {
  // A message may come up as a dialog or as an alert, so both roles are accepted.
  const dialog = page.getByRole('dialog').or(page.getByRole('alert'));
  // Reading the text waits for the message to appear, so callers need no wait of their own. It has
  // to be read before the click that closes the message.
  const message = await dialog.getByRole('paragraph').innerText();
  await dialog.getByRole('button').click();
  return message;
}

/** Fills in what the PC shows, and connects. */
async function pair(page: Page, address: string, code: string): Promise<void> {
  await page.getByLabel('PC name').fill('Gaming PC');
  await page.getByLabel('PC address').fill(address);
  // An empty code clears the field, which is how a test makes the phone rely on what it already
  // holds for that PC.
  await page.getByLabel('Desktop pairing code').fill(code);
  await page.getByRole('button', { name: 'Connect / Test' }).click();
}

async function connectOnHome(page: Page): Promise<void> {
  await show(page, 'Home');
  // Without the exact match the name would also fit "Connect / Test" and "Disconnect", because
  // names are compared by part and without regard to case.
  await page.getByRole('button', { name: 'Connect', exact: true }).click();
}

/** Starts a further PC, at an address of its own. */
const startPc = (folder: string, place = 1) =>
  startSimulator({
    host: ownAddress(place),
    port: 5173,
    folder,
    // A further PC answers requests for pages with nothing. The phone page keeps coming from the
    // first simulator, and only the PC behind this one is used.
    pages: (_request, response) => response.end(),
  });

/** Lets the time pass until the phone has read the game's status again. */
async function nextStatus(page: Page): Promise<void> {
  // The wait starts before the clock moves, or the answer could pass unseen. It is awaited only
  // after the five seconds have run, and then until its body is complete.
  const status = page.waitForResponse(/\/status$/);
  await page.clock.runFor(5000);
  await (await status).finished();
}

test('a phone pairs by hand, waits for the game by itself, and comes back to the PC with one tap', async ({
  page,
  simulator: { pc },
}) => {
  // The clock goes in before the page loads, so that the timers which the page sets at its start
  // are already under the test's control.
  await page.clock.install();
  await page.goto('/');
  await expect(title(page)).toHaveText('Game not paired');

  await page.getByRole('button', { name: 'Set up connection' }).click();
  await pair(page, `${pc.host}:49775`, '000000');
  expect(await readMessage(page)).toContain('Enter the PC address without its port.');
  // An address with a port is turned down on the phone itself: after the message the PC's log is
  // still empty.
  expect(pc.log.entries).toEqual([]);

  await pair(page, pc.host, '000000');
  expect(await readMessage(page)).toContain('Invalid pairing code.');
  // The gateway misses a ping. That the game's own door does not know this phone is not the cause.
  pc.faults.set('gateway.off', {});
  await pair(page, pc.host, '000000');
  expect(await readMessage(page)).toContain('Could not reach the game on this Wi‑Fi.');
  pc.faults.clear();
  // Only the code is typed anew. The address stays from the last attempt, and the button on Home
  // has to use both.
  await page.getByLabel('Desktop pairing code').fill(pc.pairing.code);
  await connectOnHome(page);
  await expect(outcome(page)).toHaveText(
    `Connected to game at ${pc.host}:49775 (4 player(s)). Desktop app optional.`,
  );
  await page.getByRole('button', { name: 'Set up connection' }).click();
  await page.getByLabel('Live port').fill('497755');
  await page.getByRole('button', { name: 'Save Setup' }).click();
  await expect(outcome(page)).toHaveText('Live port must be a number from 1 to 65535.');
  // The quotes belong to the search: 497755 begins with 49775, so without them the refused port
  // would pass for the old one.
  expect(await page.evaluate(() => localStorage.getItem('qelt.mobile.connection.v1'))).toContain('"49775"');
  await show(page, 'Boost');
  const target = page.getByLabel('Target player');
  await expect(target.getByRole('option')).toHaveText([
    'Choose player',
    ...pc.game.party.map(({ index, name }) => `${index} | ${name}`),
  ]);
  // The value of an option has no spaces around the bar, unlike its label: "1|Ana" is shown as "1
  // | Ana".
  await target.selectOption('1|Ana');
  await page.clock.runFor(200);
  // Moving the clock lets a delayed sending start, but the request itself takes real time, hence
  // the poll.
  await expect.poll(() => pc.game.selected?.name).toBe('Ana');
  // The first report may have been on its way before.
  for (let report = 0; report < 2; report++) await nextStatus(page);
  // Somebody picks another player on the PC: the list follows, though the user has just used it. One report alone
  // could come from the middle of a boost.
  pc.game.selected = pc.game.party[3];
  // Each try brings one more report and gives the list a second to follow, so the test does not
  // depend on how many reports it takes.
  await expect(async () => {
    await nextStatus(page);
    await expect(target).toHaveValue('3|Rook', { timeout: 1000 });
  }).toPass();

  await show(page, 'Home');
  // With the game off and the gateway still on, the phone counts as online but asks for the game.
  // Five seconds after the fault is cleared it finds the game without a tap.
  pc.faults.set('game.off', {});
  await page.clock.runFor(5000);
  await expect(title(page)).toHaveText('Gateway online — start Borderlands 4');
  await expect(badge(page)).toHaveText('ONLINE');
  pc.faults.clear();
  await page.clock.runFor(5000);
  await expect(title(page)).toHaveText('Connected to game');

  // Both doors have to go. As the step before shows, the phone stays online while the gateway
  // alone still answers.
  const breakLine = async () => {
    pc.faults.set('game.off', {});
    pc.faults.set('gateway.off', {});
    await page.clock.runFor(5000);
    await expect(title(page)).toHaveText('Saved — tap Connect');
  };
  await breakLine();
  const lost = page.getByText('Lost connection. Tap Connect / Test to retry.');
  // Hidden screens may hold the same sentence, so only visible copies count, and there must be
  // exactly one.
  await expect(lost.filter({ visible: true })).toHaveCount(1);
  pc.faults.clear();
  await page.clock.runFor(5000);
  await expect(title(page)).toHaveText('Connected to game');

  // The first break ended by letting time pass. This one ends by a tap: in vain while the faults
  // last, and with success once they are cleared.
  await breakLine();
  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  expect(await readMessage(page)).toContain('Could not reach the game on this Wi‑Fi.');

  pc.faults.clear();
  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  await expect(title(page)).toHaveText('Connected to game');
  // The player picked on the PC before both breaks is still the target after them.
  await expect(page.locator('#targetSummary')).toHaveText('3 | Rook');
  await show(page, 'Boost');
  await expect(target).toBeEnabled();
});

test('the PC that was typed is the one that is reached, whatever another was paired with', async ({
  page,
  simulator: { pc },
}, info) => {
  test.skip(!HAS_OWN_ADDRESSES, 'The second PC needs an address of its own.');
  const other = await startPc(info.outputPath('pc'));
  // The tokens are gathered by the host they were sent to. A set keeps each token once, so its
  // size tells how many different ones a PC was shown.
  const tokens = { [pc.host]: new Set<string>(), [other.pc.host]: new Set<string>() };
  page.on('request', (request) => {
    const token = request.headers()['x-qelt-device'];
    // Requests to a host that is not one of the two PCs find no set and are passed over.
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
    // The delay of 1.5 seconds keeps the boost for all players running while the phone changes to
    // the other PC.
    pc.faults.set('game.max_currency.delay', { value: 1500 });
    await page.getByRole('button', { name: 'MAX CASH' }).click();
    await show(page, 'Home');
    await page.getByRole('button', { name: 'Set up connection' }).click();
    await pair(page, other.pc.host, other.pc.pairing.code);
    await expect(outcome(page)).toContainText(`Connected to game at ${other.pc.host}:49775`);
    // Three of the four players are reported as not done: the call under way when the phone
    // changed PCs was for the first one, and the rest were dropped.
    expect(await readMessage(page)).toContain('Not done for: 1|Ana, 2|Zoë K, 3|Rook');
    // The second PC got no action at all, neither the choice of Ana nor the remainder of the
    // boost.
    expect(other.pc.log.actions).toEqual([]);
    pc.log.clear();
    expect(other.pc.log.entries.map(({ path }) => path)).not.toContain('/mobile/enroll');
    await show(page, 'Boost');
    // Ana was chosen on the first PC. Here "selected" has to mean the player selected on this one,
    // which is Nova.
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
    // The listener is set up before the tab writes, and its promise is awaited later. A storage
    // event reaches other documents of the same origin, not the one that wrote, so it has to be
    // caught in the first page.
    const stored = page.evaluate(
      () =>
        new Promise<void>((done) => {
          // The timeout lets the page's own listeners for the same event run before the test goes
          // on.
          addEventListener('storage', ({ key }) => key === 'qelt.mobile.quick.v1' && setTimeout(done));
        }),
    );
    await pair(tab, pc.host, pc.pairing.code);
    await expect(tab.locator('#quickGrid button').first()).toHaveText('Open Bank');
    // Without this wait the next check could pass simply because the tab's write had not arrived
    // yet.
    await stored;
    await expect(page.locator('#quickGrid button').first()).toHaveText('Max All');
    await tab.close();
    // The tab has just used the first PC. The log is emptied so that the check below sees only
    // what follows.
    pc.log.clear();

    // That the typed PC is off is no reason to go back to the other.
    other.pc.faults.set('game.off', {});
    other.pc.faults.set('gateway.off', {});
    await connectOnHome(page);
    expect(await readMessage(page)).toContain('Could not reach the game on this Wi‑Fi.');
    // Entries of the door "site" are left out. Through every other door the first PC must have
    // heard nothing while the typed one was off.
    expect(pc.log.entries.filter(({ door }) => door !== 'site')).toEqual([]);

    // Both still know the phone, each by a token that the other has never seen.
    await page.getByRole('button', { name: 'Set up connection' }).click();
    await page.getByLabel('Live port').fill('49774');
    // No code is given, so the PC has to let the phone in by the token from before.
    await pair(page, pc.host, '');
    await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}:49774`);
    other.pc.faults.clear();
    await show(page, 'Home');
    await page.getByRole('button', { name: 'Set up connection' }).click();
    await pair(page, other.pc.host, '');
    await expect(outcome(page)).toContainText(`Connected to game at ${other.pc.host}:49775`);
    // The values come in the order in which the two hosts were entered above: the first PC, then
    // the other.
    const [own, foreign] = Object.values(tokens).map((set) => [...set]);
    // Exactly one token each, over all the connections of this page: coming back to a PC reuses
    // its token. The requests of the second tab are not in the count, as the listener hangs on
    // this page alone.
    expect([own, foreign]).toEqual([[expect.any(String)], [expect.any(String)]]);
    expect(own).not.toEqual(foreign);
  } finally {
    other.close();
  }
});

/** Has the app's scanner read a code. */
const scanText = (page: Page, text: string) =>
  page.evaluate(
    (data) =>
      (window as unknown as { __qeltNativeQr(scan: object): void }).__qeltNativeQr({ ok: true, data }),
    text,
  );

/** Has the app's scanner read a code of a desktop gateway. */
const scan = (page: Page, pairing: { name: string; hosts: string[]; code: string }) =>
  scanText(page, JSON.stringify({ v: 1, port: GATEWAY_PORT, ...pairing }));

/** Lets a PC be reached at a second address too, as one with a cable and a Wi‑Fi is. */
function alsoAt(host: string, { host: own }: Pc): () => void {
  // Each of the two ports gets a small forwarder at the further address, which passes the bytes
  // both ways to the same port at the PC's own address.
  const doors = [BRIDGE_PORT, GATEWAY_PORT].map((port) =>
    createServer((phone) => {
      const door = connect(port, own);
      phone.pipe(door).pipe(phone);
      // An error on one side ends the other. A socket error without a listener would be thrown and
      // bring down the test process.
      phone.on('error', () => door.destroy());
      door.on('error', () => phone.destroy());
    }).listen(port, host),
  );
  return () => {
    // Closing stops new connections only; those already open run on until either end closes them.
    for (const door of doors) door.close();
  };
}

test('whatever the user does with two PCs, each gets only its own codes, and keeps its own list', async ({
  page,
  simulator: { pc: one },
}) => {
  test.skip(!HAS_OWN_ADDRESSES, 'Each PC needs an address of its own.');
  // Up to twenty moves, each with waits of as much as 20 seconds, need more than the usual time.
  test.setTimeout(300_000);
  // The whole walk follows from this number. The failure messages name it along with the moves so
  // far, so setting SEED to it repeats the same choices.
  const seed = Number(process.env.SEED ?? 7);
  const chance = new Random(seed);
  const folder = mkdtempSync(join(tmpdir(), 'varnokit-pcs-'));
  const start = (place: number) => startPc(join(folder, String(place)), place);
  // The places 1 and 3 go to whole PCs. Place 2 is left free for the second address of the first
  // PC.
  const [{ close, pc: two }, stranger] = await Promise.all([start(1), start(3)]);
  const second = ownAddress(2);
  const closeSecond = alsoAt(second, one);
  const places = [
    { pc: one, name: 'One', hosts: [one.host, second] },
    { pc: two, name: 'Two', hosts: [two.host] },
  ];
  // A set for each PC, because its code changes along the way and the old ones must not reach
  // anyone else either.
  const codes = new Map(places.map(({ pc }) => [pc, new Set([pc.pairing.code])]));
  /** What each address was shown of the phone, and by which tokens it lets the phone in. */
  const shown: { host: string; code?: string; token?: string; isIn: boolean }[] = [];
  page.on('response', (response) => {
    const { hostname: host, port } = new URL(response.url());
    const { 'x-qelt-pairing-code': code, 'x-qelt-device': token } = response.request().headers();
    // Requests to the port of the page itself are left out. Only answered requests are noted, so
    // those to the silent address do not appear.
    if (port !== '5173') shown.push({ host, code, token, isIn: response.ok() });
  });
  for (const { pc, name } of places) {
    // Each PC's list holds one entry with the PC's own name, so the list on the phone shows which
    // PCs it came from.
    const bookmarks = [{ id: name, name, serial: '@Ugx', group: name }];
    await hostOf(pc).call('saveSerialBookmarks', [{ version: 1, bookmarks, folders: [name] }]);
  }
  const press = () => page.getByRole('button', { name: 'Connect / Test' }).click();
  const openSetup = () => page.getByRole('button', { name: 'Set up connection' }).click();
  // The PCs that the phone has been with so far. A move may leave out the code only for one of
  // these, and in the end the phone's list must match them.
  const met = new Set<string>();
  // The PC that the phone has to end up with. A move that aims at another PC sets this before it
  // acts, since isIn judges by it afterwards.
  let current = places[0]!;
  const isIn = async () => {
    // Whoever saves the setup of the PC that he is connected with stays connected.
    const place = new RegExp(`(Connected to game at|Setup saved for) (${current.hosts.join('|')}):`);
    // The list of moves is declared further down. That works because isIn is first called after
    // that line has run.
    await expect(badge(page), `seed ${seed}: ${done}`).toHaveText('ONLINE', { timeout: 20_000 });
    await expect(outcome(page), `seed ${seed}: ${done}`).toHaveText(place, { timeout: 20_000 });
  };
  /** What it says of the last move must not pass for the outcome of the next one. */
  const forget = () => outcome(page).evaluate((line) => line.replaceChildren());
  // It does not wait for the answer, so the caller's next step falls into an attempt that may
  // still be running. By default it picks among the stranger and all three addresses of the two
  // PCs.
  const typeInVain = async (hosts = [stranger.pc.host, ...places.flatMap((place) => place.hosts)]) => {
    await page.getByLabel('PC address').fill(chance.pick(hosts));
    await page.getByLabel('Desktop pairing code').fill('000000');
    await press();
  };
  const silent = '10.255.255.1';
  // A handler that does nothing leaves the request open: it neither fails nor succeeds, and
  // nothing goes out to that address.
  await page.route(`http://${silent}:*/**`, () => {});

  const moves = {
    async scan() {
      // In about three scans of ten a wrong code is still being tried when the scan comes, and the
      // scan has to win.
      if (chance.chance(0.3)) await typeInVain();
      current = chance.pick(places);
      const { pc, name, hosts } = current;
      await scan(page, { name, hosts, code: pc.pairing.code });
    },
    async type() {
      current = chance.pick(places);
      await page.getByLabel('PC address').fill(chance.pick(current.hosts));
      // A PC that is new to the phone gets its code. One that it has met gets it about half the
      // time; otherwise the field is left as it stands.
      if (!met.has(current.name) || chance.chance(0.5))
        await page.getByLabel('Desktop pairing code').fill(current.pc.pairing.code);
      await press();
    },
    async change() {
      // Rotating returns the new code, which joins the older ones in the set, so a leak of either
      // is found.
      codes.get(current.pc)!.add(current.pc.pairing.rotateCode());
      await page.getByLabel('Desktop pairing code').fill(current.pc.pairing.code);
      await press();
    },
    async breakLine() {
      for (const fault of ['gateway.off', 'game.off']) current.pc.faults.set(fault, {});
      // The faults are lifted only once the phone has noticed them. After that, isIn waits for it
      // to come back without a tap.
      await expect(badge(page)).toHaveText('SAVED', { timeout: 20_000 });
      current.pc.faults.clear();
    },
    async trick() {
      // The code names the stranger first and then the real addresses of the current PC. The phone
      // must not show the stranger what it holds for that PC, and must stay with it.
      await scan(page, { name: 'Trick', hosts: [stranger.pc.host, ...current.hosts], code: '000000' });
      expect(await readMessage(page)).toContain('Invalid pairing code.');
    },
    async mistype() {
      await typeInVain();
      expect(await readMessage(page)).toContain('Invalid pairing code.');
      // The phone goes back by itself, and at a tap.
      if (chance.chance(0.5)) await isIn();
      // The line is emptied once more, so that the next check reads the outcome of the tap and not
      // that of the return before it.
      await forget();
      await connectOnHome(page);
      // The other moves type into the setup form, so it has to be open again when this one ends.
      await openSetup();
    },
    async save() {
      // This attempt hangs for good. Saving the right details while it does must still bring the
      // phone online, without a tap on the connect button.
      await typeInVain([silent]);
      current = chance.pick(places);
      await page.getByLabel('PC address').fill(current.pc.host);
      await page.getByLabel('Desktop pairing code').fill(current.pc.pairing.code);
      await page.getByRole('button', { name: 'Save Setup' }).click();
    },
    async reload() {
      await page.reload();
      await openSetup();
    },
  };
  const done: string[] = [];
  try {
    await page.goto('/?host=phone');
    await openSetup();
    for (let step = 0; step < 20; step++) {
      // The first two moves are scans, because moves such as changing the code or breaking the
      // line need a PC that the phone is already with. Both scans may pick the same one.
      const move = step < 2 ? 'scan' : chance.pick(Object.keys(moves) as (keyof typeof moves)[]);
      done.push(move);
      await forget();
      await moves[move]();
      met.add(current.name);
      await isIn();
      await expect
        .poll(() => page.evaluate(() => localStorage.getItem('qelt.mobile.bookmarks.v1') ?? ''))
        .toContain(`"name":"${current.name}"`);
    }
    const list = JSON.parse((await page.evaluate(() => localStorage.getItem('qelt.mobile.bookmarks.v1')))!);
    // Sorted arrays are compared, not sets, so a PC that is listed twice would fail here, just as
    // one that is missing.
    expect(list.map(({ name }: { name: string }) => name).sort()).toEqual([...met].sort());
    for (const { pc, hosts } of places) {
      const own = shown.filter(({ host }) => hosts.includes(host));
      // Only tokens that were let in count as this PC's own. If a token of Two is sent to One and
      // refused there, it stays out of One's set, yet shows up as a leak when Two is checked.
      const tokens = new Set(own.filter(({ isIn }) => isIn).map(({ token }) => token));
      const elsewhere = shown.filter(({ host }) => !hosts.includes(host));
      const leaked = elsewhere.filter(
        ({ code = '', token }) => codes.get(pc)!.has(code) || (token && tokens.has(token)),
      );
      expect(leaked, `seed ${seed}: ${done}`).toEqual([]);
    }
  } finally {
    closeSecond();
    stranger.close();
    close();
    // The folder goes last, after the PCs that were started in it have been closed.
    rmSync(folder, { recursive: true, force: true });
  }
});

test('codes that are scanned in vain, one soon after the other, leave the phone with its PC', async ({
  page,
  simulator: { pc, url },
}) => {
  await page.goto('/?host=phone');
  await page.getByRole('button', { name: 'Set up connection' }).click();
  await pair(page, pc.host, pc.pairing.code);
  await expect(badge(page)).toHaveText('ONLINE');
  const silent = '10.255.255.1';
  await page.route(`http://${silent}:*/**`, () => {});
  // The second scan comes while the first still hangs at the silent address, and only the second
  // can bring a message.
  for (const host of [silent, pc.host]) {
    await scan(page, { name: 'Old', hosts: [host], code: '000000' });
    // The badge is read once, without retrying. A check that retries would overlook a moment in
    // which the phone had dropped its PC.
    expect(await badge(page).textContent()).toBe('ONLINE');
  }
  expect(await readMessage(page)).toContain('Invalid pairing code.');
  await expect(badge(page)).toHaveText('ONLINE');

  // The game takes its code once, and its answer is lost.
  const code = pc.pairing.gameCode(pc.host);
  // The fetch delivers the request to the game, and the abort then keeps the answer from the
  // phone. It holds for one request, so the second scan goes through untouched.
  await page.route('**/mobile/enroll', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await scanText(page, code);
  expect(await readMessage(page)).toContain('Could not reach the game on this Wi‑Fi.');
  // The very same code is scanned again. The phone has to get in with it although the game has
  // already taken it once.
  await scanText(page, code);
  await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}:${BRIDGE_PORT}`);

  const remote = pc.pairing.relayCode(`${url}relay`);
  // The code keeps its form and its relay address; only the token is swapped for one of the same
  // kind that the relay did not give out.
  await scanText(page, remote.replace(pc.pairing.relay.token, '0'.repeat(64)));
  expect(await readMessage(page)).toContain('The relay does not know this phone.');
  await expect(badge(page)).toHaveText('ONLINE');

  // The PC answers without its game too. The phone may be far away when that runs.
  pc.faults.set('game.off', {});
  await scanText(page, remote);
  await expect(outcome(page)).toHaveText('The game is not running. — reconnecting automatically.');
  // The page is loaded anew while the game is still off, so the phone must go on with the remote
  // connection from what it has kept.
  await page.reload();
  pc.faults.clear();
  await expect(outcome(page)).toContainText('Remote controls connected.');
  await scan(page, { name: 'Old', hosts: [pc.host], code: '000000' });
  expect(await readMessage(page)).toContain('Invalid pairing code.');
  await expect(outcome(page)).toContainText('Remote controls connected.');
});

test('what is told of an attempt in vain goes once that PC lets the phone in, and not when another does', async ({
  page,
  simulator: { pc },
}) => {
  const message = page.getByRole('dialog').or(page.getByRole('alert'));
  await page.clock.install();
  await page.goto('/?host=phone');
  await page.getByRole('button', { name: 'Set up connection' }).click();
  // The game gives the phone a token of its own, and then loads.
  const given = 'e'.repeat(32);
  // The test plays the game's part: it enrols the phone with a token it knows and answers in the
  // game's place.
  await page.route('**/mobile/enroll', (route) => {
    pc.pairing.enroll(pc.pairing.nonce, given);
    return route.fulfill({
      json: { ok: true, device: given },
      headers: { 'Access-Control-Allow-Origin': '*' },
    });
  });
  // One failing status is enough to bring up the message. The next try, five seconds on, gets in,
  // and the message has to go without anyone closing it.
  pc.faults.set('game.status.error', { value: 503, times: 1 });
  await scanText(page, pc.pairing.gameCode(pc.host));
  await expect(message).toBeVisible();
  await page.clock.runFor(5000);
  await expect(badge(page)).toHaveText('ONLINE');
  await expect(message).toHaveCount(0);

  const nobody = '127.9.9.9';
  await pair(page, nobody, '000000');
  await expect(message).toBeVisible();
  // The failed attempt leaves the phone with its PC, and the message stays all the same, because
  // it tells of another address. What was typed stays in the field too.
  await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}`);
  await expect(page.getByLabel('PC address')).toHaveValue(nobody);
  expect(await readMessage(page)).toContain('Could not reach the game on this Wi‑Fi.');

  await page.getByRole('button', { name: 'Disconnect' }).click();
  await page.getByRole('button', { name: 'Connect / Test' }).click();
  expect(await readMessage(page)).toContain('Could not reach the game on this Wi‑Fi.');
  // Eleven seconds cover two rounds of five. After "Disconnect" the phone must not slip back to
  // the PC it was with.
  await page.clock.runFor(11_000);
  await expect(badge(page)).toHaveText('SAVED');
});

test('a wrong code that is corrected while the phone still tries leaves no message behind', async ({
  page,
  simulator: { pc },
}) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Set up connection' }).click();
  // Each status request is held for 1.5 seconds, so the attempt with the wrong code is still open
  // when the right one is entered.
  await page.route('**/status', async (route) => {
    await delay(1500);
    await route.continue();
  });
  await pair(page, pc.host, '123456');
  await page.waitForRequest('**/status');
  await pair(page, pc.host, pc.pairing.code);
  await expect(badge(page)).toHaveText('ONLINE');
  await expect(page.getByText('Invalid pairing code.')).toHaveCount(0);
  // A handler may still be in its delay when the test ends; its late error would otherwise count
  // against the test.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('what was just typed counts at "Connect" on Home, also after an attempt in vain', async ({
  page,
  simulator: { pc },
}, info) => {
  test.skip(!HAS_OWN_ADDRESSES, 'The second PC needs an address of its own.');
  const other = await startPc(info.outputPath('pc'));
  const openSetup = () => page.getByRole('button', { name: 'Set up connection' }).click();
  try {
    await page.goto('/');
    await openSetup();
    await pair(page, pc.host, pc.pairing.code);
    await expect(badge(page)).toHaveText('ONLINE');
    // The new code makes the one that the phone holds worthless, and the page says so before the
    // new one is typed.
    pc.pairing.rotateCode();
    await expect(page.getByText('No connection. Tap Connect on Home.')).toBeVisible();
    await page.getByLabel('Desktop pairing code').fill(pc.pairing.code);
    // The PC has yet to be started.
    for (const fault of ['gateway.off', 'game.off']) pc.faults.set(fault, {});
    await connectOnHome(page);
    expect(await readMessage(page)).toContain('Could not reach the game on this Wi‑Fi.');
    pc.faults.clear();
    // Nothing is typed again after the failed attempt: the code from before it still has to count.
    await connectOnHome(page);
    await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}:${GATEWAY_PORT}`);

    await openSetup();
    await pair(page, other.pc.host, '000000');
    expect(await readMessage(page)).toContain('Invalid pairing code.');
    await page.getByLabel('Desktop pairing code').fill(other.pc.pairing.code);
    await page.route(`http://${other.pc.host}:*/status`, (route) => delay(1500).then(() => route.continue()));
    await connectOnHome(page);
    // The second tap falls half a second into a status request that takes 1.5 seconds. The phone
    // must end up with the typed PC, not with the one it was paired with before.
    await delay(500);
    await connectOnHome(page);
    await expect(outcome(page)).toContainText(`Connected to game at ${other.pc.host}:${GATEWAY_PORT}`);
  } finally {
    other.close();
  }
});

test('a phone comes back by itself while the game loads, without the desktop app, and with a new code', async ({
  page,
  simulator: { pc },
}) => {
  // An earlier version kept the phone's token, and not the game's code.
  const deviceToken = 'e'.repeat(32);
  pc.pairing.enroll(pc.pairing.nonce, deviceToken);
  // This page shares its origin with the phone's page, so the record can be put into the storage
  // before the phone's code first runs.
  await page.goto('/simulator/');
  await page.evaluate(
    (connection) => localStorage.setItem('qelt.mobile.connection.v1', JSON.stringify(connection)),
    { address: pc.host, port: String(GATEWAY_PORT), pairingCode: pc.pairing.code, deviceToken },
  );
  // The stored port is the gateway's. With the gateway off, the phone has to find the game's own
  // door by itself.
  pc.faults.set('gateway.off', {});
  await page.goto('/?host=phone');
  await expect(badge(page)).toHaveText('ONLINE');
  // The gateway fault is still set, so now neither door answers.
  pc.faults.set('game.off', {});
  await expect(badge(page)).toHaveText('SAVED');
  pc.faults.clear();
  // Clearing lifts all faults at once. Setting this one again brings back the game without the
  // desktop app.
  pc.faults.set('gateway.off', {});
  await expect(badge(page)).toHaveText('ONLINE');
  pc.faults.clear();

  await page.getByRole('button', { name: 'Set up connection' }).click();
  for (const [code, port] of [
    ['Phone pairing, in the game', BRIDGE_PORT],
    ['Mobile gateway, in the desktop app', GATEWAY_PORT],
  ] as const) {
    await page.getByRole('button', { name: 'Scan QR to pair' }).click();
    await page.getByRole('button', { name: code }).click();
    await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}:${port}`);
  }
  pc.faults.set('gateway.off', {});
  await expect(outcome(page)).toContainText('Windows tools need the desktop app.');
  pc.faults.set('game.off', {});
  await expect(badge(page)).toHaveText('SAVED');
  pc.faults.clear();
  // The first two status requests fail as if the game were loading, and the phone has to keep
  // trying until it gets in.
  pc.faults.set('game.status.error', { value: 503, times: 2 });
  await expect(outcome(page)).toContainText(`Connected to game at ${pc.host}:${GATEWAY_PORT}`);

  pc.faults.set('host.mobileGatewayRotateCode.delay', { value: 1000 });
  const answer = await page.evaluate("mobileDesktopBridge.call('mobileGatewayRotateCode')");
  // The PC's code is read after the call has ended, so it is the new one that the answer must
  // carry.
  expect(answer).toMatchObject({ pairingCode: pc.pairing.code });
  // The answer is lost, and the tools read what became of it.
  pc.faults.clear();
  pc.faults.set('desktop.lost-reply', { times: 1 });
  // The call fails on the phone although the PC has changed its code. The error is swallowed here,
  // and the next call has to pick up the new code.
  await page.evaluate("mobileDesktopBridge.call('mobileGatewayRotateCode').catch(() => {})");
  await page.evaluate("mobileDesktopBridge.call('mobileGatewayGetInfo')");
  await expect(page.getByLabel('Desktop pairing code')).toHaveValue(pc.pairing.code);
  // Getting in after a fresh load shows that the new code was also kept, not just shown in the
  // field.
  await page.reload();
  await expect(badge(page)).toHaveText('ONLINE');
});

test('a pairing outlives a browser that closes its database, and one that is slow to open it', async ({
  page,
  simulator: { pc },
}) => {
  // The script runs before the page's own at every load, so the reload further down gets the same
  // altered database opening.
  await page.addInitScript(() => {
    const { open } = IDBFactory.prototype;
    const opened: IDBDatabase[] = [];
    // Splicing empties the list while it closes the databases, so a later call closes only those
    // opened since.
    Object.assign(window, { closeDatabases: () => opened.splice(0).map((database) => database.close()) });
    IDBFactory.prototype.open = function (...given) {
      // The page gets this plain object in place of the real request and hangs its handlers on it.
      // Only onsuccess and onupgradeneeded are passed on.
      const late = {} as IDBOpenDBRequest;
      const answer = (name: 'onsuccess' | 'onupgradeneeded') => (event: Event) => {
        // The result is copied over before the handler is called, as the handler reads it from the
        // object that the page holds.
        Object.assign(late, { result: request.result });
        late[name]?.(event as IDBVersionChangeEvent);
      };
      let request: IDBOpenDBRequest;
      // The opening is put off even with no delay set, so that the page has its object and its
      // handlers in place before an event can come.
      setTimeout(
        () => {
          request = open.apply(this, given);
          request.onupgradeneeded = answer('onupgradeneeded');
          request.onsuccess = (event) => {
            opened.push(request.result);
            answer('onsuccess')(event);
          };
        },
        Number(sessionStorage.getItem('slowness')),
      );
      return late;
    };
  });
  await page.goto('/');
  await page.getByRole('button', { name: 'Set up connection' }).click();
  await page.evaluate('closeDatabases()');
  await pair(page, pc.host, pc.pairing.code);
  await expect(badge(page)).toHaveText('ONLINE');
  await expect(page.getByText('The pairing is not saved on this phone')).toBeHidden();
  // The session storage outlives the reload, so from then on each opening of a database is put off
  // by four seconds.
  await page.evaluate(() => sessionStorage.setItem('slowness', '4000'));
  await page.reload();
  await expect(outcome(page)).toContainText(`Saved: Gaming PC · ${pc.host}`);
  // The tap may fall into those four seconds. The phone has to wait for its stored pairing rather
  // than report a failure.
  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  await expect(badge(page)).toHaveText('ONLINE');
  await expect(page.getByRole('dialog').or(page.getByRole('alert'))).toHaveCount(0);
});

test('a pairing of an earlier version is taken over, its secrets leave the open storage', async ({
  page,
  simulator: { pc },
}) => {
  const nonce = pc.pairing.nonce;
  await page.goto('/simulator/');
  const storage = () => page.evaluate(() => JSON.stringify(localStorage));
  // The record is written as plain text, with the nonce in it, from a page that shares the phone's
  // origin.
  await page.evaluate(
    (connection) => localStorage.setItem('qelt.mobile.connection.v1', JSON.stringify(connection)),
    { name: 'Old PC', address: pc.host, port: '49774', enrollNonce: nonce, hosts: [] },
  );
  // While the secrets can't be sealed they stay where they are.
  await page.addInitScript(() => {
    // The script runs at every load, but breaks the database only under this query, so the later
    // visits find it working.
    if (location.search === '?no-store')
      indexedDB.open = () => {
        throw new Error('The store is broken.');
      };
  });
  pc.faults.set('game.off', {});
  await page.goto('/?no-store');
  await expect(outcome(page)).toContainText('Could not reach the game');
  // The nonce is still in the open storage: had it been removed without being sealed, the pairing
  // would be lost.
  expect(await storage()).toContain(nonce);
  pc.faults.clear();
  pc.faults.set('game.strict-nonce', {});
  // The game lets the phone in by its code once, and then loads.
  pc.faults.set('game.status.error', { value: 503, times: 1 });
  // The first visit takes the pairing over. The second has to get in with what the first has kept.
  for (let visit = 1; visit <= 2; visit++) {
    await page.goto('/');
    await expect(title(page)).toHaveText('Connected to game');
    await expect(page.locator('#pcSummary')).toHaveText('Old PC');
    expect(await storage()).toContain(pc.host);
    // Neither the nonce nor any run of 32 hex digits, the form of the phone's token, may be left
    // in the open, while the address may.
    expect(await storage()).not.toMatch(new RegExp(`${nonce}|[0-9a-f]{32}`));
  }
});

test('a browser that keeps nothing is told so, and everything else works', async ({
  page,
  simulator: { pc },
}) => {
  await page.addInitScript(() => {
    // Without this interface nothing can be encrypted, and the next step makes each write to the
    // storage fail, so the page has no way to keep the pairing.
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
  // Errors and warnings are gathered from before the first load and judged in the last line, so
  // one on any screen along the way fails the test.
  const problems: string[] = [];
  page.on('pageerror', ({ message }) => problems.push(message));
  page.on('console', (line) => line.type() === 'warning' && problems.push(line.text()));
  await page.goto('/');
  const screen = page.locator('[data-screen]:visible');
  // The count is awaited first, because all() takes the buttons that are there at that moment and
  // does not wait for more.
  await expect(bar(page)).toHaveCount(13);
  for (const button of await bar(page).all()) {
    await button.click();
    await expect(button).toHaveAttribute('aria-current', 'page');
    await expect(screen).toHaveCount(1);
    // A button and its screen share one name, which ties the visible screen to the button that was
    // pressed.
    await expect(screen).toHaveAttribute('data-screen', (await button.getAttribute('data-nav'))!);
    // A positive difference means that the content is wider than the window: 400 against 390 gives
    // 10 and fails.
    const overflow = await page.evaluate(() => document.documentElement.scrollWidth - innerWidth);
    expect(overflow, 'no screen scrolls sideways').toBeLessThanOrEqual(0);
    expect(await barriers(page, 'main')).toEqual([]);
  }

  const finder = page.getByRole('combobox', { name: 'Find a screen or setting' });
  await finder.fill('wifi');
  // Enter takes a match without one being picked from the list, while the next search picks its
  // option by a click.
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
  // Folded parts are opened first, so that the labels inside them are measured as well.
  await page.evaluate("for (const fold of document.querySelectorAll('details')) fold.open = true");
  await showIn(page, 'de');
  for (const button of await page.locator('[data-nav]').all()) {
    await button.click();
    expect(await cutOffLabels(page)).toEqual([]);
  }

  await page.locator('[data-language-selector]').selectOption('es');
  // The chosen language has to survive a reload, while the change back to English below takes
  // effect without one.
  await page.reload();
  await expect(title(page)).toHaveText('Juego sin emparejar');
  await page.getByLabel('Language / Idioma').selectOption('en');
  await expect(title(page)).toHaveText('Game not paired');
  expect(problems).toEqual([]);
});
