import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Page } from '@playwright/test';

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

interface Axe {
  run(root: string): Promise<{ violations: { id: string; nodes: { target: string[] }[] }[] }>;
}

/** What keeps people from using the page as it is shown now, or a part of it. */
export async function barriers(page: Page, root = 'html'): Promise<string[]> {
  await page.evaluate(axe);
  return page.evaluate(async (within) => {
    const { violations } = await (window as unknown as { axe: Axe }).axe.run(within);
    return violations.flatMap(({ id, nodes }) => nodes.map(({ target }) => `${id}: ${target}`));
  }, root);
}
