import type { Page } from '@playwright/test';
import { mergedCatalogue } from '../../simulator/host/catalogue';
import { LARGE, phoneFiles } from '../../simulator/sample_data/phone';
import { type Figure, middleOf } from '../bench';
import { withLivePage } from '../live_page';

const SAVED = 2000;
const FRAME = 16;

export const title = 'Searching the catalogue and the Saved Items of the desktop tools, in a browser';

export function run(): Promise<Figure[]> {
  const files = phoneFiles(LARGE);
  const entries = mergedCatalogue((file) => JSON.stringify(files[file]), false).entries.slice(0, LARGE.codes);
  const bookmarks = entries.slice(0, SAVED).map((row) => ({ ...row, group: `${row.type} / ${row.rarity}` }));
  return withLivePage(async (page) => {
    await page.addInitScript(hostWith, JSON.stringify({ entries, data: { bookmarks } }));
    await page.goto('/desktop/renderer.html?nosplash=1&workspace=classic');
    await page.locator('[data-tab="bl4-codes"]').click();
    await page.locator('#bl4Status.ok').waitFor();
    const codes = await keystrokes(page, '#bl4SearchInput', `${entries.length} codes`);
    await page.locator('[data-tab="serial-tools"]').click();
    return [...codes, ...(await keystrokes(page, '#bookmarkSearch', `${SAVED} Saved Items`))];
  });
}

/** Runs in the page: a host that has this catalogue and these items. */
function hostWith(json: string): void {
  const answer = async () => ({ ok: true, ...JSON.parse(json) });
  Object.assign(window, { qelt: { loadBl4Catalog: answer, loadSerialBookmarks: answer } });
}

/** Types two searches sign by sign, and measures how long the page's code ran for each sign. */
async function keystrokes(page: Page, box: string, what: string): Promise<Figure[]> {
  const times = await page.locator(box).evaluate(async (input: HTMLInputElement) => {
    const times: number[] = [];
    input.focus();
    for (const text of ['shotgun legendary', 'vex'])
      for (let end = 1; end <= text.length; end++) {
        await new Promise((resolve) => setTimeout(resolve, 50));
        const start = performance.now();
        input.value = text.slice(0, end);
        input.dispatchEvent(new Event('input', { bubbles: true }));
        // Enter has the catalogue search at once, and not after a pause.
        input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
        await null;
        times.push(performance.now() - start);
      }
    return times;
  });
  return [
    {
      name: `script for a keystroke over ${what}`,
      value: middleOf(times),
      unit: 'ms',
      limit: FRAME,
    },
    { name: '  the slowest one', value: Math.max(...times), unit: 'ms' },
  ];
}
