import { expect, type FrameLocator, type Locator, type Page } from '@playwright/test';
import { sampleSave } from '../simulator/sample_data/saves';
import { cutOffLabels } from './cut_off';
import { showIn } from './in_language';

export type Editor = Page | FrameLocator;

export const press = (place: Editor | Locator, name: string) =>
  place.getByRole('button', { name }).first().click();

/** The text as the editor would write it now. */
export async function savedText(page: Page, editor: Editor = page): Promise<string> {
  const download = page.waitForEvent('download');
  await press(editor, 'Download as YAML');
  return Buffer.concat(await (await (await download).createReadStream()).toArray()).toString();
}

/** Opens a save's text as a user opens an export. */
export async function openSample(page: Page, text = sampleSave()): Promise<void> {
  const file = { name: 'vex.yaml', mimeType: 'text/plain', buffer: Buffer.from(text) };
  await page.getByLabel('Select .sav').setInputFiles(file);
}

/** Opens the desktop tools at the tab that holds the editor. */
export async function showEditor(page: Page): Promise<void> {
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await page.getByText('More tools (8)').click();
  await page.getByRole('button', { name: 'Dorv Editor' }).last().click();
}

/** Opens every panel of a tab and reads it in German, on a small PC and on a phone. */
export async function expectWholeInGerman(page: Page, tab: string): Promise<void> {
  await page.locator(`${tab} .panel-heading[aria-expanded=false]`).evaluateAll((headings: HTMLElement[]) => {
    for (const heading of headings) heading.click();
  });
  await showIn(page, 'de');
  for (const width of [1024, 360]) {
    await page.setViewportSize({ width, height: 800 });
    expect(await cutOffLabels(page, tab)).toEqual([]);
  }
}
