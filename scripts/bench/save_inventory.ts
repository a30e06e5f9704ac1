import type { Locator, Page } from '@playwright/test';
import { SAVE_SIZES, sampleSave } from '../../simulator/sample_data/saves';
import type { Figure } from '../bench';
import { longestPause, withLivePage } from '../live_page';

export const title = 'The cards of a save with 2,000 items, in a browser';

const OPENED = '✅ File loaded successfully!';

/** The time from a press on "Decrypt" to the first judged card and to the last verdict, without the service's. */
function timeOpening(page: Page): Promise<{ firstCards: number; allVerdicts: number }> {
  return page.evaluate(async (opened) => {
    const start = performance.now();
    const until = async (isThere: () => unknown) => {
      while (!isThere()) await new Promise(requestAnimationFrame);
      const now = performance.now();
      const waits = (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).filter(
        ({ name, startTime }) => name.includes('/brask/') && startTime > start,
      );
      return now - start - waits.reduce((sum, wait) => sum + wait.responseStart - wait.requestStart, 0);
    };
    performance.clearResourceTimings();
    const files = new DataTransfer();
    files.items.add((window as unknown as { save: File }).save);
    const input = document.querySelector<HTMLInputElement>('#save-file-input')!;
    input.files = files.files;
    input.dispatchEvent(new Event('change'));
    const firstCards = await until(() => document.querySelector('.backpack-slot-item [data-kind="valid"]'));
    const allVerdicts = await until(
      () => document.querySelector('#save-decrypt-status')!.textContent === opened,
    );
    return { firstCards, allVerdicts };
  }, OPENED);
}

/** The time from choosing a flag to the frame that shows it on the card. */
function timeFlagChange(page: Page, value: string, label: string): Promise<number> {
  return page.evaluate(
    async ([wanted, shown]) => {
      const card = document.querySelector('.backpack-slot-item')!;
      const select = card.querySelector('select')!;
      const start = performance.now();
      select.value = wanted!;
      select.dispatchEvent(new Event('change'));
      do await new Promise(requestAnimationFrame);
      while (!card.querySelector('h3')!.textContent.includes(shown!));
      return performance.now() - start;
    },
    [value, label],
  );
}

/**
 * Leaves the text scrolled to the middle of the backpack and goes on to the cards. The text's editor is out of view then,
 * and holds lines that every renumbering changes.
 */
async function goFromTextToCards(page: Page): Promise<void> {
  const text = page.locator('.cm-scroller');
  await text.scrollIntoViewIfNeeded();
  await text.evaluate((scroller) => {
    scroller.scrollTop = scroller.scrollHeight / 20;
  });
  await text
    .getByText(/^ *slot_\d{3,}:/)
    .first()
    .waitFor();
  await page.locator('#backpack-slots-container').evaluate((cards) => cards.scrollIntoView());
  await page.waitForTimeout(500);
}

/** The longest pause from a press until all that follows a change of the save has followed. */
async function pauseOfPress(page: Page, button: Locator, outcome: Locator): Promise<number> {
  // Searching the page would itself be a pause.
  const found = await button.elementHandle();
  const pause = await longestPause(page, async () => {
    await found?.evaluate((node) => (node as HTMLElement).click());
    await page.waitForTimeout(4000);
  });
  await outcome.waitFor();
  return pause;
}

export function run(): Promise<Figure[]> {
  const text = sampleSave({ ...SAVE_SIZES.large, items: 2000 });
  return withLivePage(async (page) => {
    await page.goto('/desktop/editor/index.html');
    await page.locator('.data-status-indicator.success').waitFor();
    await page.getByRole('button', { name: 'Backpack Items' }).click();
    await page.evaluate((yaml) => void Object.assign(window, { save: new File([yaml], '2.yaml') }), text);
    let times = { firstCards: 0, allVerdicts: 0 };
    const pause = await longestPause(page, async () => {
      times = await timeOpening(page);
    });
    for (const name of ['Edit Values', 'Apply Presets', 'Mission State Editor'])
      await page.getByRole('button', { name }).click();
    await goFromTextToCards(page);
    await page.locator('.backpack-slot-toggle-expand').filter({ visible: true }).first().click();
    const renumbering = await timeFlagChange(page, '3', 'Favorite');
    const flag = await timeFlagChange(page, '5', 'Trash');
    const removal = await pauseOfPress(
      page,
      page.locator('#backpack-slots-container .danger').first(),
      page.locator('#backpack-items-count', { hasText: '1999' }),
    );
    await goFromTextToCards(page);
    const preset = await pauseOfPress(
      page,
      page.locator('#preset-buttons').getByText('Unlock / Max Everything'),
      page.locator('#save-preset-status', { hasText: 'Unlock / Max Everything' }),
    );
    return [
      { name: 'open → first judged cards', value: times.firstCards, unit: 'ms', limit: 1000 },
      { name: 'open → all verdicts', value: times.allVerdicts, unit: 'ms', limit: 5000 },
      { name: 'longest pause meanwhile', value: pause, unit: 'ms', limit: 100 },
      {
        name: 'flag change that renumbers all slots → redrawn card',
        value: renumbering,
        unit: 'ms',
        limit: 150,
      },
      { name: 'flag change → redrawn card', value: flag, unit: 'ms', limit: 150 },
      { name: 'longest pause when the first item is removed', value: removal, unit: 'ms', limit: 250 },
      { name: 'longest pause after "Unlock / Max Everything"', value: preset, unit: 'ms', limit: 600 },
    ];
  });
}
