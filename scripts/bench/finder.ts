import type { Figure } from '../bench';
import { withLivePage } from '../live_page';

export const title = 'The feature finder of the desktop tools, with every tab filled, in a browser';

export function run(): Promise<Figure[]> {
  return withLivePage(async (page) => {
    await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
    await page.locator('#gameStateLine.ok').waitFor();
    await page.evaluate(fillEveryTab);
    const { first, further } = await page.evaluate(timeKeys);
    return [
      { name: 'the first key, which reads the page', value: first, unit: 'ms', limit: 30 },
      { name: 'a further key', value: further, unit: 'ms', limit: 30 },
    ];
  });
}

/** Runs in the page: shows each tab for long enough to load its lists. */
async function fillEveryTab(): Promise<void> {
  const { switchTab } = window as unknown as { switchTab(tab: string): void };
  for (const { dataset } of document.querySelectorAll<HTMLElement>('.tab-bar [data-tab]')) {
    // The finder doesn't look into the editor's frame.
    if (dataset.tab !== 'dorv-editor') switchTab(dataset.tab!);
    await new Promise((resolve) => setTimeout(resolve, 400));
  }
}

/** Runs in the page: the middle times of several visits to the field. */
function timeKeys(): { first: number; further: number } {
  const field = document.getElementById('appFinderInput') as HTMLInputElement;
  const type = (text: string) => {
    field.value = text;
    const start = performance.now();
    field.dispatchEvent(new Event('input'));
    return performance.now() - start;
  };
  const visits = Array.from({ length: 9 }, () => {
    field.dispatchEvent(new Event('blur'));
    return [type('s'), type('sp')] as const;
  });
  const middle = (key: 0 | 1) => visits.map((times) => times[key]).sort((a, b) => a - b)[visits.length >> 1]!;
  return { first: middle(0), further: middle(1) };
}
