import type { Figure } from '../bench';
import { withLivePage } from '../live_page';

export const title = 'Typing in a loot pool of 5,000 codes, in a browser';

/** A long loot pool. */
export const lobbyCodes = () => Array.from({ length: 5000 }, (_, at) => `@U${String(at).padStart(110, 'g')}`);

export function run(): Promise<Figure[]> {
  return withLivePage(async (page) => {
    await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
    await page.evaluate(`qeltAfkAppendLoot(${JSON.stringify(lobbyCodes())})`);
    const times = await page.evaluate(keystrokes);
    // The lower quartile: other programs of this machine hold up some of the runs.
    return [{ name: 'script of a keystroke', value: times[times.length >> 2]!, unit: 'ms', limit: 16 }];
  });
}

/** Runs in the page: what each of several keystrokes costs, the cheapest first. */
async function keystrokes(): Promise<number[]> {
  const pool = document.querySelector<HTMLTextAreaElement>('#afkCodes')!;
  const times: number[] = [];
  while (times.length < 15) {
    pool.value += 'g';
    const start = performance.now();
    pool.dispatchEvent(new Event('input', { bubbles: true }));
    // Work that is only put off to the end of the turn counts too.
    for (let wait = 0; wait < 10; wait++) await Promise.resolve();
    times.push(performance.now() - start);
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  return times.sort((a, b) => a - b);
}
