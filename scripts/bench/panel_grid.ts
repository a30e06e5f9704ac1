import type { Figure } from '../bench';
import { withLivePage } from '../live_page';

export const title = 'The panel grid of the classic layout, in a browser';

export function run(): Promise<Figure[]> {
  return withLivePage(async (page) => {
    await page.goto('/desktop/renderer.html?host=pc&nosplash=1&workspace=classic');
    await page.locator('#gameStateLine.ok').waitFor();
    const value = await page.evaluate(timeBuilds);
    return [{ name: 'building and laying out the Boosting grid', value, unit: 'ms', limit: 100 }];
  });
}

/** Runs in the page: the middle time of several changes from the fixed page to the grid. */
async function timeBuilds(): Promise<number> {
  const tab = document.getElementById('tab-boosting')!;
  const choose = async (mode: string) => {
    await new Promise(requestAnimationFrame);
    const start = performance.now();
    tab.querySelector<HTMLElement>(`button[data-qelt-layout-mode="${mode}"]`)!.click();
    tab.getBoundingClientRect();
    return performance.now() - start;
  };
  const times: number[] = [];
  for (let round = 0; round < 7; round++) {
    await choose('fixed');
    times.push(await choose('panels'));
  }
  return times.sort((a, b) => a - b)[times.length >> 1]!;
}
