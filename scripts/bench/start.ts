import type { Browser } from '@playwright/test';
import { LARGE } from '../../simulator/sample_data/bundled_files';
import { withTimeLimit } from '../../src/shared/time';
import { returningUser, seeTour } from '../../tests/returning_user';
import { openBareTab } from '../bare_tab';
import { type Figure, middleOf } from '../bench';
import { withLivePage } from '../live_page';
import { buildSamplePages } from '../pages';
import { watchPauses } from '../pauses';

const SLOWED = 4;
const STARTS = 5;
const LONGEST_PAUSE = 100;
const LONGEST_START = 120_000;

interface StartingPage {
  name: string;
  address: string;
  screen: { width: number; height: number; deviceScaleFactor: number; mobile: boolean };
  /** A tab that is not the first one shown. */
  control: string;
  /** What the page has once its large data are there. */
  full: string;
  limit: number;
}

/** What a start took, in ms. */
interface Start {
  untilAnswer: number;
  /** The longest time in which the page could not answer, from then until it was full. */
  longestPause: number;
}

const PHONE = { width: 390, height: 844, deviceScaleFactor: 2, mobile: true };
const MONITOR = { width: 1440, height: 900, deviceScaleFactor: 1, mobile: false };

const PAGES: readonly StartingPage[] = [
  {
    name: 'phone controller',
    address: '/',
    screen: PHONE,
    control: '[data-nav="boost"]',
    full: '#codeRows .code-row',
    limit: 1000,
  },
  {
    name: 'desktop tools',
    address: '/desktop/renderer.html?host=pc&nosplash=1',
    screen: MONITOR,
    control: '#workspaceNavigation [data-workspace-tab="bl4-codes"]',
    full: '#gameStateLine.ok',
    limit: 2000,
  },
  {
    name: 'editor',
    address: '/desktop/editor/index.html',
    screen: MONITOR,
    control: '[role="tab"][data-tab="trueforge-tab"]',
    full: '#dataStatusIndicator.success',
    limit: 2000,
  },
];

export const title = 'Opening each page for the first time, with large catalogues, status and game data';

export function run(): Promise<Figure[]> {
  return withLivePage(async (page, { pc, url }) => {
    pc.faults.set('game-data.large', {});
    pc.faults.set('game.large-status', {});
    const middle = async (starting: StartingPage, slowed: number, figure: keyof Start) => {
      const values: number[] = [];
      while (values.length < STARTS)
        values.push(await measure(page.context().browser()!, url, starting, slowed, figure));
      return middleOf(values);
    };
    const figures: Figure[] = [];
    for (const starting of PAGES) {
      figures.push(
        {
          name: `${starting.name}: until its controls work, ${SLOWED} × slower`,
          value: await middle(starting, SLOWED, 'untilAnswer'),
          unit: 'ms',
          limit: starting.limit,
        },
        {
          name: '  longest pause while its data arrive',
          value: await middle(starting, 1, 'longestPause'),
          unit: 'ms',
          limit: LONGEST_PAUSE,
        },
      );
    }
    return figures;
  }, buildFullPages);
}

const buildFullPages = (folder: string) => buildSamplePages(folder, LARGE);

/** Each start has a tab of its own, so that it finds no file kept and no script compiled already. */
async function measure(
  browser: Browser,
  site: string,
  { name, address, screen, control, full }: StartingPage,
  slowed: number,
  figure: keyof Start,
): Promise<number> {
  const tab = await openBareTab(browser);
  const stored = returningUser(site).origins[0]!.localStorage;
  await tab.send('Page.enable');
  await tab.send('Emulation.setDeviceMetricsOverride', screen);
  await tab.send('Emulation.setCPUThrottlingRate', { rate: slowed });
  await tab.send('Page.addScriptToEvaluateOnNewDocument', {
    source: `(${seeTour})(); (${watchStart})(${watchPauses}, ...${JSON.stringify([stored, control, full])})`,
  });
  await tab.send('Page.navigate', { url: new URL(address, site).href });
  const measured = tab.evaluate<number>(`start.${figure}`);
  return withTimeLimit(measured, LONGEST_START, `The ${name} did not start.`).finally(tab.close);
}

/** Runs in the page: after its last start step presses a tab, and notes when the tab has been drawn as chosen. */
function watchStart(
  watch: typeof watchPauses,
  stored: { name: string; value: string }[],
  control: string,
  full: string,
): void {
  if (window !== window.top) return;
  for (const { name, value } of stored) localStorage.setItem(name, value);
  // Like the user's input, it comes before all other work that waits.
  const turn = () => scheduler.postTask(() => {}, { priority: 'user-blocking' });
  const press = async () => {
    await new Promise((set) => Object.defineProperty(window, 'QeltTranslateUi', { set }));
    await turn();
    const tab = document.querySelector<HTMLElement>(control)!;
    const isChosen = () => tab.matches('[aria-selected="true"], [aria-current="page"]');
    if (isChosen()) throw new Error(`${control} is chosen from the start.`);
    tab.click();
    do await new Promise(requestAnimationFrame);
    while (!isChosen());
    await turn();
    return performance.now();
  };
  const untilFull = async () => {
    const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time));
    const stopWatching = watch();
    while (!document.querySelector(full)) await wait(100);
    // What follows from the data, such as the search texts, is worked out after they are shown.
    await wait(1000);
    return stopWatching();
  };
  const untilAnswer = press();
  Object.assign(window, { start: { untilAnswer, longestPause: untilAnswer.then(untilFull) } });
}
