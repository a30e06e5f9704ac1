import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, test } from './fixtures';

test('a language is loaded only when it is chosen, also by a page opened from a file', async ({ page }) => {
  const loaded: string[] = [];
  page.on('request', (request) => loaded.push(...(request.url().match(/languages\/.*/) ?? [])));
  await page.goto(pathToFileURL(join(process.env.PAGES!, 'desktop/renderer.html')).href);
  await page.waitForFunction('window.QeltTranslateUi');
  expect(loaded).toEqual([]);

  await page.evaluate('qeltI18n.setLanguage("de")');
  await expect(page.locator('#afkStart')).toHaveText('AFK-Lobby starten');
  expect(loaded).toEqual(['languages/de.js']);
  expect(await page.evaluate('QeltLanguageCatalog["Stop AFK Lobby"].de')).toBe('AFK-Lobby beenden');
});

test('the editor in the desktop tools takes their language without any shared storage', async ({ page }) => {
  await page.addInitScript(() => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      if (!key.includes('language')) setItem.call(this, key, value);
    };
  });
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await page.waitForFunction('window.QeltTranslateUi');
  await page.evaluate('qeltI18n.setLanguage("fr"); switchTab("dorv-editor")');
  const frame = page.frameLocator('#editorFrame');
  const editor = frame.locator('html');
  await frame.locator('html[lang="fr"]').waitFor({ state: 'attached' });
  await page.evaluate('qeltI18n.setLanguage("de")');
  await expect(editor).toHaveAttribute('lang', 'de');
  expect(await editor.evaluate('qeltI18n.t("stop")')).toBe('AFK-Lobby beenden');
});
