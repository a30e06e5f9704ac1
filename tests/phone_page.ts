import type { Page } from '@playwright/test';
import { GATEWAY_PORT } from '../simulator/pairing';
import type { Simulator } from '../simulator/simulator';
import { button, tap, tapNext } from './buttons';
import { expect } from './fixtures';

/** Opens a screen of the phone controller from its bar. */
export const goTo = (page: Page, screen: string) =>
  page.getByRole('navigation', { name: 'Screens' }).getByRole('button', { name: screen }).tap();

/** Connects as a user does who reads the address and the code from the PC's screen. */
export async function connect(page: Page, { pc }: Simulator): Promise<void> {
  await goTo(page, 'Home');
  await page.getByRole('button', { name: 'Set up connection' }).tap();
  await page.getByLabel('PC address').fill(pc.host);
  await page.getByLabel('Live port').fill(String(GATEWAY_PORT));
  await page.getByLabel('Desktop pairing code').fill(pc.pairing.code);
  await page.getByRole('button', { name: 'Connect / Test' }).tap();
  await expect(page.getByText('ONLINE', { exact: true })).toBeVisible();
  pc.log.clear();
}

/** Scans the code of the remote link, which the PC's desktop app shows. */
export async function pairByRelay(page: Page): Promise<void> {
  await tap(page, 'Set up connection');
  for (const name of ['Scan QR to pair', 'Remote link, in the desktop app'])
    await tapNext(button(page, name));
  await expect(page.locator('#connectionBadge')).toHaveText('ONLINE', { timeout: 40_000 });
}

/** Reads what came of a press and closes it: a dialog, or a notice when the answer has taken its time. */
export async function expectMessage(page: Page, text: string): Promise<void> {
  const message = page.getByRole('dialog').or(page.locator('.late-answer'));
  await expect(message).toContainText(text);
  await tapNext(message.getByRole('button', { name: /OK|Close/ }));
}
