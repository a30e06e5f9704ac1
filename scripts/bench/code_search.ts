/*
 * Times letters typed into the code search of the phone page, with the large sample files served
 * in place of the simulator's. Two searches are typed one after the other and their times pooled;
 * the middle one is held to a limit, the slowest only reported.
 */
import { bundledFiles, LARGE } from '../../simulator/sample_data/bundled_files';
import { type Figure, middleOf } from '../bench';
import { FOLLOWS, keystrokeTimes, withLivePage } from '../live_page';

export const title = `Searching ${LARGE.codes.toLocaleString('en')} item codes on the phone page, in a browser`;

export function run(): Promise<Figure[]> {
  return withLivePage(async (page) => {
    // All files are routed before the page is opened, as it asks for them while it loads.
    for (const [name, json] of Object.entries(bundledFiles(LARGE)))
      await page.route(`**/${name}`, (route) => route.fulfill({ json }));
    await page.goto('/');
    // The line with the number of codes tells that the catalogue has been read. It may be on a
    // hidden screen, so being attached is enough.
    await page.getByText(/^[\d,]+ codes \(/).waitFor({ state: 'attached' });
    await page.getByRole('button', { name: 'Codes', exact: true }).click();
    const type = (text: string) => keystrokeTimes(page.getByLabel('Search codes'), text);
    const times = [...(await type('legendary shotgun')), ...(await type('vex'))];
    return [
      { name: 'a keystroke, list painted', value: middleOf(times), unit: 'ms', limit: FOLLOWS },
      { name: 'the slowest keystroke', value: Math.max(...times), unit: 'ms' },
    ];
  });
}
