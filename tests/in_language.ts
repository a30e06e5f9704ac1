import type { Frame, Page } from '@playwright/test';
import type { Locale } from '../src/i18n/locales';

/** Changes the language of an open page, and waits until all of it shows. Pages opened afterwards start in it. */
export async function showIn(page: Page | Frame, language: Locale): Promise<void> {
  await page.waitForFunction('window.QeltTranslateUi');
  await page.evaluate(`qeltI18n.setLanguage("${language}")`);
  await translated(page, language);
}

/** Opens a page as somebody who has chosen a language before, and waits until all of it shows. */
export async function openIn(page: Page, language: Locale, address: string): Promise<void> {
  await page.addInitScript((code) => localStorage.setItem('qelt.ui.language.v1', code), language);
  await page.goto(address);
  await translated(page, language);
}

/** Waits until the translator has caught up; a long list that was just drawn takes it several turns. */
export async function translated(page: Page | Frame, language: Locale): Promise<void> {
  await page.locator(`html[data-translated="${language}"]`).waitFor({ state: 'attached' });
}
