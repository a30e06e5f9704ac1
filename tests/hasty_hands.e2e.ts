import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { hostOf } from '../simulator/host/desktop_app';
import { Random } from '../simulator/sample_data/random';
import type { Simulator } from '../simulator/simulator';
import { groups } from '../src/desktop/workspace/workspace_routes';
import { openSample, savedText } from './editor_save_page';
import { expect, test } from './fixtures';
import { Hands } from './hands';
import { connect } from './phone_page';
import { withTourSeen } from './returning_user';

// People double-click out of habit, type on while the PC still works, and press Enter where they think they are. What
// has reached the game, the PC and the save must be what the same moves do when each one is waited for.

/** Others: SEED=7 npx playwright test hasty_hands, and many at once with --repeat-each=50 */
const SEED = Number(process.env.SEED ?? 2);
const MOVES = Number(process.env.MOVES ?? 3);
/** How long a hasty user types, in milliseconds: until all answers are there. */
const TYPING = 2000;

interface Surface {
  /** What holds the place that is open. */
  area: string;
  places: string[];
  /** Whose answers come late to a hasty user. */
  late: string[];
  screen?: object;
  open(page: Page, simulator: Simulator): Promise<unknown>;
  goTo(page: Page, place: string): Promise<unknown>;
  /** What the user takes away. */
  result?(page: Page): Promise<string>;
}

const SURFACES: Record<string, Surface> = {
  'the desktop tools': {
    area: '.tab-panel:not(.hidden)',
    places: groups.flatMap(({ routes }) =>
      // The editor is a page of its own.
      routes.flatMap(({ tab, section = '' }) => (tab === 'dorv-editor' ? [] : `${tab} ${section}`.trim())),
    ),
    late: ['host', 'serial'],
    async open(page) {
      await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
      await page.locator('#gameStateLine.ok').waitFor();
    },
    goTo: (page, place) => page.evaluate(`QeltWorkspace.open(...'${place}'.split(' '))`),
  },
  'the editor': {
    area: '.tab-content.active',
    places: ['save-editor-tab', 'save-editor-tab', 'profile-editor-tab', 'trueforge-tab', 'item-editor-tab'],
    late: ['host', 'serial', 'save', 'deliveries'],
    async open(page) {
      await page.goto('/desktop/editor/index.html?host=pc');
      await page.locator('#dataStatusIndicator.success').waitFor();
      await openSample(page);
    },
    async goTo(page, place) {
      await page.locator(`[role=tab][data-tab=${place}]`).dispatchEvent('click');
      const closed = page.locator(`#${place} .panel-heading[aria-expanded=false]`);
      await closed.evaluateAll((headings: HTMLElement[]) => {
        for (const heading of headings) heading.click();
      });
    },
    async result(page) {
      await page.getByRole('tab', { name: 'Save Editor' }).click();
      return savedText(page);
    },
  },
  'the phone': {
    area: '[data-screen].active',
    places: 'home boost codes quick inventory bookmarks travel movement pools hoard spawn afk more'.split(
      ' ',
    ),
    late: ['game'],
    screen: { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true },
    async open(page, simulator) {
      await page.goto('/');
      await connect(page, simulator);
    },
    goTo: (page, place) => page.locator(`[data-nav=${place}]`).dispatchEvent('click'),
  },
};

/** What is made for quick or double clicks, and what leaves the page. */
const PASSED_OVER = '[data-repeats], .hoard-actor, #travelFavoriteRows, a[href], [target=_blank]';

/** A move as the slow user has made it. */
interface Move {
  place: string;
  control: string;
  /** Where he typed next, and what stood there in the end. */
  field?: string;
  text: string;
  value?: string;
  traces: Traces;
}

type Traces = Awaited<ReturnType<typeof tracesOf>>;

/** Commands that the pages send in their own time: to read, to drive long work forward, to repeat a setting. */
const OWN_TIME = /_(status|list|info|targets|catalog|step)$|^(read|refresh|auto)_/;
/** Ids and times, which are new each time. */
const NEW =
  /[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}|\b[\da-f]{16}\b|\d{4}-\d\d-\d\dT[\d:.]+Z|\b1[789]\d{11}\b/g;
