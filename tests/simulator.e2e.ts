/*
 * Tries the simulator's start page and the phone page in a browser, comparing what a page shows
 * with what the simulator holds. The first test switches a fault on and off and then follows the
 * link to the phone controller. The second leaves the buttons aside and calls the phone's asset
 * methods from inside the page.
 */
import { barriers } from './barriers';
import { expect, test } from './fixtures';

test('the start page opens the phone controller ready to use, and switches faults', async ({
  page,
  simulator,
}) => {
  await page.goto('/simulator/');
  await page.getByText('Let something go wrong').click();
  const off = page.getByRole('button', { name: 'Game is off' });
  await off.click();
  await expect(off).toHaveAttribute('aria-pressed', 'true');
  expect([...simulator.pc.faults.active.keys()]).toEqual(['game.off']);
  expect(await barriers(page)).toEqual([]);
  await page.getByRole('button', { name: 'All back to normal' }).click();
  await expect(off).toHaveAttribute('aria-pressed', 'false');

  await page.getByRole('link', { name: 'Phone controller' }).click();
  await expect(page.getByText('Connected to game', { exact: true })).toBeVisible();
});

test('the phone app answers at once and calls the page back', async ({ page }) => {
  await page.goto('/?host=phone');
  // The page sets its own callbacks and has its own check first.
  await expect(page.locator('#updateBanner')).toBeVisible();
  const replies = await page.evaluate(async () => {
    const phone = window as unknown as {
      QELTAssets: Record<string, (...args: unknown[]) => unknown>;
      [callback: string]: unknown;
    };
    const answer = (callback: string, method: string) =>
      new Promise((resolve) => {
        // Set before the method is called, so that an answer given during the call itself still
        // finds it. The page's own callback is replaced here, which is why its check has to be
        // over first.
        phone[callback] = resolve;
        phone.QELTAssets[method]!();
      });
    return {
      file: JSON.parse(String(phone.QELTAssets.readText!('item_pools.json'))).length,
      missing: JSON.parse(String(phone.QELTAssets.readText!('../package.json'))),
      update: await answer('__qeltUpdateCheck', 'checkForUpdate'),
    };
  });
  expect(replies.file).toBeGreaterThan(100);
  expect(replies.missing).toMatchObject({ __qeltAssetError: true });
  expect(replies.update).toMatchObject({ ok: true, updateAvailable: true });
});
