import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Locator, type Page } from '@playwright/test';
import { builtPages } from '../simulator/built_pages';
import { ownAddress } from '../simulator/own_address';
import { type Simulator, startSimulator } from '../simulator/simulator';
import { returningUser, withTourSeen } from '../tests/returning_user';
import { launchOptions } from './chromium.mjs';
import { buildSamplePages } from './pages';
import { watchPauses } from './pauses';

/** Builds the pages, or others, and opens them in a browser, beside a simulated PC of their own. */
export async function withLivePage<T>(
  work: (page: Page, simulator: Simulator) => Promise<T>,
  build: (folder: string) => Promise<void> = buildSamplePages,
): Promise<T> {
  const folder = mkdtempSync(join(tmpdir(), 'varnokit-live-'));
  const pages = join(folder, 'pages');
  await build(pages);
  process.env.PAGES = pages;
  const simulator = await startSimulator({
    host: ownAddress(),
    port: 5173,
    pages: builtPages(pages),
    folder: join(folder, 'pc'),
  });
  const browser = await chromium.launch(launchOptions());
  try {
    const context = await browser.newContext({
      baseURL: simulator.url,
      storageState: returningUser(simulator.url),
    });
    await withTourSeen(context);
    return await work(await context.newPage(), simulator);
  } finally {
    await browser.close();
    simulator.close();
    rmSync(folder, { recursive: true, force: true });
  }
}

/** The longest time (ms) for which the page could not answer its user while something was done. */
export async function longestPause(page: Page, work: () => Promise<unknown>): Promise<number> {
  const watch = await page.evaluateHandle(watchPauses);
  await work();
  return watch.evaluate((stop) => stop());
}

/** Within this many milliseconds a list seems to follow the typing at once. */
export const FOLLOWS = 50;

/** Types a text sign by sign, and answers for each how long the page worked until the new list was painted. */
export function keystrokeTimes(field: Locator, text: string, { enter = false } = {}): Promise<number[]> {
  const type = async (input: HTMLInputElement, { text: typed, enter }: { text: string; enter: boolean }) => {
    const times: number[] = [];
    for (let end = 1; end <= typed.length; end++) {
      await new Promise(requestAnimationFrame);
      const start = performance.now();
      input.value = typed.slice(0, end);
      input.dispatchEvent(new Event('input', { bubbles: true }));
      // For a search that would wait for a pause.
      if (enter) input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
      // This runs between a frame's start and its layout and painting, which end before the next task.
      await new Promise((resolve) => setTimeout(resolve));
      times.push(performance.now() - start);
    }
    return times;
  };
  return field.evaluate(type, { text, enter });
}

/** Opens one of the editor's builders over game data as large as a real game's. */
export async function openLargeBuilder(page: Page, { pc }: Simulator, name: string): Promise<void> {
  pc.faults.set('game-data.large', {});
  await page.goto('/desktop/editor/index.html');
  await page.locator('#dataStatusIndicator.success').waitFor({ timeout: 120_000 });
  await page.getByRole('tab', { name }).click();
}
