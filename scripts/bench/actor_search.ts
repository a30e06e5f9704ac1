/*
 * Times each letter typed into the actor search of four screens within one live page: the spawner
 * and the hoard builder, first of the desktop page, then of the phone page. The desktop page gets
 * the large catalogue through its host object, the phone page through a routed request. The phone
 * part comes last because the small viewport, the route and the slowed processor that it sets up
 * stay with the page. Both parts hand their screens to one function, which types three texts and
 * takes the middle of all their times.
 */
import type { Page } from '@playwright/test';
import { bundledFiles, LARGE } from '../../simulator/sample_data/bundled_files';
import { type Figure, middleOf } from '../bench';
import { FOLLOWS, keystrokeTimes, withLivePage } from '../live_page';

export const title = `Searching ${LARGE.actors.toLocaleString('en')} actors, in a browser`;

const FILE = 'dev_spawner_catalog.json';

export function run(): Promise<Figure[]> {
  const catalog = bundledFiles(LARGE)[FILE];
  return withLivePage(async (page) => [
    ...(await onDesktop(page, catalog)),
    ...(await onPhone(page, catalog)),
  ]);
}

async function typing(page: Page, id: string, place: string): Promise<Figure> {
  const times: number[] = [];
  for (const text of ['ripper badass', 'creep', 'warden'])
    times.push(...(await keystrokeTimes(page.locator(id), text)));
  return {
    name: `a keystroke, list painted, ${place}`,
    value: middleOf(times),
    unit: 'ms',
    limit: FOLLOWS,
  };
}

async function onDesktop(page: Page, data: unknown): Promise<Figure[]> {
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  // Replaces this one call of the host and leaves the others alone. It has to happen before the
  // tab is opened, which may ask for the catalogue. The void keeps the host object from being sent
  // back as the result.
  await page.evaluate(
    (reply) => void Object.assign(window.qelt!, { readDevSpawnerCatalog: async () => reply }),
    { ok: true, data },
  );
  await page.evaluate("switchTab('dev-spawner')");
  // The number of actors shows that the large catalogue has arrived; typing before that would time
  // a search of an empty or smaller list.
  await page.getByText(`catalog: ${LARGE.actors} actors`).waitFor();
  const spawner = await typing(page, '#devActorSearch', 'desktop spawner');
  await page.evaluate("switchTab('hoard-builder')");
  // This search waits for a pause in the typing. The switch beside it runs the same search at once.
  await page.locator('#hoardActorSearch').evaluate((field) => {
    const showAll = document.getElementById('hoardShowAllActors')!;
    field.addEventListener('input', () => showAll.dispatchEvent(new Event('change')));
  });
  return [spawner, await typing(page, '#hoardActorSearch', 'desktop hoard builder')];
}

async function onPhone(page: Page, json: unknown): Promise<Figure[]> {
  // The route has to stand before the page is opened, or its first request would get the
  // simulator's own file.
  await page.route(`**/${FILE}`, (route) => route.fulfill({ json }));
  await page.setViewportSize({ width: 390, height: 844 });
  await page.goto('/');
  // The dot lets any thousands separator pass, or none. The number is fixed here, unlike on the
  // desktop, so it has to change along with LARGE.actors. The text needn't be visible, only
  // attached.
  await page.getByText(/^6.?000 actors/).waitFor({ state: 'attached' });
  const browser = await page.context().newCDPSession(page);
  // Slowed down only now, so that loading the page runs at full speed and only the typing is
  // measured at a quarter of it.
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  const open = (name: string) =>
    page.getByRole('navigation', { name: 'Screens' }).getByRole('button', { name }).click();
  await open('Spawn');
  const spawner = await typing(page, '#devActorSearch', 'phone spawner, 4 × slower');
  await open('Hoard');
  return [spawner, await typing(page, '#hoardActorSearch', 'phone hoard builder, 4 × slower')];
}
