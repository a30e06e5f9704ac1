import type { Locator, Page } from '@playwright/test';
import { encodeSerial } from '../simulator/services/serial_format';
import { cutOffLabels } from './cut_off';
import { openSample } from './editor_save_page';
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
  const card = roots.locator(`.root-item[data-root-key="${rootKey}"]`);
  const headings = sections.map((section) => roots.getByRole('button', { name: section }).first());
  for (const heading of [...headings, card.locator('.root-header-clickable')])
    if ((await heading.getAttribute('aria-expanded')) !== 'true') await heading.click();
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

export const toTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

/** The text of a save with these items in its backpack. */
export const saveOf = (...lines: string[]) =>
  [
    'state:',
    '  inventory:',
    '    items:',
    '      backpack:',
    ...lines.flatMap((line, slot) => [
      `        slot_${slot}:`,
      `          serial: '${encodeSerial(line)}'`,
      '          flags: 3',
    ]),
    '',
  ].join('\n');

/** Opens a save with these items, and answers with a way to send one of them on by the button of its card. */
export async function withItems(page: Page, ...lines: string[]) {
  await page.goto('/desktop/editor/index.html');
  await page.locator('#dataStatusIndicator.success').waitFor();
  await openSample(page, saveOf(...lines));
  await page.getByRole('button', { name: 'Backpack Items' }).click();
  return async (slot: number, button: 'Edit in Trueforge' | 'Edit in Modded builder') => {
    await toTab(page, 'Save Editor');
    await page.locator('#backpack-items-content').getByRole('button', { name: button }).nth(slot).click();
  };
}
