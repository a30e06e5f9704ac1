import type { Page, Route } from '@playwright/test';

/** Holds back the next such request to the save service until the test lets it through. */
export async function holdService(page: Page, command: 'decrypt' | 'encrypt') {
  let hold: ((route: Route) => void) | undefined;
  const asked = new Promise<Route>((resolve) => {
    hold = resolve;
  });
  await page.route('**/sealbox/**', async (route) => {
    if (!hold || route.request().postDataJSON().command !== command) return route.fallback();
    hold(route);
    hold = undefined;
  });
  const release = async () => {
    const route = await asked;
    await route.fulfill({ response: await route.fetch() });
  };
  return { asked, release };
}
