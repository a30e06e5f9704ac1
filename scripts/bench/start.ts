import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { LARGE, phoneFiles } from '../../simulator/sample_data/phone';
import { type Figure, middleOf } from '../bench';
import { withLivePage } from '../live_page';
import { buildPages } from '../pages';

const SLOWED = 4;
const STARTS = 3;

/** Each page with a tab that is not the first one shown. */
const PAGES = [
  { name: 'phone controller', address: '/', control: '[data-nav="boost"]', limit: 1000 },
  {
    name: 'desktop tools',
    address: '/desktop/renderer.html?host=pc&nosplash=1',
    control: '#workspaceNavigation [data-workspace-tab="bl4-codes"]',
    limit: 2000,
  },
  {
    name: 'editor',
    address: '/desktop/editor/index.html',
    control: '[role="tab"][data-tab="trueforge-tab"]',
    limit: 2000,
  },
];

export const title = `From opening a page until its controls work, with the processor slowed ${SLOWED} times`;

export function run(): Promise<Figure[]> {
  return withLivePage(async (page, { pc }) => {
    pc.faults.set('game-data.large', {});
    pc.faults.set('game.large-status', {});
    const figures: Figure[] = [];
    for (const { name, address, control, limit } of PAGES) {
      const times: number[] = [];
      for (let start = 0; start < STARTS; start++) times.push(await timeToStart(page, address, control));
      figures.push({ name, value: middleOf(times), unit: 'ms', limit });
    }
    return figures;
  }, buildFullPages);
}

async function buildFullPages(folder: string): Promise<void> {
  await buildPages(folder);
  for (const [name, content] of Object.entries(phoneFiles(LARGE))) {
    writeFileSync(join(folder, name), JSON.stringify(content));
  }
}

/** Each start has a tab of its own, so that it finds no script compiled already. */
async function timeToStart(beside: Page, address: string, control: string): Promise<number> {
  const page = await beside.context().newPage();
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  await browser.send('Network.clearBrowserCache');
  await page.addInitScript(pressOnceStarted, control);
  await page.goto(address, { waitUntil: 'commit' });
  const time = await page.evaluate<number>('window.answered');
  await page.close();
  return time;
}

/** Runs in the page: after its last start step presses a tab, and notes when the tab has been drawn as chosen. */
function pressOnceStarted(control: string): void {
  const turn = () => new Promise((resolve) => setTimeout(resolve));
  const answered = async () => {
    while (!('QeltTranslateUi' in window)) await turn();
    const tab = document.querySelector<HTMLElement>(control)!;
    const isChosen = () => tab.matches('[aria-selected="true"], [aria-current="page"]');
    if (isChosen()) throw new Error(`${control} is chosen from the start.`);
    tab.click();
    while (!isChosen()) await turn();
    await new Promise(requestAnimationFrame);
    await turn();
    return performance.now();
  };
  if (window === window.top) Object.assign(window, { answered: answered() });
}
