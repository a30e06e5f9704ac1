/*
 * Times letters typed into the catalogue search and the Saved Items search of the desktop page.
 * The merged catalogue is made here in Node and passed as JSON to a small host object, which the
 * page finds when it starts. Both searches therefore work on rows from the same list, and no
 * simulator host is asked for them.
 */
import type { Page } from '@playwright/test';
import { mergedCatalogue } from '../../simulator/host/catalogue';
import { bundledFiles, LARGE } from '../../simulator/sample_data/bundled_files';
import { type Figure, middleOf } from '../bench';
import { FOLLOWS, keystrokeTimes, withLivePage } from '../live_page';

const SAVED = 5000;

export const title = 'Searching the catalogue and the Saved Items of the desktop tools, in a browser';

export function run(): Promise<Figure[]> {
  const files = bundledFiles(LARGE);
  // Cut to LARGE.codes, so that the size of the list stays the same if merging yields more rows.
  const entries = mergedCatalogue((file) => JSON.stringify(files[file]), false).entries.slice(0, LARGE.codes);
  // Saved items are the first 5,000 rows, each with a group made of its type and rarity, such as
  // "Shotgun / Legendary".
  const bookmarks = entries.slice(0, SAVED).map((row) => ({ ...row, group: `${row.type} / ${row.rarity}` }));
  return withLivePage(async (page) => {
    // An init script runs before the page's own scripts, so the host is there when they first look
    // for it. It has to be added before the page is opened.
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
  // Both calls give the catalogue and the items together. Parsing anew for each call gives every
  // caller its own objects, so changes by one don't reach the other.
  const answer = async () => ({ ok: true, ...JSON.parse(json) });
  Object.assign(window, { qelt: { loadBl4Catalog: answer, loadSerialBookmarks: answer } });
}

async function keystrokes(page: Page, box: string, what: string): Promise<Figure[]> {
  const times: number[] = [];
  for (const text of ['shotgun legendary', 'vex'])
    times.push(...(await keystrokeTimes(page.locator(box), text, { enter: true })));
  return [
    { name: `a keystroke over ${what}, list painted`, value: middleOf(times), unit: 'ms', limit: FOLLOWS },
    { name: '  the slowest one', value: Math.max(...times), unit: 'ms' },
  ];
}
