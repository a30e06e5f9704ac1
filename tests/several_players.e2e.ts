import type { Page } from '@playwright/test';
import type { Order } from '../simulator/control';
import { CURRENCIES, type Player } from '../simulator/game/players';
import { Random } from '../simulator/sample_data/random';
import { encodeSerial } from '../simulator/services/serial_format';
import { button, click } from './buttons';
import { expect, test } from './fixtures';
import { connect, goTo } from './phone_page';
import { withTourSeen } from './returning_user';

// Several windows, a phone and the game's own menu select players and give them things at the same time, while guests
// come and go. Whatever a page said of a press must be what the players hold at the end.

/** Another one presses something else: SEED=7 npx playwright test several_players */
const SEED = Number(process.env.SEED ?? 1);
const WINDOWS = 3;
/** Of each user; all together, not more than the purses have digits. */
const PRESSES = 26;
const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };
const HOST = 'Nova';
const GUESTS = ['Ana', 'Zoë K', 'Rook'];

/** What a page showed when a button was pressed, and what it said when the work was over. */
interface Told {
  named: string;
  party: string[];
  text: string;
  kind: string;
  /** The newest entries of a phone's log. Its result only counts whom it has served. */
  log: string[];
}

declare global {
  interface Window {
    told: Told[];
  }
}

/** Runs in a page, with the ids of its list of players, and of the elements with the text and the colour of a result. */
function listen([list, text, line]: string[]): void {
  const byId = (id = '') => document.getElementById(id)!;
  const nameOf = (option?: HTMLOptionElement) => option?.text.split(' | ')[1] ?? '';
  const players = () => byId(list) as HTMLSelectElement;
  let shown = { named: '', party: [] as string[] };
  window.told = [];
  const note = ({ target }: Event) => {
    if ((target as Element).closest('dialog')) return;
    const { options, selectedOptions } = players();
    shown = { named: nameOf(selectedOptions[0]), party: Array.from(options, nameOf).filter(Boolean) };
  };
  addEventListener('click', note, true);
  new MutationObserver((changes) => {
    if (changes.every(({ target }) => (target as Element).ariaBusy)) return;
    const log = Array.from(document.querySelectorAll('#activityRows span'), (entry) => entry.textContent);
    window.told.push({ ...shown, text: byId(text).textContent, kind: byId(line).className, log });
  }).observe(document, { subtree: true, attributeFilter: ['aria-busy'] });
}

/** Money shows how often it came: in the purses, each press has a digit of its own, of a number with this base. */
const BASE = 4;
const DIGITS = 15;

function money(press: number) {
  const [kind, currency] = Object.entries(CURRENCIES)[Math.floor(press / DIGITS)]!;
  const amount = BASE ** (press % DIGITS);
  const countOf = ({ currencies }: Player) => Math.floor(currencies[currency]! / amount) % BASE;
  return { kind, amount: String(amount), countOf };
}

/** An item that no other press gives. */
function item(press: number) {
  const serial = encodeSerial(`8, 0, 1, 20| 2, ${press}|| {5}|`);
  const countOf = ({ backpack }: Player) => backpack.filter((owned) => owned.serial === serial).length;
  return { serial, countOf };
}

const SCOPES = ['selected', 'selected', 'selected', 'selected', 'local', 'nonhost', 'all'] as const;
type Scope = (typeof SCOPES)[number];

interface Press {
  /** Who is picked first, by the place in the list; nobody at 0. */
  place: number;
  scope: Scope;
  gift: ReturnType<typeof money> | ReturnType<typeof item>;
}

function pressesOf(user: number): Press[] {
  const random = new Random(SEED * 100 + user);
  return Array.from({ length: PRESSES }, (_, at) => {
    const scope = random.pick(SCOPES);
    // The phone has no button that gives items to the host alone.
    const gift = scope === 'local' ? money : random.pick([money, item]);
    return { place: random.whole(0, GUESTS.length + 1), scope, gift: gift(user * PRESSES + at) };
  });
}

/** Picks a player as a user does who opens the list just before, and answers the name. */
function pick(page: Page, list: string, place: number): Promise<string> {
  return page.locator(list).evaluate((select: HTMLSelectElement, at) => {
    const option = select.options[at];
    if (!at || !option) return '';
    option.selected = true;
    select.dispatchEvent(new Event('change', { bubbles: true }));
    return option.text.split(' | ')[1]!;
  }, place);
}

// A key presses the buttons: two quick clicks on one place would be a double click, which counts once.

async function pressInWindow(page: Page, { place, scope, gift }: Press): Promise<string> {
  const picked = await pick(page, '#targetSelect', place);
  if ('serial' in gift) {
    await page.locator('#boostSerialText').fill(gift.serial);
    await page.locator(`[data-boost-serial-mode="${scope}"]`).press('Enter');
  } else {
    await page.locator(`[data-boost-scope="${scope}"]`).click();
    await page.locator('#currencyKind').selectOption(gift.kind);
    await page.locator('#currencyAmount').fill(gift.amount);
    await page.locator('#giveCurrencyBtn').press('Enter');
  }
  return picked;
}

