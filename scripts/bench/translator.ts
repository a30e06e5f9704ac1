import type { Figure } from '../bench';
import { longestPause, withLivePage } from '../live_page';

export const title = 'Translating a page of 10,000 texts with 6,000 entries, in a browser';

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
    return [
      {
        name: 'longest pause while it changes to Spanish',
        value: await choose('es', 'Dinero al maximo'),
        unit: 'ms',
        limit: 50,
      },
      {
        name: 'longest pause while it changes back',
        value: await choose('en', 'Max cash'),
        unit: 'ms',
        limit: 50,
      },
    ];
  });
}
