import { defineConfig } from '@playwright/test';
import { findChromium } from './scripts/chromium.mjs';

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.e2e.ts',
  fullyParallel: true,
  workers: 4,
  forbidOnly: Boolean(process.env.CI),
  timeout: 60_000,
  globalSetup: './tests/build_pages.ts',
  use: {
    launchOptions: { executablePath: findChromium() ?? '' },
    trace: 'retain-on-failure',
  },
});
