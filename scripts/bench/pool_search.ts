import { bundledFiles, LARGE } from '../../simulator/sample_data/bundled_files';
import { ITEM_POOLS_FILE } from '../../src/shared/game/item_pools';
import { type Figure, middleOf } from '../bench';
import { FOLLOWS, keystrokeTimes, withLivePage } from '../live_page';

export const title = `Searching ${LARGE.pools.toLocaleString('en')} item pools on the phone page, 4 × slower`;

export function run(): Promise<Figure[]> {
  return withLivePage(async (page) => {
    await page.route(`**/${ITEM_POOLS_FILE}`, (route) =>
      route.fulfill({ json: bundledFiles(LARGE)[ITEM_POOLS_FILE] }),
    );
    await page.setViewportSize({ width: 390, height: 844 });
    await page.goto('/');
    await page.getByRole('navigation', { name: 'Screens' }).getByRole('button', { name: 'Pools' }).click();
    await page
      .locator('#poolRows button')
      .nth(LARGE.pools - 1)
      .waitFor({ state: 'attached' });
    const browser = await page.context().newCDPSession(page);
    await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    const times: number[] = [];
    // The first text is in every pool's id.
    for (const text of ['itempool_', 'legendary shotgun', 'pearl'])
      times.push(...(await keystrokeTimes(page.locator('#poolSearch'), text)));
    return [
      {
        name: 'a keystroke, first rows painted',
        value: middleOf(times),
        unit: 'ms',
        limit: FOLLOWS,
      },
      { name: 'the slowest keystroke', value: Math.max(...times), unit: 'ms' },
    ];
  });
}
