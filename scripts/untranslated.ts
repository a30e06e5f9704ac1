import { withLivePage } from './live_page';

const PAGES: Record<string, string> = {
  phone: '/',
  desktop: '/desktop/renderer.html?host=pc&nosplash=1',
  editor: '/desktop/editor/index.html',
};

/** Lists the texts that the pages show and that the catalogue cannot translate; all pages, or those named. */
export async function main(names: string[]): Promise<void> {
  const unknown = names.filter((name) => !Object.hasOwn(PAGES, name));
  if (unknown.length) throw new Error(`There are only the pages ${Object.keys(PAGES).join(', ')}.`);
  await withLivePage(async (page) => {
    // The wait for the PC's events would keep the network busy for ever.
    await page.route('**/simulator/host/events*', (route) => route.abort());
    for (const name of names.length ? names : Object.keys(PAGES)) {
      await page.goto(PAGES[name]!);
      await page.waitForLoadState('networkidle');
      const texts = await page.evaluate(() => {
        const { QeltTranslateUi } = window as unknown as {
          QeltTranslateUi: { audit(): { source: string; key: string | null }[] };
        };
        return QeltTranslateUi.audit();
      });
      const missing = texts.filter(({ key }) => key === null).map(({ source }) => source);
      console.log(`\n${name}: ${missing.length} of ${texts.length} texts have no translation`);
      for (const text of missing.sort()) console.log(`  ${text}`);
    }
  });
}
