import type { Locator, Page } from '@playwright/test';
import { delay } from '../src/shared/time';

/** Longer than what browsers take for a double tap, in milliseconds. */
const LOOK = 500;

/** The button with exactly this name. */
export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

export const click = (page: Page, name: string) => button(page, name).click();

export const tap = (page: Page, name: string) => button(page, name).tap();

/** Taps what has come under the finger by the tap before, after a look at it as people take it. */
export async function tapNext(control: Locator): Promise<void> {
  await delay(LOOK);
  await control.tap();
}
