import type { Locator, Page } from '@playwright/test';
import { cutOffLabels } from './cut_off';
import { showIn, translated } from './in_language';

/** Opens the editor on one of its builders, with the game data that it gets. */
export async function openBuilder(
  page: Page,
  name: 'Vuzed Item Builder' | 'Modded Item Builder',
): Promise<void> {
  await page.goto('/desktop/editor/index.html');
  await page.locator('#dataStatusIndicator:is(.success, .warning)').waitFor();
  await page.getByRole('tab', { name }).click();
}

/** Opens the card of a root in the builder for items of the game, by way of the sections that lead to it. */
export async function openRoot(page: Page, rootKey: string, ...sections: string[]): Promise<Locator> {
  const roots = page.locator('#rootsContent');
  for (const section of sections) await roots.getByRole('button', { name: section }).first().click();
  const card = roots.locator(`.root-item[data-root-key="${rootKey}"]`);
  await card.locator('.root-header-clickable').click();
  return card;
}

export const part = (card: Locator, key: string) => card.locator(`.dep-item[data-part-key="${key}"]`);

/** The labels of the open builder that German, the longest language, cuts off in a small window or on a phone. */
export async function cutOffInGerman(page: Page): Promise<string[]> {
  await showIn(page, 'de');
  const found: string[] = [];
  for (const width of [1024, 360]) {
    await page.setViewportSize({ width, height: 800 });
    await translated(page, 'de');
    found.push(...(await cutOffLabels(page, '.tab-content.active')));
  }
  return found;
}
