/*
 * Has the bulk validator check the same 5,000 items twice, once as plain lines and once as encoded
 * serials. For each list it reports the longest time in which the page could not react, and the
 * time until the table is there. The list is put in and left to settle before the clock starts, so
 * that only the validation is measured.
 */
import { sampleItem } from '../../simulator/sample_data/item_codes';
import { Random } from '../../simulator/sample_data/random';
import { encodeSerial } from '../../simulator/services/serial_format';
import type { Figure } from '../bench';
import { longestPause, openLargeBuilder, withLivePage } from '../live_page';

export const title = 'The bulk validator with 5,000 items on large game data, in a browser';

const ITEMS = 5000;

export function run(): Promise<Figure[]> {
  // A fixed seed, so that one run of the benchmark can be compared with the next.
  const random = new Random(1);
  const lines = Array.from({ length: ITEMS }, () => sampleItem(random).line);
  return withLivePage(async (page, simulator) => {
    await openLargeBuilder(page, simulator, 'Vuzed Item Builder');
    const figures: Figure[] = [];
    for (const [name, list] of [
      ['lines', lines],
      ['serials', lines.map(encodeSerial)],
    ] as const) {
      // Any table on the page ends the wait in validateAll, so that of the lines has to be gone
      // before the serials are checked.
      await page.locator('#bulkClearBtn').click();
      // Set directly in the page, which spares the cost of typing; no input event is sent.
      await page.locator('#bulkSerialInput').evaluate((input: HTMLTextAreaElement, text) => {
        input.value = text;
      }, list.join('\n'));
      // Showing the pasted text is the browser's own work, and over before the press.
      await page.locator('#bulkValidateBtn').hover();
      await page.waitForTimeout(500);
      const start = performance.now();
      const pause = await longestPause(page, () => page.evaluate(validateAll));
      figures.push(
        { name: `${name}: longest pause`, value: pause, unit: 'ms', limit: 50 },
        {
          name: `${name}: until the table stands`,
          value: performance.now() - start,
          unit: 'ms',
          limit: 10_000,
        },
      );
    }
    return figures;
  });
}

/** Presses the button and waits for the table, from within the page: looking from outside would cost it time. */
async function validateAll(): Promise<void> {
  document.getElementById('bulkValidateBtn')!.click();
  while (!document.querySelector('.bulk-table')) await new Promise(requestAnimationFrame);
  // Work that follows the table still counts as a pause. These 100 ms are also part of the time
  // until the table stands.
  await new Promise((resolve) => setTimeout(resolve, 100));
}
