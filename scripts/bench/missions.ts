/*
 * Measures how long the mission editor blocks the page when its tree of missions opens, and when
 * the status of one mission is changed. The save is loaded as plain YAML, so no decryption is
 * involved. Each action runs inside the page and is watched for a fixed time afterwards. The tree
 * has to be opened first, since the second action uses a row of it.
 */
import { sampleSave } from '../../simulator/sample_data/saves';
import type { Figure } from '../bench';
import { longestPause, withLivePage } from '../live_page';

export const title = 'The mission editor with 1,200 missions, in a browser';

export function run(): Promise<Figure[]> {
  // Every mission is under way, so that every branch opens.
  const text = sampleSave({ items: 60, missionSets: 1200 }).replaceAll('status: completed', 'status: Active');
  return withLivePage(async (page) => {
    await page.goto('/desktop/editor/index.html');
    // The file is handed over only when the page reports its data as ready, so that this loading
    // doesn't mix with that of the save.
    await page.locator('.data-status-indicator.success').waitFor();
    await page
      .locator('#save-file-input')
      .setInputFiles({ name: '1.yaml', mimeType: 'text/yaml', buffer: Buffer.from(text) });
    await page.locator('#save-decrypt-status.ok', { hasText: '✅' }).waitFor();
    // Lets work that follows the loading die down before the first pause is watched.
    await page.waitForTimeout(500);
    // Searching the page would itself be a pause, so the tree is only given time.
    const pauseOf = (work: () => void) =>
      longestPause(page, async () => {
        // The function is sent to the page as text, so it can't use variables from outside its own
        // body.
        await page.evaluate(work);
        await page.waitForTimeout(1500);
      });
    const opening = await pauseOf(() => {
      const heading = document.querySelector<HTMLElement>('[aria-controls="mission-editor-content"]')!;
      heading.click();
      heading.scrollIntoView();
    });
    // Setting a value from a script sends no event, so the change is announced by hand. The first
    // select of a mission stands for all.
    const editing = await pauseOf(() => {
      const select = document.querySelector<HTMLSelectElement>('.mission-row select')!;
      select.value = 'completed';
      select.dispatchEvent(new Event('change'));
    });
    return [
      { name: 'longest pause while the tree opens', value: opening, unit: 'ms', limit: 100 },
      { name: 'longest pause when a status is changed', value: editing, unit: 'ms', limit: 200 },
    ];
  });
}
