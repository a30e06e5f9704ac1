import { expect, test } from './fixtures';

test('the three pages open', async ({ page }) => {
  for (const [address, title] of [
    ['/', 'Varnokit'],
    ['/desktop/renderer.html?host=pc', 'Varnokit desktop tools'],
    ['/desktop/editor/index.html', 'Varnokit editor'],
  ] as const) {
    await page.goto(address);
    await expect(page).toHaveTitle(title);
  }
});
