import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { cutOffLabels } from './cut_off';
import { expect, test } from './fixtures';
import { openIn } from './in_language';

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

test('languages that are tried out quickly settle on the last, also in the editor', async ({ page }) => {
  const stored: string[] = [];
  await page.exposeFunction('noteLanguage', (code: string) => stored.push(code));
  await page.addInitScript(() => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      if (key === 'qelt.ui.language.v1')
        (window as unknown as { noteLanguage(code: string): void }).noteLanguage(value);
      setItem.call(this, key, value);
    };
  });
  await page.goto('/desktop/renderer.html?host=pc&nosplash=1');
  await page.evaluate('switchTab("dorv-editor")');
  const editor = page.frameLocator('#editorFrame').locator('html');
  await expect(editor).toHaveAttribute('data-translated', 'en');
  const choices = ['es', 'fr', 'pt-BR', 'de'];
  await page.evaluate(`${JSON.stringify(choices)}.forEach(qeltI18n.setLanguage)`);
  await expect(editor).toHaveAttribute('data-translated', 'de');
  await expect(page.locator('html')).toHaveAttribute('data-translated', 'de');
  expect(stored).toEqual(choices);
});

test('the last result and the first choice of a list of names are in the language of the page', async ({
  page,
}) => {
  await openIn(page, 'de', '/desktop/renderer.html?host=pc&nosplash=1');
  const german = (key: string) => page.evaluate<string>(`QeltLanguageCatalog["${key}"].de`);
  await page.locator('[data-action="open_bank"]').first().dispatchEvent('click');
  await expect(page.locator('#latestActivity')).toContainText(`${await german('Open Bank')}: `);
  await page.evaluate('switchTab("bl4-codes")');
  await expect(page.locator('#bl4CreatorFilter option').first()).toHaveText(await german('All creators'));
});

test('the phone has its language before its secrets are unsealed', async ({ page }) => {
  await page.addInitScript('IDBFactory.prototype.open = () => ({})');
  await page.goto('/');
  expect(await page.evaluate('qeltI18n.language')).toBe('en');
});

test('a label that is cut off is noticed, and nothing else', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 600 });
  await page.setContent(`
    <style>.narrow { width: 40px; white-space: nowrap } .shut { overflow: hidden }</style>
    <p class="narrow shut" style="text-overflow: ellipsis">With an ellipsis</p>
    <div class="narrow shut"><p><b>By an ancestor</b></p></div>
    <p class="shut" style="width: 50px; height: 18px">Below the first line</p>
    <button class="narrow">Out of its button</button>
    <select class="narrow"><option>A long choice</option></select>
    <p style="margin-left: 340px; white-space: nowrap">Off the page</p>
    <p style="width: 60px; overflow-wrap: anywhere">In the middle of a headquarters</p>
    <button>Fits</button><select><option>Fits too</option></select>
    <p class="narrow shut" data-i18n-skip>A player's long name</p>
    <nav class="narrow" style="overflow-x: auto"><button>Reached by scrolling</button></nav>
    <p class="shut" style="width: 1px; height: 1px">For screen readers</p>`);
  expect((await cutOffLabels(page)).map((found) => found.split(' in #')[0])).toEqual([
    'clipped: "With an ellipsis"',
    'clipped: "By an ancestor"',
    'clipped: "Below the first line"',
    'spills out: "Out of its button"',
    'beyond the page: "Off the page"',
    'broken: "In the middle of a headquarters"',
    'clipped: "A long choice"',
  ]);
});