const SEND_TO = { selected: 'Named Player', all: 'All Players', nonhost: 'Other Players', local: '' };

async function pressOnPhone(page: Page, { place, scope, gift }: Press): Promise<string> {
  const picked = await pick(page, '#boostTarget', place);
  if ('serial' in gift) {
    await page.getByLabel('Serials', { exact: true }).fill(gift.serial);
    await button(page, 'Confirm').press('Enter');
    await button(page, SEND_TO[scope]).press('Enter');
  } else {
    await page.getByLabel('Boost scope').selectOption(scope);
    await page.locator('#boostCurrency').selectOption(gift.kind);
    await page.getByLabel('Amount').fill(gift.amount);
    await button(page, 'Give Currency').press('Enter');
  }
  return picked;
}

/** Waits until the page has dealt with a press, and closes the message with which a phone reports a failure. */
async function outcomeOf(page: Page, press: number): Promise<Told> {
  const told = await page.waitForFunction(
    (at) => {
      document.querySelector<HTMLElement>('dialog[open] button')?.click();
      return window.told[at];
    },
    press,
    { polling: 30 },
  );
  return (await told.jsonValue())!;
}

/** Whom a press has reached, for sure or perhaps, as the page says. `meant` holds whom it was for. */
function reached({ text, kind, log }: Told, meant: string[]) {
  const counted = Number(/^(\d)\/\1 · /.exec(text)?.[1] ?? 0);
  const listed = (line: RegExp) =>
    [...[text, ...log.slice(0, counted)].join('\n').matchAll(line)].flatMap(([, players]) =>
      players!.split(', ').map((label) => label.replace(/^.*\| ?/, '')),
    );
  const open = listed(/^(?:Not confirmed|Still queued) for: (.*?)\.?$/gm);
  const served = [
    /^(\d \| [^:]+): (?!FAILED|could not)/gm,
    /^Done for: (.*)$/gm,
    /: (.*) completed \(/gm,
    /on their way to (.*)\.$/gm,
  ].flatMap(listed);
  if (meant.length > 1 && served.length + open.length)
    return { open, sure: served.filter((name) => !open.includes(name)) };
  // Whoever has come since the last report may get it too.
  const perhaps = meant.length > 1 ? [HOST, ...GUESTS] : meant;
  if (/warning/.test(kind) || /may still arrive/.test(text)) return { open: perhaps, sure: [] };
  return { open: [], sure: /ok/.test(kind) ? meant : [] };
}

/** What happens in the game meanwhile. */
interface Events {
  /** Guests who were away. */
  absences: { name: string; from: number; to: number }[];
  /** How many commands the game has refused, or answered in vain: on the phone either ends a run over several players. */
  failures: number;
}

/** Selects players in the game's own menu, lets guests leave and come back, and now and then spoils a command. */
async function stir(order: (what: Order) => Promise<unknown>, isOver: () => boolean): Promise<Events> {
  const random = new Random(SEED);
  const events: Events = { absences: [], failures: 0 };
  while (!isOver()) {
    const target_player = random.pick([HOST, ...GUESTS]);
    await order({ menu: { action: 'set_target_player', payload: { target_player } } });
    if (random.chance(0.2)) {
      const last = events.absences.at(-1);
      if (last?.to === Infinity) {
        await order({ guests: { [last.name]: true } });
        last.to = Date.now();
      } else {
        const name = random.pick(GUESTS);
        events.absences.push({ name, from: Date.now(), to: Infinity });
        await order({ guests: { [name]: false } });
      }
    }
    if (random.chance(0.08)) {
      const fault = random.pick(['lost-reply', 'queued', 'refuse', 'delay']);
      if (['refuse', 'lost-reply'].includes(fault)) events.failures++;
      await order({ faults: { [`game.action.${fault}`]: { times: 1 } } });
    }
    await new Promise((resolve) => setTimeout(resolve, random.whole(100, 700)));
  }
  return events;
}

test('what the pages say of each press is what the players have', async ({
  context,
  browser,
  baseURL,
  storageState,
  simulator: { pc },
  simulator,
}) => {
  // Four users press a hundred buttons.
  test.slow();
  for (const { currencies } of pc.game.players)
    for (const currency of Object.values(CURRENCIES)) currencies[currency] = 0;

  const hand = await browser.newContext({ baseURL, storageState, ...PHONE });
  await withTourSeen(hand);
  const phone = await hand.newPage();
  await phone.addInitScript(listen, ['boostTarget', 'liveResult', 'liveResult']);
  await phone.goto('/');
  await connect(phone, simulator);
  await goTo(phone, 'Boost');
  const windows = await Promise.all(
    Array.from({ length: WINDOWS }, async () => {
      const page = await context.newPage();
      await page.addInitScript(listen, ['targetSelect', 'boostOutput', 'latestActivity']);
      await page.goto('/desktop/renderer.html?host=pc&nosplash=1&workspace=classic');
      await expect(page.locator('#targetSelect option')).toHaveCount(5);
      return page;
    }),
  );

  let over = false;
  const meanwhile = stir(
    (data) => context.request.post('/simulator/control', { data }),
    () => over,
  );
  const users = [phone, ...windows].map(async (page, user) => {
    const outcomes = [];
    for (const [at, press] of pressesOf(user).entries()) {
      const from = Date.now();
      const picked = await (page === phone ? pressOnPhone : pressInWindow)(page, press);
      const told = await outcomeOf(page, at);
      const { named, party, text } = told;
      const meant = {
        selected: [named || picked].filter(Boolean),
        local: [HOST],
        nonhost: party.filter((name) => name !== HOST),
        all: party,
      }[press.scope];
      const what = `${user ? `Window ${user}` : 'The phone'}, press ${at}, for ${press.scope}`;
      const label = `${what}, picked ${picked}, showing ${named} of ${party}: ${text}`;
      const during = { from, to: Date.now() };
      outcomes.push({ label, during, gift: press.gift, meant, ...reached(told, meant) });
    }
    return outcomes;
  });
  const outcomes = (await Promise.all(users)).flat();
  over = true;
  const { absences, failures } = await meanwhile;
  await hand.close();
  // What was queued or is on its way arrives.
  await pc.game.clock.wait(2500);
  pc.game.clock.skip(600_000);
  pc.game.status();

  const wrong = outcomes.flatMap(({ label, gift, sure, open }) =>
    pc.game.players.flatMap((player) => {
      const count = gift.countOf(player);
      const expected = sure.includes(player.name) ? [1] : open.includes(player.name) ? [0, 1] : [0];
      return expected.includes(count) ? [] : `${player.name} got ${count}. ${label}`;
    }),
  );
  expect(wrong, `with the seed ${SEED}`).toEqual([]);

  // Whoever leaves gets nothing, and on the phone that ends a run.
  const isExcused = ({ meant, during }: (typeof outcomes)[number]) =>
    absences.some(({ name, from, to }) => meant.includes(name) && from < during.to && to > during.from);
  const missed = outcomes.filter(
    (outcome) =>
      outcome.meant.some((name) => !outcome.sure.concat(outcome.open).includes(name)) && !isExcused(outcome),
  );
  const report = [`with the seed ${SEED}`, ...missed.map(({ label }) => label)].join('\n');
  expect(missed.length, report).toBeLessThanOrEqual(failures);
});

test('a phone and a window give the game’s selection back to whom the other has picked', async ({
  context,
  browser,
  baseURL,
  storageState,
  simulator: { pc },
  simulator,
}) => {
  const { game } = pc;
  const selected = () => game.selected?.name;
  const levels = () => game.party.map(({ level }) => level);
  const window = await context.newPage();
  await window.goto('/desktop/renderer.html?host=pc&nosplash=1&workspace=classic');
  const named = window.locator('#targetSelect');
  await named.selectOption('1 | Ana');
  await expect.poll(selected).toBe('Ana');

  const hand = await browser.newContext({ baseURL, storageState, ...PHONE });
  await withTourSeen(hand);
  const phone = await hand.newPage();
  await phone.goto('/');
  await connect(phone, simulator);
  // On the last visit, it was the host.
  await phone.evaluate(() => localStorage.setItem('qelt.mobile.target.v1', '{"target":"0|Nova"}'));
  await phone.reload();
  await goTo(phone, 'Move');
  const target = phone.locator('#movementTarget');
  await expect(target).toHaveValue('1|Ana');

  // The phone has not heard of Ana when the host becomes fast, and light.
  await target.selectOption('0 | Nova');
  await expect(named).toHaveValue('0|Nova');
  await named.selectOption('1 | Ana');
  await expect.poll(selected).toBe('Ana');
  await button(phone, 'Fast').tap();
  await button(phone, 'Moon').tap();
  await expect.poll(() => pc.log.actions.map(({ action }) => action)).toContain('movement_preset_moon');
  await expect(phone.locator('#liveResult')).toContainText('Nova');
  await expect.poll(selected).toBe('Ana');
  const [host, , ...others] = levels();
  await window.locator('#xpLevel').fill('40');
  await click(window, 'Set Level');
  await expect.poll(levels).toEqual([host, 40, ...others]);

  // Nor has the window heard of Rook when it clears the host's map.
  await expect(target).toHaveValue('1|Ana');
  await target.selectOption('3 | Rook');
  await expect.poll(selected).toBe('Rook');
  await window.locator('[data-boost-scope="local"]').click();
  await window.locator('[data-action="fog_of_war_clear"]').dispatchEvent('click');
  await expect(window.locator('#latestActivity')).toContainText('Nova');
  await expect.poll(selected).toBe('Rook');
  await expect(named).toHaveValue('3|Rook');
  await hand.close();
});
