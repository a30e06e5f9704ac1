import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test as base } from '@playwright/test';
import { builtPages } from '../simulator/built_pages';
import { ownAddress } from '../simulator/own_address';
import { type Simulator, startSimulator } from '../simulator/simulator';
import { returningUser, withTourSeen } from './returning_user';
import { recordShownTexts } from './shown_texts';

/**
 * Each worker has a PC of its own, with the real ports, on a loopback address of its own.
 * Each test finds it as it was in the beginning.
 */
export const test = base.extend<{ freshPc: undefined; firstStart: boolean }, { simulator: Simulator }>({
  simulator: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the needed fixtures from the pattern.
    async ({}, use) => {
      const folder = mkdtempSync(join(tmpdir(), 'varnokit-pc-'));
      const simulator = await startSimulator({
        host: ownAddress(),
        port: 5173,
        pages: builtPages(process.env.PAGES!),
        folder,
      });
      await use(simulator);
      simulator.close();
      rmSync(folder, { recursive: true, force: true });
    },
    { scope: 'worker' },
  ],
  freshPc: [
    async ({ simulator }, use) => {
      simulator.reset();
      await use(undefined);
    },
    { auto: true },
  ],
  firstStart: [false, { option: true }],
  storageState: async ({ simulator, firstStart }, use) => {
    await use(firstStart ? undefined : returningUser(simulator.url));
  },
  context: async ({ context, firstStart }, use) => {
    if (!firstStart) await withTourSeen(context);
    // For `npm run untranslated -- --journeys`.
    if (process.env.SHOWN_TEXTS) await recordShownTexts(context, process.env.SHOWN_TEXTS);
    await use(context);
  },
  baseURL: async ({ simulator }, use) => {
    await use(simulator.url);
  },
});
export { expect } from '@playwright/test';
