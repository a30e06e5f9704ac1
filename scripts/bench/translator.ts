import type { Page } from '@playwright/test';
import { type Figure, middleOf } from '../bench';
import { longestPause, withLivePage } from '../live_page';

export const title = 'Translating a page of 10,000 texts with 6,000 entries, in a browser';

const VISITS = 3;

/** The longest pause of each change, in ms. */
interface Pauses {
  there: number;
  back: number;
}

/** 6,000 entries, one in six with a placeholder. */
function largeLanguage(): string {
  const keys = Array.from(
    { length: 6000 },
    (_, at) => `Row of kind ${at} ${at % 6 ? 'is' : 'has {0}'} ready.`,
  );
  const entries = keys.map((key) => [key, key.toUpperCase()]);
  return JSON.stringify({ ...Object.fromEntries(entries), 'Max cash': 'Dinero al maximo' });
}

export function run(): Promise<Figure[]> {
  return withLivePage(async (page) => {
    await page.route('**/languages/es.js', (route) =>
      route.fulfill({
        contentType: 'text/javascript',
        body: `document.currentScript.texts = JSON.parse(${JSON.stringify(largeLanguage())})`,
      }),
    );
    const visits: Pauses[] = [];
    while (visits.length < VISITS) visits.push(await changeThereAndBack(page));
    const figure = (name: string, change: keyof Pauses) => ({
      name,
      value: middleOf(visits.map((pauses) => pauses[change])),
      unit: 'ms',
      limit: 50,
    });
    return [
      figure('longest pause while it changes to Spanish', 'there'),
      figure('longest pause while it changes back', 'back'),
    ];
  });
}

/** Opens the page anew, so that the language has to be loaded. */
async function changeThereAndBack(page: Page): Promise<Pauses> {
  await page.goto('/');
  // As in the pages, most of it lies in screens that are not shown; the browser lays out only the others.
  await page.evaluate(() => {
    const rows = Array.from(
      { length: 500 },
      (_, at) => `<p title="Max level">${at % 2 ? 'Max cash' : `Row ${at}`}</p>`,
    );
    for (let screen = 0; screen < 20; screen++) {
      const section = document.createElement('section');
      section.hidden = screen > 0;
      section.innerHTML = rows.join('');
      document.querySelector('main')!.append(section);
    }
  });
  await page.waitForTimeout(1000);
  // Found beforehand: looking through so many texts for a label would be the longest pause of all.
  const selector = await page.$('select[data-language-selector]');
  const choose = async (language: string, text: string) => {
    const pause = await longestPause(page, async () => {
      await selector?.evaluate((select, value) => {
        (select as HTMLSelectElement).value = value;
        select.dispatchEvent(new Event('change'));
      }, language);
      await page.waitForFunction(
        (wanted) => document.querySelector('main')!.lastElementChild!.lastChild!.textContent === wanted,
        text,
        { polling: 100 },
      );
    });
    // Not by a locator: clearing away what its search leaves behind would be a pause of the next change.
    const count = await page.evaluate((wanted) => document.body.textContent.split(wanted).length - 1, text);
    if (count < 5000) throw new Error(`Not every text became "${text}".`);
    return pause;
  };
  return { there: await choose('es', 'Dinero al maximo'), back: await choose('en', 'Max cash') };
}
