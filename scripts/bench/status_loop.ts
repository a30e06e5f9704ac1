import type { Page } from '@playwright/test';
import type { Figure } from '../bench';
import { withLivePage } from '../live_page';

export const title = 'The desktop tools following a game that reports 2 MB, in a browser';

const READINGS = 9;

export function run(): Promise<Figure[]> {
  return withLivePage(async (page, { pc }) => {
    pc.faults.set('game.large-status', { value: 2_000_000 });
    const status = JSON.stringify(pc.game.status());
    await page.addInitScript(answerWith, status);
    await page.goto('/desktop/renderer.html?nosplash=1');
    const usable = await page.evaluate(
      () =>
        (performance.getEntriesByType('navigation')[0] as PerformanceNavigationTiming)
          .domContentLoadedEventEnd,
    );
    await page.getByText('Game connected').first().waitFor();
    return [
      { name: 'until the controls work', value: usable, unit: 'ms', limit: 1000 },
      { name: 'a status that did not change', value: await costOfReading(page, false), unit: 'ms', limit: 5 },
      {
        name: 'a status in which everything changed',
        value: await costOfReading(page, true),
        unit: 'ms',
        limit: 50,
      },
    ];
  });
}

interface Bench {
  /** Raised to make every text and number of the next status another one. */
  change: number;
  /** How long the page worked on each status, in ms. */
  costs: number[];
}

/** Runs in the page: a host whose game always answers with this status. */
function answerWith(status: string): void {
  const bench: Bench = { change: 0, costs: [] };
  const changed = (key: string, value: unknown) =>
    typeof value === 'string' && key !== 'message' ? `${value}${bench.change}` : value;
  const bridgeRequest = async () => {
    await new Promise((resolve) => setTimeout(resolve, 20));
    const data = JSON.parse(status, bench.change ? changed : undefined);
    const start = performance.now();
    // This message comes once the page is done with the answer.
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => bench.costs.push(performance.now() - start);
    port2.postMessage(0);
    return { ok: true, status: 200, data };
  };
  Object.assign(window, { bench, qelt: { bridgeRequest } });
}

/** What the page spends on one status, as the middle of several. */
function costOfReading(page: Page, changing: boolean): Promise<number> {
  return page.evaluate(
    async ([readings, changing]) => {
      const { bench, switchTab } = window as unknown as { bench: Bench; switchTab(tab: string): void };
      bench.costs.length = 0;
      while (bench.costs.length < readings) {
        if (changing) bench.change++;
        const before = bench.costs.length;
        // Showing a tab reads the status at once.
        switchTab('boosting');
        while (bench.costs.length === before) await new Promise((resolve) => setTimeout(resolve, 10));
      }
      return bench.costs.sort((a, b) => a - b)[readings >> 1]!;
    },
    [READINGS, changing] as const,
  );
}
