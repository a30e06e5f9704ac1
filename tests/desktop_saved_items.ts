import type { Page } from '@playwright/test';
import type { SavedItemsFile } from '../src/bridges/host_records';

/** Opens the desktop tools at one of the pages for items, with the game connected. */
export async function openItems(page: Page, name: 'Item Catalog' | 'Saved Items & Community'): Promise<void> {
  if (!page.url().includes('renderer.html')) await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await page.locator('#gameStateLine.ok').waitFor();
  const link = page.getByRole('navigation', { name: 'Main workspaces' }).getByText(name, { exact: true });
  if (!(await link.isVisible())) await link.locator('xpath=ancestor::details/summary').click();
  await link.click();
}

/** The Saved Items as the PC has stored them. */
export function storedItems(page: Page): Promise<SavedItemsFile['bookmarks']> {
  return page.evaluate(async () => {
    const { data } = (await window.qelt!.loadSerialBookmarks!()) as { data: SavedItemsFile };
    return data.bookmarks;
  });
}

/** Has the PC store these Saved Items, as if from an earlier evening, and closes the page. */
export async function storeItems(page: Page, bookmarks: object[]): Promise<void> {
  await page.goto('/simulator/');
  const args = [{ version: 1, bookmarks, folders: [] }];
  await page.request.post('/simulator/host/call', { data: { method: 'saveSerialBookmarks', args } });
}
