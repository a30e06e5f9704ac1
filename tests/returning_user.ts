import type { BrowserContext } from '@playwright/test';

/** What a user has stored who has put away all that floats or opens by itself. */
const STORED = {
  'qelt.mobileAnnounce.dismissed.v2': '1',
  // The tour, as far as a page without a host and a version knows.
  'qelt.lastSeenVersion': '0.0.0',
  'qelt.tutorial.mainSeen': '0.0.0',
  'qelt-delivery-collapsed': 'true',
  floatingTabHandlePrefs: '{"hidden":true}',
  selectedTheme: 'theme-plain',
};

/** The storage with which a browser opens the pages at this address as such a user. */
export function returningUser(address: string) {
  const localStorage = Object.entries(STORED).map(([name, value]) => ({ name, value }));
  return { cookies: [], origins: [{ origin: new URL(address).origin, localStorage }] };
}

/** Runs in the page. A host has the last word on the tour: has it say that the user turned it off, whatever the version. */
export function seeTour(): void {
  addEventListener('DOMContentLoaded', () => {
    const loadWalkthroughSettings = async () => ({ ok: true, data: { dontShowAgain: true } });
    if (window.qelt) Object.assign(window.qelt, { loadWalkthroughSettings });
  });
}

/** Keeps the tour from opening in any page of a browser. */
export async function withTourSeen(context: BrowserContext): Promise<void> {
  await context.addInitScript(seeTour);
}