const lasting = (text: string) => text.replace(NEW, '…');

/** The latest move's commands, and what the PC and the browser keep. */
async function tracesOf({ page }: Hands, { pc }: Simulator) {
  const commands = pc.log.actions.filter(({ action }) => !OWN_TIME.test(action));
  const { folder } = hostOf(pc).documents;
  const files = existsSync(folder) ? readdirSync(folder) : [];
  const documents = files.map((name) => [name, readFileSync(join(folder, name), 'utf8')] as const);
  const stored = await page.evaluate(() => Object.entries(localStorage) as [string, string][]);
  // The pages' own logs tell of each reading.
  const kept = [...documents, ...stored].filter(([name]) => !name.includes('activity'));
  return {
    // A hasty user's second command may overtake what the first one still has to send.
    commands: commands.map((command) => lasting(JSON.stringify(command))).sort(),
    kept: Object.fromEntries(kept.map(([name, text]) => [name, lasting(text)])),
  };
}

for (const [name, surface] of Object.entries(SURFACES))
  test(`a hasty user of ${name} gets what a slow one gets`, async ({
    browser,
    baseURL,
    storageState,
    simulator,
  }, { repeatEachIndex }) => {
    const seed = SEED + repeatEachIndex;
    const random = new Random(seed);
    const { pc } = simulator;
    const { places, late, goTo } = surface;

    const sitDown = async () => {
      simulator.reset();
      const context = await browser.newContext({ baseURL, storageState, ...surface.screen });
      await withTourSeen(context);
      const hands = await Hands.on(await context.newPage(), surface.area, PASSED_OVER);
      await surface.open(hands.page, simulator);
      return hands;
    };
    const begin = async (hands: Hands, place: string) => {
      await goTo(hands.page, place);
      await hands.settle();
      pc.log.clear();
    };
    const finish = async ({ page }: Hands) => {
      const save = await surface.result?.(page);
      await page.context().close();
      return save;
    };

    const slow = await sitDown();
    const moves: Move[] = [];
    while (moves.length < MOVES) {
      const place = moves.length % 2 ? moves.at(-1)!.place : random.pick(places);
      await begin(slow, place);
      const control = random.pick(await slow.controls());
      // Some pages are only for reading.
      if (!control) continue;
      const fields = await slow.fields();
      const { name: field, isNumber } = random.pick(fields) ?? {};
      const text = isNumber ? '12' : 'fire or ice 9';
      await slow.press(control, 1);
      await slow.settle();
      const isTyped = field && (await slow.type(field, text));
      if (isTyped) await slow.settle();
      moves.push({
        place,
        control,
        text,
        ...(isTyped && { field, value: await slow.valueOf(field) }),
        traces: await tracesOf(slow, simulator),
      });
    }
    const save = await finish(slow);

    const hasty = await sitDown();
    let story = `With the seed ${seed}:`;
    for (const { place, control, field, text, value, traces } of moves) {
      await begin(hasty, place);
      const wait = random.whole(1050, 2000);
      story += `\n${place}: "${control}", answered after ${wait} ms${field ? `, then "${text}" into "${field}"` : ''}`;
      for (const who of late) pc.faults.set(`${who}.delay`, { value: wait });
      expect(await hasty.press(control, 2), story).toBe(true);
      // A question that comes at once is seen.
      await hasty.cancelQuestions();
      const isTyped = field && (await hasty.type(field, text, TYPING));
      pc.faults.clear();
      const isAsked = await hasty.settle();
      // Whoever was interrupted types again.
      if (field && (!isTyped || (isAsked && (await hasty.valueOf(field)) !== value))) {
        await hasty.type(field, text);
        await hasty.settle();
      }
      if (field) expect(await hasty.valueOf(field), story).toBe(value);
      expect(await tracesOf(hasty, simulator), story).toEqual(traces);
    }
    expect(await finish(hasty), story).toBe(save);
  });
