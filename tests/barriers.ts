import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Page } from '@playwright/test';

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

interface Axe {
  run(
    root: string,
    options: object,
  ): Promise<{ violations: { id: string; nodes: { target: string[] }[] }[] }>;
}

/** Only barriers are told, and pages in frames, which lack axe, are not waited for: each has journeys of its own. */
const OPTIONS = { resultTypes: ['violations'], iframes: false };

/** What keeps people from using the page as it is shown now, or a part of it. */
export async function barriers(page: Page, root = 'html'): Promise<string[]> {
  await page.locator(root).first().waitFor();
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe);
  return page.evaluate(
    async ([within, options]) => {
      const { violations } = await (window as unknown as { axe: Axe }).axe.run(within, options);
      return violations.flatMap(({ id, nodes }) => nodes.map(({ target }) => `${id}: ${target}`));
    },
    [root, OPTIONS] as const,
  );
}
