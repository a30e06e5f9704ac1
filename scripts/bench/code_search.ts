import type { Page } from '@playwright/test';
import { LARGE, phoneFiles } from '../../simulator/sample_data/phone';
import type { Figure } from '../bench';
import { withLivePage } from '../live_page';

export const title = `Searching ${LARGE.codes.toLocaleString('en')} item codes on the phone page, in a browser`;

export function run(): Promise<Figure[]> {
  return withLivePage(async (page) => {
    for (const [name, json] of Object.entries(phoneFiles(LARGE)))
      await page.route(`**/${name}`, (route) => route.fulfill({ json }));
    await page.goto('/');
    await page.getByText(/^[\d,]+ codes \(/).waitFor({ state: 'attached' });
    await page.getByRole('button', { name: 'Codes', exact: true }).click();
    const times = [...(await type(page, 'legendary shotgun')), ...(await type(page, 'vex'))];
    times.sort((a, b) => a - b);
    return [
      { name: 'script for a keystroke, list drawn', value: times[times.length >> 1]!, unit: 'ms', limit: 16 },
      { name: 'script for the slowest keystroke', value: times.at(-1)!, unit: 'ms' },
    ];
  });
}

/** Types a text sign by sign, and answers how long the page's code ran for each. */
function type(page: Page, text: string): Promise<number[]> {
  return page.getByLabel('Search codes').evaluate(async (input: HTMLInputElement, typed) => {
    const times: number[] = [];
    for (let end = 1; end <= typed.length; end++) {
      await new Promise(requestAnimationFrame);
      const start = performance.now();
      input.value = typed.slice(0, end);
      input.dispatchEvent(new Event('input', { bubbles: true }));
      // What reacts to the drawn list, such as the translator, has run by then.
      await null;
      times.push(performance.now() - start);
    }
    return times;
  }, text);
}
