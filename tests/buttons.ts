import type { Page } from '@playwright/test';

/** The button with exactly this name. */
export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

export const click = (page: Page, name: string) => button(page, name).click();

export const tap = (page: Page, name: string) => button(page, name).tap();
