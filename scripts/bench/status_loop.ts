import type { Page } from '@playwright/test';
import type { Figure } from '../bench';
import { withLivePage } from '../live_page';
import { lobbyCodes } from './afk_lists';

export const title =
  'The desktop tools following a game that reports 2 MB and runs an AFK lobby, in a browser';

export function run(): Promise<Figure[]> {
  return withLivePage(async (page, { pc }) => {
    const codes = lobbyCodes().join('\n');
    await pc.game.act('afk_lobby_start', { level: true, codes });
    pc.faults.set('game.large-status', { value: 2_000_000 - codes.length });
    await page.addInitScript(answerWith, JSON.stringify(pc.game.status()));
    const starts: number[] = [];
    for (let start = 0; start < 5; start++) starts.push(await timeToControls(page));
    await page.locator('#gameStateLine.ok').waitFor();
    const same = await costsOfReadings(page, false);
    const changed = await costsOfReadings(page, true);
    return [
      { name: 'until the controls work', value: undisturbed(starts), unit: 'ms', limit: 1000 },
      { name: 'a status that did not change', value: undisturbed(same), unit: 'ms', limit: 5 },
      { name: 'a status in which everything changed', value: undisturbed(changed), unit: 'ms', limit: 50 },
    ];
  });
}

/** The lower quartile: other programs of this machine hold up some of the runs. */
const undisturbed = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 2]!;

async function timeToControls(page: Page): Promise<number> {
  await page.goto('/desktop/renderer.html?nosplash=1');
  return page.evaluate(() => {
    const [navigation] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
    return navigation!.domContentLoadedEventEnd;
  });
}

interface Bench {
  /** Raised to make every text of the next status another one. */
  change: number;
  /** How long the page worked on each status, in ms. */
  costs: number[];
}

/** Runs in the page: a host whose game always answers with this status. */
function answerWith(status: string): void {
  const bench: Bench = { change: 0, costs: [] };
  const changed = (_: string, value: unknown) =>
    typeof value === 'string' ? `${value}${bench.change}` : value;
  const bridgeRequest = async ({ path }: { path: string }) => {
    if (path !== '/status') return { ok: false, message: 'Only the status is measured.' };
    const data = JSON.parse(status, bench.change ? changed : undefined);
    // The pause keeps the host's parsing, and the frame of a tab that was just shown, out of the figure.
    await new Promise((resolve) => setTimeout(resolve, 150));
    const start = performance.now();
    // This message comes once the page is done with the answer.
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => bench.costs.push(performance.now() - start);
    port2.postMessage(0);
    return { ok: true, status: 200, data };
  };
  Object.assign(window, { bench, qelt: { bridgeRequest } });
}

/** What the page spends on each of several statuses. */
function costsOfReadings(page: Page, changing: boolean): Promise<number[]> {
  return page.evaluate(async (changing) => {
    const { bench, switchTab } = window as unknown as { bench: Bench; switchTab(tab: string): void };
    bench.costs.length = 0;
    while (bench.costs.length < 20) {
      if (changing) bench.change++;
      const before = bench.costs.length;
      // Showing a tab reads the status at once.
      switchTab('boosting');
      while (bench.costs.length === before) await new Promise((resolve) => setTimeout(resolve, 10));
    }
    return bench.costs;
  }, changing);
}
