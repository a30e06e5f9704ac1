import type { BrowserContext } from '@playwright/test';

/** Has the desktop tools start as they do for a user who has turned their announcements off. */
export async function asReturningUser(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    if (location.pathname.endsWith('/renderer.html')) localStorage.setItem('qelt.mobileAnnounce.dismissed.v2', '1');
  });
}
