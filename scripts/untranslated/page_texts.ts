import type { Page } from '@playwright/test';
import { withLivePage } from '../live_page';

/** Each page's address, and the controls that lead to its screens. */
const PAGES: Record<string, [address: string, ways: string]> = {
  phone: ['/', '[data-nav]'],
  desktop: ['/desktop/renderer.html?host=pc&nosplash=1', 'nav button, [role="tab"]'],
  editor: ['/desktop/editor/index.html', '[role="tab"]'],
};

/** How long a screen gets to fill itself (ms). */
const SETTLING = 250;

/** What the pages show on all their screens, beside a simulated game, each text with its page. */
export function pageTexts(): Promise<Map<string, string>> {
  return withLivePage(async (page) => {
    const texts = new Map<string, string>();
    for (const [name, [address, ways]] of Object.entries(PAGES)) {
      await page.goto(address);
      await page.waitForFunction('window.QeltTranslateUi');
      for (const text of await walk(page, ways)) if (!texts.has(text)) texts.set(text, name);
    }
    return texts;
  });
}

function walk(page: Page, ways: string): Promise<string[]> {
  return page.evaluate(
    async ({ ways, settling }) => {
      const { QeltTranslateUi } = window as unknown as { QeltTranslateUi: { audit(): { source: string }[] } };
      const seen = new Set<string>();
      for (const way of document.querySelectorAll<HTMLElement>(ways)) {
        way.click();
        await new Promise((resolve) => setTimeout(resolve, settling));
        for (const { source } of QeltTranslateUi.audit()) seen.add(source);
      }
      return [...seen];
    },
    { ways, settling: SETTLING },
  );
}
